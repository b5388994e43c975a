// Binds the words of a dictionary file to the handwriting block.
#pragma once

#include <cstdint>

#include "base/bytes.h"

struct HcrDictStruct;
struct HcrDictStructW;
struct HwrEngineState;

// The section is the length of a dictionary and the dictionary. European languages have one of 8-bit letters.
// kHwrBadWords when it is damaged.
int16_t hcrPostLoadDict(Bytes section, HwrEngineState* state);

// For Chinese, Japanese and Korean; null when none is bound.
const HcrDictStructW* WordsOf(HwrEngineState* state);
// The same for European languages.
const HcrDictStruct* LetterWordsOf(HwrEngineState* state);
