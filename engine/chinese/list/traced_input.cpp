#include "engine/chinese/list/traced_input.h"

#include <algorithm>
#include <cstring>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/choice/word_choice.h"
#include "engine/alpha/list/builder.h"
#include "engine/chinese/list/item_spell.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/sources/spelled_phrases.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/sel_list.h"
#include "engine/core/symbols/class.h"

namespace {

// ---- The words that the alphabetic engine found ----

const RN5AWCandWord* WordAt(const RN5CPTraceState& trace, uint32_t index) {
  const RN5AWCandWord* word = nullptr;
  return RN5AWSelLstGetWord(trace.alpha, &word, index) == kRn5Ok ? word : nullptr;
}

// False also for a letter that the engine offers by itself: it begins no syllable, and nothing is spelled with it.
bool _RN5AWSelLstGetWordForCP(const RN5CPTraceState& trace, uint32_t index, RN5CPSpell* spell) {
  const RN5AWCandWord* word = WordAt(trace, index);
  if (word) RN5_CP_SymbolsToSpellCodes(word->symbols, std::min<uint32_t>(word->wordLen, kAwMaxWord), spell);
  return word && spell->count != 0 && IsSyllableStartOf(trace.ling->inputMode, spell->codes[0]);
}

// How much of the list's belief a word has.
float ShareOf(const RN5CPTraceState& trace, const RN5AWCandWord& word) {
  const RN5AWSelList& list = *trace.alpha->lingCmnInfo->selList;
  double whole = 0;
  for (uint32_t i = 0; i < list.count; ++i) whole += SelLstWordAt(list, i)->score;
  return whole > 0 ? static_cast<float>(word.score / whole) : 0;
}

// ---- Initials: a phrase that the user taught may be drawn by them alone ----

// In bopomofo, some initials are syllables: ㄓ.
bool HasWholeSyllables(RN5CPLingInfo* ling, const RN5CPSpell& spell) {
  if (ling->inputMode != kCpBopomofo) return !RN5_CP_HasPartialSyllable(ling, spell.codes, spell.count);
  RN5CPPhraseFilter filter;
  return RN5_CP_SpellToFilter(ling, spell.codes, spell.count, 0, false, false, &filter) != 0;
}

// Initials that fit the path best, and no whole syllables do as well: "wan" is 万, not 我爱你. Two of them lie on the
// way to too many words.
bool AreInitialsDrawn(const RN5CPTraceState& trace, const RN5AWCandWord& word, const RN5CPSpell& spell) {
  if (spell.count <= 2 || !std::all_of(spell.codes, spell.codes + spell.count, IsSyllableStart)) return false;
  for (uint32_t i = 0; i < trace.wordCount; ++i) {
    const float fit = WordAt(trace, i)->traceScore;
    if (fit > word.traceScore) return false;
    RN5CPSpell other;
    const bool isRival = fit == word.traceScore && _RN5AWSelLstGetWordForCP(trace, i, &other);
    if (isRival && HasWholeSyllables(trace.ling, other)) return false;
  }
  return true;
}

// ---- Prefixes ----

struct Syllable {
  const uint8_t* codes;
  uint32_t count;

  bool operator==(const Syllable& other) const {
    return count == other.count && std::equal(codes, codes + count, other.codes);
  }
};

Syllable FirstSyllable(const RN5CPLingInfo* ling, const RN5CPSpell& spell) {
  return {spell.codes, RN5_CP_CutAfterFirstSyllable(ling, spell.codes, spell.count)};
}

uint32_t PinyinLength(const RN5CPLingInfo* ling, const Syllable& syllable) {
  RN5CPSpell pinyin;
  const bool expanded = ling->inputMode == kCpDoublePinyin &&
                        RN5_CP_DoublePinyinInternalSpellToPinyinSpell(syllable.codes, syllable.count, &pinyin);
  return expanded ? pinyin.count : syllable.count;
}

// The different first syllables: that of the reading itself, and those of the best few words. No phrase is found behind
// an initial alone.
struct FirstSyllables {
  static constexpr uint32_t kLongest = 6;
  static constexpr uint32_t kExamined = 5;
  static constexpr uint32_t kMost = 1 + kAwMaxListSize;

