#include "engine/core/gestures/geometry.h"

#include <algorithm>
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
