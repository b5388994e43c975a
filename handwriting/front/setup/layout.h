// Lays out the handwriting block. The size query runs the same routine as the load, so they can't disagree.
#pragma once

#include <cstdint>

#include "handwriting/ground/engine_state.h"

// Both write the offsets of the areas into `map` and return the bytes that the block needs; 0 for a language that has
// no layout. Entries that a language doesn't use are left alone.
uint32_t hcrLayoutCJK(uint32_t* map, uint16_t language);
uint32_t hcrLayoutEur(uint32_t* map, HwrMemStack* scratch);

uint32_t hcrGetGlobalMemSizeCJK(uint16_t language);
uint32_t hcrGetGlobalMemSizeEur();

// Bytes that gestures are recognised in, for ink of n 16-bit values.
constexpr uint32_t hcrGetGestureFeatRamSize(uint32_t n) { return (n / 3 * 2) & ~3u; }
