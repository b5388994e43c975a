// Building the list: what of the last build still holds, how the rest of the input is read, which beginnings of it the
// user may choose from.
#include <algorithm>
#include <cstring>

#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/list/candidates.h"
#include "engine/chinese/list/traced_input.h"
#include "engine/chinese/segments/keys.h"
#include "engine/chinese/segments/lattice.h"
#include "engine/chinese/segments/readings.h"
#include "engine/chinese/segments/segment_spell.h"
#include "engine/chinese/segments/span.h"
#include "engine/chinese/segments/tone_spell.h"
#include "engine/chinese/sources/cangjie.h"
#include "engine/chinese/sources/full_sentence.h"
#include "engine/chinese/sources/initials.h"
#include "engine/chinese/sources/strokes.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

// While this lives, a key of the pinyin keyboard means its own letters only, unless partial spelling is on.
class KeysAsTyped {
 public:
  // The constructor sets explicitSymbol on every symbol and the destructor puts the old marks
  // back, so the input ends up as it was. In other cases info_ is null and neither does anything.
  // The number of symbols must be within kMaxInputSymbols and stay the same while this lives.
  explicit KeysAsTyped(RN5CPLingInfo* ling)
      : info_(ling->inputMode == kCpPinyin && !PartialSpellOn(ling) ? ling->info : nullptr) {
    if (info_ == nullptr) return;
    for (uint32_t i = 0; i < info_->count; ++i) {
      marks_[i] = info_->symbols[i].explicitSymbol;
      info_->symbols[i].explicitSymbol = 1;
    }
  }
  ~KeysAsTyped() {
    if (info_ == nullptr) return;
    for (uint32_t i = 0; i < info_->count; ++i) info_->symbols[i].explicitSymbol = marks_[i];
  }
  KeysAsTyped(const KeysAsTyped&) = delete;

 private:
  RN5WordSymbInfo* info_;
  uint8_t marks_[kMaxInputSymbols];
};

bool SpellsSomething(uint16_t symbol) {
  return IsPinyinInside(symbol) || IsPinyinStart(symbol) || (symbol >= '0' && symbol <= '9') ||
         BopomofoCode(symbol) != 0 || DoublePinyinCode(symbol) != 0;
}

bool IsReadable(const RN5SymbRecord& symbol) {
  if (MarkOf(symbol) != 0) return true;
  for (uint32_t g = 0; g < RN5_CP_GetNumBaseSymsToMatch(symbol); ++g) {
    const RN5SymbAlt& group = symbol.alternatives[g];
    if (std::any_of(group.lower, group.lower + std::min<uint32_t>(group.formCount, kMaxForms), SpellsSomething)) {
      return true;
    }
  }
  return false;
}

bool IsToned(const RN5SymbRecord& symbol) { return RN5_CP_SymbToToneMask(symbol) != 0; }

// The list now stands for the input as it is.
void ValidateBuild(RN5CPLingInfo* ling) {
  RN5LingChange& change = ling->change;
  change.dirty = 0;
  change.changed = 0;
  std::memset(change.symbolChanged, 0, sizeof(change.symbolChanged));
  std::memset(change.symbolLocked, 0, sizeof(change.symbolLocked));
  ling->builtSymbols = static_cast<uint8_t>(ling->info->count);
  for (RN5CPUdbInfo* dictionary : {&ling->udb, &ling->mdb}) {
    if (dictionary->buffer != nullptr) dictionary->buildCounter = RN5_CP_UdbUpdateCounter(*dictionary);
  }
}

// Both counts go together: HasAlphabeticSegment reads the flags of as many segments as are counted
// here.
void ClearSpelling(RN5CPLingInfo* ling) {
  ling->spell.count = 0;
  ling->segmentCount = 0;
}

