// From ink to outlines: the roads through the engine, joints, damaged ink.
#include <algorithm>
#include <array>
#include <random>
#include <set>

#include "beautify/engine/geometry/beziers.h"
#include "tests/support/cb_engine.h"

TEST(CbBeautify, ATapBecomesARoundDot) {
  Engine engine;
  EXPECT_EQ(engine.beautify(Ink().point(300, 400).up().end()), kCbOk);
  EXPECT_EQ(engine.bytes(), 72u);
  EXPECT_EQ(engine.state().segmentCount, 4);
  EXPECT_EQ(engine.contours().at(0)[0][0], (CbPoint{312, 400}));
  // A mark before the tap is not the tap.
  EXPECT_EQ(engine.beautify(Ink().up().point(300, 400).up().end()), kCbOk);
  EXPECT_EQ(engine.contours().at(0)[0][0], (CbPoint{312, 400}));

  for (const Ink& nothing : {Ink(), Ink().end(), Ink().up().up().end()}) {
    EXPECT_EQ(engine.beautify(nothing), kCbNoInk);
  }
  EXPECT_EQ(CbBeautifyHwr(nullptr, 1, engine.block(), nullptr, nullptr), kCbNull);
}

TEST(CbBeautify, OneContourAStroke) {
  Engine engine;
  for (int style : {25, 18}) {
    engine.style(style, 50);
    EXPECT_EQ(engine.beautify(TenStrokes()), kCbOk);
    EXPECT_EQ(engine.contours().size(), 10u);
  }
}

// Draws a dot below a stroke, and returns the box round its outline.
CbBox DrawDot(Engine* engine, const Ink& dot) {
  EXPECT_EQ(engine->beautify(Ink().line(200, 200, 600, 220).up().add(dot).up().end()), kCbOk);
  const auto contours = engine->contours();
  EXPECT_GE(contours.size(), 2u);
  return ComputeBoundBox(contours[1][0].p, static_cast<int>(8 * contours[1].size()));
}

int Width(const CbBox& box) { return box.maxX - box.minX; }
int Height(const CbBox& box) { return box.maxY - box.minY; }

// Whatever a style makes of it: a dot drawn inside a character must not vanish.
TEST(CbBeautify, ATapInsideACharacterIsSeen) {
  Engine engine;
  for (int style = 0; style < 34; ++style) {
    SCOPED_TRACE(style);
    engine.style(style, 50);
    const CbBox box = DrawDot(&engine, Ink().point(400, 400));
    EXPECT_GT(Width(box), 5);
    EXPECT_GT(Height(box), 5);
    EXPECT_NEAR(box.minX + box.maxX, 800, 40);
    EXPECT_NEAR(box.minY + box.maxY, 800, 40);
  }
}

// The dots of a colon are of one size, though the finger slips a little at one of them, or trembles for a while.
TEST(CbBeautify, ATapMayMove) {
  Ink trembling;
  for (int i = 0; i < 200; ++i) trembling.point(400 + i * i % 7, 400 + i * i * i % 5);
  const Ink taps[] = {Ink().point(400, 400), Ink().line(400, 400, 401, 400, 1), Ink().line(400, 400, 400, 403, 1),
                      Ink().line(405, 400, 400, 405, 1), trembling};
  Engine engine;
  for (int style = 0; style < 34; ++style) {
    engine.style(style, 50);
    const bool isEven = std::set{17, 19, 20, 21, 27, 28}.contains(style);
    const CbBox still = DrawDot(&engine, taps[0]);
    for (const Ink& tap : taps) {
      SCOPED_TRACE("style " + std::to_string(style) + ", tap " + std::to_string(&tap - taps));
      const CbBox box = DrawDot(&engine, tap);
      if (!isEven) {
        EXPECT_EQ(Width(box), Width(still));
        EXPECT_EQ(Height(box), Height(still));
        continue;
      }
      const auto contours = engine.contours();
      for (const CbBezier& side : contours.at(1)) {
        double x, y;
        GetXY(side, 0.5, &x, &y);
        EXPECT_NEAR(std::hypot(x - 400, y - 400), 19, 6) << "half as wide as the strokes of these even hands";
      }
    }
  }
}

// In little writing a dot is a few pixels long, but goes somewhere.
TEST(CbBeautify, ALittleDashKeepsItsDirection) {
  Engine engine;
  for (const int style : {1, 10, 17, 18, 25}) {
    SCOPED_TRACE(style);
    engine.style(style, 4);  // 3 pixels wide
    const CbBox level = DrawDot(&engine, Ink().line(400, 400, 407, 400, 1));
    const CbBox upright = DrawDot(&engine, Ink().line(400, 400, 400, 407, 1));
    EXPECT_GT(Width(level), Height(level));
    EXPECT_LT(Width(upright), Height(upright));
  }
}

