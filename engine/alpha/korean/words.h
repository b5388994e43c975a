// What the user wrote, and the words that the user taught. Texts are Hangul; the dictionary holds marked keys.
#pragma once

#include "engine/alpha/korean/record.h"
#include "engine/core/keyboards/keyboard.h"

// The text before the cursor ends with this finished word.
uint32_t RN5KNoteHangulDone(RN5KLingInfo* korean, const uint16_t* word, uint32_t length);
// The text before the cursor, for the words that may follow it. An empty one is no context.
uint32_t RN5KFillContextBuffer(RN5KLingInfo* korean, const uint16_t* text, uint32_t length);
// Takes a committed word back as input.
uint32_t RN5KReselectHangul(RN5KLingInfo* korean, RN5KDBInfo* kdb, const uint16_t* word, uint32_t length);

// The keys of a text, with vowels in their own letters or strokes as `trikey` says. kRn5TooManyKeysComposed beyond 64.
uint32_t RN5KDecodeHangul(RN5KLingInfo* korean, const uint16_t* text, uint32_t length, RN5SymbWord* jamo,
                          uint8_t trikey);

uint32_t RN5KUDBAddWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length);
uint32_t RN5KUDBDeleteWord(RN5KLingInfo* korean, const uint16_t* word, uint32_t length);
// Lists the words one by one: the first for a `length` of 0, else the one behind the text given, or before it. `text`
// has room for `capacity` units, at least 64.
uint32_t RN5KUDBGetWord(RN5KLingInfo* korean, uint16_t* text, uint32_t capacity, uint32_t* length, uint8_t backwards);

// The maker's words, offered like those of the database.
uint32_t RN5KRegisterMDB(RN5KLingInfo* korean, RN5KMdbReadData readData, void* data);
uint32_t RN5KUnregisterMDB(RN5KLingInfo* korean);
