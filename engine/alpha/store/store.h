// The learning word store: the words that the user writes, and what came before them.
//
// It takes the place of user dictionary and context database, and lives in one buffer that the caller owns and may keep
// between runs (tables.h). Whoever learns a word hands it to learning.h; what follows a context is asked of
// prediction.h. Two stores are kept equal by events (sent_events.h, taken_events.h), or copied as an image (image.h).
//
// No Java method leads here.
#pragma once

#include "engine/alpha/records/engine.h"

uint32_t RN5AWDLMGetDataSize();
// Binds a buffer of that size, a null one to unbind. A sound store is kept, damage is mended; anything else is emptied.
// kRn5OldLanguageModel for a store of an older version, which can only be exported.
uint32_t RN5AWDLMInit(RN5AWLingInfo* ling, uint8_t* buffer, uint32_t size);
uint32_t RN5AWDLMReset(RN5AWLingInfo* ling);

// 0 for a word that the user wrote often enough, or added; in any case.
uint32_t RN5AWDLMFindWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);
// What was learned as one language becomes another one's.
uint32_t RN5AWDLMSwapLanguage(RN5AWLingInfo* ling, uint32_t from, uint32_t to);

// The user's own words in alphabetical order, one by one.
uint32_t RN5AWDLMGetWordCount(RN5AWLingInfo* ling, uint32_t* count);
// `length` is that of the last word given, 0 to begin. kRn5NoWord behind the last; kRn5ListingRebuilt when the words
// changed meanwhile: the list begins anew.
uint32_t RN5AWDLMGetWord(RN5AWLingInfo* ling, uint16_t* word, uint32_t room, uint16_t* length, uint8_t forward);

void _RN5AW_DLM_ResetWorkState(RN5AWLingCmnInfo* cmn);
void _RN5AW_DLM_RepairContent(RN5AWLingCmnInfo* cmn);
void _RN5AW_DLM_BuildWordListing(RN5AWLingInfo* ling);
