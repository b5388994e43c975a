// The alphabetic adapter: Latin words from keys, and the words that the user taught.
//
// Owns the engine's instance and its buffers. The statuses are the engine's.
#pragma once

#include <cstdint>

#include "base/bytes.h"
#include "engine/core/symbols/status.h"

struct RN5AWCandWord;
struct RN5WordSymbInfo;

RN5Status PYM_ENG_Init();
void PYM_ENG_Exit();
// Reads the database unless it is held already; `force` reads it in any case.
RN5Status PYM_ENG_SetLanguage(bool force);
// 6: a tap may have meant a neighbouring key; 7: it means its key; 8: phone keypad.
RN5Status PYM_ENG_SetInputMode(uint32_t mode, bool keypad);
void PYM_ENG_SetXMLLayoutValue(uint16_t width, uint16_t height);

// Presses the key of a character. On the full keyboard a letter without one is typed as itself, and so are apostrophes
// and hyphens; other characters enter nothing.
RN5Status PYM_ENG_AddOneChar(uint16_t character);
RN5Status PYM_ENG_ProcessBackspace();
RN5Status PYM_ENG_Reset();
RN5WordSymbInfo* PYM_ENG_Input();

uint8_t PYM_ENG_DefaultIndex();
// Null with every status but kRn5Ok. The word lives until the list changes.
RN5Status PYM_ENG_GetPhrase(uint32_t index, const RN5AWCandWord** word);
RN5Status PYM_ENG_ChoosePhrase(uint32_t index);
RN5Status PYM_ENG_PostShift(uint32_t mode);
RN5Status PYM_ENG_DelUDBPhrase(uint32_t index);

// The user's words as Java stores them: loaded before the start, written on request.
bool PYM_ENG_Load_ExportUdb(Bytes image);
RN5Status ENG_ExportUdbToFile(const char* path);
