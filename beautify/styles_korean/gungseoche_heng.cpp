// The horizontal stroke of the GungSeoChe hand.
//
// Where it begins or ends freely, the brush leaves a head (a pointed tip above the upper side, a bulge below the lower
// one) and a knob that rises over the end and dips below it. Both are built in two ways: thin strokes measure them on
// the sides, thick ones on the chord, and `stretch` draws the thick ones out horizontally, most on short strokes.
// Where the stroke meets another one, its end bulges a little into it.
#include <algorithm>

#include "beautify/styles_korean/gungseoche.h"

using namespace cb;

namespace {

// Thicker strokes than this, four pens over the length, are built in the second way.
constexpr double kThick = 0.33;

// A step whose horizontal part is stretched.
CbPoint stretched(CbPoint from, Vector<double> by, double stretch) {
  return toPoint(from.x + by.x * stretch, from.y + by.y);
}

// The stretch of strokes that meet another one, and that of free strokes.
double Stretch(double length) { return std::min(150 / length, 1.3); }
double FreeStretch(double length) { return 150 / length > 4 ? 2 : Stretch(length); }

void ThinHead(const SideFrame& frame, double cut, CbRendererOutput* out) {
  ShortenBezierCurveAtFront(frame.upper, &out->upperSide, cut);
  ShortenBezierCurveAtFront(frame.lower, &out->lowerSide, cut);
  const CbPoint oldUpper = frame.upper[0], oldLower = frame.lower[0];
  const CbPoint upper = out->upperSide[0], lower = out->lowerSide[0];
  // The tip lies outside: as far before the old start as half of what was cut off. It may lie off the page.
  const Vector<double> tip = {double(oldUpper.x + (oldUpper.x - upper.x) / 2),
                              double(oldUpper.y + (oldUpper.y - oldLower.y) / 2)};

  const CbPoint halfway = midpoint(oldLower, lower);
  const CbPoint bulge = {halfway.x, toCoord(halfway.y - (upper.y - lower.y) / 2)};
  const CbPoint behind = {toCoord(lower.x - (lower.x - bulge.x) / 3), lower.y};
  const CbPoint corner = toPoint(bulge.x + (tip.x - bulge.x) / 3, bulge.y + (tip.y - bulge.y) / 3);
  const CbPoint over = toPoint(tip.x + (oldUpper.x - tip.x) * 0.5, tip.y);
  const Vector<double> down = between(over, upper) * 0.25;
  const CbPoint joint = move(over, down);
  out->startRun[0] = {{lower, behind, bulge, corner}};
  out->startRun[1] = {{corner, toPoint(tip.x, tip.y), over, joint}};
  out->startRun[2] = {{joint, move(joint, down), {midpoint(oldUpper, upper).x, upper.y}, upper}};
}

void ThickHead(const SideFrame& frame, double stretch, CbRendererOutput* out) {
  for (CbBezier* side : {&out->upperSide, &out->lowerSide}) {
    CbBezier& s = *side;
    s = {{midpoint(s[0], s[1]), s[1], s[2], midpoint(s[2], s[3])}};
  }
  const CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint start = upper[0], low = lower[0];
  const Vector<double> tip = {start.x + (start.x - upper[1].x) * 2.5 * stretch,
                              double(start.y + (frame.upper[0].y - frame.lower[0].y) / 3)};
  const Vector<double> back = between(frame.centre[0], frame.centre[3]) / -6;

  const CbPoint bulge = toPoint(low.x + back.x * stretch, low.y + back.y + (upper[3].y - lower[3].y) * -0.5);
  const CbPoint behind = {toCoord(low.x - (low.x - bulge.x) / 3 * stretch), low.y};
  const CbPoint corner = stretched(bulge, {(tip.x - bulge.x) / 3, (tip.y - bulge.y) / 3}, stretch);
  const CbPoint over = toPoint(tip.x + (start.x - tip.x) / 5 * stretch, tip.y);
  const Vector<double> down = between(over, start) * 0.25;
  const CbPoint joint = stretched(over, down, stretch), under = stretched(joint, down, stretch);
  out->startRun[0] = {{low, behind, bulge, corner}};
  out->startRun[1] = {{corner, toPoint(tip.x, tip.y), over, joint}};
  out->startRun[2] = {{joint, under, {toCoord(start.x - (start.x - under.x) / 3 * stretch), start.y}, start}};
}

// Takes the last six pens of the stroke, but none of the first ten. `lift` scales how far it stands off the sides: with
// more than 2, it would overshoot the lower one on its way back, and tear.
void ThinKnob(const SideFrame& frame, double cut, CbRendererOutput* out) {
  const double share = frame.length / 250;
  const double lift = std::min(frame.pen >= 10 ? share * 9 / frame.pen : frame.pen * share / 9, 2.0);
  const double back = std::min(1.5 * cut, 1 - 2.5 * cut) / (1 - cut);
  const CbBezier oldUpper = out->upperSide, oldLower = out->lowerSide;
  ShortenBezierCurveAtBack(oldUpper, &out->upperSide, back);
  ShortenBezierCurveAtBack(oldLower, &out->lowerSide, back);
  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3], end = frame.lower[3];
  const Vector<double> onUpper = between(upper, frame.upper[3]), onLower = between(lower, end);
  const double thickness = 2 * (frame.upper[3].y - end.y);

