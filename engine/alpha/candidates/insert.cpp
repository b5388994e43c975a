#include "engine/alpha/candidates/insert.h"

#include <algorithm>

#include "base/hash.h"
#include "engine/alpha/candidates/ranking.h"
#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/candidates/trees.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kMaxPrefix = 63;
constexpr float kTwoTo30 = 1073741824.0f;

void DropSubstitution(RN5AWCandWord* word) {
  std::fill_n(word->substSymbols, word->substLen, uint16_t{0});
  word->substLen = 0;
}

// ---- What a build doesn't want ----

// After "see you." nobody wants ".com" for "com".
bool RepeatsMark(const RN5AWBuildState& build, const RN5AWCandWord& word) {
  return build.markBefore != 0 && word.matchStats.freeSteps != 0 && word.symbols[0] == build.markBefore;
}

void ExpandSubstitution(const RN5AWLingCmnInfo* cmn, RN5AWCandWord* word) {
  if (word->substLen == 0 || !cmn->options.expandAutoSubstitutions) return;
  if (cmn->wordSymbInfo->count != 0 && (word->complLen != 0 || IsCorrected(*word))) {
    DropSubstitution(word);
    return;
  }
  std::copy_n(word->substSymbols, kAwMaxWord, word->symbols);
  word->wordLen = word->substLen;
  word->complLen = 0;
  DropSubstitution(word);
  if (word->wordLen > cmn->build.maxCompletionLength && !IsCorrected(*word) && word->matchStats.freeSteps == 0) {
    word->matchStats.freeSteps = 1;
  }
}

// False when the word doesn't fit behind the prefix or doesn't cover what is fixed of the input.
bool FitLength(const RN5AWLingCmnInfo* cmn, uint32_t prefixLen, RN5AWCandWord* word) {
  if (prefixLen != 0 && word->wordLen > kAwMaxWord - prefixLen) {
    if (IsCorrected(*word)) return false;
    word->isExact = 0;
  }
  const uint16_t longest = cmn->build.maxCompletionLength;
  if (!IsCorrected(*word) && word->matchStats.freeSteps == 0 && word->wordLen > longest) {
    word->wordLen = longest;
    word->complLen = 0;
  }
  return prefixLen + word->wordLen >= cmn->build.fixedPrefixLength;
}

// A word that is neither exact nor a completion is a stem.
bool SettleStem(const RN5AWLingCmnInfo* cmn, RN5AWCandWord* word) {
  if (word->isExact || word->complLen != 0) return true;
  if (!cmn->build.stemsOffered) {
    word->kindCode = kKindStem;
    if (word->refused || word->deleted || IsLearned(*word)) return false;
  }
  DropSubstitution(word);
  return true;
}

// ---- Short words ----

bool IsUnusualShortWord(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  constexpr uint32_t kCommonWords = 100;
  const RN5WordSymbInfo& info = *cmn->wordSymbInfo;
  const uint32_t language = LanguageOfWord(cmn, word);
  const uint32_t number = LanguageNumber(language);
  if (word.wordLen > 2 || info.count > 2 || word.fromPieces || word.commandCode || number == 17 || number > 223) {
    return false;
  }
  if (IsPinned(word) || KindOf(word) == kKindExplicit || !word.isExact) return false;
  if (info.count == 1 && word.wordLen == 1 && info.symbols[0].kind != kKeySmartPunctuation) {
    const uint16_t letter = word.symbols[0];
    const bool common = word.wordIndex >= 1 && word.wordIndex <= kCommonWords;
    return !word.oneLetterOk && !common && !_RN5AWListHasSymbol(language, letter) && !IsOfTypedKey(&info, 0, letter);
  }
  if (info.count == 2 && word.wordLen == 2 && _RN5AWUsesTraceRanking(cmn)) {
    return !IsOfTypedKey(&info, 0, word.symbols[0]) || !IsOfTypedKey(&info, 1, word.symbols[1]);
  }
  return false;
}

// ---- Spelling ----

