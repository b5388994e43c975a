// Phrases typed as the first letters of their syllables alone: each key stands for a whole character.
#include "engine/chinese/sources/initials.h"

#include <algorithm>

#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/segments/keys.h"
#include "engine/chinese/segments/readings.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kFoundPhrases = 200;
constexpr uint16_t kStrongScore = 32769;  // a character that is spelled in full

// Calls `use(initial)` for each initial that a key has, in the codes of the mode.
template <typename Use>
void ForEachInitial(const RN5CPLingInfo* ling, const RN5SymbRecord& symbol, const Use& use) {
  for (uint32_t g = 0; g < RN5_CP_GetNumBaseSymsToMatch(symbol); ++g) {
    const RN5SymbAlt& group = symbol.alternatives[g];
    for (uint32_t i = 0; i < group.formCount && i < kMaxForms; ++i) {
      const uint16_t form = group.lower[i];
      if (ling->inputMode == kCpPinyin) {
        const uint32_t letter = form & ~0x20u;
        if (IsPinyinStart(letter)) use(static_cast<uint8_t>(letter));
      } else if (const uint8_t code = BopomofoCode(form); code != 0) {
        use(static_cast<uint8_t>(code | 0x40));
      }
    }
  }
}

// The initials of the prefix that the user chose: the input must begin with them.
struct Condition {
  uint8_t initials[kCsSpell];
  uint32_t count = 0;

  explicit Condition(const RN5CPLingInfo* ling) {
    RN5CSPrefix prefix;
    if (RN5_CS_GetCondition(&ling->sbi, &prefix) != kRn5Ok) return;
    const uint8_t* end = std::copy_if(prefix.spell, prefix.spell + prefix.length, initials, IsSyllableStart);
    count = static_cast<uint32_t>(end - initials);
  }
  bool agrees(uint32_t position, uint8_t initial, uint16_t pairs) const {
    return position >= count || RN5_CP_SymbMohuEqual(pairs, initials[position], initial);
  }
};

bool RN5_CP_JianpinWSIToFilter(RN5CPLingInfo* ling, uint32_t slot, RN5CPPhraseFilter* filter) {
  RN5_CP_ResetFilter(filter, slot, false);
  const Condition condition(ling);
  const uint16_t pairs = ActiveMohuPairs(ling);
  const RN5WordSymbInfo& info = *ling->info;
  uint32_t length = 0;
  bool delimited = true;  // the next symbol can't be a delimiter
  for (uint32_t i = 0; i < info.count; ++i) {
    const RN5SymbRecord& symbol = info.symbols[i];
    if (symbol.shiftState != kShiftNone) return false;
    if (IsApostropheSymbol(symbol)) {
      if (delimited) return false;
      delimited = true;
      continue;
    }
    delimited = false;
    if (length == kCpFilterPositions) return false;
    RN5CPFilterPosition* position = &filter->positions[length];
    position->count = 0;
    ForEachInitial(ling, symbol, [&](uint8_t typed) {
      const auto add = [&](uint8_t initial) {
        if (condition.agrees(length, initial, pairs)) {
          RN5_CP_AddSyllableRanges(ling, slot, &initial, 1, true, position);
        }
      };
      add(typed);
      for (uint8_t other = 'F'; other <= 'R' && pairs != 0; ++other) {
        if (other != typed && RN5_CP_SymbMohuEqual(pairs, typed, other)) add(other);
      }
    });
    if (position->count == 0) return false;
    ++length;
  }
  filter->length = static_cast<uint8_t>(length);
  return length != 0;
}

// How a phrase was typed: its initials, with the delimiters of the input, and with the letter that was pressed where a
// fuzzy pair joins it to the phrase's own.
void RN5_CP_MakeInternalJianpinSpell(const RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPSpell* out) {
  RN5CPSpell full;
  RN5_CP_PidBidToSpelling(ling, SlotOf(item), item.pids, item.length, &full);
  out->count = 0;
  const uint16_t pairs = ActiveMohuPairs(ling);
  const uint8_t* code = full.codes;
  const uint8_t* end = full.codes + full.count;
  for (uint32_t i = 0; i < ling->info->count; ++i) {
    const RN5SymbRecord& symbol = ling->info->symbols[i];
    if (IsApostropheSymbol(symbol)) {
      out->codes[out->count++] = kCpDelimiter;
      continue;
    }
    code = std::find_if(code, end, IsSyllableStart);
    if (code == end) return;
    const uint8_t initial = *code++;
    uint8_t shown = 0;
    ForEachInitial(ling, symbol, [&](uint8_t typed) {
      if (typed == initial || (shown == 0 && RN5_CP_SymbMohuEqual(pairs, typed, initial))) shown = typed;
    });
    out->codes[out->count++] = shown != 0 ? shown : initial;
  }
}

uint16_t BestScore(const RN5CPSelList& list) {
  uint16_t best = list.count != 0 ? SelItemAt(&list, 0).score : uint16_t{0};
  if (list.stableCount < list.count) best = std::max(best, SelItemAt(&list, list.stableCount).score);
  return best;
}

void AddFound(RN5CPLingInfo* ling, const RN5CPSelList& found) {
  RN5CPSelList* list = &ling->mainList;
  const bool better = SelItemAt(&found, 0).score > BestScore(*list);
  if (better) RN5_CP_SetStableCount(list, 0);
  for (uint32_t i = 0; i < found.count; ++i) {
    RN5CPSelItem item = SelItemAt(&found, i);
    item.wholeInput = 1;
    if (item.spellLength == 0) {
      RN5CPSpell spell;
      RN5_CP_MakeInternalJianpinSpell(ling, item, &spell);
      item.spellLength = spell.count;
      std::copy_n(spell.codes, spell.count, item.spell);
    }
    RN5_CP_AddSelItem(list, item);
  }
  RN5_CP_SortSelList(list);
  const RN5CPSelItem& first = SelItemAt(list, 0);
  if (!better || first.wholeInput == 0) return;
  ling->spell.count = first.spellLength;
  std::copy_n(first.spell, first.spellLength, ling->spell.codes);
  ling->segmentCount = 1;
  ling->segmentAlphabetic[0] = 0;
}

}  // namespace

RN5Status RN5_CP_JianpinFillSelList(RN5CPLingInfo* ling) {
  const RN5CPSelList& list = ling->mainList;
  const RN5CPSelItem* first = list.count != 0 ? &SelItemAt(&list, 0) : nullptr;
  const bool strong = first != nullptr && first->length == 1 && first->score >= kStrongScore;
  if (ling->inputMode != kCpDoublePinyin && ling->info->count > 1 && ling->history.count == 0 && !strong) {
    RN5CPSelListOf<kFoundPhrases> found;
    RN5_CP_InitSelList(&found);
    RN5CPPhraseFilter filter;
    for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
      if (!RN5_CP_JianpinWSIToFilter(ling, slot, &filter)) continue;
      RN5_CP_GetUdbPhrases(ling, &ling->udb, &filter, nullptr, nullptr, nullptr, &found);
      RN5_CP_GetUdbPhrases(ling, &ling->mdb, &filter, nullptr, nullptr, nullptr, &found);
      RN5_CP_GetLdbPhrases(ling, &filter, nullptr, nullptr, nullptr, &found);
    }
    RN5_CP_SortSelList(&found);
    if (found.count != 0) AddFound(ling, found);
  }
  return list.count != 0 ? kRn5Ok : kRn5InputNotBuildable;
}
