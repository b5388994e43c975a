// English words among the Chinese candidates: the letters of a pinyin keyboard may be either.
#pragma once

#include "engine/chinese/state/record.h"

// Letters that are looked up, as they were typed; marks among them don't count.
struct RN5CPLatinLetters {
  const uint8_t* codes;
  uint32_t count;
  uint32_t segment;    // letters of the current spelling's first segment
  uint32_t corrected;  // keys that were read as a neighbour
  int32_t bonus;       // of the taps
  bool meant = false;  // a word of them is worth as much as one that takes the whole input
};

// Adds the words that are spelled so. `completes`: those that go on, too. Digits stand for themselves.
void RN5_CP_BILING_PhraseSearch(RN5CPLingInfo* ling, RN5CPSelList* list, const RN5CPLatinLetters& letters,
                                bool completes);
