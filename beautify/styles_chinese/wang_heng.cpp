// The horizontal stroke of the Wang hand: a pressed start, and an end that the brush rolls back over.
//
// Offsets with an x or a y of their own follow the screen, whatever the direction of the stroke; the others follow the
// stroke: `outward` points from its centre to the upper side, `on` the way the upper side runs.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/wang_ends.h"

using namespace cb;

namespace {

// A whole stroke of more than eight widths. The run goes round the uncut ends, comes back outside the lower side, and
// dents before it meets it. Returns the pieces.
int RolledBackEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<float> half = position<float>(frame.upper[3]) - position<float>(frame.centre[3]);
  // The unit of this end is two thirds of the half-width, not the half-width itself.
  const Vector<float> twoThirds = (half + half) / 3;
  const Vector<double> v = {twoThirds.x, twoThirds.y};
  // From the cut end to the uncut one, which gives the direction of the upper side. The caller
  // must therefore have cut the ends, and upper[3] may change only after this.
  const Vector<double> rest = between(upper[3], frame.upper[3]);
  const double reach = length(v);
  if (reach < kTiny || length(rest) < kTiny) {
    out->endRun[0] = endLine(*out);
    return 1;
  }
  const Vector<double> on = unit(rest);
  // Shrinks the sideways offsets on shorter strokes: with a reach of 10 and a length of 135 the
  // factor is 135 / 150 = 0.9. Offsets along the stroke keep the full reach.
  const Vector<double> outward = v * frame.length / (frame.length + 1.5 * reach);
  // `forward` counts in reaches along the stroke, `inward` in shortened half-width units away from
  // the upper side. From a point on the lower side, a positive `inward` thus leads outside the
  // stroke.
  const auto place = [&](CbPoint from, double forward, double inward) {
    return pixel(position(from) + on * (forward * reach) - outward * inward);
  };
  const CbPoint end = frame.lower[3];
  // The forward shares fall from 2.7 to -0.85: the run turns ahead of the end and comes back until
  // it is behind it.
  const CbPoint turn = place(end, 2.7f, 1.45f), fold = place(end, 1.3f, 1.65f), back = place(end, -0.85f, 1.15f);
  const CbPoint dent = place(lower[3], 0, 1.45f), bump = place(midpoint(lower[3], end), 0, 0.7f);
  upper[3] = move(midpoint(upper[3], frame.upper[3]), outward * 0.8f);
  out->endRun[0] = {{upper[3], place(frame.upper[3], 3.5, 0), place(end, 3.5, 0), turn}};
  // Naming one point as both handles pulls the curve hard towards it, which gives a tight fold;
  // `bump` does the same in the last piece.
  out->endRun[1] = {{turn, fold, fold, back}};
  out->endRun[2] = straight(back, dent);
  out->endRun[3] = {{dent, bump, bump, lower[3]}};
  return 4;
}

// Its start: a knob behind the upper side.
int KnobbedStart(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint start = frame.upper[0];
  const Vector<double> outward = between(frame.centre[0], start);
  const double reach = length(outward);
  // The direction below comes from these two points and cannot be had when they coincide.
  if (reach < kTiny || start == frame.upper[1]) {
    out->startRun[0] = startLine(*out);
    return 1;
  }
  const Vector<double> back = unit(between(frame.upper[1], start));
  cutStarts(endShareOrHalf(frame), out);
  // Away from `back` is forward along the stroke: for a reach of 12 the lower side starts 6
  // further on and 4 further out.
  lower[0] = pixel(position(lower[0]) - back * (0.5 * reach) - outward / 3);
  upper[0] = move(midpoint(upper[0], start), outward * 0.15f);
  // Measured from the uncut corner, so the knob stands one half-width behind where the stroke
  // began.
  const CbPoint knob = move(start, back * reach);
  out->startRun[0] = {{lower[0], pixel(position(frame.lower[0]) + back * (1.1f * reach) - outward * 2 / 3),
                       move(frame.lower[0], back * (1.5 * reach)), knob}};
  out->startRun[1] = {{knob, move(start, outward), move(start, outward), upper[0]}};
  return 2;
}

int SlantedStart(const SideFrame& frame, double reach, CbRendererOutput* out) {
  // The offsets scale with the half-width: 2, 3 and 1 for a reach of 10.
  return slantedStart(frame.upper[0], 0.2 * reach, 0.3 * reach, 0.1 * reach, out);
}

