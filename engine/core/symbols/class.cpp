#include "engine/core/symbols/class.h"

#include <array>
#include <cmath>

#include "engine/core/symbols/case_table.h"
#include "engine/core/symbols/class_table.h"
#include "engine/core/symbols/free_character_table.h"
#include "engine/core/symbols/script_table.h"

namespace {

constexpr size_t kSymbols = 0x10000;

// The compiler unfolds the runs to one byte a symbol: a word walk asks for classes at every letter.
template <typename Run, size_t kRuns, typename Value>
constexpr std::array<uint8_t, kSymbols> Unfold(const Run (&runs)[kRuns], uint8_t background, Value value) {
  std::array<uint8_t, kSymbols> table{};
  if (background != 0) {
    for (uint8_t& entry : table) entry = background;
  }
  for (size_t i = 0; i < kRuns; ++i) {
    const uint8_t v = value(runs[i], i);
    for (uint32_t symbol = runs[i].first; symbol <= runs[i].last; ++symbol) table[symbol] = v;
  }
  return table;
}

constexpr auto kClasses =
    Unfold(kSymbolClassRuns, kSymbolOther, [](const SymbolClassRun& run, size_t) { return run.symbolClass; });
constexpr auto kScripts =
    Unfold(kSymbolScriptRuns, kScriptNone, [](const SymbolScriptRun& run, size_t) { return run.script; });

constexpr std::array<uint8_t, kSymbols / 8> FreeBits() {
  std::array<uint8_t, kSymbols / 8> bits{};
  for (const FreeCharacterRun& run : kFreeCharacterRuns) {
    for (uint32_t symbol = run.first; symbol <= run.last; ++symbol) bits[symbol >> 3] |= 1 << (symbol & 7);
  }
  return bits;
}
constexpr auto kFreeBits = FreeBits();

// For every symbol the number of its case run + 1; 0 for a symbol without case.
constexpr std::array<uint16_t, kSymbols> CaseRuns() {
  std::array<uint16_t, kSymbols> table{};
  uint16_t number = 0;
  for (const SymbolCaseRun& run : kSymbolCaseRuns) {
    ++number;
    for (uint32_t symbol = run.first; symbol <= run.last; symbol += run.step) table[symbol] = number;
  }
  return table;
}
constexpr auto kCaseRuns = CaseRuns();

constexpr uint8_t Language(uint32_t locale) { return static_cast<uint8_t>(locale); }
constexpr bool HasDotlessI(uint8_t language) { return language == 31 || language == 71; }
constexpr bool IsChinese(uint8_t language) { return language >= 224; }
constexpr bool IsKorean(uint8_t language) { return language == 18; }

constexpr bool Within(uint16_t symbol, uint16_t first, uint16_t last) { return symbol >= first && symbol <= last; }

// Scripts without case may still have two symbols on a key: bopomofo pairs with a private block, and another one
// lowers to the Korean jamo.
constexpr uint16_t kBopomofoToUpper = 0xF205 - 0x3105;
constexpr uint16_t kPrivateToJamo = 0xE100 - 0x1100;

constexpr uint16_t kLatinI = 0x0049, kLatinSmallI = 0x0069, kDottedI = 0x0130, kDotlessSmallI = 0x0131;

struct SymbolRange {
  uint16_t first, last;
};
// Behind the first five lie places that Unicode leaves unassigned; keyboards use them for their function keys.
constexpr SymbolRange kFunctionKeys[] = {
    {0x0008, 0x000A}, {0x000D, 0x000D}, {0x0020, 0x0020}, {0x07B2, 0x07B8}, {0x0B50, 0x0B54},
    {0x0B78, 0x0B7F}, {0x0F6D, 0x0F6F}, {0x0FBD, 0x0FBD}, {0x0FCD, 0x0FCD}, {0x0FDB, 0x0FFB},
    {0x191D, 0x191F}, {0x192C, 0x192F}, {0x193C, 0x193F}, {0xAA37, 0xAA3F},
};

const char16_t* FindFamily(const char16_t* const* families, size_t count, uint16_t symbol) {
  if (symbol == 0) return nullptr;
  for (size_t i = 0; i < count; ++i) {
    for (const char16_t* letter = families[i]; *letter; ++letter) {
      if (*letter == symbol) return families[i];
    }
  }
  return nullptr;
}

#define DEVANAGARI_FAMILIES                                                                             \
  u"\u0915\u0958", u"\u0916\u0959", u"\u0917\u095A", u"\u091C\u095B", u"\u0921\u095C", u"\u0922\u095D", \
      u"\u092B\u095E", u"\u092F\u095F"

constexpr const char16_t* kLowerFamilies[] = {
    u"αά",           u"εέ",
    u"ηή",           u"ιίϊΐ",
    u"οό",           u"υύϋΰ",
    u"ωώ",           DEVANAGARI_FAMILIES,
    u"aàáâãäåæāăą",  u"bɓ",
    u"cçćĉċč",       u"dðďđɗ",
    u"eèéêëēĕėęěɛẹ", u"fƒ",
    u"gĝğġģ",        u"hĥħ",
    u"iìíîïĩīĭįıĳị", u"jĵ",
    u"kķĸƙ",         u"lĺļľŀł",
    u"nñńņňŉŋṅ",     u"oòóôõöøōŏőœơɔọ",
    u"rŕŗř",         u"sßśŝşšſṣș",
    u"tþţťŧț",       u"uùúûüũūŭůűųưụ",
    u"wŵ",           u"yýÿŷƴ",
    u"zźżž",
};

constexpr const char16_t* kUpperFamilies[] = {
    u"ΑΆ",           u"ΕΈ",
    u"ΗΉ",           u"ΙΊΪ",
    u"ΟΌ",           u"ΥΎΫ",
    u"ΩΏ",           DEVANAGARI_FAMILIES,
    u"AÀÁÂÃÄÅÆĀĂĄ",  u"BƁ",
    u"CÇĆĈĊČ",       u"DÐĎĐƊ",
    u"EÈÉÊËĒĔĖĘĚƐẸ", u"FƑ",
    u"GĜĞĠĢ",        u"HĤĦ",
    u"IÌÍÎÏĨĪĬĮĲỊ",  u"JĴ",
    u"KĶĸƘ",         u"LĹĻĽĿŁ",
    u"NÑŃŅŇŉŊṄ",     u"OÒÓÔÕÖØŌŎŐŒƠƆỌ",
    u"RŔŖŘ",         u"SßŚŜŞŠṢȘ",
    u"TÞŢŤŦȚ",       u"UÙÚÛÜŨŪŬŮŰŲƯỤ",
    u"WŴ",           u"YÝŸŶƳ",
    u"ZŹŻŽ",
};

}  // namespace

