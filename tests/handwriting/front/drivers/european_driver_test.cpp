// Pages of European writing, from their ink to their texts.
#include "handwriting/front/drivers/european_driver.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/decoder/decoder.h"
#include "handwriting/hmm/decoder/module.h"
#include "handwriting/hmm/line/recogniser.h"
#include "handwriting/hmm/records/result.h"
#include "tests/support/hwr_image.h"
#include "tests/support/written_english.h"

namespace {

constexpr uint32_t kBlockSize = 1965328;
constexpr uint16_t kLetters = 0x07, kMarks = 0x0F;

struct Reader : HwrEngine {
  explicit Reader(std::vector<uint8_t> database, uint16_t range = kLetters) : HwrEngine(kBlockSize) {
    loaded = load(std::move(database));
    HwrSetRange(range, block());
    HwrSetRect(1000, 1000, 100, block());
  }
  ~Reader() { HwrReleaseDB(block()); }

  int16_t read(Ink ink) {
    ink = ink.end().taken();
    return HwrRecogText(ink.data(), static_cast<uint16_t>(ink.pairs()), 1, block(), units, 10, places, &placeCount,
                        nullptr, 0);
  }
  // Without the quick looks at the ink, and without forgetting an earlier stop.
  int16_t drive(Ink ink) {
    ink.end();
    auto* state = static_cast<HwrEngineState*>(block());
    state->recogKind = 3;
    state->inkPoints = ink.data();
    state->inkPointCount = static_cast<uint16_t>(ink.pairs());
    state->resultBuffer = units;
    state->charInfoOut = nullptr;
    return hcrRecogTextEur(state);
  }
  // Candidates end with a bar.
  std::string texts() const {
    std::string texts;
    for (const uint16_t* unit = units; *unit; ++unit) texts += *unit == 0xFFFF ? "|" : Utf8(*unit);
    return texts;
  }
  std::string best() const { return texts().substr(0, texts().find('|')); }

  int16_t loaded;
  uint16_t units[974] = {};
  HwrCharInfo places[974] = {};
  uint16_t placeCount = 0;
};

TEST(EuropeanPages, AreRead) {
  WrittenEnglish& english = WrittenEnglish::get();
  Hand joined, marksLast, small;
  joined.joined = true;
  marksLast.marksLast = true;
  small.size = 20;
  small.step = 4;
  struct Row {
    Ink ink;
    std::string text;
  };
  const Row rows[] = {
      {english.write({u"little"}), "little"},
      {english.write({u"little"}, marksLast), "little"},
      {english.write({u"white night"}, joined), "white night"},
      {english.write({u"I want to go home"}), "I want to go home"},
      {english.write({u"the train", u"said with light", u"in the night"}), "the train said with light in the night"},
      {english.write({u"go"}).add(english.write({u"", u"home"}).moved(300, 0)), "go home"},
      {english.write({u"we go"}).add(english.write({u"home"}, small).moved(330, 200)), "we go home"},
      {english.write({u"we go"}, small).add(english.write({u"home"}).moved(180, 40)), "we go home"},
      {english.write({u"we go"}).add(english.write({u"I"}).moved(100, 60)), "we go I"},
      {english.write({u"we go"}, joined).add(english.write({u"home"}, joined).moved(250, 190)), "we go home"},
      // 150 times as wide as the small letters are high.
      {english.write({u"we go"}, small).add(english.write({u"home"}, small).moved(2900, 0)), "we go home"},
  };
  Reader reader(english.database());
  for (const Row& row : rows) {
    EXPECT_EQ(reader.read(row.ink), kHwrOk) << row.text;
    EXPECT_EQ(reader.best(), row.text);
  }
}

// Such a screen sends a point before the hand has moved farther than it trembles, and several where it rests.
TEST(EuropeanPages, MayTrembleOnAQuickScreen) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database());
  const std::string words[] = {"want", "night", "to", "late"};
  std::mt19937 random(1);
  for (const double step : {2.5, 3.0}) {
    int right = 0;
    for (int i = 0; i < 60; ++i) {
      const std::string& word = words[i % 4];
      Hand hand = Hand::any(random, false);
      hand.step = step;
      const Ink path = english.write({Utf16(word)}, hand);
      Ink ink;
      const auto add = [&](const uint16_t* point) {
        const int across = static_cast<int>(random() % 7) - 3, down = static_cast<int>(random() % 7) - 3;
        ink.point(point[0] + across, point[1] + down);
      };
      for (const uint16_t* at = path.words().data(); at < path.words().data() + path.words().size(); at += 2) {
        if (at[0] != 0xFFFF) {
          add(at);
          continue;
        }
        for (int rest = 0; rest < 4; ++rest) add(at - 2);
        ink.up();
      }
      EXPECT_EQ(reader.read(ink), kHwrOk);
      right += reader.best() == word;
    }
    EXPECT_GT(right, 54) << "of 60, a point every " << step << " units";
  }
}