int ShapeWhole(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  if (8 * frame.startWidth < frame.length) {
    // RolledBackEnd needs the cut sides beside the uncut frame, so the cut comes first.
    // KnobbedStart cuts its own end of the sides.
    cutEnds(endShareOrHalf(frame), out);
    const int endRuns = RolledBackEnd(frame, out);
    return finish(segment, out, KnobbedStart(frame, out), endRuns);
  }
  const double reach = distance(frame.centre[0], frame.upper[0]);
  int startRuns = 1;
  if (reach < kTiny || frame.upper[0] == frame.upper[1]) {
    out->startRun[0] = startLine(*out);
  } else {
    startRuns = SlantedStart(frame, reach, out);
  }
  return finish(segment, out, startRuns, steppedEnd(frame, 4, out));
}

// A round knob over the cut start of the upper side.
int BulgedStart(const SideFrame& frame, double reach, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  // `cut` is where cutStarts left the upper side, so the caller has to run that beforehand.
  const CbPoint start = frame.upper[0], cut = upper[0];
  const CbPoint halfway = midpoint(start, cut);
  // Three quarters of the way from the start to the cut, then up by the half-width: with the start
  // at x 0 and the cut at 40, the top is at 30.
  const CbPoint top = pixel((position(halfway) + position(cut)) * 0.5 - Vector<double>{0, reach});
  const CbPoint side = move(start, {-0.2 * reach, 0});
  // In line with `side` and `top`, the handles on either side of it, so the two pieces join
  // without a corner.
  const CbPoint joint = midpoint(top, side);
  lower[0] = move(lower[0], {0, 0.5 * reach});
  out->startRun[0] = {{lower[0], move(frame.lower[0], {-0.6 * reach, 0.5 * reach}), side, joint}};
  out->startRun[1] = {{joint, top, move(cut, {0, -reach}), cut}};
  return 2;
}

int ShapeFirst(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  const double reach = distance(frame.centre[0], frame.upper[0]);
  if (reach < kTiny) return plainEnds(segment, out);
  cutStarts(endShareOrHalf(frame), out);
  // This path does not go through plainEnds and has to close the far end itself.
  out->endRun[0] = endLine(*out);
  const bool isLong = 6 * frame.startWidth < frame.length;
  return finish(segment, out, isLong ? BulgedStart(frame, reach, out) : SlantedStart(frame, reach, out), 1);
}

int ShapeLast(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> outward = between(frame.centre[3], frame.upper[3]);
  const double reach = length(outward);
  const bool isLong = 6 * frame.startWidth < frame.length;
  // Tested before the cut, so that a short segment ending in a point keeps its sides whole.
  if (!isLong && reach < kTiny) return plainEnds(segment, out);

  cutEnds(endShareOrHalf(frame), out);
  if (!isLong) {
    // Lifts only the cut end. The run still goes by way of both uncut corners, which rounds them.
    upper[3] = move(upper[3], {0, -0.5 * reach});
    out->startRun[0] = startLine(*out);
    out->endRun[0] = {{upper[3], frame.upper[3], frame.lower[3], lower[3]}};
    return finish(segment, out, 1, 1);
  }

  const Vector<double> rest = between(upper[3], frame.upper[3]);
  if (reach < kTiny || length(rest) < kTiny) return plainEnds(segment, out);
  const Vector<double> on = unit(rest);
  const CbPoint end = frame.lower[3];
  const CbPoint turn = pixel(position(end) + on * (2 * reach) - outward / 3);
  // Both points are set from the frame, which takes the upper side back out to its uncut end and
  // lifts it. Only the lower side stays short, to leave room for the run to come back underneath.
  upper[2] = move(frame.upper[2], outward * 0.5);
  upper[3] = move(frame.upper[3], outward / 3);
  out->startRun[0] = startLine(*out);
  out->endRun[0] = {{upper[3], move(frame.upper[3], on * (2 * reach)), move(end, on * (3 * reach)), turn}};
  // Returns from two half-widths ahead of the end, passing outside the lower side before it meets
  // the cut.
  out->endRun[1] = {{turn, pixel(position(end) + on * reach - outward * 0.5), move(end, outward * -0.5), lower[3]}};
  return finish(segment, out, 1, 2);
}

int Shape(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  if (!isMain(*segment)) return shapeInner(segment, frame, out);
  switch (segment->location) {
    case kCbWhole:
      return ShapeWhole(segment, frame, out);
    case kCbFirst:
      return ShapeFirst(segment, frame, out);
    case kCbLast:
      return ShapeLast(segment, frame, out);
  }
  // Middle segments, which have neither end of the stroke.
  return plainEnds(segment, out);
}

}  // namespace

int CalWangHeng(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbHeng, CalWangDian, Shape, segment, penWidth, out);
}
