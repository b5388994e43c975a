/*
 * Finds the outermost points and the direction of closed contours, cuts lines and curves where
 * they cross, and joins two contours into one. `MergeTwoContours` leads the joining: it takes each
 * contour's extremes and direction, turns the contour to start at its leftmost curve, and then
 * lets `MergeTwoContours_CCW_CCW` walk both. The walk changes contours only where curves start at
 * exactly the same point. Contours must end with a mark, because their lengths are found by
 * searching for it.
 */
#include "beautify/engine/contours/merge.h"

#include <algorithm>
#include <utility>

#include "beautify/engine/geometry/curve_parts.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

int PointCount(const CbPoint* contour) {
  int n = 0;
  while (!IsMark(contour[n])) ++n;
  return n;
}

CbBezier BezierAt(const CbPoint* p) { return {{p[0], p[1], p[2], p[3]}}; }

// Positive when the way a, b, c turns left with y upwards, 0 when the three are on one line.
// Differences of 16-bit coordinates can multiply beyond 32 bits, hence the wide type.
int64_t Cross(CbPoint a, CbPoint b, CbPoint c) {
  return int64_t{b.x - a.x} * (c.y - a.y) - int64_t{b.y - a.y} * (c.x - a.x);
}

// The nearest point round the contour, in steps of so many points, that is not the same as point i.
CbPoint NextElsewhere(const CbPoint* contour, int n, int i, int step) {
  // A step of n - 1 goes backwards: with n = 8, point 3 leads to (3 + 7) % 8 = 2. Equal points are
  // passed over because a curve's end and the next one's start usually coincide and would give no
  // direction. If all points are equal, the loop comes back to i.
  int j = (i + step) % n;
  while (j != i && contour[j] == contour[i]) j = (j + step) % n;
  return contour[j];
}

bool IsBetween(CbPoint p, CbPoint a, CbPoint b) {
  return std::min(a.x, b.x) <= p.x && p.x <= std::max(a.x, b.x) && std::min(a.y, b.y) <= p.y &&
         p.y <= std::max(a.y, b.y);
}

CbPoint Along(CbPoint a, CbPoint b, double t) { return toPoint(a.x + t * (b.x - a.x), a.y + t * (b.y - a.y)); }

}  // namespace

CbExtremes GetLRBTMostPointIndex(const CbPoint* contour) {
  // Point 0 is the first candidate for all four sides, and the strict comparisons keep the
  // earliest of equal points.
  CbExtremes e = {};
  for (uint32_t i = 1; !IsMark(contour[i]); ++i) {
    if (contour[i].x < contour[e.left].x) e.left = i;
    if (contour[i].x > contour[e.right].x) e.right = i;
    if (contour[i].y < contour[e.top].y) e.top = i;
    if (contour[i].y > contour[e.bottom].y) e.bottom = i;
  }
  return e;
}

void GetLRBTBezierIndex(CbExtremes* e) {
  // Clearing the two low bits gives the first point of the curve: 6 becomes 4.
  for (uint32_t* index : {&e->left, &e->right, &e->top, &e->bottom}) *index &= ~3u;
}

void GetReasonableMostPointIdx(uint32_t* out, const CbExtremes& extremes) { *out = extremes.left; }

int GetLeftMostCPIdxInContour(const CbPoint* contour, int n) {
  if (n < 2) return -1;
  const auto byX = [](CbPoint a, CbPoint b) { return a.x < b.x; };
  const auto left = std::min_element(contour, contour + 4 * (n - 1), byX);
  // With n = 5 there are four curves; if point 9 is leftmost, it belongs to curve 2, and 5 - 1 - 2
  // = 2 curves remain from there on.
  return n - 1 - static_cast<int>(left - contour) / 4;
}

int GetLoopOrderOfContour(const CbExtremes& e, const CbPoint* contour) {
  const int n = PointCount(contour);
  // Where the way goes straight on along a side, its direction there tells.
  struct {
    uint32_t index;
    int alongX, alongY;
  } const sides[] = {{e.left, 0, -1}, {e.right, 0, 1}, {e.top, 1, 0}, {e.bottom, -1, 0}};
  for (const auto& side : sides) {
    // Index 0 also stands for a side where no point went beyond the first one, so it is passed
    // over. The first side with another index decides.
    if (side.index == 0) continue;
    const int i = static_cast<int>(side.index);
    const CbPoint before = NextElsewhere(contour, n, i, n - 1), after = NextElsewhere(contour, n, i, 1);
    // At an outermost point the contour can't bend inwards, so the turn there gives the direction
    // of the whole loop.
    int64_t turn = Cross(before, contour[i], after);
    // On the left side a counter-clockwise way runs toward smaller y: from y = 10 to y = 2 gives
    // -1 * (2 - 10) = 8, hence 1.
    if (turn == 0) turn = side.alongX * (after.x - before.x) + side.alongY * (after.y - before.y);
    return turn > 0 ? 1 : 2;
  }
  return 1;
}

