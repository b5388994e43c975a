// Strokes of a line that surely belong to one character, grouped before the line is cut.
#pragma once

#include <cstdint>

struct HcrPreSegRecord {
  int16_t x0, x1, y0, y1;
  uint16_t strokeCount;  // 0: taken over by an earlier group
  uint16_t height, width;
  uint16_t meanX, meanY;
  uint16_t pointCount;   // without the pairs that end strokes
  uint16_t firstStroke;  // the strokes of a group follow one another
};
static_assert(sizeof(HcrPreSegRecord) == 22);

struct HcrPreSegTable {
  HcrPreSegRecord groups[192];  // the one behind the last holds only where the strokes end
  uint16_t groupCount;
};
static_assert(sizeof(HcrPreSegTable) <= 4228);
