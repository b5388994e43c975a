// Starting a Chinese engine, its options, and the text that precedes the input.
//
// A setter that changes what the list would show forgets the last build and marks the list as stale; the next build
// then begins at the first symbol.
//
// The way of a key press through this folder:
//   cp_build        reads the input as spellings: cs_lattice adds a column for the new key, cs_span finds the phrases
//                   that end there, cs_walk compares one phrase with the keys;
//   cp_fill         fills the list with what is spelled so: sentences (cp_full_sentence), phrases of the database
//                   (cp_phrase_search) and of the user (cp_dictionary_search);
//   cp_candidates   reads the list;
//   cp_selection    takes a phrase and leaves the rest of the input; cp_commit ends the input and learns from it.
#pragma once

#include "engine/chinese/cp_record.h"
#include "engine/core/code_version.h"

// Binds the record to an input buffer, which is kept as it is when it already was in use. `writeData` is handed to the
// dictionaries' write callbacks.
RN5Status RN5CPSysInit(RN5CPLingInfo* ling, RN5WordSymbInfo* info, void* writeData);

// Corrects the caller's sizes; kCheckRecordSize is set when that of RN5CPLingInfo was wrong.
constexpr uint32_t kCheckRecordSize = 0x10000;
uint32_t RN5CPCheckCompileParameters(const RN5CompileSizes& caller, uint32_t* lingInfoSize);

RN5Status RN5CPSetInputMode(RN5CPLingInfo* ling, uint32_t mode);

RN5Status RN5CPSetComponent(RN5CPLingInfo* ling);
RN5Status RN5CPClearComponent(RN5CPLingInfo* ling);
RN5Status RN5CPSetSmartPunct(RN5CPLingInfo* ling);
RN5Status RN5CPClearSmartPunct(RN5CPLingInfo* ling);
RN5Status RN5CPSetNameInput(RN5CPLingInfo* ling);
RN5Status RN5CPClearNameInput(RN5CPLingInfo* ling);
RN5Status RN5CPSetCommonChar(RN5CPLingInfo* ling);
RN5Status RN5CPClearCommonChar(RN5CPLingInfo* ling);
RN5Status RN5CPSetPartialSpell(RN5CPLingInfo* ling);
RN5Status RN5CPClearPartialSpell(RN5CPLingInfo* ling);
RN5Status RN5CPSetFullSentence(RN5CPLingInfo* ling);
RN5Status RN5CPClearFullSentence(RN5CPLingInfo* ling);
RN5Status RN5CPSetSentenceApprox(RN5CPLingInfo* ling);
RN5Status RN5CPClearSentenceApprox(RN5CPLingInfo* ling);
RN5Status RN5CPSetALM(RN5CPLingInfo* ling);
RN5Status RN5CPClearALM(RN5CPLingInfo* ling);

RN5Status RN5CPSetMohuPairs(RN5CPLingInfo* ling, uint16_t pairs);
uint8_t RN5CPIsMohuPairEnabled(const RN5CPLingInfo* ling, uint32_t pair);
RN5Status RN5CPMdbSetPriority(RN5CPLingInfo* ling, uint8_t priority);

// Keeps the last three units, each as a word of its own.
RN5Status RN5CPSetContext(RN5CPLingInfo* ling, const uint16_t* units, uint32_t count);
RN5Status RN5CPClearContext(RN5CPLingInfo* ling);

// ---- For the other parts of the engine ----

// Forgets the last build: its spelling, its list, its lattice.
void RN5_CP_ClearBuildCache(RN5CPLingInfo* ling);
// That, and the list must be built again.
void RN5_CP_Invalidate(RN5CPLingInfo* ling);
void RN5_CP_ClearSelectionHist(RN5CPLingInfo* ling);
// The stroke keys changed: dictionaries are searched from their first stroke zone again.
void RN5_CP_StrokeKeysChangeInit(RN5CPLingInfo* ling);
// A phrase was committed: it follows what the context holds.
void RN5_CP_UpdateContextBuf(RN5CPLingInfo* ling, const uint16_t* units, uint32_t count);
