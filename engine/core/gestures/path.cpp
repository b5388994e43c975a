#include "engine/core/gestures/path.h"

namespace {

void Place(VkPathState* path, VkPoint point) {
  if (path->count == kMaxPathPoints) {
    path->overflow = 1;
  } else {
    path->points[path->count++] = point;
  }
}

// `share` of `whole` from b back towards a, rounded to the nearest.
int16_t Between(int16_t a, int16_t b, uint32_t share, uint32_t whole) {
  const int64_t way = (int64_t{a} - b) * share;
  const int64_t half = way < 0 ? -int64_t{whole / 2} : int64_t{whole / 2};
  return static_cast<int16_t>(b + (way + half) / static_cast<int64_t>(whole));
}

}  // namespace

void StartPath(VkPathState* path, VkPoint first) {
  path->count = 0;
  path->overflow = 0;
  path->carried = 0;
  path->last = first;
  Place(path, first);
}

void ExtendPath(VkPathState* path, VkPoint next) {
  constexpr uint32_t kStep = kPathStep * 2048;
  if (next.x == path->last.x && next.y == path->last.y) return;
  const uint32_t length = _VkPoint_DistanceFine(path->last, next);
  uint64_t left = uint64_t{path->carried} + length;
  while (left >= kStep && !path->overflow) {
    left -= kStep;
    const uint32_t back = static_cast<uint32_t>(left);
    Place(path, {Between(path->last.x, next.x, back, length), Between(path->last.y, next.y, back, length)});
  }
  path->carried = static_cast<uint32_t>(left);
  path->last = next;
}

void EndPath(VkPathState* path) {
  if (path->carried != 0) Place(path, path->last);
}
