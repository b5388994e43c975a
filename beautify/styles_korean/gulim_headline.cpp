// Two hands of even strokes, one renderer for all strokes of each: Gulim ends them round, Headline square.
#include <cmath>

#include "beautify/engine/renderers/styles.h"
#include "beautify/styles_korean/korean_frame.h"

using namespace cb;

namespace {

// Rounded ends that lean towards the ends of the centre curve.
void BluntStart(CbPoint centreStart, CbRendererOutput* out) {
  const CbPoint lower = out->lowerSide[0], upper = out->upperSide[0];
  out->startRun[0] = {{lower, midpoint(centreStart, lower), midpoint(centreStart, upper), upper}};
}

void BluntEnd(CbPoint centreEnd, CbRendererOutput* out) {
  const CbPoint upper = out->upperSide[3], lower = out->lowerSide[3];
  out->endRun[0] = {{upper, midpoint(upper, centreEnd), midpoint(lower, centreEnd), lower}};
}

}  // namespace

int CalKoreanGulim(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (std::abs(segment->chordLen) < kTiny) return CalKoreanDotContour(segment, penWidth, out);
  const double pen = penDistance(penWidth);
  if (segment->strokeType == kCbDian || segment->chordLen < 4 * pen) return drawCapsule(segment, pen, out);

  const SideFrame frame = laySides(*segment, penWidth, out);
  const CbPoint start = frame.centre[0], end = frame.centre[3];
  const double cut = pen / frame.length;
  const int pieces = plainEnds(segment, out);
  switch (segment->location) {
    case kCbWhole:
      cutStarts(cut, out);
      BluntStart(start, out);
      cutEnds(cut / (1 - cut), out);
      BluntEnd(end, out);
      break;
    case kCbFirst:
      // The upper side begins later, the lower one ends earlier.
      out->upperSide = withoutStart(frame.upper, cut);
      out->lowerSide = withoutEnd(frame.lower, cut);
      BluntStart(start, out);
      out->endRun[0] = endLine(*out);
      break;
    case kCbLast:
      cutEnds(cut, out);
      BluntEnd(end, out);
      break;
  }
  return pieces;
}

int CalKoreanHeadline(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->location == kCbWhole && segment->pointCount == 1) return CalKoreanDotContour(segment, penWidth, out);
  const double pen = penDistance(penWidth), length = segment->chordLen;
  if (segment->strokeType == kCbDian || length == 0 || length < 2 * pen) {
    shortBand(*segment, segment->ctrl[0], segment->ctrl[3], pen, &out->upperSide, &out->lowerSide);
  } else {
    laySides(*segment, penWidth, out);
  }
  return plainEnds(segment, out);
}
