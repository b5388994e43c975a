// Lengths and boxes of the points of a European line.
#pragma once

#include <algorithm>
#include <cstdint>

#include "handwriting/ground/ink/fast_sqrt.h"
#include "handwriting/hmm/records/ink_points.h"

constexpr int SquaredDistance(HmmPoint a, HmmPoint b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

// A length in whole units, from an integer root of sixteen times the precision.
inline int VectorLength(int dx, int dy) { return (FastSqrt2(static_cast<uint32_t>(dx * dx + dy * dy) * 256) + 8) / 16; }
inline int Distance(HmmPoint a, HmmPoint b) { return VectorLength(a.x - b.x, a.y - b.y); }

// The box of some points; both ends belong to it.
struct HmmBox {
  int left = 0xFFFF, right = 0, top = 0xFFFF, bottom = 0;

  void add(HmmPoint point) {
    left = std::min<int>(left, point.x);
    right = std::max<int>(right, point.x);
    top = std::min<int>(top, point.y);
    bottom = std::max<int>(bottom, point.y);
  }
  bool empty() const { return right < left; }
};

// Of the first `count` points; pen lifts don't count.
inline HmmBox GetBoundary(const HmmPoint* points, int count) {
  HmmBox box;
  for (int i = 0; i < count; ++i) {
    if (!IsPenUp(points[i])) box.add(points[i]);
  }
  return box;
}
