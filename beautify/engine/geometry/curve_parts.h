// Parts of a Bezier, its length, where lines cross, and the kinds of shape that a control polygon has.
#pragma once

#include "beautify/engine/records/types.h"

// Keep a part of a curve: 1 before t, 2 after it. Anything else leaves the target alone.
void SplitCubieBezierCurve(float t, CbBezier* bezier, int part);
void SplitCubieBezierCurve2(CbBezier* out, float t, const CbBezier& bezier, int part);
// The same in double precision and with other numbers: 0 keeps the part after t, all others the part before.
void DivideBezier(double t, CbBezier* bezier, int mode);
void reverseCubicBezier(CbBezier* bezier);

// The legs of the control polygon, and their sum.
void calBezierLineLength(float legs[3], const CbBezier& bezier);
float calBezierLength(const CbBezier& bezier);

struct CbLine {
  CbPoint from, to;
};
float DirectionalDistanceToLine(const CbLine& line, CbPoint p);
// 1 when the lines are apart, 0 when they cross or touch.
int IsLineOverlapping(const CbLine& a, const CbLine& b);
// Where the lines cross, as shares of their lengths. Returns 1 when they don't, and writes nothing.
int CalIntersetionPointOfLine(float* s, float* u, const CbLine& a, const CbLine& b);

enum CbBezierShape : int {
  kCbShapePoint = 1,
  kCbShapeLine = 2,
  kCbShapeEndLineNegative = 4,  // P1, P2, P3 on one line; both inner points on the chord's negative side
  kCbShapeEndLinePositive = 5,
  kCbShapeStartLineNegative = 6,  // P0, P1, P2 on one line
  kCbShapeStartLinePositive = 7,
  kCbShapeOther = 8,
  kCbShapeCNegative = 9,
  kCbShapeCPositive = 10,
  kCbShapeS = 11,
};
int ClassifyBezierShape(const CbBezier& curve);
