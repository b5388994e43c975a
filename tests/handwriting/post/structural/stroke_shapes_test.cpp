// Where characters lie in a line, and the shapes of strokes.
#include "handwriting/post/structural/stroke_shapes.h"

#include <gtest/gtest.h>

#include "tests/support/post_unit.h"

namespace {

// Tests add characters to `unit_` and then call Open, which measures the strokes and the line.
// Open has to come after the last character, because what is added later isn't in its boxes. Each
// test gets a new fixture, so `x_` starts at 0 again.
class Shapes : public testing::Test {
 protected:
  // A character as a single upright stroke of the given height.
  void add(int top, int bottom, const std::u16string& codes) {
    x_ += 100;
    unit_.character(Ink().line(x_, top, x_ + 10, bottom).up(), codes);
  }
  // The result points into `from`, which must outlive it. The box and ink pointers are set first
  // because FillStrokeBoxes works through them.
  static StruUnit Open(PostUnit& from) {
    StruUnit unit;
    unit.input = &from.input();
    unit.boxes = AreaOf<HcrStrokeBox>(&from.state(), kAreaStrokeBoxes);
    unit.ink = from.input().primPoints;
    unit.inkLength = from.input().primPointCount;
    FillStrokeBoxes(&unit, from.input().prims, from.input().primCount);
    ParaCal(&unit, 0);
    return unit;
  }

