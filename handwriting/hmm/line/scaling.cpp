/*
 * Works on a line's points in place and keeps the line's rectangle in the same coordinates as the
 * ink. Pen lifts are stored among the points, so the arithmetic passes over them; scaled or
 * shifted, they would no longer be recognised. Scaling cuts off fractions, so neighbouring points
 * can fall together.
 */
#include "handwriting/hmm/line/scaling.h"

#include <algorithm>

namespace {

constexpr float kZoneHeight = 100.0f;
// What the resampling of a stroke holds, and a number of 16 bits with a sign.
constexpr float kMaxStrokeWidth = 4000.0f, kMaxLineWidth = 32000.0f;

int WidestStroke(const HmmPoint* points, int count) {
  int widest = 0;
  HmmBox stroke;
  for (int i = 0; i < count; ++i) {
    if (!IsPenUp(points[i])) {
      stroke.add(points[i]);
      continue;
    }
    // A stroke is measured at its pen lift, so points after the last lift don't count.
    widest = std::max(widest, stroke.right - stroke.left);
    stroke = {};
  }
  return widest;
}

}  // namespace

void ResizeHeightByBaseLine(HmmPoint* points, int count, HcrLineRect* rect, int offset) {
  int core = rect->baseLine + 1 - rect->upperLine;
  const int height = rect->bottom + 1 - rect->top;
  // A zone of less than a fifth of the line's height is replaced by two thirds of that height:
  // with height 100 and zone 15, 75 < 100 gives 66 and a scale of about 1.5. Above height 5 the
  // divisor is therefore never zero.
  if (5 * core < height) core = 2 * height / 3;
  float scale = height <= 5 ? 1.0f : kZoneHeight / static_cast<float>(core);
  if (const int widest = WidestStroke(points, count)) scale = std::min(scale, kMaxStrokeWidth / widest);
  if (const int width = rect->right - rect->left) scale = std::min(scale, kMaxLineWidth / width);

  const int left = rect->left, top = rect->top;
  const auto scaled = [&](int distance) { return static_cast<int>(static_cast<float>(distance) * scale) + offset; };
  for (int i = 0; i < count; ++i) {
    if (IsPenUp(points[i])) continue;
    points[i] = {static_cast<uint16_t>(scaled(points[i].x - left)), static_cast<uint16_t>(scaled(points[i].y - top))};
  }
  const auto edge = [&](int value, int from) { return static_cast<int16_t>(scaled(value - from)); };
  rect->upperLine = edge(rect->upperLine, top);
  rect->baseLine = edge(rect->baseLine, top);
  rect->bottom = edge(rect->bottom, top);
  rect->right = edge(rect->right, left);
  rect->top = rect->left = static_cast<int16_t>(offset);
}

void hcrMoveToOrigin(HmmPoint* points, int count, HcrLineRect* rect) {
  const HmmBox box = GetBoundary(points, count);
  if (box.empty()) return;
  for (int i = 0; i < count; ++i) {
    if (IsPenUp(points[i])) continue;
    points[i] = {static_cast<uint16_t>(points[i].x - box.left), static_cast<uint16_t>(points[i].y - box.top)};
  }
  const auto edge = [](int value) { return static_cast<int16_t>(value); };
  *rect = {edge(box.bottom - box.top),
           0,
           edge(box.right - box.left),
           0,
           edge(std::max(0, rect->upperLine - box.top)),
           edge(std::clamp(rect->baseLine - box.top, 0, box.bottom))};
}

bool DelDupliPoints(HmmPoint* points, int* count) {
  if (*count == 0 || IsPenUp(points[0])) return false;
  int kept = 1;
  for (int i = 1; i < *count; ++i) {
    // Compares with the last point kept. Pen lifts stay, and so does a stroke's first point, even
    // where the stroke before ended on it: A, A, lift, A becomes A, lift, A.
    if (IsPenUp(points[i]) || !(points[i] == points[kept - 1])) points[kept++] = points[i];
  }
  *count = kept;
  return true;
}
