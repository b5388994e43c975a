#include "engine/alpha/choice/spacing.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "base/hash.h"
#include "engine/alpha/records/call_checks.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/core/symbols/class.h"

namespace {

enum Language : uint32_t { kEveryLanguage = 0, kCatalan = 3, kFrench = 12, kItalian = 16, kBasque = 45 };

struct Word {
  const uint16_t* symbols;
  uint32_t length;
};

// Words by language, in lower case. Only their hashes are compared, so a word costs the same whatever its length.
struct LanguageWord {
  uint32_t language;
  std::u16string_view text;
};

// Written right behind the word before them.
constexpr LanguageWord kClosing[] = {
    {kEveryLanguage, u"..."}, {kEveryLanguage, u"…"},   {kEveryLanguage, u"!!"}, {kEveryLanguage, u"!!!"},
    {kEveryLanguage, u"??"},  {kEveryLanguage, u"???"}, {kEveryLanguage, u"?!"}, {kEveryLanguage, u"!?"},
    {kEveryLanguage, u"'s"},  {kEveryLanguage, u".."},  {kEveryLanguage, u")."}, {kEveryLanguage, u"),"},
};

// The next word follows without a space: words that lost their last vowel, and beginnings of addresses.
constexpr LanguageWord kOpening[] = {
    {kEveryLanguage, u"http://"},
    {kEveryLanguage, u"https://"},
    {kEveryLanguage, u"www."},
    {kFrench, u"l'"},
    {kFrench, u"d'"},
    {kFrench, u"j'"},
    {kFrench, u"c'"},
    {kFrench, u"m'"},
    {kFrench, u"n'"},
    {kFrench, u"s'"},
    {kFrench, u"t'"},
    {kFrench, u"qu'"},
    {kFrench, u"jusqu'"},
    {kFrench, u"lorsqu'"},
    {kFrench, u"puisqu'"},
    {kFrench, u"quoiqu'"},
    {kItalian, u"l'"},
    {kItalian, u"d'"},
    {kItalian, u"c'"},
    {kItalian, u"un'"},
    {kItalian, u"dell'"},
    {kItalian, u"all'"},
    {kItalian, u"dall'"},
    {kItalian, u"nell'"},
    {kItalian, u"sull'"},
    {kItalian, u"quell'"},
    {kItalian, u"quest'"},
    {kItalian, u"dov'"},
    {kItalian, u"com'"},
    {kItalian, u"nessun'"},
    {kItalian, u"bell'"},
    {kCatalan, u"l'"},
    {kCatalan, u"d'"},
    {kCatalan, u"m'"},
    {kCatalan, u"t'"},
    {kCatalan, u"s'"},
    {kCatalan, u"n'"},
};

template <size_t kCount>
bool Has(const LanguageWord (&words)[kCount], const Word& word, uint32_t language) {
  uint32_t hash = 0;
  for (uint32_t i = 0; i < word.length; ++i) {
    // Keyboards write the apostrophe either way.
    const uint16_t symbol = IsApostrophe(word.symbols[i]) ? uint16_t{'\''} : word.symbols[i];
    hash = HashUnit(hash, _RN5_SymToLowerByLang(symbol, language));
  }
  return std::any_of(std::begin(words), std::end(words), [&](const LanguageWord& row) {
    return (row.language == kEveryLanguage || row.language == language) &&
           Hash(row.text.data(), row.text.size()) == hash;
  });
}

// Digits, with one slash inside at most: "1/2".
bool IsNumeric(const Word& word) {
  bool slash = false;
  for (uint32_t i = 0; i < word.length; ++i) {
    if (word.symbols[i] == '/' && !slash && i > 0 && i + 1 < word.length) {
      slash = true;
    } else if (_RN5_GetSymbolClass(word.symbols[i]) != kSymbolDigit) {
      return false;
    }
  }
  return word.length > 0;
}

bool IsTermPunct(const RN5AWLingInfo* ling, uint16_t symbol) {
  const uint32_t language = ling->lingCmnInfo->primaryLanguage;
  for (uint32_t i = 0; i < _RN5AWTermPunctCount(ling, language); ++i) {
    if (_RN5AWTermPuncts(ling, language, i) == symbol) return true;
  }
  return false;
}

// A mark and the space behind it, perhaps with a space before.
bool IsSpacedMark(const RN5AWLingInfo* ling, const Word& word) {
  const bool spaced = word.length == 2 || (word.length == 3 && word.symbols[0] == ' ');
  return spaced && word.symbols[word.length - 1] == ' ' && IsTermPunct(ling, word.symbols[word.length - 2]);
}

enum class Answer { kNo, kYes, kUndecided };

Answer JudgeSymbol(uint16_t symbol, const Word& previous, uint32_t language) {
  constexpr std::u16string_view kSpacedInFrench = u"!:;?";
  constexpr std::u16string_view kAttached = u")!',-.:;?।॥”";
  if (language == kFrench && kSpacedInFrench.find(symbol) != kSpacedInFrench.npos) return Answer::kNo;
  const uint16_t lower = _RN5_SymToLowerByLang(symbol, language);
  if (language == kBasque && IsNumeric(previous) && (lower == 'a' || lower == 'n')) return Answer::kYes;
  return kAttached.find(symbol) != kAttached.npos ? Answer::kYes : Answer::kUndecided;
}

}  // namespace

uint32_t RN5AWShouldRemoveSpaceBeforeWord(RN5AWLingInfo* ling, uint32_t index) {
  if (_RN5AW_SysBasicCheck(ling) != kRn5Ok) return 0;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSelList& list = *cmn->selList;
  if (cmn->change.dirty || index >= list.count) return 0;
  const RN5AWCandWord& candidate = list.records[list.order[index]];
  const Word word{candidate.symbols, candidate.wordLen};
  const Word previous{cmn->context.words[0].symbols, cmn->context.words[0].length};
  const uint32_t language = LanguageNumber(cmn->primaryLanguage);

  if (IsSpacedMark(ling, word)) return 1;
  if (word.length == 1) {
    const Answer answer = JudgeSymbol(word.symbols[0], previous, language);
    if (answer != Answer::kUndecided) return answer == Answer::kYes;
  } else if (Has(kClosing, word, language)) {
    return 1;
  }
  return previous.length >= 2 && Has(kOpening, previous, language);
}
