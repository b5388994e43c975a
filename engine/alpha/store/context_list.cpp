/*
 * Brings the words before a position into the form that is hashed for the store.
 * _RN5AW_DLM_BuildContext goes from the newest word back, puts each into its stored form, strips
 * marks, and then either stops at the end of a sentence or swaps numbers and odd tokens for
 * classes; _RN5AW_DLM_HashContext hashes the nearest words of that list. The store finds a context
 * by its hash, so a change to any of these steps can make contexts learned earlier impossible to
 * find.
 */
#include "engine/alpha/store/context_list.h"

#include <algorithm>
#include <string_view>

#include "base/hash.h"
#include "engine/alpha/database/lookup.h"
#include "engine/alpha/records/language_tables.h"
#include "engine/alpha/records/symbol_tests.h"
#include "engine/alpha/store/word_forms.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint16_t kFullStop = '.';

bool IsOneOf(std::u16string_view marks, uint16_t unit) { return marks.find(unit) != marks.npos; }

// Does not check the room: the text must fit in kAwMaxWord symbols.
void Take(ContextWord* word, const uint16_t* text, uint32_t length) {
  word->length = length;
  std::copy_n(text, length, word->text);
}
void Take(ContextWord* word, std::u16string_view text) {
  word->length = static_cast<uint32_t>(text.size());
  std::copy(text.begin(), text.end(), word->text);
}

// One symbol stays even if it is a mark, so this never empties a word: "(so)," gives "so", and
// "()" gives "(".
void StripMarks(ContextWord* word) {
  constexpr std::u16string_view kMarks = u",\"~<>()";
  const uint16_t* begin = word->text;
  const uint16_t* end = word->text + word->length;
  while (end - begin > 1 && IsOneOf(kMarks, end[-1])) --end;
  while (end - begin > 1 && IsOneOf(kMarks, *begin)) ++begin;
  word->length = static_cast<uint32_t>(end - begin);
  std::copy(begin, end, word->text);
}

// A word such as "e.g." or "'tis" that the database has with its marks.
bool IsDatabaseWordWithMarks(RN5AWLingInfo* ling, const ContextWord& word) {
  const bool marked = _RN5SymbolClassIsOne(word.text[0]) || _RN5SymbolClassIsOne(word.text[word.length - 1]);
  return word.length > 1 && marked && IsDatabaseWord(ling, word.text, word.length);
}

std::u16string_view NumberClass(const RN5AWLingInfo* ling, const ContextWord& word) {
  constexpr uint32_t kEnglish = 9;
  if (LanguageNumber(ling->lingCmnInfo->primaryLanguage) != kEnglish) return u"<NUM>";
  const uint16_t last = word.text[word.length - 1];
  // Numbers that end in 11, 12 or 13 take the TH class: 21 gives NUM-ST, but 11 and 111 give
  // NUM-TH.
  const bool teen = word.length > 1 && word.text[word.length - 2] == '1';
  if (last == '1' && !teen) return u"<NUM-ST>";
  if (last == '2' && !teen) return u"<NUM-ND>";
  if (last == '3' && !teen) return u"<NUM-RD>";
  return u"<NUM-TH>";
}

void Classify(RN5AWLingInfo* ling, ContextWord* word) {
  // Has to come first, since the number sign counts as odd and a hashtag would otherwise become
  // the unknown class.
  if (word->text[0] == '@' || word->text[0] == '#') {
    _RN5AWLowerString(word->text, word->length, ling->lingCmnInfo->primaryLanguage);
  } else if (_RN5AWIsAllDigits(word->text, word->length)) {
    word->isNumber = true;
    Take(word, NumberClass(ling, *word));
  } else if (_RN5AWIsNumberWithPunct(word->text, word->length)) {
    Take(word, u"<NUMPUNCT>");
    word->endsLinks = true;
  } else if (_RN5AW_DLM_IsOddToken(word->text, word->length)) {
    Take(word, u"<UNK>");
    word->endsLinks = true;
  }
}

}  // namespace

bool EndsSentence(uint16_t unit) {
  // With those of the languages that write their own.
  constexpr std::u16string_view kMarks = u"!.:?;\u0589\u061F\u06D4\u0964\u0965\u104A\u104B\u1362\u17D4\u3002";
  return IsOneOf(kMarks, unit);
}

bool _RN5AW_DLM_IsOddToken(const uint16_t* word, uint32_t length) {
  constexpr std::u16string_view kOdd = u"#$%*+/<=>[\\]{|}";
  uint32_t atSigns = 0;
  for (uint32_t i = 0; i < length; ++i) {
    atSigns += word[i] == '@';
    if (IsOneOf(kOdd, word[i]) || atSigns > 1) return true;
    if (i > 0 && word[i] == kFullStop && word[i - 1] == kFullStop) return true;
  }
  return false;
}

void _RN5AW_DLM_BuildContext(RN5AWLingInfo* ling, const RN5AWContextWord* words, ContextList* list, uint32_t language) {
  if (language == 0) language = CurrentLanguage(ling->lingCmnInfo);
  list->count = 0;
  for (uint32_t i = 0; i < kAwContextWords; ++i) {
    // Written straight into the next free entry, which belongs to the list only once count is
    // raised; the next word overwrites a skipped one.
    ContextWord& word = list->words[list->count];
    word.endsLinks = word.isNumber = false;
    Take(&word, words[i].symbols, std::min<uint32_t>(words[i].length, kAwMaxWord));
    TakeFormOf(ling, language, word.text, &word.length);
    StripMarks(&word);
    if (word.length == 0) {
      // An empty word is where the text starts. It becomes a full stop, so the start of a text and
      // a sentence ended by one give the same hash.
      Take(&word, &kFullStop, 1);
      ++list->count;
      return;
    }
    if (word.length == 1 && word.text[0] == '-') continue;
    // Asked before the end of a sentence is looked for, or "e.g." would be cut down to its last
    // full stop.
    if (!IsDatabaseWordWithMarks(ling, word)) {
      const uint16_t last = word.text[word.length - 1];
      if (EndsSentence(last)) {
        // Only the mark stays: "home." becomes "." and "home" itself is no part of the context.
        Take(&word, &last, 1);
        ++list->count;
        return;
      }
      Classify(ling, &word);
    }
    ++list->count;
  }
}

uint32_t HashApplicationItem(const RN5AWApplicationContext& application, uint32_t item) {
  constexpr uint32_t kStart = 247;
  const auto& entry = application.entries[item];
  return Hash(entry.data, std::min<uint32_t>(entry.length, sizeof(entry.data)), kStart);
}

uint32_t _RN5AW_DLM_HashContext(const RN5AWApplicationContext& application, uint32_t item, const ContextList& list,
                                uint32_t count) {
  constexpr uint32_t kBeforeWord = 183;
  uint32_t hash = item == kNoItem ? 0 : HashApplicationItem(application, item);
  for (uint32_t i = 0; i < count; ++i) {
    // The extra value before each word marks where it starts, so "ab", "c" and "a", "bc" are
    // hashed from different input. The caller keeps count within list.count; it is not checked
    // here.
    hash = Hash(list.words[i].text, list.words[i].length, HashUnit(hash, kBeforeWord));
  }
  return hash;
}
