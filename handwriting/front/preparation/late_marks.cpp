#include "handwriting/front/preparation/late_marks.h"

#include <algorithm>

#include "handwriting/front/preparation/stroke_box.h"
#include "handwriting/hmm/records/line.h"

namespace {

// Small letters have others beside them, and a small joined word is wider than high.
bool IsSmallAndAlone(const HcrHmmLineRec& page, int stroke) {
  const int highest = page.stats->maxH;
  const StrokeBox box(page.pageStrokes[stroke]);
  if (3 * box.height() > highest || 2 * box.width() > highest) return false;
  if (5 * box.height() > highest && box.width() > box.height()) return false;
  if (stroke + 1 == page.pageStrokeCount) return true;
  const StrokeBox next(page.pageStrokes[stroke + 1]);
  return 4 * std::max(box.gapTo(next), next.y0 - box.y1) >= highest;
}

// The first letter of the line that a mark stands over or beside; null for what is no mark. A comma may begin a little
// below its letter.
const HcrStrokeInfo* LetterOf(const HcrHmmLineRec& page, int start, int stroke) {
  if (!IsSmallAndAlone(page, stroke)) return nullptr;
  const int highest = page.stats->maxH;
  const HcrStrokeInfo* const strokes = page.pageStrokes;
  const StrokeBox mark(strokes[stroke]);
  const HcrStrokeInfo* const letter = std::find_if(strokes + start, strokes + stroke, [&](const HcrStrokeInfo& other) {
    const StrokeBox box(other);
    return 2 * mark.gapTo(box) < highest && 5 * (mark.y0 - box.y1) <= highest;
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
      const bool isDot = 4 * other.h <= highest;
      const bool isAbove = (isDot ? 5 : 2) * (mark.y0 - Signed(other.y1)) > highest;
      return !isAbove && 6 * (Signed(other.x0) - mark.x1) > highest;
    };
    std::rotate(std::find_if(page->pageStrokes + start, stroke, isBehind), stroke, stroke + 1);
  }
}
