// Replaces strokes by smooth curves that follow the pen, without any brush: the smoothing mode.
#pragma once

#include "beautify/engine/cb_types.h"

// Fits each stroke with cubic Beziers that stay within the tolerance and writes them as a contour list: `bytes` long,
// at most `kCbResultSize`. Returns 0, or 2 without pool memory.
int FitCurveEx(uint16_t* out, uint32_t* bytes, float tolerance, const CbPoint* points, int n);
