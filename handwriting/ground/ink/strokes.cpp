/*
 * Cuts ink into strokes in one pass: points gather in an open stroke, and each end pair closes it
 * into its record, feeds the statistics and opens the next record.
 */
#include "handwriting/ground/ink/strokes.h"

#include <algorithm>

#include "handwriting/ground/ink/open_stroke.h"

namespace {

void OpenRecord(HcrStrokeInfo* stroke, const HcrInkSet& ink, int at, InkScan scan) {
  (scan == InkScan::kPage ? stroke->pageFirstPoint : stroke->lineFirstPoint) = static_cast<uint16_t>(at);
  stroke->flag = 0;
  // Behind the last stroke there may be no point to read; the record then tells only where the ink
  // ends.
  if (at >= ink.pointCount) return;
  stroke->firstX = ink.points[2 * at];
  stroke->firstY = ink.points[2 * at + 1];
}

}  // namespace

void hcrClearStrokeStats(HcrStrokeStats* stats) {
  *stats = {};
  stats->vGapAvg = 32767;
}

int16_t hcrScanStrokeBoxes(HcrInkSet* ink, HcrStrokeStats* stats, int16_t capacity, InkScan scan) {
  // A scan that fails leaves this 0, though the statistics already hold the strokes closed before.
  ink->strokeCount = 0;
  OpenRecord(ink->strokes, *ink, 0, scan);
  HcrOpenStroke open;
  int closed = 0;
  for (int i = 0; i < ink->pointCount; ++i) {
    const uint16_t* point = ink->points + 2 * i;
    if (point[0] != 0xFFFF) {
      open.add(point[0], point[1]);
      continue;
    }
    if (closed >= capacity) return kHcrTooManyStrokes;
    if (open.count == 0) return kHcrEmptyStroke;
    HcrStrokeInfo* stroke = ink->strokes + closed;
    open.close(point - 2, stroke);
    // The gap needs the right edge of the earlier strokes, so the edge moves only afterwards.
    hcrAddStrokeSizes(stats, stroke->w, stroke->h, closed, stroke->x0 - stats->rightEdge);
    stats->rightEdge = std::max(stats->rightEdge, stroke->x1);
    open = {};
    // One record must remain for the end: a capacity of 3 takes 2 strokes.
    if (++closed >= capacity) return kHcrTooManyStrokes;
    OpenRecord(ink->strokes + closed, *ink, i + 1, scan);
  }
  ink->strokeCount = static_cast<uint16_t>(closed);
  hcrAverageStrokeSizes(stats);
  return 0;
}
