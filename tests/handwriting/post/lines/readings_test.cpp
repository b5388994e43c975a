// Readings of a line that need no model of the language.
#include <gtest/gtest.h>

#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/lines/word_passes.h"
#include "tests/support/post_unit.h"

namespace {

struct Readings : HcrWordCandList {
  HcrWordCand memory[capacity + 1];
  Readings() : HcrWordCandList(memory) {}

  // The texts in their order, with their scores.
  std::vector<std::pair<std::u16string, int>> texts(const HcrPostInput& input) const {
    HcrSegCandRecord record;
    Readings none;
    hcrPostMakeLineCands(input, none, *this, capacity, &record);
    std::vector<std::pair<std::u16string, int>> texts;
    for (int i = 0; i < record.candCount; ++i) {
      texts.emplace_back(std::u16string(record.cand[i], record.cand[i] + LengthOf(record.cand[i])),
                         record.candScore[i]);
    }
    return texts;
  }
};
using Texts = std::vector<std::pair<std::u16string, int>>;

struct Character {
  std::u16string codes;
  std::vector<uint16_t> scores;
};

// A European line. Only language 3 has a layout; the others take its block.
PostUnit& Write(PostUnit& unit, uint16_t language, const std::vector<Character>& characters) {
  unit.state().language = language;
  unit.state().rescoreSteps[10] = 70;
  unit.state().rescoreSteps[12] = 10;
  for (const Character& c : characters) unit.character(Ink().line(10, 10, 20, 90).up(), c.codes, c.scores);
  return unit;
}

TEST(Readings, ChangeOneCharacterAfterTheOther) {
  PostUnit unit(0);
  Write(unit, 0, {{u"大太", {100, 300}}, {u" ", {1000}}, {u"人入八", {200, 220, 260}}});
  unit.seg(2).candCount = 2;  // the last one was cut
  Readings readings;
  hcrPostPathAvgWords(unit.input(), &readings);
  const Texts expected = {{u"大 人", 150}, {u"大 入", 160}, {u"太 人", 250}, {u"大 八", 20000}};
  EXPECT_EQ(readings.texts(unit.input()), expected);
}

TEST(Readings, WhatFollowsACharacterThatNobodyReadMakesNoOtherText) {
  PostUnit unit(0);
  Write(unit, 0, {{u"大", {100}}, {u"", {}}, {u"人入", {200, 220}}});
  Readings readings;
  hcrPostPathAvgWords(unit.input(), &readings);
  EXPECT_EQ(readings.texts(unit.input()).size(), 1u);
}

TEST(Readings, ALoneCharacterStandsBehindBothWaysToCutIt) {
  PostUnit unit(0);
  Write(unit, 0, {{u"好妇奶", {1000, 1500, 1600}}});
  unit.path().strokes(0, 1, u"女", {1200});
  Readings readings;
  hcrPostPathAvgWords(unit.input(), &readings);
  const Texts expected = {{u"好", 1000}, {u"女", 1200}, {u"妇", 1201}, {u"奶", 1211}};
  EXPECT_EQ(readings.texts(unit.input()), expected);
}

TEST(Readings, LettersThatLookLikeDigitsFollowTheirWord) {
  struct Row {
    const char* what;
    uint16_t language;
    std::vector<Character> characters;
    Texts texts;
  };
  const auto all = [](std::u16string text) {
    std::vector<Character> characters;
    for (char16_t c : text) characters.push_back({{c}, {100}});
    return characters;
  };
  const Row rows[] = {
      {"a digit within a word", 3, all(u"he1lo"), {{u"hello", 94}}},
      {"among capitals", 3, all(u"HE1P"), {{u"HEIP", 97}}},
      {"letters within a number", 3, all(u"2O1"), {{u"201", 90}}},
      {"another digit takes a letter that was offered",
       3,
       {{u"h", {100}}, {u"4a", {100, 130}}, {u"t", {100}}},
       {{u"hat", 106}}},
      {"Cyrillic", 9, all(u"м0ре"), {{u"море", 97}}},
      {"a single one says nothing", 3, all(u"a 1"), {}},
      {"words are parted by spaces", 3, all(u"h0t 1O"), {{u"hot 10", 96}}},
  };
  for (const Row& row : rows) {
    PostUnit unit(3);
    Write(unit, row.language, row.characters);
    Readings readings;
    hcrPostLookalikeWords(unit.input(), &readings);
    EXPECT_EQ(readings.texts(unit.input()), row.texts) << row.what;
  }
}

TEST(Readings, TheBestOneMayHoldNumbers) {
  struct Row {
    const char* what;
    uint16_t range;
    NumberScore mode;
    std::vector<Character> characters;
    Texts texts;
  };
  const Character five = {u"S5", {500, 520}}, o = {u"O", {500}}, l = {u"l", {500}}, word = {u"I", {500}};
  const Row rows[] = {
      {"a long number is preferred", 4, NumberScore::kFromCandidates, {l, o, five}, {{u"105", 430}, {u"lOS", 500}}},
      {"by how much its characters are worse",
       4,
       NumberScore::kFromReading,
       {l, o, five},
       {{u"lOS", 500}, {u"105", 505}}},
      {"no digits are allowed", 0, NumberScore::kFromCandidates, {l, o, five}, {{u"lOS", 500}}},
      {"I is a word", 4, NumberScore::kFromCandidates, {word, {u" ", {1000}}, {u"x", {500}}}, {{u"I x", 500}}},
  };
  for (const Row& row : rows) {
    PostUnit unit(3, row.range);
    Write(unit, 3, row.characters);
    Readings readings;
    readings.current[0] = {500, {}, static_cast<uint8_t>(row.characters.size()), 0, kOriginCandidates, 0};
    hcrPostInsertCandWord(&readings);
    hcrPostNumberWords(unit.input(), &readings, row.mode);
    EXPECT_EQ(readings.texts(unit.input()), row.texts) << row.what;
  }
}

}  // namespace
