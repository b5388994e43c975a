#include "handwriting/segment/segment.h"

#include "handwriting/characters/api.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/flows/finish.h"
#include "handwriting/segment/flows/small_marks.h"
#include "handwriting/segment/grouping/groups.h"
#include "handwriting/segment/measures/slant.h"
#include "handwriting/segment/paths/builder.h"
#include "handwriting/segment/scoring/segmenter.h"

namespace {

// Characters are read upright, as far as the writer's slant is known. False for a slant that nobody writes.
bool TellSlant(const HcrSegLineInfo& line, WTRecogState* recogniser) {
  Slant slant;
  if (!hcrSegEstimateSlant(line, &slant)) return false;
  return WTSetSlantAngle(static_cast<int16_t>(slant.angle), static_cast<int16_t>(slant.weight), recogniser) == kWTOk;
}

}  // namespace

int16_t hcrSegNonConnected(HcrSegLineInfo* line) {
  const HwrEngineState& state = *line->engine;
  auto* recogniser = AreaOf<WTRecogState>(line->engine, kAreaRecogniser);
  line->pathCount = 0;
  const bool isEuropean = state.language == 3;
  if (!isEuropean && !IsCjkLanguage(state.language)) return kHwrNotOffered;
  if (isEuropean) FindSmallMarks(*line);
  if (IsChineseLanguage(state.language)) WTSetRange(static_cast<int16_t>(state.rangeFlags), recogniser);
  if (hcrPreSegmentChnKorJap(line, state.language) != 0) return kHwrOk;
  if (!isEuropean && !state.olMode && !TellSlant(*line, recogniser)) return kHwrOk;
  if (int16_t status = hcrGmmSegment(*line)) return status;
  if (int16_t status = CreateMultiPath(line)) return status;
  FinishPaths(line);
  return kHwrOk;
}
