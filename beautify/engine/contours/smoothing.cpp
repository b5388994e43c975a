/*
 * Fits strokes with cubic Beziers by recursive splitting. FitCurveEx resamples each stroke into a
 * work area and hands it to FitStroke, which finds the end tangents and starts the recursion;
 * other callers fill a CbStrokeFit with their own points. For each range FitRange either accepts a
 * curve or names a split, FitPart recurses on both sides of it, and Write appends the curve and
 * moves the points if asked. A full list stops everything with false, while a lack of pool memory
 * only leaves the range undrawn.
 */
#include "beautify/engine/contours/smoothing.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "beautify/engine/contours/list.h"
#include "beautify/engine/geometry/curve_fit.h"
#include "beautify/engine/records/memory.h"

using namespace cb;

namespace {

constexpr float kThird = 0.33333334f;
constexpr int kWorkPoints = 32769;  // room for the resampled points of one stroke
// Points on one line are split next to the end each time, so a straight run can cost a level for each point. Past this
// depth, which takes a line of 2,000 pixels, the middle is taken.
constexpr int kMaxDepth = 1000;
constexpr int MAX_ITERATIONS = 4;  // times that parameters are refined before a range is split

Vector2f Scaled(Vector2f v, float length) {
  Vector2f out;
  ReScale2f(&out, v.x, v.y, length);
  return out;
}

// A curve whose inner points lie `startArm` and `endArm` from its ends, along the tangents.
CbFloatBezier WithArms(CbPoint first, CbPoint last, Vector2f t1, Vector2f t2, float startArm, float endArm) {
  const Vector2f p0 = ToFloat(first), p3 = ToFloat(last);
  return {{p0, p0 + Scaled(t1, startArm), p3 + Scaled(t2, endArm), p3}};
}

CbFloatBezier WithThirdArms(CbPoint first, CbPoint last, Vector2f t1, Vector2f t2) {
  const Vector2f chord = Sub2us(last, first);
  const float arm = Modu(chord.x, chord.y) * kThird;
  return WithArms(first, last, t1, t2, arm, arm);
}

// The best lengths of the arms for given tangents, by least squares.
CbFloatBezier GenerateBezierByTangents(const CbPoint* points, int n, const float* u, Vector2f t1, Vector2f t2) {
  constexpr float kLeast = 0.0001f;
  const Vector2f first = ToFloat(points[0]), last = ToFloat(points[n - 1]);
  float c00 = 0, c01 = 0, c11 = 0, x0 = 0, x1 = 0;
  for (int i = 0; i < n; ++i) {
    const Vector2f a1 = Scaled(t1, B1(u[i])), a2 = Scaled(t2, B2(u[i]));
    const Vector2f rest = ToFloat(points[i]) - PointOnBezier({{first, first, last, last}}, u[i]);
    c00 += Dot2f(a1, a1);
    c01 += Dot2f(a1, a2);
    c11 += Dot2f(a2, a2);
    x0 += Dot2f(a1, rest);
    x1 += Dot2f(a2, rest);
  }
  // Cramer's rule for two unknowns; nearly dependent equations would bring the determinant close
  // to 0, hence the floor. The negated test below also catches arms that are not a number.
  const float det = std::max(c00 * c11 - c01 * c01, kLeast);
  const float startArm = (c11 * x0 - c01 * x1) / det, endArm = (c00 * x1 - c01 * x0) / det;
  // A loop or a cusp has no such arms.
  if (!(startArm >= kLeast && endArm >= kLeast)) return WithThirdArms(points[0], points[n - 1], t1, t2);
  return WithArms(points[0], points[n - 1], t1, t2, startArm, endArm);
}

CbFloatBezier FitBezierFreeTangents(const CbPoint* points, int n) {
  CbBezier curve = straight(points[0], points[n - 1]);
  FitBesierCurve(points, n, &curve);
  return ToFloat(curve);
}

struct Miss {
  float error;  // the largest squared distance of a point from the curve
  int split;    // the point farthest from the chord
};

// Takes two different measures: the error at each point's parameter, the split from the distance
// to the chord, where a tie goes to the later point. With three or more points the split lies
// between 1 and n - 2, so once added to `first` it is never 0, the value that means success in
// Fitted.
Miss CalMaxFitError(const CbPoint* points, int n, const CbFloatBezier& curve, const float* u) {
  Miss miss = {0, (n - 1) / 2};
  float farthest = 0;
  for (int i = 1; i < n - 1; ++i) {
    const Vector2f off = PointOnBezier(curve, u[i]) - ToFloat(points[i]);
    miss.error = std::max(miss.error, Modu2(off.x, off.y));
    const float distance = std::fabs(CalDistanceToLine(points[i], points[0], points[n - 1]));
    if (distance >= farthest) {
      farthest = distance;
      miss.split = i;
    }
  }
  return miss;
}

// Moves a parameter towards the point of the curve nearest to p.
float NewtonParameterStep(const CbFloatBezier& curve, Vector2f p, float u) {
  Vector2f q1[3], q2[2];
  for (int i = 0; i < 3; ++i) q1[i] = (curve.p[i + 1] - curve.p[i]) * 3;
  for (int i = 0; i < 2; ++i) q2[i] = (q1[i + 1] - q1[i]) * 2;
  const float s = 1 - u;
  const Vector2f off = PointOnBezier(curve, u) - p;
  const Vector2f speed = q1[0] * (s * s) + q1[1] * (2 * u * s) + q1[2] * (u * u);
  const Vector2f turn = q2[0] * s + q2[1] * u;
  // Newton's method on the dot product of `off` and `speed`, which is 0 where the curve is nearest
  // to p; this is the derivative of that product.
  const float denominator = Dot2f(speed, speed) + Dot2f(off, turn);
  if (denominator == 0) return u;
  const float step = -Dot2f(off, speed) / denominator;
  // The limits keep a bad step from leaving the curve: 0.95 with a step of 0.3 moves to 1.05 and
  // is held at 1.
  return std::clamp(u + std::clamp(step, -0.1f, 0.1f), 0.0f, 1.0f);
}

void ReparameterizeByNewton(const CbPoint* points, int n, const float* u, const CbFloatBezier& curve, float* out) {
  for (int i = 0; i < n; ++i) out[i] = NewtonParameterStep(curve, ToFloat(points[i]), u[i]);
}

void SnapPointsToBezier(const CbStrokeFit& stroke, int first, int last, const CbFloatBezier& curve) {
  if (!stroke.snap) return;
  PoolArray<float> u(static_cast<size_t>(last - first + 1));
  if (!u) return;
  float length;
  CalChordParams(stroke.points + first, last - first + 1, u.data(), &length);
  SmoothPointsByCubicBezierWidthRatio(stroke.points, first, last, curve, u.data());
}

// Room is tested first, so a full list leaves both the list and the points of this range
// unchanged.
bool Write(const CbStrokeFit& stroke, int first, int last, const CbFloatBezier& curve) {
  if (!HasRoomForBezier(*stroke.bytes)) return false;
  AddFloatBezier(stroke.out, stroke.bytes, curve);
  SnapPointsToBezier(stroke, first, last, curve);
  return true;
}

// The curve of a range, or where to split it.
struct Fitted {
  CbFloatBezier curve;
  int split;  // 0: the curve will do; below 0: no memory, and nothing is drawn
};
constexpr int kNoMemory = -1;

Fitted FitRange(const CbStrokeFit& stroke, int first, int last, Vector2f t1, Vector2f t2) {
  const CbPoint* points = stroke.points + first;
  const int n = last - first + 1;
  // Free tangents ignore u, so the rounds below then change only the places where the miss is
  // measured.
  const auto generate = [&](const float* u) {
    return stroke.freeTangents ? FitBezierFreeTangents(points, n) : GenerateBezierByTangents(points, n, u, t1, t2);
  };
  PoolArray<float> u(static_cast<size_t>(n) + 1);
  if (!u) return {{}, kNoMemory};
  float chord;
  CalChordParams(points, n, u.data(), &chord);
  float limit = stroke.tolerance;
  // Long strokes get a limit by the range's share of the length, but at least 20: with tolerance
  // 100 and length 2000 a chord of 500 allows 25, while one of 200 would allow 10 and gets 20.
  if (stroke.length > 1000) limit = std::max(stroke.tolerance * chord / stroke.length, 20.0f);

  CbFloatBezier curve = generate(u.data());
  Miss miss = CalMaxFitError(points, n, curve, u.data());
  if (miss.error < limit || n - 1 <= stroke.minSplit) return {curve, 0};

  PoolArray<float> other(static_cast<size_t>(n) + 1);
  if (!other) return {{}, kNoMemory};
  // A near miss may be a matter of the parameters.
  if (miss.error < limit * limit) {
    // With limit 9, squared errors from 9 to just below 81 get these rounds, each starting from
    // the parameters of the one before. A limit of 1 or less leaves no such band, and the range is
    // split at once.
    float* from = u.data();
    float* to = other.data();
    for (int round = 0; round < MAX_ITERATIONS; ++round) {
      ReparameterizeByNewton(points, n, from, curve, to);
      curve = generate(to);
      miss = CalMaxFitError(points, n, curve, to);
      if (miss.error < limit) return {curve, 0};
      std::swap(from, to);
    }
  }
  return {curve, first + miss.split};
}

bool FitPart(const CbStrokeFit& stroke, int first, int last, Vector2f t1, Vector2f t2, int depth) {
  if (last < first) return true;
  if (last - first < 2) {
    return Write(stroke, first, last, WithThirdArms(stroke.points[first], stroke.points[last], t1, t2));
  }
  const Fitted fitted = FitRange(stroke, first, last, t1, t2);
  // A range without memory stays a gap; true lets the rest of the stroke go on.
  if (fitted.split == kNoMemory) return true;
  if (fitted.split == 0) return Write(stroke, first, last, fitted.curve);

  int split = fitted.split;
  const bool tooNear = split - first <= stroke.minSplit || last - split <= stroke.minSplit;
  // With `minSplit` 7 a split at 5 in the range 0 to 20 moves to 10. The range has at least three
  // points, so the middle lies strictly inside and both parts get shorter, which ends the
  // recursion.
  if ((stroke.minSplit > 0 && tooNear) || depth >= kMaxDepth) split = (first + last) / 2;
  Vector2f left, right;
  // Taken before the left part is fitted, since snapping may move the points around the split. The
  // whole stroke's last index is passed, so neighbours outside the range count too.
  CalSplitTangents(&left, &right, stroke.points, split, stroke.last);
  if (!FitPart(stroke, first, split, t1, left, depth + 1)) return false;
  // Noted between the two parts, so the breaks come out in rising order.
  NoteBreak(stroke.breaks, stroke.breakCount, split);
  return FitPart(stroke, split, last, right, t2, depth + 1);
}

// Points about two pixels apart on the lines of a stroke. A stroke too long for the work area gets every second of
// them, or every fourth, and so on. Returns the stroke's length in whole pixels of each line.
float ResampleStrokePoints(CbPoint* work, int* count, const CbPoint* points, int n) {
  const auto lineLength = [=](int i) {
    const Vector2f line = Sub2us(points[i + 1], points[i]);
    return static_cast<int>(std::sqrt(static_cast<double>(Modu2(line.x, line.y))));
  };
  const auto samples = [](int length) { return std::max(length >> 1, 1); };
  *count = 0;
  if (n < 2) return 0;
  float length = 0;
  int64_t total = 0;
  for (int i = 0; i + 1 < n; ++i) {
    length += static_cast<float>(lineLength(i));
    total += samples(lineLength(i));
  }
  // At most total / stride + 1 samples are kept, and the stroke's last point comes on top. 40000
  // samples need stride 2, which keeps 20000.
  int64_t stride = 1;
  while (total / stride + 2 > kWorkPoints) stride *= 2;

  int64_t sample = 0;
  for (int i = 0; i + 1 < n; ++i) {
    const Vector2f start = ToFloat(points[i]), line = Sub2us(points[i + 1], points[i]);
    // Each line gives its start but not its end, which the next line brings: 7 pixels give three
    // points, at 0, 1/3 and 2/3 of the line.
    const int m = samples(lineLength(i));
    for (int k = 0; k < m; ++k, ++sample) {
      if (sample % stride != 0) continue;
      const Vector2f p = start + line * (static_cast<float>(k) / static_cast<float>(m));
      work[(*count)++] = toPoint(p.x, p.y);
    }
  }
  work[(*count)++] = points[n - 1];
  return length;
}

}  // namespace

