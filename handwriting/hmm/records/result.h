// What the European line recogniser makes of a page: candidate texts, their words, and the ink of every letter.
//
// The recogniser fills it, the letter rules rewrite it in place. It lies in the scratch memory of the block.
#pragma once

#include <cstdint>

constexpr int kHmmRows = 2816;
constexpr int kHmmSentences = 11;  // the last one is spare

// One recognised letter, with the runs of ink that make it up.
struct HwrHmmCharRow {
  uint16_t code;          // 0: a free row
  uint16_t runCount;      // 1 as recognised; a dot put in by the rules has no ink and keeps its stroke here
  uint32_t run[8];        // first point of each, in the ink of the lines
  uint16_t runLength[8];  // in pairs. The recogniser uses places 1 to 4 for the first and the past-the-end point of its
                          // one run, and the first and the last pen-up pair in it
  uint16_t flag;
  uint16_t reserved[7];
  int16_t minX, maxX, minY, maxY;
  float score;
};
static_assert(sizeof(HwrHmmCharRow) == 80);

struct HwrHmmWordEntry {
  uint32_t rowCount;
  int16_t rows[32];
  float acousticScore, lmScore, posterior;
};

struct HwrHmmSentence {
  uint32_t wordCount;
  HwrHmmWordEntry words[256];
  float acousticScore, lmScore, posterior;  // sums over the words
};

struct HwrHmmLineResult {
  HwrHmmCharRow rows[kHmmRows];
  uint16_t rowCount;  // the rules begin to look for a free row here
  uint16_t rowCapacity;
  HwrHmmSentence sentences[kHmmSentences];
  uint16_t sentenceCapacity;
};
static_assert(sizeof(HwrHmmLineResult) == 450744);