int IsInterpolatingPoint(uint32_t* index, CbPoint point, const CbPoint* contour) {
  // Steps of four compare only the starts of curves; a match with an inner control point or an end
  // doesn't count.
  for (uint32_t i = 0; !IsMark(contour[i]); i += 4) {
    if (!(contour[i] == point)) continue;
    *index = i;
    return 0;
  }
  return 1;
}

int IsOverlapOfBoundingBox(const CbBox& a, const CbBox& b) {
  const auto overlap = [](int minA, int maxA, int minB, int maxB) {
    // Two ranges overlap when their common span is shorter than both lengths together. 0 to 10 and
    // 9 to 20 do, as 20 < 21; 0 to 10 and 10 to 20 only touch, and 20 < 20 fails.
    return std::max(maxA, maxB) - std::min(minA, minB) < (maxA - minA) + (maxB - minB);
  };
  return overlap(a.minX, a.maxX, b.minX, b.maxX) && overlap(a.minY, a.maxY, b.minY, b.maxY);
}

void CalInterpolatePoint(CbPoint* out, CbPoint a0, CbPoint a1, CbPoint b0, CbPoint b1) {
  const Vector<double> a = between(a0, a1), b = between(b0, b1), gap = between(a0, b0);
  // The determinant is 0 for parallel lines. Otherwise the quotient below is the place along A:
  // for A from (0, 5) to (10, 5) and B from (4, 0) to (4, 10) it is 40 / 100, which gives (4, 5).
  // The clamp keeps the result on A when the lines would meet beyond its ends.
  const double det = a.x * b.y - a.y * b.x;
  if (det == 0) {
    *out = toPoint((a0.x + a1.x + b0.x + b1.x) / 4.0, (a0.y + a1.y + b0.y + b1.y) / 4.0);
  } else {
    *out = Along(a0, a1, std::clamp((gap.x * b.y - gap.y * b.x) / det, 0.0, 1.0));
  }
}

int IsInterpolateOfTwoLine(CbPoint* out, CbPoint a0, CbPoint a1, CbPoint b0, CbPoint b1) {
  // A cross product of 0 lies on neither side, so lines that merely touch pass this test as
  // crossing.
  const auto onOneSide = [](int64_t s, int64_t t) { return (s > 0 && t > 0) || (s < 0 && t < 0); };
  if (onOneSide(Cross(a0, a1, b0), Cross(a0, a1, b1)) || onOneSide(Cross(b0, b1, a0), Cross(b0, b1, a1))) return 0;
  if (Cross(a0, a1, b0) != 0 || Cross(a0, a1, b1) != 0 || Cross(b0, b1, a0) != 0) {
    CalInterpolatePoint(out, a0, a1, b0, b1);
    return 1;
  }
  // All on one line: they touch where an end of one lies on the other.
  for (CbPoint p : {a1, a0}) {
    // The end of A is tried before its start, so where both lie on B the end is reported.
    if (!IsBetween(p, b0, b1)) continue;
    *out = p;
    return 1;
  }
  if (!IsBetween(b0, a0, a1)) return 0;
  *out = b0;
  return 1;
}

int RemoveTailPartOfLinesByInterpolatedLine(CbPoint* line, int n, CbPoint b0, CbPoint b1) {
  for (int i = 0; i + 1 < n; ++i) {
    // The crossing replaces the end of the segment it lies on, and the points after it are
    // dropped: a crossing on segment 1 leaves three points. Without one, nothing is written and n
    // stays.
    if (IsInterpolateOfTwoLine(&line[i + 1], line[i], line[i + 1], b0, b1)) return i + 2;
  }
  return n;
}

int RemoveHeadPartOfLinesByInterpolatedLine(CbPoint* line, int n, CbPoint b0, CbPoint b1) {
  // The search runs from the end, so the last crossing wins. It becomes the new first point, and
  // the rest is moved to the front of the array.
  for (int i = n - 2; i >= 0; --i) {
    if (!IsInterpolateOfTwoLine(&line[i], line[i], line[i + 1], b0, b1)) continue;
    std::copy(line + i, line + n, line);
    return n - i;
  }
  return n;
}

