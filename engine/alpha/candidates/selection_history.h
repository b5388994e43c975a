// What was settled at each input length, so that input typed on from there keeps it.
#pragma once

#include "engine/alpha/records/engine.h"

void _RN5AWSelHistClear(RN5AWLingInfo* ling);
// Forgets the words of these input lengths, and whatever was noted of later ones while there was more input.
void _RN5AWSelHistReset(RN5AWLingInfo* ling, uint32_t from, uint32_t to);
void _RN5AWSelHistStore(RN5AWLingInfo* ling, const RN5AWCandWord& word, uint32_t inputLen);

// Fills a record with the word of a length; 0 when there is none.
uint32_t _RN5AWSelHistWord(const RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t inputLen);
// The input symbols that the word of a length covers; all but the last when there is none.
uint32_t _RN5AWSelHistStemLen(const RN5AWLingInfo* ling, uint32_t inputLen);
// `word` cut to the length of the one settled there, its edits forgotten. 0 when there is none.
uint32_t _RN5AWSelHistTrimmed(const RN5AWLingInfo* ling, uint32_t inputLen, RN5AWCandWord* out,
                              const RN5AWCandWord& word);
// The longest input length up to now that has a word, 0 for none, and the input symbol with which that word begins.
// `exact`: completions don't count.
uint32_t _RN5AWSelHistBoundary(const RN5AWLingInfo* ling, uint8_t exact);
uint32_t _RN5AWSelHistStart(const RN5AWLingInfo* ling, uint8_t exact);

// The word that was selected last, to go on from; 0 when there is none.
void _RN5AWSelHistNoteSelected(RN5AWLingInfo* ling, const RN5AWCandWord& word);
uint32_t _RN5AWSelHistLastWord(const RN5AWLingInfo* ling, RN5AWCandWord* word);
// `word` was selected last, and for these very letters.
bool _RN5AWSelHistWasSelectedFor(const RN5AWLingInfo* ling, const RN5SymbWord& typed, const RN5AWCandWord& word);

// The input was taken back or belongs to another language: starts anew from the word it spells.
void _RN5AWReselectSetup(RN5AWLingInfo* ling);
