// What the Korean families share: the ways in which they begin and end a stroke.
//
// Most of their points are told off from an end of a side in pen widths, along the side's direction there and across
// it. A piece between two others gets its inner points by mirroring those of its neighbours, so that the curve has no
// corner; mirrored points stay on the page.
#pragma once

#include "beautify/engine/renderers/services.h"

namespace cb {

// A step in pen widths: on along a direction, and aside, to the right of it.
struct PenStep {
  double on, aside = 0;
};
CbPoint step(CbPoint from, Vector<double> direction, double pen, PenStep by);

// `p` mirrored in `centre`. What falls on the border of the page or beyond becomes `border`.
CbPoint mirrored(CbPoint centre, CbPoint p, uint16_t border);

// The straight line that goes so far, its inner points at the thirds.
CbBezier inThirds(CbPoint from, Vector<double> way);

// Ends that bulge: their inner points lie off the ends of the two sides, by one step for both or one for each.
void bulgedStart(Vector<double> offLower, Vector<double> offUpper, CbRendererOutput* out);
void bulgedEnd(Vector<double> offUpper, Vector<double> offLower, CbRendererOutput* out);
inline void bulgedStart(Vector<double> off, CbRendererOutput* out) { bulgedStart(off, off, out); }
inline void bulgedEnd(Vector<double> off, CbRendererOutput* out) { bulgedEnd(off, off, out); }

// Ends drawn through points half-way to the end of the centre curve, halves rounded up. One piece each.
void centredStart(CbPoint centreStart, CbRendererOutput* out);
void centredEnd(CbPoint centreEnd, CbRendererOutput* out);

// The first and last legs of both sides; a side without one has no direction there.
bool hasStartLegs(const CbRendererOutput& out);
bool hasEndLegs(const CbRendererOutput& out);

// A cap over the start of a stroke: back along the lower side, across, and forward along the upper side.
struct Cap {
  PenStep lower[3];  // from the start of the lower side
  PenStep upper[3];  // from the start of the upper side
  uint16_t border;   // for the mirrored points of the middle piece
};
constexpr Cap kShortCap = {{{-0.5}, {-0.75}, {-1, 0.05}}, {{-0.8, -0.025}, {-0.6}, {-0.3}}, 1};

// Draws the cap, or a centred start where a side has no direction. Returns the pieces.
int cappedStart(const Cap& cap, CbPoint centreStart, double pen, CbRendererOutput* out);
// The start of short strokes: no cap where a side begins within a pen of the top left corner.
int shortCappedStart(CbPoint centreStart, double pen, CbRendererOutput* out);
// Whether a point one pen behind the start of a side lies beyond the top left corner. Both sides need a first leg.
bool startsInCorner(const CbRendererOutput& out, double pen);

// The mean of the four points of a curve, halves rounded up.
CbPoint meanPoint(const CbBezier& curve);

// A short stroke as a pebble: rounded from its start to the middle of the upper side's first leg, a straight upper
// side, and an end that bulges by a third of the chord. The end of the lower side gives way to the end of the centre
// curve by one part in `lowerShare`. Writes both sides and both runs, one piece each.
void pebble(CbPoint start, CbPoint end, CbBezier upper, CbBezier lower, int lowerShare, CbRendererOutput* out);

}  // namespace cb
