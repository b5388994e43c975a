// How a candidate is spelled: the part that was typed, and in full.
#pragma once

#include "engine/chinese/state/record.h"

// What was typed for it, in codes of the current mode, '~' between segments.
void RN5_CP_TypedSpelling(const RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPSpell* out);
// How many symbols of the unselected input that is, with a delimiter or tone behind it.
uint32_t RN5_CP_TypedSymbols(const RN5CPLingInfo* ling, const RN5CPSelItem& item);
// Appends the whole syllables of its characters; letters and digits stand for themselves. Never in double pinyin.
void RN5_CP_AppendFullSpelling(RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPSpell* out);
