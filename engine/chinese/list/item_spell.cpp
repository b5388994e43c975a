// How a candidate is spelled: the part that was typed, and in full.
#include "engine/chinese/list/item_spell.h"

#include <algorithm>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/sources/strokes.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

bool IsLetterOrDigit(uint16_t c) { return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

}  // namespace

void RN5_CP_TypedSpelling(const RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPSpell* out) {
  if (item.spellLength == 0) {
    *out = ling->spell;
    if (ling->inputMode == kCpStroke) {
      out->count = static_cast<uint8_t>(RN5_CP_TrimStrokeSpellLength(out->codes, out->count, item.length));
    }
  } else if (ling->inputMode != kCpDoublePinyin || SourceOf(item) == kCpBilingual) {
    out->count = item.spellLength;
    std::copy_n(item.spell, item.spellLength, out->codes);
  } else {
    // Candidates keep pinyin there, too.
    RN5_CP_PinyinSpellToDoublePinyinSpell(item.spell, item.spellLength, out);
  }
}

uint32_t RN5_CP_TypedSymbols(const RN5CPLingInfo* ling, const RN5CPSelItem& item) {
  RN5CPSpell typed;
  RN5_CP_TypedSpelling(ling, item, &typed);
  const RN5CPUnselected input = UnselectedInput(ling);
  uint32_t symbol = 0;
  for (uint32_t i = 0; i < typed.count && symbol < input.count; ++i) {
    const uint8_t code = typed.codes[i];
    if (code == kCpSegmentMark || code == kCpDelimiter || TonesOf(code) != 0) continue;
    while (symbol < input.count && MarkOf(input.symbols[symbol]) != 0) ++symbol;
    if (symbol < input.count) ++symbol;
  }
  if (symbol < input.count && MarkOf(input.symbols[symbol]) != 0) ++symbol;
  return symbol;
}

void RN5_CP_AppendFullSpelling(RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPSpell* out) {
  for (uint32_t i = 0; i < item.length; ++i) {
    uint8_t syllable[8];
    uint32_t length = 1;
    if (IsLetterOrDigit(item.chars[i])) {
      syllable[0] = static_cast<uint8_t>(item.chars[i]);
    } else {
      length = RN5_CP_PidBidToSyllable(ling, SlotOf(item), item.pids[i], syllable);
      if (length == 0) {
        const RN5CPCharPids& readings = RN5_CP_CharToPids(ling, 0, item.chars[i]);
        if (readings.count != 0) length = RN5_CP_PidBidToSyllable(ling, 0, readings.pids[0], syllable);
      }
    }
    if (out->count + length > kCpMaxSpell) return;
    std::copy_n(syllable, length, out->codes + out->count);
    out->count = static_cast<uint8_t>(out->count + length);
  }
}
