// Candidates from learned data: the words the user taught, shortcuts, the words that followed one another.
//
// They are sources as in word_sources.h, and find nothing while no such data is attached to an engine.
#pragma once

#include "engine/alpha/records/engine.h"

uint32_t _RN5AWAddContextWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddUdbWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddUserSubstitutions(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
// kRn5NoWord without a buffer for substitutions.
uint32_t _RN5AWAddLdbSubstitutions(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);

// Words the user passed over, taught but not yet confirmed, move towards being forgotten.
void _RN5AWDemotePassedOver(RN5AWLingInfo* ling, uint32_t selected);
