// Makes room in the store: what was used longest ago goes.
#pragma once

#include "engine/alpha/store/words.h"

// Before `count` words are learned.
void _RN5AW_DLM_MakeRoom(RN5AWLingCmnInfo* cmn, uint32_t count);
void _RN5AW_DLM_EvictOldest(RN5AWLingCmnInfo* cmn, uint32_t count);
// Halves the counts of the built-in categories, before one would pass 65,535.
void _RN5AW_DLM_AgeCounts(RN5AWLingCmnInfo* cmn);

// Words of context that are looked at, 3 to 6.
uint32_t ContextDepth(const RN5AWLingCmnInfo* cmn);
