#include "engine/core/gestures/geometry.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "base/numbers.h"

namespace {

struct Sides {
  int64_t longer, shorter;

  Sides(VkPoint a, VkPoint b) {
    const int64_t dx = std::abs(int64_t{a.x} - b.x);
    const int64_t dy = std::abs(int64_t{a.y} - b.y);
    longer = std::max(dx, dy);
    shorter = std::min(dx, dy);
  }
  // What the shorter side adds to the longer one, in 2048ths: a cubic that follows the root closely.
  int64_t more() const {
    if (shorter == 0) return 0;
    const int64_t square = longer * longer;
    return (square / 2 + (1083 * longer - 231 * shorter) * shorter * shorter) / square;
  }
};

}  // namespace

uint16_t _RN5Vk_PointDistanceApprox(VkPoint a, VkPoint b) {
  const Sides sides(a, b);
  return Clamp<uint16_t>(sides.longer + (sides.shorter == 0 ? 0 : (sides.more() + 1024) / 2048));
}

uint16_t _VkPoint_DistanceEighths(VkPoint a, VkPoint b) {
  const Sides sides(a, b);
  return Clamp<uint16_t>(std::max<int64_t>(8 * sides.longer + sides.more() / 256, 1));
}

uint32_t _VkPoint_DistanceFine(VkPoint a, VkPoint b) {
  const Sides sides(a, b);
  return Clamp<uint32_t>(2048 * sides.longer + sides.more());
}

VkVector _RN5Vk_SegmentDirection(VkPoint from, VkPoint to) {
  constexpr int32_t kLength = 115;
  const int32_t dx = to.x - from.x;
  const int32_t dy = to.y - from.y;
  const uint16_t length = _RN5Vk_PointDistanceApprox(from, to);
  if (length == 0) return {};
  return {static_cast<int16_t>(dx * kLength / length), static_cast<int16_t>(dy * kLength / length), length};
}

uint16_t _VkVector_Distance(const VkVector& a, const VkVector& b) {
  return _RN5Vk_PointDistanceApprox({a.x, a.y}, {b.x, b.y});
}

namespace {

bool IsInBox(VkPoint at, VkPoint a, VkPoint b) {
  return at.x >= std::min(a.x, b.x) && at.x <= std::max(a.x, b.x) && at.y >= std::min(a.y, b.y) &&
         at.y <= std::max(a.y, b.y);
}

// False for lines that never meet.
bool MeetingOfLines(VkPoint a, VkPoint b, VkPoint c, VkPoint d, VkPoint* meeting) {
  const double abX = b.x - a.x, abY = b.y - a.y;
  const double cdX = d.x - c.x, cdY = d.y - c.y;
  const double across = abX * cdY - abY * cdX;
  if (across == 0) return false;
  const double share = ((c.x - a.x) * cdY - (c.y - a.y) * cdX) / across;
  *meeting = {Saturate<int16_t>(std::round(a.x + share * abX)), Saturate<int16_t>(std::round(a.y + share * abY))};
  return true;
}

}  // namespace

VkCrossing _VkPoint_intersectionPoint(uint32_t reach, VkPoint a, VkPoint b, VkPoint c, VkPoint d, VkPoint* crossing) {
  constexpr uint32_t kLeastTurn = 163;
  const VkVector first = _RN5Vk_SegmentDirection(a, b);
  const VkVector between = _RN5Vk_SegmentDirection(b, c);
  const VkVector second = _RN5Vk_SegmentDirection(c, d);
  const uint32_t turn = uint32_t{_VkVector_Distance(first, between)} + _VkVector_Distance(between, second);
  if (turn < kLeastTurn || !MeetingOfLines(a, b, c, d, crossing)) return kCrossNever;
  const uint16_t toA = _VkPoint_DistanceEighths(*crossing, a);
  const uint16_t toB = _VkPoint_DistanceEighths(*crossing, b);
  const uint16_t toC = _VkPoint_DistanceEighths(*crossing, c);
  const uint16_t toD = _VkPoint_DistanceEighths(*crossing, d);
  const bool onFirst = IsInBox(*crossing, a, b) || std::min(toA, toB) <= reach;
  const bool onSecond = IsInBox(*crossing, c, d) || std::max(toC, toD) <= reach;
  if (onFirst && onSecond) return kCrossBoth;
  if (onFirst) return toC < toD ? kCrossNearC : kCrossNearD;
  if (onSecond) return toA < toB ? kCrossNearA : kCrossNearB;
  return kCrossNever;
}