float Modu(float x, float y) { return static_cast<float>(std::sqrt(static_cast<double>(Modu2(x, y)))); }

void ReScale2f(Vector2f* out, float x, float y, float length) {
  const float size = Modu(x, y);
  *out = size >= 0.000001f ? Vector2f{x, y} * (length / size) : Vector2f{x, y};
}

void CalStartTangent(Vector2f* tangent, const CbPoint* points, int last) {
  *tangent = last < 1 ? Vector2f{0, 0} : Normalize2f(Sub2us(points[std::min(last, 10)], points[0]));
}

void CalEndTangent(Vector2f* tangent, const CbPoint* points, int last) {
  *tangent = last < 1 ? Vector2f{0, 0} : Normalize2f(Sub2us(points[last - std::min(last, 10)], points[last]));
}

int CalSplitTangents(Vector2f* left, Vector2f* right, const CbPoint* points, int split, int strokeLast) {
  constexpr int kReach = 3;
  constexpr float kTurnsBack = 0.5f;
  const int from = std::max(split - kReach, 0), to = std::min(split + kReach, strokeLast);
  const Vector2f back = Normalize2f(Sub2us(points[from], points[split])),
                 ahead = Normalize2f(Sub2us(points[to], points[split]));
  // Both directions lead away from the split: a dot product of -1 is a straight pass, 0 a right
  // angle, and above 0.5 they are less than 60 degrees apart, which makes a corner.
  if (Dot2f(back, ahead) > kTurnsBack && from != split && to != split && strokeLast >= kReach) {
    *left = back;
    *right = ahead;
    return 1;
  }
  // The shared direction runs backwards, so `left` points into the earlier part and `right` into
  // the later one. It vanishes when both neighbours lie in the same direction or on the split
  // itself, and then the x axis is used.
  const Vector2f through = back - ahead;
  *left = Modu(through.x, through.y) < 0.001f ? Vector2f{-1, 0} : Normalize2f(through);
  *right = Negate2f(*left);
  return 0;
}

