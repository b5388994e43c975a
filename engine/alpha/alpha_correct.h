// Measures how far a word is from the input.
#pragma once

#include "engine/alpha/alpha_records.h"

// 0 when the word is within the limits of the prepared search; then its match statistics, probability, distance and
// completion length are written. kRn5NotMatched when it is not, kRn5Failed when the range leaves the input.
uint32_t _RN5AWMatchWordCorrected(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count);
// The same by the fast measure.
uint32_t _RN5AWMatchWordPlain(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t count);
