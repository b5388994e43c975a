// No dynamic language model can be attached yet: this is what an engine without one does.
#include "engine/alpha/learned/dynamic_model.h"

uint32_t _RN5AWDlmMaturity(RN5AWLingInfo*) { return 0; }
uint32_t _RN5AWDlmHasWord(RN5AWLingInfo*, const uint16_t*, uint32_t) { return 0; }
void _RN5AWDlmNoteWord(RN5AWLingInfo*, const uint16_t*, uint32_t) {}
void _RN5AW_DLM_NoteRejectedCandidates(RN5AWLingInfo*, uint32_t) {}
void _RN5AW_DLM_ResetDeniedExplicitAddHistory(RN5AWLingInfo*) {}
