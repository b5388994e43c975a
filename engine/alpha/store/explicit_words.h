// Words that are only learned when the user agrees: what was asked, and what was refused.
#pragma once

#include "engine/alpha/store/tables.h"

// The callback answers questions of the store; a null one ends it.
uint32_t RN5AWDLMRegisterForRequests(RN5AWLingInfo* ling, RN5AWRequestCallback ask, void* data);

// Learns what was asked about before: one word, the last one, or all.
uint32_t RN5AWDLMExplicitLearningAddRecentWord(RN5AWLingInfo* ling, uint32_t sequence);
uint32_t RN5AWDLMExplicitLearningAddLastWord(RN5AWLingInfo* ling);
uint32_t RN5AWDLMExplicitLearningAddAllRecentWords(RN5AWLingInfo* ling);

void _RN5AW_DLM_ResetDeniedExplicitAddHistory(RN5AWLingInfo* ling);
void ResetExplicitWords(RN5AWLingCmnInfo* cmn);

// Whether a word may be learned. Asks once; a word that was refused stays so until the history is cleared.
bool _RN5AW_DLM_RequestExplicitAdd(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length, uint32_t category,
                                   uint32_t language);
// Asks the host to delete words of categories, as the store has too many. True when it agreed.
bool AskForFewerCategoryWords(RN5AWLingInfo* ling, uint32_t category, uint32_t language);
