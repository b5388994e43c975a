/*
 * Draws finger paths on a test keyboard and checks which keys the engine records for them. A path
 * goes through the keyboard info into the word buffer, where a trace leaves symbols for the keys
 * on its way and marks those where the finger turned or ended; the tests read the buffer back.
 * Symbols gather there from one path to the next, so a test clears the buffer before a path that
 * is to stand alone. Another layout or size has to be set before the path is drawn.
 */
#include "engine/core/traces/trace_input.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>

#include "engine/core/input/key_input.h"
#include "tests/support/keyboard_host.h"
#include "tests/support/phone_keyboard.h"

namespace {

class TraceInput : public testing::Test {
 protected:
  TraceInput() : host(1801, LoadPhoneKeys), kdb(host.kdb.get()), in(host.buffer.get()) {}

  RN5Status draw(const Finger::Path& path) { return DrawOn(kdb, path); }
  // The letters of the symbols that the finger turned or ended on.
  std::string keyPoints() const {
    // Symbols with keyPoint 0 were merely passed and are left out. Of the others the first
    // alternative counts, cut to a char, so this works for keys whose lower-case symbol is ASCII.
    std::string letters;
    for (uint32_t i = 0; i < in->count; ++i) {
      if (in->symbols[i].keyPoint != 0) letters += static_cast<char>(in->symbols[i].alternatives[0].lower[0]);
    }
    return letters;
  }

  // Members are initialised in the order of their declaration, so host has to stay in front: the
  // two pointers below are taken from it and are valid as long as it lives.
  KeyboardHost host;
  RN5KDBInfo* kdb;
  RN5WordSymbInfo* in;
};

// Along a row the centres of the keys are 108 apart: q is at 54, w at 162, y at 54 + 5 * 108 = 594
// and o at 54 + 8 * 108 = 918.
constexpr int kTop = 82, kMiddle = 247, kBottom = 412;  // of the rows of letters

TEST_F(TraceInput, EndsAndTurnsOfAPathAreLetters) {
  const struct {
    const char* name;
    Finger::Path path;
    const char* letters;
    bool crosses;  // other keys
  } kCases[] = {
      {"straight", {{54, kTop}, {400, kTop}, {918, kTop}}, "qo", true},
      {"to the next key", {{54, kTop}, {162, kTop}}, "qw", false},
      {"right angle", {{54, kTop}, {500, kTop}, {918, kTop}, {918, kBottom}}, "qom", true},
      {"there and back", {{54, kTop}, {500, kTop}, {918, kTop}, {500, kTop}, {162, kTop}}, "qow", true},
      {"from above the screen", {{54, -40}, {54, kTop}, {500, kTop}}, "qt", true},
      {"from the space bar below a letter", {{756, 540}, {594, kTop}}, "ny", true},
      {"to the place above a letter", {{756, kBottom}, {594, -40}}, "ny", true},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.name);
    RN5ClearAllSymbs(in);
    ASSERT_EQ(draw(test.path), kRn5Ok);
    EXPECT_EQ(keyPoints(), test.letters);
    // Keys passed on the way are symbols too, so the buffer holds more symbols than key points,
    // except between neighbours such as q and w.
    EXPECT_EQ(in->count > keyPoints().size(), test.crosses);
    EXPECT_NE(in->symbols[0].traceLength, 0u);
  }
}

// Puts a row of digits on the top fifth of the keyboard and squeezes the letters into the four
// fifths below it. It has the signature of a layout loader, so that RN5KDB_Init can call it.
RN5Status LoadKeysBelowDigits(RN5KDBInfo* kdb, uint32_t number, uint16_t) {
  constexpr uint16_t kRow = kDrawnHeight / 5, kWidth = kDrawnWidth / 10;
  std::vector<DrawnKey> keys = PhoneKeys();
  for (DrawnKey& key : keys) {
    key.top = static_cast<uint16_t>(kRow + key.top * 4 / 5);
    // Uses the top that was just moved, so this line has to come second. Edges are inclusive,
    // hence the - 1: without it neighbouring rows would share a line.
    key.bottom = static_cast<uint16_t>(key.top + kRow - 1);
  }
  for (uint16_t i = 0; i < 10; ++i) {
    const uint16_t left = static_cast<uint16_t>(i * kWidth), right = static_cast<uint16_t>(left + kWidth - 1);
    keys.push_back({left, 0, right, kRow - 1, static_cast<char>('0' + i), 2});
  }
  return LoadDrawnKeys(kdb, number, keys);
}

