#include "beautify/engine/points/resample.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/geometry/line_walk.h"
#include "beautify/engine/geometry/matrix.h"
#include "beautify/engine/points/writer.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

uint32_t g_forceLittleStroke = 0;

// Runs `resample` over each stroke and closes what it writes.
template <typename Point, typename Resample>
int ForEachStroke(Point* points, int n, CbPoint* out, uint16_t* outCount, Resample resample) {
  CbPointWriter writer(out);
  for (CbStroke s = NextStroke(points, n, 0); s && !writer.full(); s = NextStroke(points, n, s.next)) {
    resample(points + s.first, s.count, &writer);
    writer.add(kCbStrokeEnd);
  }
  *outCount = static_cast<uint16_t>(writer.count());
  return writer.full() ? kCbPointsFull : kCbOk;
}

void Copy(const CbPoint* stroke, int count, CbPointWriter* out) {
  for (int i = 0; i < count; ++i) out->add(stroke[i]);
}

int Extent(CbPoint a, CbPoint b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

// One piece of ink from anchor to end as points `spacing` apart, the end left out.
void AddPiece(CbPoint anchor, CbPoint control, CbPoint end, float spacing, CbPointWriter* out) {
  const float length = static_cast<float>(distance(anchor, control)) + static_cast<float>(distance(control, end));
  const float steps = length / spacing;
  if (!(steps > 1)) {
    out->add(anchor);
    out->add(control);
    return;
  }
  const int count = Saturate<int>(steps) + 1;
  for (int j = 0; j < count && !out->full(); ++j) {
    // The quadratic curve whose control point lies halfway from the anchor to `control`.
    const float t = static_cast<float>(j) / static_cast<float>(count), u = 1 - t, w = t * u, v = t * t;
    out->add(toPoint((u * anchor.x + w * control.x) + v * end.x, (u * anchor.y + w * control.y) + v * end.y));
  }
}

// A piece of ink ends where the points have moved away from its anchor by `threshold` in sum; the next one starts
// halfway to the following point.
void ResampleStrokeQuadratic(const CbPoint* stroke, int count, float threshold, float spacing, CbPointWriter* out) {
  if (count <= 2 || !(spacing > 0)) return Copy(stroke, count, out);
  const int last = count - 1;
  CbPoint anchor = stroke[0];
  uint16_t moved = 0;
  for (int i = 1; i < last; ++i) {
    moved += Extent(stroke[i], anchor);
    const bool ends = i == last - 1;
    if (!ends && moved < threshold) continue;
    const CbPoint end = ends ? stroke[last] : midpoint(stroke[i], stroke[i + 1]);
    AddPiece(anchor, stroke[i], end, spacing, out);
    anchor = end;
    moved = 0;
  }
  out->add(stroke[last]);
}

// Points on the straight way from `from` to `to`, `step` apart along its longer axis, while `to` is farther than that.
void FillStraight(CbPoint from, CbPoint to, int step, CbPointWriter* out) {
  const CbLineWalk line(from, to);
  for (int way = 0; way < line.length() - step && !out->full(); way += step) out->add(line.at(way));
}

// Points on a curve from `from` to `to`, which bends by the ink around it. `next` is the point after the gap or null.
void FillCurved(CbPoint from, CbPoint to, const CbPoint* next, bool first, CbPointWriter* out) {
  const int density = CbeGetPixelDensity();
  if (density == 0) return out->add(from);
  using Point = Vector<double>;
  const auto exact = [](CbPoint p) { return Point{double(p.x), double(p.y)}; };
  const CbPoint middle = midpoint(from, to);
  Point c1 = exact(from), c2 = exact(to);
  if (next) {
    const Point turn = between(midpoint(to, *next), middle);
    c1 = first ? exact(to) + turn * 0.2 : exact(from) + between(from, middle) * 0.6;
    c2 = first ? c1 : exact(to) + turn;
  } else if (!first) {
    c1 = c2 = exact(from) + between(from, middle) * 0.2;
  }
  const double steps = 2.0 * Extent(from, to) / density + 1.0;
  const Point curve[4] = {exact(from), c1, c2, exact(to)};
  out->addCurve(curve, 0, 1.0 / steps, static_cast<int>(steps));
}

CbPoint Shifted(CbPoint p, int dx, int dy) { return {toCoord(double(p.x) + dx), toCoord(double(p.y) + dy)}; }

// A fourth point for a stroke that came out with three: on from `p` towards the end of the ink.
CbPoint FourthPoint(CbPoint p, CbPoint inkEnd, int step) {
  constexpr int kNudge = 4;
  const int dx = p.x < inkEnd.x ? step : -step;
  if (p.y == inkEnd.y) return p.x == inkEnd.x ? Shifted(p, kNudge, kNudge) : Shifted(p, dx, 0);
  if (p.x == inkEnd.x) return Shifted(p, 0, p.y < inkEnd.y ? step : -step);
  if (p.y < inkEnd.y) return Shifted(p, dx, step);
  return Shifted(p, p.x < inkEnd.x ? kNudge : dx, -step);
}

}  // namespace

