// Shortens strokes at both ends and leans them, as a light and quick hand does.
//
// Every pair with x = 0xFFFF separates strokes. Both write one stroke's end after each stroke and return 0.
#pragma once

#include "beautify/engine/records/types.h"

// `degree` 0 to 10: up to a quarter of the stroke's length goes at each end. 0 copies the list with its marks.
int TransformParamQB(const CbPoint* points, int n, uint16_t degree, CbPoint* out, uint16_t* outCount);

// `slant` 1 raises the right of every stroke, 2 its left; other values copy.
int TransformParamSTR(const CbPoint* points, int n, int slant, CbPoint* out, uint16_t* outCount);

// How much of the shortening a stroke gets, by how much of it runs along an axis: all, a half or a quarter.
float CalQBShortenFactor(const CbPoint* points, int count, int density);
