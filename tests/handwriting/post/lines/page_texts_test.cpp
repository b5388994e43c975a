// How the texts of the lines make the candidates of a page.
#include <gtest/gtest.h>

#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/text_post.h"
#include "tests/support/post_unit.h"

namespace {

struct Text {
  std::u16string text;
  uint16_t score;
};

class Page : public PostUnit {
 public:
  explicit Page(uint16_t language, const std::vector<std::vector<Text>>& lines) : PostUnit(language) {
    state().candCount = 5;
    state().charInfoOut = nullptr;
    state().resultBuffer = result_;
    state().wordRegionCount = state().placedWordCount = 0;
    std::fill(std::begin(state().pageCounters), std::end(state().pageCounters), uint16_t{0});
    for (const std::vector<Text>& line : lines) {
      HcrSegCandRecord& record = *LineRecordOf(&state(), lineCount_++);
      record = {};
      for (const Text& text : line) {
        *std::copy(text.text.begin(), text.text.end(), record.cand[record.candCount]) = 0xFFFF;
        record.candScore[record.candCount++] = text.score;
      }
    }
  }
  // All candidates, each with a bar behind it.
  std::u16string join() {
    EXPECT_EQ(hcrPostprocForLines(&state(), lineCount_), 0);
    std::u16string all;
    for (const uint16_t* at = result_; *at; ++at) all += *at == 0xFFFF ? u'|' : static_cast<char16_t>(*at);
    return all;
  }

 private:
  int16_t lineCount_ = 0;
  uint16_t result_[974];
};

TEST(PageTexts, DifferInOneLineEach) {
  struct Row {
    const char* what;
    uint16_t language;
    std::vector<std::vector<Text>> lines;
    std::u16string texts;
    std::vector<uint16_t> scores;
  };
  const std::u16string full(24, u'字');
  const Row rows[] = {
      {"a single line", 0, {{{u"大人", 10}, {u"犬人", 30}}}, u"大人|犬人|", {10, 30}},
      {"the next best line changes",
       0,
       {{{u"大", 100}, {u"犬", 140}, {u"太", 300}}, {{u"人", 200}, {u"入", 220}}},
       u"大人|大入|犬人|太人|",
       {150, 160, 170, 250}},
      {"Korean lines are parted by a space", 1, {{{u"가", 1}}, {{u"나", 2}, {u"다", 4}}}, u"가 나|가 다|", {1, 2}},
      {"an empty line counts for nothing but the mean", 0, {{}, {{u"人", 200}}}, u"人|", {100}},
      {"nothing at all", 1, {{}, {}}, u"", {0}},
      {"a page has 96 characters",
       1,
       {{{full, 1}}, {{full, 1}}, {{full, 1}}, {{full, 1}}},
       full + u" " + full + u" " + full + u" " + full.substr(3) + u"|",
       {1}},
  };
  for (const Row& row : rows) {
    Page page(row.language, row.lines);
    EXPECT_EQ(page.join(), row.texts) << row.what;
    EXPECT_TRUE(std::equal(row.scores.begin(), row.scores.end(), page.state().candScores)) << row.what;
  }
}

TEST(PageTexts, KnowWhereTheirCharactersWereWritten) {
  const std::u16string full(24, u'字');
  Page page(1, {{{full, 1}}, {{u"가", 1}}, {{full, 1}}, {{full, 1}}});
  HwrCharInfo characters[4 * kMaxPathSegs] = {};
  page.state().charInfoOut = characters;
  for (uint16_t line = 0; line < 4; ++line) {
    page.state().pageCounters[line] = line == 1 ? 1 : 24;
    for (int i = 0; i < 24; ++i) characters[24 * line + i] = {{}, {}, 1, line};
  }
  page.join();
  ASSERT_EQ(page.state().charInfoCount, 24 + 1 + 24 + 24 + 3);
  EXPECT_EQ(characters[24].runCount, 0);  // a space
  EXPECT_EQ(characters[25].line, 1);
  EXPECT_EQ(characters[27].line, 2);
  EXPECT_EQ(characters[75].line, 3);

  for (uint16_t& count : page.state().pageCounters) count = 24;
  page.join();
  EXPECT_EQ(page.state().charInfoCount, 96);  // as many as the caller has room for
}

// The front end reads a page twice, but finds Latin words only once.
TEST(PageTexts, LatinWordsMoveOnce) {
  Page page(1, {{{u"가ab", 1}}, {{u"ab나", 1}}});
  page.state().wordRegions[0] = {{}, 7, 0, 1, 2};
  page.state().wordRegions[1] = {{}, 7, 1, 0, 2};
  page.state().wordRegionCount = 2;
  for (int reading = 0; reading < 2; ++reading) {
    EXPECT_EQ(page.join(), u"가ab ab나|");
    EXPECT_EQ(page.state().wordRegions[0].start, 1);
    EXPECT_EQ(page.state().wordRegions[1].start, 4);
  }
}

TEST(PageTexts, ALineFollowsTheLastCharacterOfTheOneBefore) {
  for (const auto& [text, last] : {std::pair{u"大人", u'人'}, {u"", u'\uFEFF'}}) {
    Page page(0, {{{text, 1}}, {}});
    page.state().contextChar = u'上';
    page.state().lineIndex = 0;
    hcrPostGetLastCharOfLastLine(&page.state());
    EXPECT_EQ(page.state().lineContextChar, u'上');
    page.state().lineIndex = 1;
    hcrPostGetLastCharOfLastLine(&page.state());
    EXPECT_EQ(page.state().lineContextChar, last);
  }
}

TEST(PageTexts, ALineMayBeKnownBeforehand) {
  Page page(0, {{}, {{u"人", 200}}});
  HwrCharInfo characters[4 * kMaxPathSegs] = {};
  page.state().charInfoOut = characters;
  page.state().charInfoCount = 0;
  page.character(Ink().point(10, 10).point(90, 10).up(), u"一");
  hcrPostprocSpecifiedResult(page.input(), u'—');
  EXPECT_EQ(page.join(), u"—人|");
  EXPECT_EQ(characters[0].runLength[0], 3);
  hcrPostprocSpecifiedResult(page.input(), 0xFFFF);
  EXPECT_EQ(page.join(), u"人|");
}

}  // namespace
