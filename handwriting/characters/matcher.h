// The classifier behind the character recogniser, in stages that share the work area of its memory:
//
//   ink -> points (WTLoadInk) -> a 65 by 65 grid with its lines spread evenly (NormalizeOnlineCharacter)
//       -> 784 bytes that say how much runs where in which direction (ExtractCharacterFeatures)
//       -> ranked classes (RecognizeOneCharacter)
#pragma once

#include <cstddef>
#include <cstdint>

#include "handwriting/characters/model.h"
#include "handwriting/characters/state.h"

constexpr int kWTMaxStrokes = 128;
constexpr int kWTMaxPoints = 1024;
constexpr int kWTGridMax = 64;  // the largest coordinate of a normalised character
constexpr int kWTDirections = 8;
constexpr int kWTPlaneSide = 13;  // cells of 5 by 5 grid points
constexpr int kWTBlurredSide = 7;
static_assert(2 * kWTDirections * kWTBlurredSide * kWTBlurredSide == kWTFeatureCount);

using WTPlane = uint16_t[kWTPlaneSide][kWTPlaneSide];

// The first stages' use of the work area. The later ones write over it from the start, but not over the features that
// they still read.
struct WTInkWork {
  int16_t width, height;  // of the ink's box, in points
  int16_t strokeCount, pointCount;
  int16_t strokeStarts[kWTMaxStrokes + 1];  // index of each stroke's first point, and the point count last
  uint8_t x[kWTMaxPoints];
  uint8_t y[kWTMaxPoints];
  uint8_t features[kWTFeatureCount];
  WTPlane planes[kWTDirections];
};
static_assert(offsetof(WTInkWork, features) >= kWTFeatureCount);
static_assert(sizeof(WTRecogState) + sizeof(WTInkWork) <= kWTRamSize);

// Every stage answers 100, or 0 and below for what stopped it. Callers see all of those as "not matched".
enum WTMatchStatus : int32_t {
  kWTMatched = 100,
  kWTMatchArgument = 0,
  kWTBadShape = -10,
  kWTNoWorkArea = -10,
  kWTStrokesUnclosed = -20,
  kWTInkFailed = -60,
  kWTFeaturesFailed = -70,
  kWTNoRoomForClusters = -100,
  kWTBadClusterCount = -140,
  kWTNothingInRange = -150,
  kWTNoRoomForPrototypes = -160,
  kWTNoRoomForClasses = -190,
  kWTNoClass = -220,
  kWTNoRoomForTypeA = -250,
  kWTNoRoomForTypeB = -290,
};

// Reads 8-bit ink, turned by `slant` degrees about the centre of its box. Ink of more than 1024 pairs is thinned out in
// place, unless it is turned.
int32_t WTLoadInk(uint8_t* ink, int32_t pairCount, int32_t slant, WTInkWork* work);
int32_t NormalizeOnlineCharacter(uint8_t* ink, int32_t pairCount, int32_t slant, WTInkWork* work);
// Answers the number of features, or below 0 for points outside the grid.
int32_t ExtractCharacterFeatures(WTInkWork* work);

// Fills the results of the memory, best first; they stay as they were when it fails. Slants are -45 to 45 degrees.
int32_t RecognizeOneCharacter(WTRecogState* memory, uint8_t* ink, int32_t pairCount, int32_t slant);

// Sorts both arrays by ascending key. Where keys are equal the order is this routine's own: it decides ties.
void WTSortCandidates(uint16_t* indices, uint32_t* keys, int32_t count);
