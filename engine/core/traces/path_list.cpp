/*
 * Measures and tidies the points of a path. Key sizes of the current page serve as its yardstick,
 * in layout units or scaled to the screen, and a point finds its key by a direct hit or else by
 * the largest overlap. Sorting and removal work in place.
 */
#include "engine/core/traces/path_list.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/core/keyboards/geometry.h"
#include "engine/core/symbols/class.h"

float _RN5KDB_KeyUnit(const RN5KDBInfo* kdb, float divisor) {
  const RN5KDBPage& page = *kdb->currentPage;
  return static_cast<float>(std::min(page.medianKeyWidth, page.medianKeyHeight)) / divisor;
}

namespace {

struct Size {
  float width, height;
};

Size ScreenKeySize(const RN5KDBInfo* kdb) {
  const RN5KDBPage& page = *kdb->currentPage;
  return {static_cast<float>(page.medianKeyWidth) * core::ScreenScale(kdb->screenWidth, page.layoutWidth),
          static_cast<float>(page.medianKeyHeight) * core::ScreenScale(kdb->screenHeight, page.layoutHeight)};
}

}  // namespace

float _RN5KDB_ScreenKeyUnit(const RN5KDBInfo* kdb, float divisor) {
  const Size key = ScreenKeySize(kdb);
  return std::min(key.width, key.height) / divisor;
}

float core::MeanScreenKey(const RN5KDBInfo* kdb) {
  const Size key = ScreenKeySize(kdb);
  return (key.width + key.height) / 2;
}

uint16_t _RN5KDB_KeyAtPoint(const RN5KDBInfo* kdb, float x, float y) {
  const RN5KDBPage& page = *kdb->currentPage;
  // Negated so that an x that is not a number ends here too; a negative y goes on and counts as
  // above the keys.
  if (!(x >= 0) || x >= page.layoutWidth || y >= page.layoutHeight) return kOutsideLayout;
  if (y < page.shiftMarginTop) return kAboveKeys;
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const RN5KDBRect& rect = page.keys[i].rect;
    if (x >= rect.left && x <= rect.right && y >= rect.top && y <= rect.bottom) return page.keys[i].id;
  }
  // In a gap between keys, a box of the smallest key size around the rounded point decides: the
  // key it covers most wins, the earlier one when equal, and kNoKey remains when it covers none.
  const RN5KDBRect box =
      BoxAround(Saturate<uint32_t>(x + 0.5f), Saturate<uint32_t>(y + 0.5f), page.minKeyWidth, page.minKeyHeight);
  uint16_t best = kNoKey;
  uint64_t largest = 0;
  for (uint32_t i = 0; i < page.keyCount; ++i) {
    const uint64_t overlap = OverlapArea(box, page.keys[i].rect);
    if (overlap <= largest) continue;
    largest = overlap;
    best = page.keys[i].id;
  }
  return best;
}

void _RN5KDB_SortTracePoints(RN5KDBTraceList* list) {
  RN5KDBTracePoint* const points = list->points;
  // An insertion sort; the strict comparison keeps points of equal order in place.
  for (uint32_t i = 1; i < list->count; ++i) {
    uint32_t place = i;
    while (place > 0 && points[place - 1].order > points[i].order) --place;
    if (place != i) std::rotate(points + place, points + i, points + i + 1);
  }
}

void _RN5KDB_RemoveFlaggedTracePoints(RN5KDBTraceList* list) {
  const RN5KDBTracePoint* end = std::remove_if(list->points, list->points + list->count,
                                               [](const RN5KDBTracePoint& point) { return point.removed != 0; });
  list->count = static_cast<uint32_t>(end - list->points);
}

float core::TurnBetween(const RN5KDBTracePoint& a, const RN5KDBTracePoint& b, const RN5KDBTracePoint& c,
                        const RN5KDBTracePoint& d) {
  constexpr float kDegrees = 180 / 3.1415927f;
  const float ax = b.x - a.x, ay = b.y - a.y;
  // The second direction is taken backwards, so straight on measures 180 degrees and comes out as
  // 0. A step (1, 0) followed by (0, 1) measures -90 and gives -90.
  const float bx = c.x - d.x, by = c.y - d.y;
  const float angle = _RN5_atan2(ax * by - ay * bx, ax * bx + ay * by) * kDegrees;
  return angle >= 0 ? 180 - angle : -(angle + 180);
}
