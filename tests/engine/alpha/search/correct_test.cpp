// How far a word may be from the keys, and what is counted on the way.
#include <gtest/gtest.h>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/search/correct.h"
#include "engine/alpha/search/search.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"

namespace {

// The match statistics as digits: edits, other forms, free steps, substitutions, transpositions, omitted, extra.
struct Found {
  std::string stats = "no match";
  uint16_t completion = 0;
  bool operator==(const Found&) const = default;
  friend std::ostream& operator<<(std::ostream& out, const Found& f) { return out << f.stats << "+" << f.completion; }
};

class Correction : public testing::Test {
 protected:
  Correction() : engine(Ldb().words({"the"}).bytes()) {
    RN5AWSetWordCompletionPoint(engine.ling(), 2);
    engine.cmn().build.maxCompletionLength = kAwMaxWord;
  }

  // A tap that may have meant the letter before or after.
  void tap(const std::u16string& text) {
    for (char16_t letter : text) {
      const uint16_t symbols[] = {letter, static_cast<uint16_t>(letter + 1), static_cast<uint16_t>(letter - 1)};
      const uint8_t ranks[] = {100, 50, 20};
      RN5AddCustomSymbolSet(&engine.info(), symbols, ranks, 3, 0, kShiftNone, kAcceptDefault);
    }
  }

  Found match(const std::u16string& text, uint8_t flags = 0, uint8_t mode = 2) {
    const uint32_t count = engine.info().count;
    _RN5AWSearchSetup(engine.ling(), 0, count, mode, flags, 9);
    _RN5AWBlankWord(&word);
    word.wordLen = static_cast<uint16_t>(text.size());
    std::copy(text.begin(), text.end(), word.symbols);
    if (_RN5AWMatchWordCorrected(engine.ling(), &word, 0, count) != kRn5Ok) return {};
    std::string stats;
    const RN5AWMatchStats& found = word.matchStats;
    for (uint8_t count : {found.edits, found.otherForms, found.freeSteps, found.substitutions, found.transpositions,
                          found.omitted, found.extra}) {
      stats += std::to_string(count);
    }
    return {stats, word.complLen};
  }
  Found typed(const std::u16string& keys, const std::u16string& text, uint8_t flags = 0) {
    RN5ClearAllSymbs(&engine.info());
    engine.type(keys);
    return match(text, flags);
  }

