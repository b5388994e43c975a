// How a spelling prefix lies in the prefix buffer: this head, then its codes.
#pragma once

#include "base/bytes.h"

struct PrefixRecord {
  uint8_t length;
  uint8_t flags;  // RN5CSPrefixFlag bits
  Be32 score;
  Be32 tapScore;

  uint8_t* codes() { return reinterpret_cast<uint8_t*>(this + 1); }
  const uint8_t* codes() const { return reinterpret_cast<const uint8_t*>(this + 1); }
  bool isAlphabetic() const { return (flags & kCsPrefixAlphabetic) != 0; }
  int32_t rank() const { return static_cast<int32_t>(uint32_t{score} + tapScore); }
};
static_assert(sizeof(PrefixRecord) == kCsPrefixHead);

inline PrefixRecord& PrefixAt(RN5CSSbiInfo* sbi, uint32_t offset) {
  return *reinterpret_cast<PrefixRecord*>(sbi->prefixes + offset);
}
inline const PrefixRecord& PrefixAt(const RN5CSSbiInfo* sbi, uint32_t offset) {
  return *reinterpret_cast<const PrefixRecord*>(sbi->prefixes + offset);
}
