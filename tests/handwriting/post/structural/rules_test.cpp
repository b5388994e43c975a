// The rules that look at the strokes: edits of the candidates, and what each script does to them.
#include <gtest/gtest.h>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/structural_post.h"
#include "tests/support/post_unit.h"
#include "tests/support/stroke_lines.h"

namespace {

// Draws the top, the right side and the bottom as one stroke and leaves the left side open. The
// extents are still the full width and height, which is what the rows using it vary.
Ink Box(int left, int top, int width, int height) {
  return Ink()
      .line(left, top, left + width, top)
      .line(left + width, top, left + width, top + height)
      .line(left + width, top + height, left, top + height)
      .up();
}

TEST(CandidateEdits, BringACodeToAPlace) {
  struct Row {
    std::u16string before;
    std::vector<uint16_t> scores;
    int place;
    std::u16string after;
    std::vector<uint16_t> scoresAfter;
    uint16_t placed;
  };
  // Scores belong to places: moving B up from the third place leaves 10, 20, 30 as they are, while
  // inserting it gives the place behind it 11. A code that already stands ahead of the wanted
  // place isn't moved back, and `placed` then reports the 8 found there. With 15 codes, place 14
  // overwrites the last one, and place 15 lies outside, so nothing changes.
  const Row rows[] = {
      {u"83B", {10, 20, 30}, 0, u"B38", {10, 20, 30}, 'B'},
      {u"83", {10, 20}, 0, u"B83", {10, 11, 20}, 'B'},
      {u"B8", {10, 20}, 1, u"B8", {10, 20}, '8'},
      {u"abcdefghijklmno", {}, 14, u"abcdefghijklmnB", {}, 'B'},
      {u"abcdefghijklmno", {}, 15, u"abcdefghijklmno", {}, 7},
  };
  for (const Row& row : rows) {
    PostUnit unit(0);
    unit.character(Ink().point(1, 1).up(), row.before, row.scores);
    // None of the rows uses 7 as a code, so a 7 at the end proves that the call didn't write to
    // `placed`.
    uint16_t placed = 7;
    ReArrangeCand('B', row.place, &unit.seg(), &placed);
    EXPECT_EQ(unit.codes(), row.after);
    EXPECT_EQ(placed, row.placed);
    if (row.scores.empty()) continue;
    EXPECT_EQ(unit.scores(), row.scoresAfter);
  }
}

// Codes of the set move together and keep the order of the list, not that of the set: the set
// names ; first, yet the result is :;. A zero ends the list, so the b behind it stays although the
// set holds it.
TEST(CandidateEdits, MoveASet) {
  uint16_t codes[] = {'a', ':', 'b', ';'};
  // Reads four codes by length, since a zero in the array would otherwise cut the text short.
  const auto text = [&] { return std::u16string(codes, codes + 4); };
  EXPECT_EQ(hcrMakeArrange(4, codes, u";:\"", Move::kToBack), 2);
  EXPECT_EQ(text(), u"ab:;");
  EXPECT_EQ(hcrMakeArrange(4, codes, u";:\"", Move::kToFront), 4);
  EXPECT_EQ(text(), u":;ab");
  codes[2] = 0;  // ends the walk
  hcrMakeArrange(4, codes, u";b", Move::kToFront);
  EXPECT_EQ(text(), (std::u16string{';', ':', 0, 'b'}));
}

TEST(CandidateEdits, ByTheNumberOfDots) {
  struct Row {
    int strokes, tiny, inkLength;
    std::u16string before, after;
  };
  // One tiny stroke of two speaks for i, two of three for ü, and two tiny strokes alone for a
  // colon. If the colon isn't offered it is inserted and the last code falls out: u"ix" becomes
  // u":i". Four strokes with one dot fit none of these, so the list stays.
  const Row rows[] = {
      {2, 1, 20, u"lxi", u"ilx"}, {3, 2, 20, u"iuü", u"iüu"}, {2, 2, 5, u"i:x", u":ix"},
      {2, 2, 5, u"ix", u":i"},    {3, 3, 9, u"i…", u"…i"},    {4, 1, 20, u"lxi", u"lxi"},
  };
  for (const Row& row : rows) {
    PostUnit unit(3);
    unit.character(Ink().point(1, 1).up(), row.before);
    // The ink is a single point, so the stroke count is set by hand; the dots and the ink length
    // go in as arguments.
    unit.seg().primCount = static_cast<int16_t>(row.strokes);
    hcrPromoteByStrokeNum(unit.seg().candCount, &unit.seg(), row.tiny, row.inkLength);
    EXPECT_EQ(unit.codes(), row.after);
  }
}

TEST(StructuralRules, ATapIsADotInEveryScript) {
  struct Row {
    std::u16string before, after;
  };
  // A dot found in the list comes to the front. If the list has none, the full stop and the middle
  // dot replace its first two codes, so nothing remains of u"1l".
  const Row rows[] = {{u"1l", u".·"}, {u"1.", u".1"}, {u"1·", u"·1"}, {u"·.", u"·."}};
  for (const Row& row : rows) {
    for (auto* rules :
         {hcrStructuralPostProcChn, hcrStructuralPostProcJpn, hcrStructuralPostProcKor, hcrStructuralPostProc}) {
      PostUnit unit(0, 0xFF);
      unit.character(Ink().point(300, 300).up(), row.before);
      rules(&unit.input());
      EXPECT_EQ(unit.codes(), row.after);
    }
  }
}

TEST(StructuralRules, WhatIsLargeIsNoDot) {
  PostUnit unit(0, 0, 100);
  unit.character(Box(100, 100, 80, 20), u".o·");
  hcrStructuralPostProcChn(&unit.input());
  EXPECT_EQ(unit.codes(), u"o.·");
}

TEST(ChineseRules, OneCharacter) {
  const auto two = [](Ink a, Ink b) { return Join({a, b}); };
  struct Row {
    const char* what;
    Ink ink;
    std::u16string before, after;
  };
  const Ink threeBars =
      Join({Ink().line(0, 0, 200, 0).up(), Ink().line(0, 100, 200, 100).up(), Ink().line(0, 200, 200, 200).up()});
  const Ink fiveBars = Join({threeBars, Ink().line(0, 250, 200, 250).up(), Ink().line(0, 300, 200, 300).up()});
  // Many rows differ in one measure. Three strokes push 一 back but leave 人 ahead of 国, and five
  // push 人 back, too. Two bars of 200 make an equals sign, while 200 above 270 makes 二. A box of
  // 300 by 200 is 曰, and one of 200 by 300 is 日.
  const Row rows[] = {
      {"one candidate is left alone", threeBars, u"一", u"一"},
      {"more strokes than it takes", fiveBars, u"人国", u"国人"},
      {"three strokes speak against one", threeBars, u"一人国", u"人国一"},
      {"a long dash", Ink().line(100, 100, 400, 100).up(), u"-一", u"一-"},
      {"two even bars", two(Ink().line(100, 100, 300, 100).up(), Ink().line(100, 200, 300, 200).up()), u"二=", u"=二"},
      {"the lower bar longer", two(Ink().line(100, 100, 300, 100).up(), Ink().line(50, 200, 320, 200).up()), u"=二",
       u"二="},
      {"a narrow bracket", Ink().line(100, 100, 120, 300).up(), u"了)", u")了"},
      {"a wide 了 ends the search", Box(100, 100, 200, 300), u"了|1", u"了|1"},
      {"a narrow 工", Box(100, 100, 100, 200), u"工I", u"I工"},
      {"a narrow 丁", Box(100, 100, 100, 200), u"丁J", u"J丁"},
      {"a wide 日", Box(100, 100, 300, 200), u"日曰", u"曰日"},
      {"a narrow 曰", Box(100, 100, 200, 300), u"曰日", u"日曰"},
      {"a narrow o", Box(100, 100, 100, 300), u"o0", u"0o"},
      {"a flat N", Box(100, 100, 300, 100), u"N~", u"~N"},
      {"a steep slash", Ink().line(120, 100, 100, 300).up(), u"/1|", u"1|/"},
      {"a small circle", Box(100, 100, 30, 30), u"O。", u"。O"},
      {"a bar", Ink().line(100, 100, 100, 300).up(), u"|1", u"1|"},
      {"two taps", two(Ink().point(100, 100).up(), Ink().point(100, 200).up()), u"i;", u":i"},
      {"a dot on top", two(Ink().line(100, 100, 103, 103, 1).up(), Ink().line(100, 150, 100, 300).up()), u"!i", u"i!"},
      {"a dot at the foot", two(Ink().line(100, 100, 100, 250).up(), Ink().line(100, 300, 103, 303, 1).up()), u"i!",
       u"!i"},
      {"a z whose bar lies below it", two(Ink().line(100, 100, 300, 100).up(), Ink().line(100, 200, 300, 200).up()),
       u"z2", u"2z"},
      {"a v that ends at its foot", Ink().line(100, 100, 140, 300).up(), u"v/", u"/v"},
      {"an open six", Ink().line(200, 100, 100, 200).line(100, 200, 200, 300).up(), u"6C", u"C6"},
  };
  for (const Row& row : rows) {
    PostUnit unit(0);
    unit.character(row.ink, row.before);
    hcrStructuralPostProcChn(&unit.input());
    EXPECT_EQ(unit.codes(), row.after) << row.what;
  }
}

TEST(ChineseRules, AWideSunCostsItsScore) {
  PostUnit unit(0);
  unit.character(Box(100, 100, 300, 200), u"日曰", {1000, 1100});
  hcrStructuralPostProcChn(&unit.input());
  // The first score drops from 1000 to 800 and the second is untouched. The change of order for
  // the same box is checked in the table above.
  EXPECT_EQ(unit.scores(), (std::vector<uint16_t>{800, 1100}));
}

TEST(ChineseRules, PlaceInALine) {
  // Sets the line from 100 to 400, so a mark at 370 to 390 lies at the foot and one at 110 to 130
  // at the top.
  const Ink tall = Box(100, 100, 200, 300);
  struct Row {
    const char* what;
    Ink ink;
    std::u16string before, after;
  };
  const Row rows[] = {
      {"a mark at the foot", Ink().line(400, 370, 410, 390).up(), u"'、", u"、'"},
      {"a mark at the top", Ink().line(400, 110, 410, 130).up(), u"、'", u"'、"},
      {"a line at the foot", Ink().line(400, 395, 480, 395).up(), u"-_", u"_-"},
  };
  for (const Row& row : rows) {
    PostUnit unit(0);
    unit.character(tall, u"国").character(row.ink, row.before);
    hcrStructuralPostProcChn(&unit.input());
    EXPECT_EQ(unit.codes(1), row.after) << row.what;
  }
}

// Small marks are told by their height in the line, whatever else is in the list.
TEST(StrokeCounts, OnlyWithLettersInTheRange) {
  const Ink tall = Box(100, 100, 200, 300);
  const Ink mark = Ink().line(403, 105, 400, 108, 1).up();
  // The ink and the list are the same in both rounds, so the letter bit alone brings the
  // apostrophe forward.
  for (uint16_t range : {0, 1}) {
    PostUnit unit(1, range, 100, 400);
    unit.character(tall, u"가").character(mark, u"나,'");
    hcrStructuralPostProcKor(&unit.input());
    EXPECT_EQ(unit.codes(1), range ? u"'나," : u"나,'");
  }
}

TEST(EuropeanRules, CaseByHeight) {
  struct Row {
    const char* what;
    uint16_t range;
    int height;
    std::u16string before, after;
  };
  // With one character in the line, its own height has to decide. For an o the limit lies between
  // 500 and 600. The other case is inserted in front and the old one kept, as in u"Oo0", and a
  // range without letters changes nothing even at 900.
  const Row rows[] = {
      {"a tall o is a capital", 0x80, 600, u"o0", u"Oo0"}, {"a low one isn't", 0x80, 500, u"o0", u"o0"},
      {"a low S is small", 0x40, 300, u"S", u"sS"},        {"with an accent", 0x02, 750, u"š", u"Šš"},
      {"without letters", 0x04, 900, u"o0", u"o0"},
  };
  for (const Row& row : rows) {
    PostUnit unit(3, row.range);
    unit.character(Box(100, 100, 200, row.height), row.before);
    hcrStructuralPostProc(&unit.input());
    EXPECT_EQ(unit.codes(), row.after) << row.what;
  }
}

TEST(EuropeanRules, SkipAPathThatLeavesInkUnread) {
  PostUnit unit(3, 0x80);
  unit.character(Box(100, 100, 200, 700), u"o").character(Box(400, 100, 200, 700), u"o");
  // Takes the second box out of the path while its stroke stays in the ink. At 700 the first o is
  // tall enough to get a capital in front, so an unchanged list shows that the path was skipped.
  --unit.input().paths[0].segCount;
  hcrStructuralPostProc(&unit.input());
  EXPECT_EQ(unit.codes(), u"o");
}

}  // namespace
