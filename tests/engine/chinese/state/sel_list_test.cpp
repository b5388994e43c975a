// The ranked list by itself: what gets in, what it drives out, where it stands.
#include "engine/chinese/state/sel_list.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace {

constexpr uint32_t kSlots = 4;

class SelList : public testing::Test {
 protected:
  SelList() { RN5_CP_InitSelList(list_.get()); }

  void add(const std::u16string& text, uint16_t score, uint8_t source = kCpFromDatabase, uint8_t wholeInput = 0) {
    RN5CPSelItem item = {};
    std::copy(text.begin(), text.end(), item.chars);
    item.length = static_cast<uint8_t>(text.size());
    item.score = score;
    item.source = source;
    item.wholeInput = wholeInput;
    RN5_CP_AddSelItem(list_.get(), item);
  }
  // "text score" for each item in its order.
  std::string shown() {
    std::string text;
    for (uint32_t i = 0; i < list_->count; ++i) {
      const RN5CPSelItem& item = SelItemAt(list_.get(), i);
      for (uint32_t c = 0; c < item.length; ++c) text += static_cast<char>(item.chars[c]);
      text += std::to_string(item.score) + " ";
    }
    return text;
  }

  std::unique_ptr<RN5CPSelListOf<kSlots>> list_ = std::make_unique<RN5CPSelListOf<kSlots>>();
};

TEST_F(SelList, APhraseIsThereOnceWithItsBestScore) {
  add(u"ab", 10);
  add(u"ac", 5);
  add(u"ab", 10, kCpFromUser);
  EXPECT_EQ(SourceOf(SelItemAt(list_.get(), 0)), kCpFromDatabase);
  add(u"ab", 11, kCpFromUser);
  EXPECT_EQ(SourceOf(SelItemAt(list_.get(), 0)), kCpFromUser);
  add(u"ab", 12, kCpSentence);  // a sentence raises it and leaves it what it is
  EXPECT_EQ(SourceOf(SelItemAt(list_.get(), 0)), kCpFromUser);
  EXPECT_EQ(shown(), "ab12 ac5 ");
  EXPECT_EQ(list_->addAttempts, 5);
}

TEST_F(SelList, AFullListKeepsTheBest) {
  add(u"a", 7, kCpFromDatabase, 1);
  add(u"b", 5);
  add(u"c", 5);
  add(u"d", 9);
  add(u"e", 5);  // as good as the lowest is not good enough
  EXPECT_EQ(shown(), "a7 b5 c5 d9 ");
  add(u"f", 6);
  add(u"c", 8);
  add(u"g", 7);
  EXPECT_EQ(shown(), "a7 g7 c8 d9 ");
  RN5_CP_SortSelList(list_.get());
  EXPECT_EQ(shown(), "d9 c8 a7 g7 ");
  // Settled places are neither given away nor sorted.
  RN5_CP_SetStableCount(list_.get(), 4);
  add(u"h", 0xFFFF);
  EXPECT_EQ(shown(), "d9 c8 a7 g7 ");
  RN5_CP_SetStableCount(list_.get(), 3);
  add(u"h", 0xFFFF);
  RN5_CP_SortSelList(list_.get());
  EXPECT_EQ(shown(), "d9 c8 a7 h65535 ");
}

TEST_F(SelList, TakingAllInputIsAMarkOfTheSlot) {
  add(u"a", 7, kCpFromDatabase, 1);
  add(u"a", 8);
  EXPECT_EQ(SelItemAt(list_.get(), 0).wholeInput, 1);
  RN5_CP_ClearSelList(list_.get(), 2);
  add(u"b", 1);
  add(u"c", 1);
  add(u"d", 1);
  EXPECT_EQ(SelItemAt(list_.get(), 0).wholeInput, 0);
  EXPECT_EQ(shown(), "b1 c1 ");
}

}  // namespace
