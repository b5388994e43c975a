// The alphabetic language database: one read-only image for each language, read where it lies.
//
// A callback hands the image over; validating a language checks it and fills the tables of `RN5AWLdbState`.
// Whatever reads words calls `_RN5AWLdbEnsureLanguage` first, which validates only when another language is in force.
//
// This room reads the image and judges no input. Go on with lookup.h (is this a word?), walk.h (which words have these
// symbols?) or language_model.h (which word follows?).
#pragma once

#include <algorithm>

#include "base/bytes.h"
#include "engine/alpha/records/engine.h"

uint32_t RN5AWLdbInit(RN5AWLingInfo* ling, RN5AWLdbReadData readData);
// Checks the checksum of the image that the callback gives. Leaves no database in force.
uint32_t RN5AWLdbValidate(RN5AWLingInfo* ling, uint32_t language, RN5AWLdbReadData readData);
// The database versions of the languages in force. Needs room for at least 100 units.
uint32_t RN5AWLdbGetVersion(RN5AWLingInfo* ling, uint16_t* text, uint32_t capacity, uint16_t* length);

uint32_t RN5AWRegisterMDB(RN5AWLingInfo* ling, RN5AWMdbReadData readData);
uint32_t RN5AWUnregisterMDB(RN5AWLingInfo* ling);

// Reads the database of a language, whatever is in force now.
uint32_t _RN5AWLdbActivate(RN5AWLingInfo* ling, uint32_t language);
// The same, unless that language is in force already. kRn5NotInitialised while the databases are disabled.
uint32_t _RN5AWLdbEnsureLanguage(RN5AWLingInfo* ling, uint32_t language);

// A database image is about to be freed: forgets it when this record reads it.
void _RN5AWLdbForget(RN5AWLingInfo* ling);

// The part of the image that the first module of a type takes, from its type byte on; empty when there is none.
Bytes _RN5AWLdbModule(const RN5AWLingInfo* ling, uint8_t type);
// Module `number` of the chain, from 0; empty behind the last one.
Bytes _RN5AWLdbModuleAt(const RN5AWLingInfo* ling, uint32_t number);
inline Bytes _RN5AWLdbImage(const RN5AWLingInfo* ling) { return Bytes(ling->ldbData, ling->ldbSize); }
// Copies symbols out of an image; false when they don't lie in it.
inline bool _RN5AWLdbReadSymbols(Bytes image, size_t at, uint32_t count, uint16_t* symbols) {
  const Be16* text = image.all<Be16>(at, count);
  if (text) std::copy_n(text, count, symbols);
  return text != nullptr;
}

// Reads the parameters of the modules, at validation: kRn5DatabaseVersion or kRn5DatabaseDamaged when they don't hold
// what the engine expects.
uint32_t _RN5AWLdbReadModules(RN5AWLingInfo* ling);
// Finds the list of shortcuts, and tells whoever keeps the user's choice among them.
void _RN5AWSetUpLdbSubstitutions(RN5AWLingInfo* ling);
// Reads a word list's tables, and the symbols when `symbols` is given; otherwise they are skipped.
uint32_t _RN5AWLdbReadSymbolTables(Bytes image, size_t at, uint32_t language, RN5AWLdbWordList* list,
                                   RN5AWLdbSymbols* symbols);

// 1 when context-based prediction can use the database of the primary language.
uint32_t _RN5AWLdbHasLmModules(RN5AWLingInfo* ling);
// 1 when a finished text can't be judged by it: buffers of learned words stand in for the model, or there is none.
uint32_t _RN5AWLdbLmUnavailable(RN5AWLingInfo* ling);
// 1 when the database of the active language predicts next words.
uint32_t _RN5AWLdbSupportsNextWord(RN5AWLingInfo* ling);
