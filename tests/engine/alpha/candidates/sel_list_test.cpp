// What becomes of words that sources hand to the selection list.
#include <gtest/gtest.h>

#include <string>

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/selection_history.h"
#include "engine/alpha/candidates/trees.h"
#include "engine/alpha/records/word_kinds.h"
#include "tests/support/aw_engine.h"

namespace {

class SelectionList : public testing::Test {
 protected:
  SelectionList() {
    engine.cmn().primaryLanguage = 9;
    engine.cmn().build.maxCompletionLength = kAwMaxWord;
    engine.cmn().selList->rankingMode = 1;
  }

  static RN5AWCandWord word(const std::u16string& text, uint8_t kind = kKindLdb, float frequency = 1) {
    RN5AWCandWord record;
    _RN5AWBlankWord(&record);
    record.wordLen = static_cast<uint16_t>(text.size());
    std::copy(text.begin(), text.end(), record.symbols);
    record.kindCode = kind;
    record.frequency = frequency;
    record.matchProb = 1;
    record.langSource = 1;
    return record;
  }
  uint32_t add(RN5AWCandWord record, uint32_t pass = 1) {
    return _RN5AWSelLstScoreAndAdd(engine.ling(), &record, engine.info().count, pass);
  }
  const RN5AWCandWord* find(const std::u16string& text) {
    for (uint32_t i = 0; i < list().count; ++i) {
      const RN5AWCandWord& record = list().records[i];
      if (std::u16string(record.symbols, record.symbols + record.wordLen) == text) return &record;
    }
    return nullptr;
  }
  std::vector<std::u16string> sorted() {
    _RN5AWSelLstSort(&engine.cmn(), 0, list().count - 1, _RN5AWSelLstSortCmp);
    std::vector<std::u16string> all;
    for (uint32_t i = 0; i < list().count; ++i) {
      const RN5AWCandWord& record = *SelLstWordAt(list(), i);
      all.emplace_back(record.symbols, record.symbols + record.wordLen);
    }
    return all;
  }
  RN5AWSelList& list() { return *engine.cmn().selList; }

