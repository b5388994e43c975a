// What is answered before any recogniser runs: gestures, dots, stray strokes.
#include <gtest/gtest.h>

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "handwriting/front/preparation/ink_cleanup.h"
#include "tests/support/hwr_image.h"
#include "tests/support/ink_builder.h"

namespace {

// The units of a result, without the closing 0; none when the ink is left to the recognisers.
std::u16string Result(const uint16_t* units) {
  std::u16string result;
  for (; *units; ++units) result += static_cast<char16_t>(*units);
  return result;
}

class Screens : public testing::Test {
 protected:
  void open(uint16_t language, uint16_t range, uint16_t refSize = 100) {
    ASSERT_EQ(engine_.load(HwrImage(language).bytes()), kHwrOk);
    ASSERT_EQ(HwrSetRange(range, engine_.block()), kHwrOk);
    ASSERT_EQ(HwrSetRect(1000, 1000, refSize, engine_.block()), kHwrOk);
  }
  int16_t text(const Ink& sent) {
    Ink ink = sent.taken();
    return HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 0, engine_.block(), result_, 10, nullptr,
                        nullptr, nullptr, 0);
  }

  HwrEngine engine_{1965328};
  uint16_t result_[1024] = {};
};

TEST_F(Screens, Gestures) {
  struct Row {
    const char* what;
    Ink ink;
    uint16_t language, range;
    std::u16string result;
  };
  const Ink line = Ink().line(100, 300, 500, 300, 5).up().end();
  const Ink shortLine = Ink().line(100, 300, 190, 300, 4).up().end();
  const Ink back = Ink().line(500, 300, 100, 300, 5).up().end();
  const Ink enter = Ink().line(500, 100, 500, 220, 5).line(500, 220, 250, 220, 5).up().end();
  const Ink caret = Ink().line(100, 400, 260, 240, 5).line(260, 240, 420, 400, 5).up().end();
  const Ink tab = Ink().line(100, 400, 100, 230, 5).line(100, 230, 340, 230, 5).up().end();
  const Ink hooked =
      Ink().line(108, 406, 100, 400, 3).line(100, 400, 100, 240, 5).line(100, 240, 300, 240, 5).up().end();
  const Ink upward = Ink().line(300, 500, 300, 100, 5).up().end();
  const Ink two = Ink().line(500, 300, 100, 300, 5).up().line(500, 400, 100, 400, 5).up().end();
  Ink rest;  // where the finger lands, as a quick screen sends it
  for (int i = 0; i < 12; ++i) rest.point(500 + i % 3, 100 + i / 2 % 3);
  const std::u16string space{0x20, 0xFFFF}, none;
  const Row rows[] = {
      {"a line means a space", line, 17, 0x20, space},
      {"but is a Chinese character", line, 0, 0x80, none},
      {"a short line means nothing", shortLine, 17, 0x20, none},
      {"a line back", back, 0, 0x80, {0x08, 0xFFFF}},
      {"a line back in two strokes", two, 0, 0x80, none},
      {"a line back without gestures", back, 0, 0x20, none},
      {"down and left", enter, 1, 0x20, {0x0D, 0xFFFF}},
      {"the same behind a rest", Ink(rest).add(enter), 1, 0x20, {0x0D, 0xFFFF}},
      {"and behind a hook", Ink().line(504, 107, 500, 101, 4).add(enter), 1, 0x20, {0x0D, 0xFFFF}},
      {"a roof", caret, 1, 0x20, space},
      {"up and right", tab, 1, 0x20, {0x09, 0xFFFF}},
      {"the same behind a wide hook", hooked, 1, 0x20, {0x09, 0xFFFF}},
      {"up", upward, 1, 0x20, {0x02, 0xFFFF}},
      {"up over the edge", Ink().line(300, 300, 300, -100, 5).up().end(), 17, 0x20, {0x02, 0xFFFF}},
      {"a slash over the edge", Ink().line(-32, 200, 88, 80, 17).up().end(), 17, 0x20, none},
      {"a dot that slips up", Ink().point(300, 300).point(300, 297).up().end(), 1, 0x20, {0x02, 0xFFFF}},
      {"a dot that slips down", Ink().point(300, 300).point(300, 303).up().end(), 1, 0x20, none},
  };
  for (const Row& row : rows) {
    open(row.language, row.range);
    const int16_t status = text(row.ink);
    EXPECT_EQ(Result(result_), row.result) << row.what;
    // Other ink goes on to a recogniser, which has no model here.
    EXPECT_TRUE(status == kHwrOk || row.result.empty()) << row.what;
  }
}

