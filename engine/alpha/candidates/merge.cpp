// Two sources found the same word: one record takes the better of both.
#include <algorithm>
#include <iterator>

#include "engine/alpha/candidates/insert.h"
#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/trees.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

using Word = RN5AWCandWord;

constexpr uint32_t kExactOrdinaryMerged = 2;  // list flag
constexpr uint8_t kBothLanguages = 3;

// ---- Who gives the word its origin ----

int32_t Ahead(int32_t a, int32_t b) { return (a > b) - (a < b); }

bool IsPreferred(const Word& word, const Word& listed) {
  if (const int32_t ahead = Ahead(word.priorityClass, listed.priorityClass)) return ahead > 0;
  if (const int32_t ahead = Ahead(word.isExact, listed.isExact)) return ahead > 0;
  if (const int32_t ahead = Ahead(listed.langPass, word.langPass)) return ahead > 0;
  return IsOrdinary(word) && !IsOrdinary(listed);
}

bool GivesOrigin(const Word& word, const Word& listed) {
  if (word.isExact != listed.isExact) return word.isExact && word.priorityClass != 5;
  if (const int32_t ahead = Ahead(word.priorityClass, listed.priorityClass)) return ahead > 0;
  if (const int32_t ahead = Ahead(listed.langPass, word.langPass)) return ahead > 0;
  return IsOrdinary(word) && !IsOrdinary(listed);
}

void TakeDatabaseFields(const Word& word, Word* listed) {
  listed->wordIndex = word.wordIndex;
  listed->prefixLen = word.prefixLen;
}

void JoinLanguages(const RN5AWLingCmnInfo* cmn, const Word& word, Word* listed) {
  if (word.langSource == listed->langSource || cmn->secondaryLanguage == 0) return;
  if (listed->langSource == 0) {
    listed->langSource = word.langSource;
    TakeDatabaseFields(word, listed);
    return;
  }
  if (word.langSource == 0) return;
  if (listed->langSource != kBothLanguages && cmn->ldbLanguage == LanguageOfWord(cmn, word)) {
    TakeDatabaseFields(word, listed);
  }
  listed->langSource = kBothLanguages;
}

void MergeOrigin(const RN5AWLingCmnInfo* cmn, const Word& word, Word* listed) {
  const bool onlyNew = word.wordIndex != 0 && listed->wordIndex == 0;
  const bool onlyListed = word.wordIndex == 0 && listed->wordIndex != 0;
  if (GivesOrigin(word, *listed) || onlyNew) {
    listed->langSource = word.langSource;
    TakeDatabaseFields(word, listed);
  } else if (!onlyListed) {
    JoinLanguages(cmn, word, listed);
  }
}

// ---- Match ----

void TakeMatch(const Word& from, Word* to) {
  to->matchStats = from.matchStats;
  to->correctedFlag = from.correctedFlag;
  to->hasCorrection = from.hasCorrection;
}

void TakeBetterMatch(Word* word, Word* listed) {
  if (listed->isExact) {
    word->isExact = 1;
    word->complLen = 0;
  }
  word->complLen = std::min(word->complLen, listed->complLen);
  TakeMatch(*word, listed);
  listed->isExact = word->isExact;
  listed->complLen = word->complLen;
}

void TakeScores(const Word& word, Word* listed) {
  listed->matchProb = word.matchProb;
  listed->baseMatchProb = word.baseMatchProb;
  listed->score = word.score;
  listed->frequency = word.frequency;
  listed->heldFrequency = word.heldFrequency;
  listed->matchDistance = word.matchDistance;
}

// ---- Kinds ----

bool OffersDigit(const RN5SymbRecord& symbol) {
  for (uint32_t i = 0; i < std::min<uint32_t>(symbol.alternativeCount, kMaxAlternatives); ++i) {
    const RN5SymbAlt& alternative = symbol.alternatives[i];
    const uint32_t forms = std::min<uint32_t>(alternative.formCount, kMaxForms);
    for (uint32_t k = 0; k < forms; ++k) {
      if (RN5GetSymbolClass(alternative.lower[k]) == kSymbolDigit) return true;
    }
  }
  return false;
}

bool IsDigitAmongDigits(const RN5WordSymbInfo& info) {
  uint32_t offering = 0;
  for (uint32_t i = 0; i < info.count; ++i) offering += OffersDigit(info.symbols[i]);
  return offering >= 2;
}

// May the word say what the pinned one is? That is how the exact word learns that it stands in the database.
bool ExplainsPinned(const RN5AWLingInfo* ling, const Word& word, const Word& listed, int32_t ahead) {
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const uint8_t kind = KindOf(word);
  if (!word.isExact || kind == kKindExact || (kind >= kKindText && kind <= kKindExactLast)) return false;
  if (IsTermPunctKind(kind) &&
      (word.wordLen == 0 || word.symbols[word.wordLen - 1] != _RN5AWTermPuncts(ling, cmn->primaryLanguage, 0))) {
    return false;
  }
  if (word.wordLen == 1 && RN5GetSymbolClass(word.symbols[0]) == kSymbolDigit &&
      !IsDigitAmongDigits(*cmn->wordSymbInfo)) {
    return false;
  }
  return KindOf(listed) == kKindExact || ahead > 0;
}

void MergeKind(const Word& word, Word* listed) {
  if (IsPinned(*listed)) return;
  const uint8_t kind = KindOf(word);
  const uint8_t own = KindOf(*listed);
  if (own == kKindStem && (IsPinned(word) || kind != kKindStem)) listed->prefixLen = word.prefixLen;
  uint8_t merged = std::min(kind, own);
  if (own == kKindStem || own == kKindExact) merged = kind;
  if (kind == kKindStem) merged = own;
  if (word.wordLen == 1 && IsTermPunctKind(kind)) merged = kind;
  const uint8_t flags = std::max<uint8_t>(word.kindCode & ~kAwKindMask, listed->kindCode & ~kAwKindMask);
  listed->kindCode = merged | flags;
}

