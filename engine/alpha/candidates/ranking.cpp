#include "engine/alpha/candidates/ranking.h"

#include <utility>

#include "engine/alpha/records/word_kinds.h"

namespace {

// The first rule that tells two words apart decides.
class Verdict {
 public:
  template <typename Value>
  Verdict& larger(Value a, Value b) {
    if (value_ == 0) value_ = (a > b) - (a < b);
    return *this;
  }
  template <typename Value>
  Verdict& smaller(Value a, Value b) {
    return larger(b, a);
  }
  // Ahead is the one that has it.
  Verdict& has(bool a, bool b) { return larger(int{a}, int{b}); }
  Verdict& rule(int32_t given) {
    if (value_ == 0) value_ = given;
    return *this;
  }
  int32_t value() const { return value_; }

 private:
  int32_t value_ = 0;
};

constexpr uint8_t kPinnedKey = 1;
constexpr uint8_t kSecondTierKey = 2;

uint8_t RankKey(const RN5AWCandWord& word) {
  if (IsPinned(word)) return kPinnedKey;
  return word.kindCode & kAwSecondTier ? kSecondTierKey : word.kindCode;
}

uint8_t ModelAsLdb(uint8_t key) { return key == kKindModel ? uint8_t{kKindLdb} : key; }

// Two words that the rules compare, with the keys of their kinds.
struct Pair {
  const RN5AWCandWord& a;
  const RN5AWCandWord& b;
  uint8_t keyA;
  uint8_t keyB;
};

// Between two words pinned alike their kinds decide.
Pair Keyed(const RN5AWCandWord& a, const RN5AWCandWord& b) {
  const auto key = [](const RN5AWCandWord& word, uint8_t rank) {
    return BaseKind(word) == kKindModel && IsLearned(word) && rank > kSecondTierKey ? uint8_t{kKindUnconfirmedUser}
                                                                                    : rank;
  };
  const uint8_t rankA = RankKey(a);
  const uint8_t rankB = RankKey(b);
  if (rankA == rankB && rankA <= kSecondTierKey) return {a, b, KindOf(a), KindOf(b)};
  return {a, b, key(a, rankA), key(b, rankB)};
}

int32_t ByTier(const RN5AWCandWord& a, const RN5AWCandWord& b) {
  const uint8_t rankA = RankKey(a);
  const uint8_t rankB = RankKey(b);
  return Verdict()
      .has(rankA == kPinnedKey, rankB == kPinnedKey)
      .has(rankA == kSecondTierKey, rankB == kSecondTierKey)
      .value();
}

bool IsWeakStem(const RN5AWCandWord& word) {
  return word.kindCode == kKindStem && (word.priorityClass < 2 || word.correctedFlag);
}

int32_t PunctBeforeInexact(const Pair& words) {
  const bool punctA = IsTermPunctKind(KindOf(words.a));
  const bool punctB = IsTermPunctKind(KindOf(words.b));
  if (punctA && !words.b.isExact && !punctB) return 1;
  if (punctB && !words.a.isExact && !punctA) return -1;
  return 0;
}

// A word of the typed length is better than a longer one, unless it takes more corrections than the longer one takes
// corrections and further letters.
int32_t ExactBeforeInexact(const RN5AWCandWord& exact, const RN5AWCandWord& inexact) {
  if (!IsOrdinary(exact) && IsOrdinary(inexact)) return -1;
  return exact.matchStats.edits > uint32_t{inexact.matchStats.edits} + inexact.complLen ? -1 : 1;
}

int32_t ByExactness(const Pair& words, uint32_t mode) {
  const bool exactA = words.a.isExact != 0;
  const bool exactB = words.b.isExact != 0;
  if (mode != kCompareBuild) return Verdict().has(exactA, exactB).value();
  if (const int32_t punct = PunctBeforeInexact(words)) return punct;
  if (exactA == exactB) return 0;
  return exactA ? ExactBeforeInexact(words.a, words.b) : -ExactBeforeInexact(words.b, words.a);
}

int32_t ByScore(const RN5AWCandWord& a, const RN5AWCandWord& b) {
  return Verdict().larger(a.score, b.score).larger(a.frequency, b.frequency).smaller(a.wordIndex, b.wordIndex).value();
}

int32_t CompareNextWords(const RN5AWCandWord& a, const RN5AWCandWord& b) {
  return Verdict()
      .smaller(ModelAsLdb(RankKey(a)), ModelAsLdb(RankKey(b)))
      .larger(a.score, b.score)
      .larger(a.frequency, b.frequency)
      .has(a.rankBoost != 0, b.rankBoost != 0)
      .larger(a.wordLen, b.wordLen)
      .smaller(a.wordIndex, b.wordIndex)
      .value();
}

// Kinds first: for keys that mean one letter.
int32_t CompareByKind(const RN5AWLingCmnInfo* cmn, const Pair& words, uint32_t mode) {
  const auto& [a, b, keyA, keyB] = words;
  Verdict verdict;
  verdict.rule(ByExactness(words, mode));
  if (cmn->selList->secondMode == 3) {
    verdict.smaller(ModelAsLdb(keyA), ModelAsLdb(keyB));
  } else {
    verdict.smaller(keyA, keyB).has(a.rankBoost != 0, b.rankBoost != 0).smaller(a.matchStats.edits, b.matchStats.edits);
    if (IsCorrected(a) && IsCorrected(b)) verdict.smaller(a.matchStats.otherForms, b.matchStats.otherForms);
  }
  if (mode != kCompareBuild) verdict.larger(a.exactBoost, b.exactBoost);
  return verdict.rule(ByScore(a, b)).value();
}

// Errors first.
int32_t CompareByErrors(const Pair& words, uint32_t mode) {
  const auto& [a, b, keyA, keyB] = words;
  return Verdict()
      .smaller(a.matchStats.otherForms, b.matchStats.otherForms)
      .rule(ByExactness(words, mode))
      .smaller(keyA, keyB)
      .has(a.rankBoost != 0, b.rankBoost != 0)
      .smaller(a.matchStats.edits - a.matchStats.transpositions, b.matchStats.edits - b.matchStats.transpositions)
      .rule(ByScore(a, b))
      .value();
}

// Scores first: for ambiguous keys and traces.
int32_t CompareByScore(const Pair& words, uint32_t mode) {
  const auto& [a, b, keyA, keyB] = words;
  const auto ordinary = [](const RN5AWCandWord& word) { return IsOrdinary(word) && KindOf(word) != kKindKeyPunct; };
  const bool ordinaryA = ordinary(a);
  const bool ordinaryB = ordinary(b);
  Verdict verdict;
  if (mode == kCompareBuild) verdict.rule(PunctBeforeInexact(words));
  verdict.has(ordinaryA, ordinaryB);
  if (!ordinaryA || !ordinaryB) verdict.smaller(keyA, keyB);
  verdict.larger(a.score, b.score).smaller(a.matchDistance, b.matchDistance);
  if (mode == kCompareEvict) verdict.larger(a.exactBoost, b.exactBoost);
  return verdict.larger(a.frequency, b.frequency)
      .has(a.isExact != 0, b.isExact != 0)
      .smaller(a.wordIndex, b.wordIndex)
      .smaller(keyA, keyB)
      .value();
}

int32_t CompareByErrorScore(const RN5AWCandWord& a, const RN5AWCandWord& b) {
  return Verdict()
      .smaller(static_cast<int32_t>(a.errorScore), static_cast<int32_t>(b.errorScore))
      .larger(a.score, b.score)
      .smaller(a.wordIndex, b.wordIndex)
      .value();
}

int32_t CompareTyped(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& a, const RN5AWCandWord& b, uint32_t mode) {
  const uint32_t ranking = cmn->selList->rankingMode;
  if (ranking == 4) return CompareByErrorScore(a, b);
  if (ranking < 1 || ranking > 3) return 0;
  if (const int32_t tier = ByTier(a, b)) return tier;
  const Pair words = Keyed(a, b);
  if (ranking == 3) return CompareByScore(words, mode);
  if (const int32_t empty = Verdict().has(a.wordLen != 0, b.wordLen != 0).value()) return empty;
  return ranking == 1 ? CompareByKind(cmn, words, mode) : CompareByErrors(words, mode);
}

// Marks of a lone punctuation key come before words.
int32_t ByPunctuationKey(const RN5WordSymbInfo* info, const RN5AWCandWord& a, const RN5AWCandWord& b) {
  if (info->count != 1 || info->symbols[0].kind != kKeySmartPunctuation) return 0;
  const bool punctA = IsTermPunctKind(KindOf(a));
  const bool punctB = IsTermPunctKind(KindOf(b));
  if (punctA && !punctB && !IsPinned(b)) return 1;
  return punctB && !punctA && !IsPinned(a) ? -1 : 0;
}

// Ends whatever `isAhead` answers: every round settles the place of its pivot.
template <typename IsAhead>
void Sort(uint32_t* order, uint32_t first, uint32_t last, const IsAhead& isAhead) {
  while (first < last) {
    std::swap(order[first], order[first + (last - first) / 2]);
    uint32_t place = first;
    for (uint32_t i = first + 1; i <= last; ++i) {
      if (isAhead(order[i], order[first])) std::swap(order[++place], order[i]);
    }
    std::swap(order[first], order[place]);
    if (place > first) Sort(order, first, place - 1, isAhead);
    first = place + 1;
  }
}

}  // namespace

