// The kind of a stroke that is neither dot nor straight: from which quarter of its box it runs to which.
#pragma once

#include <cstdint>

#include "handwriting/ground/ink/strokes.h"

// 0 when one of the ends lies on a line through the middle. `lastX` is passed apart: the end of a stroke is judged
// more or less strictly.
constexpr uint16_t DirectionKind(const HcrStrokeInfo& stroke, int lastX) {
  const int cx = stroke.cx, cy = stroke.cy;
  if (stroke.firstX == cx || stroke.firstY == cy || lastX == cx || stroke.lastY == cy) return 0;
  constexpr uint8_t kKinds[4][4] = {
      // to: upper left, upper right, lower left, lower right
      {7, 17, 9, 22},    // from the upper left
      {18, 12, 23, 14},  // upper right
      {10, 25, 8, 20},   // lower left
      {24, 15, 21, 13},  // lower right
  };
  const int from = 2 * (stroke.firstY > cy) + (stroke.firstX > cx);
  const int to = 2 * (stroke.lastY > cy) + (lastX > cx);
  return kKinds[from][to];
}
