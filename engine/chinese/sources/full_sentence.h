// Whole sentences for the input: the phrases of the best segmentations, chosen by the n-gram model where there is one.
#pragma once

#include "engine/chinese/state/record.h"

// Fills a list, normally the record's sentence list, which must be empty. `best` gets the segmentation behind its first
// item. Returns that one's kind, kCsNone when the lattice has no reading of the input.
uint32_t _RN5_CP_BuildFullSentences(RN5CSSbiInfo* sbi, RN5CPSelList* list, RN5CSPath* best);
