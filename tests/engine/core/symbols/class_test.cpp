/*
 * Compares lookups for single UTF-16 symbols with expected values: class, case by language,
 * function keys, accent families, script and free characters. The tests share no state and need no
 * setup. Classes are checked over whole ranges, the rest at chosen symbols, often on both sides of
 * a limit.
 */
#include "engine/core/symbols/class.h"

#include <gtest/gtest.h>

#include <string>

namespace {

constexpr uint32_t kEnglish = 9, kTurkish = 31, kAzeri = 71, kKorean = 18, kChinese = 224;

TEST(SymbolClass, CoversWhatKeyboardsAndWordsHold) {
  struct Row {
    // Both ends belong to the range; a single symbol has the same value twice.
    uint16_t first, last;
    RN5SymbolClass expected;
  };
  const Row rows[] = {
      {0x0000, 0x0000, kSymbolSpace},       {0x0001, 0x0006, kSymbolLetter},      {0x0007, 0x0019, kSymbolSpace},
      {0x001A, 0x001F, kSymbolLetter},      {0x0020, 0x0020, kSymbolSpace},       {0x0021, 0x002F, kSymbolPunctuation},
      {0x0030, 0x0039, kSymbolDigit},       {0x003A, 0x0040, kSymbolPunctuation}, {0x0041, 0x005A, kSymbolLetter},
      {0x007B, 0x007E, kSymbolPunctuation}, {0x007F, 0x00A0, kSymbolSpace},       {0x0300, 0x036F, kSymbolLetter},
      {0x07B2, 0x07B8, kSymbolOther},       {0x3105, 0x312D, kSymbolLetter},      {0x4E00, 0x9FCC, kSymbolLetter},
      {0xAC00, 0xD7A3, kSymbolLetter},
  };
  for (const Row& row : rows) {
    for (uint32_t symbol = row.first; symbol <= row.last; ++symbol) {
      ASSERT_EQ(_RN5_GetSymbolClass(symbol), row.expected) << std::hex << symbol;
    }
  }
  int spaces = 0;
  // The counter has 32 bits, as one of 16 would wrap from 0xFFFF to 0 and the loop wouldn't end.
  // The sum also notices whitespace gained or lost between the rows above.
  for (uint32_t symbol = 0; symbol <= 0xFFFF; ++symbol) spaces += _RN5_IsWhitespaceSymbol(symbol);
  EXPECT_EQ(spaces, 73);
}

TEST(SymbolClass, CaseFollowsTheLanguage) {
  struct Row {
    uint16_t symbol;
    uint32_t language;
    uint16_t lower, upper;
  };
  const Row rows[] = {
      {'A', kEnglish, 'a', 'A'},
      {'z', kEnglish, 'z', 'Z'},
      {'1', kEnglish, '1', '1'},
      {0x0049, kEnglish, 0x0069, 0x0049},
      {0x0049, kTurkish, 0x0131, 0x0049},
      {0x0069, kAzeri, 0x0069, 0x0130},
      {0x0130, kEnglish, 0x0069, 0x0130},
      {0x0131, kTurkish, 0x0131, 0x0049},
      {0x00FF, kEnglish, 0x00FF, 0x0178},
      {0x01C5, kEnglish, 0x01C6, 0x01C4},  // titlecase: neither
      {0x0390, kEnglish, 0x0390, 0x03AA},
      {0x03B0, kEnglish, 0x03B0, 0x03AB},
      {0x3106, kChinese, 0x3106, 0xF206},
      {0x3106, kEnglish, 0x3106, 0x3106},
      {0xF206, 0x100 + kChinese, 0x3106, 0xF206},  // the sub-language doesn't count
      {0xE101, kKorean, 0x1101, 0xE101},
      {0xE101, kEnglish, 0xE101, 0xE101},
      {0x10D0, kEnglish, 0x10D0, 0x10D0},  // its capital came to Unicode later
  };
  for (const Row& row : rows) {
    EXPECT_EQ(RN5SymToLower(row.symbol, row.language), row.lower) << std::hex << row.symbol;
    EXPECT_EQ(RN5SymToUpper(row.symbol, row.language), row.upper) << std::hex << row.symbol;
    // The other case is the lower one if that differs from the symbol, else the upper one: 'A'
    // gives 'a', 'z' gives 'Z', 0x01C5 gives 0x01C6 and '1' stays '1'.
    EXPECT_EQ(RN5SymToOther(row.symbol, row.language), row.lower != row.symbol ? row.lower : row.upper);
  }
  // Both predicates hold for the titlecase letter, although both conversions change it.
  EXPECT_TRUE(RN5SymIsUpper(0x01C5, kEnglish) && RN5SymIsLower(0x01C5, kEnglish));
}

TEST(SymbolClass, FunctionKeysAreNoText) {
  EXPECT_TRUE(RN5IsFunctionKeySymbol(0x000A) && RN5IsFunctionKeySymbol(0x0FFB) && RN5IsFunctionKeySymbol(' '));
  EXPECT_FALSE(RN5IsFunctionKeySymbol(0x000B) || RN5IsFunctionKeySymbol(0x0FFC) || RN5IsFunctionKeySymbol('a'));

  // One symbol that is no text is enough: "ab2" gives 0, and the '-' behind it turns the answer to
  // 1. An empty word has none and gives 0.
  const uint16_t word[] = {'a', 'b', '2', '-', 0x0FDB};
  EXPECT_EQ(_RN5_WordHasNoTextSymbols(word, 3), 0);
  EXPECT_EQ(_RN5_WordHasNoTextSymbols(word, 4), 1);
  EXPECT_EQ(_RN5_WordHasNoTextSymbols(word + 4, 1), 1);
  EXPECT_EQ(_RN5_WordHasNoTextSymbols(word, 0), 0);
}

TEST(SymbolClass, AccentFamilies) {
  // The copy into a string makes the comparison one of contents, not of pointers. A string can't
  // be built from null, so the symbols without a family call the function directly below.
  const auto lower = [](uint16_t symbol) { return std::u16string(_RN5_BaseLetterTextA(symbol)); };
  const auto upper = [](uint16_t symbol) { return std::u16string(_RN5_BaseLetterTextB(symbol)); };
  EXPECT_EQ(lower(0x0142), u"lĺļľŀł");
  EXPECT_EQ(upper('A'), u"AÀÁÂÃÄÅÆĀĂĄ");
  EXPECT_EQ(lower(0x0958), u"\u0915\u0958");
  EXPECT_EQ(lower(0x00DF), u"sßśŝşšſṣș");
  EXPECT_EQ(upper(0x00DF), u"SßŚŜŞŠṢȘ");
  EXPECT_EQ(_RN5_BaseLetterTextA('A'), nullptr);
  EXPECT_EQ(_RN5_BaseLetterTextA(0), nullptr);
}

TEST(SymbolClass, ScriptsAndFreeCharacters) {
  const std::pair<uint16_t, int> scripts[] = {{' ', kScriptCommon},      {'a', kScriptLatin},   {0x03B1, kScriptGreek},
                                              {0x0436, kScriptCyrillic}, {0x0E01, 20},          {0xAC00, kScriptHangul},
                                              {0x1780, kScriptKhmer},    {0x0301, kScriptNone}, {0xE000, kScriptNone}};
  for (const auto& [symbol, script] : scripts) EXPECT_EQ(_RN5_GetSymbolScript(symbol), script) << std::hex << symbol;

  for (uint16_t symbol : {0x20, 0x40, 0x5B, 0x7E, 0xA0, 0xAD, 0xBF, 0xD7, 0x300, 0x36F, 0x200A, 0x2027}) {
    EXPECT_TRUE(_RN5_IsFreeChar(symbol)) << std::hex << symbol;
  }
  // 0xAA, 0xB5 and 0xBA are letters amid the free signs of Latin-1, and 0x7F and 0x200B follow
  // directly on free characters.
  for (uint16_t symbol : {0x41, 0x7A, 0x7F, 0xAA, 0xB5, 0xBA, 0xE0, 0x200B, 0x4E00}) {
    EXPECT_FALSE(_RN5_IsFreeChar(symbol)) << std::hex << symbol;
  }
}

}  // namespace
