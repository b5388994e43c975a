/*
 * Looks up a segment's renderer by style and stroke type, runs it on a fresh record, and joins the
 * record's pieces into one loop.
 */
#include "beautify/engine/renderers/dispatch.h"

#include <algorithm>

#include "beautify/engine/renderers/services.h"

int CalContour(CbSegment* segment, int penWidth, CbBezier* outline, uint16_t* bezierCount, uint16_t style) {
  CbRenderer renderer = CalDefaultStyle;
  // The first matching row wins; without one the default stays.
  for (const CbStyleDispatchEntry& row : CbStyleRows()) {
    if (row.style != style || row.strokeType != segment->strokeType) continue;
    renderer = row.renderer;
    break;
  }
  return DrawOutline(renderer, segment, penWidth, outline, bezierCount);
}

int DrawOutline(CbRenderer renderer, CbSegment* segment, int penWidth, CbBezier* outline, uint16_t* bezierCount) {
  CbRendererOutput out = {};
  // The result goes unused: even after `kNoOutline` both sides are copied, giving a count of 2.
  renderer(segment, penWidth, &out);
  if (out.startRunCount > kCbMaxRun || out.endRunCount > kCbMaxRun) return 1;
  // Both sides run from start to end, so the lower one is reversed to close the loop.
  CbBezier* next = std::copy_n(out.startRun, out.startRunCount, outline);
  *next++ = out.upperSide;
  next = std::copy_n(out.endRun, out.endRunCount, next);
  *next++ = cb::reversed(out.lowerSide);
  *bezierCount = static_cast<uint16_t>(next - outline);
  return 0;
}
