#include "beautify/styles_chinese/brush_ends.h"

namespace cb {

int drawStroke(CbStrokeType type, CbRenderer dot, StrokeShape shape, CbSegment* segment, int penWidth,
               CbRendererOutput* out) {
  if (segment->strokeType != type) return -1;
  const SideFrame frame = laySides(*segment, penWidth, out);
  if (2 * frame.startWidth > frame.length) return dot(segment, penWidth, out);
  return shape(segment, penWidth, frame, out);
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

void belliedEnd(double swell, CbRendererOutput* out) {
  CbBezier& lower = out->lowerSide;
  lower[1] = move(lower[1], {swell, 0});
  lower[2] = move(lower[2], {swell, 0});
  closedEnd(out);
}

void widenedEnd(const SideFrame& frame, CbPoint lowerCorner, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> outward = between(frame.centre[3], frame.upper[3]);
  if (length(outward) < kTiny) return;
  upper[2] = move(frame.upper[2], outward * 0.5);
  upper[3] = move(midpoint(frame.upper[2], frame.upper[3]), outward);
  lower[3] = midpoint(frame.lower[2], lowerCorner);
  out->endRun[0] = {{upper[3], move(frame.upper[3], outward), lowerCorner, lower[3]}};
}

int slantedStart(CbPoint start, double low, double high, double more, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint middle = midpoint(lower[0], lower[1]);
  const CbPoint below = move(middle, {0, low});
  const CbPoint lower1 = move(midpoint(lower[1], middle), {0, low});
  const CbPoint above = move(start, {0, -high});
  const CbPoint top = move(above, {0, -more});
  const CbPoint joint = midpoint(above, below);
  lower[0] = midpoint(lower[1], lower1);
  upper[0] = midpoint(upper[1], top);
  out->startRun[0] = {{lower[0], lower1, below, joint}};
  out->startRun[1] = {{joint, above, top, upper[0]}};
  return 2;
}

int steppedEnd(const SideFrame& frame, double parts, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double reach = distance(frame.centre[3], frame.upper[3]);
  if (reach < kTiny) {
    out->endRun[0] = endLine(*out);
    return 1;
  }
  const CbPoint end = frame.lower[3];
  const CbPoint step = move(end, {0.5 * reach, 0}), down = move(end, {0.5 * reach, reach / parts});
  upper[3] = move(midpoint(upper[2], upper[3]), {0, -reach / parts});
  lower[3] = midpoint(lower[2], lower[3]);
  out->endRun[0] = {{upper[3], frame.upper[3], move(frame.centre[3], {0.5 * reach, 0}), step}};
  out->endRun[1] = {{step, down, {end.x, down.y}, lower[3]}};
  return 2;
}

CbBezier saggingStart(const SideFrame& frame, const CbRendererOutput& out) {
  const double reach = distance(frame.upper[0], frame.centre[0]);
  if (reach < kTiny) return startLine(out);
  return {
      {out.lowerSide[0], move(frame.lower[0], {0, 2 * reach}), move(frame.centre[0], {0, reach}), out.upperSide[0]}};
}

int shapeHook(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  if (segment->location == kCbFirst) return CalDefaultStyle(segment, penWidth, out);
  const int pieces = plainEnds(segment, out);
  if (!hasEnd(*segment)) return pieces;
  hookTip(frame.centre, &out->upperSide, &out->lowerSide, &out->endRun[0]);
  out->startRun[0] = segment->location == kCbWhole ? saggingStart(frame, *out) : startLine(*out);
  return pieces;
}

double fall(const SideFrame& frame) {
  const Vector<double> chord = between(frame.centre[0], frame.centre[3]);
  return chord.y / length(chord);
}

double endShare(const SideFrame& frame) {
  const double share = ratio(2 * frame.pen, frame.length);
  return share >= 1 ? 0.5 : share;
}

double endShareOrHalf(const SideFrame& frame) {
  const double share = endShare(frame);
  return share <= 0 ? 0.5 : share;
}

}  // namespace cb
