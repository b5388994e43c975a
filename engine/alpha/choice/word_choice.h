// The selection list as its user sees it: reading words, changing their case, choosing one.
//
// This room serves the text: what a choice teaches, the space before it (spacing), taking a word back (word_history),
// and going through what is already written (text_scan).
#pragma once

#include "engine/alpha/records/engine.h"

// Points `word` at an entry of the list, at null when there is none.
uint32_t RN5AWSelLstGetWord(RN5AWLingInfo* ling, const RN5AWCandWord** word, uint32_t index);
// The word to show at the cursor. `isNotDefault`: a space would commit another one.
uint32_t RN5AWSelLstGetInlineWord(RN5AWLingInfo* ling, RN5SymbWord* word, uint8_t* isNotDefault);

// Writes the list's words in another case: 0 lower, 1 with a capital, 2 upper, 3 as the input has it, 4 the next of
// these that changes something.
uint32_t RN5AWSelLstPostShift(RN5AWLingInfo* ling, uint32_t mode, uint8_t* count, uint8_t* defaultIndex);
uint32_t RN5AWGetPostShiftMode(RN5AWLingInfo* ling, uint32_t* mode);

// The user takes an entry: learns from it. `flag`: the choice was deliberate.
uint32_t RN5AWSelLstSelWord(RN5AWLingInfo* ling, uint32_t index, uint32_t flag);
// The text before the cursor ends with a finished word, typed or chosen.
uint32_t RN5AWNoteWordDone(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t cursor);
