#include "engine/alpha/learned/user_adaptation.h"

#include <algorithm>

#include "engine/alpha/records/word_kinds.h"

namespace {

constexpr uint16_t kHighestCounter = 65520;

// What was chosen after typing, within some of the last choices.
struct Window {
  uint32_t typed = 0;
  uint32_t longCompletions = 0;
  uint32_t shortCompletions = 0;
  uint32_t neighbourKeys = 0;
  uint32_t corrected = 0;

  void add(uint16_t choice) {
    if (choice & kChoseAfterTrace) return;
    ++typed;
    if (!(choice & kChoseUnfixed)) return;
    longCompletions += (choice & kChoseLongCompletion) != 0;
    shortCompletions += (choice & kChoseShortCompletion) != 0;
    neighbourKeys += (choice & kChoseNeighbourKeys) != 0;
    corrected += (choice & kChoseCorrected) != 0;
  }
};

struct Windows {
  Window all;
  Window latest;  // the last two
  Window older;
};

Windows CountChoices(const RN5KeylearnEntry& log, bool exactStaysDefault) {
  constexpr uint32_t kLatest = 2;
  Windows windows;
  for (uint32_t i = 1; i <= kTouchChoices; ++i) {
    const uint16_t choice = log.choices[(log.nextChoice + kTouchChoices - i) % kTouchChoices];
    if (choice == 0 || (choice & (kChoseProtected | kChoseWithFreeSteps))) continue;
    if (exactStaysDefault && !(choice & kChoseUnfixed)) continue;
    (windows.latest.typed < kLatest ? windows.latest : windows.older).add(choice);
    windows.all.add(choice);
  }
  return windows;
}

// A selector picks a weight: 0 trusts the engine least, 2 most; 1 is where it starts.
uint32_t SelectorFor(uint32_t uses, uint32_t often) { return uses == 0 ? 0 : uses > often ? 2 : 1; }

// 0 for taps as fast as ever; 1 and 2 for faster, 3 and 4 for slower ones.
uint32_t TapLevel(const RN5KeylearnPace& pace, uint32_t typed) {
  constexpr uint32_t kEnough = 4;
  if (typed <= kEnough || pace.slow == 0.0f) return 0;
  const float ratio = pace.fast / pace.slow;
  if (ratio > 2.0f) return 4;
  if (ratio > 1.5f) return 3;
  if (ratio > 1.0f) return 0;
  return ratio < 0.5f ? 2 : ratio < 0.67f ? 1 : 0;
}

uint32_t CompletionSelector(const Window& all, uint32_t selectionListMode) {
  constexpr uint32_t kEnough = 4;
  if (all.longCompletions != 0 || all.shortCompletions > all.typed / 2) return 0;
  if (all.typed < kEnough) return selectionListMode != 0;
  return all.shortCompletions != 0 ? 1 : 2;
}

uint32_t NeighbourSelector(const Windows& windows, uint32_t level) {
  uint32_t selector = 1;
  if (windows.all.typed > 2) {
    const uint32_t overall = SelectorFor(windows.all.neighbourKeys, windows.all.typed / 2);
    const uint32_t lately = SelectorFor(windows.latest.neighbourKeys, windows.latest.typed / 2);
    selector = overall;
    if (windows.older.typed >= windows.latest.typed) selector = lately == 1 && overall == 2 ? 2 : lately;
  }
  switch (level) {
    case 1:
      return selector < 2 ? selector + 1 : 2;
    case 2:
      return 2;
    case 3:
      return selector > 0 ? selector - 1 : 0;
    case 4:
      return 0;
    default:
      return selector;
  }
}

// The key is among those that the tap was taken for.
bool MayMean(const RN5SymbRecord& symbol, const RN5KDBKey& key) {
  const auto isOnKey = [&key](const RN5SymbAlt& alternative) {
    return std::find(key.chars.begin(), key.chars.end(), alternative.lower[0]) != key.chars.end() ||
           std::find(key.chars.begin(), key.chars.end(), alternative.upper[0]) != key.chars.end();
  };
  const uint32_t count = std::min<uint32_t>(symbol.alternativeCount, kMaxAlternatives);
  return IsLiveKey(&key) && std::any_of(symbol.alternatives, symbol.alternatives + count, isOnKey);
}

// The log of the current keyboard, null while no touch model knows it.
RN5KeylearnEntry* FindLog(const RN5WordSymbInfo* info) {
  return _RN5_KLN_UAIsActive(info) ? _RN5_KLN_FindEntry(info) : nullptr;
}

uint32_t CorrectionSelector(const Window& all) {
  constexpr uint32_t kEnough = 4;
  return all.typed <= kEnough ? 1 : SelectorFor(all.corrected, all.typed / 4);
}

}  // namespace

