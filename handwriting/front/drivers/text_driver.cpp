#include "handwriting/front/drivers/text_driver.h"

#include <algorithm>
#include <memory>

#include "handwriting/characters/api.h"
#include "handwriting/front/drivers/char_driver.h"
#include "handwriting/front/drivers/stroke_kinds.h"
#include "handwriting/front/drivers/text_merge.h"
#include "handwriting/front/preparation/line_split.h"
#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/text_post.h"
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
  const bool isTooLong = line.pathCount == 0 && groups > kMaxPathSegs && groups <= kMaxLines * kMaxPathSegs;

  HcrPostInput input = {};
  hcrInitPostGlobal(&input, line, state);
  input.primaryPass = split == PageSplit::kPrimary;
  const int16_t status = isCjk ? hcrPostprocForTextCK(&input) : hcrPostprocForTextEur(&input);
  if (status != kHwrOk) return status;
  if (IsStopped(*state)) return kHwrStopped;
  return isTooLong ? kHwrTooLongText : kHwrOk;
}

bool IsTooLong(int16_t status) {
  return status == kHwrTooLongText || status == kHcrLineTooLong || status == kHcrTooManyStrokes;
}

// Reads the lines of a page in their order. One that fills its room is likely to be longer: it is read as two, and as
// one again when they show that it had just that length. One that can't be parted leaves the others their text.
class PageReader {
 public:
  PageReader(HcrPrepPageInfo* page, PageSplit split, HwrEngineState* state)
      : page_(page), split_(split), state_(state) {}

  int16_t read() {
    const uint16_t firstWord = state_->wordRegionCount;
    state_->charInfoCount = 0;
    goTo(0, firstWord);
    while (state_->lineIndex < page_->linesOf(split_)) {
      if (const int16_t status = readNext()) return status;
    }
    hcrPostprocForLines(state_, page_->linesOf(split_));
    nameLines(firstWord);
    return state_->resultBuffer[0] ? int16_t{kHwrOk} : unread_;
  }

 private:
  static constexpr int kNone = -1;

  // Reads a line. Then the next one has its turn, or the same ink once more: in halves, or as a whole again.
  int16_t readNext() {
    const int line = state_->lineIndex;
    const uint16_t wordsBefore = state_->wordRegionCount;
    const int16_t status = strokesOf(line) < kLineStrokes ? ReadLine(*page_, line, split_, state_) : passOver(line);
    const bool isTooLong = IsTooLong(status);
    if (status != kHwrOk && !isTooLong) return status;
    const bool isFull = !isTooLong && lengthOf(line) == kMaxPathSegs;
    if ((isFull || isTooLong) && line != whole_ && halve(line, wordsBefore)) {
      if (isFull) halved_ = line;
      return kHwrOk;
    }
    if (isTooLong) unread_ = status;
    if (halvesFitTogether(line)) {
      joinHalves();
    } else {
      ++state_->lineIndex;
    }
    return kHwrOk;
  }

  int strokesOf(int line) const {
    const uint16_t* ends = page_->endsOf(split_);
    return ends[line] - (line ? ends[line - 1] : 0);
  }
  int lengthOf(int line) const {
    const HcrSegCandRecord& record = *LineRecordOf(state_, line);
    return record.candCount > 0 ? LengthOf(record.cand[0]) : 0;
  }
  // The records of a line take its strokes and one more, which tells where the ink ends.
  int16_t passOver(int line) {
    ClearLineRecord(LineRecordOf(state_, line));
    return state_->recogKind > 2 ? kHcrLineTooLong : kHcrTooManyStrokes;
  }
  // Between two lines.
  int spaces() const { return IsChineseLanguage(state_->language) || state_->language == kLanguageJapanese ? 0 : 1; }

  bool halve(int line, uint16_t wordsBefore) {
    if (!HalveLine(page_, split_, line)) return false;
    std::copy_backward(lineOf_ + line, lineOf_ + kMaxLines - 1, lineOf_ + kMaxLines);
    halved_ = kNone;
    wordsBeforeHalved_ = wordsBefore;
    goTo(line, wordsBefore);
    return true;
  }
  bool halvesFitTogether(int second) const {
    return halved_ != kNone && second == halved_ + 1 && lengthOf(halved_) + spaces() + lengthOf(second) <= kMaxPathSegs;
  }
  void joinHalves() {
    JoinHalves(page_, split_, halved_);
    std::copy(lineOf_ + halved_ + 2, lineOf_ + kMaxLines, lineOf_ + halved_ + 1);
    whole_ = halved_;
    halved_ = kNone;
    goTo(whole_, wordsBeforeHalved_);
  }
  void goTo(int line, uint16_t wordsBefore) {
    state_->lineIndex = static_cast<uint16_t>(line);
    state_->wordRegionCount = wordsBefore;
    std::fill(state_->pageCounters + line, std::end(state_->pageCounters), uint16_t{0});
  }

  // Places and words name the line of the page, not the half that they were read in.
  void nameLines(int firstWord) {
    for (int i = 0; state_->charInfoOut && i < state_->charInfoCount; ++i) {
      state_->charInfoOut[i].line = lineOf_[state_->charInfoOut[i].line];
    }
    for (int i = firstWord; i < state_->wordRegionCount; ++i) {
      state_->wordRegions[i].line = lineOf_[state_->wordRegions[i].line];
    }
  }

  HcrPrepPageInfo* page_;
  PageSplit split_;
  HwrEngineState* state_;
  int halved_ = kNone, whole_ = kNone;
  uint16_t wordsBeforeHalved_ = 0;
  int16_t unread_ = kHwrOk;                    // why the last line without a text has none
  uint16_t lineOf_[kMaxLines] = {0, 1, 2, 3};  // on the page, of each that is read
};

int16_t ReadText(HwrEngineState* state) {
  if (state->inkPointCount == 0) return kHwrOk;
  const uint16_t* last = state->inkPoints + 2 * state->inkPointCount - 2;
  if (state->inkPointCount < 2 || last[0] != 0xFFFF || last[1] != 0) return kHwrInkNotEnded;
  HcrPrepPageInfo page;
  hcrInitPrepPageInfo(&page, state);
  const int16_t prepared = hcrPreprocPage(&page);
  if (prepared != kHwrOk && prepared != kHcrLineTooLong) return prepared;
  if (page.lineCount < 1) return kHwrOk;
  const int16_t first = PageReader(&page, PageSplit::kPrimary, state).read();
  if (first != kHwrOk && !IsTooLong(first)) {
    if (first == kHwrStopped) state->resultBuffer[0] = 0;
    return first;
  }
  if (state->olMode) return first;
  if (page.lineCountAlt == 0) {
    state->lineIndex = 0;
    return first;
  }

  // The page may also be two lines: then both readings share the list of candidates.
  const std::unique_ptr<TextResult> primary(TextResult::save(*state));
  if (!primary) return first;
  const int16_t status = PageReader(&page, PageSplit::kAlternative, state).read();
  if (status == kHwrStopped || IsTooLong(status)) {
    primary->restore(state);
    return first;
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
