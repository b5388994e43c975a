// Dots of the clerical hand. Each has one piece at either end.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_dot.h"
#include "beautify/styles_chinese/brush_ends.h"

using namespace cb;

namespace {

// The start takes the full width of the band, the end only the half between the upper edge and the
// centre line.
int Upward(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  roundStart(band.lower[0], band.upper[0], out);
  roundEnd(band.upper[3], band.centre[3], out);
  return finish(segment, out, 1, 1);
}

// The start fills the half of the band above the centre line, so the dot widens to its full width
// at the end.
int DownLeftShallow(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  roundStart(band.centre[0], band.upper[0], out);
  roundEnd(band.upper[3], band.lower[3], out);
  return finish(segment, out, 1, 1);
}

// Widens like DownLeftShallow, but from the half below the centre line.
int DownRightShallow(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  roundStart(band.lower[0], band.centre[0], out);
  roundEnd(band.upper[3], band.lower[3], out);
  return finish(segment, out, 1, 1);
}

// Steep dots begin narrow.
void NarrowStart(const DotBand& band, CbRendererOutput* out) {
  // Covers a quarter of the band: with the lower edge 8 from the centre line, the start reaches
  // from 4 to 0.
  roundStart(midpoint(band.lower[0], band.centre[0]), band.centre[0], out);
}

// Their end sweeps out sideways by multiples of `reach`. Returns the run from the swept side to the other one.
CbBezier SweptEnd(double reach, CbBezier* sweptSide, CbBezier* otherSide) {
  CbBezier &swept = *sweptSide, &other = *otherSide;
  // Both corners are taken before the sides move, since the lines below overwrite the points they
  // come from. With `reach` 10 and swept[2], swept[3] at x 80 and 100, the corner lies at 120,
  // swept[3] goes to 105 and swept[2] to 88.
  const CbPoint corner = move(swept[3], {2 * reach, 0}), otherCorner = midpoint(other[2], other[3]);
  swept[3] = move(midpoint(swept[2], swept[3]), {1.5 * reach, 0});
  swept[2] = move(swept[2], {0.8 * reach, 0});
  other[3] = midpoint(otherCorner, other[2]);
  return {{swept[3], corner, otherCorner, other[3]}};
}

int DownLeftSteep(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  const double half = distance(band.centre[3], band.lower[3]);
  // The negative reach sweeps to the left. SweptEnd runs from the swept side, here the lower one,
  // while an end run goes from upper to lower, hence the reversal.
  out->endRun[0] = half < kTiny ? endLine(*out) : reversed(SweptEnd(-half, &out->lowerSide, &out->upperSide));
  NarrowStart(band, out);
  return finish(segment, out, 1, 1);
}

int DownRightSteep(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  const double half = distance(band.centre[3], band.upper[3]);
  // The upper side is the swept one, so the run already has the right direction. Without width
  // there is nothing to scale the sweep by, and a straight line closes the end.
  out->endRun[0] = half < kTiny ? endLine(*out) : SweptEnd(half, &out->upperSide, &out->lowerSide);
  NarrowStart(band, out);
  return finish(segment, out, 1, 1);
}

}  // namespace

int CalLiShuDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  static constexpr DotShapes kShapes = {
      .downLeftShallow = DownLeftShallow,
      .downLeftSteep = DownLeftSteep,
      .upRight = Upward,
      .upLeft = Upward,
      .downRightShallow = DownRightShallow,
      .downRightSteep = DownRightSteep,
      .steepRight = 0.7072,  // just above that of 45 degrees, at which a tap falls
  };
  return drawDot(kShapes, segment, penWidth, out);
}
