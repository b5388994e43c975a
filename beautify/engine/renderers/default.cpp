// The default renderers: a brush stroke whose ends follow its type, the plain stroke, and their dots.
#include "beautify/engine/renderers/brush_frame.h"
#include "beautify/engine/renderers/services.h"

using namespace cb;

namespace {

Cut cutAt(const CbBezier& curve, double t) { return {frontPiece(curve, 1 - t, t), backPiece(curve, 1 - t, t)}; }

// Starts of a stroke. A bevel shortens one side and leaves it towards the segment's end point on the centre line.
void BevelUpperStart(CbPoint start, double t, CbRendererOutput* out) {
  const Cut cut = cutAt(out->upperSide, t);
  out->startRun[0] = {{out->lowerSide[0], start, cut.front[2], cut.front[3]}};
  out->upperSide = cut.back;
}

void BevelLowerStart(CbPoint start, double t, CbRendererOutput* out) {
  const Cut cut = cutAt(out->lowerSide, t);
  out->startRun[0] = {{cut.front[3], cut.front[2], start, out->upperSide[0]}};
  out->lowerSide = cut.back;
}

void BevelUpperEnd(CbPoint end, double t, CbRendererOutput* out) {
  const Cut cut = cutAt(out->upperSide, t);
  out->endRun[0] = {{cut.back[0], cut.back[1], end, out->lowerSide[3]}};
  out->upperSide = cut.front;
}

void BevelLowerEnd(CbPoint end, double t, CbRendererOutput* out) {
  const Cut cut = cutAt(out->lowerSide, t);
  out->endRun[0] = {{out->upperSide[3], end, cut.back[1], cut.back[0]}};
  out->lowerSide = cut.front;
}

// Both sides run out into the segment's end point.
void PointedEnd(CbPoint end, double upperAt, double lowerAt, CbRendererOutput* out) {
  const Cut upper = cutAt(out->upperSide, upperAt), lower = cutAt(out->lowerSide, lowerAt);
  out->endRun[0] = {{upper.back[0], upper.back[1], midpoint(upper.back[1], end), end}};
  out->endRun[1] = {{end, midpoint(lower.back[1], end), lower.back[1], lower.back[0]}};
  out->upperSide = upper.front;
  out->lowerSide = lower.front;
}

void ShapeStart(const CbSegment& segment, double r, CbRendererOutput* out) {
  switch (segment.strokeType) {
    case kCbHeng:
    case kCbNa:
    case kCbTi:
      return BevelLowerStart(segment.ctrl[0], r, out);
    case kCbShu:
    case kCbPie:
    case kCbGou:
      return BevelUpperStart(segment.ctrl[0], r, out);
  }
}

// Returns the pieces of the end. On a whole stroke the start has shortened one side already: `rest` is what it left,
// and cuts of that side are measured on it.
int ShapeEnd(const CbSegment& segment, double r, CbRendererOutput* out) {
  const CbPoint end = segment.ctrl[3];
  const bool whole = segment.location == kCbWhole;
  const double rest = 1 - r;
  const double at = whole ? (rest - r) / rest : 1 - r;
  switch (segment.strokeType) {
    case kCbHeng:
      PointedEnd(end, 1 - r, whole ? (rest - 1.5 * r) / rest : 1 - r, out);
      return 2;
    case kCbNa:
    case kCbTi:
      BevelLowerEnd(end, at, out);
      return 1;
    case kCbGou:
      if (!whole) {
        if (hookTip(segment.ctrl, &out->upperSide, &out->lowerSide, &out->endRun[0])) {
          out->startRun[0] = startLine(*out);
        }
        return 1;
      }
      [[fallthrough]];
    case kCbShu:
    case kCbPie:
      BevelUpperEnd(end, at, out);
      return 1;
  }
  return 1;
}

}  // namespace

// A straight bar from the first raw point to the last.
int CalDefaultDian2(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const RawEnds ends = spreadRawEnds(*segment, penWidth);
  chordBand(ends.first, ends.last, between(ends.first, ends.last), segment->widthPct[0] / 100.0,
            segment->widthPct[3] / 100.0, penDistance(penWidth), &out->upperSide, &out->lowerSide);
  return plainEnds(segment, out);
}

int CalDefaultDian(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  constexpr double kBulge = 5;  // pixels, whatever the pen
  const int pieces = CalDefaultDian2(segment, penWidth, out);
  const CbBezier &upper = out->upperSide, &lower = out->lowerSide;
  const Vector<double> alongUpper = unit(between(upper[0], upper[3])) * kBulge;
  const Vector<double> alongLower = unit(between(lower[0], lower[3])) * kBulge;
  if (hasStart(*segment)) {
    out->startRun[0] = {{lower[0], move(lower[0], -alongLower), move(upper[0], -alongUpper), upper[0]}};
  }
  if (hasEnd(*segment)) {
    out->endRun[0] = {{upper[3], move(upper[3], alongUpper), move(lower[3], alongLower), lower[3]}};
  }
  return pieces;
}

int CalDefaultStyle2(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  if (segment->strokeType == kCbDian) return CalDefaultDian(segment, penWidth, out);
  laySides(*segment, penWidth, out);
  return plainEnds(segment, out);
}

int CalSmoothStyle(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  return CalDefaultStyle2(segment, penWidth, out);
}

int CalDefaultStyle(CbSegment* segment, int penWidth, CbRendererOutput* out) {
  const int pieces = CalDefaultStyle2(segment, penWidth, out);
  if (segment->strokeType == kCbDian) return pieces;
  const double r = endCut(2 * penDistance(penWidth), segment->chordLen);
  if (hasStart(*segment)) ShapeStart(*segment, r, out);
  const int endRuns = hasEnd(*segment) ? ShapeEnd(*segment, r, out) : 1;
  return finish(segment, out, 1, endRuns);
}