TEST(CbBeautify, DotsGrowWithTheDensityAsStrokesDo) {
  Engine engine;
  const Ink tap = Ink().point(400, 400);
  for (int style = 0; style < 34; ++style) {
    SCOPED_TRACE(style);
    engine.style(style, 24);
    int among[3], alone[3];
    for (const int i : {0, 1, 2}) {
      CbSetRect(1280, 1024, std::array{19u, 38u, 190u}[i], engine.block());
      among[i] = Width(DrawDot(&engine, tap));
      EXPECT_EQ(engine.beautify(Ink(tap).up().end()), kCbOk);
      const auto contours = engine.contours();
      alone[i] = Width(ComputeBoundBox(contours[0][0].p, 32));
    }
    EXPECT_NEAR(double(among[0]) / among[1], 0.5, 0.3);
    EXPECT_NEAR(double(among[2]) / among[1], 5, 1);
    EXPECT_EQ(2 * alone[0], alone[1]);
    EXPECT_EQ(alone[2], 5 * alone[1]);
  }
}

// A finger slips and a dot grows by the density, however thin the pen is: no farther than fits the other strokes.
TEST(CbBeautify, BesideThinPensDotsAreNoBarsAndDropsNoDots) {
  Engine engine;
  for (const auto& [density, pen] : {std::pair{126u, 3}, {189u, 2}, {252u, 2}, {252u, 4}, {480u, 1}}) {
    CbSetRect(1280, 1024, density, engine.block());
    const double width = 0.02 * pen * density;
    for (int style = 0; style < 34; ++style) {
      SCOPED_TRACE(std::to_string(density) + " with a pen of " + std::to_string(pen) + ", style " +
                   std::to_string(style));
      engine.style(style, pen);
      const CbBox dot = DrawDot(&engine, Ink().point(400, 400));
      EXPECT_LT(Width(dot), 2 * width + 8);
      EXPECT_LT(Height(dot), 2 * width + 8);
    }
    engine.style(18, pen);
    const CbBox drop = DrawDot(&engine, Ink().line(425, 400, 400, 425, 5));
    EXPECT_NEAR(Width(drop), 25 + 0.7 * width, 8);
    EXPECT_NEAR(Height(drop), 25 + 0.7 * width, 8);
  }
}

// Most points of a drop lie at its ends, where the finger rests.
TEST(CbBeautify, DropsAreStraightOnDenseScreens) {
  const Ink drop = Ink().line(400, 400, 403, 403, 1).line(403, 403, 445, 445, 15).line(445, 445, 448, 448, 1);
  Engine engine;
  CbSetSlantDir(0, engine.block());
  for (const unsigned density : {126, 189, 252, 480}) {
    CbSetRect(1280, 1024, density, engine.block());
    const int pen = static_cast<int>(std::lround(500.0 / density));  // 10 pixels wide
    for (const int style : {18, 22, 24, 25, 26}) {
      SCOPED_TRACE("density " + std::to_string(density) + ", style " + std::to_string(style));
      engine.style(style, pen);
      const CbBox box = DrawDot(&engine, drop);
      EXPECT_NEAR(Width(box), 52, 8);
      EXPECT_NEAR(Height(box), 52, 8);
      const auto contours = engine.contours();
      for (const CbBezier& b : contours.at(1)) {
        for (const CbPoint p : b.p) EXPECT_LT(std::abs(p.x - p.y) / std::sqrt(2), 9) << b;
      }
    }
  }
}

// How far an outline goes from its ink at the most, or leaves a point of it.
double FarthestFromInk(const std::vector<CbBezier>& contour, const Ink& ink) {
  const CbPoint* first = reinterpret_cast<const CbPoint*>(ink.words().data());
  const std::vector<CbPoint> way(first, first + ink.pairs());
  std::vector<CbPoint> outline;
  for (const CbBezier& b : contour) {
    for (double t = 0; t < 1; t += 0.0625) {
      double x, y;
      GetXY(b, t, &x, &y);
      outline.push_back(cb::toPoint(x, y));
    }
  }
  const auto farthest = [](const std::vector<CbPoint>& from, const std::vector<CbPoint>& to) {
    double most = 0;
    for (const CbPoint p : from) {
      double least = 1e9;
      for (const CbPoint q : to) least = std::min(least, cb::distance(p, q));
      most = std::max(most, least);
    }
    return most;
  };
  return std::max(farthest(way, outline), farthest(outline, way));
}

