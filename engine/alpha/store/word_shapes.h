// Cuts a word out of the marks around it, and tells what no word is.
#pragma once

#include "engine/alpha/store/tables.h"

struct ShapedWord {
  const uint16_t* text;
  uint32_t length;
  uint32_t leading;  // marks that were taken off
  uint32_t trailing;
  bool isWhole;  // an address, a phone number, a face: not to be judged further
};
ShapedWord CutWord(const uint16_t* text, uint32_t length);

// "#word" or "@name".
bool IsTag(const uint16_t* word, uint32_t length);
// What is often a slip or rubbish.
bool IsUnlikelyWord(const uint16_t* word, uint32_t length);
// Letters, digits, and no gap that would tear the word apart in the store.
bool MayBeStored(const uint16_t* word, uint32_t length);
// The same, or a mark by itself, which a scan may keep as a word.
bool MayBeRecord(const uint16_t* word, uint32_t length);
// A language that words can be learned in.
bool IsStoreLanguage(uint32_t language);
