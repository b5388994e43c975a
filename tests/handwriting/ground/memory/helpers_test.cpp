#include "handwriting/ground/memory/helpers.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "handwriting/ground/memory/stack.h"
#include "tests/support/ink_builder.h"

namespace {

TEST(HwrMemStack, GivesBackInReverseOrder) {
  struct {
    HwrMemStack stack = {sizeof(HwrMemStack), sizeof(HwrMemStack), 64, 64};
    uint8_t area[64];
  } block;
  HwrMemStack* stack = &block.stack;
  auto* first = static_cast<uint8_t*>(hwr_AllocMemStack(stack, 24));
  EXPECT_EQ(first, block.area);
  {
    const HwrScratch rest(stack, 40);
    ASSERT_TRUE(rest);
    EXPECT_EQ(stack->free, 0);
    EXPECT_FALSE(HwrScratch(stack, 1));
    EXPECT_EQ(hwr_FreeMemStack(stack, first + 24, 24), -1) << "not the last block";
  }
  EXPECT_EQ(hwr_FreeMemStack(stack, first, 24), -1) << "its start in place of its end";
  EXPECT_EQ(hwr_FreeMemStack(stack, first + 24, 0), 0) << "only asks";
  EXPECT_EQ(hwr_FreeMemStack(stack, first + 24, 24), 0);
  EXPECT_EQ(stack->free, 64);
  EXPECT_EQ(hwr_AllocMemStack(stack, 0x80000000), nullptr);
  EXPECT_EQ(hwr_AllocMemStack(nullptr, 1), nullptr);
}

TEST(HwrStrings, AreCopiedByUnits) {
  const uint16_t two[] = {'a', 'b', 0}, seven[] = {'t', 'u', 'v', 'w', 'x', 'y', 'z', 0};
  uint16_t out[12];
  std::fill(std::begin(out), std::end(out), 9);
  hwr_wcsncpy(out, two, 5);
  EXPECT_EQ(std::u16string(out, out + 6), std::u16string(u"ab\0\0\0\x9", 6));
  hwr_wcsncpy(out, seven, 5);
  EXPECT_EQ(std::u16string(out, out + 6), u"tuvwx\x9");
  EXPECT_EQ(hwr_wcscpy(out, two), out + 3);
  hwr_wcscat(out, seven);
  EXPECT_EQ(std::u16string(out, out + 10), std::u16string(u"abtuvwxyz\0", 10));
}

TEST(HwrOffsetInk, MovesToATargetWithinLimits) {
  Ink ink = Ink().point(100, 60).point(200, 50).up();
  EXPECT_EQ(hcrOffSetPntData(ink.data(), ink.pairs(), 0, 5, 4096, 4096), 0);
  EXPECT_EQ(ink.words(), Ink().point(0, 15).point(100, 5).up().words());
  EXPECT_EQ(hcrOffSetPntData(ink.data(), ink.pairs(), 10, 5, 109, 4096), -1) << "the second point passes the limit";
}

TEST(HwrLookAlikes, ReplaceCandidatesOfTheirRange) {
  const auto record = [](uint16_t code, uint16_t replacement, uint16_t mask) {
    HwrLookAlike r{};
    r.code = code;
    r.replacement = replacement;
    r.rangeMask = mask;
    return r;
  };
  const HwrLookAlike table[] = {record('O', '0', 4), record('O', 'O', 1), record('O', 'Q', 1), record('l', '1', 4)};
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
