// Characters and phrases by their strokes.
//
// Strokes of one character stand for runs of stroke ids, and a phrase search needs nothing else. Any stroke may make
// many runs, more than a position can hold: they are searched one after another.
#include "engine/chinese/sources/strokes.h"

#include <algorithm>
#include <initializer_list>

#include "base/halving.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/nlm.h"
#include "engine/chinese/database/strokes.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/sources/next_words.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

// The input as keys, one group for each character.
struct StrokeInput {
  uint8_t codes[kMaxInputSymbols];
  uint32_t count;
  uint16_t component;  // 0: none
  RN5CPStrokeKeys characters[kCpFilterPositions];
  uint32_t characterCount;
  bool open;  // it ends with a delimiter: one more character may follow
};

// What a key means here; 0 for nothing.
uint8_t CodeOf(const RN5CPLingInfo* ling, const RN5SymbRecord& symbol, uint16_t* component) {
  for (uint32_t a = 0; a < symbol.alternativeCount && a < kMaxAlternatives; ++a) {
    const RN5SymbAlt& alternative = symbol.alternatives[a];
    for (uint32_t i = 0; i < alternative.formCount && i < kMaxForms; ++i) {
      const uint16_t form = alternative.lower[i];
      if ((form >= 1 && form <= kCpAnyStroke) || form == kCpDelimiter) return static_cast<uint8_t>(form);
      if (RN5CPIsComponent(ling, form) == 0) continue;
      *component = form;
      return kCpComponentCode;
    }
  }
  return 0;
}

// Any stroke and components belong to the first character alone.
bool IsValid(const uint8_t* codes, uint32_t count) {
  const uint8_t* end = codes + count;
  const uint8_t* firstEnd = std::find(codes, end, kCpDelimiter);
  return count != 0 && firstEnd != codes && std::find(codes, end, 0) == end &&
         std::find(codes + 1, end, kCpComponentCode) == end && std::find(firstEnd, end, kCpAnyStroke) == end &&
         std::adjacent_find(codes, end, [](uint8_t a, uint8_t b) { return a == kCpDelimiter && b == a; }) == end;
}

// The database that has the component knows how it is written.
bool AddComponent(const RN5CPLingInfo* ling, uint16_t component, RN5CPStrokeKeys* keys) {
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
    const uint16_t id = RN5_CP_ComponentStrokeId(ling, slot, component);
    uint8_t strokes[kCpMaxStrokes];
    const uint32_t count = id != kCpNoPid ? RN5_CP_StrokeLookup(ling, slot, id, strokes, kCpMaxStrokes) : 0;
    if (count == 0) continue;
    return std::all_of(strokes, strokes + count, [&](uint8_t stroke) { return RN5_CP_StrokeSetupKey(keys, stroke); });
  }
  return true;
}

RN5Status ReadInput(const RN5CPLingInfo* ling, StrokeInput* input) {
  const RN5CPUnselected unselected = UnselectedInput(ling);
  *input = {};
  input->count = unselected.count;
  for (uint32_t i = 0; i < unselected.count; ++i) {
    input->codes[i] = CodeOf(ling, unselected.symbols[i], &input->component);
  }
  if (!IsValid(input->codes, input->count)) return kRn5InputNotBuildable;

  input->characterCount = 1;
  for (uint32_t i = 0; i < input->count; ++i) {
    const uint8_t code = input->codes[i];
    if (code == kCpDelimiter) {
      input->open = i + 1 == input->count;
      if (input->characterCount == kCpFilterPositions) return kRn5InputNotBuildable;
      input->characterCount += !input->open;
      continue;
    }
    RN5CPStrokeKeys* keys = &input->characters[input->characterCount - 1];
    const bool added =
        code == kCpComponentCode ? AddComponent(ling, input->component, keys) : RN5_CP_StrokeSetupKey(keys, code);
    // The strokes of a component count as if they had been typed.
    if (!added || (code == kCpComponentCode && keys->count + input->count - 1 > kMaxInputSymbols)) return kRn5InputFull;
  }
  return kRn5Ok;
}

// ---- Searching ----

void SetRange(RN5CPFilterPosition* position, const RN5CPPidRange& range) {
  position->ranges[0] = range;
  position->count = 1;
}

// The characters behind the first one: each is a single run. False when a character isn't in the database.
bool RN5_CP_SetTrailingSIDRanges(const RN5CPLingInfo* ling, const StrokeInput& input, RN5CPPhraseFilter* filter) {
  for (uint32_t i = 1; i < input.characterCount; ++i) {
    RN5CPPidRange run;
    if (!RN5CPStrokeRuns(ling, filter->slot, input.characters[i]).next(&run)) return false;
    SetRange(&filter->positions[i], run);
  }
  filter->length = static_cast<uint8_t>(input.characterCount);
  return true;
}

// A delimiter at the end asks for one more character, whichever it is: none fits better than another.
void RN5_CP_ExpandDelimiter(const RN5CPLingInfo* ling, RN5CPPhraseFilter* filter) {
  if (filter->length == kCpFilterPositions) return;
  const uint16_t end = ling->slots[filter->slot]->stroke.ordinaryIds;
  SetRange(&filter->positions[filter->length++], {0, 0, end});
}

