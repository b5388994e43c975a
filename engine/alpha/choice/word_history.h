// Remembers how committed words were typed and what was offered beside them, so that a word can be taken back later.
//
// The input buffer keeps a ring of words, and a log of slots that they share: the keys of a word, the points of its
// trace, then the first words of its list.
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/core/keyboards/keyboard.h"

// Notes the choice of list entry `index`. A word that needs more slots than there are is not noted.
void _RN5AWNoteHistory(RN5AWLingInfo* ling, uint32_t index, uint32_t flag);
// 1 when the word is remembered, whatever came before it.
uint32_t _RN5AWReselectFind(const RN5WordSymbInfo* info, const uint16_t* symbols, uint32_t length);

// Takes a committed word back as input, with the list it was chosen from. The last two outputs may be null:
// `wasDefault`: the word had been preselected and not chosen deliberately, or is not remembered.
// No Java method leads here.
uint32_t RN5AWReselectWord(RN5AWLingInfo* ling, RN5KDBInfo* kdb, const uint16_t* symbols, uint32_t length,
                           uint8_t* count, uint8_t* defaultIndex, uint8_t* wasDefault, uint8_t* found);
