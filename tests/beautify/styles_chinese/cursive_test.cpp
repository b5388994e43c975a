// The strokes of the Cursive hand.
#include "beautify/engine/renderers/services.h"
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_shapes.h"
#include "tests/support/brush_strokes.h"

namespace {

using CursiveHand = BrushTest;

constexpr Family kRenderers = {nullptr,      CalCursiveHeng, CalCursiveShu, CalCursivePie,
                               CalCursiveNa, CalCursiveTi,   CalCursiveGou, CalCursiveDian};

}  // namespace

TEST_F(CursiveHand, Dots) {
  const DotCase cases[] = {
      {-8, 8, 0x21, false, true},    // to the left, up to 45 degrees
      {-30, 31, 0x11, true, false},  // steeper
      {40, 30, 0x12, false, false},  // to the right
      {30, 40, 0x11, true, false},   // steep
      {40, 0, 0x21, false, true},    // level and rising
      {-40, 0, 0x11, false, true},  {0, -40, 0x11, false, true},
  };
  ExpectDots(CalCursiveDian, cases);

  density(38);
  Seg right = Dot({100, 100}, {140, 100}).length(40);
  EXPECT_EQ(Pieces(right.draw(CalCursiveDian, 100)),
            (std::vector{B({119, 119}, {100, 119}, {100, 81}, {109, 62}), B({109, 62}, {109, 81}, {114, 81}, {119, 81}),
                         B({119, 81}, {126, 81}, {133, 81}, {140, 81}), B({140, 81}, {140, 81}, {140, 81}, {140, 81}),
                         B({119, 119}, {126, 119}, {133, 119}, {140, 81})}));
  EXPECT_EQ(right.flagsNow(), 0x2108);
  EXPECT_EQ(
      Pieces(Dot({140, 100}, {100, 100}).draw(CalCursiveDian, 100)),
      (std::vector{B({168, 100}, {140, 119}, {140, 119}, {140, 119}), B({140, 119}, {126, 119}, {100, 100}, {113, 62}),
                   B({113, 62}, {113, 62}, {113, 62}, {113, 62}), B({168, 100}, {126, 81}, {113, 81}, {113, 62})}));

  const auto plain = Dot({100, 100}, {140, 130}).flags(0);
  EXPECT_EQ(Seg(plain).outline(CalCursiveDian, 50), Seg(plain).outline(CalDefaultDian, 50));
}

TEST_F(CursiveHand, StrokesGetEndsForTheirPlaceAndLength) {
  density(50);
  const EndsCase cases[] = {
      {kCbHeng, kCbMain, kCbWhole, 40, 0x22},
      {kCbHeng, kCbMain, kCbWhole, 159, 0x22},
      {kCbHeng, kCbMain, kCbWhole, 160, 0x32},
      {kCbHeng, kCbMain, kCbWhole, 160, 0x12, nullptr, 0, 100},
      {kCbHeng, kCbMain, kCbWhole, 160, 0x31, nullptr, 100, 0},
      {kCbHeng, kCbMain, kCbFirst, 119, 0x21},
      {kCbHeng, kCbMain, kCbFirst, 120, 0x21},
      {kCbHeng, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbHeng, kCbMain, kCbLast, 300, 0x12},
      {kCbHeng, kCbMain, kCbLast, 300, 0x11, nullptr, 100, 0},
      {kCbHeng, 0, kCbWhole, 300, 0x11},
      {kCbHeng, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},

      {kCbShu, kCbMain, kCbFirst, 120, 0x11},
      {kCbShu, kCbMain, kCbFirst, 121, 0x21},
      {kCbShu, kCbMain, kCbFirst, 121, 0x11, CalDefaultStyle2, 0, 100},
      {kCbShu, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},

      {kCbPie, kCbMain, kCbWhole, 159, 0x11},
      {kCbPie, kCbMain, kCbWhole, 161, 0x23},
      {kCbPie, kCbMain, kCbWhole, 161, 0x13, nullptr, 0, 100},
      {kCbPie, kCbMain, kCbWhole, 161, 0x21, nullptr, 100, 0},
      {kCbPie, kCbMain, kCbFirst, 300, 0x31},
      {kCbPie, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle2, 0, 100},
      {kCbPie, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbPie, kCbMain, kCbLast, 161, 0x13},

      {kCbNa, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle},
      {kCbNa, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbNa, 0, kCbFirst, 300, 0x11},
      {kCbTi, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle},
      {kCbTi, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbTi, kCbMain, kCbWhole, 300, 0x11, nullptr, 0, 100},
      {kCbGou, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle},
  };
  ExpectEnds(kRenderers, cases);
  ExpectShortStrokesAreDots(kRenderers);
  for (int type = kCbHeng; type <= kCbGou; ++type) ExpectRefusal(kRenderers[type]);
}

