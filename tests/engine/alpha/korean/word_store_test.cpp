// The word store of a Korean engine: what is written in Hangul is known on both keypads.
#include "engine/alpha/korean/word_store.h"

#include <gtest/gtest.h>

#include "tests/support/keyboard_host.h"
#include "tests/support/korean_typist.h"
#include "tests/support/korean_words.h"
#include "tests/support/utf8.h"

namespace {

using Image = std::vector<uint8_t>;

class KoreanStore : public testing::Test {
 protected:
  KoreanStore() { EXPECT_EQ(bind(), kRn5Ok); }

  uint32_t bind() { return RN5KDLMInit(&korean(), buffer.data(), static_cast<uint32_t>(buffer.size())); }
  RN5KLingInfo& korean() { return typist.korean(); }

  static std::map<uint32_t, Image> Databases() {
    std::map<uint32_t, Image> images;
    for (const bool trikey : {false, true}) {
      KoreanDatabase database(trikey);
      database.words({u"가", u"나무", u"한국"});
      images[trikey ? kKoTrikeyDatabase : kKoStandardDatabase] = database.bytes();
    }
    return images;
  }
  uint32_t call(uint32_t (*function)(RN5KLingInfo*, const uint16_t*, uint32_t), const std::u16string& word) {
    return function(&korean(), Units(word), static_cast<uint32_t>(word.size()));
  }
  uint32_t scan(const std::u16string& text, bool keepsMarks = false) {
    const uint32_t length = static_cast<uint32_t>(text.size());
    return RN5KDLMScanBuf(&korean(), Units(text), length, 0, length, 1, keepsMarks, 0, 0);
  }
  std::u16string listed() {
    std::u16string all;
    uint16_t text[kKoMaxKeys];
    uint32_t length = 0;
    while (RN5KDLMGetWord(&korean(), text, kKoMaxKeys, &length, 1) == kRn5Ok) {
      all.append(text, text + length);
      all += u' ';
    }
    return all;
  }

