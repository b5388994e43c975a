/*
 * Sorts and labels stroke records, while the points themselves stay where they were until marks
 * are taken out. Sorting has to come first: it sets the out-of-turn flag by overwriting all
 * others, and the classification reads that flag and adds its own. Setting marks aside compares
 * each record with its neighbours, so it relies on the order from left to right as well. If it
 * removes anything, it closes the gaps in the points and renumbers the records.
 */
#include "handwriting/hmm/line/stroke_order.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/line/direction.h"
#include "handwriting/hmm/line/late_tests.h"
#include "handwriting/hmm/line/scaling.h"

namespace {

// The first of a stroke's points right of x; its point count when there is none.
int FirstRightOf(const HmmPoint* stroke, int pointCount, int x) {
  return static_cast<int>(std::find_if(stroke, stroke + pointCount, [x](HmmPoint p) { return p.x > x; }) - stroke);
}

// Whether stroke b, which ends left of where a ends, was written out of turn. A neighbour that ends only a little
// earlier may simply lie below the tail of a wide stroke.
bool IsOutOfTurn(const HmmPoint* points, const HcrHmmStroke& a, int endA, const HcrHmmStroke& b, int endB,
                 bool neighbours) {
  // If a ends at 100, a stroke that ends at 84 or before is out of turn at once, and one that ends
  // at 88 or later is not behind. Only ends from 85 to 87 depend on the shape, and only for
  // neighbours.
  if (endB + 15 < endA) return true;
  const bool behind = endB + 12 < endA;
  if (!neighbours) return behind;
  const bool underTail = WidthOf(a) > 2 * WidthOf(b) && WidthOf(a) > HeightOf(a) && b.left > a.left + 12;
  if (behind && !underTail) return true;
  if (!underTail) return false;
  // b lies under a's tail. Only a sharp turn in the part of a that runs on beyond b's end still
  // makes b out of turn; a smooth tail doesn't.
  const HmmPoint* stroke = points + a.firstPoint;
  const int count = a.pointCount, k = FirstRightOf(stroke, count, endB);
  if (behind && count - k >= 6 && CheckCurveSmooth1(stroke, k, count - 1, 45) == kSharpTurn) return true;
  return endB + 8 < a.right && count - k > 9 && CheckCurveSmooth1(stroke, k, count - 3, 90) == kSharpTurn;
}

}  // namespace

void OrderStrokes(const HmmPoint* points, HcrHmmLineGeom* geom) {
  HcrHmmStroke* strokes = geom->strokes;
  const int count = geom->strokeCount;
  uint16_t ends[kPreparedStrokes];
  for (int i = 0; i < count; ++i) ends[i] = strokes[i].right;
  for (int i = 0; i + 1 < count; ++i) {
    // With a common end, neither stroke of such a pair can be sorted before the other by its own
    // edge.
    if (TwoPointDetc(points, strokes, i, count, geom->rect)) ends[i] = ends[i + 1];
  }
  for (int i = 0; i + 1 < count; ++i) {
    int best = i;
    for (int j = i + 1; j < count; ++j) {
      if (IsOutOfTurn(points, strokes[i], ends[i], strokes[j], ends[j], j == i + 1)) strokes[j].flags = kOutOfOrder;
      // A stroke must end more than 12 units further left to be taken first, so small differences
      // keep the present order. Ends of 50, 120 and 60 become 50, 60 and 120, and the stroke that
      // ended at 60 is flagged.
      if (ends[j] + 12 < ends[best]) best = j;
    }
    // Rotating instead of swapping keeps the order of the strokes passed over. `ends` must turn in
    // the same way to stay matched to the records.
    std::rotate(strokes + i, strokes + best, strokes + best + 1);
    std::rotate(ends + i, ends + best, ends + best + 1);
  }
}

