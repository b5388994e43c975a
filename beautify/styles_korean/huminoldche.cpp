#include "beautify/styles_korean/huminoldche.h"

#include <algorithm>

#include "beautify/styles_korean/korean_frame.h"

using namespace cb;

namespace {

// An end in one piece, as the steps of its four points from the ends of the two sides: on the lower side, twice, and on
// the upper one for a start, the other way round for an end. The first and last points of short strokes stand off their
// sides: the outline steps across.
struct End {
  PenStep by[4];
  bool grows = false;  // with the first or last leg of the side
};

CbBezier Drawn(const End& end, CbPoint from, Vector<double> fromLeg, CbPoint to, Vector<double> toLeg, double pen) {
  // An end that grows leads on by its leg times the pen, both in pixels: a broad pen's would stick far out.
  constexpr double kBroadest = 20;  // leads as far as the leg is long
  if (end.grows) pen = std::min(pen, kBroadest);
  const Vector<double> first = end.grows ? fromLeg : unit(fromLeg), second = end.grows ? toLeg : unit(toLeg);
  return {{step(from, first, pen, end.by[0]), step(from, first, pen, end.by[1]), step(to, second, pen, end.by[2]),
           step(to, second, pen, end.by[3])}};
}

// Where a side has no direction, the end leads past the end of the centre curve instead.
void DrawStart(const End& start, CbPoint centreStart, double pen, CbRendererOutput* out) {
  if (!hasStartLegs(*out)) return centredStart(centreStart, out);
  const CbBezier &lower = out->lowerSide, &upper = out->upperSide;
  out->startRun[0] = Drawn(start, lower[0], between(lower[0], lower[1]), upper[0], between(upper[0], upper[1]), pen);
}

void DrawEnd(const End& end, CbPoint centreEnd, double pen, CbRendererOutput* out) {
  if (!hasEndLegs(*out)) return centredEnd(centreEnd, out);
  const CbBezier &lower = out->lowerSide, &upper = out->upperSide;
  out->endRun[0] = Drawn(end, upper[3], between(upper[2], upper[3]), lower[3], between(lower[2], lower[3]), pen);
}

// The pen's share of a stroke: a pen and a half. Above the limit the stroke is a short one.
double PenShare(const CbSegment& segment, int penWidth) { return ratio(penDistance(penWidth) * 1.5, segment.chordLen); }
constexpr double kLongestShare = 0.3;

// ---- Level strokes. Short ones get the ends of the long ones at half the size.

constexpr End kPlainStart = {{{-0.04}, {-0.05}, {-0.05}, {-0.04}}, true};
constexpr End kPlainEnd = {{{0.04}, {0.05}, {0.05}, {0.04}}, true};

// The brush is set down behind the start of the lower side and sweeps round to the upper one. Returns the pieces.
int SweptStart(CbPoint centreStart, double pen, CbRendererOutput* out) {
  if (!hasStartLegs(*out)) {
    centredStart(centreStart, out);
    return 1;
  }
  const CbPoint lower = out->lowerSide[0], upper = out->upperSide[0];
  const Vector<double> onLower = unit(between(lower, out->lowerSide[1]));
  const Vector<double> onUpper = unit(between(upper, out->upperSide[1]));
  const CbPoint bulge = step(lower, onLower, pen, {-0.5, 0.2}), joint = step(lower, onLower, pen, {-0.75});
  out->startRun[0] = {{lower, step(lower, onLower, pen, {-0.25}), bulge, joint}};
  out->startRun[1] = {{joint, move(joint, between(bulge, joint) * 3), step(upper, onUpper, pen, {-0.25}), upper}};
  return 2;
}

// Both sides run on past the end, the upper one farther. Returns the pieces.
int RunOnEnd(CbPoint centreEnd, double pen, CbRendererOutput* out) {
  if (!hasEndLegs(*out)) {
    centredEnd(centreEnd, out);
    return 1;
  }
  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3];
  const Vector<double> onUpper = unit(between(out->upperSide[2], upper));
  const Vector<double> onLower = unit(between(out->lowerSide[2], lower));
  const auto besideUpper = [&](PenStep by) { return step(upper, onUpper, pen, by); };
  const auto besideLower = [&](PenStep by) { return step(lower, onLower, pen, by); };
  const CbBezier away = {{upper, besideUpper({1}), besideUpper({2, -0.25}), besideUpper({3.5, -0.125})}};
  const CbBezier back = {{besideLower({2, 0.25}), besideLower({1, 0.125}), besideLower({0.5}), lower}};
  out->endRun[0] = away;
  out->endRun[1] = {{away[3], mirrored(away[3], away[2], 0), mirrored(back[0], back[1], 0), back[0]}};
  out->endRun[2] = back;
  return 3;
}

