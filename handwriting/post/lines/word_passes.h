// Readings that need no model of the language.
#pragma once

#include "handwriting/post/lines/readings.h"

struct HcrPostInput;

// The best candidate of every character, and readings that change one of them.
void hcrPostPathAvgWords(const HcrPostInput& input, HcrWordCandList* list);

// For European lines: O and 0, I, l and 1, Z and 2 are read as letters within words and as digits within numbers.
void hcrPostLookalikeWords(const HcrPostInput& input, HcrWordCandList* list);

// For European lines that may hold digits: runs in the best reading that can be numbers become numbers.
enum class NumberScore {
  kFromCandidates = 0,  // long numbers are preferred
  kFromReading = 1,
};
void hcrPostNumberWords(const HcrPostInput& input, HcrWordCandList* list, NumberScore mode);
