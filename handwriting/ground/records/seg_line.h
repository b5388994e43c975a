// A text line on its way from the front end through segmentation to post-processing.
//
// The record lives on the driver's stack for one line. "strokes" are the line's strokes as they were written,
// "prims" the same strokes after the line was prepared; each has points of its own.
#pragma once

#include <cstdint>

#include "handwriting/ground/ink/strokes.h"
#include "handwriting/ground/memory/gmm_model.h"
#include "handwriting/ground/records/candidates.h"
#include "handwriting/ground/records/seg_path.h"

struct HwrEngineState;

struct HcrSegLineInfo {
  uint16_t* order;      // prims from left to right (ids 3 to 9), else in writing order
  uint16_t* rank;       // the inverse: the place of each in `order`
  int32_t* candScores;  // of every run of groups that may be a character: see candidates.h
  HcrGmmModel* gmmModel;
  HcrSegCandRecog* candRecogs;  // and what was read in it
  HwrEngineState* engine;
  uint16_t* primPoints;
  uint16_t* strokePoints;
  HcrStrokeStats* params;  // the page's statistics, refilled for this line
  HcrStrokeInfo* strokes;
  HcrStrokeInfo* prims;
  HcrWordPath* paths;      // kLinePaths of them; the result
  HcrWordPath* beamStore;  // kBeamPaths of them
  uint16_t recogKind;      // 0 a character, 2 or 3 text
  uint16_t lineIndex;
  uint16_t primPointCount;
  uint16_t strokePointCount;
  int16_t strokeCount;
  int16_t primCount;
  int16_t pathCount;
  uint16_t segLimit;  // 90 for text, 0 for a character
};
