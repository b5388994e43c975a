// From points to segments: where strokes are cut, what the pieces are called, how they relate, how wide they are drawn.
#include "beautify/engine/segments/segment.h"
#include "beautify/engine/segments/analyze.h"
#include "beautify/engine/segments/classify.h"
#include "beautify/engine/segments/width_rhythm.h"
#include "tests/support/seg_builder.h"

namespace {

using Widths = std::vector<int>;

class Segments : public testing::Test {
 protected:
  // The records of the area still hold an earlier character.
  void SetUp() override { std::fill_n(reinterpret_cast<uint8_t*>(area()), kCbSegmentAreaSize, uint8_t{0xEE}); }

  CbSegment* area() { return CbSegmentArea(engine.block()); }
  int divide(const Ink& ink, double dotSize = 12, int expected = 0) {
    points_.reset(new CbPoint[static_cast<size_t>(ink.pairs())]);
    const CbPoint* p = reinterpret_cast<const CbPoint*>(ink.words().data());
    std::copy(p, p + ink.pairs(), points_.get());
    int count = 0;
    EXPECT_EQ(DivideStroke(points_.get(), ink.pairs(), area(), &count, dotSize), expected);
    EXPECT_EQ(CbPoolTop(), 0);
    return count;
  }
  int analyze(int n, double* mean) {
    return SmoothSegment(area(), n) | AnalyzeSegment(area(), n, mean) | AdjustSegmentType(area(), n);
  }
  int first(int i) { return static_cast<int>(area()[i].points - points_.get()); }
  int last(int i) { return first(i) + area()[i].pointCount - 1; }

  Engine engine;

