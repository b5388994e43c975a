// Chooses the renderer of a segment and puts its pieces in order.
#pragma once

#include <span>

#include "beautify/engine/records/types.h"

// Which renderer draws a kind of stroke in a style.
struct CbStyleDispatchEntry {
  uint16_t style;
  uint16_t strokeType;
  CbRenderer renderer;
};
std::span<const CbStyleDispatchEntry> CbStyleRows();

constexpr int kCbMaxRun = 8;
constexpr int kCbMaxOutline = 2 * kCbMaxRun + 2;

// Draws a segment as one closed outline of up to `kCbMaxOutline` Beziers. Returns 1, and writes nothing, when the
// renderer claims longer runs than its record holds.
int CalContour(CbSegment* segment, int penWidth, CbBezier* outline, uint16_t* bezierCount, uint16_t style);
// The same with a given renderer.
int DrawOutline(CbRenderer renderer, CbSegment* segment, int penWidth, CbBezier* outline, uint16_t* bezierCount);
