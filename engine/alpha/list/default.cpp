// Chooses between the word as typed and its correction: what a space will commit.
//
// The first rule that applies decides. Most of them keep what was typed: a correction nobody wanted annoys more than
// one that is missing.
#include <algorithm>
#include <iterator>

#include "engine/alpha/database/image.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/list/passes.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kKeep = 0;
constexpr uint32_t kCorrect = 1;
constexpr uint32_t kUndecided = 2;

template <typename Test>
uint32_t CountSymbols(const RN5AWListBuild& build, Test test) {
  return static_cast<uint32_t>(std::count_if(build.info->symbols, build.info->symbols + build.count, test));
}

// A key that means a digit and nothing else: not the 8 of a phone, which stands for "tuv" too.
bool IsDigitKey(const RN5SymbRecord& symbol) {
  return symbol.alternativeCount == 1 && symbol.alternatives[0].formCount == 1 &&
         RN5GetSymbolClass(TypedSymbol(symbol)) == kSymbolDigit;
}

// A word that neither stands in a list of words nor was typed as it is.
bool IsOtherKind(const RN5AWCandWord& word) {
  const uint8_t kind = KindOf(word);
  return IsExactKind(kind) || (kind > 17 && kind != kKindFixed && kind != kKindShort);
}

uint32_t ByShape(const RN5AWListBuild& build, const RN5AWCandWord& first, const RN5AWCandWord& second) {
  if (IsPinned(first) && SkipsFirst(*build.cmn->selList)) return kCorrect;
  if (second.shortOk && second.contextOrder && !first.shortOk) return kCorrect;
  if (build.count == 1 && second.wordLen > 1 && RN5GetSymbolClass(second.symbols[0]) != kSymbolLetter) return kKeep;
  if (CountSymbols(build, IsDigitKey) == build.count) return kKeep;
  const uint32_t locked = LockedLength(build.info);
  const bool chosen = locked != 0 && build.info->symbols[locked - 1].wordMark == kMarkCandidate;
  if (chosen && !(build.info->inputFlags & kFlagNextLocks)) return kKeep;
  return build.info->symbols[build.count - 1].inputKind == kInputMultitap ? kKeep : kUndecided;
}

// In this very case, among the words before that place.
bool IsInDatabase(const RN5AWListBuild& build, uint16_t letter, uint32_t before) {
  for (uint32_t language : {build.language, build.otherLanguage}) {
    uint32_t index = 0;
    uint8_t exact = 0, allLower = 0;
    if (language == 0) continue;
    _RN5AWLdbFindWordIndex(build.ling, language, kLookupWhole, &letter, 1, &index, &exact, &allLower);
    if (exact && index < before) return true;
  }
  return false;
}

// In any case.
bool IsCommonWord(const RN5AWListBuild& build, const uint16_t* symbols, uint32_t length) {
  uint32_t index = 0;
  uint8_t exact = 0, allLower = 0;
  return _RN5AWLdbFindWordIndex(build.ling, build.language, kLookupWhole, symbols, length, &index, &exact, &allLower) ==
             kRn5WordFound &&
         index < build.cmn->ldb.lists[kLdbMainList].frequentCount;
}

// "I" for "i": a letter key always offers its letter as a word, but only the capital may be one. The candidates don't
// tell: behind a single key, longer words are cut to their letter. Large lists have other capitals, too, but rarely is
// one meant by itself: "d" rather begins "d.h.".
bool IsCapitalWord(const RN5AWListBuild& build, const RN5AWCandWord& second) {
  constexpr uint32_t kCommonWords = 100;
  const RN5AWCandWord& fixed = build.fixed;
  if (build.count != 1 || second.wordLen != 1 || fixed.userWordFlag || IsLearned(fixed)) return false;
  return second.symbols[0] == RN5SymToUpper(fixed.symbols[0], build.info->locale) &&
         !IsInDatabase(build, fixed.symbols[0], kLdbUnknownWord) &&
         IsInDatabase(build, second.symbols[0], kCommonWords);
}