TEST_F(TraceInput, WordsAreDrawnWithoutTheDigitsAboveTheirLetters) {
  ASSERT_EQ(RN5KDB_Init(kdb, in, 1801, 0, 0, 0, LoadKeysBelowDigits, nullptr, nullptr), kRn5Ok);
  // The letters of the top row now lie around y = 198 and the digits around 66. The first two
  // paths touch digits but end among the letters, and no digit may become a key point. The last
  // one stays on the digits and has to give them.
  const struct {
    const char* name;
    Finger::Path path;
    const char* keyPoints;
  } kCases[] = {
      {"in a bow over them", {{594, 198}, {700, 100}, {756, 80}, {812, 100}, {918, 198}}, "yo"},
      {"from the lower edge of one", {{594, 110}, {918, 198}}, "yo"},
      {"from digit to digit", {{54, 66}, {162, 66}}, "01"},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.name);
    RN5ClearAllSymbs(in);
    ASSERT_EQ(draw(test.path), kRn5Ok);
    EXPECT_EQ(keyPoints(), test.keyPoints);
  }
  RN5ClearAllSymbs(in);
  ASSERT_EQ(draw({{54, 66}, {60, 70}}), kRn5Ok);  // a tap
  EXPECT_EQ(in->symbols[0].alternatives[0].lower[0], '0');
}

// A finger slips along its way, but only once it is on it.
TEST_F(TraceInput, WhereAWayBeginsTheKeysBesideItMayBeMeant) {
  // The way leads from the n up to the u. At its start both neighbours of the n are alternatives;
  // at its end the y beside the u is not.
  ASSERT_EQ(draw({{730, kBottom}, {730, kTop}}), kRn5Ok);
  const auto isMeant = [this](uint32_t symbol, char letter) {
    const RN5SymbAlt* const first = in->symbols[symbol].alternatives;
    return std::any_of(first, first + in->symbols[symbol].alternativeCount,
                       [letter](const RN5SymbAlt& key) { return key.lower[0] == letter; });
  };
  EXPECT_TRUE(isMeant(0, 'b'));
  EXPECT_TRUE(isMeant(0, 'm'));
  EXPECT_FALSE(isMeant(in->count - 1u, 'y'));
}

// Ten times the points take ten times as long, not a hundred times.
TEST_F(TraceInput, AWayMayHaveManyPoints) {
  constexpr int kPoints = 500000;
  Finger::Path path;
  // 500000 / 865 is 578, so 578 points in a row share each x, and x climbs from 54 to 54 + 499999
  // / 578 = 919, which is still on the o.
  for (int i = 0; i < kPoints; ++i) path.emplace_back(54 + i / (kPoints / 865), kTop);
  ASSERT_EQ(draw(path), kRn5Ok);
  EXPECT_EQ(keyPoints(), "qo");
}

// Its last letter counts as any other.
TEST_F(TraceInput, AWayMayWindAllTheTime) {
  constexpr int kScale = 3;
  ASSERT_EQ(RN5KDB_SetKeyboardSize(kdb, kScale * kDrawnWidth, kScale * kDrawnHeight), kRn5Ok);
  Finger::Path path;
  // The angle runs to 40 radians, a good six rounds of an ellipse over the letters. The point
  // added behind the loop leads away to the q. Just the last letter is compared; which turns of
  // the rounds are recorded is left open.
  for (int i = 0; i <= 400; ++i) {
    const double angle = i * 0.1;
    path.emplace_back(kScale * (500 + static_cast<int>(400 * std::sin(angle))),
                      kScale * (kMiddle + static_cast<int>(160 * std::cos(angle))));
  }
  path.emplace_back(kScale * 54, kScale * kTop);
  ASSERT_EQ(draw(path), kRn5Ok);
  EXPECT_EQ(keyPoints().back(), 'q');
}

