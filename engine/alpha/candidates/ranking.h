// Which of two candidates ranks ahead.
//
// The order is a list of rules, not a number, and it isn't transitive: std::sort, std::map and their kin are undefined
// on it. Use the sort and the trees that belong to the list.
#pragma once

#include "engine/alpha/records/engine.h"

enum RN5AWCompareMode : uint32_t {
  kCompareBuild = 0,  // to choose the best word
  kCompareSort = 1,
  kCompareEvict = 2,  // to find the worst one in a full list
};

// Positive when `a` ranks ahead of `b`, 0 when nothing decides.
int32_t _RN5AWCompareWords(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord* a, const RN5AWCandWord* b, uint32_t mode);

// Scores decide before kinds do; so it is for traces, for ambiguous keys and for next words.
uint32_t _RN5AWUsesTraceRanking(const RN5AWLingCmnInfo* cmn);

// Sorts the positions `first` to `last` of the active list, best first.
using RN5AWSlotCompare = int32_t (*)(const RN5AWLingCmnInfo* cmn, uint32_t slotA, uint32_t slotB);
void _RN5AWSelLstSort(RN5AWLingCmnInfo* cmn, uint32_t first, uint32_t last, RN5AWSlotCompare compare);
int32_t _RN5AWSelLstSortCmp(const RN5AWLingCmnInfo* cmn, uint32_t slotA, uint32_t slotB);

// The same for a small table of numbers.
struct RN5AWSortBlock {
  uint32_t count;
  uint16_t keys[kAwListSlots];
  double values[kAwListSlots];
  uint32_t order[kAwListSlots];

  void add(uint16_t key, double value) {
    keys[count] = key;
    values[count] = value;
    order[count] = count;
    ++count;
  }
};
using RN5AWIndexCompare = int32_t (*)(const RN5AWSortBlock* block, uint32_t a, uint32_t b);
void _RN5AWSortIndexes(RN5AWSortBlock* block, uint32_t first, uint32_t last, RN5AWIndexCompare compare);
int32_t _RN5AWCmpU16KeyAsc(const RN5AWSortBlock* block, uint32_t a, uint32_t b);
int32_t _RN5AWCmpF64KeyDesc(const RN5AWSortBlock* block, uint32_t a, uint32_t b);
