#include "handwriting/ground/ink/fast_sqrt.h"

#include <array>

namespace {

constexpr uint32_t kTableSize = 14400;

// The root moves to r where n passes r * r - r + 1/4, half way between r - 1 and r.
constexpr std::array<uint8_t, kTableSize> kSquareRoots = [] {
  std::array<uint8_t, kTableSize> roots{};
  uint32_t root = 0;
  for (uint32_t n = 0; n < kTableSize; ++n) {
    if (n > root * root + root) ++root;
    roots[n] = static_cast<uint8_t>(root);
  }
  return roots;
}();

}  // namespace

uint16_t FastSqrt(uint32_t n) {
  int k = 0;
  for (uint32_t rest = n; rest > 3; rest >>= 2) ++k;
  // The root lies between 2^k and 2^(k+1); start from the nearer of the two.
  const uint64_t middle = (uint64_t{1} << (2 * k + 1)) + (k > 0 ? uint64_t{1} << (2 * k - 2) : 0);
  const int nearer = n < middle ? k : k + 1;
  uint32_t guess = uint32_t{1} << nearer;
  uint32_t root = (guess + (n >> nearer)) / 2;
  while (root > 0 && (guess > root || guess + 1 < root)) {
    guess = root;
    root = (n / root + root) / 2;
  }
  return static_cast<uint16_t>(root);
}

uint16_t FastSqrt2(uint32_t n) { return n < kTableSize ? kSquareRoots[n] : FastSqrt(n); }