// ---- What the language model and the user dictionary noted ----

bool IsUserLike(const Word& word) {
  return word.category < 256 && (BaseKind(word) == kKindModel || BaseKind(word) == kKindUser);
}

void MergeNote(const Word& word, const Word& listed, uint8_t note, uint8_t* listedNote) {
  if (IsUserLike(listed)) {
    if (IsUserLike(word) && note) *listedNote = note;
  } else if (note || (IsUserLike(word) && !IsLearned(word))) {
    *listedNote = note;
  }
}

void MergeNotes(const Word& word, bool preferred, Word* listed) {
  listed->priorityClass = std::max(listed->priorityClass, word.priorityClass);
  listed->rankBoost = std::max(listed->rankBoost, word.rankBoost);
  listed->exactBoost = std::max(listed->exactBoost, word.exactBoost);
  if (word.userWordFlag) listed->userWordFlag = word.userWordFlag;
  if (preferred && !word.learnFlag) listed->learnFlag = 0;
}

void MergeSubstitution(const Word& word, Word* listed) {
  if (word.substLen != 0) {
    listed->substLen = word.substLen;
    std::copy(std::begin(word.substSymbols), std::end(word.substSymbols), listed->substSymbols);
  }
  if (!IsOrdinary(*listed)) listed->substLen = 0;
}

// ---- Frequencies ----

void MergeModelFrequency(const Word& word, const Word& before, Word* listed) {
  const bool both = BaseKind(before) == kKindModel;
  listed->frequency = both ? std::max(before.frequency, word.frequency) : word.frequency;
}

// All shortcuts of a database have one low frequency: a word that they stand for keeps its own.
void KeepWordFrequency(const RN5AWLingCmnInfo* cmn, const Word& word, const Word& before, Word* listed) {
  if (BaseKind(word) != kKindLdbSubstitution && BaseKind(before) != kKindLdbSubstitution) return;
  const float larger = std::max(word.frequency, before.frequency);
  if (listed->frequency == larger) return;
  listed->frequency = larger;
  listed->score = _RN5AWWordScore(cmn, *listed);
}

// A database word that the user moved gets its held frequency on top of the database's.
bool ReleasesHeld(const RN5AWLingCmnInfo* cmn, const Word& word, const Word& listed) {
  if (cmn->build.contextModel || !_RN5AWUsesTraceRanking(cmn) || word.langSource != listed.langSource) return false;
  if (BaseKind(listed) != kKindUser || listed.userWordFlag) return false;
  return (IsOrdinary(word) && KindOf(word) == kKindLdb) || IsOrdinary(word) == IsOrdinary(listed);
}

}  // namespace

void MergeIntoListed(RN5AWLingInfo* ling, RN5AWCandWord* word, RN5AWCandWord* listed) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelList& list = *cmn->selList;
  const RN5AWTreePlaces places = _RN5AWSelLstUnlinkWord(cmn, listed, false);
  const Word before = *listed;
  if (!word->isExact) listed->matchStats.otherForms = word->matchStats.otherForms;
  if (!IsCorrected(*listed) && IsCorrected(*word)) TakeMatch(*listed, word);
  if (IsPinned(*listed)) word->kindCode |= kAwPinned;

  const int32_t ahead = _RN5AWCompareWords(cmn, word, listed, kCompareEvict);
  const bool preferred = IsPreferred(*word, *listed);
  listed->matchProb = std::max(listed->matchProb, word->matchProb);
  listed->baseMatchProb = std::max(listed->baseMatchProb, word->baseMatchProb);
  listed->errorScore =
      static_cast<uint32_t>(std::min(static_cast<int32_t>(listed->errorScore), static_cast<int32_t>(word->errorScore)));
  listed->matchDistance = std::min(listed->matchDistance, word->matchDistance);
  listed->oneLetterOk = std::max(listed->oneLetterOk, word->oneLetterOk);
  MergeOrigin(cmn, *word, listed);

  bool scoresWin = false;
  if (!IsPinned(before)) {
    scoresWin = ahead > 0;
    if (scoresWin) TakeBetterMatch(word, listed);
    if (scoresWin && list.evictionCandidate == listed) list.evictionCandidate = nullptr;
  } else {
    if (word->isExact && IsOrdinary(*word) && BaseKind(*word) != kKindKeyPunct) list.flags |= kExactOrdinaryMerged;
    scoresWin = ExplainsPinned(ling, *word, before, ahead);
    const bool keepsModel = BaseKind(before) == kKindModel && BaseKind(*word) == kKindLdb;
    if (scoresWin && !keepsModel) listed->kindCode = word->kindCode;
  }
  MergeNote(*word, before, word->refused, &listed->refused);
  MergeNote(*word, before, word->deleted, &listed->deleted);
  MergeKind(*word, listed);
  MergeNotes(*word, preferred, listed);
  MergeSubstitution(*word, listed);

  const bool isModel = BaseKind(*word) == kKindModel;
  if (scoresWin) TakeScores(*word, listed);
  if (isModel) {
    MergeModelFrequency(*word, before, listed);
    listed->score = _RN5AWWordScore(cmn, *listed);
  } else if (!scoresWin && BaseKind(before) != kKindModel && ReleasesHeld(cmn, *word, before)) {
    listed->frequency = word->frequency + before.heldFrequency;
    listed->score = _RN5AWWordScore(cmn, *listed);
  }
  KeepWordFrequency(cmn, *word, before, listed);
  _RN5AWSelLstRelinkWord(cmn, listed, places);
}
