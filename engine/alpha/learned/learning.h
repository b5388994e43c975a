// Learns the words that people write.
//
// This room holds what the engine knows of its user: words (user_dictionary), shortcuts (substitutions), which word
// followed which (context_database), and how far to correct (user_adaptation). All but the last lie in buffers that the
// caller owns and may store.
#pragma once

#include "engine/alpha/database/lookup.h"

enum RN5AWLearnSource : uint32_t {
  kLearnSelected = 1,  // chosen from the list
  kLearnTyped = 2,     // committed as it was typed
  kLearnRead = 3,      // found in a text
};

struct RN5AWLearnedWord {
  const uint16_t* symbols;
  uint32_t length;
  uint8_t kindCode;  // of the candidate, 0 for a word from elsewhere
  uint8_t sourceTag;
  uint32_t source;  // RN5AWLearnSource
  uint8_t shifted;
  uint8_t deliberate;  // chosen in place of what was offered first
};

// Hands a word to the user dictionary and the word store; kRn5NothingLearns without either. A word that may
// not be learned is no failure.
uint32_t _RN5AWLearnWord(RN5AWLingInfo* ling, const RN5AWLearnedWord& word);
// Learns the entry that was chosen from the list, and its parts when it was put together from several.
uint32_t _RN5AWLearnSelection(RN5AWLingInfo* ling, uint32_t index, uint32_t flag);
