// Directions of the pen in whole degrees, and how sharply it turns.
#pragma once

#include "handwriting/hmm/line/points.h"

// From -179 to 180: 0 is right, 90 down. A vector without length has 45.
int VectorAngleDeg(int dx, int dy);
inline int AngleBetween(HmmPoint from, HmmPoint to) { return VectorAngleDeg(to.x - from.x, to.y - from.y); }

enum CurveCheck { kSharpTurn = -10, kSmooth = 100, kNoTurn = 200 };  // the last: fewer than two segments

// Whether the pen turns by more than `limit` degrees anywhere from point `first` to point `last`.
CurveCheck CheckCurveSmooth1(const HmmPoint* points, int first, int last, int limit);
