// Taps and groups of dots, which are answered before any text is recognised.
#pragma once

#include <cstdint>

// 0: the ink is something else. 0xFFFF: dots that the range has no character for, so the result is empty.
// `pairCount` includes the end pair, as in the ink of a call.
uint16_t hcrPreprocCheckDot(uint16_t language, uint16_t range, const uint16_t* ink, int pairCount, uint16_t refSize);

// How many taps the ink is: strokes that slipped a little at most, and that are too far apart for tiny letters. 0:
// there is something else.
int CountTaps(const uint16_t* ink, int pairCount, int refSize);
