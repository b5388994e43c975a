// Tells whether a character is already on a key: a hash set of fixed size that is cleared for every key.
//
// A character's place is itself modulo the size, then the next free one. 0 marks a free place, so the set holds
// every symbol but 0.
#pragma once

#include <cstdint>

#include "engine/core/buffer/keyboard_page.h"

struct RN5CharFilter {
  enum Result { kAdded, kPresent, kFull };

  uint16_t places[kMaxCharsOnKey];

  void clear() { *this = {}; }

  Result add(uint16_t character) {
    uint32_t place = character % kMaxCharsOnKey;
    for (uint32_t tried = 0; tried < kMaxCharsOnKey; ++tried) {
      if (places[place] == character) return kPresent;
      if (places[place] == 0) {
        places[place] = character;
        return kAdded;
      }
      place = place + 1 < kMaxCharsOnKey ? place + 1 : 0;
    }
    return kFull;  // every place is taken by another character
  }

  bool has(uint16_t character) const {
    uint32_t place = character % kMaxCharsOnKey;
    for (uint32_t tried = 0; tried < kMaxCharsOnKey && places[place] != 0; ++tried) {
      if (places[place] == character) return true;
      place = place + 1 < kMaxCharsOnKey ? place + 1 : 0;
    }
    return false;
  }
};