TEST_F(Screens, AStrokeOfAnyLengthIsNoDanger) {
  open(1, 0x20);
  Ink zigzag;
  for (int i = 0; i < 4094; ++i) zigzag.point(i % 2 * 60000, 3 * i);
  zigzag.up().end();
  text(zigzag);
  Ink steps;
  for (int i = 0; i < 4094; ++i) steps.point(2 * i, 300);
  steps.up().end();
  text(steps);
  EXPECT_EQ(Result(result_), (std::u16string{0x20, 0xFFFF}));
}

TEST_F(Screens, Dots) {
  struct Row {
    const char* what;
    Ink ink;
    uint16_t language, range;
    std::vector<uint16_t> result;
  };
  const Ink tap = Ink().point(300, 300).up().end();
  const Ink smear = Ink().point(300, 300).point(303, 301).up().end();
  const Ink openSmear = Ink().point(300, 300).point(303, 301).end();
  const Ink colon = Ink().point(300, 300).up().point(302, 400).up().end();
  const Ink thickColon = Ink().point(300, 300).point(301, 300).point(302, 300).up().point(302, 400).up().end();
  // A quick screen sends many points while the finger rests.
  Ink rest;
  for (int i = 0; i < 20; ++i) rest.point(300 + i % 2, 300 + i / 7 % 2);
  rest.up();
  const Ink restingTap = Ink(rest).end();
  const Ink restingColon = Ink(rest).add(rest.moved(2, 100)).end();
  // Beside larger ones, the first would be a stray.
  const Ink wideDots =
      Ink().point(300, 305).up().line(360, 300, 368, 306, 3).up().line(425, 300, 420, 304, 3).up().end();
  const Ink fourDots =
      Ink().point(50, 300).up().point(90, 304).point(93, 303).up().point(140, 300).up().point(190, 301).up().end();
  const Ink tinyLetters = Ink().line(300, 300, 301, 307, 3).up().line(306, 300, 306, 307, 3).up().end();
  const Ink dots = Ink().point(300, 300).up().point(330, 302).up().point(360, 300).up().end();
  const std::vector<uint16_t> emptyCandidate = {0, 0xFFFF, 0};
  const Row rows[] = {
      {"a tap is a full stop", tap, 0, 0x08, {'.', 0xFFFF, 0}},
      {"or nothing", tap, 0, 0, emptyCandidate},
      {"a tap that rests", restingTap, 0, 0x08, {'.', 0xFFFF, 0}},
      {"a smeared tap", smear, 0, 0, emptyCandidate},
      {"whose stroke nobody ended", openSmear, 0, 0, emptyCandidate},
      {"two dots", colon, 17, 0x08, {':', 0xFFFF, 0}},
      {"two dots that rest", restingColon, 0, 0x08, {':', 0xFFFF, 0}},
      {"two dots without symbols", colon, 17, 0, emptyCandidate},
      {"two dots that slipped", thickColon, 17, 0x08, {':', 0xFFFF, 0}},
      {"three dots", dots, 0, 0x10, {0x2026, 0xFFFF, 0}},
      {"three dots without symbols", dots, 0, 0, emptyCandidate},
      {"three dots in Europe", dots, 17, 0x10, {0x2026, 0xFFFF, 0}},
      {"which slipped", wideDots, 17, 0x10, {0x2026, 0xFFFF, 0}},
      {"four dots", fourDots, 17, 0x08, {'.', '.', '.', '.', 0xFFFF, 0}},
      {"tiny letters", tinyLetters, 17, 0x08, {0}},
  };
  for (const Row& row : rows) {
    open(row.language, row.range);
    text(row.ink);
    EXPECT_EQ(std::vector<uint16_t>(result_, result_ + row.result.size()), row.result) << row.what;
  }
}

TEST_F(Screens, ADotTellsWhereItWasWritten) {
  open(0, 0x08);
  Ink ink = Ink().point(300, 300).up().end();
  HwrCharInfo info[2];
  uint16_t count = 9;
  ASSERT_EQ(HwrRecogText(ink.data(), 3, 0, engine_.block(), result_, 10, info, &count, nullptr, 0), kHwrOk);
  EXPECT_EQ(count, 1);
  EXPECT_EQ(info[0].inkRun[0], ink.data());
  EXPECT_EQ(info[0].runLength[0], 3);
}

