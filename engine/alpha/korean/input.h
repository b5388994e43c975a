// The input as Hangul, and how it is taken back.
#pragma once

#include "engine/alpha/korean/record.h"

uint32_t _RN5K_BasicCheck(const RN5KLingInfo* korean);

// Composes what is typed. kRn5NothingToRemove, and an empty record, when there is nothing.
uint32_t RN5KBuildHangul(RN5KLingInfo* korean, RN5KHangul* hangul);

// Takes back one key or, with full Hangul deletion, all keys of the last unit.
uint32_t RN5KClearOneSymb(RN5KLingInfo* korean);
uint32_t RN5KClearAllSymbs(RN5KLingInfo* korean);
// A range of keys; kRn5WholeUnitsOnly with full Hangul deletion.
uint32_t RN5KDeleteSymbs(RN5KLingInfo* korean, uint32_t first, uint32_t count);
// kRn5ListBuilt while there is input.
uint32_t RN5KEnableFullHangulDeletion(RN5KLingInfo* korean);
uint32_t RN5KDisableFullHangulDeletion(RN5KLingInfo* korean);

// ---- For the other files of this folder ----

// A dot key pressed three times stands for one dot again: the input loses the other two.
void _RN5K_JoinThreeDots(RN5KLingInfo* korean);
// The exact input without marks, composed as it is shown; kRn5NoWord when it has no exact form.
uint32_t _RN5K_ComposeInput(RN5KLingInfo* korean, RN5SymbWord* keys, RN5KHangul* hangul);
void _RN5K_ResetDeletion(RN5KLingInfo* korean);
