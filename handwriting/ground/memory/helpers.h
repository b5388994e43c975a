// Small routines that all handwriting folders share.
#pragma once

#include <cstdint>

// Copies up to and including the closing 0; returns the unit behind the copied 0.
uint16_t* hwr_wcscpy(uint16_t* destination, const uint16_t* source);
void hwr_wcscat(uint16_t* destination, const uint16_t* source);
// Writes exactly n units: what `source` lacks is filled with 0, and a source of n units or more gets no closing 0.
void hwr_wcsncpy(uint16_t* destination, const uint16_t* source, uint16_t n);

// Moves ink so that its smallest x and y, each at most 4096, become the target. -1 as soon as a moved point passes
// a limit; the points before it stay moved. Pen-up marks are left alone.
int32_t hcrOffSetPntData(uint16_t* ink, int32_t pairCount, uint16_t targetX, uint16_t targetY, uint16_t limitX,
                         uint16_t limitY);
