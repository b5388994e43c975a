// The dynamic language model: what the user's own words say about the next one.
//
// The list builder and word selection call these. As long as no model is attached to an engine they find nothing and
// learn nothing.
#pragma once

#include "engine/alpha/records/engine.h"

inline bool _RN5AWHasLanguageModel(const RN5AWLingCmnInfo* cmn) {
  return cmn->dlmData && (cmn->options.enabledDatabases & kAwDynamicModel) != 0;
}
// Contexts with learned successors, at most 1000.
uint32_t _RN5AWDlmMaturity(RN5AWLingInfo* ling);
uint32_t _RN5AWDlmHasWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
void _RN5AWDlmNoteWord(RN5AWLingInfo* ling, const uint16_t* symbols, uint32_t length);
void _RN5AW_DLM_NoteRejectedCandidates(RN5AWLingInfo* ling, uint32_t selected);
void _RN5AW_DLM_ResetDeniedExplicitAddHistory(RN5AWLingInfo* ling);
