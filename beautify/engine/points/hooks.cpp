/*
 * Trims the ends of pen strokes, fills gaps in ink and leads closed strokes on by a point. For
 * trimming, each stroke is copied to the output and cut there: a length of way gives a number of
 * points, the corner is sought among these, and what lies beyond it goes, first at the start, then
 * at the end. The filling functions only choose gaps and size and leave the work to `FillStrokes`
 * or `InterpolateStrokeBezier`. `AddExtraPoints` stands apart and takes the last differing points
 * of a stroke as a control polygon.
 */
#include "beautify/engine/points/hooks.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/points/resample.h"
#include "beautify/engine/points/writer.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

constexpr int kHookReach = 44;
constexpr int kShortestTrimmed = 256;
constexpr float kHookRatio = 1.5f;  // of the way to the chord

// No gap exceeds the largest int, so none is filled with a curve. Points less than 2 from the last
// one kept are dropped, and a gap of 10 gets its points at 0 and 4 before the far end is kept.
constexpr CbGaps kDirectGaps = {2, 4, std::numeric_limits<int>::max()};

float Leg(CbPoint a, CbPoint b) { return static_cast<float>(distance(a, b)); }

// The k points from `p` on in the direction of `step`, which end a stroke: the index of the one farthest from their
// chord when they double back, else 0.
int FindCorner(const CbPoint* p, int step, int k) {
  const CbPoint first = p[0], last = p[step * (k - 1)];
  float way = 0;
  for (int i = 1; i < k; ++i) way += Leg(p[step * (i - 1)], p[step * i]);
  // A straight run has a ratio of 1. Going 20 out and 10 back gives a way of 30 over a chord of
  // about 10, so 3, and counts as doubling back.
  if (way / Leg(first, last) < kHookRatio) return 0;
  int corner = 0;
  float farthest = 0;
  for (int i = 1; i < k - 1; ++i) {
    const CbPoint q = p[step * i];
    const float off = calPointDistanceToLine(first.x, first.y, last.x, last.y, q.x, q.y);
    if (off > farthest) {
      farthest = off;
      corner = i;
    }
  }
  return corner;
}

// The point that reaches `length` is not counted, so the points counted span less than that. With
// points 10 apart and a length of 44, the sum reaches 50 at i = 5, and the five points before it
// span 40.
int CountLegs(const CbPoint* p, int step, int n, int length) {
  float way = 0;
  for (int i = 1; i < n; ++i) {
    way += Leg(p[step * (i - 1)], p[step * i]);
    if (way >= static_cast<float>(length)) return i;
  }
  return std::max(n, 1);
}

// The last four points of a stroke that differ from their neighbours, the last one last. False when there are fewer.
bool LastPoints(const CbPoint* stroke, int n, CbBezier* out) {
  int found = 0;
  for (int i = n - 1; i >= 0 && found < 4; --i) {
    // Filled from the back; the slot compared holds the point taken just before, so repeated
    // points never make a leg of length 0.
    if (found == 0 || !(stroke[i] == (*out)[4 - found])) (*out)[3 - found++] = stroke[i];
  }
  return found == 4;
}

bool Reverses(const CbBezier& polygon) {
  const Vector<double> first = between(polygon[0], polygon[1]);
  for (int i = 1; i < 3; ++i) {
    const Vector<double> leg = between(polygon[i], polygon[i + 1]);
    // Both later legs are compared with the first, axis by axis. A leg along an axis gives a
    // product of 0 there, which is no reversal.
    if (first.x * leg.x < 0 || first.y * leg.y < 0) return true;
  }
  return false;
}

}  // namespace

int CbeRemoveHookAtHeadAndTail(const CbPoint* points, int n, CbPoint* out, uint16_t* outCount) {
  *outCount = 0;
  for (int i = 0, next; i < n; i = next + 1) {
    next = GetNxtPrefixFlagIdx(points, n, i);
    // Counts the untrimmed stroke and its mark, since the whole stroke is copied before it is cut.
    // On failure `outCount` still covers the strokes finished so far.
    if (*outCount + (next - i) + 1 > kCbMaxPoints) return kCbPointsFull;
    CbPoint* stroke = out + *outCount;
    std::copy(points + i, points + next, stroke);
    const int left = removeHook(stroke, 2 * (next - i), kHookReach);
    stroke[left] = kCbStrokeEnd;
    *outCount = static_cast<uint16_t>(*outCount + left + 1);
  }
  return 0;
}

int removeHook(CbPoint* stroke, int words, int reach) {
  int n = words / 2;
  if (GetTotalLength(stroke, n) < kShortestTrimmed) return n;
  const int head = checkHeadHook(stroke, words, getPointNumLongerThanBefore(stroke, n, reach));
  if (head != -1) {
    // Drops the points before the corner, which becomes the first point. The tail must be measured
    // after this, with the new n.
    RemoveElementAt(stroke, 0, head - 1, n);
    n -= head;
  }
  const int tail = checkTailHook(stroke, 2 * n, getPointNumLongerThanAfter(stroke, n, reach));
  return tail == -1 ? n : tail + 1;
}

int getPointNumLongerThanBefore(const CbPoint* stroke, int n, int length) { return CountLegs(stroke, 1, n, length); }

int getPointNumLongerThanAfter(const CbPoint* stroke, int n, int length) {
  return CountLegs(stroke + n - 1, -1, n, length);
}

int checkHeadHook(const CbPoint* stroke, int words, int k) {
  // A corner needs a point between two ends. When k reaches the whole stroke, the way was shorter
  // than the reach, and nothing is cut.
  if (k < 3 || 2 * k >= words) return -1;
  const int corner = FindCorner(stroke, 1, k);
  return corner ? corner : -1;
}

