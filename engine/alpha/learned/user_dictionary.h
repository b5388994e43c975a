// The user dictionary: the words that the user taught, in a buffer that the caller owns and may store.
//
// The buffer describes itself. It outlives the engine, which takes it back as it was as long as its checksum holds.
// Words have a frequency that grows with use and fades with time; a full dictionary forgets the rarest: user_words.cpp.
#pragma once

#include "engine/alpha/records/engine.h"

constexpr uint32_t kRudbMinSize = 10240;

// Binds a buffer, a null one to unbind. Anything but a sound dictionary of this size becomes an empty one.
// kRn5AlreadyAttached when it takes the place of another buffer or size: it is bound all the same.
uint32_t RN5AWRUDBInit(RN5AWLingInfo* ling, uint8_t* buffer, uint16_t size, RN5AWWriteData writeData);
uint32_t RN5AWRUDBReset(RN5AWLingInfo* ling);
// Forgets the user's own words and keeps those of the language databases.
uint32_t RN5AWUDBOnlyReset(RN5AWLingInfo* ling);

// Adds a word or, when it is there already, raises its frequency. Longer words are cut to 64 symbols.
uint32_t RN5AWUDBAddWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);
// Also takes the word out of the context database. kRn5NoWord when the dictionary did not have it, in any case form.
uint32_t RN5AWUDBDeleteWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);
uint32_t RN5AWUDBFindWord(RN5AWLingInfo* ling, const uint16_t* word, uint32_t length);

// Words that the user has confirmed.
uint32_t RN5AWUDBGetWordCount(RN5AWLingInfo* ling, uint16_t* count);
// Lists them one by one. `word` is a length and room for `capacity` symbols, at least 64: the first word when it comes
// in empty, else the one behind the last word given, or before it. kRn5NoWord behind the last.
uint32_t RN5AWUDBGetWord(RN5AWLingInfo* ling, uint16_t* word, uint32_t capacity, uint8_t backwards);
