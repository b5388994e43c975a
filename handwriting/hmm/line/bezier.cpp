/*
 * Fits, evaluates and splits cubic curves and measures polylines, with 16 bit points at both ends
 * of the work and wider numbers between. The fit takes each point's t from hcrChordParams and
 * solves for the two inner points. Its array holds whatever hcrResamplePolyline can produce.
 * Functions that take a count need at least one point.
 */
#include "handwriting/hmm/line/bezier.h"

#include <algorithm>

#include "base/numbers.h"

namespace {

// Within this span a curve is computed in integers of 32 bits, with t in hundredths.
constexpr int kIntegerSpan = 500;

// The weights add up to 100 cubed, so values up to 500 keep the sum within 500000000, inside 32
// bits. With 0, 0, 100, 100 and t = 50 it is 50000000, which gives 50.
uint16_t InHundredths(const uint32_t c[4], uint32_t t) {
  const uint32_t u = 100 - t;
  const uint32_t sum = c[0] * u * u * u + 3 * (c[1] * t * u * u + c[2] * t * t * u) + c[3] * t * t * t;
  return static_cast<uint16_t>(sum / 1000000);
}

uint16_t InDoubles(const uint32_t c[4], double t) {
  const double u = 1 - t;
  return Saturate<uint16_t>(c[0] * u * u * u + 3 * c[1] * t * u * u + 3 * c[2] * t * t * u + c[3] * t * t * t);
}

struct FloatPoint {
  float x, y;
  HmmPoint cut() const { return {Saturate<uint16_t>(x), Saturate<uint16_t>(y)}; }
};

uint16_t Rounded(float value) { return value < 0 ? 0 : Saturate<uint16_t>(value + 0.5f); }

}  // namespace

HmmPoint hcrBezierPoint(const HcrBezier& curve, float t) {
  uint32_t x[4], y[4];
  for (int i = 0; i < 4; ++i) {
    x[i] = curve.p[i].x;
    y[i] = curve.p[i].y;
  }
  const uint32_t low = *std::min_element(x, x + 4), high = *std::max_element(x, x + 4);
  if (high - low > kIntegerSpan) return {InDoubles(x, t), InDoubles(y, t)};
  // x is moved down only when its largest value exceeds 500: 1000 to 1300 become 0 to 300, and
  // base is added again below.
  const uint32_t base = high > kIntegerSpan ? low : 0;
  for (uint32_t& value : x) value -= base;
  const uint32_t hundredths = static_cast<uint32_t>(t * 100);
  return {static_cast<uint16_t>(InHundredths(x, hundredths) + base), InHundredths(y, hundredths)};
}

BezierParts hcrSplitBezier(const HcrBezier& curve, float t) {
  const auto between = [t](FloatPoint a, FloatPoint b) {
    return FloatPoint{a.x * (1 - t) + b.x * t, a.y * (1 - t) + b.y * t};
  };
  FloatPoint p[4];
  for (int i = 0; i < 4; ++i) p[i] = {float(curve.p[i].x), float(curve.p[i].y)};
  // Three rounds of division at t. For x of 0, 0, 100, 100 and t = 0.5 the parts become 0, 0, 25,
  // 50 and 50, 75, 100, 100. Both take the same converted middle, so they meet without a gap.
  const FloatPoint p01 = between(p[0], p[1]), p12 = between(p[1], p[2]), p23 = between(p[2], p[3]);
  const FloatPoint p012 = between(p01, p12), p123 = between(p12, p23);
  const HmmPoint middle = between(p012, p123).cut();
  return {{{curve.p[0], p01.cut(), p012.cut(), middle}}, {{middle, p123.cut(), p23.cut(), curve.p[3]}}};
}

int hcrChordParams(const HmmPoint* points, int count, float* params) {
  int length = 0;
  params[0] = 0;
  for (int i = 1; i < count; ++i) {
    length += Distance(points[i - 1], points[i]);
    params[i] = static_cast<float>(length);
  }
  // When all points coincide the length is 0; dividing by 1 then avoids 0 / 0.
  for (int i = 1; i < count; ++i) params[i] /= static_cast<float>(std::max(length, 1));
  params[count - 1] = 1.0f;
  return length;
}

