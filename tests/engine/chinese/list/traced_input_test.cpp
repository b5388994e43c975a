/*
 * Finger traces are drawn over a phone key layout and checked for the candidates, spellings and
 * prefixes that come of them. The fixture joins a small Chinese database with a database of
 * spellings, and both have to be bound before a trace can be read. A word then goes from the
 * finger, which turns it into a trace, to the tracer, which makes a list of it that the tests ask
 * by index. The last tests do without the fixture: one offers spellings that are refused, the
 * other sets up a Bopomofo engine and its keys by hand.
 */
#include "engine/chinese/list/traced_input.h"

#include <gtest/gtest.h>

#include "engine/core/input/key_input.h"
#include "tests/support/chinese_tracing.h"
#include "tests/support/ldb_builder.h"

namespace {

// Syllables are joined without a blank and each begins with a capital, so "NiHao" stands for a
// whole phrase beside its parts "Ni" and "Hao".
std::vector<uint8_t> Spellings() {
  return Ldb().language(225, 5).words({"Hao", "Ni", "NiHao", "ShiJie", "Shi"}).bytes();
}

class TracedInput : public testing::Test {
 protected:
  // An ASSERT can't be used in a constructor, because it returns from the function; a failed bind
  // is noted here and the test body still runs.
  TracedInput() : tracer(SmallCdb().bytes(), Spellings()) { EXPECT_EQ(tracer.bound, kRn5Ok); }

