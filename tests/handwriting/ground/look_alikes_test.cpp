/*
 * Runs SubstituteLookAlikes over candidate lists with a table of four replacements. Each result is
 * written as a string of candidates, each followed by a digit for the place it came from, so
 * losses, additions and moves show in one comparison.
 */
#include "handwriting/ground/look_alikes.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

namespace {

TEST(HwrLookAlikes, ReplaceCandidatesOfTheirRange) {
  const auto record = [](uint16_t code, uint16_t replacement, uint16_t mask) {
    HwrLookAlike r{};
    r.code = code;
    r.replacement = replacement;
    r.rangeMask = mask;
    return r;
  };
  const HwrLookAlike table[] = {record('O', '0', 4), record('O', 'O', 1), record('O', 'Q', 1), record('l', '1', 4)};
  // Scores start as 100 plus the place, and a replacement keeps the score of what it replaces. For
  // "lxO" in range 1, x stays with 1, and O matches two records and becomes O and Q, both with 2.
  const auto substitute = [&](const std::u16string& before, uint16_t range) {
    uint16_t codes[10], scores[10];
    std::fill(codes, codes + 10, 0xFFFF);
    std::copy(before.begin(), before.end(), codes);
    for (uint16_t i = 0; i < 10; ++i) scores[i] = static_cast<uint16_t>(100 + i);
    SubstituteLookAlikes(table, 4, range, codes, scores);
    std::u16string out;
    for (int i = 0; i < 10 && codes[i] != 0xFFFF; ++i) {
      out += static_cast<char16_t>(codes[i]);
      out += static_cast<char16_t>('0' + scores[i] - 100);
    }
    return out;
  };
  EXPECT_EQ(substitute(u"lxO", 1), u"x1O2Q2") << "\"l\" has no look-alike among letters and goes";
  EXPECT_EQ(substitute(u"lO", 4), u"1001");
  EXPECT_EQ(substitute(u"lxO", 0), u"x1");
  EXPECT_EQ(substitute(u"+1\u5341", 0),
            u"+0\u5341"
            u"211")
      << "equal-looking ones side by side";
  EXPECT_EQ(substitute(u"abcdefghiO", 1), u"a0b1c2d3e4f5g6h7i8O9") << "ten at most";
  EXPECT_EQ(substitute(u"", 1), u"");
}

}  // namespace