RN5SymbolClass _RN5_GetSymbolClass(uint16_t symbol) { return static_cast<RN5SymbolClass>(kClasses[symbol]); }

uint8_t RN5GetSymbolClass(uint16_t symbol) { return kClasses[symbol]; }

uint8_t _RN5_GetFullSymbolKeyAndClass(uint16_t symbol, uint8_t* key, uint8_t* symbolClass) {
  const uint8_t found = kClasses[symbol];
  if (key) *key = 0;
  if (symbolClass) *symbolClass = found;
  return found != kSymbolSpace && found != kSymbolOther;
}

uint8_t _RN5_IsWhitespaceSymbol(uint16_t symbol) { return kClasses[symbol] == kSymbolSpace; }

uint8_t _RN5SymbolClassIsOne(uint16_t symbol) { return kClasses[symbol] == kSymbolPunctuation; }

uint8_t _RN5_WordHasNoTextSymbols(const uint16_t* symbols, size_t count) {
  if (!symbols) return 0;
  for (size_t i = 0; i < count; ++i) {
    const uint8_t c = kClasses[symbols[i]];
    if (c == kSymbolSpace || c == kSymbolPunctuation || c == kSymbolOther) return 1;
    if (RN5IsFunctionKeySymbol(symbols[i])) return 1;
  }
  return 0;
}

