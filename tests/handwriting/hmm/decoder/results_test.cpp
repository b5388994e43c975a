// Letters are laid over the ink.
#include "handwriting/hmm/decoder/results.h"

#include <gtest/gtest.h>

#include <memory>
#include <string>
#include <vector>

namespace {

// '.' is a point, '|' a pen lift.
std::vector<uint16_t> InkOf(const std::string& drawing) {
  std::vector<uint16_t> ink;
  for (char c : drawing) ink.insert(ink.end(), {static_cast<uint16_t>(c == '|' ? 0xFFFF : 10), 0});
  return ink;
}

TEST(DecoderResults, ARunTakesTheLiftBehindIt) {
  const std::vector<uint16_t> ink = InkOf("..|.||...");
  struct {
    int start, count, end;
    uint16_t first, last;
  } const cases[] = {
      {0, 2, 3, 0xFFFF, 0xFFFF},  // the lift is behind the last point
      {0, 3, 5, 2, 2},
      {0, 4, 7, 2, 5},
      {2, 0, 3, 0xFFFF, 0xFFFF},   // no points: only the lift is passed
      {6, 99, 9, 0xFFFF, 0xFFFF},  // more than there are
  };
  for (const auto& c : cases) {
    const HwrInkRun run = GetActualEndPoint(ink.data(), 9, c.start, c.count);
    EXPECT_EQ(run.end, c.end) << c.start;
    EXPECT_EQ(run.firstPenUp, c.first) << c.start;
    EXPECT_EQ(run.lastPenUp, c.last) << c.start;
  }
}

TEST(DecoderResults, ABoundMovesOntoALiftNearby) {
  struct {
    const char* ink;
    int first, second;  // points of the two letters
    int bound;
  } const cases[] = {
      {"....|..........", 5, 9, 5},   // two behind the lift
      {"...|...........", 6, 8, 7},   // three behind: too far
      {"........|......", 6, 8, 9},   // two before it
      {"....|.|........", 5, 8, 7},   // between two lifts at the same distance: the later one
      {"..|............", 3, 11, 4},  // a letter of four pairs gives up less than two
  };
  for (const auto& c : cases) {
    const auto result = std::make_unique<HwrHmmLineResult>();
    const std::vector<uint16_t> ink = InkOf(c.ink);
    SentenceWriter writer(ink.data(), static_cast<int32_t>(ink.size() / 2), result.get(), &result->sentences[0]);
    writer.beginWord(0, 0, 0);
    writer.addLetter(u'a', 0, c.first);
    writer.addLetter(u'b', 0, c.second);
    writer.finish();
    EXPECT_EQ(result->rows[0].runLength[2], c.bound) << c.ink;
    EXPECT_EQ(result->rows[1].runLength[1], c.bound) << c.ink;
    EXPECT_EQ(result->rows[1].run[0], static_cast<uint32_t>(c.bound)) << c.ink;
    EXPECT_EQ(result->rows[0].runLength[0] + result->rows[1].runLength[0], result->rows[1].runLength[2]) << c.ink;
  }
}

TEST(DecoderResults, LongWordsGoOnInTheNextEntry) {
  const auto result = std::make_unique<HwrHmmLineResult>();
  const std::vector<uint16_t> ink = InkOf(std::string(5000, '.'));
  HwrHmmSentence& sentence = result->sentences[0];
  SentenceWriter writer(ink.data(), 5000, result.get(), &sentence);
  writer.beginWord(-5, -2, -1);
  for (int i = 0; i < 40; ++i) writer.addLetter(u'a', 0, 1);
  writer.beginWord(-5, -2, -1);
  writer.addLetter(u'b', 0, 1);
  ASSERT_EQ(sentence.wordCount, 3u);
  EXPECT_EQ(sentence.words[0].rowCount, 32u);
  EXPECT_EQ(sentence.words[1].rowCount, 8u);
  EXPECT_EQ(sentence.words[1].acousticScore, 0);
  EXPECT_EQ(sentence.words[2].acousticScore, -5);
  EXPECT_EQ(sentence.acousticScore, -10);
  // Neither rows nor entries may run over.
  for (int i = 0; i < 4000; ++i) {
    if (i % 3 == 0) writer.beginWord(-1, 0, 0);
    writer.addLetter(u'c', 0, 1);
  }
  writer.finish();
  EXPECT_EQ(sentence.wordCount, 256u);
  EXPECT_EQ(sentence.words[255].rowCount, 3u);
  EXPECT_LE(result->rowCount, kHmmRows);
}

}  // namespace
