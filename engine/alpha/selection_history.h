// What the user settled at each input length, so that input typed on from there keeps it.
#pragma once

#include "engine/alpha/alpha_records.h"

void _RN5AWSelHistClear(RN5AWLingInfo* ling);
void _RN5AWSelHistStore(RN5AWLingInfo* ling, const RN5AWCandWord& word, uint32_t inputLen);
// Fills a record with the word of a length; 0 when there is none.
uint32_t _RN5AWSelHistWord(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t inputLen);

// The input was taken back or belongs to another language: starts anew from the word it spells.
void _RN5AWReselectSetup(RN5AWLingInfo* ling);

// Searches for words that go on behind the first `start` symbols, which stay as they are: the word settled there, or
// the letters as typed. 1 when it offered some.
uint32_t _RN5AWAddSegmentWords(RN5AWLingInfo* ling, uint32_t start, uint32_t length, uint32_t language,
                               uint8_t correctionMode);
