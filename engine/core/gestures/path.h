// The way of a finger as the gesture search sees it: points at equal distances, whatever the phone reported, and what
// happened on the way.
//
// A finger that means a key turns there or rests; both show in how its speed changes from point to point. Leaving the
// keys upwards and coming back is a sign of its own: the letter below is meant as a capital.
#pragma once

#include <cstdint>

#include "engine/core/gestures/geometry.h"

constexpr uint32_t kMaxPathPoints = 3072;
constexpr uint32_t kPathStep = 5;  // trace units from point to point

struct VkPathPoint {
  VkPoint at;
  uint32_t time;
  int16_t vx, vy;  // how far the finger came in three steps
};

constexpr uint16_t kUsualSpeed = 100, kLowestSpeed = 50, kHighestSpeed = 175;

enum VkEventKind : uint8_t {
  kEventStart = 1,
  kEventEnd = 2,
  kEventCorner = 3,
  kEventCircle = 4,     // drawn around one place: a double letter
  kEventMergedEnd = 6,  // the end together with a turn or a rest just before it
  kEventPause = 7,
  kEventSharpCorner = 8,  // turned and rested
  kEventLeft = 9,         // went up, out of the keys
  kEventCameBack = 10,
  kEventLoop = 12,  // came around without a turn that shows in its speed
};

struct VkEvent {
  uint8_t kind;    // VkEventKind
  uint16_t index;  // of the path's point
  float weight;    // how surely a letter is meant there, and how exactly
  float skipCost;  // of a word that means nothing there
};

// Where the finger turned or rested.
constexpr bool IsTurn(const VkEvent& event) {
  return event.kind == kEventCorner || event.kind == kEventSharpCorner || event.kind == kEventPause;
}

constexpr uint32_t kMaxEvents = 132;

// A measure that rises above a threshold, and where it was highest.
struct VkPeak {
  uint8_t armed;
  uint16_t index;
  uint32_t highest;
  int32_t emitted;  // the last one that became an event, -1 for none
};

struct VkPathState {
  uint32_t count;
  uint8_t overflow;  // the path is longer than any word
  VkPathPoint points[kMaxPathPoints];
  uint32_t eventCount;
  VkEvent events[kMaxEvents];  // in the path's order

  uint16_t speed;        // of the finger, from kLowestSpeed to kHighestSpeed
  uint8_t circledAbove;  // a circle was drawn above the keys: the word is meant in capitals

  // While the path grows.
  VkPoint last;  // reported
  uint32_t lastTime;
  uint32_t startTime;
  uint32_t paused;   // time spent in rests
  uint32_t carried;  // 2048ths behind the last point placed
  int16_t exitLine;  // above it the finger has left the keys
  uint8_t outside;
  VkPeak corner;
  VkPeak pause;
};

// `exitLine` lies above the keys, so below 0. Times are in milliseconds, all 0 when nobody knows them.
void StartPath(VkPathState* path, VkPoint first, uint32_t time, int16_t exitLine);
// Places points on the way to the next point reported.
void ExtendPath(VkPathState* path, VkPoint next, uint32_t time);
// The finger lifted where it was reported last.
void EndPath(VkPathState* path);
// A finger that turns or rests and lifts a little later meant one letter, not two: both become one event. For a
// finished path, after its circles were folded.
void MergeEnd(VkPathState* path);
// Keeps the path's order, and gives the event the weight and the cost of its kind. Null when there were too many, which
// ends the search.
VkEvent* AddEvent(VkPathState* path, VkEventKind kind, uint32_t index);

// How much the finger's speed changed behind a point, as a square.
uint32_t EnergyAt(const VkPathState& path, uint32_t index);
// The way along the path, in eighths.
uint32_t _VkPath_ArcLength(const VkPathState& path, uint32_t first, uint32_t last);
