// Arithmetic on points and cubic Beziers, shared by the whole engine.
//
// The engine's outlines are defined to the last pixel: results are truncated, so the order of the operations counts.
// Two forms of cutting a curve stand side by side for that reason, and four rules for the length of a short vector.
//
// The engine's operations are global. Small helpers are in `cb`, and a file that draws says `using namespace cb;`.
//
// The rest of the room: curve_parts.h cuts, measures and crosses curves, curve_fit.h and least_squares.h lay them
// through points, linear.h solves small systems. Next: points/resample.h. Beside the way: matrix.h.
#pragma once

#include <cmath>
#include <limits>

#include "base/numbers.h"
#include "beautify/engine/records/types.h"

namespace cb {

// Lengths below this count as none: 0.0001 in single precision.
constexpr double kTiny = 0.0001f;

// The one way from a computed value to a coordinate: truncated, held at 0 and below the mark; 0 for not-a-number.
constexpr uint16_t toCoord(double value) {
  const uint16_t coord = Saturate<uint16_t>(value);
  return coord == kCbMark ? kCbMark - 1 : coord;
}
constexpr CbPoint toPoint(double x, double y) { return {toCoord(x), toCoord(y)}; }

template <typename Real>
struct Vector {
  Real x, y;

  constexpr Vector operator+(Vector v) const { return {x + v.x, y + v.y}; }
  constexpr Vector operator-(Vector v) const { return {x - v.x, y - v.y}; }
  constexpr Vector operator*(Real f) const { return {x * f, y * f}; }
  constexpr Vector operator/(Real f) const { return {x / f, y / f}; }
};

constexpr Vector<double> operator-(Vector<double> v) { return {-v.x, -v.y}; }

// The vector from `from` to `to`.
constexpr Vector<double> between(CbPoint from, CbPoint to) { return {double(to.x) - from.x, double(to.y) - from.y}; }
inline double length(Vector<double> v) { return std::sqrt(v.x * v.x + v.y * v.y); }
inline double distance(CbPoint a, CbPoint b) { return length(between(a, b)); }

// Between equal points there is no direction: the zero vector stays as it is.
inline Vector<double> unit(Vector<double> v) {
  const double size = length(v);
  return size > 0 ? v / size : v;
}

// A length measured in another one; without any length the measure is infinite.
constexpr double ratio(double a, double b) {
  return a == 0 && b == 0 ? std::numeric_limits<double>::infinity() : a / b;
}

constexpr CbPoint move(CbPoint p, Vector<double> by) { return toPoint(p.x + by.x, p.y + by.y); }
constexpr CbPoint midpoint(CbPoint a, CbPoint b) {
  return {static_cast<uint16_t>((a.x + b.x) >> 1), static_cast<uint16_t>((a.y + b.y) >> 1)};
}
// The same with halves rounded up.
constexpr CbPoint midpointUp(CbPoint a, CbPoint b) {
  return {static_cast<uint16_t>((a.x + b.x + 1) >> 1), static_cast<uint16_t>((a.y + b.y + 1) >> 1)};
}

constexpr CbBezier straight(CbPoint from, CbPoint to) { return {{from, from, to, to}}; }
constexpr CbBezier reversed(const CbBezier& b) { return {{b.p[3], b.p[2], b.p[1], b.p[0]}}; }

// Pieces of a curve by the polynomials in t and s = 1 - t; the caller gives both, because 1 - (1 - t) is not t.
CbBezier frontPiece(const CbBezier& curve, double s, double t);
CbBezier backPiece(const CbBezier& curve, double s, double t);

// Pieces of a curve by repeated interpolation, in the precision of `t`.
struct Cut {
  CbBezier front, back;
};
Cut cutCurve(const CbBezier& curve, float t);
Cut cutCurve(const CbBezier& curve, double t);

// The derivative at t, in double precision.
Vector<double> derivative(const CbBezier& curve, double t);

// Moves inner control points that lie on their end point, so that the curve has a direction at its ends.
void repairControlPoints(CbBezier* curve);

}  // namespace cb

using Vector2f = cb::Vector<float>;

// The point at t.
void GetXY(const CbBezier& curve, double t, double* x, double* y);

// The derivative at four parameters, truncated.
struct CbTangent {
  int16_t x, y;
};
int CalTangentVector(const CbBezier& curve, const double t[4], CbTangent out[4]);

// Cuts a fraction of the parameter range off: what stays is [cut, 1] or [0, 1 - cut]. `out` is another curve.
int ShortenBezierCurveAtFront(const CbBezier& curve, CbBezier* out, double cut);
int ShortenBezierCurveAtBack(const CbBezier& curve, CbBezier* out, double cut);

// Four rules for a vector too short to have a direction:
Vector2f normalized2f(Vector2f v);     // divides by 0.0001 at least
Vector2f Normalize2f(Vector2f v);      // leaves it as it is below 0.001
float NormalizeVector2f(Vector2f* v);  // makes it (1, 0) below 0.0001; returns the length
void NormalizeVector(double v[3]);     // leaves it as it is below 1e-6
double GetVectorMagnitude(const double v[3]);
Vector2f RotateVector2f(Vector2f v, float cosine, float sine);

// Length of the line through n points.
float CalChordLength(const CbPoint* points, int n);

struct CbBox {
  uint16_t minX, maxX, minY, maxY;
  bool operator==(const CbBox&) const = default;
};
// The box of a point list of so many 16-bit words, at least 1 wide and high. A mark other than a stroke's end stops it.
CbBox ComputeBoundBox(const CbPoint* points, int words);
// The box of the points among n pairs, as it is; without a point the minima are 0xFFFF and the maxima 0.
int CbeCalBoundingBox(const CbPoint* points, int n, uint16_t* minX, uint16_t* minY, uint16_t* maxX, uint16_t* maxY);
// The density by which a stroke or a piece of one is divided: the screen's. Where that is dense, twice the usual or
// more, the steps and cuts for large strokes would leave small ones little but their ends, so there it grows with the
// size, from the usual density on.
int CbStrokeDensity(const CbPoint* points, int n, int density);
