// What the recogniser reads in each run of groups that may be a character.
#pragma once

#include "handwriting/ground/records/candidates.h"

struct HcrSegLineInfo;
struct HwrEngineState;
struct LineGaps;

constexpr int kMostRuns = kOnLineRunGroups * (kMaxGroups + 1);
constexpr uint16_t kNothingRead = 8196;  // stands for the best distance

// Lies in the work areas beside the table of readings, with the same slots.
struct RunReadings {
  uint16_t spread[kMostRuns];  // how clear the best candidate is: the distance of the fifth, in percent of its own
  uint16_t best[kMostRuns];    // its distance / 16
};
struct RunHeaders {
  int8_t bytes[kMostRuns][8];  // what the recogniser's work area begins with
};
RunReadings* ReadingsOf(HwrEngineState* state);
RunHeaders* HeadersOf(HwrEngineState* state);

// Reads a whole line as one character, without measures of how clear it is.
void ReadWholeLine(const HcrSegLineInfo& line);
// Reads every run but those that are too wide for a character, whose place in the table stays empty. False when the
// caller stopped the recognition meanwhile.
bool ReadRuns(const LineGaps& line, int longestRun);
