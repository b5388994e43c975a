#include "handwriting/post/structural/cand_edits.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/structural/letter_sets.h"
#include "handwriting/post/structural/stroke_shapes.h"

namespace {

constexpr uint16_t kFullStop = '.', kMiddleDot = 0x00B7;

// Written with more than one stroke.
constexpr std::u16string_view kSeveralStrokes = u"óòìÓÒÌàâêèëïîôùûÿÀÂÊÈËÏÎÔÙÛŸ%=÷¡¿ÁáÉéÍíÑñÓóÚúÜü«»\"€£…#;!:?ij";
// With one.
constexpr std::u16string_view kOneStroke = u"o623'clCO0-,.()/{|}~<>\u000D\u0020\u0008·";
// With two.
constexpr std::u16string_view kTwoStrokes = u"¡¿?!\"«»:;=$+£óÓ";
// With three or more.
constexpr std::u16string_view kThreeStrokes = u"#…€";
// Small marks that don't stand at the top of the line.
constexpr std::u16string_view kLowMarks = u",-.\u0008_·~、。";

}  // namespace

int FindInCand(uint16_t code, const HcrPathSeg& seg) {
  const uint16_t* end = seg.candCode + std::clamp<int>(seg.candCount, 0, kMaxSegCands);
  const uint16_t* found = std::find(seg.candCode, end, code);
  return found == end ? -1 : static_cast<int>(found - seg.candCode);
}

void ShiftDown(HcrPathSeg* seg, int from, int to) {
  std::copy_backward(seg->candCode + from, seg->candCode + to, seg->candCode + to + 1);
  std::copy_backward(seg->candDist + from, seg->candDist + to, seg->candDist + to + 1);
}

void ReArrangeCand(uint16_t code, int place, HcrPathSeg* seg, uint16_t* placed) {
  if (place >= kMaxSegCands) return;
  uint16_t *codes = seg->candCode, *scores = seg->candDist;
  const int at = FindInCand(code, *seg);
  if (at > place) {
    std::swap(codes[at], codes[place]);
  } else if (at < 0) {
    const int count = std::min(seg->candCount + 1, kMaxSegCands);
    if (place < count) ShiftDown(seg, place, count - 1);
    codes[place] = code;
    if (place + 1 < kMaxSegCands && scores[place] != 0xFFFF) {
      scores[place + 1] = static_cast<uint16_t>(scores[place] + 1);
    }
    seg->candCount = static_cast<int16_t>(count);
  }
  *placed = codes[place];
}

uint16_t PutAt(uint16_t code, int place, HcrPathSeg* seg) {
  uint16_t placed = seg->candCode[std::min(place, kMaxSegCands - 1)];
  ReArrangeCand(code, place, seg, &placed);
  return placed;
}

uint16_t SetAt(uint16_t code, int place, HcrPathSeg* seg) {
  uint16_t* codes = seg->candCode;
  const int at = FindInCand(code, *seg);
  if (at > place) std::swap(codes[at], codes[place]);
  if (at < 0) codes[place] = code;
  return codes[place];
}

void InsertBehind(uint16_t code, int place, HcrPathSeg* seg) {
  const int at = place + 1;
  if (at >= kMaxSegCands) return;
  const int count = std::min(seg->candCount + 1, kMaxSegCands);
  ShiftDown(seg, at, count - 1);
  seg->candCode[at] = code;
  if (seg->candDist[place] != 0xFFFF) seg->candDist[at] = static_cast<uint16_t>(seg->candDist[place] + 1);
  seg->candCount = static_cast<int16_t>(count);
}

void TakeNextScore(int place, HcrPathSeg* seg) {
  if (place + 1 < kMaxSegCands) seg->candDist[place] = seg->candDist[place + 1];
}

void RemoveAt(int place, HcrPathSeg* seg) {
  const int last = --seg->candCount;
  std::copy(seg->candCode + place + 1, seg->candCode + last + 1, seg->candCode + place);
  std::copy(seg->candDist + place + 1, seg->candDist + last + 1, seg->candDist + place);
  seg->candCode[last] = seg->candDist[last] = 0xFFFF;
}

void CandSieve::finish(bool dropsDoubles) {
  uint16_t* codes = seg_->candCode;
  int end = kept_;
  for (int i = 0; i < demotedCount_; ++i) {
    if (dropsDoubles && std::find(codes, codes + kept_, demoted_[i]) != codes + kept_) {
      --seg_->candCount;
    } else if (end < kMaxSegCands) {
      codes[end++] = demoted_[i];
    }
  }
}

