// Turns a contour list into points, for hosts that can't draw Beziers.
//
// The denser the screen, the fewer points a curve gets. Marks are copied to their places.
//
// No Java method leads here.
#pragma once

#include <cstdint>

#include "beautify/engine/records/types.h"

// How many bytes `CbComputeContour` will write for a list of so many pairs of words.
int CbGetContourSize(const uint16_t* list, uint32_t pairs, uint32_t density, uint32_t* bytes);
// `count` is the number of points written and of the contours they close; other marks are not counted.
int CbComputeContour(const uint16_t* list, uint32_t pairs, uint32_t density, uint16_t* out, uint32_t* count);

double CalBezierLen(const CbBezier& bezier);
// The points of one curve without its end, with which the next one starts.
int CalContourPoint(const CbBezier& bezier, uint32_t density, CbPoint* out, uint32_t* count);
