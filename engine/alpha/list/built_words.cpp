// Tells the words that no list has, but that are built like those it has.
#include "engine/alpha/list/built_words.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "engine/alpha/database/image.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/word_kinds.h"

namespace {

// ---- Tuned on thousands of simulated words: default.cpp says how to read this ----

constexpr ptrdiff_t kShortestOwner = 3;  // letters before "'s": "man's", but "ti's" is "it's" [pilot's]
constexpr uint32_t kShortestPlural = 6;  // letters with the "s": "mights", but "tocks" is "rocks" [typed rightly]

// Letters not typed that one slip may make: "uq'est" is "qu'est". [none: such words are French and Italian]
constexpr uint8_t kSlipInElided = 2;

// A language whose list has so many plurals with an "s" has more than those: in Italian "personas" is a slip. [none:
// English has them all]
constexpr uint32_t kPluralsFound = 4;
constexpr uint32_t kPluralsAsked = 40;
constexpr uint32_t kShortestAsked = 5;  // letters without the "s"
constexpr uint32_t kLastAsked = 1000;   // place

// How high two words' places may be, multiplied: "bitmap" is no "bit map". [a forgotten space]
constexpr double kLastPair = 300;        // in a database of words only
constexpr double kLastPairInName = 100;  // there, behind a capital [names and abbreviations]
constexpr double kLastStrangers = 60;    // in a database that knows pairs, but not this one
constexpr double kPairsByLetter = 3;     // times as high for each letter typed
constexpr double kLastForms = 5;         // where endings are listed apart: rare forms have the place of their stem

// Place from which on a word without its capital is too rare to begin a sentence: "Schuld" is a noun, "Vielen" is none.
// [none: such words are German]
constexpr uint32_t kFirstNoun = 1000;

// Words that are made of two, like others that the list has.
constexpr uint32_t kShortestJoined = 4;  // letters of either [typed rightly]
constexpr uint32_t kFirstJoined = 300;   // place of either: "somemoney" is "some money" [a forgotten space]

// Not in every language. Where they do, a tenth and more of the most frequent words stand in the list with an "s", too.
bool WordsTakeS(RN5AWLingInfo* ling, uint32_t language) {
  if (_RN5AWLdbEnsureLanguage(ling, language) != kRn5Ok) return false;
  uint16_t word[kLdbMaxPositions + 1];
  uint32_t found = 0;
  for (uint32_t index = 0, asked = 0; index < kLastAsked && asked < kPluralsAsked && found < kPluralsFound; ++index) {
    const uint32_t length = _RN5AWLdbWordAt(ling, index, word);
    if (length < kShortestAsked) continue;
    word[length] = 's';
    found += PlaceOfWord(ling, language, kLookupEndings, word, length + 1).index != kLdbUnknownWord;
    ++asked;
  }
  return found == kPluralsFound;
}

// "sooo", with a letter three times.
bool IsStretched(const RN5AWListBuild& build, const uint16_t* word, uint32_t length) {
  const auto same = SameLetter(build);
  for (uint32_t i = 2; i < length; ++i) {
    if (same(word[i], word[i - 1]) && same(word[i], word[i - 2])) return true;
  }
  return false;
}

// "Wasserflasche" isn't "Wasser Flasche": who shifted one noun would have shifted the other, too. But where a sentence
// begins, "Diefrau" is "Die Frau", also when the list has "Die" beside "die".
bool JoinsNouns(const RN5AWListBuild& build, const uint16_t* first, const uint16_t* space) {
  const RN5SymbWord& typed = build.exact;
  const uint32_t length = static_cast<uint32_t>(space - first);
  const auto isUpper = [&build](uint16_t letter) { return RN5SymIsUpper(letter, build.info->locale) != 0; };
  if (!build.hasExact || length >= typed.length || !isUpper(space[1])) return false;
  if (!isUpper(typed.symbols[0]) || isUpper(typed.symbols[length])) return false;
  uint16_t lower[kAwMaxWord];
  std::transform(first, space, lower, [&build](uint16_t letter) { return RN5SymToLower(letter, build.info->locale); });
  const auto isNoun = [&](uint32_t language) {
    const auto place = [&](const uint16_t* word) {
      const RN5AWWordPlace found = PlaceOfWord(build.ling, language, kLookupEndings, word, length);
      return found.inThisCase ? found.index : kLdbUnknownWord;
    };
    return place(first) != kLdbUnknownWord && place(lower) >= kFirstNoun;
  };
  return isNoun(build.language) || isNoun(build.otherLanguage);
}

// Nor is "vrouwengroep" "vrouwen groep" where the list has "vrouwenstem" and "vrouwenkleding". Where endings are listed
// apart, what others begin or end with is part of a new form, however frequent the word: "nowymi" isn't "nowy mi".
bool IsJoinedLikeOthers(const RN5AWListBuild& build, uint32_t language, const uint16_t* first, const uint16_t* space,
                        const uint16_t* end) {
  const uint32_t firstLength = static_cast<uint32_t>(space - first);
  const uint32_t restLength = static_cast<uint32_t>(end - space) - 1;
  const auto place = [&](uint32_t mode, const uint16_t* word, uint32_t length) {
    return PlaceOfWord(build.ling, language, mode, word, length).index;
  };
  if (build.cmn->build.endingTags && language == build.language) {
    return place(kLookupEnding, space + 1, restLength) != kLdbUnknownWord ||
           place(kLookupJoined, first, firstLength) != kLdbUnknownWord;
  }
  const auto mayJoin = [&](const uint16_t* word, uint32_t length) {
    const uint32_t at = length < kShortestJoined ? 0 : place(kLookupEndings, word, length);
    return at >= kFirstJoined && at != kLdbUnknownWord;
  };
  return mayJoin(first, firstLength) && mayJoin(space + 1, restLength) &&
         place(kLookupJoined, first, firstLength) != kLdbUnknownWord;
}

}  // namespace

