/*
 * Cuts the ink at its pen lifts into one record per stroke, each with its box, its place among the
 * points and its number in writing order.
 */
#include "handwriting/hmm/line/stroke_records.h"

void MeasureStroke(const HmmPoint* first, int pointCount, HcrHmmStroke* stroke) {
  const HmmBox box = GetBoundary(first, pointCount);
  stroke->left = static_cast<uint16_t>(box.left);
  stroke->right = static_cast<uint16_t>(box.right);
  stroke->top = static_cast<uint16_t>(box.top);
  stroke->bottom = static_cast<uint16_t>(box.bottom);
  stroke->pointCount = static_cast<uint16_t>(pointCount);
}

bool hcrGetStroStruInfo(const HmmPoint* points, HcrHmmStroke* strokes, uint16_t* strokeCount) {
  uint16_t found = 0;
  int first = 0;
  for (int i = 0; !IsInkEnd(points[i]); ++i) {
    if (!IsPenUp(points[i])) continue;
    // Tested before the record is written. On failure the caller's strokeCount keeps its old
    // value, though records are already filled.
    if (found == kPreparedStrokes) return false;
    HcrHmmStroke& stroke = strokes[found];
    stroke = {};
    MeasureStroke(points + first, i - first, &stroke);
    stroke.order = stroke.sourceStroke = found;
    stroke.firstPoint = static_cast<uint16_t>(first);
    first = i + 1;
    ++found;
  }
  *strokeCount = found;
  return true;
}
