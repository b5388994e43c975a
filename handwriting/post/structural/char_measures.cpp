#include "handwriting/post/structural/char_measures.h"

Stroke::Stroke(const StruChar& character, int place) : index(character.seg->prims[place]) {
  const HcrStrokeBox& box = character.unit->boxes[index];
  left = box.left;
  right = box.right;
  top = box.top;
  bottom = box.bottom;
  width = box.width();
  height = box.height();
  points = box.pointCount;
  firstPoint = box.firstPoint;
  isTopMark = box.mark == kTopMark;
  auto endAt = [&](int x, int y) { return StrokeEnd{x, y, x - left, right - x, y - top, bottom - y}; };
  start = endAt(box.firstX, box.firstY);
  end = endAt(box.lastX, box.lastY);
}

Neighbour::Neighbour(const HcrPathSeg& seg)
    : exists(true),
      left(seg.left),
      right(seg.right),
      top(seg.top),
      bottom(seg.bottom),
      height(SegHeight(seg)),
      strokes(seg.primCount),
      code(seg.candCode[0]) {}

CharMeasures::CharMeasures(const StruChar& c)
    : character(c),
      unit(*c.unit),
      engine(c.engine()),
      seg(*c.seg),
      codes(c.seg->candCode),
      left(seg.left),
      right(seg.right),
      top(seg.top),
      bottom(seg.bottom),
      width(SegWidth(seg)),
      height(SegHeight(seg)),
      strokes(seg.primCount),
      place(c.segIndex),
      pathLength(c.path().segCount),
      extentTop(unit.extentTop),
      extentBottom(unit.extentBottom),
      extent(unit.extentHeight()),
      bandTop(unit.bandTop),
      bandBottom(unit.bandBottom),
      bandHeight(unit.bandHeight),
      unitStrokes(unit.input->primCount),
      areaWidth(engine.areaWidth),
      areaHeight(engine.areaHeight),
      refSize(engine.refSize),
      language(engine.language),
      range(engine.rangeFlags) {
  auto strokeAt = [&](int i) { return i >= 0 && i < strokes ? Stroke(c, i) : Stroke(); };
  first = strokeAt(0);
  second = strokeAt(1);
  third = strokeAt(2);
  beforeLast = strokeAt(strokes - 2);
  last = strokeAt(strokes - 1);
  const HcrPathSeg* segs = c.path().segs;
  if (place > 0) previous = Neighbour(segs[place - 1]);
  if (place < pathLength - 1) next = Neighbour(segs[place + 1]);
}

uint16_t CharMeasures::codeAt(int index) const {
  return index >= 0 && index < pathLength ? character.path().segs[index].candCode[0] : 0;
}

int CharMeasures::highestPoint() const {
  for (int i = 0; i < character.inkLength; ++i) {
    if (pointX(i) != 0xFFFF && pointY(i) == top) return i;
  }
  return -1;
}

bool CharMeasures::rises(Axis axis, int from, int to, int step) const {
  if (!hasPoint(from) || !hasPoint(to)) return false;
  auto value = [&](int i) { return character.ink[2 * i + static_cast<int>(axis)]; };
  for (int i = from; i != to; i += step) {
    if (value(i) >= value(i + step)) return false;
  }
  return true;
}
