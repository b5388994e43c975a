/*
 * Shapes ends that several strokes have in common: shapeInner works over plain runs and touches
 * only the ends the segment owns, while archedStart writes just the start run and leaves counting
 * pieces to its caller.
 */
#include "beautify/styles_chinese/wang_ends.h"

namespace cb {

int shapeInner(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  const int pieces = plainEnds(segment, out);
  if (frame.upper[0] == frame.upper[3]) return pieces;
  if (hasStart(*segment) && frame.startWidth >= kTiny) roundStart(frame.centre[0], frame.upper[0], out);
  const double endWidth = distance(frame.upper[3], frame.lower[3]);
  if (hasEnd(*segment) && endWidth >= kTiny) {
    // The handle rises less than the corner, 2 against 3 pixels for a width of 10, so the upper
    // side climbs towards its end.
    out->upperSide[2] = move(frame.upper[2], {0, -0.2 * endWidth});
    roundEnd(move(frame.upper[3], {0, -0.3 * endWidth}), frame.lower[3], out);
  }
  return pieces;
}

void archedStart(const SideFrame& frame, CbRendererOutput* out) {
  if (frame.startWidth < kTiny) {
    out->startRun[0] = startLine(*out);
  } else {
    roundStart(frame.lower[0], frame.upper[0], out);
  }
}

}  // namespace cb