uint8_t RN5IsFunctionKeySymbol(uint16_t symbol) {
  for (const SymbolRange& range : kFunctionKeys) {
    if (Within(symbol, range.first, range.last)) return 1;
  }
  return 0;
}

uint8_t _RN5IsLineBreakChar(uint16_t symbol) {
  return symbol == '\r' || symbol == '\n' || symbol == 0x0085 || symbol == 0x2028 || symbol == 0x2029;
}

uint8_t _RN5_IsFreeChar(uint16_t symbol) { return kFreeBits[symbol >> 3] >> (symbol & 7) & 1; }

uint8_t _RN5_GetSymbolScript(uint16_t symbol) { return kScripts[symbol]; }

uint16_t _RN5_SymToLowerByLang(uint16_t symbol, uint32_t locale) {
  const uint8_t language = Language(locale);
  if (symbol == kLatinI && HasDotlessI(language)) return kDotlessSmallI;
  if (IsChinese(language) && Within(symbol, 0xF205, 0xF22A)) return symbol - kBopomofoToUpper;
  if (IsKorean(language) && Within(symbol, 0xE100, 0xE1FF)) return symbol - kPrivateToJamo;
  const uint16_t run = kCaseRuns[symbol];
  return run ? static_cast<uint16_t>(symbol + kSymbolCaseRuns[run - 1].toLower) : symbol;
}

uint16_t _RN5_SymToUpperByLang(uint16_t symbol, uint32_t locale) {
  const uint8_t language = Language(locale);
  if (symbol == kLatinSmallI && HasDotlessI(language)) return kDottedI;
  if (IsChinese(language) && Within(symbol, 0x3105, 0x312A)) return symbol + kBopomofoToUpper;
  const uint16_t run = kCaseRuns[symbol];
  return run ? static_cast<uint16_t>(symbol + kSymbolCaseRuns[run - 1].toUpper) : symbol;
}

uint16_t RN5SymToLower(uint16_t symbol, uint32_t locale) { return _RN5_SymToLowerByLang(symbol, locale); }
uint16_t RN5SymToUpper(uint16_t symbol, uint32_t locale) { return _RN5_SymToUpperByLang(symbol, locale); }

uint8_t _RN5_SymIsUpperByLang(uint16_t symbol, uint32_t locale) {
  return _RN5_SymToLowerByLang(symbol, locale) != symbol;
}
uint8_t RN5SymIsUpper(uint16_t symbol, uint32_t locale) { return _RN5_SymIsUpperByLang(symbol, locale); }
uint8_t RN5SymIsLower(uint16_t symbol, uint32_t locale) { return _RN5_SymToUpperByLang(symbol, locale) != symbol; }

uint16_t _RN5_SymToOtherCase(uint16_t symbol, uint32_t locale) {
  const uint16_t lower = _RN5_SymToLowerByLang(symbol, locale);
  return lower != symbol ? lower : _RN5_SymToUpperByLang(symbol, locale);
}
uint16_t RN5SymToOther(uint16_t symbol, uint32_t locale) { return _RN5_SymToOtherCase(symbol, locale); }

const char16_t* _RN5_BaseLetterTextA(uint16_t symbol) {
  return FindFamily(kLowerFamilies, std::size(kLowerFamilies), symbol);
}
const char16_t* _RN5_BaseLetterTextB(uint16_t symbol) {
  return FindFamily(kUpperFamilies, std::size(kUpperFamilies), symbol);
}

uint16_t PlainLetter(uint16_t symbol, uint32_t locale) {
  const uint16_t lower = _RN5_SymToLowerByLang(symbol, locale);
  const char16_t* const family = _RN5_BaseLetterTextA(lower);  // which begins with the plain letter
  return family ? family[0] : lower;
}

float _RN5_pow(float base, float exponent) { return std::pow(base, exponent); }
float _RN5_sqrt(float value) { return std::sqrt(value); }
float _RN5_atan2(float y, float x) { return std::atan2(y, x); }
