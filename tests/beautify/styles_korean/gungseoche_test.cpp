// The strokes of the GungSeoChe hand. At density 50 and pen width 20, the pen reaches 10 pixels to either side.
#include "beautify/styles_korean/gungseoche.h"

#include "tests/support/brush_strokes.h"

namespace {

constexpr int kBoth = kCbStartContact | kCbEndContact;

class GungSeoCheHand : public BrushTest {
 protected:
  GungSeoCheHand() { density(50); }
};

// A dot that leads so far from its first point.
Seg Dot(int x, int y, int location = kCbWhole, int flags = 0) {
  return Seg(kCbDian, location)
      .ctrl({400, 400}, cb::toPoint(400 + x / 3, 400 + y / 3), cb::toPoint(400 + 2 * x / 3, 400 + 2 * y / 3),
            cb::toPoint(400 + x, 400 + y))
      .flags(flags);
}

constexpr Family kRenderers = {nullptr,         CalGungSeoCheHeng, CalGungSeoCheShu,  CalGungSeoChePie, CalGungSeoCheNa,
                               CalGungSeoCheTi, nullptr,           CalGungSeoCheDian, CalGungSeoCheHu};

}  // namespace

// Which ends a stroke gets: by its place, what it meets, and its length in pens.
TEST_F(GungSeoCheHand, StrokesGetEndsForWhatTheyMeetAndTheirLength) {
  const EndsCase cases[] = {
      {kCbHeng, kBoth, kCbWhole, 300, 0x11},
      {kCbHeng, kCbEndContact, kCbWhole, 37.4, 0x11},
      {kCbHeng, kCbEndContact, kCbWhole, 37.5, 0x31},
      {kCbHeng, kCbEndContact, kCbWhole, 300, 0x31},
      {kCbHeng, kCbStartContact, kCbWhole, 49.9, 0x21},
      {kCbHeng, kCbStartContact, kCbWhole, 50, 0x33},
      {kCbHeng, 0, kCbWhole, 37.4, 0x11},
      {kCbHeng, 0, kCbWhole, 37.5, 0x33},
      {kCbHeng, 0, kCbWhole, 300, 0x33},
      {kCbHeng, kBoth, kCbFirst, 300, 0x11},
      {kCbHeng, 0, kCbFirst, 100, 0x31},
      {kCbHeng, 0, kCbFirst, 300, 0x31},
      {kCbHeng, 0, kCbLast, 300, 0x12},
      {kCbHeng, 0, kCbMiddle, 300, 0x11, CalDefaultStyle},

      {kCbShu, 0, kCbWhole, 39.9, 0x32, CalGungSeoCheShortShu},
      {kCbShu, kCbEndContact, kCbWhole, 39.9, 0x32, CalGungSeoCheShortShu},
      {kCbShu, 0, kCbWhole, 40, 0x32},
      {kCbShu, kCbEndContact, kCbWhole, 300, 0x31},
      {kCbShu, 0, kCbFirst, 300, 0x31},
      {kCbShu, 0, kCbLast, 300, 0x12},
      {kCbShu, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},

      {kCbPie, kCbStartContact, kCbWhole, 300, 0x11},
      {kCbPie, 0, kCbWhole, 300, 0x31},
      {kCbPie, kBoth, kCbFirst, 300, 0x31},
      {kCbPie, 0, kCbLast, 49.9, 0x11},
      {kCbPie, 0, kCbLast, 50, 0x11},
      {kCbPie, 0, kCbMiddle, 300, 0x11, CalDefaultStyle},

      {kCbNa, 0, kCbWhole, 100, 0x11},
      {kCbNa, 0, kCbMiddle, 100, 0x11, CalDefaultStyle},
      {kCbNa, 0, kCbFirst, 100.1, 0x11, CalGungSeoCheLongNa},
      {kCbNa, 0, kCbMiddle, 100.1, 0x11, CalDefaultStyle},

      {kCbTi, 0, kCbWhole, 300, 0x11},
      {kCbTi, 0, kCbFirst, 300, 0x11, CalDefaultStyle2},
      {kCbTi, 0, kCbMiddle, 300, 0x11, CalDefaultStyle},
      {kCbHu, 0, kCbMiddle, 300, 0x11},
  };
  ExpectEnds(kRenderers, cases);
  for (const int type : {kCbHeng, kCbPie, kCbNa, kCbTi, kCbDian, kCbHu}) ExpectRefusal(kRenderers[type]);
}