  PostUnit unit_{3};
  int x_ = 0;
};

TEST_F(Shapes, TheBandOfSmallLetters) {
  add(10, 50, u"x");
  add(20, 60, u"o");
  add(22, 62, u"x");
  add(0, 70, u"oO");  // may be a capital
  const StruUnit unit = Open(unit_);
  EXPECT_EQ(unit.extentTop, 0);
  EXPECT_EQ(unit.extentBottom, 70);
  // The o from 20 to 60 and the x from 22 to 62 count; the last character doesn't, since it may be
  // a capital. The band takes the upper top, 20, and the lower bottom, 62, but its height is the
  // 40 of a single letter, not the 42 between those edges.
  EXPECT_EQ(unit.bandTop, 20);  // the first character never counts
  EXPECT_EQ(unit.bandBottom, 62);
  EXPECT_EQ(unit.bandHeight, 40);
}

TEST_F(Shapes, ACapitalGivesTheBand) {
  for (char16_t capital : {u'H', u'É'}) {
    // Empties the path so that the next capital is again the first character of the line.
    unit_.input().paths[0].segCount = 0;
    add(0, 100, {capital});
    add(30, 100, u"o");
    const StruUnit unit = Open(unit_);
    // A negative height marks a band taken from a capital, with -2 for the accented one. The edges
    // 0 and 100 are then those of the capital, not of the o beside it.
    EXPECT_EQ(unit.bandHeight, capital == u'H' ? -1 : -2);
    EXPECT_EQ(unit.bandTop, 0);
    EXPECT_EQ(unit.bandBottom, 100);
  }
}

TEST_F(Shapes, PlaceOfAMark) {
  struct Row {
    int top, bottom;
    WritePosition position;
  };
  for (const Row& row :
       {Row{5, 40, WritePosition::kHigh}, Row{55, 90, WritePosition::kLow}, Row{30, 70, WritePosition::kMiddle}}) {
    HcrPathSeg seg = {};
    seg.top = static_cast<int16_t>(row.top);
    seg.bottom = static_cast<int16_t>(row.bottom);
    EXPECT_EQ(hcrSymbolWritePosition(seg, 0, 100), row.position);
  }
}

TEST_F(Shapes, CrossingsAndTurns) {
  const Ink loop = Ink().line(100, 300, 300, 100).line(300, 100, 100, 100).line(100, 100, 300, 300).up();
  const Ink cross = Ink().line(400, 100, 600, 300).up().line(600, 100, 400, 300).up();
  const Ink apart = Ink().line(700, 100, 700, 300).up();
  const Ink wave = Ink().line(800, 100, 850, 300).line(850, 300, 900, 100).line(900, 100, 950, 300).up();
  unit_.character(loop, u"x").character(cross, u"x").character(apart, u"x").character(wave, u"x");
  // Boxes are numbered by stroke across the characters: 0 is the loop, 1 and 2 the cross, 3 the
  // single bar and 4 the wave. Asking for a stroke against itself, as with 0 and 0, looks for a
  // loop.
  const StruUnit unit = Open(unit_);
  EXPECT_TRUE(CalCrossPoint(unit, 0, 0));
  EXPECT_TRUE(CalCrossPoint(unit, 1, 2));
  EXPECT_FALSE(CalCrossPoint(unit, 1, 1));
  EXPECT_FALSE(CalCrossPoint(unit, 1, 3));
  EXPECT_GT(NearCrossPoint(unit, 0), 0);
  EXPECT_EQ(FarCrossPoint(unit, 1), 0);

  const HcrStrokeBox& waveBox = unit.boxes[4];
  // A point takes two values, x and y, so point n starts at 2 * n.
  const uint16_t* wavePoints = unit.ink + 2 * waveBox.firstPoint;
  // The wave turns at 300 and again at 100 in y, which makes two, while its x grows steadily from
  // 800 to 950 and has no turn.
  EXPECT_EQ(TempInflectionPointCal(wavePoints, waveBox.pointCount, Axis::kY), 2);
  EXPECT_EQ(TempInflectionPointCal(wavePoints, waveBox.pointCount, Axis::kX), 0);
  const HcrStrokeBox& loopBox = unit.boxes[0];
  EXPECT_EQ(hcrHoriExtremeNum(unit.ink + 2 * loopBox.firstPoint, loopBox.pointCount), 2);
  // Both strokes of the cross are 200 wide and 200 high; the length is that side, not the diagonal
  // of about 283.
  EXPECT_EQ(hcrGetMaxStrokeLen(unit_.seg(1), unit.boxes), 200);
  EXPECT_EQ(hcrDotNum(unit.boxes, unit_.seg(1)), 0);
}

TEST_F(Shapes, TurnsUpAndDown) {
  const auto wave = [] {
    return Ink().line(100, 100, 150, 300).line(150, 300, 200, 100).line(200, 100, 250, 300).up();
  };
  unit_.character(wave(), u"x").character(wave().point(300, 100).up(), u"x");
  StruUnit unit = Open(unit_);
  uint16_t ink[512];
  for (int i = 0; i < 2; ++i) {  // alone, and with a dot beside it
    HcrPathSeg& seg = unit_.seg(i);
    const int length = SeparateCharIdxData(unit, seg, ink);
    const StruChar character{&unit, 0, i, &seg, ink, length, hcrGetMaxStrokeLen(seg, unit.boxes)};
    EXPECT_EQ(hcrVertExtremeNum(character, seg.prims[0]), 2) << i;
    EXPECT_EQ(hcrDotNum(unit.boxes, seg), i);
  }
}

TEST_F(Shapes, MarksAboveALetter) {
  struct Row {
    const char* what;
    Ink ink;
    int result;
    // Indices of the strokes that carry kTopMark afterwards. They are checked apart from the
    // result because an i returns 1 without having its dot marked.
    std::vector<int> marked;
  };
  const Ink dot = Ink().line(150, 0, 153, 3, 1).up();
  // `above` comes by value, so the letter's strokes are added to a copy and the marks keep the
  // first stroke numbers.
  const auto letter = [](Ink above) {
    return above.line(100, 60, 100, 200).up().line(100, 130, 200, 130).line(200, 130, 200, 200).up();
  };
  const Row rows[] = {
      {"one stroke has none", dot, 0, {}},
      {"an i", Ink().line(150, 0, 153, 3, 1).up().line(150, 60, 150, 200).up(), 1, {}},
      {"a dot above two strokes", letter(dot), 1, {0}},
      {"two dots", letter(Ink().line(110, 0, 113, 3, 1).up().line(180, 0, 183, 3, 1).up()), 2, {0, 1}},
      {"a cross has none", Ink().line(100, 100, 200, 200).up().line(200, 100, 100, 200).up(), 0, {}},
  };
  for (const Row& row : rows) {
    PostUnit character(3);
    character.character(row.ink, u"x");
    const StruUnit unit = Open(character);
    int16_t positions[kMaxSegStrokes];
    EXPECT_EQ(hcrTopMarkStrokes(unit.boxes, character.seg(), positions), row.result) << row.what;
    std::vector<int> marked;
    for (int i = 0; i < unit.boxCount; ++i) {
      if (unit.boxes[i].mark == kTopMark) marked.push_back(i);
    }
    EXPECT_EQ(marked, row.marked) << row.what;
  }
}

}  // namespace
