// The ground everything stands on: reads past an image's end, conversions out of range, the hash.
#include <gtest/gtest.h>

#include <cmath>
#include <limits>

#include "base/bytes.h"
#include "base/clear.h"
#include "base/hash.h"
#include "base/numbers.h"
#include "base/ref.h"
#include "tests/support/byte_writer.h"

namespace {

struct Head {
  uint8_t type;
  Be24 length;
  Le16 count;
};
static_assert(sizeof(Head) == 6);

TEST(Bytes, ReadsNumbersInBothOrders) {
  const auto image = ByteWriter().u8(7).be24(0x010203).le16(0x0405).be32(0xFFFEFDFC).take();
  const Bytes view(image.data(), image.size());
  const Head* head = view.as<Head>();
  ASSERT_NE(head, nullptr);
  EXPECT_EQ(head->type, 7);
  EXPECT_EQ(head->length, 0x010203u);
  EXPECT_EQ(head->count, 0x0405);
  EXPECT_EQ(view.be32(6), 0xFFFEFDFCu);
  EXPECT_EQ(view.le32(6), 0xFCFDFEFFu);
}

TEST(Bytes, GivesNothingPastTheEnd) {
  const uint8_t image[] = {1, 2, 3};
  const Bytes view(image, sizeof(image));
  EXPECT_EQ(view.u8(3), 0);
  EXPECT_EQ(view.be16(2), 0x0300) << "the byte that is there counts";
  EXPECT_EQ(view.be32(SIZE_MAX), 0u);
  EXPECT_TRUE(view.from(4).empty());
  EXPECT_EQ(view.from(3).size(), 0u);
  EXPECT_TRUE(view.part(1, SIZE_MAX).empty()) << "a length that wraps round";
  EXPECT_EQ(view.part(1, 2).size(), 2u);
  EXPECT_EQ(view.as<Be16>(2), nullptr);
  EXPECT_EQ(view.all<Be16>(1, SIZE_MAX), nullptr);
  EXPECT_EQ(Bytes(nullptr, 5).size(), 0u);
}

TEST(Clear, LeavesOneMemberAloneWhereverItLies) {
  struct {
    uint32_t before[3] = {1, 2, 3};
    uint8_t kept[5] = {4, 5, 6, 7, 8};
    uint32_t behind[2] = {9, 10};
  } record;
  ClearAllBut(&record, record.kept);
  EXPECT_EQ(record.before[0] | record.before[1] | record.before[2], 0u);
  EXPECT_EQ(record.kept[0], 4);
  EXPECT_EQ(record.kept[4], 8);
  EXPECT_EQ(record.behind[0] | record.behind[1], 0u);
}

TEST(Numbers, SaturateWhatDoesNotFit) {
  EXPECT_EQ(Saturate<uint16_t>(65535.9), 65535);
  EXPECT_EQ(Saturate<uint16_t>(1e30), 65535);
  EXPECT_EQ(Saturate<uint16_t>(-0.5f), 0);
  EXPECT_EQ(Saturate<int32_t>(-2147483648.9), std::numeric_limits<int32_t>::min());
  EXPECT_EQ(Saturate<int32_t>(2147483647.0f), std::numeric_limits<int32_t>::max());
  EXPECT_EQ(Saturate<int32_t>(std::nanf("")), 0);
  EXPECT_EQ(Saturate<int16_t>(-3.9), -3);
  EXPECT_EQ(Clamp<uint8_t>(-1), 0);
  EXPECT_EQ(Clamp<uint8_t>(300u), 255);
  EXPECT_EQ(Clamp<int16_t>(-40000), -32768);
  EXPECT_EQ(Clamp<int32_t>(5000000000LL), std::numeric_limits<int32_t>::max());
}

TEST(Hash, GoesOnFromAStartValue) {
  const char text[] = "abc";
  EXPECT_EQ(Hash(text, 3), ((97u * 0x1003F + 98) * 0x1003F + 99));
  EXPECT_EQ(Hash(text + 1, 2, Hash(text, 1)), Hash(text, 3));
}

TEST(Ref, FindsItsRecordInAnyBlock) {
  struct Block {
    uint32_t head;
    Ref<uint32_t> next;
    uint32_t value;
  } block{0, {}, 5};
  EXPECT_EQ(block.next.in(&block), nullptr);
  block.next = Ref<uint32_t>::to(&block, &block.value);
  const Block copy{block.head, block.next, 6};
  EXPECT_EQ(*copy.next.in(&copy), 6u);
}

}  // namespace
