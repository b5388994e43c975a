/*
 * Traces the characters of a text back to their strokes, through TextPlaces, and hands that ink on
 * in two forms. Characters are described by runs that point into the line's own stroke points,
 * while words get a copy of their ink in a shared work area. Words must be copied in order,
 * because each starts where the one before it ends.
 */
#include "handwriting/post/lines/text_ink.h"

#include <algorithm>
#include <iterator>

#include "handwriting/ground/engine_state.h"

namespace {

// Runs of consecutive strokes. One more than there is room for goes on to the end of the last one.
void FillRuns(const HcrPostInput& input, const uint16_t* strokes, int count, HwrCharInfo* info) {
  constexpr int kMaxRuns = std::size(HwrCharInfo().inkRun);
  int runs = 0;
  const uint16_t* start = nullptr;
  for (int i = 0; i < count; ++i) {
    const HcrStrokeInfo& stroke = input.strokes[strokes[i]];
    const uint16_t* points = input.strokePoints + 2 * stroke.lineFirstPoint;
    // Strokes 3, 4, 7 make two runs, provided the numbers come in ascending order.
    if (i == 0 || (strokes[i] != strokes[i - 1] + 1 && runs < kMaxRuns)) info->inkRun[runs++] = start = points;
    // The length runs from the start of the run to the end of this stroke, plus one for its
    // closing pair: 21 pairs ahead and 15 points give 37.
    info->runLength[runs - 1] = static_cast<uint16_t>((points - start) / 2 + stroke.pointCount + 1);
  }
  info->runCount = static_cast<uint16_t>(runs);
}

}  // namespace

int TextPlaces::strokesAt(int place, uint16_t (&strokes)[2 * kMaxSegStrokes]) const {
  uint16_t* end = strokes;
  const auto add = [&end](const HcrPathSeg& seg) {
    end = std::copy_n(seg.prims, std::min<int>(seg.primCount, kMaxSegStrokes), end);
  };
  add(at(place));
  // Each of the two adds at most kMaxSegStrokes, which is why the array has twice that room.
  if (place == joined) add(path.segs[place + 1]);
  return static_cast<int>(end - strokes);
}

void InkWriter::put(const uint16_t* points, int pairs) {
  if (pairs_ + pairs <= room_) std::copy_n(points, 2 * pairs, out_ + 2 * pairs_);
  // Pairs that did not fit are counted too. Nothing more is written after that, and end() can tell
  // from the count.
  pairs_ += pairs;
}
void InkWriter::add(const uint16_t* points, const HcrStrokeInfo& stroke) {
  constexpr uint16_t kPenUp[] = {0xFFFF, 0};
  put(points + 2 * stroke.lineFirstPoint, stroke.pointCount);
  put(kPenUp, 1);
}
int InkWriter::end() {
  constexpr uint16_t kEnd[] = {0xFFFF, 0xFFFF};
  put(kEnd, 1);
  return pairs_ <= room_ ? pairs_ : 0;
}

void hcrPostFillCharInfo(const HcrPostInput& input, const TextPlaces& places) {
  HwrEngineState* state = input.engine;
  if (!state->charInfoOut) return;
  uint16_t& known = state->pageCounters[input.lineIndex];
  for (int place = 0; place < places.count() && known < kMaxPathSegs; ++place, ++known) {
    uint16_t strokes[2 * kMaxSegStrokes];
    const int count = places.strokesAt(place, strokes);
    // FillRuns needs ascending numbers, and the strokes of a joined pair may interleave.
    std::sort(strokes, strokes + count);
    HwrCharInfo* info = state->charInfoOut + kMaxPathSegs * input.lineIndex + place;
    info->line = input.lineIndex;
    FillRuns(input, strokes, count, info);
  }
}

bool hcrPostGetWordInk(const HcrPostInput& input, const TextPlaces& places, HwrWordRegion* word) {
  HwrEngineState* state = input.engine;
  const uint32_t area = state->textWorkArea.offset;
  uint32_t start = area;
  // A pair takes 4 bytes. A word that failed has a count of 0, so the next one starts at the same
  // offset.
  if (word > state->wordRegions) start = word[-1].ink.offset + 4u * word[-1].pointCount;
  word->ink = {start};
  InkWriter writer(word->ink.in(state), static_cast<int>(area + kInkAreaBytes - start) / 4);
  const int end = std::min(word->start + word->span, places.count());
  for (int place = word->start; place < end; ++place) {
    if (places.at(place).candCode[0] == ' ') {
      // Only a space in the last place shortens the word; one further inside is merely skipped.
      if (place == word->start + word->span - 1) --word->span;
      continue;
    }
    uint16_t strokes[2 * kMaxSegStrokes];
    const int count = places.strokesAt(place, strokes);
    for (int i = 0; i < count; ++i) writer.add(input.strokePoints, input.strokes[strokes[i]]);
  }
  word->pointCount = static_cast<uint16_t>(writer.end());
  return word->pointCount > 0;
}
