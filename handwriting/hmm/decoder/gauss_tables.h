// How well a shared state of the letters explains a frame, from tables of logarithms.
//
// A frame is 40 features. Each is brought to one of 64 levels once a frame, and the densities of these levels are
// brought together; a state is then the best of its components, and a component a constant and one density for each
// feature. The tables lie in the image, behind the decoder's model.
#pragma once

#include <cstdint>

#include "base/bytes.h"

constexpr int kFrameFeatures = 40;
constexpr int kGaussLevels = 64;
constexpr int kGaussians = 100;  // of a feature, shared by all components

struct HwrGaussTables {
  const Le32* constants;        // GCONST, for each component
  const Le16* logDensities;     // ProbTable[feature][level][gaussian]
  const Le32* levels;           // FeatureIdxVal[feature][level], ascending, in 1/10000 of a feature's unit
  const uint8_t* gaussians;     // gaussidx[component][feature]
  const Le16* firstComponents;  // gMixStart, for each state
  const uint8_t* componentCounts;
};

// False when a state of `stateCount` leads outside; `tables` is then as before.
bool LoadGaussTables(Bytes image, int32_t stateCount, HwrGaussTables* tables);

// `offsets` receives 40 places in the table of densities a frame.
void FeatIdx(const HwrGaussTables* tables, const float* frames, int32_t* offsets, int32_t frameCount,
             int32_t levelStride);
// What a frame needs of the densities, from its 40 places.
using HwrFrameDensities = int16_t[kFrameFeatures][kGaussians];
void TakeDensities(const HwrGaussTables* tables, const int32_t* offsets, HwrFrameDensities* frame);
// The lowest number for a state without components.
int32_t TableScore(const HwrGaussTables* tables, const HwrFrameDensities& frame, int32_t state);
