// Finds and removes what two consecutive curves have in common, by their chords or by their control points.
//
// Operations for other joints than the engine's own; results follow geometry/curve_parts.h.
//
// No Java method leads here.
#pragma once

#include "beautify/engine/geometry/curve_parts.h"

// Where p stands along a line, as a share of its length; `inverseLength` is 1 / that length.
void ProjectPointToLine(float x0, float y0, float x1, float y1, float inverseLength, CbPoint p, float* out);

// For two crossing lines, where the first should end and the second begin. Returns 1 when they don't cross.
int CalLineOverlappingRegion(float* end, float* begin, const CbLine& first, const CbLine& second);

// Cuts the end of the first curve and the start of the second. The first form looks at the chords only, and returns 1
// and changes nothing when they don't cross.
int RemoveOverlappingPartOfBeziers_StraightenBezier(CbBezier* first, CbBezier* second);
int RemoveOverlappingPartOfBeziers(CbBezier* first, CbBezier* second);
// The cuts by the projections of the eight control points on the way from the first curve's start to the second's end.
void RetrieveOverlappingRegion(const float projections[8], float* end, float* begin, const CbBezier& first,
                               const CbBezier& second);

int IsBezierOverlapping(const CbBezier& first, const CbBezier& second);  // 1 when the chords are apart
void JointTwoBeziers(CbBezier* out, const CbBezier& first, const CbBezier& second);
int CalIntersetionPointOfBezier(float* s, float* w, const CbBezier& first, const CbBezier& second);

// Copies the strokes of a list, each closed by (0xFFFF, 0). The count leaves these marks out.
int TruncateStroke(const CbPoint* points, int n, int, CbPoint* out, uint16_t* count);
