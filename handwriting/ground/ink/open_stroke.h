// A stroke while its points are read, and the sizes that the statistics take from it.
#pragma once

#include <cstdint>

#include "handwriting/ground/ink/strokes.h"

// Coordinates may have a sign here: the record keeps their lower 16 bits.
struct HcrOpenStroke {
  int x0 = 65536, x1 = -32769, y0 = 65536, y1 = -32769;
  int64_t sumX = 0, sumY = 0;
  int count = 0;

  void add(int x, int y);
  // Writes box, middle, mean, point count, last point and kind. There must be a point.
  void close(const uint16_t* lastPoint, HcrStrokeInfo* stroke) const;
};

// `gap` is the distance to what was written before; `index` counts the strokes from 0.
void hcrAddStrokeSizes(HcrStrokeStats* stats, uint16_t width, uint16_t height, int index, int gap);
void hcrAverageStrokeSizes(HcrStrokeStats* stats);
