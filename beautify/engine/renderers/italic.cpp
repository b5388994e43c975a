// An italic hand, written with a broad nib at a fixed angle: a flat or hooked start, a slanted end, dots like diamonds.
#include <algorithm>

#include "beautify/engine/renderers/latin.h"
#include "beautify/engine/renderers/services.h"

using namespace cb;

namespace {

// The hook with which a downstroke begins leaves the lower side backwards, swings out past it, and comes back to the
// upper side as a straight spur. `leave` and `swing` are its size in pens.
void addEntryHook(double pen, double leave, double swing, const CbBezier& upper, const CbBezier& lower,
                  CbBezier run[3]) {
  using Point = Vector<double>;
  const Point alongLower = unit(between(lower[1], lower[0])), alongUpper = unit(between(upper[1], upper[0]));
  const Point across = unit(between(upper[0], lower[0]));
  const Point start = {double(lower[0].x), double(lower[0].y)}, end = {double(upper[0].x), double(upper[0].y)};
  const Point out = start + alongLower * (leave * pen);
  const Point turn = out + across * (leave * pen);
  const Point far = out + across * (swing * pen);
  const Point spur = end + alongUpper * (2 * pen);
  const CbPoint farPoint = toPoint(far.x, far.y), spurPoint = toPoint(spur.x, spur.y);
  run[0] = {{lower[0], toPoint(out.x, out.y), toPoint(turn.x, turn.y), farPoint}};
  run[1] = straight(farPoint, spurPoint);
  run[2] = straight(spurPoint, upper[0]);
}

// The last inner point of a curve's piece up to t, and the first one of its piece from t on.
CbPoint innerBefore(const CbBezier& curve, double t) { return frontPiece(curve, 1 - t, t)[2]; }
CbPoint innerAfter(const CbBezier& curve, double t) { return backPiece(curve, 1 - t, t)[1]; }

}  // namespace

int CalItalicDiamondDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const int r = dotReach(penWidth), quarter = r >> 2, half = r >> 1;
  const CbPoint c = midpoint(segment->ctrl[0], segment->ctrl[3]);
  const int left = std::max(c.x - 2 * r, 0), top = std::max(c.y - 2 * r, 0);
  const int right = c.x + 2 * r, bottom = c.y + 2 * r;
  const int midLeft = (left + c.x) >> 1, midRight = (c.x + right) >> 1;
  const int midTop = (top + c.y) >> 1, midBottom = (bottom + c.y) >> 1;
  // Each edge has one inner point, twice: the right edges bulge out, the left ones are drawn in.
  const auto edge = [](int x0, int y0, int x, int y, int x3, int y3) {
    const CbPoint inner = toPoint(x, y);
    return CbBezier{{toPoint(x0, y0), inner, inner, toPoint(x3, y3)}};
  };
  out->startRun[0] = edge(left, c.y, midLeft + quarter, midTop + quarter, c.x, top);
  out->upperSide = edge(c.x, top, midRight + quarter, midTop - quarter, right, c.y);
  out->endRun[0] = edge(right, c.y, midRight + quarter, midBottom + quarter, c.x, bottom);
  out->lowerSide = edge(left, c.y, midLeft + half, midBottom - half, c.x, bottom);
  return finish(segment, out, 1, 1);
}

// A short stroke as the nib leaves it: broad across the nib, a hairline along it.
int CalItalicNibDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  constexpr double kSamples[4] = {0, 0.25, 0.75, 1};
  const double pen = penDistance(penWidth);
  const double reach[4] = {pen, pen, pen, pen};
  sidePoints(segment->ctrl, kSamples, reach, Pen::kNib, &out->upperSide, &out->lowerSide);
  return plainEnds(segment, out);
}

int CalItalicDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->location == kCbWhole && segment->pointCount < kLongDot) {
    return CalItalicDiamondDian(segment, penWidth, out);
  }
  if (segment->location == kCbMiddle) return CalDefaultDian(segment, penWidth, out);
  return CalItalicNibDian(segment, penWidth, out);
}

int CalItalicLine(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (hasNoLength(segment, out)) return kNoOutline;
  const SideFrame frame = sideFrame(*segment, penWidth);
  return drawItalicLine(segment, frame.pen, frame.upper, frame.lower, out);
}

int cb::drawItalicLine(CbSegment* segment, double pen, const CbBezier& upper, const CbBezier& lower,
                       CbRendererOutput* out) {
  const double cut = endCut(0.5 * pen, segment->chordLen);
  const bool whole = segment->location == kCbWhole;
  int startRuns = 1;
  out->upperSide = upper;
  out->lowerSide = lower;
  if (hasStart(*segment)) {
    cutStarts(cut, out);
    if ((segment->flags & (kCbDown | kCbUp)) == kCbDown) {
      startRuns = 3;
      const double size = whole ? 0.25 : 0.5;
      addEntryHook(pen, size, 2 * size, out->upperSide, out->lowerSide, out->startRun);
    } else {
      out->startRun[0] = {{out->lowerSide[0], innerBefore(lower, cut), innerBefore(upper, cut), out->upperSide[0]}};
    }
  } else {
    out->startRun[0] = startLine(*out);
  }
  if (hasEnd(*segment)) {
    // Of a whole stroke, the same share of the uncut sides.
    const double kept = whole ? (1 - 2 * cut) / (1 - cut) : 1 - cut;
    const CbPoint slant = innerAfter(out->lowerSide, kept);
    cutEnds(whole ? cut / (1 - cut) : cut, out);
    out->endRun[0] = {{out->upperSide[3], segment->ctrl[3], slant, out->lowerSide[3]}};
  } else {
    out->endRun[0] = endLine(*out);
  }
  return finish(segment, out, startRuns, 1);
}

int CalItalicArcC(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalItalicLine(segment, penWidth, out);
}

int CalItalicArcS(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalItalicLine(segment, penWidth, out);
}
