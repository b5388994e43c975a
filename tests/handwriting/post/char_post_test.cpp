// From the recogniser's distances to the candidates that the host sees.
#include "handwriting/post/char_post.h"

#include <gtest/gtest.h>

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/post/rescoring.h"
#include "tests/support/post_unit.h"

namespace {

const Ink kStroke = Ink().line(100, 100, 400, 700).up();

TEST(LetterChecks, CaseOfACode) {
  const std::pair<uint16_t, int> latin[] = {{'A', 1},   {'z', 2},   {0xDF, 2},  {0xD7, 0},   {0x100, 1},
                                            {0x101, 2}, {0x139, 1}, {0x13A, 2}, {0x178, 1},  {0xFF, 2},
                                            {0x149, 0}, {0x17E, 2}, {0x219, 2}, {0x1EBC, 1}, {'5', 0}};
  const std::pair<uint16_t, int> cyrillic[] = {{0x401, 1}, {0x40D, 0}, {0x44F, 2}, {0x4B2, 1},
                                               {0x4D8, 1}, {0x4D9, 2}, {0x450, 0}, {'a', 0}};
  for (auto [code, expected] : latin) EXPECT_EQ(hcrCheckLetterForLatin(code), expected) << code;
  for (auto [code, expected] : cyrillic) EXPECT_EQ(hcrCheckLetterForCyrillic(code), expected) << code;
}

TEST(Rescoring, CutsAndScores) {
  struct Row {
    const char* what;
    uint16_t language, range;
    std::u16string codes;
    std::vector<uint16_t> distances;
    std::u16string kept;
    std::vector<uint16_t> scores;
  };
  const Row rows[] = {
      {"an English letter", 3, 0, u"abcd", {500, 600, 700, 800}, u"ab", {1000, 1200}},
      {"no distance at all", 3, 4, u".xy", {0, 0, 1}, u".x", {1000, 1000}},
      {"a lone character is cut late", 0, 0, u"人入八", {1000, 1999, 2000}, u"人入", {1000, 1999}},
      {"a Hangul digit recalls its twin", 1, 0, u"1xl", {1000, 2500, 3000}, u"1l", {210, 630}},
      {"simplified look-alikes", 0, 0, u"3x了y", {1000, 4000, 5000, 6000}, u"3了", {1000, 5000}},
      {"but not traditional ones", 2, 0, u"3x了y", {1000, 4000, 5000, 6000}, u"3", {1000}},
      {"a digit one behind a capital i", 3, 4, u"I7", {500, 510}, u"I17", {1000, 1000, 1020}},
      {"a cut digit one before a bar", 3, 4, u"|x1", {500, 510, 900}, u"1|x", {1000, 1000, 1020}},
  };
  for (const Row& row : rows) {
    PostUnit unit(row.language, row.range);
    unit.character(kStroke, row.codes, row.distances);
    hcrPostRecogRescoring(&unit.input());
    EXPECT_EQ(unit.codes(), row.kept) << row.what;
    EXPECT_EQ(unit.scores(), row.scores) << row.what;
  }
}

TEST(Rescoring, APathWithAnUnreadCharacterIsNone) {
  PostUnit unit(0);
  unit.character(kStroke, u"人").character(kStroke, u"");
  hcrPostRecogRescoring(&unit.input());
  EXPECT_EQ(unit.input().paths[0].segCount, 0);
  EXPECT_EQ(unit.seg(1).candCode[0], 0xFFFF);
}

// Far candidates count no more, but a single character still lists them.
TEST(CharacterResult, ListsCutCandidatesToo) {
  PostUnit unit(83);
  unit.character(kStroke, u"人入八儿九几乃刀力又丸凡", {100, 900, 901, 902, 903, 904, 905, 906, 907, 908, 909, 910});
  hcrPostprocForChar(&unit.input());
  EXPECT_EQ(unit.result(), u"人入八儿九几乃刀力又");
}

TEST(CharacterResult, OffersTheDigitOne) {
  struct Row {
    std::u16string codes, result;
  };
  const Row rows[] = {
      {u"lI7", u"l1I7"}, {u"I7", u"I1"}, {u"|lx", u"1|lx"}, {u"|x", u"1|"}, {u"x|", u"x1"},
      {u"1|", u"1|"},    {u"|1", u"1|"}, {u"xl", u"xl1"},   {u"l", u"l1"},  {u"ab", u"ab"},
  };
  const Ink hooked = Ink().line(100, 100, 400, 700).line(400, 700, 400, 650).up();
  for (const Row& row : rows) {
    PostUnit unit(0, 4);
    unit.character(hooked, row.codes);
    hcrPostprocForChar(&unit.input());
    EXPECT_EQ(unit.result(), row.result);
  }
  PostUnit unit(0, 0);
  unit.character(kStroke, u"lI7");
  hcrPostprocForChar(&unit.input());
  EXPECT_EQ(unit.result(), u"lI7");
}

}  // namespace
