// Ink as Java sends it becomes ink of the engines: pairs of (x, y), 16 bits each. Where x is 0xFFFF a pair is a mark:
// (0xFFFF, 0) ends a stroke, (0xFFFF, 0xFFFF) the ink.
//
// A finger may leave the writing area over its left or its top edge, and coordinates are below 0 there. No engine knows
// such, and a point at -1 would look like a mark. So this ink is moved into the area as a whole, which keeps its shape.
#pragma once

#include <cstddef>
#include <cstdint>

// How far ink was moved to the right and down.
struct InkShift {
  int x = 0, y = 0;

  explicit operator bool() const { return x != 0 || y != 0; }
};

// Writes so many pairs to `ink`. Ink that has to move begins `margin` units inside the edges then; other ink stays.
InkShift TakeInk(const int32_t* sent, size_t pairCount, int margin, uint16_t* ink);
