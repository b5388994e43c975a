// A mark lies above the middle of the line and above or beside a letter; bars of T, F or 5 must not be taken for one.
#include "handwriting/segment/flows/small_marks.h"

#include <initializer_list>

#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/measures/stroke_shapes.h"

namespace {

// Values of a stroke's `kind` that the rules below test. Marks itself sets only kDot and kFlat;
// the other two must have been set before.
enum Kind : uint16_t { kFlat = 0, kUpright = 1, kDot = 3, kFallingRight = 22 };

bool Contains(const HcrStrokeInfo& s, int x) { return s.x0 < x && x < s.x1; }
// Here `s` is the inner stroke, while in Contains it is the outer one. Both together describe a
// bar that runs across the middle of another stroke without leaving its height.
bool IsWithinRows(const HcrStrokeInfo& s, const HcrStrokeInfo& other) { return s.y0 > other.y0 && s.y1 < other.y1; }
bool IsAbove(const HcrStrokeInfo& s, const HcrStrokeInfo& other) { return s.y1 < other.y0; }

// Works directly on the line's strokes: `kind` and `flag` are written there, and later tests read
// what earlier ones wrote. An index into `strokes` and the same index into `ordered` generally
// mean different strokes.
struct Marks {
  const HcrSegLineInfo& line;
  HcrStrokeInfo* strokes;
  int count;
  int refHeight, refWidth;
  int top = 0, bottom = 0, centre = 0;  // means of the ordinary strokes

  explicit Marks(const HcrSegLineInfo& line)
      : line(line),
        strokes(line.prims),
        count(line.primCount),
        refHeight(line.params->avgTallH),
        refWidth(line.params->avgWideW) {
    int ordinary = 0, tops = 0, bottoms = 0, centres = 0, allTops = 0, allBottoms = 0;
    for (int i = 0; i < count; ++i) {
      HcrStrokeInfo& s = strokes[i];
      allTops += s.y0;
      allBottoms += s.y1;
      // The test for dots comes first, so a stroke that is both a dot and flat gets kDot.
      if (hcrIsDot(line, i, kPreparedStrokesOfLine)) {
        s.kind = kDot;
      } else if (isFlat(i)) {
        s.kind = kFlat;
      } else if (s.h <= 3 * s.w && s.w <= 3 * s.h) {
        tops += s.y0;
        bottoms += s.y1;
        centres += s.meanY;
        ++ordinary;
      }
    }
    // Rounds to the nearest: 31 over 3 gives 10, and 32 over 3 gives 11. `n` must not be 0, which
    // is why an empty line never gets here.
    const auto mean = [](int sum, int n) { return (sum + n / 2) / n; };
    top = ordinary ? mean(tops, ordinary) : mean(allTops, count);
    bottom = ordinary ? mean(bottoms, ordinary) : mean(allBottoms, count);
    // Without ordinary strokes this is 0, and isHighAboveNeighbour then compares with -refHeight /
    // 3.
    centre = ordinary ? mean(centres, ordinary) : 0;
    line.params->meanTop = static_cast<uint16_t>(top);
    line.params->meanBottom = static_cast<uint16_t>(bottom);
  }

  bool isFlat(int i) const { return hcrIsHori(line, i, kPreparedStrokesOfLine); }
  HcrStrokeInfo& ordered(int i) const { return strokes[line.order[i]]; }
  // Accepts -1, so callers may ask for the stroke before the first one.
  bool isMarked(int i) const { return i >= 0 && strokes[i].flag == kSmallMark; }
  bool isLetterSized(const HcrStrokeInfo& s) const { return s.h > 0.8 * refHeight && s.w > 0.8 * refWidth; }
  bool isAboveNeighbour(int i) const {
    return (i > 0 && IsAbove(strokes[i], strokes[i - 1])) || (i + 1 < count && IsAbove(strokes[i], strokes[i + 1]));
  }
  // With a centre of 60 and a refHeight of 30, the stroke's mean must be less than 50.
  bool isHighAboveNeighbour(int i) const { return strokes[i].meanY < centre - refHeight / 3 && isAboveNeighbour(i); }
  // Below the bar of a letter with a stem, such as 5.
  bool endsBarredLetter(int i) const {
    // At least one more stroke must follow, so this never holds for the last stroke of a line.
    return i >= 2 && count >= 5 && count - i >= 2 && strokes[i - 2].kind == kUpright && strokes[i - 1].kind == kFlat &&
           IsAbove(strokes[i - 1], strokes[i]);
  }
  // The next stroke crosses the previous one, so this one is no mark of either.
  bool isBeforeCrossBar(int i) const {
    return i > 0 && i + 1 < count && Contains(strokes[i + 1], strokes[i - 1].cx) &&
           IsWithinRows(strokes[i + 1], strokes[i - 1]);
  }

