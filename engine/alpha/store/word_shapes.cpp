#include "engine/alpha/store/word_shapes.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "engine/alpha/records/symbol_tests.h"
#include "engine/alpha/store/words.h"
#include "engine/core/symbols/class.h"

namespace {

// Of sentences, quotations and brackets in all scripts, and what joins the parts of a word. A colon belongs to it.
bool IsMarkAround(uint16_t unit) {
  constexpr std::u16string_view kMarks =
      u"!.\"?;,~'-()[]{}<>"
      u"\u00A1\u00AB\u00B7\u00BB\u00BF\u2010\u2011\u2013\u2014\u2018\u2019\u201A\u201C\u201D\u201E\u2026\u2039\u203A"
      u"\u0589\u055C\u055E\u060C\u061B\u061F\u06D4\u0964\u0965\u104A\u104B\u1362\u1363\u17D4\u17D5\u3001\u3002";
  return kMarks.find(unit) != kMarks.npos;
}

bool IsPhoneNumber(const uint16_t* word, uint32_t length) {
  constexpr uint32_t kShortest = 7;
  constexpr uint32_t kMostCapitals = 7;
  constexpr uint32_t kMostOfOneMark = 3;
  constexpr uint32_t kAreaCode = 4;  // from bracket to bracket
  uint32_t capitals = 0;
  uint32_t brackets = 0;
  uint32_t dashes = 0;
  uint32_t dots = 0;
  for (uint32_t i = 0; i < length; ++i) {
    const uint16_t unit = word[i];
    if (_RN5_GetSymbolClass(unit) == kSymbolDigit) continue;
    if (unit == '+' && i == 0) continue;
    if (unit == ')' && i >= kAreaCode && word[i - kAreaCode] == '(') continue;
    if (unit == '(' && i + kAreaCode < length && word[i + kAreaCode] == ')') {
      ++brackets;
    } else if (unit == '-') {
      ++dashes;
    } else if (unit == '.') {
      ++dots;
    } else if (_RN5_SymIsUpperByLang(unit, 0)) {
      ++capitals;
    } else {
      return false;
    }
  }
  return length >= kShortest && capitals <= kMostCapitals && brackets <= 1 && dashes <= kMostOfOneMark &&
         dots <= kMostOfOneMark;
}

}  // namespace

ShapedWord CutWord(const uint16_t* text, uint32_t length) {
  ShapedWord word = {text, length, 0, 0, true};
  if (_RN5AWIsWebPrefix(text, length) || _RN5AWIsKnownSymbolToken(text, length) || IsPhoneNumber(text, length)) {
    return word;
  }
  word.isWhole = false;
  for (; word.length > 0 && IsMarkAround(word.text[word.length - 1]); --word.length) ++word.trailing;
  for (; word.length > 0 && IsMarkAround(word.text[0]); --word.length, ++word.text) ++word.leading;
  return word;
}

bool IsTag(const uint16_t* word, uint32_t length) {
  return length > 1 && (word[0] == '@' || word[0] == '#') && std::all_of(word + 1, word + length, [](uint16_t unit) {
           return unit == '_' || _RN5_GetSymbolClass(unit) == kSymbolLetter;
         });
}

bool IsUnlikelyWord(const uint16_t* word, uint32_t length) {
  constexpr uint32_t kMostInRow = 3;
  uint32_t inRow = 1;
  for (uint32_t i = 1; i < length; ++i) {
    inRow = word[i] == word[i - 1] ? inRow + 1 : 1;
    if (inRow > kMostInRow) return true;
  }
  return _RN5AWIsNumberWithPunct(word, length) || _RN5AWWordShapeCheck(word, length) != kRn5Ok;
}

bool MayBeStored(const uint16_t* word, uint32_t length) {
  return HasText(word, length) && std::find(word, word + length, 0) == word + length;
}

bool MayBeRecord(const uint16_t* word, uint32_t length) {
  return MayBeStored(word, length) || (length == 1 && _RN5SymbolClassIsOne(word[0]));
}

bool IsStoreLanguage(uint32_t language) {
  constexpr uint8_t kVariants[] = {1, 4, 5, 6, 7, 8, 12, 16};
  const uint32_t number = LanguageNumber(language);
  const bool known = std::find(std::begin(kVariants), std::end(kVariants), language >> 8) != std::end(kVariants);
  return language != 0 && known && (number < 157 || number > 191);
}
