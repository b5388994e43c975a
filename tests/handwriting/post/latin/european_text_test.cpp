// Texts of the European recogniser and what the rules make of them.
#include <gtest/gtest.h>

#include <random>
#include <string>
#include <vector>

#include "handwriting/front/hwr_api.h"
#include "tests/support/drawn_text.h"

namespace {

struct Row {
  const char* what;
  std::u16string_view drawn, read, text;
  uint16_t language = 10;
};

TEST(EuropeanTexts, ArePutRightByTheirInk) {
  constexpr uint16_t kGerman = 12, kSpanish = 15;
  const Row rows[] = {
      {"right letters stay", u"the night train, it said", u"the night train, it said", u"the night train, it said"},
      {"a full stop in the last letter", u"we go home.", u"we go home<", u"we go home."},
      {"a small word at the start of a sentence", u"We go home.", u"we go home.", u"We go home."},
      {"capitals within a word", u"it is cool", u"it is cOOl", u"it is cool"},
      {"a comma up in the air", u"it's late", u"it,s late", u"it's late"},
      {"an apostrophe on the base line", u"now, then", u"now' then", u"now, then"},
      {"an apostrophe between two words", u"it's late", u"it'|s late", u"it's late"},
      {"digits among letters", u"soup is flat", u"s0up is f1at", u"soup is flat"},
      {"letters in a percentage", u"we want oo o", u"we want So %", u"we want 50%"},
      {"dots over a vowel", u"schön", u"schon", u"schön", kGerman},
      {"dots that English doesn't know", u"schön", u"schon", u"schon"},
      {"an accent that went to the next letter", u"ma´s", u"ma>s", u"más", kSpanish},
      {"three dots that look like a dash", u"wait…", u"wait-", u"wait..."},
  };
  for (const Row& row : rows) {
    EXPECT_EQ(DrawnText(row.drawn, row.read, row.language).text(), row.text) << row.what;
  }
}

// A stroke in the lowest quarter of a letter is a mark of its own only where the word before is far enough.
TEST(EuropeanTexts, KeepTheLowStrokeOfATallLetter) {
  for (const int gap : {58, 64}) {
    const int x = 188 + gap;
    Ink ink;
    ink.line(0, 100, 30, 130).up().line(158, 100, 188, 130).up();  // as far apart as two lines: nobody joins words
    ink.point(208, 129).point(210, 127).up().line(x, 40, x, 130).up().line(x + 6, 100, x + 36, 130).up();
    RecognisedPage page(ink);
    const auto startOf = [&page](int stroke) { return page.geom.strokes[stroke].firstPoint; };
    page.text(-1).word().letter('e', 0, startOf(1)).word().letter('a', startOf(1), startOf(2) - startOf(1));
    page.word().letter('l', startOf(2), startOf(4) - startOf(2)).letter('o', startOf(4), ink.pairs() - startOf(4));
    ASSERT_EQ(page.correct(), 0);
    EXPECT_EQ(page.texts()[0], gap == 58 ? u"e a lo" : u"e a. lo");
  }
}

std::vector<std::u16string> Texts(const DrawnText& text) {
  EXPECT_EQ(text.page->correct(), 0);
  return text.page->texts();
}

TEST(EuropeanTexts, GetTheirDotsBack) {
  // As the preparation leaves it: the dot is no ink of the line. It begins so far behind the last letter's end.
  const auto textWith = [](int behind, std::u16string_view drawn) {
    DrawnText text(drawn, drawn);
    HcrHmmLineRec& line = text.page->record;
    const int x = GetTraceRect(text.page->points).maxX + behind;
    line.setAside[line.setAsideBefore++] = {static_cast<int16_t>(x), static_cast<int16_t>(x + 3), 94, 97, 0, 0};
    return text.text();
  };
  EXPECT_EQ(textWith(20, u"we go"), u"we go.");
  EXPECT_EQ(textWith(-4, u"we go"), u"we go.");
  EXPECT_EQ(textWith(20, u"we go!"), u"we go!") << "it is the mark's own dot";
  EXPECT_EQ(textWith(-4, u"we go!"), u"we go!") << "also within the word";
}

TEST(EuropeanTexts, OfOneCharacterComeWithLookAlikes) {
  DrawnText letter(u"o", u"o");
  EXPECT_EQ(Texts(letter), (std::vector<std::u16string>{u"o", u"0", u"O"}));

  DrawnText digits(u"o", u"o");
  digits.page->state.rangeFlags = kRangeDigits;
  EXPECT_EQ(Texts(digits), (std::vector<std::u16string>{u"0"}));
}

TEST(EuropeanTexts, OfNumbersAloneAreChosenFirstAndThenCounted) {
  DrawnText text(u"oo", u"So");
  text.add(u"50").add(u"60");
  text.page->state.rangeFlags = kRangeDigits;
  text.page->state.candCount = 1;
  EXPECT_EQ(Texts(text), (std::vector<std::u16string>{u"50"}));
}

// A line has room for 24 letters, a page for 96.
TEST(EuropeanTexts, OfALongLineKeepTheWordsThatFit) {
  DrawnText text(u"it is late in the night and we go home", u"it is late in the night and we go home");
  text.page->state.recogKind = 2;
  EXPECT_EQ(text.text(), u"it is late in the night");
}

TEST(EuropeanTexts, WithoutASpaceGiveWay) {
  DrawnText text(u"we go home", u"we>go home");
  text.add(u"we go home");
  EXPECT_EQ(Texts(text), (std::vector<std::u16string>{u"we go home", u"wego home"}));
}

TEST(EuropeanTexts, KnowWhereTheyWereWritten) {
  DrawnText text(u"it is", u"it is");
  RecognisedPage& page = *text.page;
  HwrCharInfo places[kTextLetters];
  page.state.charInfoOut = places;
  ASSERT_EQ(text.text(), u"it is");
  ASSERT_EQ(page.state.charInfoCount, 5);
  const uint16_t* next = page.ink.data();
  for (int i = 0; i < 5; ++i) {
    ASSERT_EQ(places[i].runCount, i != 2) << i;
    if (i == 2) continue;  // the space
    EXPECT_EQ(places[i].inkRun[0], next) << i;
    next += 2 * places[i].runLength[0];
  }
  EXPECT_EQ(next, page.ink.data() + 2 * (page.ink.pairs() - 1));

  uint16_t box[4], ink[4096], count;
  ASSERT_EQ(HwrGetWordRect(1, &box[0], &box[1], &box[2], &box[3], ink, &count, &page.state), 0);
  EXPECT_EQ(count, places[3].runLength[0] + places[4].runLength[0] + 1);
  EXPECT_EQ(PointsOf(ink)[0], page.points[(places[3].inkRun[0] - page.ink.data()) / 2]);
  EXPECT_EQ(HwrGetWordRect(2, &box[0], &box[1], &box[2], &box[3], ink, &count, &page.state), 1);
}

TEST(EuropeanTexts, HaveLimits) {
  Ink dots;
  for (int i = 0; i < 97; ++i) dots.point(10 * i, 50).up();
  const auto statusOf = [&dots](int letters) {
    RecognisedPage page(dots);
    page.text(-1);
    for (int i = 0; i < letters; ++i) (i % 32 ? page : page.word()).letter('a', 2 * i, 2);
    return page.correct();
  };
  EXPECT_EQ(statusOf(96), 0);
  EXPECT_EQ(statusOf(97), 19);
}

// Whatever the recogniser makes of a page: a text or a refusal, and no read beside the ink.
TEST(EuropeanTexts, OfAnyInkAreSafe) {
  constexpr std::u16string_view kCodes = u"aeiouclLIAEOPpzs.,'-:;!?\"`|/()0125%@…é";
  std::mt19937 random(7);
  const auto any = [&random](int count) { return static_cast<int>(random() % static_cast<uint32_t>(count)); };
  for (int round = 0; round < 300; ++round) {
    const int spread = round % 3 == 0 ? 0xFFFF : 400;
    Ink ink;
    const int strokes = 1 + any(round % 10 == 0 ? 400 : 60);
    for (int i = 0; i < strokes; ++i) {
      for (int points = 1 + any(8); points > 0; --points)
        ink.point((spread == 400 ? 12 * i : 0) + any(spread), any(100));
      ink.up();
    }
    RecognisedPage page(ink, static_cast<uint16_t>(10 + any(7)));
    HwrCharInfo places[kTextLetters];
    if (any(2)) page.state.charInfoOut = places;
    page.state.rangeFlags = static_cast<uint16_t>(any(64));
    for (int texts = 1 + any(3); texts > 0; --texts) {
      page.text(static_cast<float>(-any(70)));
      int letters = 0;
      for (int at = 0; at < ink.pairs() && letters < 98; ++letters) {
        const int count = std::min(any(25), ink.pairs() - at);
        if (letters == 0 || page.sentence().words[page.sentence().wordCount - 1].rowCount == 32 || any(4) == 0)
          page.word();
        page.letter(kCodes[static_cast<size_t>(any(static_cast<int>(kCodes.size())))], at, count);
        at += count;
      }
    }
    if (any(4) == 0) page.result[0].rowCapacity = page.result[0].rowCount;
    for (int i = any(17); i > 0; --i) {
      const auto x = static_cast<int16_t>(any(800)), y = static_cast<int16_t>(any(100));
      page.record.setAside[page.record.setAsideBefore++] = {x, static_cast<int16_t>(x + 4), y, y, 0, 0};
    }
    const int16_t status = page.correct();
    EXPECT_TRUE(status == 0 || status == 1 || status == 19) << round;
  }
}

}  // namespace