bool AddsMarksOnly(const RN5AWListBuild& build, const RN5AWCandWord& word) {
  const auto same = SameLetter(build);
  const uint16_t* typed = build.exact.symbols;
  const uint16_t* const end = typed + build.exact.length;
  for (const uint16_t* symbol = word.symbols; symbol != word.symbols + word.wordLen; ++symbol) {
    if (IsApostrophe(*symbol)) continue;
    if (typed == end || !same(*symbol, *typed++)) return false;
  }
  return typed == end;
}

bool SoundsAlike(const RN5AWListBuild& build, const RN5SymbWord& typed, const RN5AWCandWord& word) {
  const auto same = SameLetter(build);
  const uint16_t* letter = typed.symbols;
  const uint16_t* const end = letter + typed.length;
  const uint16_t* other = word.symbols;
  const uint16_t* const otherEnd = other + word.wordLen;
  while (letter != end && other != otherEnd && same(*letter, *other)) {
    const auto repeats = [&same, first = *letter](uint16_t next) { return same(next, first); };
    letter = std::find_if_not(letter, end, repeats);
    other = std::find_if_not(other, otherEnd, repeats);
  }
  return letter == end && other == otherEnd;
}

// No list has them all, but "city's", "high-level" and a word beside a quotation mark are as right as the words they
// are made of. A rare one before an apostrophe is rather a slip: "ti's".
bool IsMadeOfWords(const RN5AWChoice& c) {
  const RN5AWListBuild& build = c.build;
  const uint32_t length = build.hasExact ? build.exact.length : 0;
  const uint16_t* end = build.exact.symbols + length;
  const uint16_t* word = std::find_if_not(build.exact.symbols, end, IsApostrophe);
  while (end > word && IsApostrophe(end[-1])) --end;
  const bool quoted = static_cast<uint32_t>(end - word) != length;

  const bool possessive =
      end - word > kShortestOwner + 1 && IsApostrophe(end[-2]) && RN5SymToLower(end[-1], build.info->locale) == 's';
  if (possessive) end -= 2;
  const bool joined = std::find(word, end, '-') != end;
  if (possessive && !joined) {
    const uint32_t noun = static_cast<uint32_t>(end - word);
    const uint32_t place = PlaceOfWord(build.ling, build.language, kLookupWhole, word, noun).index;
    return place < build.cmn->ldb.lists[kLdbMainList].frequentCount;
  }
  if (!joined && !quoted) return false;
  for (;;) {
    const uint16_t* const joint = std::find(word, end, '-');
    if (!IsDatabaseWord(build.ling, word, static_cast<uint32_t>(joint - word))) return false;
    if (joint == end) return true;
    word = joint + 1;
  }
}

// "l'arbre", "dall'area": before a vowel a short word drops its own. No list has all of these either. But where one
// slip explains a word as long, that is meant: "x'est" is "c'est". Swapped letters may pass for two taps beside their
// keys; more of them make another word: "l'ago" isn't "l'hai".
bool IsElided(const RN5AWChoice& c) {
  constexpr std::u16string_view kBehind = u"aeiouyh";
  const RN5AWMatchStats& stats = c.second.matchStats;
  const bool slipExplainsSecond = stats.edits == stats.transpositions && stats.otherForms <= kSlipInElided;
  if (c.second.wordLen == c.build.exact.length && slipExplainsSecond) return false;
  const uint16_t* const typed = c.build.exact.symbols;
  const uint16_t* const end = typed + (c.build.hasExact ? c.build.exact.length : 0);
  const uint16_t* const mark = std::find_if(typed, end, IsApostrophe);
  if (mark == typed || end - mark < 2) return false;
  return kBehind.find(static_cast<char16_t>(PlainLetter(mark[1], c.build.info->locale))) != kBehind.npos &&
         IsDatabaseWord(c.build.ling, mark + 1, static_cast<uint32_t>(end - mark - 1));
}

