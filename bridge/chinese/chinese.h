// The Chinese adapter: keys to phrases, and the dictionaries of what the user and the maker taught.
//
// Java numbers its input modes apart from the engine: 0 bopomofo, 1 pinyin, 2 strokes, 3 double pinyin, 4 Cangjie,
// 5 quick Cangjie, 6 traces.
//
// instance.h has the adapter's state, and keyboard.h, above it, the keyboard of each mode. keys.cpp, phrases.cpp,
// dictionaries.cpp and categories.cpp use both but not one another; setup.cpp puts all of them together.
#pragma once

#include <cstdint>

#include "base/bytes.h"
#include "engine/chinese/state/record.h"

// UTF-16 text that lives until the next call.
struct ChineseText {
  const uint16_t* units = nullptr;
  int32_t length = 0;
};

RN5CPLingInfo* PYM_CHN_Ling();  // for calls that need nothing else

// ---- Database and mode: setup.cpp ----

RN5Status PYM_CHN_Init();
void PYM_CHN_Exit();
// `force` reads a database again that is held already. Its user dictionary is attached, the maker dictionary starts
// empty.
RN5Status PYM_CHN_SetLanguage(int32_t database, bool force);
RN5Status PYM_CHN_SetInputMode(uint32_t mode, bool keypad);

// ---- Keyboard and keys: keyboard.cpp, keys.cpp ----

void PYM_CHN_SetXMLLayoutValue(uint16_t width, uint16_t height);
void PYM_CHN_DoublePY_SetSolution(uint32_t scheme);
// Taps may mean neighbouring keys.
RN5Status PYM_CHN_EnableErrorCorrect(bool on);

void PYM_CHN_Reset();
RN5Status PYM_CHN_AddOneChar(uint16_t unit);
void PYM_CHN_ProcessBackspace();

// ---- Candidates: phrases.cpp ----

// `type` is the candidate's source.
RN5Status PYM_CHN_GetPhrase(uint32_t index, ChineseText* text, uint32_t* type);
// 101 when the choice took the last of the input: the text is committed and stands as the spelling.
RN5Status PYM_CHN_ChoosePhrase(uint32_t index);
// The chosen part and the spelling of the rest, as the user reads it.
ChineseText PYM_CHN_GetSpell();
ChineseText PYM_CHN_RefinedSpell();  // as last made
// The letters of an initial whose final is still to come. A length of -1 outside double pinyin.
ChineseText PYM_CHN_DoublePY_GetLastInitial();

ChineseText PYM_CHN_GetPrefix(uint32_t index);
RN5Status PYM_CHN_SetActivePrefix(uint32_t index);
// Offers what may follow the text before the cursor.
RN5Status PYM_CHN_PreparePrediction(const uint16_t* context, uint32_t length);
RN5Status PYM_CHN_EnableFullSentence(bool on);

RN5Status PYM_CHN_GetSpelling(uint16_t character, uint32_t index, RN5CPExternalSpell* spelling);
// In place.
RN5Status PYM_CHN_SimplifiedToTraditional(uint16_t* units, uint32_t count);
RN5Status PYM_CHN_TraditionalToSimplified(uint16_t* units, uint32_t count);

// ---- Dictionaries: dictionaries.cpp ----

RN5Status PYM_CHN_DelUDBPhrase(uint32_t index);
// Both keep a copy for the next time the database is selected and return how much they took.
uint32_t PYM_CHN_InitUdb(int32_t database, Bytes image);
uint32_t PYM_CHN_Load_ExportUdb(int32_t database, Bytes text);
void PYM_CHN_FreeUdbBuf();
RN5Status CHN_ExportUdb(int32_t database, const char* path);

// What is too long for a record is cut.
RN5Status CHN_MdbAddPhrase(const uint16_t* phrase, uint32_t length, const uint16_t* spelling, uint32_t spellingLength);
RN5Status CHN_MdbDeletePhrase(const uint16_t* phrase, uint32_t length);
RN5Status CHN_ResetMdb();
RN5Status CHN_ImportMdb(const char* path);
RN5Status CHN_ExportMdb(const char* path);
