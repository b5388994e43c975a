// The vertical, the falling and the rising strokes and the hook of the clerical hand.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_shapes.h"

using namespace cb;

namespace {

// A cosine, compared with fall(frame): the greater the value, the steeper the stroke.
constexpr double kSteepFall = 0.6691489674974999;  // 48 degrees from straight down
// Compared with the negated fall, as a rising stroke runs against y.
constexpr double kSteepRise = 0.7660576777520476;  // 40 degrees from straight up

// A start run goes from the lower side to the upper one and an end run back again, so the two
// calls name the sides in opposite order. Both read the sides as they stand in `out`, not the
// frame.
void SquareStart(CbRendererOutput* out) { roundStart(out->lowerSide[0], out->upperSide[0], out); }
void SquareEnd(CbRendererOutput* out) { roundEnd(out->upperSide[3], out->lowerSide[3], out); }

// Both sides narrow towards the end of the centre line.
void TaperedEnd(const SideFrame& frame, CbRendererOutput* out) {
  // Halves the width: sides 6 away from the centre line end 3 away from it.
  const CbPoint end = frame.centre[3];
  roundEnd(midpoint(frame.upper[3], end), midpoint(frame.lower[3], end), out);
}

// Part of the way from one point to another, in whole pixels.
CbPoint Towards(CbPoint from, CbPoint to, int parts, int of) {
  // Multiplying before dividing keeps the fraction until the end, and the division drops the
  // remainder towards zero: two thirds of the way from 10 to 20 is 10 + 20 / 3 = 16, and from 20
  // to 10 it is 20 - 6 = 14.
  return {static_cast<uint16_t>(from.x + parts * (to.x - from.x) / of),
          static_cast<uint16_t>(from.y + parts * (to.y - from.y) / of)};
}

// The foot of a vertical stroke flares to both sides, with a notch between. Returns the pieces.
int NotchedEnd(const SideFrame& frame, double half, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint notch = frame.centre[3];
  // The stroke runs down, so its upper side is the right one. Each corner starts two thirds along
  // the last stretch of its side and moves out by the half-width.
  const CbPoint right = move(Towards(upper[2], upper[3], 2, 3), {half, 0});
  const CbPoint left = move(Towards(lower[2], lower[3], 2, 3), {-half, 0});
  // Halfway between the side's last handle and the run's first, so the three points are in line
  // and the side passes into the run without a kink. The handles beside the notch are level with
  // it for the same reason.
  upper[3] = midpoint(right, upper[2]);
  lower[3] = midpoint(left, lower[2]);
  out->endRun[0] = {{upper[3], right, move(notch, {0.5 * half, 0}), notch}};
  out->endRun[1] = {{notch, move(notch, {-0.5 * half, 0}), left, lower[3]}};
  return 2;
}

// The ends of left-falling strokes. Steep and long: both sides run to a corner beyond them. Returns the pieces.
int PointedEnd(const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint upperEnd = frame.upper[3], lowerEnd = frame.lower[3];
  // The caller has already set plain ends, so a count of one keeps that run.
  if (upperEnd == frame.centre[3]) return 1;
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  // Takes the x of one side and the y of the other: ends at (14, 30) and (6, 22) give the corner
  // (6, 30). The first piece arrives there level and the second leaves upright, which makes the
  // point sharp.
  const CbPoint corner = {lowerEnd.x, upperEnd.y};
  const CbPoint above = {Towards(upperEnd, upper[2], 3, 4).x, midpoint(upperEnd, upper[2]).y};
  const CbPoint below = {Towards(lower[2], lowerEnd, 3, 4).x, Towards(lower[2], lowerEnd, 1, 3).y};
  // `above` and `below` come from the old handles and must be computed first. Each side's last
  // point then uses the new handle, which keeps it in line with the run.
  upper[2] = midpoint(above, upper[1]);
  upper[3] = midpoint(above, upper[2]);
  lower[2] = midpoint(lower[1], lower[2]);
  lower[3] = midpoint(lower[2], below);
  out->endRun[0] = {{upper[3], above, upperEnd, corner}};
  out->endRun[1] = {{corner, lowerEnd, below, lower[3]}};
  return 2;
}

// Flat: the lower side swings out.
void FlaredEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint upperEnd = upper[3];
  const Vector<double> outward = between(frame.centre[3], lower[3]);
  // The lower end lies one half-width from the centre line and the corner three more: 40 pixels
  // out for a half-width of 10. It has to be read before lower[3] is replaced. The upper side
  // stays in place and is only shortened.
  const CbPoint corner = move(lower[3], outward * 3);
  lower[2] = move(lower[2], outward * 2.6);
  lower[3] = midpoint(corner, lower[2]);
  upper[3] = midpoint(upperEnd, upper[2]);
  out->endRun[0] = {{upper[3], upperEnd, midpoint(lower[3], corner), lower[3]}};
}

