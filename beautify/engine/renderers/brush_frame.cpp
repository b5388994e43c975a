#include "beautify/engine/renderers/brush_frame.h"

#include <algorithm>
#include <cmath>

#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/renderers/services.h"

namespace cb {
namespace {

CbPoint atThird(CbPoint near, CbPoint far) {
  return toPoint(2 * near.x / 3.0 + far.x / 3.0, 2 * near.y / 3.0 + far.y / 3.0);
}

// The last piece of a ring bends from end to end: both inner points lie well beside the chord, on one side. A hook that
// begins before its corner bends there only.
bool isPieceOfRing(const CbBezier& curve) {
  constexpr double kBend = 0.15;  // of the chord
  const double chord = distance(curve[0], curve[3]);
  const double first = CalDistanceToLine(curve[1], curve[0], curve[3]);
  const double second = CalDistanceToLine(curve[2], curve[0], curve[3]);
  return first * second > 0 && std::min(std::fabs(first), std::fabs(second)) > kBend * chord * chord;
}

}  // namespace

double penDistance(int penWidth) { return penWidth * 0.01 * CbeGetPixelDensity(); }

SideFrame sideFrame(const CbSegment& segment, int penWidth) {
  SideFrame frame = {segment.ctrl, segment.ctrl, segment.ctrl, penDistance(penWidth), segment.chordLen, 0};
  CalPrimaryContour(&segment, frame.pen, &frame.upper, &frame.lower);
  frame.startWidth = distance(frame.upper[0], frame.lower[0]);
  return frame;
}

SideFrame laySides(const CbSegment& segment, int penWidth, CbRendererOutput* out) {
  const SideFrame frame = sideFrame(segment, penWidth);
  out->upperSide = frame.upper;
  out->lowerSide = frame.lower;
  return frame;
}

int finish(CbSegment* segment, CbRendererOutput* out, int startRuns, int endRuns) {
  out->startRunCount = static_cast<uint16_t>(startRuns);
  out->endRunCount = static_cast<uint16_t>(endRuns);
  segment->flags = static_cast<uint16_t>((segment->flags & 0x00FF) | (startRuns & 15) << 12 | (endRuns & 15) << 8);
  return startRuns + endRuns + 2;
}

int plainEnds(CbSegment* segment, CbRendererOutput* out) {
  out->startRun[0] = startLine(*out);
  out->endRun[0] = endLine(*out);
  return finish(segment, out, 1, 1);
}

RawEnds rawEnds(const CbSegment& segment) {
  if (segment.pointCount == 0) return {segment.ctrl[0], segment.ctrl[3]};
  return {segment.points[0], segment.points[segment.pointCount - 1]};
}

RawEnds spreadRawEnds(const CbSegment& segment, int penWidth) {
  const RawEnds ends = rawEnds(segment);
  if (!(ends.first == ends.last)) return ends;
  // 4 pixels would leave a hairline beside the strokes of a dense screen, and a slash beside those of a broad pen.
  constexpr double kLeast = 4;
  const double grown = kLeast * std::floor(CbDotPixels(1)), pen = penDistance(penWidth);
  const double by = std::max(std::clamp(grown, 0.5 * pen, 0.7 * pen), kLeast);
  return {move(ends.first, {-by, -by}), move(ends.last, {by, by})};
}

void chordBand(CbPoint from, CbPoint to, Vector<double> chord, double startWidth, double endWidth, double pen,
               CbBezier* upper, CbBezier* lower) {
  const double size = length(chord);
  const auto side = [&](Vector<double> across) {
    const auto corner = [&](CbPoint p, double width) { return move(p, across * width * pen / size); };
    const CbPoint first = corner(from, startWidth), last = corner(to, endWidth);
    return CbBezier{{first, atThird(first, last), atThird(last, first), last}};
  };
  *upper = side({chord.y, -chord.x});
  *lower = side({-chord.y, chord.x});
}

double endCut(double size, double strokeLength) {
  const double share = ratio(size, strokeLength);
  return share > 0.5 ? 0.3 : share;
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

int drawCapsule(CbSegment* segment, double pen, CbRendererOutput* out) {
  const CbPoint from = segment->ctrl[0], to = segment->ctrl[3];
  const Vector<double> u = unit(between(from, to));
  const Vector<double> along = u * pen, across = Vector<double>{-u.y, u.x} * pen, half = across * 0.5;
  CbBezier& start = out->startRun[0];
  CbBezier& end = out->endRun[0];
  // Summed from the left: the results are truncated.
  const auto off = [](CbPoint p, Vector<double> by, Vector<double> on) {
    return toPoint(p.x + by.x + on.x, p.y + by.y + on.y);
  };
  start = {{move(from, across), off(from, half, -along), off(from, -half, -along), move(from, -across)}};
  end = {{move(to, -across), off(to, -half, along), off(to, half, along), move(to, across)}};
  out->upperSide = straight(start[3], end[0]);
  out->lowerSide = straight(start[0], end[3]);
  const int runs = from == to ? 0 : 1;
  return finish(segment, out, runs, runs);
}

bool hookTip(const CbBezier& centre, CbBezier* upper, CbBezier* lower, CbBezier* endRun) {
  CbBezier& u = *upper;
  CbBezier& l = *lower;
  const double d = distance(centre[3], l[3]);
  if (d < kTiny || isPieceOfRing(centre)) return false;
  const CbPoint tip = move(l[3], {0.7 * d, -d});
  l = {{move(l[0], {1.5 * d, d}), l[1], l[3], tip}};
  u = {{u[0], u[1], centre[3], tip}};
  *endRun = straight(tip, tip);
  return true;
}

}  // namespace cb