  explicit FirstSyllables(const RN5CPTraceState& trace) {
    if (trace.spell.count == 0 || !trace.alpha) return;
    spells[0] = trace.spell;
    syllables[count++] = FirstSyllable(trace.ling, spells[0]);
    uint32_t examined = kExamined;
    for (uint32_t i = 0; i < std::min<uint32_t>(examined, trace.wordCount) && count < kMost; ++i) {
      if (!_RN5AWSelLstGetWordForCP(trace, i, &spells[count])) continue;
      syllables[count] = FirstSyllable(trace.ling, spells[count]);
      const bool isNew = std::find(syllables, syllables + count, syllables[count]) == syllables + count;
      if (isNew && HasWholeSyllables(trace.ling, spells[count])) {
        ++count;
      } else {
        examined += spells[count].count > 1;  // it told nothing new
      }
    }
  }

  // Longer ones first.
  const Syllable* at(const RN5CPLingInfo* ling, uint32_t index) const {
    for (uint32_t length = kLongest; length > 0; --length) {
      for (uint32_t i = 0; i < count; ++i) {
        if (PinyinLength(ling, syllables[i]) == length && index-- == 0) return &syllables[i];
      }
    }
    return nullptr;
  }

  RN5CPSpell spells[kMost];
  Syllable syllables[kMost];
  uint32_t count = 0;
};

// ---- The current reading ----

// What the best phrase is spelled like.
void _RN5_CP_Trace_ReadSpelling(RN5CPLingInfo* ling) {
  RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  RN5_CP_Trace_FillSelList(ling);
  RN5CPSpell spell = {};
  if (ling->mainList.count != 0) RN5_CP_TypedSpelling(ling, SelItemAt(&ling->mainList, 0), &spell);
  ling->spell = spell;
  ling->segmentCount = static_cast<uint8_t>(RN5_CS_SegmentationCount(spell.codes, spell.count));
  std::memset(ling->segmentAlphabetic, 0, sizeof(ling->segmentAlphabetic));
}

// ---- Keys behind a trace ----

// The first symbol behind the traced ones that was typed; 0 for none.
uint32_t _RN5_CP_Trace_HasTapAfterTrace(const RN5WordSymbInfo* info) {
  bool traced = false;
  for (uint32_t i = 0; i < info->count; ++i) {
    if (traced && info->symbols[i].trace == 0) return i;
    traced |= info->symbols[i].trace != 0;
  }
  return 0;
}

// The letter that a syllable begins with has a form of its own in spellings, not in the input.
uint16_t PlainLetter(uint16_t symbol) {
  constexpr uint16_t kFirstForm = 0xF205, kLastForm = 0xF229, kFirstLetter = 0x3105;
  const bool isForm = symbol >= kFirstForm && symbol <= kLastForm;
  return isForm ? static_cast<uint16_t>(symbol - kFirstForm + kFirstLetter) : symbol;
}

// Checks everything before it deletes anything.
RN5Status RN5_CP_Trace_ReplaceByExplicitSymb(RN5WordSymbInfo* info, uint32_t count, const uint16_t* symbols,
                                             uint32_t symbolCount) {
  const uint32_t kept = info->count - count;
  if (kept + symbolCount > kMaxInputSymbols) return kRn5InputFull;
  if (info->wordSymbolsOnly && std::any_of(symbols, symbols + symbolCount, _RN5_IsWhitespaceSymbol)) {
    return kRn5SymbolNotAllowed;
  }
  if (const RN5Status status = RN5DeleteSymbs(info, 0, count)) return status;
  for (uint32_t i = 0; i < symbolCount; ++i) {
    const RN5Status status = RN5AddExplicitSymb(info, PlainLetter(symbols[i]), 0, kShiftNone, kAcceptDefault);
    if (status != kRn5Ok) return status;
  }
  return _RN5_WordSymbReplaceSymbols(info, kept, symbolCount);
}

}  // namespace

RN5Status RN5_CP_HandleTapAfterTrace(RN5CPLingInfo* ling) {
  RN5WordSymbInfo* info = ling->info;
  for (uint32_t i = 1; i < info->count; ++i) {
    const uint8_t trace = info->symbols[i].trace;
    if (trace != 0 && trace != info->symbols[i - 1].trace) return kRn5InputNotBuildable;
  }
  const uint32_t traced = _RN5_CP_Trace_HasTapAfterTrace(info);
  if (traced == 0) return kRn5NothingToDo;
  const RN5CPSpell& spell = ling->spell;
  if (spell.count == 0) return kRn5InputNotBuildable;
  RN5CPExternalSpell external;
  RN5_CP_ToExternalSpellInfo(ling, spell.codes, spell.count, &external);
  const RN5Status status = RN5_CP_Trace_ReplaceByExplicitSymb(info, traced, external.symbols, external.count);
  return status == kRn5Ok ? kRn5Ok : kRn5InputNotBuildable;
}

