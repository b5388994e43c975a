// How symbols are put into the buffer, for the files that fill it. Nothing here checks anything.
#pragma once

#include "engine/core/buffer/input_symbols.h"

namespace core {

void AppendExplicitSymbol(RN5WordSymbInfo* info, uint16_t symbol, uint32_t shiftState);

// RN5LockWord behind its checks of the arguments.
RN5Status LockInput(RN5WordSymbInfo* info, const RN5SymbWord& word);

// The input takes the case that its list was given, and so do the letters to come.
void ApplyRecaseRequest(RN5WordSymbInfo* info);

}  // namespace core