int checkTailHook(const CbPoint* stroke, int words, int k) {
  if (k < 3 || 2 * k >= words) return -1;
  const int last = words / 2 - 1;
  const int corner = FindCorner(stroke + last, -1, k);
  // The corner is counted back from the end: with `last` 9 and corner 2 the index is 7, and
  // `removeHook` keeps 8 points.
  return corner ? last - corner : -1;
}

int GetTotalLength(const CbPoint* stroke, int n) {
  int64_t length = 0;
  for (int i = 1; i < n; ++i) length += static_cast<int>(distance(stroke[i - 1], stroke[i]));
  return Clamp<int>(length);
}

float calPointDistanceToLine(float ax, float ay, float bx, float by, float cx, float cy) {
  // Without the division the order of points measured against one chord stays the same, which is
  // all `FindCorner` needs.
  return std::fabs((cy - ay) * (bx - ax) - (by - ay) * (cx - ax));
}

void RemoveElementAt(CbPoint* points, int from, int to, int n) {
  if (0 <= from && from <= to && to < n) std::copy(points + to + 1, points + n, points + from);
}

int GetNxtPrefixFlagIdx(const CbPoint* points, int n, int i) {
  while (i < n && !IsMark(points[i])) ++i;
  return i;
}

int InterpolatePointsDirect(const CbPoint* points, int n, int, CbPoint* out, uint16_t* outCount) {
  return FillStrokes(points, n, kDirectGaps, out, outCount);
}

void InterpolateStrokeDirect(const CbPoint* stroke, int n, uint16_t drop, uint16_t step, CbPoint* out,
                             uint16_t* count) {
  CbPointWriter writer(out);
  InterpolateStrokeBezier(stroke, n, {drop, step, kDirectGaps.curved}, &writer);
  *count = static_cast<uint16_t>(writer.count());
}

int PreProc2(const CbPoint* points, int n, int, float* scale, CbPoint* out, uint16_t* outCount) {
  // Also taken when the scale is not a number; `*scale` then keeps its value. Any larger scale
  // doubles the ink, so a move of 1 becomes 2 and is no longer dropped.
  if (!(*scale > 0.0001f)) return FillStrokes(points, n, kDirectGaps, out, outCount);
  // The extra pair holds the list end that `ScalePointList` writes behind n points.
  PoolArray<CbPoint> enlarged(kCbMaxPoints + 1);
  if (!enlarged || n > kCbMaxPoints) {
    *scale = 1;
    *outCount = 0;
    return 1;
  }
  uint16_t count;
  ScalePointList(points, n, 2, enlarged.data(), &count);
  *scale = 2;
  return FillStrokes(enlarged.data(), count, kDirectGaps, out, outCount);
}

void ScalePointList(const CbPoint* points, int n, double scale, CbPoint* out, uint16_t* count) {
  for (int i = 0; i < n; ++i)
    out[i] = IsMark(points[i]) ? points[i] : toPoint(points[i].x * scale, points[i].y * scale);
  out[n] = kCbListEnd;
  *count = static_cast<uint16_t>(n);
}

void GetRotateAngleAndLengthOfBezier(float turn[2], float length[3], Vector2f bisector[2], const CbBezier& polygon) {
  // As signed steps they are right for coordinates below 0, too.
  const auto step = [](uint16_t from, uint16_t to) { return static_cast<float>(static_cast<int16_t>(to - from)); };
  Vector2f leg[3];
  float angle[3];
  for (int i = 0; i < 3; ++i) {
    leg[i] = {step(polygon[i].x, polygon[i + 1].x), step(polygon[i].y, polygon[i + 1].y)};
    length[i] = NormalizeVector2f(&leg[i]);
    angle[i] = std::atan2(leg[i].x, leg[i].y);  // from the y axis
  }
  for (int i = 0; i < 2; ++i) {
    turn[i] = angle[i + 1] - angle[i];
    // The legs are unit vectors by now, so a long leg doesn't pull the bisector towards itself.
    bisector[i] = leg[i] + leg[i + 1];
    NormalizeVector2f(&bisector[i]);
  }
}

void AddExtraPoints(CbPoint* stroke, int words, int* outWords, int width) {
  *outWords = words;
  const int n = words / 2;
  if (n < 4) return;
  double way = 0;
  for (int i = 1; i < n; ++i) way += distance(stroke[i - 1], stroke[i]);
  const double chord = distance(stroke[0], stroke[n - 1]);
  CbBezier end;
  // With a width of 20 the ends may lie up to 4 apart, but also less than a tenth of the way. A
  // stroke that never moves fails, as 0 is not below 0.
  if (!(chord <= 0.2 * width && chord < way / 10) || !LastPoints(stroke, n, &end) || Reverses(end)) return;

  float turn[2], length[3];
  Vector2f bisector[2];
  GetRotateAngleAndLengthOfBezier(turn, length, bisector, end);
  // On in the last direction, turned by the mean of the last turns. Across the upward direction a turn is off by a
  // whole one.
  constexpr float kWhole = 6.2831855f;
  // Leg angles of 3 and -3 give a turn of -6, which `remainder` brings to about 0.28.
  const float bend = -(std::remainder(turn[0], kWhole) + std::remainder(turn[1], kWhole)) * 0.5f;
  Vector2f ahead = Sub2us(end[3], end[2]);
  NormalizeVector2f(&ahead);
  ahead = RotateVector2f(ahead, std::cos(bend), std::sin(bend));
  const float step = 0.15f * static_cast<float>(width);
  stroke[n] = toPoint(end[3].x + step * ahead.x, end[3].y + step * ahead.y);
  *outWords = words + 2;
}