void InterpolateStrokeBezier(const CbPoint* stroke, int count, CbGaps gaps, CbPointWriter* out) {
  if (gaps.step == 0 || count < 1) return Copy(stroke, count, out);
  const int start = out->count();
  CbPoint kept = stroke[0];
  bool first = true;
  const CbPoint* next = count > 2 ? stroke + 2 : nullptr;
  for (int i = 1; i < count && !out->full(); ++i) {
    const CbPoint p = stroke[i];
    const int gap = Extent(p, kept);
    if (gap < gaps.drop) continue;
    if (gap > gaps.curved) {
      FillCurved(kept, p, next, first, out);
    } else if (gap > gaps.step && gap < gaps.curved) {
      FillStraight(kept, p, gaps.step, out);
    } else {
      out->add(kept);
    }
    kept = p;
    first = false;
    next = i + 2 < count ? stroke + i + 2 : nullptr;
  }
  out->add(kept);
  // Segmentation wants a stroke to have a direction and, past a dot, four points.
  const int written = out->count() - start;
  if (written == 1) out->add(Shifted(kept, gaps.step, gaps.step));
  if (written == 3) out->add(FourthPoint(kept, stroke[count - 1], gaps.step));
}

namespace {

int RoundUp(double value) { return Saturate<uint16_t>(std::ceil(value)); }

// The common size of strokes, in densities.
constexpr int kSize = 6;

// Scales points about a corner.
void Scale(CbPoint* points, int count, CbPoint corner, float factor) {
  CbMatrix M;
  IdentityMatrix(&M);
  MatrixDoScaleWithCenter(&M, corner.x, corner.y, factor, factor);
  ApplyMatrix(points, count * static_cast<int>(sizeof(CbPoint)), M);
}

int FillStrokesAtSize(CbPoint* points, int n, int density, CbGaps gaps, CbPoint* out, uint16_t* outCount) {
  return ForEachStroke(points, n, out, outCount, [=](CbPoint* stroke, int count, CbPointWriter* writer) {
    CbPoint min, max;
    CbeCalBoundingBox(stroke, count, &min.x, &min.y, &max.x, &max.y);
    const float size = static_cast<float>(Extent(min, max));
    const float factor = size >= 2 && density > 0 ? static_cast<float>(kSize * density) / size : 1;
    Scale(stroke, count, min, factor);
    const int start = writer->count();
    InterpolateStrokeBezier(stroke, count, gaps, writer);
    Scale(out + start, writer->count() - start, min, 1 / factor);
  });
}

}  // namespace

int CbePreProc_New(const CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount) {
  return ForEachStroke(points, n, out, outCount, [=](const CbPoint* stroke, int count, CbPointWriter* writer) {
    const int scale = CbStrokeDensity(stroke, count, density);
    ResampleStrokeQuadratic(stroke, count, 0.4f * scale, 0.8f * scale, writer);
  });
}

int FillStrokes(const CbPoint* points, int n, CbGaps gaps, CbPoint* out, uint16_t* outCount) {
  return ForEachStroke(points, n, out, outCount, [=](const CbPoint* stroke, int count, CbPointWriter* writer) {
    InterpolateStrokeBezier(stroke, count, gaps, writer);
  });
}

int CbePreProc4LittleStroke(const CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount) {
  const double size = kSize * density;
  const CbGaps gaps = {RoundUp(size / 40), RoundUp(size / 20), RoundUp(size * 0.25)};
  return FillStrokes(points, n, gaps, out, outCount);
}

int CbePreProc(CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount) {
  const int step = RoundUp(density / 10.0);
  return FillStrokesAtSize(points, n, density, {step, step, RoundUp(density * 0.5)}, out, outCount);
}

int CbePreProcForTTH(CbPoint* points, int n, int density, CbPoint* out, uint16_t* outCount) {
  const double size = kSize * density;
  const CbGaps gaps = {RoundUp(size / 13), RoundUp(2 * size / 13), RoundUp(3 * size / 13)};
  return FillStrokesAtSize(points, n, density, gaps, out, outCount);
}

uint32_t IsForceDealWithLittleStroke() { return g_forceLittleStroke; }

uint32_t SetForceDealWithLittleStrokeFlag(uint32_t value) { return g_forceLittleStroke = value != 0; }

int IsLittleStrokeWord(const CbPoint* points, int words) {
  if (g_forceLittleStroke) return 1;
  const CbBox box = ComputeBoundBox(points, words);
  const int limit = 2 * CbeGetPixelDensity();
  return box.maxX - box.minX < limit && box.maxY - box.minY < limit;
}
