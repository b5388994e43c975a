// Letters printed by hand with a round-tipped pen: even thickness, round free ends, round dots.
#include <algorithm>

#include "beautify/engine/renderers/latin.h"
#include "beautify/engine/renderers/services.h"

using namespace cb;

namespace {

// The pen's reach along a leg of the centre curve and, clockwise on the screen, across it to the lower side.
struct Nib {
  Vector<double> along, across;
};

Nib nibAlong(CbPoint from, CbPoint to, double pen) {
  const Vector<double> u = unit(between(from, to));
  return {u * pen, Vector<double>{-u.y, u.x} * pen};
}

// Not the mirror image of the round end: the pen sets down behind the start and then goes through it.
CbBezier roundStart(const CbBezier& centre, double pen, CbPoint lower, CbPoint upper) {
  const CbPoint start = centre[0];
  if (start == centre[1]) return {{lower, midpointUp(lower, start), midpointUp(upper, start), upper}};
  const Nib nib = nibAlong(start, centre[1], pen);
  return {{lower, move(start, nib.across * 0.5 - nib.along * 0.5), start, upper}};
}

CbBezier roundEnd(const CbBezier& centre, double pen, double reach, CbPoint upper, CbPoint lower) {
  const CbPoint end = centre[3];
  if (end == centre[2]) return {{upper, midpointUp(end, upper), midpointUp(end, lower), lower}};
  const Nib nib = nibAlong(centre[2], end, pen);
  return {
      {upper, move(end, nib.along * reach - nib.across * 0.5), move(end, nib.along * reach + nib.across * 0.5), lower}};
}

}  // namespace

int CalHandPrintedRoundDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const int r = dotReach(penWidth), h = r >> 1;
  const CbPoint c = midpoint(segment->ctrl[0], segment->ctrl[3]);
  const int left = std::max(c.x - r, 0), top = std::max(c.y - r, 0), right = c.x + r, bottom = c.y + r;
  const auto at = [](int x, int y) { return toPoint(x, y); };
  out->startRun[0] = {{at(left, top), at(left + h, top - h), at(right - h, top - h), at(right, top)}};
  out->upperSide = {{at(right, top), at(right + h, top + h), at(right + h, bottom - h), at(right, bottom)}};
  out->endRun[0] = {{at(right, bottom), at(right - h, bottom + h), at(left + h, bottom + h), at(left, bottom)}};
  out->lowerSide = {{at(left, top), at(left - h, top + h), at(left - h, bottom - h), at(left, bottom)}};
  return finish(segment, out, 1, 1);
}

int CalHandPrintedCapsuleDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (hasNoLength(segment, out)) return kNoOutline;
  return drawCapsule(segment, penDistance(penWidth), out);
}

int CalHandPrintedDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->location == kCbWhole && segment->pointCount < kLongDot) {
    return CalHandPrintedRoundDian(segment, penWidth, out);
  }
  if (segment->location == kCbMiddle) return CalDefaultDian(segment, penWidth, out);
  return CalHandPrintedCapsuleDian(segment, penWidth, out);
}

int CalHandPrintedLine(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  constexpr double kShortest = 8;  // in pens
  if (hasNoLength(segment, out)) return kNoOutline;
  const double pen = penDistance(penWidth);
  // Only a stroke by itself: a capsule is straight, and an "o" made of them has corners.
  const bool isShort = segment->location == kCbWhole && segment->chordLen < kShortest * pen;
  if (segment->strokeType == kCbDian || isShort) {
    return CalHandPrintedCapsuleDian(segment, penWidth, out);
  }
  const SideFrame frame = sideFrame(*segment, penWidth);
  return drawHandPrintedLine(segment, pen, frame.upper, frame.lower, out);
}

int cb::drawHandPrintedLine(CbSegment* segment, double pen, const CbBezier& upper, const CbBezier& lower,
                            CbRendererOutput* out) {
  const double cut = endCut(pen, segment->chordLen);
  const bool whole = segment->location == kCbWhole;
  out->upperSide = upper;
  out->lowerSide = lower;
  if (hasStart(*segment)) {
    cutStarts(cut, out);
    out->startRun[0] = roundStart(segment->ctrl, pen, out->lowerSide[0], out->upperSide[0]);
  } else {
    out->startRun[0] = startLine(*out);
  }
  if (hasEnd(*segment)) {
    cutEnds(whole ? cut / (1 - cut) : cut, out);  // the same share of the uncut sides
    out->endRun[0] = roundEnd(segment->ctrl, pen, whole ? 0.5 : 1.0, out->upperSide[3], out->lowerSide[3]);
  } else {
    out->endRun[0] = endLine(*out);
  }
  return finish(segment, out, 1, 1);
}

int CalHandPrintedArcC(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalHandPrintedLine(segment, penWidth, out);
}

int CalHandPrintedArcS(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalHandPrintedLine(segment, penWidth, out);
}