TEST(EuropeanPages, MayBeFinishedWhenAllLettersStand) {
  WrittenEnglish& english = WrittenEnglish::get();
  std::vector<WrittenStroke> crossedLast = english.strokes(u"to little");
  std::rotate(crossedLast.begin() + 1, crossedLast.begin() + 2, crossedLast.end());
  for (WrittenPoint& point : crossedLast.back()) point.y += 15;  // below the middle of the line
  const auto withCommaBehindWe = [&english](std::u16string_view line, double scale) {
    Hand hand;
    hand.size *= scale;
    hand.step *= scale;
    const auto at = [scale](int distance) { return static_cast<int>(scale * distance); };
    return english.write({line}, hand).line(30 + at(174), at(142), 30 + at(170), at(154), 4).up();
  };
  struct Row {
    Ink ink;
    std::string text;
  };
  const Row rows[] = {
      {Handwriter::inkOf(crossedLast), "to little"},
      {withCommaBehindWe(u"we go home", 1), "we, go home"},
      {english.write({u"light"}).add(withCommaBehindWe(u"we never", 0.6).moved(0, 200)), "light we, never"},
      {english.write({u"we", u"go", u"home", u"to go", u"I."}), "we go home to go I."},  // more lines than are cut
  };
  Reader reader(english.database(), kMarks);
  for (const Row& row : rows) {
    EXPECT_EQ(reader.read(row.ink), kHwrOk) << row.text;
    EXPECT_EQ(reader.best(), row.text);
  }
}

// What the letter rules build on: each letter knows its ink.
TEST(EuropeanPages, LettersOwnTheirStrokes) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database());
  const std::u16string_view text = u"little train";
  const std::vector<WrittenStroke> strokes = english.strokes(text);
  EuropeanLine line(Handwriter::inkOf(strokes));
  ASSERT_EQ(line.prepare(), kLineReady);
  line.record.state = static_cast<HwrEngineState*>(reader.block());  // which the model is bound for
  ASSERT_EQ(HwrhmmRecog(&line.record, kHwrLineStart | kHwrLineEnd), kHmmOk);
  std::vector<HwrHmmLineResult> result(1);
  line.record.lineResult = result.data();
  line.record.resultInkCount = line.record.pointCount;
  ASSERT_EQ(GetHmmHypRst(&line.record), kHmmOk);

  size_t letter = 0;
  const HwrHmmSentence& best = result[0].sentences[0];
  for (uint32_t w = 0; w < best.wordCount; ++w, ++letter) {
    for (uint32_t r = 0; r < best.words[w].rowCount; ++r, ++letter) {
      const HwrHmmCharRow& row = result[0].rows[best.words[w].rows[r]];
      ASSERT_EQ(row.code, text[letter]);
      for (int i = 0; i < line.record.overSegRecCount; ++i) {
        const HcrHmmStroke& stroke = line.pieces[static_cast<size_t>(i)];
        const uint32_t middle = stroke.firstPoint + stroke.pointCount / 2u;
        const bool owns = middle >= row.run[0] && middle < row.run[0] + row.runLength[0];
        EXPECT_EQ(owns, strokes[stroke.sourceStroke][0].letter == static_cast<int>(letter)) << letter << ' ' << i;
      }
    }
  }
  EXPECT_EQ(letter, text.size() + 1);
}

