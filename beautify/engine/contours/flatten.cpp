/*
 * Walks a contour list and replaces each Bezier by points at even parameter steps, their number
 * taken from its length and the density. Measuring and writing share `Walk` and `PointCount`, so
 * the size from `CbGetContourSize` fits what `CbComputeContour` writes, given the same list and
 * density.
 */
#include "beautify/engine/contours/flatten.h"

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

// A curve 80 long at density 160 gets 80 * 20 / 160 = 10 points. Density 0 gives none instead of a
// division by zero.
uint16_t PointCount(const CbBezier& bezier, uint32_t density) {
  return density == 0 ? 0 : Saturate<uint16_t>(CalBezierLen(bezier) * 20.0 / density + 0.5);
}

// Calls `onMark` and `onBezier` in the order of the list. A Bezier cut by the list's end is left out.
template <typename OnMark, typename OnBezier>
void Walk(const uint16_t* list, uint32_t pairs, OnMark onMark, OnBezier onBezier) {
  const CbPoint* p = reinterpret_cast<const CbPoint*>(list);
  const CbPoint* end = p + pairs;
  while (p < end) {
    // Marks are looked for only where a curve could start; the four points of a curve are taken as
    // they are.
    if (IsMark(*p)) {
      onMark(*p++);
    } else if (end - p >= 4) {
      onBezier(CbBezier{{p[0], p[1], p[2], p[3]}});
      p += 4;
    } else {
      break;
    }
  }
}

}  // namespace

double CalBezierLen(const CbBezier& bezier) {
  // The length is that of five chords, so a bent curve measures slightly short.
  constexpr int kChords = 5;
  double sum = 0;
  Vector<double> last = {double(bezier[0].x), double(bezier[0].y)};
  for (int i = 1; i <= kChords; ++i) {
    Vector<double> next;
    GetXY(bezier, i / double(kChords), &next.x, &next.y);
    sum += length(next - last);
    last = next;
  }
  return sum;
}

int CalContourPoint(const CbBezier& bezier, uint32_t density, CbPoint* out, uint32_t* count) {
  const int n = PointCount(bezier, density);
  *count = static_cast<uint32_t>(n);
  if (n > 0) out[0] = bezier[0];
  for (int i = 1; i < n; ++i) {
    double x, y;
    // The parameter stops before 1: with n = 4 it takes 0.25, 0.5 and 0.75 after the start.
    GetXY(bezier, i / double(n), &x, &y);
    out[i] = toPoint(x + 0.5, y + 0.5);
  }
  return 0;
}

int CbGetContourSize(const uint16_t* list, uint32_t pairs, uint32_t density, uint32_t* bytes) {
  uint32_t points = 0;
  Walk(
      list, pairs, [&](CbPoint) { ++points; }, [&](const CbBezier& bezier) { points += PointCount(bezier, density); });
  *bytes = points * sizeof(CbPoint);
  return 0;
}

int CbComputeContour(const uint16_t* list, uint32_t pairs, uint32_t density, uint16_t* out, uint32_t* count) {
  CbPoint* next = reinterpret_cast<CbPoint*>(out);
  *count = 0;
  Walk(
      list, pairs,
      [&](CbPoint mark) {
        *next++ = mark;
        // A contour's end has y = 0 and counts; the list's end has 0xFFFF there and is written
        // uncounted.
        if (mark.y == 0) ++*count;
      },
      [&](const CbBezier& bezier) {
        uint32_t written;
        CalContourPoint(bezier, density, next, &written);
        next += written;
        *count += written;
      });
  return 0;
}
