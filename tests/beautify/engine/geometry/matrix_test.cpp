/*
 * Checks the 3x3 matrices that move ink and the two warps that narrow its top. Builders extend a
 * matrix that must start as the identity, and points are row vectors, so maps take effect in the
 * order of the calls. Sizes of point lists are given in bytes, four to a point.
 */
#include "beautify/engine/geometry/matrix.h"

#include <gtest/gtest.h>

#include <vector>

namespace {

constexpr double kPi = 3.14159265358979;

TEST(Matrix, EachBuilderAppendsItsMap) {
  struct {
    const char* name;
    void (*build)(CbMatrix*);
    // For the mirror, y = 140 lies 40 beyond the axis at 100 and lands half as far on the other
    // side, at 80.
    double x, y, toX, toY;
  } const cases[] = {
      {"move, then scale",
       [](CbMatrix* M) {
         MatrixDoTranslate(M, 5, 0);
         MatrixDoScale(M, 2, 2);
       },
       1, 1, 12, 2},
      {"scale about a point", [](CbMatrix* M) { MatrixDoScaleWithCenter(M, 10, 20, 2, 2); }, 15, 25, 20, 30},
      {"quarter turn", [](CbMatrix* M) { MatrixDoRotate(M, kPi / 2); }, 1, 0, 0, -1},
      {"quarter turn about a point", [](CbMatrix* M) { MatrixDoRotateWithCenter(M, 1, 1, kPi / 2); }, 2, 1, 1, 0},
      {"lean", [](CbMatrix* M) { MatrixDoShearXWithCenter(M, 9, 10, kPi / 4); }, 3, 12, 5, 12},
      {"twice the same",
       [](CbMatrix* M) {
         MatrixDoTranslate(M, 5, 7);
         MatrixDoRotate(M, kPi / 2);
         // The same matrix is both factor and result. Applied twice, (1, 2) goes to (9, -6) and
         // then to (1, -14).
         MatrixMultiplyMatrix(*M, M);
       },
       1, 2, 1, -14},
      {"mirror", [](CbMatrix* M) { MatrixDoReflectAndScaleOnY(M, 100, 0.5); }, 7, 140, 7, 80},
  };
  for (const auto& c : cases) {
    CbMatrix M;
    IdentityMatrix(&M);
    c.build(&M);
    double v[3] = {c.x, c.y, 1};
    VectorMultiplyMatrix(v, M);
    EXPECT_NEAR(v[0], c.toX, 1e-9) << c.name;
    EXPECT_NEAR(v[1], c.toY, 1e-9) << c.name;
  }
}

TEST(Matrix, ListsEndWithTheInk) {
  std::vector<CbPoint> list = {{1, 2}, kCbStrokeEnd, {3, 4}, kCbListEnd, {5, 6}};
  CbMatrix M;
  IdentityMatrix(&M);
  MatrixDoTranslate(&M, 10, -3);
  // The 20 bytes cover all five points, but the work stops at the list's end, so (5, 6) stays. 2 -
  // 3 is held at 0.
  ApplyMatrix(list.data(), 20, M);
  EXPECT_EQ(list, (std::vector<CbPoint>{{11, 0}, kCbStrokeEnd, {13, 1}, kCbListEnd, {5, 6}}));
}

TEST(Matrix, WarpsNarrowTheTop) {
  const std::vector<CbPoint> box = {{100, 0}, {130, 0}, {100, 50}, {130, 50}, {100, 100}, {130, 100}};
  std::vector<CbPoint> list = box;
  ApplyProject_2(list.data(), 24, 10);
  EXPECT_EQ(list, (std::vector<CbPoint>{{110, 0}, {120, 0}, {105, 50}, {125, 50}, {100, 100}, {130, 100}}));
  list = {{0, 0}, {16, 0}, {0, 10}, {16, 10}};
  // Moving both sides in by 10 would turn a width of 16 inside out, so they move by 4.
  ApplyProject_2(list.data(), 16, 10);
  EXPECT_EQ(list, (std::vector<CbPoint>{{4, 0}, {12, 0}, {0, 10}, {16, 10}}));

  list = {{0, 0}, {200, 0}, {50, 50}, {200, 100}};
  // The top shrinks to half about the middle, x = 100. At half height the scale is 0.75, so 50
  // goes to 62.5 and is cut to 62.
  ApplyProject_1(list.data(), 16, 200, 100);
  EXPECT_EQ(list, (std::vector<CbPoint>{{50, 0}, {150, 0}, {62, 50}, {200, 100}}));
  list = box;
  // A box without width or height changes nothing.
  ApplyProject_1(list.data(), 24, 0, 0);
  EXPECT_EQ(list, box);
}

}  // namespace
