// Strokes fitted in place, with the points where their curves meet.
#include "beautify/engine/contours/refit.h"

#include "beautify/engine/contours/list.h"
#include "tests/support/cb_engine.h"

namespace {

// The ink, the curve list and the breaks stay here after a call, because the fit moves points in
// place and the tests then read them back through points().
class Refit : public testing::Test {
 protected:
  // Fits the ink and returns the curves of each stroke.
  std::vector<std::vector<CbBezier>> smooth(const Ink& ink, int mode = 0) {
    ink_ = ink;
    // 1000 entries leave room for the call to write in; finish() cuts the vector down to the count
    // it reported, so that whole vectors can be compared.
    breaks.assign(1000, 0);
    uint16_t count = 0;
    bytes = 0;
    EXPECT_EQ(SmoothCurveForOneStroke(list.data(), &bytes, breaks.data(), &count, 100, points(), ink_.pairs(), mode),
              0);
    return finish(count);
  }
  std::vector<std::vector<CbBezier>> finish(int count) {
    // Whatever the fit took from the pool must be given back by now.
    EXPECT_EQ(CbPoolTop(), 0);
    breaks.resize(static_cast<size_t>(count));
    Add0xFFFFFFFF(list.data(), &bytes);
    return Contours(list.data(), bytes, false);
  }
  CbPoint* points() { return reinterpret_cast<CbPoint*>(ink_.data()); }

