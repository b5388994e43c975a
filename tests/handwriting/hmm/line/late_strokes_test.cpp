// Where marks go that were written after their letters.
#include "handwriting/hmm/line/late_strokes.h"

#include <gtest/gtest.h>

#include <vector>

#include "tests/support/european_line.h"

namespace {

// A late stroke was cut in two, and a small mark beside its second piece makes one mark with that.
TEST(LateStrokes, TheEndOfOneIsPlacedByAllOfItsMark) {
  Ink ink;
  ink.point(0, 40).point(10, 72).point(20, 40).up().point(24, 40).point(29, 72).point(34, 40).up();
  ink.point(16, 24).point(12, 38).up().point(12, 38).point(18, 34).up().point(14, 20).point(22, 24).up().end();
  std::vector<HcrHmmStroke> pieces(kPreparedStrokes);
  uint16_t count;
  ASSERT_TRUE(hcrGetStroStruInfo(PointsOf(ink.data()), pieces.data(), &count));
  for (int i = 2; i < count; ++i) pieces[i].flags = kOutOfOrder | kLate | (i == 3 ? kWideMark : kSmallMark);
  pieces[3].order = 2;
  pieces[4].order = 3;
  EuropeanBlock block;
  ASSERT_TRUE(ReorderDelayedStrokes(PointsOf(ink.data()), ink.pairs(), pieces.data(), count, {72, 0, 34, 0, 40, 72},
                                    block.stack()));
  std::vector<int> order;
  for (int i = 0; i < count; ++i) order.push_back(pieces[i].sourceStroke);
  EXPECT_EQ(order, (std::vector<int>{0, 2, 4, 3, 1}));
}

}  // namespace