// The best sentences, and the reading behind the first one as the current spelling: with the delimiters and tones that
// were typed.
void TakeBestSpelling(RN5CPLingInfo* ling) {
  // Emptied first, so that input without a sentence leaves neither an old list nor an old spelling
  // behind.
  RN5_CP_ClearSelList(&ling->sentenceList, kCpSentenceListSlots);
  ClearSpelling(ling);
  RN5CSPath best;
  RN5CSPath cut = {};
  const uint32_t kind = _RN5_CP_BuildFullSentences(&ling->sbi, &ling->sentenceList, &best, &cut);
  // Done even when there is no sentence, which is why cut starts zeroed while best is read only
  // below the test.
  RN5_CS_MarkDelimiters(&ling->sbi, cut.spell, cut.spellLength);
  if (kind == kCsNone) return;
  const RN5CPUnselected input = UnselectedInput(ling);
  uint8_t* codes = ling->spell.codes;
  ling->spell.count = static_cast<uint8_t>(
      RN5_CP_CopyAddDelimiter(codes, kCpMaxSpell, best.spell, best.spellLength, input.symbols, input.count));
  for (uint32_t i = 0; i < ling->spell.count; ++i) {
    if (IsToneMask(codes[i])) codes[i] = RN5_CP_BestToneMatch(codes[i], kCpAllTones);
  }
  ling->segmentCount = best.phraseCount;
  for (uint32_t i = 0; i < best.phraseCount; ++i) {
    // One flag for each phrase of the best sentence. RN5CPGetPhrase gives a sentence no marks when
    // one of them is set.
    ling->segmentAlphabetic[i] = RN5_CS_IsAlphaDigitTrie(ling, best.slots[i], best.tries[i]);
  }
}

void CollectPrefixes(RN5CPLingInfo* ling) {
  RN5CSSbiInfo* sbi = &ling->sbi;
  // RN5_CS_PhrasalPrefix is called for one trie at a time, so the buffer is emptied before the
  // first and sorted after the last.
  RN5_CS_ClearPrefixBuf(sbi);
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
    for (uint32_t trie = 0; trie < UsableTries(sbi, slot); ++trie) RN5_CS_PhrasalPrefix(sbi, slot, trie);
  }
  RN5_CP_SortPrefixGrp(ling);
}

// The status steers BuildPhonetic: kRn5NotInitialised becomes kRn5NoTableForMode, and
// kRn5InputNotBuildable may lead to a second try by initials. Only the input behind the chosen
// part is tested. After a success the main list is empty until RN5_CP_FillSelList runs.
RN5Status RN5_CP_BuildSBISpellings(RN5CPLingInfo* ling) {
  RN5CSSbiInfo* sbi = &ling->sbi;
  RN5_CP_ForgetSpellMatches(ling);
  if (sbi->marker != kRn5InitMarker) return kRn5NotInitialised;
  if (ling->info->count > kCsColumns) return kRn5InputNotBuildable;
  const RN5CPUnselected input = UnselectedInput(ling);
  const RN5SymbRecord* end = input.symbols + input.count;
  const bool toned = std::any_of(input.symbols, end, IsToned);
  if (!std::all_of(input.symbols, end, IsReadable) || (toned && ling->inputMode == kCpDoublePinyin)) {
    RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
    return kRn5InputNotBuildable;
  }
  if (RN5_CS_BuildCandidates(sbi) == kCsNone) {
    ClearSpelling(ling);
    RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
    return kRn5InputNotBuildable;
  }
  ValidateBuild(ling);
  // Read before the spelling and the prefixes are made anew, and put back below only if there
  // still is an alphabetic prefix.
  const bool bilingual = ling->activePrefix == kCpBilingualPrefix;
  TakeBestSpelling(ling);
  CollectPrefixes(ling);
  if (bilingual && RN5_CS_HasAlphabeticPrefix(sbi)) ling->activePrefix = kCpBilingualPrefix;
  RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  return kRn5Ok;
}

// When the tap handling has nothing to do, the list is built from the trace. Any other status of
// it, success included, is already the result.
RN5Status BuildTraceOrNothing(RN5CPLingInfo* ling) {
  if (ling->trace.alpha == nullptr || ling->trace.ready == 0) return kRn5InputNotBuildable;
  const RN5Status tapped = RN5_CP_HandleTapAfterTrace(ling);
  return tapped == kRn5NothingToDo ? RN5_CP_Trace_BuildSelectionList(ling) : tapped;
}

RN5Status BuildPhonetic(RN5CPLingInfo* ling) {
  // The command of an earlier trace mustn't outlive this build: RN5CPBuildSelectionList fills no
  // list while one is set.
  ling->traceCommand = 0;
  if (IsTraceInput(ling)) {
    const RN5Status status = BuildTraceOrNothing(ling);
    // A trace that keys follow has become plain input.
    if (status != kRn5Ok || IsTraceInput(ling)) return status;
  }
  // Lives until the return, so the second try by initials sees the keys in the same way as the
  // first.
  const KeysAsTyped scope(ling);
  const RN5Status status = RN5_CP_BuildSBISpellings(ling);
  if (status == kRn5NotInitialised) return kRn5NoTableForMode;
  const RN5CPUnselected input = UnselectedInput(ling);
  // The second try is for input that couldn't be built, holds no tone, isn't double pinyin and has
  // partial spelling off. Everything else, success too, returns here.
  if (status != kRn5InputNotBuildable || ling->inputMode == kCpDoublePinyin || PartialSpellOn(ling) ||
      std::any_of(input.symbols, input.symbols + input.count, IsToned)) {
    return status;
  }
  RN5_CS_ClearPrefixBuf(&ling->sbi);
  RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  return RN5_CP_JianpinFillSelList(ling);
}

