// Per-language data of the engine. Languages go by their number, the low byte of a language id.
#include "engine/alpha/records/language_tables.h"

#include <algorithm>
#include <iterator>
#include <string>

#include "engine/core/symbols/class.h"

namespace {

// Answers questions about a language from fixed tables: its closing marks, the mark that joins
// words, its one-letter words, whether it is written with spaces and which languages are close to
// it. Most functions reduce a language id to its number and search a table, where a row or a
// fallback serves languages without an entry. Marks set by the caller in `lingCmnInfo` go before
// the tables. Two helpers work on text instead, counting its scripts and lowering its letters in
// place. Nothing here changes the engine's state.
enum Language : uint8_t {
  kArabic = 1,
  kCatalan = 3,
  kCzech = 5,
  kDanish = 6,
  kGreek = 8,
  kEnglish = 9,
  kSpanish = 10,
  kFrench = 12,
  kHungarian = 14,
  kIcelandic = 15,
  kItalian = 16,
  kPolish = 21,
  kPortuguese = 22,
  kRomanian = 24,
  kRussian = 25,
  kCroatian = 26,
  kSlovak = 27,
  kSwedish = 29,
  kThai = 30,
  kUkrainian = 34,
  kBelarusian = 35,
  kSlovenian = 36,
  kPersian = 41,
  kLao = 43,
  kKhmer = 44,
  kHindi = 57,
  kAmharic = 68,
  kArmenian = 90,
  kBurmese = 110,
};

// ---- Punctuation ----

struct Punctuation {
  uint8_t language;  // 0: every other one
  // Ends with a zero. In kOneLetterWords these are letters, in lower case.
  const char16_t* marks;
};

// The row for 0 has to stay last, here and in kOneLetterWords: the searches have no other end, and
// a row behind it would never be reached.
constexpr Punctuation kTermPuncts[] = {
    {kSpanish, u".?!,-'\"@:/¿¡"}, {kArabic, u".؟!،-'\"@:/؛"},   {kPersian, u".؟!،-'\"@:/؛"},
    {kKhmer, u"។?!,-'\"@:/៕៖"},   {kAmharic, u"።?!፣-'\"@:/፤፥"}, {kArmenian, u"։՞՜,-'\"@./՝«»"},
    {kHindi, u"।?!,-'\"@:/.॥"},   {kBurmese, u"။?!၊-'\"@:/"},   {0, u".?!,-'\"@:/"},
};

const char16_t* TermPuncts(uint32_t language) {
  const uint32_t number = LanguageNumber(language);
  const Punctuation* row = kTermPuncts;
  while (row->language != 0 && row->language != number) ++row;
  return row->marks;
}

constexpr uint8_t kJoinedByHyphen[] = {3,  8,  12, 21, 22,  24,  33,  35,  39,  45,  52, 53,
                                       62, 84, 85, 95, 102, 107, 110, 134, 136, 137, 153};
constexpr uint8_t kJoinedBySpace[] = {kThai, kLao, kKhmer, kAmharic};

// Takes a full language id as well as a bare number, since only the low byte is compared.
template <size_t kSize>
bool Has(const uint8_t (&list)[kSize], uint32_t language) {
  return std::find(std::begin(list), std::end(list), LanguageNumber(language)) != std::end(list);
}

// ---- One-letter words ----

constexpr Punctuation kOneLetterWords[] = {
    {kEnglish, u"ai"},       {kFrench, u"aày"},       {kSpanish, u"aeouy"},
    {kItalian, u"aeèoi"},    {kPortuguese, u"aeoàé"}, {kCatalan, u"aeio"},
    {kCzech, u"aiksvz"},     {kSlovak, u"aiksvz"},    {kPolish, u"aiouwz"},
    {kCroatian, u"aikosu"},  {kSlovenian, u"aosvz"},  {kRussian, u"авиксу"},
    {kUkrainian, u"авзійу"}, {kBelarusian, u"аізуў"}, {kHungarian, u"aeóső"},
    {kRomanian, u"aeo"},     {kSwedish, u"åiö"},      {kDanish, u"iåø"},
    {kIcelandic, u"áí"},     {kGreek, u"ηήο"},        {0, u""},
};

constexpr uint8_t kWithoutSpaces[] = {17, 18, kThai, kLao, kKhmer, kBurmese, 196};
// Numbers from here on count as written without spaces and need no entry in the list.
constexpr uint32_t kFirstPhonetic = 224;

}  // namespace

uint32_t _RN5AWTermPunctCount(const RN5AWLingInfo* ling, uint32_t language) {
  // A custom count of 0 means that the caller set no marks, so an empty custom set can't be
  // expressed.
  const uint32_t custom = ling->lingCmnInfo->customTermPunctCount;
  return custom ? custom : static_cast<uint32_t>(std::char_traits<char16_t>::length(TermPuncts(language)));
}

