/*
 * Estimates the height of a line's characters and the centre of its ink from the strokes' boxes
 * and means. The height comes from overlapping windows along the line, of which the low ones are
 * left out; the centres are means weighted by the number of points.
 */
#include "handwriting/segment/measures/line_measures.h"

#include <algorithm>

#include "handwriting/ground/ink/strokes.h"

namespace {

constexpr int kMaxWindows = 8;

struct Rows {
  int top = 0x7FFF, bottom = -1;

  void extend(const HcrStrokeInfo& s) {
    top = std::min<int>(top, s.y0);
    bottom = std::max<int>(bottom, s.y1);
  }
  bool empty() const { return bottom < 0; }
  int height() const { return bottom - top; }
};

template <typename Mean>
int WeightedMean(const HcrStrokeInfo* strokes, int count, Mean mean) {
  // Ten points at 100 and thirty at 200 give 7000 / 40 = 175.
  uint32_t sum = 0, points = 0;
  for (int i = 0; i < count; ++i) {
    sum += uint32_t{strokes[i].pointCount} * mean(strokes[i]);
    points += strokes[i].pointCount;
  }
  return points ? static_cast<int>(sum / points) : 0;
}

}  // namespace

int hcrSegGetCoreHeight(const HcrStrokeInfo* strokes, int count) {
  if (count < 1) return 1;
  int widest = 1, left = 0x7FFF, right = 0;
  Rows all;
  for (int i = 0; i < count; ++i) {
    widest = std::max(widest, strokes[i].x1 - strokes[i].x0);
    left = std::min<int>(left, strokes[i].x0);
    right = std::max<int>(right, strokes[i].x1);
    all.extend(strokes[i]);
  }
  if (right - left < 3 * widest) return all.height() + 1;

  int heights[kMaxWindows], found = 0;
  // Windows are two widths wide and advance by one, so neighbours overlap by half. The first
  // starts at the leftmost stroke and thus holds ink, which means that at least one height is
  // found.
  for (int start = left; found < kMaxWindows; start += widest) {
    const int end = start + 2 * widest;
    Rows window;
    for (int i = 0; i < count; ++i) {
      if (start <= strokes[i].x0 && strokes[i].x0 <= end) window.extend(strokes[i]);
    }
    if (!window.empty()) heights[found++] = window.height();
    if (end >= right) break;
  }
  // Heights of 30, 60 and 54 give a limit of 40; the mean of the other two is 57 and the result
  // 58. If all are 0, none exceeds the limit and the result is 1.
  const int least = 2 * *std::max_element(heights, heights + found) / 3;
  int sum = 0, tall = 0;
  for (int i = 0; i < found; ++i) {
    if (heights[i] <= least) continue;
    sum += heights[i];
    ++tall;
  }
  return 1 + (tall ? sum / tall : least);
}

int hcrSegGetCenterX(const HcrStrokeInfo* strokes, int count) {
  return WeightedMean(strokes, count, [](const HcrStrokeInfo& s) { return s.meanX; });
}

int hcrSegGetCenterY(const HcrStrokeInfo* strokes, int count) {
  return WeightedMean(strokes, count, [](const HcrStrokeInfo& s) { return s.meanY; });
}
