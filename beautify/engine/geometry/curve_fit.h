// The least-squares cubic through a run of points, in single precision: the shape of a joint.
#pragma once

#include "beautify/engine/records/types.h"

// The end points are the first and the last of the n points, at least 2; the inner ones are free. Returns 0, or 1 and
// writes nothing without pool memory.
int FitBesierCurve(const CbPoint* points, int n, CbBezier* out);

// The parameter of each point: its share of the way along the points, 0 to 1. `total` is the length of the way.
int CalChordParams(const CbPoint* points, int n, float* t, float* total);