// Completions follow the keyboard: the input has no case for letters that weren't typed.
void CaseCompletion(const RN5AWLingCmnInfo* cmn, RN5AWCandWord* word) {
  const uint32_t language = LanguageOfWord(cmn, *word);
  if (word->complLen == 0 || !IsAlphabeticNumber(language)) return;
  const uint32_t first = word->wordLen - std::min(word->complLen, word->wordLen);
  uint32_t end = first;
  if (cmn->wordSymbInfo->nextShiftState == kShiftCapsLock) end = word->wordLen;
  if (cmn->wordSymbInfo->nextShiftState == kShiftOnce && first == 0) end = 1;
  for (uint32_t i = first; i < end; ++i) word->symbols[i] = _RN5_SymToUpperByLang(word->symbols[i], language);
}

// ---- The typed part of a completion is a word too ----

void RaiseStem(RN5AWLingCmnInfo* cmn, RN5AWCandWord* listed, uint8_t kind) {
  if (listed->priorityClass >= 2 || (kind == kKindStem && !cmn->build.stemsOffered)) return;
  const RN5AWTreePlaces places = _RN5AWSelLstUnlinkWord(cmn, listed, false);
  listed->priorityClass = 2;
  _RN5AWSelLstRelinkWord(cmn, listed, places);
}

void AddStem(RN5AWLingInfo* ling, const RN5AWCandWord& completion, uint32_t langPass) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const bool offered = cmn->build.stemsOffered != 0;
  if (completion.complLen >= completion.wordLen) return;
  const uint8_t kind = offered && completion.matchStats.otherForms == 0 ? kKindOfferedStem : kKindStem;
  if (kind == kKindStem && cmn->selList->count == cmn->selList->capacity) return;

  RN5AWCandWord stem = completion;
  stem.wordLen = completion.wordLen - completion.complLen;
  std::fill(stem.symbols + stem.wordLen, stem.symbols + kAwMaxWord, uint16_t{0});
  stem.complLen = 0;
  DropSubstitution(&stem);
  stem.matchProb = 1e-10f;
  stem.kindCode = kind;
  stem.priorityClass = kind == kKindOfferedStem ? 5 : offered ? 2 : 1;
  HashWord(&stem);
  if (RN5AWCandWord* listed = FindSameWord(cmn, stem)) {
    RaiseStem(cmn, listed, kind);
  } else {
    _RN5AWSelLstAddWord(ling, &stem, langPass, 1);
  }
}

// ---- Classes ----

uint8_t ShortcutClass(const RN5AWLingCmnInfo* cmn, RN5AWCandWord* word) {
  const bool input = cmn->wordSymbInfo->count != 0;
  if (input && (word->complLen != 0 || IsCorrected(*word))) {
    word->kindCode = kKindStem | (word->kindCode & ~kAwKindMask);
    return 2;
  }
  return word->substLen != 0 ? 4 : 6;
}

// A database word that the user's choices moved counts little until the database offers it too; then it gets back what
// is held aside here.
void HoldFrequency(const RN5AWLingCmnInfo* cmn, RN5AWCandWord* word) {
  word->heldFrequency = word->frequency;
  if (word->frequency <= kTwoTo30) {
    word->frequency = 1;
  } else if (!cmn->build.contextModel) {
    word->frequency -= kTwoTo30;
  }
}

uint8_t ClassOf(const RN5AWLingCmnInfo* cmn, RN5AWCandWord* word) {
  const uint8_t kind = BaseKind(*word);
  switch (kind) {
    case kKindFixed:
    case kKindLdb:
    case kKindModel:
    case kKindContext:
    case kKindMaker:
    case 6:
      return 6;
    case kKindStem:
      return cmn->build.stemsOffered ? 2 : 1;
    case kKindUser:
      if (word->userWordFlag) return 6;
      HoldFrequency(cmn, word);
      return 1;
    case kKindUserSubstitution:
    case kKindLdbSubstitution:
      return ShortcutClass(cmn, word);
    default:
      return 5;
  }
}

