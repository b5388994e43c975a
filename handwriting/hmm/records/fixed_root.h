// A square root in fixed point. The models were trained with what it gives.
#pragma once

#include <cstdint>
#include <cstdlib>

// By a polynomial for half the root of the mantissa; each bit that brings the mantissa to its place makes a factor of
// 1 / sqrt(2).
inline int32_t HmmFeatSqrt(int32_t x) {
  constexpr int32_t kHalf = 0x4000, kRootOfHalf = 0x5A82;  // Q15
  int32_t shifts = 0;
  auto mantissa = static_cast<uint32_t>(x);
  for (; shifts < 31 && !(mantissa & 0x40000000); ++shifts) mantissa <<= 1;
  const int32_t t = static_cast<int32_t>(mantissa) >> 16;
  int32_t root = 3401, power = t;
  for (int32_t coefficient : {23837, -22035, 18134, -8790, 1837}) {
    root += (coefficient * power + kHalf) >> 15;
    power = (power * t + kHalf) >> 15;
  }
  if (shifts == 15) return root >> 6;
  int32_t factor = kRootOfHalf;
  for (int32_t i = std::abs(shifts - 14); i > 0; --i) factor = (factor * kRootOfHalf + kHalf) >> 15;
  if (shifts > 14) return ((root * factor) >> 16) + 4;
  return (((1 << 23) / factor >> 1) * root + 0x1000) >> 13;
}
