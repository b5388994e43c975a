/*
 * Fits the strokes of a point list in place: curves go to a contour list, while the shared fitter
 * moves the points and the split indices are collected. One entry point lets the fitter find the
 * splits; the other walks splits given from outside and forces one curve on each range through
 * FitBezierOnce. Both put an end mark behind each finished stroke and leave the list itself open.
 * The rest is separate arithmetic on points, slopes and parabolas.
 */
#include "beautify/engine/contours/refit.h"

#include <algorithm>
#include <limits>

#include "beautify/engine/contours/list.h"
#include "beautify/engine/contours/smoothing.h"

namespace {

// Curves are at least so many points long.
constexpr int kShortestCurve = 7;

}  // namespace

// Breaks of several strokes follow one another, each stroke's run starting again at 0 and ending
// with its last index; tiny strokes add none.
int SmoothCurveForOneStroke(uint16_t* out, uint32_t* bytes, uint16_t* breaks, uint16_t* breakCount, float tolerance,
                            CbPoint* points, int n, int mode) {
  const uint32_t size = static_cast<uint32_t>(std::max(n, 0));
  uint32_t start = 0, end = 0;
  for (GetNextStroke(points, size, start, &end); end != start; GetNextStroke(points, size, start, &end)) {
    if (!HasRoomForBezier(*bytes)) return kCbSegmentsFull;
    const int first = static_cast<int>(start), entries = static_cast<int>(end - start);
    const int length = Saturate<int>(CalPolylineLength(points, first, first + entries));
    if (IsTinyStroke(length, entries)) {
      GenerateSingleBezier(out, bytes, points, n, first, first + entries);
    } else if (!FitStroke({.out = out,
                           .bytes = bytes,
                           .points = points + first,
                           .last = entries - 2,
                           .tolerance = StrokeTolerance(tolerance, length),
                           .length = static_cast<float>(length),
                           .breaks = breaks,
                           .breakCount = breakCount,
                           .snap = true,
                           .minSplit = kShortestCurve,
                           .freeTangents = mode == 1})) {
      return kCbSegmentsFull;
    }
    Add0xFFFF0000(out, bytes);
    start = end;
  }
  return kCbOk;
}

int SmoothCurveForOneStroke_BetweenItsBreakPoints(uint16_t* out, uint32_t* bytes, uint16_t* breaksOut,
                                                  uint16_t* breakOutCount, float, CbPoint* points, int n, int,
                                                  const int* breaks, int breakCount) {
  if (!HasRoomForBezier(*bytes)) return kCbSegmentsFull;
  if (IsTinyStroke(Saturate<int>(CalPolylineLength(points, 0, n)), n)) {
    GenerateSingleBezier(out, bytes, points, n, 0, n);
    Add0xFFFF0000(out, bytes);
    return kCbOk;
  }
  const int last = n - 2;
  Vector2f t1, t2;
  CalStartTangent(&t1, points, last);
  CalEndTangent(&t2, points, last);
  NoteBreak(breaksOut, breakOutCount, 0);
  for (int k = 0, from = 0; k <= breakCount; ++k) {
    // A break that goes back or lies past the end yields a range of a single point, not a reversed
    // one: breaks 5 and 3 with `last` 9 give 0 to 5, 5 to 5 and 5 to 9.
    const int to = k < breakCount ? std::clamp(breaks[k], from, last) : last;
    if (!FitBezierOnce(out, bytes, points, from, to, t1, t2)) return kCbSegmentsFull;
    NoteBreak(breaksOut, breakOutCount, to);
    from = to;
  }
  Add0xFFFF0000(out, bytes);
  return kCbOk;
}

// For three points or more no error passes a tolerance of 0, so the `minSplit` test alone accepts
// the first curve. Returns true also when pool memory runs out, and then nothing is added.
bool FitBezierOnce(uint16_t* out, uint32_t* bytes, CbPoint* points, int first, int last, Vector2f startTangent,
                   Vector2f endTangent) {
  // Any range is too short to be split.
  const CbStrokeFit whole = {.out = out,
                             .bytes = bytes,
                             .points = points,
                             .last = last,
                             .tolerance = 0,
                             .length = 0,
                             .snap = true,
                             .minSplit = std::numeric_limits<int>::max(),
                             .freeTangents = true};
  return FitCurveRecursive(whole, first, last, startTangent, endTangent);
}

// The leg into the mark must not count: with `start` 0 and `end` 4 the legs 0-1 and 1-2 are added,
// and entry 3 is the mark.
float CalPolylineLength(const CbPoint* points, int start, int end) {
  float length = 0;
  for (int i = start; i < end - 2; ++i) {
    const Vector2f leg = Sub2us(points[i + 1], points[i]);
    length += Modu(leg.x, leg.y);
  }
  return length;
}

void FitBezierWithNoTangent(float* tk, CbFloatBezier* out, const Vector2f* points, int n, int k) {
  if (n < 1) return;
  const auto leg = [=](int i) { return Modu(points[i].x - points[i - 1].x, points[i].y - points[i - 1].y); };
  float total = 0;
  for (int i = 1; i < n; ++i) total += leg(i);

  const Vector2f first = points[0], last = points[n - 1];
  float M[4] = {}, x[2] = {}, y[2] = {}, way = 0;
  for (int i = 0; i < n; ++i) {
    if (i > 0) way += leg(i);
    const float t = i > 0 ? way / total : 0;
    if (i == k) *tk = t;
    const float b1 = B1(t), b2 = B2(t);
    // The ends are fixed, so their share is taken off first. The sums below are the normal
    // equations for the two inner points, with one matrix for both x and y.
    const Vector2f rest = points[i] - first * B0(t) - last * B3(t);
    M[0] += b1 * b1;
    M[1] += b2 * b1;
    M[2] += b1 * b2;
    M[3] += b2 * b2;
    x[0] += b1 * rest.x;
    x[1] += b2 * rest.x;
    y[0] += b1 * rest.y;
    y[1] += b2 * rest.y;
  }
  out->p[0] = first;
  out->p[3] = last;
  Solve_A22x_B2(&out->p[1].x, &out->p[2].x, M, x);
  Solve_A22x_B2(&out->p[1].y, &out->p[2].y, M, y);
}

// Squaring drops the sign of the slope, so both signs come from the end points: slope 0.75 gives
// 0.8 and 0.6 towards larger x and y, -0.8 and -0.6 the other way.
void GetRotateAngle(float* cosine, float* sine, float slope, const Vector2f* points, int n) {
  const double square = static_cast<double>(slope) * slope;
  const float c = static_cast<float>(std::sqrt(1 / (1 + square)));
  const float s = static_cast<float>(std::sqrt(square / (1 + square)));
  *cosine = points[n - 1].x > points[0].x ? c : -c;
  *sine = points[n - 1].y > points[0].y ? s : -s;
}

void CalQuadTangent(Vector2f* out, float x, float a, float b) { *out = Normalize2f({1, 2 * a * x + b}); }

void SwapXY(uint32_t out[2], uint32_t a, uint32_t b) {
  out[0] = b;
  out[1] = a;
}
