// Looks at the segments of a character together: smooths the joints inside a stroke, finds the ends that touch other
// segments and the long segments on the outside.
//
// The three passes run in this order. All return 0 unless said otherwise.
#pragma once

#include "beautify/engine/records/types.h"

// Gives both sides of each joint between a piece and its continuation the same direction.
int16_t SmoothSegment(CbSegment* segments, int n);

// Sets the contact bits and the main-segment bit, and `mean` to the mean segment length. Returns `kCbPointsFull`
// without pool memory.
int16_t AnalyzeSegment(CbSegment* segments, int n, double* mean);

// Continuations take the type and the main-segment bit of the piece they continue. Returns 1 for no segments.
int16_t AdjustSegmentType(CbSegment* segments, int n);
