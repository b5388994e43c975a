// The segmentation's way to the recogniser of single characters.
#pragma once

#include <cstdint>

struct HwrEngineState;

// Reads the strokes in `ink` as one character. The ink is pairs, closed by (0xFFFF, 0xFFFF), which `pairCount` counts;
// it is lost. Both lists take ten entries and are closed by 0xFFFF when shorter.
// Tests put a recogniser of their own in this function's place, so nothing else may be defined beside it.
void ReadCharacter(HwrEngineState* state, uint16_t* ink, int pairCount, uint16_t* codes, uint16_t* dists);
