// The right-falling and the rising stroke and the hook of the Wang hand.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/wang_ends.h"

using namespace cb;

namespace {

// Flat right-falling strokes end in a foot that runs out beyond the upper side and back below the lower one. `half` is
// the half-width of the end. Returns the pieces.
int Foot(const SideFrame& frame, double half, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  cutEnds(endShareOrHalf(frame), out);
  // From the cut lower end to the uncut centre, so it leads both along and across the stroke. It
  // is divided by its length below, hence the check.
  const Vector<double> rest = between(lower[3], frame.centre[3]);
  const double size = length(rest);
  if (half < kTiny || size < kTiny) {
    out->endRun[0] = endLine(*out);
    return 1;
  }
  const bool isLong = 7 * frame.startWidth < frame.length;
  // The sides spread apart on the screen: for a half-width of 10 the upper end rises by 10 and the
  // lower one sinks by 17. Their handles move less, except the upper one of a long stroke, which
  // rises just as far.
  upper[2] = move(upper[2], {0, (isLong ? -1 : -0.7f) * half});
  upper[3] = move(upper[3], {0, -half});
  lower[2] = move(lower[2], {0, 1.2f * half});
  lower[3] = move(lower[3], {0, 1.7f * half});
  const CbPoint top = move(frame.upper[3], {0, -half});

  if (isLong) {
    // Level steps of one half-width to the right, so the upper edge of the foot runs out flat and
    // its tip is three half-widths from `top`.
    const CbPoint a = move(top, {half, 0}), b = move(a, {half, 0}), tip = move(b, {half, 0});
    const CbPoint below = move(frame.lower[3], {0, half});
    out->endRun[0] = {{upper[3], a, b, tip}};
    out->endRun[1] = {{tip, midpoint(tip, below), below, lower[3]}};
    return 2;
  }
  // One half-width long, in the direction of `rest`. A short foot follows the slope of the stroke
  // this way instead of running level.
  const Vector<double> step = rest * half / size;
  const CbPoint a = move(top, step), b = move(a, step);
  const CbPoint d = move(move(frame.lower[3], {0, 1.5 * half}), step), c = move(d, step);
  const Vector<double> outward = between(frame.centre[3], frame.upper[3]);
  // Lies between the outer handles of both edges, one step further on, and drops by one half-width
  // away from the upper side.
  const CbPoint tip = pixel(position(midpoint(c, b)) + step - outward);
  out->endRun[0] = {{upper[3], a, b, tip}};
  out->endRun[1] = {{tip, c, d, lower[3]}};
  return 2;
}

// Their start keeps the upper half of the stroke's width only.
void HalvedStart(const SideFrame& frame, double endHalf, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  // With the upper side 8 above the centre line, the lower side starts 4 above it.
  lower[0] = midpoint(upper[0], frame.centre[0]);
  // Scaled by the half-width of the end, not of the start: the thin beginning is fitted to the
  // foot it leads to.
  lower[1] = move(lower[1], {0, -1.2f * endHalf});
  const Vector<double> back = between(lower[1], lower[0]);
  const double size = length(back);
  // Set first, so that the return below leaves a valid run.
  out->startRun[0] = startLine(*out);
  if (size < kTiny) return;
  // The upper handle reaches back twice as far as the lower one, which slants the start.
  out->startRun[0] = {
      {lower[0], move(lower[0], back * (0.5 * endHalf) / size), move(upper[0], back * endHalf / size), upper[0]}};
}

int ShapeNa(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  constexpr double kSteep = 0.8191623776952458;  // 35 degrees from straight down
  if (!isMain(*segment)) return shapeInner(segment, frame, out);
  if (segment->location == kCbFirst) return CalDefaultStyle(segment, penWidth, out);
  const int pieces = plainEnds(segment, out);
  if (!hasEnd(*segment)) return pieces;

  const CbBezier& centre = frame.centre;
  const bool whole = segment->location == kCbWhole;
  // A steep stroke has no foot. Its end stays a single piece, so the count from plainEnds still
  // holds.
  if (fall(frame) > kSteep) {
    widenedEnd(frame, frame.lower[3], out);
    if (whole) roundStart(frame.lower[0], centre[0], out);
    return pieces;
  }
  const double half = distance(centre[3], frame.upper[3]);
  // Foot cuts the sides, and HalvedStart then moves the first points of what is left. The other
  // way round, the cut would work on a lower side already bent.
  const int endRuns = Foot(frame, half, out);
  if (whole) HalvedStart(frame, half, out);
  return finish(segment, out, 1, endRuns);
}

int ShapeTi(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  // These are the frame's sides, which stay as they were; changes go to `out`.
  const CbBezier &centre = frame.centre, &upper = frame.upper, &lower = frame.lower;
  const bool main = isMain(*segment);
  const int pieces = plainEnds(segment, out);
  if (!main && upper[0] == upper[3]) return pieces;

  if (segment->location == kCbLast) {
    // The main stroke measures the half-width, the others the whole width, so the bellies come out
    // nearly alike: 15 and 14 for a half-width of 10.
    const double swell = main ? 1.5 * distance(centre[3], upper[3]) : 0.7 * distance(upper[3], lower[3]);
    if (swell > 0) belliedEnd(swell, out);
  } else if (segment->location == kCbFirst) {
    archedStart(frame, out);
  } else if (segment->location == kCbWhole && !main) {
    archedStart(frame, out);
    closedEnd(out);
  } else if (segment->location == kCbWhole) {
    const Vector<double> outward = between(centre[0], upper[0]);
    // The start flares to twice the half-width on the upper side. Without width or a direction
    // there, the plain run remains.
    if (length(outward) >= kTiny && !(upper[0] == upper[1])) {
      out->upperSide[1] = move(upper[1], outward * 0.5);
      roundStart(lower[0], move(upper[0], outward), out);
    }
    // Narrows to the quarter of the width just above the centre line.
    roundEnd(midpoint(upper[3], centre[3]), centre[3], out);
  }
  return pieces;
}

int ShapeGou(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  // Main hooks are handed over before plainEnds, so the count is that of shapeHook alone.
  if (isMain(*segment)) return shapeHook(segment, penWidth, frame, out);
  const int pieces = plainEnds(segment, out);
  // An upper side that starts and ends in one point has no course to shape and keeps the plain
  // runs.
  if (frame.upper[0] == frame.upper[3]) return pieces;
  if (hasStart(*segment)) archedStart(frame, out);
  if (hasEnd(*segment)) closedEnd(out);
  return pieces;
}

}  // namespace

int CalWangNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbNa, CalWangDian, ShapeNa, segment, penWidth, out);
}

int CalWangTi(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbTi, CalWangDian, ShapeTi, segment, penWidth, out);
}

int CalWangGou(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbGou, CalWangDian, ShapeGou, segment, penWidth, out);
}
