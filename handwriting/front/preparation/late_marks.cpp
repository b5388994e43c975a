#include "handwriting/front/preparation/late_marks.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/front/preparation/stroke_box.h"
#include "handwriting/hmm/records/line.h"

namespace {

// Also through it, but not down at its tail, where another line may begin.
bool IsOver(const StrokeBox& mark, const StrokeBox& letter) {
  return mark.gapTo(letter) < 0 && 4 * (mark.y1 - letter.y0) <= 3 * letter.height();
}

// A comma may begin a little below its letter.
bool IsBeside(const StrokeBox& mark, const StrokeBox& letter, int highest) {
  return 2 * mark.gapTo(letter) < highest && 5 * (mark.y0 - letter.y1) <= highest;
}

// Letters go up and down.
bool GoesAcross(const HcrHmmLineRec& page, const HcrStrokeInfo& stroke) {
  int across = 0, down = 0;
  const uint16_t* point = page.pageInk + 2 * stroke.pageFirstPoint;
  for (int i = 1; i < stroke.pointCount; ++i, point += 2) {
    across += std::abs(Signed(point[2]) - Signed(point[0]));
    down += std::abs(Signed(point[3]) - Signed(point[1]));
  }
  return 2 * down < across;
}

// `before` strokes were written before it.
bool IsUnderline(const HcrHmmLineRec& page, int before, const HcrStrokeInfo& stroke) {
  const int highest = page.stats->maxH;
  if (stroke.w <= highest || stroke.w < 4 * stroke.h || !GoesAcross(page, stroke)) return false;
  const StrokeBox line(stroke);
  const int y = Signed(stroke.cy);
  bool isUnderWords = false;
  for (const HcrStrokeInfo* letter = page.pageStrokes; letter < page.pageStrokes + before; ++letter) {
    const StrokeBox box(*letter);
    const int x = Signed(letter->cx);
    if (x < line.x0 || x > line.x1 || box.y0 > line.y1) continue;
    const bool isBarOf = box.y1 > y && 2 * letter->w > stroke.w;  // through a tail it may go
    if (isBarOf || Signed(letter->cy) >= y) return false;
    isUnderWords |= line.y0 - box.y1 < highest && !GoesAcross(page, *letter);
  }
  return isUnderWords;
}

}  // namespace

bool IsSmallAndAlone(const HcrHmmLineRec& page, int stroke) {
  const int highest = page.stats->maxH;
  const StrokeBox box(page.pageStrokes[stroke]);
  if (3 * box.height() > highest || 2 * box.width() > highest) return false;
  if (stroke + 1 == page.pageStrokeCount) return true;
  const StrokeBox next(page.pageStrokes[stroke + 1]);
  return 4 * std::max(box.gapTo(next), next.y0 - box.y1) >= highest;
}

bool IsLateMark(const HcrHmmLineRec& page, int start, int stroke) {
  const StrokeBox mark(page.pageStrokes[stroke]);
  const bool isAlone = IsSmallAndAlone(page, stroke);
  return std::any_of(page.pageStrokes + start, page.pageStrokes + stroke, [&](const HcrStrokeInfo& letter) {
    return IsOver(mark, StrokeBox(letter)) || (isAlone && IsBeside(mark, StrokeBox(letter), page.stats->maxH));
  });
}

void DropUnderlines(HcrHmmLineRec* page) {
  HcrStrokeInfo* const strokes = page->pageStrokes;
  int kept = 0;
  for (int i = 0; i < page->pageStrokeCount; ++i) {
    if (!IsUnderline(*page, kept, strokes[i])) strokes[kept++] = strokes[i];
  }
  page->pageStrokeCount = static_cast<int16_t>(kept);
}

void PutLateMarksBack(HcrHmmLineRec* page, int start, int end) {
  const int highest = page->stats->maxH;
  HcrStrokeInfo* const first = page->pageStrokes + start;
  for (int i = start + 1; i < end; ++i) {
    HcrStrokeInfo* const stroke = page->pageStrokes + i;
    const StrokeBox mark(*stroke);
    const auto isLowBeside = [&](const HcrStrokeInfo& letter) {
      return Signed(letter.cy) < Signed(stroke->cy) && IsBeside(mark, StrokeBox(letter), highest);
    };
    // The last lines of a long page are read as one: letters far above the mark belong to another.
    const auto isBehind = [&](const HcrStrokeInfo& letter) {
      const bool isAbove = 2 * (mark.y0 - Signed(letter.y1)) > highest;
      return !isAbove && 4 * (Signed(letter.x0) - mark.x1) > highest && 3 * letter.h > highest;
    };
    if (!IsSmallAndAlone(*page, i) || std::none_of(first, stroke, isLowBeside)) continue;
    std::rotate(std::find_if(first, stroke, isBehind), stroke, stroke + 1);
  }
}
