// How symbols are put into the buffer, for the files that fill it. Nothing here checks anything.
#pragma once

#include "engine/core/input_symbols.h"

namespace core {

// Adds a character and its other case to an alternative that has room for it.
void AddForm(RN5SymbAlt* alternative, uint16_t symbol, uint32_t locale);

// The place behind the last symbol, cleared. It becomes part of the input when the count is raised.
RN5SymbRecord* NextSymbol(RN5WordSymbInfo* info);

void AppendExplicitSymbol(RN5WordSymbInfo* info, uint16_t symbol, uint32_t shiftState);

// RN5LockWord behind its checks of the arguments.
RN5Status LockInput(RN5WordSymbInfo* info, const RN5SymbWord& word);

}  // namespace core
