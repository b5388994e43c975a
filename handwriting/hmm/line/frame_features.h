// Describes a prepared line point by point: where the pen is, how it moves and turns, and what is written around it.
//
// A frame belongs to each point that is no pen lift. The decoder reads 40 numbers of it; what they are is fixed by the
// models that were trained on them.
#pragma once

#include <cstdint>

#include "handwriting/ground/memory/stack.h"
#include "handwriting/hmm/line/points.h"
#include "handwriting/hmm/records/line.h"

// How far around a point the writing counts.
struct HmmFeatureSettings {
  uint16_t contextWidth;
  uint16_t contextHeight;
};
HmmFeatureSettings FeatureSettingsFor(uint16_t language);

constexpr int kMaxFrames = 4096;
constexpr int kFeatures = 72;  // of a frame: 36 measures and how each of them changes
constexpr int kMeasures = 36;
constexpr int kSubStrokeFeatures = 8;
constexpr int kObservation = 40;  // what the decoder reads of them

// The line and its dense copy, end pairs included.
struct HmmFeatureInk {
  const HmmPoint* points;
  int count;
  const HmmPoint* dense;
  int denseCount;
};

// The parts of HmmExtractFeat_AddDEF, each of which fills some values of every frame.
using HmmFrame = int32_t[kFeatures];
bool HmmExtractFeatColumn(const HmmFeatureInk& ink, const HcrLineRect& rect, HwrMemStack* scratch, HmmFrame* frames);
bool HmmExtractFeatDEF7(const HmmFeatureInk& ink, const HcrLineRect& rect, HwrMemStack* scratch, HmmFrame* frames);
void HmmExtractFeat_online(const HmmFeatureInk& ink, HmmFeatureSettings settings, HmmFrame* frames);

// Measures only, not yet standardised. False when the line is too large or too small to be described.
bool MeasureFrames(const HmmFeatureInk& ink, const HcrLineRect& rect, HmmFeatureSettings settings, HwrMemStack* scratch,
                   HmmFrame* frames);
// Adds the changes and brings every value to a mean of 0 and a deviation of 10,000.
void StandardiseFrames(const HmmPoint* points, int count, HmmFrame* frames, int frameCount);

// Straight stretches of the pen: 8 numbers a frame, standardised.
void HmmSubStrokeFeat(const HmmPoint* points, int count, float* out, int frameCount);
// In tenths of a degree right of the origin, in whole ones left of it. The models were trained so.
float HwrHmmAtan2(float y, float x);

// The decoder's numbers of a whole line, kObservation a frame, one behind the other. `out` takes kFeatures a frame, in
// which they are worked out. Returns the number of frames, 0 on failure.
int ObserveLine(const HmmFeatureInk& ink, const HcrLineRect& rect, HmmFeatureSettings settings, HwrMemStack* scratch,
                float* out);
