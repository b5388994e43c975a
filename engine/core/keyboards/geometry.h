// What is worked out of a page's key rectangles once it is read: the measures that taps and traces use.
#pragma once

#include <cstdint>

#include "engine/core/buffer/keyboard_page.h"

// `fullBox` keeps the regional box at its full size, however close the neighbours are.
void DeriveKeyboardGeometry(RN5KDBPage* page, bool fullBox);

// A box of the given size around a point, cut at 0 and 0xFFFF.
RN5KDBRect BoxAround(uint32_t x, uint32_t y, uint32_t width, uint32_t height);

inline bool OverlapAcross(const RN5KDBRect& a, const RN5KDBRect& b) { return a.left <= b.right && b.left <= a.right; }
inline bool OverlapDown(const RN5KDBRect& a, const RN5KDBRect& b) { return a.top <= b.bottom && b.top <= a.bottom; }

// The area that two rectangles share, 0 when they don't meet.
uint64_t OverlapArea(const RN5KDBRect& a, const RN5KDBRect& b);
