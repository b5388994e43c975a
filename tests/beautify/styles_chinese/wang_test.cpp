// The strokes of the Wang hand. At density 50 and pen width 20, a stroke is 20 pixels wide.
#include "beautify/engine/renderers/services.h"
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_dot.h"
#include "tests/support/brush_strokes.h"

namespace {

using WangHand = BrushTest;

constexpr Family kRenderers = {nullptr,   CalWangHeng, CalWangShu, CalWangPie,
                               CalWangNa, CalWangTi,   CalWangGou, CalWangDian};

}  // namespace

TEST_F(WangHand, DotsHaveRoundOpenEnds) {
  density(38);
  int pieces = 0;
  Seg whole = Dot({100, 100}, {140, 100});
  CbRendererOutput out = whole.draw(CalWangDian, 100, &pieces);
  EXPECT_EQ(pieces, 4);
  EXPECT_EQ(whole.flagsNow(), 0x1108);
  EXPECT_EQ(out.startRun[0], B({106, 119}, {100, 119}, {100, 62}, {106, 66}));
  EXPECT_EQ(out.upperSide, B({106, 66}, {113, 71}, {126, 81}, {133, 85}));
  EXPECT_EQ(out.endRun[0], B({133, 85}, {140, 90}, {140, 100}, {133, 109}));
  EXPECT_EQ(out.lowerSide, B({106, 119}, {113, 119}, {126, 119}, {133, 109}));

  out = Dot({100, 100}, {140, 100}, kCbFirst).draw(CalWangDian, 100);
  EXPECT_EQ(out.startRun[0], B({106, 114}, {100, 109}, {100, 90}, {106, 85}));
  EXPECT_EQ(out.endRun[0], B({140, 81}, {140, 81}, {140, 119}, {140, 119}));
  out = Dot({100, 100}, {140, 100}, kCbLast).draw(CalWangDian, 100);
  EXPECT_EQ(out.startRun[0], B({100, 119}, {100, 119}, {100, 81}, {100, 81}));
  EXPECT_EQ(out.endRun[0], B({133, 85}, {140, 90}, {140, 109}, {133, 114}));

  // A tap gets a direction, also beside the border.
  out = Dot({2, 300}, {2, 300}, kCbMiddle).widths(0, 0, 0, 0).draw(CalWangDian, 20);
  EXPECT_EQ(out.upperSide, B({0, 296}, {2, 298}, {4, 301}, {6, 304}));

  const auto plain = Dot({100, 100}, {140, 130}).flags(0);
  EXPECT_EQ(Seg(plain).outline(CalWangDian, 50), Seg(plain).outline(CalDefaultDian, 50));
}

TEST_F(WangHand, DotsAreShapedByTheirFall) {
  density(38);
  const DotCase cases[] = {
      {-8, 8, 0x11, false, true},     // to the left, up to 45 degrees
      {-30, 31, 0x21, false, false},  // steeper
      {40, 30, 0x12, false, false},   // to the right
      {30, 40, 0x11, true, false},    // steep
      {0, 40, 0x11, true, false},     // straight down
      {40, 0, 0x11, false, false},    // level and rising
      {40, -30, 0x11, false, false}, {-40, 0, 0x11, false, true}, {0, -40, 0x11, false, true},
  };
  ExpectDots(CalWangDian, cases);

  const CbRendererOutput out = Dot({100, 100}, {100, 140}).draw(CalWangDian, 100);
  EXPECT_EQ(out.startRun[0], cb::straight({81, 100}, {81, 100}));
  EXPECT_EQ(out.endRun[0], B({119, 133}, {119, 159}, {81, 159}, {81, 133}));
}

// Which ends a stroke gets: by its place, its length in widths, and whether it is a main stroke.
TEST_F(WangHand, StrokesGetEndsForTheirPlaceAndLength) {
  density(50);
  const EndsCase cases[] = {
      {kCbHeng, kCbMain, kCbWhole, 40, 0x22},
      {kCbHeng, kCbMain, kCbWhole, 160, 0x22},
      {kCbHeng, kCbMain, kCbWhole, 161, 0x24},
      {kCbHeng, kCbMain, kCbWhole, 161, 0x14, nullptr, 0, 100},
      {kCbHeng, kCbMain, kCbWhole, 161, 0x21, nullptr, 100, 0},
      {kCbHeng, kCbMain, kCbFirst, 300, 0x21},
      {kCbHeng, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle2, 0, 100},
      {kCbHeng, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbHeng, kCbMain, kCbLast, 120, 0x11},
      {kCbHeng, kCbMain, kCbLast, 121, 0x12},
      {kCbHeng, 0, kCbWhole, 300, 0x11},
      {kCbHeng, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},

      {kCbShu, kCbMain, kCbWhole, 159, 0x33},
      {kCbShu, kCbMain, kCbWhole, 160, 0x32},
      {kCbShu, kCbMain, kCbWhole, 160, 0x12, nullptr, 0, 100},
      {kCbShu, kCbMain, kCbWhole, 160, 0x31, nullptr, 100, 0},
      {kCbShu, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle},
      {kCbShu, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbShu, kCbMain, kCbLast, 159, 0x13},
      {kCbShu, kCbMain, kCbLast, 160, 0x11},
      {kCbShu, 0, kCbWhole, 300, 0x11, CalDefaultStyle},

      {kCbPie, 0, kCbWhole, 300, 0x21},
      {kCbPie, 0, kCbFirst, 300, 0x21},
      {kCbPie, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle2, 0, 100},
      {kCbPie, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbPie, kCbMain, kCbLast, 300, 0x11},

      {kCbNa, kCbMain, kCbWhole, 300, 0x12},
      {kCbNa, kCbMain, kCbWhole, 300, 0x11, nullptr, 100, 0},
      {kCbNa, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle},
      {kCbNa, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbNa, 0, kCbFirst, 300, 0x11},

      {kCbTi, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbGou, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbGou, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle},
  };
  ExpectEnds(kRenderers, cases);
  ExpectShortStrokesAreDots(kRenderers);
  for (int type = kCbHeng; type <= kCbGou; ++type) ExpectRefusal(kRenderers[type]);
}