  AwEngine engine;
  RN5AWCandWord word;
};

TEST_F(Correction, CountsEachKindOfSlip) {
  const struct {
    const char16_t* keys;
    const char16_t* word;
    Found found;
  } cases[] = {
      {u"the", u"the", {"0000000", 0}},
      {u"th", u"there", {"0000000", 3}},
      {u"teh", u"the", {"1100100", 0}},
      {u"hwllo", u"hello", {"1101000", 0}},
      {u"helo", u"hello", {"1100010", 0}},
      {u"helllo", u"hello", {"1100001", 0}},
      {u"ello", u"hello", {"1100010", 0}},
      {u"dont", u"don't", {"0010000", 65535}},  // a symbol that needs no key
      {u"ht", u"th", {}},                       // too short for a slip
      {u"hxxlo", u"hello", {}},
      {u"recieev", u"receive", {"2200200", 0}},
      {u"internatoinl", u"international", {"2200110", 0}},
  };
  for (const auto& c : cases) EXPECT_EQ(typed(c.keys, c.word), c.found) << std::u16string(c.keys).size() << c.found;
}

TEST_F(Correction, ALongerWordIsACompletionOnlyWhereThoseAreWanted) {
  EXPECT_EQ(typed(u"hell", u"hello"), (Found{"0000000", 1}));
  RN5AWClearDBCompletion(engine.ling());
  EXPECT_EQ(typed(u"hell", u"hello"), (Found{"1000010", 0}));
}

TEST_F(Correction, SomeSymbolsCostNothingInTheFullMeasure) {
  constexpr uint8_t kFree = kSearchPrepared | kSearchFreeSymbols;
  constexpr uint8_t kDoubled = kSearchPrepared | kSearchDoubledSymbols;
  EXPECT_EQ(typed(u"im", u"i'm", kFree), (Found{"0010000", 65535}));
  EXPECT_EQ(typed(u"im", u"imagine", kFree), (Found{"0000000", 5}));
  EXPECT_EQ(typed(u"is", u"isn't", kFree), (Found{"0000000", 3})) << "a mark behind the input is completed";
  EXPECT_EQ(typed(u"im", u"i'm", kDoubled), Found{});
  EXPECT_EQ(typed(u"helo", u"hello", kDoubled), (Found{"0010000", 65535}));
  EXPECT_EQ(typed(u"helo", u"hello", kFree), (Found{"1100010", 0}));
  EXPECT_EQ(typed(u"aron", u"Aaron", kDoubled), (Found{"0010000", 65535}));
  RN5ClearAllSymbs(&engine.info());
  tap(u"helo");
  EXPECT_EQ(match(u"helmo", kDoubled), (Found{"1100010", 0})) << "one key, but another letter";
}

// Words of a list share their beginnings, and the measure keeps what it knows of those.
TEST_F(Correction, TheFullMeasureDoesNotDependOnTheWordBefore) {
  tap(u"hello");
  _RN5AWSearchSetup(engine.ling(), 0, 5, 2, kSearchPrepared | kSearchCompletions, 9);
  const auto measure = [this](std::u16string text) {
    RN5AWMeasure found{};
    MeasureFull(&engine.cmn(), reinterpret_cast<uint16_t*>(text.data()), static_cast<uint32_t>(text.size()), &found);
    return found;
  };
  const char16_t* words[] = {u"hello", u"help", u"helpo", u"helloes", u"h", u"hxxxo", u"hxxlo", u"hexlo", u"hello"};
  std::vector<RN5AWMeasure> inTurn;
  for (const char16_t* text : words) inTurn.push_back(measure(text));
  for (size_t i = 0; i < std::size(words); ++i) {
    engine.cmn().search.columns.count = 0;
    EXPECT_EQ(measure(words[i]), inTurn[i]) << i;
  }
}

TEST_F(Correction, ATapMayHaveMeantTheNextKey) {
  tap(u"gello");
  EXPECT_EQ(match(u"hello"), (Found{"0100000", 0}));
  EXPECT_FLOAT_EQ(word.matchProb, 50.0f * 100 * 100 * 100 * 100 / 1e5f);
  EXPECT_EQ(match(u"hell", 0, 2), (Found{"1200001", 0}));
  EXPECT_EQ(match(u"hell", 0, 1), Found{}) << "a strict correction takes each key at its word";

  engine.cmn().options.searchFilter = 3;
  EXPECT_EQ(match(u"hello"), Found{}) << "the first letter is not the first key's own";
  EXPECT_EQ(match(u"gello"), (Found{"0000000", 0}));
  engine.cmn().options.searchFilter = 2;
  EXPECT_EQ(match(u"hello"), (Found{"0100000", 0}));
  EXPECT_EQ(match(u"xello"), Found{});

  RN5ClearAllSymbs(&engine.info());
  tap(u"g");
  EXPECT_EQ(match(u"go").stats, "0000000");
  EXPECT_EQ(match(u"he"), Found{});
  EXPECT_EQ(match(u"h").stats, "0100000");
}

TEST_F(Correction, LongerInputMayHaveMoreSlips) {
  const struct {
    uint32_t length;
    bool niceLatency;
    uint32_t edits;
  } cases[] = {{2, false, 0}, {3, false, 1}, {5, true, 1}, {6, true, 2},
               {8, false, 2}, {9, false, 3}, {9, true, 2}, {20, false, 3}};
  for (const auto& c : cases) {
    RN5ClearAllSymbs(&engine.info());
    engine.cmn().options.niceLatency = c.niceLatency;
    engine.type(std::u16string(c.length, u'a'));
    _RN5AWSearchSetup(engine.ling(), 0, c.length, 2, 0, 9);
    EXPECT_EQ(engine.cmn().search.maxEdits, c.edits) << c.length;
    EXPECT_EQ(engine.cmn().search.minWordLength, c.length - c.edits) << c.length;
  }
  const std::u16string word(61, u'w');
  EXPECT_EQ(typed(u"a" + word + u"bc", word), (Found{"3300003", 0})) << "as long as it gets";
}

TEST_F(Correction, LockedSymbolsStayWhereTheyAre) {
  const RN5SymbWord locked = {3, 0, {'w', 'o', 'r'}};
  tap(u"vor");
  ASSERT_EQ(RN5LockWord(&engine.info(), &locked), kRn5Ok);
  tap(u"lds");
  for (uint8_t flags : {uint8_t{0}, uint8_t{kSearchPrepared | kSearchCompletions}}) {
    EXPECT_EQ(match(u"worlds", flags).stats, "0000000") << int(flags);
    EXPECT_EQ(match(u"vorlds", flags), Found{}) << "the lock rules out the neighbour";
    EXPECT_EQ(match(u"wrolds", flags), Found{});
    EXPECT_EQ(match(u"orlds", flags), Found{});
    EXPECT_NE(match(u"words", flags), Found{}) << "a slip behind the lock";
  }

  const RN5SymbWord letter = {1, 0, {'w'}};
  RN5ClearAllSymbs(&engine.info());
  tap(u"w");
  ASSERT_EQ(RN5LockWord(&engine.info(), &letter), kRn5Ok);
  tap(u"orlds");
  EXPECT_EQ(match(u"orlds", kSearchPrepared | kSearchCompletions), Found{});
}

}  // namespace