// Where a large screen reports often, its noise is no turn, however fast the finger is.
TEST_F(TraceInput, ALargeScreenMayBeInexact) {
  constexpr int kScale = 3;
  ASSERT_EQ(RN5KDB_SetKeyboardSize(kdb, kScale * kDrawnWidth, kScale * kDrawnHeight), kRn5Ok);
  std::minstd_rand random;
  // The noise of -1, 0 or 1 is added after scaling, so it is in units of the large screen, where
  // reports are 2 * 3 = 6 apart. The generator has its default seed and gives the same numbers in
  // each run.
  const auto inexact = [&random](int value) { return kScale * value + static_cast<int>(random() % 3) - 1; };
  Finger::Path path;
  for (int x = 54; x < 918; x += 2) path.emplace_back(inexact(x), inexact(kTop));
  for (int y = kTop; y < kBottom; y += 2) path.emplace_back(inexact(918), inexact(y));
  ASSERT_EQ(draw(path), kRn5Ok);
  EXPECT_EQ(keyPoints(), "qom");
}

// Much of the way from one key to the next, but on the key.
TEST_F(TraceInput, AFingerThatSlidesOnItsKeyTaps) {
  // The finger moves 80 to the right, of the 108 between two keys, and is still on the q. The
  // second path is the same one moved 50 to the right: it ends at 145, on the w, and becomes a
  // trace.
  ASSERT_EQ(draw({{15, kTop - 30}, {50, kTop - 10}, {95, kTop + 10}}), kRn5Ok);
  ASSERT_EQ(in->count, 1);
  // Traces are numbered from 1; 0 marks a tap.
  EXPECT_EQ(in->symbols[0].trace, 0);
  EXPECT_EQ(in->symbols[0].alternatives[0].lower[0], 'q');
  RN5ClearAllSymbs(in);
  ASSERT_EQ(draw({{65, kTop - 30}, {100, kTop - 10}, {145, kTop + 10}}), kRn5Ok);
  EXPECT_EQ(keyPoints(), "qw") << "it left the key";
}

TEST_F(TraceInput, AFingerThatHardlyMovesTaps) {
  ASSERT_EQ(draw({{54, kTop}, {60, kTop + 5}, {58, kTop}}), kRn5Ok);
  ASSERT_EQ(in->count, 1);
  EXPECT_EQ(in->symbols[0].trace, 0);
  EXPECT_EQ(in->trace.count, 0);
  // Neither a path without points nor one that meets no key adds a symbol: the count below is
  // still that of the tap. Only the second is reported as a failure.
  EXPECT_EQ(draw({}), kRn5Ok);
  EXPECT_EQ(draw({{-900, -900}, {-800, -100}, {-700, -900}}), kRn5NoKey);
  EXPECT_EQ(in->count, 1);
}

RN5Status LoadNarrowKeys(RN5KDBInfo* kdb, uint32_t number, uint16_t) {
  std::vector<DrawnKey> keys = PhoneKeys();
  // Just the widths shrink. The centre of the q moves from 54 to 18 and that of the w from 162 to
  // 54, so 30 to the right is enough to change keys, while 50 down stays on the q.
  for (DrawnKey& key : keys) {
    key.left /= 3;
    key.right /= 3;
  }
  return LoadDrawnKeys(kdb, number, keys);
}

