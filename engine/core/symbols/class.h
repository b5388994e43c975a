// What a symbol is: its class, its script, its other case, its accented relatives.
//
// A symbol is one UTF-16 unit. Everything here is a pure function of its arguments and of constant tables;
// a locale's low byte is the language, which changes a few case pairs.
//
// This room is the ground of all typing: beside symbols it holds the statuses of every call (status.h) and the digits
// and UTF-8 of texts (unit_text.h). The input that symbols make up is next door, in buffer/input_symbols.h.
#pragma once

#include <cstddef>
#include <cstdint>

enum RN5SymbolClass : uint8_t {
  kSymbolSpace = 0,  // white space and controls
  kSymbolPunctuation = 1,
  kSymbolDigit = 2,
  kSymbolLetter = 3,
  kSymbolOther = 4,  // mostly unassigned
};

RN5SymbolClass _RN5_GetSymbolClass(uint16_t symbol);
uint8_t RN5GetSymbolClass(uint16_t symbol);
// Writes 0 to `key` and the class to `symbolClass`, each when given. Tells whether a word may hold the symbol.
uint8_t _RN5_GetFullSymbolKeyAndClass(uint16_t symbol, uint8_t* key, uint8_t* symbolClass);
uint8_t _RN5_IsWhitespaceSymbol(uint16_t symbol);
uint8_t _RN5SymbolClassIsOne(uint16_t symbol);
// 1 when a symbol among them is no text: of class 0, 1 or 4, a zero, or a function key other than the space.
uint8_t _RN5_WordHasNoTextSymbols(const uint16_t* symbols, size_t count);
uint8_t RN5IsFunctionKeySymbol(uint16_t symbol);
uint8_t _RN5IsLineBreakChar(uint16_t symbol);
// Straight or curly. Both also close a quotation.
constexpr bool IsApostrophe(uint16_t symbol) { return symbol == '\'' || symbol == 0x2019; }

// Not a letter: spaces, digits, marks, punctuation. What such a symbol stands for may be left out of a trace.
uint8_t _RN5_IsFreeChar(uint16_t symbol);

// The script of a symbol, numbered in the order in which Unicode lists them; 0 for none.
enum RN5Script : uint8_t {
  kScriptNone = 0,
  kScriptCommon = 1,
  kScriptLatin = 2,
  kScriptGreek = 3,
  kScriptCyrillic = 4,
  kScriptArmenian = 5,
  kScriptHangul = 25,
  kScriptKhmer = 31,
};
uint8_t _RN5_GetSymbolScript(uint16_t symbol);

uint16_t _RN5_SymToLowerByLang(uint16_t symbol, uint32_t locale);
uint16_t RN5SymToLower(uint16_t symbol, uint32_t locale);
// Korean words have the first letter of every syllable marked. That counts as its capital, but no key is shifted for it.
inline uint16_t WithoutSyllableMark(uint16_t symbol, uint32_t locale) {
  return symbol >= 0xE100 && symbol <= 0xE1FF ? RN5SymToLower(symbol, locale) : symbol;
}
uint16_t _RN5_SymToUpperByLang(uint16_t symbol, uint32_t locale);
uint16_t RN5SymToUpper(uint16_t symbol, uint32_t locale);
// A titlecase letter is both upper and lower.
uint8_t _RN5_SymIsUpperByLang(uint16_t symbol, uint32_t locale);
uint8_t RN5SymIsUpper(uint16_t symbol, uint32_t locale);
uint8_t RN5SymIsLower(uint16_t symbol, uint32_t locale);
uint16_t _RN5_SymToOtherCase(uint16_t symbol, uint32_t locale);
uint16_t RN5SymToOther(uint16_t symbol, uint32_t locale);

// The letters that a plain letter may stand for, itself first, closed by a 0; null outside every family.
const char16_t* _RN5_BaseLetterTextA(uint16_t symbol);  // among the lower-case families
const char16_t* _RN5_BaseLetterTextB(uint16_t symbol);  // among the upper-case families
// The letter without accent and capital.
uint16_t PlainLetter(uint16_t symbol, uint32_t locale);
inline bool IsSamePlainLetter(uint16_t a, uint16_t b, uint32_t locale) {
  return a == b || PlainLetter(a, locale) == PlainLetter(b, locale);
}

// The math library in single precision.
float _RN5_pow(float base, float exponent);
float _RN5_sqrt(float value);
float _RN5_atan2(float y, float x);
