// Closed contours: their extremes, their crossings, two becoming one.
#include "beautify/engine/contours/merge.h"

#include "tests/support/cb_engine.h"

namespace {

using Points = std::vector<CbPoint>;

// A closed contour of straight sides.
Points Polygon(const Points& corners) {
  // Corner i lands at index 4 * i, and the end mark at 4 times the number of corners. The last
  // side leads back to the first corner.
  Points contour;
  for (size_t i = 0; i < corners.size(); ++i) {
    const CbBezier side = cb::straight(corners[i], corners[(i + 1) % corners.size()]);
    contour.insert(contour.end(), side.p, side.p + 4);
  }
  contour.push_back(kCbStrokeEnd);
  return contour;
}

TEST(ContourMerge, ExtremesAndOrder) {
  const Points square = Polygon({{50, 10}, {90, 10}, {90, 80}, {20, 80}});
  CbExtremes e = GetLRBTMostPointIndex(square.data());
  // On a tie the first entry wins: (20, 80) is met at index 10, the third point of its side,
  // before index 12, where the next side starts. GetLRBTBezierIndex then goes back to the start of
  // the curve, 8.
  EXPECT_EQ(e.left, 10u);
  EXPECT_EQ(e.right, 2u);
  EXPECT_EQ(e.top, 0u);
  EXPECT_EQ(e.bottom, 6u);
  EXPECT_EQ(GetLoopOrderOfContour(e, square.data()), 1);
  GetLRBTBezierIndex(&e);
  EXPECT_EQ(e.left, 8u);
  EXPECT_EQ(e.bottom, 4u);
  EXPECT_EQ(GetLeftMostCPIdxInContour(square.data(), 5), 2) << "two curves from the third on";
  EXPECT_EQ(GetLeftMostCPIdxInContour(square.data(), 1), -1);

  const Points other = Polygon({{50, 10}, {20, 80}, {90, 80}, {90, 10}});
  EXPECT_EQ(GetLoopOrderOfContour(GetLRBTMostPointIndex(other.data()), other.data()), 2);
  const Points spot = Polygon({{5, 5}});
  EXPECT_EQ(GetLoopOrderOfContour(GetLRBTMostPointIndex(spot.data()), spot.data()), 1);

  EXPECT_TRUE(IsOverlapOfBoundingBox({0, 10, 0, 10}, {9, 20, 9, 20}));
  // Boxes that only touch, here at 10, do not overlap.
  EXPECT_FALSE(IsOverlapOfBoundingBox({0, 10, 0, 10}, {10, 20, 9, 20}));
}

TEST(ContourMerge, Crossings) {
  struct {
    CbPoint a0, a1, b0, b1;
    int crosses;
    CbPoint at;
  } const cases[] = {
      {{0, 0}, {100, 100}, {0, 100}, {100, 0}, 1, {50, 50}}, {{0, 0}, {100, 0}, {100, 0}, {100, 90}, 1, {100, 0}},
      {{0, 0}, {40, 40}, {0, 100}, {100, 0}, 0, {40, 40}},   {{0, 0}, {100, 0}, {0, 10}, {100, 10}, 0, {50, 5}},
      {{0, 0}, {10, 0}, {20, 0}, {30, 0}, 0, {15, 0}},
  };
  for (const auto& c : cases) {
    CbPoint at = {1, 2};
    // Without a crossing the output keeps what it held, hence the start value (1, 2).
    EXPECT_EQ(IsInterpolateOfTwoLine(&at, c.a0, c.a1, c.b0, c.b1), c.crosses);
    EXPECT_EQ(at, c.crosses ? c.at : (CbPoint{1, 2}));
    // Gives a point even without a crossing. Where the lines would meet beyond an end, that end is
    // taken, (40, 40); parallel ones give the mean of the four points, such as 200 / 4 = 50 and 20
    // / 4 = 5.
    CalInterpolatePoint(&at, c.a0, c.a1, c.b0, c.b1);
    EXPECT_EQ(at, c.at);
  }

  // A zigzag crossed twice by one line.
  const Points zigzag = {{0, 0}, {20, 100}, {40, 0}, {60, 100}};
  Points line = zigzag;
  // The zigzag meets y = 50 at x = 10, 30 and 50, but the line stops at 45. The tail is cut at the
  // first crossing, the head at the last, and the crossing becomes the new end point.
  EXPECT_EQ(RemoveTailPartOfLinesByInterpolatedLine(line.data(), 4, {0, 50}, {45, 50}), 2);
  EXPECT_EQ(line[1], (CbPoint{10, 50}));
  line = zigzag;
  EXPECT_EQ(RemoveHeadPartOfLinesByInterpolatedLine(line.data(), 4, {0, 50}, {45, 50}), 3);
  EXPECT_EQ(line[0], (CbPoint{30, 50}));
  EXPECT_EQ(line[2], (CbPoint{60, 100}));
  EXPECT_EQ(RemoveTailPartOfLinesByInterpolatedLine(line.data(), 3, {0, 200}, {99, 200}), 3);

  CbBezier a = {{{0, 0}, {40, 0}, {80, 0}, {80, 80}}}, b = {{{80, 80}, {60, 80}, {60, -0}, {160, 0}}};
  const CbBezier apartA = cb::straight({0, 0}, {9, 0}), apartB = cb::straight({9, 0}, {20, 0});
  // The two cross at (80, 0). Both are cut there and laid out straight, with inner points at the
  // quarters: 20 and 60 of 80.
  RemoveBezierOverlapPart(&a, &b);
  EXPECT_EQ(a, (CbBezier{{{0, 0}, {20, 0}, {60, 0}, {80, 0}}}));
  EXPECT_EQ(b, (CbBezier{{{80, 0}, {100, 0}, {140, 0}, {160, 0}}}));
  a = apartA;
  b = apartB;
  RemoveBezierOverlapPart(&a, &b);
  EXPECT_EQ(a, apartA);
}

TEST(ContourMerge, TwoBecomeOne) {
  // Two squares that share two corners: the way round both leaves out the side between them.
  Points a = Polygon({{0, 0}, {100, 0}, {100, 100}, {0, 100}}),
         b = Polygon({{100, 0}, {200, 0}, {200, 100}, {100, 100}});
  std::vector<uint8_t> flagsA(a.size()), flagsB(b.size());
  Points out(100);
  uint32_t count = 0;
  EXPECT_EQ(MergeTwoContours(out.data(), &count, a.data(), b.data(), flagsA.data(), flagsB.data()), 0);
  // Three sides of each square, 6 * 4 points, and the end mark.
  ASSERT_EQ(count, 25u);
  EXPECT_EQ(out[4], (CbPoint{100, 0}));
  EXPECT_EQ(out[8], (CbPoint{200, 0}));
  EXPECT_EQ(out[16], (CbPoint{100, 100}));
  EXPECT_EQ(out[24], kCbStrokeEnd);

  Points back = Polygon({{0, 0}, {0, 100}, {100, 100}, {100, 0}});
  count = 0;
  // These contours run in opposite directions, so they are not merged and the count stays as it
  // was.
  EXPECT_EQ(MergeTwoContours(out.data(), &count, back.data(), b.data(), flagsA.data(), flagsB.data()), 1);
  EXPECT_EQ(count, 0u);
}

TEST(ContourMerge, PiecesOfTenPixels) {
  const Points line = Polygon({{0, 0}, {100, 0}});
  Points out(200);
  uint32_t count = 0;
  // Only the first 4 points go in, the side from 0 to 100: ten pieces of 4 points each.
  ResamplingContour(out.data(), &count, line.data(), 4);
  ASSERT_EQ(count, 40u);
  for (uint32_t i = 4; i < count; i += 4) EXPECT_EQ(out[i], out[i - 1]);
  EXPECT_EQ(out[39], (CbPoint{100, 0}));

  Points turned = line;
  std::vector<uint8_t> flags = {0, 1, 2, 3, 4, 5, 6, 7};
  // The flags turn together with the points, while the end mark keeps its place at 8.
  ReorderContourBeginWithIdx(4, turned.data(), flags.data());
  EXPECT_EQ(turned[0], (CbPoint{100, 0}));
  EXPECT_EQ(turned[8], kCbStrokeEnd);
  EXPECT_EQ(flags[0], 4);
  // Index 9 lies past the 8 points of the contour, so nothing turns.
  ReorderContourBeginWithIdx(9, turned.data(), flags.data());
  EXPECT_EQ(flags[0], 4);
}

}  // namespace
