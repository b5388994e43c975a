// Where a stroke begins, turns and ends. Between key points its run is smooth enough for a curve.
#pragma once

#include <cstdint>

#include "handwriting/hmm/line/points.h"

enum class KeyKind : uint8_t { kFirst, kInner, kLast };

struct HcrKeyPoint {
  uint16_t point;  // index in the ink
  uint16_t stroke;
  KeyKind kind;
};

// The ends of each stroke and its turns from up to down and back. A key a point always fits. Returns their number.
int KeyPntDetection_YExtreme(const HmmPoint* points, int count, HcrKeyPoint* keys);

// Adds at most one point between two neighbours: the last sharp turn. `keys` and `out` must not overlap; `out` takes
// twice as many. Returns the new number.
int InsertKeyPointByAngle(const HmmPoint* points, int count, const HcrKeyPoint* keys, int keyCount, HcrKeyPoint* out);