int ShapePie(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  // Gives both ends a plain run first, so that the branches below replace only what they shape and
  // can return early.
  const int pieces = plainEnds(segment, out);
  if (!isMain(*segment) || segment->location == kCbFirst) {
    if (hasStart(*segment)) SquareStart(out);
    if (hasEnd(*segment)) SquareEnd(out);
    return pieces;
  }
  // A middle segment has no end of its own and keeps the plain runs.
  if (!hasEnd(*segment)) return pieces;
  if (segment->location == kCbWhole) roundStart(frame.lower[0], frame.centre[0], out);

  const bool isSteep = fall(frame) > kSteepFall;
  // The pointed end may take two pieces, so the total is counted anew; the other ends fill one run
  // and leave `pieces` valid. At a width of 10 the stroke must be longer than 80.
  if (isSteep && 8 * frame.startWidth < frame.length) return finish(segment, out, 1, PointedEnd(frame, out));
  // Both remaining ends scale with the distance from the centre line to the lower side, which is
  // nothing here.
  if (frame.lower[3] == frame.centre[3]) return pieces;
  if (isSteep) {
    TaperedEnd(frame, out);
  } else {
    FlaredEnd(frame, out);
  }
  return pieces;
}

// The ends of steep right-falling strokes. Long: a foot that kicks out to the right. Returns the pieces.
int KickedEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint upperEnd = frame.upper[3], lowerEnd = frame.lower[3];
  const Vector<double> outward = between(frame.centre[3], upperEnd);
  const double half = length(outward);
  // Uses the old upper[2], which is moved two lines further down. The later upper[3] lies between
  // the new handle and this point, so that side and foot join smoothly.
  const CbPoint pull = move(midpoint(upper[2], upperEnd), outward * 0.7);
  // With a half-width of 10 the foot lies 12 beyond the upper end, 22 from the centre line, and
  // the toe another 12 to the right on the screen.
  const CbPoint foot = move(upperEnd, outward * 1.2), toe = move(foot, {1.2 * half, 0});
  upper[2] = midpoint(upper[2], upper[1]);
  upper[3] = midpoint(upper[2], pull);
  // Only the height changes: the handle goes to one half-width above the lower end and keeps its
  // x.
  lower[2] = {lower[2].x, move(lowerEnd, {0, -half}).y};
  lower[3] = midpoint(lower[2], lowerEnd);
  out->endRun[0] = {{upper[3], pull, move(foot, outward * 0.5), toe}};
  out->endRun[1] = {{toe, {toe.x, upperEnd.y}, lowerEnd, lower[3]}};
  return 2;
}

// Short: the upper side swells.
void BroadenedEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint upperEnd = frame.upper[3], lowerEnd = frame.lower[3];
  // The end goes back halfway to the handle and out by one half-width. The handle is then set from
  // this new end, so the order matters. The lower side is shortened without moving out, which puts
  // the swelling on one side.
  upper[3] = move(midpoint(upper[2], upperEnd), between(frame.centre[3], upperEnd));
  upper[2] = midpoint(upper[1], upper[3]);
  lower[3] = midpoint(lower[2], lowerEnd);
  out->endRun[0] = {{upper[3], upperEnd, lowerEnd, lower[3]}};
}

int ShapeTi(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  // Left to the default style before anything is written to `out`.
  if (segment->location == kCbFirst) return CalDefaultStyle(segment, penWidth, out);
  const int pieces = plainEnds(segment, out);
  if (!hasEnd(*segment)) return pieces;

  const Vector<double> outward = between(frame.centre[3], frame.upper[3]);
  const double half = length(outward);
  // Three cases: a steep end with width is lifted, a flatter one gets a belly, and one without
  // width keeps its plain run.
  if (half >= kTiny && -fall(frame) > kSteepRise) {
    cutEnds(endShareOrHalf(frame), out);
    // Pushes the handle away from the upper side by two thirds of the half-width, 4 pixels for 6.
    out->lowerSide[2] = move(out->lowerSide[2], (outward + outward) / -3);
    // Both corners shift by one half-width, so for 6 the end spans 12 to 6 above the centre line,
    // and its lower corner falls on the uncut upper end.
    roundEnd(move(frame.upper[3], outward), move(frame.centre[3], outward), out);
  } else if (half >= kTiny) {
    belliedEnd(1.5 * half, out);
  }
  if (segment->location == kCbWhole) SquareStart(out);
  return pieces;
}

