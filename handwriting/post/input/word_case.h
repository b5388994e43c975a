// Letters that have the same shape in both cases, such as C and c, follow the others of their word.
#pragma once

#include "handwriting/ground/codes/letter_checks.h"

// How the letters of a word are written, behind the first one.
struct WordCase {
  int sameCapitals = 0, sameSmalls = 0;  // of the same shape in both cases
  int capitals = 0, smalls = 0;          // of different shapes

  void add(uint16_t code, bool isCapital) {
    const bool isSame = hcrLookAlikeCase(code, isCapital ? 1 : 2) != 0;
    ++(isCapital ? isSame ? sameCapitals : capitals : isSame ? sameSmalls : smalls);
  }
  bool isSmall() const {
    return capitals == 0 && ((sameCapitals > 0 && smalls > 0) || (sameSmalls > 0 && sameCapitals <= sameSmalls));
  }
};

// Corrects the words of a text behind their first letters. A word becomes one of capitals when it begins with one and
// holds `leastCapitals` that can't be small. `caseOf` is 1 for a capital, 2 for a small letter, and 0 between words.
template <typename CaseOf>
void FollowWordCase(uint16_t* text, int length, int leastCapitals, CaseOf caseOf) {
  for (int start = 0, end; start < length; start = end + 1) {
    WordCase word;
    for (end = start; end < length && caseOf(text[end]); ++end) {
      if (end > start) word.add(text[end], caseOf(text[end]) == 1);
    }
    int mode = 0;
    if (word.isSmall()) {
      mode = 1;
    } else if (word.smalls == 0 && word.sameSmalls > 0 && word.capitals >= leastCapitals && caseOf(text[start]) == 1) {
      mode = 2;
    }
    for (int i = start + 1; i < end; ++i) {
      if (const uint16_t other = hcrLookAlikeCase(text[i], mode)) text[i] = other;
    }
  }
}
