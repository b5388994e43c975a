// The vertical and the left-falling stroke of the Wang hand: both enter with a slanting tip.
//
// The vertical stroke computes in single precision, which decides single pixels.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_ends.h"

using namespace cb;

namespace {

float Reach(CbPoint from, CbPoint to) {
  const Vector2f way = position<float>(to) - position<float>(from);
  return static_cast<float>(std::sqrt(double(way.x * way.x + way.y * way.y)));
}

constexpr CbPoint Shift(CbPoint p, float x, float y = 0) { return toPoint(float(p.x) + x, float(p.y) + y); }

Vector2f Direction(double x, double y) { return normalized2f({static_cast<float>(x), static_cast<float>(y)}); }

constexpr Vector<double> Wide(Vector2f v) { return {v.x, v.y}; }

// The direction of the centre curve at its start or its end, as it is used for brush tips: in whole pixels.
CbTangent TangentAt(const CbBezier& centre, double t) {
  const double parameters[4] = {t, t, t, t};
  CbTangent tangents[4];
  CalTangentVector(centre, parameters, tangents);
  return tangents[0];
}

// Short vertical strokes end in a drop: round the end of the centre curve, and back along the lower side. Returns the
// pieces. The sides have been cut.
int DropEnd(const SideFrame& frame, float half, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint upperEnd = frame.upper[3], lowerEnd = frame.lower[3];
  const Vector2f rest = position<float>(upperEnd) - position<float>(upper[3]);
  if (half < float(kTiny) || upperEnd == upper[3]) {
    out->endRun[0] = endLine(*out);
    return 1;
  }
  const CbPoint start = midpoint(upper[2], upper[3]);
  const CbPoint bottom = Shift(upperEnd, half);
  out->endRun[0] = {{start, upper[3], Shift(midpoint(upper[3], upperEnd), 0.7f * half), bottom}};
  out->endRun[1] = {{bottom, Shift(upperEnd, 0.5f * rest.x, 0.5f * rest.y),
                     Shift(frame.centre[3], 0.25f * rest.x, 0.25f * rest.y), lowerEnd}};
  out->endRun[2] = {{lowerEnd, Shift(midpoint(lower[3], lowerEnd), -1.8f * half), Shift(lower[3], -1.8f * half),
                     Shift(midpoint(lower[2], lower[3]), -0.8f * half)}};
  upper[3] = start;
  lower[3] = out->endRun[2][3];
  return 3;
}

// Long ones of a whole stroke run out into a tip four half-widths beyond the end.
int NeedleEnd(const SideFrame& frame, float half, CbRendererOutput* out) {
  if (half < float(kTiny)) {
    out->endRun[0] = endLine(*out);
    return 1;
  }
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbTangent end = TangentAt(frame.centre, 1);
  const Vector2f across = Direction(end.y, -end.x), on = Direction(end.x, end.y);
  upper = withoutEnd(frame.upper, endShareOrHalf(frame));
  upper[3] = toPoint(upper[3].x + 2.5 * (half * across.x), upper[3].y);
  const CbPoint tip = Shift(lower[3], half * on.x * 4, half * on.y * 4);
  const Vector<double> way = between(upper[3], tip);
  const Vector2f toTip = Direction(way.x, way.y);
  const Vector2f side = Vector2f{toTip.y, -toTip.x} * half;
  const auto beside = [&](double share) { return pixel(position(upper[3]) + way * share + Wide(side + side)); };
  out->endRun[0] = {{upper[3], beside(0.33), beside(0.66), tip}};
  out->endRun[1] = straight(tip, lower[3]);
  return 2;
}

// Long last segments turn off to the lower side.
void BentEnd(const SideFrame& frame, float half, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  if (half < float(kTiny)) {
    out->endRun[0] = endLine(*out);
    return;
  }
  upper = withoutEnd(frame.upper, endShareOrHalf(frame));
  const CbPoint corner = Shift(upper[3], 1.4f * half);
  out->endRun[0] = {{upper[3], corner, midpoint(corner, lower[3]), lower[3]}};
}

// A tip towards the upper left, and a shoulder over the start of the upper side.
int ShoulderedStart(const SideFrame& frame, CbRendererOutput* out) {
  const CbPoint start = frame.upper[0];
  const float half = Reach(frame.centre[0], start);
  if (half < float(kTiny)) {
    out->startRun[0] = startLine(*out);
    return 1;
  }
  const float k = 0.7071067690849304f * half;
  out->upperSide = withoutStart(out->upperSide, endShareOrHalf(frame));
  const CbPoint from = out->lowerSide[0];
  const CbPoint tip = Shift(from, -k, -k), pull = Shift(tip, -k, -k), over = Shift(pull, half / 3);
  const CbPoint joint = {midpoint(over, start).x, toCoord((float(start.y) - half + float(over.y)) * 0.5f)};
  out->startRun[0] = straight(from, tip);
  out->startRun[1] = {{tip, pull, over, joint}};
  out->startRun[2] = {{joint, Shift(start, 0, -0.5f * half), Shift(start, half / 3), out->upperSide[0]}};
  return 3;
}

int ShapeShu(CbSegment* segment, int penWidth, const SideFrame& frame, CbRendererOutput* out) {
  if (!isMain(*segment) || segment->location == kCbFirst) return CalDefaultStyle(segment, penWidth, out);
  if (!hasEnd(*segment)) return plainEnds(segment, out);

  const float half = Reach(frame.centre[3], frame.upper[3]);
  const bool whole = segment->location == kCbWhole;
  int endRuns = 1;
  if (8 * frame.startWidth > frame.length) {
    cutEnds(endShareOrHalf(frame), out);
    endRuns = DropEnd(frame, half, out);
  } else if (whole) {
    endRuns = NeedleEnd(frame, half, out);
  } else {
    BentEnd(frame, half, out);
  }
  out->startRun[0] = startLine(*out);
  return finish(segment, out, whole ? ShoulderedStart(frame, out) : 1, endRuns);
}

// Whether the upper side bends so that the lower one has to give way at the end of a left-falling stroke: its inner
// point lies above its chord, or left of an upright one.
bool LowerGivesWay(const CbBezier& upper) {
  const Vector2f chord = position<float>(upper[3]) - position<float>(upper[0]);
  if (chord.x == 0) return upper[3].x > upper[2].x;
  const float onChord = float(upper[0].y) + chord.y * float(upper[2].x - upper[0].x) / chord.x;
  return float(upper[2].y) < onChord;
}

void SweptLastEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  if (LowerGivesWay(upper)) {
    lower[3] = midpoint(midpoint(lower[2], lower[3]), lower[3]);
    out->endRun[0] = {{upper[3], lower[3], midpoint(upper[3], frame.centre[3]), lower[3]}};
  } else {
    upper[3] = midpoint(midpoint(upper[2], upper[3]), upper[3]);
    out->endRun[0] = {{upper[3], upper[3], midpoint(lower[3], frame.centre[3]), lower[3]}};
  }
}