int ShapeGou(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  if (segment->location == kCbFirst) return CalDefaultStyle(segment, penWidth, out);
  const int pieces = plainEnds(segment, out);
  if (!hasEnd(*segment)) return pieces;
  const CbPoint end = frame.centre[3];
  // The end keeps only the half below the centre line. The upper side is drawn in to that line,
  // and the run goes by way of the uncut lower corner back to the cut lower side.
  if (!(frame.lower[3] == end)) {
    cutEnds(endShareOrHalf(frame), out);
    out->upperSide[3] = midpoint(end, out->upperSide[2]);
    out->endRun[0] = {{out->upperSide[3], end, frame.lower[3], out->lowerSide[3]}};
  }
  if (segment->location == kCbWhole) out->startRun[0] = saggingStart(frame, *out);
  return pieces;
}

}  // namespace

// Unlike its neighbours this one is visible outside, through cb. A main stroke ends in the notched
// foot, any other in a square end.
int cb::shapeLiShuShu(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint start = frame.centre[0];
  const bool main = isMain(*segment), whole = segment->location == kCbWhole, hasWidth = !(frame.upper[0] == start);
  const int pieces = plainEnds(segment, out);
  if (whole && (hasWidth || !main)) SquareStart(out);
  if (segment->location == kCbFirst && hasWidth) {
    // A main stroke starts with a quarter of its width, from halfway down the lower half up to the
    // centre line. Another starts with half of it, spread evenly about that line.
    roundStart(midpoint(frame.lower[0], start), main ? start : midpoint(frame.upper[0], start), out);
  }
  if (!hasEnd(*segment)) return pieces;
  if (!main) {
    SquareEnd(out);
    return pieces;
  }
  const double half = distance(frame.centre[3], frame.upper[3]);
  // NotchedEnd scales with the half-width and places its left corner along the last stretch of the
  // lower side, so without these the plain end stays.
  if (half < kTiny || (whole && frame.lower[2] == frame.lower[3])) return pieces;
  return finish(segment, out, 1, NotchedEnd(frame, half, out));
}

int cb::shapeLiShuNa(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  const int pieces = plainEnds(segment, out);
  if (!isMain(*segment)) {
    if (hasStart(*segment)) SquareStart(out);
    if (hasEnd(*segment)) SquareEnd(out);
    return pieces;
  }
  const bool whole = segment->location == kCbWhole;
  int endRuns = 1;
  if (hasEnd(*segment) && !(frame.upper[3] == frame.centre[3])) {
    // Here the flat end is the tapered one, whereas ShapePie tapers its short steep ends.
    if (!(fall(frame) > kSteepFall)) {
      TaperedEnd(frame, out);
    } else if (8 * frame.startWidth < frame.length) {
      // The only end with two pieces, hence the separate count up to `finish`.
      endRuns = KickedEnd(frame, out);
    } else {
      BroadenedEnd(frame, out);
    }
  }
  // A whole stroke gets the half start even without width; a first segment needs some. The corners
  // come from the frame, so the changes made to the end do not affect them.
  if (whole || (segment->location == kCbFirst && !(frame.upper[0] == frame.centre[0]))) {
    roundStart(frame.lower[0], frame.centre[0], out);
  }
  return finish(segment, out, 1, endRuns);
}

int CalLiShuShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbShu, CalLiShuDian, shapeLiShuShu, segment, penWidth, out);
}

int CalLiShuPie(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbPie, CalLiShuDian, ShapePie, segment, penWidth, out);
}

// Takes every type of stroke.
int CalLiShuNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  // Passes on the segment's own type, where the other strokes name a fixed one.
  return drawStroke(static_cast<CbStrokeType>(segment->strokeType), CalLiShuDian, shapeLiShuNa, segment, penWidth, out);
}

int CalLiShuTi(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbTi, CalLiShuDian, ShapeTi, segment, penWidth, out);
}

int CalLiShuGou(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbGou, CalLiShuDian, ShapeGou, segment, penWidth, out);
}
