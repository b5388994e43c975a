#include "beautify/styles_chinese/cursive_ends.h"

namespace cb {
namespace {

struct Corners {
  CbPoint lower, upper;
};

int RoundedEnds(CbSegment* segment, const SideFrame& frame, Corners start, Corners end, CbRendererOutput* out) {
  const int pieces = plainEnds(segment, out);
  if (frame.upper[0] == frame.upper[3]) return pieces;
  if (hasStart(*segment)) roundStart(start.lower, start.upper, out);
  if (hasEnd(*segment)) roundEnd(end.upper, end.lower, out);
  return pieces;
}

}  // namespace

int bowedEnds(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint start = frame.centre[0], end = frame.centre[3];
  return RoundedEnds(segment, frame, {start, midpoint(start, frame.upper[0])}, {midpoint(end, frame.lower[3]), end},
                     out);
}

int insetEnds(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint start = frame.centre[0], end = frame.centre[3];
  return RoundedEnds(segment, frame, {midpoint(start, frame.lower[0]), start}, {end, midpoint(end, frame.upper[3])},
                     out);
}

int lobedStroke(CbSegment* segment, CbPoint centreStart, double share, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint upperCorner = upper[0], lowerCorner = lower[0];
  cutStarts(share, out);
  closedEnd(out);
  out->startRun[0] = startLine(*out);
  if (upperCorner == centreStart) return finish(segment, out, 1, 1);

  const CbPoint middle = midpoint(upper[0], upperCorner);
  const CbPoint lobe = move(middle, between(centreStart, upperCorner));
  out->startRun[0] = {{lower[0], lowerCorner, upperCorner, lobe}};
  out->startRun[1] = {{lobe, middle, midpoint(middle, upper[0]), upper[0]}};
  return finish(segment, out, 2, 1);
}

}  // namespace cb
