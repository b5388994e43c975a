// How the runs of a line are chained, with scores and readings made by hand.
#include "handwriting/segment/paths/builder.h"

#include <gtest/gtest.h>

#include "handwriting/ground/char_pairs.h"
#include "tests/support/char_pairs.h"
#include "tests/support/cut_line.h"

namespace {

const std::vector<std::pair<int, int>> kThree = {{40, 110}, {130, 200}, {220, 290}};

TEST(Paths, TheBestCutComesFirst) {
  for (uint16_t language : {0, 1, 3, 83, 84}) {
    CutLine apart(language, kThree), joined(language, kThree);
    apart.run(0, 0, 3000, u"大小").run(1, 1, 3000, u"王玉").run(2, 2, 3000, u"山出").run(0, 1, -2000, u"奸");
    joined.run(0, 0, -3000, u"木").run(1, 1, -3000, u"目").run(0, 1, 6000, u"相想").run(2, 2, 3000, u"山出");
    ASSERT_EQ(CreateMultiPath(&apart.line()), 0);
    ASSERT_EQ(CreateMultiPath(&joined.line()), 0);
    EXPECT_EQ(apart.textOf(0), u"大王山") << language;
    EXPECT_EQ(joined.textOf(0), u"相山") << language;
    EXPECT_GT(joined.line().pathCount, 1);
    EXPECT_EQ(joined.line().paths[0].groupCount, 3);
  }
}

TEST(Paths, ReadingsOfThePartsCorrectTheScore) {
  // 木 and 目 side by side: their scores are even, but together they are read as 相.
  CutLine line(0, {{40, 75}, {80, 115}});
  line.run(0, 0, 1000, u"木").run(1, 1, 1000, u"目").run(0, 1, 1000, u"相湘");
  CreateMultiPath(&line.line());
  EXPECT_EQ(line.line().candScores[1], 1000 + 3000);
  EXPECT_EQ(line.textOf(0), u"相");
}

// More ways to cut it than are followed at a time.
TEST(Paths, TheBestCutOutlivesAllOthers) {
  constexpr int kGroups = 12;
  std::vector<std::pair<int, int>> groups;
  for (int i = 0; i < kGroups; ++i) groups.push_back({40 + 40 * i, 70 + 40 * i});
  for (uint16_t language : {0, 1, 3, 83, 84}) {
    CutLine line(language, groups);
    for (int i = 0; i < kGroups; ++i) {
      line.run(i, i, 6000, u"日月");
      for (int last = i + 1; last < std::min(i + 4, kGroups); ++last) line.run(i, last, -5000, u"朋明");
    }
    ASSERT_EQ(CreateMultiPath(&line.line()), 0);
    EXPECT_EQ(line.textOf(0), std::u16string(kGroups, u'日')) << language;
  }
}

TEST(Paths, CharactersStandTogetherInTheirOrder) {
  const std::vector<uint8_t> pairs = CharPairs(6000).pair(u'中', u'国', 100).bytes();
  CutLine line(0, kThree);
  hcrSegLoadLm({pairs.data(), pairs.size()}, CharLmOf(&line.state()));
  line.run(0, 0, 1000, u"中").run(1, 2, 1000, u"国").run(0, 1, 1000, u"国").run(2, 2, 1000, u"中");
  ASSERT_EQ(CreateMultiPath(&line.line()), 0);
  EXPECT_EQ(line.textOf(0), u"中国");
}

TEST(Paths, LongLinesKeepWithinTheRecords) {
  // 40 characters don't fit a path. The last character may grow, but not without end.
  std::vector<std::pair<int, int>> groups;
  for (int i = 0; i < 40; ++i) groups.push_back({40 + 40 * i, 70 + 40 * i});
  CutLine line(0, groups);
  for (int i = 0; i < 40; ++i) line.run(i, i, 3000, u"日");
  ASSERT_EQ(CreateMultiPath(&line.line()), 0);
  EXPECT_LE(line.line().pathCount, kLinePaths - 1);
  for (int p = 0; p < line.line().pathCount; ++p) EXPECT_LE(line.line().paths[p].segCount, kMaxPathSegs);
}

TEST(Paths, TheCallerCanStop) {
  CutLine line(0, kThree);
  line.state().stopFlag = 1;
  EXPECT_EQ(CreateMultiPath(&line.line()), kHwrStopped);
}

}  // namespace
