#include "engine/alpha/korean/compose.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/alpha/korean/jamo.h"
#include "tests/support/keyboard_host.h"

namespace {

// Letters as texts have them, to and from the engine's own.
std::u16string Jamo(std::u16string letters) {
  RN5KCompatibilityJamoToJamo(reinterpret_cast<uint16_t*>(letters.data()), static_cast<uint32_t>(letters.size()));
  return letters;
}

RN5KHangul Compose(const std::u16string& letters, bool joins = false, const bool* cuts = nullptr) {
  RN5KHangul hangul;
  const std::u16string keys = Jamo(letters);
  const uint32_t count = static_cast<uint32_t>(keys.size());
  EXPECT_EQ(_RN5K_Jamo2Hangul(Units(keys), count, &hangul, joins, cuts), kRn5Ok);
  RN5KJamoToCompatibilityJamo(hangul.text, hangul.length);
  return hangul;
}
std::u16string Text(const RN5KHangul& hangul) { return std::u16string(hangul.text, hangul.text + hangul.length); }

TEST(KoreanComposition, KeysBecomeSyllables) {
  struct Case {
    const char16_t* keys;
    const char16_t* text;
    uint32_t complete;
  };
  constexpr Case kCases[] = {
      {u"", u"", 0},
      {u"ㅎㅏㄴ", u"한", 0},
      {u"ㄱㅏㄴㅏ", u"가나", 1},    // the consonant goes along with the vowel
      {u"ㄱㅏㅂㅅㅣ", u"갑시", 1},  // the last one of two
      {u"ㄱㅏㅂㅅㄱ", u"값ㄱ", 1},
      {u"ㅇㅣㅆㅓ", u"이써", 1},  // a double letter is one
      {u"ㄱㅏㄸ", u"가ㄸ", 1},    // and some end no syllable
      {u"ㄱㅗㅏㄴ", u"관", 0},
      {u"ㅇㅏㅣ", u"아ㅣ", 1},
      {u"ㅏㄱㅏ", u"ㅏ가", 1},
      {u"ㅋㅋㅋ", u"ㅋㅋㅋ", 2},
      {u"ㄱㅏ1ㄴ", u"가1ㄴ", 2},
      {u"ㄳㅏ", u"ㄳㅏ", 1},  // no key: it stands for itself
      // Strokes.
      {u"ㅎㅣㆍㄴ", u"한", 0},
      {u"ㅣㆍㅣ", u"ㅐ", 0},
      {u"ㅣㆍㆍ", u"ㅑ", 0},
      {u"ㅇㆍㅡㅣㆍㅣ", u"왜", 0},
      {u"ㅇㅡㆍㆍㅣㅣ", u"웨", 0},
      {u"ㄱㆍ", u"ㄱㆍ", 0},
      {u"ㄱㆍㆍ", u"ㄱ‥", 0},
      {u"ㅎㅣㆍㅇㆍㆍㅣ", u"하여", 1},  // the stroke behind the dots tells whose they are
      {u"ㅎㅣㆍㅇㆍ", u"항ㆍ", 0},      // until then the syllable may lose its end
      {u"ㅎㅣㆍㅇㆍㆍ", u"항‥", 0},
      {u"ㅎㅣㆍㅇㆍㅂ", u"항ㆍㅂ", 2},
  };
  for (const Case& c : kCases) {
    const RN5KHangul hangul = Compose(c.keys);
    EXPECT_EQ(Text(hangul), c.text);
    EXPECT_EQ(hangul.completeLength, c.complete) << testing::PrintToString(std::u16string(c.keys));
    uint32_t keys = 0;
    for (uint32_t i = 0; i < hangul.length; ++i) keys += hangul.keyCounts[i];
    EXPECT_EQ(keys, std::u16string(c.keys).size());
  }
}

TEST(KoreanComposition, ConsonantsMayJoinWithoutAVowel) {
  EXPECT_EQ(Text(Compose(u"ㄱㅅ")), u"ㄱㅅ");
  EXPECT_EQ(Text(Compose(u"ㄱㅅ", true)), u"ㄳ");
  EXPECT_EQ(Text(Compose(u"ㄱㅅㄱ", true)), u"ㄳㄱ");
  EXPECT_EQ(Text(Compose(u"ㄱㅅㅏ", true)), u"ㄱ사");
}

TEST(KoreanComposition, WhatWasCutStaysApart) {
  const bool beforeVowel[] = {false, false, false, true};
  EXPECT_EQ(Text(Compose(u"ㄱㅏㄴㅏ", false, beforeVowel)), u"간ㅏ");
  const bool behindDot[] = {false, false, false, false, false, true};
  EXPECT_EQ(Text(Compose(u"ㅎㅣㆍㅇㆍㅣ", false, behindDot)), u"항ㆍㅣ");

  std::u16string word = Jamo(u"ㄱㅏㄴㅏ");
  word[0] ^= kSyllableMark;
  word[3] ^= kSyllableMark;
  uint16_t text[2];
  uint32_t length = 0;
  EXPECT_EQ(_RN5K_CaseJamo2Hangul(Units(word), 4, text, 1, &length), kRn5BufferTooSmall);
  EXPECT_EQ(_RN5K_CaseJamo2Hangul(Units(word), 4, text, 2, &length), kRn5Ok);
  EXPECT_EQ(std::u16string(text, text + length), Jamo(u"간ㅏ"));
}

TEST(KoreanComposition, KeysBeyondTheLastPlaceAreDropped) {
  EXPECT_EQ(Text(Compose(std::u16string(70, u'ㅋ'))), std::u16string(64, u'ㅋ'));
}

TEST(KoreanKeys, AreWhatATextIsTypedWith) {
  struct Case {
    const char16_t* text;
    const char16_t* keys;
    const char16_t* strokes;
  };
  constexpr Case kCases[] = {
      {u"한", u"ㅎㅏㄴ", u"ㅎㅣㆍㄴ"},     {u"값", u"ㄱㅏㅂㅅ", u"ㄱㅣㆍㅂㅅ"}, {u"왜", u"ㅇㅗㅐ", u"ㅇㆍㅡㅣㆍㅣ"},
      {u"웨", u"ㅇㅜㅔ", u"ㅇㅡㆍㆍㅣㅣ"}, {u"의", u"ㅇㅡㅣ", u"ㅇㅡㅣ"},       {u"예", u"ㅇㅖ", u"ㅇㆍㆍㅣㅣ"},
      {u"있", u"ㅇㅣㅆ", u"ㅇㅣㅆ"},       {u"ㅘ", u"ㅗㅏ", u"ㆍㅡㅣㆍ"},       {u"ㄳa", u"ㄱㅅa", u"ㄱㅅa"},
      {u"ㅀㅄ", u"ㄹㅎㅂㅅ", u"ㄹㅎㅂㅅ"},
  };
  for (const Case& c : kCases) {
    const std::u16string text = c.text;
    for (const bool trikey : {false, true}) {
      RN5SymbWord keys;
      ASSERT_EQ(_RN5K_Hangul2Jamo(Units(text), static_cast<uint32_t>(text.size()), &keys, false, trikey), kRn5Ok);
      EXPECT_EQ(std::u16string(keys.symbols, keys.symbols + keys.length), Jamo(trikey ? c.strokes : c.keys));
    }
  }
  RN5SymbWord keys;
  EXPECT_EQ(_RN5K_Hangul2Jamo(Units(u"한a글"), 3, &keys, true, false), kRn5Ok);
  EXPECT_EQ(std::u16string(keys.symbols, keys.symbols + keys.length),
            u"\xE112\u1161\u1102"
            u"a\xE100\u1173\u1105");
  EXPECT_EQ(_RN5K_Hangul2Jamo(Units(u"가\n"), 2, &keys, true, false), kRn5OutOfRange);
  EXPECT_EQ(_RN5K_Hangul2Jamo(Units(u"\u0378"), 1, &keys, true, false), kRn5OutOfRange) << "no character";
  const std::u16string most(32, u'가');
  EXPECT_EQ(_RN5K_Hangul2Jamo(Units(most), 32, &keys, true, false), kRn5Ok);
  EXPECT_EQ(_RN5K_Hangul2Jamo(Units(most), 32, &keys, true, true), kRn5TooManyKeysComposed);
}

}  // namespace
