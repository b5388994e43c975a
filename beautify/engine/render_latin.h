// The renderers of the Latin styles: hand-printed (22), italic (23, 29, 30) and round hand (24).
#pragma once

#include "beautify/engine/cb_types.h"

int CalHandPrintedLine(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalHandPrintedArcC(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalHandPrintedArcS(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalHandPrintedDian(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalHandPrintedRoundDian(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalHandPrintedCapsuleDian(CbSegment* segment, int penWidth, CbRendererOutput* out);

int CalItalicLine(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalItalicArcC(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalItalicArcS(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalItalicDian(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalItalicDiamondDian(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalItalicNibDian(CbSegment* segment, int penWidth, CbRendererOutput* out);

int CalRoundHandLine(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalRoundHandDian(CbSegment* segment, int penWidth, CbRendererOutput* out);
// The round hand draws its arcs like the default style; these draw nothing.
int CalRoundHandArcC(CbSegment* segment, int penWidth, CbRendererOutput* out);
int CalRoundHandArcS(CbSegment* segment, int penWidth, CbRendererOutput* out);
