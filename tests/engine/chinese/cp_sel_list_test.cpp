// The ranked list by itself: what gets in, what it drives out, where it stands.
#include "engine/chinese/cp_sel_list.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>

namespace {

// Four places are few enough that four different phrases fill the list, so a fifth shows the rules
// of a full one.
constexpr uint32_t kSlots = 4;

class SelList : public testing::Test {
 protected:
  SelList() { RN5_CP_InitSelList(list_.get()); }

  // The item starts zeroed, so fields not set here are 0. The text is copied without a length
  // check, so it has to fit into chars.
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
      // Narrowing to char loses nothing only while the texts are plain ASCII, as they are here.
      // Each item ends with a space, so an expected string does too.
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
  // An equal score changes nothing: 10 against 10 leaves the item with the database. One point
  // more, on the next add, gives it to the user's source.
  add(u"ab", 10, kCpFromUser);
  EXPECT_EQ(SourceOf(SelItemAt(list_.get(), 0)), kCpFromDatabase);
  add(u"ab", 11, kCpFromUser);
  EXPECT_EQ(SourceOf(SelItemAt(list_.get(), 0)), kCpFromUser);
  add(u"ab", 12, kCpSentence);  // a sentence raises it and leaves it what it is
  EXPECT_EQ(SourceOf(SelItemAt(list_.get(), 0)), kCpFromUser);
  EXPECT_EQ(shown(), "ab12 ac5 ");
  // Attempts are counted, not items: five adds were made, though only two phrases stand in the
  // list.
  EXPECT_EQ(list_->addAttempts, 5);
}

TEST_F(SelList, AFullListKeepsTheBest) {
  add(u"a", 7, kCpFromDatabase, 1);
  add(u"b", 5);
  add(u"c", 5);
  add(u"d", 9);
  add(u"e", 5);  // as good as the lowest is not good enough
  EXPECT_EQ(shown(), "a7 b5 c5 d9 ");
  // Six beats the lowest score, 5, and takes the place of b, the first of the two that have it.
  // That leaves c to be raised to 8 where it stands, and then g with 7 drives out f with 6.
  add(u"f", 6);
  add(u"c", 8);
  add(u"g", 7);
  EXPECT_EQ(shown(), "a7 g7 c8 d9 ");
  // Adding never reordered anything; only this call puts the best first. a and g tie at 7, and a,
  // which stood in front, stays in front.
  RN5_CP_SortSelList(list_.get());
  EXPECT_EQ(shown(), "d9 c8 a7 g7 ");
  // Settled places are neither given away nor sorted.
  RN5_CP_SetStableCount(list_.get(), 4);
  add(u"h", 0xFFFF);
  EXPECT_EQ(shown(), "d9 c8 a7 g7 ");
  // With three places settled only the fourth can be given away, so h replaces g. The sort then
  // leaves h last, although 65535 is the highest score.
  RN5_CP_SetStableCount(list_.get(), 3);
  add(u"h", 0xFFFF);
  RN5_CP_SortSelList(list_.get());
  EXPECT_EQ(shown(), "d9 c8 a7 h65535 ");
}

TEST_F(SelList, TakingAllInputIsAMarkOfTheSlot) {
  add(u"a", 7, kCpFromDatabase, 1);
  // The second add scores higher but carries no mark. The score rises, and the mark of the first
  // add stays.
  add(u"a", 8);
  EXPECT_EQ(SelItemAt(list_.get(), 0).wholeInput, 1);
  // The list starts again with two places instead of four, so d finds it full and its 1 doesn't
  // beat the lowest. The first place has also lost the mark it had from a.
  RN5_CP_ClearSelList(list_.get(), 2);
  add(u"b", 1);
  add(u"c", 1);
  add(u"d", 1);
  EXPECT_EQ(SelItemAt(list_.get(), 0).wholeInput, 0);
  EXPECT_EQ(shown(), "b1 c1 ");
}

TEST(SelListScores, OfPhrases) {
  const struct {
    const char* what;
    int32_t frequency;
    uint32_t exponent;
    bool fromDictionary;
    // Length against reference decides the large bonus: equal gives 4096 shifted left by the
    // exponent, one more gives 2048, fewer gives none. Priority 1 turns 100 into 140, and 5 turns
    // 101 into 60, fraction dropped. The sum is held within 16 bits: 60000 + 32768 = 92768 becomes
    // 65535 instead of wrapping round.
    uint32_t weight, length, reference, priority;
    uint16_t score;
  } cases[] = {
      {"as many characters as asked for", 100, 3, false, 0, 2, 2, 3, 100 + (4096 << 3)},
      {"one more", 100, 3, false, 0, 3, 2, 3, 100 + 2048},
      {"fewer", 100, 3, false, 0, 1, 2, 3, 100},
      {"learned", 100, 0, true, 0, 2, 2, 3, 100 + 224 + 4096},
      {"first database", 100, 0, false, 0, 2, 0, 1, 140},
      {"last database", 101, 0, false, 0, 2, 0, 5, 60},
      {"a character is the same in all", 100, 0, false, 0, 1, 0, 1, 100},
      {"after a context", 100, 0, false, 2, 3, 5, 3, 100 + 512 - 384},
      {"never below nothing", 1, 0, false, 1, 6, 0, 3, 0},
      {"nor above everything", 60000, 3, false, 0, 1, 1, 3, 65535},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(RN5_CP_ScorePhrase(test.frequency, test.exponent, test.fromDictionary, test.weight, test.length,
                                 test.reference, test.priority),
              test.score)
        << test.what;
  }
}

TEST(SelListScores, OfWords) {
  const struct {
    const char* what;
    // With frequency 100 the whole input gives 20480 + 100 - 6144 = 14436, and a longer word or a
    // corrected key costs another 4096. With no bonus at all, 100 - 6144 would be negative and is
    // held at 0.
    RN5CPWordMatch match;
    bool severalLetters;
    uint16_t score;
  } cases[] = {
      {"the whole input", {5, 5, 5, 5, 0, false}, false, 20480 + 100 - 6144},
      {"on a keypad", {5, 5, 5, 5, 0, false}, true, 16384 + 100 - 6144},
      {"its first segment", {5, 5, 5, 9, 0, false}, false, 13568 + 100 - 6144},
      {"a longer word", {6, 5, 5, 5, 0, true}, false, 20480 + 100 - 6144 - 4096},
      {"a corrected key", {5, 5, 5, 5, 1, false}, false, 20480 + 100 - 6144 - 4096},
      {"nothing to speak for it", {5, 3, 4, 9, 0, false}, false, 0},
  };
  for (const auto& test : cases) {
    EXPECT_EQ(RN5_CP_ScoreWord(100, 0, 3, test.match, test.severalLetters), test.score) << test.what;
  }
  // The 44 is added before the priority counts, so it grows with the rest: 14480 * 140 / 100 =
  // 20272.
  EXPECT_EQ(RN5_CP_ScoreWord(100, 44, 1, cases[0].match, false), (20480 + 100 - 6144 + 44) * 140 / 100);
}

}  // namespace
