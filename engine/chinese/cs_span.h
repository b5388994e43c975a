// The phrases that a span of the input may spell.
#pragma once

#include "engine/chinese/cs_keys.h"

// Fills a column's lists with the best phrases for symbols `first` to `end`. False when none can begin there and go on
// beyond it either.
bool _RN5_CS_SearchSpan(RN5CSSbiInfo* sbi, const RN5CSKeys& keys, uint32_t first, uint32_t end, RN5CSColumn* span);

// The tries of a slot that serve the current input: English words stand beside pinyin when they are wanted.
uint32_t UsableTries(const RN5CSSbiInfo* sbi, uint32_t slot);
