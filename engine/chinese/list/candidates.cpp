// Reading the list of candidates.
#include "engine/chinese/list/candidates.h"

#include <algorithm>

#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/list/item_spell.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

bool HasAlphabeticSegment(const RN5CPLingInfo* ling) {
  return std::any_of(ling->segmentAlphabetic, ling->segmentAlphabetic + ling->segmentCount,
                     [](uint8_t alphabetic) { return alphabetic != 0; });
}

// Compares what was typed of each syllable with the whole of it.
void MarkCharacters(const RN5CPLingInfo* ling, const RN5CPSelItem& item, const RN5CPSpell& typed, uint16_t* marks) {
  std::fill_n(marks, kCpMaxPhrase, uint16_t{kCpNotTyped});
  if (ling->info->count == 0) return;
  uint32_t at = 0;
  for (uint32_t i = 0; i < item.length; ++i) {
    while (at < typed.count && !IsSyllableStart(typed.codes[at])) ++at;
    if (at == typed.count) return;
    const uint32_t letters = 1 + RN5_CP_FirstSyllableLength(typed.codes + at + 1, typed.count - at - 1, true);
    at += letters;
    uint8_t syllable[8];
    const bool whole = letters >= RN5_CP_PidBidToSyllable(ling, SlotOf(item), item.pids[i], syllable);
    marks[i] = whole ? kCpTypedWhole : kCpTypedInPart;
  }
}

}  // namespace

RN5Status _RN5_CP_CheckList(const RN5CPLingInfo* ling) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  // A stale list goes before a trace command, so kRn5TraceCommand is answered only while the last
  // build still holds.
  if (RN5_CP_DictionariesChanged(ling) || ling->change.dirty != 0 || ling->change.changed != 0) return kRn5ListStale;
  return ling->traceCommand != 0 ? kRn5TraceCommand : kRn5Ok;
}

// Tells how many candidates the list holds at present and doesn't fill it, unlike RN5CPGetPhrase.
RN5Status RN5CPGetPhraseCount(const RN5CPLingInfo* ling, uint16_t* count) {
  if (const RN5Status status = _RN5_CP_CheckList(ling)) return status;
  if (count == nullptr) return kRn5OutOfRange;
  *count = ling->mainList.count;
  return kRn5Ok;
}

RN5Status RN5CPGetPhrase(RN5CPLingInfo* ling, uint32_t index, RN5CPPhrase* phrase, RN5CPExternalSpell* spell,
                         uint32_t* source) {
  if (const RN5Status status = _RN5_CP_CheckList(ling)) return status;
  // Has to run before the index is tested, as the list may have been emptied since the last call,
  // by RN5CPSetActivePrefix for one.
  RN5_CP_FillSelList(ling);
  if (phrase == nullptr) return kRn5OutOfRange;
  if (index >= ling->mainList.count) return kRn5IndexPastEnd;
  const RN5CPSelItem& item = SelItemAt(&ling->mainList, index);
  phrase->count = item.length;
  std::copy_n(item.chars, item.length, phrase->chars);
  if (source != nullptr) *source = SourceOf(item);
  if (spell == nullptr) return kRn5Ok;

  RN5CPSpell typed;
  RN5_CP_TypedSpelling(ling, item, &typed);
  RN5_CP_ToExternalSpellInfo(ling, typed.codes, typed.count, spell);
  // Marks compare typed letters with the syllable of each character, so they are given for
  // phonetic keys only, and not for bilingual items or sentences with an alphabetic segment.
  const bool marked = IsPhonetic(ling->inputMode) && !IsTraceInput(ling) && SourceOf(item) != kCpBilingual &&
                      !(SourceOf(item) == kCpSentence && HasAlphabeticSegment(ling));
  if (!marked) return kRn5Ok;
  if (ling->inputMode == kCpDoublePinyin) {
    // The conversion writes to typed, so it has to read from a copy.
    const RN5CPSpell keys = typed;
    RN5_CP_DoublePinyinSegmentsToPinyin(keys.codes, keys.count, nullptr, 0, &typed);
  }
  MarkCharacters(ling, item, typed, spell->symbols + kCpSpellMarks);
  return kRn5Ok;
}

RN5Status RN5CPGetSpell(RN5CPLingInfo* ling, RN5CPExternalSpell* out) {
  if (const RN5Status status = _RN5_CP_CheckList(ling)) return status;
  if (out == nullptr) return kRn5OutOfRange;
  RN5_CP_ToExternalSpellInfo(ling, ling->spell.codes, ling->spell.count, out);
  return kRn5Ok;
}
