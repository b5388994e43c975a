#include "beautify/engine/records/strokes.h"

#include <algorithm>

uint16_t CbeGetStrokeNum(const CbPoint* points, int n) {
  return static_cast<uint16_t>(std::count_if(points, points + std::max(n, 0), IsStrokeEnd));
}

uint16_t CbeGetStrokePointNum(const CbPoint* points) {
  uint16_t count = 0;
  while (!IsStrokeEnd(points[count])) ++count;
  return count;
}
