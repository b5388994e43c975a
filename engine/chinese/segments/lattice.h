// The lattice: for each position of the input the best readings that end there, built column by column as the input
// grows, and the readings of the input's beginning that the user may choose to steer it.
//
// Keys are read as letters (keys.h), walk.h compares a phrase with them, span.h collects the phrases between two
// positions, paths.h keeps the best. readings.h is for those who ask what was found.
#pragma once

#include "engine/chinese/state/record.h"

// Brings the columns up to date with the input. Returns the kind of the best path to its end (RN5CSKind).
uint32_t RN5_CS_BuildCandidates(RN5CSSbiInfo* sbi);

// Fixes the beginning of the input to one reading, or lets go of it when `count` is 0. kRn5NothingToDo without a
// reading to let go of, kRn5NotMatched when nothing is found after letting go, kRn5InputNotBuildable when it doesn't
// fit.
RN5Status RN5_CS_SetCondition(RN5CSSbiInfo* sbi, const uint8_t* codes, uint32_t count, int32_t score, int32_t tapScore);

// Notes where the input may be cut besides where the given path cuts it: only there a prefix may end. Comes before
// RN5_CS_PhrasalPrefix.
void RN5_CS_MarkDelimiters(RN5CSSbiInfo* sbi, const uint8_t* codes, uint32_t count);
// Adds the prefixes that a trie of a slot knows. The prefix buffer is cleared by RN5_CS_ClearPrefixBuf.
void RN5_CS_PhrasalPrefix(RN5CSSbiInfo* sbi, uint32_t slot, uint32_t trie);