void RN5_CP_StrokeFillSelList(RN5CPLingInfo* ling, const RN5CPPhraseFilter& filter, bool component,
                              RN5CPSelList* list) {
  RN5_CP_GetUdbPhrases(ling, &ling->udb, &filter, nullptr, nullptr, nullptr, list);
  if (!component || filter.length > 1) RN5_CP_GetUdbPhrases(ling, &ling->mdb, &filter, nullptr, nullptr, nullptr, list);
  RN5_CP_GetLdbPhrases(ling, &filter, nullptr, nullptr, nullptr, list);
}

// Only characters that have the component, one id after another.
void SearchComponent(RN5CPLingInfo* ling, const StrokeInput& input, const RN5CPPidRange& run, RN5CPPhraseFilter* filter,
                     RN5CPSelList* list) {
  const Bytes ids = RN5_CP_CharsWithComponent(ling, filter->slot, input.component);
  const uint32_t count = static_cast<uint32_t>(ids.size() / 2);
  const auto idAt = [&](uint32_t i) { return ids.be16(2 * i); };
  for (uint32_t i = SortedPlace(0, count, run.start, idAt); i < count; ++i) {
    const uint16_t id = idAt(i);
    if (id < run.start || id >= run.partialEnd) return;
    const uint16_t end = static_cast<uint16_t>(id + 1);
    SetRange(&filter->positions[0], {id, id < run.exactEnd ? end : id, end});
    RN5_CP_StrokeFillSelList(ling, *filter, true, list);
  }
}

// `goesOn`: phrases that are longer than what was typed.
void Search(RN5CPLingInfo* ling, const StrokeInput& input, bool goesOn, RN5CPSelList* list) {
  RN5CPPhraseFilter filter;
  for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
    if (ling->slots[slot]->tables.stroke == 0) continue;
    RN5_CP_StrokeKeysChangeInit(ling);
    RN5_CP_ResetFilter(&filter, slot, true);
    filter.goesOn = goesOn;
    if (!RN5_CP_SetTrailingSIDRanges(ling, input, &filter)) continue;
    if (input.open) RN5_CP_ExpandDelimiter(ling, &filter);
    RN5CPStrokeRuns runs(ling, slot, input.characters[0]);
    for (RN5CPPidRange run; runs.next(&run);) {
      if (input.component != 0) {
        SearchComponent(ling, input, run, &filter, list);
        continue;
      }
      SetRange(&filter.positions[0], run);
      RN5_CP_StrokeFillSelList(ling, filter, false, list);
    }
  }
}

void ReplaceUnselected(RN5CPLingInfo* ling, uint16_t symbol) {
  while (UnselectedInput(ling).count != 0 && RN5ClearOneSymb(ling->info) == kRn5Ok) {
  }
  RN5AddExplicitSymb(ling->info, symbol, 0, kShiftNone, kAcceptDefault);
}

}  // namespace

RN5Status RN5_CP_StrokeBuildSpellings(RN5CPLingInfo* ling) {
  RN5CPSelList* list = &ling->mainList;
  RN5_CP_ClearSelList(list, kCpMainListSlots);
  ling->spell.count = 0;
  ling->stroke = {};
  StrokeInput input;
  if (const RN5Status status = ReadInput(ling, &input)) return status;
  ling->stroke.component = input.component;
  ling->stroke.offersComponents = HasOption(ling, kCpOptionComponent) && input.characters[0].count >= 2;

  Search(ling, input, false, list);
  const bool phrase = input.characterCount > 1 || input.open;
  // A long phrase is typed character by character: on the way there is none as short as that.
  if (list->count == 0 && phrase) Search(ling, input, true, list);
  if (list->count == 0) return kRn5InputNotBuildable;
  RN5_CP_SortSelList(list);
  if (!phrase && UsesNlm(ling)) {
    RN5_CP_NLM_ContextPrediction(ling, list);
    RN5_CP_SortSelList(list);
  }

  std::copy_n(input.codes, input.count, ling->spell.codes);
  ling->spell.count = static_cast<uint8_t>(input.count);
  ling->segmentCount = 1;
  ling->segmentAlphabetic[0] = 0;
  return kRn5Ok;
}

RN5Status RN5_CP_StrokeSelect(RN5CPLingInfo* ling, const RN5CPSelItem& item, uint32_t* consumed) {
  if (RN5_CP_IsComponentStrokeId(ling, SlotOf(item), item.pids[0])) {
    const uint16_t component = item.chars[0];
    const uint16_t id = RN5_CP_ComponentStrokeId(ling, 0, component);
    if (id != kCpNoPid) RN5_CP_UdbUsePhrase(ling, &ling->udb, &id, 1, kCpStrokeIds, SourceOf(item), 0, false);
    ReplaceUnselected(ling, component);
    return kRn5ComponentChosen;
  }
  // A delimiter behind the characters goes with them: the rest can't begin with one.
  const uint32_t length = RN5_CP_TrimStrokeSpellLength(ling->spell.codes, ling->spell.count, item.length);
  *consumed = std::min<uint32_t>(length + 1, ling->spell.count);
  return kRn5Ok;
}

uint32_t RN5_CP_TrimStrokeSpellLength(const uint8_t* codes, uint32_t count, uint32_t characters) {
  for (uint32_t i = 0; i + 1 < count; ++i) {
    if (codes[i] == kCpDelimiter && --characters == 0) return i;
  }
  return count;
}
