// What a caller does with a finished list.
#include <gtest/gtest.h>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/choice/word_history.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/word_sources.h"
#include "engine/core/buffer/touch_model.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/typist.h"

namespace {

class WordChoice : public testing::Test {
 protected:
  Typist typist{Ldb().words({"the", "to", "i", "and", "there", "these", "then", "ten", "May", "may"}).bytes()};
};

TEST_F(WordChoice, ReadsOnlyAListThatStands) {
  typist.write("the");
  const RN5AWCandWord* word = nullptr;
  EXPECT_EQ(RN5AWSelLstGetWord(typist.ling(), nullptr, 0), kRn5NullArgument);
  ASSERT_EQ(RN5AWSelLstGetWord(typist.ling(), &word, 0), kRn5Ok);
  ASSERT_NE(word, nullptr);
  EXPECT_EQ(RN5AWSelLstGetWord(typist.ling(), &word, typist.count), kRn5IndexPastEnd);
  EXPECT_EQ(word, nullptr);
  EXPECT_EQ(RN5AWSelLstSelWord(typist.ling(), typist.count, 0), kRn5IndexPastEnd);

  RN5ClearAllSymbs(&typist.info());
  EXPECT_EQ(RN5AWSelLstGetWord(typist.ling(), &word, 0), kRn5ListStale);
  EXPECT_EQ(word, nullptr);
  EXPECT_EQ(RN5AWSelLstSelWord(typist.ling(), 0, 0), kRn5ListStale);
}

TEST_F(WordChoice, OptionsWaitUntilTheInputIsGone) {
  typist.write("the");
  EXPECT_EQ(RN5AWSetExactInList(typist.ling(), 2), kRn5ListBuilt);
  RN5ClearAllSymbs(&typist.info());
  EXPECT_EQ(RN5AWSetExactInList(typist.ling(), 4), kRn5OutOfRange);
  EXPECT_EQ(RN5AWSetExactInList(typist.ling(), 2), kRn5Ok);
}

TEST_F(WordChoice, RefusesAWordWithControlCharacters) {
  typist.write("the");
  SelLstWordAt(*typist.cmn().selList, 1)->symbols[1] = '\t';
  EXPECT_EQ(RN5AWSelLstSelWord(typist.ling(), 1, 0), kRn5SymbolNotAllowed);
}

TEST_F(WordChoice, WritesTheListInAnotherCase) {
  typist.write("the");
  const uint8_t before = typist.count;
  const auto shift = [&](uint32_t mode) {
    return RN5AWSelLstPostShift(typist.ling(), mode, &typist.count, &typist.defaultIndex);
  };
  EXPECT_EQ(shift(5), kRn5OutOfRange);
  ASSERT_EQ(shift(2), kRn5Ok);
  EXPECT_EQ(typist.at(0), "THE");
  EXPECT_EQ(typist.chosen(), "THE");
  ASSERT_EQ(shift(1), kRn5Ok);
  EXPECT_EQ(typist.at(0), "The");
  EXPECT_EQ(typist.count, before);
  ASSERT_EQ(shift(4), kRn5Ok);  // the next one: all capitals
  EXPECT_EQ(typist.at(0), "THE");
  typist.press("n");  // what is typed on follows
  EXPECT_EQ(typist.at(0), "THEN");
}

TEST_F(WordChoice, WordsThatBecomeEqualAreOneEntry) {
  typist.write("ma");
  ASSERT_NE(typist.find("May"), -1);
  ASSERT_NE(typist.find("may"), -1);
  typist.defaultIndex = static_cast<uint8_t>(typist.find("May"));
  ASSERT_EQ(RN5AWSelLstPostShift(typist.ling(), 0, &typist.count, &typist.defaultIndex), kRn5Ok);
  const std::vector<std::string> all = typist.words();
  EXPECT_EQ(std::count(all.begin(), all.end(), "may"), 1);
  EXPECT_EQ(typist.chosen(), "may");
}

TEST_F(WordChoice, CyclingThroughCasesEnds) {
  typist.write("ten");
  for (uint32_t i = 0; i < typist.cmn().selList->count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(*typist.cmn().selList, i);
    word.wordLen = static_cast<uint16_t>(i + 1);
    std::fill_n(word.symbols, word.wordLen, uint16_t{'1'});
  }
  EXPECT_EQ(RN5AWSelLstPostShift(typist.ling(), 4, &typist.count, &typist.defaultIndex), kRn5Ok);
}

// Whoever picks a word by hand says what the taps meant. A longer one only saves taps.
TEST_F(WordChoice, TeachesTheTouchModel) {
  const auto model = std::make_unique<RN5KeylearnData>();
  ASSERT_EQ(RN5KeylearnInit(&typist.info(), model.get(), sizeof(*model)), kRn5Ok);
  const struct {
    const char* chosen;
    RN5TapMeaning meaning;
  } kCases[] = {{"the", kTapExpected}, {"there", kTapExpected}, {"ten", kTapCorrected}};
  for (const auto& c : kCases) {
    typist.write("t");  // reads the keyboard
    RN5ClearAllSymbs(&typist.info());
    for (char letter : {'t', 'h', 'e'}) {
      const RN5KDBKey& key = *_RN5KDBFindKeyForChar(&typist.info(), static_cast<uint16_t>(letter));
      uint16_t functionKey = 0;
      RN5KDB_ProcessTap(typist.kdb(), key.centreX, key.centreY, 1, kAcceptDefault, &functionKey);
    }
    typist.build();
    ASSERT_NE(typist.find(c.chosen), -1) << c.chosen;
    RN5AWSelLstSelWord(typist.ling(), static_cast<uint32_t>(typist.find(c.chosen)), 0);
    const RN5KeylearnEntry& taps = *_RN5_KLN_FindEntry(&typist.info());
    ASSERT_GT(taps.next, 0);
    EXPECT_EQ(taps.taps[taps.next - 1].kind, c.meaning) << c.chosen;
  }
}

TEST_F(WordChoice, TakesACommittedWordBack) {
  typist.write("teh");
  const int index = typist.find("ten");
  ASSERT_GT(index, 1);
  ASSERT_EQ(RN5AWSelLstSelWord(typist.ling(), static_cast<uint32_t>(index), 0), kRn5Ok);
  RN5ClearAllSymbs(&typist.info());
  typist.build();

  const uint16_t ten[] = {'t', 'e', 'n'};
  uint8_t wasDefault = 1;
  uint8_t found = 0;
  ASSERT_EQ(
      RN5AWReselectWord(typist.ling(), typist.kdb(), ten, 3, &typist.count, &typist.defaultIndex, &wasDefault, &found),
      kRn5Ok);
  EXPECT_EQ(found, 1);
  EXPECT_EQ(wasDefault, 0);
  EXPECT_EQ(typist.chosen(), "ten");
  EXPECT_NE(typist.find("teh"), -1);
  EXPECT_NE(typist.find("the"), -1);

  const uint16_t unknown[] = {'o', 'd', 'd'};
  ASSERT_EQ(RN5AWReselectWord(typist.ling(), typist.kdb(), unknown, 3, &typist.count, &typist.defaultIndex, &wasDefault,
                              &found),
            kRn5Ok);
  EXPECT_EQ(typist.words(), std::vector<std::string>{"odd"});
  EXPECT_EQ(found, 0);
}

TEST_F(WordChoice, TakesAWordOfAnotherKeyboardBack) {
  RN5KDBInfo* kdb = typist.kdb();
  const auto load = [](RN5KDBInfo* k, uint32_t number, uint16_t page) {
    const RN5KeyboardText& text = number == 1801 ? qwertyEnDB : padEnDB;
    return RN5KDB_Load_XmlKDB(k, 0, 0, page, text.text, text.length, nullptr, nullptr, nullptr);
  };
  ASSERT_EQ(RN5KDB_Init(kdb, &typist.info(), 1801, 0, 0, 0, load, nullptr, nullptr), kRn5Ok);
  typist.write("ten");
  ASSERT_EQ(RN5AWSelLstSelWord(typist.ling(), static_cast<uint32_t>(typist.find("ten")), 0), kRn5Ok);
  RN5ClearAllSymbs(&typist.info());
  typist.build();
  ASSERT_EQ(RN5KDB_SetKdbNum(kdb, 1545, 0, 0, 0), kRn5Ok);

  const uint16_t ten[] = {'t', 'e', 'n'};
  uint8_t found = 0;
  ASSERT_EQ(RN5AWReselectWord(typist.ling(), kdb, ten, 3, &typist.count, &typist.defaultIndex, nullptr, &found),
            kRn5Ok);
  EXPECT_EQ(found, 1);
  ASSERT_EQ(typist.info().count, 3);
  for (uint32_t i = 0; i < 3; ++i) EXPECT_EQ(typist.info().symbols[i].alternatives[0].lower[0], ten[i]);
  EXPECT_EQ(kdb->primaryNumber, 1545u);
}

// The log has 512 places; a choice far down a list of long words needs more.
TEST_F(WordChoice, AChoiceTooLongToRememberIsTakenBackAlone) {
  typist.write("the");
  RN5AWSelList& list = *typist.cmn().selList;
  for (uint32_t i = 0; i < 250; ++i) {
    RN5AWCandWord& word = list.records[i];
    _RN5AWBlankWord(&word);
    word.wordLen = kAwMaxWord;
    std::fill_n(word.symbols, kAwMaxWord, static_cast<uint16_t>('a' + i % 26));
    list.order[i] = i;
  }
  list.count = 250;
  ASSERT_EQ(RN5AWSelLstSelWord(typist.ling(), 249, 0), kRn5Ok);
  const uint16_t* chosen = list.records[249].symbols;
  EXPECT_EQ(_RN5AWReselectFind(&typist.info(), chosen, kAwMaxWord), 0u);
  ASSERT_EQ(RN5AWSelLstSelWord(typist.ling(), 3, 0), kRn5Ok);
  EXPECT_EQ(_RN5AWReselectFind(&typist.info(), list.records[3].symbols, kAwMaxWord), 1u);
}

TEST_F(WordChoice, HearsOfFinishedWords) {
  const std::u16string text = u"go there now";
  const uint16_t* units = Units(text);
  const auto done = [&](uint32_t length, uint32_t cursor) {
    return RN5AWNoteWordDone(typist.ling(), units, length, cursor);
  };
  EXPECT_EQ(RN5AWNoteWordDone(typist.ling(), nullptr, 1, 1), kRn5NullArgument);
  EXPECT_EQ(done(0, 0), kRn5IndexPastEnd);
  EXPECT_EQ(done(8, 9), kRn5IndexPastEnd);
  EXPECT_EQ(done(8, 0), kRn5Ok);
  EXPECT_EQ(done(8, 8), kRn5NothingLearns);
  const std::u16string endless(65, u'a');
  EXPECT_EQ(RN5AWNoteWordDone(typist.ling(), Units(endless), 65, 65), kRn5IndexPastEnd);
}

uint32_t ReadMakerWord(RN5AWLingInfo*, uint32_t, uint32_t, uint32_t, uint16_t* symbols, RN5AWCandWord* word,
                       uint32_t* index) {
  static uint32_t next = 0;
  constexpr std::u16string_view kWords[] = {u"thermos", u"other", u"thx"};
  if (next == std::size(kWords)) {
    next = 0;
    return 1;
  }
  *index = next;
  std::copy(kWords[next].begin(), kWords[next].end(), symbols);
  word->wordLen = static_cast<uint16_t>(kWords[next++].size());
  return 0;
}

TEST_F(WordChoice, TheMakersWordsJoinTheList) {
  EXPECT_EQ(typist.write("the").find("thermos"), -1);
  RN5ClearAllSymbs(&typist.info());
  typist.build();
  ASSERT_EQ(RN5AWRegisterMDB(typist.ling(), ReadMakerWord), kRn5Ok);
  EXPECT_NE(typist.write("the").find("thermos"), -1);
  EXPECT_EQ(SelLstWordAt(*typist.cmn().selList, static_cast<uint32_t>(typist.find("thermos")))->sourceTag, 3);
  RN5ClearAllSymbs(&typist.info());
  typist.build();
  ASSERT_EQ(RN5AWUnregisterMDB(typist.ling()), kRn5Ok);
  EXPECT_EQ(typist.write("the").find("thermos"), -1);
}

TEST_F(WordChoice, ChecksCommandWords) {
  uint8_t records[2][68] = {{4, 0, 7, 0, 'c', 0, 'o', 0, 'p', 0, 'y', 0}, {3, 0, 8, 0, 'c', 0, 'u', 0, 't', 0}};
  const auto give = [&](uint32_t count) { return RN5AWGDBInit(typist.ling(), records[0], count); };
  EXPECT_EQ(RN5AWGDBReset(typist.ling()), kRn5NoCommandWords);
  EXPECT_EQ(RN5AWGDBInit(typist.ling(), nullptr, 1), kRn5NullArgument);
  EXPECT_EQ(give(0), kRn5OutOfRange);
  EXPECT_EQ(give(2), kRn5Ok);
  EXPECT_EQ(RN5AWGDBReset(typist.ling()), kRn5Ok);
  records[1][0] = 33;
  EXPECT_EQ(give(2), kRn5DatabaseDamaged);
  records[1][0] = 3;
  records[1][2] = 0;
  EXPECT_EQ(give(2), kRn5DatabaseDamaged);
}

}  // namespace
