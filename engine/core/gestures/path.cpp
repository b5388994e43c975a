/*
 * Turns the raw positions of a finger into evenly spaced points and marks events on them, such as
 * corners, rests and leaving the keys. StartPath comes first, then ExtendPath for the positions
 * that follow, then EndPath; MergeEnd works on the finished events. Points after the first get a
 * speed from those before them and feed two peak followers, one for changes of speed and one for
 * time spent, which hand over a peak only once it has passed. A full array sets `overflow`, and
 * ExtendPath then places nothing more.
 */
#include "engine/core/gestures/path.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr uint32_t kWindow = 3;       // steps over which speed is taken
constexpr uint32_t kTimedPoints = 8;  // a pause is seen in the time that these took

// ---- Events ----

VkEvent* FindNear(VkPathState* path, uint32_t index, uint8_t kind, uint32_t units) {
  const VkPoint at = path->points[index].at;
  for (uint32_t i = path->eventCount; i > 0; --i) {
    VkEvent& event = path->events[i - 1];
    if (event.kind == kind && _RN5Vk_PointDistanceApprox(path->points[event.index].at, at) < units) return &event;
  }
  return nullptr;
}

bool IsAtStart(VkPathState* path, uint32_t index) { return index <= 3 && FindNear(path, index, kEventStart, 18); }

// A turn where the finger rests as well is one event.
void _VkEvent_MakeSharp(VkEvent* event, const VkEvent& corner) {
  constexpr float kShare = 0.67f;
  constexpr float kMostCost = 0.2f;
  event->kind = kEventSharpCorner;
  // AddPause passes the same event twice, which works because each field is read before it is
  // overwritten. A corner of weight 7 and cost 1 becomes 4.69 and, capped, 0.2.
  event->weight = corner.weight * kShare;
  event->skipCost = std::min(corner.skipCost * kShare, kMostCost);
}

void AddCorner(VkPathState* path, uint32_t index, uint32_t energy) {
  if (IsAtStart(path, index)) return;
  // 0 at the threshold of 225 and 1 at 900, where the speed changed by 30: the weight goes from 4
  // to 7, the cost from 0.35 to 1, and both rise further beyond that.
  const float clear = (static_cast<float>(energy) - 225) / 675;
  const VkEvent corner = {kEventCorner, 0, 4 + 3 * clear, 0.35f + 0.65f * clear};
  if (VkEvent* pause = FindNear(path, index, kEventPause, 16)) {
    _VkEvent_MakeSharp(pause, corner);
  } else if (VkEvent* added = AddEvent(path, kEventCorner, index)) {
    added->weight = corner.weight;
    added->skipCost = corner.skipCost;
  }
}

void AddPause(VkPathState* path, uint32_t index, uint32_t span) {
  // Counts even at the start, where no event is made, since SpeedOf takes the rests off the
  // duration.
  path->paused += span;
  if (IsAtStart(path, index)) return;
  if (VkEvent* corner = FindNear(path, index, kEventCorner, 16)) {
    _VkEvent_MakeSharp(corner, *corner);
  } else {
    AddEvent(path, kEventPause, index);
  }
}

struct Thresholds {
  uint32_t high, low;
  bool fades;  // up to half of a peak, what follows it belongs to it
};
constexpr Thresholds kCorner = {225, 60, false};
constexpr Thresholds kPause = {250, 250, true};

// Hands over a peak once the measure has fallen to half of it, or below the threshold.
template <typename Emit>
void Follow(VkPeak* peak, uint32_t index, uint32_t value, const Thresholds& thresholds, const Emit& emit) {
  if (!peak->armed) {
    if (value < thresholds.high) return;
    peak->armed = 1;
    peak->index = static_cast<uint16_t>(index);
    peak->highest = value;
    return;
  }
  if (value > peak->highest) {
    peak->index = static_cast<uint16_t>(index);
    peak->highest = value;
    return;
  }
  const bool over = value < thresholds.low;
  const bool known = peak->emitted == peak->index;
  // A corner peak of 300 is handed over at 149. Once handed over, it only waits for a higher value
  // or for one below `low`.
  if (!over && (known || value >= peak->highest / 2)) return;
  if (!known) emit(peak->index, peak->highest);
  peak->emitted = peak->index;
  peak->armed = !over;
  // Still armed, a corner must exceed 225 to be a new peak, but after a rest of 800 the next must
  // exceed 400.
  peak->highest = thresholds.fades ? peak->highest / 2 : thresholds.high;
}

