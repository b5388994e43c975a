// Makes the recogniser's distances comparable between characters and paths, and cuts candidates that are far behind
// the best one.
#pragma once

#include <cstdint>

struct HcrPostInput;

void hcrPostRecogRescoring(HcrPostInput* input);

// Brings a cut candidate back behind the kept ones. Only codes move; the place gets the given score.
void hcrPostReadmitCand(uint16_t* codes, uint16_t* scores, int16_t* count, int at, uint16_t score);
