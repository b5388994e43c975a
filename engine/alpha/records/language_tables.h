// What the engine knows about languages without their database: punctuation, one-letter words, spacing.
#pragma once

#include "engine/alpha/records/engine.h"

// Marks that may end a word, the caller's own set when there is one. 0 past the last.
uint32_t _RN5AWTermPunctCount(const RN5AWLingInfo* ling, uint32_t language);
uint16_t _RN5AWTermPuncts(const RN5AWLingInfo* ling, uint32_t language, uint32_t index);
// The mark that joins words, the caller's own when there is one.
uint16_t _RN5AWCompoundSeparator(const RN5AWLingInfo* ling, uint32_t language);

// Letters that are words, at most 6; zero behind the last.
constexpr uint32_t kMaxOneLetterWords = 6;
void _RN5AWOneLetterWords(uint32_t language, uint16_t* list, uint32_t* count);
uint32_t _RN5AWListHasSymbol(uint32_t language, uint16_t letter);

// 1 when what was learned in one language serves the other too. `loose`: so do close relatives.
uint32_t _RN5AWLanguagesCompatible(uint32_t a, uint32_t b, uint8_t loose);

// What a text is written in.
struct RN5AWScriptCounts {
  uint32_t without;  // symbols of no script
  uint32_t common;   // of all scripts
  uint32_t letters;  // of one script
  uint8_t script;    // the first of these
  uint8_t mixed;     // others follow
};
void _RN5AWCountScripts(const uint16_t* text, uint32_t length, RN5AWScriptCounts* counts);
void _RN5AWLowerString(uint16_t* text, uint32_t length, uint32_t language);

// 1 for a language written without spaces between words.
uint32_t _RN5AWLanguageNoSpaces(const RN5AWLingCmnInfo* cmn);
uint32_t _RN5AWLanguageSpaced(uint32_t language);
