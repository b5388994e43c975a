// A round hand: plain strokes with square ends, dots like slanted teardrops.
#include "beautify/engine/renderers/latin.h"
#include "beautify/engine/renderers/services.h"

using namespace cb;

int CalRoundHandLine(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (hasNoLength(segment, out)) return kNoOutline;
  laySides(*segment, penWidth, out);
  return plainEnds(segment, out);
}

// A closed spline through four points: the tangent at each is parallel to the line between its neighbours.
int CalRoundHandDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->location != kCbWhole) return CalDefaultDian(segment, penWidth, out);
  constexpr double kDiagonal = 0.7071;
  using Point = Vector<double>;
  const double r = dotReach(penWidth);
  const CbPoint middle = midpoint(segment->ctrl[0], segment->ctrl[3]);
  const Point c = {double(middle.x), double(middle.y)};
  const Point corner[4] = {
      c + Point{kDiagonal, -kDiagonal} * (3 * r),
      c + Point{kDiagonal, kDiagonal} * (1.5 * r),
      c + Point{-kDiagonal, kDiagonal} * (2.5 * r),
      c + Point{-0.9659, -0.2588} * (1.2 * r),
  };
  Point mid[4];  // of the edge from each corner to the next
  for (int i = 0; i < 4; ++i) mid[i] = (corner[i] + corner[(i + 1) % 4]) / 2;
  const auto edge = [&](int i) {
    const int before = (i + 3) % 4, next = (i + 1) % 4;
    const Point a = corner[i] + (mid[i] - mid[before]) * 0.6, b = corner[next] + (mid[i] - mid[next]) * 0.6;
    return CbBezier{{toPoint(corner[i].x, corner[i].y), toPoint(a.x, a.y), toPoint(b.x, b.y),
                     toPoint(corner[next].x, corner[next].y)}};
  };
  out->startRun[0] = edge(0);
  out->upperSide = edge(1);
  out->endRun[0] = edge(2);
  out->lowerSide = reversed(edge(3));
  return finish(segment, out, 1, 1);
}

int CalRoundHandArcC(CbSegment*, int, CbRendererOutput*) { return 0; }
int CalRoundHandArcS(CbSegment*, int, CbRendererOutput*) { return 0; }