// The typed word stands when it is a word.
uint32_t ByTypedWord(const RN5AWListBuild& build, const RN5AWCandWord& second) {
  const RN5AWOptions& options = build.cmn->options;
  if (KindOf(second) == kKindLastPunct) return kKeep;
  if (build.hasFixed && IsExactKind(KindOf(second))) return kKeep;
  if (!build.exactBelongs || options.exactPlacedLast || options.exactStaysDefault) return kKeep;
  if (!build.hasFixed) return kUndecided;
  if (IsCapitalWord(build, second)) return kUndecided;
  const RN5AWCandWord& fixed = build.fixed;
  // A word of the second language is as right as one of the first.
  const bool isWord = IsOrdinaryKind(BaseKind(fixed)) && fixed.listOrder == 0 && !fixed.hasCorrection;
  if (!build.hasPassing && isWord && (KindOf(fixed) != kKindUnconfirmedUser || IsPinned(fixed))) return kKeep;
  if (KindOf(fixed) != kKindExact && IsOtherKind(second)) return kKeep;
  const bool startsWithDigit = fixed.wordLen != 0 && RN5GetSymbolClass(fixed.symbols[0]) == kSymbolDigit;
  return build.fixedPreferred && !(build.count == 1 && startsWithDigit) ? kKeep : kUndecided;
}

bool HoldsSpace(const RN5AWCandWord& word) {
  const uint16_t* const end = word.symbols + word.wordLen;
  return std::find(word.symbols, end, ' ') != end;
}

// A tap on the edge between two keys, of which the other one has a letter.
bool MayBeLetter(const RN5SymbRecord& symbol) {
  constexpr double kShareAtEdge = 0.6;  // of the other key's weight in that of the key hit
  const RN5SymbAlt& other = symbol.alternatives[1];
  return symbol.alternativeCount > 1 && RN5GetSymbolClass(other.lower[0]) == kSymbolLetter &&
         other.weight >= kShareAtEdge * symbol.alternatives[0].weight;
}

// Nobody hits the middle of a mark's key by mistake: "man's" is meant so, whatever word is close to it.
bool DropsMark(const RN5AWListBuild& build, const RN5AWCandWord& word) {
  const bool isOneWord = !HoldsSpace(word);
  const auto isDropped = [&word, isOneWord](const RN5SymbRecord& symbol) {
    const uint16_t mark = TypedSymbol(symbol);
    const uint16_t* const end = word.symbols + word.wordLen;
    return _RN5SymbolClassIsOne(mark) && symbol.kind != kKeySmartPunctuation && !(isOneWord && MayBeLetter(symbol)) &&
           std::find(word.symbols, end, mark) == end;
  };
  return CountSymbols(build, isDropped) != 0;
}

// Without accent and capital.
uint16_t PlainLetter(const RN5AWListBuild& build, uint16_t letter) {
  const uint16_t lower = RN5SymToLower(letter, build.info->locale);
  const char16_t* family = _RN5_BaseLetterTextA(lower);  // which begins with the plain letter
  return family ? family[0] : lower;
}

// Nor does anybody write an accent by mistake: "cafe" is no better "café".
bool DropsAccentsOnly(const RN5AWListBuild& build, const RN5AWCandWord& word) {
  const RN5SymbWord& typed = build.exact;
  if (!build.hasExact || word.wordLen != typed.length) return false;
  bool drops = false;
  for (uint32_t i = 0; i < typed.length; ++i) {
    const uint16_t letter = RN5SymToLower(typed.symbols[i], build.info->locale);
    const uint16_t plain = RN5SymToLower(word.symbols[i], build.info->locale);
    if (letter == plain) continue;
    if (PlainLetter(build, letter) != plain) return false;
    drops = true;
  }
  return drops;
}

// "garçons" for "garcons", "there's" for "theres": few bother to write them.
bool AddsMarksOnly(const RN5AWListBuild& build, const RN5AWCandWord& word) {
  const uint16_t* typed = build.exact.symbols;
  const uint16_t* const end = typed + build.exact.length;
  for (const uint16_t* symbol = word.symbols; symbol != word.symbols + word.wordLen; ++symbol) {
    if (IsApostrophe(*symbol)) continue;
    if (typed == end || PlainLetter(build, *symbol) != PlainLetter(build, *typed++)) return false;
  }
  return typed == end;
}

