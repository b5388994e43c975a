// What happens to the points of a character before it is cut into segments.
#include "beautify/engine/points/cursive.h"
#include "beautify/engine/points/resample.h"
#include "beautify/engine/points/shorten_slant.h"
#include "tests/support/cb_engine.h"

namespace {

using Points = std::vector<CbPoint>;
constexpr CbPoint kUp = kCbStrokeEnd;

Points PointsOf(const Ink& ink) {
  const CbPoint* p = reinterpret_cast<const CbPoint*>(ink.words().data());
  return {p, p + ink.pairs()};
}

class InkStages : public testing::Test {
 protected:
  // Runs a stage on a copy of the list that ends where the list does.
  template <typename Stage>
  Points run(const Points& in, Stage stage, int expected = 0) {
    std::unique_ptr<CbPoint[]> ink(new CbPoint[in.size()]), out(new CbPoint[kCbMaxPoints + 1]);
    std::copy(in.begin(), in.end(), ink.get());
    uint16_t count = 0;
    EXPECT_EQ(stage(ink.get(), static_cast<int>(in.size()), out.get(), &count), expected);
    EXPECT_EQ(CbPoolTop(), 0);
    return {out.get(), out.get() + count};
  }
  Points resample(const Points& in, int density = 38, int expected = 0) {
    return run(
        in, [=](auto ink, int n, auto out, auto count) { return CbePreProc_New(ink, n, density, out, count); },
        expected);
  }
  Points fillGaps(const Points& in, int density = 38, int expected = 0) {
    return run(
        in, [=](auto ink, int n, auto out, auto count) { return CbePreProc4LittleStroke(ink, n, density, out, count); },
        expected);
  }
  Points shorten(const Points& in, uint16_t degree) {
    return run(in, [=](auto ink, int n, auto out, auto count) { return TransformParamQB(ink, n, degree, out, count); });
  }
  Points slant(const Points& in, int direction) {
    return run(in,
               [=](auto ink, int n, auto out, auto count) { return TransformParamSTR(ink, n, direction, out, count); });
  }
  Points cursive(const Points& in, uint16_t spread, uint16_t halfWidth, uint16_t reach, int expected = 0) {
    return run(
        in,
        [=](auto ink, int n, auto out, auto count) {
          return TransformParamCS(ink, n, spread, halfWidth, reach, out, count);
        },
        expected);
  }

