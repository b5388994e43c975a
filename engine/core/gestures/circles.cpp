// On a circle the finger turns a little all the way, always to the same side. Ways between three keys may lead around
// as well, but they turn sharply.
#include "engine/core/gestures/circles.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/core/symbols/class.h"

namespace {

// ---- Tuned on thousands of drawn words ----
//
// `bench/accuracy.sh drawn` shows what a change does. In brackets is the row that tells it best.

// Circles, in radians.
constexpr float kLap = 5.2f;      // 300 degrees: nobody closes a circle quite [a trembling hand]
constexpr float kClosing = 3.8f;  // enough where it comes back to its start [see and add]
constexpr float kSharp = 1.0f;    // from point to point: more is a corner [see and add]
// Less is no turn, and more such points are a way. [none: it takes arcs high above a wide keyboard]
constexpr float kStraight = 0.12f;
constexpr uint32_t kMostStraight = 1;

// Ways above the keys. They begin a little above the middle of the first row; of its height. [arcs above the keys]
constexpr float kOnKeys = 0.4f;
// Who turns less far above the row means one of its letters, the more surely when he comes back where he left. Of a
// key's width. [none: fingers rarely miss the first row so far that it matters]
constexpr float kMissed = 0.3f, kMissedThere = 0.6f;
constexpr float kThere = 0.8f;

// ---- Not tuned. In trace units ----

constexpr int32_t kLeastSide = 12;
constexpr int32_t kMostSide = 60;  // two keys and a half
constexpr uint32_t kLongest = 4 * kMostSide / kPathStep;
constexpr uint32_t kBack = 12;

struct Circle {
  uint32_t first, last;  // path indexes
  VkPoint centre;
  int32_t side;     // the longer one of its box
  float roundness;  // 1 when as high as wide
};

// How far the way turns at a point. Single steps are too short to tell, but beside the ends there is no more.
float TurnAt(const VkPathState& path, uint32_t i) {
  const uint32_t steps = std::min({i, path.count - 1 - i, 2u});
  if (steps == 0) return 0;
  const VkPoint from = path.points[i - steps].at;
  const VkPoint at = path.points[i].at;
  const VkPoint to = path.points[i + steps].at;
  const float ax = static_cast<float>(at.x - from.x), ay = static_cast<float>(at.y - from.y);
  const float bx = static_cast<float>(to.x - at.x), by = static_cast<float>(to.y - at.y);
  return _RN5_atan2(ax * by - ay * bx, ax * bx + ay * by) / static_cast<float>(steps);
}

bool Measure(const VkPathState& path, Circle* circle) {
  int32_t left = INT16_MAX, right = INT16_MIN, top = INT16_MAX, bottom = INT16_MIN;
  for (uint32_t i = circle->first; i <= circle->last; ++i) {
    const VkPoint at = path.points[i].at;
    left = std::min<int32_t>(left, at.x);
    right = std::max<int32_t>(right, at.x);
    top = std::min<int32_t>(top, at.y);
    bottom = std::max<int32_t>(bottom, at.y);
  }
  const int32_t longer = std::max(right - left, bottom - top);
  const int32_t shorter = std::min(right - left, bottom - top);
  circle->centre = {static_cast<int16_t>((left + right) / 2), static_cast<int16_t>((top + bottom) / 2)};
  circle->side = longer;
  circle->roundness = static_cast<float>(shorter) / static_cast<float>(std::max(longer, 1));
  return shorter >= kLeastSide && longer <= kMostSide;
}

// What lies around a circle belongs to its letter.
void Widen(const VkPathState& path, Circle* circle) {
  const auto isAround = [&](uint32_t i) {
    return 3 * _RN5Vk_PointDistanceApprox(path.points[i].at, circle->centre) <= 2 * circle->side;
  };
  while (circle->first > 0 && isAround(circle->first - 1)) --circle->first;
  while (circle->last + 1 < path.count && isAround(circle->last + 1)) ++circle->last;
}

// The circle that begins at a point, if one does.
bool FindCircle(const VkPathState& path, uint32_t first, Circle* circle) {
  float whole = 0;
  uint32_t straight = 0;
  for (uint32_t i = first; i < std::min(path.count, first + kLongest); ++i) {
    const float turn = TurnAt(path, i);
    if (std::fabs(turn) > kSharp || turn * whole < -kStraight * std::fabs(whole)) return false;
    straight = std::fabs(turn) < kStraight ? straight + 1 : 0;
    if (straight > kMostStraight || (straight > 0 && i == first)) return false;
    whole += turn;
    const bool isBack = _RN5Vk_PointDistanceApprox(path.points[first].at, path.points[i].at) < kBack;
    if (std::fabs(whole) < (isBack ? kClosing : kLap)) continue;
    while (i + 1 < path.count && TurnAt(path, i + 1) * whole > kStraight * std::fabs(whole)) ++i;
    circle->first = first;
    circle->last = i;
    if (!Measure(path, circle)) return false;
    Widen(path, circle);
    return true;
  }
  return false;
}

// Takes the points behind `first` out, up to `last`.
void RemovePoints(VkPathState* path, uint32_t first, uint32_t last) {
  const uint32_t removed = last - first;
  for (uint32_t i = 0; i < path->eventCount; ++i) {
    uint16_t& index = path->events[i].index;
    if (index > first) index = static_cast<uint16_t>(std::max<uint32_t>(index, last) - removed);
  }
  std::copy(path->points + last + 1, path->points + path->count, path->points + first + 1);
  path->count -= removed;
}

void RemoveTurns(VkPathState* path, uint32_t first, uint32_t last) {
  VkEvent* const end = std::remove_if(path->events, path->events + path->eventCount, [&](const VkEvent& event) {
    return IsTurn(event) && event.index >= first && event.index <= last;
  });
  path->eventCount = static_cast<uint32_t>(end - path->events);
}

// The turns on the circle go with it.
void Fold(VkPathState* path, const Circle& circle) {
  RemoveTurns(path, circle.first, circle.last);
  RemovePoints(path, circle.first, circle.last);
  path->points[circle.first].at = circle.centre;
  if (circle.centre.y < path->exitLine) {
    path->circledAbove = 1;
  } else if (VkEvent* event = AddEvent(path, kEventCircle, circle.first)) {
    event->skipCost *= circle.roundness;
  }
}

// As if the finger had not turned or strayed between two points.
void Straighten(VkPathState* path, uint32_t first, uint32_t last) {
  RemoveTurns(path, first + 1, last - 1);
  const VkPoint from = path->points[first].at;
  const VkPoint to = path->points[last].at;
  const int32_t steps = static_cast<int32_t>(last - first);
  for (int32_t k = 1; k < steps; ++k) {
    path->points[first + static_cast<uint32_t>(k)].at = {static_cast<int16_t>(from.x + (to.x - from.x) * k / steps),
                                                         static_cast<int16_t>(from.y + (to.y - from.y) * k / steps)};
  }
}

}  // namespace