  KoreanTypist typist{Databases()};
  Image buffer = Image(RN5KDLMGetDataSize());
};

TEST_F(KoreanStore, KnowsAnAddedWordOnBothKeypads) {
  EXPECT_EQ(call(RN5KDLMAddWord, u"마지판"), kRn5Ok);
  for (const bool keypad : {false, true}) {
    ASSERT_EQ(typist.changeKeyboard(keypad), kRn5Ok);
    EXPECT_EQ(call(RN5KDLMFindWord, u"마지판"), kRn5Ok);
    EXPECT_NE(typist.write(u"마지").find(u"마지판"), -1) << "keypad: " << keypad;
  }
  typist.changeKeyboard(false);
  EXPECT_EQ(listed(), u"마지판 ");
  EXPECT_EQ(call(RN5KDLMDeleteWord, u"마지판"), kRn5Ok);
  for (const bool keypad : {false, true}) {
    typist.changeKeyboard(keypad);
    EXPECT_EQ(call(RN5KDLMFindWord, u"마지판"), kRn5NoWord);
    EXPECT_EQ(typist.write(u"마지").find(u"마지판"), -1) << "keypad: " << keypad;
  }
}

TEST_F(KoreanStore, ListsAndForgetsLettersThatStandAlone) {
  for (const char16_t* word : {u"ㄳ", u"ㄱㅅ", u"ㄳ아"}) {
    EXPECT_EQ(call(RN5KDLMAddWord, word), kRn5Ok);
    EXPECT_EQ(listed(), word + std::u16string(u" "));
    typist.changeKeyboard(true);
    EXPECT_EQ(call(RN5KDLMDeleteWord, word), kRn5Ok);
    typist.changeKeyboard(false);
    EXPECT_EQ(listed(), u"") << "forgotten on the other keypad";
  }
}

// Without other vowels than ㅣ and ㅡ a word has the same keys on both.
TEST_F(KoreanStore, KnowsATypedWordOnBothKeypads) {
  for (const std::u16string word : {u"마지판", u"기린", u"그리"}) {
    for (const bool typedOn : {false, true}) {
      SCOPED_TRACE(Utf8(word[0]) + (typedOn ? " keypad" : " keyboard"));
      RN5KDLMReset(&korean());
      typist.changeKeyboard(typedOn);
      for (int i = 0; i < 2; ++i) {
        typist.write(word);
        RN5KSelectHangul(&korean(), 0, 0);
        EXPECT_EQ(call(RN5KNoteHangulDone, word), kRn5Ok);
      }
      for (const bool keypad : {false, true}) {
        typist.changeKeyboard(keypad);
        EXPECT_NE(typist.write(word.substr(0, 1)).find(word), -1) << "keypad: " << keypad;
        EXPECT_EQ(listed(), word + u' ');
      }
    }
  }
}

TEST_F(KoreanStore, ForetellsTheNextWordOfATextItRead) {
  // More keys than the buffer between Hangul and the store holds.
  std::u16string text;
  for (int i = 0; i < 700; ++i) text += u"붉은 나무 맛있다. ";
  ASSERT_EQ(scan(text), kRn5Ok);
  for (const bool keypad : {true, false}) {
    typist.changeKeyboard(keypad);
    EXPECT_EQ(call(RN5KFillContextBuffer, u"붉은 "), kRn5Ok);
    typist.build();
    EXPECT_NE(typist.find(u"나무"), -1) << "keypad: " << keypad;
  }
  EXPECT_EQ(RN5KDLMScanBuf(&korean(), Units(u"only latin"), 10, 0, 10, 1, 0, 0, 1), kRn5SymbolNotAllowed);
  EXPECT_EQ(RN5KDLMScanBuf(&korean(), nullptr, 10, 0, 10, 1, 0, 0, 0), kRn5NullArgument);
  EXPECT_EQ(RN5KDLMScanBuf(&korean(), Units(u"가"), 1, 1, 1, 1, 0, 0, 0), kRn5OutOfRange);
}

TEST_F(KoreanStore, ReadsATextToItsEndWhateverItsListenerWants) {
  const auto interrupt = [](void* korean, const uint8_t*, uint32_t) -> uint32_t {
    EXPECT_EQ(RN5KDLMScanBuf(static_cast<RN5KLingInfo*>(korean), Units(u"그리 기린"), 5, 0, 5, 1, 0, 0, 0), kRn5Failed);
    return kRn5Ok;
  };
  ASSERT_EQ(RN5KDLMRegisterForEvents(&korean(), interrupt, &korean()), kRn5Ok);
  EXPECT_EQ(scan(u"맛있다 붉은 나무"), kRn5Ok);
  EXPECT_EQ(call(RN5KFillContextBuffer, u"붉은 "), kRn5Ok);
  typist.build();
  EXPECT_NE(typist.find(u"나무"), -1);
}

TEST_F(KoreanStore, ForetellsAMarkOnBothKeypads) {
  ASSERT_EQ(scan(u"붉은 나무! 붉은 나무?", true), kRn5Ok);
  for (const bool keypad : {false, true}) {
    typist.changeKeyboard(keypad);
    EXPECT_EQ(call(RN5KFillContextBuffer, u"붉은 나무"), kRn5Ok);
    typist.build();
    EXPECT_NE(typist.find(u"!"), -1) << "keypad: " << keypad;
    EXPECT_EQ(typist.at(0) + typist.at(1), u".?") << "the sentence may end in both ways";
  }
}

TEST_F(KoreanStore, TakesNewWordsAsHangul) {
  // An envelope with a word of user category 0: "마지판".
  const Image events = {1, 18, 21, 16, 0, 0, 1, 18, 0, 1, 0, 3, 0xB9, 0xC8, 0xC9, 0xC0, 0xD3, 0x10};
  ASSERT_EQ(RN5KDLMHandleEvents(&korean(), events.data(), static_cast<uint32_t>(events.size())), kRn5Ok);
  for (const bool keypad : {false, true}) {
    typist.changeKeyboard(keypad);
    EXPECT_EQ(call(RN5KDLMFindWord, u"마지판"), kRn5Ok);
  }
  EXPECT_EQ(RN5KDLMHandleEvents(&korean(), events.data(), 17), kRn5OutOfRange);
  RN5KDLMInit(&korean(), nullptr, 0);
  EXPECT_EQ(RN5KDLMHandleEvents(&korean(), events.data(), 18), kRn5NoLanguageModel);
}

}  // namespace
