// Whole sentences, and the n-gram model that chooses their words.

#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/chinese/database/nlm.h"
#include "tests/support/cdb_ngrams.h"
#include "tests/support/cp_dictionary.h"
#include "tests/support/cp_typist.h"

namespace {

const uint16_t* Units(const std::u16string& text) { return reinterpret_cast<const uint16_t*>(text.data()); }

uint32_t IdOf(CpEngine& engine, const std::u16string& text) {
  return RN5_CP_NLM_FindEntry(engine.ling(), Units(text), static_cast<uint32_t>(text.size()));
}

std::u16string First(CpTypist& typist, const std::u16string& keys) {
  EXPECT_EQ(typist.write(keys), kRn5Ok);
  return typist.at(0);
}

Cdb Words() {
  Cdb cdb = SmallCdb();
  cdb.character(u'我', "wo3", 252).character(u'在', "zai4", 230).character(u'再', "zai4", 205);
  cdb.character(u'说', "shuo1", 220).character(u'硕', "shuo4", 120).phrase(u"再说", 100);
  return cdb;
}

TEST(CpNlm, PhrasesHaveNumbers) {
  CdbNgrams model;
  const std::vector<std::u16string> words = {u"中",       u"中国",       u"中国人",       u"中国银行",
                                             u"中国人人", u"中人中国人", u"中国中国中国", u"国人"};
  for (const std::u16string& word : words) model.wordClass(word, 3, static_cast<uint8_t>(word.size()));
  CpEngine engine(Words().ngrams(model.bytes()).bytes());
  for (const std::u16string& word : words) {
    RN5CPNlmEntry entry;
    ASSERT_TRUE(_RN5_CP_NLM_GetEntry(engine.ling(), IdOf(engine, word), &entry));
    EXPECT_EQ(std::u16string(entry.chars, entry.chars + entry.count), word);
    EXPECT_EQ(entry.wordClass, 3u);
    EXPECT_EQ(entry.classCost, word.size());
  }
  for (const std::u16string word : {u"国", u"中人", u"中国人是", u"国国", u"中国中国中国中"}) {
    EXPECT_EQ(IdOf(engine, word), kNlmUnknown);
  }
  RN5CPNlmEntry entry;
  EXPECT_FALSE(_RN5_CP_NLM_GetEntry(engine.ling(), IdOf(engine, u"中国") + 100, &entry));
}

TEST(CpNlm, CostsFallBackToShorterHistories) {
  CdbNgrams model;
  model.triple(u"我", u"在", u"中国", 5).backOff(u"我", u"在", 7).pair(u"在", u"世界", 9).backOff(u"在", 11);
  model.wordClass(u"我", 1, 0).wordClass(u"在", 1, 2).wordClass(u"好", 2, 4).classPair(1, 2, 20);
  CpEngine engine(Words().ngrams(model.bytes()).bytes());
  const struct {
    std::vector<std::u16string> history;
    uint32_t cost, order;
  } cases[] = {
      {{u"我", u"在", u"中国"}, 5, 3},
      {{u"我", u"在", u"世界"}, 7 + 9, 2},
      {{u"在", u"世界"}, 3 + 9, 2},  // leaving a level that has nothing costs 3
      {{u"我", u"在", u"好"}, 7 + 11 + 20 + 4, 1},
      {{u"在", u"我"}, 3 + 11 + 255 + 0, 1},
      {{u"我", u"在", u"泥"}, 510, 0},
  };
  for (const auto& test : cases) {
    std::vector<uint32_t> ids;
    for (const std::u16string& word : test.history) ids.push_back(IdOf(engine, word));
    const RN5CPNlmCost cost = _RN5_CP_NLM_Cost(engine.ling(), ids.data(), static_cast<uint32_t>(ids.size()));
    EXPECT_EQ(cost.cost, test.cost);
    EXPECT_EQ(cost.order, test.order);
  }
}

TEST(CpFullSentence, JoinsTheBestPhrases) {
  CpTypist engine(Words().bytes());
  EXPECT_EQ(First(engine, u"wozaizhongguo"), u"我在中国");
  EXPECT_EQ(First(engine, u"nihaoshijie"), u"你好世界");
  EXPECT_EQ(First(engine, u"nihaozh"), u"你好中");
  EXPECT_EQ(First(engine, u"ni'haowo"), u"你好我");
  ASSERT_EQ(RN5CPClearFullSentence(engine.ling()), kRn5Ok);
  EXPECT_EQ(First(engine, u"nihaoshijie"), u"你");
}

TEST(CpFullSentence, OnlyItsEndIsCompleted) {
  CpTypist engine(Words().bytes());
  DictionaryBuffer maker(16384);
  ASSERT_EQ(RN5CPMdbActivate(engine.ling(), nullptr, maker.data(), static_cast<uint16_t>(maker.size())), kRn5Ok);
  const RN5CPPhrase phrase = Phrase(u"我在中国");
  ASSERT_EQ(RN5CPMdbAddPhrase(engine.ling(), &phrase, nullptr, 1), kRn5Ok);
  ASSERT_EQ(RN5CPMdbSetPriority(engine.ling(), 1), kRn5Ok);
  EXPECT_EQ(First(engine, u"woshi"), u"我是");
  EXPECT_LT(engine.write(u"wo") == kRn5Ok ? engine.find(u"我在中国") : 1000, 3u);
}

// The databases know a long phrase as a whole only: until it is there, others say what was typed of it.
TEST(CpFullSentence, StaysWhileALongPhraseIsTyped) {
  const Cdb words = Words().phrase(u"世界中国银行", 250, "shi jie zhong guo yin hang");
  CdbNgrams model;
  model.pair(u"世界", u"中国", 5).wordClass(u"世界", 1, 9).wordClass(u"中国", 1, 9);
  for (Cdb cdb : {words, Cdb(words).ngrams(model.bytes())}) {
    CpTypist engine(cdb.bytes());
    EXPECT_EQ(First(engine, u"shijiezhonggu"), u"世界中国");
    EXPECT_EQ(First(engine, u"shijiezhongguo"), u"世界中国");
    EXPECT_EQ(First(engine, u"shijiezhongguoy"), u"世界中国一");
    EXPECT_EQ(First(engine, u"shijiezhongguoyin"), u"世界中国银");
    EXPECT_EQ(First(engine, u"woshijiezhongguoyin"), u"我世界中国银");
    EXPECT_EQ(First(engine, u"shijiezhongguoyinhan"), u"世界中国银行");
  }
}

TEST(CpFullSentence, WhatWasTypedComesBeforeALongerPhrase) {
  CpTypist engine(Words().bytes());
  DictionaryBuffer maker(16384);
  ASSERT_EQ(RN5CPMdbActivate(engine.ling(), nullptr, maker.data(), static_cast<uint16_t>(maker.size())), kRn5Ok);
  const RN5CPPhrase phrase = Phrase(u"世界中国人是你");
  ASSERT_EQ(RN5CPMdbAddPhrase(engine.ling(), &phrase, nullptr, 1), kRn5Ok);
  EXPECT_EQ(First(engine, u"shijiezhongguorenshi"), u"世界中国人是");
  EXPECT_EQ(engine.at(1), u"世界中国人是你");
  EXPECT_EQ(First(engine, u"woshijiezhongguorenshi"), u"我世界中国人是");
  EXPECT_EQ(engine.at(1), u"我世界中国人是你");
}

TEST(CpFullSentence, TheModelChoosesAmongPhrasesThatSoundAlike) {
  CpTypist plain(Words().bytes());
  EXPECT_EQ(First(plain, u"wozaishi"), u"我在是");
  CdbNgrams model;
  model.pair(u".", u"我", 5).pair(u"我", u"再", 2).pair(u"再", u"时", 2).pair(u"我", u"在", 90).pair(u"在", u"是", 90);
  model.pair(u"时", u"/", 1).pair(u"是", u"/", 1);
  for (const std::u16string word : {u"我", u"再", u"在", u"是", u"时", u".", u"/"}) model.wordClass(word, 1, 9);
  CpTypist engine(Words().ngrams(model.bytes()).bytes());
  EXPECT_EQ(First(engine, u"wozaishi"), u"我再时");
  ASSERT_EQ(RN5CPClearALM(engine.ling()), kRn5Ok);
  EXPECT_EQ(First(engine, u"wozaishi"), u"我在是");

  // What was chosen already counts as history.
  ASSERT_EQ(RN5CPSetALM(engine.ling()), kRn5Ok);
  First(engine, u"wozaishi");
  ASSERT_EQ(engine.choose(u"我"), kRn5Ok);
  EXPECT_EQ(engine.at(0), u"再时");
}

// The model weighs how frequent a word is. A few choices say less of it than the database.
TEST(CpFullSentence, AWordThatWasLearnedStaysInItsSentences) {
  CdbNgrams model;
  for (const std::u16string word : {u"中国", u"吗", u"马"}) model.wordClass(word, 1, 9);
  const Cdb words = SmallCdb().character(u'吗', "ma5", 170).character(u'马', "ma3", 165);
  CpTypist engine(Cdb(words).ngrams(model.classPair(1, 1, 20).bytes()).bytes());
  DictionaryBuffer learned(16384);
  ASSERT_EQ(RN5CPUdbActivate(engine.ling(), nullptr, learned.data(), static_cast<uint16_t>(learned.size())), kRn5Ok);
  for (int choices = 0; choices < 6; ++choices) {
    EXPECT_EQ(First(engine, u"zhongguoma"), u"中国吗") << choices;
    engine.commit(u"ma", {u"吗"});
  }
}

// The best cut of the input stays in front of the others, whatever the model thinks of them: also when it takes the
// place of a begun phrase ("a na gan xian") that reads the same letters as more syllables.
TEST(CpFullSentence, TheBestCutStaysInFront) {
  const auto first = [](bool withBegunPhrase) {
    Cdb cdb;
    cdb.character(u'王', "wang2", 100).character(u'安', "an1", 100).character(u'干', "gan1", 100);
    cdb.character(u'昂', "ang2", 80)
        .character(u'阿', "a1", 80)
        .character(u'那', "na4", 80)
        .character(u'先', "xian1", 80);
    if (withBegunPhrase) cdb.phrase(u"阿那干先", 250);
    CdbNgrams model;
    model.pair(u"王", u"昂", 1).pair(u"昂", u"安", 1);
    for (const std::u16string word : {u"王", u"昂", u"安"}) model.wordClass(word, 1, 9);
    CpTypist engine(cdb.ngrams(model.bytes()).bytes());
    return First(engine, u"wangangan");
  };
  EXPECT_EQ(first(false), u"王安干");
  EXPECT_EQ(first(true), u"王安干");
}

// Every table that a build reads, one byte wrong at a time: poorer lists, no crash and no endless walk.
TEST(CpFullSentence, DamagedDatabases) {
  CdbNgrams model;
  model.triple(u".", u"你好", u"世界", 5).pair(u"你好", u"世界", 2).pair(u"我", u"在", 3);
  const std::vector<uint8_t> sound = Words().bopomofo().ngrams(model.bytes()).bytes();
  CpTypist engine(sound);
  ASSERT_EQ(engine.status, kRn5Ok);
  uint32_t read = 0;
  for (size_t at = 48; at < sound.size(); ++at) {
    std::vector<uint8_t> image = sound;
    image[at] ^= static_cast<uint8_t>(0x81 + 6 * (at % 21));
    engine.give(0, image);
    if (RN5CPLdbInit(engine.ling(), 225, CpEngine::Read) != kRn5Ok) continue;
    RN5CPSetInputMode(engine.ling(), kCpPinyin);
    RN5ClearAllSymbs(&engine.info());
    engine.type(at % 2 == 0 ? u"nihaoshijie" : u"wzzhgr");
    read += RN5CPBuildSelectionList(engine.ling(), nullptr) == kRn5Ok && !engine.at(0).empty();
  }
  EXPECT_GT(read, sound.size() / 2);
}

}  // namespace
