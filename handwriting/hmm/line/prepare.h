// Brings the ink of a line to one size and one spacing, whoever wrote it.
//
// Afterwards the small letters are 32 units high and stand upright, points lie about six units apart, and the strokes
// have records that tell letters from marks added later.
#pragma once

#include <cstdint>

#include "handwriting/hmm/line/points.h"
#include "handwriting/hmm/records/line.h"

constexpr int kMaxLinePoints = 4000;
constexpr int kLineRoom = 8192;  // pairs that `points` takes while it is worked on

enum HmmLineStatus : int16_t {
  kLineReady = 0,
  kLineFailed = 1,
  kLineTooDense = 2000,
  kLineWithoutInk = 2008,
};

// Also fills the line's geometry, the marks that were set aside and the dense points.
int16_t hcrPreprocHmm(HcrHmmLineRec* line, HmmPoint* points, int* count);
