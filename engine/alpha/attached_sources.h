// Learned data: the words the user taught, shortcuts, the words that followed one another, the dynamic language model.
//
// The list builder and word selection call these. As long as nothing is attached to an engine they find nothing and
// learn nothing.
#pragma once

#include "engine/alpha/alpha_records.h"

// ---- Sources of candidates, as in word_sources.h ----

uint32_t _RN5AWAddContextWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddUdbWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddUserSubstitutions(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
// kRn5NoWord without a buffer for substitutions.
uint32_t _RN5AWAddLdbSubstitutions(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
uint32_t _RN5AWAddModelWords(RN5AWLingInfo* ling, uint32_t start, uint32_t inputLen, uint32_t langPass);
void _RN5AWAddModelNextWords(RN5AWLingInfo* ling);

// ---- The dynamic language model ----

inline bool _RN5AWHasLanguageModel(const RN5AWLingCmnInfo* cmn) {
  return cmn->dlmData && (cmn->options.enabledDatabases & kAwDynamicModel) != 0;
}
// Contexts with learned successors, at most 1000.
uint32_t _RN5AWDlmMaturity(RN5AWLingInfo* ling);
uint32_t _RN5AWDlmHasWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
void _RN5AWDlmNoteWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
void _RN5AW_DLM_NoteRejectedCandidates(RN5AWLingInfo* ling, uint32_t selected);
void _RN5AW_DLM_ResetDeniedExplicitAddHistory(RN5AWLingInfo* ling);

// ---- Learning from what was chosen ----

// Logs a word of the list as the follower of the last one.
void _RN5AWCdbNoteSelectedWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
// The chosen word becomes the context of the next.
void _RN5AWLearnAfterSelection(RN5AWLingInfo* ling, uint32_t index);
// Words the user passed over, taught but not yet confirmed, move towards being forgotten.
void _RN5AWDemotePassedOver(RN5AWLingInfo* ling, uint32_t selected);
