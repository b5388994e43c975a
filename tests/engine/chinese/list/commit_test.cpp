// What the user dictionary learns of a commit.
#include <gtest/gtest.h>

#include <string>
#include <vector>

#include "engine/chinese/dictionaries/dictionary.h"
#include "tests/support/cp_typist.h"

namespace {

using Words = std::vector<std::u16string>;

// An engine with an empty user dictionary, a list built once it is attached, and a way to see what
// commits have left behind. The buffer is declared before the typist and so outlives it; the
// engine keeps working in that memory.
class CpCommit : public testing::Test {
 protected:
  CpCommit() : buffer_(16384) {
    EXPECT_EQ(RN5CPUdbActivate(typist_.ling(), nullptr, buffer_.data(), static_cast<uint32_t>(buffer_.size())), kRn5Ok);
    typist_.build();
  }

  // Phrases that the dictionary learned from selections, in its order.
  Words learned() {
    Words all;
    RN5CPPhrase phrase = {};
    // Asks for one index after another until there is none. A changed dictionary is reported along
    // with a phrase, so that status must not end the loop.
    for (uint32_t i = 0;; ++i) {
      const RN5Status status = RN5CPUdbGetPhrase(typist_.ling(), kCpLearned, i, &phrase, nullptr);
      if (status != kRn5Ok && status != kRn5DictionaryChanged) return all;
      all.emplace_back(phrase.chars, phrase.chars + phrase.count);
    }
  }

  std::vector<uint8_t> buffer_;
  CpTypist typist_{SmallCdb().bytes()};
};

TEST_F(CpCommit, PiecesComeBackAsOnePhrase) {
  typist_.write(u"nihao");
  EXPECT_EQ(typist_.find(u"泥号"), CpTypist::kNotOffered);
  // The two characters are chosen one by one, and the commit joins them to a phrase.
  EXPECT_EQ(typist_.commit(u"nihao", {u"泥", u"号"}), kRn5Ok);
  EXPECT_EQ(learned(), Words{u"泥号"});
  typist_.write(u"nihao");
  EXPECT_LT(typist_.find(u"泥号"), 3u);
  // What the database has is used more often, but never listed as learned.
  EXPECT_EQ(typist_.commit(u"nihao", {u"你", u"好"}), kRn5Ok);
  EXPECT_EQ(learned(), Words{u"泥号"});
}

// The keys spell both phrases whole, in different syllables. Once may have been a mistake, and what was first before
// isn't lost for it.
TEST(CpCommitted, WhatWasTakenStandsInFront) {
  // Pairs that share their keys: gongzi and gongxi are both 466494 on a keypad, and fangan is
  // fang'an or fan'gan. The frequencies decide which of them is first at the start, 220 against
  // 190 and 210 against 170.
  Cdb cdb = SmallCdb().character(u'工', "gong1", 200).character(u'资', "zi1", 180).character(u'恭', "gong1", 150);
  cdb.character(u'喜', "xi3", 180).character(u'方', "fang1", 200).character(u'案', "an4", 180);
  cdb.character(u'反', "fan3", 190).character(u'感', "gan3", 190).phrase(u"反感", 170).phrase(u"方案", 210);
  cdb.phrase(u"西案", 200);
  const std::vector<uint8_t> image = cdb.phrase(u"工资", 220).phrase(u"恭喜", 190).bytes();
  const struct {
    const char* what;
    std::u16string keys, first, taken;
    const char16_t* firstThen;
  } cases[] = {
      {"a keypad", u"466494", u"工资", u"恭喜", u"恭喜"},
      {"a keypad, beside one syllable", u"9426", u"先", u"西安", u"西安"},
      {"letters", u"fangan", u"方案", u"反感", u"反感"},
      {"letters that are one syllable mean it", u"xian", u"先", u"西安", u"先"},
  };
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    CpTypist typist(image);
    std::vector<uint8_t> buffer(16384);
    RN5CPUdbActivate(typist.ling(), nullptr, buffer.data(), static_cast<uint32_t>(buffer.size()));
    const auto enter = [&] {
      typist.write(u"");
      // Digits go to the keypad, anything else to the keyboard.
      test.keys[0] <= '9' ? typist.dial(test.keys) : typist.type(test.keys);
      typist.build();
    };
    const auto take = [&](const std::u16string& phrase) {
      enter();
      // All keys have to be used up by the phrase; otherwise the commit would learn something
      // else.
      EXPECT_EQ(typist.choose(phrase), kRn5AllSelected);
      RN5CPCommitSelection(typist.ling());
    };
    enter();
    EXPECT_EQ(typist.at(0), test.first);
    take(test.taken);
    enter();
    // One commit must not change the first place, the second may. Where it does, the former first
    // may drop by one place at most.
    EXPECT_EQ(typist.at(0), test.first) << "taken once";
    take(test.taken);
    enter();
    EXPECT_EQ(typist.at(0), test.firstThen);
    EXPECT_LT(typist.find(test.first), 2u);
    // Three uses against the two of the other phrase bring the old order back.
    for (int i = 0; i < 3; ++i) take(test.first);
    enter();
    EXPECT_EQ(typist.at(0), test.first) << "taken more often since";
  }
}

