// A missing space is offered.
#include <gtest/gtest.h>

#include "engine/alpha/sel_list.h"
#include "engine/alpha/space_segmentation.h"
#include "tests/support/aw_engine.h"
#include "tests/support/ldb_builder.h"

namespace {

// The one candidate for a tapped input; empty when there is none.
std::u16string Offered(AwEngine& engine, const std::u16string& typed, uint32_t inputKind = kInputRegional) {
  RN5ClearAllSymbs(&engine.info());
  engine.type(typed);
  for (uint32_t i = 0; i < typed.size(); ++i) engine.info().symbols[i].inputKind = inputKind;
  _RN5AWSelLstClear(engine.ling());
  engine.cmn().build.maxCompletionLength = kAwMaxWord;
  _RN5AWSpaceSegmentCandidates(engine.ling(), 1, 1);
  const RN5AWSelList& list = *engine.cmn().selList;
  if (list.count == 0) return {};
  EXPECT_EQ(list.count, 1u);
  EXPECT_EQ(list.records[0].complLen, 0);
  return std::u16string(list.records[0].symbols, list.records[0].symbols + list.records[0].wordLen);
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

  // The key between the words may have been the space bar.
  RN5ClearAllSymbs(&engine.info());
  engine.type(u"thebcat");
  for (uint32_t i = 0; i < 7; ++i) engine.info().symbols[i].inputKind = kInputRegional;
  RN5SymbRecord& key = engine.info().symbols[3];
  key.alternatives[1] = key.alternatives[0];
  key.alternatives[1].lower[0] = key.alternatives[1].upper[0] = ' ';
  key.alternativeCount = 2;
  _RN5AWSelLstClear(engine.ling());
  _RN5AWSpaceSegmentCandidates(engine.ling(), 1, 1);
  ASSERT_EQ(engine.cmn().selList->count, 1u);
  const RN5AWCandWord& word = engine.cmn().selList->records[0];
  EXPECT_EQ(std::u16string(word.symbols, word.symbols + word.wordLen), u"the cat");

  RN5ClearAllSymbs(&engine.info());
  RN5AWClearSpaceSegmentation(engine.ling());
  EXPECT_EQ(Offered(engine, u"therest"), u"");
}

}  // namespace
