// Candidates that look like other characters: the recogniser knows one of them, the range may ask for another.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HwrEngineState;

// Replaces candidates by their look-alikes that the range allows, and puts equal-looking characters side by side.
// Both lists take 10 entries and end with 0xFFFF when shorter.
void hcrInsertSimilarCandChar(const HwrEngineState* state, uint16_t* codes, uint16_t* scores);

// One replacement of the database's look-alike table, which is sorted by `code`; a code may have several.
struct HwrLookAlike {
  Le16 code;
  Le16 replacement;
  Le16 rangeMask;
  Le16 unused;
};
static_assert(sizeof(HwrLookAlike) == 8);
// The same on a given table.
void SubstituteLookAlikes(const HwrLookAlike* table, int32_t tableCount, uint16_t range, uint16_t* codes,
                          uint16_t* scores);
