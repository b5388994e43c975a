// Cuts the strokes of a line wherever a letter may end, and puts late marks back in their places.
//
// The decoder lets a letter end only near these boundaries, so there are many more of them than letters.
#pragma once

#include "handwriting/ground/memory/stack.h"
#include "handwriting/hmm/line/stroke_records.h"

constexpr int kMaxBounds = 2048;

// A line with its boundaries. A position counts points without pen lifts; it is negative inside a stroke.
struct HmmSegments {
  HmmPoint* points;
  int capacity;
  int count;
  HcrHmmStroke* strokes;  // kPreparedStrokes
  int strokeCount;
  int16_t* bounds;  // kMaxBounds
  int boundCount;
};

// The strokes are sorted by their order. False when something doesn't fit.
bool HmmOverSeg(const HmmPoint* points, int count, const HcrHmmStroke* strokes, int strokeCount,
                const HcrLineRect& rect, HwrMemStack* scratch, HmmSegments* out);