// ---- Vertical strokes: a cap over the start, and an end that slants from the upper side to the longer lower one.

constexpr Cap kLongCap = {{{-1}, {-1.5}, {-2, 0.1}}, {{-1.6, -0.05}, {-1.2}, {-0.6}}, 0};
constexpr End kSlantedEnd = {{{0}, {1.5}, {0, -1}, {0}}};
constexpr End kShortShuEnd = {{{0.5}, {1}, {1}, {0.75}}};

// ---- Falling strokes swell at both ends, most on one side. Those that fall to the left lean to the lower side when
// they are whole and to the upper side when they have a corner; those that fall to the right do the opposite.

struct FallingEnds {
  End start, end;
};
constexpr FallingEnds kLeansLower = {{{{0}, {-1}, {-0.25}, {0}}}, {{{0}, {0.25}, {1}, {0}}}};
constexpr FallingEnds kLeansUpper = {{{{0}, {-0.25}, {-1}, {0}}}, {{{0}, {1}, {0.25}, {0}}}};
constexpr FallingEnds kShortPie = {{{{-0.5}, {-0.9}, {-0.75}, {-0.25}}}, {{{0}, {0.5}, {1}, {0.5}}}};
constexpr FallingEnds kShortNa = {{{{-0.25}, {-0.75}, {-1}, {-0.5}}}, {{{0.5}, {1}, {0.5}, {0}}}};

int DrawFalling(const FallingEnds& ends, CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const SideFrame frame = laySides(*segment, penWidth, out);
  const double share = PenShare(*segment, penWidth), cut = 0.5 * share;
  const int pieces = plainEnds(segment, out);
  if (hasStart(*segment)) {
    cutStarts(cut, out);
    DrawStart(ends.start, frame.centre[0], frame.pen, out);
  }
  if (hasEnd(*segment)) {
    cutEnds(cut / (1 - share), out);
    DrawEnd(ends.end, frame.centre[3], frame.pen, out);
  }
  return pieces;
}

// Lays the sides of a short stroke into the record and closes them straight. False when it has no chord, and so no
// other ends.
bool LayShort(CbSegment* segment, double pen, CbRendererOutput* out) {
  const int hasChord = CalShortPrimaryContour(segment, pen, &out->upperSide, &out->lowerSide);
  plainEnds(segment, out);
  return hasChord != 0;
}

}  // namespace

int CalHuminOldCheHeng(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double share = PenShare(*segment, penWidth);
  if (share > kLongestShare) return CalHuminOldCheShortHeng(segment, penWidth, out);
  const SideFrame frame = laySides(*segment, penWidth, out);
  const bool whole = segment->location == kCbWhole;
  const bool startsFreely = !(segment->flags & kCbStartContact) || (whole && segment->flags & kCbMain);
  plainEnds(segment, out);
  int startRuns = 1, endRuns = 1;
  if (hasStart(*segment) && startsFreely) {
    cutStarts(share, out);
    startRuns = SweptStart(frame.centre[0], frame.pen, out);
  }
  if (hasEnd(*segment) && !(segment->flags & kCbEndContact)) {
    cutEnds(whole ? 2 * share / (1 - share) : 2 * share, out);
    endRuns = RunOnEnd(frame.centre[3], frame.pen, out);
  }
  return finish(segment, out, startRuns, endRuns);
}

int CalHuminOldCheShortHeng(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double pen = penDistance(penWidth);
  if (!LayShort(segment, pen, out)) return finish(segment, out, 1, 1);
  const CbPoint start = segment->ctrl[0], end = segment->ctrl[3];
  int startRuns = 1, endRuns = 1;
  if (hasStart(*segment) && !(segment->flags & kCbStartContact)) {
    startRuns = SweptStart(start, pen / 2, out);
  } else {
    DrawStart(kPlainStart, start, pen, out);
  }
  if (hasEnd(*segment) && !(segment->flags & kCbEndContact)) {
    endRuns = RunOnEnd(end, pen / 2, out);
  } else {
    DrawEnd(kPlainEnd, end, pen, out);
  }
  return finish(segment, out, startRuns, endRuns);
}

int CalHuminOldCheShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double share = PenShare(*segment, penWidth);
  if (share > kLongestShare) return CalHuminOldCheShortShu(segment, penWidth, out);
  const SideFrame frame = laySides(*segment, penWidth, out);
  plainEnds(segment, out);
  int startRuns = 1;
  if (hasStart(*segment)) {
    cutStarts(2 * share, out);
    startRuns = cappedStart(kLongCap, frame.centre[0], frame.pen, out);
  }
  if (hasEnd(*segment)) {
    const double rest = segment->location == kCbWhole ? 1 - 2 * share : 1 - share;
    out->upperSide = withoutEnd(out->upperSide, share / rest);
    DrawEnd(kSlantedEnd, frame.centre[3], frame.pen, out);
  }
  return finish(segment, out, startRuns, 1);
}

int CalHuminOldCheShortShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double pen = penDistance(penWidth);
  const bool hasChord = LayShort(segment, pen, out);
  int startRuns = 1;
  if (hasChord && hasStart(*segment)) startRuns = shortCappedStart(segment->ctrl[0], pen, out);
  if (hasChord && hasEnd(*segment)) DrawEnd(kShortShuEnd, segment->ctrl[3], pen, out);
  return finish(segment, out, startRuns, 1);
}

int CalHuminOldChePie(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (PenShare(*segment, penWidth) > kLongestShare) return CalHuminOldCheShortPie(segment, penWidth, out);
  return DrawFalling(segment->location == kCbWhole ? kLeansLower : kLeansUpper, segment, penWidth, out);
}

int CalHuminOldCheNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (PenShare(*segment, penWidth) > kLongestShare) return CalHuminOldCheShortNa(segment, penWidth, out);
  return DrawFalling(segment->location == kCbWhole ? kLeansUpper : kLeansLower, segment, penWidth, out);
}

int CalHuminOldCheShortPie(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double pen = penDistance(penWidth);
  const CbPoint start = segment->ctrl[0], end = segment->ctrl[3];
  const bool hasChord = LayShort(segment, pen, out);
  if (hasChord && hasStart(*segment)) {
    if (hasStartLegs(*out) && startsInCorner(*out, pen)) {
      centredStart(start, out);
    } else {
      DrawStart(kShortPie.start, start, pen, out);
    }
  }
  if (hasChord && hasEnd(*segment)) DrawEnd(kShortPie.end, end, pen, out);
  return finish(segment, out, 1, 1);
}

int CalHuminOldCheShortNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double pen = penDistance(penWidth);
  const bool hasChord = LayShort(segment, pen, out);
  if (hasChord && hasStart(*segment)) DrawStart(kShortNa.start, segment->ctrl[0], pen, out);
  if (hasChord && hasEnd(*segment)) DrawEnd(kShortNa.end, segment->ctrl[3], pen, out);
  return finish(segment, out, 1, 1);
}

int CalHuminOldCheTi(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalHuminOldChePie(segment, penWidth, out);
}

int CalHuminOldCheGou(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalHuminOldChePie(segment, penWidth, out);
}

int CalHuminOldCheHu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalHuminOldChePie(segment, penWidth, out);
}

int CalHuminOldCheDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const CbBezier& c = segment->ctrl;
  const Vector<double> chord = between(c[0], c[3]), first = between(c[0], c[1]);
  const double size = length(chord);
  if (size < penWidth / 100.0 * 0.5 || segment->pointCount <= 7) return CalKoreanDotContour(segment, penWidth, out);

  // How far the curve sets out to the left of the chord, in chords.
  const double bulge = (chord.y * first.x - chord.x * first.y) / size / size;
  if (bulge > 0.1) return CalHuminOldCheShortPie(segment, penWidth, out);

  const double up = -chord.y;
  if (chord.x == 0) return (up > 0 ? CalHuminOldCheShortNa : CalHuminOldCheShortShu)(segment, penWidth, out);
  // Near the tangents of 15, 30 and 75 degrees.
  constexpr double kLevelDown = -0.26795, kLevelUp = 0.57735, kSteep = 3.73205;
  const double slope = up / chord.x;
  CbRenderer renderer = CalHuminOldCheShortNa;
  if (chord.x < 0) {
    renderer = slope > kSteep ? CalHuminOldCheShortShu : CalHuminOldCheShortPie;
  } else if (slope < -kSteep) {
    renderer = CalHuminOldCheShortShu;
  } else if (slope >= kLevelDown && slope <= kLevelUp) {
    renderer = CalHuminOldCheShortHeng;
  }
  return renderer(segment, penWidth, out);
}