// Of a quick finger's points, one lies at the start of a dash and all others where it rests at the end.
TEST(CbBeautify, AQuickDashStaysWhereItWasWritten) {
  const Ink dash = Ink().point(400, 400).point(430, 400).point(430, 401).point(430, 400);
  Engine engine;
  for (int style = 0; style < 34; ++style) {
    engine.style(style, 10);
    DrawDot(&engine, dash);
    EXPECT_LT(FarthestFromInk(engine.contours().at(1), dash), 20) << style;
  }
}

TEST(CbBeautify, SmallStrokesKeepTheirShapeOnDenseScreens) {
  const std::pair<const char*, Ink> strokes[] = {
      {"ring of 40 pixels", Ink().arc(400, 400, 20, -90, 255, 3)},
      {"ring of 70 pixels", Ink().arc(400, 400, 35, -90, 255, 3)},
      {"ring of 120 pixels", Ink().arc(400, 400, 60, -90, 255, 3)},
      {"V", Ink().line(400, 400, 440, 500, 3).line(440, 500, 480, 400, 3)},
      {"corner", Ink().line(400, 400, 500, 400, 3).line(500, 400, 490, 500, 3)},
  };
  Engine engine;
  CbSetSlantDir(0, engine.block());
  for (const unsigned density : {126, 189, 252, 480}) {
    CbSetRect(1280, 1024, density, engine.block());
    for (const int style : {18, 20, 22, 25}) {
      engine.style(style, static_cast<int>(std::lround(500.0 / density)));  // 10 pixels wide
      for (const auto& [name, ink] : strokes) {
        DrawDot(&engine, ink);
        EXPECT_LT(FarthestFromInk(engine.contours().at(1), ink), 14)
            << name << ", density " << density << ", style " << style;
      }
    }
  }
}

TEST(CbBeautify, HooksBesideBroadPensAreAsLongOnDenseScreens) {
  const Ink hook = Ink().line(400, 400, 402, 560, 4).line(402, 560, 375, 538, 3);
  Engine engine;
  CbSetSlantDir(0, engine.block());
  for (const int style : {9, 18, 25}) {
    CbSetRect(1280, 1024, kCbUsualDensity, engine.block());
    engine.style(style, 25);  // 19 pixels wide, as the others
    const CbBox usual = DrawDot(&engine, hook);
    for (const auto& [density, pen] : {std::pair{189u, 5}, {320u, 3}, {480u, 2}}) {
      SCOPED_TRACE("style " + std::to_string(style) + ", density " + std::to_string(density));
      CbSetRect(1280, 1024, density, engine.block());
      engine.style(style, pen);
      const CbBox box = DrawDot(&engine, hook);
      EXPECT_NEAR(box.minX, usual.minX, 4);
      EXPECT_NEAR(box.maxY, usual.maxY, 4);
    }
  }
}

// The pieces that a ring is cut into keep their curve, however wide the pen is and though the ends of the ring meet.
// The last piece of the small one goes up to the left, as a hook does. At the end of another the finger rests.
TEST(CbBeautify, ARingStaysRound) {
  Ink resting = Ink().arc(500, 500, 200, -90, 270);
  for (int i = 0; i < 40; ++i) resting.point(500 + i * i % 5, 300 + i * i * i % 3);
  const struct {
    Ink ink;
    std::vector<int> styles, pens;
  } rings[] = {
      {Ink().arc(500, 500, 230, 90, 450), {18, 22, 24}, {50, 70, 90, 120}},
      {Ink().arc(600, 600, 100, -80, -440, 26), {1, 25}, {20}},
      {resting, {18, 22, 24, 25}, {70, 90}},
  };
  Engine engine;
  CbSetSlantDir(0, engine.block());
  for (const auto& [ink, styles, pens] : rings) {
    for (const int style : styles) {
      for (const int pen : pens) {
        engine.style(style, pen);
        ASSERT_EQ(engine.beautify(Ink(ink).up().end()), kCbOk);
        EXPECT_LT(FarthestFromInk(engine.contours().at(0), ink), pen * 0.01 * 38 + 12)
            << style << " with a pen of " << pen;
      }
    }
  }
}

