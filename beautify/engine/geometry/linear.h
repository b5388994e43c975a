// Small linear systems, the weights of the cubic Bezier, and the engine's single-precision vectors.
#pragma once

#include <cstdint>

#include "beautify/engine/geometry/beziers.h"

// Solves A x = b for n unknowns (A row by row) by Jacobi's iteration from 0, until no unknown moves by 0.001. The tiny
// rest of error is part of the outlines: truncation shows it. Returns 0; 1 after 1000 sweeps without an end, x holding
// the last one; 9 without pool memory, x untouched.
int16_t Jacobi(int16_t n, const double* A, const double* b, double* x);
// The same for the x and the y of N unknown points, 2 or 4, without pool memory: the processor works on both at once.
template <int N>
int16_t JacobiForPoints(const double A[N * N], const double b[2][N], double x[2][N]);

// Solves a 2 x 2 system. Returns 1 and leaves x alone when the determinant lies within 0.01 of 0.
int Cramer(const double M[4], const double rhs[2], double x[2]);

// Least squares through the normal equations, without a test for singular ones.
void Solve_A33x_B3(float* x, float* y, float* z, const float A[9], const float b[3]);
void Solve_A22x_B2(float* x, float* y, const float A[4], const float b[2]);

// The Bernstein weights.
float B0(float t);
float B1(float t);
float B2(float t);
float B3(float t);

struct CbFloatBezier {
  Vector2f p[4];
};
constexpr Vector2f ToFloat(CbPoint p) { return {float(p.x), float(p.y)}; }
CbFloatBezier ToFloat(const CbBezier& bezier);
Vector2f PointOnBezier(const CbFloatBezier& bezier, float t);
void GetTangentOnCubicBezier(float* dx, float* dy, const CbFloatBezier& bezier, float t);

float Modu2(float x, float y);  // squared length
Vector2f Negate2f(Vector2f v);
Vector2f Add2f(Vector2f a, Vector2f b);
Vector2f Sub2f(Vector2f a, Vector2f b);
Vector2f Sub2us(CbPoint a, CbPoint b);
float Dot2f(Vector2f a, Vector2f b);
Vector2f Rotate2f(Vector2f v, Vector2f cosineSine);
Vector2f* V2MulPointByMatrix(Vector2f* p, const float M[9]);
float* V2MatMul(const float A[9], const float B[9], float C[9]);

// The distance of p from the line a-b times the length of a-b; its sign tells the side.
float CalDistanceToLine(CbPoint p, CbPoint a, CbPoint b);

void fitCurveLine(float* dx, float* dy, const Vector2f* points, int n);
void fitCurveQuad(float* a, float* b, float* c, const Vector2f* points, int n);
