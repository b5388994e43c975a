// Spellings of several phrases in a row, '~' between them, and what the tries of the phrases say about them.
//
// A phrase from an alphabetic trie or made of digits counts each letter where a Chinese one counts syllables.
#pragma once

#include "engine/chinese/state/record.h"

// A run of phrases: their spelling, and for each one its database slot and trie.
struct RN5CSSegments {
  const uint8_t* codes;
  uint32_t length;
  const uint8_t* slots;
  const uint8_t* tries;
  uint32_t phraseCount;
};
inline RN5CSSegments SegmentsOf(const RN5CSPath& path) {
  return {path.spell, path.spellLength, path.slots, path.tries, path.phraseCount};
}

inline bool RN5_CS_IsDigitTrie(uint8_t trie) { return trie == kCsDigitTrie; }
inline bool RN5_CS_IsAlphabeticTrie(const RN5CPLingInfo* ling, uint8_t slot, uint8_t trie) {
  return trie < kCsTriesPerSlot && slot < kCpSlots && ling->slots[slot]->tries[trie].encoding == kCsEncodingAlphabetic;
}
inline bool RN5_CS_IsAlphaDigitTrie(const RN5CPLingInfo* ling, uint8_t slot, uint8_t trie) {
  return RN5_CS_IsDigitTrie(trie) || RN5_CS_IsAlphabeticTrie(ling, slot, trie);
}
uint32_t _RN5_CS_AlphaDigitPhraseCount(const RN5CPLingInfo* ling, const RN5CSSegments& segments);

// Codes that start a syllable.
uint32_t RN5_CS_UpperCaseCount(uint32_t mode, const uint8_t* codes, uint32_t count);
uint32_t RN5_CS_UpperCaseCountWithAlpha(const RN5CPLingInfo* ling, const RN5CSSegments& segments);
// The same letters in the same order, phrase by phrase of the same kind, however they are cut into syllables.
bool _RN5_CS_SameLetters(const RN5CPLingInfo* ling, const RN5CSSegments& a, const RN5CSSegments& b);
uint32_t RN5_CS_SegmentationCount(const uint8_t* codes, uint32_t count);

// Puts the delimiters and tones of the input (39, sets of tones) back into a spelling. Returns its length.
uint32_t RN5_CP_CopyAddDelimiter(uint8_t* to, uint32_t capacity, const uint8_t* codes, uint32_t count,
                                 const RN5SymbRecord* symbols, uint32_t symbolCount);
// Leaves out delimiters and tones; '~' stays.
uint32_t RN5_CP_CopyExcludeDelimiter(uint8_t* to, const uint8_t* codes, uint32_t count);
