// Dots of the Wang hand.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_dot.h"
#include "beautify/styles_chinese/brush_ends.h"

using namespace cb;

namespace {

int DownLeftShallow(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> back = between(lower[1], lower[0]);
  const double size = length(back);
  if (size < kTiny) {
    out->startRun[0] = startLine(*out);
  } else {
    // Negative, so the lower corner goes up and to the left by equal amounts. A `size` of 20 gives
    // about 7 each way, which is 10 along the diagonal.
    const double rise = size * -kSine45 * 0.5;
    lower[0] = move(lower[0], {rise, rise});
    out->startRun[0] = {{lower[0], move(band.centre[0], back * 0.5), move(upper[0], back * 0.5), upper[0]}};
  }
  // Both sides now end in one point. The end line has to be taken after this, as it is drawn from
  // the sides in `out`.
  upper[3] = lower[3];
  out->endRun[0] = endLine(*out);
  return finish(segment, out, 1, 1);
}

int DownLeftSteep(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  const CbPoint centre = band.centre[0];
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double reach = distance(centre, upper[0]);
  const Vector<double> back = between(upper[1], upper[0]);
  int startRuns = 1;
  // `reach` scales the peak, and length(back) is divided by below, so neither may vanish.
  if (reach < kTiny || length(back) < kTiny) {
    out->startRun[0] = startLine(*out);
  } else {
    lower[0] = midpoint(lower[0], centre);
    const CbPoint joint = midpoint(upper[1], centre);
    // lower[0] has been halved already: from 8 off the centre line it went to 4, and the peak
    // starts from 2. It then reaches back by one half-width, however long the handle is.
    const CbPoint peak = move(midpoint(lower[0], centre), back * reach / length(back));
    out->startRun[0] = {{lower[0], peak, centre, joint}};
    out->startRun[1] = straight(joint, upper[0]);
    startRuns = 2;
  }
  drawnInDotEnd(band, out);
  return finish(segment, out, startRuns, 1);
}

int UpRight(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> outward = between(band.centre[0], upper[0]);
  if (length(outward) < kTiny || upper[0] == upper[1]) {
    out->startRun[0] = startLine(*out);
  } else {
    // The upper corner moves out to twice the half-width; its handle follows by half as much, so
    // that the side slopes back gradually.
    upper[1] = move(upper[1], outward * 0.5);
    roundStart(lower[0], move(upper[0], outward), out);
  }
  // The end covers a quarter of the width, above the centre line.
  roundEnd(midpoint(upper[3], band.centre[3]), band.centre[3], out);
  return finish(segment, out, 1, 1);
}

int UpLeft(CbSegment* segment, int, CbRendererOutput* out) {
  const CbPoint lowerCorner = out->lowerSide[0], upperCorner = out->upperSide[0];
  if (lowerCorner == upperCorner) {
    out->startRun[0] = startLine(*out);
  } else {
    roundStart(lowerCorner, upperCorner, out);
  }
  closedEnd(out);
  return finish(segment, out, 1, 1);
}

}  // namespace

int CalWangDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  // Filled by position, so the order must match the declaration. Fields left out keep their
  // defaults.
  static constexpr DotShapes kShapes = {DownLeftShallow, DownLeftSteep, UpRight, UpLeft};
  if (!isMain(*segment)) return CalDefaultDian(segment, penWidth, out);
  return drawDot(kShapes, segment, penWidth, out);
}
