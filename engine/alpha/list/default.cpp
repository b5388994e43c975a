// Chooses between the word as typed and its correction: what a space will commit.
//
// The rules stand in one row at the end of this file, and the first that holds decides. Most of them keep what was
// typed: a correction nobody wanted annoys more than one that is missing.
#include <algorithm>

#include "engine/alpha/candidates/selection_history.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/list/built_words.h"
#include "engine/alpha/list/passes.h"
#include "engine/alpha/records/input_checks.h"
#include "engine/alpha/records/word_kinds.h"
#include "engine/core/symbols/class.h"

namespace {

// ---- Tuned on thousands of simulated words ----
//
// `bench/accuracy.sh english` shows what a change does. In brackets is the row that tells it best. Places are those in
// a language's list, the most frequent word first.

// Place of a capital that is meant by its letter alone: "I", but not "D". [none: no other is near it in English]
constexpr uint32_t kLastCapital = 100;
// Weight of a letter's key in that of the mark hit: "leve'" is "level". [a tap beside its key]
constexpr double kShareAtEdge = 0.6;

// New words that stand.
constexpr uint32_t kLongestAbbreviation = 5;   // letters in capitals: "HTML" is no "UTMOST" [names and abbreviations]
constexpr int32_t kMostSlips = 1;              // "restatement" is no "reinstatement" [typed rightly, a missing letter]
constexpr int32_t kMostSlipsInLikelyWord = 2;  // common or the user's own: "stndin" is "standing" [two missing letters]

// Rare words that nobody means by a new one.
constexpr double kLastWord = 5000;    // place, for few letters: "brb" is no "barb" [typed rightly, up to four]
constexpr uint32_t kFewLetters = 3;   // [the same, a missing letter in a rarer word]
constexpr double kWordsByLetter = 2;  // times as high for each letter more [typed rightly]

// ---- What a rule looks at ----

template <typename Test>
uint32_t CountSymbols(const RN5AWListBuild& build, Test test) {
  return static_cast<uint32_t>(std::count_if(build.info->symbols, build.info->symbols + build.count, test));
}

// A key that means a digit and nothing else: not the 8 of a phone, which stands for "tuv" too.
bool IsDigitKey(const RN5SymbRecord& symbol) {
  return symbol.alternativeCount == 1 && symbol.alternatives[0].formCount == 1 &&
         RN5GetSymbolClass(TypedSymbol(symbol)) == kSymbolDigit;
}

// Most keys of a phone's keypad have several letters, so nobody knows which word was typed.
bool IsOnKeypad(const RN5AWListBuild& build) {
  const auto differ = [same = SameLetter(build)](uint16_t a, uint16_t b) {
    const bool letters = RN5GetSymbolClass(a) == kSymbolLetter && RN5GetSymbolClass(b) == kSymbolLetter;
    return letters && !same(a, b);
  };
  const auto hasSeveral = [differ](const RN5SymbRecord& symbol) {
    const uint16_t* const letters = symbol.alternatives[0].lower;
    const uint16_t* const end = letters + std::min<uint32_t>(symbol.alternatives[0].formCount, kMaxForms);
    return std::adjacent_find(letters, end, differ) != end;
  };
  return CountSymbols(build, hasSeveral) > build.count / 2;
}

bool HoldsSpace(const RN5AWCandWord& word) {
  const uint16_t* const end = word.symbols + word.wordLen;
  return std::find(word.symbols, end, ' ') != end;
}

// ---- The second word is the one ----

bool SecondFitsContext(const RN5AWChoice& c) {
  return c.second.fromPieces && c.second.contextOrder && !c.first.fromPieces;
}

// ---- There is nothing to correct ----

bool IsNumber(const RN5AWChoice& c) { return CountSymbols(c.build, IsDigitKey) == c.build.count; }

// Its last part was chosen from a list, or its last key was pressed until the letter was there.
bool IsSettled(const RN5AWChoice& c) {
  const RN5WordSymbInfo& info = *c.build.info;
  const uint32_t locked = LockedLength(&info);
  const bool chosen = locked != 0 && info.symbols[locked - 1].wordMark == kMarkCandidate;
  return (chosen && !(info.inputFlags & kFlagNextLocks)) || info.symbols[c.build.count - 1].inputKind == kInputMultitap;
}

bool SecondIsNoGuess(const RN5AWChoice& c) {
  const RN5AWCandWord& second = c.second;
  const bool beginsWithLetter = RN5GetSymbolClass(second.symbols[0]) == kSymbolLetter;
  return (c.build.count == 1 && second.wordLen > 1 && !beginsWithLetter) || KindOf(second) == kKindLastPunct ||
         (c.build.hasFixed && IsExactKind(KindOf(second)));
}

bool FirstStaysByOption(const RN5AWChoice& c) {
  const RN5AWOptions& options = c.build.cmn->options;
  return !c.build.exactBelongs || options.exactPlacedLast || options.exactStaysDefault;
}

// ---- The user wants no correction ----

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

// On a keypad, what was typed are digits, which nobody wants to keep.
bool RefusesCorrections(const RN5AWChoice& c) {
  constexpr uint8_t kOftenRefused = 2;
  if (IsOnKeypad(c.build)) return false;
  if (c.build.info->rhythm.deletionsAfterInput >= kOftenRefused) return true;
  return TypesAfterTraces(c.build.info) && !(c.second.kindCode & kAwSecondTier);
}

// Only while whole words are wanted before completions: the user's choices say how far corrections may go.
bool GoesByHabit(const RN5AWListBuild& build) {
  constexpr uint32_t kWholeWordsOnly = 2;
  return build.cmn->options.selectionListMode < kWholeWordsOnly;
}

bool IsBeyondHabit(const RN5AWChoice& c) {
  const RN5ScoringWeights& weights = c.build.info->weights;
  const uint32_t count = c.build.count;
  const RN5AWMatchStats& stats = c.second.matchStats;
  if (!GoesByHabit(c.build)) return false;
  if (!c.second.isExact && weights.completion != 0) return true;
  if (count >= 5 && stats.otherForms > count / 2 && weights.edits != 0) return true;
  return weights.spelling != 0 && (stats.edits >= stats.transpositions + 2 || stats.otherForms > (count - 1) / 4 + 1);
}

// Asked where a key may have meant another, or when the buffer wants it.
bool IsMeantAsTyped(const RN5AWChoice& c) {
  const RN5AWListBuild& build = c.build;
  const bool ambiguous = build.cmn->build.altInput != 0;
  if (!ambiguous && !build.info->defaultCheckAsked) return false;
  if (build.info->explicitWordPlaced) return true;
  if (ambiguous && IsNoPlainWord(build)) return true;
  if (_RN5_AutoCapSituationAtWordEnd(build.ling)) return true;
  const auto isTyped = [](const RN5SymbRecord& symbol) { return symbol.inputKind <= kInputRegional; };
  if (build.count >= 2 && CountSymbols(build, isTyped) != build.count) return true;
  return RefusesCorrections(c) || IsBeyondHabit(c);
}

// ---- The typed word is a word ----

// In this very case, among the most frequent words.
bool IsLetterWord(const RN5AWListBuild& build, uint16_t letter, uint32_t most) {
  const auto has = [&](uint32_t language) {
    const RN5AWWordPlace place = PlaceOfWord(build.ling, language, kLookupWhole, &letter, 1);
    return place.inThisCase && place.index < most;
  };
  return has(build.language) || has(build.otherLanguage);
}

// "I" for "i": a letter key always offers its letter as a word, but only the capital may be one. The candidates don't
// tell: behind a single key, longer words are cut to their letter. Large lists have other capitals, too, but rarely is
// one meant by itself: "d" rather begins "d.h.".
bool SecondIsItsCapital(const RN5AWChoice& c) {
  const RN5AWListBuild& build = c.build;
  const RN5AWCandWord& fixed = build.fixed;
  if (!build.hasFixed || build.count != 1 || c.second.wordLen != 1) return false;
  return !fixed.userWordFlag && !IsLearned(fixed) &&
         c.second.symbols[0] == RN5SymToUpper(fixed.symbols[0], build.info->locale) &&
         !IsLetterWord(build, fixed.symbols[0], kLdbUnknownWord) &&
         IsLetterWord(build, c.second.symbols[0], kLastCapital);
}

// A word of the second language is as right as one of the first.
bool IsWord(const RN5AWChoice& c) {
  const RN5AWCandWord& fixed = c.build.fixed;
  const bool isOrdinary = IsOrdinaryKind(BaseKind(fixed)) && fixed.commandCode == 0 && !fixed.hasCorrection;
  return c.build.hasFixed && !c.build.hasPassing && isOrdinary &&
         (KindOf(fixed) != kKindUnconfirmedUser || IsPinned(fixed));
}

// A known word doesn't give way to one of the second language, to a mark or to a part of the input.
bool SecondIsOther(const RN5AWChoice& c) {
  return c.build.hasFixed && KindOf(c.build.fixed) != kKindExact && !IsOrdinary(c.second);
}

bool IsPreferred(const RN5AWChoice& c) {
  const RN5AWCandWord& fixed = c.build.fixed;
  const bool startsWithDigit = fixed.wordLen != 0 && RN5GetSymbolClass(fixed.symbols[0]) == kSymbolDigit;
  return c.build.hasFixed && c.build.fixedPreferred && !(c.build.count == 1 && startsWithDigit);
}

// ---- The typed word may be one that no list has ----

// A tap on the edge between two keys, of which the other one has a letter.
bool MayBeLetter(const RN5SymbRecord& symbol) {
  const RN5SymbAlt& other = symbol.alternatives[1];
  return symbol.alternativeCount > 1 && RN5GetSymbolClass(other.lower[0]) == kSymbolLetter &&
         other.weight >= kShareAtEdge * symbol.alternatives[0].weight;
}

// Nobody hits the middle of a mark's key by mistake, nor its edge for a letter that isn't beside it: "man's" is meant
// so, whatever word is close to it.
bool SecondDropsMark(const RN5AWChoice& c) {
  const RN5AWCandWord& word = c.second;
  const bool onlyTapsBeside = !HoldsSpace(word) && word.matchStats.edits == 0;
  const auto isDropped = [&word, onlyTapsBeside](const RN5SymbRecord& symbol) {
    const uint16_t mark = TypedSymbol(symbol);
    const uint16_t* const end = word.symbols + word.wordLen;
    return _RN5SymbolClassIsOne(mark) && symbol.kind != kKeySmartPunctuation &&
           !(onlyTapsBeside && MayBeLetter(symbol)) && std::find(word.symbols, end, mark) == end;
  };
  return CountSymbols(c.build, isDropped) != 0;
}

// Nor does anybody write an accent by mistake: "cafe" is no better "café".
bool SecondDropsAccents(const RN5AWChoice& c) {
  const RN5SymbWord& typed = c.build.exact;
  if (!c.build.hasExact || c.second.wordLen != typed.length) return false;
  bool drops = false;
  for (uint32_t i = 0; i < typed.length; ++i) {
    const uint16_t letter = RN5SymToLower(typed.symbols[i], c.build.info->locale);
    const uint16_t plain = RN5SymToLower(c.second.symbols[i], c.build.info->locale);
    if (letter == plain) continue;
    if (PlainLetter(letter, c.build.info->locale) != plain) return false;
    drops = true;
  }
  return drops;
}

// Where the user's choices decide, or nobody knows the letters, a correction is always better.
bool MayBeNew(const RN5AWChoice& c) { return !GoesByHabit(c.build) && !IsOnKeypad(c.build); }

// "USB", also "PDFs", but not "I".
bool IsInCapitals(const uint16_t* word, uint32_t length, uint32_t locale) {
  const uint16_t* const end = word + length - (length > 1 && word[length - 1] == 's');
  const auto isUpper = [locale](uint16_t letter) { return RN5SymIsUpper(letter, locale) != 0; };
  const auto isLower = [locale](uint16_t letter) { return RN5SymIsLower(letter, locale) != 0; };
  return std::count_if(word, end, isUpper) > 1 && std::none_of(word, end, isLower);
}

bool WritesInCapitals(const RN5AWListBuild& build) {
  const RN5AWContextWord* const words = build.cmn->context.words;
  const auto tells = [](const RN5AWContextWord& word) { return word.length != 1; };
  const RN5AWContextWord* const last = std::find_if(words, words + kAwContextWords - 1, tells);
  return IsInCapitals(last->symbols, last->length, build.info->locale);
}

// A short word in capitals is an abbreviation rather than a slip, unless all is written so. But "DONT" is "DON'T".
bool IsAbbreviation(const RN5AWChoice& c) {
  const RN5SymbWord& typed = c.build.exact;
  return c.build.hasExact && typed.length <= kLongestAbbreviation &&
         IsInCapitals(typed.symbols, typed.length, c.build.info->locale) && !WritesInCapitals(c.build) &&
         !AddsMarksOnly(c.build, c.second);
}

// "eBay", "PhD": nobody shifts a letter inside a word by mistake. Behind a missing space it begins the next one, but
// "iPhone" isn't "I Phone".
bool HasInnerCapital(const RN5AWChoice& c) {
  const uint32_t locale = c.build.info->locale;
  const uint16_t* const typed = c.build.exact.symbols;
  const uint16_t* const end = typed + (c.build.hasExact ? c.build.exact.length : 0);
  const auto isInner = [locale](uint16_t before, uint16_t letter) {
    return RN5SymIsLower(before, locale) && RN5SymIsUpper(letter, locale);
  };
  const bool isNextWord = HoldsSpace(c.second) && c.second.symbols[1] != ' ';
  return !isNextWord && std::adjacent_find(typed, end, isInner) != end;
}

// A new word stands against words that are far from it: one slip, beside letters from the next key and swapped ones,
// doesn't explain them, nor do two where they are common or the user's own. And who forgets a space hits the letters.
bool SecondIsFar(const RN5AWChoice& c) {
  const RN5AWCandWord& word = c.second;
  const int32_t slips = word.matchStats.edits - word.matchStats.transpositions;  // but for swapped letters
  const bool isLikely = word.frequentWord || _RN5AWIsNonLdbWord(word);
  return HoldsSpace(word) ? word.matchStats.otherForms != 0 : slips > (isLikely ? kMostSlipsInLikelyWord : kMostSlips);
}

// Who writes "SSH" taps "ESH" by mistake.
bool SecondIsOwn(const RN5AWChoice& c) { return _RN5AWIsNonLdbWord(c.second) != 0; }

// Who types the same letters again, right behind the word that took their place, has rather erased it than made a slip
// twice. But marks that nobody bothers to write are missing every time: "dont".
bool SecondIsErased(const RN5AWChoice& c) {
  return c.build.hasExact && _RN5AWSelHistWasSelectedFor(c.build.ling, c.build.exact, c.second) &&
         !AddsMarksOnly(c.build, c.second);
}

// Few letters are close to many words, also to those that hardly anybody uses: "brb" isn't "barb". Up to three letters
// only the most frequent words count, and twice as many for each letter more. But a tap beside its key and swapped
// letters are slips, whatever the word. One that two languages have may have its place from either: "auf" is rare among
// English words.
bool SecondIsRare(const RN5AWChoice& c) {
  const RN5AWCandWord& word = c.second;
  double mostFrequent = kLastWord;
  for (uint32_t i = kFewLetters; i < c.build.count; ++i) mostFrequent *= kWordsByLetter;
  const bool tapsBeside = word.matchStats.edits == 0 && word.matchStats.otherForms != 0;
  const bool swapsLetters = word.matchStats.transpositions != 0;
  const auto isRareIn = [&](uint32_t language) {
    return PlaceOfWord(c.build.ling, language, kLookupWhole, word.symbols, word.wordLen).index >= mostFrequent;
  };
  return BaseKind(word) == kKindLdb && word.wordIndex > mostFrequent && !tapsBeside && !swapsLetters &&
         !AddsMarksOnly(c.build, word) && isRareIn(c.build.language) && isRareIn(c.build.otherLanguage);
}

}  // namespace

