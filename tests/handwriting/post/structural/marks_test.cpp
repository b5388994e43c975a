// Marks, digits and the letters that look like them, as the strokes and the neighbours tell them apart.
#include <gtest/gtest.h>

#include "handwriting/post/structural/common_symbols.h"
#include "handwriting/post/structural/digits.h"
#include "handwriting/post/structural/special_symbols.h"
#include "tests/support/judged_character.h"
#include "tests/support/stroke_lines.h"

namespace {

// Bits of the range, so they can be combined: kDigits | kLetters is 0x05 and allows both.
constexpr uint16_t kLetters = 0x01, kDigits = 0x04, kChinese = 0x200;

struct Row {
  const char* what;
  uint16_t language, range;
  Ink ink;
  std::u16string before, after;
};

// Runs one rule over a table of lone characters, with a new unit for each row because the rule
// edits the list in place. The rule takes a const StruChar, yet the candidates change, since it
// reaches them through pointers.
void Check(void (*rules)(const StruChar&), std::initializer_list<Row> rows) {
  for (const Row& row : rows) {
    PostUnit unit(0, row.range);
    unit.state().language = row.language;
    unit.character(row.ink, row.before);
    Judge(&unit, 0, [&](StruChar* c) { rules(*c); });
    EXPECT_EQ(unit.codes(), row.after) << row.what;
  }
}

// The same for the middle one of three characters.
void CheckBetween(void (*rules)(const StruChar&), std::initializer_list<Row> rows) {
  for (const Row& row : rows) {
    PostUnit unit(0, row.range);
    unit.state().language = row.language;
    // The neighbours fill 100 to 300 in height and leave the gap from 300 to 700 for the judged
    // character. In the rows below, y = 110 is therefore the head of the line, 200 its middle and
    // 270 to 285 its foot.
    unit.character(Line(100, 100, 300, 300), u"大").character(row.ink, row.before);
    unit.character(Line(700, 100, 900, 300), u"小");
    Judge(&unit, 1, [&](StruChar* c) { rules(*c); });
    EXPECT_EQ(unit.codes(1), row.after) << row.what;
  }
}

TEST(CommonMarks, ByPlaceAndDirection) {
  // Direction and place decide between small marks. From 510 to 500 the stroke runs left and stays
  // a comma; ending at 508 after starting at 500, it gets a full stop in front. The leftward
  // stroke at a height of 100 instead of 800 becomes an apostrophe.
  Check(
      ComSymPost,
      {
          {"a comma runs down to the left", 0, 8, Line(510, 800, 500, 820), u",x", u",x"},
          {"to the right it is a full stop", 0, 8, Bent({{500, 800}, {512, 815}, {508, 820}}), u",x", u".,x"},
          {"a full stop that runs left is a comma", 0, 8, Line(510, 800, 500, 820), u".x", u",.x"},
          {"high in the area it is an apostrophe", 0, 8, Line(510, 100, 500, 120), u",x", u"'x,"},
          {"a hyphen takes one stroke", 0, 8, Join({Line(100, 500, 200, 500), Line(100, 520, 200, 520)}), u"-x", u"x-"},
          {"a steep one is none", 0, 8, Line(100, 500, 150, 550), u"-x", u"x-"},
          {"what is long is no comma", 0, 8, Line(600, 500, 500, 800), u",x", u"x,"},
          {"no candidates", 0, 8, Line(500, 800, 510, 820), u"", u""},
      });
  // The level bar is the same ink in two rows. With kChinese a 一 is added before the dash, and
  // with range 0 the dash keeps its place.
  CheckBetween(ComSymPost,
               {
                   {"a level bar between characters", 0, kChinese, Line(400, 200, 600, 200), u"-x", u"一-x"},
                   {"but not when it begins with a stroke on the right", 0, kChinese,
                    Join({Line(560, 200, 570, 200, 2), Line(400, 200, 600, 200)}), u"-x", u"x-"},
                   {"it stays a dash without Chinese characters", 0, 0, Line(400, 200, 600, 200), u"-x", u"-x"},
                   {"a Korean speck", 1, 8, Line(500, 280, 505, 285, 2), u"가나", u".가나"},
                   {"a small circle at the foot", 0, 0, Circle(500, 270, 20), u"ox", u"。ox"},
                   {"nothing but letters for a speck at the head", 0, 0, Line(500, 110, 510, 120), u"xy", u"'xy"},
               });
}

TEST(SpecialMarks, ByTheirStrokes) {
  const Ink dots = Join({Line(400, 500, 402, 500, 1), Line(450, 500, 452, 500, 1), Line(500, 500, 502, 500, 1)});
  const Ink cross = Join({Line(400, 500, 600, 500), Line(500, 400, 500, 600)});
  const Ink bracket = Bent({{540, 300}, {500, 400}, {500, 500}, {540, 600}});
  // The points of `bracket` in reverse order, so the two differ in nothing but the direction of
  // writing.
  const Ink upwards = Bent({{540, 600}, {500, 500}, {500, 400}, {540, 300}});
  // A recognised sign is usually put in front and the rest moves down, but + goes behind a t, and
  // the three dots take the place of w. The full list has 15 codes: the new full stop pushes the
  // last slash out and the length stays 15.
  Check(SpecSymPost,
        {
            {"a bracket runs down", 0, 0x10, bracket, u"(l", u"(l"},
            {"and not up", 0, 0x10, upwards, u"(l", u"l("},
            {"a colon takes two strokes", 2, 0x10, Line(500, 300, 500, 600), u":l", u"l:"},
            {"a cross", 0, 0x10, cross, u"x十", u"+x十"},
            {"a t has one, too", 0, 0x10, cross, u"tx", u"t+x"},
            {"three dots", 0, 0x10, dots, u"wx", u"…x"},
            {"a tiny slash to the right", 0, 0x10, Line(500, 504, 505, 500, 1), u"/", u"./"},
            {"to the left", 0, 0x10, Line(505, 500, 500, 504, 1), u"/", u",/"},
            {"nothing but slashes and bars", 0, 0x10, Line(500, 504, 505, 500, 1), u"|\\/", u".|\\/"},
            {"with a full list", 0, 0x10, Line(500, 504, 505, 500, 1), u"/|\\()<>/|\\()<>/", u"./|\\()<>/|\\()<>"},
            {"a bar is a one-stroke sign", 0, 0x10, cross, u"|x", u"+x|"},
        });
}

TEST(Digits, ByTheirCourse) {
  const Ink one = Line(500, 300, 500, 600), up = Line(500, 600, 500, 300);
  // Fifteen codes with the one in last place. The letter l would belong behind it, as in u"1lx",
  // but there is no room, so the list must come back unchanged.
  const std::u16string full = u"abcdefghijkmnp1";
  Check(NumPost, {
                     {"a one runs down", 0, kDigits, one, u"1x", u"1x"},
                     {"and not up", 0, kDigits, up, u"1x", u"x1"},
                     {"the letter beside it", 0, kDigits | kLetters, one, u"1x", u"1lx"},
                     {"and the digit beside a letter", 0, kDigits, one, u"lxo", u"l1xo0"},
                     {"a nought takes one stroke", 0, kDigits, Join({one, one}), u"0x", u"x0"},
                     {"Russian has an o of its own", 9, kDigits, Circle(500, 500, 100), u"x0", u"x0о"},
                     {"a full list has no room behind it", 0, kDigits | kLetters, one, full, full},
                 });
  // This stroke is 20 tall between neighbours of 200, so the 7 has to give way.
  CheckBetween(NumPost, {{"smaller than any digit", 0, kDigits, Line(500, 280, 505, 300, 5), u"7x", u"x7"}});
}

}  // namespace
