// Ink in, text out, in every language that is read character by character.
#include "handwriting/front/drivers/text_driver.h"

#include <gtest/gtest.h>

#include <memory>

#include "handwriting/characters/state.h"
#include "handwriting/front/drivers/text_merge.h"
#include "tests/support/cut_lessons.h"
#include "tests/support/hwr_image.h"
#include "tests/support/wt_trainer.h"

namespace {

// Scribbles that stand for characters, and a model that knows them.
struct Characters {
  std::vector<DrawnCharacter> drawn;
  std::vector<uint8_t> model;

  Characters() {
    constexpr int kCharacters = 12, kCopies = 10;
    std::mt19937 random(1);
    WTTrainer trainer;
    for (int i = 0; i < kCharacters; ++i) {
      drawn.push_back(Scribble(static_cast<uint16_t>(0x4E10 + i), random, 5));
      for (int k = 0; k < kCopies; ++k) trainer.add(drawn.back().code, Draw(drawn.back(), random));
    }
    model = trainer.train().bytes();
  }
};
const Characters& Known() {
  static const Characters characters;
  return characters;
}

// Five of them, and three below.
Ink TwoLines() {
  const std::vector<DrawnCharacter>& c = Known().drawn;
  std::mt19937 random(3);
  LineHand below;
  below.top = 320;
  DrawnLine page;
  DrawLine({c[0], c[1], c[2], c[3], c[4]}, {}, random, &page);
  DrawLine({c[5], c[6], c[7]}, below, random, &page);
  return page.ink.end();
}

std::u16string FirstOf(const uint16_t* result) {
  std::u16string text;
  for (; *result && *result != 0xFFFF; ++result) text += static_cast<char16_t>(*result);
  return text;
}

class TextDriver : public testing::Test {
 protected:
  void open(const HwrImage& image, uint16_t olMode = 0) {
    ASSERT_EQ(engine_.load(image.bytes(), {}, olMode), 0);
    HwrSetRange(0xFFFF, engine_.block());
    HwrSetRect(2000, 1000, 60, engine_.block());
  }
  // A language whose characters are known, and where they begin and end in a line.
  void learn(uint16_t language, std::vector<uint8_t> lookAlikes = {}) {
    constexpr int kLessons = 20;
    HwrImage image(language);
    image.section(2, std::move(lookAlikes));
    open(image.section(1, Known().model));
    open(image.section(3, TrainCuts({Known().drawn, false}, state(), kLessons)));
  }
  int16_t read(const Ink& sent, uint16_t textFlag = 0) {
    Ink ink = sent.taken();
    return HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), textFlag, engine_.block(), result_, 10, nullptr,
                        nullptr, nullptr, 0);
  }
  HwrEngineState* state() { return static_cast<HwrEngineState*>(engine_.block()); }

  HwrEngine engine_{1965328};
  uint16_t result_[974];
};

TEST_F(TextDriver, ReadsLinesOfEveryLanguage) {
  for (uint16_t language : {0, 84, 83, 1, 3}) {
    learn(language);
    LineWriter writer{Known().drawn, false};
    writer.random.seed(7);
    size_t characters = 0, right = 0;
    for (int i = 0; i < 10; ++i) {
      std::u16string text;
      const DrawnLine drawn = writer.write(&text);
      ASSERT_EQ(read(drawn.ink), 0) << language;
      const std::u16string answer = FirstOf(result_);
      characters += text.size();
      for (size_t k = 0; k < std::min(text.size(), answer.size()); ++k) right += text[k] == answer[k];
    }
    EXPECT_GT(right, characters * 8 / 10) << language;
  }
}

TEST_F(TextDriver, ReadsTheLinesOfAPageInTheirOrder) {
  learn(0);
  ASSERT_EQ(read(TwoLines(), 1), 0);
  EXPECT_EQ(FirstOf(result_), u"\u4E10\u4E11\u4E12\u4E13\u4E14\u4E15\u4E16\u4E17");
  // What follows is read as upright as before.
  const auto* recogniser = AreaOf<WTRecogState>(state(), kAreaRecogniser);
  EXPECT_EQ(recogniser->baseSlant, 0);
  EXPECT_EQ(recogniser->slantMode, 100);
}