void ClassifyStrokes(HcrHmmLineGeom* geom) {
  const int count = geom->strokeCount;
  const int upper = geom->rect.upperLine, base = geom->rect.baseLine, core = base - upper;
  int right = 0;
  for (int i = 0; i < count; ++i) right = std::max<int>(right, geom->strokes[i].right);
  for (int i = 0; i < count; ++i) {
    HcrHmmStroke& stroke = geom->strokes[i];
    const int w = WidthOf(stroke), h = HeightOf(stroke);
    const bool outOfOrder = Has(stroke, kOutOfOrder);
    if (stroke.bottom < upper + core / 2 && stroke.right + core <= right) {
      stroke.flags |= w < core ? kSmallMark : kWideMark;
      stroke.flags |= outOfOrder ? kLate : kHigh;
    } else if (3 * h < core && stroke.bottom < base) {
      stroke.flags |= 3 * w < core ? kSmallMark : kWideMark;
      if (!outOfOrder) continue;
      // A flat stroke out of turn is late unless it is low, compact and free of overlap with
      // others. In order, it gets only its size flag.
      const bool low = stroke.bottom >= (upper + base) / 2 && w < 4 * h && stroke.pointCount > 2;
      if (!low || IsStrOvlp(geom->strokes, count, i)) stroke.flags |= kLate;
    } else {
      stroke.flags |= 4 * w <= core ? kNarrow : kWide;
    }
  }
}

namespace {

// Which strokes have nothing above or below them. The tolerances that thin strokes set hold until the next one does.
class StandingApart {
 public:
  StandingApart(const HcrHmmStroke* strokes, int count) : strokes_(strokes), count_(count) {}

  void find(bool* apart) {
    std::fill_n(apart, count_, false);
    const int last = count_ - 1;
    setTolerances(last);
    apart[last] = strokes_[last].left - before_ >= strokes_[last - 1].right;
    int left = strokes_[last].left;  // of the strokes behind
    // Goes from right to left, with `left` as the leftmost edge of all strokes passed. If stroke k
    // reaches the one before it, neither can stand apart: both keep false, and the extra step
    // passes over the second.
    for (int k = last - 1; k >= 1; --k) {
      setTolerances(k);
      const int right = strokes_[k].right + behind_;
      if (right > left) apart[k + 1] = false;
      const bool free = right <= left;
      left = std::min<int>(left, strokes_[k].left);
      if (left - before_ < strokes_[k - 1].right) {
        --k;
        left = std::min<int>(left, strokes_[k].left);
      } else {
        apart[k] = free;
      }
    }
    setTolerances(0);
    apart[0] = strokes_[0].right + behind_ <= left;
    if (!apart[last]) apart[last - 1] = false;
  }

 private:
  static int towards(const HcrHmmStroke& neighbour) { return WidthOf(neighbour) <= 4 ? 5 : 3; }

  // Only strokes up to 4 wide that lie wholly above a neighbour change a tolerance. Towards a
  // neighbour that is thin too, the gap must be 5 units, otherwise 3.
  void setTolerances(int k) {
    const HcrHmmStroke& stroke = strokes_[k];
    if (WidthOf(stroke) > 4) return;
    if (k + 1 < count_ && stroke.bottom < strokes_[k + 1].top) behind_ = towards(strokes_[k + 1]);
    if (k > 0 && stroke.bottom < strokes_[k - 1].top) before_ = towards(strokes_[k - 1]);
  }

