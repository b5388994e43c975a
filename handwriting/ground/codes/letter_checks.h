// Which codes are letters of the European scripts, in which case, and what they are in the other one.
#pragma once

#include <cstdint>

#include "handwriting/ground/codes/languages.h"

// Without accents.
constexpr bool IsLatinLetter(uint16_t code) { return (code >= 'a' && code <= 'z') || (code >= 'A' && code <= 'Z'); }
constexpr bool IsDigit(uint16_t code) { return code >= '0' && code <= '9'; }

// 1 a capital letter, 2 a small one, 0 none.
int16_t hcrCheckLetterForLatin(uint16_t code);
int16_t hcrCheckLetterForCyrillic(uint16_t code);

// The same in the script of a language from 3 to 9.
inline int16_t LetterCaseIn(uint16_t language, uint16_t code) {
  return language == kLanguageRussian ? hcrCheckLetterForCyrillic(code) : hcrCheckLetterForLatin(code);
}

// A code that has no letter in the other case stays.
uint16_t hcrLatinToLower(uint16_t code);
uint16_t hcrLatinToUpper(uint16_t code);
uint16_t hcrCyrillicToLower(uint16_t code);
uint16_t hcrCyrillicToUpper(uint16_t code);
// Makes a capital of the language's script small.
void hcrFoldCaseByLang(uint16_t* code, uint16_t language);

// The other case of a letter that has the same shape in both, such as C and c: with mode 1 the small letter of a
// capital, with mode 2 the capital of a small one. 0 for all others.
uint16_t hcrLookAlikeCase(uint16_t code, int mode);
