// Resamples raw ink: a slow pen leaves clusters of points, a fast one gaps.
//
// All entries write, for each stroke of the ink, its new points and one stroke's end; marks without points between them
// vanish, and the end of the ink is not written. They return 0, or `kCbPointsFull` when the list would outgrow its
// area.
//
// This room is the way of the points before there are curves: first this, then shorten_slant.h and cursive.h, which
// give the strokes the character of the style. Next: segments/segment.h. Beside the way: hooks.h.
#pragma once

#include "beautify/engine/records/types.h"

// Smooths and thins: quadratic curves between points picked by distance.
int CbePreProc_New(const CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount);

// Drops points that are too close and fills the gaps; for small characters, which come enlarged.
int CbePreProc4LittleStroke(const CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount);

// The same with every stroke enlarged or reduced to one size, and its new points brought back to the old one. The ink
// itself stays at the common size. The second one leaves fewer points.
int CbePreProc(CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount);
int CbePreProcForTTH(CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount);

// Distances of the gap filler, in pixels.
struct CbGaps {
  int drop;    // a point closer than this to the last one kept is left out
  int step;    // wider gaps are filled, straight
  int curved;  // wider gaps are filled with a curve
};
class CbPointWriter;
void InterpolateStrokeBezier(const CbPoint* stroke, int count, CbGaps gaps, CbPointWriter* out);
int FillStrokes(const CbPoint* points, int n, CbGaps gaps, CbPoint* out, uint16_t* outCount);

// Small characters can be treated as such whatever their size.
uint32_t IsForceDealWithLittleStroke();
uint32_t SetForceDealWithLittleStrokeFlag(uint32_t value);
// Whether the ink is less than two densities wide and high.
int IsLittleStrokeWord(const CbPoint* points, int words);
