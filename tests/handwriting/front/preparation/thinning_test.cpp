// Dense ink loses points, and nothing else.
#include "handwriting/front/preparation/thinning.h"

#include <gtest/gtest.h>

#include "tests/support/ink_builder.h"

namespace {

// No middle of points may become a mark.
TEST(DenseInk, KeepsItsStrokesWhereTheyCrossTheEdge) {
  Ink ink;
  for (int y = 0; y < 200; ++y) ink.point(y % 2 ? -2 : 0, y);
  ink.up().line(40, 0, 40, 200, 1).up().end();
  ink = ink.taken();
  const auto kept = ThinDenseInk(ink.data(), static_cast<size_t>(ink.pairs()), kWidestInWords);
  EXPECT_LT(kept, 150);
  int marks = 0;
  for (size_t i = 0; i < kept; ++i) marks += ink.words()[2 * i] == 0xFFFF;
  EXPECT_EQ(marks, 3);
}

TEST(DenseInk, IsToldByTheSpaceBetweenItsPoints) {
  for (const int height : {20, 100}) {
    for (const int step : {1, 4}) {
      Ink ink;
      for (int i = 0; i < 20; ++i) ink.line(10 * i, 0, 10 * i, height, step).up();
      ink.end();
      const auto pairs = static_cast<size_t>(ink.pairs());
      EXPECT_EQ(ThinDenseInk(ink.data(), pairs, kWidestInWords) == pairs, step == 4) << height;
    }
  }
}

// Beside the middle of those around it, the first or last point of a stroke would make a tiny hook.
TEST(DenseInk, LeavesNoPointsCloseAtTheEndsOfAStroke) {
  for (int length = 96; length < 104; ++length) {
    Ink ink = Ink().line(40, 0, 40, length, 1).up().end();
    const auto points = ThinDenseInk(ink.data(), static_cast<size_t>(ink.pairs()), kWidestInWords) - 2;
    const auto y = [&ink](size_t point) { return ink.words()[2 * point + 1]; };
    EXPECT_EQ(y(0), 0);
    EXPECT_EQ(y(points - 1), length);
    for (size_t i = 1; i < points; ++i) EXPECT_GE(y(i) - y(i - 1), 4) << i << " of " << points;
  }
}

// However slow it is.
TEST(DenseInk, HasNoRestsWhereASteadyFingerIsOnItsWay) {
  Ink ink;
  for (int i = 0; i < 400; ++i) ink.point(40 + i / 4, 40 + i / 8);
  ink.up().end();
  const auto pairs = static_cast<size_t>(ink.pairs());
  EXPECT_EQ(JoinRests(ink.data(), pairs), pairs);
}

}  // namespace
