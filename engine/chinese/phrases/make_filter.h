// Makes phrase filters: what a spelling or known characters allow at each position of a phrase.
#pragma once

#include "engine/chinese/phrases/filter.h"
#include "engine/chinese/state/record.h"

// One position for each syllable. `partialAllowed`: a syllable may be its initial alone; `lastPartial`: the last one
// may be cut anywhere. Returns the number of positions, 0 when a syllable has no reading.
uint32_t RN5_CP_SpellToFilter(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count, uint32_t slot,
                              bool partialAllowed, bool lastPartial, RN5CPPhraseFilter* filter);
// The ranges of one syllable and of what sounds alike under the fuzzy pairs. Returns how many there are now.
uint32_t RN5_CP_SyllableToFilter(RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count, uint32_t slot, bool partial,
                                 RN5CPFilterPosition* position);

// Exactly these characters, by pid or, when asked, by stroke id. 0 for characters that no phrase can hold.
uint32_t RN5_CP_UniPhraseToFilter(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count,
                                  bool strokeIds, RN5CPPhraseFilter* filter);
// Everything that sounds like these characters.
uint32_t RN5_CP_CharsToSyllableFilter(RN5CPLingInfo* ling, uint32_t slot, const uint16_t* chars, uint32_t count,
                                      RN5CPPhraseFilter* filter);
