// Scores every run of groups of a line as a whole character: the higher, the surer that the line may be cut before and
// behind the run, and not inside it.
//
// This room measures (run.h, features.h), has the runs read (readings.h) and asks the bound model (gmm.h).
#pragma once

#include <cstdint>

#include "handwriting/segment/scoring/gmm.h"

struct HcrSegLineInfo;

// Fills the line's scores and readings, for the language and mode of its engine. Also trims the boxes of its groups.
// kHwrStopped when the caller stopped the recognition meanwhile.
int16_t hcrGmmSegment(const HcrSegLineInfo& line);

// The same, with each run and its features handed out before it is scored: who trains a model needs them.
struct ScoredRun {
  int first, last;  // groups
  bool isTooWide;   // then it has no features
  int featureCount;
  int16_t features[kMostFeatures];
};
using SeeRun = void (*)(void* who, const ScoredRun& run);
int16_t SegmentAndShow(const HcrSegLineInfo& line, SeeRun see, void* who);
