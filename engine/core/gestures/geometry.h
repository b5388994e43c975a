// Integer geometry of gestures, the same on every machine and without square roots.
//
// Positions are in trace units: the keys of a keyboard are 240 of them wide. Distances come in whole units, in eighths
// and in 2048ths; all are off by less than a thousandth.
#pragma once

#include <cstdint>

struct VkPoint {
  int16_t x, y;
};

uint16_t _RN5Vk_PointDistanceApprox(VkPoint a, VkPoint b);
uint16_t _VkPoint_DistanceEighths(VkPoint a, VkPoint b);  // never 0
uint32_t _VkPoint_DistanceFine(VkPoint a, VkPoint b);     // 2048ths

// Where a way leads.
struct VkVector {
  int16_t x, y;     // scaled to a length of 115
  uint16_t length;  // whole units
};
VkVector _RN5Vk_SegmentDirection(VkPoint from, VkPoint to);
// Between the tips of two directions: 0 for the same one, 230 for opposite ones.
uint16_t _VkVector_Distance(const VkVector& a, const VkVector& b);

// Whether a way that goes from a to b and later from c to d crosses itself, and where.
enum VkCrossing : uint8_t {
  kCrossNever,
  kCrossNearA,  // only the later piece reaches the crossing; the earlier one ends at a, or at b, short of it
  kCrossNearB,
  kCrossNearC,
  kCrossNearD,
  kCrossBoth,
};
// `reach`, in eighths: how near is near enough.
VkCrossing _VkPoint_intersectionPoint(uint32_t reach, VkPoint a, VkPoint b, VkPoint c, VkPoint d, VkPoint* crossing);
