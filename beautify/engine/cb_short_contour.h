// Outlines that need no fitted curve: the round dot, and the classes of a Bezier's shape.
// `CalShortPrimaryContour`, the straight band, is declared with the renderers' services.
#pragma once

#include "beautify/engine/cb_geometry.h"

// A list of one contour, a circle of four Beziers, half of `size` in radius: 72 bytes. Returns 1 and writes nothing
// when `count` is below 1.
int CreateCircleContour(uint16_t* out, uint32_t* byteCount, uint32_t size, CbPoint center, int count);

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

// An outline that offsets the control points themselves along the bisectors of the control polygon.
int CalPrimaryContour_new(const CbSegment* segment, float width, CbBezier* upper, CbBezier* lower);
void CalculateBezierNormal(Vector2f out[4], const CbBezier& curve);
void OffsetBezierByNormals(CbBezier* upper, CbBezier* lower, const CbBezier& curve, int shape, float width);
