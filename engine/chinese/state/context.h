// The text that precedes the input: what follows it is ranked by what came before.
#pragma once

#include "engine/chinese/state/record.h"

// Keeps the last three units, each as a word of its own.
RN5Status RN5CPSetContext(RN5CPLingInfo* ling, const uint16_t* units, uint32_t count);
RN5Status RN5CPClearContext(RN5CPLingInfo* ling);

// A phrase was committed: it follows what the context holds.
void RN5_CP_UpdateContextBuf(RN5CPLingInfo* ling, const uint16_t* units, uint32_t count);
