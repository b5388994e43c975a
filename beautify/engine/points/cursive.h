// Writes strokes as in cursive script: rounded, bent towards their neighbours, and linked where the pen was up for a
// short way only.
#pragma once

#include "beautify/engine/records/types.h"

// `spread` (to 6) and `halfWidth` (to 8) shape the smoothing window, `reach` (to 20) takes it across pen-ups and links
// strokes. Only (0xFFFF, 0) ends a stroke here. The end of the list is written but not counted. Returns 0, or
// `kCbPointsFull` when the links don't fit into the list.
int TransformParamCS(const CbPoint* points, int n, uint16_t spread, uint16_t halfWidth, uint16_t reach, CbPoint* out,
                     uint16_t* outCount);
