// Replaces written strokes by smooth curves with a point every five units.
#pragma once

#include <cstdint>

#include "handwriting/ground/memory/stack.h"
#include "handwriting/hmm/line/key_points.h"

constexpr int kMaxSmoothed = 8000;  // and three pairs more

// Works in place: `points` takes kMaxSmoothed and three pairs, whatever their number now. The keys move with their
// points. False when the curves don't fit or scratch memory is short; the line is then spoilt.
bool BesierInterAndResampleSmooth(HmmPoint* points, int* count, HcrKeyPoint* keys, int keyCount, HwrMemStack* scratch);
