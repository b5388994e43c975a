/*
 * Compares strokes by their boxes and points to tell which marks and letters belong together;
 * nothing is kept between calls. y grows downwards, so top is the smaller value. The crossing
 * tests share PassesThrough, which reads the points of the first stroke but only the box of the
 * second, so swapping the arguments can change the answer.
 */
#include "handwriting/hmm/line/late_tests.h"

#include <algorithm>
#include <cstdlib>

namespace {

// Adding 1 to each side gives a single point the area 1, so AreAlikeInArea does not divide by
// zero.
int Area(const HcrHmmStroke& stroke) { return (WidthOf(stroke) + 1) * (HeightOf(stroke) + 1); }

}  // namespace

bool AreAlikeInArea(const HcrHmmStroke& a, const HcrHmmStroke& b, int factor) {
  // The quotient is cut to a whole number: with factor 15, areas of 149 and 10 give 14 and pass,
  // 150 and 10 do not.
  return std::max(Area(a), Area(b)) / std::min(Area(a), Area(b)) < factor;
}

void ExtendBox(const HcrHmmStroke& other, HcrHmmStroke* stroke) {
  stroke->left = std::min(stroke->left, other.left);
  stroke->right = std::max(stroke->right, other.right);
  stroke->top = std::min(stroke->top, other.top);
  stroke->bottom = std::max(stroke->bottom, other.bottom);
}

bool PassesThrough(const HmmPoint* points, const HcrHmmStroke& a, const HcrHmmStroke& b, int widening) {
  const int left = b.left - widening, right = b.right + widening, middle = (b.top + b.bottom) / 2;
  // The latest points on either side of the middle, at most two steps apart for a crossing. With
  // the middle at 50, heights of 44, 50 and 57 in a row pass: the point on the line counts for
  // neither side.
  int above = -1, below = -1;
  for (int i = 0; i < a.pointCount; ++i) {
    const HmmPoint point = points[a.firstPoint + i];
    if (point.x < left || point.x > right) continue;
    if (point.y > middle) below = i;
    if (point.y < middle) above = i;
    if (above >= 0 && below >= 0 && std::abs(above - below) <= 2) return true;
  }
  return false;
}

// A box from 100 to 116 is tested as 98 to 118 here and as 102 to 114 by StrokeCrossDec. Below a
// width of 8 both use the same range.
bool TwoStrokeCross(const HmmPoint* points, const HcrHmmStroke& a, const HcrHmmStroke& b) {
  return PassesThrough(points, a, b, WidthOf(b) / 8);
}

bool StrokeCrossDec(const HmmPoint* points, const HcrHmmStroke& a, const HcrHmmStroke& b) {
  return PassesThrough(points, a, b, -(WidthOf(b) / 8));
}

int CrossDetection(const HmmPoint* points, const HcrHmmStroke* strokes, int count, const HcrHmmStroke& box) {
  // Ends at the first stroke that begins right of the box, so it counts on a list that runs from
  // left to right.
  for (int i = 0; i < count && strokes[i].left <= box.right; ++i) {
    if (strokes[i].right >= box.left && StrokeCrossDec(points, strokes[i], box)) return i;
  }
  return -1;
}

bool TwoPointDetc(const HmmPoint* points, const HcrHmmStroke* strokes, int index, int count, const HcrLineRect& rect) {
  if (index <= 0 || index + 1 >= count) return false;
  const HcrHmmStroke &a = strokes[index], &b = strokes[index + 1];
  const int middle = CoreMiddle(rect);
  if (a.bottom > middle || b.bottom > middle) return false;
  const bool belongs = std::any_of(strokes, strokes + index, [&](const HcrHmmStroke& under) {
    return under.left <= std::min(a.left, b.left) && under.right >= std::max(a.right, b.right) &&
           under.bottom >= std::max(a.bottom, b.bottom) && !TwoStrokeCross(points, a, under) &&
           !TwoStrokeCross(points, b, under);
  });
  if (!belongs || std::abs(a.left + a.right - b.left - b.right) / 2 > CoreHeight(rect)) return false;
  return AreAlikeInArea(a, b, 20);
}

int IsStrOvlp(const HcrHmmStroke* strokes, int count, int index) {
  const HcrHmmStroke& stroke = strokes[index];
  if (!Has(stroke, kOutOfOrder)) return 0;
  for (int i = 0; i < count; ++i) {
    const int overlap = std::min(stroke.right, strokes[i].right) - std::max(stroke.left, strokes[i].left);
    // The first overlap found, not the widest.
    if (i != index && overlap > 0) return overlap;
  }
  return 0;
}

bool LoopDetection(const HmmPoint* points, const HcrHmmStroke& stroke) {
  const HmmPoint* p = points + stroke.firstPoint;
  for (int i = 0; i + 3 < stroke.pointCount; ++i) {
    for (int k = i + 3; k < stroke.pointCount; ++k) {
      if (SquaredDistance(p[i], p[k]) < 26) return true;
    }
  }
  return false;
}

bool CurveDec(const HmmPoint* points, const HcrHmmStroke* pieces, const HcrLineRect& rect, int i,
              const HcrHmmStroke& mark) {
  const HcrHmmStroke& piece = pieces[i];
  if (i == 0 || piece.order != pieces[i - 1].order || piece.pointCount < 4) return false;
  const int h = HeightOf(piece);
  if (4 * h <= CoreHeight(rect) || WidthOf(piece) > h || piece.top >= mark.bottom) return false;
  const HmmPoint first = FirstOf(points, piece), last = LastOf(points, piece);
  const HmmPoint* p = points + piece.firstPoint;
  // The piece has to end lower than it starts and bulge to the right: with ends at x 10 and 12, an
  // inner point beyond 12 is needed.
  return last.y > first.y && std::any_of(p + 1, p + piece.pointCount - 1,
                                         [=](HmmPoint inner) { return inner.x > std::max(first.x, last.x); });
}

bool IsLongPoint(const HcrHmmStroke& stroke, const HcrLineRect& rect) {
  const int size = SizeOf(stroke), core = CoreHeight(rect);
  return Has(stroke, kSmallMark) && 2 * core <= 3 * size && core < 6 * size;
}

bool JudgeStrokeRightDown(const HmmPoint* points, const HcrHmmStroke& stroke) {
  const HmmPoint* p = points + stroke.firstPoint;
  int run = 0, longest = 0;
  for (int i = 1; i < stroke.pointCount && p[i].x + 2 >= p[i - 1].x; ++i) {
    // Level steps count as down, too. The run is weighed against all points, even when a step to
    // the left ends the walk early: of 8 points, a run of 5 gives 75 and passes, a run of 4 gives
    // 62.
    run = p[i].y >= p[i - 1].y ? run + 1 : 0;
    longest = std::max(longest, run);
  }
  return stroke.pointCount > 1 && 100 * (longest + 1) / stroke.pointCount > 74;
}
