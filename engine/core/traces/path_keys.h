// The letters that a path means.
//
// Who draws a word means letters. So a finger that slips onto another key is still at the letter beside it, and above
// the letters it is only on its way, even where there are digits.
#pragma once

#include "engine/core/keyboards/keyboard.h"
#include "engine/core/keyboards/trace_points.h"

class PathKeys {
 public:
  // For a filtered path. One that touches no letter means the keys as they are.
  PathKeys(const RN5KDBInfo* kdb, const RN5KDBTraceList& path);

  // The answers are those of _RN5KDB_KeyAtPoint.
  uint16_t onWay(float x, float y) const;
  // No word begins or ends above the letters.
  uint16_t atEnd(float x, float y) const;

 private:
  uint16_t orLetterNear(uint16_t keyId, float x, float y) const;

  const RN5KDBInfo* kdb_;
  bool drawsWord_;
  uint16_t lettersTop_;
  float slipped_;  // how far a finger may be off its letter
};
