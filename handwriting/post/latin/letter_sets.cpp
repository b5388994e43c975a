#include "handwriting/post/latin/letter_sets.h"

#include <algorithm>

namespace {

// The accented capitals of English, French, German, Italian, Portuguese and Spanish. In Latin-1 the small letter
// stands 32 places behind its capital.
constexpr HcrCodeSet kAccentedCapitals[] = {u"", u"ÀÂÇÈÉÊËÎÏÔÙÛÜ", u"ÄËÖÜ", u"ÀÈÉÌÒÓÙ", u"ÀÁÂÃÇÉÊÍÓÔÕÚÜ", u"ÁÉÍÑÓÚÜ"};
constexpr int kRussian = 6;

// From 0 in the order above; -1 for all other languages.
int LetterSetOf(uint16_t language) {
  if (language >= 3 && language <= 9) return language - 3;
  return language >= 10 && language <= 16 ? language - 10 : -1;
}

}  // namespace

int hcrLatinBinSearch(HcrCodeSet sorted, uint16_t code) {
  const std::u16string_view codes = sorted.codes;
  const auto at = std::lower_bound(codes.begin(), codes.end(), static_cast<char16_t>(code));
  return at != codes.end() && *at == code ? static_cast<int>(at - codes.begin()) : -1;
}

bool hcrLatinIsUpper(uint16_t language, uint16_t code) {
  const int set = LetterSetOf(language);
  if (set == kRussian) return (code >= u'А' && code <= u'Я') || code == u'Ё';
  return set >= 0 && ((code >= 'A' && code <= 'Z') || Contains(kAccentedCapitals[set], code));
}

bool hcrLatinIsLower(uint16_t language, uint16_t code) {
  const int set = LetterSetOf(language);
  if (set == kRussian) return (code >= u'а' && code <= u'я') || code == u'ё';
  if (set < 0) return false;
  if (code < 0x80) return code >= 'a' && code <= 'z';
  return (IsGerman(language) && code == u'ß') ||
         (code >= 0xE0 && Contains(kAccentedCapitals[set], static_cast<uint16_t>(code - 0x20)));
}
