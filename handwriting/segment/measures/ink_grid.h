// Where the ink of a run lies within its box, and how much of the box it fills.
#pragma once

#include <cstdint>

#include "handwriting/segment/measures/line_ink.h"

constexpr int kInterpolatedSlots = 4096;

struct RunBox {
  int left, right, top, bottom;
};

// The ink times `ratio`, with a point for every unit of the way. Returns its slots, or 0 when it needs too many.
int hcrSegInterpolation(const InkSpan& ink, double ratio, uint16_t* out);

// How many of such points lie in each ninth of the box, row by row.
void GetCurBitMap(const InkSpan& interpolated, double ratio, const RunBox& box, uint16_t* cells);

// The area that the first half of a group's ink covers, cell by cell of a grid over a run of this size.
int32_t hcrSegGetGridInkArea(const HcrSegLineInfo& line, const HcrPreSegRecord& group, int width, int height);
