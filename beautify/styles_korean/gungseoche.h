// The GungSeoChe hand: Korean court script, written with a brush.
//
// What its strokes share, and the renderers that only others of the family call.
#pragma once

#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_korean/korean_frame.h"

// A nearly level dot that sets out from another stroke. The record holds the two sides of its band.
CbRendererFunction CalGungSeoCheFlatDian;
// Right-falling strokes of more than 100 pixels.
CbRendererFunction CalGungSeoCheLongNa;
// Vertical strokes of less than four pens.
CbRendererFunction CalGungSeoCheShortShu;

namespace cb {

// The horizontal stroke, once its sides lie in the record.
int shapeGungSeoCheHeng(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out);

// Strokes that share an outline find their two sides in the record and return what `finish` returns.

// A short stroke that sets out from another one: up from its lower side, on to the upper side, and into its end point.
// `across` leads from the lower to the upper side.
int drawSprout(Vector<double> across, CbSegment* segment, CbRendererOutput* out);

// The first segment of a falling stroke: the upper side sets out beside the centre line and swells, most with a pen of
// 10 pixels; the lower side, whose ends have been cut, runs through the inner points of the centre line.
int drawSwelling(const SideFrame& frame, CbSegment* segment, CbRendererOutput* out);

}  // namespace cb