uint32_t _RN5AWUsesTraceRanking(const RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  return list.rankingMode == 4 || list.rankingMode == 3 || list.secondMode == 3;
}

int32_t _RN5AWCompareWords(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord* first, const RN5AWCandWord* second,
                           uint32_t mode) {
  const RN5AWCandWord& a = *first;
  const RN5AWCandWord& b = *second;
  if (const int32_t punct = ByPunctuationKey(cmn->wordSymbInfo, a, b)) return punct;

  const bool weakA = IsWeakStem(a);
  const bool weakB = IsWeakStem(b);
  if (weakA != weakB) return weakA ? -1 : 1;
  if (weakA) {
    return Verdict()
        .smaller(RankKey(a), RankKey(b))
        .larger(a.priorityClass, b.priorityClass)
        .larger(a.score, b.score)
        .value();
  }
  const bool protectedA = IsProtected(a);
  const bool protectedB = IsProtected(b);
  if (protectedA != protectedB) return protectedA ? -1 : 1;
  if (protectedA) {
    return Verdict().smaller(a.kindCode, b.kindCode).larger(a.score, b.score).smaller(a.wordIndex, b.wordIndex).value();
  }
  const bool stemA = a.kindCode == kKindStem;
  const bool stemB = b.kindCode == kKindStem;
  if (stemA != stemB) return stemA ? -1 : 1;
  if (stemA) return Verdict().larger(a.priorityClass, b.priorityClass).larger(a.score, b.score).value();

  return cmn->wordSymbInfo->count == 0 ? CompareNextWords(a, b) : CompareTyped(cmn, a, b, mode);
}

