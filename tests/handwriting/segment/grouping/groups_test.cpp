// Which strokes of a line are surely one character.
#include "handwriting/segment/grouping/groups.h"

#include <gtest/gtest.h>

#include "tests/support/hwr_image.h"
#include "tests/support/text_line.h"

namespace {

// How many strokes each group has.
std::vector<int> GroupSizes(uint16_t language, Ink ink, uint16_t olMode = 0) {
  HwrEngine engine(1965328);
  // A model of nothing but zeros, in just the size that this language and mode ask for; another
  // size could make the load fail.
  const std::vector<uint8_t> model(GmmSizeOf(language, olMode).bytes());
  EXPECT_EQ(engine.load(HwrImage(language, 44).section(9, model).bytes(), {}, olMode), 0);
  HwrSetRect(1000, 1000, 100, engine.block());
  TextLine text(static_cast<HwrEngineState*>(engine.block()), ink.end());
  EXPECT_EQ(hcrPreSegmentChnKorJap(&text.line, language), 0);
  std::vector<int> sizes;
  for (int i = 0; i < text.groups().groupCount; ++i) sizes.push_back(text.groups().groups[i].strokeCount);
  // One record behind the last group must begin where the strokes end. With it, the groups are
  // known to cover the line to its last stroke.
  EXPECT_EQ(text.groups().groups[sizes.size()].firstStroke, text.line.primCount);
  return sizes;
}

// 王 and 十, and a full stop.
Ink King(int left) {
  // Three bars and an upright: four strokes, 80 wide.
  Ink ink;
  for (int y : {100, 140, 180}) ink.line(left, y, left + 80, y).up();
  return ink.line(left + 40, 100, left + 40, 180).up();
}
Ink Cross(int left) { return Ink().line(left, 140, left + 80, 140).up().line(left + 40, 100, left + 40, 180).up(); }

TEST(Groups, JoinWhatIsOneCharacter) {
  Ink line = King(40);
  // The characters reach from 40 to 120, 180 to 260 and 320 to 400, with 60 between them. Their 4
  // + 2 + 4 strokes are the ten single groups that language 3 gets.
  line.add(Cross(180)).add(King(320));
  const std::vector<int> characters{4, 2, 4};
  for (uint16_t language : {0, 84, 1}) EXPECT_EQ(GroupSizes(language, line), characters) << language;
  EXPECT_EQ(GroupSizes(3, line), std::vector<int>(10, 1)) << "letters are joined later";
  EXPECT_EQ(GroupSizes(0, Ink().point(20, 20).up()), std::vector<int>({1}));

  Ink stop = King(40);
  stop.arc(160, 176, 6, 0, 360, 3).up();
  EXPECT_EQ(GroupSizes(0, stop), std::vector<int>({4, 1})) << "a full stop stands alone";
}

// ツ, written with its long stroke far below, after bars.
TEST(Groups, SmallJapaneseStrokesSideBySideStayApart) {
  // Three tall bars, two short strokes and the long one: six strokes, and none may be joined with
  // another.
  Ink line;
  for (int x : {100, 200, 300}) line.line(x, 100, x, 180).up();
  for (int x : {400, 412}) line.line(x, 100, x + 4, 104, 2).up();
  line.line(440, 160, 380, 230).up();
  EXPECT_EQ(GroupSizes(83, line), std::vector<int>(6, 1));
}

TEST(Groups, TheNextCharacterBeginsWhereThePenComesBack) {
  Ink over = King(40);
  // Both characters lie at the same place, so no gap tells where the second begins.
  over.add(Cross(40));
  const std::vector<int> sizes = GroupSizes(0, over, 1);
  int strokes = 0;
  // Adds up the sizes and looks for a group that ends after the fourth stroke. Sizes of 1, 3, 2
  // would do, since 1 + 3 = 4; a single group of 6 steps over the border and fails.
  EXPECT_NE(std::find_if(sizes.begin(), sizes.end(), [&](int size) { return (strokes += size) == 4; }), sizes.end());
}

TEST(Groups, ALanguageWithoutRulesIsRefused) {
  HwrEngine engine(1965328);
  engine.load(HwrImage(0).bytes());
  Ink ink = Cross(40);
  TextLine text(static_cast<HwrEngineState*>(engine.block()), ink.end());
  EXPECT_EQ(hcrPreSegmentChnKorJap(&text.line, 5), kPreSegFailed);
}

}  // namespace
