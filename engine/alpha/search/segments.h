// Input that goes on behind something settled: a locked word, a mark that joins words, a mark that ends one.
//
// What comes before the last part is not searched again. It stands in the selection history, as the list proposed it
// when that part was typed, and every word found for the rest is put behind it.
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/alpha/records/input_checks.h"

// Notes what the first `length` - 1 symbols stand for. The list must still be that of these symbols if `grew` is set.
void NotePrefixWord(RN5AWLingInfo* ling, uint32_t length, bool grew);
// Notes where the parts of the input end, for learning them one by one.
void NoteSegments(RN5AWLingInfo* ling);

// The word that the first `start` symbols were settled to, or else their letters as typed.
RN5AWCandWord SettledPart(const RN5AWLingInfo* ling, uint32_t start);

// Searches for words that go on behind a settled part. 1 when it offered some.
uint32_t _RN5AWAddSegmentWords(RN5AWLingInfo* ling, const RN5AWSegment& last, uint32_t language,
                               uint8_t correctionMode);
