// The words of keyboard texts are told apart by their hash alone: a text is never compared letter by letter.
#pragma once

#include <cstddef>
#include <cstdint>

#include "base/hash.h"

constexpr uint32_t HashName(const char* name) {
  uint32_t hash = 0;
  for (; *name; ++name) hash = HashUnit(hash, static_cast<uint8_t>(*name));
  return hash;
}

constexpr uint8_t FoldCase(uint8_t byte) { return byte >= 'A' && byte <= 'Z' ? byte - 'A' + 'a' : byte; }

constexpr uint32_t HashFoldedName(const char* name) {
  uint32_t hash = 0;
  for (; *name; ++name) hash = HashUnit(hash, FoldCase(static_cast<uint8_t>(*name)));
  return hash;
}

struct RN5HashedWord {
  uint32_t hash;
  uint16_t value;

  constexpr RN5HashedWord(const char* name, uint16_t wordValue) : hash(HashName(name)), value(wordValue) {}
};

template <size_t kCount>
constexpr bool AllDistinct(const RN5HashedWord (&words)[kCount]) {
  for (size_t i = 0; i < kCount; ++i) {
    for (size_t j = 0; j < i; ++j) {
      if (words[i].hash == words[j].hash) return false;
    }
  }
  return true;
}

template <size_t kCount>
constexpr const RN5HashedWord* FindWord(const RN5HashedWord (&words)[kCount], uint32_t hash) {
  for (const RN5HashedWord& word : words) {
    if (word.hash == hash) return &word;
  }
  return nullptr;
}

// Texts are 8-bit; one that begins with a UTF-16 byte-order mark is refused.
constexpr bool IsUtf16Text(const uint8_t* text, size_t length) {
  return length >= 2 && ((text[0] == 0xFF && text[1] == 0xFE) || (text[0] == 0xFE && text[1] == 0xFF));
}