TEST(CbBeautify, AStrokeOverTheEdgeIsStraightUpToIt) {
  Engine engine;
  CbSetSlantDir(0, engine.block());
  engine.style(18, 20);  // 7.6 pixels to either side
  ASSERT_EQ(engine.beautify(Ink().line(-800, -600, 800, 1000).up().end()), kCbOk);
  const auto contours = engine.contours();
  int seen = 0;
  for (const CbBezier& b : contours.at(0)) {
    for (const double t : {0.1, 0.25, 0.5, 0.75}) {
      double x, y;
      GetXY(b, t, &x, &y);
      if (x < 1) continue;
      EXPECT_LT(std::abs(x + 200 - y) / std::sqrt(2), 15) << b;
      ++seen;
    }
  }
  EXPECT_GT(seen, 10);
}

TEST(CbBeautify, OnlyPointsAreInk) {
  Engine engine;
  ASSERT_EQ(engine.beautify(TenStrokes()), kCbOk);
  const uint32_t bytes = engine.bytes();
  EXPECT_EQ(engine.beautify(TenStrokes().end().end()), kCbOk);
  EXPECT_EQ(engine.bytes(), bytes);
}

TEST(CbBeautify, OtherRoads) {
  Engine engine;
  engine.style(25, 50);
  ASSERT_EQ(engine.beautify(TenStrokes()), kCbOk);
  const uint32_t alone = engine.bytes();

  // Contours beside the contours: asked for, or by the style that always has them.
  CbSetOutContourFlag(1, engine.block());
  EXPECT_EQ(engine.beautify(TenStrokes()), kCbOk);
  EXPECT_EQ(engine.bytes(), 2 * alone);
  CbSetOutContourFlag(0, engine.block());
  engine.style(31, 50);
  EXPECT_EQ(engine.beautify(TenStrokes()), kCbOk);
  EXPECT_EQ(engine.contours().size(), 20u);

  // Smoothing only needs no style, and a tap stays a point.
  CbSetBeautifyMode(2, engine.block());
  EXPECT_EQ(engine.beautify(Ink().point(300, 400).up().end()), kCbOk);
  EXPECT_EQ(engine.bytes(), 24u);
}

TEST(CbBeautify, SmallInkIsDrawnEnlargedAndBroughtBack) {
  Engine engine;
  engine.style(25, 10);
  const Ink ink = Ink().line(300, 300, 350, 300, 2).line(350, 300, 350, 320, 2).up().end();
  const auto size = [&] {
    EXPECT_EQ(engine.beautify(ink), kCbOk);
    engine.contours();
    return ComputeBoundBox(reinterpret_cast<const CbPoint*>(engine.result()), static_cast<int>(engine.bytes() / 2));
  };
  const CbBox plain = size();
  CbSetDealLittleStrokeFlag(1, engine.block());
  const CbBox enlarged = size();
  EXPECT_FALSE(plain == enlarged);
  // The drawing begins where the ink began, and is as large but for the pen.
  EXPECT_NEAR(enlarged.minX, 300, 1);
  EXPECT_NEAR(enlarged.minY, 300, 1);
  EXPECT_NEAR(enlarged.maxX, 350, 12);
  EXPECT_NEAR(enlarged.maxY, 320, 12);

  CbSetRect(1280, 1024, 240, engine.block());
  CbSetSlantDir(0, engine.block());
  engine.style(25, 4);
  const Ink ring = Ink().arc(600, 600, 150, -80, -430);
  ASSERT_EQ(engine.beautify(Ink(ring).up().end()), kCbOk);
  EXPECT_LT(FarthestFromInk(engine.contours().at(0), ring), 20) << "whatever lies beside the curves";

  ASSERT_EQ(engine.beautify(Ink().arc(600, 600, 100, -20, -340).up().end()), kCbOk);
  const auto contours = engine.contours();
  double nearest = 99;
  for (const CbBezier& b : contours.at(0)) {
    for (double t = 0; t < 1; t += 0.0625) {
      double x, y;
      GetXY(b, t, &x, &y);
      nearest = std::min(nearest, std::hypot(x - 500, y - 600));
    }
  }
  EXPECT_LT(nearest, 4) << "what lies beside the curves keeps them round";
}

TEST(CbBeautify, InkIsBroughtToAReferenceSizeAndBack) {
  Engine engine;
  engine.style(25, 20);
  CbSetBeautifyMode(1, engine.block());
  engine.state().refSizeSwitch = 1;
  for (int size : {1, 228, 456}) {  // 228: six densities, nothing to scale
    engine.state().refSize = static_cast<uint16_t>(size);
    EXPECT_EQ(engine.beautify(Ink().line(300, 300, 700, 320).up().end()), kCbOk);
    const CbPoint start = engine.contours().at(0)[0][0];
    EXPECT_LT(cb::distance(start, {300, 300}), 100) << size;
  }
}