// Not in every language. Where they do, a tenth and more of the most frequent words stand in the list with an "s", too.
bool WordsTakeS(const RN5AWListBuild& build) {
  constexpr uint32_t kShortest = 5, kAsked = 40, kEnough = 4, kMostFrequent = 1000;
  if (_RN5AWLdbEnsureLanguage(build.ling, build.language) != kRn5Ok) return false;
  uint16_t word[kLdbMaxPositions + 1];
  uint32_t found = 0;
  for (uint32_t index = 0, asked = 0; index < kMostFrequent && asked < kAsked && found < kEnough; ++index) {
    const uint32_t length = _RN5AWLdbWordAt(build.ling, index, word);
    if (length < kShortest) continue;
    word[length] = 's';
    found += IsDatabaseWord(build.ling, word, length + 1);
    ++asked;
  }
  return found == kEnough;
}

// Letters are missing or swapped more often than a plural is in no list: "contins". Behind a hiss it takes more than an
// "s", and short words with one are others: "thes".
bool IsPlural(const RN5AWListBuild& build, const RN5AWCandWord& word) {
  constexpr uint32_t kShortest = 6;
  constexpr uint16_t kHisses[] = {'h', 's', 'x', 'z'};
  const uint32_t length = build.hasExact ? build.exact.length : 0;
  const uint8_t* m = word.matchStats;
  if (length < kShortest || m[4] != 0 || m[5] != 0 || word.complLen != 0 || AddsMarksOnly(build, word)) return false;
  const uint16_t* const end = build.exact.symbols + length;
  const auto lower = [&build](uint16_t letter) { return RN5SymToLower(letter, build.info->locale); };
  return lower(end[-1]) == 's' && std::find(kHisses, std::end(kHisses), lower(end[-2])) == std::end(kHisses) &&
         IsDatabaseWord(build.ling, build.exact.symbols, length - 1) && WordsTakeS(build);
}

// No list has them all, but "city's", "high-level" and a word beside a quotation mark are as right as the words they
// are made of. A rare one before an apostrophe is rather a slip: "ti's".
bool IsMadeOfWords(const RN5AWListBuild& build) {
  constexpr ptrdiff_t kShortestNoun = 3;
  const uint32_t length = build.hasExact ? build.exact.length : 0;
  const uint16_t* end = build.exact.symbols + length;
  const uint16_t* word = std::find_if_not(build.exact.symbols, end, IsApostrophe);
  while (end > word && IsApostrophe(end[-1])) --end;
  const bool quoted = static_cast<uint32_t>(end - word) != length;

  const bool possessive =
      end - word > kShortestNoun + 1 && IsApostrophe(end[-2]) && RN5SymToLower(end[-1], build.info->locale) == 's';
  if (possessive) end -= 2;
  const bool joined = std::find(word, end, '-') != end;
  if (possessive && !joined) return IsCommonWord(build, word, static_cast<uint32_t>(end - word));
  if (!joined && !quoted) return false;
  for (;;) {
    const uint16_t* const joint = std::find(word, end, '-');
    if (!IsDatabaseWord(build.ling, word, static_cast<uint32_t>(joint - word))) return false;
    if (joint == end) return true;
    word = joint + 1;
  }
}

// Only while whole words are wanted before completions: the user's choices say how far corrections may go.
bool GoesByHabit(const RN5AWListBuild& build) {
  constexpr uint32_t kWholeWordsOnly = 2;
  return build.cmn->options.selectionListMode < kWholeWordsOnly;
}

// Most keys of a phone's keypad have several letters, so nobody knows which word was typed.
bool IsOnKeypad(const RN5AWListBuild& build) {
  const auto differ = [&build](uint16_t a, uint16_t b) {
    const bool letters = RN5GetSymbolClass(a) == kSymbolLetter && RN5GetSymbolClass(b) == kSymbolLetter;
    return letters && PlainLetter(build, a) != PlainLetter(build, b);
  };
  const auto hasSeveral = [differ](const RN5SymbRecord& symbol) {
    const uint16_t* const letters = symbol.alternatives[0].lower;
    const uint16_t* const end = letters + std::min<uint32_t>(symbol.alternatives[0].formCount, kMaxForms);
    return std::adjacent_find(letters, end, differ) != end;
  };
  return CountSymbols(build, hasSeveral) > build.count / 2;
}

