// A word that was committed is taken back: its keys are pressed and its trace is drawn once more.
// No Java method leads here.
#pragma once

#include "engine/core/keyboards/keyboard.h"

constexpr uint16_t kNoHistoryEntry = 0xFFFF;

// Makes the input what it was when the word was chosen. A word that nobody remembers is entered letter by letter.
// `entry` gets the index of the history entry that was replayed, else kNoHistoryEntry.
RN5Status _RN5KDB_ReprocessForReselect(RN5KDBInfo* kdb, const uint16_t* word, uint32_t length, uint32_t contextHash,
                                       uint16_t* entry);