 private:
  std::unique_ptr<CbPoint[]> points_;
};

TEST_F(Segments, StrokesAreCutAtCorners) {
  ASSERT_EQ(divide(Ink().line(100, 100, 390, 100).line(390, 110, 390, 400).up().line(60, 300, 450, 300).up()), 3);
  struct {
    int first, last, segId, location, type;
  } const expected[] = {
      {0, 29, 1 | kCbCutAtCorner, kCbFirst, kCbHeng},
      {29, 59, 1 | kCbCutAtEnd, kCbLast, kCbShu},
      {61, 100, 2 | kCbCutAtEnd, kCbWhole, kCbHeng},
  };
  for (int i = 0; i < 3; ++i) {
    const CbSegment& s = area()[i];
    EXPECT_EQ(first(i), expected[i].first);
    EXPECT_EQ(last(i), expected[i].last);
    EXPECT_EQ(s.segId, expected[i].segId);
    EXPECT_EQ(s.location, expected[i].location);
    EXPECT_EQ(s.strokeType, expected[i].type);
    EXPECT_EQ(s.flags, 0);
    EXPECT_EQ(s.ctrl[0], s.points[0]);
    EXPECT_EQ(s.ctrl[3], s.points[s.pointCount - 1]);
  }

  double mean = 0;
  ASSERT_EQ(analyze(3, &mean), 0);
  EXPECT_DOUBLE_EQ(mean, 980 / 3.0);
  EXPECT_EQ(area()[0].flags, kCbEndContact | kCbMain);
  EXPECT_EQ(area()[1].flags, kCbStartContact | kCbMain);
  EXPECT_EQ(area()[2].flags, kCbMain);
}

// A corner needs four points of its stroke on either side, and of two close ones the sharper cuts.
TEST_F(Segments, CornersNeedRoom) {
  const auto corner = [](int before, int after) {
    return Ink()
        .line(100, 100, 100 + 10 * before, 100)
        .line(100 + 10 * before, 110, 100 + 10 * before, 100 + 10 * after)
        .up();
  };
  EXPECT_EQ(divide(corner(3, 20), 1), 1);
  EXPECT_EQ(divide(corner(4, 20), 1), 2);
  EXPECT_EQ(first(1), 4);
  EXPECT_EQ(divide(corner(20, 3), 1), 1);
  // Two turns of 45 degrees two points apart are equally sharp: both cut, and a dot lies between them.
  ASSERT_EQ(divide(Ink().line(100, 100, 200, 100).point(210, 110).point(220, 120).line(220, 130, 220, 230).up(), 1), 3);
  EXPECT_EQ(area()[1].strokeType, kCbDian);
  EXPECT_EQ(area()[1].pointCount, 3);
}

Ink Wave() {
  Ink wave;
  for (int i = 0; i < 200; ++i)
    wave.point(100 + 5 * i, static_cast<int>(std::lround(300 + 150 * std::sin(i * 0.0631))));
  return wave.up();
}

TEST_F(Segments, WavesAreCutWhereOneCurveCannotFollow) {
  const int n = divide(Wave());
  ASSERT_GT(n, 2);
  EXPECT_GE(area()[0].pointCount, 21);
  for (int i = 1; i < n; ++i) {
    EXPECT_EQ(area()[i].segId, 1 | kCbContinuation);
    EXPECT_EQ(first(i), last(i - 1));
    EXPECT_GE(area()[i].pointCount, i == n - 1 ? 10 : 21);
  }
  EXPECT_EQ(last(n - 1), 199);
  EXPECT_EQ(area()[n - 1].location, kCbLast);

  double mean = 0;
  ASSERT_EQ(analyze(n, &mean), 0);
  for (int i = 1; i < n; ++i) {
    EXPECT_EQ(area()[i].strokeType, area()[0].strokeType);
    EXPECT_EQ(area()[i].flags & kCbMain, area()[0].flags & kCbMain);
  }
}

// With little memory left a stroke is refused, or drawn as ever.
TEST_F(Segments, LittleMemoryBendsNoCurve) {
  const Ink wave = Wave();
  const CbPoint* points = reinterpret_cast<const CbPoint*>(wave.words().data());
  const int n = divide(wave);
  const std::vector<CbSegment> expected(area(), area() + n);
  std::vector<int> statuses;
  for (int room = 0; room < 10000; room += 8) {
    cb_malloc(kCbPoolSize - room);
    int count = 0;
    const int status = DivideStroke(points, wave.pairs(), area(), &count, 12);
    EXPECT_EQ(cb_free(kCbPoolSize - room), 0);
    if (statuses.empty() || status != statuses.back()) statuses.push_back(status);
    if (status != kCbOk) continue;
    ASSERT_EQ(count, n) << room;
    for (int i = 0; i < n; ++i) ASSERT_EQ(area()[i].ctrl, expected[i].ctrl) << "segment " << i << " in " << room;
  }
  EXPECT_EQ(statuses, (std::vector<int>{kCbPointsFull, 1, kCbOk}));
}

TEST_F(Segments, JointsAreSmoothed) {
  const auto joint = [&](CbPoint b) {
    area()[0] = *Seg().ctrl({0, 100}, {50, 100}, {100, 100}, b).get();
    area()[1] = *Seg().ctrl(b, {200, 100}, {250, 100}, {300, 100}).get();
    area()[1].segId = 1 | kCbContinuation;
    SmoothSegment(area(), 2);
  };
  joint({150, 110});
  EXPECT_EQ(area()[0].ctrl[2], (CbPoint{100, 110}));
  EXPECT_EQ(area()[1].ctrl[1], (CbPoint{200, 110}));
  joint({150, 600});
  EXPECT_EQ(area()[0].ctrl[2], (CbPoint{100, 176})) << "two densities at most";
}

TEST_F(Segments, ShortPiecesAreDots) {
  struct {
    Ink ink;
    double dotSize;
    CbBezier ctrl;
    double length;
  } const cases[] = {
      {Ink().point(5, 6).up(), 0, {{{5, 6}, {5, 6}, {5, 6}, {5, 6}}}, 0},
      {Ink().point(5, 6).point(8, 10).up(), 0, {{{5, 6}, {5, 6}, {8, 10}, {8, 10}}}, 5},
      {Ink().point(0, 0).point(9, 9).point(6, 8).up(), 0, {{{0, 0}, {9, 9}, {9, 9}, {6, 8}}}, 10},
      {Ink().line(200, 200, 220, 220, 7).up(), 12, {{{200, 200}, {205, 205}, {215, 215}, {220, 220}}}, std::sqrt(300)},
      // Points on one spot are a dot even for a pen without width.
      {Ink().point(7, 7).point(7, 7).point(7, 7).point(7, 7).up(), 0, {{{7, 7}, {7, 7}, {7, 7}, {7, 7}}}, 0},
  };
  for (const auto& c : cases) {
    ASSERT_EQ(divide(c.ink, c.dotSize), 1);
    EXPECT_EQ(area()->strokeType, kCbDian);
    EXPECT_EQ(area()->location, kCbWhole);
    EXPECT_EQ(area()->ctrl, c.ctrl);
    EXPECT_DOUBLE_EQ(area()->chordLen, c.length);
  }
  const Ink dash = Ink().line(200, 200, 220, 220, 7).up();
  divide(dash, 4);
  EXPECT_EQ(area()->strokeType, kCbNa);
  // The same pen is wider on a dense screen.
  CbSetRect(1280, 1024, 4 * kCbUsualDensity, engine.block());
  divide(dash, 4);
  EXPECT_EQ(area()->strokeType, kCbDian);
}

// A ring may be cut into halves that are shorter than the pen's dots. Only a ring that the pen fills is one. The sides
// of a box are straight, as dots are.
TEST_F(Segments, ARingIsNoDot) {
  for (const int radius : {36, 15}) {
    divide(Ink().arc(300, 300, radius, 90, 450, 20).up(), 50 / 3.);
    EXPECT_EQ(area()->strokeType == kCbDian, radius == 15) << radius;
  }
  const Ink box = Ink().line(300, 300, 360, 300).line(360, 310, 360, 360).line(350, 360, 300, 360);
  ASSERT_EQ(divide(Ink(box).line(300, 350, 300, 305).up(), 50 / 3.), 4);
  for (int i = 0; i < 4; ++i) EXPECT_EQ(area()[i].strokeType, kCbDian) << i;
}

// A hook goes up to the left. So may the last piece of a ring.
TEST_F(Segments, ARingHasNoHook) {
  for (const int end : {100, 250}) {
    ASSERT_EQ(divide(Ink().line(100, 100, 400, 100).line(400, 110, 400, 400).line(390, 390, end, end).up()), 3);
    EXPECT_EQ(area()[2].strokeType, end == 100 ? kCbHu : kCbGou);
  }
}

TEST_F(Segments, ListsWithoutAStroke) {
  EXPECT_EQ(divide(Ink()), 0);
  EXPECT_EQ(divide(Ink().up()), 0);
  EXPECT_EQ(divide(Ink().up().up().up()), 0);
  EXPECT_EQ(divide(Ink().up().line(100, 100, 300, 100).up().up().up()), 1);
  double mean = 1;
  EXPECT_EQ(AnalyzeSegment(area(), 0, &mean), 0);
  EXPECT_EQ(mean, 0);
  EXPECT_EQ(AdjustSegmentType(area(), 0), 1);
}

TEST_F(Segments, NoMoreThanTheAreaHolds) {
  Ink taps;
  for (int i = 0; i < kCbSegmentRoom; ++i) taps.point(i, i).up();
  const CbEngineState before = engine.state();
  EXPECT_EQ(divide(taps), kCbSegmentRoom);
  divide(taps.point(9, 9).up(), 12, kCbSegmentsFull);
  EXPECT_EQ(std::memcmp(&before, &engine.state(), sizeof(before)), 0);
}

TEST_F(Segments, Types) {
  enum Script { kChinese = 25, kKorean = 18, kLatin = 22 };
  struct {
    Script script;
    CbPoint from, c1, c2, to;
    int type, flags;
  } const cases[] = {
      {kChinese, {0, 0}, {30, 0}, {60, 0}, {100, 0}, kCbHeng, 0},
      {kChinese, {100, 0}, {60, 0}, {30, 0}, {0, 0}, kCbPie, 0},
      {kChinese, {50, 0}, {50, 30}, {50, 60}, {50, 100}, kCbShu, 0},
      {kChinese, {50, 100}, {50, 60}, {50, 30}, {50, 0}, kCbTi, 0},
      {kChinese, {0, 100}, {30, 70}, {60, 40}, {100, 0}, kCbTi, 0},
      {kChinese, {0, 0}, {30, 30}, {60, 60}, {100, 100}, kCbNa, 0},
      {kChinese, {0, 0}, {5, 30}, {10, 60}, {20, 100}, kCbShu, 0},
      {kChinese, {100, 0}, {60, 40}, {30, 70}, {0, 100}, kCbPie, 0},
      {kChinese, {20, 0}, {15, 30}, {5, 60}, {0, 100}, kCbShu, 0},
      {kChinese, {100, 100}, {60, 60}, {30, 30}, {0, 0}, kCbGou, 0},
      {kKorean, {100, 100}, {60, 60}, {30, 30}, {0, 0}, kCbHu, 0},
      {kKorean, {0, 0}, {30, 0}, {60, 0}, {100, 0}, kCbHeng, 0},
      {kKorean, {0, 0}, {30, 31}, {60, 0}, {100, 0}, kCbHu, 0},
      {kKorean, {0, 0}, {30, 30}, {60, 0}, {100, 0}, kCbHeng, 0},
      {kKorean, {5, 5}, {5, 5}, {9, 9}, {5, 5}, kCbShu, 0},
      {kKorean, {5, 5}, {6, 5}, {9, 9}, {5, 5}, kCbHu, 0},
      {kLatin, {5, 5}, {9, 5}, {9, 9}, {5, 5}, kCbDian, 0},
      {kLatin, {0, 0}, {30, 0}, {60, 0}, {100, 0}, kCbLine, kCbRight},
      {kLatin, {0, 0}, {30, 30}, {60, 60}, {100, 100}, kCbLine, kCbRight | kCbDown},
      {kLatin, {100, 100}, {100, 60}, {100, 30}, {100, 0}, kCbLine, kCbUp},
      {kLatin, {0, 100}, {30, 140}, {70, 140}, {100, 100}, kCbArcC, kCbRight},
      {kLatin, {0, 100}, {30, 140}, {70, 60}, {100, 100}, kCbArcS, kCbRight},
  };
  for (const auto& c : cases) {
    engine.state().currentStyle = c.script;
    Seg seg = Seg(kCbNoType).ctrl(c.from, c.c1, c.c2, c.to);
    ClassifyStroke(seg.get());
    EXPECT_EQ(seg.get()->strokeType, c.type) << &c - cases;
    EXPECT_EQ(seg.flagsNow(), c.flags) << &c - cases;
  }
}

TEST_F(Segments, WidthsFallAlongAStroke) {
  struct Piece {
    int type, location;
    double length;
  };
  struct {
    const char* name;
    int style, degree;
    std::vector<Piece> pieces;
    std::vector<Widths> widths;
  } const cases[] = {
      {"no rhythm in this style", 25, 20, {{kCbHeng, kCbWhole, 300}}, {{100, 100, 100, 100}}},
      {"no rhythm asked for", 5, 0, {{kCbHeng, kCbWhole, 300}}, {{100, 100, 100, 100}}},
      {"one ramp over two",
       5,
       20,
       {{kCbNa, kCbFirst, 300}, {kCbNa, kCbLast, 300}},
       {{100, 97, 94, 92}, {92, 89, 86, 84}}},
      {"horizontal", 5, 20, {{kCbHeng, kCbWhole, 300}}, {{90, 90, 90, 92}}},
      {"any other", 5, 20, {{kCbShu, kCbWhole, 300}}, {{100, 94, 89, 84}}},
      {"short end", 5, 20, {{kCbShu, kCbLast, 29}}, {{50, 47, 45, 42}}},
      {"long hook", 18, 20, {{kCbGou, kCbMiddle, 301}}, {{50, 47, 45, 42}}},
      {"long hook in a run",
       16,
       20,
       {{kCbNa, kCbFirst, 300}, {kCbGou, kCbMiddle, 301}},
       {{100, 97, 94, 92}, {46, 45, 43, 42}}},
      {"long hook in a run, Korean",
       18,
       20,
       {{kCbNa, kCbFirst, 300}, {kCbGou, kCbMiddle, 301}},
       {{100, 97, 94, 92}, {92, 89, 86, 84}}},
      {"old style", 21, 0, {{kCbHeng, kCbWhole, 300}}, {{80, 80, 80, 80}}},
      {"old style, horizontal", 21, 20, {{kCbHeng, kCbLast, 300}}, {{90, 90, 90, 96}}},
      {"old style, vertical", 21, 20, {{kCbShu, kCbWhole, 300}}, {{85, 80, 80, 85}}},
      {"never below nothing", 5, 250, {{kCbHeng, kCbWhole, 300}}, {{90, 0, 0, 0}}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const int n = static_cast<int>(c.pieces.size());
    for (int i = 0; i < n; ++i) {
      const uint16_t x = static_cast<uint16_t>(100 * i);
      area()[i] = *Seg(c.pieces[i].type, c.pieces[i].location)
                       .ctrl({x, 0}, {static_cast<uint16_t>(x + 30), 0}, {static_cast<uint16_t>(x + 60), 0},
                             {static_cast<uint16_t>(x + 100), 0})
                       .length(c.pieces[i].length)
                       .get();
      area()[i].segId = 1 | kCbCutAtCorner;
    }
    TransformParamYY(area(), n, 300, static_cast<uint16_t>(c.degree), static_cast<uint16_t>(c.style));
    for (int i = 0; i < n; ++i) EXPECT_EQ(Widths(area()[i].widthPct, area()[i].widthPct + 4), c.widths[i]);
  }
}

// A stroke that turns back by 135 degrees at a joint does not go on thinning out.
TEST_F(Segments, SharpTurnsEndARamp) {
  area()[0] = *Seg(kCbNa, kCbFirst).ctrl({0, 0}, {50, 50}, {110, 110}, {100, 100}).length(300).get();
  area()[1] = *Seg(kCbNa, kCbLast).ctrl({100, 100}, {133, 100}, {180, 100}, {200, 100}).length(300).get();
  area()[0].segId = area()[1].segId = 1;
  TransformParamYY(area(), 2, 300, 20, 5);
  for (int i : {0, 1}) EXPECT_EQ(Widths(area()[i].widthPct, area()[i].widthPct + 4), (Widths{100, 94, 89, 84}));
}

}  // namespace
