// Starting an alphabetic engine, its options and languages.
#include <gtest/gtest.h>

#include "engine/alpha/choice/spacing.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"

namespace {

Ldb Words(uint8_t language = 9) { return Ldb().words({"the", "to", "i"}).language(language); }

TEST(AlphaEngine, StartsOnTwoRecordsAndABuffer) {
  AwEngine engine(Words().bytes());
  auto other = std::make_unique<RN5AWLingCmnInfo>();
  RN5AWLingInfo head{};
  other->initMarker = 0;
  EXPECT_EQ(RN5AWSysInit(nullptr, other.get(), &engine.info(), 0, 32, nullptr), kRn5NullArgument);
  EXPECT_EQ(RN5AWSysInit(&head, other.get(), nullptr, 0, 32, nullptr), kRn5NullArgument);
  EXPECT_EQ(RN5AWSysInit(&head, other.get(), &engine.info(), 0, 15, nullptr), kRn5IndexPastEnd);
  EXPECT_EQ(RN5AWSysInit(&head, other.get(), &engine.info(), 0, 33, nullptr), kRn5IndexPastEnd);
  EXPECT_EQ(RN5AWSetDBStems(&head), kRn5NotInitialised);
  EXPECT_EQ(RN5AWSysInit(&head, other.get(), &engine.info(), 0, 16, nullptr), kRn5Ok);

  auto third = std::make_unique<RN5AWLingCmnInfo>();
  RN5AWLingInfo thirdHead{};
  third->initMarker = 0;
  EXPECT_EQ(RN5AWSysInit(&thirdHead, third.get(), &engine.info(), 0, 16, nullptr), kRn5Failed);
}

TEST(AlphaEngine, KeepsItsOptionsUnlessTold) {
  AwEngine engine(Words().bytes());
  ASSERT_EQ(RN5AWSetWordCompletionPoint(engine.ling(), 7), kRn5Ok);
  // Neither buffer nor list size are looked at when there is nothing to set up.
  ASSERT_EQ(RN5AWSysInit(engine.ling(), &engine.cmn(), nullptr, 0, 0, &engine), kRn5Ok);
  EXPECT_EQ(engine.cmn().options.wordCompletionPoint, 7);
  EXPECT_EQ(engine.cmn().primaryLanguage, 0x109u);
  EXPECT_EQ(engine.cmn().selListSize, 32u);
  EXPECT_EQ(RN5AWSys_LDB_OK(engine.ling()), 0u) << "the callbacks are gone";
  RN5AWLdbInit(engine.ling(), AwEngine::Read);
  EXPECT_EQ(RN5AWSys_LDB_OK(engine.ling()), 1u);
  ASSERT_EQ(RN5AWSysInit(engine.ling(), &engine.cmn(), &engine.info(), 1, 20, &engine), kRn5Ok);
  EXPECT_EQ(engine.cmn().options.wordCompletionPoint, 4);
  EXPECT_EQ(engine.cmn().primaryLanguage, 0u);
}

TEST(AlphaOptions, CheckTheirRange) {
  AwEngine engine;
  RN5AWLingInfo* ling = engine.ling();
  const uint16_t marks[17] = {'.', 0, '?'};
  RN5AWApplicationContext context{};
  context.count = 1;
  const struct {
    const char* call;
    uint32_t status, expected;
  } kCases[] = {
      {"completion point 0", RN5AWSetWordCompletionPoint(ling, 0), 27},
      {"stems point 65", RN5AWSetWordStemsPoint(ling, 65), 27},
      {"correction 4", RN5AWSetSpellCorrectionMode(ling, 4, 0), 27},
      {"a flag without correction", RN5AWSetSpellCorrectionMode(ling, 0, 1), 42},
      {"a flag with correction", RN5AWSetSpellCorrectionMode(ling, 1, 1), 0},
      {"filter 1", RN5AWSetSpellCorrectionSearchFilter(ling, 1), 27},
      {"filter 2", RN5AWSetSpellCorrectionSearchFilter(ling, 2), 0},
      {"trace filter 4", RN5AWSetSpellCorrectionTraceSearchFilter(ling, 4), 27},
      {"reorder 6", RN5AWSetUDBDelayedReorder(ling, 0, 6), 27},
      {"exact word 4", RN5AWSetExactInList(ling, 4), 27},
      {"17 marks", RN5AWSetCustomTermPuncts(ling, marks, 17), 26},
      {"a zero mark", RN5AWSetCustomTermPuncts(ling, marks, 3), 27},
      {"one mark", RN5AWSetCustomTermPuncts(ling, marks, 1), 0},
      {"no substitutions", RN5AWSetUserDefinedAutoSubstitution(ling), 38},
      {"an empty entry", RN5AWSetApplicationContext(ling, &context), 7},
      {"a record that was never started", RN5AWSetDBStems(std::make_unique<RN5AWLingInfo>().get()), 2},
  };
  for (const auto& c : kCases) EXPECT_EQ(c.status, c.expected) << c.call;
}

TEST(AlphaOptions, AreFixedWhileAListStandsForTheInput) {
  AwEngine engine(Words().bytes());
  engine.type(u"the");
  engine.info().listBuilt = 1;
  engine.cmn().change = {};
  EXPECT_EQ(RN5AWSetDBStems(engine.ling()), kRn5ListBuilt);
  EXPECT_EQ(engine.cmn().options.dbStems, 0);
  EXPECT_EQ(engine.cmn().change.dirty, 0);
  engine.type(u"n");
  EXPECT_EQ(RN5AWSetDBStems(engine.ling()), kRn5Ok) << "no list stands for the changed input";
  RN5AWClearDBStems(engine.ling());

  RN5ClearAllSymbs(&engine.info());
  engine.info().listBuilt = 1;
  engine.cmn().change = {};
  EXPECT_EQ(RN5AWClearDBStems(engine.ling()), kRn5Ok);
  EXPECT_EQ(engine.cmn().change.dirty, 0) << "nothing changed";
  EXPECT_EQ(RN5AWSetDBStems(engine.ling()), kRn5Ok);
  EXPECT_EQ(engine.cmn().change.dirty, 1);
  EXPECT_EQ(engine.cmn().change.changed, 1);
  EXPECT_EQ(engine.info().listBuilt, 0);
}

TEST(AlphaLanguages, AreAPrimaryAndPerhapsASecondaryOne) {
  AwEngine engine;
  RN5AWLingInfo* ling = engine.ling();
  engine.give(9, Words().bytes());
  engine.give(12, Words(12).bytes());
  uint32_t primary = 0;
  uint32_t secondary = 0;
  EXPECT_EQ(RN5AWLdbSetLanguage(ling, 0, 9), kRn5SecondaryWithoutPrimary);
  EXPECT_EQ(RN5AWLdbSetLanguage(ling, 9, 9), kRn5SameLanguageTwice);
  EXPECT_EQ(RN5AWLdbSetLanguage(ling, 196, 0), kRn5LanguageNotServed);
  EXPECT_EQ(RN5AWLdbSetLanguage(ling, 9, 12), kRn5Ok);
  EXPECT_EQ(RN5AWLdbGetLanguage(ling, &primary, nullptr), kRn5NullArgument);
  EXPECT_EQ(RN5AWLdbGetLanguage(ling, &primary, &secondary), kRn5Ok);
  EXPECT_EQ(primary, 0x109u);
  EXPECT_EQ(secondary, 0x10Cu);
  EXPECT_EQ(engine.info().locale, 9u);

  // Words come from the secondary language while the buffer asks for it and the engine may switch.
  uint32_t active = 0;
  engine.info().secondaryActive = 1;
  EXPECT_EQ(RN5AWLdbGetActiveLanguage(ling, &active), kRn5Ok);
  EXPECT_EQ(active, 0x10Cu);
  RN5AWClearActiveLanguageSwitch(ling);
  EXPECT_EQ(RN5AWLdbGetActiveLanguage(ling, &active), kRn5Ok);
  EXPECT_EQ(active, 0x109u);

  EXPECT_EQ(RN5AWLdbSetLanguage(ling, 7, 9), AwEngine::kNoImage);
  EXPECT_EQ(RN5AWLdbGetLanguage(ling, &primary, &secondary), kRn5Ok);
  EXPECT_EQ(secondary, 0x109u) << "the secondary language stays when the primary one fails";
}

TEST(Spacing, FollowsLanguageAndContext) {
  const struct {
    uint32_t language;
    const char16_t *previous, *word;
    uint32_t removed;
  } kCases[] = {
      {9, u"", u",", 1},       {9, u"", u"?", 1},      {12, u"", u"?", 0},    {12, u"", u",", 1},
      {9, u"", u"the", 0},     {9, u"", u"(", 0},      {9, u"", u"...", 1},   {9, u"", u". ", 1},
      {9, u"", u" ! ", 1},     {9, u"", u"a ", 0},     {45, u"1/2", u"a", 1}, {45, u"1/", u"a", 0},
      {45, u"bat", u"n", 0},   {12, u"l'", u"ami", 1}, {12, u"L'", u"a", 1},  {9, u"l'", u"ami", 0},
      {16, u"un'", u"ora", 1}, {12, u"le", u"ami", 0},
  };
  AwEngine engine;
  RN5AWSelList& list = *engine.cmn().selList;
  list.count = 1;
  for (const auto& c : kCases) {
    const std::u16string word(c.word), previous(c.previous);
    engine.cmn().primaryLanguage = c.language;
    list.records[0].wordLen = static_cast<uint16_t>(word.size());
    std::copy(word.begin(), word.end(), list.records[0].symbols);
    engine.cmn().context.words[0].length = static_cast<uint16_t>(previous.size());
    std::copy(previous.begin(), previous.end(), engine.cmn().context.words[0].symbols);
    EXPECT_EQ(RN5AWShouldRemoveSpaceBeforeWord(engine.ling(), 0), c.removed)
        << c.language << " " << testing::PrintToString(previous + u"|" + word);
  }
  EXPECT_EQ(RN5AWShouldRemoveSpaceBeforeWord(engine.ling(), 1), 0u);
  engine.cmn().change.dirty = 1;
  EXPECT_EQ(RN5AWShouldRemoveSpaceBeforeWord(engine.ling(), 0), 0u);
}

}  // namespace
