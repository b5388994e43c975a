// The stroke effects on segments in place of points, and other work on whole strokes of segments.
//
// A stroke is the run of segments up to the first whose `location` is the last; a whole or last segment where one
// begins is a stroke by itself. `n` counts the segments from the given one to the end of the array.
//
// No Java method leads here.
#pragma once

#include "beautify/engine/records/types.h"

int GetSgmtNumOfAStroke(const CbSegment* stroke, int n);
// Raw points of a stroke of m segments. Neighbours share the point between them.
int GetStrokePointNum(const CbSegment* stroke, int m);
float CalStrokeLengthFromStrokeSgmts(const CbSegment* stroke, int n);

// Shortens every stroke at both ends by `degree`, 0 to 10. Returns 0.
int QingBiFeatureOnBezierCurves(CbSegment* segments, int n, uint16_t degree);
// Leans every stroke: `slant` 1 raises its right, 2 its left. Returns 0.
int SlantToRightFeatureOnBezierCurves(CbSegment* segments, int n, int slant);

// The cursive effects on strokes of segments: `caoShu`, 0 to 6, straightens each segment; `biMai`, 0 to 8, rounds
// the joints inside a stroke; `lianMian` from 10 on links strokes to the next one, two and two.
// The points of the links, `step` pixels apart, go to a point list with room for `kCbMaxPoints`. Returns 0.
int CSFeatureOnBezierCurves(CbSegment* segments, int* n, int caoShu, int biMai, uint16_t lianMian, float step,
                            CbPoint* points, uint16_t* pointCount);

void PerformCaoShuEffect(CbSegment* segment, int, int degree);
// Moves the inner points towards the chord, onto it for f = 1.
void FlattenCubicBezierCurve(CbBezier* ctrl, float f);

void PerformBiMaiEffect(CbSegment* stroke, int n, int degree);
// Moves the joints of n segments into their corners. `scratch` has room for n points.
void FlattenStroke(CbSegment* stroke, int n, float f, CbPoint* scratch);

// Inserts a segment from the end of segment a to the start of segment b, before b. Returns 0, or 1 when the degree is
// too low or the segment area full.
int PerformLianMianEffect(CbSegment** newSegment, CbSegment* segments, int a, int b, int* n, uint16_t degree);
int CreateLianMianBezier(CbSegment* newSegment, const CbSegment& a, const CbSegment& b, uint16_t degree);
// Leaves a and enters b in their own directions.
void SmoothConnectTwoBeziers(CbBezier* out, const CbSegment& a, const CbSegment& b);
// Appends a stroke of the segment's points to the list and lets the segment refer to them.
void InterpolatePointsOfSegment(CbSegment* segment, float step, CbPoint* points, uint16_t* pointCount);

// Segments of the segment area. An index outside the list changes nothing.
void InsertStrokeSegmentFromListBefore(CbSegment segment, CbSegment* list, int index, int* n);
void ReMoveStrokeSegmentFromListByIdx(CbSegment* list, int index, int* n);

// Sets the locations by the end points that neighbours share.
void SetStrokeSgmtLocationFlag(CbSegment* segments, int n);
// Drops a last segment that is short against the one before it.
void RemoveRedundantSegment(CbSegment* segments, int* n);

// The turn at the second of three points, in radians; not a number where two of them coincide.
double CalculateRotateAngle(CbPoint p0, CbPoint p1, CbPoint p2);
// 16-bit words from a point to the next mark.
int CalcDistToStrokeEnd(const CbPoint* point);

// Round off gentle turns between neighbours: the last fifth of one and the first fifth of the next give way to a curve
// of their own. The array is the segment area. Returns 0; 9 without pool memory, `kCbSegmentsFull` without room for the
// new segments, the array unchanged.
int ConnectStrokeSegments(CbSegment* segments, int* n);
// The same in a contour list of so many bytes, which loses its section of offset contours. Returns 0; 2 without memory
// for the new list, the old one unchanged.
int ConnectStrokeContours(uint16_t* list, uint32_t* bytes);