  ChineseTracer tracer;
  Finger finger{PhoneKeys(), 0.1, 1};
};

std::string Latin(const RN5CPExternalSpell& spell) { return std::string(spell.symbols, spell.symbols + spell.count); }

TEST_F(TracedInput, BecomesPhrasesOfItsSpelling) {
  ASSERT_EQ(tracer.draw(finger.draw("nihao")), kRn5Ok);
  EXPECT_EQ(tracer.at(0), u"你好");
  EXPECT_EQ(tracer.spelling(), "NiHao");
  ASSERT_GT(RN5CPGetPrefixCount(tracer.ling()), 0u);
  RN5CPExternalSpell prefix = {};
  ASSERT_EQ(RN5CPGetPrefix(tracer.ling(), 0, &prefix), kRn5Ok);
  // Kept as a string, since prefix is filled again below.
  const std::string first = Latin(prefix);
  ASSERT_EQ(RN5CPSetActivePrefix(tracer.ling(), 0), kRn5Ok);
  EXPECT_NE(tracer.at(0), u"");
  EXPECT_EQ(tracer.spelling().substr(0, first.size()), first);
  ASSERT_EQ(RN5CPGetPrefix(tracer.ling(), 0, &prefix), kRn5Ok);  // choosing one doesn't number them anew
  EXPECT_EQ(Latin(prefix), first);
  EXPECT_EQ(RN5CPGetPrefix(tracer.ling(), 99, &prefix), kRn5IndexPastEnd);
  EXPECT_EQ(RN5CPClearActivePrefix(tracer.ling()), kRn5Ok);
  EXPECT_EQ(tracer.at(0), u"你好");
}

TEST_F(TracedInput, OffersOnlySyllablesThatHavePhrases) {
  ASSERT_EQ(tracer.draw(finger.draw("nihao")), kRn5Ok);
  const uint32_t count = RN5CPGetPrefixCount(tracer.ling());
  // The count may be read once before the loop, because choosing a prefix leaves the numbers as
  // they are. Each choice replaces the one before it without a clear between them.
  for (uint32_t i = 0; i < count; ++i) {
    RN5CPExternalSpell prefix = {};
    EXPECT_EQ(RN5CPGetPrefix(tracer.ling(), i, &prefix), kRn5Ok);
    EXPECT_EQ(RN5CPSetActivePrefix(tracer.ling(), i), kRn5Ok);
    EXPECT_NE(tracer.at(0), u"") << Latin(prefix);
  }
}

TEST_F(TracedInput, GoesOnWithTypedLetters) {
  tracer.draw(finger.draw("ni"));
  EXPECT_EQ(tracer.press(u"hao"), kRn5Ok);
  // Two symbols from the trace and three from the keys.
  EXPECT_EQ(tracer.info().count, 5);
  EXPECT_EQ(tracer.at(0), u"你好");
  EXPECT_EQ(tracer.spelling(), "NiHao");
}

TEST_F(TracedInput, NeedsOneTraceAtItsStart) {
  tracer.draw(finger.draw("ni"));
  // Works as an if with a variable of its own: the body ends the condition, so it runs once at
  // most.
  for (RN5SymbRecord* last = &tracer.info().symbols[tracer.info().count - 1]; last->trace == 1;) last->trace = 2;
  RN5AddExplicitSymb(&tracer.info(), 'a', 0, kShiftNone, kAcceptDefault);
  EXPECT_EQ(RN5_CP_HandleTapAfterTrace(tracer.ling()), kRn5InputNotBuildable);
}

TEST(TracedInputSetUp, WithoutItsDatabaseTracesAreRefusedAndKeysWork) {
  for (std::vector<uint8_t> spellings : {std::vector<uint8_t>{}, Ldb().language(225, 5).words({"Ni"}).bytes()}) {
    if (!spellings.empty()) {
      spellings[53] = 9;  // made for another version
      spellings = Ldb::sealed(std::move(spellings));
    }
    ChineseTracer tracer(SmallCdb().bytes(), spellings);
    EXPECT_NE(tracer.bound, kRn5Ok);
    EXPECT_EQ(tracer.draw(Finger(PhoneKeys(), 0, 1).draw("nihao")), kRn5InputNotBuildable);
    // Keys need nothing from the spellings, so the failed bind doesn't touch them.
    ASSERT_EQ(tracer.write(u"nihao"), kRn5Ok);
    EXPECT_EQ(tracer.at(0), u"你好");
  }
}

// Bopomofo letters that begin a syllable have forms of their own in spellings, and none on the keys.
TEST(TracedInputSetUp, BopomofoIsDrawnToo) {
  CpEngine engine(SmallCdb(224).bopomofo().bytes(), 224);
  ASSERT_EQ(engine.ling()->inputMode, kCpBopomofo);
  // The loader below captures nothing, so that it can be passed as a plain function; it reaches
  // the spellings only because they are static. The assignment that follows fills them again at
  // each run, which an initialiser would not.
  static std::vector<uint8_t> spellings;
  spellings = Ldb()
                  .language(224, 6)
                  .word(u"\xF20B\x3127")
                  .word(u"\xF20B\x3127\xF20F\x3120")
                  .word(u"\xF215\xF227\xF20F\x3120")
                  .bytes();
  RN5AWLingInfo alpha = {};
  const auto common = std::make_unique<RN5AWLingCmnInfo>();
  ASSERT_EQ(RN5AWSysInit(&alpha, common.get(), &engine.info(), 1, 32, nullptr), kRn5Ok);
  RN5AWLdbInit(&alpha, [](RN5AWLingInfo*, const uint8_t** image, uint32_t* size) -> uint32_t {
    *image = spellings.data();
    *size = static_cast<uint32_t>(spellings.size());
    return kRn5Ok;
  });
  ASSERT_EQ(RN5CPTraceInit(engine.ling(), &alpha), kRn5Ok);
  const auto load = [](RN5KDBInfo* kdb, uint32_t, uint16_t) {
    RN5Status status = RN5KDB_Load_SetProperties(kdb, 0, 0, 4, 14, 1000, 300, 1);
    const char16_t letters[] = u"\x310B\x3115\x3127\x3106\x310F\x3107\x3120\x3108";
    for (uint16_t i = 0; i < 8 && status == kRn5Ok; ++i) {
      // Whole-number division comes first, so keys 4 and 5 share the column at 500. Even numbers
      // lie in the upper row, odd ones below.
      const uint16_t left = static_cast<uint16_t>(i / 2 * 250), top = i % 2 == 0 ? 0 : 150;
      const uint16_t letter = letters[i];
      status = RN5KDB_Load_AddKey(kdb, kNoKey, kTypeRegional, left, top, left + 249, top + 149, 1, &letter);
    }
    return status;
  };
  const auto kdb = std::make_unique<RN5KDBInfo>();
  ASSERT_EQ(RN5KDB_Init(kdb.get(), &engine.info(), 3588, 0, 0, 0, load, nullptr, nullptr), kRn5Ok);
  // The trace begins at height 130, inside the upper key ㄋ but close to ㄕ, which starts at 150.
  // Both are therefore possible beginnings, while the other points lie in the middle of ㄧ, ㄏ and
  // ㄠ.
  ASSERT_EQ(DrawOn(kdb.get(), {{125, 130}, {375, 75}, {625, 75}, {875, 75}}), kRn5Ok);
  ASSERT_EQ(RN5CPBuildSelectionList(engine.ling(), nullptr), kRn5Ok);
  RN5CPPhrase phrase = {};
  ASSERT_EQ(RN5CPGetPhrase(engine.ling(), 0, &phrase, nullptr, nullptr), kRn5Ok);
  EXPECT_EQ(std::u16string(phrase.chars, phrase.chars + phrase.count), u"你好");
  EXPECT_EQ(RN5CPGetPrefixCount(engine.ling()), 2u) << "a letter alone may be a syllable: ㄕ";
}

}  // namespace
