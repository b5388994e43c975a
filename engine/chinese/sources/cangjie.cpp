// Characters by their Cangjie code.
//
// The codes are sorted, with a list of where each first letter begins. What fits is collected letter by letter, codes
// as long as what was typed apart from longer ones, and scored once the user's characters are known.
#include "engine/chinese/sources/cangjie.h"

#include <algorithm>

#include "base/numbers.h"
#include "engine/chinese/database/chars.h"
#include "engine/chinese/database/ldb.h"
#include "engine/chinese/database/pids.h"
#include "engine/chinese/dictionaries/dictionary_search.h"
#include "engine/chinese/segments/keys.h"
#include "engine/chinese/spelling/spell.h"
#include "engine/chinese/state/build_cache.h"
#include "engine/chinese/state/input.h"
#include "engine/chinese/state/sel_list.h"

namespace {

constexpr uint32_t kLetters = 26;
constexpr uint32_t kCodeLetters = 5;
constexpr uint32_t kListedCodes = 1500;
constexpr uint16_t kFromTable = 0xFFFF;  // in place of a user's frequency
constexpr uint16_t kWildcard = 0xFF1F;

struct CodeRecord {
  uint8_t letters[kCodeLetters];  // then zeros
  Be16 strokeId;

  uint32_t length() const { return static_cast<uint32_t>(std::find(letters, letters + kCodeLetters, 0) - letters); }
};
static_assert(sizeof(CodeRecord) == 7);

enum KeyKind : uint8_t { kNone = 0, kNeighbour = 1, kOwnLetter = 2, kAnyLetter = 3 };

// What one key may mean.
struct RN5CPCangjieKeySet {
  uint8_t weight[kLetters];  // the highest of each letter
  KeyKind kind[kLetters];
  uint32_t total;

  bool has(uint8_t letter) const { return kindOf(letter) != kNone; }
  KeyKind kindOf(uint8_t letter) const { return letter >= 'A' && letter <= 'Z' ? kind[letter - 'A'] : kNone; }
  uint8_t weightOf(uint8_t letter) const { return letter >= 'A' && letter <= 'Z' ? weight[letter - 'A'] : uint8_t{0}; }
};

bool IsWildcard(const RN5SymbRecord& symbol) {
  return IsSingleCharSymbol(symbol) && symbol.alternatives[0].lower[0] == kWildcard;
}

bool _RN5_CP_CangjieKeySet(const RN5SymbRecord& symbol, RN5CPCangjieKeySet* keys) {
  *keys = {};
  if (IsWildcard(symbol)) {
    std::fill_n(keys->weight, kLetters, symbol.alternatives[0].weight);
    std::fill_n(keys->kind, kLetters, kAnyLetter);
    keys->total = symbol.alternatives[0].weight;
    return true;
  }
  for (uint32_t g = 0; g < std::min<uint32_t>(symbol.alternativeCount, kCsMatchGroups); ++g) {
    const RN5SymbAlt& group = symbol.alternatives[g];
    const KeyKind kind = g == 0 ? kOwnLetter : kNeighbour;
    keys->total += group.weight;
    for (uint32_t i = 0; i < group.formCount && i < kMaxForms; ++i) {
      const uint32_t letter = group.upper[i] - uint32_t{'A'};
      if (letter >= kLetters) continue;
      keys->weight[letter] = std::max(keys->weight[letter], group.weight);
      keys->kind[letter] = std::max(keys->kind[letter], kind);
    }
  }
  return std::any_of(keys->kind, keys->kind + kLetters, [](KeyKind kind) { return kind != kNone; });
}

struct Typed {
  RN5CPLingInfo* ling;
  Bytes codes;
  uint32_t codeCount;
  RN5CPCangjieKeySet keys[kCodeLetters];
  uint32_t count;
  bool quick;

  const CodeRecord* record(uint32_t i) const { return codes.as<CodeRecord>(sizeof(CodeRecord) * i); }
};

// Of one first letter and one kind of length.
struct CandidateList {
  RN5CPCangjieCandidate items[kListedCodes];
  uint32_t count;

