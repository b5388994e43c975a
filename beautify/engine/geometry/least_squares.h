// The cubic Bezier with fixed end points that comes closest to a run of points.
//
// Two callers, two precisions: results are truncated to whole pixels, so each brings its number type and its own way of
// writing the weights.
#pragma once

#include <algorithm>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/geometry/linear.h"

namespace cb {

template <typename Real>
struct CubicWeights {
  Real b0, b1, b2, b3;
};

// `t` has the parameter of each of the n points, `way` the length of the line through them, `weightsAt` their weights:
// Real -> CubicWeights<Real>.
template <typename Real, typename WeightsAt>
CbBezier fitInnerPoints(const CbPoint* points, int n, const Real* t, Real way, WeightsAt weightsAt) {
  Real s11 = 0, s12 = 0, s22 = 0, s01 = 0, s02 = 0, s31 = 0, s32 = 0;
  Vector<Real> p1 = {0, 0}, p2 = {0, 0};
  for (int i = 0; i < n; ++i) {
    const CubicWeights<Real> w = weightsAt(t[i]);
    const Vector<Real> p = {static_cast<Real>(points[i].x), static_cast<Real>(points[i].y)};
    s11 += w.b1 * w.b1;
    s12 += w.b1 * w.b2;
    s22 += w.b2 * w.b2;
    s01 += w.b0 * w.b1;
    s02 += w.b0 * w.b2;
    s31 += w.b3 * w.b1;
    s32 += w.b3 * w.b2;
    p1 = p1 + p * w.b1;
    p2 = p2 + p * w.b2;
  }

  const CbPoint first = points[0], last = points[n - 1];
  const double A[4] = {s11, s12, s12, s22};
  // Fewer than two inner points apart from each other don't determine a curve. The solver would stop on its way from
  // the origin, and fling the curve there.
  constexpr double kDetermined = 0.01;
  if (!(A[0] * A[3] - A[1] * A[2] > kDetermined * A[0] * A[3])) return straight(first, last);
  const double b[2][2] = {{p1.x - first.x * s01 - last.x * s31, p2.x - first.x * s02 - last.x * s32},
                          {p1.y - first.y * s01 - last.y * s31, p2.y - first.y * s02 - last.y * s32}};
  double inner[2][2] = {};
  JacobiForPoints<2>(A, b, inner);

  CbBezier fit = {{first, toPoint(inner[0][0], inner[1][0]), toPoint(inner[0][1], inner[1][1]), last}};
  // A system without a solution leaves the origin.
  if (fit[1] == CbPoint{0, 0}) fit[1] = first;
  if (fit[2] == CbPoint{0, 0}) fit[2] = last;
  // Points that crowd where the finger rested hardly determine a curve: it may shoot out farther than their way is
  // long. Only the curve of a way that turns back does so rightly.
  const bool turnsBack = way >= 1.5 * distance(first, last);
  const double reach = std::max(distance(first, fit[1]), distance(last, fit[2]));
  return reach > way && !turnsBack ? straight(first, last) : fit;
}

}  // namespace cb
