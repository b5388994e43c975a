#include "beautify/styles_korean/korean_frame.h"

#include <algorithm>

#include "beautify/engine/renderers/styles.h"

using namespace cb;

namespace {

uint16_t Mirrored(int centre, int p, uint16_t border) { return 2 * centre > p ? toCoord(2 * centre - p) : border; }

bool BeyondCorner(CbPoint start, CbPoint next, double pen) {
  const Vector<double> direction = unit(between(start, next));
  return start.x - direction.x * pen < 1 && start.y - direction.y * pen < 1;
}

}  // namespace

CbPoint cb::step(CbPoint from, Vector<double> direction, double pen, PenStep by) {
  const Vector<double> on = direction * pen, aside = {-on.y, on.x};
  return toPoint(from.x + by.on * on.x + by.aside * aside.x, from.y + by.on * on.y + by.aside * aside.y);
}

CbPoint cb::mirrored(CbPoint centre, CbPoint p, uint16_t border) {
  return {Mirrored(centre.x, p.x, border), Mirrored(centre.y, p.y, border)};
}

CbBezier cb::inThirds(CbPoint from, Vector<double> way) {
  const Vector<double> third = way / 3;
  return {{from, move(from, third), move(from, third + third), move(from, way)}};
}

void cb::bulgedStart(Vector<double> offLower, Vector<double> offUpper, CbRendererOutput* out) {
  const CbPoint lower = out->lowerSide[0], upper = out->upperSide[0];
  out->startRun[0] = {{lower, move(lower, offLower), move(upper, offUpper), upper}};
}

void cb::bulgedEnd(Vector<double> offUpper, Vector<double> offLower, CbRendererOutput* out) {
  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3];
  out->endRun[0] = {{upper, move(upper, offUpper), move(lower, offLower), lower}};
}

void cb::centredStart(CbPoint centreStart, CbRendererOutput* out) {
  const CbPoint lower = out->lowerSide[0], upper = out->upperSide[0];
  out->startRun[0] = {{lower, midpointUp(lower, centreStart), midpointUp(upper, centreStart), upper}};
}

void cb::centredEnd(CbPoint centreEnd, CbRendererOutput* out) {
  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3];
  out->endRun[0] = {{upper, midpointUp(upper, centreEnd), midpointUp(lower, centreEnd), lower}};
}

bool cb::hasStartLegs(const CbRendererOutput& out) {
  return !(out.upperSide[0] == out.upperSide[1]) && !(out.lowerSide[0] == out.lowerSide[1]);
}

bool cb::hasEndLegs(const CbRendererOutput& out) {
  return !(out.upperSide[2] == out.upperSide[3]) && !(out.lowerSide[2] == out.lowerSide[3]);
}

int cb::cappedStart(const Cap& cap, CbPoint centreStart, double pen, CbRendererOutput* out) {
  if (!hasStartLegs(*out)) {
    centredStart(centreStart, out);
    return 1;
  }
  const CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> onUpper = unit(between(upper[0], upper[1])), onLower = unit(between(lower[0], lower[1]));
  const auto besideLower = [&](int i) { return step(lower[0], onLower, pen, cap.lower[i]); };
  const auto besideUpper = [&](int i) { return step(upper[0], onUpper, pen, cap.upper[i]); };
  const CbBezier back = {{lower[0], besideLower(0), besideLower(1), besideLower(2)}};
  const CbBezier forward = {{besideUpper(0), besideUpper(1), besideUpper(2), upper[0]}};
  out->startRun[0] = back;
  out->startRun[1] = {
      {back[3], mirrored(back[3], back[2], cap.border), mirrored(forward[0], forward[1], cap.border), forward[0]}};
  out->startRun[2] = forward;
  return 3;
}

bool cb::startsInCorner(const CbRendererOutput& out, double pen) {
  return BeyondCorner(out.lowerSide[0], out.lowerSide[1], pen) || BeyondCorner(out.upperSide[0], out.upperSide[1], pen);
}

int cb::shortCappedStart(CbPoint centreStart, double pen, CbRendererOutput* out) {
  if (!hasStartLegs(*out) || !startsInCorner(*out, pen)) return cappedStart(kShortCap, centreStart, pen, out);
  centredStart(centreStart, out);
  return 1;
}

CbPoint cb::meanPoint(const CbBezier& c) {
  return toPoint((c[0].x + c[1].x + c[2].x + c[3].x + 2) / 4, (c[0].y + c[1].y + c[2].y + c[3].y + 2) / 4);
}

void cb::pebble(CbPoint start, CbPoint end, CbBezier upper, CbBezier lower, int lowerShare, CbRendererOutput* out) {
  const CbPoint upperStart = midpoint(upper[0], upper[1]), middle = midpoint(lower[1], lower[2]);
  const CbPoint lowerStart = move(middle, between(middle, start) / 5);
  // The way from `from` to `to` once `to` has gone a share of its way to the end, in whole pixels.
  const auto way = [&](CbPoint from, CbPoint to, int share) {
    return Vector<double>{double(to.x - from.x + (end.x - to.x) / share),
                          double(to.y - from.y + (end.y - to.y) / share)};
  };
  const Vector<double> along = way(middle, lower[3], lowerShare);
  out->startRun[0] = {{lowerStart, start, upper[0], upperStart}};
  out->upperSide = inThirds(upperStart, way(upperStart, upper[3], 3));
  out->lowerSide = {{lowerStart, middle, move(lowerStart, along * 0.5), move(lowerStart, along)}};
  bulgedEnd(between(start, end) / 3, out);
}

int CalKoreanDotContour(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const auto [x, y] = meanPoint(segment->ctrl);
  const int half = toCoord(penDistance(penWidth));
  const int left = std::max(x - half, 0), top = std::max(y - half, 0), right = x + half, bottom = y + half;
  const auto at = [](int x, int y) { return toPoint(x, y); };
  // Each side bulges by a pixel.
  out->startRun[0] = {{at(left, top), at(left + 1, top - 1), at(right - 1, top - 1), at(right, top)}};
  out->upperSide = {{at(right, top), at(right + 1, top + 1), at(right + 1, bottom - 1), at(right, bottom)}};
  out->endRun[0] = {{at(right, bottom), at(right - 1, bottom + 1), at(left + 1, bottom + 1), at(left, bottom)}};
  out->lowerSide = {{at(left, top), at(left - 1, top + 1), at(left - 1, bottom - 1), at(left, bottom)}};
  return finish(segment, out, 1, 1);
}