// Worked out by hand from straight sides.
TEST_F(GungSeoCheHand, ThinStrokesGetAPointedHead) {
  const CbBezier upper = B({0, 100}, {67, 100}, {133, 100}, {200, 100});
  const CbBezier lower = B({0, 120}, {67, 120}, {133, 120}, {200, 120});
  const cb::SideFrame frame = {B({0, 110}, {67, 110}, {133, 110}, {200, 110}), upper, lower, 10, 200, 20};
  const CbRendererOutput out = Shaped(cb::shapeGungSeoCheHeng, Stroke(kCbHeng, kCbWhole, 200), frame);
  EXPECT_EQ(Pieces(out).size(), 8u);
  EXPECT_EQ(out.startRun[0], B({40, 120}, {34, 120}, {20, 130}, {6, 116}));
  EXPECT_EQ(out.startRun[1], B({6, 116}, {0, 90}, {0, 90}, {10, 92}));
  EXPECT_EQ(out.startRun[2], B({10, 92}, {20, 94}, {20, 100}, {40, 100}));
}

TEST_F(GungSeoCheHand, ThinStrokesEndInAKnobAndDoNotSwellBefore) {
  for (const auto& [length, knob] : {std::pair{125, 100}, {160, 100}, {200, 140}, {600, 540}, {1000, 940}}) {
    SCOPED_TRACE(length);
    const auto at = [length = length](int third) { return cb::toPoint(1000 + third * length / 3.0, 1000); };
    const CbRendererOutput out = Seg(kCbHeng).ctrl(at(0), at(1), at(2), at(3)).draw(CalGungSeoCheHeng, 20);
    EXPECT_NEAR(out.upperSide[3].x, 1000 + knob, 3);
    EXPECT_NEAR(out.lowerSide[3].x, 1000 + knob, 3);
    EXPECT_GE(out.endRun[2][0].y, out.lowerSide[3].y - 1) << "the knob is torn";
  }
}

// Where the finger slips at the end, the last inner point of the fitted curve lies far beside the stroke.
TEST_F(GungSeoCheHand, ASlipBehindACornerMakesNoWedge) {
  const std::vector<CbBezier> outline =
      Seg(kCbHeng, kCbLast).ctrl({1000, 1000}, {1150, 1000}, {1290, 930}, {1300, 1020}).outline(CalGungSeoCheHeng, 20);
  EXPECT_GT(ComputeBoundBox(outline[0].p, static_cast<int>(8 * outline.size())).minY, 950);
}

