#include "handwriting/front/drivers/char_driver.h"

#include <algorithm>

#include "handwriting/characters/api.h"
#include "handwriting/characters/candidates.h"
#include "handwriting/front/drivers/text_driver.h"
#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/front/preparation/thinning.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/look_alikes.h"
#include "handwriting/ground/records/candidates.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/post/char_post.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/segment/records/path_edits.h"

namespace {

// A character is a line whose only path holds one segment with all its strokes.
HcrSegLineInfo CharacterLine(const HcrPrepLineInfo& prepared, HwrEngineState* state) {
  HcrSegLineInfo line = hcrInitSegLine(prepared, nullptr, nullptr, state);
  line.segLimit = 0;
  line.pathCount = 1;
  return line;
}

HcrPathSeg* InitCharacterPath(const HcrSegLineInfo& line) {
  HcrWordPath* path = line.paths;
  path->segCount = 1;
  path->groupCount = 0;
  path->gmmSum = 0;
  HcrPathSeg* seg = path->segs;
  *seg = {};
  // The rules behind the recogniser look at the first strokes only; the recogniser sees them all.
  seg->primCount = std::min<int16_t>(line.primCount, kMaxSegStrokes);
  for (int i = 0; i < seg->primCount; ++i) seg->prims[i] = static_cast<uint16_t>(i);
  seg->pointCount = static_cast<int16_t>(line.primPointCount);
  // A recognition that fails writes nothing, and that must read as an empty list.
  ClearCandidates(seg);
  return seg;
}

// `pairCount` includes the end pair. The recogniser rewrites the ink it gets, and the rules behind it need the
// character's own: so it works on a copy.
void Recognise(const uint16_t* points, int pairCount, HwrEngineState* state, HcrPathSeg* seg) {
  auto* recogniser = AreaOf<WTRecogState>(state, kAreaRecogniser);
  uint16_t ink[2 * kMaxInkPairs];
  std::copy_n(points, 2 * pairCount, ink);
  // Where a finger rests and trembles, it would draw many small lines.
  pairCount = static_cast<int>(JoinRests(ink, static_cast<size_t>(pairCount)));
  uint16_t* areaInk = nullptr;
  const bool placeMatters = IsChineseLanguage(state->language) && state->language != kLanguageSimplified;
  if (placeMatters) {
    areaInk = AreaOf<uint16_t>(state, kAreaCharInk);
    std::copy_n(ink, 2 * pairCount, areaInk);
    WTNormDataEx2(areaInk, pairCount, recogniser);
  }
  WTNormData(ink, pairCount, recogniser);
  WTRecognizeEx2(ink, areaInk, pairCount, kMaxCandidates, seg->candCode, seg->candDist, nullptr, 0, recogniser);
  hcrInsertSimilarCandChar(state, seg->candCode, seg->candDist);
  seg->candCount = static_cast<int16_t>(CountCandidates(seg->candCode));
}

// Korean syllables that look alike are ranked again by the way of the pen. That rewrites the ink, too.
void RankByStrokes(const HcrSegLineInfo& line, HwrEngineState* state, HcrPathSeg* seg) {
  constexpr int kFewPoints = 15;
  if (state->language != kLanguageKorean || !(state->rangeFlags & kRangeKorean)) return;
  if (!IsHangul(seg->candCode[0]) || line.strokePointCount <= kFewPoints) return;
  const uint16_t* distances = seg->candDist;
  const int bound = distances[0] * 6 / 5;
  const uint16_t* end = std::find_if(distances, distances + seg->candCount, [=](int d) { return d > bound; });
  auto close = static_cast<uint16_t>(end - distances);
  if (close < 2) return;

  uint16_t ink[2 * kMaxInkPairs];
  auto pairCount = static_cast<uint16_t>(line.strokePointCount + 1);  // with the end pair
  std::copy_n(line.strokePoints, 2 * pairCount, ink);
  if (KhwHmmPreproc(ink, &pairCount, state) != 0) return;
  if (KhwHmmApiRecog(line, ink, pairCount, seg->candCode, &close) == kKhwFailed) hcrResetHmm(state->dbImage, state);
  seg->candCount = static_cast<int16_t>(CountCandidates(seg->candCode));
}

}  // namespace

void hcrInitPostGlobal(HcrPostInput* input, const HcrSegLineInfo& line, HwrEngineState* state) {
  input->engine = state;
  input->strokePoints = line.strokePoints;
  input->primPoints = line.primPoints;
  input->strokes = line.strokes;
  input->prims = line.prims;
  input->paths = line.paths;
  input->recogKind = line.recogKind;
  input->lineIndex = line.lineIndex;
  input->strokePointCount = line.strokePointCount;
  input->primPointCount = line.primPointCount;
  input->strokeCount = line.strokeCount;
  input->primCount = line.primCount;
  input->pathCount = line.pathCount;
}

int16_t hcrRecogChar(HwrEngineState* state) {
  if (!IsCjkLanguage(state->language) && !IsCjkEuropean(state->language)) return kHwrUnsupported;
  if (state->inkPointCount == 0) return kHwrOk;
  HcrPrepPageInfo page;
  hcrInitPrepPageInfo(&page, state);
  if (int16_t status = hcrPreprocPage(&page)) return status;
  state->lineIndex = 0;
  HcrPrepLineInfo prepared;
  hcrInitPrepLineInfo(&prepared, page, 0, PageSplit::kPrimary, state);
  hcrPreprocChar(&prepared);

  HcrSegLineInfo line = CharacterLine(prepared, state);
  HcrPathSeg* seg = InitCharacterPath(line);
  const int pairCount = line.primPointCount;
  uint16_t* end = line.primPoints + 2 * pairCount;
  if (pairCount < 2 || end[-2] != 0xFFFF || end[-1] != 0) return kHwrInkNotEnded;
  end[0] = end[1] = 0xFFFF;
  Recognise(line.primPoints, pairCount + 1, state, seg);
  if (seg->candCount == 0) {
    state->resultBuffer[0] = 0;
    return kHwrOk;
  }
  RankByStrokes(line, state, seg);

  HcrPostInput input = {};
  hcrInitPostGlobal(&input, line, state);
  hcrPostprocForChar(&input);
  return kHwrOk;
}
