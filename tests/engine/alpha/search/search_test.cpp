// Which words of a database a search offers, and how it writes them.
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/alpha/search/search.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/utf8.h"

namespace {

using Words = std::vector<std::string>;

struct Engine : AwEngine {
  explicit Engine(std::vector<uint8_t> database, uint32_t language = 9) : AwEngine(std::move(database), language) {
    cmn().build.maxCompletionLength = kAwMaxWord;
    cmn().selList->rankingMode = 1;
    RN5AWSetWordCompletionPoint(ling(), 2);
  }

  // What the search finds by itself, in alphabetic order.
  Words search(const std::u16string& keys, uint8_t flags = 0, uint8_t mode = 2) {
    RN5ClearAllSymbs(&info());
    type(keys);
    return search(flags, mode);
  }
  Words search(uint8_t flags = 0, uint8_t mode = 2, uint32_t start = 0) {
    _RN5AWSelLstClear(ling());
    cmn().build.searchFlags = flags;
    uint8_t added = 0;
    _RN5AWLdbSearchWords(ling(), cmn().primaryLanguage, start, info().count - start, &added, 1, mode, 0);
    Words words;
    for (uint32_t i = 0; i < cmn().selList->count; ++i) {
      const RN5AWCandWord& word = cmn().selList->records[i];
      if (word.wordIndex != 0 && KindOf(word) == kKindLdb)
        words.emplace_back(word.symbols, word.symbols + word.wordLen);
    }
    std::sort(words.begin(), words.end());
    return words;
  }
  // A tap that may also have meant the next letter.
  void tap(const std::u16string& text) {
    RN5ClearAllSymbs(&info());
    for (char16_t letter : text) {
      const uint16_t symbols[] = {letter, static_cast<uint16_t>(letter + 1)};
      const uint8_t ranks[] = {100, 50};
      RN5AddCustomSymbolSet(&info(), symbols, ranks, 2, 0, kShiftNone, kAcceptDefault);
    }
  }
  const RN5AWCandWord* find(const std::string& text) {
    for (uint32_t i = 0; i < cmn().selList->count; ++i) {
      const RN5AWCandWord& word = cmn().selList->records[i];
      if (std::string(word.symbols, word.symbols + word.wordLen) == text) return &word;
    }
    return nullptr;
  }
};

TEST(WordSearch, FindsMatchesCompletionsAndSlips) {
  Engine engine(Ldb().words({"the", "to", "I'm", "then", "i", "them", "thee", "hat", "image"}).bytes());
  EXPECT_EQ(engine.search(u"th"), (Words{"the", "thee", "them", "then"}));
  EXPECT_EQ(engine.search(u"teh"), (Words{"the"}));
  EXPECT_EQ(engine.search(u"teh", 0, 0), Words{});
  EXPECT_EQ(engine.search(u"im", kSearchPrepared | kSearchFreeSymbols), (Words{"I'm", "image"}));
  EXPECT_EQ(engine.search(u"the"), (Words{"the", "thee", "them", "then"}));
  EXPECT_EQ(engine.find("the")->wordIndex, 1u);
  EXPECT_EQ(engine.find("the")->complLen, 0);
  EXPECT_EQ(engine.find("them")->complLen, 1);
  RN5AWDisableDBs(engine.ling(), kAwLdb);
  EXPECT_EQ(engine.search(), Words{});
}

// The most frequent word gives the candidate its place in the database, a shorter one may give it a better score.
TEST(WordSearch, MakesOneCandidateOfAllWordsBehindASingleKey) {
  const auto letter = [](const Words& words) {
    Ldb ldb;
    for (const std::string& word : words) ldb.word(word);
    Engine engine(ldb.bytes());
    engine.cmn().build.maxCompletionLength = 1;
    engine.cmn().selList->rankingMode = 3;
    engine.info().weights.completion = 1;
    EXPECT_EQ(engine.search(u"b"), Words{});
    const RN5AWCandWord* word = engine.find("b");
    return word ? std::pair(word->wordIndex, word->score) : std::pair(0u, 0.0f);
  };
  const auto both = letter({"the", "businesslike", "be", "bend"});
  EXPECT_EQ(both.first, 2u);
  EXPECT_GT(both.second, letter({"the", "businesslike", "businesswoman"}).second);
  EXPECT_EQ(both.second, letter({"the", "to", "be", "bend"}).second);
}

TEST(WordSearch, TagsWhatTheListOfferedLately) {
  Engine engine(Ldb().words({"the", "this", "that"}).bytes());
  engine.cmn().build.specialWords[0] = 1;
  engine.cmn().build.specialCount = 1;
  engine.search(u"th");
  EXPECT_EQ(engine.find("this")->contextOrder, 15);
  EXPECT_EQ(engine.find("that")->contextOrder, 0);
}

TEST(WordSearch, WritesWordsInTheCaseTyped) {
  Engine engine(Ldb().words({"hello", "Monday", "NATO"}).bytes());
  const struct {
    const char16_t* keys;
    std::vector<RN5ShiftState> shifts;
    RN5ShiftState next;
    const char* word;
  } cases[] = {
      {u"hel", {kShiftNone, kShiftNone, kShiftNone}, kShiftNone, "hello"},
      {u"hel", {kShiftOnce, kShiftNone, kShiftNone}, kShiftNone, "Hello"},
      {u"hel", {kShiftCapsLock, kShiftCapsLock, kShiftCapsLock}, kShiftNone, "HELLO"},
      {u"hel", {kShiftNone, kShiftNone, kShiftNone}, kShiftCapsLock, "helLO"},
      {u"mon", {kShiftNone, kShiftNone, kShiftNone}, kShiftNone, "Monday"},
      {u"nat", {kShiftNone, kShiftNone, kShiftNone}, kShiftNone, "NATO"},
  };
  for (const auto& c : cases) {
    RN5ClearAllSymbs(&engine.info());
    for (size_t i = 0; i < c.shifts.size(); ++i) {
      RN5AddExplicitSymb(&engine.info(), c.keys[i], 0, c.shifts[i], kAcceptDefault);
    }
    engine.info().nextShiftState = c.next;
    EXPECT_EQ(engine.search(), Words{c.word});
  }
  // Behind something settled a word goes on in lower case.
  RN5ClearAllSymbs(&engine.info());
  engine.type(u"xmon");
  EXPECT_EQ(engine.search(0, 2, 1), Words{"monday"});
}

// A key with neighbours that all count the same would bring in half the language.
TEST(WordSearch, TakesFewNeighboursInShortKoreanInput) {
  const std::u16string jamo = u"\u1100\u1102\u1103";
  Engine engine(Ldb().language(18).word(jamo).bytes(), 0x112);
  ASSERT_EQ(engine.status, kRn5Ok);
  const auto tap = [&engine, &jamo](int times) {
    RN5ClearAllSymbs(&engine.info());
    const uint8_t ranks[] = {30, 20, 10};
    for (int i = 0; i < times; ++i) {
      RN5AddCustomSymbolSet(&engine.info(), reinterpret_cast<const uint16_t*>(jamo.data()), ranks, 3, 0, kShiftNone,
                            kAcceptDefault);
    }
    _RN5AWSearchSetup(engine.ling(), 0, static_cast<uint32_t>(times), 0, 0, 18);
    return engine.cmn().search.accepted[0].find(jamo[2]) != nullptr;
  };
  EXPECT_FALSE(tap(5));
  EXPECT_TRUE(tap(6));
}

// ---- Words of stems and endings ----

// "lern" takes "en" and "t", not "ung".
std::vector<uint8_t> GermanStems() {
  return Ldb()
      .words({"haus", "lern"})
      .endings({u"ne", u"gnu", u"t"}, {{0x01, 0x33}, {0x25}}, {{0x21}, {0x31}, {0x27}})
      .bytes();
}

TEST(WordSearch, JoinsStemsWithTheEndingsTheyTake) {
  Engine engine(GermanStems());
  ASSERT_EQ(engine.status, kRn5Ok);
  EXPECT_EQ(engine.search(u"haus"), Words{"haus"});
  EXPECT_EQ(engine.search(u"lernen"), (Words{"lernen", "lernt"}));
  EXPECT_EQ(engine.find("lernen")->wordIndex, 2u);
  const float rarer = engine.find("lernen")->frequency;
  EXPECT_EQ(engine.search(u"lernung"), Words{"lernen"});
  for (const char* slip : {"lenren", "elrnen", "lerrnen", "lerrne"}) {
    engine.search(Utf16(slip));
    EXPECT_NE(engine.find("lernen"), nullptr) << slip;
  }
  EXPECT_EQ(engine.search(u"lenen"), Words{"lernen"});
  engine.tap(u"letnet");
  EXPECT_EQ(engine.search(), (Words{"lernen", "lernt"}));
  EXPECT_GT(engine.find("lernt")->frequency, rarer) << "its ending is of a more common class";
}

TEST(WordSearch, SurvivesDamage) {
  const std::vector<uint8_t> image = GermanStems();
  Engine engine(image);
  for (size_t at = 0; at < image.size(); ++at) {
    for (uint8_t flip : {0x01, 0xFF}) {
      std::vector<uint8_t> damaged = image;
      damaged[at] ^= flip;
      engine.give(9, damaged);
      if (RN5AWLdbSetLanguage(engine.ling(), 9, 0) != kRn5Ok) continue;
      engine.search(u"lernen");
      engine.search(u"ha", kSearchPrepared | kSearchFreeSymbols);
    }
  }
}

}  // namespace