TEST_F(GungSeoCheHand, DotsAreShapedByTheirSlopeAndPlace) {
  struct Case {
    int x, y, location, flags;  // from the dot's first point to its last
    int runs;                   // pieces of the start, pieces of the end
    CbRenderer same = nullptr;  // draws the very same
  };
  for (const Case& c : {
           Case{100, 56, kCbWhole, 0, 0x11},
           Case{100, 56, kCbWhole, kBoth, 0x11},
           Case{100, 56, kCbWhole, kCbStartContact, 0x21},
           Case{-100, 56, kCbWhole, kCbStartContact, 0x21},
           Case{15, 0, kCbWhole, 0, 0x11},  // the short stroke of a small 석, which reads 식 without it
           Case{15, 0, kCbWhole, kCbStartContact, 0x21},
           Case{100, 57, kCbWhole, kCbStartContact, 0x11},  // neither level nor steep
           Case{50, 137, kCbWhole, 0, 0x11},
           Case{50, 138, kCbWhole, 0, 0x21},
           Case{0, -40, kCbWhole, 0, 0x21},
           Case{100, 56, kCbFirst, kCbStartContact, 0x21},
           Case{100, 57, kCbFirst, 0, 0x11, CalDefaultStyle},
           Case{50, 138, kCbFirst, 0, 0x11},
           Case{100, 0, kCbMiddle, 0, 0x11},
           Case{0, 40, kCbLast, 0, 0x11},
           Case{0, 0, kCbFirst, 0, 0x11, CalKoreanDotContour},
       }) {
    SCOPED_TRACE(testing::Message() << c.x << ' ' << c.y << ", location " << c.location << ", flags " << c.flags);
    Seg dot = Dot(c.x, c.y, c.location, c.flags);
    std::vector<CbPoint> joints;
    for (const CbBezier& piece : dot.outline(CalGungSeoCheDian, 20)) joints.push_back(piece[0]);
    EXPECT_EQ(dot.flagsNow(), c.runs << 8 | c.flags);
    const CbBox box = ComputeBoundBox(joints.data(), static_cast<int>(2 * joints.size()));
    EXPECT_GT(box.maxX - box.minX, 0.8 * std::abs(c.x));
    EXPECT_GT(box.maxY - box.minY, 0.8 * std::abs(c.y));
    if (c.same) {
      EXPECT_EQ(Seg(dot).outline(CalGungSeoCheDian, 20), Seg(dot).outline(c.same, 20));
    }
  }
  const Seg thereAndBack = Dot(0, 0, kCbWhole).raw({{400, 400}, {420, 400}, {400, 400}}).length(28);
  EXPECT_EQ(Seg(thereAndBack).outline(CalGungSeoCheDian, 20), Seg(thereAndBack).outline(CalKoreanDotContour, 20));
  // The band: straight sides at the widths of the two ends.
  EXPECT_EQ(Dot(60, 0, kCbLast).widths(50, 0, 0, 100).outline(CalGungSeoCheDian, 20),
            (std::vector{
                B({400, 405}, {400, 405}, {400, 395}, {400, 395}), B({400, 395}, {420, 393}, {440, 391}, {460, 390}),
                B({460, 390}, {460, 390}, {460, 410}, {460, 410}), B({460, 410}, {440, 408}, {420, 406}, {400, 405})}));
}

