// The Korean adapter: jamo from keys, Hangul words from jamo, and the words that the user taught.
//
// Owns the engine's instance and the user's dictionary. The statuses are the engine's.
#pragma once

#include <cstdint>

#include "base/bytes.h"
#include "engine/core/symbols/status.h"

struct RN5SymbWord;

RN5Status PYM_KOR_Init();
void PYM_KOR_Exit();
// Reads the database of the keyboard in use unless it is held already; `force` reads it in any case.
RN5Status PYM_KOR_SetLanguage(bool force);
// `prediction`: words are offered; without it the keys are only composed. `keypad`: the phone's.
RN5Status PYM_KOR_SetInputMode(uint8_t prediction, bool keypad);
void PYM_KOR_SetXMLLayoutValue(uint16_t width, uint16_t height);

// One letter, as it stands alone in a text.
RN5Status PYM_KOR_AddOneChar(uint16_t letter);
RN5Status PYM_KOR_ProcessBackspace();
RN5Status PYM_KOR_Reset();
RN5Status PYM_KOR_SetShift();
RN5Status PYM_KOR_SetUnShift();

// The second after a consonant of the keypad is over: the same key starts a new letter. Every call that touches a
// keyboard asks first.
void EndKoreanKeyWhenDue();

// A candidate, or without prediction the composed input as candidate 0. `listed`: a candidate in any case, also when
// nothing is typed. `text` has room for kKoreanText units.
constexpr uint32_t kKoreanText = 256;
RN5Status PYM_KOR_GetPhrase(uint32_t index, uint16_t* text, uint32_t* length, bool listed);
RN5Status PYM_KOR_ChoosePhrase(uint32_t index);
uint8_t PYM_KOR_DefaultIndex();

// Of the text that was composed last: how many units no further key changes, and taking the first ones out of the
// input. A negative count takes all that are complete.
uint32_t PYM_KOR_CompleteLength();
RN5Status PYM_KOR_DeletePreSyms(int32_t count);

RN5Status PYMKORDecodeHangul(const uint16_t* text, uint32_t length, RN5SymbWord* jamo);
RN5Status PYMKORFillContext(const uint16_t* text, uint32_t length);

// The user's words as Java stores them.
RN5Status PYM_KOR_InitUdb(Bytes image);
void PYM_KOR_FreeUdbBuf();
RN5Status KOR_ExportUdb(const char* path);
