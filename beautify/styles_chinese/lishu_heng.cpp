// The horizontal stroke of the clerical hand: a long one begins in a rounded head, and its end rises like a goose's
// tail.
//
// All offsets follow the screen: x to the right, y downwards.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_ends.h"

using namespace cb;

namespace {

// The ends sink by `drop` on the way to their corners.
void LoweredStart(double drop, CbRendererOutput* out) {
  roundStart(move(out->lowerSide[0], {0, drop}), move(out->upperSide[0], {0, drop}), out);
}
void LoweredEnd(double drop, CbRendererOutput* out) {
  roundEnd(move(out->upperSide[3], {0, drop}), move(out->lowerSide[3], {0, drop}), out);
}

// Lowers the sides' starts, and cuts them off. Returns the lowered starts.
struct Corners {
  CbPoint upper, lower;
};
Corners LowerAndCutStarts(const SideFrame& frame, double drop, CbRendererOutput* out) {
  const Corners corners = {move(frame.upper[0], {0, drop}), move(frame.lower[0], {0, drop})};
  out->upperSide[0] = corners.upper;
  out->lowerSide[0] = corners.lower;
  cutStarts(endShareOrHalf(frame), out);
  return corners;
}

// The head of a long first segment, and of a long whole stroke. Both reach back beyond the start. `half` is the
// half-width there. Return the pieces.
int FirstHead(const SideFrame& frame, double half, CbRendererOutput* out) {
  const Corners corners = LowerAndCutStarts(frame, 0.3 * half, out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint centre = move(frame.centre[0], {0, 0.3 * half});
  const CbPoint pull = move(lower[0], {0, 0.6 * half}), back = move(centre, {-1.5 * half, 0});
  lower[0] = move(midpoint(lower[0], lower[1]), {0, 0.2 * half});
  out->startRun[0] = {{lower[0], pull, move(corners.lower, {0, 0.8 * half}), back}};
  out->startRun[1] = {{back, move(midpoint(corners.upper, centre), {-1.5 * half, 0}), corners.upper, upper[0]}};
  return 2;
}

int WholeHead(const SideFrame& frame, double half, CbRendererOutput* out) {
  const Corners corners = LowerAndCutStarts(frame, 1.1 * half, out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  upper[0] = move(upper[0], {0, -0.1 * half});
  lower[0] = move(lower[0], {0, 0.5 * half});
  lower[1] = move(lower[1], {0, 0.2 * half});
  const CbPoint back = move(corners.lower, {-2 * half, 0});
  out->startRun[0] = {{lower[0], move(corners.lower, {0, half}), move(back, {0, half}), back}};
  out->startRun[1] = {{back, move(corners.upper, {-1.6 * half, 0}), move(corners.upper, {0, -0.1 * half}), upper[0]}};
  return 2;
}

// The tail of a long whole stroke. Returns the pieces.
int WholeTail(const SideFrame& frame, double half, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> drop = {0, 1.1 * half};
  const CbPoint upperEnd = move(upper[3], drop), lowerEnd = move(lower[3], drop), centre = move(frame.centre[3], drop);
  upper[3] = upperEnd;
  lower[3] = lowerEnd;
  cutEnds(endShareOrHalf(frame), out);
  const CbPoint tip = move(centre, {2 * half, 0}), below = move(lower[3], {0, 1.3 * half});
  lower[3] = move(midpoint(lower[2], lower[3]), {0, 0.7 * half});
  out->endRun[0] = {{upper[3], upperEnd, move(midpoint(centre, upperEnd), {2 * half, 0}), tip}};
  out->endRun[1] = {{tip, move(lowerEnd, {0, 1.5 * half}), below, lower[3]}};
  return 2;
}

int ShapeWhole(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  const double startHalf = distance(frame.centre[0], frame.upper[0]);
  const double endHalf = distance(frame.centre[3], frame.upper[3]);
  const bool hasHead = startHalf >= kTiny, hasTail = endHalf >= kTiny;
  const int pieces = plainEnds(segment, out);
  if (9 * frame.startWidth < frame.length) {
    const int startRuns = hasHead ? WholeHead(frame, startHalf, out) : 1;
    return finish(segment, out, startRuns, hasTail ? WholeTail(frame, endHalf, out) : 1);
  }
  if (6 * frame.startWidth > frame.length) {
    roundStart(frame.lower[0], frame.centre[0], out);
    roundEnd(frame.centre[3], frame.lower[3], out);
  } else {
    if (hasHead) LoweredStart(0.8 * startHalf, out);
    if (hasTail) LoweredEnd(0.8 * endHalf, out);
  }
  return pieces;
}

int Shape(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  const bool main = isMain(*segment);
  if (main && segment->location == kCbWhole) return ShapeWhole(segment, frame, out);
  const int pieces = plainEnds(segment, out);
  if (!main) {
    if (hasStart(*segment)) roundStart(frame.lower[0], frame.centre[0], out);
    if (hasEnd(*segment)) roundEnd(frame.centre[3], frame.lower[3], out);
  } else if (segment->location == kCbFirst) {
    const double half = distance(frame.centre[0], frame.upper[0]);
    if (half < kTiny) return pieces;
    if (6 * frame.startWidth < frame.length) return finish(segment, out, FirstHead(frame, half, out), 1);
    roundStart(frame.lower[0], frame.upper[0], out);
  } else if (segment->location == kCbLast) {
    const double half = distance(frame.centre[3], frame.upper[3]);
    if (half >= kTiny) LoweredEnd(1.1 * half, out);
  }
  return pieces;
}

}  // namespace

int CalLiShuHeng(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbHeng, CalLiShuDian, Shape, segment, penWidth, out);
}