TEST_F(CursiveHand, Outlines) {
  density(38);
  const CbBezier level = B({100, 200}, {200, 203}, {300, 207}, {400, 210});
  const CbBezier down = B({200, 100}, {203, 200}, {207, 300}, {210, 400});
  const CbBezier rising = B({100, 400}, {200, 330}, {300, 260}, {400, 190});
  struct Case {
    int type, location;
    CbBezier centre;
    int runs;
    std::vector<CbBezier> pieces;
  };
  const Case cases[] = {
      {kCbHeng,
       kCbWhole,
       level,
       0x32,
       {B({159, 216}, {129, 208}, {100, 200}, {96, 184}), B({96, 184}, {92, 168}, {100, 152}, {115, 160}),
        B({115, 160}, {100, 168}, {130, 176}, {160, 185}), B({160, 185}, {239, 187}, {315, 189}, {375, 192}),
        B({375, 192}, {375, 192}, {337, 158}, {337, 158}), B({337, 158}, {416, 194}, {415, 233}, {374, 223}),
        B({159, 216}, {238, 218}, {314, 220}, {374, 223})}},
      {kCbHeng,
       kCbLast,
       level,
       0x12,
       {B({129, 215}, {129, 215}, {130, 184}, {130, 184}), B({130, 184}, {200, 187}, {272, 188}, {344, 180}),
        B({344, 180}, {400, 183}, {437, 195}, {414, 225}), B({414, 225}, {399, 225}, {399, 225}, {343, 222}),
        B({129, 215}, {199, 218}, {271, 219}, {343, 222})}},
      {kCbShu,
       kCbWhole,
       down,
       0x11,
       {B({192, 100}, {192, 84}, {200, 84}, {200, 100}), B({200, 100}, {216, 178}, {218, 258}, {238, 298}),
        B({238, 298}, {243, 338}, {218, 369}, {194, 400}), B({192, 100}, {186, 200}, {189, 300}, {194, 400})}},
      {kCbShu,
       kCbFirst,
       down,
       0x21,
       {B({185, 144}, {168, 100}, {167, 92}, {191, 106}), B({191, 106}, {203, 113}, {215, 121}, {216, 143}),
        B({216, 143}, {217, 187}, {219, 279}, {224, 368}), B({224, 368}, {224, 368}, {193, 369}, {193, 369}),
        B({185, 144}, {186, 188}, {188, 280}, {193, 369})}},
      {kCbTi,
       kCbWhole,
       rising,
       0x21,
       {B({157, 376}, {108, 412}, {91, 387}, {106, 356}), B({106, 356}, {115, 369}, {127, 360}, {140, 351}),
        B({140, 351}, {223, 292}, {306, 234}, {391, 177}), B({391, 177}, {391, 177}, {391, 177}, {391, 177}),
        B({157, 376}, {241, 317}, {324, 259}, {391, 177})}},
      {kCbTi,
       kCbLast,
       rising,
       0x11,
       {B({132, 394}, {132, 394}, {115, 369}, {115, 369}), B({115, 369}, {207, 305}, {299, 241}, {391, 177}),
        B({391, 177}, {391, 177}, {391, 177}, {391, 177}), B({132, 394}, {238, 330}, {328, 266}, {391, 177})}},
  };
  for (const Case& c : cases) {
    SCOPED_TRACE(testing::Message() << "type " << c.type << ", location " << c.location);
    Seg stroke(c.type, c.location);
    stroke.ctrl(c.centre[0], c.centre[1], c.centre[2], c.centre[3]).widths(50, 50, 50, 50).flags(kCbMain);
    stroke.length(cb::distance(c.centre[0], c.centre[3]));
    EXPECT_EQ(Pieces(stroke.draw(kRenderers[c.type], 80)), c.pieces);
    EXPECT_EQ(stroke.flagsNow(), c.runs << 8 | kCbMain);
  }

  Seg first(kCbHeng, kCbFirst);
  first.ctrl(level[0], level[1], level[2], level[3]).widths(50, 50, 50, 50).flags(kCbMain);
  CbRendererOutput out = first.length(cb::distance(level[0], level[3])).draw(CalCursiveHeng, 80);
  EXPECT_EQ(out.startRun[0], B({159, 221}, {81, 225}, {75, 214}, {84, 183}));
  EXPECT_EQ(out.startRun[1], B({84, 183}, {100, 168}, {100, 168}, {126, 181}));
  // A thin pen cuts less than a pixel off, and the start has nothing to point with.
  out = first.length(3000).draw(CalCursiveHeng, 1);
  EXPECT_EQ(out.startRunCount, 1);
  EXPECT_EQ(out.startRun[0], cb::straight(out.lowerSide[0], out.upperSide[0]));
}

