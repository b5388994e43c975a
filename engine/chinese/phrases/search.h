// Phrases of a database that fit a filter.
//
// make_filter.h makes a filter (filter.h) from a spelling or from characters; match.h compares one phrase with it,
// score.h says what the phrase is worth. Dictionaries are searched in the same way (dictionaries/dictionary_search.h).
#pragma once

#include "engine/chinese/phrases/filter.h"
#include "engine/chinese/state/record.h"

// Adds what fits, scored, to a list. `spell` may be null; so may `tones`, one set of tones for each position. With
// `matched` it only tests whether there is one, and `list` may be null.
void RN5_CP_GetLdbPhrases(RN5CPLingInfo* ling, const RN5CPPhraseFilter* filter, const RN5CPSpellInfo* spell,
                          const uint8_t* tones, bool* matched, RN5CPSelList* list);

// Frequencies of the beginnings of a text of 1 to 6 characters, -1 where there is no such phrase. `allLengths`: every
// length, else only 1, 2 and `count`. kRn5NotInDatabase when the length asked for has none.
RN5Status RN5_CP_SubstringFreqs(RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count,
                                int32_t frequencies[kCpMaxDbPhrase], bool allLengths, bool mainOnly);

// Whether the main database has exactly this phrase; every single character counts as one.
bool RN5_CP_LdbHasPhrase(RN5CPLingInfo* ling, const uint16_t* chars, uint32_t count, bool strokeIds);

RN5Status RN5CPGetPhraseFreq(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, uint32_t* frequency);
// Cuts a text of up to 256 units into known words, "_" between them. `capacity` in units, then the length.
RN5Status RN5CPSegmentPhrase(RN5CPLingInfo* ling, const uint16_t* text, uint32_t length, uint16_t* out,
                             uint32_t* capacity);
