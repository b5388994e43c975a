// Binds handwriting databases to the block. The images stay where they are and are read in place.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HwrEngineState;

// An image opens with a table of offsets: section i lies from word i to word i + 1. Empty when absent; an offset that
// is 0 or descends says that it is.
Bytes HwrSection(Bytes image, int index);
// The language, which opens section 0.
uint16_t HwrImageLanguage(Bytes image);

// Both expect the language in the state and return a status.
int16_t hcrLoadDbCJK(Bytes database, Bytes dictionary, HwrEngineState* state);
int16_t hcrLoadDbEur(Bytes database, HwrEngineState* state);

// How lines are cut and candidates are rescored, by language, mode and range.
void hcrSetSegmentParam(HwrEngineState* state);
void hcrSetPostprocParam(HwrEngineState* state);
