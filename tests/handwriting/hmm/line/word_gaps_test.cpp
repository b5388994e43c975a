// Where the words of a line end.
#include "handwriting/hmm/line/word_gaps.h"

#include <gtest/gtest.h>

#include <numeric>
#include <utility>
#include <vector>

#include "tests/support/european_line.h"
#include "tests/support/gap_model.h"
#include "tests/support/plain_letters.h"

namespace {

constexpr uint16_t kEnglish = 10, kItalian = 13, kSpanish = 15;

// Words of so many letters.
Ink Letters(const std::vector<int>& words) {
  PlainWriter writer(20, 200, 40);
  for (int letters : words) writer.arches(letters).space(2);
  return writer.ink();
}
Ink Dashes(int count) {
  Ink ink;
  for (int i = 0; i < count; ++i) ink.line(10 + 10 * i, 100 + i % 3, 12 + 10 * i, 115 + i % 5).up();
  return ink;
}

TEST(WordGaps, PartTheLine) {
  struct Row {
    const char* what;
    uint16_t language;
    Ink ink;
    int words;
  };
  const Row rows[] = {
      {"a mixture of Gaussians", kEnglish, Letters({5, 4, 6}), 3},
      {"a linear classifier", kItalian, Letters({5, 4, 6}), 3},
      {"a short line is one word", kEnglish, Letters({1, 1}), 1},
      {"one word", kEnglish, Letters({9}), 1},
      {"more words than the table holds", kEnglish, Letters(std::vector<int>(36, 1)), 32},
      {"a language without a classifier", 17, Letters({5, 4, 6}), 0},
      {"too many strokes", kEnglish, Dashes(192), 0},
  };
  // The gap in heights of the line; for Italian, whose weights are fixed, the gap against its neighbours.
  const std::vector<uint8_t> byHeight = GapModel().feature(3, 180, 0.1f, 10).bytes();
  const std::vector<uint8_t> byNeighbours = GapModel().feature(13, 0, 0.001f, 0).bytes();
  for (const Row& row : rows) {
    const std::vector<uint8_t>& model = row.language == kItalian ? byNeighbours : byHeight;
    EuropeanLine line(row.ink, row.language);
    ASSERT_EQ(line.prepare(), kLineReady) << row.what;
    HcrHmmLineRec& record = line.record;
    FindWords(row.language, {model.data(), model.size()}, line.points.data(), record.pointCount, &record);
    EXPECT_EQ(record.wordCount, row.words) << row.what;
    if (row.words == 0) continue;
    const int frames = std::accumulate(record.wordFrames, record.wordFrames + record.wordCount, 0);
    const int entries = std::accumulate(record.wordEntries, record.wordEntries + record.wordCount, 0);
    EXPECT_EQ(frames, record.inkPointCount) << row.what;
    EXPECT_EQ(entries, record.overSegEntryCount) << row.what;
  }
}

// Its weights are fixed, and each counts to its last digits.
TEST(WordGaps, OfSpanishEndWordsFromTheirThresholdOn) {
  for (const auto& [size, ends] : {std::pair{46.0237f, false}, {46.0238f, true}}) {
    const std::vector<uint8_t> model = GapModel().feature(16, 0, size, 0).bytes();
    HcrGap gap = {};
    std::fill(std::begin(gap.features), std::end(gap.features), int16_t{kGapLimit});
    gap.features[16] = -1;
    EXPECT_EQ(ScoreGap(kSpanish, {model.data(), model.size()}, gap) > 0, ends) << size;
  }
}

TEST(WordGaps, LowStrokesNearOneLineAreAsFarApartAsTheirEdges) {
  for (const int drop : {9, 10}) {  // of 20, the height of the line
    Ink ink;
    ink.line(10, 100, 12, 119).up().line(40, 110, 48, 110).up().line(60, 110 + drop, 68, 110 + drop).up().end();
    HcrGapLine line;
    ASSERT_TRUE(FindGapStrokes(PointsOf(ink.data()), ink.pairs(), &line));
    GroupGapStrokes(&line);
    ASSERT_EQ(line.groupCount, 3);
    ExtractGmmFeature(PointsOf(ink.data()), {119, 100, 68, 10, 100, 119}, 3, &line);
    const int16_t* features = line.gaps[1].features;
    EXPECT_EQ(features[2] == features[6], drop == 9) << "the distance between the shapes, and between their edges";
  }
}

TEST(WordGaps, ASectionThatIsNoModelIsRefused) {
  const std::vector<uint8_t> whole = GapModel().bytes();
  EXPECT_TRUE(IsGapModel({whole.data(), whole.size()}));
  EXPECT_FALSE(IsGapModel({whole.data(), whole.size() - 1}));
  std::vector<uint8_t> crowded = whole;
  crowded[193] = 2;  // 512 components
  EXPECT_FALSE(IsGapModel({crowded.data(), crowded.size()}));
}

}  // namespace
