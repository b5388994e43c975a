// The way of a finger as it was meant.
//
// A slow hand trembles, and every tremble would look like a turn. So each point moves onto a curve through those around
// it, which is smooth and yet bends enough to leave turns in their place and small circles their size. A steady hand
// keeps its way but for the noise of a screen that reports often.
#pragma once

#include <cstdint>

namespace core {

struct PathPoint {
  double x, y;
};

class SteadyPath {
 public:
  static constexpr uint32_t kMostPoints = 400;  // closer together, all neighbours of one could be in the same tremble

  // `points` are pairs of signed coordinates on the screen, `values` gives a number for each or is null. `key` is the
  // size of a usual key there. Of a path with more points than `most`, some are left out.
  SteadyPath(const uint32_t* points, const uint32_t* values, uint32_t count, double key, uint32_t most = kMostPoints);

  uint32_t count() const { return count_; }
  const PathPoint& at(uint32_t i) const { return points_[i]; }
  uint32_t value(uint32_t i) const { return values_ ? values_[sourceOf(i)] : 0; }

 private:
  uint32_t sourceOf(uint32_t i) const;
  bool smooth(double reach, double share);

  const uint32_t* values_;
  uint32_t given_;
  uint32_t count_;
  PathPoint points_[kMostPoints];
};

}  // namespace core
