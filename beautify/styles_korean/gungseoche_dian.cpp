// The dots of the GungSeoChe hand.
//
// A dot is a straight band along the chord of its raw points. Level and steep ones turn into a drop when they begin a
// stroke; the others stay as they are.
#include "beautify/styles_korean/gungseoche.h"

using namespace cb;

namespace {

// Slopes of the chord, downwards over sidewards: below the first a dot is level, above the second steep.
constexpr double kLevel = 0.57, kSteep = 2.74;

double Slope(Vector<double> chord) { return chord.y / (chord.x == 0 ? 0.01 : chord.x); }

// The end narrows to the middle third of the band; the start curls round both corners.
int DrawSteep(CbSegment* segment, CbRendererOutput* out) {
  const CbPoint upper = out->upperSide[0], lower = out->lowerSide[0];
  const CbPoint upperEnd = out->upperSide[3], lowerEnd = out->lowerSide[3];
  const CbPoint start = segment->ctrl[0], end = segment->ctrl[3];
  const int dx = (upperEnd.x - lowerEnd.x) / 3, dy = (upperEnd.y - lowerEnd.y) / 3;
  const CbPoint near = toPoint(lowerEnd.x + dx, lowerEnd.y + dy);
  const CbPoint far = toPoint(lowerEnd.x + 2 * dx, lowerEnd.y + 2 * dy);

  const CbPoint low = move(lower, between(near, lower) / -5);
  const Vector<double> across = between(upper, lower) * 0.25, back = between(end, start);
  const CbPoint bulge = toPoint(lower.x + across.x + back.x / 7, lower.y + across.y + back.y / 7);
  const Vector<double> over = between(bulge, upper) / 3;
  const CbPoint top = toPoint(bulge.x + over.x + back.x / 10, bulge.y + over.y + back.y / 10);
  const CbPoint high = move(upper, between(upper, far) / 5);
  out->startRun[0] = {{low, lower, bulge, top}};
  out->startRun[1] = {{top, move(top, over), upper, high}};
  out->upperSide = inThirds(high, between(high, far));
  out->lowerSide = inThirds(low, between(low, near));
  bulgedEnd(between(start, end) / 10, out);
  return finish(segment, out, 2, 1);
}

int DrawSteepFirst(const SideFrame& frame, CbSegment* segment, CbRendererOutput* out) {
  ShortenBezierCurveAtFront(frame.lower, &out->lowerSide, 0.1);
  return drawSwelling(frame, segment, out);
}

// The upper side sets out farther from the centre line, the lower one keeps less than its last half, and the start
// leads round from one to the other.
int DrawLevelFirst(CbSegment* segment, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint start = segment->ctrl[0], next = segment->ctrl[1];
  upper[0] = move(upper[0], between(start, upper[0]) * 0.5);
  const Vector<double> on = between(upper[0], upper[3]) / 3;
  upper[1] = move(upper[0], on);
  upper[2] = move(upper[1], on);
  const Vector<double> back = between(lower[3], lower[1]) / 3;
  lower[2] = move(lower[3], back);
  lower[0] = lower[1] = move(lower[3], back + back);

  const CbPoint low = lower[0];
  const CbPoint behind = toPoint(low.x + (start.x - next.x) / 2, low.y + (start.y - next.y) / 2);
  const Vector<double> away = between(start, upper[0]) * -0.5;
  const CbPoint bulge = toPoint(low.x + start.x - next.x + away.x, low.y + start.y - next.y + away.y);
  // On towards the point before the upper side, if that were drawn out backwards.
  const Vector<double> third = {(2 * upper[0].x - upper[1].x - bulge.x) / 3.0,
                                (2 * upper[0].y - upper[1].y - bulge.y) / 3.0};
  const CbPoint joint = move(bulge, third), turn = move(joint, third);
  out->startRun[0] = {{low, behind, bulge, joint}};
  out->startRun[1] = {{joint, turn, {move(turn, third).x, upper[0].y}, upper[0]}};
  out->endRun[0] = endLine(*out);
  return finish(segment, out, 2, 1);
}

}  // namespace

int CalGungSeoCheFlatDian(CbSegment* segment, int, CbRendererOutput* out) {
  return drawSprout(between(out->lowerSide[0], out->upperSide[0]), segment, out);
}

int CalGungSeoCheDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbDian) return -1;
  const RawEnds ends = rawEnds(*segment);
  if (ends.first == ends.last) return CalKoreanDotContour(segment, penWidth, out);

  const SideFrame frame = sideFrame(*segment, penWidth);
  const Vector<double> chord = between(ends.first, ends.last);
  chordBand(ends.first, ends.last, chord, segment->widthPct[0] / 100.0, segment->widthPct[3] / 100.0, frame.pen,
            &out->upperSide, &out->lowerSide);
  const double slope = std::abs(Slope(chord));
  const bool level = slope < kLevel;
  const bool steep = slope > kSteep;
  if (segment->location == kCbWhole) {
    const bool sprouts = (segment->flags & (kCbStartContact | kCbEndContact)) == kCbStartContact;
    if (level && sprouts) return CalGungSeoCheFlatDian(segment, penWidth, out);
    if (level) {
      pebble(segment->ctrl[0], segment->ctrl[3], out->upperSide, out->lowerSide, 20, out);
      return finish(segment, out, 1, 1);
    }
    if (steep) return DrawSteep(segment, out);
  }
  if (segment->location == kCbFirst) {
    if (steep) return DrawSteepFirst(frame, segment, out);
    if (level) return DrawLevelFirst(segment, out);
    return CalDefaultStyle(segment, penWidth, out);
  }
  return plainEnds(segment, out);
}
