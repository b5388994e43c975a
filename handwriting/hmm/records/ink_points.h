// Ink as the recognisers of strokes read it.
//
// x runs to the right, y downwards. A pair whose x is 0xFFFF lifts the pen: (0xFFFF, 0) ends a stroke, (0xFFFF, 0xFFFF)
// the ink. Every count of points includes these pairs, unless it says otherwise.
#pragma once

#include <cstdint>

struct HmmPoint {
  uint16_t x, y;
  bool operator==(const HmmPoint&) const = default;
};

constexpr HmmPoint kStrokeEnd{0xFFFF, 0};
constexpr HmmPoint kInkEnd{0xFFFF, 0xFFFF};

constexpr bool IsPenUp(HmmPoint point) { return point.x == 0xFFFF; }
constexpr bool IsInkEnd(HmmPoint point) { return point == kInkEnd; }

// Records and callers hold ink as a row of numbers.
inline HmmPoint* PointsOf(uint16_t* ink) { return reinterpret_cast<HmmPoint*>(ink); }
inline const HmmPoint* PointsOf(const uint16_t* ink) { return reinterpret_cast<const HmmPoint*>(ink); }
