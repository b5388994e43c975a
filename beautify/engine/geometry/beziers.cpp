/*
 * Does the arithmetic of cubic Beziers on pixel points: points and pieces are computed in floating
 * point from the four control points and turned into pixels only at the end. A curve is shortened
 * through the two Shorten functions, which rest on frontPiece and backPiece, or divided in two
 * with cutCurve. Beside these stand vector helpers, which differ in how they treat a vector too
 * short to have a direction, and boxes around point lists that may contain marks.
 */
#include "beautify/engine/geometry/beziers.h"

#include <algorithm>

#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"

namespace cb {
namespace {

// Every coordinate of a result is a sum of weighted coordinates of the curve.
template <typename Weigh>
CbPoint weighted(const CbBezier& curve, Weigh weigh) {
  return toPoint(weigh(curve[0].x, curve[1].x, curve[2].x, curve[3].x),
                 weigh(curve[0].y, curve[1].y, curve[2].y, curve[3].y));
}

// The order of the factors decides on which side of a whole number a sum falls.
CbPoint pointAt(const CbBezier& curve, double s, double t) {
  return weighted(curve, [=](double p0, double p1, double p2, double p3) {
    return s * s * s * p0 + 3 * s * s * t * p1 + 3 * s * t * t * p2 + t * t * t * p3;
  });
}

template <typename Real>
Cut interpolate(const CbBezier& curve, Real t) {
  Vector<Real> p[4];
  for (int i = 0; i < 4; ++i) p[i] = {Real(curve[i].x), Real(curve[i].y)};
  const Real s = 1 - t;
  const auto a = p[0] * s + p[1] * t, b = p[1] * s + p[2] * t, c = p[2] * s + p[3] * t;
  // De Casteljau's steps: f is the point at t and goes into both pieces as the same pixel, so they
  // meet without a gap.
  const auto d = a * s + b * t, e = b * s + c * t, f = d * s + e * t;
  const auto pixel = [](Vector<Real> v) { return toPoint(v.x, v.y); };
  return {{{curve[0], pixel(a), pixel(d), pixel(f)}}, {{pixel(f), pixel(e), pixel(c), curve[3]}}};
}

}  // namespace

// Keeps the part from 0 to t; s must be 1 - t. The x values 0, 30, 60, 90 at t = 0.5 give 0, 15,
// 30, 45.
CbBezier frontPiece(const CbBezier& curve, double s, double t) {
  const CbPoint p1 = weighted(curve, [=](double p0, double p1, double, double) { return s * p0 + t * p1; });
  const CbPoint p2 = weighted(
      curve, [=](double p0, double p1, double p2, double) { return s * s * p0 + 2 * t * s * p1 + t * t * p2; });
  return {{curve[0], p1, p2, pointAt(curve, s, t)}};
}

CbBezier backPiece(const CbBezier& curve, double s, double t) {
  const CbPoint p1 = weighted(
      curve, [=](double, double p1, double p2, double p3) { return s * s * p1 + 2 * t * s * p2 + t * t * p3; });
  const CbPoint p2 = weighted(curve, [=](double, double, double p2, double p3) { return s * p2 + t * p3; });
  return {{pointAt(curve, s, t), p1, p2, curve[3]}};
}

// The two versions differ in the precision of the steps, so a result near a pixel border can
// differ.
Cut cutCurve(const CbBezier& curve, float t) { return interpolate(curve, t); }
Cut cutCurve(const CbBezier& curve, double t) { return interpolate(curve, t); }

Vector<double> derivative(const CbBezier& curve, double t) {
  const double s = 1 - t;
  const auto leg = [&](int i) {
    return Vector<double>{double(3 * (curve[i + 1].x - curve[i].x)), double(3 * (curve[i + 1].y - curve[i].y))};
  };
  return leg(0) * (s * s) + leg(1) * (2 * t * s) + leg(2) * (t * t);
}

void repairControlPoints(CbBezier* curve) {
  CbBezier& p = *curve;
  // What one step moves can coincide again, so the steps are repeated.
  for (int pass = 0; pass < 4; ++pass) {
    // An inner point on its end leaves the curve without a direction there. Halfway to the next
    // point is tried first; if that falls on the same pixel, the next point itself is taken. Four
    // equal points stay as they are.
    if (p[1] == p[0]) {
      p[1] = midpoint(p[0], p[2]);
      if (p[1] == p[0]) p[1] = p[2];
    }
    if (p[2] == p[3]) {
      p[2] = midpoint(p[1], p[2]);
      if (p[2] == p[3]) p[2] = p[1];
    }
  }
}

}  // namespace cb

