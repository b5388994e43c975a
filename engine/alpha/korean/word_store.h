// The learning word store (engine/alpha/store/store.h) for Korean: texts are Hangul, the store holds marked keys.
//
// A word has other keys on each kind of keypad. The store learns and forgets both forms, so that nothing is lost when
// the user changes between them.
//
// No Java method leads here.
#pragma once

#include "engine/alpha/korean/record.h"

uint32_t RN5KDLMGetDataSize();
uint32_t RN5KDLMInit(RN5KLingInfo* korean, uint8_t* buffer, uint32_t size);
uint32_t RN5KDLMReset(RN5KLingInfo* korean);

// ---- Words ----

uint32_t RN5KDLMAddWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length);
uint32_t RN5KDLMDeleteWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length);
uint32_t RN5KDLMFindWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length);
uint32_t RN5KDLMGetWordCount(RN5KLingInfo* korean, uint32_t* count);
// As RN5AWDLMGetWord: `length` 0 begins anew.
uint32_t RN5KDLMGetWord(RN5KLingInfo* korean, uint16_t* text, uint32_t capacity, uint32_t* length, uint8_t forward);
// As RN5AWDLMScanBuf, in the scheme in force.
uint32_t RN5KDLMScanBuf(RN5KLingInfo* korean, const uint16_t* text, uint32_t length, uint32_t start, uint32_t end,
                        uint8_t asTyped, uint8_t keepsMarks, uint8_t onlyOnce, uint8_t checksLanguage);

// ---- Categories ----

uint32_t RN5KDLMGetCategoryCount(RN5KLingInfo* korean, uint16_t* count);
uint32_t RN5KDLMGetCategory(RN5KLingInfo* korean, uint32_t index, uint16_t* id, uint16_t* first, uint32_t firstRoom,
                            uint16_t* firstLength, uint16_t* second, uint32_t secondRoom, uint16_t* secondLength);
uint32_t RN5KDLMGetCategoryState(RN5KLingInfo* korean, uint32_t id, uint8_t* state);
uint32_t RN5KDLMSetCategoryState(RN5KLingInfo* korean, uint32_t id, uint8_t state);
uint32_t RN5KDLMDeleteCategory(RN5KLingInfo* korean, uint32_t id);
uint32_t RN5KDLMAddCategoryInfo(RN5KLingInfo* korean, uint32_t id, float firstWeight, uint32_t flags, uint8_t state,
                                const uint16_t* first, uint32_t firstLength, const uint16_t* second,
                                uint32_t secondLength);
// `language`: kKoStandardDatabase or kKoTrikeyDatabase, in whose keys the word is learned.
uint32_t RN5KDLMAddCategoryWord(RN5KLingInfo* korean, uint32_t category, uint32_t language, const uint16_t* word,
                                uint32_t length, uint32_t count, uint32_t type);
uint32_t RN5KDLMAddCategoryPrediction(RN5KLingInfo* korean, uint32_t category, uint32_t language, uint32_t order,
                                      const uint16_t* context, uint32_t contextLength, const uint16_t* word,
                                      uint32_t length, uint32_t count, uint32_t type);

// ---- Other stores ----

uint32_t RN5KDLMGetExportMaxDataSize(RN5KLingInfo* korean, uint32_t* size);
uint32_t RN5KDLMExport(RN5KLingInfo* korean, uint8_t* buffer, uint32_t room, uint32_t* size);
uint32_t RN5KDLMImport(RN5KLingInfo* korean, const uint8_t* image, uint32_t length);
uint32_t RN5KDLMRegisterForEvents(RN5KLingInfo* korean, RN5AWEventCallback send, void* data);
uint32_t RN5KDLMExportAsEvents(RN5KLingInfo* korean, uint8_t filter, uint32_t category);
// New words may come as Hangul.
uint32_t RN5KDLMHandleEvents(RN5KLingInfo* korean, const uint8_t* events, uint32_t length);
