// Candidates from the store of learned words: what may follow, what the input may become, and what the user deleted.
#pragma once

#include "engine/alpha/records/engine.h"

// The words of all categories that are on. Without input, those that followed the context.
uint32_t _RN5AW_DLM_AddCategoryCandidates(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
// Comes last: takes words that the user deleted out of the list.
void _RN5AW_DLM_AddDeletedWordMarkers(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);

// How likely the second word is after the first; 0 when the store knows nothing of the two. `order` is how many words
// tell.
float _RN5AWDlmPairScore(RN5AWLingInfo* ling, const RN5AWContextWord& first, const RN5AWContextWord& second,
                         uint8_t* order);