TEST_F(TraceInput, BetweenNarrowKeysAShortWayIsAWord) {
  ASSERT_EQ(RN5KDB_Init(kdb, in, 1801, 0, 0, 0, LoadNarrowKeys, nullptr, nullptr), kRn5Ok);
  ASSERT_EQ(draw({{18, kTop}, {48, kTop}}), kRn5Ok);
  EXPECT_EQ(keyPoints(), "qw");
  RN5ClearAllSymbs(in);
  ASSERT_EQ(draw({{18, kTop}, {18, kTop + 50}}), kRn5Ok);  // as long, but along the key
  EXPECT_EQ(in->symbols[0].trace, 0);
}

TEST_F(TraceInput, EachTraceKeepsItsOwnPoints) {
  draw({{54, kTop}, {918, kTop}});
  const uint16_t ofFirst = in->trace.count;
  draw({{54, kMiddle}, {500, kBottom}, {918, kTop}});
  EXPECT_EQ(in->symbols[in->count - 1].trace, 2);
  EXPECT_GT(in->trace.count, ofFirst);
  RN5ClearOneSymb(in);  // takes the second trace whole
  EXPECT_EQ(in->symbols[in->count - 1].trace, 1);
  // Takes the number 2 again, and its two points follow directly on those of the first trace:
  // clearing gave back both the number and the room.
  draw({{54, kTop}, {162, kTop}});
  EXPECT_EQ(in->symbols[in->count - 1].trace, 2);
  EXPECT_EQ(in->trace.count, ofFirst + 2);
}

TEST_F(TraceInput, TellsWhereTheLastTraceTurned) {
  draw({{54, kTop}, {500, kTop}, {918, kTop}, {918, kBottom}});
  RN5KDBScreenPoint points[kMaxInputSymbols];
  uint32_t count = 0;
  // The room has to be that of a full buffer: 63 is refused although three points would fit.
  EXPECT_EQ(_RN5KDB_GetLastTrace(kdb, points, 63, &count), kRn5OutOfRange);
  ASSERT_EQ(_RN5KDB_GetLastTrace(kdb, points, kMaxInputSymbols, &count), kRn5Ok);
  // Start, corner and end. The path's point at 500 lies on a straight line and is no turn.
  ASSERT_EQ(count, 3u);
  EXPECT_NEAR(points[1].x, 918, 2);
  EXPECT_NEAR(points[2].y, kBottom, 2);

  RN5KDBTraceRecord records[kMaxTracePoints];
  EXPECT_EQ(_RN5KDB_GetLastTraceDbg(kdb, records, kMaxTracePoints - 1, &count), kRn5OutOfRange);
  ASSERT_EQ(_RN5KDB_GetLastTraceDbg(kdb, records, kMaxTracePoints, &count), kRn5Ok);
  EXPECT_EQ(records[0].isKeyPoint, 1);
}

TEST_F(TraceInput, AWordIsFinishedUnlessAMarkSaysOtherwise) {
  // Pairs of x and y, so the 2 passed below counts points, not numbers.
  const uint32_t points[] = {54, kTop, 918, kTop};
  uint8_t accept = 1;
  EXPECT_EQ(RN5KDB_ShouldAutoAcceptBeforeTrace(kdb, points, 2, &accept), 0);  // there is none
  for (const auto& [before, finished] : {std::pair('a', 1), std::pair('-', 0), std::pair('@', 0)}) {
    RN5ClearAllSymbs(in);
    RN5AddExplicitSymb(in, static_cast<uint16_t>(before), 0, kShiftNone, kAcceptDefault);
    EXPECT_EQ(RN5KDB_ShouldAutoAcceptBeforeTrace(kdb, points, 2, &accept), finished) << before;
  }
}

TEST_F(TraceInput, KeypadsCycleLettersAgainBehindATrace) {
  RN5KDB_SetMultiTapMode(kdb, 0, 0);
  ASSERT_EQ(draw({{54, kTop}, {918, kTop}}), kRn5Ok);
  // The mode has to be on after the trace as it was before, while the traced symbol keeps more
  // than one alternative.
  EXPECT_TRUE(kdb->mode & kModeMultitap);
  EXPECT_GT(in->symbols[1].alternativeCount, 1);
}

}  // namespace
