// Sorts a scored list and brings it into the shape in which it is shown.
#include <algorithm>
#include <tuple>

#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/list/builder.h"
#include "engine/alpha/list/passes.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

int32_t CompareAt(const RN5AWLingCmnInfo* cmn, uint32_t a, uint32_t b) {
  return _RN5AWCompareWords(cmn, SelLstWordAt(*cmn->selList, a), SelLstWordAt(*cmn->selList, b), kCompareBuild);
}

// ---- Before sorting ----

bool DiffersInCaseOnly(const RN5AWCandWord& word, const RN5AWCandWord& other, uint32_t language) {
  const auto same = [language](uint16_t a, uint16_t b) {
    return RN5SymToLower(a, language) == RN5SymToLower(b, language);
  };
  return std::equal(word.symbols, word.symbols + word.wordLen, other.symbols, other.symbols + other.wordLen, same);
}

void NoteTypedWord(RN5AWListBuild* build) {
  const RN5AWPassing passing = MarkBestPassing(build->ling);
  // Two languages may write a word alike but for its capitals: "not" is no slip for "Not".
  build->hasPassing =
      passing.best && !(passing.fixed && DiffersInCaseOnly(*passing.fixed, *passing.best, build->info->locale));
  build->hasFixed = passing.fixed != nullptr;
  if (!passing.fixed) return;
  build->fixed = *passing.fixed;
  build->fixedPreferred =
      IsOrdinary(build->fixed) &&
      (!passing.best || _RN5AWCompareWords(build->cmn, passing.fixed, passing.best, kCompareBuild) >= 0);
}

// ---- The order ----

// For marks at the end of a word the rules are no strict order, so a sorted list may still hold one behind a word that
// it should precede.
void RaiseMarks(RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  uint32_t first = 0;
  while (first < list.count && SelLstWordAt(list, first)->priorityClass != 0) ++first;
  for (uint32_t i = first + 1; i < list.count; ++i) {
    if (IsTermPunctKind(KindOf(*SelLstWordAt(list, i))) && CompareAt(cmn, i, first) > 0) {
      _RN5AWSelLstMoveEntry(cmn, first, i);
    }
  }
}

// Where kinds or errors come before scores, the rules run in a circle: for "certai" the correction "curtain" ranks
// above "certainly", that above "certain", and that above "curtain". So the words of the typed length are sorted by
// themselves, and the longer ones, too; then each word of the typed length goes behind all longer ones that rank above
// it.
void SortByLength(RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  const auto isLonger = [&list](uint32_t slot) { return !list.records[slot].isExact; };
  const auto compare = [](const RN5AWLingCmnInfo* common, uint32_t a, uint32_t b) {
    const RN5AWCandWord* words = common->selList->records;
    const int32_t ahead = _RN5AWCompareWords(common, &words[a], &words[b], kCompareBuild);
    return ahead != 0 ? ahead : (a < b) - (a > b);
  };
  const uint32_t typed =
      static_cast<uint32_t>(std::partition(list.order, list.order + list.count, isLonger) - list.order);
  if (typed != 0) _RN5AWSelLstSort(cmn, 0, typed - 1, compare);
  if (typed != list.count) _RN5AWSelLstSort(cmn, typed, list.count - 1, compare);

  uint32_t longer[kAwListSlots];
  std::copy_n(list.order, typed, longer);
  uint32_t taken = 0;
  uint32_t* to = list.order;
  for (uint32_t i = typed; i < list.count; ++i) {
    uint32_t above = typed;
    while (above > taken && compare(cmn, longer[above - 1], list.order[i]) < 0) --above;
    to = std::copy(longer + taken, longer + above, to);
    taken = above;
    *to++ = list.order[i];
  }
  std::copy(longer + taken, longer + typed, to);
}

void SortList(RN5AWLingCmnInfo* cmn) {
  if (RanksByScore(*cmn->selList)) {
    _RN5AWSelLstSort(cmn, 0, cmn->selList->count - 1, _RN5AWSelLstSortCmp);
    RaiseMarks(cmn);
  } else {
    SortByLength(cmn);
  }
}

