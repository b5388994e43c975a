// The learned touch model of all keyboards, kept in a file from one run of the service to the next.
#pragma once

#include "engine/core/buffer/input_symbols.h"

RN5Status PYM_Keylearn_Init();
// Writes the model and takes it away from the inputs that use it. One that can't be written waits for the next start.
void PYM_Keylearn_Exit();

// Taps of this input are learned from now on.
void AttachTouchModel(RN5WordSymbInfo* input);