// A line has room for 24 characters and 192 strokes.
TEST_F(TextDriver, ALongLineIsReadInParts) {
  learn(0);
  for (size_t length : {24, 30, 45}) {
    std::vector<DrawnCharacter> characters;
    std::u16string text;
    for (size_t i = 0; i < length; ++i) {
      characters.push_back(Known().drawn[i * 5 % Known().drawn.size()]);
      text += static_cast<char16_t>(characters.back().code);
    }
    std::mt19937 random(3);
    LineHand hand;
    hand.size = 70;
    const Ink line = DrawLine(characters, hand, random).ink;
    for (uint16_t textFlag : {0, 1}) {
      Ink sent = line;
      HwrCharInfo places[96];
      uint16_t count = 0;
      ASSERT_EQ(HwrRecogText(sent.data(), static_cast<uint16_t>(sent.pairs()), textFlag, engine_.block(), result_, 10,
                             places, &count, nullptr, 0),
                0);
      EXPECT_EQ(FirstOf(result_), text) << textFlag;
      ASSERT_EQ(count, length);
      const uint16_t* at = sent.data();
      for (size_t i = 0; i < length; ++i) {
        EXPECT_EQ(places[i].line, 0);
        EXPECT_EQ(places[i].inkRun[0], at);
        at += 2 * places[i].runLength[0];
      }
    }
  }
}

// Where they were written is told when they are read once more as words.
TEST_F(TextDriver, LatinWordsOfALongLineStandOnThatLine) {
  const std::vector<DrawnCharacter>& c = Known().drawn;
  learn(0, ByteWriter().le16(c[0].code).le16('k').le16(kRangeLetters).le16(0).bytes());
  std::vector<DrawnCharacter> characters;
  for (size_t i = 0; i < 30; ++i) characters.push_back(c[i == 25 ? 0 : 1 + i * 5 % (c.size() - 1)]);
  std::mt19937 random(3);
  LineHand hand;
  hand.size = 70;
  ASSERT_EQ(read(DrawLine(characters, hand, random).ink, 1), 0);
  EXPECT_EQ(FirstOf(result_).substr(25, 1), u"k");
  ASSERT_EQ(state()->wordRegionCount, 1);
  EXPECT_EQ(state()->wordRegions[0].start, 25);
  EXPECT_EQ(state()->wordRegions[0].line, 0);
}

// As many as a line has records for, of which the last one only tells where the ink ends.
TEST_F(TextDriver, ALineOf192StrokesIsReadInParts) {
  learn(0);
  std::vector<DrawnCharacter> characters;
  std::u16string text;
  for (size_t i = 0; characters.size() < 48; ++i) {
    const DrawnCharacter& next = Known().drawn[i * 5 % Known().drawn.size()];
    if (next.strokes.size() != 4) continue;
    characters.push_back(next);
    text += static_cast<char16_t>(next.code);
  }
  std::mt19937 random(3);
  LineHand hand;
  hand.size = 70;
  EXPECT_EQ(read(DrawLine(characters, hand, random).ink, 1), 0);
  EXPECT_EQ(FirstOf(result_), text);
}

// A page has four lines, so none of these can be parted. The last one has too many characters, and then also more
// strokes than a line can hold.
TEST_F(TextDriver, ALineThatIsTooLongLeavesTheOthersTheirText) {
  learn(0);
  const std::vector<DrawnCharacter>& c = Known().drawn;
  for (size_t length : {40, 60}) {
    std::vector<DrawnCharacter> tooMany;
    for (size_t i = 0; i < length; ++i) tooMany.push_back(c[i * 5 % c.size()]);
    std::mt19937 random(3);
    DrawnLine page;
    LineHand hand;
    hand.size = 60;
    for (const std::vector<DrawnCharacter>& line : {std::vector{c[0], c[1]}, {c[2], c[3]}, {c[4], c[5]}, tooMany}) {
      DrawLine(line, hand, random, &page);
      hand.top += 150;
    }
    EXPECT_EQ(read(page.ink.end(), 1), 0) << length;
    EXPECT_EQ(FirstOf(result_).substr(0, 6), u"\u4E10\u4E11\u4E12\u4E13\u4E14\u4E15") << length;
  }
}

// In the caller's own ink, also of the second line; the space between Korean lines was not written.
TEST_F(TextDriver, TellsWhereEachCharacterWasWritten) {
  learn(1);
  Ink ink = TwoLines();
  HwrCharInfo places[96];
  uint16_t count = 0;
  ASSERT_EQ(HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 1, engine_.block(), result_, 10, places,
                         &count, nullptr, 0),
            0);
  ASSERT_EQ(FirstOf(result_), u"\u4E10\u4E11\u4E12\u4E13\u4E14 \u4E15\u4E16\u4E17");
  ASSERT_EQ(count, 9);
  const uint16_t* at = ink.data();
  for (int i = 0; i < count; ++i) {
    EXPECT_EQ(places[i].line, i > 5) << i;
    ASSERT_EQ(places[i].runCount, i != 5) << i;
    if (i == 5) continue;
    EXPECT_EQ(places[i].inkRun[0], at) << i;
    at += 2 * places[i].runLength[0];
  }
  EXPECT_EQ(at, ink.data() + 2 * (ink.pairs() - 1)) << "the end pair is nobody's";
}

