// What the lattice offers: the best readings of the whole input, and readings of its beginning (prefixes).
#pragma once

#include "engine/chinese/state/record.h"

// ---- Readings of the whole input ----

uint32_t RN5_CS_GetCandidateCount(const RN5CSSbiInfo* sbi);
// Returns kCsComplete or kCsPartial, or kCsNone past the last one.
uint32_t RN5_CS_GetCandidate(const RN5CSSbiInfo* sbi, uint32_t index, RN5CSPath* out);
// The best one that ends with a whole phrase. Returns its kind, kCsNone when there is none.
uint32_t RN5_CS_GetWholeCandidate(const RN5CSSbiInfo* sbi, RN5CSPath* out);
// Only those that are not English or digits.
uint32_t RN5_CS_GetChineseCandidate(const RN5CSSbiInfo* sbi, uint32_t index, RN5CSPath* out);

// ---- Prefixes ----

struct RN5CSPrefix {
  uint8_t length;
  uint8_t alphabetic;
  uint8_t partial;  // no phrase is spelled like this, some begin with it
  int32_t score;
  int32_t tapScore;
  uint8_t spell[kCsSpell];  // without delimiters and tones
};

uint32_t RN5_CS_GetPrefixCount(const RN5CSSbiInfo* sbi);
RN5Status RN5_CS_GetPrefix(const RN5CSSbiInfo* sbi, uint32_t index, RN5CSPrefix* out);
bool RN5_CS_HasAlphabeticPrefix(const RN5CSSbiInfo* sbi);
// The chosen prefix; kRn5HistoryEmpty when there is none.
RN5Status RN5_CS_GetCondition(const RN5CSSbiInfo* sbi, RN5CSPrefix* out);
// Puts the prefixes of one syllable in the order in which they are shown: the groups of the record.
void RN5_CP_SortPrefixGrp(RN5CPLingInfo* ling);
