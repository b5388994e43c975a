// What may come next.
//
// Each source's candidates stand behind those of the one before it: they are sorted among themselves and then keep
// their place.
#include "engine/chinese/sources/next_words.h"

#include <algorithm>
#include <numeric>

#include "base/halving.h"
#include "base/numbers.h"
#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/nlm.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/phrases/make_filter.h"
#include "engine/chinese/phrases/score.h"
#include "engine/chinese/phrases/search.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kUnlikely = 81;     // a cost that no successor may have
constexpr uint32_t kRaisedItems = 60;  // at the top of a list
constexpr uint32_t kPunctuationMarks = 15;

uint32_t SegmentCount(const RN5CPContext& context) {
  return static_cast<uint32_t>(std::find(context.segments, context.segments + kCpContextSegments, 0) -
                               context.segments);
}

// The id by which candidates of the mode name a reading.
uint16_t ModeId(const RN5CPLingInfo* ling, uint16_t pid) {
  if (IsPhonetic(ling->inputMode)) return pid;
  uint16_t id = kCpNoPid;
  RN5_CP_LookupID(ling, &id, pid, 0, 1, kCpPidToStroke);
  return id;
}

void AddCharacter(const RN5CPLingInfo* ling, uint16_t pid, uint16_t id, uint8_t source, uint8_t frequency,
                  uint16_t score, RN5CPSelList* list) {
  RN5CPSelItem item = {};
  item.score = score;
  item.chars[0] = RN5_CP_PidToChar(ling, 0, pid);
  item.pids[0] = id;
  item.length = 1;
  item.source = source;
  item.rank = frequency;
  if (item.chars[0] != 0) RN5_CP_AddSelItem(list, item);
}

void FixOrder(RN5CPSelList* list) {
  RN5_CP_SortSelList(list);
  RN5_CP_SetStableCount(list, list->count);
}

// ---- Phrases that begin with the text ----

void _RN5_CP_ContextPhraseSearch(RN5CPLingInfo* ling, RN5CPSelList* list) {
  const RN5CPContext& context = ling->context;
  const uint32_t segments = SegmentCount(context);
  const uint16_t* text = context.units;
  uint32_t length = std::accumulate(context.segments, context.segments + segments, 0u);
  RN5CPPhraseFilter filter;
  for (uint32_t i = 0; i < segments; ++i) {
    for (uint32_t slot = 0; slot < ling->slotCount; ++slot) {
      if (RN5_CP_UniPhraseToFilter(ling, slot, text, length, !IsPhonetic(ling->inputMode), &filter) == 0) continue;
      filter.contextLength = static_cast<uint8_t>(length);
      RN5_CP_GetUdbPhrases(ling, &ling->udb, &filter, nullptr, nullptr, nullptr, list);
      RN5_CP_GetUdbPhrases(ling, &ling->mdb, &filter, nullptr, nullptr, nullptr, list);
      RN5_CP_GetLdbPhrases(ling, &filter, nullptr, nullptr, nullptr, list);
    }
    text += context.segments[i];
    length -= context.segments[i];
  }
}

// ---- Punctuation ----

// Counts, keys and entries: behind which readings a mark may stand, and up to four marks with their frequencies.
void RN5_CP_GetSmartPuncts(RN5CPLingInfo* ling, RN5CPSelList* list) {
  constexpr uint32_t kMarks = 4;
  constexpr uint32_t kEntry = 6;
  const RN5CPLdbSlot& db = *ling->slots[0];
  const uint32_t segments = SegmentCount(ling->context);
  if (!HasOption(ling, kCpOptionSmartPunct) || db.tables.smartPunct == 0 || segments == 0) return;
  const uint32_t length = std::accumulate(ling->context.segments, ling->context.segments + segments, 0u);
  const Bytes table = LdbImage(ling, 0).from(db.tables.smartPunct);
  const uint32_t count = table.be16(0);
  const uint16_t firstMark = RN5_CP_LdbReadWord(ling, 0, db.tables.pidToChar);

  const RN5CPCharPids readings = RN5_CP_CharToPids(ling, 0, ling->context.units[length - 1]);
  for (uint32_t r = 0; r < readings.count; ++r) {
    const uint16_t key = HasPhoneticTable(db) ? readings.pids[r] : ModeId(ling, readings.pids[r]);
    const uint32_t i = FindSorted(0, count, key, [&](uint32_t k) { return table.be16(2 + 2 * k); });
    if (i == count) continue;
    const Bytes entry = table.part(2 + 2 * count + kEntry * i, kEntry);
    for (uint32_t m = 0; m < kMarks; ++m) {
      const uint32_t mark = entry.be16(0) >> (4 * (kMarks - 1 - m)) & 15;
      if (!entry || mark == kPunctuationMarks) break;
      const uint16_t pid = static_cast<uint16_t>(firstMark + mark);
      const uint8_t frequency = entry.u8(2 + m);
      AddCharacter(ling, pid, ModeId(ling, pid), kCpSpecial, frequency,
                   RN5_CP_ScorePhrase(frequency, 0, false, 1, 1, 0, db.priority), list);
    }
    return;
  }
}

