/*
 * Splits a line's prepared points into strokes, measures them and gathers the figures of its usual
 * stroke. ScanStrokes describes a stroke, trims its box and adds it to the sums before it goes on,
 * so that a stroke can be compared with the one before it; the averages follow at the end.
 * ClassifyStrokes measures against these averages and has to run after ScanStrokes.
 */
#include "handwriting/segment/grouping/stroke_scan.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/directions.h"
#include "handwriting/ground/ink/open_stroke.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/grouping/groups.h"

namespace {

// What is gathered over the strokes of a line.
struct Sums {
  int strokes = 0, points = 0;
  int tops = 0, bottoms = 0;
  int stepsX = 0, stepsY = 0;  // between the means of neighbours
  int gaps = 0, gapCount = 0;  // between neighbours that lie one above the other
};

// The strokes end with (0xFFFF, 0). Both ends of the run of points are known, and it is not empty.
void Describe(const uint16_t* points, int first, int end, HcrStrokeInfo* s) {
  HcrOpenStroke open;
  for (const uint16_t* p = points + 2 * first; p != points + 2 * end; p += 2) open.add(p[0], p[1]);
  open.close(points + 2 * end - 2, s);
  s->lineFirstPoint = static_cast<uint16_t>(first);
  s->firstX = points[2 * first];
  s->firstY = points[2 * first + 1];
}

// With x0 at 100, x1 at 200, cx at 150 and meanX at 130, the offset is 20 and the cut 10: ax1
// becomes 190 and the left edge stays.
void AdjustBox(HcrStrokeInfo* s) {
  const int offset = s->cx - s->meanX;
  const int cut = std::abs(offset) / 2;
  s->ax0 = static_cast<uint16_t>(offset > 0 ? s->x0 : s->x0 + cut);
  s->ax1 = static_cast<uint16_t>(offset > 0 ? s->x1 - cut : s->x1);
  s->ay0 = s->y0;
  s->ay1 = s->y1;
  s->aw = static_cast<uint16_t>(s->w - cut);
}

void Count(const HcrStrokeInfo& s, const HcrStrokeInfo* previous, HcrStrokeStats* stats, Sums* sums) {
  // The stroke count and the right edge passed here are still those before this stroke, so both
  // are updated afterwards.
  hcrAddStrokeSizes(stats, s.aw, s.h, sums->strokes, s.ax0 - stats->rightEdge);
  stats->rightEdge = std::max(stats->rightEdge, s.ax1);

  ++sums->strokes;
  sums->points += s.pointCount;
  sums->tops += s.y0;
  sums->bottoms += s.y1;
  if (!previous) return;
  sums->stepsX += std::abs(s.meanX - previous->meanX);
  sums->stepsY += std::abs(s.meanY - previous->meanY);
  if (const int distance = std::max(previous->ay0 - s.ay1, s.ay0 - previous->ay1); distance > 0) {
    sums->gaps += distance;
    ++sums->gapCount;
  }
}

// A count of 0 gives 0, as for the steps of a single stroke. Without strokes the count is -1, but
// the sum is 0 and so is the result.
uint16_t Scaled(double factor, int sum, int count) {
  return count ? static_cast<uint16_t>(std::min(factor * sum / count, 65535.0)) : uint16_t{0};
}

}  // namespace

int16_t ScanStrokes(HcrSegLineInfo* line) {
  HcrStrokeStats* stats = line->params;
  *stats = {};
  Sums sums;
  int first = 0;
  for (int i = 0; i < line->primPointCount; ++i) {
    const uint16_t* point = line->primPoints + 2 * i;
    if (point[0] != 0xFFFF || point[1] != 0) continue;
    if (sums.strokes == kPageStrokes) return kPreSegTooManyStrokes;
    HcrStrokeInfo* stroke = line->prims + sums.strokes;
    // Two end marks in a row enclose no points. Such a stroke gets no entry, as Describe needs at
    // least one point.
    if (i > first) {
      Describe(line->primPoints, first, i, stroke);
      AdjustBox(stroke);
      Count(*stroke, sums.strokes ? stroke - 1 : nullptr, stats, &sums);
    }
    first = i + 1;
  }
  stats->ptsAvg = Scaled(0.8, sums.points, sums.strokes);
  stats->meanTop = Scaled(1, sums.tops, sums.strokes);
  stats->meanBottom = Scaled(1, sums.bottoms, sums.strokes);
  stats->dMeanX = Scaled(1.3, sums.stepsX, sums.strokes - 1);
  stats->dMeanY = Scaled(1.3, sums.stepsY, sums.strokes - 1);
  stats->vGapAvg = Scaled(2.3, sums.gaps, sums.gapCount);
  hcrAverageStrokeSizes(stats);
  return 0;
}

void ClassifyStrokes(HcrSegLineInfo* line) {
  const HcrStrokeStats& stats = *line->params;
  for (HcrStrokeInfo* s = line->prims; s != line->prims + line->primCount; ++s) {
    const double flat = static_cast<double>(s->aw) / s->h, upright = static_cast<double>(s->h) / s->aw;
    // The first test that fits wins, so a small stroke gets 3 however thin it is. If none fits and
    // DirectionKind gives 0, the kind stays as it was.
    if (s->h < stats.avgTallH / 2 && s->aw < stats.avgWideW / 2) {
      s->kind = 3;
    } else if ((flat > 3.0 && 2 * s->aw > stats.avgWideW) || flat > 10.0) {
      s->kind = 0;
    } else if ((upright > 3.0 && (s->h > stats.avgTallH || 2 * s->aw < stats.avgWideW)) || upright > 10.0) {
      s->kind = 1;
    } else if (const uint16_t direction = DirectionKind(*s, s->lastX)) {
      s->kind = direction;
    }
  }
}
