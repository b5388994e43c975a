// Recognises the ink in the state as one character and writes the candidates into its result buffer.
//
// This room leads prepared ink through the recognisers and the post-processing, with a file for each kind of result.
// A text goes through the segmentation as well.
#pragma once

#include <cstdint>

struct HcrPostInput;
struct HcrSegLineInfo;
struct HwrEngineState;

int16_t hcrRecogChar(HwrEngineState* state);

// Hands a line on to post-processing. The text driver sets `primaryPass` itself.
void hcrInitPostGlobal(HcrPostInput* input, const HcrSegLineInfo& line, HwrEngineState* state);
