#include "beautify/engine/geometry/linear.h"

#include <algorithm>
#include <cmath>

#include "beautify/engine/records/memory.h"

namespace {

constexpr int kMaxSweeps = 1000;
constexpr double kSettled = 0.001;

// One sweep over a system small enough for registers: it stays there only inlined, and with its unknowns copied one by
// one. True when they have settled.
template <int N>
inline bool Sweep(const double* A, const double* b, double* x) {
  double next[N], change = 0;
#pragma GCC unroll 4
  for (int i = 0; i < N; ++i) {
    double others = 0;
#pragma GCC unroll 4
    for (int j = 0; j < N; ++j) {
      if (j != i) others += A[i * N + j] * x[j];
    }
    next[i] = (b[i] - others) / A[i * N + i];
    change = std::max(change, std::fabs(next[i] - x[i]));
  }
#pragma GCC unroll 4
  for (int i = 0; i < N; ++i) x[i] = next[i];
  return change < kSettled;
}

}  // namespace

int16_t Jacobi(int16_t n, const double* A, const double* b, double* x) {
  PoolArray<double> previous(n);
  if (!previous) return kCbPointsFull;
  std::fill_n(x, n, 0.0);
  std::fill_n(previous.data(), n, 0.0);
  for (int sweep = 0; sweep < kMaxSweeps; ++sweep) {
    double change = 0;
    for (int i = 0; i < n; ++i) {
      double others = 0;
      for (int j = 0; j < n; ++j) {
        if (j != i) others += A[i * n + j] * previous[j];
      }
      x[i] = (b[i] - others) / A[i * n + i];
      change = std::max(change, std::fabs(x[i] - previous[i]));
    }
    if (change < kSettled) return 0;
    std::copy_n(x, n, previous.data());
  }
  return 1;
}

template <int N>
int16_t JacobiForPoints(const double A[N * N], const double b[2][N], double x[2][N]) {
  double xs[N] = {}, ys[N] = {};
  bool xSettled = false, ySettled = false;
  for (int sweep = 0; sweep < kMaxSweeps && !(xSettled && ySettled); ++sweep) {
    if (!xSettled) xSettled = Sweep<N>(A, b[0], xs);
    if (!ySettled) ySettled = Sweep<N>(A, b[1], ys);
  }
  std::copy_n(xs, N, x[0]);
  std::copy_n(ys, N, x[1]);
  return xSettled && ySettled ? 0 : 1;
}
template int16_t JacobiForPoints<2>(const double A[4], const double b[2][2], double x[2][2]);
template int16_t JacobiForPoints<4>(const double A[16], const double b[2][4], double x[2][4]);

int Cramer(const double M[4], const double rhs[2], double x[2]) {
  const double det = M[0] * M[3] - M[1] * M[2];
  if (-0.01 < det && det < 0.01) return 1;
  x[0] = (M[3] * rhs[0] - M[1] * rhs[1]) / det;
  x[1] = (M[0] * rhs[1] - M[2] * rhs[0]) / det;
  return 0;
}

void Solve_A33x_B3(float* x, float* y, float* z, const float A[9], const float b[3]) {
  float N[3][3], q[3];
  for (int r = 0; r < 3; ++r) {
    for (int c = 0; c < 3; ++c) N[r][c] = A[r] * A[c] + A[3 + r] * A[3 + c] + A[6 + r] * A[6 + c];
    q[r] = A[r] * b[0] + A[3 + r] * b[1] + A[6 + r] * b[2];
  }
  const float det = N[0][0] * N[1][1] * N[2][2] + N[0][1] * N[1][2] * N[2][0] + N[0][2] * N[1][0] * N[2][1] -
                    N[0][2] * N[1][1] * N[2][0] - N[0][1] * N[1][0] * N[2][2] - N[0][0] * N[1][2] * N[2][1];
  const float inverse = 1 / det;
  // Row i, column j of the adjugate is the cofactor of N[j][i]; counting round in threes gives its sign.
  const auto solve = [&](int i) {
    float sum = 0;
    for (int j = 0; j < 3; ++j) {
      const int r1 = (j + 1) % 3, r2 = (j + 2) % 3, c1 = (i + 1) % 3, c2 = (i + 2) % 3;
      sum += (N[r1][c1] * N[r2][c2] - N[r1][c2] * N[r2][c1]) * q[j];
    }
    return sum * inverse;
  };
  *x = solve(0);
  *y = solve(1);
  *z = solve(2);
}

