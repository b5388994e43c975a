// A missing space is offered.
#include <gtest/gtest.h>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/search/space_segmentation.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/ngram_model.h"

namespace {

// The one candidate for the input; empty when there is none.
std::u16string Offered(AwEngine& engine) {
  _RN5AWSelLstClear(engine.ling());
  engine.cmn().build.maxCompletionLength = kAwMaxWord;
  _RN5AWSpaceSegmentCandidates(engine.ling(), 1, 1);
  const RN5AWSelList& list = *engine.cmn().selList;
  if (list.count == 0) return {};
  EXPECT_EQ(list.count, 1u);
  EXPECT_EQ(list.records[0].complLen, 0);
  return std::u16string(list.records[0].symbols, list.records[0].symbols + list.records[0].wordLen);
}

void Tap(AwEngine& engine, const std::u16string& typed, uint32_t inputKind = kInputRegional) {
  RN5ClearAllSymbs(&engine.info());
  engine.type(typed);
  for (uint32_t i = 0; i < typed.size(); ++i) engine.info().symbols[i].inputKind = inputKind;
}
std::u16string Offered(AwEngine& engine, const std::u16string& typed, uint32_t inputKind = kInputRegional) {
  Tap(engine, typed, inputKind);
  return Offered(engine);
}

// A key that may also have meant others.
void AddAlternatives(RN5SymbRecord& key, const std::u16string& others) {
  for (char16_t other : others) {
    RN5SymbAlt& alternative = key.alternatives[key.alternativeCount++];
    alternative = key.alternatives[0];
    alternative.lower[0] = alternative.upper[0] = other;
  }
}

TEST(SpaceSegmentation, OffersTheLikeliestTwoWords) {
  AwEngine engine(Ldb().words({"the", "there", "a", "rest", "st", "than", "i", "e", "cat", "acat"}).bytes());
  engine.cmn().build.correctionFilter = 1;
  for (int time = 0; time < 2; ++time) {  // the second time from the cache
    EXPECT_EQ(Offered(engine, u"therest"), u"the rest");
    EXPECT_EQ(Offered(engine, u"acat"), u"a cat");
    EXPECT_EQ(Offered(engine, u"ethe"), u"") << "not a word of one letter";
    EXPECT_EQ(Offered(engine, u"thxrest"), u"");
    EXPECT_EQ(Offered(engine, u"th"), u"");
  }
  EXPECT_EQ(Offered(engine, u"therest", kInputExplicit), u"") << "keys that were meant";

  RN5ClearAllSymbs(&engine.info());
  RN5AWClearSpaceSegmentation(engine.ling());
  EXPECT_EQ(Offered(engine, u"therest"), u"");
}

TEST(SpaceSegmentation, TakesAKeyBesideTheSpaceBarForIt) {
  AwEngine engine(Ldb().words({"the", "cat"}).bytes());
  engine.give(12, Ldb().words({"le", "chat"}).language(12).bytes());
  ASSERT_EQ(RN5AWLdbSetLanguage(engine.ling(), 9, 12), kRn5Ok);
  engine.cmn().build.correctionFilter = 1;
  Tap(engine, u"thebcat");
  AddAlternatives(engine.info().symbols[3], u" ");
  EXPECT_EQ(Offered(engine), u"the cat");
  Tap(engine, u"lebchat");
  AddAlternatives(engine.info().symbols[2], u" ");
  engine.info().secondaryActive = 1;
  EXPECT_EQ(Offered(engine), u"le chat") << "in the second language, too";
}

// The search for second words stops at ten.
TEST(SpaceSegmentation, KnowsTheTypedWordBehindMoreFrequentOnes) {
  const std::u16string neighbours = u"abcdefghij";
  constexpr uint32_t kTyped = 11;
  Ldb ldb = Ldb().words({"the"});
  for (char16_t first : neighbours) ldb.word(std::u16string{first, u't'});
  ldb.word("st").module(5, [](uint32_t at) {
    return NgramModel(at, kTyped + 1, {{{{u"the"}, 255, {{kTyped, 255}}}}});
  });
  AwEngine engine(ldb.bytes());
  ASSERT_EQ(engine.status, kRn5Ok);
  engine.cmn().build.correctionFilter = 1;
  Tap(engine, u"thest");
  AddAlternatives(engine.info().symbols[3], neighbours);
  EXPECT_EQ(Offered(engine), u"the st");
}

}  // namespace
