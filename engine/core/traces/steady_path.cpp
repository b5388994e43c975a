#include "engine/core/traces/steady_path.h"

#include <algorithm>
#include <cmath>

namespace {

using core::PathPoint;

constexpr uint32_t kMostNeighbours = 32;  // on each side

// How much a point and its neighbours count for the parabola's value in their middle. The near ones count most.
struct Weights {
  double of[kMostNeighbours + 1][kMostNeighbours + 1];  // for so many neighbours on each side; the distance

  constexpr Weights() : of{} {
    of[0][0] = 1;
    for (uint32_t reach = 1; reach <= kMostNeighbours; ++reach) {
      double* const weights = of[reach];
      double sum = 0, squares = 0, fourths = 0;
      for (uint32_t k = 0; k <= reach; ++k) {
        const double square = k * k;
        const double near = 1 - square / ((reach + 1) * (reach + 1));
        weights[k] = near * near * near;
        const double both = k == 0 ? weights[k] : 2 * weights[k];
        sum += both;
        squares += both * square;
        fourths += both * square * square;
      }
      for (uint32_t k = 0; k <= reach; ++k) {
        weights[k] *= (fourths - squares * k * k) / (sum * fourths - squares * squares);
      }
    }
  }
};
constexpr Weights kWeights;

}  // namespace

core::SteadyPath::SteadyPath(const uint32_t* points, const uint32_t* values, uint32_t count, double key)
    : values_(values), given_(count), count_(std::min(count, kMostPoints)) {
  constexpr double kQuick = 0.15;  // keys from point to point: nobody trembles in such a hurry
  constexpr uint32_t kRounds = 2;  // trembles make the way long, so that the first one doesn't reach far
  for (uint32_t i = 0; i < count_; ++i) {
    const uint32_t* const point = points + 2 * size_t{sourceOf(i)};
    points_[i] = {static_cast<double>(static_cast<int32_t>(point[0])),
                  static_cast<double>(static_cast<int32_t>(point[1]))};
  }
  measure();
  if (count_ == 0 || way_[count_ - 1] > kQuick * key * count_) return;
  for (uint32_t round = 0; round < kRounds; ++round) smooth(key);
}

// Evenly spread, with both ends.
uint32_t core::SteadyPath::sourceOf(uint32_t i) const {
  return count_ == given_ ? i : static_cast<uint32_t>(uint64_t{i} * (given_ - 1) / (count_ - 1));
}

void core::SteadyPath::measure() {
  way_[0] = 0;
  for (uint32_t i = 1; i < count_; ++i) {
    const PathPoint& from = points_[i - 1];
    const PathPoint& to = points_[i];
    way_[i] = way_[i - 1] + std::sqrt((to.x - from.x) * (to.x - from.x) + (to.y - from.y) * (to.y - from.y));
  }
}

// `reach`: how far along the way neighbours may lie.
void core::SteadyPath::smooth(double reach) {
  PathPoint before[kMostPoints];
  std::copy_n(points_, count_, before);
  for (uint32_t i = 0; i < count_; ++i) {
    const uint32_t most = std::min({i, count_ - 1 - i, kMostNeighbours});
    uint32_t near = 0;
    while (near < most && way_[i] - way_[i - near - 1] <= reach && way_[i + near + 1] - way_[i] <= reach) ++near;
    const double* const weights = kWeights.of[near];
    PathPoint& point = points_[i];
    point = {weights[0] * before[i].x, weights[0] * before[i].y};
    for (uint32_t k = 1; k <= near; ++k) {
      point.x += weights[k] * (before[i - k].x + before[i + k].x);
      point.y += weights[k] * (before[i - k].y + before[i + k].y);
    }
  }
  measure();
}