// As a point one unit left of the area looks like one.
TEST_F(TextDriver, MarksThatEndNoStrokeSayNothing) {
  learn(0);
  Ink page = TwoLines(), ink;
  for (int i = 0; i + 1 < page.pairs(); ++i) {
    const uint16_t* pair = page.data() + 2 * i;
    if (i == 0 || pair[0] == 0xFFFF) ink.point(-1, 70).point(-1, -1);
    ink.point(pair[0], pair[1]);
  }
  ASSERT_EQ(read(ink.end(), 1), 0);
  EXPECT_EQ(FirstOf(result_), u"\u4E10\u4E11\u4E12\u4E13\u4E14\u4E15\u4E16\u4E17");

  Ink nothing = Ink().up().point(-1, -1).up().end();
  EXPECT_EQ(read(nothing), 0);
  EXPECT_EQ(result_[0], 0);
  EXPECT_EQ(HwrRecogChar(nothing.data(), 4, engine_.block(), result_, 10, nullptr, 0), 0);
  EXPECT_EQ(result_[0], 0);
}

// Ink that begins left of the area or above it is read like ink that begins at the edge. One unit left of it points
// look like marks.
TEST_F(TextDriver, InkOverTheEdgeKeepsItsShape) {
  learn(0);
  const Ink page = TwoLines();
  int left = 0xFFFF, top = 0xFFFF;
  for (const uint16_t* pair = page.words().data(); pair[1] != 0xFFFF; pair += 2) {
    left = std::min<int>(left, pair[0]);
    if (pair[0] != 0xFFFF) top = std::min<int>(top, pair[1]);
  }
  const auto textsOf = [this](const Ink& ink) {
    EXPECT_EQ(read(ink, 1), 0);
    return std::vector<uint16_t>(result_, std::find(result_, std::end(result_), 0));
  };
  for (const bool isAbove : {false, true}) {
    const auto over = [&](int units) { return isAbove ? page.moved(0, -top - units) : page.moved(-left - units, 0); };
    const std::vector<uint16_t> expected = textsOf(over(0));
    EXPECT_EQ(FirstOf(result_), u"\u4E10\u4E11\u4E12\u4E13\u4E14\u4E15\u4E16\u4E17");
    for (const int units : {1, 2, 3, 5, 8, 12, 40, 90}) {
      for (const int markY : {0, 500}) {
        Ink sent = over(units);
        for (int i = 0; i + 1 < sent.pairs(); ++i) {
          if (page.words()[2 * i] == 0xFFFF) sent.data()[2 * i + 1] = static_cast<uint16_t>(markY);
        }
        EXPECT_EQ(textsOf(sent), expected) << units << (isAbove ? " above" : " left") << ", marks at " << markY;
      }
    }
  }
}

// A quick screen sends a point for each unit. Too few of them would make a "0" a polygon, which is read as a full stop.
TEST_F(TextDriver, ARingFromAQuickScreenStaysRound) {
  learn(0);
  Ink ink = Ink().arc(300, 300, 40, 0, 360, 1).up().end();
  HwrCharInfo places[974] = {};
  uint16_t count = 0;
  ASSERT_EQ(HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 0, engine_.block(), result_, 10, places,
                         &count, nullptr, 0),
            0);
  ASSERT_EQ(count, 1);
  EXPECT_GT(places[0].runLength[0], 60) << "of 250 points";
}

// Points up to two units beside the way of the pen outweigh the way between them.
TEST_F(TextDriver, SmallCharactersMayTrembleOnAQuickScreen) {
  learn(0);
  std::mt19937 random(1);
  int right = 0;
  for (int i = 0; i < 120; ++i) {
    const DrawnCharacter& c = Known().drawn[i % Known().drawn.size()];
    Ink ink = Draw(c, random);
    for (uint16_t* pair = ink.data(); pair[1] != 0xFFFF; pair += 2) {
      if (pair[0] == 0xFFFF) continue;
      for (const int axis : {0, 1}) pair[axis] = static_cast<uint16_t>(pair[axis] / 12 + random() % 5);
    }
    ASSERT_EQ(read(ink), 0);
    right += result_[0] == c.code;
  }
  EXPECT_GT(right, 108) << "of 120";
}

TEST_F(TextDriver, RefusesInkThatDoesNotEnd) {
  learn(0);
  EXPECT_EQ(read(Ink().line(40, 40, 40, 140).up().line(80, 40, 80, 140).end()), kHwrInkNotEnded);
  EXPECT_EQ(result_[0], 0);
}