  const HcrHmmStroke* strokes_;
  int count_;
  int behind_ = 0, before_ = 0;  // tolerances
};

// Sets kDash or kLowMark on a stroke that stands alone.
void MarkSmallStroke(const HmmPoint* points, const HcrLineRect& rect, int markSize, HcrHmmStroke* stroke) {
  const int upper = rect.upperLine, base = rect.baseLine;
  // With small letters 50 high, the limit of 32 applies: a stroke 30 wide and 4 high passes the
  // size tests for a dash, as 30 is more than 2.5 * 5.
  const int size = std::min(32, static_cast<int>(0.7 * (base - upper)));
  const int w = WidthOf(*stroke), h = HeightOf(*stroke);
  if (h > 1.2 * size || w > 2 * size) return;
  const HmmPoint* first = points + stroke->firstPoint;
  const int y0 = first[0].y, yMiddle = first[stroke->pointCount / 2].y, y1 = first[stroke->pointCount - 1].y;
  if (stroke->top > upper && stroke->bottom <= base && 2 * h < size && w > 2.5 * (h + 1) &&
      (10 * h <= markSize || h - std::abs(y1 - y0) < 3)) {
    stroke->flags |= kDash;
    return;
  }
  if (stroke->top <= (upper + base) / 2) return;
  const auto below = [w, h](int limit) { return w < limit / 4 && h < limit / 4; };
  // A stroke drawn downwards may be up to a quarter of either size, any other only up to a sixth
  // of `size`. With 32, that means at most 7 or 5 units each way.
  const bool drawnDown = y0 <= yMiddle && yMiddle <= y1 && (below(markSize) || below(size));
  if (drawnDown || (6 * h < size && 6 * w < size)) stroke->flags |= kLowMark;
}

void hcrMarkSmallStrokes(const HmmPoint* points, int markSize, HcrHmmLineGeom* geom) {
  bool apart[kPreparedStrokes];
  StandingApart(geom->strokes, geom->strokeCount).find(apart);
  for (int i = 0; i < geom->strokeCount; ++i) {
    if (apart[i]) MarkSmallStroke(points, geom->rect, markSize, geom->strokes + i);
  }
}

}  // namespace

void SetMarksAside(HcrHmmLineRec* line, HmmPoint* points, int* count, int unit) {
  HcrHmmLineGeom* geom = line->geom;
  // 40 units of the height before scaling, expressed in the present one: a unit of 20 gives 64,
  // one of 40 gives 32.
  hcrMarkSmallStrokes(points, unit > 0 ? 1280 / unit : line->state->refSize, geom);
  HcrHmmStroke* strokes = geom->strokes;
  HcrHmmStroke* end = strokes + geom->strokeCount;
  constexpr int kRoom = static_cast<int>(std::size(HcrHmmLineRec{}.setAside));
  for (HcrHmmStroke* stroke = strokes; stroke < end; ++stroke) {
    const int used = line->setAsideBefore + line->setAsideAdded;
    if (!Has(*stroke, kLowMark)) continue;
    // When the record is full, the remaining low marks stay in the ink.
    if (used >= kRoom) break;
    const auto edge = [](uint16_t value) { return static_cast<int16_t>(value); };
    line->setAside[used] = {edge(stroke->left),  edge(stroke->right), edge(stroke->top), edge(stroke->bottom), 0,
                            stroke->sourceStroke};
    ++line->setAsideAdded;
    stroke->pointCount = 0;  // no longer in the ink
  }
  if (line->setAsideAdded == 0) return;
  // Back to the order of the points: the copying below moves each stroke forward in the same
  // array, and from left to right it could overwrite strokes not yet copied.
  std::sort(strokes, end, [](const HcrHmmStroke& a, const HcrHmmStroke& b) { return a.order < b.order; });
  end = std::remove_if(strokes, end, [](const HcrHmmStroke& stroke) { return stroke.pointCount == 0; });
  int at = 0;
  for (HcrHmmStroke* stroke = strokes; stroke < end; ++stroke) {
    // One more than the points, to take the pen lift along.
    std::copy_n(points + stroke->firstPoint, stroke->pointCount + 1, points + at);
    stroke->order = static_cast<uint16_t>(stroke - strokes);
    stroke->firstPoint = static_cast<uint16_t>(at);
    at += stroke->pointCount + 1;
  }
  points[at++] = kInkEnd;
  *count = at;
  hcrMoveToOrigin(points, at, &geom->rect);
  geom->strokeCount = static_cast<uint16_t>(end - strokes);
}
