// Numbers under the outlines: truncation, cuts, boxes, short vectors, small systems.
#include "beautify/engine/geometry/beziers.h"

#include "beautify/engine/geometry/curve_parts.h"
#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/strokes.h"
#include "tests/support/cb_engine.h"

namespace {

constexpr CbBezier kCurve = {{{100, 200}, {180, 50}, {330, 420}, {500, 260}}};

CbBezier Front(double cut) {
  CbBezier out;
  ShortenBezierCurveAtFront(kCurve, &out, cut);
  return out;
}
CbBezier Back(double cut) {
  CbBezier out;
  ShortenBezierCurveAtBack(kCurve, &out, cut);
  return out;
}

}  // namespace

// Fractions are dropped and the range ends at 65534, which leaves 0xFFFF to the marks in the
// lists. NaN needs its own case, since converting it to an integer is undefined in C++.
TEST(CbGeometry, ACoordinateIsNeverAMark) {
  EXPECT_EQ(cb::toCoord(-0.5), 0);
  EXPECT_EQ(cb::toCoord(99.99), 99);
  EXPECT_EQ(cb::toCoord(65535), 65534);
  EXPECT_EQ(cb::toCoord(1e30), 65534);
  EXPECT_EQ(cb::toCoord(std::nan("")), 0);
}

TEST(CbGeometry, CutsKeepTheCurve) {
  // Front drops the first 30 percent by repeated interpolation, and fractions are cut off at the
  // end. For x: 124, 225, 381, then 154.3 and 271.8, then 189.55, which gives 189, 271, 381, 500.
  EXPECT_EQ(Front(0.3), (CbBezier{{{189, 177}, {271, 224}, {381, 372}, {500, 260}}}));
  // Back drops the last 30 percent, so it splits at 0.7: x goes 156, 246.3, 353.75.
  EXPECT_EQ(Back(0.3), (CbBezier{{{100, 200}, {156, 95}, {246, 244}, {353, 289}}}));
  for (double none : {0.0, -1.0}) {
    EXPECT_EQ(Front(none), kCurve);
    EXPECT_EQ(Back(none), kCurve);
  }
  // Nothing is left, so all four points fall together on the end that the cut runs towards.
  for (double all : {1.0, 2.0}) {
    EXPECT_EQ(Front(all), cb::straight(kCurve[3], kCurve[3]));
    EXPECT_EQ(Back(all), cb::straight(kCurve[0], kCurve[0]));
  }
  // Both forms of cutting give the same curve, but for a pixel.
  const cb::Cut cut = cb::cutCurve(kCurve, 0.3);
  // One pixel off in both x and y is a distance of 1.42, just within the limit.
  for (int i = 0; i < 4; ++i) EXPECT_LE(cb::distance(cut.back[i], Front(0.3)[i]), 1.5);

  CbTangent tangents[4];
  const double t[4] = {0, 1, 0.5, 2};
  CalTangentVector(kCurve, t, tangents);
  // The plain derivative, not scaled to length 1: 3 * (180 - 100) = 240 at the start, 3 * (500 -
  // 330) = 510 at the end.
  EXPECT_EQ(tangents[0].x, 240);
  EXPECT_EQ(tangents[0].y, -450);
  EXPECT_EQ(tangents[1].x, 510);
  EXPECT_EQ(tangents[1].y, -480);
}

TEST(CbGeometry, ShortVectors) {
  // The three functions differ only on short input. normalized2f divides by at least 0.0001, so
  // 0.00005 becomes 0.5. Normalize2f returns a short vector as it is. NormalizeVector2f replaces
  // it by (1, 0), whatever its direction was.
  struct Row {
    float x, y;
    Vector2f floored, kept, made;
  } rows[] = {
      {3, 4, {0.6f, 0.8f}, {0.6f, 0.8f}, {0.6f, 0.8f}},
      {0, 0, {0, 0}, {0, 0}, {1, 0}},
      {0.0005f, 0, {1, 0}, {0.0005f, 0}, {1, 0}},
      {0, 0.00005f, {0, 0.5f}, {0, 0.00005f}, {1, 0}},
  };
  for (const Row& row : rows) {
    const Vector2f v = {row.x, row.y}, a = normalized2f(v), b = Normalize2f(v);
    Vector2f c = v;
    NormalizeVector2f(&c);
    EXPECT_FLOAT_EQ(a.x, row.floored.x);
    EXPECT_FLOAT_EQ(a.y, row.floored.y);
    EXPECT_FLOAT_EQ(b.x, row.kept.x);
    EXPECT_FLOAT_EQ(b.y, row.kept.y);
    EXPECT_FLOAT_EQ(c.x, row.made.x);
    EXPECT_FLOAT_EQ(c.y, row.made.y);
  }
  double v[3] = {3, 0, 4}, tiny[3] = {1e-7, 0, 0};
  NormalizeVector(v);
  NormalizeVector(tiny);
  EXPECT_DOUBLE_EQ(v[2], 0.8);
  EXPECT_EQ(tiny[0], 1e-7);
}

