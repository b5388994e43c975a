// Affine maps of point lists: scaling, leaning, turning, and two trapezoid warps.
//
// Points are rows: (x, y, 1) times the matrix. Each builder appends its map to those already in the matrix. The lengths
// of point lists are in bytes; a stroke's end is skipped, any other mark ends the list.
//
// No Java method leads here.
#pragma once

#include "beautify/engine/records/types.h"

struct CbMatrix {
  double m[3][3];
};

void IdentityMatrix(CbMatrix* M);
void MatrixMultiplyMatrix(CbMatrix A, CbMatrix* M);  // M = M x A; A may be M
void MatrixDoTranslate(CbMatrix* M, double tx, double ty);
void MatrixDoScale(CbMatrix* M, double sx, double sy);
void MatrixDoScaleWithCenter(CbMatrix* M, double cx, double cy, double sx, double sy);
void MatrixDoReflect(CbMatrix* M);                                 // y becomes -y
void MatrixDoReflectAndScaleOnY(CbMatrix* M, double c, double s);  // y becomes c - s * (y - c)
void MatrixDoShearX(CbMatrix* M, double angle);                    // x grows by y * tan(angle)
void MatrixDoShearXWithCenter(CbMatrix* M, double cx, double cy, double angle);
void MatrixDoRotate(CbMatrix* M, double angle);
void MatrixDoRotateWithCenter(CbMatrix* M, double cx, double cy, double angle);

void VectorMultiplyMatrix(double v[3], const CbMatrix& M);
void ApplyMatrix(CbPoint* points, int bytes, const CbMatrix& M);

// Quadrilaterals have their corners from the top left clockwise. Maps x from the width of `from` at its bottom to the
// width of `to` at height y.
void CalcProjectCoord(const CbPoint from[4], const CbPoint to[4], int x, int y, double* ox, double* oy);
// Narrows the top of the ink: the width from 0 to `width` becomes `top`, in the middle.
void ApplyProject_1(CbPoint* points, int bytes, int width, int top);
// Narrows the top of the ink by `inset` on either side, a quarter of the width at most.
void ApplyProject_2(CbPoint* points, int bytes, int inset);