bool FitCurveRecursive(const CbStrokeFit& stroke, int first, int last, Vector2f startTangent, Vector2f endTangent) {
  return FitPart(stroke, first, last, startTangent, endTangent, 0);
}

bool FitStroke(const CbStrokeFit& stroke) {
  Vector2f t1, t2;
  CalStartTangent(&t1, stroke.points, stroke.last);
  CalEndTangent(&t2, stroke.points, stroke.last);
  NoteBreak(stroke.breaks, stroke.breakCount, 0);
  if (!FitCurveRecursive(stroke, 0, stroke.last, t1, t2)) return false;
  NoteBreak(stroke.breaks, stroke.breakCount, stroke.last);
  return true;
}

void NoteBreak(uint16_t* breaks, uint16_t* count, int index) {
  if (breaks && count) breaks[(*count)++] = static_cast<uint16_t>(index);
}

bool IsTinyStroke(int length, int entries) { return length <= 49 && entries <= 5; }

float StrokeTolerance(float tolerance, int length) {
  if (length > 1000) return tolerance;
  // Meets the case above without a jump: tolerance 100 gives 50.5 at 500 pixels and 100 at 1000.
  return std::max(tolerance * 0.99f * static_cast<float>(length) * 0.001f + tolerance * 0.01f, 1.0f);
}