TEST(CbGeometry, BoxesAndMarks) {
  // ComputeBoundBox counts in words, two to a point, and stops at the end of the list, so (100,
  // 100) stays out. CbeCalBoundingBox counts in points and runs through to the last. A box is
  // written as minX, maxX, minY, maxY.
  const CbPoint list[] = {{5, 9}, kCbStrokeEnd, {8, 2}, kCbListEnd, {100, 100}};
  EXPECT_EQ(ComputeBoundBox(list, 2), (CbBox{5, 6, 9, 10}));  // at least 1 wide and high
  EXPECT_EQ(ComputeBoundBox(list, 10), (CbBox{5, 8, 2, 9}));
  // Only a mark lies in these two words. The empty box has its minimum above its maximum and isn't
  // widened.
  EXPECT_EQ(ComputeBoundBox(list + 1, 2), (CbBox{0xFFFF, 0, 0xFFFF, 0}));
  uint16_t minX, minY, maxX, maxY;
  CbeCalBoundingBox(list, 5, &minX, &minY, &maxX, &maxY);
  EXPECT_EQ(maxX, 100);  // marks are skipped, none ends it
  EXPECT_EQ(CbeGetStrokeNum(list, 5), 1);
  EXPECT_EQ(CbeGetStrokePointNum(list), 1);
}

TEST(CbGeometry, StrokesOfAListWithoutItsLastMark) {
  // Marks at the front or in a row make no empty strokes, and the last stroke ends with the count
  // of points. Each call goes on from the next of the one before.
  const CbPoint list[] = {kCbStrokeEnd, {1, 1}, {2, 2}, kCbStrokeEnd, kCbStrokeEnd, {3, 3}};
  CbStroke s = NextStroke(list, 6, 0);
  EXPECT_EQ(s.first, 1);
  EXPECT_EQ(s.count, 2);
  s = NextStroke(list, 6, s.next);
  EXPECT_EQ(s.first, 5);
  EXPECT_EQ(s.count, 1);
  EXPECT_FALSE(NextStroke(list, 6, s.next));
}

TEST(CbLinear, JacobiStopsJustShort) {
  Engine engine;
  const double A[4] = {4, 1, 1, 3}, b[2] = {9, 5};
  double x[2];
  EXPECT_EQ(Jacobi(2, A, b, x), 0);
  EXPECT_NEAR(x[0], 2, 0.001);
  EXPECT_NEAR(x[1], 1, 0.001);
  // The off-diagonal terms outweigh the diagonal, so the error doubles with each round and the
  // iteration can't settle.
  const double wild[4] = {1, 2, 2, 1};
  EXPECT_EQ(Jacobi(2, wild, b, x), 1);
  // With the whole pool taken Jacobi has no room to work in: it reports 9 and leaves x alone. The
  // block is freed again below.
  cb_malloc(kCbPoolSize);
  x[0] = 42;
  EXPECT_EQ(Jacobi(2, A, b, x), 9);
  EXPECT_EQ(x[0], 42);
  cb_free(kCbPoolSize);
}

