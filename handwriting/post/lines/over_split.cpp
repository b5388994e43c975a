/*
 * Finds the first pair of neighbours in path 0 that overlap and have many strokes, lets the
 * recogniser read each alone and both together, and replaces the pair in the first text when the
 * joint reading holds up. The readings share one ink area, so each writes its ink anew.
 */
#include "handwriting/post/lines/over_split.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/look_alikes.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/lines/text_ink.h"
#include "handwriting/segment/recognition/recogniser.h"

namespace {

constexpr int kManyStrokes = 31;
constexpr uint16_t kUnread = 0xFFFF;

bool IsOneCharacter(const HcrPathSeg& a, const HcrPathSeg& b) {
  if (a.primCount + b.primCount <= kManyStrokes) return false;
  // The factor 4 asks for more than a quarter of either width: 0 to 39 is 40 wide, and an overlap
  // of 11 gives 44 and passes, while 10 gives 40 and does not.
  const int overlap = 4 * (std::min(a.right, b.right) - std::max(a.left, b.left));
  return overlap > 0 && (overlap > a.right - a.left + 1 || overlap > b.right - b.left + 1);
}

struct Best {
  uint16_t code = 0xFFFF;
  uint16_t distance = kUnread;
};

// Reads characters that follow one another as one.
Best Read(const HcrPostInput& input, const HcrPathSeg* first, int count) {
  uint16_t* ink = AreaOf<uint16_t>(input.engine, kAreaCharInk);  // the recogniser rewrites it
  InkWriter writer(ink, kMaxInkPairs);
  for (const HcrPathSeg* seg = first; seg < first + count; ++seg) {
    const int strokes = std::min<int>(seg->primCount, kMaxSegStrokes);
    for (int i = 0; i < strokes; ++i) writer.add(input.primPoints, input.prims[seg->prims[i]]);
  }
  const int pairs = writer.end();
  if (pairs == 0) return {};
  uint16_t codes[kMaxCandidates], distances[kMaxCandidates];
  ReadCharacter(input.engine, ink, pairs, codes, distances);
  hcrInsertSimilarCandChar(input.engine, codes, distances);
  return {codes[0], distances[0]};
}

}  // namespace

int JoinOverSplitPair(const HcrPostInput& input, HcrSegCandRecord* record) {
  // Places in the text match places in path 0 only if the first text was read from it.
  if (record->candPath != 0) return -1;
  const HcrWordPath& path = input.paths[0];
  int at = 0;
  while (at + 1 < path.segCount && !IsOneCharacter(path.segs[at], path.segs[at + 1])) ++at;
  if (at + 1 >= path.segCount) return -1;

  const Best first = Read(input, path.segs + at, 1), second = Read(input, path.segs + at + 1, 1);
  const Best whole = Read(input, path.segs + at, 2);
  if (first.distance == kUnread || second.distance == kUnread || whole.code == 0xFFFF) return -1;
  // The joint distance may at most equal the mean of the two: with 100 and 140, 120 joins and 121
  // does not.
  if (2 * whole.distance > first.distance + second.distance) return -1;
  uint16_t* text = record->cand[0];
  const int length = LengthOf(text);
  // The end mark moves along, and the second character's place is gone.
  std::copy(text + at + 1, text + length + 1, text + at);
  text[at] = whole.code;
  return at;
}