// As the hand was drawn when it was settled: a change for one stroke must not show in another.
TEST_F(GungSeoCheHand, Outlines) {
  struct Case {
    const char* what;
    Seg stroke;
    std::vector<CbBezier> outline;
  };
  const Case cases[] = {
      {"level, long and free",
       Stroke(kCbHeng, kCbWhole, 300),
       {B({1039, 1009}, {1033, 1009}, {1019, 1019}, {1006, 1006}), B({1006, 1006}, {981, 980}, {990, 980}, {1002, 982}),
        B({1002, 982}, {1014, 984}, {1019, 989}, {1039, 989}), B({1039, 989}, {1105, 989}, {1171, 988}, {1239, 989}),
        B({1239, 989}, {1254, 989}, {1269, 975}, {1279, 986}), B({1279, 986}, {1300, 1010}, {1279, 1024}, {1266, 1016}),
        B({1266, 1016}, {1254, 1009}, {1239, 1009}, {1239, 1009}),
        B({1239, 1009}, {1171, 1009}, {1105, 1009}, {1039, 1009})}},
      {"level, thick and free",
       Stroke(kCbHeng, kCbWhole, 80),
       {B({1049, 1009}, {1021, 1009}, {984, 1019}, {941, 1007}), B({941, 1007}, {886, 983}, {928, 983}, {967, 984}),
        B({967, 984}, {1006, 985}, {1030, 989}, {1049, 989}), B({1049, 989}, {1099, 989}, {1199, 989}, {1249, 989}),
        B({1249, 989}, {1269, 989}, {1314, 979}, {1349, 992}), B({1349, 992}, {1395, 1019}, {1346, 1019}, {1303, 1015}),
        B({1303, 1015}, {1260, 1011}, {1251, 1009}, {1249, 1009}),
        B({1249, 1009}, {1199, 1009}, {1099, 1009}, {1049, 1009})}},
      {"level, from one stroke to another",
       Stroke(kCbHeng, kCbWhole, 300, kBoth),
       {B({1000, 1010}, {970, 1010}, {970, 990}, {1000, 990}), B({1000, 990}, {1099, 989}, {1199, 989}, {1300, 990}),
        B({1300, 990}, {1330, 990}, {1330, 1010}, {1300, 1010}),
        B({1300, 1010}, {1199, 1009}, {1099, 1009}, {1000, 1010})}},
      {"level, short, from another stroke",
       Stroke(kCbHeng, kCbWhole, 45, kCbStartContact),
       {B({1029, 1009}, {1000, 1010}, {1000, 1005}, {1000, 1005}),
        B({1000, 1005}, {1050, 1000}, {1099, 989}, {1199, 989}), B({1199, 989}, {1249, 989}, {1300, 995}, {1300, 1000}),
        B({1300, 1000}, {1300, 1010}, {1254, 1011}, {1254, 1011}),
        B({1254, 1011}, {1209, 1011}, {1119, 1011}, {1029, 1009})}},
      {"level, short and free",
       Stroke(kCbHeng, kCbWhole, 30),
       {B({1119, 1007}, {1000, 1000}, {1000, 990}, {1049, 989}), B({1049, 989}, {1132, 990}, {1216, 991}, {1300, 993}),
        B({1300, 993}, {1400, 993}, {1370, 1008}, {1270, 1008}),
        B({1270, 1008}, {1194, 1007}, {1149, 1009}, {1119, 1007})}},
      {"level, after a corner",
       Stroke(kCbHeng, kCbLast, 300),
       {B({1010, 1010}, {1010, 1010}, {1010, 990}, {1010, 990}), B({1010, 990}, {1073, 989}, {1137, 989}, {1202, 989}),
        B({1202, 989}, {1227, 989}, {1252, 979}, {1285, 989}), B({1285, 989}, {1304, 999}, {1323, 1009}, {1251, 1009}),
        B({1251, 1009}, {1169, 1009}, {1089, 1009}, {1010, 1010})}},
      {"vertical",
       Stroke(kCbShu, kCbWhole, 300),
       {B({989, 1019}, {989, 1009}, {984, 1004}, {979, 989}), B({979, 989}, {974, 974}, {1009, 999}, {1009, 1003}),
        B({1009, 1003}, {1009, 1007}, {1009, 1013}, {1009, 1019}),
        B({1009, 1019}, {1009, 1108}, {1009, 1198}, {1009, 1289}),
        B({1009, 1289}, {1009, 1309}, {1004, 1314}, {992, 1319}), B({992, 1319}, {992, 1309}, {990, 1304}, {990, 1300}),
        B({990, 1300}, {989, 1205}, {989, 1112}, {989, 1019})}},
      {"vertical and short",
       Stroke(kCbShu, kCbWhole, 30),
       {B({993, 1005}, {993, 1000}, {993, 997}, {992, 994}), B({992, 994}, {991, 991}, {1009, 995}, {1009, 997}),
        B({1009, 997}, {1009, 999}, {1009, 1002}, {1009, 1005}),
        B({1009, 1005}, {1008, 1101}, {1007, 1198}, {1007, 1295}),
        B({1007, 1295}, {1007, 1305}, {1004, 1307}, {991, 1305}), B({991, 1305}, {991, 1300}, {991, 1297}, {991, 1295}),
        B({991, 1295}, {991, 1198}, {992, 1101}, {993, 1005})}},
      {"left-falling",
       Stroke(kCbPie, kCbWhole, 300),
       {B({992, 994}, {995, 990}, {994, 986}, {994, 983}), B({994, 983}, {991, 963}, {996, 972}, {1004, 978}),
        B({1004, 978}, {1012, 984}, {1014, 998}, {1008, 1006}), B({1008, 1006}, {947, 1085}, {880, 1160}, {812, 1234}),
        B({812, 1234}, {812, 1234}, {812, 1234}, {812, 1234}), B({812, 1234}, {871, 1153}, {931, 1073}, {992, 994})}},
      {"left-falling, short, after a corner",
       Stroke(kCbPie, kCbLast, 45),
       {B({992, 994}, {992, 994}, {1008, 1006}, {1008, 1006}), B({1008, 1006}, {918, 1126}, {869, 1183}, {820, 1240}),
        B({820, 1240}, {820, 1240}, {820, 1240}, {820, 1240}), B({820, 1240}, {876, 1158}, {934, 1076}, {992, 994})}},
      {"right-falling",
       Stroke(kCbNa, kCbWhole, 300),
       {B({1000, 1000}, {1000, 1000}, {1000, 1000}, {1000, 1000}),
        B({1000, 1000}, {1086, 1048}, {1165, 1111}, {1246, 1172}),
        B({1246, 1172}, {1263, 1187}, {1251, 1203}, {1234, 1188}),
        B({1234, 1188}, {1153, 1127}, {1071, 1069}, {1000, 1000})}},
      {"right-falling and short",
       Stroke(kCbNa, kCbWhole, 80),
       {B({994, 1008}, {994, 1008}, {994, 1008}, {994, 1008}), B({994, 1008}, {1033, 1037}, {1165, 1111}, {1205, 1141}),
        B({1205, 1141}, {1275, 1193}, {1304, 1240}, {1234, 1188}),
        B({1234, 1188}, {1153, 1127}, {1073, 1067}, {994, 1008})}},
      {"right-falling and short, before a corner",
       Stroke(kCbNa, kCbFirst, 80),
       {B({994, 1008}, {994, 1008}, {997, 1004}, {997, 1004}), B({997, 1004}, {1111, 995}, {1151, 1089}, {1216, 1149}),
        B({1216, 1149}, {1216, 1149}, {1182, 1149}, {1182, 1149}),
        B({1182, 1149}, {1160, 1120}, {1080, 1060}, {994, 1008})}},
      {"rising",
       Seg(kCbTi).ctrl({1000, 1000}, {1100, 980}, {1200, 960}, {1300, 940}).length(300),
       {B({1020, 1004}, {1014, 1006}, {1000, 1000}, {998, 990}), B({998, 990}, {1097, 969}, {1197, 949}, {1298, 930}),
        B({1298, 930}, {1298, 930}, {1298, 930}, {1298, 930}), B({1298, 930}, {1200, 960}, {1100, 988}, {1020, 1004})}},
      {"curved",
       Stroke(kCbHu, kCbWhole, 300),
       {B({1000, 1010}, {983, 1010}, {983, 990}, {1000, 990}), B({1000, 990}, {1099, 989}, {1199, 989}, {1300, 990}),
        B({1300, 990}, {1316, 990}, {1316, 1010}, {1300, 1010}),
        B({1300, 1010}, {1199, 1009}, {1099, 1009}, {1000, 1010})}},
      {"steep dot",
       Dot(5, 40),
       {B({392, 408}, {390, 401}, {384, 396}, {391, 392}), B({391, 392}, {399, 392}, {409, 398}, {408, 406}),
        B({408, 406}, {407, 417}, {407, 428}, {407, 439}), B({407, 439}, {407, 443}, {401, 444}, {401, 440}),
        B({401, 440}, {398, 429}, {395, 418}, {392, 408})}},
      {"steep dot before a corner",
       Dot(5, 40, kCbFirst),
       {B({389, 403}, {390, 400}, {395, 400}, {395, 400}), B({395, 400}, {465, 402}, {421, 423}, {414, 438}),
        B({414, 438}, {414, 438}, {393, 430}, {393, 430}), B({393, 430}, {403, 426}, {401, 413}, {389, 403})}},
      {"level dot",
       Dot(40, 8),
       {B({413, 409}, {400, 400}, {401, 390}, {407, 391}), B({407, 391}, {418, 394}, {429, 397}, {441, 401}),
        B({441, 401}, {454, 403}, {447, 416}, {434, 414}), B({434, 414}, {423, 411}, {417, 412}, {413, 409})}},
      {"level dot from another stroke",
       Dot(40, 8, kCbWhole, kCbStartContact),
       {B({401, 409}, {398, 409}, {398, 404}, {398, 404}), B({398, 404}, {406, 400}, {414, 392}, {427, 395}),
        B({427, 395}, {434, 395}, {440, 402}, {440, 408}), B({440, 408}, {438, 417}, {431, 416}, {431, 416}),
        B({431, 416}, {425, 416}, {413, 412}, {401, 409})}},
      {"level dot before a corner",
       Dot(40, 8, kCbFirst),
       {B({420, 413}, {414, 412}, {406, 418}, {400, 405}), B({400, 405}, {394, 392}, {388, 385}, {401, 385}),
        B({401, 385}, {414, 389}, {427, 393}, {441, 398}), B({441, 398}, {441, 398}, {438, 417}, {438, 417}),
        B({438, 417}, {429, 415}, {420, 413}, {420, 413})}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(c.what);
    Seg stroke = c.stroke;
    EXPECT_EQ(stroke.outline(kRenderers[stroke.get()->strokeType], 20), c.outline);
  }
}
