// What works on strokes and contours without a brush: smoothing, the second outline, flattening.
#include "beautify/engine/contours/list.h"
#include "beautify/engine/contours/flatten.h"
#include "beautify/engine/contours/offset.h"
#include "beautify/engine/contours/smoothing.h"
#include "tests/support/cb_engine.h"

namespace {

// Hands each test its own engine and a list buffer of full size. List lengths count bytes while
// the buffer holds 16-bit words, so an index into it is half the byte count.
class ContourTools : public testing::Test {
 protected:
  // Fits the ink and checks what must hold whatever the shape: the pool is empty again, also after
  // a failure, and each curve starts where the one before it ended. After an expected failure the
  // list is not read.
  std::vector<std::vector<CbBezier>> smooth(const Ink& ink, int expected = 0) {
    uint32_t bytes = 0;
    std::unique_ptr<uint16_t[]> points(new uint16_t[ink.words().size()]);
    std::copy(ink.words().begin(), ink.words().end(), points.get());
    EXPECT_EQ(FitCurveEx(list.data(), &bytes, 100, reinterpret_cast<CbPoint*>(points.get()), ink.pairs()), expected);
    EXPECT_EQ(CbPoolTop(), 0);
    if (expected) return {};
    const auto strokes = Contours(list.data(), bytes, false);
    for (const auto& stroke : strokes) {
      for (size_t i = 1; i < stroke.size(); ++i) EXPECT_EQ(stroke[i][0], stroke[i - 1][3]);
    }
    return strokes;
  }
  // A list of one contour and its length.
  uint32_t write(const std::vector<CbBezier>& contour) {
    uint32_t bytes = 0;
    for (const CbBezier& b : contour) AddBezier(list.data(), &bytes, b);
    if (!contour.empty()) Add0xFFFF0000(list.data(), &bytes);
    Add0xFFFFFFFF(list.data(), &bytes);
    return bytes;
  }