// The host may close a stroke with any y.
TEST_F(Screens, AnyPenUpPairEndsAStroke) {
  open(0, 0x80);
  text(Ink().line(500, 300, 100, 300, 5).point(0xFFFF, 5).end());
  EXPECT_EQ(Result(result_), (std::u16string{0x08, 0xFFFF}));
}

TEST_F(Screens, TheArgumentsInTheirOrder) {
  open(0, 0);
  Ink longest, tooLong;
  for (int i = 0; i < 4094; ++i) longest.point(i, i % 500);
  tooLong = longest;
  longest.up().end();
  tooLong.point(1, 1).up().end();
  Ink twoPairs = Ink().up().end(), open3 = Ink().point(1, 1).up().up();
  const auto character = [&](Ink& ink, uint16_t* result, uint16_t count) {
    return HwrRecogChar(ink.data(), static_cast<uint16_t>(ink.pairs()), engine_.block(), result, count, nullptr, 0);
  };
  EXPECT_EQ(character(longest, result_, 10), kHwrOk);
  EXPECT_EQ(character(tooLong, result_, 10), kHwrTooManyPoints);
  EXPECT_EQ(text(tooLong), kHwrTooManyPoints);
  EXPECT_EQ(character(twoPairs, result_, 10), kHwrInkNotEnded);
  EXPECT_EQ(character(open3, result_, 10), kHwrInkNotEnded);
  EXPECT_EQ(character(longest, nullptr, 0), kHwrNull);
  EXPECT_EQ(character(longest, result_, 0), kHwrNoCandidates);
  EXPECT_EQ(HwrRecogChar(nullptr, 9, engine_.block(), result_, 10, nullptr, 0), kHwrNull);
  EXPECT_EQ(HwrRecogChar(nullptr, 9, nullptr, result_, 10, nullptr, 0), kHwrNull);
  HwrReleaseDB(engine_.block());
  EXPECT_EQ(character(longest, result_, 10), kHwrUnsupported);
}

// Two tall strokes, and something small before, between or behind them. Ink may begin left of the area and above it.
TEST(InkCleanup, DropsStrayStrokesAtTheEdges) {
  struct Row {
    const char* what;
    std::function<void(Ink&)> before, between, behind;
    int dropped;
  };
  const auto nothing = [](Ink&) {};
  const auto dot = [](int x, int y) { return [x, y](Ink& ink) { ink.point(x, y).up(); }; };
  const Row rows[] = {
      {"nothing small", nothing, nothing, nothing, 0},
      {"a speck far left, high up", dot(10, 10), nothing, nothing, 1},
      {"a speck at the body's side", dot(980, 500), nothing, nothing, 0},
      {"a speck behind the body", nothing, nothing, dot(1130, 560), 0},
      {"a speck far behind", nothing, nothing, dot(2000, 500), 1},
      {"a speck inside, with clean edges", nothing, dot(1050, 1500), nothing, 0},
      {"all three", dot(10, 10), dot(1050, 1500), dot(2000, 500), 3},
  };
  for (const Row& row : rows) {
    for (const auto& [left, up] : {std::pair{0, 0}, {0, 450}, {1070, 0}}) {
      Ink ink;
      row.before(ink);
      const int begin = ink.pairs();
      ink.line(1000, 400, 1000, 600).up();
      row.between(ink);
      ink.line(1100, 400, 1100, 600).up();
      row.behind(ink);
      const Ink clean = Ink().line(1000, 400, 1000, 600).up().line(1100, 400, 1100, 600).up();

      InkShift shift;
      Ink moved = ink.moved(-left, -up).end().taken(0, &shift);
      uint16_t count = static_cast<uint16_t>(moved.pairs()), skipped = 0;
      EXPECT_EQ(RemoveNPoint(moved.data(), &count, &skipped, 150, 0), row.dropped)
          << row.what << ", moved by " << left << ' ' << up;
      if (row.dropped == 0) continue;
      EXPECT_EQ(skipped, 2 * begin) << row.what;
      const std::vector<uint16_t> rest(moved.data() + skipped, moved.data() + skipped + 2 * count);
      EXPECT_EQ(rest, clean.moved(shift.x - left, shift.y - up).end().words()) << row.what;
    }
  }
}

}  // namespace
