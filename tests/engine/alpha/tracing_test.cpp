// Words that are drawn instead of typed.
#include <gtest/gtest.h>

#include <cmath>

#include "engine/alpha/choice/word_history.h"
#include "tests/support/ldb_builder.h"
#include "tests/support/tracing.h"

namespace {

TEST(Tracing, TheWordThatWasDrawnComesFirst) {
  EnglishTracer tracer(
      Ldb().words({"the", "that", "to", "too", "this", "hello", "help", "hero", "don't", "down"}).bytes());
  Finger finger(PhoneKeys(), 0.15, 3);
  for (const char* word : {"hello", "help", "this", "that", "don't", "down", "to"}) {
    ASSERT_EQ(tracer.draw(finger.draw(word)), kRn5Ok) << word;
    EXPECT_EQ(tracer.at(0), word);
  }
  EXPECT_NE(tracer.find("too"), -1);
}

// Nobody draws a letter twice that a word ends in.
TEST(Tracing, ADoubleLetterAtTheEndIsNoCompletion) {
  EnglishTracer tracer(Ldb().words({"all", "see", "al", "se"}).bytes());
  Finger finger(PhoneKeys(), 0.1, 1);
  for (const char* word : {"all", "see"}) {
    ASSERT_EQ(tracer.draw(finger.draw(word)), kRn5Ok) << word;
    EXPECT_EQ(tracer.at(0), word);
  }
}

// "hakk" takes "aa".
TEST(Tracing, AStemAndItsEndingMayHaveDoubleLetters) {
  EnglishTracer tracer(Ldb().words({"hakk", "haka"}).endings({u"aa"}, {{0x11}, {0x01}}, {{0x11}}).bytes());
  ASSERT_EQ(tracer.draw(Finger(PhoneKeys(), 0.1, 1).draw("hakkaa")), kRn5Ok);
  EXPECT_GE(tracer.find("hakkaa"), 0);
}

// The finger crosses more keys between the letters of "lainen" than a word may have slips.
TEST(Tracing, AnEndingMayLeadAcrossTheKeyboard) {
  EnglishTracer tracer(Ldb().words({"sel", "sal"}).endings({u"nenial"}, {{0x11}, {0x01}}, {{0x11}}).bytes());
  ASSERT_EQ(tracer.draw(Finger(PhoneKeys(), 0.1, 1).draw("sellainen")), kRn5Ok);
  EXPECT_EQ(tracer.find("sellainen"), 0);
}

// A small circle over a key asks for its letter twice.
TEST(Tracing, ACircleDoublesALetter) {
  EnglishTracer tracer(Ldb().words({"to", "too", "tip", "top"}).bytes());
  const Finger::Path path = Finger(PhoneKeys(), 0, 1).draw("to");
  ASSERT_EQ(tracer.draw(path), kRn5Ok);
  EXPECT_EQ(tracer.at(0), "to");
  const auto [x, y] = path.back();
  for (int end : {24, 20}) {  // closed, and not quite
    Finger::Path circled = path;
    for (int i = 1; i <= end; ++i) {
      const double angle = i * 6.2831853 / 24;
      circled.emplace_back(x + static_cast<int>(40 * std::sin(angle)), y + 40 - static_cast<int>(40 * std::cos(angle)));
    }
    ASSERT_EQ(tracer.draw(circled), kRn5Ok);
    EXPECT_EQ(tracer.at(0), "too") << end;
  }
}

// On a large screen it has many, for the size of a key.
TEST(Tracing, ACircleOfManyPointsStaysOne) {
  constexpr int kLarger = 3;
  EnglishTracer tracer(Ldb().words({"to", "too", "tip", "top"}).bytes());
  ASSERT_EQ(RN5KDB_SetKeyboardSize(tracer.kdb(), kLarger * kDrawnWidth, kLarger * kDrawnHeight), kRn5Ok);
  for (const int points : {30, 60, 200}) {
    Finger::Path path = Finger(PhoneKeys(), 0, 1).draw("to");
    for (auto& [x, y] : path) x *= kLarger, y *= kLarger;
    const auto [x, y] = path.back();
    for (int i = 1; i <= points; ++i) {
      const double angle = i * 6.2831853 / points;
      path.emplace_back(x + static_cast<int>(140 * std::sin(angle)), y + 140 - static_cast<int>(140 * std::cos(angle)));
    }
    ASSERT_EQ(tracer.draw(path), kRn5Ok);
    EXPECT_EQ(tracer.at(0), "too") << points;
  }
}

// As in landscape.
std::vector<DrawnKey> FlatKeys() {
  std::vector<DrawnKey> keys = PhoneKeys();
  for (DrawnKey& key : keys) {
    key.top = static_cast<uint16_t>(key.top * 2 / 5);
    key.bottom = static_cast<uint16_t>(key.bottom * 2 / 5);
  }
  return keys;
}
RN5Status LoadFlatKeys(RN5KDBInfo* kdb, uint32_t number, uint16_t) { return LoadDrawnKeys(kdb, number, FlatKeys()); }

TEST(Tracing, ATurnALittleAboveTheKeysMeansALetter) {
  EnglishTracer tracer(Ldb().words({"he", "her", "hr"}).bytes());
  ASSERT_EQ(tracer.draw({{648, 247}, {270, -50}, {378, 82}}), kRn5Ok);
  EXPECT_EQ(tracer.at(0), "her");
  // Nobody aims better because keys are flat.
  ASSERT_EQ(RN5KDB_Init(tracer.kdb(), &tracer.info(), 1801, 0, 0, 0, LoadFlatKeys, nullptr, nullptr), kRn5Ok);
  ASSERT_EQ(tracer.draw({{648, 99}, {270, -25}, {378, 33}}), kRn5Ok);
  EXPECT_EQ(tracer.at(0), "her");
}

// On flat keys they lead through other rows.
TEST(Tracing, AThumbDrawsArcs) {
  EnglishTracer tracer(
      Ldb()
          .words({"the", "three", "out", "it", "wasn't", "want", "guys", "good", "death", "day", "carol", "call"})
          .bytes());
  ASSERT_EQ(RN5KDB_Init(tracer.kdb(), &tracer.info(), 1801, 0, 0, 0, LoadFlatKeys, nullptr, nullptr), kRn5Ok);
  for (const double rise : {0.0, 0.1, -0.1}) {
    Finger finger(FlatKeys(), 0, 1, 0.25, rise);
    for (const char* word : {"the", "it", "want", "good", "day", "call"}) {
      ASSERT_EQ(tracer.draw(finger.draw(word)), kRn5Ok) << word;
      EXPECT_EQ(tracer.at(0), word) << rise;
    }
  }
}

// A corner is hardly more than an arc there, but its key was meant.
TEST(Tracing, AFlatCornerIsNoArc) {
  EnglishTracer tracer(Ldb().words({"is", "it's"}).bytes());
  ASSERT_EQ(RN5KDB_Init(tracer.kdb(), &tracer.info(), 1801, 0, 0, 0, LoadFlatKeys, nullptr, nullptr), kRn5Ok);
  Finger finger(FlatKeys(), 0.1, 1);
  for (int time = 0; time < 8; ++time) {
    for (const char* word : {"it's", "is"}) {
      ASSERT_EQ(tracer.draw(finger.draw(word)), kRn5Ok) << word;
      EXPECT_EQ(tracer.at(0), word) << time;
    }
  }
}

// Now above and now below the straight way.
TEST(Tracing, AHandSways) {
  EnglishTracer tracer(
      Ldb().words({"he's", "well", "it's", "who", "ask", "ark", "all", "ha", "is", "so", "am"}).bytes());
  ASSERT_EQ(RN5KDB_Init(tracer.kdb(), &tracer.info(), 1801, 0, 0, 0, LoadFlatKeys, nullptr, nullptr), kRn5Ok);
  const struct {
    const char* word;
    double height;  // of the way's length
  } kCases[] = {{"all", 0.06}, {"ha", 0.06}, {"is", 0.06}, {"so", 0.06}, {"am", 0.06}, {"is", 0.08}};
  for (const auto& test : kCases) {
    Finger::Path path = Finger(FlatKeys(), 0, 1).draw(test.word);
    const double from = path.front().first, way = path.back().first - from;
    for (auto& [x, y] : path) y += static_cast<int>(test.height * way * std::sin(6.2831853 * (x - from) / way));
    ASSERT_EQ(tracer.draw(path), kRn5Ok) << test.word;
    EXPECT_EQ(tracer.at(0), test.word) << test.height;
  }
}

TEST(Tracing, AWayAboveTheKeysMakesCapitals) {
  EnglishTracer tracer(Ldb().words({"hello", "help", "to"}).bytes());
  const auto draw = [&tracer](std::initializer_list<std::pair<int, int>> points) {
    EXPECT_EQ(tracer.draw(Finger::Path(points)), kRn5Ok);
    return tracer.at(0);
  };
  // Down from the margin above "t", then on to "o".
  EXPECT_EQ(draw({{486, 82}, {500, 50}, {600, 60}, {918, 82}}), "to");
  RN5ClearAllSymbs(&tracer.info());
  ASSERT_EQ(RN5SetShiftGesture(&tracer.info()), kRn5Ok);
  EXPECT_EQ(draw({{486, 82}, {486, -90}, {520, -90}, {520, 60}, {918, 82}}), "To");
  EXPECT_EQ(draw({{486, 82}, {600, 82}, {918, 82}}), "to");
}

// What was drawn comes back as it was, and can be gone on with.
TEST(Tracing, ADrawnWordIsTakenBackWithItsPath) {
  EnglishTracer tracer(Ldb().words({"hello", "help", "hero"}).bytes());
  ASSERT_EQ(tracer.draw(Finger(PhoneKeys(), 0, 1).draw("hello")), kRn5Ok);
  const uint32_t symbols = tracer.info().count;
  ASSERT_EQ(RN5AWSelLstSelWord(tracer.ling(), static_cast<uint32_t>(tracer.find("hello")), 0), kRn5Ok);
  RN5ClearAllSymbs(&tracer.info());
  tracer.build();
  const std::u16string word = u"hello";
  uint8_t found = 0;
  ASSERT_EQ(RN5AWReselectWord(tracer.ling(), tracer.kdb(), Units(word), 5, &tracer.count, &tracer.defaultIndex, nullptr,
                              &found),
            kRn5Ok);
  EXPECT_EQ(found, 1);
  EXPECT_EQ(tracer.info().count, symbols);
  EXPECT_NE(tracer.info().symbols[0].trace, 0);
  EXPECT_EQ(tracer.chosen(), "hello");
}

}  // namespace