int hcrResamplePolyline(const HmmPoint* points, int count, int step, HmmPoint* out) {
  int n = 0;
  for (int i = 1; i < count; ++i) {
    const HmmPoint from = points[i - 1];
    const int dx = points[i].x - from.x, dy = points[i].y - from.y;
    const int length = VectorLength(dx, dy);
    // A side shorter than step still gives its start. A side of 25 with step 10 gives 0 and 10,
    // and the remaining 15 run to the next corner.
    const int pieces = std::max(1, length / step);
    // Keeps one place free for the last point, added after the loop.
    if (n + pieces >= kMaxResampled) return -1;
    // Half of the length, with the sign of the way, makes the division round to the nearest.
    const auto along = [&](int delta, int k) {
      return length == 0 ? 0 : ((delta < 0 ? -length : length) / 2 + k * step * delta) / length;
    };
    for (int k = 0; k < pieces; ++k) {
      out[n++] = {static_cast<uint16_t>(from.x + along(dx, k)), static_cast<uint16_t>(from.y + along(dy, k))};
    }
  }
  out[n++] = points[count - 1];
  return n;
}

HcrBezier hcrFitCubicBezier(const HmmPoint* points, int count) {
  const HmmPoint first = points[0], last = points[count - 1];
  float params[kMaxResampled + 1];
  hcrChordParams(points, count, params);
  float a11 = 0, a12 = 0, a22 = 0;
  float b10 = 0, b13 = 0, b20 = 0, b23 = 0;  // the two inner weights against those of the ends
  FloatPoint s1{}, s2{};
  for (int i = 0; i < count; ++i) {
    const float t = params[i], u = 1 - t;
    const float b0 = u * u * u, b1 = 3 * t * u * u, b2 = 3 * t * t * u, b3 = t * t * t;
    a11 += b1 * b1;
    a12 += b1 * b2;
    a22 += b2 * b2;
    b10 += b1 * b0;
    b13 += b1 * b3;
    b20 += b2 * b0;
    b23 += b2 * b3;
    s1.x += b1 * points[i].x;
    s1.y += b1 * points[i].y;
    s2.x += b2 * points[i].x;
    s2.y += b2 * points[i].y;
  }
  const float det = a11 * a22 - a12 * a12;
  HcrBezier curve{{first, {}, {}, last}};
  // With points only at t = 0 and 1 both inner weights are 0 and nothing can be solved. The inner
  // points then divide the straight way in thirds: 30 and 60 between 0 and 90.
  if (det < 0.001f) {
    const auto third = [](int a, int b) { return static_cast<uint16_t>((2 * a + b) / 3); };
    curve.p[1] = {third(first.x, last.x), third(first.y, last.y)};
    curve.p[2] = {third(last.x, first.x), third(last.y, first.y)};
  } else {
    const auto solve = [&](float sum1, float sum2, float from, float to, uint16_t* c1, uint16_t* c2) {
      const float r1 = sum1 - from * b10 - to * b13, r2 = sum2 - from * b20 - to * b23;
      *c1 = Rounded((r1 * a22 - r2 * a12) / det);
      *c2 = Rounded((a11 * r2 - a12 * r1) / det);
    };
    solve(s1.x, s2.x, first.x, last.x, &curve.p[1].x, &curve.p[2].x);
    solve(s1.y, s2.y, first.y, last.y, &curve.p[1].y, &curve.p[2].y);
  }
  // Rounded turns negative values into 0, so a point negative in both directions also falls back
  // to its end of the curve.
  if (curve.p[1] == HmmPoint{0, 0}) curve.p[1] = first;
  if (curve.p[2] == HmmPoint{0, 0}) curve.p[2] = last;
  return curve;
}
