// Binds handwriting databases to the block. The images stay where they are and are read in place.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HwrEngineState;

// Both expect the language in the state and return a status.
int16_t hcrLoadDbCJK(Bytes database, Bytes dictionary, HwrEngineState* state);
int16_t hcrLoadDbEur(Bytes database, HwrEngineState* state);

// How lines are cut and candidates are rescored, by language, mode and range.
void hcrSetSegmentParam(HwrEngineState* state);
void hcrSetPostprocParam(HwrEngineState* state);