// ---- Slots ----

bool IsEvictable(const RN5AWCandWord* word) { return !IsProtected(*word); }
bool HasCompletion(const RN5AWCandWord* word) { return word->complLen != 0; }
bool AnyWord(const RN5AWCandWord*) { return true; }

// The word that a better one replaces.
RN5AWCandWord* WorstWord(RN5AWSelList* list) {
  if (!list->evictionCandidate) list->evictionCandidate = _RN5AATreeFindFirst(list->rankRoot, IsEvictable);
  if (!list->evictionCandidate) list->evictionCandidate = _RN5AATreeFindFirst(list->rankRoot, AnyWord);
  return list->evictionCandidate;
}

uint32_t Replace(RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  RN5AWSelList& list = *cmn->selList;
  RN5AWCandWord* worst = WorstWord(&list);
  if (!worst) return kRn5Failed;
  if (IsProtected(word) && !IsProtected(*worst)) {
    if (word.kindCode == kKindOfferedStem) worst = _RN5AATreeFindFirst(list.rankRoot, HasCompletion);
    if (!worst) return kRn5Ok;
  } else if (_RN5AWCompareWords(cmn, worst, &word, kCompareEvict) > 0) {
    return kRn5Ok;
  }
  const RN5AWTreePlaces places = _RN5AWSelLstUnlinkWord(cmn, worst, true);
  *worst = word;
  if (list.evictionCandidate == worst) list.evictionCandidate = nullptr;
  _RN5AWSelLstRelinkWord(cmn, worst, places);
  return kRn5Ok;
}

uint32_t Store(RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  RN5AWSelList& list = *cmn->selList;
  if (list.count == list.capacity) return Replace(cmn, word);
  const uint32_t slot = list.count++;
  list.records[slot] = word;
  _RN5AWSelLstRelinkWord(cmn, &list.records[slot], {&list.identityNodes[slot], &list.rankNodes[slot]});
  return kRn5Ok;
}

// A word that may join an equal one only, or not at all.
bool IsRefusedAsNew(const RN5AWLingCmnInfo* cmn, const RN5AWCandWord& word) {
  const RN5WordSymbInfo& info = *cmn->wordSymbInfo;
  if (!IsCorrected(word) || info.count == 0 || word.wordLen == 0) return false;
  const uint8_t typed = info.symbols[info.count - 1].kind;
  return (typed == kKeyPunctuation || typed == kKeySmartPunctuation) &&
         _RN5SymbolClassIsOne(word.symbols[word.wordLen - 1]);
}

bool SpellsItsSubstitution(const RN5AWCandWord& word) {
  return word.wordLen == word.substLen && std::equal(word.symbols, word.symbols + word.wordLen, word.substSymbols);
}

}  // namespace

void HashWord(RN5AWCandWord* word) { word->wordHash = Hash(word->symbols, word->wordLen); }

uint32_t _RN5AWFilterWord(const RN5AWLingInfo* ling, RN5AWCandWord* word) {
  if (!ling->convertSymb) return 0;
  for (uint32_t i = 0; i < word->wordLen; ++i) {
    if (const uint32_t answer = ling->convertSymb(ling->convertSymbData, &word->symbols[i])) return answer;
  }
  for (uint32_t i = 0; i < word->substLen; ++i) {
    if (const uint32_t answer = ling->convertSymb(ling->convertSymbData, &word->substSymbols[i])) return answer;
  }
  return 0;
}