  AwEngine engine;
};

TEST_F(SelectionList, ACompletionBringsItsTypedPart) {
  engine.type(u"th");
  EXPECT_EQ(add(word(u"there")), kRn5Ok);
  ASSERT_EQ(list().count, 2u);
  ASSERT_NE(find(u"th"), nullptr);
  EXPECT_EQ(KindOf(*find(u"th")), kKindStem);
  EXPECT_EQ(find(u"there")->complLen, 3);

  engine.cmn().build.stemsOffered = 1;
  engine.type(u"e");
  add(word(u"these"));
  EXPECT_EQ(KindOf(*find(u"the")), kKindOfferedStem);
}

TEST_F(SelectionList, AWordOfTwoLanguagesIsOneEntry) {
  engine.cmn().secondaryLanguage = 12;
  engine.type(u"main");
  RN5AWCandWord english = word(u"main");
  english.wordIndex = 7;
  RN5AWCandWord french = word(u"main");
  french.wordIndex = 3;
  french.langSource = 2;
  EXPECT_EQ(add(english, 1), kRn5Ok);
  EXPECT_EQ(add(french, 2), kRn5WordFound);
  ASSERT_EQ(list().count, 1u);
  EXPECT_EQ(find(u"main")->langSource, 3);
  EXPECT_EQ(find(u"main")->wordIndex, 7u);
}

TEST_F(SelectionList, TheTypedWordLearnsWhatItIs) {
  engine.type(u"the");
  add(word(u"the", kAwPinned | kKindExact));
  RN5AWCandWord known = word(u"the");
  known.wordIndex = 1;
  EXPECT_EQ(add(known), kRn5WordFound);
  EXPECT_EQ(find(u"the")->kindCode, kAwPinned | kKindLdb);
  EXPECT_EQ(find(u"the")->wordIndex, 1u);
}

TEST_F(SelectionList, AFullListKeepsTheBestAndTheProtected) {
  engine.type(u"a");
  for (uint32_t i = 0; i < 300; ++i) {
    std::u16string text = u"aaa";
    text[1] = static_cast<char16_t>('a' + i / 26);
    text[2] = static_cast<char16_t>('a' + i % 26);
    RN5AWCandWord record = word(text, kKindLdb, 1000.0f + static_cast<float>(i * 7 % 300));
    record.matchStats.edits = record.matchStats.substitutions = 1;  // corrected, so that no stem joins
    add(record);
  }
  ASSERT_EQ(list().count, kAwListSlots);
  RN5AWCandWord worse = word(u"axx", kKindLdb, 1);
  worse.matchStats.edits = worse.matchStats.substitutions = 2;
  add(worse);
  EXPECT_EQ(find(u"axx"), nullptr);
  add(word(u"zzz", kKindAppended));
  EXPECT_NE(find(u"zzz"), nullptr);
  EXPECT_EQ(list().count, kAwListSlots);

  // Both trees still hold every record once.
  for (const RN5AWTreeNode* root : {list().identityRoot, list().rankRoot}) {
    uint32_t order[kAwListSlots + 1];
    ASSERT_EQ(_RN5AATreeCollect(list(), root, order), kAwListSlots);
    std::sort(order, order + kAwListSlots);
    for (uint32_t i = 0; i < kAwListSlots; ++i) ASSERT_EQ(order[i], i);
  }
}

TEST_F(SelectionList, RanksKindsBeforeScores) {
  engine.type(u"cat");
  RN5AWCandWord corrected = word(u"car", kKindLdb, 1e9f);
  corrected.matchStats.edits = corrected.matchStats.substitutions = 1;
  add(word(u"cats", kKindLdb, 1e9f));
  add(corrected);
  add(word(u"t", kKindLastSymbol));
  add(word(u"cat", kKindLdb));
  add(word(u"cat", kAwPinned | kKindExact));
  EXPECT_EQ(sorted(), (std::vector<std::u16string>{u"cat", u"car", u"cats", u"t"}));
}

TEST_F(SelectionList, EqualWordsKeepTheOrderTheyCameIn) {
  engine.type(u"cat");
  for (const char16_t* text : {u"one", u"two", u"six", u"ten"}) add(word(text));
  EXPECT_EQ(sorted(), (std::vector<std::u16string>{u"one", u"two", u"six", u"ten"}));
}

TEST_F(SelectionList, ALetterThatIsNoWordGoesToTheEnd) {
  engine.type(u"x");
  for (const auto& [text, kind] : {std::pair{u"q", kKindShort}, {u"a", kKindLdb}, {u"x", kKindLdb}}) {
    add(word(text));
    ASSERT_NE(find(text), nullptr);
    EXPECT_EQ(KindOf(*find(text)), kind) << static_cast<char>(text[0]);
  }
}

TEST_F(SelectionList, MovesRemovesAndInsertsEntries) {
  engine.type(u"cat");
  for (const char16_t* text : {u"one", u"two", u"six", u"ten", u"few", u"all"}) add(word(text));
  sorted();
  RN5AWLingCmnInfo* cmn = &engine.cmn();
  const auto at = [&](uint32_t i) {
    const RN5AWCandWord& record = *SelLstWordAt(list(), i);
    return std::u16string(record.symbols, record.symbols + record.wordLen);
  };
  cmn->build.exactIndex = 5;
  cmn->build.defaultIndex = 4;
  _RN5AWSelLstMoveEntry(cmn, 1, 5);
  EXPECT_EQ(at(1) + at(2) + at(5), u"alltwofew");
  EXPECT_EQ(cmn->build.exactIndex, 1u);
  _RN5AWSelLstRemoveEntry(cmn, 0);
  EXPECT_EQ(at(0), u"all");
  EXPECT_EQ(cmn->build.defaultIndex, 3u);
  _RN5AWSelLstInsertAt(cmn, 1, word(u"new"));
  _RN5AWSelLstInsertAt(cmn, 1, word(u"new"));
  EXPECT_EQ(list().count, 6u);
  EXPECT_EQ(at(0) + at(1) + at(2), u"allnewtwo");
  EXPECT_EQ(cmn->build.defaultIndex, 4u);
  cmn->build.defaultIndex = 0;
  _RN5AWSelLstRemoveEntry(cmn, 0);
  EXPECT_EQ(cmn->build.defaultIndex, 0u);
}

TEST_F(SelectionList, AReportKeepsItsOrder) {
  engine.type(u"cat");
  engine.cmn().build.maxCompletionLength = 3;  // no completions
  std::u16string text;
  for (char16_t line : {u'a', u'b', u'c'}) text += std::u16string(line == u'c' ? 5 : 64, line);
  uint16_t number = 0;
  _RN5AWAddTextLines(engine.ling(), reinterpret_cast<const uint16_t*>(text.data()), static_cast<uint32_t>(text.size()),
                     &number);
  EXPECT_EQ(number, 3);
  EXPECT_EQ(sorted(), (std::vector<std::u16string>{text.substr(0, 64), text.substr(64, 64),
                                                   u"ccccc" + std::u16string(27, u' ')}));
}

TEST_F(SelectionList, RemembersWhatWasSettledAtEachLength) {
  engine.type(u"thes");
  RN5AWLingInfo* ling = engine.ling();
  RN5AWCandWord these = word(u"these");
  these.complLen = 1;
  _RN5AWSelHistStore(ling, word(u"the"), 3);
  _RN5AWSelHistStore(ling, these, 4);
  const auto at = [&](uint32_t length) {
    RN5AWCandWord found;
    _RN5AWSelHistWord(ling, &found, length);
    return std::u16string(found.symbols, found.symbols + found.wordLen);
  };
  EXPECT_EQ(at(3) + at(4) + at(2), u"thethese");
  EXPECT_EQ(_RN5AWSelHistStemLen(ling, 4), 4u);
  EXPECT_EQ(_RN5AWSelHistStemLen(ling, 2), 1u);
  EXPECT_EQ(_RN5AWSelHistBoundary(ling, 0), 4u);
  EXPECT_EQ(_RN5AWSelHistBoundary(ling, 1), 3u);
  RN5AWCandWord trimmed;
  ASSERT_EQ(_RN5AWSelHistTrimmed(ling, 3, &trimmed, word(u"there")), 1u);
  EXPECT_EQ(trimmed.wordLen, 3);

  // The store of texts is full after eight long words: the first make room, and none becomes another.
  for (uint32_t i = 10; i < 18; ++i) _RN5AWSelHistStore(ling, word(std::u16string(64, u'a' + i % 10)), i);
  EXPECT_EQ(at(3) + at(4) + at(10), u"");
  for (uint32_t i = 11; i < 18; ++i) EXPECT_EQ(at(i), std::u16string(64, u'a' + i % 10));
  _RN5AWSelHistReset(ling, 12, 16);
  EXPECT_EQ(at(12) + at(16), u"");
  EXPECT_NE(at(11), u"");
}

}  // namespace