TEST_F(CursiveHand, LeftFallingOutlines) {
  const cb::SideFrame frame = {.centre = B({300, 100}, {270, 160}, {230, 240}, {200, 300}),
                               .upper = B({309, 104}, {279, 164}, {239, 244}, {209, 304}),
                               .lower = B({291, 96}, {261, 156}, {221, 236}, {191, 296}),
                               .pen = 19,
                               .length = 250,
                               .startWidth = 19.7};
  const auto draw = [&](int location) {
    return Pieces(Shaped(cb::shapeCursivePie, Seg(kCbPie, location).flags(kCbMain), frame));
  };
  EXPECT_EQ(draw(kCbFirst),
            (std::vector{
                B({276, 126}, {291, 96}, {290, 86}, {289, 76}), B({289, 76}, {288, 66}, {297, 70}, {307, 84}),
                B({307, 84}, {308, 94}, {309, 104}, {294, 134}), B({294, 134}, {279, 164}, {239, 244}, {209, 304}),
                B({209, 304}, {209, 304}, {191, 296}, {191, 296}), B({276, 126}, {261, 156}, {221, 236}, {191, 296})}));
  EXPECT_EQ(
      draw(kCbWhole),
      (std::vector{B({278, 121}, {280, 106}, {283, 92}, {285, 93}), B({285, 93}, {293, 104}, {302, 116}, {296, 129}),
                   B({296, 129}, {283, 154}, {250, 220}, {223, 275}), B({223, 275}, {209, 304}, {200, 300}, {191, 296}),
                   B({191, 296}, {191, 286}, {198, 266}, {205, 247}), B({205, 247}, {205, 247}, {205, 267}, {205, 267}),
                   B({278, 121}, {265, 146}, {232, 212}, {205, 267})}));
}

