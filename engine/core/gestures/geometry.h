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
