// Outlines that need no fitted curve: the round dot, and an offset of the control points.
// `CalShortPrimaryContour`, the straight band, is declared with the renderers' services.
#pragma once

#include "beautify/engine/geometry/beziers.h"

// A list of one contour, a circle of four Beziers, half of `size` in radius: 72 bytes. Returns 1 and writes nothing
// when `count` is below 1.
int CreateCircleContour(uint16_t* out, uint32_t* byteCount, uint32_t size, CbPoint center, int count);

// An outline that offsets the control points themselves along the bisectors of the control polygon.
int CalPrimaryContour_new(const CbSegment* segment, float width, CbBezier* upper, CbBezier* lower);
void CalculateBezierNormal(Vector2f out[4], const CbBezier& curve);
void OffsetBezierByNormals(CbBezier* upper, CbBezier* lower, const CbBezier& curve, int shape, float width);
