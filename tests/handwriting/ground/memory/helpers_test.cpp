/*
 * Checks the block's own stack memory, the string copies in 16-bit units and the shifting of ink.
 * The stack is used in a strict last-in, first-out order, partly by direct calls and partly
 * through HwrScratch, which gives its memory back at the end of its scope.
 */
#include "handwriting/ground/memory/helpers.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

#include "handwriting/ground/memory/stack.h"
#include "tests/support/ink_builder.h"

namespace {

TEST(HwrMemStack, GivesBackInReverseOrder) {
  // The area must follow the header directly, since the stack hands out the bytes behind itself.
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
    // A block is given back by its end and its size. Here rest still lies above it, so the call is
    // refused.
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
  // A short source is filled up with zeros to 5 units, a long one is cut without a closing zero;
  // the 9 behind them stays.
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
  // The smallest x and y, 100 and 50, move to 0 and 5, and the stroke's end mark stays as it is.
  EXPECT_EQ(ink.words(), Ink().point(0, 15).point(100, 5).up().words());
  EXPECT_EQ(hcrOffSetPntData(ink.data(), ink.pairs(), 10, 5, 109, 4096), -1) << "the second point passes the limit";
}

}  // namespace
