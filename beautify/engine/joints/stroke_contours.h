// Draws the segments of a character and joins those of a stroke into one closed contour.
//
// This room is the end of the way: join.h bridges the gap between two outlines, and the contour list goes to the host.
// Beside the way: overlap.h.
#pragma once

#include "beautify/engine/joints/join.h"
#include "beautify/engine/records/types.h"

// Writes the contour list into the `kCbResultSize` bytes of `result`. Returns 0; `kCbSegmentsFull` when the list is
// full, `kCbPointsFull` without pool memory, and then `bytes` stays.
int BuildContours(CbSegment* segments, int n, int penWidth, uint16_t style, CbJointOperation* join, uint16_t* result,
                  uint32_t* bytes);
