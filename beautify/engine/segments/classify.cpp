/*
 * Names the kind of a stroke from its control points, under rules picked by the current style in
 * the shared state, which must exist by then. Brush styles go by the slope of the chord alone.
 * Korean styles first look for a strong bend, and Latin styles tell lines, simple arcs and double
 * arcs apart and add direction bits.
 */
#include "beautify/engine/segments/classify.h"

#include <cmath>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/memory.h"

namespace {

constexpr double kTan15 = 0.26795;
constexpr double kTan30 = 0.57735;
constexpr double kTan75 = 3.73205;
// Steeper than 65535, the most that two 16-bit coordinates can give. It is positive for both ways,
// so up and down must be told apart by dy.
constexpr double kVertical = 65537.0;

// The chord with y growing upwards, as slopes are thought of.
struct Chord {
  double dx, dy, slope;
};

Chord ChordOf(const CbBezier& c) {
  const double dx = double(c[3].x) - c[0].x, dy = double(c[0].y) - c[3].y;
  return {dx, dy, dx == 0 ? kVertical : dy / dx};
}

// `upLeft` is what a stroke up to the left is called.
CbStrokeType BrushType(const Chord& chord, CbStrokeType upLeft) {
  // Leftward chords have the signs reversed: from (100, 100) to (50, 200), dx is -50, dy -100 and
  // k 2, which is kCbPie. Equal end points have dx and dy 0 and end as kCbShu.
  const double k = chord.slope;
  if (chord.dx == 0) return chord.dy > 0 ? kCbTi : kCbShu;
  if (chord.dx > 0) {
    if (k > kTan30) return kCbTi;
    if (k >= -kTan15) return kCbHeng;
    return k >= -kTan75 ? kCbNa : kCbShu;
  }
  if (k < -kTan15) return upLeft;
  return k <= kTan75 ? kCbPie : kCbShu;
}

CbStrokeType KoreanType(const CbBezier& c) {
  constexpr double kBend = 0.3;
  const Chord chord = ChordOf(c);
  // A level chord of 100 with its first inner point 40 off gives 0.4, a bend. If that point and
  // both ends coincide, 0/0 fails the comparison and BrushType decides.
  const double k = chord.slope;
  // How far the first inner point lies off the chord, measured in chords. Without a chord any distance is a bend.
  const double off = std::fabs(k * (double(c[1].x) - c[0].x) + (double(c[1].y) - c[0].y)) / std::sqrt(k * k + 1) /
                     std::sqrt(chord.dx * chord.dx + chord.dy * chord.dy);
  return off > kBend ? kCbHu : BrushType(chord, kCbHu);
}

// Signed distance of p from the chord of length `size`.
double OffChord(const CbBezier& c, CbPoint p, double size) {
  const cb::Vector<double> v = cb::between(c[0], p), chord = cb::between(c[0], c[3]);
  return (v.x * chord.y - v.y * chord.x) / size;
}

void ClassifyLatin(CbSegment* segment) {
  constexpr double kStraight = 0.15;
  const CbBezier& c = segment->ctrl;
  const double size = cb::distance(c[0], c[3]);
  if (size < 0.0001) {
    segment->strokeType = kCbDian;
    return;
  }
  // The sign tells the side of the chord. For a chord of 100, distances of 20 and -5 make kCbArcS,
  // 20 and 5 kCbArcC, and 10 and -10 still a line.
  const double d1 = OffChord(c, c[1], size), d2 = OffChord(c, c[2], size);
  if (std::fabs(d1) < kStraight * size && std::fabs(d2) < kStraight * size) {
    segment->strokeType = kCbLine;
  } else if (std::fabs(d1) < 0.0001 || std::fabs(d2) < 0.0001 || d1 * d2 > 0) {
    segment->strokeType = kCbArcC;
  } else {
    segment->strokeType = kCbArcS;
  }
  const Chord chord = ChordOf(c);
  // Within 15 degrees of an axis one bit is set, otherwise two: dx 100 with dy 20 is just right,
  // with dy 50 right and up. Bits set earlier stay.
  if (std::fabs(chord.dx) >= kTan15 * std::fabs(chord.dy)) segment->flags |= chord.dx > 0 ? kCbRight : kCbLeft;
  if (std::fabs(chord.dy) >= kTan15 * std::fabs(chord.dx)) segment->flags |= chord.dy > 0 ? kCbUp : kCbDown;
}

bool IsKoreanStyle(int style) { return (17 <= style && style <= 21) || (26 <= style && style <= 28); }

bool IsLatinStyle(int style) { return (22 <= style && style <= 24) || style == 29 || style == 30 || style == 33; }

}  // namespace

void ClassifyStroke(CbSegment* segment) {
  const int style = CbState(GetGlobalRam())->currentStyle;
  if (IsLatinStyle(style)) return ClassifyLatin(segment);
  segment->strokeType = IsKoreanStyle(style) ? KoreanType(segment->ctrl) : BrushType(ChordOf(segment->ctrl), kCbGou);
}
