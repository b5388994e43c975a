// The strokes of the HuminOldChe hand. At density 50 and pen width 20, the pen reaches 10 pixels to either side.
#include "beautify/styles_korean/huminoldche.h"

#include "beautify/engine/renderers/services.h"
#include "tests/support/brush_strokes.h"

namespace {

using HuminOldCheHand = BrushTest;

constexpr Family kRenderers = {nullptr,           CalHuminOldCheHeng, CalHuminOldCheShu,
                               CalHuminOldChePie, CalHuminOldCheNa,   CalHuminOldCheTi,
                               CalHuminOldCheGou, CalHuminOldCheDian, CalHuminOldCheHu};

constexpr int kBoth = kCbStartContact | kCbEndContact;

}  // namespace

TEST_F(HuminOldCheHand, StrokesGetEndsForWhatTheyMeetAndTheirLength) {
  density(50);
  const EndsCase cases[] = {
      // Up to five pens, strokes have outlines of their own.
      {kCbHeng, 0, kCbWhole, 49.9, 0x23, CalHuminOldCheShortHeng},
      {kCbHeng, 0, kCbWhole, 50, 0x23},
      {kCbHeng, 0, kCbWhole, 0, 0x23, CalHuminOldCheShortHeng},
      {kCbHeng, kBoth, kCbWhole, 300, 0x11, CalDefaultStyle2},
      {kCbHeng, kBoth | kCbMain, kCbWhole, 300, 0x21},
      {kCbHeng, kCbMain, kCbWhole, 300, 0x23},
      {kCbHeng, kCbEndContact, kCbFirst, 300, 0x21},
      {kCbHeng, kBoth | kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle2},
      {kCbHeng, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbHeng, kCbStartContact, kCbLast, 300, 0x13},
      {kCbHeng, kBoth, kCbLast, 300, 0x11, CalDefaultStyle2},
      {kCbHeng, kBoth | kCbMain, kCbWhole, 30, 0x11},
      {kCbHeng, kBoth, kCbFirst, 30, 0x11},
      {kCbHeng, kCbStartContact, kCbLast, 30, 0x13},

      {kCbShu, 0, kCbWhole, 49.9, 0x31, CalHuminOldCheShortShu},
      {kCbShu, kBoth, kCbWhole, 50, 0x31},
      {kCbShu, 0, kCbFirst, 300, 0x31},
      {kCbShu, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbShu, 0, kCbLast, 300, 0x11},

      {kCbPie, 0, kCbWhole, 49.9, 0x11, CalHuminOldCheShortPie},
      {kCbPie, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbNa, 0, kCbWhole, 49.9, 0x11, CalHuminOldCheShortNa},
      {kCbNa, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbTi, 0, kCbFirst, 300, 0x11, CalHuminOldChePie},
      {kCbGou, 0, kCbLast, 30, 0x11, CalHuminOldChePie},
      {kCbHu, 0, kCbWhole, 300, 0x11, CalHuminOldChePie},
  };
  ExpectEnds(kRenderers, cases);
}

TEST_F(HuminOldCheHand, Ends) {
  density(50);
  const ShapeCase cases[] = {
      {kCbHeng,
       kCbWhole,
       300,
       {B({1014, 1009}, {1011, 1009}, {1009, 1011}, {1006, 1009}),
        B({1006, 1009}, {997, 1003}, {1011, 989}, {1014, 989})},
       {B({1269, 989}, {1279, 989}, {1289, 986}, {1304, 987}), B({1304, 987}, {1319, 988}, {1299, 1012}, {1289, 1011}),
        B({1289, 1011}, {1279, 1010}, {1274, 1009}, {1269, 1009})}},
      {kCbHeng,
       kCbLast,
       300,
       {B({1010, 1010}, {1010, 1010}, {1010, 990}, {1010, 990})},
       {B({1270, 989}, {1280, 989}, {1290, 986}, {1305, 987}), B({1305, 987}, {1320, 988}, {1300, 1012}, {1290, 1011}),
        B({1290, 1011}, {1280, 1010}, {1275, 1009}, {1270, 1009})}},
      {kCbHeng,
       kCbWhole,
       30,
       {B({1005, 1009}, {1003, 1009}, {1002, 1010}, {1001, 1009}),
        B({1001, 1009}, {998, 1006}, {1003, 993}, {1005, 993})},
       {B({1295, 991}, {1300, 991}, {1305, 989}, {1312, 990}), B({1312, 990}, {1319, 991}, {1310, 1009}, {1305, 1008}),
        B({1305, 1008}, {1300, 1007}, {1297, 1007}, {1295, 1007})}},
      // Closed ends of short strokes bulge with the length of the sides.
      {kCbHeng,
       kCbMiddle,
       30,
       {B({966, 1009}, {957, 1009}, {957, 993}, {966, 993})},
       {B({1333, 991}, {1343, 991}, {1343, 1007}, {1333, 1007})}},
      // The lower side of a vertical stroke is the longer one.
      {kCbShu,
       kCbWhole,
       300,
       {B({989, 1029}, {989, 1019}, {989, 1014}, {988, 1009}), B({988, 1009}, {987, 1004}, {1009, 1009}, {1009, 1013}),
        B({1009, 1013}, {1009, 1017}, {1009, 1023}, {1009, 1029})},
       {B({1009, 1284}, {1009, 1298}, {999, 1299}, {990, 1300})}},
      {kCbShu,
       kCbWhole,
       30,
       {B({993, 1005}, {993, 1000}, {993, 997}, {992, 994}), B({992, 994}, {991, 991}, {1009, 995}, {1009, 997}),
        B({1009, 997}, {1009, 999}, {1009, 1002}, {1009, 1005})},
       {B({1007, 1300}, {1007, 1305}, {991, 1305}, {991, 1302})}},
      {kCbPie,
       kCbWhole,
       300,
       {B({987, 999}, {993, 991}, {1004, 1009}, {1003, 1011})},
       {B({832, 1239}, {830, 1241}, {810, 1235}, {816, 1227})}},
      {kCbPie,
       kCbFirst,
       300,
       {B({987, 999}, {988, 997}, {1009, 1003}, {1003, 1011})},
       {B({834, 1238}, {834, 1238}, {818, 1226}, {818, 1226})}},
      {kCbPie,
       kCbLast,
       300,
       {B({986, 1001}, {986, 1001}, {1002, 1013}, {1002, 1013})},
       {B({832, 1239}, {826, 1247}, {814, 1229}, {816, 1227})}},
      {kCbPie,
       kCbWhole,
       30,
       {B({993, 995}, {995, 991}, {1007, 1002}, {1004, 1006})},
       {B({829, 1240}, {826, 1244}, {810, 1239}, {813, 1235})}},
      {kCbNa,
       kCbWhole,
       300,
       {B({999, 1012}, {996, 1010}, {1002, 990}, {1011, 996})},
       {B({1239, 1167}, {1246, 1173}, {1228, 1184}, {1227, 1183})}},
      {kCbNa,
       kCbWhole,
       30,
       {B({997, 1007}, {993, 1004}, {1000, 989}, {1004, 992})},
       {B({1244, 1172}, {1248, 1175}, {1235, 1185}, {1231, 1183})}},
  };
  ExpectShapes(kRenderers, cases);
}

