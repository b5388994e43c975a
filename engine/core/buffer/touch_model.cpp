#include "engine/core/buffer/touch_model.h"

uint8_t _RN5_WordSymbHasActiveBuffer(const RN5WordSymbInfo* info) {
  return _RN5_WordSymbBasicCheck(info) == kRn5Ok && info->touch.data && info->touch.active;
}

uint8_t _RN5_KLN_UAIsActive(const RN5WordSymbInfo* info) {
  return _RN5_WordSymbHasActiveBuffer(info) && info->userAdaptation;
}

void _RN5_TypingRhythmEvent(RN5WordSymbInfo* info, uint32_t kind, uint32_t /*time*/) {
  RN5TypingRhythm& rhythm = info->rhythm;
  if (kind == kTypingDeletion && rhythm.lastEvent == kTypingInput) ++rhythm.deletionsAfterInput;
  rhythm.lastEvent = kind;
}

void _RN5_KLN_LearnFromDeletedSymbol(RN5WordSymbInfo* info, const RN5SymbRecord& /*symbol*/) {
  info->touch.currentEntry = kNoTouchEntry;
}

void _RN5_KLN_NoteNewInput(RN5WordSymbInfo* info) { info->touch.currentEntry = kNoTouchEntry; }

bool _RN5_KLN_BiasCandidates(RN5WordSymbInfo* /*info*/, const RN5TapRecord& /*tap*/, RN5KeyCandidates* /*found*/) {
  return false;
}