TEST(CbLinear, SmallSystems) {
  float x, y, z;
  const float A2[4] = {2, 0, 0, 4}, b2[2] = {2, 8}, singular[4] = {1, 2, 2, 4};
  Solve_A22x_B2(&x, &y, A2, b2);
  EXPECT_FLOAT_EQ(x, 1);
  EXPECT_FLOAT_EQ(y, 2);
  // The determinant is 1 * 4 - 2 * 2 = 0, which shows only in the result, as a value that isn't
  // finite.
  Solve_A22x_B2(&x, &y, singular, b2);
  EXPECT_FALSE(std::isfinite(x));

  // 2x + y = 4, y + z = 5, x + 3z = 10.
  const float A3[9] = {2, 1, 0, 0, 1, 1, 1, 0, 3}, b3[3] = {4, 5, 10};
  Solve_A33x_B3(&x, &y, &z, A3, b3);
  EXPECT_NEAR(x, 1, 1e-4);
  EXPECT_NEAR(y, 2, 1e-4);
  EXPECT_NEAR(z, 3, 1e-4);
  const Vector2f parabola[] = {{-1, 4}, {0, 1}, {1, 2}};  // 2x^2 - x + 1
  fitCurveQuad(&x, &y, &z, parabola, 3);
  EXPECT_NEAR(x, 2, 0.01);
  EXPECT_NEAR(y, -1, 0.02);
  EXPECT_NEAR(z, 1, 0.02);

  // The determinant of near is 0.005, small enough to be refused, and solved keeps its 7s. That of
  // M is -2, and 1 + 2 * 2 = 5, 3 + 4 * 2 = 11.
  const double M[4] = {1, 2, 3, 4}, near[4] = {1, 1, 1, 1.005}, rhs[2] = {5, 11};
  double solved[2] = {7, 7};
  EXPECT_EQ(Cramer(near, rhs, solved), 1);
  EXPECT_EQ(solved[0], 7);
  EXPECT_EQ(Cramer(M, rhs, solved), 0);
  EXPECT_DOUBLE_EQ(solved[0], 1);
  EXPECT_DOUBLE_EQ(solved[1], 2);

  // Not divided by the length of the line: distance 10 times length 10. The sign tells the side,
  // so it flips with the line's direction.
  EXPECT_EQ(CalDistanceToLine({0, 10}, {0, 0}, {10, 0}), 100);
  EXPECT_EQ(CalDistanceToLine({0, 10}, {10, 0}, {0, 0}), -100);
  // 65534 squared is about 4.29e9, more than a signed 32-bit integer holds.
  EXPECT_GT(CalDistanceToLine({0, 65534}, {0, 0}, {65534, 0}), 4e9f);

  Vector2f p = {2, 3};
  // Points are row vectors, with the shift in the last row: 2 * 2 + 1 = 5, 3 * 3 + 1 = 10. The
  // zero last column would give a divisor of 0 if it were used.
  const float noLastColumn[9] = {2, 0, 0, 0, 3, 0, 1, 1, 0};
  V2MulPointByMatrix(&p, noLastColumn);
  EXPECT_EQ(p.x, 5);
  EXPECT_EQ(p.y, 10);
  float product[9];
  // Two quarter turns make a half turn, so both diagonal terms become -1.
  const float turn[9] = {0, 1, 0, -1, 0, 0, 0, 0, 1};
  V2MatMul(turn, turn, product);
  EXPECT_EQ(product[0], -1);
  EXPECT_EQ(product[4], -1);
  EXPECT_EQ(Rotate2f({1, 0}, {0, 1}).y, 1);
}

TEST(CbShapes, Classes) {
  struct Row {
    CbBezier curve;
    int shape;
  } rows[] = {
      {{{{5, 5}, {5, 5}, {5, 5}, {5, 5}}}, 1},        {{{{0, 0}, {10, 10}, {20, 20}, {30, 30}}}, 2},
      {{{{0, 50}, {10, 0}, {40, 20}, {70, 40}}}, 4},  {{{{0, 0}, {10, 60}, {40, 30}, {60, 10}}}, 5},
      {{{{0, 50}, {20, 30}, {40, 10}, {60, 50}}}, 6}, {{{{0, 0}, {20, 20}, {40, 40}, {60, 0}}}, 7},
      {{{{0, 0}, {30, 0}, {40, 40}, {60, 0}}}, 8},    {{{{0, 50}, {10, 10}, {50, 10}, {60, 50}}}, 9},
      {{{{0, 0}, {10, 40}, {50, 40}, {60, 0}}}, 10},  {{{{0, 30000}, {20000, 65000}, {40000, 0}, {65000, 30000}}}, 11},
  };
  for (const Row& row : rows) EXPECT_EQ(ClassifyBezierShape(row.curve), row.shape) << row.curve;
}
