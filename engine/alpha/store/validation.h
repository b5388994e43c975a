// Checks the store from end to end, for who looks after a phone that predicts odd words.
#pragma once

#include "engine/alpha/store/tables.h"

enum StoreFault : uint32_t {
  // Of words in the built-in categories, then of the host's.
  kFaultNoLanguage = 0,
  kFaultAnyLanguage,
  kFaultLanguage,
  kFaultCategoryNoLanguage,
  kFaultCategoryAnyLanguage,
  kFaultCategoryLanguage,
  kFaultNoText,
  kFaultTextPlace,
  kFaultLinkTwice,
  kFaultCategoryLinkTwice,
  kFaultLinkCount,  // far above the word's own
  kFaultCategoryLinkCount,
  kFaultId,
  kFaultLength,
  kFaultUnused,
  kFaultKind,
  kFaultContexts,
  kFaultBlocks,
  kFaultOnlyWord,
  kFaultFirstBlock,
  kFaultNextBlock,
  kFaultLinkedWord,
  kFaultBlockTwice,
  kStoreFaults
};

// The number of faults, and those of each sort; 0xFFFFFFFF when there is nothing to check. With `mend`, counts that
// can't be right start again from 1 and links that come twice go; `mended` tells whether there were any.
uint32_t _RN5AW_DLM_ValidateAllContent(RN5AWLingInfo* ling, uint32_t* faults, uint8_t mend, uint8_t* mended);

// A line about the state of the store, of at most `capacity` units; empty without one.
void _RN5AW_DLM_GetMagicString(RN5AWLingInfo* ling, uint16_t* text, uint32_t capacity, uint16_t* length);