void PinExactPlacedLast(RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  RN5AWCandWord& first = list.records[0];
  if (!cmn->options.exactPlacedLast || first.kindCode != kKindExactLast || cmn->build.exactIndex < list.count) return;
  first.kindCode |= kAwPinned;
  cmn->build.exactIndex = static_cast<uint32_t>(std::find(list.order, list.order + list.count, 0u) - list.order);
}

// Behind one key that gives no letter, a word that begins with a mark is no good guess.
void OrderSingleSymbol(const RN5AWListBuild& build) {
  if (build.count != 1) return;
  const RN5AWSelList& list = *build.cmn->selList;
  uint32_t end = list.count;
  while (end > 0 && SelLstWordAt(list, end - 1)->wordLen != 1) --end;
  for (uint32_t i = end; i > 0; --i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i - 1);
    if (word.wordLen < 2 || RN5GetSymbolClass(word.symbols[0]) == kSymbolLetter) continue;
    _RN5AWSelLstMoveEntry(build.cmn, end - 1, i - 1);
    --end;
  }
}

// ---- Once the default is chosen ----

bool IsWorseCorrected(const RN5AWCandWord& word, const RN5AWCandWord& than) {
  const auto errors = [](const RN5AWMatchStats& stats) {
    return std::tie(stats.edits, stats.otherForms, stats.freeSteps);
  };
  return errors(word.matchStats) > errors(than.matchStats);
}

// Listed for other reasons than that the user may have meant it.
bool IsNoGuess(const RN5AWCandWord& word) {
  return IsExactKind(KindOf(word)) || word.kindCode == kKindStem || word.kindCode == kKindLastPunct;
}

// A word of the typed length is a better default than a completion with as many errors.
void PreferWholeWord(const RN5AWListBuild& build) {
  RN5AWLingCmnInfo* cmn = build.cmn;
  const RN5AWSelList& list = *cmn->selList;
  const uint32_t chosen = cmn->build.defaultIndex;
  if (build.info->weights.completion <= 0 || chosen >= list.count) return;
  const RN5AWCandWord& current = *SelLstWordAt(list, chosen);
  if (current.complLen == 0) return;
  for (uint32_t i = chosen + 1; i < list.count; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (word.complLen != 0 || IsNoGuess(word) || word.refused) continue;
    if (!cmn->build.traceInput && IsWorseCorrected(word, current)) continue;
    _RN5AWSelLstMoveEntry(cmn, chosen, i);
    return;
  }
}

// Corrections by neighbouring keys come closest first: at most two of them move.
void OrderCorrections(const RN5AWListBuild& build) {
  constexpr uint32_t kMostMoves = 2;
  RN5AWLingCmnInfo* cmn = build.cmn;
  const RN5AWSelList& list = *cmn->selList;
  uint32_t first = cmn->build.defaultIndex;
  while (first < list.count && !IsCorrected(*SelLstWordAt(list, first))) ++first;
  uint32_t moves = 0;
  for (uint32_t i = first + 1; i < list.count && moves < kMostMoves; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    const RN5AWCandWord& before = *SelLstWordAt(list, i - 1);
    if (word.isExact != before.isExact || KindOf(word) != KindOf(before) || !IsCorrected(word)) return;
    const RN5AWMatchStats& stats = word.matchStats;
    if (stats.otherForms >= before.matchStats.otherForms || stats.edits > before.matchStats.edits) continue;
    _RN5AWSelLstMoveEntry(cmn, i - 1, i);
    ++moves;
  }
}

bool IsPlain(const RN5AWCandWord& word) {
  return !IsPinned(word) && !IsProtected(word) && word.kindCode != kKindStem && word.substLen == 0;
}

