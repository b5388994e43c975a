// Recognises the ink in the state as one character and writes the candidates into its result buffer.
#pragma once

#include <cstdint>

struct HcrPostInput;
struct HcrSegLineInfo;
struct HwrEngineState;

int16_t hcrRecogChar(HwrEngineState* state);

// Hands a line on to post-processing. The text driver sets `primaryPass` itself.
void hcrInitPostGlobal(HcrPostInput* input, const HcrSegLineInfo& line, HwrEngineState* state);