  bool crossesNeighbour(int i) const;
  bool followsMark(int i);
  bool isBarOverLetter(int i) const;
  bool isPartOfLetter(int i) const;
  bool isHighMark(int i) const;
  bool isLowMark(int i) const;
  bool isMark(int i);
  void lookAgain(int i);
};

// True for a stroke that belongs to a neighbour as its cross bar; isMark then refuses it before
// any other rule.
bool Marks::crossesNeighbour(int i) const {
  const HcrStrokeInfo& s = strokes[i];
  const HcrStrokeInfo* previous = i > 0 ? &strokes[i - 1] : nullptr;
  const HcrStrokeInfo* next = i + 1 < count ? &strokes[i + 1] : nullptr;
  if (previous && Contains(s, previous->cx) && IsWithinRows(s, *previous)) return true;
  if (next && Contains(s, next->cx) && IsWithinRows(s, *next)) return true;
  // The looser tests below are for strokes wider than one and a half times their height: 30 by 20
  // is still too narrow.
  if (10 * s.w <= 15 * s.h) return false;
  return (previous && s.x0 < previous->x0 && s.y0 > previous->y0) || (next && s.y0 > next->y0 && Contains(s, next->cx));
}

// Marks come in groups. A stroke that stands behind one from left to right and ends higher is marked at once.
bool Marks::followsMark(int i) {
  HcrStrokeInfo& inOrder = ordered(i);
  if (ordered(i - 1).flag == kSmallMark && inOrder.y1 < ordered(i - 1).y1) inOrder.flag = kSmallMark;
  if (isMarked(i)) return true;
  if (i < 2 || !isMarked(i - 1)) return false;
  const HcrStrokeInfo &s = strokes[i], &previous = strokes[i - 1], &second = strokes[i - 2];
  // Both this stroke and the marked one before it lie over the width of the stroke before them,
  // like two dots over one letter.
  const bool isEnclosed = second.x0 < previous.x0 && second.x0 < s.x0 && second.x1 > previous.x1 && second.x1 > s.x1;
  return (isEnclosed && s.cy < second.y0) || s.y1 < previous.y1;
}

bool Marks::isBarOverLetter(int i) const {
  if (i == 0) return false;
  const HcrStrokeInfo &s = strokes[i], &previous = strokes[i - 1];
  // The space between bar and letter must be larger than the bar is high: with h 4 and y1 14, the
  // letter has to start at 19 or lower.
  const auto isOver = [&](const HcrStrokeInfo& other) { return other.y0 - s.y1 > s.h && isLetterSized(other); };
  return Contains(s, previous.cx) && (isOver(previous) || (i + 1 < count && isOver(strokes[i + 1])));
}

// Spans the next two strokes, or is the first of three that make a letter.
bool Marks::isPartOfLetter(int i) const {
  if (i + 2 >= count) return false;
  // This test goes by the order from left to right and the one below by the stored order, so the
  // two may judge different strokes.
  const HcrStrokeInfo& inOrder = ordered(i);
  if (i >= 1 && ordered(i - 1).kind == kUpright && inOrder.x0 < ordered(i - 1).x0 &&
      Contains(inOrder, ordered(i + 1).cx) && Contains(inOrder, ordered(i + 2).cx)) {
    return true;
  }
  const HcrStrokeInfo &s = strokes[i], &next = strokes[i + 1], &third = strokes[i + 2];
  return s.kind == kFlat && next.kind == kFallingRight && Contains(s, next.cx) && Contains(third, next.cx) &&
         IsWithinRows(third, next);
}

// The stroke lies wholly above the usual letters.
bool Marks::isHighMark(int i) const {
  // The first stroke has nothing before it that it could complete, so its height alone decides.
  if (i == 0) return true;
  const HcrStrokeInfo &s = strokes[i], &previous = strokes[i - 1];
  const bool followsStem = previous.kind == kUpright;
  if (followsStem && previous.h > refHeight && isBeforeCrossBar(i)) return false;
  if (i >= 2) {
    const HcrStrokeInfo& second = strokes[i - 2];
    if (second.kind == kFallingRight && IsWithinRows(previous, second) && Contains(previous, second.cx) &&
        Contains(s, second.cx)) {
      return false;
    }
  }
  // A letter-sized stroke that starts left of a stem, with its middle below the stem's top, is
  // part of that letter.
  return !(followsStem && previous.y0 < s.cy && isLetterSized(s) && s.x0 < previous.x0);
}

bool Marks::isLowMark(int i) const {
  const HcrStrokeInfo& s = strokes[i];
  if (s.h < refHeight / 3) {
    // The two refusals come first, because a small stroke inside a letter could also pass the test
    // for height below.
    if (isBeforeCrossBar(i) && strokes[i + 1].kind == kFlat && strokes[i - 1].kind == kFallingRight) return false;
    if (endsBarredLetter(i)) return false;
    if (isHighAboveNeighbour(i) || isMarked(i - 1)) return true;
  }
  if (i == 0) return false;
  const HcrStrokeInfo& previous = strokes[i - 1];
  // Holds for strokes of any height: above the previous stroke and strictly within its width.
  return IsAbove(s, previous) && s.x0 > previous.x0 && s.x1 < previous.x1;
}

// The order of the tests matters. A crossing refuses everything; dots and followers of a mark are
// accepted even below the middle of the line; the rest must end above it.
bool Marks::isMark(int i) {
  const HcrStrokeInfo& s = strokes[i];
  if (crossesNeighbour(i)) return false;
  if (s.kind == kDot && i >= 1) {
    if (endsBarredLetter(i)) return false;
    // Relies on FindSmallMarks going upwards, so that the stroke before has been decided.
    if (isHighAboveNeighbour(i) || isMarked(i - 1)) return true;
  }
  if (i >= 1 && followsMark(i)) return true;
  // With a top of 20 and a bottom of 60, a stroke that ends at 41 is too low, and one that ends at
  // 40 goes on.
  if (2 * s.y1 > top + bottom) return false;
  // For a wide bar this answer is final, so that the bar of a letter can't pass as a high mark.
  if (s.w > refWidth && isFlat(i)) return isBarOverLetter(i);
  if (isPartOfLetter(i)) return false;
  return s.y1 < top ? isHighMark(i) : isLowMark(i);
}

// Goes by the order from left to right, once all marks of the first look are known.
void Marks::lookAgain(int i) {
  HcrStrokeInfo& s = ordered(i);
  const HcrStrokeInfo* before = i > 0 ? &ordered(i - 1) : nullptr;
  const HcrStrokeInfo* behind = i + 1 < count ? &ordered(i + 1) : nullptr;
  if (s.flag == kSmallMark) {
    if (before && behind && isFlat(line.order[i]) && before->kind == kUpright && behind->kind == kFlat &&
        Contains(s, before->cx) && Contains(s, behind->cx)) {
      // A flat stroke may still carry kDot from the constructor. Between an upright and a flat
      // stroke, both of which it spans, it counts as a bar.
      s.kind = kFlat;
    }
    return;
  }
  for (const HcrStrokeInfo* other : {before, behind}) {
    if (other && Contains(s, other->cx) && IsWithinRows(s, *other)) return;
  }
  const bool isOverNeighbour = (before && IsAbove(s, *before)) || (behind && IsAbove(s, *behind));
  // Adds only dots that the first look missed because their neighbours in the stored order were
  // not the ones beside them.
  if (s.kind == kDot && 2 * s.y1 < top + bottom && isOverNeighbour) s.flag = kSmallMark;
}

}  // namespace

// Sets flags and never clears one, so a stroke that comes in with kSmallMark counts as a mark from
// the start.
void FindSmallMarks(const HcrSegLineInfo& line) {
  if (line.primCount < 1) return;
  Marks marks(line);
  for (int i = 0; i < marks.count; ++i) {
    if (marks.isMark(i)) marks.strokes[i].flag = kSmallMark;
  }
  for (int i = 0; i < marks.count; ++i) marks.lookAgain(i);
}
