#include "handwriting/front/drivers/text_driver.h"

#include <algorithm>
#include <memory>

#include "handwriting/front/characters/api.h"
#include "handwriting/front/drivers/char_driver.h"
#include "handwriting/front/drivers/stroke_kinds.h"
#include "handwriting/front/drivers/text_merge.h"
#include "handwriting/front/ink/pre_segment.h"
#include "handwriting/front/memory/engine_state.h"
#include "handwriting/front/preparation/line_split.h"
#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/text_post.h"
#include "handwriting/segment/records/seg_line.h"
#include "handwriting/segment/segment.h"

namespace {

int16_t ReadLine(const HcrPrepPageInfo& page, int lineNumber, PageSplit split, HwrEngineState* state) {
  HcrPrepLineInfo prepared;
  hcrInitPrepLineInfo(&prepared, page, lineNumber, split, state);
  hcrPrepUpdateSegParam(&prepared, page);
  if (int16_t status = hcrPreprocLine(&prepared)) return status;
  hcrPostGetLastCharOfLastLine(state);

  uint16_t order[kLineStrokes], rank[kLineStrokes];
  HcrSegLineInfo line = hcrInitSegLine(prepared, order, rank, state);
  const bool isCjk = IsCjkLanguage(state->language);
  if (isCjk) {
    hcrClassifyStrokes(line, kWrittenStrokesOfLine);
    hcrClassifyStrokes(line, kPreparedStrokesOfLine);
  } else {
    hcrClassifyStrokesSorted(line);
  }
  hcrSegNonConnected(&line);  // a line that can't be cut has no paths, and so no text
  if (IsStopped(*state)) return kHwrStopped;
  // With more groups of strokes than a page has characters it is no writing.
  const int groups = AreaOf<HcrPreSegTable>(state, kAreaPreSegments)->groupCount;
  if (line.pathCount == 0 && groups > kMaxPathSegs && groups <= kMaxLines * kMaxPathSegs) return kHwrTooLongText;

  HcrPostInput input = {};
  hcrInitPostGlobal(&input, line, state);
  input.primaryPass = split == PageSplit::kPrimary;
  const int16_t status = isCjk ? hcrPostprocForTextCK(&input) : hcrPostprocForTextEur(&input);
  return status == kHwrOk && IsStopped(*state) ? int16_t{kHwrStopped} : status;
}

bool IsLineFull(HwrEngineState* state, int index) {
  const HcrSegCandRecord& record = *LineRecordOf(state, index);
  return record.candCount > 0 && LengthOf(record.cand[0]) == kMaxPathSegs;
}

int16_t ReadPage(HcrPrepPageInfo* page, PageSplit split, HwrEngineState* state) {
  std::fill(std::begin(state->pageCounters), std::end(state->pageCounters), uint16_t{0});
  state->charInfoCount = 0;
  state->lineIndex = 0;
  while (state->lineIndex < page->linesOf(split)) {
    const int i = state->lineIndex;
    const uint16_t wordsBefore = state->wordRegionCount;
    const int16_t status = ReadLine(*page, i, split, state);
    // A line that fills its room is likely to be longer.
    const bool isFull = status == kHwrTooLongText || (status == kHwrOk && IsLineFull(state, i));
    if (isFull && HalveLine(page, split, i)) {
      state->wordRegionCount = wordsBefore;
      state->pageCounters[i] = 0;
      continue;
    }
    if (status != kHwrOk) return status;
    ++state->lineIndex;
  }
  return hcrPostprocForLines(state, page->linesOf(split));
}

int16_t ReadText(HwrEngineState* state) {
  if (state->inkPointCount == 0) return kHwrOk;
  const uint16_t* last = state->inkPoints + 2 * state->inkPointCount - 2;
  if (state->inkPointCount < 2 || last[0] != 0xFFFF || last[1] != 0) return kHwrInkNotEnded;
  HcrPrepPageInfo page;
  hcrInitPrepPageInfo(&page, state);
  if (int16_t status = hcrPreprocPage(&page)) return status;
  if (page.lineCount < 1) return kHwrOk;
  if (int16_t status = ReadPage(&page, PageSplit::kPrimary, state)) {
    if (status == kHwrStopped) state->resultBuffer[0] = 0;
    return status;
  }
  if (state->olMode) return kHwrOk;
  if (page.lineCountAlt == 0) {
    state->lineIndex = 0;
    return kHwrOk;
  }

  // The page may also be two lines: then both readings share the list of candidates.
  const std::unique_ptr<TextResult> primary(TextResult::save(*state));
  if (!primary) return kHwrOk;
  const int16_t status = ReadPage(&page, PageSplit::kAlternative, state);
  if (status == kHwrStopped || status == kHwrTooLongText) {
    primary->restore(state);
    return kHwrOk;
  }
  if (status == kHwrOk) MergeResults(*primary, state);
  return status;
}

}  // namespace

HcrSegLineInfo hcrInitSegLine(const HcrPrepLineInfo& prepared, uint16_t* order, uint16_t* rank, HwrEngineState* state) {
  HcrSegLineInfo line = {};
  line.order = order;
  line.rank = rank;
  line.candScores = AreaOf<int32_t>(state, kAreaCandScores);
  line.gmmModel = &state->gmmModel;
  line.candRecogs = AreaOf<HcrSegCandRecog>(state, kAreaCandRecogs);
  line.engine = state;
  line.primPoints = prepared.out.points;
  line.strokePoints = prepared.line.points;
  line.params = &state->pageStats;
  line.strokes = prepared.line.strokes;
  line.prims = prepared.out.strokes;
  line.paths = AreaOf<HcrWordPath>(state, kAreaPaths);
  line.beamStore = AreaOf<HcrWordPath>(state, kAreaBeamStore);
  line.recogKind = static_cast<uint16_t>(prepared.recogKind);
  line.lineIndex = prepared.lineIndex;
  line.primPointCount = static_cast<uint16_t>(prepared.out.pointCount);
  line.strokePointCount = static_cast<uint16_t>(prepared.line.pointCount);
  line.strokeCount = static_cast<int16_t>(prepared.line.strokeCount);
  line.primCount = static_cast<int16_t>(prepared.out.strokeCount);
  line.segLimit = 90;
  for (int i = 0; i < kLinePaths; ++i) line.paths[i].segCount = 0;
  return line;
}

int16_t hcrRecogTextCJK(HwrEngineState* state) {
  if (!IsCjkLanguage(state->language) && !IsCjkEuropean(state->language)) return kHwrUnsupported;
  const int16_t status = ReadText(state);
  // The slant was that of a line; what comes next may be a single character.
  WTSetSlantAngle(0, 100, AreaOf<WTRecogState>(state, kAreaRecogniser));
  return status;
}
