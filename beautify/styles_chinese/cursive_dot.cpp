// Dots of the Cursive hand. Those that fall to the right are the dots of the Wang hand.
#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_chinese/brush_dot.h"
#include "beautify/styles_chinese/cursive_ends.h"

using namespace cb;

namespace {

int DownLeftShallow(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const CbPoint corner = band.lower[0];
  const Vector<double> across = between(band.centre[0], corner), back = between(lower[1], corner);
  int startRuns = 1;
  if (length(across) < kTiny || length(back) < kTiny) {
    out->startRun[0] = startLine(*out);
  } else {
    const Vector<double> step = back * length(across) / length(back);
    upper[0] = midpoint(upper[1], upper[0]);
    lower[0] = midpoint(lower[1], midpoint(lower[1], corner));
    const CbPoint middle = midpoint(lower[0], corner);
    const CbPoint joint = move(middle, across * 0.5);
    out->startRun[0] = {{lower[0], midpoint(middle, lower[0]), middle, joint}};
    out->startRun[1] = {{joint, move(corner, step), move(band.upper[0], step), upper[0]}};
    startRuns = 2;
  }
  upper[3] = lower[3];
  out->endRun[0] = endLine(*out);
  return finish(segment, out, startRuns, 1);
}

int DownLeftSteep(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  out->lowerSide[0] = out->upperSide[0];
  out->startRun[0] = startLine(*out);
  drawnInDotEnd(band, out);
  return finish(segment, out, 1, 1);
}

int UpRight(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const double share = ratio(2 * penDistance(penWidth), segment->chordLen);
  return lobedStroke(segment, dotBand(*out).centre[0], share > 0 && share < 1 ? share : 0.5, out);
}

// The lower side swings out to the right at its start, and up at its end.
int UpLeft(CbSegment* segment, int, CbRendererOutput* out) {
  const DotBand band = dotBand(*out);
  CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const double endHalf = distance(band.centre[3], lower[3]), startHalf = distance(band.centre[0], upper[0]);
  lower[3] = move(lower[3], {0.7 * endHalf, -endHalf});
  lower[0] = move(lower[0], {1.5 * endHalf, endHalf});
  upper[3] = lower[3];
  upper[2] = band.centre[3];
  out->startRun[0] = {
      {lower[0], move(band.lower[0], {0, 2 * startHalf}), move(band.centre[0], {0, startHalf}), upper[0]}};
  out->endRun[0] = endLine(*out);
  return finish(segment, out, 1, 1);
}

}  // namespace

int CalCursiveDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  static constexpr DotShapes kShapes = {DownLeftShallow, DownLeftSteep, UpRight, UpLeft};
  if (!isMain(*segment)) return CalDefaultDian(segment, penWidth, out);
  return drawDot(kShapes, segment, penWidth, out);
}
