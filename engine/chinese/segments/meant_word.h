// Whether the input begins with an English word: nearly all keys can be read in Chinese, too, and on a keypad most
// words as well.
#pragma once

#include "engine/chinese/state/record.h"

// The letters of the word that is meant; 0 when Chinese alone reads the input as well. Only while English words stand
// beside Chinese, and with the prefixes collected.
uint32_t MeantWord(const RN5CSSbiInfo* sbi);