// ---- What the n-gram model expects ----

// The two phrases that stand before the next one. A phrase that the model doesn't know cuts off those before it.
struct History {
  uint32_t ids[2];
  uint32_t count = 0;

  void add(uint32_t id) {
    if (id == kNlmUnknown) {
      count = 0;
      return;
    }
    if (count == 2) ids[0] = ids[--count];
    ids[count++] = id;
  }
};

uint16_t ScoreOfCost(const RN5CPLingInfo* ling, uint32_t cost, uint32_t part) {
  return static_cast<uint16_t>(std::min<uint64_t>((2 * NlmMaxCost(ling) - cost) * 8 / part, 0xFFFF));
}

// The readings that the database has for a phrase, else the main one of each character.
void FindReadings(RN5CPLingInfo* ling, RN5CPSelItem* item) {
  const bool strokeIds = !IsPhonetic(ling->inputMode);
  RN5CPPhraseFilter filter;
  if (item->length > 1 && RN5_CP_UniPhraseToFilter(ling, 0, item->chars, item->length, strokeIds, &filter) != 0) {
    RN5CPSelListOf<1> found;
    RN5_CP_InitSelList(&found);
    RN5_CP_GetLdbPhrases(ling, &filter, nullptr, nullptr, nullptr, &found);
    if (found.count != 0) {
      std::copy_n(SelItemAt(&found, 0).pids, item->length, item->pids);
      return;
    }
  }
  RN5_CP_CharsToFirstIds(ling, 0, item->chars, item->length, item->pids);
}

// Cheaper ones first: where costs are wide all scores are the highest, and the order is all that tells them apart.
void AddSuccessors(RN5CPLingInfo* ling, const RN5CPNlmSuccessors& successors, RN5CPSelList* list) {
  uint32_t places[kUnlikely + 1] = {};  // where those of each cost begin
  for (uint32_t i = 0; i < successors.count(); ++i) {
    if (const uint32_t cost = successors.cost(i); cost < kUnlikely) ++places[cost + 1];
  }
  std::partial_sum(places, places + kUnlikely + 1, places);
  uint32_t chosen[kCpMainListSlots];
  const uint32_t count = std::min(places[kUnlikely], kCpMainListSlots);
  for (uint32_t i = 0; i < successors.count(); ++i) {
    const uint32_t cost = successors.cost(i);
    if (cost < kUnlikely && places[cost] < kCpMainListSlots) chosen[places[cost]++] = i;
  }

  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t id = successors.id(chosen[i]);
    RN5CPNlmEntry entry;
    if (id == kNlmSentenceEnd || !_RN5_CP_NLM_GetEntry(ling, id, &entry)) continue;
    RN5CPSelItem item = {};
    item.score = ScoreOfCost(ling, successors.cost(chosen[i]), 1);
    item.length = static_cast<uint8_t>(entry.count);
    std::copy_n(entry.chars, entry.count, item.chars);
    item.source = kCpFromDatabase;
    FindReadings(ling, &item);
    RN5_CP_AddSelItem(list, item);
  }
  FixOrder(list);
}

void RN5_CP_NLM_GetNWP(RN5CPLingInfo* ling, RN5CPSelList* list) {
  const RN5CPContext& context = ling->context;
  const uint32_t segments = SegmentCount(context);
  if (context.fromCaller != 0 || segments == 0) return;
  History history;
  if (segments == 1) history.add(kNlmSentenceStart);
  const uint16_t* text = context.units;
  for (uint32_t i = 0; i < segments; text += context.segments[i++]) {
    history.add(RN5_CP_NLM_FindEntry(ling, text, context.segments[i]));
  }
  if (history.count == 2) {
    AddSuccessors(ling, _RN5_CP_NLM_TrigramSuccessors(ling, history.ids[0], history.ids[1]), list);
  }
  if (history.count != 0) {
    AddSuccessors(ling, _RN5_CP_NLM_BigramSuccessors(ling, history.ids[history.count - 1]), list);
  }
}

// ---- Frequent characters ----

