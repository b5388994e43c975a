// What several strokes of the Wang hand share.
#pragma once

#include "beautify/styles_chinese/brush_ends.h"

namespace cb {

// Horizontal and right-falling strokes inside a character: the start turns in from the centre line, the end of the
// upper side is lifted.
int shapeInner(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out);

// A square end with its corners rounded, or the straight line when the segment starts in a point.
void archedStart(const SideFrame& frame, CbRendererOutput* out);

}  // namespace cb