RN5Status BuildSpellings(RN5CPLingInfo* ling) {
  switch (ling->inputMode) {
    case kCpStroke:
      return RN5_CP_StrokeBuildSpellings(ling);
    case kCpCangjie:
      return RN5_CP_CangJieBuildSpellings(ling);
    case kCpQuickCangjie:
      return RN5_CP_QuickCangJieBuildSpellings(ling);
    default:
      return BuildPhonetic(ling);
  }
}

// True when nothing changed, the number of symbols is the same and all of them are still valid.
// After 5 symbols were built and one was deleted, 5 against 4 asks for a new build.
bool IsBuilt(const RN5CPLingInfo* ling) {
  const uint32_t count = ling->info->count;
  return ling->change.changed == 0 && ling->builtSymbols == count && RN5_CP_WSIValidLen(ling) == count;
}

// Statuses of a condition that is set or cleared.
RN5Status ConditionStatus(RN5Status status) { return status == kRn5NotInitialised ? kRn5NoTableForMode : status; }

// Gives the lattice the spelling of the group's prefix, with the typed delimiters added, and its
// scores. The keys are taken as typed for that last step only.
RN5Status SetCondition(RN5CPLingInfo* ling, uint32_t group) {
  RN5CSPrefix prefix;
  RN5_CP_ForgetSpellMatches(ling);
  if (const RN5Status status = RN5_CS_GetPrefix(&ling->sbi, ling->prefixGroups[group].prefix, &prefix)) return status;
  const RN5CPUnselected input = UnselectedInput(ling);
  uint8_t codes[kCsSpell];
  const uint32_t count =
      RN5_CP_CopyAddDelimiter(codes, kCsSpell, prefix.spell, prefix.length, input.symbols, input.count);
  const KeysAsTyped scope(ling);
  return RN5_CS_SetCondition(&ling->sbi, codes, count, prefix.score, prefix.tapScore);
}

// Fixes the beginning of the input. When nothing can be read behind it, what was chosen before stays.
RN5Status ChoosePrefix(RN5CPLingInfo* ling, uint32_t group) {
  const RN5Status status = ConditionStatus(SetCondition(ling, group));
  if (status != kRn5Ok || RN5_CS_GetCandidateCount(&ling->sbi) != 0) return status;
  // The active prefix still names the earlier choice, because RN5CPSetActivePrefix changes it only
  // after a success. An index past the groups stands for no condition, so that is what is set
  // again. The caller gets kRn5InputNotBuildable either way.
  if (ling->activePrefix < ling->prefixGroupCount) {
    SetCondition(ling, ling->activePrefix);
  } else {
    const KeysAsTyped scope(ling);
    RN5_CS_SetCondition(&ling->sbi, nullptr, 0, 0, 0);
  }
  return kRn5InputNotBuildable;
}

}  // namespace

