// The strokes of the clerical hand.
#include "beautify/engine/renderers/services.h"
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_shapes.h"
#include "tests/support/brush_strokes.h"

namespace {

using ClericalHand = BrushTest;

constexpr Family kRenderers = {nullptr,    CalLiShuHeng, CalLiShuShu, CalLiShuPie,
                               CalLiShuNa, CalLiShuTi,   CalLiShuGou, CalLiShuDian};

}  // namespace

TEST_F(ClericalHand, Dots) {
  density(38);
  // Each direction by the run at its end, for a dot whose flags say nothing.
  const std::pair<CbPoint, CbBezier> cases[] = {
      {{440, 400}, B({433, 381}, {440, 381}, {440, 400}, {433, 409})},
      {{360, 400}, B({366, 419}, {360, 419}, {360, 400}, {366, 390})},
      {{392, 408}, B({406, 419}, {405, 421}, {378, 394}, {379, 392})},
      {{370, 431}, B({390, 435}, {388, 438}, {319, 417}, {333, 411})},
      {{408, 408}, B({419, 392}, {421, 394}, {394, 421}, {392, 419})},
      {{400, 440}, B({447, 433}, {457, 440}, {381, 433}, {381, 429})},
  };
  for (const auto& [last, end] : cases) {
    SCOPED_TRACE(testing::Message() << last);
    Seg dot = Dot({400, 400}, last).flags(0);
    EXPECT_EQ(dot.draw(CalLiShuDian, 100).endRun[0], end);
    EXPECT_EQ(dot.flagsNow(), 0x1100);
  }
}

TEST_F(ClericalHand, StrokesGetEndsForTheirPlaceAndLength) {
  density(50);
  const EndsCase cases[] = {
      {kCbShu, kCbMain, kCbWhole, 40, 0x12},
      {kCbHeng, kCbMain, kCbWhole, 180, 0x11},
      {kCbHeng, kCbMain, kCbWhole, 181, 0x22},
      {kCbHeng, kCbMain, kCbWhole, 181, 0x12, nullptr, 0, 100},
      {kCbHeng, kCbMain, kCbWhole, 181, 0x21, nullptr, 100, 0},
      {kCbHeng, kCbMain, kCbFirst, 120, 0x11},
      {kCbHeng, kCbMain, kCbFirst, 121, 0x21},
      {kCbHeng, kCbMain, kCbFirst, 121, 0x11, CalDefaultStyle2, 0, 100},
      {kCbHeng, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbHeng, kCbMain, kCbLast, 300, 0x11, CalDefaultStyle2, 100, 0},

      {kCbShu, 0, kCbWhole, 300, 0x11},
      {kCbShu, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbShu, kCbMain, kCbFirst, 300, 0x11, CalDefaultStyle2, 0, 100},
      {kCbShu, kCbMain, kCbLast, 300, 0x11, CalDefaultStyle2, 100, 0},

      {kCbPie, kCbMain, kCbWhole, 159, 0x11},
      {kCbPie, kCbMain, kCbWhole, 161, 0x12},
      {kCbPie, kCbMain, kCbLast, 161, 0x11, CalDefaultStyle2, 100, 0},
      {kCbPie, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},

      {kCbNa, kCbMain, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbNa, kCbMain, kCbLast, 300, 0x11, CalDefaultStyle2, 100, 0},
      {kCbTi, 0, kCbFirst, 300, 0x11, CalDefaultStyle},
      {kCbTi, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},
      {kCbGou, 0, kCbFirst, 300, 0x11, CalDefaultStyle},
      {kCbGou, 0, kCbMiddle, 300, 0x11, CalDefaultStyle2},
  };
  ExpectEnds(kRenderers, cases);
  ExpectShortStrokesAreDots(kRenderers);
  for (int type : {kCbHeng, kCbShu, kCbPie, kCbTi, kCbGou}) ExpectRefusal(kRenderers[type]);
}

// On sides handed in.
TEST_F(ClericalHand, VerticalAndRightFallingOutlines) {
  const cb::SideFrame down = {.centre = B({200, 100}, {202, 180}, {204, 260}, {205, 340}),
                              .upper = B({210, 100}, {212, 180}, {214, 260}, {215, 340}),
                              .lower = B({190, 100}, {192, 180}, {194, 260}, {195, 340}),
                              .pen = 19,
                              .length = 240,
                              .startWidth = 20};
  EXPECT_EQ(
      Pieces(Shaped(cb::shapeLiShuShu, Seg(kCbShu, kCbWhole).flags(kCbMain), down)),
      (std::vector{B({191, 140}, {190, 100}, {210, 100}, {211, 140}), B({211, 140}, {212, 180}, {214, 260}, {219, 286}),
                   B({219, 286}, {224, 313}, {210, 340}, {205, 340}), B({205, 340}, {200, 340}, {184, 313}, {189, 286}),
                   B({191, 140}, {192, 180}, {194, 260}, {189, 286})}));
  EXPECT_EQ(Pieces(Shaped(cb::shapeLiShuShu, Seg(kCbShu, kCbFirst), down))[0],
            B({193, 140}, {195, 100}, {205, 100}, {208, 140}));
  EXPECT_EQ(Pieces(Shaped(cb::shapeLiShuShu, Seg(kCbShu, kCbFirst).flags(kCbMain), down))[0],
            B({193, 140}, {195, 100}, {200, 100}, {206, 140}));

  const cb::SideFrame right = {.centre = B({100, 100}, {150, 180}, {200, 260}, {240, 330}),
                               .upper = B({107, 96}, {157, 176}, {207, 256}, {247, 326}),
                               .lower = B({93, 104}, {143, 184}, {193, 264}, {233, 334}),
                               .pen = 19,
                               .length = 300,
                               .startWidth = 16.12};
  EXPECT_EQ(
      Pieces(Shaped(cb::shapeLiShuNa, Seg(kCbNa, kCbWhole).flags(kCbMain), right)),
      (std::vector{B({118, 144}, {93, 104}, {100, 100}, {128, 138}), B({128, 138}, {157, 176}, {182, 216}, {206, 252}),
                   B({206, 252}, {231, 288}, {258, 319}, {264, 321}), B({264, 321}, {264, 326}, {233, 334}, {213, 329}),
                   B({118, 144}, {143, 184}, {193, 325}, {213, 329})}));
}

