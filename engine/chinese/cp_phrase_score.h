// Phrases of a spelling, from all sources, and the score that each gets.
#pragma once

#include "engine/chinese/cp_filter.h"
#include "engine/chinese/cp_record.h"

enum RN5CPSpellSource : uint32_t { kCpSearchDictionaries = 1, kCpSearchDatabases = 2, kCpSearchAll = 3 };

// Searches every slot and both dictionaries, as `sources` allows (RN5CPSpellSource), and adds what it finds to a list.
// `codes` is pinyin or bopomofo. `partialAllowed`: a syllable may be its initial alone; `lastPartial`: the last one may
// be cut anywhere. `info` may be null.
void RN5_CP_GetPhraseFromSpell(RN5CPLingInfo* ling, const RN5CPSpellInfo* info, const uint8_t* codes, uint32_t count,
                               RN5CPSelList* list, uint32_t sources, bool partialAllowed, bool lastPartial);

// How a phrase goes beyond what was typed.
struct RN5CPCompletion {
  bool inside;  // a syllable before the end, or an initial that ends the spelling, was only begun
  bool last;    // the last syllable was only begun
  bool longer;  // the phrase has more characters than the filter
};
RN5CPCompletion RN5_CP_FindCompletionType(const RN5CPPhraseFilter* filter, const uint16_t* pids, uint32_t count,
                                          bool endsWithInitial);

// The score of a phrase for the spelling it was found by. `reject` is set when it must not be offered.
uint16_t RN5_CP_EncodeFreq(const RN5CPLingInfo* ling, const RN5CPPhraseFilter* filter, const RN5CPSpellInfo* info,
                           const uint16_t* pids, uint32_t count, uint32_t frequency, bool fromUser, bool fromMaker,
                           bool* reject);