void FoldCircles(VkPathState* path) {
  Circle circle;
  for (uint32_t i = 0; i < path->count; ++i) {
    if (FindCircle(*path, i, &circle)) Fold(path, circle);
  }
}

void FoldExcursions(VkPathState* path, float keyWidth, float keyHeight) {
  const float lowest = kOnKeys * keyHeight;
  const auto y = [path](uint32_t i) { return path->points[i].at.y; };
  for (uint32_t i = 0; i < path->count; ++i) {
    if (y(i) >= 0) continue;
    const int32_t left = path->points[i].at.x;
    uint32_t first = i;
    while (first > 0 && y(first) < lowest && y(first - 1) > y(first)) --first;
    while (i + 1 < path->count && y(i) < 0) ++i;
    const bool there = static_cast<float>(std::abs(path->points[i].at.x - left)) < kThere * keyWidth;
    while (i + 1 < path->count && y(i) < lowest && y(i + 1) > y(i)) ++i;
    const float highest = -(there ? kMissedThere : kMissed) * keyWidth;
    const bool meant = std::any_of(path->events, path->events + path->eventCount, [&](const VkEvent& event) {
      const int16_t at = y(event.index);
      return IsTurn(event) && event.index > first && event.index < i && at < 0 && at > highest;
    });
    if (first < i && !meant) Straighten(path, first, i);
  }
}