void GetXY(const CbBezier& curve, double t, double* x, double* y) {
  const double s = 1 - t;
  // The grouping decides on which side of a whole number a sum falls.
  const double w0 = s * (s * s), w1 = t * (s * (s * 3)), w2 = t * (t * (s * 3)), w3 = t * (t * t);
  *x = w0 * curve[0].x + w1 * curve[1].x + w2 * curve[2].x + w3 * curve[3].x;
  *y = w0 * curve[0].y + w1 * curve[1].y + w2 * curve[2].y + w3 * curve[3].y;
}

int CalTangentVector(const CbBezier& curve, const double t[4], CbTangent out[4]) {
  for (int i = 0; i < 4; ++i) {
    const cb::Vector<double> d = cb::derivative(curve, t[i]);
    // Each leg is tripled: one of 12000 pixels makes 36000, more than int16_t holds.
    out[i] = {Saturate<int16_t>(d.x), Saturate<int16_t>(d.y)};
  }
  return 0;
}

int ShortenBezierCurveAtFront(const CbBezier& curve, CbBezier* out, double cut) {
  const double t = std::clamp(cut, 0.0, 1.0);
  *out = cb::backPiece(curve, 1 - t, t);
  return 0;
}

// `cut` is a share of the parameter, not of the length, and is taken off the end: 0.25 keeps 0 to
// 0.75. The weights change places against the function above, as frontPiece counts from the start.
int ShortenBezierCurveAtBack(const CbBezier& curve, CbBezier* out, double cut) {
  const double t = std::clamp(cut, 0.0, 1.0);
  *out = cb::frontPiece(curve, t, 1 - t);
  return 0;
}

namespace {

float Length(Vector2f v) { return static_cast<float>(std::sqrt(double(v.x * v.x + v.y * v.y))); }

}  // namespace

Vector2f normalized2f(Vector2f v) { return v / std::max(Length(v), 0.0001f); }

Vector2f Normalize2f(Vector2f v) {
  const float length = Length(v);
  return length >= 0.001f ? v / length : v;
}

float NormalizeVector2f(Vector2f* v) {
  const float length = Length(*v);
  // Even a zero vector yields a direction, and a length that can be divided by.
  if (length < 0.0001f) {
    *v = {1, 0};
    return 0.0001f;
  }
  *v = *v * (1.0f / length);
  return length;
}

double GetVectorMagnitude(const double v[3]) { return std::sqrt(v[0] * v[0] + v[1] * v[1] + v[2] * v[2]); }

void NormalizeVector(double v[3]) {
  const double length = GetVectorMagnitude(v);
  if (length < 1e-6) return;
  for (int i = 0; i < 3; ++i) v[i] /= length;
}

Vector2f RotateVector2f(Vector2f v, float cosine, float sine) {
  return {cosine * v.x - sine * v.y, sine * v.x + cosine * v.y};
}

float CalChordLength(const CbPoint* points, int n) {
  float length = 0;
  for (int i = 1; i < n; ++i) length += static_cast<float>(cb::distance(points[i - 1], points[i]));
  return length;
}

namespace {

// Turned inside out, so the first point replaces all four sides; a list without points returns it
// like this.
constexpr CbBox kNoBox = {0xFFFF, 0, 0xFFFF, 0};

void Widen(CbBox* box, CbPoint p) {
  *box = {std::min(box->minX, p.x), std::max(box->maxX, p.x), std::min(box->minY, p.y), std::max(box->maxY, p.y)};
}

}  // namespace

CbBox ComputeBoundBox(const CbPoint* points, int words) {
  CbBox box = kNoBox;
  for (int i = 0; i < words / 2 + words % 2; ++i) {
    const CbPoint p = points[i];
    if (IsStrokeEnd(p)) continue;
    if (IsMark(p)) break;
    Widen(&box, p);
  }
  // A flat box grows by one, so that its width and height are not 0.
  if (box.maxX == box.minX) ++box.maxX;
  if (box.maxY == box.minY) ++box.maxY;
  return box;
}

int CbeCalBoundingBox(const CbPoint* points, int n, uint16_t* minX, uint16_t* minY, uint16_t* maxX, uint16_t* maxY) {
  CbBox box = kNoBox;
  for (int i = 0; i < n; ++i) {
    if (!IsMark(points[i])) Widen(&box, points[i]);
  }
  *minX = box.minX;
  *minY = box.minY;
  *maxX = box.maxX;
  *maxY = box.maxY;
  return 0;
}

int CbStrokeDensity(const CbPoint* points, int n, int density) {
  constexpr int kLarge = 4;  // densities
  if (density < kCbDenseScreen) return density;
  CbPoint min, max;
  CbeCalBoundingBox(points, n, &min.x, &min.y, &max.x, &max.y);
  // Without points the extents are negative and the usual density results. A box of 1200 by 800
  // gives 300 before the limits apply.
  return std::clamp(std::max(max.x - min.x, max.y - min.y) / kLarge, kCbUsualDensity, density);
}
