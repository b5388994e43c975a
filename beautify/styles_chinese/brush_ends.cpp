#include "beautify/styles_chinese/brush_ends.h"

namespace cb {

int drawStroke(CbStrokeType type, CbRenderer dot, StrokeShape shape, CbSegment* segment, int penWidth,
               CbRendererOutput* out) {
  if (segment->strokeType != type) return -1;
  const SideFrame frame = sideFrame(*segment, penWidth);
  out->upperSide = frame.upper;
  out->lowerSide = frame.lower;
  if (2 * frame.startWidth > frame.length) return dot(segment, penWidth, out);
  return shape(segment, penWidth, frame, out);
}

int plainEnds(CbSegment* segment, CbRendererOutput* out) {
  out->startRun[0] = startLine(*out);
  out->endRun[0] = endLine(*out);
  return finish(segment, out, 1, 1);
}

void roundStart(CbPoint lowerCorner, CbPoint upperCorner, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  upper[0] = midpoint(upper[1], upperCorner);
  lower[0] = midpoint(lower[1], lowerCorner);
  out->startRun[0] = {{lower[0], lowerCorner, upperCorner, upper[0]}};
}

void roundEnd(CbPoint upperCorner, CbPoint lowerCorner, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  upper[3] = midpoint(upper[2], upperCorner);
  lower[3] = midpoint(lower[2], lowerCorner);
  out->endRun[0] = {{upper[3], upperCorner, lowerCorner, lower[3]}};
}

void closedEnd(CbRendererOutput* out) {
  out->lowerSide[3] = out->upperSide[3];
  out->endRun[0] = endLine(*out);
}

CbBezier saggingStart(const SideFrame& frame, const CbRendererOutput& out) {
  const double reach = distance(frame.upper[0], frame.centre[0]);
  if (reach < kTiny) return startLine(out);
  return {
      {out.lowerSide[0], move(frame.lower[0], {0, 2 * reach}), move(frame.centre[0], {0, reach}), out.upperSide[0]}};
}

double endShare(const SideFrame& frame) {
  const double share = ratio(2 * frame.pen, frame.length);
  return share >= 1 ? 0.5 : share;
}

double endShareOrHalf(const SideFrame& frame) {
  const double share = endShare(frame);
  return share <= 0 ? 0.5 : share;
}

CbBezier withoutStart(const CbBezier& side, double share) {
  CbBezier rest;
  ShortenBezierCurveAtFront(side, &rest, share);
  return rest;
}

CbBezier withoutEnd(const CbBezier& side, double share) {
  CbBezier rest;
  ShortenBezierCurveAtBack(side, &rest, share);
  return rest;
}

void cutStarts(double share, CbRendererOutput* out) {
  out->upperSide = withoutStart(out->upperSide, share);
  out->lowerSide = withoutStart(out->lowerSide, share);
}

void cutEnds(double share, CbRendererOutput* out) {
  out->upperSide = withoutEnd(out->upperSide, share);
  out->lowerSide = withoutEnd(out->lowerSide, share);
}

}  // namespace cb
