// Checks a finished text: which words would the engine rather have seen another way?
//
// It judges by the words around them, and only words that it remembers from typing have other candidates.
//
// No Java method leads here.
#pragma once

#include "engine/alpha/records/engine.h"
#include "engine/core/keyboards/keyboard.h"

// Takes a text, which must stay as it is until the last call. `trustsShortcuts`: what a shortcut stands for is as good
// as the best match.
uint32_t RN5AWSmartEditorCheckText(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length,
                                   uint32_t trustsShortcuts);
// The next word that another one should replace; kRn5IndexPastEnd behind the last. `replaced`: the proposal isn't what
// the list offered first.
uint32_t RN5AWSmartEditorFindNextError(RN5AWLingInfo* ling, RN5KDBInfo* kdb, uint32_t* start, uint32_t* length,
                                       uint32_t* candidates, uint32_t* confidence, uint8_t* replaced);
// A candidate for that word, the best one first.
uint32_t RN5AWSmartEditorSelListGetWord(RN5AWLingInfo* ling, uint32_t index, RN5AWCandWord* word);

// Takes one word of a text back as input and orders its candidates by what stands around it. `defaultIndex` and `best`
// are places in the list.
uint32_t RN5AWSmartReselect(RN5AWLingInfo* ling, RN5KDBInfo* kdb, const uint16_t* text, uint32_t length, uint32_t start,
                            uint32_t wordLength, uint8_t* defaultIndex, uint8_t* best);