// Also where a point one unit left of it looks like a pen lift.
TEST(EuropeanPages, MayCrossTheEdgeOfTheArea) {
  WrittenEnglish& english = WrittenEnglish::get();
  Hand joined;
  joined.joined = true;
  const Ink inside = english.write({u"moon"}, joined);
  Reader reader(english.database());
  const auto lengths = [&reader](const Ink& ink) {
    EXPECT_EQ(reader.read(ink), kHwrOk);
    EXPECT_EQ(reader.best(), "moon");
    std::vector<int> lengths;
    for (int i = 0; i < reader.placeCount; ++i) lengths.push_back(reader.places[i].runLength[0]);
    return lengths;
  };
  const std::vector<int> expected = lengths(inside);
  EXPECT_EQ(expected.size(), 4u);
  for (int edge = 70; edge < 75; ++edge) EXPECT_EQ(lengths(inside.moved(-edge, 0)), expected) << edge;
}

TEST(EuropeanPages, KeepTheDotsOfALineBehindItsText) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database(), kMarks);
  EXPECT_EQ(reader.read(english.write({u"we go home"}).point(616, 303).up().point(264, 237).up()), kHwrOk);
  EXPECT_EQ(reader.best(), "we go home..") << "not we go ho.me.";
  EXPECT_EQ(reader.read(english.write({u"we go home"}).point(735, 205).up().point(765, 207).up()), kHwrOk);
  EXPECT_EQ(reader.best(), "we go home..") << "dots below all letters are no line of their own";
}

TEST(EuropeanPages, KeepTheTextBesideAScribble) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database(), kMarks);
  const Ink underline = Ink().line(30, 460, 730, 462).up().line(30, 464, 230, 466).up();
  Ink blot;
  for (int i = 0; i < 30; ++i) blot.point(30 + i * 487 % 850, 450 + i * 17 % 37);
  blot.up();
  for (const Ink& scribble : {underline, blot}) {
    EXPECT_NE(reader.read(scribble), kHwrOk) << "by itself it can't be read";
    EXPECT_EQ(reader.read(english.write({u"moon"}).add(scribble)), kHwrOk);
    EXPECT_EQ(reader.best(), "moon");
  }
  const Ink below = english.write({u"", u"", u"", u"light"});
  EXPECT_EQ(reader.read(english.write({u"moon"}).add(blot).add(below)), kHwrOk);
  EXPECT_EQ(reader.best(), "moon light");
}

// A text has 96 places; a line of some hundred letters is also too long to be prepared at once.
TEST(EuropeanPages, AreReadAsFarAsThereIsRoom) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database());
  Hand small;
  small.size = 20;
  small.step = 4;
  for (const int words : {20, 27, 35}) {
    std::u16string line = u"moon";
    for (int i = 1; i < words; ++i) line += u" moon";
    std::string read = "light moon";
    while (read.size() + 5 <= 96) read += " moon";
    EXPECT_EQ(reader.read(english.write({u"light", line}, small)), kHwrOk) << words;
    EXPECT_EQ(reader.best(), read) << words;
    ASSERT_EQ(reader.placeCount, read.size()) << words;
    EXPECT_EQ(reader.places[read.size() - 1].line, 1) << words;
  }
}