// With two languages neither may push the other's words out of sight.
void RaiseFences(const RN5AWListBuild& build) {
  constexpr uint8_t kBoth = 3;
  RN5AWLingCmnInfo* cmn = build.cmn;
  const RN5AWSelList& list = *cmn->selList;
  uint32_t at = cmn->build.defaultIndex;
  if (cmn->secondaryLanguage == 0 || build.count == 0 || RanksByScore(list) || at >= list.count) return;
  uint8_t own = SelLstWordAt(list, at)->langSource;
  if (own == kBoth) own = build.info->secondaryActive ? 2 : 1;
  const auto isOwn = [own](const RN5AWCandWord& word) { return word.langSource == own || word.langSource == kBoth; };
  while (at < list.count && IsPinned(*SelLstWordAt(list, at))) ++at;
  const uint32_t fence = std::min(list.count, at + cmn->options.primaryFence);
  while (at < fence && IsPlain(*SelLstWordAt(list, at)) && isOwn(*SelLstWordAt(list, at))) ++at;
  uint32_t raised = 0;
  for (uint32_t i = at; i < list.count && raised < cmn->options.secondaryFence; ++i) {
    const RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (!IsPlain(word) || isOwn(word)) continue;
    _RN5AWSelLstMoveEntry(cmn, at++, i);
    ++raised;
  }
}

void PlaceAutoSpaced(RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  const uint32_t chosen = std::min(cmn->build.defaultIndex, list.count);
  uint32_t kept = list.count;
  for (uint32_t i = chosen; i < list.count && kept == list.count; ++i) {
    if (SelLstWordAt(list, i)->kindCode == kKindAutoSpace) kept = i;
  }
  if (kept < list.count) _RN5AWSelLstMoveEntry(cmn, chosen, kept);
  for (uint32_t i = list.count; i > 0; --i) {
    if (SelLstWordAt(list, i - 1)->kindCode == kKindAutoSpace && i - 1 != chosen) _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
}

void PlaceExplicitWord(RN5AWListBuild* build) {
  RN5AWLingCmnInfo* cmn = build->cmn;
  const RN5AWSelList& list = *cmn->selList;
  const RN5SymbWord& held = build->info->explicitWord;
  if (held.length == 0) return;
  uint32_t head = 0;
  while (head < list.count && IsPinned(*SelLstWordAt(list, head))) ++head;
  for (uint32_t i = 0; i < list.count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (word.wordLen != held.length || !std::equal(held.symbols, held.symbols + held.length, word.symbols)) continue;
    if (i > head) _RN5AWSelLstMoveEntry(cmn, head, i);
    cmn->build.defaultIndex = std::min(i, head);
    word.substLen = 0;
    build->explicitPlaced = 1;
    return;
  }
}

}  // namespace

RN5AWPassing MarkBestPassing(const RN5AWLingInfo* ling) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSelList& list = *cmn->selList;
  RN5AWPassing passing = {};
  bool failed = false;
  for (uint32_t slot = 0; slot < list.count; ++slot) {
    RN5AWCandWord& word = list.records[slot];
    if (IsPinned(word)) {
      passing.fixed = &word;
    } else if (!_RN5AWCaseFormMatches(ling, word)) {
      failed = true;
    } else if (!passing.best || _RN5AWCompareWords(cmn, &word, passing.best, kCompareBuild) > 0) {
      passing.best = &word;
    }
  }
  if (passing.best && failed) passing.best->kindCode |= kAwSecondTier;
  return passing;
}

void MarkStems(const RN5AWSelList& list) {
  for (uint32_t slot = 0; slot < list.count; ++slot) {
    if (list.records[slot].priorityClass <= 2) list.records[slot].kindCode = kKindStem;
  }
}

void OrderList(RN5AWListBuild* build) {
  RN5AWLingCmnInfo* cmn = build->cmn;
  const RN5AWSelList& list = *cmn->selList;
  if (build->exactBelongs && !cmn->options.exactPlacedLast) NoteTypedWord(build);
  MarkStems(list);
  SortList(cmn);
  PinExactPlacedLast(cmn);
  OrderSingleSymbol(*build);

  cmn->build.defaultIndex = ChooseDefault(*build);
  build->firstChosen = cmn->build.defaultIndex == 0;
  RemoveRefused(build);
  if (RanksByScore(list)) {
    PreferWholeWord(*build);
  } else {
    OrderCorrections(*build);
  }
  SettleSubstitutions(*build);
  if (cmn->options.postSort) _RN5AWPostSort(build->ling);
  RaiseFences(*build);
  PlaceAutoSpaced(cmn);
  PlaceExplicitWord(build);
  FinishList(*build);
}