void _RN5AWPrependPrefix(const RN5AWCandWord& prefix, RN5AWCandWord* word) {
  const uint32_t length = std::min<uint32_t>(prefix.wordLen, kMaxPrefix);
  const uint32_t kept = std::min<uint32_t>(word->wordLen, kAwMaxWord - length);
  const uint32_t cut = word->wordLen - kept;
  std::copy_backward(word->symbols, word->symbols + kept, word->symbols + length + kept);
  std::copy_n(prefix.symbols, length, word->symbols);
  word->wordLen = static_cast<uint16_t>(length + kept);
  word->complLen = static_cast<uint16_t>(word->complLen - std::min<uint32_t>(cut, word->complLen));
  word->matchStats.edits = static_cast<uint8_t>(word->matchStats.edits + prefix.matchStats.edits);
  word->matchStats.otherForms = static_cast<uint8_t>(word->matchStats.otherForms + prefix.matchStats.otherForms);
  word->prefixLen = static_cast<uint16_t>(length);
}

uint32_t _RN5AWSelLstAddWord(RN5AWLingInfo* ling, RN5AWCandWord* word, uint32_t langPass, uint8_t isStem) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelList& list = *cmn->selList;
  if (RepeatsMark(cmn->build, *word)) return kRn5Ok;
  ExpandSubstitution(cmn, word);
  if (list.accepted != UINT32_MAX) ++list.accepted;
  word->correctedFlag = IsCorrected(*word);

  const uint32_t prefixLen = isStem ? 0 : list.prefix.wordLen;  // a stem has it already
  if (prefixLen > kMaxPrefix) return kRn5Failed;
  if (!FitLength(cmn, prefixLen, word) || !SettleStem(cmn, word)) return kRn5Ok;
  if (IsUnusualShortWord(cmn, *word)) word->kindCode = kKindShort;

  if (!isStem) {
    const uint8_t kind = KindOf(*word);
    if (langPass > 1 && kind >= 6 && kind <= 17) {
      word->kindCode = static_cast<uint8_t>(word->kindCode + kPassKinds * (langPass - 1));
    }
    word->prefixLen = 0;
    word->langPass = static_cast<uint8_t>(langPass);
    if (prefixLen != 0) _RN5AWPrependPrefix(list.prefix, word);
  }
  word->hasCorrection = IsCorrected(*word);
  CaseCompletion(cmn, word);
  if (!isStem && IsRefused(_RN5AWFilterWord(ling, word)) && !IsPinned(*word)) return kRn5Failed;
  HashWord(word);
  if (word->complLen != 0) AddStem(ling, *word, langPass);
  if (SpellsItsSubstitution(*word)) return kRn5Ok;

  if (!isStem) {
    word->priorityClass = ClassOf(cmn, word);
    if (RN5AWCandWord* listed = FindSameWord(cmn, *word)) {
      MergeIntoListed(ling, word, listed);
      return kRn5WordFound;
    }
  }
  if (word->deleted) {
    --list.accepted;
    return kRn5Ok;
  }
  if (IsRefusedAsNew(cmn, *word)) return kRn5Ok;
  return Store(cmn, *word);
}

void _RN5AWAddTextLines(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length, uint16_t* number) {
  constexpr uint32_t kShortestLine = 32;
  constexpr float kFirst = 1000;
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWCandWord prefix = cmn->selList->prefix;
  const uint16_t longest = cmn->build.maxCompletionLength;
  _RN5AWBlankWord(&cmn->selList->prefix);
  cmn->build.maxCompletionLength = kAwMaxWord;  // a text goes beyond what was typed
  for (uint32_t at = 0; at < length; at += kAwMaxWord) {
    const uint32_t part = std::min(length - at, kAwMaxWord);
    RN5AWCandWord line;
    _RN5AWBlankWord(&line);
    line.wordLen = static_cast<uint16_t>(std::max(part, kShortestLine));
    std::fill_n(line.symbols, line.wordLen, uint16_t{' '});
    std::copy_n(text + at, part, line.symbols);
    line.kindCode = kKindText;
    line.isExact = 1;
    line.matchProb = line.baseMatchProb = 1;
    line.langSource = cmn->secondaryLanguage ? 3 : 1;
    line.frequency = line.score = kFirst - static_cast<float>((*number)++);
    _RN5AWSelLstAddWord(ling, &line, 1, 0);
  }
  cmn->selList->prefix = prefix;
  cmn->build.maxCompletionLength = longest;
}
