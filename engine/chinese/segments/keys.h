// What each symbol of the input may mean in a spelling, and how well the tap fits each meaning.
//
// A symbol has up to three groups of characters: those of the key itself, then those of its neighbours. The table is
// made once for a search, so that a trie's letter costs one look-up.
#pragma once

#include "engine/chinese/state/record.h"

constexpr uint32_t kCsMatchGroups = 3;

struct RN5CSKey {
  uint8_t group[256];      // by a phrase's spelling code: which group agrees with it, from 1; 0 for none
  uint8_t read[256];       // and the code that was typed for it: another one where a fuzzy pair joins the two
  uint8_t latinGroup[26];  // by letter, for English words
  uint8_t isShifted;       // its Latin letters are capitals, and no letters of a syllable
  int16_t tapScore[kCsMatchGroups];
  uint8_t mark;  // a delimiter (39) or a set of tones, which are no letters; 0 for a letter
  uint8_t isTone;
  uint8_t isDigit;
  uint8_t digit;
  uint8_t kind;  // RN5CPInputKind
};

struct RN5CSKeys {
  RN5CSKey keys[kCsColumns];
  uint32_t count;
  uint32_t toneCount;
};

// Reads the input that no selection has taken.
void _RN5_CS_ReadKeys(const RN5CSSbiInfo* sbi, RN5CSKeys* keys);
// From now on the symbols that a spelling covers stand for exactly its letters, as if typed so.
void FixKeys(const RN5CPLingInfo* ling, const uint8_t* codes, uint32_t count, RN5CSKeys* keys);
// The input kind of a run of symbols.
uint32_t InputKindOf(const RN5CSKeys& keys, uint32_t first, uint32_t end);

// How many groups of a symbol count.
uint32_t RN5_CP_GetNumBaseSymsToMatch(const RN5SymbRecord& symbol);
// The logarithm of the share, scaled; 0 when the weight is all there is.
int32_t RN5_CP_SymFreqToLogTapProb(uint32_t weight, uint32_t total);
