// What the input tells the learned touch model, and what it asks it.
//
// No model can be attached yet, so none of these finds a keyboard entry to learn into or to read from; the state
// that lives in the buffer itself is kept all the same.
#pragma once

#include <cstdint>

#include "engine/core/buffer/input_symbols.h"

struct RN5KeyCandidates;
struct RN5TapRecord;

// A model is attached and the current page may be learned.
uint8_t _RN5_WordSymbHasActiveBuffer(const RN5WordSymbInfo* info);
// And the user wants it to learn and to bias taps.
uint8_t _RN5_KLN_UAIsActive(const RN5WordSymbInfo* info);

// `kind` is an RN5TypingEvent; `time` in milliseconds, 0 when unknown.
void _RN5_TypingRhythmEvent(RN5WordSymbInfo* info, uint32_t kind, uint32_t time);
// The user took back a symbol: the tap may not have meant its key.
void _RN5_KLN_LearnFromDeletedSymbol(RN5WordSymbInfo* info, const RN5SymbRecord& symbol);
// New input follows: a deletion just before was a correction.
void _RN5_KLN_NoteNewInput(RN5WordSymbInfo* info);

// Writes into each key's learned bias what earlier taps around this one meant; false when there is no model to ask.
bool _RN5_KLN_BiasCandidates(RN5WordSymbInfo* info, const RN5TapRecord& tap, RN5KeyCandidates* found);