TEST(CbBeautify, DistortLevelsScaleTheStyle) {
  // Level 0 is a style without cursive and slant, 4 one with all of it, whatever the style says.
  const auto draw = [](int level, int p0, int p1, int p3, int slant) {
    Engine engine;
    engine.style(25, 40);
    for (auto [index, value] : {std::pair{0u, p0}, {1u, p1}, {3u, p3}}) {
      CbSetStyleParam(index, static_cast<uint16_t>(value), engine.block());
    }
    CbSetDistortLevel(static_cast<uint8_t>(level), engine.block());
    CbSetSlantDir(static_cast<uint8_t>(slant), engine.block());
    EXPECT_EQ(engine.beautify(TenStrokes()), kCbOk);
    return std::vector<uint16_t>(engine.result(), engine.result() + engine.bytes() / 2);
  };
  const struct {
    int level, p0, p1, p3, slant;
    int same0, same1, same3, sameSlant;
  } rows[] = {
      {0, 3, 4, 12, 1, 0, 0, 0, 0},  {1, 3, 4, 12, 1, 2, 3, 10, 0}, {1, 1, 2, 2, 1, 0, 1, 0, 0},
      {3, 5, 7, 18, 1, 6, 8, 20, 1}, {3, 1, 2, 6, 2, 3, 4, 10, 2},  {4, 1, 2, 6, 1, 6, 8, 20, 1},
      {9, 3, 4, 12, 1, 3, 4, 12, 1},
  };
  for (const auto& row : rows) {
    EXPECT_EQ(draw(row.level, row.p0, row.p1, row.p3, row.slant),
              draw(2, row.same0, row.same1, row.same3, row.sameSlant))
        << row.level << ' ' << row.p0;
  }
  EXPECT_NE(draw(2, 0, 0, 0, 0), draw(2, 6, 8, 20, 0));
}

// Styles 20 and 21 leave some short ends off their sides.
TEST(CbBeautify, AnyInkGivesClosedContoursOrAStatus) {
  std::mt19937 random(7);
  const auto upTo = [&](int n) { return static_cast<int>(random() % static_cast<unsigned>(n)); };
  Engine engine;
  for (int round = 0; round < 300; ++round) {
    SCOPED_TRACE(round);
    const int style = upTo(34);
    engine.style(style, std::array{0, 1, 10, 50, 100, 65535}[static_cast<size_t>(upTo(6))]);
    for (uint32_t i : {0u, 1u, 2u, 3u, 5u}) CbSetStyleParam(i, static_cast<uint16_t>(upTo(30)), engine.block());
    CbSetRect(1280, 1024, static_cast<uint32_t>(std::array{0, 1, 38, 38, 512}[static_cast<size_t>(upTo(5))]),
              engine.block());
    CbSetDealLittleStrokeFlag(static_cast<uint32_t>(upTo(2)), engine.block());
    const int range = std::array{30, 1200, 1200, 65536}[static_cast<size_t>(upTo(4))];
    Ink ink;
    for (int strokes = upTo(6); strokes >= 0; --strokes) {
      int x = upTo(range), y = upTo(range);
      for (int points = upTo(80); points >= 0; --points) {
        ink.point(x, y);
        const int step = upTo(8) ? 25 : range;
        x = std::clamp(x + upTo(step) - step / 2, 0, 65534);
        y = std::clamp(y + upTo(step) - step / 2, 0, 65535);
      }
      if (upTo(10)) ink.up();
    }
    if (upTo(4)) ink.end();
    if (engine.beautify(ink) == kCbOk) engine.contours(style != 20 && style != 21);
  }
}

TEST(CbBeautify, AnEndlessScribbleStaysInItsMemory) {
  Engine engine;
  engine.style(25, 10);
  CbSetOutContourFlag(1, engine.block());
  const auto zigzag = [](int turns) {
    Ink ink;
    for (int i = 0; i < turns; ++i) ink.line(100, 100 + i % 700, 400, 101 + i % 700, 35);
    return ink.up().end();
  };
  EXPECT_EQ(engine.beautify(zigzag(1500)), kCbOk);  // one stroke of thousands of segments
  EXPECT_EQ(engine.contours().size(), 2u);
  EXPECT_EQ(engine.beautify(zigzag(6000)), kCbPointsFull);
  Ink dashes;
  for (int i = 0; i < 7000; ++i) dashes.line(100 + i % 900, 100, 100 + i % 900, 220, 30).up();
  EXPECT_EQ(engine.beautify(dashes.end()), kCbSegmentsFull);
}
