// The phrases that a span of the input may spell.
#pragma once

#include "engine/chinese/segments/keys.h"

// Fills a column's lists with the best phrases for the symbols from `first` to `last`, the position whose column is
// being built. Notes there when nothing that begins at `first` reaches this far: then it isn't searched for the next
// column.
void _RN5_CS_SearchSpan(RN5CSSbiInfo* sbi, const RN5CSKeys& keys, uint32_t first, uint32_t last, RN5CSColumn* span);

// The tries of a slot that serve the current input: English words stand beside pinyin when they are wanted.
uint32_t UsableTries(const RN5CSSbiInfo* sbi, uint32_t slot);
