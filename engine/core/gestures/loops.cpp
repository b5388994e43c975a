// A wide turn changes the finger's speed too little to be a corner, but the way crosses itself there, or it is much
// longer than it had to be.
#include "engine/core/gestures/loops.h"

#include <algorithm>

namespace {

constexpr uint32_t kLeastPoints = 18;  // closer events leave no room for a loop
constexpr uint32_t kMaxTurningPoints = 307;

// The points between two events where the finger turned back, left or right, up or down; with both ends.
struct TurningPoints {
  uint32_t count = 0;
  uint16_t indexes[kMaxTurningPoints];

  TurningPoints(VkPathState* path, uint32_t first, uint32_t last) {
    add(path, first);
    for (uint32_t i = first + 3; i + 2 <= last; ++i) {
      const VkPathPoint& point = path->points[i];
      const VkPathPoint& next = path->points[i + 1];
      if ((point.vx < 0) != (next.vx < 0) || (point.vy < 0) != (next.vy < 0)) add(path, i);
    }
    add(path, last);
  }
  void add(VkPathState* path, uint32_t index) {
    if (count == kMaxTurningPoints) {
      path->overflow = 1;
    } else {
      indexes[count++] = static_cast<uint16_t>(index);
    }
  }
};

// Whether the path between two pieces comes near the end of one that only just misses the other.
bool ComesNear(const VkPathState& path, uint32_t first, uint32_t last, VkPoint end, uint32_t reach) {
  for (uint32_t i = first + 1; i < last; ++i) {
    if (_VkPoint_DistanceEighths(path.points[i].at, end) < reach) return true;
  }
  return false;
}

// Adds the loops where the way crosses itself. False when there are none.
bool AddCrossings(VkPathState* path, const TurningPoints& turns, float keyWidth) {
  const uint32_t reach = static_cast<uint32_t>(8 * keyWidth + 0.5f);
  const auto at = [&](uint32_t turn) { return path->points[turns.indexes[turn]].at; };
  bool found = false;
  for (uint32_t i = 0; i + 3 < turns.count; ++i) {
    for (uint32_t j = i + 2; j + 1 < turns.count; ++j) {
      VkPoint crossing;
      const VkCrossing kind = _VkPoint_intersectionPoint(reach, at(i), at(i + 1), at(j), at(j + 1), &crossing);
      if (kind == kCrossNever) continue;
      if (kind != kCrossBoth) {
        const uint32_t ends[] = {i, i + 1, j, j + 1};
        if (!ComesNear(*path, turns.indexes[i + 1], turns.indexes[j], at(ends[kind - kCrossNearA]), reach / 2))
          continue;
      }
      AddEvent(path, kEventLoop, turns.indexes[kind == kCrossBoth ? j - 1 : j]);
      found = true;
      i += 1;
      break;
    }
  }
  return found;
}

// The way is more than twice as long as it had to be: the finger came around where its speed changed most.
void AddDetour(VkPathState* path, uint32_t first, uint32_t last) {
  const uint32_t straight = _VkPoint_DistanceEighths(path->points[first].at, path->points[last].at);
  if (_VkPath_ArcLength(*path, first, last) <= 2 * straight) return;
  uint32_t turn = first;
  for (uint32_t i = first; i < last; ++i) {
    if (EnergyAt(*path, i) > EnergyAt(*path, turn)) turn = i;
  }
  const uint32_t fifth = (last - first) / 5;
  const bool atAnEnd = turn < first + fifth || turn > last - fifth;
  AddEvent(path, kEventLoop, atAnEnd ? (first + last) / 2 : turn);
}

}  // namespace

void FindLoops(VkPathState* path, float keyWidth) {
  for (uint32_t i = 1; i < path->eventCount && !path->overflow; ++i) {
    const VkEvent before = path->events[i - 1];
    const uint32_t last = path->events[i].index;
    if (before.kind == kEventLeft || last <= before.index + kLeastPoints) continue;
    const uint32_t known = path->eventCount;
    const TurningPoints turns(path, before.index, last);
    if (turns.count < 3 || !AddCrossings(path, turns, keyWidth)) AddDetour(path, before.index, last);
    i += path->eventCount - known;
  }
}
