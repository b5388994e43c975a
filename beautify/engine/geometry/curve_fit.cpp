#include "beautify/engine/geometry/curve_fit.h"

#include "beautify/engine/geometry/least_squares.h"
#include "beautify/engine/records/memory.h"

int CalChordParams(const CbPoint* points, int n, float* t, float* total) {
  *total = 0;
  t[0] = 0;
  for (int i = 1; i < n; ++i) {
    *total += static_cast<float>(cb::distance(points[i - 1], points[i]));
    t[i] = *total;
  }
  for (int i = 1; i < n; ++i) t[i] /= *total;
  if (n > 1) t[n - 1] = 1;
  return 0;
}

int FitBesierCurve(const CbPoint* points, int n, CbBezier* out) {
  PoolArray<float> t(static_cast<size_t>(n));
  if (!t) return 1;
  float total;
  CalChordParams(points, n, t.data(), &total);
  *out = cb::fitInnerPoints(points, n, t.data(), total, [](float t) -> cb::CubicWeights<float> {
    const float t2 = t * t, t3 = t2 * t;
    return {1 - 3 * t + 3 * t2 - t3, 3 * t - 6 * t2 + 3 * t3, 3 * t2 - 3 * t3, t3};
  });
  return 0;
}