// Letters are missing or swapped more often than a plural is in no list: "contins". Behind a hiss it takes more than an
// "s", and short words with one are others: "thes".
bool IsPlural(const RN5AWChoice& c) {
  constexpr uint16_t kHisses[] = {'h', 's', 'x', 'z'};
  const RN5AWListBuild& build = c.build;
  const uint32_t length = build.hasExact ? build.exact.length : 0;
  const bool swapsLetters = c.second.matchStats.transpositions != 0;
  const bool addsLetters = c.second.matchStats.omitted != 0 || c.second.complLen != 0;
  if (length < kShortestPlural || swapsLetters || addsLetters || AddsMarksOnly(build, c.second)) return false;
  const uint16_t* const end = build.exact.symbols + length;
  const auto lower = [&build](uint16_t letter) { return RN5SymToLower(letter, build.info->locale); };
  if (lower(end[-1]) != 's' || std::find(kHisses, std::end(kHisses), lower(end[-2])) != std::end(kHisses)) return false;
  const auto isOfLanguage = [&build, length](uint32_t language) {
    const RN5AWWordPlace place = PlaceOfWord(build.ling, language, kLookupEndings, build.exact.symbols, length - 1);
    return place.index != kLdbUnknownWord && WordsTakeS(build.ling, language);
  };
  return isOfLanguage(build.language) || isOfLanguage(build.otherLanguage);
}

// Who wrote "Zorban's" before may now write of Zorban himself.
bool SecondIsPossessive(const RN5AWChoice& c) {
  const RN5SymbWord& typed = c.build.exact;
  if (!c.build.hasExact || c.second.wordLen != typed.length + 2) return false;
  const auto same = SameLetter(c.build);
  const uint16_t* const ending = c.second.symbols + typed.length;
  return std::equal(typed.symbols, typed.symbols + typed.length, c.second.symbols, same) && IsApostrophe(ending[0]) &&
         same(ending[1], 's');
}

// Nobody writes a letter three times by mistake, unless it is meant twice or the key bounces: "goood" may be "good",
// but "sooo" isn't "soon". And who wrote "heyyy" once may now write "heyy".
bool IsStretchedOnPurpose(const RN5AWChoice& c) {
  const RN5SymbWord& typed = c.build.exact;
  if (!c.build.hasExact) return false;
  return SoundsAlike(c.build, typed, c.second) ? IsStretched(c.build, c.second.symbols, c.second.wordLen)
                                               : IsStretched(c.build, typed.symbols, typed.length);
}

// "bitmap" and "Zeitzone" are made of two words, as many a new one is, while a space is mostly forgotten between
// frequent words. So the product of their places in the database is limited, three times higher for each letter more. A
// capital rather begins a name.
bool SecondPartsWord(const RN5AWChoice& c) {
  const RN5AWListBuild& build = c.build;
  const uint16_t* const end = c.second.symbols + c.second.wordLen;
  const uint16_t* const space = std::find(c.second.symbols, end, ' ');
  const bool isListed = c.second.wordIndex != 0;  // "a cappella"
  if (space == end || isListed || BaseKind(c.second) != kKindLdb || c.second.contextOrder != 0) return false;
  if (JoinsNouns(build, c.second.symbols, space)) return true;
  double highest = RN5SymIsUpper(c.second.symbols[0], build.info->locale) ? kLastPairInName : kLastPair;
  if (build.cmn->build.ngramModel) highest = kLastStrangers;
  if (build.cmn->build.endingTags) highest = kLastForms;
  for (uint32_t i = 0; i < build.count; ++i) highest *= kPairsByLetter;
  const auto isRareIn = [&](uint32_t language) {
    const auto place = [&build, language](const uint16_t* word, const uint16_t* wordEnd) {
      const uint32_t length = static_cast<uint32_t>(wordEnd - word);
      return PlaceOfWord(build.ling, language, kLookupEndings, word, length).index + 1.0;
    };
    return place(c.second.symbols, space) * place(space + 1, end) > highest;
  };
  if (isRareIn(build.language) && isRareIn(build.otherLanguage)) return true;
  return IsJoinedLikeOthers(build, build.language, c.second.symbols, space, end) ||
         IsJoinedLikeOthers(build, build.otherLanguage, c.second.symbols, space, end);
}

// Where endings are listed apart, most forms of a word are in no list, and they differ in few letters. So a form stands
// against a rare one, and against a frequent one that ends otherwise. Letters that are missing, swapped or doubled are
// slips all the same; another letter, or one too many, is one where keys were tapped, but not where they were pressed
// and are certain.
bool SecondIsOtherForm(const RN5AWChoice& c) {
  const RN5AWCandWord& word = c.second;
  const RN5AWMatchStats& stats = word.matchStats;
  const RN5SymbWord& typed = c.build.exact;
  if (!c.build.cmn->build.endingTags || !c.build.hasExact || SoundsAlike(c.build, typed, word)) return false;
  const bool replaces = stats.substitutions != 0 || stats.extra != 0;
  if (!word.frequentWord) return replaces || word.complLen != 0;
  const bool endsAlike = SameLetter(c.build)(typed.symbols[typed.length - 1], word.symbols[word.wordLen - 1]);
  if (stats.edits > 1 || (replaces && !endsAlike)) return true;
  const RN5SymbRecord* const keys = c.build.info->symbols;
  const auto isTapped = [](const RN5SymbRecord& key) { return key.alternativeCount > 1; };
  return replaces && std::none_of(keys, keys + c.build.count, isTapped);
}
