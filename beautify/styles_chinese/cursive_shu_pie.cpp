// The vertical and the left-falling stroke of the Cursive hand.
//
// Offsets with an x or a y of their own follow the screen, whatever the direction of the stroke.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_shapes.h"
#include "beautify/styles_chinese/cursive_ends.h"

using namespace cb;

namespace {

// Short vertical strokes splay at the foot; in long ones the upper side ends early, in a corner. The sides are cut
// whether or not the end has a width.
void FootEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double half = distance(frame.centre[3], frame.upper[3]), share = endShare(frame);
  const bool isShort = 8 * frame.startWidth > frame.length;
  upper = withoutEnd(upper, share);
  if (isShort) lower = withoutEnd(lower, share);
  out->endRun[0] = endLine(*out);
  if (half < kTiny) return;

  if (isShort) {
    upper[3] = move(upper[3], {half, 0});
    lower[3] = move(lower[3], {-half, 0});
    out->endRun[0] = {{upper[3], move(frame.upper[3], {half, 0}), frame.lower[3], lower[3]}};
  } else {
    const CbPoint corner = move(upper[3], {1.4f * half, 0});
    upper[3] = move(midpoint(upper[3], upper[2]), {1.2f * half, 0});
    out->endRun[0] = {{upper[3], corner, midpoint(lower[3], corner), lower[3]}};
  }
}

// A whole vertical stroke begins under a dome, between the lower side and the centre line.
void DomedStart(const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint centre = frame.centre[0];
  const double half = distance(centre, frame.upper[0]);
  if (half < kTiny) return;
  const CbPoint lower = midpoint(frame.lower[0], centre);
  out->lowerSide[0] = lower;
  out->upperSide[0] = centre;
  out->startRun[0] = {{lower, move(lower, {0, -half}), move(centre, {0, -half}), centre}};
}

// The brush enters a long first segment from the side. Returns the pieces.
int SideEntryStart(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint corner = frame.lower[0];
  const Vector<double> outward = between(frame.centre[0], corner), back = between(frame.lower[1], corner);
  const double half = length(outward);
  if (half < kTiny || length(back) < kTiny) return 1;
  const CbPoint pull = move(corner, outward);
  const CbPoint tip = move(pull, back * 0.5 * half / length(back));
  upper[0] = midpoint(frame.upper[1], frame.upper[0]);
  lower[0] = midpoint(frame.lower[1], corner);
  const CbPoint shoulder = midpoint(frame.upper[0], upper[0]);
  const CbPoint joint = midpoint(shoulder, tip);
  out->startRun[0] = {{lower[0], pull, tip, joint}};
  out->startRun[1] = {{joint, midpoint(shoulder, joint), shoulder, upper[0]}};
  return 2;
}

int ShapeShu(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  if (!isMain(*segment)) return insetEnds(segment, frame, out);
  const int pieces = plainEnds(segment, out);
  if (hasEnd(*segment)) FootEnd(frame, out);
  if (segment->location == kCbWhole) DomedStart(frame, out);
  if (segment->location != kCbFirst) return pieces;
  if (6 * frame.startWidth < frame.length) return finish(segment, out, SideEntryStart(frame, out), 1);
  if (!(frame.upper[0] == frame.centre[0])) roundStart(frame.lower[0], frame.centre[0], out);
  return pieces;
}

// Steep and long left-falling strokes run round their uncut end and hook back up. Returns the pieces.
int HookedEnd(const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint end = frame.lower[3];
  const double half = distance(frame.centre[3], end);
  if (half < kTiny) return 1;
  cutEnds(endShare(frame), out);
  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3];
  const CbPoint barb = move(lower, {0, -2 * half}), above = move(end, {0, -half});
  out->endRun[0] = {{upper, frame.upper[3], frame.centre[3], end}};
  out->endRun[1] = {{end, above, midpoint(above, barb), barb}};
  out->endRun[2] = straight(barb, lower);
  return 3;
}

// Steep and short ones are cut on a slant.
void SlantedEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double half = distance(frame.centre[3], frame.upper[3]);
  if (half < kTiny) return;
  cutEnds(endShare(frame), out);
  upper[3] = move(upper[3], {0, half});
  lower[3] = move(lower[3], {0, -half});
  out->endRun[0] = {{upper[3], move(frame.upper[3], {0, 2 * half}), move(frame.lower[3], {0, -half}), lower[3]}};
}

