// The right-falling stroke of the Cursive hand: its end flicks, kicks or curls.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/cursive_ends.h"

using namespace cb;

namespace {

// What the ends are measured with: `upperOut` and `lowerOut` lead from the end of the centre line to the ends of the
// sides, `on` is the way the lower side runs there.
struct Ends {
  Vector<double> upperOut, lowerOut, on;
  double upperHalf, lowerHalf, onSize;

  // So many half-widths `reach` along the end. The order of the operations decides single pixels.
  Vector<double> along(double reach, double count) const { return on * count * reach / onSize; }
};

Ends MeasureEnds(const SideFrame& frame) {
  const Vector<double> upperOut = between(frame.centre[3], frame.upper[3]);
  const Vector<double> lowerOut = between(frame.centre[3], frame.lower[3]);
  const Vector<double> on = between(frame.lower[2], frame.lower[3]);
  return {upperOut, lowerOut, on, length(upperOut), length(lowerOut), length(on)};
}

// Steep and long: the end flicks out to twelve half-widths on the upper side, and returns round the end of the centre
// line. Returns the pieces. The sides have been cut.
int FlickedEnd(const SideFrame& frame, const Ends& ends, CbRendererOutput* out) {
  if (ends.upperHalf < kTiny || ends.onSize < kTiny) return 1;
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> lift = {0, -ends.upperHalf}, outward = ends.upperOut;
  const Vector<double> halfOn = ends.along(ends.upperHalf, 0.5);
  const CbPoint raised = move(frame.upper[3], lift);
  upper[2] = move(upper[2], lift);
  upper[3] = move(upper[3], lift);

  const CbPoint a = move(upper[3], outward * 2), b = move(a, outward * 4), tip = move(b, outward * 6);
  upper[3] = midpoint(upper[2], upper[3]);
  const CbPoint joint = move(frame.centre[3], halfOn);
  lower[3] = move(lower[3], -outward);
  out->endRun[0] = {{upper[3], a, b, tip}};
  out->endRun[1] = {{tip, move(raised, outward * 11), move(raised, ends.along(ends.upperHalf, 1)), joint}};
  out->endRun[2] = {{joint, move(frame.lower[3], halfOn), move(frame.lower[3], -outward), lower[3]}};
  return 3;
}

// Flat and short: the end overshoots, and curls back under the lower side. Returns the pieces. The sides have been cut.
int CurledEnd(const SideFrame& frame, const Ends& ends, bool whole, CbRendererOutput* out) {
  if (ends.lowerHalf < kTiny || ends.onSize < kTiny) return 1;
  CbBezier& lower = out->lowerSide;
  const double half = ends.lowerHalf;
  const Vector<double> outward = ends.lowerOut, step = ends.along(half, 1);
  const CbPoint upperEnd = frame.upper[3], joint = move(frame.centre[3], step);
  out->endRun[0] = {{out->upperSide[3], upperEnd, move(upperEnd, ends.along(half, 0.5)), joint}};

  // So many half-widths outside the lower side's cut end.
  const auto outside = [&](double count) { return move(lower[3], outward * count); };
  const auto curl = [&](double count) {
    return pixel(position(lower[3]) + outward * count + Vector<double>{-2 * half, 0});
  };
  if (whole) {
    const CbPoint turn = curl(4), inner = outside(1.5), end = midpoint(lower[2], inner);
    out->endRun[1] = {{joint, move(frame.lower[3], step), move(frame.lower[3], outward), turn}};
    out->endRun[2] = {{turn, outside(2), midpoint(inner, end), end}};
  } else {
    const CbPoint lowered = move(frame.lower[3], {0, half});
    lower[2] = move(lower[2], {0, half});
    lower[3] = move(lower[3], {0, half});
    const CbPoint turn = curl(5);
    out->endRun[1] = {{joint, move(lowered, step), move(lowered, outward * 2), turn}};
    out->endRun[2] = {{turn, outside(3), outside(2), midpoint(lower[2], lower[3])}};
  }
  lower[3] = out->endRun[2][3];
  return 3;
}

// Flat and long: a foot that points down to the right, where the lower side ends early.
void FootEnd(const SideFrame& frame, const Ends& ends, bool whole, CbRendererOutput* out) {
  CbBezier& lower = out->lowerSide;
  lower[3] = frame.lower[2];
  lower[2] = midpoint(frame.lower[1], frame.lower[2]);
  const CbPoint end = frame.centre[3];
  out->endRun[0] = {{frame.upper[3], whole ? end : midpoint(frame.upper[3], end),
                     move(lower[3], {(whole ? 1.5 : 1) * ends.lowerHalf, ends.lowerHalf}), lower[3]}};
}

// Whole strokes begin with the upper half of their width, under a bulge of `reach`.
void NarrowedStart(const SideFrame& frame, double reach, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  lower[0] = midpoint(upper[0], frame.centre[0]);
  lower[1] = midpoint(upper[1], frame.centre[1]);
  out->startRun[0] = startLine(*out);
  const Vector<double> back = between(lower[1], lower[0]);
  const double size = length(back);
  if (size < kTiny) return;
  out->startRun[0] = {
      {lower[0], move(lower[0], back * 0.5 * reach / size), move(upper[0], back * reach / size), upper[0]}};
}

int ShapeNa(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  constexpr double kSteep = 0.6428073252424229;  // 50 degrees from straight down
  constexpr double kUpright = 0.866;             // 30 degrees
  if (!isMain(*segment)) return bowedEnds(segment, frame, out);
  if (segment->location == kCbFirst) return CalDefaultStyle(segment, penWidth, out);
  if (!hasEnd(*segment)) return plainEnds(segment, out);

  const Ends ends = MeasureEnds(frame);
  // An upright one is the left side of a box, which a flick would fill: it ends as if it were short.
  const bool isSteep = fall(frame) > kSteep, isUpright = fall(frame) > kUpright;
  const bool isLong = 6 * frame.startWidth < frame.length && !isUpright;
  const bool whole = segment->location == kCbWhole;
  if (isSteep == isLong) cutEnds(endShare(frame), out);
  const int pieces = plainEnds(segment, out);
  if (isSteep && !isLong) {
    if (!whole) {
      widenedEnd(frame, frame.lower[3], out);
    } else {
      if (ends.onSize >= kTiny) widenedEnd(frame, move(frame.lower[3], ends.along(ends.upperHalf, 1)), out);
      roundStart(frame.lower[0], frame.centre[0], out);
    }
    return pieces;
  }
  if (isLong && !isSteep) {
    FootEnd(frame, ends, whole, out);
    if (whole) NarrowedStart(frame, distance(frame.centre[0], frame.upper[0]), out);
    return pieces;
  }
  const int endRuns = isSteep ? FlickedEnd(frame, ends, out) : CurledEnd(frame, ends, whole, out);
  if (whole) NarrowedStart(frame, isSteep ? ends.upperHalf : ends.lowerHalf, out);
  return finish(segment, out, 1, endRuns);
}

}  // namespace

int CalCursiveNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbNa, CalCursiveDian, ShapeNa, segment, penWidth, out);
}
