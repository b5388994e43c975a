// Lays out, clears and fills the selection list.
#pragma once

#include "engine/alpha/alpha_records.h"

// The main list takes the smaller of `requested` (0: all) and 256 slots, 128 when the storage is split; the second list
// takes the rest.
void _RN5AWSelLstSetup(RN5AWLingInfo* ling, uint32_t requested, uint8_t split);
void _RN5AWSelLstClear(RN5AWLingInfo* ling);

void _RN5AWBlankWord(RN5AWCandWord* word);