// In flat ones the upper side bends over to the lower one.
void MergingEnd(const SideFrame& frame, CbRendererOutput* out) {
  out->upperSide[2] = midpoint(frame.lower[2], frame.upper[2]);
  out->upperSide[3] = frame.lower[3];
  out->endRun[0] = endLine(*out);
}

// A first segment begins in a loop behind its start.
int LoopedStart(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint upperCorner = frame.upper[0], lowerCorner = frame.lower[0];
  const double half = distance(frame.centre[0], upperCorner);
  if (half < kTiny) return 1;
  upper[0] = midpoint(upperCorner, upper[1]);
  lower[0] = midpoint(lowerCorner, lower[1]);
  const Vector<double> back = between(upper[0], lowerCorner);
  const double size = length(back);
  if (size < kTiny) {
    out->startRun[0] = startLine(*out);
    return 1;
  }
  const auto steps = [&](double count) { return back * count * half / size; };
  const CbPoint a = move(lowerCorner, steps(1)), b = move(a, steps(1)), c = move(b, steps(1));
  const CbPoint joint = move(upperCorner, steps(2));
  out->startRun[0] = {{lower[0], lowerCorner, a, b}};
  out->startRun[1] = {{b, c, midpoint(move(upperCorner, steps(3)), c), joint}};
  out->startRun[2] = {{joint, move(upperCorner, steps(1)), upperCorner, upper[0]}};
  return 3;
}

// Whole strokes begin with a bulge beyond the lower side, steep short ones with a narrow cap. Both take the sides as
// the end left them.
int SwellingStart(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> outward = between(frame.centre[0], frame.upper[0]);
  if (length(outward) < kTiny || upper[0] == upper[1]) return 1;
  upper[0] = midpoint(upper[0], upper[1]);
  lower[0] = midpoint(lower[0], lower[1]);
  const CbPoint bulge = move(frame.lower[0], outward * 4 / -5), joint = move(frame.lower[0], outward * 2 / -3);
  const CbPoint shoulder = midpoint(frame.upper[0], upper[0]);
  out->startRun[0] = {{lower[0], midpoint(bulge, lower[0]), bulge, joint}};
  out->startRun[1] = {{joint, midpoint(shoulder, joint), shoulder, upper[0]}};
  return 2;
}

void NarrowStart(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double half = distance(frame.centre[0], frame.upper[0]);
  const Vector<double> back = between(lower[1], lower[0]);
  if (half < kTiny || length(back) < kTiny) return;
  const Vector<double> step = back * half / length(back);
  upper[0] = midpoint(lower[0], frame.centre[0]);
  upper[1] = midpoint(lower[1], upper[1]);
  out->startRun[0] = {{lower[0], move(lower[0], step), move(upper[0], step), upper[0]}};
}

}  // namespace

int cb::shapeCursivePie(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  constexpr double kSteep = 0.7071231599922605;  // 45 degrees from straight down
  if (!isMain(*segment)) return insetEnds(segment, frame, out);
  const int pieces = plainEnds(segment, out);
  if (segment->location == kCbFirst) return finish(segment, out, LoopedStart(frame, out), 1);
  if (!hasEnd(*segment)) return pieces;

  const bool isSteep = fall(frame) > kSteep, isLong = 8 * frame.startWidth < frame.length;
  int endRuns = 1;
  if (!isSteep) {
    MergingEnd(frame, out);
  } else if (isLong) {
    endRuns = HookedEnd(frame, out);
  } else {
    SlantedEnd(frame, out);
  }
  if (segment->location == kCbLast) return finish(segment, out, 1, endRuns);
  if (!isSteep || isLong) return finish(segment, out, SwellingStart(frame, out), endRuns);
  NarrowStart(frame, out);
  return pieces;
}

int CalCursiveShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbShu, CalCursiveDian, ShapeShu, segment, penWidth, out);
}

int CalCursivePie(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbPie, CalCursiveDian, shapeCursivePie, segment, penWidth, out);
}
