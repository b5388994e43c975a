// The candidates for the current input: building their list and reading from it.
//
// A build reads the input and fills the list. It holds until the input, a dictionary, an option or the mode changes;
// from then on every question gives kRn5ListStale until the next build.
//
// build.cpp reads the input, fill.cpp asks the sources; selection.h is what happens to a candidate that is chosen.
#pragma once

#include "engine/chinese/state/record.h"

// Brings the list up to date. kRn5AllSelected when selections have taken all input, kRn5InputNotBuildable when the
// input means nothing in this mode, kRn5NoTableForMode. `traceCommand` may be null; it gets the code of the command
// word that a trace ended on, or 0.
RN5Status RN5CPBuildSelectionList(RN5CPLingInfo* ling, uint16_t* traceCommand);
// The same answer without a list: for input that is only tried. The next build makes up for it.
RN5Status RN5CPReadInput(RN5CPLingInfo* ling, uint16_t* traceCommand);

// How many there are now. After a change of the prefix: 0 until one has been fetched.
RN5Status RN5CPGetPhraseCount(const RN5CPLingInfo* ling, uint16_t* count);
// `spell` and `source` (RN5CPSource, without the slot) may be null. The last 32 symbols of the spelling are marks, one
// for each character (RN5CPSpellMark).
RN5Status RN5CPGetPhrase(RN5CPLingInfo* ling, uint32_t index, RN5CPPhrase* phrase, RN5CPExternalSpell* spell,
                         uint32_t* source);

enum RN5CPSpellMark : uint16_t { kCpNotTyped = 0, kCpTypedInPart = 1, kCpTypedWhole = 2 };
constexpr uint32_t kCpSpellMarks = 192;  // where they begin

// The spelling of the whole input.
RN5Status RN5CPGetSpell(RN5CPLingInfo* ling, RN5CPExternalSpell* out);

// ---- Prefixes: readings of the input's beginning ----

uint32_t RN5CPGetPrefixCount(const RN5CPLingInfo* ling);
RN5Status RN5CPGetPrefix(const RN5CPLingInfo* ling, uint32_t index, RN5CPExternalSpell* out);
RN5Status RN5CPGetActivePrefixIndex(const RN5CPLingInfo* ling, uint8_t* index);
uint8_t RN5CPHasBilingualPrefix(const RN5CPLingInfo* ling);

// Narrows the list to one reading of the input's beginning, by its place among the prefixes or kCpBilingualPrefix.
RN5Status RN5CPSetActivePrefix(RN5CPLingInfo* ling, uint32_t index);
RN5Status RN5CPClearActivePrefix(RN5CPLingInfo* ling);

// ---- For the other parts of the engine ----

// kRn5NotInitialised, kRn5ListStale or kRn5TraceCommand when the list can't be asked.
RN5Status _RN5_CP_CheckList(const RN5CPLingInfo* ling);
// Fills the main list when it is empty. Whether there is anything in it.
bool RN5_CP_FillSelList(RN5CPLingInfo* ling);
