#include "beautify/styles_chinese/brush_dot.h"

#include <algorithm>

#include "beautify/styles_chinese/brush_ends.h"

using namespace cb;

namespace {

CbRenderer ChooseShape(const DotShapes& shapes, const CbBezier& upper) {
  const Vector<double> way = between(upper[0], upper[3]);
  const double size = length(way);
  // Without a length every comparison fails, which leaves the last shape.
  const double down = way.y / size, right = way.x / size;
  if (down > 0) {
    if (right < 0) return down < kSine45 ? shapes.downLeftShallow : shapes.downLeftSteep;
    return down < shapes.steepRight ? shapes.downRightShallow : shapes.downRightSteep;
  }
  return right > 0 ? shapes.upRight : shapes.upLeft;
}

Vector<double> positivePart(Vector<double> v) { return {std::max(v.x, 0.0), std::max(v.y, 0.0)}; }

}  // namespace

namespace cb {

int drawDot(const DotShapes& shapes, CbSegment* segment, int penWidth, CbRendererOutput* out) {
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const RawEnds ends = spreadRawEnds(*segment, penWidth);
  chordBand(ends.first, ends.last, between(ends.first, ends.last), segment->widthPct[0] / 100.0,
            segment->widthPct[3] / 100.0, penDistance(penWidth), &upper, &lower);
  if (segment->location == kCbWhole) return ChooseShape(shapes, upper)(segment, penWidth, out);

  const CbBezier centre = dotBand(*out).centre;
  const int pieces = plainEnds(segment, out);
  if (segment->location == kCbFirst && !(lower[1] == lower[0]) && !(upper[0] == lower[0])) {
    roundStart(midpoint(lower[0], centre[0]), midpoint(upper[0], centre[0]), out);
  }
  if (segment->location == kCbLast && !(lower[2] == lower[3]) && !(upper[3] == lower[3])) {
    roundEnd(midpoint(upper[3], centre[3]), midpoint(lower[3], centre[3]), out);
  }
  return pieces;
}

DotBand dotBand(const CbRendererOutput& out) {
  DotBand band = {out.upperSide, out.lowerSide, {}};
  for (int i = 0; i < 4; ++i) band.centre[i] = midpoint(band.upper[i], band.lower[i]);
  return band;
}

void drawnInDotEnd(const DotBand& band, CbRendererOutput* out) {
  CbBezier& upper = out->upperSide;
  for (const int i : {2, 3}) {
    upper[i].x = toCoord(float(upper[i].x) + float(upper[1].x - upper[i].x) * 0.8f);
  }
  const Vector<double> along = positivePart(between(upper[2], upper[3]));
  const double size = length(along);
  if (size < kTiny) {
    out->endRun[0] = endLine(*out);
    return;
  }
  const Vector<double> step = along * distance(band.upper[0], band.centre[0]) / size;
  out->lowerSide[3] = band.centre[3];
  out->endRun[0] = {{upper[3], move(upper[3], step), move(band.upper[3], step), band.centre[3]}};
}

}  // namespace cb

int CalWangDianDownRightShallow(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  out->startRun[0] = startLine(*out);
  out->endRun[0] = endLine(*out);

  const double startReach = length(positivePart(between(band.centre[0], upper[0])));
  const Vector<double> back = between(upper[1], upper[0]);
  if (startReach >= kTiny && length(back) >= kTiny) {
    upper[0] = midpoint(upper[0], band.centre[0]);
    lower[0] = midpoint(lower[0], band.centre[0]);
    out->startRun[0] = {{lower[0], move(lower[0], back * startReach / length(back)),
                         move(upper[0], back * 0.5 * startReach / length(back)), upper[0]}};
  }

  const Vector<double> across = positivePart(between(band.centre[3], lower[3]));
  const double endReach = length(across);
  const Vector<double> on = between(upper[2], upper[3]);
  if (endReach < kTiny || length(on) < kTiny) return finish(segment, out, 1, 1);
  // The end swings out beyond the lower side and takes two thirds of it.
  const CbPoint belly = move(lower[1], across + across);
  const CbPoint inner = midpoint(lower[2], belly);
  out->endRun[0] = {{upper[3], move(band.centre[3], on * endReach / length(on)), lower[3], belly}};
  out->endRun[1] = {{belly, inner, midpoint(lower[1], inner), lower[1]}};
  lower[3] = lower[1];
  lower[2] = midpoint(lower[3], lower[0]);
  lower[1] = midpoint(lower[2], lower[0]);
  return finish(segment, out, 1, 2);
}

int CalWangDianDownRightSteep(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  upper[0] = lower[0];
  out->startRun[0] = startLine(*out);

  const double reach = distance(band.centre[3], upper[3]);
  const Vector<double> on = between(upper[2], upper[3]);
  if (reach < kTiny || length(on) < kTiny) {
    out->endRun[0] = endLine(*out);
  } else {
    upper[3] = midpoint(upper[3], upper[2]);
    lower[3] = midpoint(lower[3], lower[2]);
    const Vector<double> step = on * reach / length(on);
    out->endRun[0] = {{upper[3], move(band.upper[3], step), move(band.lower[3], step), lower[3]}};
  }
  return finish(segment, out, 1, 1);
}
