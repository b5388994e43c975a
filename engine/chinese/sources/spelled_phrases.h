// Where candidates come from.
//
// Here: the phrases of one spelling. full_sentence.h joins several, trace.h is for what is drawn over the keyboard;
// the other files are named for what they offer: strokes, Cangjie, English words, the next word.
#pragma once

#include "engine/chinese/phrases/filter.h"
#include "engine/chinese/state/record.h"

enum RN5CPSpellSource : uint32_t { kCpSearchDictionaries = 1, kCpSearchDatabases = 2, kCpSearchAll = 3 };

// Searches every slot and both dictionaries, as `sources` allows (RN5CPSpellSource), and adds what it finds to a list.
// `codes` is pinyin or bopomofo. `partialAllowed`: a syllable may be its initial alone; `lastPartial`: the last one may
// be cut anywhere. `info` may be null.
void RN5_CP_GetPhraseFromSpell(RN5CPLingInfo* ling, const RN5CPSpellInfo* info, const uint8_t* codes, uint32_t count,
                               RN5CPSelList* list, uint32_t sources, bool partialAllowed, bool lastPartial);