TEST_F(TextDriver, ACallerWhoStopsGetsNothing) {
  learn(0);
  Ink ink = Ink().line(40, 40, 40, 140).up().line(180, 40, 180, 140).up().end();
  ASSERT_EQ(read(ink), 0);
  ASSERT_NE(result_[0], 0);
  // The call clears the flag, so it is set behind that.
  state()->inkPoints = ink.data();
  state()->inkPointCount = static_cast<uint16_t>(ink.pairs() - 1);
  state()->stopFlag = 1;
  EXPECT_EQ(hcrRecogTextCJK(state()), kHwrStopped);
  EXPECT_EQ(result_[0], 0);
}

TEST_F(TextDriver, InkOfAnyKindIsNoDanger) {
  const auto strokes = [](int count, int step) {
    Ink ink;
    for (int i = 0; i < count; ++i) ink.point(step * i, 100 + i % 7).point(step * i + 3, 120 + i % 5).up();
    return ink.end();
  };
  Ink longest, wild;
  while (longest.pairs() < 4094) longest.point(longest.pairs() * 7 % 4000, longest.pairs() * 13 % 900);
  longest.up().end();
  std::mt19937 random(1);
  for (int i = 0; i < 600; ++i) {
    random() % 9 ? wild.point(static_cast<int>(random() % 65535), static_cast<int>(random() % 65536)) : wild.up();
  }
  wild.point(1, 1).up().end();
  const Ink inks[] = {strokes(767, 1),  strokes(191, 4),
                      strokes(190, 20), strokes(30, 100),
                      longest,          wild,
                      Ink().up().end(), Ink().point(4000, 4000).up().up().end(),
                      strokes(2, 4000), strokes(40, 0)};
  for (const auto& [language, olMode] : {std::pair<uint16_t, uint16_t>{0, 0}, {0, 1}, {1, 0}, {3, 0}, {83, 0}}) {
    HwrImage image(language, 44);
    std::vector<uint8_t> model(GmmSizeOf(language, olMode).bytes());
    for (uint8_t& byte : model) byte = static_cast<uint8_t>(random());
    open(image.section(1, Known().model).section(olMode ? 9 : 3, model), olMode);
    for (const Ink& ink : inks) {
      for (uint16_t textFlag : {0, 1}) read(ink, textFlag);
    }
  }
}

TEST_F(TextDriver, TwoReadingsOfAPageShareTheList) {
  struct Row {
    const char* what;
    std::u16string earlier, later, merged;
    std::vector<uint16_t> earlierScores, laterScores, scores;
    uint16_t asked = 10;
  };
  const Row rows[] = {
      {"the earlier stays first",
       u"a\uFFFFb\uFFFF",
       u"c\uFFFFd\uFFFF",
       u"a\uFFFFc\uFFFFb\uFFFFd\uFFFF",
       {100, 300},
       {50, 80},
       {99, 299, 300, 478}},
      {"a single text", u"a\uFFFF", u"c\uFFFF", u"a\uFFFFc\uFFFF", {10}, {20}, {9, 11}},
      {"a perfect one stays first", u"a\uFFFF", u"c\uFFFF", u"a\uFFFFc\uFFFF", {0}, {20}, {0, 1}},
      {"nothing was read before", u"", u"c\uFFFFd\uFFFF", u"c\uFFFFd\uFFFF", {7}, {20, 30}, {20, 30}},
      {"the later one wins a tie",
       u"a\uFFFFb\uFFFF",
       u"c\uFFFF",
       u"c\uFFFFa\uFFFFb\uFFFF",
       {100, 100},
       {1},
       {99, 99, 100}},
      {"no more than the caller has room for", u"a\uFFFF", u"c\uFFFF", u"a\uFFFF", {10}, {20}, {9}, 1},
  };
  learn(0);
  state()->resultBuffer = result_;
  state()->charInfoOut = nullptr;
  const auto write = [&](const std::u16string& text, const std::vector<uint16_t>& scores) {
    *std::copy(text.begin(), text.end(), result_) = 0;
    std::copy(scores.begin(), scores.end(), state()->candScores);
  };
  for (const Row& row : rows) {
    state()->candCount = row.asked;
    write(row.earlier, row.earlierScores);
    const std::unique_ptr<TextResult> earlier(TextResult::save(*state()));
    write(row.later, row.laterScores);
    state()->wordRegionCount = 1;
    MergeResults(*earlier, state());
    EXPECT_EQ(state()->wordRegionCount, row.merged[0] == 'a') << row.what;
    EXPECT_TRUE(std::equal(row.merged.begin(), row.merged.end(), result_)) << row.what;
    EXPECT_EQ(result_[row.merged.size()], 0) << row.what;
    EXPECT_TRUE(std::equal(row.scores.begin(), row.scores.end(), state()->candScores)) << row.what;
    earlier->restore(state());
    EXPECT_EQ(FirstOf(result_), row.earlier.substr(0, row.earlier.find(u'\uFFFF'))) << row.what;
  }
}

}  // namespace
