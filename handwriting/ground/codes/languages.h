// The languages of handwriting, by the numbers that databases and dictionaries give them.
#pragma once

#include <cstdint>

constexpr uint16_t kLanguageSimplified = 0;
constexpr uint16_t kLanguageKorean = 1;
constexpr uint16_t kLanguageTraditional = 2;
constexpr uint16_t kLanguageRussian = 9;
constexpr uint16_t kLanguageJapanese = 83;
constexpr uint16_t kLanguageUnbound = 86;  // no database

constexpr bool IsChineseLanguage(uint16_t id) { return id == 0 || id == 2 || id == 84 || id == 85; }
// Chinese, Japanese and Korean.
constexpr bool IsCjkLanguage(uint16_t id) { return id <= 2 || (id >= 83 && id <= 85); }
// European languages that the character recogniser reads.
constexpr bool IsCjkEuropean(uint16_t id) { return id >= 3 && id <= 9; }
// European languages that the line recogniser reads.
constexpr bool IsLineEuropean(uint16_t id) { return (id >= 10 && id <= 17) || (id >= 62 && id <= 82); }