// Behind a start in the top left corner there is no room for a head.
TEST_F(HuminOldCheHand, ShortStrokesInTheCornerHaveAPlainStart) {
  density(50);
  const auto starts = [](CbRenderer renderer, uint16_t y) {
    const auto at = [&](int i) { return CbPoint{7, static_cast<uint16_t>(y + 10 * i)}; };
    const CbRendererOutput out = Seg().ctrl(at(0), at(1), at(2), at(3)).draw(renderer, 20);
    return std::vector(out.startRun, out.startRun + out.startRunCount);
  };
  const std::vector centred = {B({0, 9}, {4, 7}, {12, 7}, {16, 9})};
  EXPECT_EQ(starts(CalHuminOldCheShortShu, 4), centred);
  EXPECT_EQ(starts(CalHuminOldCheShortPie, 4), centred);
  EXPECT_EQ(starts(CalHuminOldCheShortShu, 24).size(), 3u);
  EXPECT_NE(starts(CalHuminOldCheShortNa, 4), centred);
}

TEST_F(HuminOldCheHand, DotsAreDrawnAsTheStrokeTheyResemble) {
  density(50);
  struct Case {
    int x, y;  // from the dot's first point to its last
    CbRenderer same;
    int bulge = 0;  // of the first control point, to the left of a level chord
    int points = 8;
    int penWidth = 20;
  };
  for (const Case& c : {
           Case{100, 0, CalKoreanDotContour, 0, 7},
           Case{1, 0, CalKoreanDotContour, 0, 8, 300},
           Case{1, 0, CalHuminOldCheShortHeng, 0, 8, 200},
           Case{0, 0, CalHuminOldCheShortShu, 0, 8, 0},
           Case{100, 0, CalHuminOldCheShortHeng, 10},
           Case{100, 0, CalHuminOldCheShortPie, 11},
           Case{20000, 5359, CalHuminOldCheShortHeng},
           Case{20000, 5360, CalHuminOldCheShortNa},
           Case{20000, -11547, CalHuminOldCheShortHeng},
           Case{20000, -11548, CalHuminOldCheShortNa},
           Case{100, 373, CalHuminOldCheShortNa},
           Case{100, 374, CalHuminOldCheShortShu},
           Case{0, 100, CalHuminOldCheShortShu},
           Case{0, -100, CalHuminOldCheShortNa},
           Case{-100, 374, CalHuminOldCheShortShu},
           Case{-100, 373, CalHuminOldCheShortPie},
           Case{-100, -374, CalHuminOldCheShortPie},
       }) {
    SCOPED_TRACE(testing::Message() << c.x << ' ' << c.y << ", bulge " << c.bulge << ", points " << c.points);
    const CbPoint start = {30000, 30000}, end = cb::move(start, {double(c.x), double(c.y)});
    const Seg dot = Seg(kCbDian)
                        .ctrl(start, cb::move(start, {0, double(-c.bulge)}), end, end)
                        .raw(std::vector<CbPoint>(static_cast<size_t>(c.points), start));
    EXPECT_EQ(Seg(dot).outline(CalHuminOldCheDian, c.penWidth), Seg(dot).outline(c.same, c.penWidth));
  }
}
