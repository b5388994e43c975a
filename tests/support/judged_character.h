// Calls one family of stroke rules for one character of a unit, prepared as the entry points prepare it.
#pragma once

#include "handwriting/post/structural/stroke_boxes.h"
#include "handwriting/post/structural/stroke_shapes.h"
#include "tests/support/post_unit.h"

template <typename Rules>
void Judge(PostUnit* unit, int index, Rules rules) {
  HcrPostInput& input = unit->input();
  input.primPoints[2 * input.primPointCount] = input.primPoints[2 * input.primPointCount + 1] = 0xFFFF;
  StruUnit line;
  line.input = &input;
  line.boxes = AreaOf<HcrStrokeBox>(input.engine, kAreaStrokeBoxes);
  line.ink = input.primPoints;
  line.inkLength = input.primPointCount + 1;
  FillStrokeBoxes(&line, input.prims, input.primCount);
  ParaCal(&line, 0);
  HcrPathSeg* seg = &unit->seg(index);
  auto* ink = AreaOf<uint16_t>(input.engine, kAreaCharInk);
  const int length = SeparateCharIdxData(line, *seg, ink);
  StruChar character = {&line, 0, index, seg, ink, length, hcrGetMaxStrokeLen(*seg, line.boxes)};
  rules(&character);
}