void FollowCorner(VkPathState* path, uint32_t index, uint32_t energy) {
  Follow(&path->corner, index, energy, kCorner,
         [path](uint32_t at, uint32_t highest) { AddCorner(path, at, highest); });
}

// How much the speed changed between two points, as a square.
uint32_t EnergyBetween(const VkPathPoint& from, const VkPathPoint& to) {
  const int32_t ax = to.vx - from.vx;
  const int32_t ay = to.vy - from.vy;
  return static_cast<uint32_t>(ax * ax + ay * ay);
}

// ---- Leaving the keys ----

void WatchExit(VkPathState* path, uint32_t index) {
  const int16_t y = path->points[index].at.y;
  if (!path->outside && index > 0 && y < path->exitLine) {
    // The event belongs where the finger left, not where that was noticed: with an exit line of
    // -40 and heights of 3, -10 and -50, the third point puts it at the first.
    uint32_t from = index;
    while (from > 0 && path->points[from].at.y < 0) --from;
    path->outside = 1;
    AddEvent(path, kEventLeft, from);
  } else if (path->outside && y >= 0) {
    path->outside = 0;
    AddEvent(path, kEventCameBack, index);
  }
}

// ---- Points ----

void Place(VkPathState* path, VkPoint at, uint32_t time) {
  const uint32_t index = path->count;
  if (index == kMaxPathPoints) {
    path->overflow = 1;
    return;
  }
  VkPathPoint& point = path->points[path->count++];
  point = {at, time, 0, 0};
  WatchExit(path, index);
  if (index == 0) return;
  // Points 1 and 2 have no three steps behind them, so their one step counts three times to
  // compare with later speeds.
  const uint32_t steps = index < kWindow ? 1 : kWindow;
  const int32_t scale = static_cast<int32_t>(kWindow / steps);
  const VkPathPoint& before = path->points[index - steps];
  point.vx = static_cast<int16_t>((at.x - before.at.x) * scale);
  point.vy = static_cast<int16_t>((at.y - before.at.y) * scale);
  // A speed covers the steps before its point, so this compares the ways into and out of the point
  // three back. Point 0 has no speed and would pass for a corner, so it is left out.
  if (index > kWindow) FollowCorner(path, index - kWindow, EnergyBetween(path->points[index - kWindow], point));
  if (index >= kTimedPoints) {
    // Eight points span seven steps: at index 10 this is the time since point 3, and the rest is
    // put at point 6.
    const uint32_t span = time - path->points[index - kTimedPoints + 1].time;
    Follow(&path->pause, index - kTimedPoints / 2, span, kPause,
           [path](uint32_t pausedAt, uint32_t longest) { AddPause(path, pausedAt, longest); });
  }
}

// `share` of `whole` from b back towards a, rounded to the nearest.
int64_t Between(int64_t a, int64_t b, uint32_t share, uint32_t whole) {
  const int64_t way = (a - b) * share;
  // Division cuts towards zero, so half is added away from it: 10 / 4 gives 3, and -10 / 4 gives
  // -3.
  const int64_t half = way < 0 ? -int64_t{whole / 2} : int64_t{whole / 2};
  return b + (way + half) / static_cast<int64_t>(whole);
}

// The way's length over the time that it took, without the rests. Without times a finger is a usual one.
uint16_t SpeedOf(const VkPathState& path) {
  const int64_t duration = int64_t{path.lastTime} - path.startTime - path.paused;
  if (duration <= 0) return kUsualSpeed;
  const int64_t length = (_VkPath_ArcLength(path, 0, path.count - 1) + 4) / 8;
  const int64_t speed = length * 100 / duration;
  if (speed >= 200) return kHighestSpeed;
  if (speed <= 5) return kLowestSpeed;
  // Two slopes that meet at 100 for a speed of 20. A speed of 12 gives 50 + 23 = 73.
  return static_cast<uint16_t>(speed < 20 ? 50 + (speed - 5) * 50 / 15 : 100 + (speed - 20) * 75 / 180);
}

struct KindSettings {
  float weight, skipCost;
};

constexpr KindSettings SettingsOf(VkEventKind kind) {
  switch (kind) {
    case kEventStart:
      return {6, 3};
    case kEventEnd:
      return {4.5f, 1.6f};
    case kEventCircle:
      return {9, 1.4f};
    case kEventPause:
      return {3, 0.25f};
    case kEventLoop:
      return {0, 1};
    default:
      return {0, 0};
  }
}

}  // namespace

uint32_t EnergyAt(const VkPathState& path, uint32_t index) {
  return EnergyBetween(path.points[index], path.points[std::min(index + kWindow, path.count - 1)]);
}