void _RN5AWStoreTap(RN5WordSymbInfo* info, const RN5SymbRecord& symbol, const RN5KDBKey& key, RN5TapMeaning meaning) {
  RN5KeylearnEntry* entry = _RN5_KLN_UAIsActive(info) && MayMean(symbol, key) ? _RN5_KLN_FindEntry(info) : nullptr;
  if (entry && WasEnteredOn(symbol, *entry)) _RN5_KLN_StoreRecord(entry, symbol.tapX, symbol.tapY, key.id, meaning);
}

bool IsOfProtectedKind(const RN5AWCandWord& word) {
  const uint8_t kind = KindOf(word);
  return IsExactKind(kind) || kind == kKindKeyPunct || (kind >= 18 && kind != kKindFixed && kind != kKindShort);
}

void _RN5AW_UA_UpdateCache(RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5ScoringWeights& weights = cmn->wordSymbInfo->weights;
  const uint32_t mode = cmn->options.selectionListMode;
  const RN5KeylearnEntry* log = FindLog(cmn->wordSymbInfo);
  if (!log) {
    weights = {1, 1, mode != 0 ? 1.0f : 0.0f, 0, 0};
    return;
  }
  // While one keyboard is used its stamp stands still, but its log grows.
  if (log->stamp == weights.stamp && log->choiceCounter == weights.counter) return;
  constexpr float kCompletion[] = {0, 1, 2};
  constexpr float kNeighbours[] = {3, 1, 0.3f};
  constexpr float kCorrection[] = {2, 1, 0.5f};
  const Windows windows = CountChoices(*log, cmn->options.exactStaysDefault);
  weights.completion = kCompletion[CompletionSelector(windows.all, mode)];
  weights.edits = kNeighbours[NeighbourSelector(windows, TapLevel(log->pace, windows.all.typed))];
  weights.spelling = kCorrection[CorrectionSelector(windows.all)];
  weights.stamp = log->stamp;
  weights.counter = log->choiceCounter;
}

void _RN5AW_UA_SelectWord(RN5AWLingInfo* ling, const RN5AWCandWord& word, uint32_t index, uint32_t flag) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5KeylearnEntry* log = FindLog(cmn->wordSymbInfo);
  if (!log) return;
  uint32_t choice = cmn->build.traceInput ? kChoseAfterTrace : kChoseAfterTyping;
  if (!IsPinned(word)) choice |= kChoseUnfixed;
  if (IsOfProtectedKind(word)) choice |= kChoseProtected;
  if (index != cmn->build.defaultIndex) choice |= kChoseOtherThanDefault;
  if (flag) choice |= kChoseDeliberately;
  if (word.matchStats.freeSteps != 0) {
    choice |= kChoseWithFreeSteps;
  } else {
    if (word.correctedFlag) choice |= kChoseCorrected;
    if (word.matchStats.otherForms != 0) choice |= kChoseNeighbourKeys;
    if (word.complLen != 0) choice |= 2u * word.complLen < word.wordLen ? kChoseShortCompletion : kChoseLongCompletion;
  }
  if (choice & (kChoseProtected | kChoseAfterTrace | kChoseWithFreeSteps)) return;
  if (cmn->options.exactStaysDefault && !(choice & kChoseUnfixed)) return;
  const uint32_t next = log->nextChoice % kTouchChoices;
  log->choices[next] = static_cast<uint16_t>(choice);
  log->nextChoice = static_cast<uint16_t>((next + 1) % kTouchChoices);
  log->choiceCounter =
      log->choiceCounter >= kHighestCounter ? uint16_t{1} : static_cast<uint16_t>(log->choiceCounter + 1);
}
