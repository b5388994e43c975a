// Scores the features of a run with the bound model.
#pragma once

#include <cstdint>

struct HwrEngineState;

constexpr int kMostFeatures = 42;
constexpr int kMaxRunScore = 5000000;  // either way, so that no sum along a path can overflow

// Positive for what looks like a whole character. 0 without a model.
int32_t ScoreFeatures(const HwrEngineState& state, const int16_t* features);