uint16_t _RN5AWTermPuncts(const RN5AWLingInfo* ling, uint32_t language, uint32_t index) {
  // The count follows the same choice between custom and built-in marks as the return below, so
  // the index fits whichever set is read.
  if (index >= _RN5AWTermPunctCount(ling, language)) return 0;
  const RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  return cmn->customTermPunctCount ? cmn->customTermPuncts[index] : static_cast<uint16_t>(TermPuncts(language)[index]);
}

uint16_t _RN5AWCompoundSeparator(const RN5AWLingInfo* ling, uint32_t language) {
  constexpr uint16_t kArmenianMark = 0x055E;
  // The caller's mark wins for every language. Without it, 12 gives a hyphen, 30 a space, 90 the
  // Armenian mark and 9 a full stop.
  if (ling->lingCmnInfo->customEmbeddedPunct) return ling->lingCmnInfo->customEmbeddedPunct;
  if (Has(kJoinedByHyphen, language)) return '-';
  if (Has(kJoinedBySpace, language)) return ' ';
  return LanguageNumber(language) == kArmenian ? kArmenianMark : '.';
}

void _RN5AWOneLetterWords(uint32_t language, uint16_t* list, uint32_t* count) {
  // The caller's array needs room for all 6 entries, however few letters the language has.
  std::fill_n(list, kMaxOneLetterWords, uint16_t{0});
  *count = 0;
  const Punctuation* row = kOneLetterWords;
  while (row->language != 0 && row->language != LanguageNumber(language)) ++row;
  for (const char16_t* letter = row->marks; *letter && *count < kMaxOneLetterWords; ++letter)
    list[(*count)++] = *letter;
}

uint32_t _RN5AWListHasSymbol(uint32_t language, uint16_t letter) {
  uint16_t list[kMaxOneLetterWords];
  uint32_t count = 0;
  _RN5AWOneLetterWords(language, list, &count);
  // The lists hold lower case, so 'A' in language 9 is found as 'a'. The search stops at `count`,
  // which keeps the zeros behind the letters from matching.
  return std::find(list, list + count, _RN5_SymToLowerByLang(letter, language)) != list + count;
}

// Not the opposite of _RN5AWLanguageSpaced: language 18 gets 1 from both.
uint32_t _RN5AWLanguageNoSpaces(const RN5AWLingCmnInfo* cmn) {
  return Has(kWithoutSpaces, cmn->ldbLanguage) || LanguageNumber(cmn->ldbLanguage) >= kFirstPhonetic;
}

// Korean has spaces, though its words are looked up without them.
uint32_t _RN5AWLanguageSpaced(uint32_t language) {
  const uint32_t number = LanguageNumber(language);
  return number == 18 || (number < kFirstPhonetic && !Has(kWithoutSpaces, language));
}

uint32_t _RN5AWLanguagesCompatible(uint32_t a, uint32_t b, uint8_t loose) {
  // Groups of close relatives, filled up with zeros to the same size.
  constexpr uint8_t kRelatives[][4] = {{33, 62, 95, 153}, {kSlovenian, 128, 151, 0}, {kSlovak, 89, 0, 0}};
  const uint32_t first = LanguageNumber(a);
  const uint32_t second = LanguageNumber(b);
  if (first == second || first == kCroatian || second == kCroatian) return 1;
  // Without the test for 0, an unknown language would be found among the filling zeros and pass as
  // a relative of 27 or 36.
  if (!loose || first == 0 || second == 0) return 0;
  // Both must be in the same group: 33 and 62 are compatible, 33 and 128 aren't.
  return std::any_of(std::begin(kRelatives), std::end(kRelatives),
                     [=](const auto& group) { return Has(group, first) && Has(group, second); });
}

void _RN5AWCountScripts(const uint16_t* text, uint32_t length, RN5AWScriptCounts* counts) {
  *counts = {};
  for (uint32_t i = 0; i < length; ++i) {
    const uint8_t script = _RN5_GetSymbolScript(text[i]);
    if (script == kScriptNone) {
      ++counts->without;
    } else if (script == kScriptCommon) {
      ++counts->common;
    } else {
      // The first letter sets `script` before the comparison below, so it can't count as mixed
      // itself. Letters of later scripts are counted too: scripts 3, 3, 5 give 3 letters, script 3
      // and `mixed` 1.
      if (counts->letters++ == 0) counts->script = script;
      counts->mixed |= script != counts->script;
    }
  }
}

void _RN5AWLowerString(uint16_t* text, uint32_t length, uint32_t language) {
  // Replaces symbol by symbol, so the length stays as it was.
  for (uint32_t i = 0; i < length; ++i) text[i] = _RN5_SymToLowerByLang(text[i], language);
}
