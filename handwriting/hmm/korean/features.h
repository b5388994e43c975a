// What the search sees of the ink: for each point a frame of 23 features, of the pen's way and of the ink around it.
//
// Each feature is set against its mean and spread over the character, then becomes one of the model's 64 levels.
#pragma once

#include <cstdint>

#include "handwriting/hmm/korean/records.h"
#include "handwriting/hmm/records/ink_points.h"

struct KhwInk {
  const HmmPoint* points;
  int32_t count;
};

// Writes a frame for each point but the pen lifts, of values that are rows of the output tables, and returns their
// number. `dense` is the same ink with points one unit apart.
int32_t KhwHmmExtractFixedFeature(const KhwInk& ink, const KhwInk& dense, const KhwHmmModel& model, KhwFrame* frames);