// Such a line is read in parts, and each part needs its own dots and bars.
TEST(EuropeanPages, MayHaveTheMarksOfALongLineWrittenLast) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database());
  for (const std::u16string_view text :
       {u"little white train in the night with little light at the moon in the night train",
        u"in the night the white train said it to the little moon with light at night"}) {
    std::vector<WrittenStroke> strokes = english.strokes(text);
    const auto isMark = [&, letter = -1](const WrittenStroke& stroke) mutable {
      const int before = std::exchange(letter, stroke.front().letter);
      return letter == before && (text[static_cast<size_t>(letter)] == 'i' || text[static_cast<size_t>(letter)] == 't');
    };
    std::stable_partition(strokes.begin(), strokes.end(), std::not_fn(isMark));
    std::string expected;
    for (const char16_t letter : text) expected += Utf8(letter);
    EXPECT_EQ(reader.read(Handwriter::inkOf(strokes)), kHwrOk);
    EXPECT_EQ(reader.best(), expected);
  }
}

TEST(EuropeanPages, OfNothingButDots) {
  struct Row {
    int taps;
    std::string text;
  };
  for (const Row& row : {Row{1, ".|"}, Row{2, "..|"}, Row{3, "…|"}}) {
    Reader reader(HwrImage(10).bytes(), 0);
    Ink ink;
    for (int i = 0; i < row.taps; ++i) ink.point(400, 100 + 200 * i).up();
    static_cast<HwrEngineState*>(reader.block())->refSize = 1;  // else two taps are no two lines
    EXPECT_EQ(reader.drive(ink), kHwrOk);
    EXPECT_EQ(reader.texts(), row.text);
  }
}

TEST(EuropeanPages, OfOneSmallStrokeAreAFullStop) {
  Reader reader(WrittenEnglish::get().database(), kMarks);
  for (const int size : {2, 8, 30}) {
    const Ink stroke = Ink().point(400, 500).point(400 + size / 2, 500 + size / 2).point(400, 500 + size).up();
    EXPECT_EQ(reader.read(stroke), kHwrOk);
    EXPECT_EQ(reader.best() == ".", size < 30) << size << ": " << reader.best();
  }
}

TEST(EuropeanPages, OfTinyWritingKeepALoneLetter) {
  WrittenEnglish& english = WrittenEnglish::get();
  Hand tiny;
  tiny.size = 5;
  tiny.step = 1;
  Reader reader(english.database(), kMarks);
  EXPECT_EQ(reader.read(english.write({u"we go home", u"I"}, tiny)), kHwrOk);
  EXPECT_EQ(reader.best(), "we go home I");
}

TEST(EuropeanPages, ForgetTheWordsOfThePageBefore) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database(), kMarks);
  const auto hasWord = [&reader] {
    uint16_t box[4], ink[4096], count;
    return HwrGetWordRect(0, &box[0], &box[1], &box[2], &box[3], ink, &count, reader.block()) == kHwrOk;
  };
  Ink endless;
  for (int i = 0; i <= kMaxInkPairs; ++i) endless.point(100 + i % 800, 500);
  for (const auto& [ink, status] : {std::pair{Ink().point(400, 500).up(), kHwrOk}, {endless.up(), kHwrTooManyPoints}}) {
    EXPECT_EQ(reader.read(english.write({u"moon"})), kHwrOk);
    EXPECT_TRUE(hasWord());
    EXPECT_EQ(reader.read(ink), status);
    EXPECT_FALSE(hasWord()) << status;
  }
}

TEST(EuropeanPages, WithoutAnAnswerOfferMarks) {
  struct Row {
    uint16_t language, range;
    std::string texts;
  };
  Ink zigzag;
  for (int i = 0; i < 2000; ++i) zigzag.point(100 + i % 700, i % 2 ? 900 : 100);
  zigzag.up();
  for (const Row& row : {Row{12, kMarks, ".|,|'|"}, Row{16, kMarks, ".|,|"}, Row{12, kLetters, ""}}) {
    Reader reader(HwrImage(row.language).bytes(), row.range);
    EXPECT_EQ(reader.read(zigzag), 1) << row.language;
    EXPECT_EQ(reader.texts(), row.texts) << row.language;
  }
}

