// The box around strokes of a page, in numbers with a sign: their records have none, and the gap between two strokes
// may be below 0.
#pragma once

#include <algorithm>
#include <cstdint>

#include "handwriting/ground/ink/strokes.h"

inline int Signed(uint16_t coordinate) { return static_cast<int16_t>(coordinate); }

struct StrokeBox {
  int x0, x1, y0, y1;

  explicit StrokeBox(const HcrStrokeInfo& s) : x0(Signed(s.x0)), x1(Signed(s.x1)), y0(Signed(s.y0)), y1(Signed(s.y1)) {}
  void add(const HcrStrokeInfo& stroke) {
    const StrokeBox other(stroke);
    x0 = std::min(x0, other.x0);
    x1 = std::max(x1, other.x1);
    y0 = std::min(y0, other.y0);
    y1 = std::max(y1, other.y1);
  }
  int width() const { return x1 + 1 - x0; }
  int height() const { return y1 + 1 - y0; }
  // Across; below 0 when one is above the other.
  int gapTo(const StrokeBox& other) const { return std::max(other.x0 - x1, x0 - other.x1); }
};