int32_t _RN5AWSelLstSortCmp(const RN5AWLingCmnInfo* cmn, uint32_t slotA, uint32_t slotB) {
  const RN5AWCandWord* records = cmn->selList->records;
  if (const int32_t ahead = _RN5AWCompareWords(cmn, &records[slotA], &records[slotB], kCompareSort)) return ahead;
  return Verdict().smaller(slotA, slotB).value();
}

void _RN5AWSelLstSort(RN5AWLingCmnInfo* cmn, uint32_t first, uint32_t last, RN5AWSlotCompare compare) {
  Sort(cmn->selList->order, first, last, [=](uint32_t a, uint32_t b) { return compare(cmn, a, b) > 0; });
}

void _RN5AWSortIndexes(RN5AWSortBlock* block, uint32_t first, uint32_t last, RN5AWIndexCompare compare) {
  Sort(block->order, first, last, [=](uint32_t a, uint32_t b) { return compare(block, a, b) > 0; });
}

int32_t _RN5AWCmpU16KeyAsc(const RN5AWSortBlock* block, uint32_t a, uint32_t b) {
  return Verdict().smaller(block->keys[a], block->keys[b]).smaller(a, b).value();
}

int32_t _RN5AWCmpF64KeyDesc(const RN5AWSortBlock* block, uint32_t a, uint32_t b) {
  return Verdict().larger(block->values[a], block->values[b]).smaller(a, b).value();
}