RN5Status RN5_CP_Trace_BuildSelectionList(RN5CPLingInfo* ling) {
  RN5CPTraceState& trace = ling->trace;
  trace.activePrefix = kCpNoTracePrefix;
  trace.wordCount = 0;
  trace.spell.count = ling->spell.count = 0;  // a trace that means nothing has no reading
  for (uint32_t i = 0; i < ling->info->count; ++i) {
    RN5SymbRecord& symbol = ling->info->symbols[i];
    symbol.shiftState = kShiftNone;
    symbol.lowerCaseFixed = 0;
    symbol.wordMark = kMarkNone;
  }
  ling->toneCount = 0;
  RN5_CS_ClearPrefixBuf(&ling->sbi);
  RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  RN5_CP_ClearSelectionHist(ling);

  uint8_t count = 0;
  uint8_t defaultIndex = 0;
  uint16_t command = 0;
  if (const RN5Status status = RN5AWSelLstBuild(trace.alpha, &count, &defaultIndex, &command)) return status;
  if (command != 0) {
    ling->traceCommand = command;
    RN5_CP_Invalidate(ling);
    return kRn5Ok;
  }
  RN5CPSpell first;
  uint32_t readable = 0;
  while (readable < count && !_RN5AWSelLstGetWordForCP(trace, readable, &first)) ++readable;
  if (readable == count) return kRn5InputNotBuildable;
  trace.wordCount = count;
  _RN5_CP_Trace_ReadSpelling(ling);
  trace.spell = ling->spell;
  return kRn5Ok;
}

void RN5_CP_Trace_FillSelList(RN5CPLingInfo* ling) {
  const RN5CPTraceState& trace = ling->trace;
  if (!trace.alpha || !WordAt(trace, 0)) return;
  RN5CPSelList* list = &ling->mainList;
  RN5_CP_ClearSelList(list, kCpMainListSlots);
  RN5CPSpell prefix = {};
  if (trace.activePrefix != kCpNoTracePrefix) RN5_CP_Trace_GetPrefix(trace, trace.activePrefix, &prefix);

  RN5CPSpellInfo info = {};
  info.kind = kCpSpellTraced;
  for (uint32_t i = 0; i < trace.wordCount; ++i) {
    if (!_RN5AWSelLstGetWordForCP(trace, i, &info.spell)) continue;
    if (!RN5_CP_GoesOnFrom(ling->inputMode, info.spell.codes, info.spell.count, prefix.codes, prefix.count)) continue;
    const RN5AWCandWord& word = *WordAt(trace, i);
    info.probability = ShareOf(trace, word);
    info.completed = static_cast<uint8_t>(std::min<uint32_t>(word.complLen, info.spell.count));
    info.endsWithInitial = RN5_CP_EndsWithInitial(ling->inputMode, info.spell.codes, info.spell.count);
    info.pinyin.count = 0;
    if (ling->inputMode == kCpDoublePinyin) {
      RN5_CP_DoublePinyinSegmentsToPinyin(info.spell.codes, info.spell.count, nullptr, 0, &info.pinyin);
    }
    const RN5CPSpell& searched = info.pinyin.count != 0 ? info.pinyin : info.spell;
    RN5_CP_GetPhraseFromSpell(ling, &info, searched.codes, searched.count, list, kCpSearchAll, false, false);
    if (i == 0 && list->count != 0) {
      RN5_CP_SortSelList(list);
      RN5_CP_SetStableCount(list, 1);
    }
    if (AreInitialsDrawn(trace, word, searched)) {
      RN5_CP_GetPhraseFromSpell(ling, &info, searched.codes, searched.count, list, kCpSearchDictionaries, true, true);
    }
  }
  RN5_CP_SortSelList(list);
}

uint32_t RN5_CP_Trace_GetPrefixCount(const RN5CPTraceState& trace) { return FirstSyllables(trace).count; }

RN5Status RN5_CP_Trace_GetPrefix(const RN5CPTraceState& trace, uint32_t index, RN5CPSpell* out) {
  const FirstSyllables first(trace);
  const Syllable* syllable = first.at(trace.ling, index);
  if (!syllable) return kRn5IndexPastEnd;
  out->count = static_cast<uint8_t>(syllable->count);
  std::copy_n(syllable->codes, syllable->count, out->codes);
  return kRn5Ok;
}

void RN5_CP_Trace_SetActivePrefix(RN5CPTraceState* trace, uint8_t index) {
  trace->activePrefix = index;
  _RN5_CP_Trace_ReadSpelling(trace->ling);
}
