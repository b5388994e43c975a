// The keyboard that Java describes key by key, for traces and taps.
//
// It serves the language in use: with every change of mode an adapter says which input it fills and how candidates are
// built from it.
#pragma once

#include <cstdint>

#include "engine/core/buffer/input_symbols.h"

using BuildCandidates = RN5Status (*)();

void setTraceInfo(uint32_t keyboard, RN5WordSymbInfo* input, BuildCandidates build, bool keypad);
void setKBDSize(uint16_t width, uint16_t height);
