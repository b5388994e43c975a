// What the engine answers, and how large the two blocks are that its host brings.
#pragma once

#include <cstdint>

constexpr uint32_t kCbEngineRamSize = 0x200000;
constexpr uint32_t kCbResultSize = 0x100000;

enum CbStatus : int {
  kCbOk = 0,
  kCbNoInk = 1,
  kCbNull = 2,
  kCbAreaTooLarge = 5,
  kCbNoStyle = 7,
  kCbNoParameter = 8,
  kCbPointsFull = 9,
  kCbStylesFull = 14,
  kCbSegmentsFull = 15,
  kCbDensityTooLarge = 24,
};