TEST_F(ClericalHand, ShapesOfTheEnds) {
  density(50);
  const ShapeCase cases[] = {
      {kCbHeng,
       kCbWhole,
       300,
       {B({1019, 1023}, {1000, 1031}, {980, 1031}, {980, 1021}),
        B({980, 1021}, {984, 1001}, {1000, 1000}, {1019, 997})},
       {B({1281, 998}, {1300, 1001}, {1320, 1006}, {1320, 1011}),
        B({1320, 1011}, {1300, 1036}, {1281, 1031}, {1236, 1020})}},
      {kCbHeng,
       kCbWhole,
       150,
       {B({1049, 1013}, {1000, 1018}, {1000, 998}, {1049, 993})},
       {B({1249, 993}, {1300, 998}, {1300, 1018}, {1249, 1013})}},
      {kCbHeng,
       kCbWhole,
       100,
       {B({1049, 1009}, {1000, 1010}, {1000, 1000}, {1049, 994})},
       {B({1249, 994}, {1300, 1000}, {1300, 1010}, {1249, 1009})}},
      {kCbHeng,
       kCbFirst,
       300,
       {B({1063, 1012}, {1019, 1018}, {1000, 1021}, {985, 1003}), B({985, 1003}, {985, 998}, {1000, 993}, {1019, 992})},
       {B({1290, 990}, {1290, 990}, {1290, 1010}, {1290, 1010})}},
      {kCbPie,
       kCbWhole,
       300,
       {B({961, 1033}, {992, 994}, {1000, 1000}, {973, 1042})},
       {B({890, 1175}, {872, 1205}, {828, 1246}, {812, 1246}), B({812, 1246}, {812, 1234}, {827, 1180}, {864, 1146})}},
      {kCbPie,
       kCbLast,
       100,
       {B({974, 1018}, {974, 1018}, {990, 1030}, {990, 1030})},
       {B({852, 1208}, {824, 1243}, {816, 1237}, {840, 1199})}},
      {kCbNa,
       kCbWhole,
       300,
       {B({1033, 1037}, {994, 1008}, {1000, 1000}, {1042, 1025})},
       {B({1204, 1143}, {1243, 1176}, {1237, 1184}, {1195, 1155})}},
      {kCbTi,
       kCbWhole,
       300,
       {B({1057, 1009}, {1000, 1010}, {1000, 990}, {1049, 989})},
       {B({1300, 990}, {1300, 990}, {1300, 990}, {1300, 990})}},
      {kCbGou,
       kCbWhole,
       300,
       {B({1000, 1010}, {1000, 1030}, {1000, 1010}, {1000, 990})},
       {B({1242, 994}, {1300, 1000}, {1300, 1010}, {1279, 1009})}},
  };
  ExpectShapes(kRenderers, cases);
  Seg flat(kCbPie, kCbLast);
  flat.ctrl({1000, 1000}, {920, 1060}, {840, 1120}, {760, 1180}).flags(kCbMain);
  EXPECT_EQ(Pieces(flat.draw(CalLiShuPie, 20)), (std::vector{B({986, 998}, {986, 998}, {998, 1014}, {998, 1014}),
                                                             B({998, 1014}, {917, 1071}, {844, 1129}, {805, 1158}),
                                                             B({805, 1158}, {766, 1188}, {756, 1134}, {776, 1120}),
                                                             B({986, 998}, {905, 1055}, {816, 1092}, {776, 1120})}));
  Seg steep(kCbTi, kCbLast);
  steep.ctrl({1000, 1000}, {1060, 920}, {1120, 840}, {1180, 760});
  EXPECT_EQ(Pieces(steep.draw(CalLiShuTi, 20)), (std::vector{B({1014, 998}, {1014, 998}, {998, 986}, {998, 986}),
                                                             B({998, 986}, {1051, 910}, {1105, 841}, {1134, 794}),
                                                             B({1134, 794}, {1164, 748}, {1172, 754}, {1149, 805}),
                                                             B({1014, 998}, {1067, 922}, {1126, 857}, {1149, 805})}));
}
