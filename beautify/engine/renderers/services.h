// What a renderer may use of the engine.
//
// A renderer gets a segment, the style's pen width and a zeroed record (see `CbRendererOutput`). Most of them let
// `CalPrimaryContour` lay a side along either edge of the stroke, shape the two ends, and note the counts: see
// brush_frame.h. Curves are read and cut with geometry/beziers.h.
//
// This room turns one segment into its outline. dispatch.h chooses the renderer; those of the engine itself are here,
// those that styles.h names lie in the folders of their families, which see of the engine this header and that one
// only. Next: joints/stroke_contours.h.
#pragma once

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/types.h"
#include "beautify/engine/renderers/brush_frame.h"

// Pixels for each unit of the pen-width scale.
int CbeGetPixelDensity();
// A size of dots, given in pixels for the usual density: they grow and shrink with it as strokes do.
double CbDotPixels(double pixels);

// The two sides of a segment, `pen` away from its centre curve where its width is 100 percent. They stop short of an
// end that the segment shares with its neighbour. Returns 0, or 2 and writes nothing when no engine block is bound.
int CalPrimaryContour(const CbSegment* segment, double pen, CbBezier* upper, CbBezier* lower);

// The two sides of a straight band along the segment's chord. Returns 1, or 0 for a segment without a chord.
int CalShortPrimaryContour(const CbSegment* segment, double pen, CbBezier* upper, CbBezier* lower);

namespace cb {

// The same band between two points, as they are.
void shortBand(const CbSegment& segment, CbPoint from, CbPoint to, double pen, CbBezier* upper, CbBezier* lower);

}  // namespace cb

// Renderers that others fall back to.
int CalDefaultStyle(CbSegment* segment, int penWidth, CbRendererOutput* out);   // brush ends by stroke type
int CalDefaultStyle2(CbSegment* segment, int penWidth, CbRendererOutput* out);  // straight ends
int CalDefaultDian(CbSegment* segment, int penWidth, CbRendererOutput* out);    // a bar with bulging ends
int CalDefaultDian2(CbSegment* segment, int penWidth, CbRendererOutput* out);   // a bar with straight ends
int CalSmoothStyle(CbSegment* segment, int penWidth, CbRendererOutput* out);    // as CalDefaultStyle2