void Solve_A22x_B2(float* x, float* y, const float A[4], const float b[2]) {
  const float n00 = A[0] * A[0] + A[2] * A[2], n01 = A[0] * A[1] + A[2] * A[3], n11 = A[1] * A[1] + A[3] * A[3];
  const float q0 = A[0] * b[0] + A[2] * b[1], q1 = A[1] * b[0] + A[3] * b[1];
  const float inverse = 1 / (n11 * n00 - n01 * n01);
  *x = (n11 * q0 - n01 * q1) * inverse;
  *y = (-n01 * q0 + n00 * q1) * inverse;
}

float B0(float t) { return (1 - t) * (1 - t) * (1 - t); }
float B1(float t) { return 3 * t * (1 - t) * (1 - t); }
float B2(float t) { return 3 * t * t * (1 - t); }
float B3(float t) { return t * t * t; }

CbFloatBezier ToFloat(const CbBezier& bezier) {
  CbFloatBezier out;
  for (int i = 0; i < 4; ++i) out.p[i] = ToFloat(bezier[i]);
  return out;
}

Vector2f PointOnBezier(const CbFloatBezier& bezier, float t) {
  return bezier.p[0] * B0(t) + bezier.p[1] * B1(t) + bezier.p[2] * B2(t) + bezier.p[3] * B3(t);
}

void GetTangentOnCubicBezier(float* dx, float* dy, const CbFloatBezier& bezier, float t) {
  const float s = 1 - t;
  const Vector2f d = bezier.p[0] * (-3 * s * s) + bezier.p[1] * (3 * s * s - 6 * s * t) +
                     bezier.p[2] * (6 * s * t - 3 * t * t) + bezier.p[3] * (3 * t * t);
  *dx = d.x;
  *dy = d.y;
}

float Modu2(float x, float y) { return x * x + y * y; }
Vector2f Negate2f(Vector2f v) { return {-v.x, -v.y}; }
Vector2f Add2f(Vector2f a, Vector2f b) { return a + b; }
Vector2f Sub2f(Vector2f a, Vector2f b) { return a - b; }
Vector2f Sub2us(CbPoint a, CbPoint b) { return ToFloat(a) - ToFloat(b); }
float Dot2f(Vector2f a, Vector2f b) { return a.x * b.x + a.y * b.y; }
Vector2f Rotate2f(Vector2f v, Vector2f r) { return {v.x * r.x - v.y * r.y, v.x * r.y + v.y * r.x}; }

Vector2f* V2MulPointByMatrix(Vector2f* p, const float M[9]) {
  const Vector2f v = *p;
  *p = {v.x * M[0] + v.y * M[3] + M[6], v.x * M[1] + v.y * M[4] + M[7]};
  const float w = v.x * M[2] + v.y * M[5] + M[8];
  if (w != 0) *p = *p / w;
  return p;
}

float* V2MatMul(const float A[9], const float B[9], float C[9]) {
  float product[9];
  for (int i = 0; i < 9; ++i) {
    const float* row = A + i / 3 * 3;
    const float* column = B + i % 3;
    product[i] = row[0] * column[0] + row[1] * column[3] + row[2] * column[6];
  }
  return std::copy_n(product, 9, C) - 9;
}

float CalDistanceToLine(CbPoint p, CbPoint a, CbPoint b) {
  return static_cast<float>(int64_t{b.x - a.x} * (p.y - a.y) - int64_t{b.y - a.y} * (p.x - a.x));
}

void fitCurveLine(float* dx, float* dy, const Vector2f* points, int n) {
  *dx = points[n - 1].x - points[0].x;
  *dy = points[n - 1].y - points[0].y;
}

void fitCurveQuad(float* a, float* b, float* c, const Vector2f* points, int n) {
  float x1 = 0, x2 = 0, x3 = 0, x4 = 0, ones = 0, y0 = 0, y1 = 0, y2 = 0;
  for (int i = 0; i < n; ++i) {
    const float x = points[i].x, y = points[i].y, square = x * x, cube = x * square;
    x1 += x;
    x2 += square;
    x3 += cube;
    x4 += x * cube;
    ones += 1;
    y0 += y;
    y1 += x * y;
    y2 += square * y;
  }
  const float A[9] = {x4, x3, x2, x3, x2, x1, x2, x1, ones};
  const float rhs[3] = {y2, y1, y0};
  Solve_A33x_B3(a, b, c, A, rhs);
}