  Engine engine;
  Ink ink_;
  uint32_t bytes = 0;
  std::vector<uint16_t> list = std::vector<uint16_t>(kCbResultSize / 2);
  std::vector<uint16_t> breaks;
};

TEST_F(Refit, CurvesMeetAtTheBreaks) {
  using Breaks = std::vector<uint16_t>;
  // Breaks are indices of points, counted from the start of their own stroke: ten pixels apart,
  // 100 to 210 is points 0 to 11. The second case gives the same {0, 11} although another stroke
  // lies before it in the ink.
  const struct {
    const char* name;
    Ink ink;
    std::vector<size_t> curves;
    Breaks breaks;
  } cases[] = {
      {"straight", Ink().line(100, 100, 210, 100).up(), {1}, {0, 11}},
      {"short strokes are not noted",
       Ink().line(100, 100, 120, 100).up().line(100, 300, 210, 300).up(),
       {1, 1},
       {0, 11}},
      {"eight points, however bent", Ink().line(0, 500, 300, 0, 194).line(600, 500, 900, 0, 194).up(), {1}, {0, 7}},
      {"without an end", Ink().line(100, 100, 900, 100), {}, {}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    const auto strokes = smooth(c.ink);
    // The loop below indexes c.curves by stroke, so a differing count has to stop the test here.
    ASSERT_EQ(strokes.size(), c.curves.size());
    for (size_t i = 0; i < strokes.size(); ++i) EXPECT_EQ(strokes[i].size(), c.curves[i]);
    EXPECT_EQ(breaks, c.breaks);
  }

  for (int mode : {0, 1}) {
    SCOPED_TRACE(mode);
    const auto strokes = smooth(Ink().arc(500, 500, 300, 0, 350).up(), mode);
    const std::vector<CbBezier>& curves = strokes.at(0);
    ASSERT_GT(curves.size(), 1u);
    // Each curve runs from one break to the next, so n curves need n + 1 breaks, and breaks[i + 1]
    // below stays in range.
    ASSERT_EQ(breaks.size(), curves.size() + 1);
    for (size_t i = 0; i < curves.size(); ++i) {
      // Read after the fit, so this compares with the point as moved, not as drawn.
      EXPECT_EQ(curves[i][0], points()[breaks[i]]);
      EXPECT_GT(breaks[i + 1] - breaks[i], 7);
    }
    // The points in between have moved onto the curve.
    const int inner = (breaks[0] + breaks[1]) / 2;
    // The parameter of the point isn't known, so 1001 places along the curve are tried and the
    // smallest distance is kept.
    double nearest = 1000;
    for (int t = 0; t <= 1000; ++t) {
      double x, y;
      GetXY(curves[0], t / 1000.0, &x, &y);
      nearest = std::min(nearest, std::hypot(x - points()[inner].x, y - points()[inner].y));
    }
    EXPECT_LT(nearest, 1.5);
  }
}

TEST_F(Refit, StrokesAreFittedAgainBetweenTheirBreaks) {
  // Points 0 to 14, ten pixels apart. With count 2 the breaks are 0, 5, 9 and 14, which makes
  // three curves; with count 0 one curve spans it all.
  ink_ = Ink().line(100, 100, 240, 100).up();
  const int inner[] = {5, 9};
  for (int count : {0, 1, 2}) {
    breaks.assign(9, 0);
    uint16_t noted = 0;
    bytes = 0;
    EXPECT_EQ(SmoothCurveForOneStroke_BetweenItsBreakPoints(list.data(), &bytes, breaks.data(), &noted, 0, points(),
                                                            ink_.pairs(), 0, inner, count),
              0);
    const std::vector<CbBezier> curves = finish(noted).at(0);
    EXPECT_EQ(breaks.front(), 0);
    EXPECT_EQ(breaks.back(), 14);
    ASSERT_EQ(curves.size(), static_cast<size_t>(count + 1));
    for (int i = 0; i < count; ++i) {
      EXPECT_EQ(breaks[static_cast<size_t>(i + 1)], inner[i]);
      EXPECT_EQ(curves[static_cast<size_t>(i)][3], points()[inner[i]]);
    }
  }

  // Two points leave and arrive along the tangents, a third of the way long.
  bytes = 0;
  // The chord is 300 long, so the arms are 100: down from the start to (100, 200), and back from
  // the end to (300, 100). The end's tangent points into the curve.
  CbPoint two[] = {{100, 100}, {400, 100}};
  FitBezierOnce(list.data(), &bytes, two, 0, 1, {0, 1}, {-1, 0});
  EXPECT_EQ(std::vector<uint16_t>(list.begin(), list.begin() + 8),
            (std::vector<uint16_t>{100, 100, 100, 200, 300, 100, 400, 100}));
}

TEST_F(Refit, Helpers) {
  // More points than any fixed table would have, on a known curve.
  const CbFloatBezier curve = {{{0, 0}, {100, 0}, {200, 0}, {300, 0}}};
  // With evenly spaced control points x is 300t, so point 75 of 0 to 300 belongs to t = 0.25.
  std::vector<Vector2f> line;
  for (int i = 0; i <= 300; ++i) line.push_back({static_cast<float>(i), 0});
  CbFloatBezier fit;
  float t = 0;
  FitBezierWithNoTangent(&t, &fit, line.data(), 301, 75);
  EXPECT_FLOAT_EQ(t, 0.25f);
  for (int i = 0; i < 4; ++i) EXPECT_NEAR(fit.p[i].x, curve.p[i].x, 0.5);

  // One diagonal for each quadrant: the signs of both cosine and sine must survive.
  for (auto [dx, dy] : {std::pair{1.0f, 1.0f}, {-1.0f, 1.0f}, {1.0f, -1.0f}, {-1.0f, -1.0f}}) {
    const Vector2f ends[] = {{5, 5}, {5 + dx, 5 + dy}};
    float c, s;
    GetRotateAngle(&c, &s, 1, ends, 2);
    EXPECT_NEAR(c, dx * std::sqrt(0.5), 1e-6);
    EXPECT_NEAR(s, dy * std::sqrt(0.5), 1e-6);
  }
  Vector2f tangent;
  // The slope is 2 * 2 * 0.25 + 0 = 1, a direction of 45 degrees, whose x is 1 / sqrt(2).
  CalQuadTangent(&tangent, 2, 0.25f, 0);
  EXPECT_FLOAT_EQ(tangent.x, std::sqrt(0.5f));
}

}  // namespace
