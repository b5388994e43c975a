// Recognises a page of European writing with the line recogniser.
#pragma once

#include <cstdint>

struct HwrEngineState;

// Reads the ink in the state and writes the candidates into its result buffer.
int16_t hcrRecogTextEur(HwrEngineState* state);
