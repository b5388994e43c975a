// How a scored word joins the list. Split between the way in (insert.cpp) and what happens when the list already
// has the word (merge.cpp).
#pragma once

#include "engine/alpha/records/engine.h"

// Joins `word` with the list's record of the same word.
void MergeIntoListed(RN5AWLingInfo* ling, RN5AWCandWord* word, RN5AWCandWord* listed);

// 0, or the first answer of the caller's symbol conversion that isn't: 1 and 40 refuse a word.
uint32_t _RN5AWFilterWord(const RN5AWLingInfo* ling, RN5AWCandWord* word);
inline bool IsRefused(uint32_t filterAnswer) { return filterAnswer == 1 || filterAnswer == 40; }

// Puts the list's prefix in front of a word, whose end is cut when it gets too long.
void _RN5AWPrependPrefix(const RN5AWCandWord& prefix, RN5AWCandWord* word);

void HashWord(RN5AWCandWord* word);
