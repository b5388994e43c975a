// Offers the input as two words when a space may be missing.
#pragma once

#include "engine/alpha/records/engine.h"

// Adds at most one candidate of two words. `always`: even when the input ends a word.
void _RN5AWSpaceSegmentCandidates(RN5AWLingInfo* ling, uint32_t correctionMode, uint8_t always);
