// Lays out, clears and fills the selection list.
#pragma once

#include "engine/alpha/alpha_records.h"

// The main list takes the smaller of `requested` (0: all) and 256 slots, 128 when the storage is split; the second list
// takes the rest.
void _RN5AWSelLstSetup(RN5AWLingInfo* ling, uint32_t requested, uint8_t split);
void _RN5AWSelLstClear(RN5AWLingInfo* ling);

void _RN5AWBlankWord(RN5AWCandWord* word);

// Scores a word that matched `inputLen` input symbols in language pass 0 to 3, and puts it into the list.
uint32_t _RN5AWSelLstScoreAndAdd(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t inputLen, uint32_t langPass);
// The same for a word that must still be matched with the input from `start` on.
uint32_t _RN5AWAddWordChecked(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t start, uint32_t inputLen,
                              uint32_t langPass);
