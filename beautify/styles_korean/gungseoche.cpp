#include "beautify/styles_korean/gungseoche.h"

namespace cb {

int drawSprout(Vector<double> across, CbSegment* segment, CbRendererOutput* out) {
  const CbBezier &centre = segment->ctrl, upper = out->upperSide, lower = out->lowerSide;
  const CbPoint turn = {midpoint(centre[0], centre[1]).x, centre[0].y}, end = centre[3];
  CbBezier& rest = out->lowerSide;
  ShortenBezierCurveAtFront(lower, &rest, 0.1);
  rest[1].y = toCoord(rest[1].y + across.y / -10);
  rest[2].y = toCoord(rest[2].y + across.y * -0.125);
  rest[3] = {midpoint(rest[2], rest[3]).x, rest[2].y};

  const CbPoint joint = move(lower[0], across * 0.25);
  out->startRun[0] = {{rest[0], lower[0], joint, joint}};
  out->startRun[1] = {{joint, turn, upper[1], upper[2]}};
  out->upperSide = {{upper[2], {midpoint(upper[2], upper[3]).x, upper[2].y}, move(upper[3], across * -0.25), end}};
  out->endRun[0] = {{end, lower[3], rest[3], rest[3]}};
  return finish(segment, out, 2, 1);
}

int drawSwelling(const SideFrame& frame, CbSegment* segment, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint start = frame.lower[0], beside = midpoint(start, frame.centre[0]);
  const Vector<double> across = between(start, frame.upper[0]);
  const double swell = frame.pen > 10 ? 10 / frame.pen : frame.pen / 10;
  upper = {{beside, move(frame.upper[1], across * 3 * swell), move(upper[2], across * 0.5 * swell), upper[3]}};
  lower[1] = frame.centre[1];
  lower[2] = frame.centre[2];
  out->startRun[0] = {{lower[0], start, beside, beside}};
  out->endRun[0] = endLine(*out);
  return finish(segment, out, 1, 1);
}

}  // namespace cb
