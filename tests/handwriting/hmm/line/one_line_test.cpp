// A line from its written strokes to what the recogniser reads.
#include "handwriting/hmm/line/one_line.h"

#include <gtest/gtest.h>

#include <vector>

#include "tests/support/european_line.h"
#include "tests/support/plain_letters.h"

namespace {

// The strokes as they were written, in the order in which they are read.
std::vector<int> ReadingOrder(const EuropeanLine& line) {
  std::vector<int> order;
  for (int i = 0; i < line.record.overSegRecCount; ++i) order.push_back(line.pieces[i].sourceStroke);
  return order;
}

TEST(EuropeanLine, ComesToOneSizeWhoeverWroteIt) {
  for (int size : {20, 50, 150}) {
    EuropeanLine line(PlainWriter(40, 400, size).arches(6).ink());
    ASSERT_EQ(line.prepare(), kLineReady) << size;
    const HcrLineRect& rect = line.geom.rect;
    EXPECT_NEAR(rect.baseLine - rect.upperLine, 32, 3) << size;
    EXPECT_NEAR(rect.bottom, 32, 8) << size;
    EXPECT_NEAR(line.record.inkPointCount, 6 * 16, 30) << size;
    EXPECT_EQ(line.record.pointCount, line.record.inkPointCount + 6 + 1) << size;
  }
}

TEST(EuropeanLine, IsStraightenedWhenItClimbs) {
  Ink climbing;
  const Ink level = PlainWriter(40, 500, 50).arches(12).ink();
  for (size_t i = 0; i < level.words().size(); i += 2) {
    const int x = level.words()[i], y = level.words()[i + 1];
    x == 0xFFFF ? climbing.up() : climbing.point(x, y - x / 5);
  }
  EuropeanLine line(climbing);
  ASSERT_EQ(line.prepare(), kLineReady);
  EXPECT_LT(line.geom.rect.bottom, 48);  // it climbed by twice the height of its letters
}

TEST(EuropeanLine, LateMarksGoToTheirLetters) {
  PlainWriter writer(40, 300, 60);
  writer.arches(1);
  const int first = writer.stem();
  writer.arches(2);
  const int second = writer.stem();
  writer.arches(1).dotAt(first, 95).dotAt(second, 95);
  EuropeanLine line(writer.ink());
  ASSERT_EQ(line.prepare(), kLineReady);
  EXPECT_EQ(ReadingOrder(line), (std::vector<int>{0, 1, 6, 2, 3, 4, 7, 5}));
}

TEST(EuropeanLine, LowMarksAreSetAsideWhereTheRulesKnowThem) {
  const auto sentence = [] {
    PlainWriter writer(40, 300, 60);
    writer.arches(5);
    writer.dotAt(writer.x() + 20, 4);
    return writer.ink();
  };
  struct Row {
    const char* what;
    uint16_t range;
    int16_t before, added, strokes;
  };
  const Row rows[] = {{"letters alone", 0x07, 0, 0, 6}, {"symbols", 0x0F, 0, 1, 5}, {"no room left", 0x0F, 16, 0, 6}};
  for (const Row& row : rows) {
    EuropeanLine line(sentence());
    line.state.rangeFlags = row.range;
    line.record.setAsideBefore = row.before;
    ASSERT_EQ(line.prepare(), kLineReady) << row.what;
    EXPECT_EQ(line.record.setAsideAdded, row.added) << row.what;
    EXPECT_EQ(line.record.overSegRecCount, row.strokes) << row.what;
    if (row.added) {
      EXPECT_EQ(line.record.setAside[0].stroke, 5) << row.what;
    }
  }
}

// The letters become 22 high for this purpose, and only what is lower than their quarter is a point.
TEST(EuropeanLine, ACommaIsNoPoint) {
  for (const int height : {8, 10}) {  // of 60
    PlainWriter writer(40, 300, 60);
    const int x = writer.arches(8).x() + 20;
    EuropeanLine line(writer.ink().line(x, 300 - height, x - 3, 300, 3).up());
    line.state.rangeFlags = kRangeSymbols;
    ASSERT_EQ(line.prepare(), kLineReady);
    EXPECT_EQ(line.record.setAsideAdded, height == 8);
  }
}

TEST(EuropeanLine, OddInkHasAStatus) {
  Ink manyStrokes, tooMany, repeated, flat, outside, huge, zigzag;
  for (int i = 0; i < 769; ++i) {
    const int x = 10 + i * 5;
    if (i < 768) manyStrokes.point(x, 100).up();
    tooMany.point(x, 100).up();
  }
  for (int i = 0; i < 300; ++i) repeated.point(100, 100);
  for (int i = 0; i < 2000; ++i) zigzag.point(100 + i % 700, i % 2 ? 900 : 100);
  flat.line(10, 100, 3500, 101).up();
  outside.line(-30, -40, 60, 80).up().line(20, -40, 30, 90);
  huge.point(-20000, 100).point(20000, 100);
  struct Row {
    const char* what;
    Ink ink;
    int16_t status;
  };
  const Row rows[] = {{"a point", Ink().point(5, 5).up(), kLineReady},
                      {"a point many times", repeated.up(), kLineReady},
                      {"a flat dash, a page wide", flat, kLineReady},
                      {"left of the area and above it", outside.up(), kLineReady},
                      {"wider than any area", huge.up(), kLineFailed},
                      {"a zigzag", zigzag.up(), kLineFailed},
                      {"nothing but pen lifts", Ink().up().up(), kLineFailed}};
  for (const Row& row : rows) {
    EuropeanLine line(row.ink);
    EXPECT_EQ(line.prepare(), row.status) << row.what;
  }
}

}  // namespace
