// Fits strokes where they lie: their points move onto the curves, and the places where curves meet are noted, so that a
// stroke can be fitted again between the same points.
//
// Curves are added to a contour list; `bytes` is its length so far, and no mark ends it. `breaks`, or null, has room
// for as many indices as there are points, `breakCount` tells how many it has. The indices count from the stroke's
// start.
//
// No Java method leads here.
#pragma once

#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/types.h"

// Fits each stroke that has an end. `mode` 1 leaves the tangents to least squares. Returns 0, or `kCbSegmentsFull` when
// the list is full.
int SmoothCurveForOneStroke(uint16_t* out, uint32_t* bytes, uint16_t* breaks, uint16_t* breakCount, float tolerance,
                            CbPoint* points, int n, int mode);

// Fits one stroke, whose mark is the last of the n points, with one curve between each two of the given inner breaks.
// `breaksOut` receives them with both ends. The tolerance and the argument after n are not used. Returns as above.
int SmoothCurveForOneStroke_BetweenItsBreakPoints(uint16_t* out, uint32_t* bytes, uint16_t* breaksOut,
                                                  uint16_t* breakOutCount, float, CbPoint* points, int n, int,
                                                  const int* breaks, int breakCount);

// Fits one curve to the points `first` to `last`. The tangents count for two points only. False when the list is full.
bool FitBezierOnce(uint16_t* out, uint32_t* bytes, CbPoint* points, int first, int last, Vector2f startTangent,
                   Vector2f endTangent);

// Length of the stroke from `start` up to its mark, the last point before `end`.
float CalPolylineLength(const CbPoint* points, int start, int end);

// The least-squares cubic with fixed ends through n points; `tk` receives the parameter of point k.
void FitBezierWithNoTangent(float* tk, CbFloatBezier* out, const Vector2f* points, int n, int k);

// Cosine and sine of the line with this slope, in the direction from the first point to the last.
void GetRotateAngle(float* cosine, float* sine, float slope, const Vector2f* points, int n);
// The unit tangent at x of a parabola a x^2 + b x + c.
void CalQuadTangent(Vector2f* out, float x, float a, float b);
void SwapXY(uint32_t out[2], uint32_t a, uint32_t b);