void SweptWholeEnd(const SideFrame& frame, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double half = distance(frame.centre[3], frame.upper[3]);
  if (half < kTiny) return;
  upper = withoutEnd(frame.upper, endShareOrHalf(frame));
  const CbPoint corner = move(upper[3], {1.4f * half, 0});
  CbBezier& yields = LowerGivesWay(upper) ? lower : upper;
  yields[3] = move(midpoint(yields[2], yields[3]), {1.2f * half, 0});
  out->endRun[0] = {{upper[3], corner, midpoint(corner, lower[3]), lower[3]}};
}

// The brush is set down against the stroke's direction. `back` and `side` are that direction turned by 45 and by
// another 90 degrees.
int TippedStart(const SideFrame& frame, CbRendererOutput* out) {
  const double half = distance(frame.centre[0], frame.upper[0]);
  if (half < kTiny) {
    out->startRun[0] = startLine(*out);
    return 1;
  }
  const CbTangent d = TangentAt(frame.centre, 0);
  const Vector2f back = Direction(double(d.x) + d.y, double(d.y) - d.x), side = Direction(-back.y, back.x);
  const Vector2f across = Direction(d.y, -d.x), on = Direction(d.x, d.y);
  out->upperSide = withoutStart(out->upperSide, endShareOrHalf(frame));

  // Points behind `from`, moved to a side.
  const auto behind = [&](CbPoint from, Vector2f way, double share, Vector<double> sideways) {
    return pixel(position(from) + Wide(way + way) * half * -share + sideways);
  };
  const CbPoint from = out->lowerSide[0];
  const Vector<double> inward = Wide(side) * -0.5 * half;
  const CbPoint tip = behind(from, back, 0.66, inward);
  out->startRun[0] = {{from, behind(from, back, 0.33, inward), tip, tip}};
  out->startRun[1] = {{tip, behind(tip, on, 0.33, Wide(across) * 0.5 * half),
                       behind(tip, on, 0.66, Wide(across * 4) * half), out->upperSide[0]}};
  return 2;
}

int ShapePie(CbSegment* segment, int, const SideFrame& frame, CbRendererOutput* out) {
  plainEnds(segment, out);
  if (segment->location == kCbLast) SweptLastEnd(frame, out);
  if (segment->location == kCbWhole) SweptWholeEnd(frame, out);
  return finish(segment, out, hasStart(*segment) ? TippedStart(frame, out) : 1, 1);
}

}  // namespace

int CalWangShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbShu, CalWangDian, ShapeShu, segment, penWidth, out);
}

int CalWangPie(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return drawStroke(kCbPie, CalWangDian, ShapePie, segment, penWidth, out);
}
