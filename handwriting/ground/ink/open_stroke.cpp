/*
 * Gathers box, sums and count of a stroke point by point, then writes them into its record, and
 * adds up stroke sizes so that averages can be taken at the end.
 */
#include "handwriting/ground/ink/open_stroke.h"

#include <algorithm>

namespace {

uint16_t Unit(int64_t value) { return static_cast<uint16_t>(value); }

// `none` stands in when nothing was counted, which also avoids a division by zero.
uint16_t Average(int32_t sum, uint16_t count, uint16_t none) { return count ? Unit(sum / count) : none; }

}  // namespace

void HcrOpenStroke::add(int x, int y) {
  x0 = std::min(x0, x);
  x1 = std::max(x1, x);
  y0 = std::min(y0, y);
  y1 = std::max(y1, y);
  sumX += x;
  sumY += y;
  ++count;
}

void HcrOpenStroke::close(const uint16_t* lastPoint, HcrStrokeInfo* stroke) const {
  stroke->x0 = Unit(x0);
  stroke->x1 = Unit(x1);
  stroke->y0 = Unit(y0);
  stroke->y1 = Unit(y1);
  // Both ends belong to the box, hence the 1: x from 10 to 14 gives a width of 5 and a middle of
  // 12.
  stroke->h = Unit(y1 + 1 - y0);
  stroke->w = Unit(x1 + 1 - x0);
  stroke->cx = Unit((x0 + x1) / 2);
  stroke->cy = Unit((y0 + y1) / 2);
  stroke->meanX = Unit(sumX / count);
  stroke->meanY = Unit(sumY / count);
  stroke->pointCount = Unit(count);
  stroke->lastX = lastPoint[0];
  stroke->lastY = lastPoint[1];
  stroke->kind = kStrokeKindScanned;
}

void hcrAddStrokeSizes(HcrStrokeStats* stats, uint16_t width, uint16_t height, int index, int gap) {
  stats->maxW = std::max(stats->maxW, width);
  stats->maxH = std::max(stats->maxH, height);
  // A stroke as wide as it is tall enters neither sum, only the maxima.
  if (height > width) {
    stats->sumTallH += height;
    ++stats->tallCount;
  } else if (width > height) {
    stats->sumWideW += width;
    ++stats->wideCount;
  }
  // The first two strokes may well belong to one character; their gap would say nothing.
  if (index >= 2 && gap > 1) {
    stats->sumGap += gap;
    ++stats->gapCount;
  }
}

// The sums stay as they are, so more strokes can be added and the averages taken again. Without
// tall or wide strokes the largest size serves instead.
void hcrAverageStrokeSizes(HcrStrokeStats* stats) {
  stats->avgGap = Average(stats->sumGap, stats->gapCount, 2);
  stats->avgTallH = Average(stats->sumTallH, stats->tallCount, stats->maxH);
  stats->avgWideW = Average(stats->sumWideW, stats->wideCount, stats->maxW);
}
