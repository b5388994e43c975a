// Resamples raw ink: a slow pen leaves clusters of points, a fast one gaps.
//
// All entries write, for each stroke of the ink, its new points and one stroke's end; marks without points between them
// vanish, and the end of the ink is not written. They return 0, or `kCbPointsFull` when the list would outgrow its
// area.
#pragma once

#include "beautify/engine/cb_types.h"

// Smooths and thins: quadratic curves between points picked by distance.
int CbePreProc_New(const CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount);

// Drops points that are too close and fills the gaps; for small characters, which come enlarged.
int CbePreProc4LittleStroke(const CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount);
