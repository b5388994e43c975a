// A path drawn over the keyboard becomes symbols of the input.
//
// The path is thinned out (filter.cpp), its key points are found (turns.cpp, key_points.cpp), and each is entered like
// a tap that may have meant several keys (trace_input.cpp). The symbols of one trace carry its number; the points go
// along in the buffer, so that the word engines can compare words with the path itself.
#pragma once

#include <cstdint>

#include "engine/core/keyboards/keyboard.h"

// `points` are pairs of screen coordinates, which may be negative. `values` gives a number for each, or is null.
// `functionKey` gets the character of a function key that a short path has hit, else 0.
RN5Status RN5KDB_ProcessTrace(RN5KDBInfo* kdb, const uint32_t* points, uint32_t count, const uint32_t* values,
                              uint8_t acceptIndex, uint16_t* functionKey);

// Tells whether the word in the input is finished when a trace begins like this; a mark before it or under its first
// point says that the word goes on. The answer is also written to `accept`; without it, it is 0.
uint8_t RN5KDB_ShouldAutoAcceptBeforeTrace(RN5KDBInfo* kdb, const uint32_t* points, uint32_t count, uint8_t* accept);

struct RN5KDBScreenPoint {
  uint32_t x, y;
};
// Where the last trace turned.
RN5Status _RN5KDB_GetLastTrace(const RN5KDBInfo* kdb, RN5KDBScreenPoint* points, uint32_t capacity, uint32_t* count);

struct RN5KDBTraceRecord {
  uint32_t x, y;  // on the screen
  uint32_t order;
  uint8_t isKeyPoint;
};
// All points that it was replayed from.
RN5Status _RN5KDB_GetLastTraceDbg(const RN5KDBInfo* kdb, RN5KDBTraceRecord* records, uint32_t capacity,
                                  uint32_t* count);
