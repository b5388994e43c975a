// The way of the pen around the start and the end of a run: a character is left and entered differently from the way
// the pen moves inside one.
#pragma once

#include <cstdint>

#include "handwriting/segment/measures/line_ink.h"

constexpr int kMissingFeature = 10000;  // also the largest value of a feature
constexpr int kTrajectoryFeatures = 32;

// A feature from a number of any size.
constexpr int16_t Feature(int64_t value) {
  return static_cast<int16_t>(value > kMissingFeature ? kMissingFeature : value < -32768 ? -32768 : value);
}

struct LineScale {
  int centreY;
  int coreHeight;
  int shift;  // features count 1 / 2^shift of the core height
};

// `first` and `last` are the slots of the run's first and last point. Four groups of positions, each of a point and
// three further ones along the way: before the run and at its start, at its end and behind it.
void hcrSegGet32GeoFeat(const InkSpan& line, int first, int last, const LineScale& scale, int16_t* features);

// The sine of the angle between two directions, times about 126. Both are given as steps of the pen.
int TurnBetween(int x1, int y1, int x2, int y2);
