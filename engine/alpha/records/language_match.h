// Is a text written in a language? No Java method leads here.
#pragma once

#include "engine/alpha/records/engine.h"

// Writes 1 or 0 to `match`. kRn5NotMatched, and `match` as it was, when the text doesn't tell.
uint32_t RN5AWIsLanguageMatch(RN5AWLingInfo* ling, const uint16_t* text, uint16_t length, uint32_t language,
                              uint8_t* match);
// False when the text tells that it is in another one.
bool MayBeInLanguage(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint32_t language);
