// Korean: keys become Hangul, and words of it are completed, corrected and learned.
//
// `RN5KSysInit` binds a record to an input buffer, `RN5KLdbInit` gives it words. Keys come into the buffer as for any
// other language. Then
//   input.h    shows them as Hangul and takes them back syllable by syllable;
//   list.h     lists the words that they may become, with what the user chooses;
//   words.h    tells the engine which text was written, and keeps the user's words;
//   word_store.h  has the word store learn in their place.
// Below these, compose.h makes syllables of keys and jamo.h keys of text, endings.h knows forms of words that no list
// has; record.h has the record.
#pragma once

#include "engine/alpha/korean/record.h"
#include "engine/alpha/setup/system.h"

uint32_t RN5KSysInit(RN5KLingInfo* korean, RN5WordSymbInfo* info, void* userData);

// `number`: kKoStandardDatabase or kKoTrikeyDatabase, which chooses the scheme; else kRn5DatabaseKind. `secondary`: a
// second language beside it, 0 for none.
uint32_t RN5KLdbInit(RN5KLingInfo* korean, RN5AWLdbReadData readData, uint32_t number, uint32_t secondary);
uint32_t RN5KLdbGetVersion(RN5KLingInfo* korean, uint16_t* text, uint32_t capacity, uint16_t* length);
// Changes between the keyboard with vowel keys and the keypad whose vowels have three strokes; kRn5SchemeInUse while
// there is input. When the other database can't be read, all stays as it was.
uint32_t RN5KEnableTrikey(RN5KLingInfo* korean);
uint32_t RN5KDisableTrikey(RN5KLingInfo* korean);

// Binds a dictionary for the user's words, a null one to unbind: a half for each scheme, since they spell words in
// different keys. A half that is damaged becomes an empty one.
constexpr uint32_t kKoRudbMinSize = 20480;
uint32_t RN5KRUDBInit(RN5KLingInfo* korean, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData);
uint32_t RN5KRUDBReset(RN5KLingInfo* korean);  // of the scheme in force
uint32_t RN5KUDBGetWordCount(RN5KLingInfo* korean, uint16_t* count);

// Letters that stand alone are reported as texts have them (U+3131 on).
uint32_t RN5KEnableCompatibilityJamo(RN5KLingInfo* korean);
uint32_t RN5KDisableCompatibilityJamo(RN5KLingInfo* korean);
// Two consonants typed without a vowel may join.
uint32_t RN5KEnableInitialConsonantJoin(RN5KLingInfo* korean);
uint32_t RN5KDisableInitialConsonantJoin(RN5KLingInfo* korean);
uint32_t RN5KEnableContextBasedPrediction(RN5KLingInfo* korean);
uint32_t RN5KDisableContextBasedPrediction(RN5KLingInfo* korean);
uint32_t RN5KEnableNextWordPrediction(RN5KLingInfo* korean, uint32_t first, uint32_t second);
uint32_t RN5KDisableNextWordPrediction(RN5KLingInfo* korean);
uint32_t RN5KSetExactInList(RN5KLingInfo* korean, uint32_t mode);  // 1 or 3

uint32_t RN5KGetCodeVersion(uint16_t* text, uint32_t capacity, uint16_t* length);
// The caller's idea of compile-time sizes, corrected as RN5_CheckCompileParameters does.
uint32_t RN5KCheckCompileParameters(const RN5CompileSizes& caller, uint8_t* mostListed, uint32_t* lingInfo);
