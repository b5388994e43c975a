// Whole sentences for the input: the phrases of the best segmentations, chosen by the n-gram model where there is one.
#pragma once

#include "engine/chinese/state/record.h"

// Fills a list, normally the record's sentence list, which must be empty. `spelled` gets the segmentation behind its
// first item, `cut` the one that says where a beginning of the input may end: another only where the input ends inside
// a phrase and its text had to be found without it. Returns the kind of the former, kCsNone when the lattice has no
// reading of the input.
uint32_t _RN5_CP_BuildFullSentences(RN5CSSbiInfo* sbi, RN5CPSelList* list, RN5CSPath* spelled, RN5CSPath* cut);
