// What post-processing keeps of a line in the handwriting block, and its working memory there.
#pragma once

#include <cstdint>

#include "handwriting/ground/records/seg_path.h"

struct HwrEngineState;

constexpr int kMaxLines = 4;  // of a page
constexpr int kLineCands = 10;

// The texts of one line, each closed by 0xFFFF.
struct HcrSegCandRecord {
  uint16_t cand[kLineCands][kMaxPathSegs + 1];
  uint16_t candScore[kLineCands];  // the smaller the better
  int16_t candCount;
  int16_t candPath;  // where the first text comes from; -1: nowhere
};
static_assert(sizeof(HcrSegCandRecord) == 524);

HcrSegCandRecord* LineRecordOf(HwrEngineState* state, int lineIndex);

// Letters of the words that a dictionary is asked for, found by their offsets from the block.
struct HcrPostState {
  uint32_t letterWork1;  // of the dictionary's search
  uint32_t letterCands;  // for each letter kMaxSegCands candidates
  uint32_t letterChain;  // of European lines: letterChainCap entries of 8 bytes
  uint32_t letterWork2;  // what the search finds: up to 20 words of one number a letter
  uint32_t wordMatrix;   // of European lines
  uint32_t letterWork1Size;
  uint16_t letterChainCap;
};
static_assert(sizeof(HcrPostState) == 28);

// Lays the memory out for `slots` characters from `start` on and returns its size. Without a record it only tells that.
uint32_t hcrPostInitGlobalDs(HcrPostState* state, uint32_t start, uint32_t slots);