// The stop is there before the driver begins, as if another thread had been quick: no test can time it better.
TEST(EuropeanPages, CanBeStopped) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader reader(english.database());
  const Ink page = english.write({u"never", u"never", u"never"});
  ASSERT_EQ(reader.read(page), kHwrOk);
  HwrStopRecog(reader.block());
  EXPECT_EQ(reader.drive(page), kHwrStopped);
  EXPECT_EQ(reader.texts(), "");
  EXPECT_EQ(reader.read(english.write({u"moon"})), kHwrOk);
  EXPECT_EQ(reader.best(), "moon");
}

TEST(EuropeanPages, NeedAModel) {
  // Nobody reads the model of the first language; the second database has none.
  for (const std::vector<uint8_t>& database : {HwrImage(17).section(1, {1, 2, 3}).bytes(), HwrImage(10).bytes()}) {
    Reader reader(database);
    EXPECT_EQ(reader.loaded, kHwrOk);
    Reader english(WrittenEnglish::get().database());
    EXPECT_EQ(reader.read(WrittenEnglish::get().write({u"moon"})), kHmmNoModel) << "another block's is none for it";
    EXPECT_EQ(english.read(WrittenEnglish::get().write({u"moon"})), kHwrOk);
  }
}

TEST(EuropeanPages, AreReadByEachOfTwoBlocks) {
  WrittenEnglish& english = WrittenEnglish::get();
  Reader first(english.database());
  {
    Reader second(english.database());
    for (Reader* reader : {&second, &first, &second}) {
      EXPECT_EQ(reader->read(english.write({u"moon"})), kHwrOk);
      EXPECT_EQ(reader->best(), "moon");
    }
  }
  EXPECT_EQ(first.read(english.write({u"light"})), kHwrOk) << "the other one is gone";
  EXPECT_EQ(first.best(), "light");
}

TEST(EuropeanPages, AreNeverReadWithAnEarlierModel) {
  std::vector<uint8_t> file = WrittenEnglish::get().database();
  const Bytes image(file.data(), file.size());
  Reader reader(HwrImage(17).bytes());
  const auto load = [&](Bytes database) { return HwrLoadDB(database, {}, reader.block(), 0); };
  const std::vector<uint8_t> chinese = HwrImage(0).bytes();
  for (const Bytes next : {Bytes(), Bytes(chinese.data(), chinese.size()), image.part(0, 5000)}) {
    ASSERT_EQ(load(image), kHwrOk);
    load(next);
    EXPECT_EQ(BoundHWRDecMod(), nullptr) << next.size();
  }
  ASSERT_EQ(load(image), kHwrOk);
  file[image.le32(4)] = 0xFF;  // another file at the same address
  EXPECT_EQ(load(image), kHwrBadDatabase);
  EXPECT_EQ(BoundHWRDecMod(), nullptr);
}

// A damaged database is refused or reads something else.
TEST(EuropeanPages, SurviveDamagedDatabases) {
  WrittenEnglish& english = WrittenEnglish::get();
  const std::vector<uint8_t>& whole = english.database();
  const Bytes image(whole.data(), whole.size());
  const Ink ink = english.write({u"late at night"});
  std::mt19937 random(2);
  const auto use = [&](std::vector<uint8_t> damaged) {
    Reader reader(std::move(damaged));
    EXPECT_TRUE(reader.loaded == kHwrOk || reader.loaded == kHwrBadDatabase);
    if (reader.loaded == kHwrOk) reader.read(ink);
  };
  for (int i = 0; i < 150; ++i) {
    const int section = i % 3 ? 1 : 2;
    const uint32_t start = image.le32(4 * section), size = image.le32(4 * (section + 1)) - start;
    // Most of a model is numbers for the tables; what leads elsewhere stands in front.
    const uint32_t at = start + random() % (i % 2 ? size : std::min(size, 4000u));
    std::vector<uint8_t> flipped = whole;
    flipped[at] ^= static_cast<uint8_t>(1 + random() % 255);
    use(std::move(flipped));
    if (i % 10 == 0) use({whole.begin(), whole.begin() + at});
  }
}

}  // namespace