  const CbPoint top = toPoint(upper.x + onUpper.x * 0.5, upper.y + onUpper.y * 0.5 + thickness / 3 * lift);
  const CbPoint side = move(top, between(top, end) / 3);
  const CbPoint below = toPoint(end.x + onLower.x / -3, end.y + onLower.y / -3 + thickness / -3 * lift);
  const Vector<double> rise = {(lower.x + onLower.x * 0.25 - below.x) * 0.5,
                               (lower.y + onLower.y * 0.25 - below.y) * 0.5 * lift};
  const CbPoint joint = move(below, rise);
  out->endRun[0] = {{upper, toPoint(upper.x + onUpper.x * 0.25, upper.y + onUpper.y * 0.25 * lift), top, side}};
  out->endRun[1] = {{side, end, below, joint}};
  out->endRun[2] = {{joint, toPoint(lower.x + onLower.x * 0.25, lower.y + lift * (onLower.y * 0.25)), lower, lower}};
}

void ThickKnob(const SideFrame& frame, double stretch, CbRendererOutput* out) {
  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3];
  const Vector<double> chord = between(frame.centre[0], frame.centre[3]);
  const double thickness = upper.y - lower.y;
  const Vector<double> tip = {lower.x + chord.x * 3 * 0.125 * stretch, thickness * -0.5 + lower.y};

  const CbPoint top = toPoint(upper.x + chord.x / 6 * stretch, upper.y + chord.y / 6 + thickness * 0.5);
  const CbPoint before = {toCoord(upper.x + (top.x - upper.x) / 4 * stretch), upper.y};
  const CbPoint side = stretched(top, {(tip.x - top.x) / 3, (tip.y - top.y) / 3}, stretch);
  const CbPoint below = toPoint(tip.x + chord.x * -0.125 * stretch, tip.y);
  const Vector<double> rise = between(below, lower) / 3;
  const CbPoint joint = stretched(below, rise, stretch), after = stretched(joint, rise, stretch);
  out->endRun[0] = {{upper, before, top, side}};
  out->endRun[1] = {{side, toPoint(tip.x, tip.y), below, joint}};
  out->endRun[2] = {{joint, after, {toCoord(lower.x + (after.x - lower.x) / 4 * stretch), lower.y}, lower}};
}

// The end of a stroke with a corner: a small knob that goes on in the direction of the end. It is measured on the
// curves: where the finger slipped, their inner points lie far beside them.
int ShapeLast(CbSegment* segment, const SideFrame& frame, CbRendererOutput* out) {
  out->startRun[0] = startLine(*out);
  out->upperSide = withoutEnd(frame.upper, 1 / 3.0);
  out->lowerSide = withoutEnd(frame.lower, 1 / 6.0);

  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3];
  const Vector<double> on = between(withoutEnd(frame.centre, 1 / 3.0)[3], frame.centre[3]);
  const Vector<double> across = between(frame.lower[0], frame.upper[0]);
  const Vector<double> tip = {on.x + lower.x, on.y + lower.y};
  const CbPoint top = toPoint(upper.x + on.x * 0.5 + across.x * 0.5, upper.y + on.y * 0.5 + across.y * 0.5);
  const Vector<double> way = {tip.x - top.x, tip.y - top.y};
  const CbPoint side = move(top, way / 3);
  const Vector<double> down = {way.x / 5, way.y / 3};
  const CbPoint turn = move(side, down);
  out->endRun[0] = {{upper, move(upper, on * 0.25), top, side}};
  out->endRun[1] = {{side, turn, move(turn, down), lower}};
  return finish(segment, out, 1, 2);
}

}  // namespace

int cb::shapeGungSeoCheHeng(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  const CbBezier& centre = frame.centre;
  const Vector<double> chord = between(centre[0], centre[3]);
  const double relative = ratio(frame.pen * 4, frame.length);
  const bool thick = relative > kThick;
  const bool startMeets = segment->flags & kCbStartContact, endMeets = segment->flags & kCbEndContact;
  const auto shorterThan = [&](double pens) { return frame.length == 0 || frame.length < pens * frame.pen; };

  switch (segment->location) {
    case kCbWhole:
      if (startMeets && endMeets) {
        bulgedStart(chord / -10, out);
        bulgedEnd(chord / 10, out);
        return finish(segment, out, 1, 1);
      }
      if (startMeets && shorterThan(5)) {
        return drawSprout({0, double(frame.upper[0].y - frame.lower[0].y)}, segment, out);
      }
      if (!startMeets && shorterThan(3.75)) {
        pebble(centre[0], centre[3], frame.upper, frame.lower, 20, out);
        return finish(segment, out, 1, 1);
      }
      if (endMeets) break;
      if (thick) {
        ThickHead(frame, FreeStretch(frame.length), out);
        ThickKnob(frame, FreeStretch(frame.length), out);
      } else {
        ThinHead(frame, relative, out);
        ThinKnob(frame, relative, out);
      }
      return finish(segment, out, 3, 3);
    case kCbFirst:
      if (!startMeets) break;
      bulgedStart(chord / -6, out);
      out->endRun[0] = endLine(*out);
      return finish(segment, out, 1, 1);
    case kCbLast:
      return ShapeLast(segment, frame, out);
    default:
      return CalDefaultStyle(segment, penWidth, out);
  }

  // A head, and an end that another stroke or the next segment takes on.
  if (thick) {
    ThickHead(frame, Stretch(frame.length), out);
    bulgedEnd(chord / 6, out);
  } else {
    ThinHead(frame, relative, out);
    bulgedEnd(segment->location == kCbWhole ? chord / 10 : Vector<double>{}, out);
  }
  return finish(segment, out, 3, 1);
}

int CalGungSeoCheHeng(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbHeng) return -1;
  const SideFrame frame = laySides(*segment, penWidth, out);
  return shapeGungSeoCheHeng(segment, penWidth, frame, out);
}
