// What the engine knows about languages without their database: punctuation, one-letter words, spacing.
#pragma once

#include "engine/alpha/alpha_records.h"

// Marks that may end a word, the caller's own set when there is one. 0 past the last.
uint32_t _RN5AWTermPunctCount(const RN5AWLingInfo* ling, uint32_t language);
uint16_t _RN5AWTermPuncts(const RN5AWLingInfo* ling, uint32_t language, uint32_t index);
// The mark that joins words, the caller's own when there is one.
uint16_t _RN5AWCompoundSeparator(const RN5AWLingInfo* ling, uint32_t language);

// Letters that are words, at most 6; zero behind the last.
constexpr uint32_t kMaxOneLetterWords = 6;
void _RN5AWOneLetterWords(uint32_t language, uint16_t* list, uint32_t* count);
uint32_t _RN5AWListHasSymbol(uint32_t language, uint16_t letter);

// 1 for a language written without spaces between words.
uint32_t _RN5AWLanguageNoSpaces(const RN5AWLingCmnInfo* cmn);
uint32_t _RN5AWLanguageSpaced(uint32_t language);
