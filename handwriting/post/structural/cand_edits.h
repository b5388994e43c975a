// Edits of a character's candidate list, by which every structural rule ends.
//
// A list has up to 15 codes, best first, with their scores beside them. Most edits move codes only: the scores keep
// their places.
#pragma once

#include <cstdint>
#include <string_view>

#include "handwriting/post/structural/stroke_boxes.h"

// The place of a candidate, or -1.
int FindInCand(uint16_t code, const HcrPathSeg& seg);
// Moves places `from` to `to` - 1 one down, codes and scores, over what stands at `to`.
void ShiftDown(HcrPathSeg* seg, int from, int to);
// Brings a code to a place: swaps it there from further down, inserts it when absent, and leaves it further up.
// `placed` becomes the code that then stands there. A place behind the list changes nothing.
void ReArrangeCand(uint16_t code, int place, HcrPathSeg* seg, uint16_t* placed);

// The same, returning that code.
uint16_t PutAt(uint16_t code, int place, HcrPathSeg* seg);
// Like it, but an absent code takes the place of the one that stands there.
uint16_t SetAt(uint16_t code, int place, HcrPathSeg* seg);
// Inserts a code right behind a place, scored one worse. Behind the last place there is no room.
void InsertBehind(uint16_t code, int place, HcrPathSeg* seg);
// Takes a candidate out, with its score.
void RemoveAt(int place, HcrPathSeg* seg);
// A demoted candidate leaves its place to the next one's score.
void TakeNextScore(int place, HcrPathSeg* seg);

// One pass over a list: the kept codes close up in front while it is read, the demoted ones follow in the end.
class CandSieve {
 public:
  explicit CandSieve(HcrPathSeg* seg) : seg_(seg) {}
  void keep(uint16_t code) { seg_->candCode[kept_++] = code; }
  void demote(uint16_t code) {
    if (demotedCount_ < kMaxSegCands) demoted_[demotedCount_++] = code;
  }
  int demotedCount() const { return demotedCount_; }
  // A demoted code that was kept as well is dropped, unless doubles may stay, and so is what finds no room.
  void finish(bool dropsDoubles = true);

 private:
  HcrPathSeg* seg_;
  uint16_t demoted_[kMaxSegCands];
  int kept_ = 0, demotedCount_ = 0;
};

enum class Move { kToFront, kToBack };
// Moves the members of a set among the first `count` codes; both groups keep their order. Returns `count`, or how many
// are no members when they went to the back.
int hcrMakeArrange(int count, uint16_t* codes, std::u16string_view set, Move move);
// The same for any test.
template <typename IsMember>
int ArrangeCodes(int count, uint16_t* codes, Move move, IsMember isMember);
// Puts a code first among the first `count`. One that is absent pushes the last out.
void PutFirst(uint16_t code, int count, uint16_t* codes);

// A tap is a full stop or a middle dot.
void SinglePntProcess(HcrPathSeg* seg);
// What is large is no dot.
void DotDelInCandBySize(const HcrPostInput& input, HcrPathSeg* seg);
// The dot of "i" is its top, that of "!" and "?" its foot. Moves them by the first dot among the strokes.
void PromoteByDot(int count, const StruChar& character);
// Characters that take another number of strokes than were written go back.
void StrokeNumBaseProc(int count, const StruChar& character);
// Characters that have as many dots as were written come forward.
void hcrPromoteByStrokeNum(int count, HcrPathSeg* seg, int tinyStrokes, int inkLength);

template <typename IsMember>
int ArrangeCodes(int count, uint16_t* codes, Move move, IsMember isMember) {
  uint16_t members[kMaxSegCands], others[kMaxSegCands];
  int memberCount = 0, otherCount = 0;
  for (int i = 0; i < count && codes[i] != 0; ++i) {
    if (isMember(codes[i])) {
      members[memberCount++] = codes[i];
    } else {
      others[otherCount++] = codes[i];
    }
  }
  const bool toFront = move == Move::kToFront;
  for (int i = 0; i < memberCount; ++i) codes[toFront ? i : otherCount + i] = members[i];
  for (int i = 0; i < otherCount; ++i) codes[toFront ? memberCount + i : i] = others[i];
  return toFront ? count : otherCount;
}