  Engine engine;
  std::vector<uint16_t> list = std::vector<uint16_t>(kCbResultSize / 2);
};

// Measures to 101 samples of each curve, not to the curve itself, so the result may be somewhat
// above the true distance but not below it.
double Distance(const std::vector<CbBezier>& line, CbPoint p) {
  double nearest = 1e9;
  for (const CbBezier& b : line) {
    for (int i = 0; i <= 100; ++i) {
      double x, y;
      GetXY(b, i / 100.0, &x, &y);
      nearest = std::min(nearest, std::hypot(x - p.x, y - p.y));
    }
  }
  return nearest;
}

TEST(CbContourList, ShortStrokesAndShapes) {
  CbPoint out[12] = {};
  uint16_t* list = &out[0].x;
  uint32_t at = 0;
  const CbPoint points[] = {{1, 2}, {3, 4}, {5, 6}, {7, 8}, {9, 10}, kCbStrokeEnd};
  // The last argument stands one past the end mark, as GetNextStroke gives it: 1 is a stroke
  // without points, 6 one of five, and neither writes anything. With 4 there are three points, and
  // the middle one serves as both inner points.
  for (int last : {1, 6}) GenerateSingleBezier(list, &at, points, 0, 0, last);
  EXPECT_EQ(at, 0u);
  GenerateSingleBezier(list, &at, points, 0, 0, 4);
  EXPECT_EQ(at, 16u);
  EXPECT_EQ(out[1], points[1]);
  EXPECT_EQ(out[2], points[1]);
  EXPECT_EQ(out[3], points[2]);
  // The reach is 20 pixels: 100 + 0.6 * 20 = 112, and 5 - 0.8 * 20 = -11, which becomes 0.
  CreateLineShapeBezier(list, &at, {100, 5}, 0.6f, -0.8f);
  EXPECT_EQ(out[7], (CbPoint{112, 0}));  // above the area: held at its edge
  CreateCrossShapeBezier(list, &at, {100, 50}, 1, 0);
  EXPECT_EQ(out[8], (CbPoint{100, 40}));
  EXPECT_EQ(out[10], (CbPoint{100, 55}));
  EXPECT_EQ(at, 48u);

  uint32_t end;
  GetNextStroke(points, 6, 1, &end);
  EXPECT_EQ(end, 6u);
  // The mark at index 5 is now outside the five pairs, so no stroke is found and end stays at the
  // start, 1.
  GetNextStroke(points, 5, 1, &end);
  EXPECT_EQ(end, 1u);

  CbPoint moved[3] = {{0, 0}, {50, 99}, {90, 0}};
  const float u[3] = {0, 0.5f, 1};
  // At u = 0.5 the curve is at x = (0 + 3 * 30 + 3 * 60 + 90) / 8 = 45, so the middle point leaves
  // (50, 99) for (45, 0).
  SmoothPointsByCubicBezierWidthRatio(moved, 0, 2, {{{0, 0}, {30, 0}, {60, 0}, {90, 0}}}, u);
  EXPECT_EQ(moved[1], (CbPoint{45, 0}));
}

TEST_F(ContourTools, ShortStrokesKeepTheirPoints) {
  const auto strokes =
      smooth(Ink().point(9, 9).up().point(20, 20).point(30, 30).point(40, 20).up().line(0, 0, 9, 9).end());
  ASSERT_EQ(strokes.size(), 2u) << "a stroke without an end is not fitted";
  EXPECT_EQ(strokes[0], (std::vector<CbBezier>{{{{9, 9}, {9, 9}, {9, 9}, {9, 9}}}}));
  EXPECT_EQ(strokes[1], (std::vector<CbBezier>{{{{20, 20}, {30, 30}, {30, 30}, {40, 20}}}}));
}

TEST_F(ContourTools, CurvesFollowTheInk) {
  struct {
    const char* name;
    Ink ink;
    size_t least, most;
  } const cases[] = {
      {"straight", Ink().line(100, 100, 500, 300), 1, 1},
      {"corner", Ink().line(100, 100, 500, 100).line(500, 110, 500, 500), 2, 6},
      {"hairpin", Ink().line(100, 100, 900, 100).line(890, 110, 100, 150), 2, 6},
      {"ring", Ink().arc(500, 500, 300, 0, 360), 2, 8},
      {"back and forth on one line", Ink().line(100, 100, 900, 100).line(890, 100, 200, 100).line(210, 100, 800, 100),
       3, 1000},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    // Works on a copy, since up and end append marks that the distance loop below must not measure
    // as points.
    const auto strokes = smooth(Ink(c.ink).up().end());
    ASSERT_EQ(strokes.size(), 1u);
    EXPECT_GE(strokes[0].size(), c.least);
    EXPECT_LE(strokes[0].size(), c.most);
    // The bound of the error is the tolerance, as a square.
    for (int i = 0; i < c.ink.pairs(); ++i) {
      // The 100 given to FitCurveEx allows 10 pixels; one more covers rounding to whole pixels and
      // the sampling in Distance.
      EXPECT_LE(Distance(strokes[0], {c.ink.words()[2 * i], c.ink.words()[2 * i + 1]}), 11);
    }
  }
}

TEST_F(ContourTools, EndlessScribblesStayInBounds) {
  Ink level;
  for (int i = 0; i < 80; ++i) level.line(i % 2 ? 4000 : 0, 500, i % 2 ? 0 : 4000, 500, 400);
  smooth(level.up().end());

  Ink taps;
  // A lone point becomes a whole curve, so each tap needs 16 bytes and a 4-byte end mark. The fit
  // has to stop with an error instead of writing on.
  for (int i = 0; i < 60000; ++i) taps.point(5, 5).up();
  smooth(taps, kCbSegmentsFull);
}

TEST_F(ContourTools, SecondOutline) {
  // A square of 200 pixels, clockwise on the screen: the second contour lies 7 pixels outside.
  const auto side = [](CbPoint a, CbPoint b) {
    // The inner points lie at the quarters: from 100 to 300 they are 150 and 250.
    return CbBezier{{a, cb::midpoint(a, cb::midpoint(a, b)), cb::midpoint(cb::midpoint(a, b), b), b}};
  };
  const CbPoint corners[] = {{100, 100}, {300, 100}, {300, 300}, {100, 300}};
  std::vector<CbBezier> square;
  for (int i = 0; i < 4; ++i) square.push_back(side(corners[i], corners[(i + 1) % 4]));
  uint32_t bytes = write(square);
  const uint32_t before = bytes;
  EXPECT_EQ(CbAnalyzeDengJuOutline(engine.block(), list.data(), &bytes, 0), 0);
  // Four curves of 16 bytes and two marks of 4.
  EXPECT_EQ(bytes, before + 72);
  const auto both = Contours(list.data(), bytes);
  ASSERT_EQ(both.size(), 2u);
  EXPECT_EQ(both[0], square);
  // Corners go 7 pixels along the diagonal, truncated to 4; the others straight away from their side.
  EXPECT_EQ(both[1][0], (CbBezier{{{96, 96}, {150, 93}, {250, 93}, {304, 96}}}));

  // The inner points of a curve bent to one side go into the bend.
  const CbBezier bent = {{{100, 100}, {100, 200}, {150, 200}, {200, 200}}};
  bytes = write({bent, cb::straight({200, 200}, {100, 100})});
  CbAnalyzeDengJuOutline(engine.block(), list.data(), &bytes, 0);
  const CbBezier moved = Contours(list.data(), bytes)[1][0];
  EXPECT_EQ(moved[1], (CbPoint{104, 195}));
  EXPECT_EQ(moved[2], (CbPoint{154, 194}));

  // The offset follows the density: the 7 pixels seen at the default 38 shrink to nothing at 4,
  // and the second contour falls on the first.
  engine.state().pixelDensity = 4;
  bytes = write(square);
  CbAnalyzeDengJuOutline(engine.block(), list.data(), &bytes, 0);
  EXPECT_EQ(Contours(list.data(), bytes)[1], square);

  bytes = write({});
  CbAnalyzeDengJuOutline(engine.block(), list.data(), &bytes, 0);
  EXPECT_EQ(std::vector<uint16_t>(list.begin(), list.begin() + 4), (std::vector<uint16_t>{0xFFFF, 7, 0xFFFF, 0xFFFF}));
  EXPECT_EQ(bytes, 8u);
}

TEST_F(ContourTools, SecondOutlineStopsWithTheList) {
  const CbBezier line = cb::straight({100, 100}, {200, 200});
  uint32_t bytes = 0;
  while (bytes < kCbResultSize * 3 / 4) {
    // Going back and forth makes each curve start where the last one ended, and the even count
    // closes the contour. Filled to three quarters, the list cannot hold a second contour for each
    // of the first ones.
    for (int i = 0; i < 2000; ++i) AddBezier(list.data(), &bytes, i % 2 ? cb::reversed(line) : line);
    Add0xFFFF0000(list.data(), &bytes);
  }
  Add0xFFFFFFFF(list.data(), &bytes);
  const size_t contours = Contours(list.data(), bytes).size();
  CbAnalyzeDengJuOutline(engine.block(), list.data(), &bytes, 0);
  EXPECT_LE(bytes, kCbResultSize);
  const size_t all = Contours(list.data(), bytes).size();
  EXPECT_GT(all, contours);
  EXPECT_LT(all, 2 * contours);
}

TEST_F(ContourTools, Flattening) {
  const CbBezier line = {{{0, 0}, {33, 0}, {66, 0}, {100, 0}}}, speck = {{{100, 0}, {100, 0}, {100, 0}, {100, 0}}};
  const uint32_t pairs = write({line, speck}) / 4;
  uint32_t bytes = 0, count = 0;
  CbGetContourSize(list.data(), pairs, 38, &bytes);
  // The line gives 53 points, the speck none, and two marks follow. The line's own end is left
  // out: its last point is near 100 * 52 / 53 = 98.
  EXPECT_EQ(bytes, 4u * (53 + 2));
  std::vector<CbPoint> points(bytes / 4);
  CbComputeContour(list.data(), pairs, 38, reinterpret_cast<uint16_t*>(points.data()), &count);
  EXPECT_EQ(count, 54u) << "the end of the list is written but not counted";
  EXPECT_EQ(points[0], line[0]);
  EXPECT_EQ(points[52], (CbPoint{98, 0}));
  EXPECT_EQ(points[53], kCbStrokeEnd);
  EXPECT_EQ(points[54], kCbListEnd);

  // At density 0 only the two marks remain.
  CbGetContourSize(list.data(), pairs, 0, &bytes);
  EXPECT_EQ(bytes, 8u);
  CbGetContourSize(list.data(), 3, 38, &bytes);
  EXPECT_EQ(bytes, 0u) << "a Bezier cut by the end of the list";
}

}  // namespace