int hcrMakeArrange(int count, uint16_t* codes, std::u16string_view set, Move move) {
  return ArrangeCodes(count, codes, move, [set](uint16_t code) { return IsIn(set, code); });
}

void PutFirst(uint16_t code, int count, uint16_t* codes) {
  const int at = static_cast<int>(std::find(codes, codes + count, code) - codes);
  for (int i = std::min(at, count - 1); i > 0; --i) codes[i] = codes[i - 1];
  codes[0] = code;
}

void SinglePntProcess(HcrPathSeg* seg) {
  uint16_t* codes = seg->candCode;
  const int stop = FindInCand(kFullStop, *seg), dot = FindInCand(kMiddleDot, *seg);
  if (stop >= 1 && codes[0] != kMiddleDot) {
    std::swap(codes[0], codes[stop]);
  } else if (dot >= 1 && codes[0] != kFullStop) {
    std::swap(codes[0], codes[dot]);
  } else if (stop < 0 && dot < 0) {
    codes[0] = kFullStop;
    codes[1] = kMiddleDot;
  }
}

void DotDelInCandBySize(const HcrPostInput& input, HcrPathSeg* seg) {
  const int size = 3 * input.engine->refSize;
  if (4 * SegWidth(*seg) <= size && 4 * SegHeight(*seg) <= size) return;
  hcrMakeArrange(seg->candCount, seg->candCode, u".·", Move::kToBack);
}

void PromoteByDot(int count, const StruChar& character) {
  const HcrPathSeg& seg = *character.seg;
  for (int i = 0; i < seg.primCount; ++i) {
    const HcrStrokeBox& stroke = character.stroke(i);
    if (!hcrIsDotStroke(character.unit->ink + 2 * stroke.firstPoint, stroke.pointCount + 2, 9)) continue;
    if (stroke.top == seg.top) hcrMakeArrange(count, character.seg->candCode, u"i", Move::kToFront);
    if (stroke.bottom == seg.bottom) hcrMakeArrange(count, character.seg->candCode, u"!?", Move::kToFront);
    return;
  }
}

void StrokeNumBaseProc(int count, const StruChar& character) {
  const HcrPathSeg& seg = *character.seg;
  const StruUnit& unit = *character.unit;
  uint16_t* codes = character.seg->candCode;
  auto demote = [&](std::u16string_view set) { hcrMakeArrange(count, codes, set, Move::kToBack); };
  if (seg.primCount == 1) {
    const int area = std::min<int>(character.engine().areaHeight, 200);
    if (20 * SegHeight(seg) < area && character.inkLength <= 24) {
      const bool high = 4 * (seg.bottom - unit.extentTop) < unit.extentHeight();
      hcrMakeArrange(count, codes, high ? u"'" : kLowMarks, Move::kToFront);
      return;
    }
    demote(kSeveralStrokes);
    demote(kTwoStrokes);
    demote(kThreeStrokes);
    return;
  }
  demote(kOneStroke);
  demote(seg.primCount == 2 ? kThreeStrokes : kTwoStrokes);
}

void hcrPromoteByStrokeNum(int count, HcrPathSeg* seg, int tinyStrokes, int inkLength) {
  // By the number of dots, then of strokes.
  constexpr std::u16string_view kSets[3][3] = {
      {u".,'·", u"Aij:;!?¡ÉéÂâÇçÈèÊêÎîÔôÙùÛûÓóÀàÌìÒòÁáÍíÚú¿\"", u"AÉéÂâÈèÊêÎîÔôÙùÛûÓóÀàÌìÒòÁáÍíÚúüÜËëïÏÖöÄäÿŸ…ij"},
      {u"", u";:\"", u"üÜËëïÏÖöÄäÿŸ…ij"},
      {u"", u"", u"…"},
  };
  if (tinyStrokes < 1 || tinyStrokes > 3 || seg->primCount < 1 || seg->primCount > 3) return;
  const bool twoTaps = inkLength == 5;
  if (tinyStrokes == 2 && seg->primCount == 2 && twoTaps) {
    // Here the tenth candidate only moves on, behind the list.
    PutFirst(':', kMaxCandidates + 1, seg->candCode);
    return;
  }
  hcrMakeArrange(count, seg->candCode, kSets[tinyStrokes - 1][seg->primCount - 1], Move::kToFront);
}
