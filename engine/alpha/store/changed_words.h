// Learns from words that were changed in a finished text: what followed the old word, and what it followed, counts
// less.
#pragma once

#include "engine/alpha/records/engine.h"

// One word changed. Either the text still has the old one, `oldLength` symbols at `position`, and `newWord` is what
// comes in its place; or it has the new one already, and `replacedWord` is what stood there. Without an old word one
// was put in, without a new one it was taken out.
uint32_t RN5AWNoteWordChanged(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t position,
                              uint32_t oldLength, const uint16_t* newWord, const uint16_t* replacedWord,
                              uint32_t newLength);
// Words that the user left as they are, although another one was proposed.
uint32_t RN5AWSmartEditorNoteWordsUncorrected(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length,
                                              const uint32_t* starts, const uint32_t* lengths, uint32_t count);
