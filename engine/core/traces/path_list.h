// What the steps from a path to its key points share: the list of points, their keys and angles.
//
// A step never moves points about: it flags what has to go and appends what is new with an order value in between; one
// pass then closes the gaps or sorts.
#pragma once

#include <cmath>

#include "engine/core/keyboards/keyboard.h"
#include "engine/core/keyboards/trace_points.h"

// A tenth, a fifth... of a usual key, in layout units and on the screen.
float _RN5KDB_KeyUnit(const RN5KDBInfo* kdb, float divisor);
float _RN5KDB_ScreenKeyUnit(const RN5KDBInfo* kdb, float divisor);

// The key under a point, or kNoKey, kAboveKeys, kOutsideLayout.
uint16_t _RN5KDB_KeyAtPoint(const RN5KDBInfo* kdb, float x, float y);

// Equal order values keep their places.
void _RN5KDB_SortTracePoints(RN5KDBTraceList* list);
void _RN5KDB_RemoveFlaggedTracePoints(RN5KDBTraceList* list);

// Raw points, pairs of signed coordinates on the screen, become few points in layout units. `values` may be null.
void _RN5KDB_FilterTracePoints(const RN5KDBInfo* kdb, RN5KDBTraceList* list, const uint32_t* points,
                               const uint32_t* values, uint32_t count);
// Tells the turns that were meant from the curves of a finger on its way.
void _RN5KDB_ScoreTurnPoints(const RN5KDBInfo* kdb, RN5KDBTraceList* list);
// Finds the key points among filtered points and leaves the points to replay. Returns the length of the path.
float SelectKeyPoints(const RN5KDBInfo* kdb, RN5KDBTraceList* list);

namespace core {

// Between the width and the height of a usual key on the screen.
float MeanScreenKey(const RN5KDBInfo* kdb);

// How many screen units a layout unit is, across or down.
inline float ScreenScale(uint16_t screen, uint16_t layout) {
  return screen && layout ? static_cast<float>(screen) / static_cast<float>(layout) : 1;
}

inline float Distance(const RN5KDBTracePoint& a, const RN5KDBTracePoint& b) {
  const float dx = b.x - a.x;
  const float dy = b.y - a.y;
  return std::sqrt(dx * dx + dy * dy);
}

// How far the way turns from the direction a to b into that from c to d, in degrees.
float TurnBetween(const RN5KDBTracePoint& a, const RN5KDBTracePoint& b, const RN5KDBTracePoint& c,
                  const RN5KDBTracePoint& d);
inline float TurnAt(const RN5KDBTracePoint& before, const RN5KDBTracePoint& at, const RN5KDBTracePoint& after) {
  return TurnBetween(before, at, at, after);
}

}  // namespace core
