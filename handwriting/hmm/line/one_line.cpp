/*
 * Carries a line from page ink to cut and word-separated ink in a chain of calls, each working on
 * what the one before left. CopyLineInk fills a scratch buffer, which hcrPreprocHmm reshapes in
 * place while it builds the stroke records in the line's geometry. HmmOverSeg reads both and
 * writes the final points straight into the line's share of the result ink. Only then are the
 * counts stored, the stroke records built anew from the final points, and the words looked for.
 */
#include "handwriting/hmm/line/one_line.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/line/over_segment.h"
#include "handwriting/hmm/line/word_gaps.h"

int CopyLineInk(const uint16_t* pageInk, const HcrStrokeInfo* strokes, int strokeCount, HmmPoint* out) {
  // Both start at 0, so only negative coordinates move the line: with a smallest x of -5, a point
  // at -5 goes to 0 and one at 20 to 25.
  int left = 0, top = 0;
  for (int i = 0; i < strokeCount; ++i) {
    left = std::min<int>(left, static_cast<int16_t>(strokes[i].x0));
    top = std::min<int>(top, static_cast<int16_t>(strokes[i].y0));
  }
  const HmmPoint* ink = PointsOf(pageInk);
  HmmPoint* at = out;
  for (int i = 0; i < strokeCount; ++i) {
    const HmmPoint* first = ink + strokes[i].pageFirstPoint;
    for (int k = 0; k < strokes[i].pointCount; ++k) {
      *at++ = {static_cast<uint16_t>(first[k].x - left), static_cast<uint16_t>(first[k].y - top)};
    }
    *at++ = kStrokeEnd;
  }
  *at++ = kInkEnd;
  return static_cast<int>(at - out);
}

int16_t hcrPreprocOneLine(HcrHmmLineRec* line, int firstStroke) {
  HwrEngineState* state = line->state;
  HcrHmmLineGeom* geom = line->geom;
  HwrScratch working(&state->scratch, kLineRoom * sizeof(HmmPoint));
  if (!working) return kLineFailed;
  HmmPoint* work = working.as<HmmPoint>();
  int count = CopyLineInk(line->pageInk, line->pageStrokes + firstStroke, line->lineStrokeCount, work);
  if (int16_t status = hcrPreprocHmm(line, work, &count)) return status;

  std::stable_sort(geom->strokes, geom->strokes + geom->strokeCount,
                   [](const HcrHmmStroke& a, const HcrHmmStroke& b) { return a.order < b.order; });
  HwrScratch pieces(&state->scratch, kPreparedStrokes * sizeof(HcrHmmStroke));
  if (!pieces) return kLineFailed;
  HmmPoint* points = PointsOf(line->points);
  // The pointers count single coordinates, so half their distance is the pairs already taken: 600
  // apart leaves 4096 - 300 = 3796.
  const int room = kMaxLinesInk - static_cast<int>((line->points - line->resultInk) / 2);
  if (count > room) return kLineLeftOut;
  HmmSegments segments{points, room, 0, pieces.as<HcrHmmStroke>(), 0, line->overSegEntries, 0};
  if (!HmmOverSeg(work, count, geom->strokes, geom->strokeCount, geom->rect, &state->scratch, &segments)) {
    return kLineFailed;
  }
  // The line's records go behind those already in the array, so the sum is tested before anything
  // is copied.
  if (line->overSegIndex + segments.strokeCount > kPreparedStrokes) return kLineLeftOut;
  std::copy_n(segments.strokes, segments.strokeCount, line->overSegRecs + line->overSegIndex);
  line->overSegRecCount = static_cast<int16_t>(segments.strokeCount);
  line->overSegEntryCount = static_cast<uint16_t>(segments.boundCount);
  line->pointCount = static_cast<uint16_t>(segments.count);
  line->inkPointCount = static_cast<int16_t>(
      std::count_if(points, points + segments.count, [](HmmPoint point) { return !IsPenUp(point); }));
  if (!hcrGetStroStruInfo(points, geom->strokes, &geom->strokeCount)) return kLineFailed;
  const Bytes gapModel = state->eurAuxData ? state->dbImage.part(state->eurAuxData, kGapModelBytes) : Bytes();
  FindWords(state->language, gapModel, points, segments.count, line);
  return kLineReady;
}
