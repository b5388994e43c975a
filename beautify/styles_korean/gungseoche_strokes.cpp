// The vertical, falling, rising and curved strokes of the GungSeoChe hand.
#include <algorithm>

#include "beautify/styles_korean/gungseoche.h"

using namespace cb;

namespace {

// The direction of a side's last leg.
Vector<double> EndDirection(const CbBezier& side) { return unit(between(side[2], side[3])); }

// ---- Vertical strokes: the tip of the brush stands out over the start of the lower side, and the end kicks out to it.

// Beyond the start of the lower side by a pen; where more segments follow, by less.
constexpr Cap TippedCap(double out) { return {{{-1}, {-1.5, 0.5}, {-3, out}}, {{-1.6}, {-1.2}, {-0.6}}, 1}; }

// The two pieces of the end: out along the upper side and over to `lower[0]`, and back along the lower side.
struct Kick {
  PenStep upper[2], lower[3];
};
constexpr Kick kLongKick = {{{2}, {2.5, 0.5}}, {{2, -0.25}, {1, -0.25}, {0.5}}};
constexpr Kick kShortKick = {{{1}, {1.25, 0.25}}, {{1}, {0.5}, {0.25}}};

// Draws the kick, or a centred end where a side has no direction. Returns the pieces.
int KickedEnd(const Kick& kick, CbPoint centreEnd, double pen, CbRendererOutput* out) {
  if (!hasEndLegs(*out)) {
    centredEnd(centreEnd, out);
    return 1;
  }
  const CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> onUpper = EndDirection(upper), onLower = EndDirection(lower);
  const auto besideLower = [&](int i) { return step(lower[3], onLower, pen, kick.lower[i]); };
  const CbPoint joint = besideLower(0);
  out->endRun[0] = {
      {upper[3], step(upper[3], onUpper, pen, kick.upper[0]), step(upper[3], onUpper, pen, kick.upper[1]), joint}};
  out->endRun[1] = {{joint, besideLower(1), besideLower(2), lower[3]}};
  return 2;
}

// ---- Left-falling strokes

// The stroke ends in a point, at the end of the lower side.
void SharpEnd(const SideFrame& frame, CbRendererOutput* out) {
  out->upperSide[2] = frame.centre[2];
  out->upperSide[3] = out->lowerSide[3];
  out->endRun[0] = endLine(*out);
}

// The brush is set down behind the start, beside the lower side, and comes forward over the upper side. Hairlines need
// a larger head to be seen.
int BrushHead(const SideFrame& frame, CbRendererOutput* out) {
  const double pen = frame.pen;
  const bool hairline = pen <= 2;
  const CbPoint start = frame.centre[0], upper = frame.upper[0], lower = frame.lower[0];
  const Vector<double> tangent = derivative(frame.centre, 0);
  const double speed = std::max(length(tangent), 0.01);
  const Vector<double> on = tangent / speed;

  const CbPoint low = move(lower, unit(between(frame.lower[1], lower)) * (hairline ? 2 : 0.5) * pen);
  const CbPoint behind = move(start, -(on * (hairline ? 4 : 1) * pen));
  const CbPoint corner = toPoint(behind.x - tangent.y * 1.5 * pen / speed, behind.y + tangent.x * 1.5 * pen / speed);
  const CbPoint farther = move(start, -(on * 2 * pen));
  const CbPoint joint = move(farther, {-(pen * on.y), on.x * pen});
  out->startRun[0] = {{lower, low, midpoint(low, corner), corner}};
  out->startRun[1] = {{corner, move(corner, unit(between(low, corner)) * 2 * pen), mirrored(joint, farther, 0), joint}};
  out->startRun[2] = {{joint, farther, move(upper, unit(between(frame.upper[1], upper)) * pen), upper}};
  return 3;
}

// The end of a stroke with a corner, when it is short: a straight band along the raw points that runs into a tip.
int DrawShortPie(const SideFrame& frame, CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const RawEnds ends = rawEnds(*segment);
  if (ends.first == ends.last) return CalKoreanDotContour(segment, penWidth, out);
  Vector<double> chord = between(ends.first, ends.last);
  if (chord.x == 0) chord.x = 0.01;
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  chordBand(ends.first, ends.last, chord, segment->widthPct[0] / 100.0, segment->widthPct[3] / 100.0, frame.pen, &upper,
            &lower);

  const CbPoint tip = chord.y / chord.x > -0.8 ? upper[3] : ends.last;
  const CbPoint bend = midpoint(upper[1], upper[2]);
  upper = {{upper[0], bend, move(bend, between(bend, tip) * 0.5), tip}};
  const Vector<double> third = between(lower[0], tip) / 3;
  lower[1] = move(lower[0], third);
  lower[2] = move(lower[1], third);
  lower[3] = tip;
  return plainEnds(segment, out);
}

// ---- Right-falling strokes

// Both sides run on past the end.
void Foot(const SideFrame& frame, CbRendererOutput* out) {
  bulgedEnd(EndDirection(frame.upper) * frame.pen * 2.5, EndDirection(frame.lower) * frame.pen * 2.5, out);
}

// The same, but never to the left or upwards.
void FootDown(const SideFrame& frame, CbRendererOutput* out) {
  const auto offset = [&](const CbBezier& side) {
    const CbPoint pixels = move({0, 0}, EndDirection(side) * frame.pen);
    return Vector<double>{double(pixels.x), double(pixels.y)} * 2.5;
  };
  bulgedEnd(offset(frame.upper), offset(frame.lower), out);
}

// The inner point of a side, a third farther from the centre curve.
CbPoint PushedOut(CbPoint side, CbPoint centre) {
  return toPoint(side.x + (side.x - centre.x) / 3, side.y + (side.y - centre.y) / 3);
}

}  // namespace

int CalGungSeoCheShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double pen = penDistance(penWidth), length = segment->chordLen;
  if (length == 0 || length < 4 * pen) return CalGungSeoCheShortShu(segment, penWidth, out);
  const SideFrame frame = laySides(*segment, penWidth, out);
  const double r = pen / length;
  const bool whole = segment->location == kCbWhole;

  int startRuns = 1, endRuns = 1;
  plainEnds(segment, out);
  if (hasStart(*segment)) {
    cutStarts(r + r, out);
    startRuns = cappedStart(TippedCap(whole ? 1 : 0.75), frame.centre[0], pen, out);
  }
  if (hasEnd(*segment)) {
    out->upperSide = withoutEnd(out->upperSide, r / (1 - (whole ? 2 * r : r)));
    if (segment->flags & kCbEndContact) {
      centredEnd(frame.centre[3], out);
    } else {
      endRuns = KickedEnd(kLongKick, frame.centre[3], pen, out);
    }
  }
  return finish(segment, out, startRuns, endRuns);
}

int CalGungSeoCheShortShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double pen = penDistance(penWidth);
  const bool hasChord = CalShortPrimaryContour(segment, pen, &out->upperSide, &out->lowerSide) != 0;
  plainEnds(segment, out);
  int startRuns = 1, endRuns = 1;
  if (hasChord && hasStart(*segment)) startRuns = shortCappedStart(segment->ctrl[0], pen, out);
  if (hasChord && hasEnd(*segment)) endRuns = KickedEnd(kShortKick, segment->ctrl[3], pen, out);
  return finish(segment, out, startRuns, endRuns);
}

int CalGungSeoChePie(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbPie) return -1;
  const SideFrame frame = laySides(*segment, penWidth, out);
  switch (segment->location) {
    case kCbWhole:
      SharpEnd(frame, out);
      if (!(segment->flags & kCbStartContact)) return finish(segment, out, BrushHead(frame, out), 1);
      bulgedStart(between(frame.centre[1], frame.centre[0]) / 3, out);
      return finish(segment, out, 1, 1);
    case kCbFirst:
      out->endRun[0] = endLine(*out);
      return finish(segment, out, BrushHead(frame, out), 1);
    case kCbLast:
      if (5 * frame.pen > frame.length) return DrawShortPie(frame, segment, penWidth, out);
      SharpEnd(frame, out);
      return plainEnds(segment, out);
  }
  return CalDefaultStyle(segment, penWidth, out);
}

int CalGungSeoCheNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbNa) return -1;
  if (segment->chordLen > 100) return CalGungSeoCheLongNa(segment, penWidth, out);
  const SideFrame frame = laySides(*segment, penWidth, out);
  const CbBezier &a = frame.upper, &b = frame.lower;
  switch (segment->location) {
    case kCbWhole: {
      // Out of a point, and into a foot along the chord.
      const double reach = frame.length > 70 ? 70 / frame.length : frame.pen / 10;
      out->upperSide = {{b[0], midpoint(b[0], b[1]), a[2], midpoint(a[2], a[3])}};
      out->startRun[0] = startLine(*out);
      bulgedEnd(between(frame.centre[0], frame.centre[3]) / 3 * reach, out);
      return finish(segment, out, 1, 1);
    }
    case kCbFirst:
      ShortenBezierCurveAtBack(b, &out->lowerSide, 0.1);
      return drawSwelling(frame, segment, out);
    case kCbLast:
      out->startRun[0] = startLine(*out);
      Foot(frame, out);
      return finish(segment, out, 1, 1);
  }
  return CalDefaultStyle(segment, penWidth, out);
}

int CalGungSeoCheLongNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbNa) return -1;
  const SideFrame frame = laySides(*segment, penWidth, out);
  const CbBezier &a = frame.upper, &b = frame.lower;
  plainEnds(segment, out);
  switch (segment->location) {
    case kCbWhole: {
      const CbPoint start = midpoint(a[0], b[0]), next = frame.centre[1];
      out->upperSide = {{start, PushedOut(a[1], next), a[2], a[3]}};
      out->lowerSide = {{start, PushedOut(b[1], next), b[2], b[3]}};
      out->startRun[0] = startLine(*out);
      FootDown(frame, out);
      break;
    }
    case kCbFirst:
      bulgedStart(unit(between(b[1], b[0])) * frame.pen * 2, unit(between(a[1], a[0])) * frame.pen * 2, out);
      break;
    case kCbLast:
      Foot(frame, out);
      break;
    default:
      return CalDefaultStyle(segment, penWidth, out);
  }
  return finish(segment, out, 1, 1);
}

int CalGungSeoCheTi(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbTi) return -1;
  const SideFrame frame = laySides(*segment, penWidth, out);
  if (!hasStart(*segment) && !hasEnd(*segment)) return CalDefaultStyle(segment, penWidth, out);
  if (segment->location == kCbFirst) return plainEnds(segment, out);

  // Into a point.
  CbBezier& lower = out->lowerSide;
  lower[2] = frame.centre[2];
  lower[3] = out->upperSide[3];
  const int pieces = plainEnds(segment, out);
  if (segment->location == kCbLast) return pieces;

  // The lower side sets out two pens later; short strokes draw it out beyond its end instead.
  const double t = frame.length == 0 ? 1 : 2 * frame.pen / frame.length;
  double x, y;
  GetXY(frame.lower, t, &x, &y);
  lower[0] = toPoint(x, y);
  out->startRun[0] = {{lower[0], frontPiece(frame.lower, 1 - t, t)[2], frame.centre[0], out->upperSide[0]}};
  return pieces;
}

int CalGungSeoCheHu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbHu) return -1;
  const SideFrame frame = laySides(*segment, penWidth, out);
  const CbBezier& centre = frame.centre;
  if (frame.length < 5 * frame.pen && centre[1].x > centre[0].x) {
    pebble(centre[0], centre[3], frame.upper, frame.lower, 20, out);
  } else {
    const double reach = std::min(200 / frame.length, 1.0);
    bulgedStart(between(centre[1], centre[0]) * 0.25 * reach, out);
    bulgedEnd(between(centre[2], centre[3]) * 0.25 * reach, out);
  }
  return finish(segment, out, 1, 1);
}
