#include "handwriting/front/preparation/preprocess.h"

#include <algorithm>

#include "handwriting/front/preparation/deskew.h"
#include "handwriting/front/preparation/line_split.h"
#include "handwriting/ground/engine_state.h"

void hcrInitPrepPageInfo(HcrPrepPageInfo* page, HwrEngineState* state) {
  *page = {};
  page->engine = state;
  page->page.points = state->inkPoints;
  page->page.strokes = AreaOf<HcrStrokeInfo>(state, kAreaPageStrokes);
  page->page.pointCount = static_cast<int16_t>(state->inkPointCount);
  page->stats = &state->pageStats;
  hcrClearStrokeStats(page->stats);
  page->language = state->language;
  page->refSize = state->refSize;
  page->strokeCapacity = static_cast<int16_t>(state->strokeCapacity);
  page->lineStrokeCapacity = state->segCapacity;
  page->recogKind = static_cast<int16_t>(state->recogKind);
  page->olMode = static_cast<int16_t>(state->olMode);
}

void hcrInitPrepLineInfo(HcrPrepLineInfo* line, const HcrPrepPageInfo& page, int lineNumber, PageSplit split,
                         HwrEngineState* state) {
  *line = {};
  line->engine = state;
  line->language = state->language;
  line->refSize = state->refSize;
  line->recogKind = static_cast<int16_t>(state->recogKind);
  line->rangeFlags = state->language < kLanguageUnbound ? state->rangeFlags : 0;
  line->strokeCapacity = static_cast<int16_t>(page.lineStrokeCapacity);
  line->pageStats = &state->pageStats;
  line->out.points = AreaOf<uint16_t>(state, kAreaLinePoints);
  line->out.strokes = AreaOf<HcrStrokeInfo>(state, kAreaLineStrokes);

  HcrStrokeInfo* strokes = page.page.strokes;
  if (line->recogKind == 0) {
    line->line = page.page;
    for (int i = 0; i < page.page.strokeCount; ++i) strokes[i].lineFirstPoint = strokes[i].pageFirstPoint;
    return;
  }
  // The record behind the last stroke tells where its ink ends, so the end of a line is always described.
  const uint16_t* ends = split == PageSplit::kPrimary ? page.lineEnd : page.lineEndAlt;
  const uint16_t first = lineNumber == 0 ? 0 : ends[lineNumber - 1];
  const uint16_t end = ends[lineNumber];
  const uint16_t firstPoint = strokes[first].pageFirstPoint;
  line->line.points = page.page.points + 2 * firstPoint;
  line->line.pointCount = static_cast<int16_t>(strokes[end].pageFirstPoint - firstPoint);
  line->line.strokes = strokes + first;
  line->line.strokeCount = static_cast<uint16_t>(end - first);
  for (int i = first; i < end; ++i) {
    if (strokes[i].pageFirstPoint >= firstPoint) {
      strokes[i].lineFirstPoint = static_cast<uint16_t>(strokes[i].pageFirstPoint - firstPoint);
    }
  }
  line->lineIndex = static_cast<uint16_t>(lineNumber);
  hcrClearStrokeStats(line->pageStats);
  hcrClearStrokeStats(&line->lineStats);
}

int16_t hcrPreprocPage(HcrPrepPageInfo* page) {
  if (int16_t status = hcrScanStrokeBoxes(&page->page, page->stats, page->strokeCapacity, InkScan::kPage)) {
    return status;
  }
  if (page->olMode == 0 && page->recogKind > 2) return hcrLineSegment(page);
  page->lineCount = page->page.strokeCount > 0;
  page->lineEnd[0] = page->page.strokeCount;
  page->alternativeCount = 1;
  return 0;
}

namespace {

void CopyPoints(HcrPrepLineInfo* line) {
  std::copy_n(line->line.points, 2 * line->line.pointCount, line->out.points);
  line->out.pointCount = line->line.pointCount;
  line->out.strokeCount = line->line.strokeCount;
}

}  // namespace

void hcrPreprocChar(HcrPrepLineInfo* line) {
  CopyPoints(line);
  std::copy_n(line->line.strokes, line->line.strokeCount, line->out.strokes);
}

int16_t hcrPrepUpdateSegParam(HcrPrepLineInfo* line, const HcrPrepPageInfo& page) {
  HcrInkSet rest = line->line;
  rest.pointCount = static_cast<int16_t>(page.page.pointCount - (rest.points - page.page.points) / 2);
  return hcrScanStrokeBoxes(&rest, line->pageStats, page.strokeCapacity, InkScan::kLine);
}

int16_t hcrPreprocLine(HcrPrepLineInfo* line) {
  if (IsCjkLanguage(line->language) && NormalizeRotate(line)) {
    line->out.pointCount = line->line.pointCount;
    line->out.strokeCount = line->line.strokeCount;
  } else {
    CopyPoints(line);
  }
  return hcrScanStrokeBoxes(&line->out, &line->lineStats, line->strokeCapacity, InkScan::kLine);
}
