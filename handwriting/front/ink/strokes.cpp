#include "handwriting/front/ink/strokes.h"

#include <algorithm>

namespace {

// What is gathered of a stroke until its end is met.
struct OpenStroke {
  uint16_t x0 = 0xFFFF, x1 = 0, y0 = 0xFFFF, y1 = 0;
  uint32_t sumX = 0, sumY = 0;
  uint16_t count = 0;

  void add(uint16_t x, uint16_t y) {
    x0 = std::min(x0, x);
    x1 = std::max(x1, x);
    y0 = std::min(y0, y);
    y1 = std::max(y1, y);
    sumX += x;
    sumY += y;
    ++count;
  }
};

void OpenRecord(HcrStrokeInfo* stroke, const HcrInkSet& ink, int at, InkScan scan) {
  (scan == InkScan::kPage ? stroke->pageFirstPoint : stroke->lineFirstPoint) = static_cast<uint16_t>(at);
  stroke->flag = 0;
  if (at >= ink.pointCount) return;
  stroke->firstX = ink.points[2 * at];
  stroke->firstY = ink.points[2 * at + 1];
}

void CloseRecord(HcrStrokeInfo* stroke, const OpenStroke& open, const uint16_t* lastPoint) {
  stroke->x0 = open.x0;
  stroke->x1 = open.x1;
  stroke->y0 = open.y0;
  stroke->y1 = open.y1;
  stroke->h = static_cast<uint16_t>(open.y1 + 1 - open.y0);
  stroke->w = static_cast<uint16_t>(open.x1 + 1 - open.x0);
  stroke->cx = static_cast<uint16_t>((open.x0 + open.x1) / 2);
  stroke->cy = static_cast<uint16_t>((open.y0 + open.y1) / 2);
  stroke->meanX = static_cast<uint16_t>(open.sumX / open.count);
  stroke->meanY = static_cast<uint16_t>(open.sumY / open.count);
  stroke->pointCount = open.count;
  stroke->lastX = lastPoint[0];
  stroke->lastY = lastPoint[1];
  stroke->kind = kStrokeKindScanned;
}

void AddToStats(HcrStrokeStats* stats, const HcrStrokeInfo& stroke, int index) {
  stats->maxW = std::max(stats->maxW, stroke.w);
  stats->maxH = std::max(stats->maxH, stroke.h);
  if (stroke.h > stroke.w) {
    stats->sumTallH += stroke.h;
    ++stats->tallCount;
  } else if (stroke.w > stroke.h) {
    stats->sumWideW += stroke.w;
    ++stats->wideCount;
  }
  // The first two strokes may well belong to one character; their gap would say nothing.
  const int gap = stroke.x0 - stats->rightEdge;
  if (index >= 2 && gap > 1) {
    stats->sumGap += gap;
    ++stats->gapCount;
  }
  stats->rightEdge = std::max(stats->rightEdge, stroke.x1);
}

uint16_t Average(int32_t sum, uint16_t count, uint16_t none) {
  return count ? static_cast<uint16_t>(sum / count) : none;
}

}  // namespace

void hcrClearStrokeStats(HcrStrokeStats* stats) {
  *stats = {};
  stats->vGapAvg = 32767;
}

int16_t hcrScanStrokeBoxes(HcrInkSet* ink, HcrStrokeStats* stats, int16_t capacity, InkScan scan) {
  ink->strokeCount = 0;
  OpenRecord(ink->strokes, *ink, 0, scan);
  OpenStroke open;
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
    CloseRecord(stroke, open, point - 2);
    AddToStats(stats, *stroke, closed);
    open = {};
    if (++closed >= capacity) return kHcrTooManyStrokes;
    OpenRecord(ink->strokes + closed, *ink, i + 1, scan);
  }
  ink->strokeCount = static_cast<uint16_t>(closed);
  stats->avgGap = Average(stats->sumGap, stats->gapCount, 2);
  stats->avgTallH = Average(stats->sumTallH, stats->tallCount, stats->maxH);
  stats->avgWideW = Average(stats->sumWideW, stats->wideCount, stats->maxW);
  return 0;
}