// Brings the build in line with the input without filling the main list for typed keys. It first
// drops what no longer holds, builds only if IsBuilt says no, and ends in ValidateBuild, which
// clears the marks that make _RN5_CP_CheckList call the list stale.
RN5Status RN5CPReadInput(RN5CPLingInfo* ling, uint16_t* traceCommand) {
  if (!IsReady(ling)) return kRn5NotInitialised;
  if (traceCommand != nullptr) *traceCommand = 0;
  const RN5WordSymbInfo& info = *ling->info;
  // KeysAsTyped saves one mark for each symbol in an array of kMaxInputSymbols, so longer input
  // has to stop here.
  if (info.count > kMaxInputSymbols || (IsTraceInput(ling) && !IsPhonetic(ling->inputMode))) {
    return kRn5InputNotBuildable;
  }
  if (RN5_CP_DictionariesChanged(ling)) {
    RN5_CP_Invalidate(ling);
    RN5_CP_ClearSelectionHist(ling);
  }
  // The valid beginning ends inside the chosen part: with 3 symbols chosen and 1 still valid, 1 <
  // 3. The choices are then dropped, and every symbol counts as changed, so that the reset lattice
  // is built from the start.
  if (RN5_CP_WSIValidLen(ling) < RN5_CP_SelectionHistUnselectedStart(ling)) {
    RN5_CP_ClearSelectionHist(ling);
    RN5_CS_ResetSBI(&ling->sbi);
    std::fill_n(ling->change.symbolChanged, info.count, uint8_t{1});
  }

  if (info.count == 0) {
    RN5_CP_ClearBuildCache(ling);
    RN5_CP_ClearSelectionHist(ling);
    ling->traceCommand = 0;
  } else if (UnselectedInput(ling).count == 0) {
    return kRn5AllSelected;
  } else if (!IsBuilt(ling)) {
    const RN5Status status = BuildSpellings(ling);
    if (status == kRn5AllSelected) return status;
    if (status != kRn5Ok) {
      // From now on _RN5_CP_CheckList answers kRn5ListStale, until a build succeeds.
      ling->change.dirty = 1;
      return status == kRn5NoTableForMode ? status : kRn5InputNotBuildable;
    }
  }
  // Input that was built before comes here, too, and gets the command of that build.
  if (traceCommand != nullptr && IsTraceInput(ling)) *traceCommand = ling->traceCommand;
  ValidateBuild(ling);
  return kRn5Ok;
}

RN5Status RN5CPBuildSelectionList(RN5CPLingInfo* ling, uint16_t* traceCommand) {
  const RN5Status status = RN5CPReadInput(ling, traceCommand);
  // A trace that was read as a command gets no list; _RN5_CP_CheckList then answers
  // kRn5TraceCommand.
  if (status == kRn5Ok && ling->traceCommand == 0) RN5_CP_FillSelList(ling);
  return status;
}

// ---- Prefixes ----

RN5Status RN5CPSetActivePrefix(RN5CPLingInfo* ling, uint32_t index) {
  if (const RN5Status status = _RN5_CP_CheckList(ling)) return status;
  if (!IsPhonetic(ling->inputMode)) return kRn5NoTableForMode;
  const bool bilingual = index == kCpBilingualPrefix && RN5CPHasBilingualPrefix(ling) != 0;
  if (index >= RN5CPGetPrefixCount(ling) && !bilingual) return kRn5IndexPastEnd;
  if (IsTraceInput(ling)) {
    RN5_CP_Trace_SetActivePrefix(&ling->trace, static_cast<uint8_t>(index));
    return kRn5Ok;
  }
  // The bilingual prefix means reading without a condition. RN5CPClearActivePrefix also resets
  // keepActivePrefix, so the fields below may be set only after it.
  const RN5Status status = bilingual ? RN5CPClearActivePrefix(ling) : ChoosePrefix(ling, index);
  if (status != kRn5Ok) return status;
  TakeBestSpelling(ling);
  ling->activePrefix = static_cast<uint8_t>(index);
  ling->keepActivePrefix = 1;
  RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  return kRn5Ok;
}

RN5Status RN5CPClearActivePrefix(RN5CPLingInfo* ling) {
  if (const RN5Status status = _RN5_CP_CheckList(ling)) return status;
  if (!IsPhonetic(ling->inputMode)) return kRn5NoTableForMode;
  if (IsTraceInput(ling)) {
    RN5_CP_Trace_SetActivePrefix(&ling->trace, kCpNoTracePrefix);
    return kRn5Ok;
  }
  RN5_CP_ForgetSpellMatches(ling);
  const KeysAsTyped scope(ling);
  RN5Status status = kRn5Ok;
  // With the bilingual prefix active there is no condition to take away, as choosing it cleared
  // the one before. The status then stays kRn5Ok and the spelling is taken anew.
  if (ling->activePrefix != kCpBilingualPrefix) {
    status = ConditionStatus(RN5_CS_SetCondition(&ling->sbi, nullptr, 0, 0, 0));
  }
  // After kRn5NotMatched the spelling and the list are still renewed, but the caller gets that
  // status. After kRn5NothingToDo the spelling stays, and the caller gets kRn5Ok.
  if (status == kRn5Ok || status == kRn5NotMatched) {
    TakeBestSpelling(ling);
    RN5_CP_ClearSelList(&ling->mainList, kCpMainListSlots);
  } else if (status != kRn5NothingToDo) {
    return status;
  }
  ling->keepActivePrefix = 0;
  CollectPrefixes(ling);
  return status == kRn5NothingToDo ? kRn5Ok : status;
}