TEST_F(CursiveHand, ShapesOfTheEnds) {
  density(50);
  const ShapeCase cases[] = {
      {kCbHeng,
       kCbWhole,
       100,
       {B({1086, 1009}, {1074, 1010}, {1049, 1010}, {1024, 999}),
        B({1024, 999}, {1000, 988}, {1000, 987}, {1049, 988})},
       {B({1249, 987}, {1300, 990}, {1305, 1000}, {1305, 1010}),
        B({1305, 1010}, {1305, 1012}, {1300, 1012}, {1249, 1009})}},
      {kCbShu,
       kCbFirst,
       100,
       {B({989, 1044}, {990, 1000}, {1000, 1000}, {1004, 1044})},
       {B({1010, 1270}, {1010, 1270}, {990, 1270}, {990, 1270})}},
      {kCbShu,
       kCbLast,
       100,
       {B({990, 1030}, {990, 1030}, {1010, 1030}, {1010, 1030})},
       {B({1019, 1245}, {1020, 1300}, {990, 1300}, {979, 1245})}},
      {kCbPie,
       kCbWhole,
       100,
       {B({992, 994}, {998, 986}, {1002, 989}, {996, 997})},
       {B({863, 1207}, {828, 1266}, {812, 1224}, {847, 1175})}},
      {kCbNa,
       kCbWhole,
       100,
       {B({1003, 996}, {998, 993}, {997, 986}, {1006, 992})},
       {B({1197, 1135}, {1246, 1172}, {1249, 1175}, {1247, 1186}),
        B({1247, 1186}, {1241, 1194}, {1228, 1196}, {1141, 1183}),
        B({1141, 1183}, {1173, 1167}, {1162, 1148}, {1148, 1133})}},
      {kCbNa,
       kCbLast,
       100,
       {B({1018, 1026}, {1018, 1026}, {1030, 1010}, {1030, 1010})},
       {B({1202, 1139}, {1246, 1172}, {1249, 1175}, {1247, 1186}),
        B({1247, 1186}, {1241, 1204}, {1222, 1214}, {1140, 1205}),
        B({1140, 1205}, {1172, 1189}, {1178, 1181}, {1161, 1143})}},
      {kCbNa,
       kCbWhole,
       300,
       {B({1003, 996}, {998, 993}, {997, 986}, {1006, 992})},
       {B({1246, 1172}, {1240, 1180}, {1168, 1137}, {1153, 1127})}},
      {kCbGou,
       kCbWhole,
       300,
       {B({1015, 1020}, {1000, 1030}, {1000, 1010}, {1000, 990})},
       {B({1307, 1000}, {1307, 1000}, {1307, 1000}, {1307, 1000})}},
  };
  ExpectShapes(kRenderers, cases);
  // Steep right-falling strokes.
  Seg steep(kCbNa, kCbWhole);
  steep.ctrl({1000, 1000}, {1060, 1080}, {1120, 1160}, {1180, 1240}).flags(kCbMain);
  EXPECT_EQ(Pieces(Seg(steep).length(100).draw(CalCursiveNa, 20)),
            (std::vector{B({1021, 1045}, {992, 1006}, {1000, 1000}, {1033, 1036}),
                         B({1033, 1036}, {1067, 1073}, {1131, 1150}, {1165, 1187}),
                         B({1165, 1187}, {1196, 1228}, {1178, 1253}, {1144, 1209}),
                         B({1021, 1045}, {1051, 1085}, {1111, 1165}, {1144, 1209})}));
  EXPECT_EQ(Pieces(Seg(steep).length(300).draw(CalCursiveNa, 20)),
            (std::vector{B({1004, 997}, {1001, 993}, {1002, 986}, {1008, 994}),
                         B({1008, 994}, {1063, 1067}, {1119, 1132}, {1147, 1169}),
                         B({1147, 1169}, {1191, 1195}, {1223, 1171}, {1271, 1135}),
                         B({1271, 1135}, {1276, 1158}, {1194, 1231}, {1183, 1243}),
                         B({1183, 1243}, {1175, 1249}, {1164, 1252}, {1151, 1235}),
                         B({1004, 997}, {1061, 1073}, {1103, 1154}, {1151, 1235})}));
  // The left side of a box leans, but has no flick, which would fill the box.
  Seg side(kCbNa, kCbWhole);
  side.ctrl({1000, 1000}, {1030, 1100}, {1060, 1200}, {1090, 1300}).flags(kCbMain);
  EXPECT_EQ(Seg(side).length(300).outline(CalCursiveNa, 20), Seg(side).length(100).outline(CalCursiveNa, 20));
}
