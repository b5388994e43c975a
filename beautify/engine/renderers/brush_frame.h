// What nearly every renderer does: measure the segment, build its sides, close straight ends, note the counts.
#pragma once

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/types.h"

namespace cb {

// The pen's reach on either side of the centre line, in pixels, for the style's pen width.
double penDistance(int penWidth);

// A segment with its sides as `CalPrimaryContour` builds them. The sides in the output record get cut and moved; these
// stay. Where the sides can't be had they are copies of the centre curve.
struct SideFrame {
  CbBezier centre;
  CbBezier upper;     // A, on the left of the pen's way
  CbBezier lower;     // B, on the right
  double pen;         // P or W: the scaled pen width
  double length;      // L: the segment's length
  double startWidth;  // d: from upper[0] to lower[0]
};
SideFrame sideFrame(const CbSegment& segment, int penWidth);
// The same, with the sides laid into the record.
SideFrame laySides(const CbSegment& segment, int penWidth, CbRendererOutput* out);

// A round pen reaches as far in every direction; a nib, held at 40 degrees, draws hairlines along itself.
enum class Pen { kRound, kNib };
// Points on either side of a curve: those at the parameters `t`, moved off along the normal by `reach`. Where the curve
// has no direction, the point before stands in.
void sidePoints(const CbBezier& centre, const double t[4], const double reach[4], Pen pen, CbBezier* upper,
                CbBezier* lower);

// The ends that no other segment of the stroke continues.
inline bool hasStart(const CbSegment& s) { return s.location == kCbFirst || s.location == kCbWhole; }
inline bool hasEnd(const CbSegment& s) { return s.location == kCbLast || s.location == kCbWhole; }

// Straight lines across the two ends, between the sides of the record as they stand.
inline CbBezier startLine(const CbRendererOutput& out) { return straight(out.lowerSide[0], out.upperSide[0]); }
inline CbBezier endLine(const CbRendererOutput& out) { return straight(out.upperSide[3], out.lowerSide[3]); }

// Notes the counts of the two runs in the record and in bits 8 to 15 of the segment's flags. Returns the number of
// Beziers in the outline, which is what a renderer returns.
int finish(CbSegment* segment, CbRendererOutput* out, int startRuns, int endRuns);
// Straight lines across both ends, and `finish`.
int plainEnds(CbSegment* segment, CbRendererOutput* out);

// The segment's first and last raw point; its end points when it has none.
struct RawEnds {
  CbPoint first, last;
};
RawEnds rawEnds(const CbSegment& segment);
// A tap has no direction: equal ends move apart along the diagonal, by 4 pixels each, or so far that the dot is 0.7 to
// 1 times as long as the pen is wide.
RawEnds spreadRawEnds(const CbSegment& segment, int penWidth);

// The sides of a straight band between two points: `startWidth` and `endWidth` pens away on either side of the chord,
// inner points at the thirds. `chord` is the direction, from `from` to `to` as a rule; it must have a length.
void chordBand(CbPoint from, CbPoint to, Vector<double> chord, double startWidth, double endWidth, double pen,
               CbBezier* upper, CbBezier* lower);

// The share of its sides that a stroke gives up for an end of this size. Two that take more than half each would cross:
// a stroke too short for them keeps its middle.
double endCut(double size, double strokeLength);
// A side without the first or last part of its parameter range.
CbBezier withoutStart(const CbBezier& side, double share);
CbBezier withoutEnd(const CbBezier& side, double share);
// The same for both sides of the record.
void cutStarts(double share, CbRendererOutput* out);
void cutEnds(double share, CbRendererOutput* out);

// A capsule along the segment's chord, one pen to either side whatever the widths. A ring has a length but no chord:
// all its pieces lie in one point, and the runs are left out. Returns what `finish` returns.
int drawCapsule(CbSegment* segment, double pen, CbRendererOutput* out);

// The tip of a hook: both sides end in one point beside the end of the segment, and the start of the lower side gives
// way. False and nothing written when the lower side ends right on the centre curve, and for the last piece of a ring:
// it may go up to the left as a hook does, and a tip would flatten it.
bool hookTip(const CbBezier& centre, CbBezier* upper, CbBezier* lower, CbBezier* endRun);

}  // namespace cb
