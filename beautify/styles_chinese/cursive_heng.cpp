// The horizontal and the rising stroke and the hook of the Cursive hand.
//
// Offsets with an x or a y of their own follow the screen, whatever the direction of the stroke.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/cursive_ends.h"

using namespace cb;

namespace {

// Long whole strokes are pressed down at both ends. The end: a ridge on the upper side, and a knob beyond the sides.
// Returns the pieces.
int PressedEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint upperEnd = upper[3], lowerEnd = lower[3];
  const double half = distance(frame.centre[3], upperEnd);
  if (half < kTiny) {
    out->endRun[0] = endLine(*out);
    return 1;
  }
  upper[3] = midpoint(midpoint(upper[2], upperEnd), upperEnd);
  lower[3] = midpoint(midpoint(lower[2], lowerEnd), lowerEnd);
  const CbPoint ridge = move(midpoint(upper[3], upper[2]), {0, -2 * half});
  out->endRun[0] = straight(upper[3], ridge);
  out->endRun[1] = {{ridge, move(upperEnd, {half, 0}), move(lowerEnd, {half, 0.5 * half}), lower[3]}};
  return 2;
}

// The start loops over the start of the upper side.
int PressedStart(const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint start = frame.upper[0], centre = frame.centre[0];
  const double half = distance(centre, start);
  if (half < kTiny) {
    out->startRun[0] = startLine(*out);
    return 1;
  }
  cutStarts(endShareOrHalf(frame), out);
  const CbPoint upper = out->upperSide[0], lower = out->lowerSide[0];
  const CbPoint behind = move(start, {-0.5 * half, -half});
  const CbPoint joint = midpoint(behind, centre);
  const CbPoint middle = midpoint(upper, start);
  const CbPoint top = move({midpoint(start, middle).x, behind.y}, {0, -0.5 * half});
  out->startRun[0] = {{lower, midpoint(centre, lower), centre, joint}};
  out->startRun[1] = {{joint, behind, move(start, {0, -2 * half}), top}};
  out->startRun[2] = {{top, {start.x, behind.y}, move(middle, {0, -0.5 * half}), upper}};
  return 3;
}

// Shorter strokes begin in a small slant.
int SmallStart(const SideFrame& frame, CbRendererOutput* out) {
  const double half = distance(frame.centre[0], frame.upper[0]);
  if (half < kTiny || frame.upper[0] == frame.upper[1]) {
    out->startRun[0] = startLine(*out);
    return 1;
  }
  return slantedStart(frame.upper[0], 0.1 * half, 0.2 * half, 0.1 * half, out);
}

// Steps of `reach` along `way`, which must have a length. The order of the operations decides single pixels.
struct Steps {
  Vector<double> way;
  double reach;
  Vector<double> operator()(double count) const { return way * count * reach / length(way); }
};

// Long first segments reach back beyond the start of the sides.
int OvershootingStart(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  cutStarts(endShareOrHalf(frame), out);
  const CbPoint start = frame.upper[0];
  // A thin pen may cut less than a pixel off, which leaves no direction.
  if (start == upper[0]) {
    out->startRun[0] = startLine(*out);
    return 1;
  }
  const Vector<double> outward = between(frame.centre[0], start);
  const Steps back = {between(upper[0], start), length(outward)};
  const CbPoint tip = move(start, back(1)), swelling = move(start, outward);
  lower[0] = pixel(position(lower[0]) + back(-0.5) + outward / -3);
  upper[0] = move(midpoint(upper[0], start), outward * 0.15f);
  out->startRun[0] = {{lower[0], pixel(position(frame.lower[0]) + back(1.1f) + (outward + outward) / -3),
                       move(frame.lower[0], back(1.5)), tip}};
  out->startRun[1] = {{tip, swelling, swelling, upper[0]}};
  return 2;
}

// Last segments reach on beyond the end.
int OvershootingEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier& upper = out->upperSide;
  const CbPoint upperEnd = frame.upper[3], lowerEnd = frame.lower[3];
  const Vector2f half = position<float>(upperEnd) - position<float>(frame.centre[3]);
  const Vector2f twoThirds = (half + half) / 3;
  const Steps on = {between(upper[3], upperEnd), length({twoThirds.x, twoThirds.y})};
  if (on.reach < kTiny || upper[3] == upperEnd) {
    out->endRun[0] = endLine(*out);
    return 1;
  }
  upper[3] = move(upper[3], {0, -on.reach});
  const CbPoint turn = move(lowerEnd, on(1.5));
  out->endRun[0] = {{upper[3], move(upperEnd, {0, -on.reach}), move(upperEnd, on(3.5)), turn}};
  out->endRun[1] = {{turn, lowerEnd, lowerEnd, out->lowerSide[3]}};
  return 2;
}

int ShapeHeng(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  if (!isMain(*segment)) return bowedEnds(segment, frame, out);
  switch (segment->location) {
    case kCbWhole: {
      if (8 * frame.startWidth > frame.length) {
        const int startRuns = SmallStart(frame, out);
        return finish(segment, out, startRuns, steppedEnd(frame, 5, out));
      }
      const int endRuns = PressedEnd(frame, out);
      return finish(segment, out, PressedStart(frame, out), endRuns);
    }
    case kCbFirst:
      out->endRun[0] = endLine(*out);
      return finish(segment, out,
                    6 * frame.startWidth > frame.length ? SmallStart(frame, out) : OvershootingStart(frame, out), 1);
    case kCbLast:
      cutEnds(endShareOrHalf(frame), out);
      out->startRun[0] = startLine(*out);
      return finish(segment, out, 1, OvershootingEnd(frame, out));
  }
  return plainEnds(segment, out);
}

int ShapeTi(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  if (!isMain(*segment)) return bowedEnds(segment, frame, out);
  if (segment->location == kCbFirst) return CalDefaultStyle(segment, penWidth, out);
  if (segment->location == kCbWhole) return lobedStroke(segment, frame.centre[0], endShareOrHalf(frame), out);
  if (segment->location == kCbLast) {
    // The lower side swells to the right and ends in a point.
    CbBezier& lower = out->lowerSide;
    const double half = distance(frame.centre[3], frame.upper[3]);
    if (half >= kTiny && !(frame.upper[3] == frame.upper[2])) lower[3] = frame.upper[3];
    lower[1] = move(lower[1], {0.9f * half, 0});
    lower[2] = move(lower[2], {0.8f * half, 0});
  }
  return plainEnds(segment, out);
}

int ShapeGou(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  return isMain(*segment) ? shapeHook(segment, penWidth, frame, out) : bowedEnds(segment, frame, out);
}

}  // namespace

int CalCursiveHeng(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbHeng, CalCursiveDian, ShapeHeng, segment, penWidth, out);
}

int CalCursiveTi(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbTi, CalCursiveDian, ShapeTi, segment, penWidth, out);
}

int CalCursiveGou(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbGou, CalCursiveDian, ShapeGou, segment, penWidth, out);
}
