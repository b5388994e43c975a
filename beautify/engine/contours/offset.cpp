#include "beautify/engine/contours/offset.h"

#include <cmath>

#include "beautify/engine/geometry/curve_parts.h"
#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

// A closed contour: point 4j + m is control point m of Bezier j.
struct Contour {
  const CbPoint* points;
  int count;

  // The nearest point before or after point i, round the contour, that lies elsewhere; point i's own place if none
  // does.
  CbPoint neighbour(int i, int step) const {
    int j = i;
    do {
      j = (j + step + count) % count;
    } while (j != i && points[j] == points[i]);
    return points[j];
  }
};

Contour ContourAt(const CbPoint* points, const CbPoint* end) {
  int count = 0;
  while (end - points >= count + 4 && !IsStrokeEnd(points[count]) && !(points[count] == kCbListEnd)) count += 4;
  return {points, count};
}

// Inner points of a curve that bends to one side go towards a place far inside the bend: along their own normals they
// would cross.
CbPoint MoveInwards(const CbBezier& curve, CbPoint p, int distance) {
  const int halfX = (curve[3].x - curve[0].x) >> 1, halfY = (curve[3].y - curve[0].y) >> 1;
  const CbPoint middle = midpoint(curve[0], curve[3]);
  const int vx = middle.x + 2 * distance * halfY - p.x, vy = middle.y - 2 * distance * halfX - p.y;
  const double way = std::sqrt(double(vx) * vx + double(vy) * vy);
  const float share = way > distance ? static_cast<float>(distance / way) : 1.0f;
  return toPoint(p.x + share * vx, p.y + share * vy);
}

CbPoint MovePoint(const Contour& contour, int i, int distance, int shape) {
  const CbPoint p = contour.points[i];
  const bool inner = i % 4 == 1 || i % 4 == 2;
  if (inner && (shape == kCbShapeEndLinePositive || shape == kCbShapeStartLinePositive)) {
    const CbPoint* curve = contour.points + i / 4 * 4;
    return MoveInwards({{curve[0], curve[1], curve[2], curve[3]}}, p, distance);
  }
  Vector2f in = Sub2us(p, contour.neighbour(i, -1)), out = Sub2us(contour.neighbour(i, 1), p), along;
  if (in.x * out.y - in.y * out.x == 0 && in.x * out.x + in.y * out.y < 0) {
    along = out - in;
  } else {
    NormalizeVector2f(&in);
    NormalizeVector2f(&out);
    along = in + out;
  }
  NormalizeVector2f(&along);
  return toPoint(p.x + std::trunc(distance * along.y), p.y + std::trunc(-distance * along.x));
}

void OffsetContourPoints(const Contour& contour, int distance, CbPoint* out) {
  int shape = 0;
  for (int i = 0; i < contour.count; ++i) {
    const CbPoint* p = contour.points + i;
    if (i % 4 == 0) shape = ClassifyBezierShape({{p[0], p[1], p[2], p[3]}});
    out[i] = MovePoint(contour, i, distance, shape);
  }
}

}  // namespace

bool WantsOffsetContours(const CbEngineState& state) {
  constexpr uint16_t kOutlinedStyle = 31;
  return state.currentStyle == kOutlinedStyle || state.outContourFlag;
}

int CbAnalyzeDengJuOutline(void*, uint16_t* list, uint32_t* bytes, int) {
  constexpr int kRoom = kCbResultSize / sizeof(CbPoint);
  CbPoint* points = reinterpret_cast<CbPoint*>(list);
  const int size = static_cast<int>(*bytes / sizeof(CbPoint));
  if (size == 0 || size >= kRoom) return 0;
  const int distance = static_cast<int>(CbeGetPixelDensity() * 0.2);
  int end = size;
  for (int at = 0; at < size;) {
    const Contour contour = ContourAt(points + at, points + size);
    at += contour.count + 1;
    if (contour.count == 0) continue;
    // Its own closing pair and the end of the list follow it.
    if (end + contour.count + 2 > kRoom) break;
    OffsetContourPoints(contour, distance, points + end);
    end += contour.count;
    points[end++] = kCbStrokeEnd;
  }
  points[end++] = kCbListEnd;
  points[size - 1] = kCbOffsetSection;
  *bytes = static_cast<uint32_t>(end * sizeof(CbPoint));
  return 0;
}
