/*
 * Appends curves and marks to a contour list, and offers helpers that find strokes and move their
 * points. The curve and mark writers end in `Append`, which advances the caller's byte position,
 * so calls in sequence build one list. No writer checks the room; `HasRoomForBezier` is there for
 * the caller to ask beforehand.
 */
#include "beautify/engine/contours/list.h"

#include <algorithm>

#include "beautify/engine/records/strokes.h"

namespace {

void Append(uint16_t* list, uint32_t* position, const CbPoint* points, int count) {
  // The position counts bytes but the list is made of 16-bit words, hence the half.
  uint16_t* out = list + *position / 2;
  for (int i = 0; i < count; ++i) {
    *out++ = points[i].x;
    *out++ = points[i].y;
  }
  *position += static_cast<uint32_t>(count) * sizeof(CbPoint);
}

// Steps are truncated before they are added.
CbPoint Step(CbPoint p, Vector2f by) {
  // Truncation goes toward zero, so steps of 6.7 and -6.7 move a point by 6 and -6.
  return cb::toPoint(double(p.x) + std::trunc(by.x), double(p.y) + std::trunc(by.y));
}

}  // namespace

void AddBezier(uint16_t* list, uint32_t* position, const CbBezier& bezier) { Append(list, position, bezier.p, 4); }

void AddFloatBezier(uint16_t* list, uint32_t* position, const CbFloatBezier& bezier) {
  CbBezier out;
  for (int i = 0; i < 4; ++i) out[i] = cb::toPoint(bezier.p[i].x, bezier.p[i].y);
  AddBezier(list, position, out);
}

void Add0xFFFF0000(uint16_t* list, uint32_t* position) { Append(list, position, &kCbStrokeEnd, 1); }
void Add0xFFFFFFFF(uint16_t* list, uint32_t* position) { Append(list, position, &kCbListEnd, 1); }

void CreateLineShapeBezier(uint16_t* list, uint32_t* position, CbPoint p, float dx, float dy) {
  const Vector2f d = {dx, dy};
  // For the direction (1, 0) the four points lie at x, x + 6, x + 13 and x + 20.
  AddBezier(list, position, {{p, Step(p, d * 6.66666f), Step(p, d * 13.33332f), Step(p, d * 20.0f)}});
}

void CreateCrossShapeBezier(uint16_t* list, uint32_t* position, CbPoint p, float dx, float dy) {
  // `e` is the direction turned by a right angle, 10 long. For (1, 0) it is (0, 10), and the
  // points lie at y - 10, y - 5, y + 5 and y + 10.
  const Vector2f e = {-10 * dy, 10 * dx}, h = e * 0.5f;
  AddBezier(list, position, {{Step(p, Negate2f(e)), Step(p, Negate2f(h)), Step(p, h), Step(p, e)}});
}

void GenerateSingleBezier(uint16_t* list, uint32_t* position, const CbPoint* points, int, int first, int last) {
  // Which of the stroke's points the four control points are, by the number of points.
  constexpr int kPoints[4][4] = {{0, 0, 0, 0}, {0, 0, 1, 1}, {0, 1, 1, 2}, {0, 1, 2, 3}};
  // The mark is counted as well: three entries are two points and take the row {0, 0, 1, 1}, a
  // straight curve with doubled ends.
  const int entries = last - first;
  if (entries < 2 || entries > 5) return;
  CbBezier bezier;
  for (int i = 0; i < 4; ++i) bezier[i] = points[first + kPoints[entries - 2][i]];
  AddBezier(list, position, bezier);
}

void GetNextStroke(const CbPoint* points, uint32_t n, uint32_t start, uint32_t* end) {
  *end = start;
  if (start >= n) return;
  const CbPoint* mark = std::find_if(points + start, points + n, IsStrokeEnd);
  // An end equal to `start` tells the caller that no closed stroke is left, so a loop over strokes
  // must stop there.
  if (mark != points + n) *end = static_cast<uint32_t>(mark - points) + 1;
}

void SmoothPointsByCubicBezierWidthRatio(CbPoint* points, int first, int last, const CbFloatBezier& bezier,
                                         const float* u) {
  // Both end points keep their places, so neighbouring stretches stay joined. `u` is indexed from
  // `first`, not from the start of the points.
  for (int i = first + 1; i < last; ++i) {
    const float t = u[i - first], s = 1 - t;
    const Vector2f p = bezier.p[0] * (s * (s * s)) + bezier.p[1] * (t * (s * (s * 3))) +
                       bezier.p[2] * (t * (t * (s * 3))) + bezier.p[3] * (t * (t * t));
    points[i] = cb::toPoint(p.x, p.y);
  }
}
