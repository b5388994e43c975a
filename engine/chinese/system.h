// Starting a Chinese engine: its database, its mode and its options.
//
// A setter that changes what the list would show forgets the last build and marks the list as stale; the next build
// then begins at the first symbol.
//
// The rooms of this folder, each above what it uses, and the header that opens each:
//   list           candidates.h       builds the list for the input, shows it, takes what is chosen and learns from it
//   sources        spelled_phrases.h  candidates of every origin
//   segments       lattice.h          cuts the input into spellings of phrases
//   dictionaries   dictionary.h       phrases of the user and of the maker
//   phrases        search.h           phrases of the database, and the score that each gets
//   database       ldb.h              the language image, read where it lies
//   spelling       spell.h            the alphabet of pinyin, bopomofo and the others
//   state          record.h           all that the engine knows
// A key press goes from list/build.cpp to the lattice, which gets a column for the new key, and with its best readings
// on to list/fill.cpp, which asks the sources.
#pragma once

#include "engine/chinese/state/record.h"
#include "engine/core/buffer/code_version.h"

// Binds the record to an input buffer, which is kept as it is when it already was in use. `writeData` is handed to the
// dictionaries' write callbacks.
RN5Status RN5CPSysInit(RN5CPLingInfo* ling, RN5WordSymbInfo* info, void* writeData);
// Loads the main database, chooses a mode that it serves and compares the dictionaries with it.
RN5Status RN5CPLdbInit(RN5CPLingInfo* ling, uint32_t ldbNumber, RN5CPLdbReadCallback read);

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
// English words among the candidates: in pinyin. They can be switched off there only.
RN5Status RN5CPSetBilingual(RN5CPLingInfo* ling);
RN5Status RN5CPClearBilingual(RN5CPLingInfo* ling);
RN5Status RN5CPSetALM(RN5CPLingInfo* ling);
RN5Status RN5CPClearALM(RN5CPLingInfo* ling);

RN5Status RN5CPSetMohuPairs(RN5CPLingInfo* ling, uint16_t pairs);
uint8_t RN5CPIsMohuPairEnabled(const RN5CPLingInfo* ling, uint32_t pair);
RN5Status RN5CPMdbSetPriority(RN5CPLingInfo* ling, uint8_t priority);
