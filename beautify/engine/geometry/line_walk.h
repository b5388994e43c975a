// Walks a straight line pixel by pixel along its longer axis.
#pragma once

#include <cstdlib>

#include "beautify/engine/records/types.h"

class CbLineWalk {
 public:
  CbLineWalk(CbPoint from, CbPoint to)
      : from_(from),
        alongX_(std::abs(to.x - from.x) > std::abs(to.y - from.y)),
        dx_(to.x - from.x),
        dy_(to.y - from.y) {}

  // Pixels to the other end.
  int length() const { return std::abs(alongX_ ? dx_ : dy_); }
  // The point so many pixels from the start; less than `length`.
  CbPoint at(int way) const {
    return alongX_ ? CbPoint{major(way, from_.x, dx_), minor(way, from_.y, dy_)}
                   : CbPoint{minor(way, from_.x, dx_), major(way, from_.y, dy_)};
  }

 private:
  static uint16_t major(int way, int start, int size) { return static_cast<uint16_t>(start + (size < 0 ? -way : way)); }
  uint16_t minor(int64_t way, int64_t start, int64_t size) const {
    return static_cast<uint16_t>((length() * start + size * way) / length());
  }

  CbPoint from_;
  bool alongX_;
  int dx_, dy_;
};
