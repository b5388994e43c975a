// What several strokes of the Cursive hand share.
#pragma once

#include "beautify/styles_chinese/brush_ends.h"

namespace cb {

// Strokes inside a character have their ends rounded through the ends of the centre line: bowed towards the upper side
// at the start and the lower one at the end, or inset the other way round.
int bowedEnds(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out);
int insetEnds(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out);

// What rises to the right ends in a point; its start swells out beyond the upper side, over the `share` of the sides
// that it takes. `centreStart` is the start of the centre line.
int lobedStroke(CbSegment* segment, CbPoint centreStart, double share, CbRendererOutput* out);

}  // namespace cb
