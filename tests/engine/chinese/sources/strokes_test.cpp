// Characters and phrases by their strokes.
#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

#include "engine/chinese/database/strokes.h"
#include "engine/chinese/dictionaries/dictionary.h"
#include "tests/support/cp_typist.h"
#include "tests/support/written_cdb.h"

namespace {

using Words = std::vector<std::u16string>;

// '1' to '6' are stroke keys.
std::u16string Keys(const std::string& text) {
  // Turns the digits into the codes 1 to 6 and leaves other characters, such as the apostrophe
  // between characters, as they are.
  std::u16string keys(text.begin(), text.end());
  for (char16_t& key : keys) key = key >= '1' && key <= '6' ? static_cast<char16_t>(key - '0') : key;
  return keys;
}

class CpStrokes : public testing::Test {
 protected:
  CpStrokes() : buffer_(16384) {
    // An EXPECT, since the ASSERT macros return from the function and can't be used in a
    // constructor.
    EXPECT_EQ(RN5CPUdbActivate(ling(), nullptr, buffer_.data(), static_cast<uint32_t>(buffer_.size())), kRn5Ok);
  }
  RN5CPLingInfo* ling() { return typist_.ling(); }
  // A refused input gives an empty list, so an empty expectation in the tables below stands for a
  // refusal as well as for no match.
  Words write(const std::string& strokes) {
    return typist_.write(Keys(strokes)) == kRn5Ok ? typist_.offered() : Words();
  }

