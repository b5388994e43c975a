// Options, modes and context of the Chinese engine: what each setter changes, and what it makes stale.
#include <gtest/gtest.h>

#include "engine/chinese/sources/trace.h"
#include "engine/chinese/state/context.h"
#include "engine/chinese/system.h"
#include "tests/support/aw_engine.h"
#include "tests/support/cp_typist.h"
#include "tests/support/ldb_builder.h"

namespace {

// The phrases stand one behind the other in units, and segments holds their lengths. A length of 0
// ends the list, unless all places are used.
std::u16string Context(const RN5CPLingInfo* ling) {
  std::u16string text;
  const uint16_t* unit = ling->context.units;
  for (uint32_t i = 0; i < kCpContextSegments && ling->context.segments[i] != 0; ++i) {
    if (i > 0) text += u'|';
    text.append(unit, unit + ling->context.segments[i]);
    unit += ling->context.segments[i];
  }
  return text;
}

// Puts a phrase into the context directly, without typing or choosing it.
void Commit(CpEngine& engine, const std::u16string& text) {
  const std::vector<uint16_t> units(text.begin(), text.end());
  RN5_CP_UpdateContextBuf(engine.ling(), units.data(), static_cast<uint32_t>(units.size()));
}

TEST(CpSystem, NothingWorksBeforeADatabaseIsThere) {
  CpEngine engine;
  RN5CPLingInfo* ling = engine.ling();
  // The module slot points to the change record inside the engine's own record, so both must stay
  // where they are while in use.
  EXPECT_EQ(engine.info().modules[kSlotChinese], &ling->change);
  EXPECT_EQ(RN5CPSetInputMode(ling, kCpPinyin), kRn5NotInitialised);
  EXPECT_EQ(RN5CPClearALM(ling), kRn5NotInitialised);
  EXPECT_EQ(RN5CPSetContext(ling, nullptr, 0), kRn5NotInitialised);
  EXPECT_EQ(RN5CPTraceInit(ling, nullptr), kRn5NotInitialised);
  // This one returns a flag and no status, so without a database the answer is simply no.
  EXPECT_EQ(RN5CPIsMohuPairEnabled(ling, 0), 0);
  EXPECT_EQ(ling->options, 187u);
  EXPECT_EQ(RN5CPSysInit(nullptr, &engine.info(), nullptr), kRn5OutOfRange);
  EXPECT_EQ(RN5CPSysInit(ling, nullptr, nullptr), kRn5OutOfRange);
}

TEST(CpSystem, SettersMakeStaleWhatTheyChange) {
  // kStale means that the dirty mark is set and the list emptied, kListOnly that the list is
  // emptied without the mark.
  enum Effect { kNothing, kStale, kListOnly };
  // A setter that finds its option as wanted does nothing. One whose table is missing reports it
  // and leaves the option off. In double pinyin the partial spelling setter returns kRn5Ok but
  // doesn't touch the option.
  const struct {
    const char* what;
    uint32_t mode;
    RN5Status (*set)(RN5CPLingInfo*);
    RN5Status status;
    uint32_t option;
    bool on;
    Effect effect;
  } cases[] = {
      {"component outside strokes", kCpPinyin, RN5CPClearComponent, kRn5Ok, kCpOptionComponent, false, kNothing},
      {"punctuation", kCpPinyin, RN5CPClearSmartPunct, kRn5Ok, kCpOptionSmartPunct, false, kStale},
      {"already so", kCpPinyin, RN5CPSetSmartPunct, kRn5Ok, kCpOptionSmartPunct, true, kNothing},
      {"language model", kCpPinyin, RN5CPClearALM, kRn5Ok, kCpOptionAlm, false, kStale},
      {"names, without a table", kCpPinyin, RN5CPSetNameInput, kRn5NoTableForOption, kCpOptionNameInput, false,
       kNothing},
      {"common characters, without a table", kCpPinyin, RN5CPSetCommonChar, kRn5NoTableForOption, kCpOptionCommonChar,
       false, kNothing},
      {"partial spelling", kCpPinyin, RN5CPClearPartialSpell, kRn5Ok, kCpOptionPartialSpell, false, kStale},
      {"its own bit in bopomofo", kCpBopomofo, RN5CPSetPartialSpell, kRn5Ok, kCpOptionPartialBopomofo, true, kStale},
      {"never in double pinyin", kCpDoublePinyin, RN5CPClearPartialSpell, kRn5Ok, kCpOptionPartialSpell, true,
       kNothing},
      {"sentences", kCpPinyin, RN5CPClearFullSentence, kRn5Ok, kCpOptionFullSentence, false, kListOnly},
      {"approximation", kCpBopomofo, RN5CPSetSentenceApprox, kRn5Ok, kCpOptionSentenceApprox, true, kListOnly},
      {"sentences in Cangjie", kCpCangjie, RN5CPClearFullSentence, kRn5Ok, kCpOptionFullSentence, false, kNothing},
  };
  // Has the tables of every mode used above, so that no row fails on the change of mode.
  const std::vector<uint8_t> image = SmallCdb().bopomofo().doublePinyin().cangjie(u'好', "VND").bytes();
  for (const auto& test : cases) {
    SCOPED_TRACE(test.what);
    // A new engine for each row, because options would carry over from one to the next.
    CpEngine engine(image);
    RN5CPLingInfo* ling = engine.ling();
    ASSERT_EQ(RN5CPSetInputMode(ling, test.mode), kRn5Ok);
    // Changing the mode leaves marks of its own. They are cleared, and one item is pretended, so
    // that whatever is seen afterwards comes from the setter.
    ling->change.dirty = 0;
    ling->mainList.count = 1;
    EXPECT_EQ(test.set(ling), test.status);
    EXPECT_EQ(HasOption(ling, test.option), test.on);
    EXPECT_EQ(ling->change.dirty != 0, test.effect == kStale);
    EXPECT_EQ(ling->mainList.count == 0, test.effect != kNothing);
  }
}

TEST(CpSystem, OptionsNeedTheirTables) {
  CpEngine engine(SmallCdb().name(u'安', 90).commonCharacters(u"是", u"").bytes());
  EXPECT_TRUE(HasOption(engine.ling(), kCpOptionCommonChar));
  EXPECT_EQ(RN5CPSetNameInput(engine.ling()), kRn5Ok);
  // The same engine now gets a database without either table, and starting it must switch both
  // options off again.
  engine.give(0, SmallCdb().bytes());
  ASSERT_EQ(RN5CPLdbInit(engine.ling(), 225, CpEngine::Read), kRn5Ok);
  EXPECT_FALSE(HasOption(engine.ling(), kCpOptionCommonChar | kCpOptionNameInput));
}

TEST(CpSystem, FuzzyPairsConcernPinyinOnly) {
  CpEngine engine(SmallCdb().bopomofo().bytes());
  RN5CPLingInfo* ling = engine.ling();
  ling->change.dirty = 0;
  // Outside pinyin the pairs are stored, as the questions below show, but the list stays valid. A
  // number past the last pair, such as 20, is answered with 0.
  EXPECT_EQ(RN5CPSetMohuPairs(ling, kCpMohuNL | kCpMohuInIng), kRn5Ok);
  EXPECT_EQ(ling->change.dirty, 0);
  EXPECT_EQ(RN5CPIsMohuPairEnabled(ling, 8), 1);
  EXPECT_EQ(RN5CPIsMohuPairEnabled(ling, 7), 0);
  EXPECT_EQ(RN5CPIsMohuPairEnabled(ling, 20), 0);
  ASSERT_EQ(RN5CPSetInputMode(ling, kCpPinyin), kRn5Ok);
  ling->change.dirty = 0;
  EXPECT_EQ(RN5CPSetMohuPairs(ling, 0), kRn5Ok);
  EXPECT_EQ(ling->change.dirty, 1);
}

TEST(CpSystem, RefusedModeKeepsTheOneBefore) {
  CpEngine engine(SmallCdb().bytes());
  RN5CPLingInfo* ling = engine.ling();
  // Context and history are filled beforehand to show what a refused mode takes with it. The
  // history goes at once; the context stays until a table for the new mode has been found.
  Commit(engine, u"你好");
  ling->history.count = 1;
  for (uint32_t mode : {kCpBopomofo, kCpStroke, kCpCangjie, kCpQuickCangjie}) {
    EXPECT_EQ(RN5CPSetInputMode(ling, mode), kRn5NoTableForMode) << mode;
  }
  EXPECT_EQ(RN5CPSetInputMode(ling, 6), kRn5OutOfRange);
  EXPECT_EQ(ling->inputMode, kCpPinyin);
  EXPECT_EQ(Context(ling), u"你好") << "as long as no table was found";
  EXPECT_EQ(ling->history.count, 0);
  // Double pinyin gets further than the modes above before it is refused, so here the context is
  // lost although the mode stays pinyin.
  EXPECT_EQ(RN5CPSetInputMode(ling, kCpDoublePinyin), kRn5NoTableForMode) << "its syllables are there, its trie isn't";
  EXPECT_EQ(ling->inputMode, kCpPinyin);
  EXPECT_EQ(Context(ling), u"");
}

// The main database could be typed in double pinyin, its category can't.
TEST(CpSystem, ARefusedModeLeavesNoDatabaseSwitched) {
  // Only the main database has the table for double pinyin. It could be switched before the
  // category refuses, and would then read the next pinyin with the wrong table.
  CpTypist typist(SmallCdb().character(u'过', "guo4", 240).doublePinyin().bytes());
  typist.give(300, Cdb().character(u'中', "zhong1", 90).character(u'过', "guo4", 90).category(300).bytes());
  ASSERT_EQ(RN5CPActivateCatDB(typist.ling(), 225, 300), kRn5Ok);
  typist.write(u"zhongguo");
  // The list before the attempt is what the same input must give after it.
  const std::vector<std::u16string> offered = typist.offered();
  EXPECT_EQ(RN5CPSetInputMode(typist.ling(), kCpDoublePinyin), kRn5NoTableForMode);
  typist.write(u"zhongguo");
  EXPECT_EQ(typist.offered(), offered);
  EXPECT_EQ(typist.at(0), u"中国");
}

TEST(CpSystem, ContextHoldsTheLastPhrases) {
  CpEngine engine(SmallCdb().bytes());
  const uint16_t given[] = {u'一', u'二', u'三', u'四', u'五'};
  EXPECT_EQ(RN5CPSetContext(engine.ling(), given, 5), kRn5Ok);
  // A caller's text is cut into single characters, of which the last three are kept.
  EXPECT_EQ(Context(engine.ling()), u"三|四|五");
  // A null text is refused when its length isn't 0.
  EXPECT_EQ(RN5CPSetContext(engine.ling(), nullptr, 2), kRn5OutOfRange);
  // Each step builds on the one before. At most three phrases are kept, so 人 drives out the first
  // 你好. Length counts too: 人, the ten digits and abcd would make 15 units, so 人 goes. A single
  // phrase of 15 units still fits, but one of 16 leaves the context empty.
  const struct {
    std::u16string committed;
    std::u16string context;
  } steps[] = {
      {u"你好", u"你好"},  // in place of what the caller gave
      {u"世界", u"你好|世界"},
      {u"中国", u"你好|世界|中国"},
      {u"人", u"世界|中国|人"},
      {u"0123456789", u"中国|人|0123456789"},
      {u"abcd", u"0123456789|abcd"},  // more would reach the limit
      {u"0123456789abcde", u"0123456789abcde"},
      {u"你", u"你"},
      {u"0123456789abcdef", u""},
  };
  for (const auto& step : steps) {
    Commit(engine, step.committed);
    EXPECT_EQ(Context(engine.ling()), step.context);
  }
}

// Traces are read by an alphabetic engine against a database of spellings that was made with the Chinese one.
TEST(CpSystem, TracesNeedTheMatchingSpellings) {
  const auto spellings = [](uint8_t variant) { return Ldb().language(225, variant).words({"ni", "hao"}).bytes(); };
  CpEngine engine(SmallCdb().version(1, 2, 3, 4).bytes());
  RN5CPLingInfo* ling = engine.ling();
  // The language number carries the variant in its upper byte, here 5, and the language 225 below
  // it.
  AwEngine alpha(spellings(5), 0x500 + 225);
  ASSERT_EQ(alpha.status, kRn5Ok);
  // Success leaves a mark on both sides: the Chinese engine is ready for traces, and the
  // alphabetic one works for it.
  EXPECT_EQ(RN5CPTraceInit(ling, alpha.ling()), kRn5Ok);
  EXPECT_EQ(ling->trace.ready, 1);
  EXPECT_EQ(alpha.cmn().options.tracesForChinese, 1);

  // Only the third number of the version differs from the first database, and that is enough to
  // end the readiness for traces.
  engine.give(0, SmallCdb().version(1, 2, 4, 4).bytes());
  EXPECT_EQ(RN5CPLdbInit(ling, 225, CpEngine::Read), kRn5Ok) << "keys work all the same";
  EXPECT_EQ(ling->trace.ready, 0);

  // Without an alphabetic engine the call undoes the connection and is a success, once a database
  // is there.
  EXPECT_EQ(RN5CPTraceInit(ling, nullptr), kRn5Ok);
  EXPECT_EQ(alpha.cmn().options.tracesForChinese, 0);
  AwEngine without;
  without.ling()->ldbReadData = nullptr;
  EXPECT_EQ(RN5CPTraceInit(ling, without.ling()), kRn5OutOfRange);
}

TEST(CpSystem, CallersLearnTheRecordsSize) {
  uint8_t types[14] = {};
  uint16_t symbol = 0;
  uint32_t info = 0;
  RN5CompileSizes sizes;
  for (uint32_t i = 0; i < 14; ++i) sizes.types[i] = &types[i];
  sizes.symbolRecord = &symbol;
  sizes.wordSymbInfo = &info;
  uint32_t ling = 1;
  // Only one bit is looked at, since the sizes of 0 for the types are reported as well. The call
  // writes the right sizes through the pointers, so the second one finds nothing to report.
  EXPECT_NE(RN5CPCheckCompileParameters(sizes, &ling) & kCheckRecordSize, 0u);
  EXPECT_EQ(ling, sizeof(RN5CPLingInfo));
  EXPECT_EQ(RN5CPCheckCompileParameters(sizes, &ling), 0u);
  EXPECT_EQ(RN5CPCheckCompileParameters(sizes, nullptr), kCheckFailed);
}

}  // namespace