void RemoveBezierOverlapPart(CbBezier* a, CbBezier* b) {
  // The cuts are made on copies, since each polygon must be tested against the other's uncut legs.
  CbBezier head = *a, tail = *b;
  int headCount = 4, tailCount = 4;
  for (int i = 0; i < 3; ++i) {
    headCount = RemoveTailPartOfLinesByInterpolatedLine(head.p, headCount, (*b)[i], (*b)[i + 1]);
    tailCount = RemoveHeadPartOfLinesByInterpolatedLine(tail.p, tailCount, (*a)[i], (*a)[i + 1]);
  }
  // That the one begins where the other ends is no crossing.
  if (head[headCount - 1] == (*a)[3] || tail[0] == (*b)[0]) return;
  const CbPoint from = (*a)[0], to = tail[tailCount - 1];
  // The halves meet in the middle: over a distance of 80, the first gets 0, 10, 30 and 40, the
  // second 40, 50, 70 and 80.
  const auto at = [=](int eighths) { return Along(from, to, eighths / 8.0); };
  *a = {{from, at(1), at(3), at(4)}};
  *b = {{at(4), at(5), at(7), to}};
}

void CopyBezier(CbBezier* to, const CbBezier& from) { *to = from; }

void AddBezier(CbPoint* list, uint32_t* points, const CbBezier& bezier) {
  std::copy_n(bezier.p, 4, list + *points);
  *points += 4;
}

void ResamplingContour(CbPoint* out, uint32_t* count, const CbPoint* points, int n) {
  for (int i = 0; i + 4 <= n && !IsMark(points[i]); i += 4) {
    CbBezier rest = BezierAt(points + i);
    float legs[3];
    calBezierLineLength(legs, rest);
    const int length = static_cast<int>(legs[0]) + static_cast<int>(legs[1]) + static_cast<int>(legs[2]);
    for (int pieces = std::max(length / 10, 1); pieces > 0; --pieces) {
      // Each cut takes its share of what is left, which makes equal parameter steps: for three
      // pieces 1/3, then 1/2, then all of the rest. A control polygon of 35 gives three pieces,
      // one below 10 a single piece.
      const Cut cut = cutCurve(rest, 1.0 / pieces);
      AddBezier(out, count, cut.front);
      rest = cut.back;
    }
  }
}

void ReorderContourBeginWithIdx(uint32_t index, CbPoint* contour, uint8_t* flags) {
  const int n = PointCount(contour);
  // An index past the last point changes nothing, and this covers an empty contour too.
  if (index >= static_cast<uint32_t>(n)) return;
  std::rotate(contour, contour + index, contour + n);
  // The flags turn by the same amount, so each stays with its point.
  std::rotate(flags, flags + index, flags + n);
}

void MergeTwoContours_CCW_CCW(CbPoint* out, uint32_t* points, const CbPoint* a, const CbPoint* b, const uint8_t*,
                              const uint8_t*) {
  // Contours that meet again and again would lead in a circle: no curve is drawn twice on the way round both.
  const int most = PointCount(a) + PointCount(b);
  const CbPoint* other = b;
  const CbPoint* p = a;
  for (int drawn = 0; drawn < most && !IsMark(*p); drawn += 4) {
    AddBezier(out, points, BezierAt(p));
    p += 4;
    uint32_t meeting;
    // The change is considered only after a curve has been drawn, so the walk draws at least the
    // first curve of A. After a change the two contours swap roles, and the walk can come back at
    // a later meeting.
    if (!IsMark(*p) && IsInterpolatingPoint(&meeting, *p, other) == 0) {
      p = other + meeting;
      other = other == b ? a : b;
    }
  }
  out[(*points)++] = kCbStrokeEnd;
}

int MergeTwoContours(CbPoint* out, uint32_t* points, CbPoint* a, CbPoint* b, uint8_t* flagsA, uint8_t* flagsB) {
  int order = 0;
  for (const auto& [contour, flags] : {std::pair{a, flagsA}, std::pair{b, flagsB}}) {
    CbExtremes extremes = GetLRBTMostPointIndex(contour);
    // The directions are joined bit by bit: 1 and 1 stay 1, while a 2 in either gives 2 or 3. This
    // needs the exact outermost points, so it comes before the indices are lowered to the starts
    // of curves.
    order |= GetLoopOrderOfContour(extremes, contour);
    GetLRBTBezierIndex(&extremes);
    uint32_t first;
    GetReasonableMostPointIdx(&first, extremes);
    // This changes the caller's arrays, even when the result is 1 and nothing goes to `out`. The
    // extremes no longer fit the contour afterwards.
    ReorderContourBeginWithIdx(first, contour, flags);
  }
  if (order != 1) return 1;
  MergeTwoContours_CCW_CCW(out, points, a, b, flagsA, flagsB);
  return 0;
}
