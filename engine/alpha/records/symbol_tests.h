// Is a token a number, or made of signs that people write as words?
#pragma once

#include <cstdint>

uint32_t _RN5AWIsAllDigits(const uint16_t* symbols, uint32_t length);
uint32_t _RN5AWIsNumberWithPunct(const uint16_t* symbols, uint32_t length);
uint32_t _RN5AWIsPunctOrDigit(uint16_t symbol);
// A token made mostly of punctuation and digits that counts as a word, such as an emoticon.
uint32_t _RN5AWIsKnownSymbolToken(const uint16_t* symbols, uint32_t length);
// kRn5NoWordShape for a few marks and digits with hardly a letter among them.
uint32_t _RN5AWWordShapeCheck(const uint16_t* symbols, uint32_t length);
// 1 for the start of a web address.
uint32_t _RN5AWIsWebPrefix(const uint16_t* symbols, uint32_t length);
