// How the characters of a line are chosen: by what stands beside them, in a table of pairs or in a dictionary.
#include <gtest/gtest.h>

#include <random>
#include <set>

#include "handwriting/ground/char_pairs.h"
#include "handwriting/post/lines/latin_words.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/lines/text_ink.h"
#include "handwriting/post/text_post.h"
#include "handwriting/segment/recognition/recogniser.h"
#include "tests/support/char_pairs.h"
#include "tests/support/dictionary_image.h"
#include "tests/support/post_unit.h"

namespace {

// What the recogniser below says of one character's ink, and of more ink than that.
uint16_t partDistance = 1000, wholeDistance = 1000;
int partStrokes = 16;

// A stroke of two points.
Ink& Stroke(Ink& ink, int x0, int y0, int x1, int y1) { return ink.point(x0, y0).point(x1, y1).up(); }

// A cross, as wide as it is tall.
Ink Cross(int x, int size = 60) {
  Ink ink;
  Stroke(ink, x, 100, x + size, 100 + size);
  return Stroke(ink, x + size, 100, x, 100 + size);
}

struct Character {
  std::u16string codes;
  std::vector<uint16_t> distances = {};
};

class Line : public PostUnit {
 public:
  explicit Line(uint16_t language, const std::vector<uint8_t>& dictionary = {}, uint16_t range = 0)
      : PostUnit(language, range, 100, 4000, dictionary) {
    input().recogKind = 2;
    input().primaryPass = 1;
    state().candCount = 10;
    state().charInfoOut = nullptr;
    state().contextChar = state().lineContextChar = 0;
    state().wordRegionCount = state().placedWordCount = 0;
    state().textWorkArea = {state().memMap[kAreaTextWork]};
    std::fill(std::begin(state().pageCounters), std::end(state().pageCounters), uint16_t{0});
  }
  Line& write(const std::vector<Character>& characters, int gap = 20) {
    int x = 10;
    for (const Character& c : characters) {
      character(Cross(x), c.codes, c.distances);
      x += 60 + gap;
    }
    return *this;
  }
  std::u16string text(int i = 0) {
    const HcrSegCandRecord& record = *LineRecordOf(&state(), 0);
    if (i >= record.candCount) return u"-";
    return {record.cand[i], record.cand[i] + LengthOf(record.cand[i])};
  }
  std::u16string read() {
    EXPECT_EQ(hcrPostprocForTextCK(&input()), 0);
    return text();
  }
};

std::vector<uint8_t> PairFile(uint16_t language, const CharPairs& pairs) {
  return HwrImage(language).section(1, pairs.bytes()).bytes();
}

TEST(ChineseLine, ReadsWhatOftenStandsTogether) {
  const CharPairs pairs =
      CharPairs(6000).pair(u'中', u'国', 100).pair(u'三', u'月', 100).pair(u'a', u'了', 100).pair(u'上', u'海', 100);
  struct Row {
    const char* what;
    uint16_t language;
    char16_t before;
    std::vector<Character> characters;
    std::u16string text;
  };
  const Row rows[] = {
      {"a close candidate of a likely pair", 0, 0, {{u"中"}, {u"围国", {500, 540}}}, u"中国"},
      {"a far one", 0, 0, {{u"中"}, {u"围国", {100, 149}}, {u"人"}, {u"人"}, {u"人"}}, u"中国人人人"},
      {"an unlikely one", 0, 0, {{u"中"}, {u"围困", {500, 540}}}, u"中围"},
      {"digits are numerals", 0, 0, {{u"3"}, {u"目月", {500, 540}}}, u"3月"},
      {"only in simplified Chinese", 85, 0, {{u"3"}, {u"目月", {500, 540}}}, u"3目"},
      {"capitals are small letters", 85, 0, {{u"A"}, {u"子了", {500, 540}}}, u"A了"},
      {"the text before the line", 0, u'上', {{u"梅海", {500, 540}}, {u"人"}}, u"海人"},
      {"a dash between digits", 0, 0, {{u"1"}, {u"一-", {500, 590}}, {u"2"}}, u"1-2"},
      {"but not beside a word", 0, 0, {{u"1"}, {u"一-", {500, 590}}, {u"人"}}, u"1一人"},
  };
  for (const Row& row : rows) {
    Line line(row.language, PairFile(row.language, pairs));
    line.state().lineContextChar = row.before;
    EXPECT_EQ(line.write(row.characters).read(), row.text) << row.what;
  }
  Line line(0);
  EXPECT_EQ(line.write({{u"中"}, {u"围国", {500, 540}}}).read(), u"中围") << "without a table";
}

TEST(ChineseLine, EachBlockHasTheTableOfItsLastLoad) {
  const std::vector<uint8_t> dictionary = PairFile(0, CharPairs(6000).pair(u'中', u'国', 100));
  Line first(0, dictionary), second(0);
  EXPECT_EQ(first.write({{u"中"}, {u"围国", {500, 540}}}).read(), u"中国");
  EXPECT_EQ(second.write({{u"中"}, {u"围国", {500, 540}}}).read(), u"中围");

  HwrEngine engine(1965328);
  auto* state = static_cast<HwrEngineState*>(engine.block());
  ASSERT_EQ(engine.load(HwrImage(0).bytes(), dictionary), 0);
  EXPECT_NE(CharLmOf(state)->image, nullptr);
  ASSERT_EQ(engine.load(HwrImage(0).bytes()), 0);
  EXPECT_EQ(CharLmOf(state)->image, nullptr);
  ASSERT_EQ(engine.load(HwrImage(3).bytes(), PairFile(3, CharPairs(6000))), 0);
  EXPECT_EQ(CharLmOf(state), nullptr) << "English has no room for one";
}

TEST(ChineseLine, PrefersTheFirstWayToCutIt) {
  Line line(0);
  line.write({{u"女", {600}}, {u"子", {600}}, {u"人", {600}}});
  line.path().strokes(0, 4, u"好", {500}).strokes(4, 2, u"人", {500});
  line.state().postParams.stepFactor = 0;
  EXPECT_EQ(line.read(), u"女子人");
  EXPECT_EQ(line.text(1), u"好人");
}

TEST(ChineseLine, NothingSoWideIsOneCharacter) {
  struct Row {
    const char* what;
    int gap;
    uint16_t olMode;
    std::u16string text;
  };
  const CharPairs pairs = CharPairs(6000).pair(u'我', u'的', 100);
  for (const Row& row : {Row{"side by side", 20, 0, u"重新"}, Row{"as wide as one", -30, 0, u"的"},
                         Row{"unless all are written in one place", 20, 1, u"的"}}) {
    Line line(0, PairFile(0, pairs));
    line.state().olMode = row.olMode;
    line.state().lineContextChar = u'我';
    line.write({{u"重"}, {u"新"}}, row.gap).path().strokes(0, 4, u"的");
    EXPECT_EQ(line.read(), row.text) << row.what;
  }
}

TEST(WordLine, AFlatCharacterIsAsWideAsTwo) {
  for (const auto& [language, flat] : {std::pair{1, u"내"}, {83, u"ふ"}}) {
    Line line(static_cast<uint16_t>(language));
    line.write({{u"나", {600}}, {u"누", {600}}}).path().strokes(0, 4, flat, {100});
    EXPECT_EQ(line.read(), flat);
  }
}

TEST(ChineseLine, ThreeSmallCirclesAreAnEllipsis) {
  for (const auto& [size, text] : {std::pair{30, u"。。。"}, {60, u"口o0"}}) {
    Line line(0);
    int x = 10;
    for (const char16_t* code : {u"O", u"o", u"0"}) {
      line.character(Cross(x, size), size == 60 && *code == 'O' ? u"口" : code);
      x += 90;
    }
    EXPECT_EQ(line.read(), text);
  }
}

TEST(ChineseLine, ACharacterThatWasTakenForTwoIsReadOnceMore) {
  const auto manyStrokes = [](int x) {
    Ink ink;
    for (int i = 0; i < partStrokes; ++i) Stroke(ink, x, 100 + 4 * i, x + 60, 100 + 4 * i);
    return ink;
  };
  struct Row {
    const char* what;
    uint16_t whole;
    int second;
    std::u16string text;
  };
  for (const Row& row : {Row{"as good as its halves", 1000, 40, u"人囊人"}, Row{"worse", 1001, 40, u"人口口人"},
                         Row{"side by side", 500, 70, u"人口口人"}}) {
    Line line(0);
    HwrCharInfo characters[4 * kMaxPathSegs] = {};
    line.state().charInfoOut = characters;
    wholeDistance = row.whole;
    line.character(Cross(10), u"人").character(manyStrokes(100), u"口").character(manyStrokes(100 + row.second), u"口");
    line.character(Cross(300), u"人");
    EXPECT_EQ(line.read(), row.text) << row.what;
    // Whoever asks where a character was written gets all of its strokes, and those behind it their own.
    ASSERT_EQ(line.state().pageCounters[0], row.text.size()) << row.what;
    EXPECT_EQ(characters[1].runLength[0], 3 * partStrokes * (row.text.size() == 3 ? 2 : 1)) << row.what;
    const HcrStrokeInfo& last = line.input().strokes[line.input().strokeCount - 2];
    const uint16_t* ink = line.input().strokePoints + 2 * last.lineFirstPoint;
    EXPECT_EQ(characters[row.text.size() - 1].inkRun[0], ink) << row.what;
  }
}

TEST(CharacterRecords, ManyRunsEndWithOneThatHoldsTheRest) {
  Line line(0);
  HwrCharInfo characters[4 * kMaxPathSegs] = {};
  line.state().charInfoOut = characters;
  Ink ink;
  for (int i = 0; i < 22; ++i) Stroke(ink, 10 + i, 100, 10 + i, 160);
  line.character(ink, u"人");
  HcrPathSeg& seg = line.seg();
  for (seg.primCount = 0; seg.primCount < 11; ++seg.primCount) {
    seg.prims[seg.primCount] = static_cast<uint16_t>(2 * seg.primCount);
  }
  hcrPostFillCharInfo(line.input(), {line.input().paths[0]});
  EXPECT_EQ(characters[0].runCount, 8);
  EXPECT_EQ(characters[0].runLength[6], 3);
  EXPECT_EQ(characters[0].runLength[7], 3 * 7);  // strokes 14 to 20
}

TEST(LatinWords, AreFoundAmongChineseCharacters) {
  struct Row {
    std::u16string text;
    std::vector<std::pair<int, int>> words;  // start and span
  };
  const Row rows[] = {
      {u"我用word写字", {{2, 4}}},
      {u"ab中c", {{0, 4}}},  // a single character was a letter misread
      {u"ab中文", {{0, 2}}},
      {u"在(2.0a版本b", {{1, 5}, {8, 1}}},  // marks and digits before the first letter belong to it
      {u"中文2", {}},
      {u"人人a中文b中文c中文d中文e中文f中文g", {{2, 1}, {5, 1}, {8, 1}, {11, 1}, {14, 1}, {17, 1}, {20, 1}}},
  };
  for (const Row& row : rows) {
    Line line(0, {}, 0x3F);
    int x = 0;
    for (char16_t c : row.text) line.character(Cross(x += 80), {c});
    HcrSegCandRecord record = {};
    *std::copy(row.text.begin(), row.text.end(), record.cand[0]) = 0xFFFF;
    record.candCount = 1;
    const TextPlaces places{line.input().paths[0]};
    ListLatinWords(line.input(), record, places);
    const HwrEngineState& state = line.state();
    std::vector<std::pair<int, int>> words;
    for (int i = 0; i < state.wordRegionCount; ++i) {
      words.emplace_back(state.wordRegions[i].start, state.wordRegions[i].span);
      EXPECT_EQ(state.wordRegions[i].pointCount, 6 * state.wordRegions[i].span + 1);
    }
    EXPECT_EQ(words, row.words);
    if (words.empty()) continue;

    // A list that is full stays as it is, and so does one whose ink fills the area.
    line.state().wordRegionCount = 12;
    ListLatinWords(line.input(), record, places);
    EXPECT_EQ(state.wordRegionCount, 12);
    line.state().wordRegionCount = 1;
    line.state().wordRegions[0].pointCount = kMaxInkPairs - 2;
    ListLatinWords(line.input(), record, places);
    EXPECT_EQ(state.wordRegionCount, 1);
  }
}

std::vector<uint8_t> WordFile(uint16_t language, const DictionaryImage& words) {
  const std::vector<uint8_t> image = words.wide(200);
  return HwrImage(language)
      .section(2, ByteWriter().le32(static_cast<uint32_t>(image.size())).add(image).bytes())
      .bytes();
}

TEST(WordLine, TheDictionaryPutsASyllableRight) {
  DictionaryImage korean;
  for (const char16_t* syllable : {u"학", u"힉", u"교", u"가", u"다", u"기"}) korean.word(syllable, 4000, 500);
  korean.word(u"학교", 300).word(u"가다", 300).pair(u"", u"학교", 100).pair(u"학교", u"가다", 100);
  korean.pair(u"힉", u"교", 4500);
  const std::vector<Character> school = {{u"힉학", {500, 560}}, {u"교"}, {u"기가", {500, 560}}, {u"다"}};
  Line line(1, WordFile(1, korean));
  EXPECT_EQ(line.write(school).read(), u"학교가다");
  std::set<std::u16string> texts;
  for (int i = 0; i < 4; ++i) texts.insert(line.text(i));
  EXPECT_EQ(texts, (std::set<std::u16string>{u"학교가다", u"학교기다", u"힉교가다", u"힉교기다"}));
  EXPECT_EQ(line.text(4), u"-") << "other words make no other text";
  EXPECT_EQ(Line(1).write(school).read(), u"힉교기다") << "without a dictionary";

  DictionaryImage japanese;
  for (const char16_t* kana : {u"日", u"目", u"本", u"木"}) japanese.word(kana, 4000, 500);
  japanese.word(u"日本", 300).pair(u"", u"日本", 100).pair(u"目", u"木", 4500);
  const std::vector<Character> country = {{u"目日", {500, 560}}, {u"木本", {500, 560}}};
  EXPECT_EQ(Line(83, WordFile(83, japanese)).write(country).read(), u"日本");
  EXPECT_EQ(Line(83).write(country).read(), u"目木");
}

TEST(WordLine, AWideGapBecomesASpace) {
  const auto read = [](int gap, uint16_t refSize) {
    Line line(1);
    line.state().refSize = refSize;
    line.character(Cross(10), u"학").character(Cross(75), u"교").character(Cross(135 + gap), u"가");
    line.character(Cross(200 + gap), u"다");
    return line.read();
  };
  EXPECT_EQ(read(60, 50), u"학교 가다");
  EXPECT_EQ(read(5, 50), u"학교가다");
  EXPECT_EQ(read(60, 100), u"학교가다") << "less than a character";
}

TEST(WordCase, LettersOfOneShapeFollowTheOthers) {
  struct Row {
    uint16_t language, range;
    std::u16string text, fixed;
  };
  const Row rows[] = {
      {0, 3, u"wOrd", u"word"}, {0, 3, u"HoT Cup", u"HOT Cup"}, {0, 3, u"Ok", u"Ok"},     {0, 3, u"aO中bO", u"aO中bO"},
      {0, 1, u"wOrd", u"wOrd"}, {10, 3, u"wOrd", u"wOrd"},      {0, 3, u"KOOs", u"KOOS"},
  };
  for (const Row& row : rows) {
    HwrEngineState state = {};
    state.language = row.language;
    state.rangeFlags = row.range;
    uint16_t text[24];
    std::copy(row.text.begin(), row.text.end(), text);
    hcrPostFixWordCase(text, static_cast<int>(row.text.size()), state);
    EXPECT_EQ(std::u16string(text, text + row.text.size()), row.fixed);
  }
}

// Whatever a dictionary file says, it is refused or gives a text.
TEST(LineDamage, ADictionaryFileMayBeCutOrWrong) {
  const auto pairs = CharPairs(900).pair(u'学', u'校', 100).pair(u'校', u'人', 100).pair(u'校', u'学', 10);
  DictionaryImage words;
  words.word(u"학", 40, 5).word(u"교", 40, 5).word(u"학교", 30).pair(u"학", u"교", 15);
  for (const auto& [language, whole] : {std::pair{0, PairFile(0, pairs)}, {1, WordFile(1, words)}}) {
    const auto use = [&, id = static_cast<uint16_t>(language)](const std::vector<uint8_t>& dictionary) {
      Line line(id, dictionary);
      if (line.status != 0) return line.status == kHwrBadDictionary || line.status == kHwrBadWords;
      id == 0 ? line.write({{u"字学"}, {u"校"}, {u"学"}}) : line.write({{u"힉학"}, {u"교"}, {u"학"}});
      return line.read().size() == 3;
    };
    for (size_t i = 0; i < whole.size(); ++i) {
      EXPECT_TRUE(use({whole.begin(), whole.begin() + static_cast<long>(i)})) << i;
      std::vector<uint8_t> damaged = whole;
      damaged[i] ^= 0xFF;
      EXPECT_TRUE(use(damaged)) << i;
    }
  }
}

// Paths up to every limit, of any candidates.
TEST(LineDamage, AnyCandidatesGiveAText) {
  constexpr char16_t kCodes[] = u"0123一二-,. oOIlZzC中国가나ぁシ。、'\"abcXYZ()|";
  std::mt19937 random(1);
  const auto below = [&](size_t end) { return static_cast<int>(random() % end); };
  uint16_t result[974];
  HwrCharInfo characters[4 * kMaxPathSegs];
  for (uint16_t language : {0, 85, 1, 83}) {
    for (int round = 0; round < 60; ++round) {
      Line line(language, {}, static_cast<uint16_t>(random()));
      line.state().charInfoOut = characters;
      line.state().resultBuffer = result;
      const auto candidates = [&] {
        std::u16string codes;
        for (int i = below(kMaxSegCands); i >= 0; --i)
          codes += kCodes[static_cast<size_t>(below(std::size(kCodes) - 1))];
        return codes;
      };
      const int count = 1 + below(kMaxPathSegs);
      for (int i = 0; i < count; ++i) {
        Ink ink;
        const int x = below(3900);
        for (int k = below(7); k >= 0; --k) {
          ink.point(x + below(99), below(200));
          if (below(4)) ink.point(x + below(99), below(200));
          ink.up();
        }
        line.character(ink, candidates());
      }
      const int strokes = line.input().strokeCount;
      while (line.input().pathCount < kLinePaths) {
        line.path();
        for (int i = below(kMaxPathSegs); i >= 0; --i) {
          const int first = below(static_cast<size_t>(strokes));
          line.strokes(first, std::min(strokes - first, below(kMaxSegStrokes + 1)), candidates());
        }
      }
      EXPECT_EQ(hcrPostprocForTextCK(&line.input()), 0);
      EXPECT_EQ(hcrPostprocForLines(&line.state(), static_cast<int16_t>(1 + below(4))), 0);
    }
  }
}

}  // namespace

// A recogniser that knows two characters: by how much ink there is.
void ReadCharacter(HwrEngineState*, uint16_t* ink, int pairCount, uint16_t* codes, uint16_t* dists) {
  std::fill_n(codes, kMaxCandidates, uint16_t{0xFFFF});
  std::fill_n(dists, kMaxCandidates, uint16_t{0xFFFF});
  const bool isPart = pairCount <= 3 * partStrokes + 1;
  codes[0] = isPart ? u'口' : u'囊';
  dists[0] = isPart ? partDistance : wholeDistance;
  ink[0] = 0;
}