uint32_t ChooseDefault(const RN5AWListBuild& build) {
  constexpr uint32_t kFirst = 0;
  constexpr uint32_t kSecond = 1;
  const RN5AWSelList& list = *build.cmn->selList;
  if (build.count == 0 || list.count < 2) return kFirst;
  const RN5AWChoice choice = {build, *SelLstWordAt(list, 0), *SelLstWordAt(list, 1)};
  if (SecondFitsContext(choice) && !IsWord(choice)) return kSecond;  // but "into" is no "in to"

  if (IsNumber(choice)) return kFirst;
  if (IsSettled(choice)) return kFirst;
  if (SecondIsNoGuess(choice)) return kFirst;
  if (FirstStaysByOption(choice)) return kFirst;
  if (IsMeantAsTyped(choice)) return kFirst;

  if (SecondIsItsCapital(choice)) return kSecond;
  if (IsWord(choice)) return kFirst;
  if (SecondIsOther(choice)) return kFirst;
  if (IsPreferred(choice)) return kFirst;

  if (SecondDropsMark(choice)) return kFirst;
  if (SecondDropsAccents(choice)) return kFirst;
  if (IsMadeOfWords(choice)) return kFirst;

  if (!MayBeNew(choice)) return kSecond;
  if (SecondIsErased(choice)) return kFirst;
  if (IsElided(choice)) return kFirst;
  if (IsPlural(choice)) return kFirst;
  if (SecondIsPossessive(choice)) return kFirst;
  if (SecondIsFar(choice)) return kFirst;
  if (IsStretchedOnPurpose(choice)) return kFirst;
  if (SecondIsOwn(choice)) return kSecond;
  if (SecondPartsWord(choice)) return kFirst;
  if (IsAbbreviation(choice)) return kFirst;
  if (HasInnerCapital(choice)) return kFirst;
  if (SecondIsRare(choice)) return kFirst;
  if (SecondIsOtherForm(choice)) return kFirst;
  return kSecond;
}
