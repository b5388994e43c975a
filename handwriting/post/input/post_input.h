// What post-processing gets for one recognised unit: a single character or a text line.
#pragma once

#include <cstdint>

#include "handwriting/ground/ink/strokes.h"
#include "handwriting/ground/records/seg_path.h"

struct HwrEngineState;

// The names are those of HcrSegLineInfo: "strokes" as written, "prims" as prepared for recognition.
struct HcrPostInput {
  HwrEngineState* engine;
  uint16_t* strokePoints;
  uint16_t* primPoints;
  HcrStrokeInfo* strokes;
  HcrStrokeInfo* prims;
  HcrWordPath* paths;
  uint16_t recogKind;
  uint16_t lineIndex;
  uint16_t strokePointCount;
  uint16_t primPointCount;
  int16_t strokeCount;
  int16_t primCount;
  int16_t pathCount;
  uint16_t primaryPass;  // 1 while a page is read for the first time
};