  Engine engine;
};

TEST_F(InkStages, ResamplingThinsDenseInk) {
  // A piece ends where the points are some 15 pixels from its anchor in sum, and the next starts halfway to the point
  // after that.
  const Points dense = resample(PointsOf(Ink().line(0, 50, 48, 50, 6).up()));
  EXPECT_EQ(dense, (Points{{0, 50}, {12, 50}, {15, 50}, {30, 50}, {33, 50}, {42, 50}, {48, 50}, kUp}));

  EXPECT_EQ(resample({{5, 5}, {15, 5}, {25, 15}, kUp}), (Points{{5, 5}, {15, 5}, {25, 15}, kUp}));
  EXPECT_EQ(resample({kUp, {5, 5}, {90, 5}, kUp, kUp, kCbListEnd}), (Points{{5, 5}, {90, 5}, kUp}));
  EXPECT_EQ(resample({kUp, kCbListEnd}), Points{});
}

TEST_F(InkStages, ResamplingFillsSparseInk) {
  const Points sparse = resample({{100, 100}, {200, 100}, {200, 200}, kUp});
  ASSERT_EQ(sparse.size(), 9u);  // 200 pixels at 30.4 for each step, the end and the mark
  EXPECT_EQ(sparse.front(), (CbPoint{100, 100}));
  EXPECT_EQ(sparse[7], (CbPoint{200, 200}));
}

TEST_F(InkStages, SmallCharactersAreFilledByGap) {
  struct {
    const char* name;
    Points in, out;
  } const cases[] = {
      {"a tap gets a direction", {{50, 50}, kUp}, {{50, 50}, {62, 62}, kUp}},
      {"so does a cluster", {{50, 50}, {53, 50}, {50, 55}, kUp}, {{50, 50}, {62, 62}, kUp}},
      {"a point at the step is kept", {{0, 0}, {12, 0}, kUp}, {{0, 0}, {12, 0}, kUp}},
      {"a wider gap is filled", {{0, 0}, {30, 15}, {30, 30}, kUp}, {{0, 0}, {12, 6}, {30, 15}, {30, 30}, kUp}},
      {"to the left", {{30, 0}, {0, 15}, {0, 25}, {0, 35}, kUp}, {{30, 0}, {18, 6}, {0, 15}, {0, 25}, {0, 35}, kUp}},
      {"three points get a fourth", {{20, 40}, {30, 40}, {40, 40}, kUp}, {{20, 40}, {30, 40}, {40, 40}, {44, 44}, kUp}},
      {"on towards the end of the ink",
       {{20, 40}, {30, 40}, {40, 40}, {43, 38}, kUp},
       {{20, 40}, {30, 40}, {40, 40}, {44, 28}, kUp}},
  };
  for (const auto& c : cases) EXPECT_EQ(fillGaps(c.in), c.out) << c.name;

  // A gap past a quarter of the size is filled with a curve: here six points.
  const Points curve = fillGaps({{0, 100}, {100, 100}, {110, 110}, kUp});
  ASSERT_EQ(curve.size(), 9u);
  EXPECT_EQ(curve[6], (CbPoint{100, 100}));
}

TEST_F(InkStages, SmallCharactersAreSmallerThanTwoDensities) {
  const auto isLittle = [](Ink ink) {
    return IsLittleStrokeWord(reinterpret_cast<const CbPoint*>(ink.data()), 2 * ink.pairs());
  };
  EXPECT_EQ(isLittle(Ink().point(0, 0).point(75, 10)), 1);
  EXPECT_EQ(isLittle(Ink().point(0, 0).point(76, 10)), 0);
  EXPECT_EQ(isLittle(Ink().end()), 1);
  SetForceDealWithLittleStrokeFlag(7);
  EXPECT_EQ(isLittle(Ink().point(0, 0).point(76, 10)), 1);
  SetForceDealWithLittleStrokeFlag(0);
}

TEST_F(InkStages, StrokesAreFilledAtOneSize) {
  std::vector<CbPoint> out(kCbMaxPoints + 1);
  // At the common size of 228 pixels the gaps are 45 wide: curves fill them for the first one only.
  struct {
    int (*fill)(CbPoint*, int, int, CbPoint*, uint16_t*);
    size_t points;
  } const cases[] = {{CbePreProc, 16}, {CbePreProcForTTH, 6}};
  for (const auto& c : cases) {
    Points ink = PointsOf(Ink().line(100, 50, 200, 50, 20).up().point(7, 7).point(8, 7).up());
    uint16_t count = 0;
    EXPECT_EQ(c.fill(ink.data(), static_cast<int>(ink.size()), 38, out.data(), &count), 0);
    EXPECT_NEAR(ink[5].x, 328, 1);
    EXPECT_EQ(ink[8], (CbPoint{8, 7})) << "a speck is not enlarged";
    const auto end = std::find(out.begin(), out.end(), kUp);
    EXPECT_EQ(static_cast<size_t>(end - out.begin()), c.points);
    EXPECT_EQ(out[0], (CbPoint{100, 50}));
    EXPECT_NEAR(end[-1].x, 200, 1);
    EXPECT_TRUE(std::is_sorted(out.begin(), end, [](CbPoint a, CbPoint b) { return a.x < b.x; }));
  }
}

TEST_F(InkStages, InkWithoutLastMarkEndsWithTheList) {
  const Points ink = {{0, 0}, {20, 0}, {40, 0}, {60, 0}};
  EXPECT_EQ(resample(ink).back(), kUp);
  EXPECT_EQ(fillGaps(ink).back(), kUp);
  EXPECT_EQ(shorten(ink, 1).back(), kUp);
  EXPECT_EQ(slant(ink, 1).size(), 5u);
}

TEST_F(InkStages, TooManyPointsAreRefused) {
  Points jumps;
  for (int i = 0; i < 7000; ++i) jumps.push_back({static_cast<uint16_t>(i % 2 ? 4000 : 100), 100});
  jumps.push_back(kUp);
  resample(jumps, 38, kCbPointsFull);
  fillGaps(jumps, 38, kCbPointsFull);
  // Without a density there is no spacing to fill.
  EXPECT_EQ(resample(jumps, 0), jumps);
  EXPECT_EQ(fillGaps(jumps, 0), jumps);
}

TEST_F(InkStages, ShorteningCutsBothEnds) {
  const Points level = PointsOf(Ink().line(100, 100, 290, 100).up());
  const auto between = [](int first, int from, int to, int last) {
    Points points = {{static_cast<uint16_t>(first), 100}};
    for (int x = from; x <= to; x += 10) points.push_back({static_cast<uint16_t>(x), 100});
    points.push_back({static_cast<uint16_t>(last), 100});
    points.push_back(kUp);
    return points;
  };
  EXPECT_EQ(shorten(level, 10), between(147, 150, 240, 242));
  EXPECT_EQ(shorten(level, 11), between(147, 150, 240, 242));
  EXPECT_EQ(shorten(level, 4), between(119, 120, 270, 271));

  // A diagonal stroke has few points in one line with its middle, and loses half as much: an eighth of 118 * sqrt(2).
  const Points diagonal = shorten(PointsOf(Ink().line(100, 100, 218, 218, 2.8284).up()), 10);
  EXPECT_EQ(diagonal.front(), (CbPoint{114, 114}));

  const Points marks = {kUp, {1, 1}, {9, 9}, kUp, kUp, {4, 4}, {4, 4}, {4, 4}, {4, 4}, kUp};
  EXPECT_EQ(shorten(marks, 0), marks);
  EXPECT_EQ(shorten(marks, 10), (Points{{1, 1}, {9, 9}, kUp, {4, 4}, {4, 4}, {4, 4}, {4, 4}, kUp}));
}

TEST_F(InkStages, SlantShearsEachStroke) {
  const Points level = {{100, 200}, {300, 200}, kUp, kUp, {0, 0}, {1000, 0}, kUp};
  EXPECT_EQ(slant(level, 1), (Points{{102, 215}, {298, 185}, kUp, {10, 75}, {990, 0}, kUp}));
  EXPECT_EQ(slant(level, 2), (Points{{102, 185}, {298, 215}, kUp, {10, 0}, {990, 75}, kUp}));
  EXPECT_EQ(slant(level, 3), (Points{{100, 200}, {300, 200}, kUp, {0, 0}, {1000, 0}, kUp}));
  EXPECT_EQ(slant({}, 1), Points{});
}

TEST_F(InkStages, CursiveSmooths) {
  const Points level = PointsOf(Ink().line(100, 100, 290, 100).up());
  Points expected;
  for (int x : {109, 117, 125, 132, 139, 149, 159, 169, 179, 189, 199, 209, 219, 229, 239, 249, 257, 264, 272, 280}) {
    expected.push_back({static_cast<uint16_t>(x), 99});
  }
  expected.push_back(kUp);
  EXPECT_EQ(cursive(level, 3, 4, 0), expected);
  EXPECT_EQ(cursive(level, 3, 0, 0), level) << "a window of one point";
  EXPECT_EQ(cursive(level, 60, 80, 0), cursive(level, 6, 8, 0));

  const Points tiny = PointsOf(Ink().line(100, 100, 120, 100).up());
  EXPECT_EQ(cursive(tiny, 3, 4, 0), tiny);
  EXPECT_EQ(cursive({}, 3, 4, 20), Points{});
}

TEST_F(InkStages, CursiveLinksCloseStrokes) {
  const Points two = PointsOf(Ink().line(100, 100, 210, 100).up().line(230, 100, 340, 100).up());
  EXPECT_EQ(std::count(two.begin(), two.end(), kUp), 2);
  const Points apart = cursive(two, 3, 4, 12), linked = cursive(two, 3, 4, 20);
  EXPECT_EQ(apart.size(), 26u);
  EXPECT_EQ(std::count(apart.begin(), apart.end(), kUp), 2);
  EXPECT_EQ(linked.size(), 26u);
  EXPECT_EQ(std::count(linked.begin(), linked.end(), kUp), 1);
  EXPECT_TRUE(std::is_sorted(linked.begin(), linked.end() - 1, [](CbPoint a, CbPoint b) { return a.x < b.x; }));

  // The window reaches the next stroke, past its first point, only with enough reach.
  EXPECT_EQ(cursive(two, 3, 4, 4)[11], cursive(two, 3, 4, 0)[11]);
  EXPECT_GT(cursive(two, 3, 4, 12)[11].x, cursive(two, 3, 4, 0)[11].x);
}

// A tap beside one stroke is no bridge to it for a stroke far away.
TEST_F(InkStages, CursiveDoesNotReachFarAcrossATap) {
  const Points ink = PointsOf(Ink().line(100, 100, 290, 100).up().point(300, 100).up().line(800, 500, 990, 500).up());
  EXPECT_GE(cursive(ink, 3, 4, 20)[23].x, 800);
}

// The link bends by the point before the last one written. A tap has none: the origin must not take its place.
TEST_F(InkStages, LinkFromATapStaysNearTheInk) {
  const Points linked = cursive(PointsOf(Ink().point(300, 300).up().line(320, 300, 500, 300).up()), 3, 4, 20);
  ASSERT_GT(linked.size(), 10u);
  for (size_t i = 0; i + 1 < linked.size(); ++i) {
    EXPECT_GE(linked[i].x, 299);
    EXPECT_NEAR(linked[i].y, 300, 2);
  }
}

TEST_F(InkStages, SmallestDensitiesKeepThePoints) {
  const Points ink = PointsOf(Ink().line(100, 100, 290, 100).up().point(300, 100).up().line(310, 100, 500, 200).up());
  for (uint16_t density : {0, 4}) {
    engine.state().pixelDensity = density;
    EXPECT_EQ(cursive(ink, 3, 4, 20).size(), ink.size()) << density;
    EXPECT_FALSE(shorten(ink, 10).empty());
  }
}

}  // namespace