  // Declared before typist_, so that it is there first and is destroyed last.
  std::vector<uint8_t> buffer_;
  CpTypist typist_{WrittenCdb().bytes(), kCpStroke};
};

// 6 matches any one stroke: 你 is 3235234, so 623523 finds it with the 6 in place of the first 3.
// The seven strokes may be followed by nothing, which is why 32352341 finds no character.
TEST_F(CpStrokes, CharactersThatBeginSo) {
  const struct {
    const char* strokes;
    Words offered;
  } cases[] = {
      {"1", {u"一", u"本", u"十", u"木"}},  // what is written in full, then by frequency
      {"12", {u"十", u"本", u"木"}},
      {"12341", {u"本"}},
      {"3", {u"你", u"他", u"人", u"会", u"科"}},
      {"32", {u"⺅", u"你", u"他"}},
      {"323523", {u"你"}},
      {"3235234", {u"你"}},
      {"32355", {u"你"}},  // in the other order
      {"32352341", {}},
      {"66",
       {u"人", u"十", u"⺅", u"是", u"你", u"他", u"会", u"好", u"中", u"国", u"本", u"学", u"号", u"科", u"社",
        u"木"}},
      {"623523", {u"你"}},
      {"326", {u"你", u"他"}},
      {"53162", {u"好"}},
      {"1'3", {}},
  };
  for (const auto& test : cases) EXPECT_EQ(write(test.strokes), test.offered) << test.strokes;
}

// The upper bits of a node's single bytes say nothing about strokes.
TEST_F(CpStrokes, FlagsOfTheTable) {
  std::vector<uint8_t> image = WrittenCdb().bytes();
  const Bytes bytes(image.data(), image.size());
  constexpr uint32_t kNode = 6;  // as long as the table's head
  const uint32_t trie = ReadCpLdbHeader(bytes).stroke + kNode;
  // The 16-bit number at offset 4 of the first node is used as the length in bytes of all nodes,
  // counted from that node.
  const uint32_t end = trie + bytes.be16(trie + 4);
  for (uint32_t node = trie; node < end; node += kNode) {
    // 0xE0 sets the upper three bits and keeps the lower five. Bytes 0 and 3 of each node are
    // treated so; the other four stay untouched, as the first node's length is among them.
    image[node] |= 0xE0;
    image[node + 3] |= 0xE0;
  }
  CpTypist flagged(image, kCpStroke);
  for (const char* strokes : {"1", "3", "32", "12341", "3235234", "66", "4'3"}) {
    flagged.write(Keys(strokes));
    // The same keys go to a typist with the unchanged table, whose list is the measure.
    EXPECT_EQ(flagged.offered(), write(strokes)) << strokes;
  }
}

// Each apostrophe ends a character and begins the next, so the phrase needs at least one character
// more than there are apostrophes. 1'12341' therefore finds nothing, as 一本 has no third character,
// while 4'3' already reaches the four characters of 社会科学. A character without strokes before an
// apostrophe matches nothing.
TEST_F(CpStrokes, PhrasesCharacterByCharacter) {
  const struct {
    const char* strokes;
    Words offered;
  } cases[] = {
      {"1'", {u"一本"}},
      {"1'1", {u"一本"}},
      {"1'12341", {u"一本"}},
      {"1'12341'", {}},
      {"4'3", {u"社会"}},
      {"6'3", {u"社会", u"他人"}},
      {"4'3'", {u"社会科学"}},  // no phrase has three characters
      {"4'3'3", {u"社会科学"}},
      {"4'3'3'4", {u"社会科学"}},
      {"'1", {}},
      {"1''1", {}},
      {"1'6", {}},  // any stroke, but only in the first character
  };
  for (const auto& test : cases) {
    EXPECT_EQ(write(test.strokes), test.offered) << test.strokes;
  }
  EXPECT_EQ(typist_.write(std::u16string(56, 1)), kRn5InputNotBuildable) << "no character has so many strokes";
}

TEST_F(CpStrokes, AComponentTakesThePlaceOfItsStrokes) {
  write("32");
  // Choosing a component doesn't commit anything. It replaces the strokes 3 and 2 by one symbol,
  // so the count falls from 2 to 1, and the list has to be built again before it is read.
  EXPECT_EQ(RN5CPSelectPhrase(ling(), typist_.find(u"⺅"), nullptr), kRn5ComponentChosen);
  EXPECT_EQ(typist_.info().count, 1u);
  typist_.build();
  EXPECT_EQ(typist_.offered(), (Words{u"你", u"他"}));
  RN5CPExternalSpell spell;
  ASSERT_EQ(RN5CPGetSpell(ling(), &spell), kRn5Ok);
  EXPECT_EQ(std::u16string(spell.symbols, spell.symbols + spell.count), u"⺅");
  // The component still counts as its strokes 32. With 5 behind it 你 drops out, since its third
  // stroke is 3; the next keys finish 他 and begin 人.
  EXPECT_EQ(typist_.press(Keys("5")), kRn5Ok);
  EXPECT_EQ(typist_.offered(), Words{u"他"});
  EXPECT_EQ(typist_.press(Keys("25'3")), kRn5Ok);
  EXPECT_EQ(typist_.offered(), Words{u"他人"});
  EXPECT_EQ(typist_.choose(u"他人"), kRn5AllSelected);

  ASSERT_EQ(RN5CPClearComponent(ling()), kRn5Ok);
  EXPECT_EQ(write("32"), (Words{u"你", u"他"})) << "unless components are switched off";
}

TEST_F(CpStrokes, WhatWasChosenStandsHigher) {
  EXPECT_EQ(write("1").back(), u"木");
  EXPECT_EQ(typist_.commit(Keys("1"), {u"木"}), kRn5Ok);
  // One choice lifts 木 from the last place above 本 and 十, but not above 一, which is written in
  // full with this stroke.
  EXPECT_EQ(write("1"), (Words{u"一", u"木", u"本", u"十"}));
}

TEST_F(CpStrokes, ServicesForOneCharacter) {
  EXPECT_EQ(RN5CPIsComponent(ling(), u'⺅'), 1);
  EXPECT_EQ(RN5CPIsComponent(ling(), u'你'), 0);
  uint16_t character = 0;
  EXPECT_EQ(RN5CPGetFirstComponent(ling(), &character), kRn5Ok);
  EXPECT_EQ(character, u'⺅');
  // Returns the strokes as digits or, on failure, the status as a number, so that both kinds of
  // result can be compared as text. The length goes in as the room and comes back as the number of
  // strokes written.
  const auto strokesOf = [&](char16_t c, uint32_t order, uint32_t room) {
    uint8_t strokes[kCpMaxStrokes];
    uint32_t length = room;
    const RN5Status status = RN5CPGetCharStrokes(ling(), c, strokes, &length, order);
    if (status != kRn5Ok) return std::to_string(status);
    std::string text;
    for (uint32_t i = 0; i < length; ++i) text += static_cast<char>('0' + strokes[i]);
    return text;
  };
  EXPECT_EQ(strokesOf(u'一', 0, 55), "1");
  EXPECT_EQ(strokesOf(u'你', 0, 55), "3235234");
  EXPECT_EQ(strokesOf(u'你', 1, 55), "3235534");
  // Too little room isn't an error: 国 has more strokes, and the first six are given. No room at
  // all is refused below.
  EXPECT_EQ(strokesOf(u'国', 0, 6), "251121");
  // Order 1 is a second way to write the character. 你 has one, 一 doesn't.
  EXPECT_EQ(strokesOf(u'一', 1, 55), std::to_string(kRn5NotInDatabase));
  EXPECT_EQ(strokesOf(u'龘', 0, 55), std::to_string(kRn5NotInDatabase));
  EXPECT_EQ(strokesOf(u'一', 0, 0), std::to_string(kRn5OutOfRange));
  // The database still holds the stroke table, but the question is answered only while strokes are
  // the input mode.
  RN5CPSetInputMode(ling(), kCpPinyin);
  EXPECT_EQ(strokesOf(u'一', 0, 55), std::to_string(kRn5NoTableForMode));
}

}  // namespace
