// Conversions between numbers that are defined for every input.
#pragma once

#include <limits>
#include <type_traits>

// Truncates towards zero. What does not fit becomes the nearest value that does; not-a-number becomes 0.
template <typename Integer, typename Float>
constexpr Integer Saturate(Float value) {
  static_assert(std::is_integral_v<Integer> && std::is_floating_point_v<Float>);
  using Limits = std::numeric_limits<Integer>;
  // The largest value itself may not be a Float; the first one past it is a power of two and always is.
  constexpr Float kPastMax = static_cast<Float>(Limits::max() / 2 + 1) * 2;
  if (!(value == value)) return 0;
  if (value >= kPastMax) return Limits::max();
  if constexpr (std::is_unsigned_v<Integer>) {
    if (value <= 0) return 0;
  } else {
    if (value < static_cast<Float>(Limits::min())) return Limits::min();
  }
  return static_cast<Integer>(value);
}

// The nearest value of `Integer` to an integer of another width or sign.
template <typename Integer, typename Other>
constexpr Integer Clamp(Other value) {
  static_assert(std::is_integral_v<Integer> && std::is_integral_v<Other>);
  using Limits = std::numeric_limits<Integer>;
  if constexpr (std::is_signed_v<Other>) {
    if (value < 0) {
      if constexpr (std::is_unsigned_v<Integer>) {
        return 0;
      } else {
        return static_cast<long long>(value) < static_cast<long long>(Limits::min()) ? Limits::min()
                                                                                     : static_cast<Integer>(value);
      }
    }
  }
  return static_cast<unsigned long long>(value) > static_cast<unsigned long long>(Limits::max())
             ? Limits::max()
             : static_cast<Integer>(value);
}
