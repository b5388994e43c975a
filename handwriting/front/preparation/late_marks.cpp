#include "handwriting/front/preparation/late_marks.h"

#include <algorithm>

#include "handwriting/front/preparation/stroke_box.h"
#include "handwriting/hmm/records/line.h"

namespace {

// Parts of the height of the page's highest stroke: 3 is a third of it. Where people lose words when one is half or
// twice as large, a test fails: late_marks_test.cpp, or european_driver_test.cpp. None does for kAlone and kOtherLine:
// writing in seven fonts is read the same then. `bench/accuracy.sh ink` shows the two of colons [English, it: leaning].
constexpr int kHighestMark = 3, kWidestMark = 2;
constexpr int kHighestHyphen = 5;  // of marks that are wider than high
constexpr int kAlone = 4;          // from a mark to the next stroke, at least
constexpr int kBeside = 2;         // from a mark to its letter, at most
constexpr int kHanging = 5;        // from the foot of the letter down to where its comma begins, at most
constexpr int kBehind = 6;         // from a mark to the letters behind it, at least
constexpr int kOtherLine = 2;      // letters that stand so far above a mark are of another line
constexpr int kHighestDot = 4;     // of a colon
constexpr int kBetweenDots = 5;    // from its upper dot to the lower one, at least

// Small letters have others beside them, and a small joined word is wider than high.
bool IsSmallAndAlone(const HcrHmmLineRec& page, int stroke) {
  const int highest = page.stats->maxH;
  const StrokeBox box(page.pageStrokes[stroke]);
  if (kHighestMark * box.height() > highest || kWidestMark * box.width() > highest) return false;
  if (kHighestHyphen * box.height() > highest && box.width() > box.height()) return false;
  if (stroke + 1 == page.pageStrokeCount) return true;
  const StrokeBox next(page.pageStrokes[stroke + 1]);
  return kAlone * std::max(box.gapTo(next), next.y0 - box.y1) >= highest;
}

// The first letter of the line that a mark stands over or beside; null for what is no mark.
const HcrStrokeInfo* LetterOf(const HcrHmmLineRec& page, int start, int stroke) {
  if (!IsSmallAndAlone(page, stroke)) return nullptr;
  const int highest = page.stats->maxH;
  const HcrStrokeInfo* const strokes = page.pageStrokes;
  const StrokeBox mark(strokes[stroke]);
  const HcrStrokeInfo* const letter = std::find_if(strokes + start, strokes + stroke, [&](const HcrStrokeInfo& other) {
    const StrokeBox box(other);
    return kBeside * mark.gapTo(box) < highest && kHanging * (mark.y0 - box.y1) <= highest;
  });
  return letter == strokes + stroke ? nullptr : letter;
}

}  // namespace

bool IsLateMark(const HcrHmmLineRec& page, int start, int stroke) { return LetterOf(page, start, stroke); }

void PutLateMarksBack(HcrHmmLineRec* page, int start, int end) {
  const int highest = page->stats->maxH;
  for (int i = start + 1; i < end; ++i) {
    HcrStrokeInfo* const stroke = page->pageStrokes + i;
    const HcrStrokeInfo* const letter = LetterOf(*page, start, i);
    const bool isBar = stroke->w > 2 * stroke->h;
    if (!letter || isBar || Signed(stroke->cy) <= Signed(letter->cy)) continue;
    const StrokeBox mark(*stroke);
    // The last lines of a long page are read as one: letters far above the mark belong to another. Nor is it a letter
    // behind the mark when the upper dot of a slanted colon leans over the lower one.
    const auto isBehind = [&](const HcrStrokeInfo& other) {
      const int apart = kHighestDot * other.h <= highest ? kBetweenDots : kOtherLine;
      const bool isAbove = apart * (mark.y0 - Signed(other.y1)) > highest;
      return !isAbove && kBehind * (Signed(other.x0) - mark.x1) > highest;
    };
    std::rotate(std::find_if(page->pageStrokes + start, stroke, isBehind), stroke, stroke + 1);
  }
}
