// The strokes of the KoreanFat hand. At density 50 and pen width 20, the pen reaches 10 pixels to either side.
#include "beautify/engine/renderers/styles.h"
#include "tests/support/brush_strokes.h"

namespace {

using KoreanFatHand = BrushTest;

}  // namespace

TEST_F(KoreanFatHand, Outlines) {
  density(50);
  struct Case {
    const char* what;
    CbRenderer renderer;
    int type, location;
    double length;
    std::vector<CbBezier> pieces;  // start, upper side, end, lower side
  };
  const Case cases[] = {
      // Swells behind the start and narrows into the end.
      {"level",
       CalKoreanFatHeng,
       kCbHeng,
       kCbWhole,
       300,
       {B({1009, 1009}, {1002, 1009}, {989, 989}, {1009, 989}), B({1009, 989}, {1101, 982}, {1195, 989}, {1289, 994}),
        B({1289, 994}, {1299, 994}, {1299, 1004}, {1289, 1004}),
        B({1009, 1009}, {1101, 1015}, {1195, 1009}, {1289, 1004})}},
      {"level, before a corner",
       CalKoreanFatHeng,
       kCbHeng,
       kCbFirst,
       300,
       {B({1009, 1009}, {1002, 1009}, {989, 989}, {1009, 989}), B({1009, 989}, {1097, 982}, {1188, 989}, {1280, 989}),
        B({1280, 989}, {1280, 989}, {1280, 1009}, {1280, 1009}),
        B({1009, 1009}, {1097, 1015}, {1188, 1009}, {1280, 1009})}},
      {"level, after a corner",
       CalKoreanFatHeng,
       kCbHeng,
       kCbLast,
       300,
       {B({1019, 1009}, {1019, 1009}, {1019, 989}, {1019, 989}), B({1019, 989}, {1107, 989}, {1198, 989}, {1290, 989}),
        B({1290, 989}, {1300, 989}, {1300, 1009}, {1290, 1009}),
        B({1019, 1009}, {1107, 1009}, {1198, 1009}, {1290, 1009})}},
      {"level and short",
       CalKoreanFatHeng,
       kCbHeng,
       kCbWhole,
       37.4,
       {B({1119, 1007}, {1000, 1000}, {1000, 990}, {1049, 989}), B({1049, 989}, {1132, 990}, {1216, 991}, {1300, 993}),
        B({1300, 993}, {1400, 993}, {1370, 1003}, {1270, 1003}),
        B({1119, 1007}, {1149, 1009}, {1194, 1005}, {1270, 1003})}},
      {"vertical",
       CalKoreanFatShu,
       kCbShu,
       kCbWhole,
       300,
       {B({989, 1009}, {989, 989}, {1009, 1002}, {1009, 1009}),
        B({1009, 1009}, {1014, 1101}, {1013, 1195}, {1009, 1289}),
        B({1009, 1289}, {1009, 1295}, {989, 1309}, {989, 1289}),
        B({989, 1009}, {984, 1101}, {985, 1195}, {989, 1289})}},
      {"curved",
       CalKoreanFatHu,
       kCbShu,
       kCbWhole,
       300,
       {B({989, 1009}, {989, 989}, {1009, 1002}, {1009, 1009}),
        B({1009, 1009}, {1009, 1101}, {1009, 1195}, {1009, 1289}),
        B({1009, 1289}, {1009, 1295}, {989, 1309}, {989, 1289}),
        B({989, 1009}, {989, 1101}, {989, 1195}, {989, 1289})}},
      // Below two pens the cut is the same for every length.
      {"vertical and very short",
       CalKoreanFatShu,
       kCbShu,
       kCbLast,
       19.9,
       {B({988, 1120}, {988, 1120}, {1008, 1120}, {1008, 1120}),
        B({1008, 1120}, {1008, 1154}, {1009, 1188}, {1009, 1222}),
        B({1009, 1222}, {1009, 1228}, {989, 1242}, {989, 1222}),
        B({988, 1120}, {988, 1154}, {989, 1188}, {989, 1222})}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    Seg stroke = Stroke(c.type, c.location, c.length, 5);
    EXPECT_EQ(Pieces(stroke.draw(c.renderer, 20)), c.pieces);
    EXPECT_EQ(stroke.flagsNow(), 0x1105);
  }
  EXPECT_NE(Stroke(kCbHeng, kCbWhole, 37.5).draw(CalKoreanFatHeng, 20).startRun[0][1], (CbPoint{1000, 1000}));
  ExpectRefusal(CalKoreanFatHeng);

  const Seg falling = Stroke(kCbNa, kCbFirst, 200);
  for (const CbRenderer same : {CalKoreanFatPie, CalKoreanFatNa, CalKoreanFatTi}) {
    EXPECT_EQ(Seg(falling).outline(same, 20), Seg(falling).outline(CalKoreanFatShu, 20));
  }
}

// At two pens, the cuts from both ends meet: a side of a single point has no direction to swell in.
TEST_F(KoreanFatHand, SidesWithoutALengthStayWhereTheyAre) {
  density(50);
  const CbRendererOutput out = Stroke(kCbShu, kCbWhole, 20).draw(CalKoreanFatShu, 20);
  for (const CbBezier& side : {out.upperSide, out.lowerSide}) EXPECT_EQ(side, cb::straight(side[0], side[0]));
  EXPECT_NEAR(out.upperSide[0].x, 1010, 1);
  EXPECT_NEAR(out.upperSide[0].y, 1150, 1);
}

TEST_F(KoreanFatHand, DotsLieRoundTheMeanOfTheCurve) {
  density(50);
  const Seg dot = Seg(kCbDian).ctrl({100, 100}, {100, 100}, {101, 100}, {101, 100});
  EXPECT_EQ(
      Pieces(Seg(dot).draw(CalKoreanFatDian, 20)),
      (std::vector{B({91, 110}, {86, 95}, {86, 105}, {91, 90}), B({91, 90}, {96, 85}, {106, 85}, {111, 90}),
                   B({111, 90}, {116, 95}, {116, 105}, {111, 110}), B({91, 110}, {96, 115}, {106, 115}, {111, 110})}));
  // Far out on the page, too.
  EXPECT_EQ(Seg(kCbDian).ctrl({40000, 9}, {40000, 9}, {40000, 9}, {40000, 9}).draw(CalKoreanFatDian, 0).upperSide,
            cb::straight({40000, 9}, {40000, 9}));
}

// A hook that ends in a ball of its own is torn off, and the short stroke of 올 hangs free as a ball.
TEST_F(KoreanFatHand, WhatIsLongerThanABallIsNone) {
  for (const int location : {kCbFirst, kCbMiddle, kCbLast, kCbWhole}) {
    const Seg piece = Stroke(kCbDian, location, 30);
    EXPECT_EQ(Seg(piece).outline(CalKoreanFatDian, 20), Seg(piece).outline(CalKoreanFatHu, 20)) << location;
  }
}
