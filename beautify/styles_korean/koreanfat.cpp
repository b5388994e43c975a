// The KoreanFat hand: fat strokes that swell behind a rounded start and bulge past a rounded end.
//
// All strokes but the dot share one outline; what differs is how much of the stroke's width at its start each point
// moves by.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_korean/korean_frame.h"

using namespace cb;

namespace {

constexpr double kNone = std::numeric_limits<double>::infinity();

// One part of the start's width in so many, how far ...
struct Swell {
  double startLower, startUpper;  // the start bulges backwards at the end of each side
  double endUpper, endLower;      // the end bulges forwards
  double inner1, inner2;          // the inner points of the sides move, once a start is behind them
  double corner;                  // the end corners of a whole stroke move
};
constexpr Swell kHeng = {3, 1, 2, 2, -3, kNone, 4};
constexpr Swell kOther = {1, 3, 3, 1, 4, 5, kNone};
constexpr Swell kHu = {1, 3, 3, 1, kNone, kNone, kNone};

// The points of a side move by its direction with x and y exchanged: away from the other side or towards it, depending
// on where the stroke leads.
void SwellSide(const Swell& swell, double width, bool whole, CbBezier* side) {
  const Vector<double> on = unit(between((*side)[0], (*side)[3])), aside = {on.y, on.x};
  const auto shift = [&](int i, double parts) { (*side)[i] = move((*side)[i], aside * (width / parts)); };
  shift(1, swell.inner1);
  shift(2, swell.inner2);
  if (whole) shift(3, swell.corner);
}

// Cuts a pen off both ends of the sides that lie in the record, and shapes what is left.
int DrawFat(const Swell& swell, const SideFrame& frame, CbSegment* segment, CbRendererOutput* out) {
  const CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double cut = endCut(frame.pen, frame.length);
  cutStarts(cut, out);
  const Vector<double> across = between(upper[0], lower[0]);
  const double width = length(across);
  out->startRun[0] = startLine(*out);
  if (hasStart(*segment)) {
    const Vector<double> e = unit(across), back = {-e.y, e.x};
    bulgedStart(back * (width / swell.startLower), back * (width / swell.startUpper), out);
  }
  cutEnds(cut / (1 - cut), out);
  if (hasStart(*segment)) {
    const bool whole = segment->location == kCbWhole;
    SwellSide(swell, width, whole, &out->upperSide);
    SwellSide(swell, -width, whole, &out->lowerSide);
  }
  out->endRun[0] = endLine(*out);
  if (hasEnd(*segment)) {
    const Vector<double> f = unit(between(upper[3], lower[3])), forward = {f.y, -f.x};
    bulgedEnd(forward * (width / swell.endUpper), forward * (width / swell.endLower), out);
  }
  return finish(segment, out, 1, 1);
}

}  // namespace

int CalKoreanFatHeng(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType != kCbHeng) return -1;
  const SideFrame frame = laySides(*segment, penWidth, out);
  if (frame.length != 0 && frame.length >= 3.75 * frame.pen) return DrawFat(kHeng, frame, segment, out);
  pebble(frame.centre[0], frame.centre[3], frame.upper, frame.lower, 2, out);
  return finish(segment, out, 1, 1);
}

int CalKoreanFatShu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return DrawFat(kOther, laySides(*segment, penWidth, out), segment, out);
}

int CalKoreanFatPie(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalKoreanFatShu(segment, penWidth, out);
}

int CalKoreanFatNa(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalKoreanFatShu(segment, penWidth, out);
}

int CalKoreanFatTi(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalKoreanFatShu(segment, penWidth, out);
}

int CalKoreanFatHu(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return DrawFat(kHu, laySides(*segment, penWidth, out), segment, out);
}

int CalKoreanFatDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  // A ball would tear a piece from its stroke, and a stroke that is longer than a ball from its neighbours.
  const double pen = penDistance(penWidth);
  const bool isBall = segment->location == kCbWhole && distance(segment->ctrl[0], segment->ctrl[3]) <= 3 * pen;
  if (!isBall) return CalKoreanFatHu(segment, penWidth, out);
  const CbPoint centre = meanPoint(segment->ctrl);
  const auto at = [&](double x, double y) { return toPoint(centre.x + x * pen, centre.y + y * pen); };
  // The inner points of the left side lie crosswise, which gives it a blunt point.
  out->startRun[0] = {{at(-1, 1), at(-1.5, -0.5), at(-1.5, 0.5), at(-1, -1)}};
  out->upperSide = {{at(-1, -1), at(-0.5, -1.5), at(0.5, -1.5), at(1, -1)}};
  out->endRun[0] = {{at(1, -1), at(1.5, -0.5), at(1.5, 0.5), at(1, 1)}};
  out->lowerSide = {{at(-1, 1), at(-0.5, 1.5), at(0.5, 1.5), at(1, 1)}};
  return finish(segment, out, 1, 1);
}