uint32_t _VkPath_ArcLength(const VkPathState& path, uint32_t first, uint32_t last) {
  uint64_t length = 0;  // 2048ths
  for (uint32_t i = first; i < last; ++i) length += _VkPoint_DistanceFine(path.points[i].at, path.points[i + 1].at);
  return static_cast<uint32_t>((length + 128) / 256);
}

// A peak is only known for one once it is over, so events come out of order.
VkEvent* AddEvent(VkPathState* path, VkEventKind kind, uint32_t index) {
  if (path->eventCount == kMaxEvents) {
    path->overflow = 1;
    return nullptr;
  }
  VkEvent* const end = path->events + path->eventCount++;
  // Events with the same index keep the order in which they were added.
  VkEvent* place = end;
  while (place != path->events && place[-1].index > index) --place;
  std::copy_backward(place, end, end + 1);
  const KindSettings settings = SettingsOf(kind);
  *place = {kind, static_cast<uint16_t>(index), settings.weight, settings.skipCost};
  return place;
}

void StartPath(VkPathState* path, VkPoint first, uint32_t time, int16_t exitLine) {
  path->count = path->eventCount = path->carried = 0;
  path->overflow = path->outside = path->circledAbove = 0;
  path->corner = path->pause = {0, 0, 0, -1};
  path->last = first;
  path->lastTime = path->startTime = time;
  path->paused = 0;
  path->exitLine = exitLine;
  AddEvent(path, kEventStart, 0);
  Place(path, first, time);
}

void ExtendPath(VkPathState* path, VkPoint next, uint32_t time) {
  constexpr uint32_t kStep = kPathStep * 2048;
  if (next.x == path->last.x && next.y == path->last.y) {
    // Without this, the time of a rest would be spread over the next movement instead of falling
    // before it.
    path->lastTime = time;
    return;
  }
  const uint32_t length = _VkPoint_DistanceFine(path->last, next);
  uint64_t left = uint64_t{path->carried} + length;
  // `carried` is less than a step, so each point lies within this segment and `length` isn't 0
  // when Between divides by it. With 0.6 steps carried and 1.5 new ones, points lie 1.1 and 0.1
  // steps before `next`, and 0.1 is carried on.
  while (left >= kStep && !path->overflow) {
    left -= kStep;
    const uint32_t back = static_cast<uint32_t>(left);
    const VkPoint at = {static_cast<int16_t>(Between(path->last.x, next.x, back, length)),
                        static_cast<int16_t>(Between(path->last.y, next.y, back, length))};
    Place(path, at, static_cast<uint32_t>(Between(path->lastTime, time, back, length)));
  }
  path->carried = static_cast<uint32_t>(left);
  path->last = next;
  path->lastTime = time;
}

void EndPath(VkPathState* path) {
  if (path->carried != 0) Place(path, path->last, path->lastTime);
  if (path->overflow) return;
  const uint32_t last = path->count - 1;
  // Place needs three further points to judge a corner, so the last ones are still open: if `last`
  // is 10, points 8 and 9 are compared with it.
  for (uint32_t i = last > kWindow ? last - kWindow + 1 : last; i < last; ++i) {
    FollowCorner(path, i, EnergyBetween(path->points[i], path->points[last]));
  }
  // A peak that hasn't fallen yet would otherwise be lost.
  if (path->corner.armed && path->corner.emitted != path->corner.index) {
    AddCorner(path, path->corner.index, path->corner.highest);
  }
  path->speed = SpeedOf(*path);
  AddEvent(path, kEventEnd, last);
}

void MergeEnd(VkPathState* path) {
  constexpr int32_t kMostPoints = 5;
  constexpr uint32_t kMostUnits = 20;
  if (path->eventCount < 2) return;
  const VkEvent end = path->events[path->eventCount - 1];
  VkEvent& before = path->events[path->eventCount - 2];
  const uint32_t apart = _RN5Vk_PointDistanceApprox(path->points[before.index].at, path->points[end.index].at);
  if (end.kind != kEventEnd || !IsTurn(before) || end.index - before.index > kMostPoints || apart > kMostUnits) return;
  // At 10 units the share is 0.5, so an end of weight 4.5 and cost 1.6 leaves 1.125 and 0.16 at
  // the turn's index.
  const float share = apart < 2 ? 0.05f : static_cast<float>(apart) / kMostUnits;
  before = {kEventMergedEnd, before.index, end.weight * share * 0.5f, end.skipCost * share * 0.2f};
  --path->eventCount;
}
