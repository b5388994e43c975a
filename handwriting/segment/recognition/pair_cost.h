// What it costs that one character follows another.
#pragma once

#include <cstdint>

struct HwrEngineState;

// The smaller the likelier. `cap` from 1 to 9 limits the cost in simplified Chinese. Without a model of the language
// every pair costs the same, which neither raises nor lowers the score of a path.
// Tests put costs of their own in this function's place, so nothing else may be defined beside it.
uint32_t PairCost(const HwrEngineState& state, uint16_t previous, uint16_t code, int16_t cap);