TEST_F(WangHand, ShapesOfTheEnds) {
  density(50);
  const ShapeCase cases[] = {
      {kCbHeng,
       kCbWhole,
       300,
       {B({1022, 1012}, {989, 1016}, {985, 1010}, {990, 990}), B({990, 990}, {1000, 980}, {1000, 980}, {1009, 987})},
       {B({1289, 983}, {1323, 991}, {1323, 1011}, {1317, 1020}),
        B({1317, 1020}, {1308, 1021}, {1308, 1021}, {1294, 1017}),
        B({1294, 1017}, {1294, 1017}, {1279, 1018}, {1279, 1018}),
        B({1279, 1018}, {1289, 1013}, {1289, 1013}, {1279, 1009})}},
      {kCbHeng,
       kCbWhole,
       100,
       {B({1086, 1010}, {1074, 1011}, {1049, 1011}, {1024, 999}),
        B({1024, 999}, {1000, 987}, {1000, 986}, {1049, 987})},
       {B({1249, 986}, {1300, 990}, {1305, 1000}, {1305, 1010}),
        B({1305, 1010}, {1305, 1012}, {1300, 1012}, {1249, 1009})}},
      {kCbHeng,
       kCbFirst,
       300,
       {B({1019, 1014}, {994, 1015}, {998, 990}, {1006, 984}), B({1006, 984}, {1014, 979}, {1019, 979}, {1019, 989})},
       {B({1290, 990}, {1290, 990}, {1290, 1010}, {1290, 1010})}},
      {kCbHeng,
       kCbLast,
       300,
       {B({1010, 1010}, {1010, 1010}, {1010, 990}, {1010, 990})},
       {B({1300, 986}, {1319, 990}, {1329, 1011}, {1319, 1014}),
        B({1319, 1014}, {1309, 1015}, {1300, 1015}, {1280, 1009})}},
      {kCbShu,
       kCbWhole,
       300,
       {B({990, 1000}, {990, 1000}, {982, 992}, {982, 992}), B({982, 992}, {974, 984}, {977, 984}, {993, 987}),
        B({993, 987}, {1010, 995}, {1013, 1000}, {1009, 1018})},
       {B({1034, 1279}, {1035, 1310}, {1021, 1330}, {990, 1340}),
        B({990, 1340}, {990, 1340}, {990, 1300}, {990, 1300})}},
      {kCbShu,
       kCbLast,
       100,
       {B({990, 1030}, {990, 1030}, {1010, 1030}, {1010, 1030})},
       {B({1009, 1209}, {1009, 1245}, {1016, 1272}, {1020, 1300}),
        B({1020, 1300}, {1010, 1327}, {1000, 1313}, {990, 1300}),
        B({990, 1300}, {971, 1272}, {971, 1245}, {981, 1209})}},
      {kCbShu,
       kCbLast,
       300,
       {B({990, 1010}, {990, 1010}, {1010, 1010}, {1010, 1010})},
       {B({1009, 1280}, {1023, 1280}, {1006, 1290}, {990, 1300})}},
      {kCbPie,
       kCbWhole,
       300,
       {B({992, 994}, {996, 986}, {995, 980}, {995, 980}), B({995, 980}, {1002, 977}, {1034, 993}, {996, 1020})},
       {B({839, 1229}, {852, 1229}, {852, 1211}, {853, 1193})}},
      {kCbPie,
       kCbLast,
       300,
       {B({986, 1001}, {986, 1001}, {1002, 1013}, {1002, 1013})},
       {B({828, 1246}, {826, 1214}, {824, 1243}, {826, 1214})}},
      {kCbNa,
       kCbWhole,
       300,
       {B({1003, 996}, {999, 992}, {998, 985}, {1006, 992})},
       {B({1229, 1149}, {1256, 1162}, {1266, 1162}, {1276, 1162}),
        B({1276, 1162}, {1255, 1180}, {1234, 1198}, {1217, 1192})}},
      {kCbNa,
       kCbLast,
       100,
       {B({1018, 1026}, {1018, 1026}, {1030, 1010}, {1030, 1010})},
       {B({1202, 1129}, {1254, 1166}, {1262, 1170}, {1258, 1202}),
        B({1258, 1202}, {1250, 1211}, {1242, 1207}, {1190, 1172})}},
      {kCbTi,
       kCbWhole,
       300,
       {B({1049, 1009}, {1000, 1010}, {1000, 980}, {1049, 982})},
       {B({1249, 992}, {1300, 995}, {1300, 1000}, {1249, 1004})}},
      {kCbGou,
       kCbWhole,
       300,
       {B({1015, 1020}, {1000, 1030}, {1000, 1010}, {1000, 990})},
       {B({1307, 1000}, {1307, 1000}, {1307, 1000}, {1307, 1000})}},
  };
  ExpectShapes(kRenderers, cases);
}
