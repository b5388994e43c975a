// The way of a finger as the gesture search sees it: points at equal distances, whatever the phone reported.
#pragma once

#include <cstdint>

#include "engine/core/gestures/geometry.h"

constexpr uint32_t kMaxPathPoints = 3072;
constexpr uint32_t kPathStep = 5;  // trace units from point to point

struct VkPathState {
  uint32_t count;
  uint8_t overflow;  // the path is longer than any word
  VkPoint points[kMaxPathPoints];
  VkPoint last;      // reported
  uint32_t carried;  // 2048ths behind the last point placed
};

void StartPath(VkPathState* path, VkPoint first);
// Places points on the way to the next point reported.
void ExtendPath(VkPathState* path, VkPoint next);
// The finger lifted where it was reported last.
void EndPath(VkPathState* path);
