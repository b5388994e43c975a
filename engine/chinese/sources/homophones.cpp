// Phrases that sound like another one.
#include "engine/chinese/sources/homophones.h"

#include <algorithm>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/sel_list.h"

namespace {

using HomophoneList = RN5CPSelListOf<kCpMainListSlots>;

RN5Status FindHomophones(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, const void* out, HomophoneList* list) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (phrase == nullptr || out == nullptr || phrase->count == 0 || phrase->count > kCpMaxPhrase) return kRn5OutOfRange;
  if (ling->inputMode != kCpPinyin && ling->inputMode != kCpBopomofo) return kRn5NoTableForMode;
  RN5_CP_InitSelList(list);
  RN5CPPhraseFilter filter;
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
    if (RN5_CP_CharsToSyllableFilter(ling, slot, phrase->chars, phrase->count, &filter) == 0) continue;
    RN5_CP_GetUdbPhrases(ling, &ling->udb, &filter, nullptr, nullptr, nullptr, list);
    RN5_CP_GetUdbPhrases(ling, &ling->mdb, &filter, nullptr, nullptr, nullptr, list);
    RN5_CP_GetLdbPhrases(ling, &filter, nullptr, nullptr, nullptr, list);
  }
  RN5_CP_SortSelList(list);
  return kRn5Ok;
}

}  // namespace

RN5Status RN5CPGetHomophonePhraseCount(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, uint16_t* count) {
  HomophoneList list;
  const RN5Status status = FindHomophones(ling, phrase, count, &list);
  if (status == kRn5Ok) *count = list.count;
  return status;
}

RN5Status RN5CPGetHomophonePhrase(RN5CPLingInfo* ling, const RN5CPPhrase* phrase, uint32_t index, RN5CPPhrase* out,
                                  RN5CPExternalSpell* spell) {
  if (IsReady(ling) && !HasPhoneticTable(*ling->slots[0])) return kRn5OutOfRange;
  HomophoneList list;
  if (const RN5Status status = FindHomophones(ling, phrase, out, &list)) return status;
  if (index >= list.count) return kRn5IndexPastEnd;
  const RN5CPSelItem& item = SelItemAt(&list, index);
  out->count = item.length;
  std::copy_n(item.chars, item.length, out->chars);
  if (spell != nullptr) {
    RN5CPSpell codes;
    RN5_CP_PidBidToSpelling(ling, SlotOf(item), item.pids, item.length, &codes);
    RN5_CP_ToExternalSpellInfo(ling, codes.codes, codes.count, spell);
  }
  return kRn5Ok;
}
