// Candidates that no whole spelling leads to: initials alone, English words, names, phrases that sound alike.
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/chinese/sources/homophones.h"
#include "tests/support/cp_dictionary.h"
#include "tests/support/cp_typist.h"

namespace {

using Words = std::vector<std::u16string>;

TEST(CpInitials, EachKeyIsACharacter) {
  CpTypist typist(SmallCdb().bytes());
  ASSERT_EQ(RN5CPClearPartialSpell(typist.ling()), kRn5Ok);
  const struct {
    std::u16string keys;
    Words offered;
    std::string spelling;
  } cases[] = {
      {u"zgr", {u"中国人"}, "ZGR"}, {u"zg", {u"中国"}, "ZG"}, {u"z'g'r", {u"中国人"}, "Z'G'R"},
      {u"nh", {u"你好"}, "NH"},     {u"zz", {}, ""},          {std::u16string(17, u'n'), {}, ""},
  };
  for (const auto& test : cases) {
    const bool found = typist.write(test.keys) == kRn5Ok;
    EXPECT_EQ(found ? typist.offered() : Words(), test.offered) << test.spelling;
    EXPECT_EQ(found ? typist.spelling() : "", test.spelling);
  }
  typist.write(u"zgr");
  EXPECT_EQ(typist.choose(u"中国人"), kRn5AllSelected) << "all keys go with it";

  ASSERT_EQ(RN5CPSetMohuPairs(typist.ling(), kCpMohuNL), kRn5Ok);
  typist.write(u"lh");
  EXPECT_EQ(typist.at(0), u"你好");
  EXPECT_EQ(typist.spelling(), "LH") << "with the letter that was typed";
}

TEST(CpEnglish, WordsAmongTheChineseOnes) {
  CpTypist typist(SmallCdb().english("hello", 200).english("help", 180).english("a", 150).english("nih", 90).bytes());
  typist.write(u"hello");
  EXPECT_EQ(typist.find(u"hello"), CpTypist::kNotOffered);
  ASSERT_EQ(RN5CPSetBilingual(typist.ling()), kRn5Ok);
  const struct {
    std::u16string keys;
    const char16_t* word;
  } cases[] = {{u"hello", u"hello"}, {u"hel", u"hello"}, {u"a", u"a"}, {u"24", u"24"}, {u"nihao", u"你好"}};
  for (const auto& test : cases) {
    ASSERT_EQ(typist.write(test.keys), kRn5Ok);
    EXPECT_LT(typist.find(test.word), 3u) << std::string(test.keys.begin(), test.keys.end());
  }
  typist.write(u"hello");
  uint32_t source = 0;
  RN5CPPhrase phrase;
  RN5CPGetPhrase(typist.ling(), typist.find(u"hello"), &phrase, nullptr, &source);
  EXPECT_EQ(source, kCpBilingual);
  EXPECT_EQ(typist.choose(u"hello"), kRn5AllSelected);

  typist.write(u"");
  for (const char16_t key : std::u16string(u"HELlo")) {
    RN5AddExplicitSymb(&typist.info(), key | 0x20, 0, key < 'a' ? kShiftOnce : kShiftNone, kAcceptDefault);
  }
  typist.build();
  EXPECT_EQ(typist.at(0), u"HELlo");

  // Only pinyin can switch it off again.
  RN5CPClearBilingual(typist.ling());
  typist.write(u"hello");
  EXPECT_EQ(typist.find(u"hello"), CpTypist::kNotOffered);
}

TEST(CpEnglish, AWordThatIsBeingTypedEndsTheSentence) {
  CpTypist typist(SmallCdb().english("hello", 200).bytes());
  ASSERT_EQ(RN5CPSetBilingual(typist.ling()), kRn5Ok);
  ASSERT_EQ(typist.write(u"nihaohel"), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"你好hello");
  EXPECT_EQ(typist.choose(u"你好hello"), kRn5AllSelected);
}

// On a keypad, the keys of a word can nearly always be read in Chinese, and those of a Chinese phrase as a word.
TEST(CpEnglish, AWordInTheMiddleIsOfferedWhereItIsMeant) {
  Cdb cdb = SmallCdb().english("shopping", 120).english("shop", 200).english("wing", 120);
  // More than a list has room for, with the letters of "shop" and "wing".
  const char* syllables[] = {"pi1", "qi1", "shi1", "ri4", "si1", "yi1", "zi1", "xi1"};
  for (char16_t i = 0; i < 400; ++i) cdb.character(0x5000 + i, syllables[i % 8], 100 + i % 100);
  CpTypist typist(cdb.bytes());
  ASSERT_EQ(RN5CPSetBilingual(typist.ling()), kRn5Ok);
  const auto dial = [&](const std::u16string& keys) {
    typist.write(u"");
    typist.dial(keys);
    return typist.build();
  };
  ASSERT_EQ(dial(u"64426"
                 u"74677464"
                 u"94664486"),
            kRn5Ok);  // nihao, shopping, zhongguo
  EXPECT_EQ(typist.choose(u"你好"), kRn5Ok);
  EXPECT_LT(typist.find(u"shopping"), 3u);
  EXPECT_EQ(typist.find(u"shop"), CpTypist::kNotOffered);
  EXPECT_EQ(typist.choose(u"shopping"), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"中国");

  ASSERT_EQ(dial(u"9464264"
                 u"7364"),
            kRn5Ok);  // yinhang, ren, and one key more
  EXPECT_EQ(typist.at(0).substr(0, 2), u"银行");
  EXPECT_EQ(typist.find(u"wing"), CpTypist::kNotOffered);
}

TEST(CpEnglish, ATypedToneLeavesTheWordsBeforeIt) {
  CpTypist typist(SmallCdb().english("i", 200).bytes());
  ASSERT_EQ(RN5CPSetBilingual(typist.ling()), kRn5Ok);
  ASSERT_EQ(typist.write(u"haoini\u00B3"), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"好i你");
  EXPECT_EQ(typist.choose(u"好"), kRn5Ok);
  EXPECT_EQ(typist.at(0), u"i你");
}

// No syllable begins with these, so nothing else would be offered.
TEST(CpEnglish, OneLetterIsCompletedUnlessItIsAWord) {
  Cdb cdb = SmallCdb().english("I", 250).english("in", 240).english("up", 200).english("under", 220).english("us", 190);
  CpTypist typist(cdb.bytes());
  ASSERT_EQ(RN5CPSetBilingual(typist.ling()), kRn5Ok);
  typist.write(u"u");
  EXPECT_EQ(typist.offered(), (Words{u"up", u"us", u"under"}));
  typist.write(u"i");
  EXPECT_EQ(typist.offered(), (Words{u"I"}));
  typist.write(u"haou");
  EXPECT_EQ(typist.at(0), u"好up");
}

// The word behind the delimiter is none of the syllable's letters.
TEST(CpEnglish, AnInitialBeforeAWordStandsForItsCharacters) {
  CpTypist typist(SmallCdb().english("i", 200).english("ok", 190).bytes());
  ASSERT_EQ(RN5CPSetBilingual(typist.ling()), kRn5Ok);
  for (const std::u16string keys : {u"h'i", u"h'ok"}) {
    ASSERT_EQ(typist.write(keys), kRn5Ok);
    EXPECT_EQ(typist.choose(u"号"), kRn5Ok);
    EXPECT_EQ(typist.at(0), keys.substr(2));
  }
}

// "i" begins an English word, but none goes on with "na".
TEST(CpEnglish, WhatIsOfferedLeavesARestThatCanBeRead) {
  Cdb cdb = SmallCdb().character(u'哈', "ha1", 150).character(u'海', "hai3", 200).character(u'那', "na4", 200);
  CpTypist typist(cdb.english("ink", 200).english("it", 200).english("truck", 200).bytes());
  ASSERT_EQ(RN5CPSetBilingual(typist.ling()), kRn5Ok);
  ASSERT_EQ(typist.write(u"haina"), kRn5Ok);
  EXPECT_NE(typist.find(u"海"), CpTypist::kNotOffered);
  EXPECT_EQ(typist.find(u"哈"), CpTypist::kNotOffered);
  for (const std::u16string keys : {u"hai", u"hain", u"haink"}) {
    ASSERT_EQ(typist.write(keys), kRn5Ok);
    EXPECT_NE(typist.find(u"哈"), CpTypist::kNotOffered) << "the word may still come: " << keys.size() << " keys";
  }
  ASSERT_EQ(typist.write(u"haitruck"), kRn5Ok);
  EXPECT_NE(typist.find(u"海"), CpTypist::kNotOffered);
  EXPECT_EQ(typist.find(u"哈"), CpTypist::kNotOffered) << "\"it\" is a word, but nothing reads \"ruck\"";
}

TEST(CpNames, CharactersOfNamesGoFirst) {
  CpTypist typist(SmallCdb().name(u'泥', 30).bytes());
  typist.write(u"ni");
  EXPECT_EQ(typist.at(0), u"你");
  ASSERT_EQ(RN5CPSetNameInput(typist.ling()), kRn5Ok);
  typist.write(u"ni");
  EXPECT_EQ(typist.at(0), u"泥");
}

TEST(CpHomophones, PhrasesThatSoundAlike) {
  CpEngine engine(SmallCdb().doublePinyin().phrase(u"泥号", 90).bytes());
  RN5CPLingInfo* ling = engine.ling();
  const auto homophones = [&](const std::u16string& text) {
    const RN5CPPhrase phrase = Phrase(text);
    uint16_t count = 0;
    EXPECT_EQ(RN5CPGetHomophonePhraseCount(ling, &phrase, &count), kRn5Ok);
    Words all;
    RN5CPPhrase found;
    RN5CPExternalSpell spell;
    for (uint32_t i = 0; RN5CPGetHomophonePhrase(ling, &phrase, i, &found, &spell) == kRn5Ok; ++i) {
      all.emplace_back(found.chars, found.chars + found.count);
    }
    EXPECT_EQ(all.size(), count);
    return all;
  };
  EXPECT_EQ(homophones(u"泥好"), (Words{u"你好", u"泥号"}));
  EXPECT_EQ(homophones(u"是"), (Words{u"是", u"时", u"世"}));
  EXPECT_EQ(homophones(u"中国人中国人中"), Words()) << "none of seven characters in the database";

  const RN5CPPhrase good = Phrase(u"你");
  const RN5CPPhrase none = {};
  RN5CPPhrase found;
  uint16_t count = 0;
  EXPECT_EQ(RN5CPGetHomophonePhraseCount(ling, &none, &count), kRn5OutOfRange);
  EXPECT_EQ(RN5CPGetHomophonePhraseCount(ling, nullptr, &count), kRn5OutOfRange);
  EXPECT_EQ(RN5CPGetHomophonePhrase(ling, &good, 99, &found, nullptr), kRn5IndexPastEnd);
  ASSERT_EQ(RN5CPSetInputMode(ling, kCpDoublePinyin), kRn5Ok);
  EXPECT_EQ(RN5CPGetHomophonePhraseCount(ling, &good, &count), kRn5NoTableForMode);
}

}  // namespace
