// Prepares ink for the text and the character driver: a page is described and cut into lines, a line or a character
// is copied to buffers of its own and described again in its own coordinates.
//
// This room is what happens to ink before it is recognised as text: stray strokes are dropped (ink_cleanup.h), dots and
// editing gestures answered (dots.h, gestures.h), lines split. The prepared ink goes to the drivers.
#pragma once

#include <cstdint>

#include "handwriting/ground/ink/strokes.h"

struct HwrEngineState;

enum class PageSplit { kPrimary, kAlternative };

struct HcrPrepPageInfo {
  HwrEngineState* engine;
  HcrInkSet page;
  uint16_t lineEnd[5];     // the stroke behind the last one of each line
  uint16_t lineEndAlt[5];  // the same for a second way to split the page
  int16_t lineCount;
  uint16_t lineCountAlt;
  HcrStrokeStats* stats;
  uint16_t language;
  uint16_t refSize;
  int16_t strokeCapacity;
  uint16_t lineStrokeCapacity;
  int16_t recogKind;
  uint16_t alternativeCount;
  int16_t olMode;

  int16_t linesOf(PageSplit split) const {
    return split == PageSplit::kPrimary ? lineCount : static_cast<int16_t>(lineCountAlt);
  }
  uint16_t* endsOf(PageSplit split) { return split == PageSplit::kPrimary ? lineEnd : lineEndAlt; }
  void setLines(PageSplit split, int count) {
    if (split == PageSplit::kPrimary) {
      lineCount = static_cast<int16_t>(count);
    } else {
      lineCountAlt = static_cast<uint16_t>(count);
    }
  }
};

struct HcrPrepLineInfo {
  HwrEngineState* engine;
  HcrStrokeStats lineStats;
  HcrInkSet line;  // inside the page's ink and records
  HcrInkSet out;   // the prepared line
  HcrStrokeStats* pageStats;
  uint16_t language;
  uint16_t refSize;
  int16_t recogKind;
  int16_t strokeCapacity;
  uint16_t rangeFlags;
  uint16_t lineIndex;
};

// The records' inputs, from the engine state.
void hcrInitPrepPageInfo(HcrPrepPageInfo* page, HwrEngineState* state);
void hcrInitPrepLineInfo(HcrPrepLineInfo* line, const HcrPrepPageInfo& page, int lineNumber, PageSplit split,
                         HwrEngineState* state);

// A text goes through hcrPreprocPage once, then through the last two for every line; a character through
// hcrPreprocPage and hcrPreprocChar.
int16_t hcrPreprocPage(HcrPrepPageInfo* page);
void hcrPreprocChar(HcrPrepLineInfo* line);
// Describes the strokes from this line to the end of the page: sizes there tell more of the writer than the line's.
int16_t hcrPrepUpdateSegParam(HcrPrepLineInfo* line, const HcrPrepPageInfo& page);
int16_t hcrPreprocLine(HcrPrepLineInfo* line);