int FitCurveEx(uint16_t* out, uint32_t* bytes, float tolerance, const CbPoint* points, int n) {
  *bytes = 0;
  PoolArray<CbPoint> work(kWorkPoints);
  if (!work) return kCbNull;
  const uint32_t size = static_cast<uint32_t>(std::max(n, 0));
  uint32_t start = 0, end = 0;
  for (GetNextStroke(points, size, start, &end); end != start; GetNextStroke(points, size, start, &end)) {
    if (!HasRoomForBezier(*bytes)) return kCbSegmentsFull;
    int count;
    // The mark is left out here. One work area serves all strokes and is refilled from its start.
    // The tiny test below goes by the original entries, not by the resampled count.
    const float length = ResampleStrokePoints(work.data(), &count, points + start, static_cast<int>(end - start) - 1);
    const int whole = Saturate<int>(length);
    if (IsTinyStroke(whole, static_cast<int>(end - start))) {
      GenerateSingleBezier(out, bytes, points, n, static_cast<int>(start), static_cast<int>(end));
    } else if (!FitStroke({.out = out,
                           .bytes = bytes,
                           .points = work.data(),
                           .last = count - 1,
                           .tolerance = StrokeTolerance(tolerance, whole),
                           .length = static_cast<float>(whole)})) {
      return kCbSegmentsFull;
    }
    Add0xFFFF0000(out, bytes);
    start = end;
  }
  Add0xFFFFFFFF(out, bytes);
  return kCbOk;
}
