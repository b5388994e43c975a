// Choosing the input's text piece by piece, and taking choices back.
#include "engine/chinese/list/selection.h"

#include <algorithm>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/item_spell.h"
#include "engine/chinese/sources/strokes.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

uint32_t SelectedCharacters(const RN5CPSelectionHist& history) {
  uint32_t count = 0;
  for (uint32_t i = 0; i < history.count; ++i) count += history.items[i].length;
  return count;
}

// An id that dictionaries can keep, or kCpNoPid.
uint16_t LearnableId(const RN5CPLingInfo* ling, uint32_t slot, uint16_t id) {
  const RN5CPLdbSlot& db = *ling->slots[slot];
  if (IsPhonetic(ling->inputMode)) return id < db.regularPids ? id : kCpNoPid;
  uint16_t pid = 0;
  const bool known = RN5_CP_LookupID(ling, &pid, id, slot, 1, kCpStrokeToPid) != 0;
  return known && !IsAlternatePid(db, pid) && pid < db.totalPids ? id : kCpNoPid;
}

RN5Status AddToHistory(RN5CPLingInfo* ling, const RN5CPSelItem& item, uint32_t consumed) {
  RN5CPSelectionHist& history = ling->history;
  const uint32_t selected = SelectedCharacters(history);
  if (history.count == kCpMaxSelections || selected >= kCpMaxPhrase) return kRn5InputFull;
  const uint32_t start = RN5_CP_SelectionHistUnselectedStart(ling);
  RN5CPSelItem& entry = history.items[history.count];
  entry = item;
  if (entry.spellLength == 0) {
    // The current spelling is gone with the next build.
    entry.spellLength = static_cast<uint8_t>(std::min<uint32_t>(ling->spell.count, kCpItemSpell));
    std::copy_n(ling->spell.codes, entry.spellLength, entry.spell);
  }
  if (selected + entry.length > kCpMaxPhrase) {
    entry.length = static_cast<uint8_t>(kCpMaxPhrase - selected);
    entry.source = static_cast<uint8_t>((entry.source & ~kCpSourceMask) | kCpFromSelection);
  }
  for (uint32_t i = 0; i < entry.length; ++i) entry.pids[i] = LearnableId(ling, SlotOf(entry), entry.pids[i]);
  history.consumed[history.count++] = static_cast<uint8_t>(start + consumed);
  return kRn5Ok;
}

void MarkChanged(RN5CPLingInfo* ling, uint32_t first, uint32_t end) {
  end = std::min<uint32_t>(end, kMaxInputSymbols);
  if (first < end) std::fill(ling->change.symbolChanged + first, ling->change.symbolChanged + end, uint8_t{1});
  ling->change.changed = 1;
}

// Syllables as the mode writes them. What double pinyin can't write is left out altogether.
void ToModeSpelling(const RN5CPLingInfo* ling, RN5CPSpell* spell) {
  if (ling->inputMode != kCpDoublePinyin) return;
  const RN5CPSpell pinyin = *spell;
  if (!RN5_CP_PinyinSpellToDoublePinyinSpell(pinyin.codes, pinyin.count, spell) ||
      !RN5_CP_IsValidDoublePinyin(spell->codes, spell->count, false)) {
    spell->count = 0;
  }
}

void WriteSpelling(RN5CPLingInfo* ling, const RN5CPSelItem& item, bool asTyped, RN5CPExternalSpell* out) {
  if (out == nullptr) return;
  RN5CPSpell spell = {};
  if (asTyped) {
    RN5_CP_TypedSpelling(ling, item, &spell);
  } else {
    RN5_CP_AppendFullSpelling(ling, item, &spell);
    ToModeSpelling(ling, &spell);
  }
  RN5_CP_ToExternalSpellInfo(ling, spell.codes, spell.count, out);
}

RN5Status SelectPhonetic(RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPExternalSpell* spell) {
  if (IsTraceInput(ling) || item.wholeInput != 0) {
    WriteSpelling(ling, item, false, spell);
    return AddToHistory(ling, item, UnselectedInput(ling).count);
  }
  WriteSpelling(ling, item, ling->inputMode == kCpDoublePinyin || SourceOf(item) == kCpBilingual, spell);
  const RN5Status status = AddToHistory(ling, item, RN5_CP_TypedSymbols(ling, item));
  if (status == kRn5Ok) RN5_CS_ResetSBI(&ling->sbi);
  return status;
}

RN5Status SelectItem(RN5CPLingInfo* ling, const RN5CPSelItem& item, RN5CPExternalSpell* spell) {
  if (IsPhonetic(ling->inputMode)) return SelectPhonetic(ling, item, spell);
  uint32_t consumed = UnselectedInput(ling).count;
  if (ling->inputMode == kCpStroke) {
    if (const RN5Status status = RN5_CP_StrokeSelect(ling, item, &consumed)) return status;
  }
  return AddToHistory(ling, item, consumed);
}

}  // namespace

RN5Status RN5CPSelectPhrase(RN5CPLingInfo* ling, uint32_t index, RN5CPExternalSpell* spell) {
  if (const RN5Status status = _RN5_CP_CheckList(ling)) return status;
  if (spell != nullptr) spell->count = 0;
  if (index >= ling->mainList.count) return kRn5IndexPastEnd;
  const RN5Status status = SelectItem(ling, SelItemAt(&ling->mainList, index), spell);
  if (status != kRn5Ok && status != kRn5ComponentChosen) return status;
  const bool all = status == kRn5Ok && UnselectedInput(ling).count == 0;
  RN5_CP_Invalidate(ling);
  return all ? kRn5AllSelected : status;
}

RN5Status RN5CPUnselectPhrase(RN5CPLingInfo* ling) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (ling->history.count == 0) return kRn5NothingToDo;
  const uint32_t end = RN5_CP_SelectionHistUnselectedStart(ling);
  --ling->history.count;
  MarkChanged(ling, RN5_CP_SelectionHistUnselectedStart(ling), end);
  return kRn5Ok;
}

RN5Status RN5CPUnselectAll(RN5CPLingInfo* ling) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (ling->history.count == 0) return kRn5NothingToDo;
  RN5_CP_ClearSelectionHist(ling);
  RN5_CP_Invalidate(ling);
  return kRn5Ok;
}

RN5Status RN5CPGetSelection(RN5CPLingInfo* ling, RN5CPPhrase* phrase, RN5CPExternalSpell* spell,
                            uint8_t* unselectedStart) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (phrase != nullptr) phrase->count = 0;
  if (spell != nullptr) spell->count = 0;
  if (unselectedStart != nullptr) *unselectedStart = 0;
  const RN5CPSelectionHist& history = ling->history;
  if (history.count == 0) return kRn5HistoryEmpty;

  if (unselectedStart != nullptr) *unselectedStart = static_cast<uint8_t>(RN5_CP_SelectionHistUnselectedStart(ling));
  RN5CPSpell codes = {};
  for (uint32_t i = 0; i < history.count; ++i) {
    const RN5CPSelItem& item = history.items[i];
    if (phrase != nullptr) {
      std::copy_n(item.chars, item.length, phrase->chars + phrase->count);
      phrase->count = static_cast<uint8_t>(phrase->count + item.length);
    }
    if (spell != nullptr) RN5_CP_AppendFullSpelling(ling, item, &codes);
  }
  if (spell != nullptr && IsPhonetic(ling->inputMode)) {
    ToModeSpelling(ling, &codes);
    RN5_CP_ToExternalSpellInfo(ling, codes.codes, codes.count, spell);
  }
  return kRn5Ok;
}
