#include "handwriting/front/drivers/stroke_kinds.h"

#include <algorithm>
#include <numeric>

#include "handwriting/ground/ink/directions.h"
#include "handwriting/ground/records/seg_line.h"

namespace {

// A stroke must end a little right of the middle to count as going there, unless `margin` is 0.
void Classify(const HcrSegLineInfo& line, int index, SegStrokes of, int margin) {
  HcrStrokeInfo& stroke = (of == kWrittenStrokesOfLine ? line.strokes : line.prims)[index];
  if (hcrIsDot(line, index, of)) {
    stroke.kind = 3;
  } else if (hcrIsHori(line, index, of)) {
    stroke.kind = 0;
  } else if (hcrIsVert(line, index, of)) {
    stroke.kind = 1;
  } else if (const uint16_t direction = DirectionKind(stroke, stroke.lastX - margin)) {
    constexpr uint16_t kTurnsBack = 18;  // from the upper right to the upper left
    stroke.kind = direction == kTurnsBack ? 17 : direction;
  }
}

}  // namespace

void hcrClassifyStrokes(const HcrSegLineInfo& line, SegStrokes of) {
  const int count = of == kWrittenStrokesOfLine ? line.strokeCount : line.primCount;
  for (int i = 0; i < count; ++i) Classify(line, i, of, 1);
  std::iota(line.order, line.order + count, uint16_t{0});
}

void hcrClassifyStrokesSorted(const HcrSegLineInfo& line) {
  for (int i = 0; i < line.strokeCount; ++i) {
    line.strokes[i].flag = 0;
    Classify(line, i, kWrittenStrokesOfLine, 0);
    const auto isLeftOf = [&](uint16_t a, uint16_t b) { return line.strokes[a].x1 < line.strokes[b].x1; };
    const auto stroke = static_cast<uint16_t>(i);
    uint16_t* place = std::upper_bound(line.order, line.order + i, stroke, isLeftOf);
    std::copy_backward(place, line.order + i, line.order + i + 1);
    *place = stroke;
  }
  for (int i = 0; i < line.strokeCount; ++i) {
    line.rank[line.order[i]] = static_cast<uint16_t>(i);
    line.prims[i].kind = line.strokes[i].kind;  // these lines are prepared as they were written
  }
}
