// Recognises the ink in the state as text: line by line, for languages that are read character by character.
#pragma once

#include <cstdint>

struct HwrEngineState;

int16_t hcrRecogTextCJK(HwrEngineState* state);
