// Turns a contour list into points, for hosts that can't draw Beziers.
//
// Marks are copied. A list has so many `pairs` of words; the denser the screen, the fewer points a curve gets.
#pragma once

#include <cstdint>

// How many bytes `CbComputeContour` will write.
int CbGetContourSize(const uint16_t* list, uint32_t pairs, uint32_t density, uint32_t* bytes);
// `count` is the number of pairs written, marks with y = 0 included, all others not.
int CbComputeContour(const uint16_t* list, uint32_t pairs, uint32_t density, uint16_t* out, uint32_t* count);