// A new word stands against words that are far from it: one slip, beside letters from the next key and swapped ones,
// doesn't explain them, nor do two where they are common or the user's own. And who forgets a space hits the letters.
bool IsFar(const RN5AWListBuild& build, const RN5AWCandWord& word) {
  const uint8_t* m = word.matchStats;
  const bool likely = word.frequentWord || _RN5AWIsNonLdbWord(word);
  const bool far = HoldsSpace(word) ? m[1] != 0 : m[0] > m[4] + (likely ? 2 : 1);
  return far && !GoesByHabit(build) && !IsOnKeypad(build);
}

// Numbers, addresses and the like aren't corrected.
bool IsNoPlainWord(const RN5AWListBuild& build) {
  const auto isMark = [](const RN5SymbRecord& symbol) {
    return symbol.kind == kKeyPunctuation || _RN5SymbolClassIsOne(TypedSymbol(symbol)) ||
           (symbol.kind == kKeySmartPunctuation && !IsDigitKey(symbol));
  };
  const auto isNumber = [](const RN5SymbRecord& symbol) { return symbol.kind == kKeyDigit || IsDigitKey(symbol); };
  const auto isAt = [](const RN5SymbRecord& symbol) { return TypedSymbol(symbol) == '@'; };
  return CountSymbols(build, isMark) > 1 || CountSymbols(build, isAt) != 0 || CountSymbols(build, isNumber) != 0;
}

bool RefusesCorrections(const RN5AWListBuild& build, const RN5AWCandWord& second) {
  constexpr uint8_t kOftenRefused = 2;
  if (build.info->rhythm.deletionsAfterInput >= kOftenRefused) return true;
  return TypesAfterTraces(build.info) && !(second.kindCode & kAwSecondTier);
}

uint32_t ByHabit(const RN5AWListBuild& build, const RN5AWCandWord& second) {
  const RN5ScoringWeights& weights = build.info->weights;
  const uint8_t* m = second.matchStats;
  if (!GoesByHabit(build)) return kUndecided;
  if (!second.isExact && weights.completion != 0) return kKeep;
  if (build.count >= 5 && m[1] > build.count / 2 && weights.edits != 0) return kKeep;
  if (weights.spelling == 0) return kUndecided;
  return m[0] < m[4] + 2 && m[1] <= (build.count - 1) / 4 + 1 ? kUndecided : kKeep;
}

uint32_t ByInput(const RN5AWListBuild& build, const RN5AWCandWord& second) {
  const bool ambiguous = build.cmn->build.altInput != 0;
  if (!ambiguous && !build.info->defaultCheckAsked) return kUndecided;
  if (build.info->explicitWordPlaced) return kKeep;
  if (ambiguous && !second.demoteFlag && IsNoPlainWord(build)) return kKeep;
  if (_RN5_AutoCapSituationAtWordEnd(build.ling)) return kKeep;
  const auto isTyped = [](const RN5SymbRecord& symbol) { return symbol.inputKind <= kInputRegional; };
  if (build.count >= 2 && CountSymbols(build, isTyped) != build.count) return kKeep;
  return RefusesCorrections(build, second) ? kKeep : ByHabit(build, second);
}

}  // namespace

uint32_t ChooseDefault(const RN5AWListBuild& build) {
  const RN5AWSelList& list = *build.cmn->selList;
  if (build.count == 0 || list.count < 2) return kKeep;
  const RN5AWCandWord& first = *SelLstWordAt(list, 0);
  const RN5AWCandWord& second = *SelLstWordAt(list, 1);
  uint32_t choice = ByShape(build, first, second);
  if (choice == kUndecided) choice = ByTypedWord(build, second);
  if (choice == kUndecided && (DropsMark(build, second) || DropsAccentsOnly(build, second) || IsMadeOfWords(build) ||
                               IsPlural(build, second) || IsFar(build, second))) {
    choice = kKeep;
  }
  if (choice == kUndecided) choice = ByInput(build, second);
  if (choice != kUndecided) return choice;
  return build.cmn->build.demoteRule && !first.demoteFlag && second.demoteFlag ? kKeep : kCorrect;
}
