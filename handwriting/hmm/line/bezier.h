// Cubic Bezier curves through written points: fitted, split and measured in whole units.
#pragma once

#include <cstdint>

#include "handwriting/hmm/line/points.h"

struct HcrBezier {
  HmmPoint p[4];
};

// The curve's point at t, from 0 to 1.
HmmPoint hcrBezierPoint(const HcrBezier& curve, float t);

// A curve's parts before and behind t.
struct BezierParts {
  HcrBezier first, second;
};
BezierParts hcrSplitBezier(const HcrBezier& curve, float t);

// The least squares curve from the first to the last point.
HcrBezier hcrFitCubicBezier(const HmmPoint* points, int count);

// The share of the way at which each point lies; the last one at 1. Returns the whole length.
int hcrChordParams(const HmmPoint* points, int count, float* params);

constexpr int kMaxResampled = 4000;
// Points every `step` along straight lines between the given ones. Returns their number, -1 when `out`, which takes
// kMaxResampled, is too small.
int hcrResamplePolyline(const HmmPoint* points, int count, int step, HmmPoint* out);