void RN5_CP_GetCommonChar(RN5CPLingInfo* ling, RN5CPSelList* list) {
  const RN5CPLdbSlot& db = *ling->slots[0];
  const uint32_t table = ling->context.segments[0] != 0 ? db.tables.commonInContext : db.tables.commonAlone;
  if (!HasOption(ling, kCpOptionCommonChar) || table == 0) return;
  const uint16_t firstMark = RN5_CP_LdbReadWord(ling, 0, db.tables.pidToChar);
  const uint32_t count = RN5_CP_LdbReadWord(ling, 0, table);
  for (uint32_t i = 0; i < count; ++i) {
    const uint16_t id = RN5_CP_LdbReadWord(ling, 0, table + 2 + 2 * i);
    uint16_t pid = id;
    if (!HasPhoneticTable(db) && RN5_CP_LookupID(ling, &pid, id, 0, 1, kCpStrokeToPid) == 0) continue;
    const bool mark = pid >= firstMark && pid < firstMark + kPunctuationMarks;
    if (mark && !HasOption(ling, kCpOptionSmartPunct)) continue;
    AddCharacter(ling, pid, ModeId(ling, pid), kCpFromDatabase, 0, 0, list);
  }
}

void RN5_CP_GetCommonNameChar(RN5CPLingInfo* ling, RN5CPSelList* list) {
  if (!HasOption(ling, kCpOptionCommonChar)) return;
  const RN5CPNameSet names = RN5_CP_NamesOf(ling);
  for (uint32_t i = 0; i < names.count; ++i) {
    const uint16_t id = RN5_CP_LdbReadWord(ling, 0, names.ids + 2 * i);
    uint16_t pid = id;
    if (!names.byPid && RN5_CP_LookupID(ling, &pid, id, 0, 1, kCpStrokeToPid) == 0) continue;
    const uint8_t frequency = RN5_CP_LdbReadByte(ling, 0, names.ids + 2 * names.count + i);
    AddCharacter(ling, pid, id, kCpFromDatabase, frequency,
                 RN5_CP_ScorePhrase(frequency, 0, false, 0, 1, 1, ling->slots[0]->priority), list);
  }
}

}  // namespace

void RN5_CP_ContextFillSelList(RN5CPLingInfo* ling) {
  RN5CPSelList* list = &ling->mainList;
  RN5_CP_ClearSelList(list, kCpMainListSlots);
  _RN5_CP_ContextPhraseSearch(ling, list);
  RN5_CP_GetSmartPuncts(ling, list);
  FixOrder(list);
  if (UsesNlm(ling)) RN5_CP_NLM_GetNWP(ling, list);
  if (list->count == list->capacity) return;
  if (HasOption(ling, kCpOptionNameInput)) {
    RN5_CP_GetCommonNameChar(ling, list);
  } else {
    RN5_CP_GetCommonChar(ling, list);
  }
  RN5_CP_SortSelList(list);
}

void RN5_CP_NLM_ContextPrediction(RN5CPLingInfo* ling, RN5CPSelList* list) {
  constexpr uint32_t kAlignedPart = 16;
  constexpr uint32_t kOtherPart = 128;
  const RN5CPSelectionHist& selected = ling->history;
  if (selected.count == 0) return;
  History history;
  if (selected.count == 1) history.add(kNlmSentenceStart);
  for (uint32_t i = selected.count < 2 ? 0 : selected.count - 2u; i < selected.count; ++i) {
    history.add(RN5_CP_NLM_FindEntry(ling, selected.items[i].chars, selected.items[i].length));
  }
  if (history.count == 0) return;
  const uint32_t last = history.ids[history.count - 1];
  RN5CPNlmSuccessors levels[2] = {_RN5_CP_NLM_BigramSuccessors(ling, last), _RN5_CP_NLM_BigramSuccessors(ling, last)};
  if (history.count == 2) levels[0] = _RN5_CP_NLM_TrigramSuccessors(ling, history.ids[0], last);
  if (levels[0].count() + levels[1].count() == 0) return;

  for (uint32_t i = list->stableCount; i < std::min<uint32_t>(list->count, kRaisedItems); ++i) {
    RN5CPSelItem& item = SelItemAt(list, i);
    const uint32_t id = RN5_CP_NLM_FindEntry(ling, item.chars, item.length);
    if (id == kNlmUnknown) continue;
    for (const RN5CPNlmSuccessors& successors : levels) {
      const uint32_t place = successors.find(id);
      if (place == successors.count() || successors.cost(place) >= kUnlikely) continue;
      const bool aligned =
          item.spellLength == 0 ||
          RN5_CP_SyllablesAligned(ling->inputMode, ling->spell.codes, ling->spell.count, item.spell, item.spellLength);
      const uint32_t score =
          item.score + ScoreOfCost(ling, successors.cost(place), aligned ? kAlignedPart : kOtherPart);
      item.score = Clamp<uint16_t>(score);
      break;
    }
  }
}
