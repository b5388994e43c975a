// Directions of short steps without trigonometry: look up the sizes of x and y, then put the signs back.
#pragma once

#include <array>
#include <cstdint>
#include <numbers>

constexpr int32_t kLongestStep = 20;  // of the tables, along x and along y

template <typename Number>
using DirectionTable = std::array<std::array<Number, kLongestStep + 1>, kLongestStep + 1>;

// The cosine of the direction (x, y) times 127, rounded down, is [x][y], the sine [y][x]; both are 0 without a step.
inline constexpr DirectionTable<uint8_t> c_ucChcrFeatCosXY = [] {
  DirectionTable<uint8_t> table{};
  for (int32_t x = 1; x <= kLongestStep; ++x) {
    for (int32_t y = 0; y <= kLongestStep; ++y) {
      uint8_t cosine = 0;
      while ((cosine + 1) * (cosine + 1) * (x * x + y * y) <= 127 * 127 * x * x) ++cosine;
      table[x][y] = cosine;
    }
  }
  return table;
}();

// The angle between the x axis and (x, y) at [x][y], rounded down; 65536 is half a turn.
inline constexpr DirectionTable<uint16_t> kStepAngles = [] {
  DirectionTable<uint16_t> table{};
  for (int32_t x = 1; x <= kLongestStep; ++x) {
    for (int32_t y = 0; y <= x; ++y) {
      // Euler's series for the arctangent of y / x. No angle but those of whole numbers comes closer to one than 0.009.
      const double square = x * x + y * y, ratio = y * y / square;
      double angle = 1e-6, term = x * y / square * 65536 / std::numbers::pi;
      for (int n = 1; n <= 60; ++n) {
        angle += term;
        term *= ratio * 2 * n / (2 * n + 1);
      }
      table[x][y] = static_cast<uint16_t>(angle);
      if (y < x) table[y][x] = static_cast<uint16_t>(32768 - angle + 2e-6);
    }
  }
  return table;
}();
