// The features that tell a character from any other run of groups.
#pragma once

#include "handwriting/segment/scoring/run.h"

// What is largest between the groups of a run. It grows with the run.
struct InnerGaps {
  int sum;  // overlaps don't add up
  int gap, shape;
  int overlap;  // of boxes, where characters are written over one another

  explicit InnerGaps(const LineGaps& line);
  // The run now reaches from `first` to `last`.
  void extend(const LineGaps& line, int first, int last);
};

// 89 features, in units of 1/64 of the core height (id 3: 1/32).
void MeasureRun(const InnerGaps& inner, RawFeatures* features);
// 90 features, for characters written over one another.
void MeasureRunOnLine(const InnerGaps& inner, RawFeatures* features);