// Nobody puts a phrase together by mistake.
TEST(CpCommitted, APhraseOfOnesOwnStandsInFrontAtOnce) {
  Cdb cdb = SmallCdb().character(u'工', "gong1", 200).character(u'资', "zi1", 180).character(u'喜', "xi3", 180);
  CpTypist typist(cdb.phrase(u"工资", 220).bytes());
  std::vector<uint8_t> buffer(16384);
  RN5CPUdbActivate(typist.ling(), nullptr, buffer.data(), static_cast<uint32_t>(buffer.size()));
  typist.dial(u"466494");
  typist.build();
  EXPECT_EQ(typist.at(0), u"工资");
  // 工 leaves keys over, 喜 uses up the rest. 工喜 isn't in the database, so this single commit is all
  // that can bring it to the front.
  EXPECT_EQ(typist.choose(u"工"), kRn5Ok);
  EXPECT_EQ(typist.choose(u"喜"), kRn5AllSelected);
  RN5CPCommitSelection(typist.ling());
  typist.write(u"");
  typist.dial(u"466494");
  typist.build();
  EXPECT_EQ(typist.at(0), u"工喜");
  EXPECT_EQ(typist.at(1), u"工资");
}

TEST_F(CpCommit, LongTextsAreLearnedInPieces) {
  EXPECT_EQ(typist_.commit(u"nihaoshijiezhongguoren", {u"泥", u"号", u"世界", u"中国人"}), kRn5Ok);
  // Four selections with seven characters in all come back as one phrase.
  EXPECT_EQ(learned(), Words{u"泥号世界中国人"});
  // Nobody types a sentence twice.
  typist_.commit(u"nihaozhongguorennihaoshijie", {u"你好中国人你好世界"});
  // Nine characters taken as a single selection add nothing.
  EXPECT_EQ(learned(), Words{u"泥号世界中国人"});
}

TEST_F(CpCommit, ACharacterWithoutIdCutsThePhrase) {
  typist_.write(u"nihaoyixi");
  for (const char16_t* piece : {u"泥", u"号", u"一", u"西"}) typist_.choose(piece);
  // Item 1 is 号. Without an id it can't be part of a phrase, so the commit splits there: 泥 is left
  // alone and isn't listed, while 一 and 西 behind the gap still join.
  typist_.ling()->history.items[1].pids[0] = kCpNoPid;
  RN5CPCommitSelection(typist_.ling());
  EXPECT_EQ(learned(), Words{u"一西"});
}

TEST_F(CpCommit, AChangedDictionaryMakesTheListStale) {
  typist_.write(u"nihao");
  typist_.choose(u"你");
  RN5CPPhrase phrase = {{u'号', u'人'}, 2};
  EXPECT_EQ(RN5CPUdbAddPhrase(typist_.ling(), &phrase, nullptr, false), kRn5Ok);
  // Adding a phrase makes the existing list unusable at once, even for reading. Only a new build()
  // helps, and that drops the selection of 你.
  EXPECT_EQ(RN5CPGetPhrase(typist_.ling(), 0, &phrase, nullptr, nullptr), kRn5ListStale);
  EXPECT_EQ(typist_.build(), kRn5Ok);
  EXPECT_EQ(typist_.selected(), u"");  // it was made with the old one
  EXPECT_EQ(typist_.at(0), u"你好");
}

}  // namespace