  void add(uint32_t record, uint16_t strokeId) {
    if (count < kListedCodes) items[count++] = {static_cast<uint16_t>(record), strokeId, kFromTable};
  }
};

// ---- Which codes fit ----

bool FitsQuick(const Typed& typed, const CodeRecord& code) {
  const uint32_t length = code.length();
  return typed.count == 1 || (length > 1 && typed.keys[1].has(code.letters[length - 1]));
}

// A code that is read from neighbouring keys for the most part is none that was typed.
bool FitsFull(const Typed& typed, const CodeRecord& code) {
  if (typed.count == 1) return true;
  uint32_t own = 0;
  uint32_t neighbours = 0;
  for (uint32_t i = 0; i < typed.count; ++i) {
    const KeyKind kind = typed.keys[i].kindOf(code.letters[i]);
    if (kind == kNone) return false;
    own += kind == kOwnLetter;
    neighbours += kind == kNeighbour;
  }
  return neighbours <= own;
}

// ---- Scores ----

// How far a code is from what was typed.
struct Distance {
  int32_t neighbours = 0;  // letters of other keys
  int32_t longer = 0;      // letters that are still to come
  int32_t tapScore = 0;
};

Distance DistanceOf(const Typed& typed, const CodeRecord& code) {
  Distance distance;
  const auto weigh = [&](uint32_t key, uint8_t letter) {
    const RN5CPCangjieKeySet& keys = typed.keys[key];
    distance.neighbours += keys.kindOf(letter) == kNeighbour || (typed.quick && key == 0 && !keys.has(letter));
    if (keys.total != 0) distance.tapScore += RN5_CP_SymFreqToLogTapProb(keys.weightOf(letter), keys.total);
  };
  const uint32_t length = code.length();
  if (!typed.quick) {
    for (uint32_t i = 0; i < typed.count; ++i) weigh(i, code.letters[i]);
    distance.longer = static_cast<int32_t>(length - std::min(length, typed.count));
    return distance;
  }
  weigh(0, code.letters[0]);
  if (typed.count > 1 && length != 0) weigh(1, code.letters[length - 1]);
  distance.longer = typed.count == 1 && length > 1;
  return distance;
}

// The lowest bit tells the user's characters from all others.
uint16_t _RN5_CP_CangjieScore(const Typed& typed, const CodeRecord& code, const RN5CPCangjieCandidate& candidate) {
  constexpr int32_t kStep = 1280;
  constexpr int32_t kBothSteps = 2560;
  constexpr int32_t kWhole = 0x8000;
  constexpr int32_t kInPart = 16384;
  const bool user = candidate.score != kFromTable;
  const Distance distance = DistanceOf(typed, code);
  int32_t score = candidate.score + 224;
  if (!user) {
    uint16_t pid = 0;
    const bool known = RN5_CP_LookupID(typed.ling, &pid, candidate.strokeId, 0, 1, kCpStrokeToPid) != 0;
    score = known ? RN5_CP_FreqLookup(typed.ling, 0, pid) : 0;
  }
  const bool exact = distance.neighbours == 0 && distance.longer == 0;
  score = exact ? score | kWhole : score + kInPart;
  score -= kStep * (distance.longer + distance.neighbours);
  if (distance.longer != 0 && distance.neighbours != 0) score -= kBothSteps;
  score += RN5_CP_TapProbToSpellWeight(distance.tapScore, static_cast<uint32_t>(distance.neighbours));
  const uint16_t clamped = Clamp<uint16_t>(score);
  return static_cast<uint16_t>(user ? clamped | 1 : clamped & ~1);
}

void _RN5_CP_CangjieRank(const Typed& typed, CandidateList* list) {
  std::sort(list->items, list->items + list->count, [](const RN5CPCangjieCandidate& a, const RN5CPCangjieCandidate& b) {
    return a.strokeId != b.strokeId ? a.strokeId < b.strokeId : a.record < b.record;
  });
  _RN5_CP_CangjieMergeUdb(typed.ling, list->items, list->count);
  for (uint32_t i = 0; i < list->count; ++i) {
    list->items[i].score = _RN5_CP_CangjieScore(typed, *typed.record(list->items[i].record), list->items[i]);
  }
}

// ---- The list ----

void RN5_CP_CangJieFillSelList(const Typed& typed, CandidateList* candidates, RN5CPSelList* list) {
  _RN5_CP_CangjieRank(typed, candidates);
  for (uint32_t i = 0; i < candidates->count; ++i) {
    const RN5CPCangjieCandidate& candidate = candidates->items[i];
    const CodeRecord& code = *typed.record(candidate.record);
    RN5CPSelItem item = {};
    item.score = candidate.score;
    item.pids[0] = candidate.strokeId;
    RN5_CP_IdsToChars(typed.ling, 0, item.pids, 1, true, item.chars);
    if (item.chars[0] == 0) continue;
    item.length = 1;
    item.source = (candidate.score & 1) != 0 ? kCpFromUser : kCpFromDatabase;
    item.spellLength = static_cast<uint8_t>(std::min(code.length(), typed.count));
    std::copy_n(code.letters, item.spellLength, item.spell);
    if (typed.quick && item.spellLength > 1) item.spell[1] = code.letters[code.length() - 1];
    RN5_CP_AddSelItem(list, item);
  }
}

void Collect(const Typed& typed, RN5CPSelList* list) {
  const RN5CPCangjieHead& head = typed.ling->cangjie;
  for (uint32_t letter = 0; letter < kLetters; ++letter) {
    if (!typed.keys[0].has(static_cast<uint8_t>('A' + letter))) continue;
    CandidateList asTyped;
    CandidateList longer;
    asTyped.count = longer.count = 0;
    const uint32_t end = std::min<uint32_t>(head.letterStarts[letter + 1], typed.codeCount);
    for (uint32_t i = head.letterStarts[letter]; i < end; ++i) {
      const CodeRecord& code = *typed.record(i);
      if (!(typed.quick ? FitsQuick(typed, code) : FitsFull(typed, code))) continue;
      (code.length() == typed.count ? asTyped : longer).add(i, code.strokeId);
    }
    RN5_CP_CangJieFillSelList(typed, &asTyped, list);
    RN5_CP_CangJieFillSelList(typed, &longer, list);
  }
}

RN5Status Build(RN5CPLingInfo* ling, bool quick) {
  const uint32_t table = ling->slots[0]->tables.cangjie;
  if (table == 0) return kRn5NoTableForMode;
  RN5_CP_ClearSelectionHist(ling);
  RN5CPSelList* list = &ling->mainList;
  RN5_CP_ClearSelList(list, kCpMainListSlots);
  ling->spell.count = 0;
  const RN5WordSymbInfo& info = *ling->info;
  if (info.count > (quick ? 2 : kCodeLetters)) return kRn5InputNotBuildable;

  Typed typed;
  typed.ling = ling;
  typed.codes = LdbImage(ling, 0).from(table + ling->cangjie.codes);
  typed.codeCount = std::min<uint32_t>(ling->cangjie.codeCount, typed.codes.size() / sizeof(CodeRecord));
  typed.count = info.count;
  typed.quick = quick;
  for (uint32_t i = 0; i < info.count; ++i) {
    if (!_RN5_CP_CangjieKeySet(info.symbols[i], &typed.keys[i])) return kRn5InputNotBuildable;
  }
  Collect(typed, list);
  if (list->count == 0) return kRn5InputNotBuildable;
  RN5_CP_SortSelList(list);

  const RN5CPSelItem& best = SelItemAt(list, 0);
  ling->spell.count = best.spellLength;
  for (uint32_t i = 0; i < best.spellLength; ++i) {
    ling->spell.codes[i] = IsWildcard(info.symbols[i]) ? kCpWildcard : best.spell[i];
  }
  ling->segmentCount = 1;
  ling->segmentAlphabetic[0] = 0;
  return kRn5Ok;
}

}  // namespace

RN5Status RN5_CP_CangJieBuildSpellings(RN5CPLingInfo* ling) { return Build(ling, false); }
RN5Status RN5_CP_QuickCangJieBuildSpellings(RN5CPLingInfo* ling) { return Build(ling, true); }
