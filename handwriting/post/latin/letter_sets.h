// The letters of each language, and the marks that several rules ask for.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <string_view>

// Codes in ascending order; any other order doesn't compile.
struct HcrCodeSet {
  std::u16string_view codes;

  template <size_t n>
  consteval HcrCodeSet(const char16_t (&sorted)[n]) : codes(sorted, n - 1) {
    if (!std::is_sorted(codes.begin(), codes.end())) TheCodesAreNotSorted();
  }

 private:
  static void TheCodesAreNotSorted();
};

// The place of a code in a sorted set; -1 when it isn't there.
int hcrLatinBinSearch(HcrCodeSet sorted, uint16_t code);
inline bool Contains(HcrCodeSet sorted, uint16_t code) { return hcrLatinBinSearch(sorted, code) >= 0; }

bool hcrLatinIsUpper(uint16_t language, uint16_t code);
bool hcrLatinIsLower(uint16_t language, uint16_t code);

// The languages of a text; each may be read by the character recogniser or by the line recogniser.
constexpr bool IsEnglish(uint16_t id) { return id == 3 || id == 10; }
constexpr bool IsFrench(uint16_t id) { return id == 4 || id == 11; }
constexpr bool IsGerman(uint16_t id) { return id == 5 || id == 12; }
constexpr bool IsItalian(uint16_t id) { return id == 6 || id == 13; }
constexpr bool IsPortuguese(uint16_t id) { return id == 7 || id == 14; }
constexpr bool IsSpanish(uint16_t id) { return id == 8 || id == 15; }

// These stand right behind a word, without a space.
inline constexpr HcrCodeSet kPunctuation = u"!\"#$%&'()*+,-./:;<=>?@[\\]_{|}~\u00A3\u2026\u20AC";
// With these a sentence or a part of it ends.
inline constexpr HcrCodeSet kClosingMarks = u"!\"'),.:;?]}\u2026";
