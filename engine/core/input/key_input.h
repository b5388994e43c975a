// Keys and taps become symbols of the input.
//
// In ambiguous mode a press stands for all characters of its key, and a tap for those of its neighbours too, each
// with a weight. In multitap mode pressing a key again changes the last symbol to the key's next character.
// A function key enters nothing: its character is given back, and the caller does what the key says.
//
// This room is the way from the finger to the input. tap_search.h tells which keys a tap may have meant,
// key_symbols.cpp fills the symbol, multitap.cpp changes it; the second that a key has for that is set in
// platform/one_shot_timer.cpp. Traces end here as well: traces/trace_input.h makes taps of them. What becomes of the
// symbols is the word engines' part: engine/alpha and engine/chinese.
#pragma once

#include <cstdint>

#include "engine/core/input/tap_search.h"
#include "engine/core/keyboards/keyboard.h"
#include "engine/core/symbols/status.h"

// Times are in milliseconds. `acceptIndex` is the candidate that typing on may accept. `functionKey` is 0 unless a
// function key was hit.
RN5Status RN5KDB_ProcessTap(RN5KDBInfo* kdb, uint32_t screenX, uint32_t screenY, uint32_t time, uint8_t acceptIndex,
                            uint16_t* functionKey);
RN5Status RN5KDB_ProcessKey(RN5KDBInfo* kdb, uint16_t keyId, uint32_t time, uint8_t acceptIndex, uint16_t* functionKey);
// Presses the key that carries a character, on request only one that carries it first.
RN5Status RN5KDB_ProcessKeyBySymbol(RN5KDBInfo* kdb, uint16_t symbol, uint32_t time, uint8_t acceptIndex,
                                    uint16_t* functionKey, uint8_t firstCharOnly);

// The key that a tap would hit. The next tap nearby counts as one on the same point.
RN5Status RN5KDB_GetKeyPositionByTap(RN5KDBInfo* kdb, uint32_t screenX, uint32_t screenY, RN5KDBKeyPosition* position);

// Ends a multitap sequence: the same key starts a new symbol. It may read a keyboard, so it is no work for a signal
// handler; whoever takes the input thread's next call runs it first.
RN5Status RN5KDB_TimeOut(RN5KDBInfo* kdb);
// Whether the same key would change the last symbol: it left that one, and nothing was deleted or added since.
bool _RN5KDB_IsKeyPending(const RN5KDBInfo* kdb);
// The characters that the key being pressed cycles through, and which of them stands in the input.
RN5Status RN5KDB_GetMultiTapSequence(RN5KDBInfo* kdb, uint16_t* chars, uint32_t capacity, uint32_t* count,
                                     uint32_t* index);
// Presses the last key once more, for a caller that has no use for the letter it left.
RN5Status RN5KDB_PressAgain(RN5KDBInfo* kdb);
// Enters the last key again with its next diacritic. Needs the keyboard's diacritic hooks.
RN5Status RN5KDB_NextDiacritic(RN5KDBInfo* kdb);

// A tap in layout units, for traces that are replayed. Records no typing event.
RN5Status _RN5KDB_ProcessPosition(RN5KDBInfo* kdb, const RN5TapRecord& tap, uint8_t acceptIndex, uint16_t* functionKey);
