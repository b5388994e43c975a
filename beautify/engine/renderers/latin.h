// The renderers of the Latin styles: hand-printed (22), italic (23, 29, 30) and round hand (24).
#pragma once

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/types.h"
#include "beautify/engine/renderers/services.h"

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

namespace cb {

// The lines, given the two sides of the stroke and the pen's reach.
int drawHandPrintedLine(CbSegment* segment, double pen, const CbBezier& upper, const CbBezier& lower,
                        CbRendererOutput* out);
int drawItalicLine(CbSegment* segment, double pen, const CbBezier& upper, const CbBezier& lower, CbRendererOutput* out);

// Latin lines have no outline without a length: this notes so in the record and the flags. The renderer then returns
// `kNoOutline`.
constexpr int kNoOutline = -1;
inline bool hasNoLength(CbSegment* segment, CbRendererOutput* out) {
  if (std::fabs(segment->chordLen) >= kTiny) return false;
  out->startRunCount = out->endRunCount = 0;
  segment->flags &= 0x0FFF;
  return true;
}

// How far the pen reaches from the middle of a dot.
inline int dotReach(int penWidth) { return toCoord(CbDotPixels(penWidth) / 3); }

// A dot written with fewer points than this, and as a stroke of its own, gets the style's own shape of a dot.
constexpr int kLongDot = 8;

}  // namespace cb
