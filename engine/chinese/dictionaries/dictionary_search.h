// Phrases of a dictionary that fit a filter.
#pragma once

#include "engine/chinese/phrases/filter.h"
#include "engine/chinese/state/record.h"

// As RN5_CP_GetLdbPhrases does for a database.
void RN5_CP_GetUdbPhrases(RN5CPLingInfo* ling, RN5CPUdbInfo* dictionary, const RN5CPPhraseFilter* filter,
                          const RN5CPSpellInfo* spell, const uint8_t* tones, bool* matched, RN5CPSelList* list);

// A character that a Cangjie code names.
struct RN5CPCangjieCandidate {
  uint16_t record;  // of the code
  uint16_t strokeId;
  uint16_t score;
};
// Gives the candidates, sorted by stroke id, the frequencies of the characters that the user has used.
void _RN5_CP_CangjieMergeUdb(const RN5CPLingInfo* ling, RN5CPCangjieCandidate* candidates, uint32_t count);
