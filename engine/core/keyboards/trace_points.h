// The points of a finger's path while it is turned into symbols. A keyboard holds those of its last trace.
#pragma once

#include <cstdint>

#include "engine/core/buffer/keyboard_page.h"

// In place of the key under a point, beside kNoKey.
constexpr uint16_t kAboveKeys = 0xFFFD;  // in the margin where a gesture means shift
constexpr uint16_t kOutsideLayout = 0xFFFE;
inline bool IsOnKey(uint16_t keyId) { return keyId < kAboveKeys; }

constexpr uint32_t kMaxTracePoints = 250;
constexpr uint32_t kKeyPointScore = 1000;  // from here on a point is a key point: an end of the path or a turn

struct RN5KDBTracePoint {
  float x, y;            // on the screen while the path is filtered, layout units from then on
  uint32_t callerValue;  // whatever the caller gave with the point
  float turnAngle;       // degrees, 0 straight on, 180 or -180 back
  float stepLength;      // to the next point, while somebody needs it
  uint16_t keyId;        // under the point
  uint32_t order;        // the list is sorted by it; points put in between take values in between
  uint32_t score;
  uint32_t centreDistance;  // to the middle of the key, in thousandths of a key; all ones: not known
  float turnScore;
  uint8_t run;      // points that belong to one turn share it; 0 for none
  uint8_t removed;  // goes with the next clearing
  uint8_t merge;    // not 0: no symbol of its own, one more meaning of the symbol before
};

struct RN5KDBTraceList {
  uint32_t count;
  RN5KDBTracePoint points[kMaxTracePoints];
};
