// Cuts strokes into segments and fits a cubic Bezier to each.
//
// A stroke is cut at its corners; a piece that one curve can't follow is cut again where the error has grown too large;
// a piece too short for a shape becomes a dot.
//
// This room makes the segments and judges them: classify.h names their kind, analyze.h looks at them together,
// width_rhythm.h sets their widths. Next: renderers/services.h. Beside the way: effects.h.
#pragma once

#include "beautify/engine/records/types.h"

// Numbers the segments that are made outside `DivideStroke`; never reset.
extern uint32_t g_firstStrokeIdUnused;

constexpr uint16_t StrokeNumber(const CbSegment& s) { return s.segId & static_cast<uint16_t>(~kCbCutKind); }
constexpr bool IsContinuation(const CbSegment& s) { return (s.segId & kCbCutKind) == kCbContinuation; }

// Whether a stroke spans no more than a finger slips while it taps: 8 pixels, on dense screens up to the pen's width.
bool IsTap(const CbPoint* stroke, int count, double penWidth);

// The last of the `count` points is the end of the last stroke. `segments` is the segment area of the block. `dotSize`
// is a third of the pen width. Returns 0; 9 without pool memory for the corners, 1 for a fit, `kCbSegmentsFull` when
// the area is full.
uint16_t DivideStroke(const CbPoint* points, int count, CbSegment* segments, int* segmentCount, double dotSize);

// Where a stroke was split when its curves were fitted elsewhere: `count` indices of points, the stroke's ends
// included.
struct CbStrokeBreaks {
  uint16_t unused;
  uint16_t points[256];
  uint16_t count;
};
static_assert(sizeof(CbStrokeBreaks) == 2 * 258);

// Makes segments of such curves. `curves` has those of each stroke and one pair after them. Returns 0, or
// `kCbSegmentsFull` when the segment area is full.
int CreateStrokeSegmentsFromFittedBeziers(const CbPoint* curves, const CbStrokeBreaks* breaks, int strokes,
                                          const CbPoint* points, int n, CbSegment* segments, int* segmentCount);
