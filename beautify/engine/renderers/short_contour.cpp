/*
 * Builds stroke outlines from a segment's own points and writes them to the caller's buffers. The
 * short band trims and tilts the chord, then widens it to both sides by the width at its ends. The
 * other outline shifts the four control points sideways and then redoes the inner side of a
 * C-shaped bend, where that shift would cross itself. The dot is written as a finished point list
 * with its marks.
 */
#include "beautify/engine/renderers/short_contour.h"

#include <algorithm>

#include "beautify/engine/geometry/curve_parts.h"
#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/renderers/services.h"

using namespace cb;

namespace {

// Two equal coordinates of a chord's ends move apart, so that the outline keeps a direction.
void Lean(uint16_t* start, uint16_t* end, double direction) {
  // Zero stays, since one of the ends would have to go below it. A direction of exactly 0 counts
  // as negative: a level chord at y 50 starts at 51 and ends at 49.
  if (*start != *end || *start == 0) return;
  const int step = direction > 0 ? 1 : -1;
  const int at = *start;
  *start = toCoord(at - step);
  *end = toCoord(at + step);
}

uint16_t Third(int near, int far) { return static_cast<uint16_t>((2 * near + far) / 3); }

CbBezier InThirds(CbPoint a, CbPoint b) {
  return {{a, {Third(a.x, b.x), Third(a.y, b.y)}, {Third(b.x, a.x), Third(b.y, a.y)}, b}};
}

}  // namespace

int CalShortPrimaryContour(const CbSegment* segment, double pen, CbBezier* upper, CbBezier* lower) {
  const CbBezier& ctrl = segment->ctrl;
  const Vector<double> chord = between(ctrl[0], ctrl[3]);
  const double size = length(chord);
  // Without a length there is no direction to widen in, so both sides are the chord itself and the
  // result is 0 instead of 1.
  if (size < kTiny) {
    *upper = *lower = straight(ctrl[0], ctrl[3]);
    return 0;
  }
  const Vector<double> u = chord / size;
  CbPoint start = ctrl[0], end = ctrl[3];
  // Half a pen goes from either end, and the first condition leaves more than half of the chord:
  // with pen 10, a chord of 100 keeps 90.
  if (size > 2 * pen && size > (CbeGetPixelDensity() + 5) / 10) {
    start = move(start, u * (0.5 * pen));
    end = move(end, -(u * (0.5 * pen)));
  }
  Lean(&start.x, &end.x, u.x);
  Lean(&start.y, &end.y, u.y);
  shortBand(*segment, start, end, pen, upper, lower);
  return 1;
}

void cb::shortBand(const CbSegment& segment, CbPoint from, CbPoint to, double pen, CbBezier* upper, CbBezier* lower) {
  // The normal comes from the segment's own chord, so the trimmed and tilted ends do not turn it.
  // At 100 percent, a pen of 10 reaches 8 to either side.
  const Vector<double> u = unit(between(segment.ctrl[0], segment.ctrl[3])), n = {u.y, -u.x};
  const auto reach = [&](int i) { return n * (0.8 * (segment.widthPct[i] / 100.0) * pen); };
  *upper = InThirds(move(from, reach(0)), move(to, reach(3)));
  *lower = InThirds(move(from, -reach(0)), move(to, -reach(3)));
}

int CreateCircleContour(uint16_t* out, uint32_t* byteCount, uint32_t size, CbPoint center, int count) {
  if (count < 1) return 1;
  const int r = std::max(static_cast<int>(size / 2), 1);
  // How far a quarter's control points reach along the tangents.
  const int k = std::max(static_cast<int>(static_cast<float>(r) * 0.5522f), 1);
  const int steps[][2] = {{r, 0},  {r, k},   {k, r},   {0, r},  {0, r},  {-k, r}, {-r, k}, {-r, 0},
                          {-r, 0}, {-r, -k}, {-k, -r}, {0, -r}, {0, -r}, {k, -r}, {r, -k}, {r, 0}};
  for (const auto& step : steps) {
    *out++ = toCoord(center.x + step[0]);
    *out++ = toCoord(center.y + step[1]);
  }
  for (const CbPoint mark : {kCbStrokeEnd, kCbListEnd}) {
    *out++ = mark.x;
    *out++ = mark.y;
  }
  *byteCount = 72;
  return 0;
}

int CalPrimaryContour_new(const CbSegment* segment, float width, CbBezier* upper, CbBezier* lower) {
  if (!GetGlobalRam()) return kCbNull;
  // The copy keeps the input intact even if an output is the segment's own curve.
  const CbBezier curve = segment->ctrl;
  OffsetBezierByNormals(upper, lower, curve, ClassifyBezierShape(curve), width);
  return 0;
}

// These are directions along the curve; the caller makes the quarter turn. An inner point takes
// the bisector of its two legs, an end its single leg.
void CalculateBezierNormal(Vector2f out[4], const CbBezier& curve) {
  Vector2f e[3];
  for (int i = 0; i < 3; ++i) e[i] = normalized2f(Sub2us(curve[i + 1], curve[i]));
  out[0] = e[0];
  out[1] = normalized2f(e[0] + e[1]);
  out[2] = normalized2f(e[1] + e[2]);
  out[3] = e[2];
}

void OffsetBezierByNormals(CbBezier* upper, CbBezier* lower, const CbBezier& curve, int shape, float width) {
  Vector2f directions[4];
  CalculateBezierNormal(directions, curve);
  for (int k = 0; k < 4; ++k) {
    const float nx = width * directions[k].y, ny = -(width * directions[k].x);
    (*upper)[k] = toPoint(float(curve[k].x) + nx, float(curve[k].y) + ny);
    (*lower)[k] = toPoint(float(curve[k].x) - nx, float(curve[k].y) - ny);
  }
  if (shape != kCbShapeCNegative && shape != kCbShapeCPositive) return;

  // On the inner side of a bend the bisectors would cross. The control points there go towards a point two widths
  // inside the chord instead, by a width at most.
  const CbPoint middle = midpoint(curve[0], curve[3]);
  // The chord gets the same quarter turn as the offsets above, so this points to the upper side.
  // The negative shape subtracts it to get to the lower side.
  const Vector2f c = normalized2f({float((curve[3].y - curve[0].y) / 2), float(-((curve[3].x - curve[0].x) / 2))});
  const Vector2f reach = c * (2 * width);
  const bool negative = shape == kCbShapeCNegative;
  const int ax = negative ? middle.x - Saturate<int>(reach.x) : Saturate<int>(float(middle.x) + reach.x);
  const int ay = negative ? middle.y - Saturate<int>(reach.y) : Saturate<int>(float(middle.y) + reach.y);
  CbBezier* inner = negative ? lower : upper;
  for (int k = 1; k <= 2; ++k) {
    const Vector2f v = {float(ax) - curve[k].x, float(ay) - curve[k].y};
    const float size = static_cast<float>(std::sqrt(double(v.x * v.x + v.y * v.y)));
    // With width 5, a target at (150, 210) and a control point at (120, 170), the way is 50 long
    // and f is 0.1, so the point moves to (123, 174). A target nearer than the width is reached
    // exactly.
    const float f = size > width ? width / size : 1.0f;
    (*inner)[k] = toPoint(float(curve[k].x) + f * v.x, float(curve[k].y) + f * v.y);
  }
}
