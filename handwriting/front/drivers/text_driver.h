// Recognises the ink in the state as text: line by line, for languages that are read character by character.
#pragma once

#include <cstdint>

struct HcrPrepLineInfo;
struct HcrSegLineInfo;
struct HwrEngineState;

int16_t hcrRecogTextCJK(HwrEngineState* state);

// Hands a prepared line on to the segmentation. `order` and `rank` take an entry for each stroke.
HcrSegLineInfo hcrInitSegLine(const HcrPrepLineInfo& prepared, uint16_t* order, uint16_t* rank, HwrEngineState* state);
