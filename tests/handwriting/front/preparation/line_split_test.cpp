// Where the lines of a page end, and how a line on a slope is made level.
#include "handwriting/front/preparation/line_split.h"

#include <gtest/gtest.h>

#include "handwriting/front/preparation/deskew.h"
#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/ground/engine_state.h"
#include "tests/support/drawn_hangul.h"
#include "tests/support/drawn_line.h"

namespace {

// page points at the strokes and stats of the same object, so a copied Page would still work on
// the stats of the first one. The constructor scans the strokes before anything else can run, so
// their boxes are there when split calls hcrLineSegment.
struct Page {
  Ink ink;
  std::vector<HcrStrokeInfo> strokes{kPageStrokes};
  HcrStrokeStats stats = {};
  HcrPrepPageInfo page = {};

  Page(uint16_t language, Ink written) : ink(std::move(written)) {
    page.page = {ink.data(), strokes.data(), static_cast<int16_t>(ink.pairs()), 0};
    page.stats = &stats;
    page.language = language;
    page.refSize = 60;
    page.recogKind = 3;
    EXPECT_EQ(hcrScanStrokeBoxes(&page.page, &stats, kPageStrokes, InkScan::kPage), 0);
    for (HcrStrokeInfo& s : strokes) s.lineFirstPoint = s.pageFirstPoint;
  }
  // The ends are running counts of strokes: {12, 20} means that strokes 0 to 11 are the first line
  // and 12 to 19 the second.
  std::vector<int> split() {
    EXPECT_EQ(hcrLineSegment(&page), 0);
    return {page.lineEnd, page.lineEnd + page.lineCount};
  }
};

// Crosses of two strokes, 100 units apart.
Ink& WriteCrosses(Ink& ink, int count, int top, int step = 100) {
  // A cross is 80 units wide and high, which leaves 20 between neighbours at the default step. Its
  // two strokes make six crosses count as 12. The ink is returned so that one call can be nested
  // in another to add a line below.
  for (int i = 0; i < count; ++i) {
    const int left = 40 + i * step;
    ink.line(left, top + 40, left + 80, top + 40).up().line(left + 40, top, left + 40, top + 80).up();
  }
  return ink;
}

// Korean words, one below the other.
Ink Words(std::initializer_list<std::u16string_view> words) {
  // The fixed seed and a shake of 0 keep the drawing the same from run to run, so the rows can
  // name exact stroke numbers.
  std::mt19937 random(1);
  LineHand hand;
  hand.shake = 0;
  DrawnLine page;
  for (std::u16string_view word : words) {
    std::vector<DrawnCharacter> syllables;
    for (char16_t c : word) syllables.push_back(HangulWriter::syllable(c));
    DrawLine(syllables, hand, random, &page);
    hand.top += 1.3 * hand.size;
  }
  return page.ink;
}

TEST(LineSplit, FindsTheLinesOfAPage) {
  Ink one, two, five, bars, tap, flatPair, dotted;
  WriteCrosses(one, 6, 100);
  WriteCrosses(WriteCrosses(two, 6, 100), 4, 320);
  for (int line = 0; line < 5; ++line) WriteCrosses(five, 5, 60 + 200 * line);
  for (int y : {100, 130, 160}) bars.line(100, y, 180, y).up();
  for (int y : {100, 130}) flatPair.line(100, y, 180, y).up();
  tap.point(50, 50).up();
  // The upper crosses end at y = 180, the dots run from 190 to 210 and the lower crosses start at
  // 250. The dots are nearer to the upper line and count with it: 6 + 4 = 10 strokes, then 6 more
  // make 16.
  WriteCrosses(dotted, 3, 100);
  for (int x : {240, 265, 290, 315}) dotted.line(x, 190, x + 5, 210).up();
  WriteCrosses(dotted, 3, 250);
  // The upright ends at y = 110 and the foot begins at 135, so a band 25 units high has no ink. It
  // must not be taken for the space between two lines: 3 strokes above and 2 below stay one line
  // of 5.
  Ink wideFoot = Ink().line(32, 60, 110, 60).line(110, 60, 105, 100).up();  // 것
  wideFoot.line(115, 80, 150, 80).up().line(150, 50, 150, 110).up();
  wideFoot.line(100, 135, 40, 175).up().line(95, 140, 160, 178).up();
  Ink doubleFoot = Ink().arc(62, 80, 22, 0, 360).up().line(152, 50, 152, 115).up();  // 있
  for (int x : {45, 115}) doubleFoot.line(x + 30, 125, x, 171).up().line(x + 25, 140, x + 50, 181).up();
  struct Row {
    const char* what;
    uint16_t language;
    Ink ink;
    std::vector<int> ends;
  };
  // Five rows of crosses have 10 strokes each, yet just four ends are expected: the last line runs
  // from stroke 30 to 50 and holds both remaining rows.
  const Row rows[] = {
      {"a line", 0, one, {12}},
      {"two lines", 0, two, {12, 20}},
      {"in Japanese", 83, two, {12, 20}},
      {"in Korean", 1, two, {12, 20}},
      {"in English", 3, two, {12, 20}},
      {"two short words", 1, Words({u"나도", u"같이"}), {7, 15}},
      {"a dot begins the second", 1, Words({u"다음", u"합니다"}), {9, 24}},
      {"the fourth line takes the fifth", 0, five, {10, 20, 30, 50}},
      {"the foot of a syllable", 1, Words({u"흘"}), {7}},
      {"a wide one", 1, wideFoot, {5}},
      {"one of two letters", 1, doubleFoot, {6}},
      {"the dots below a character", 0, dotted, {10, 16}},
      {"three bars are a character", 0, bars, {3}},
      {"two as well", 3, flatPair, {2}},
      {"a tap", 0, tap, {1}},
  };
  for (const Row& row : rows) EXPECT_EQ(Page(row.language, row.ink).split(), row.ends) << row.what;
}

TEST(LineSplit, OffersASecondSplit) {
  // A wide upper part, and little below: one line for the rule, but it may be two.
  Page page(0, Ink()
                   .line(100, 100, 100, 180)
                   .up()
                   .line(140, 100, 140, 180)
                   .up()
                   .line(100, 200, 100, 280)
                   .up()
                   .line(140, 200, 140, 280)
                   .up());
  // The first split keeps all 4 strokes in one line. The alternative has its own count and ends,
  // and cuts at the gap between y = 180 and 200, after stroke 2.
  EXPECT_EQ(page.split(), std::vector<int>({4}));
  EXPECT_EQ(page.page.lineCountAlt, 2);
  EXPECT_EQ(page.page.lineEndAlt[0], 2);
  EXPECT_EQ(page.page.lineEndAlt[1], 4);
}

TEST(LineSplit, RefusesLinesThatAreTooLong) {
  // The scan in the constructor still accepts 193 strokes; it is hcrLineSegment that refuses them
  // as one line, and it offers no second split either.
  Ink dense;
  for (int i = 0; i < 193; ++i) dense.line(10 + 4 * i, 100, 10 + 4 * i, 160).up();
  Page long193(0, dense);
  EXPECT_EQ(hcrLineSegment(&long193.page), kHcrLineTooLong);
  EXPECT_EQ(long193.page.lineCountAlt, 0);
  Page english(10, Ink().point(1, 1).up());
  EXPECT_EQ(hcrLineSegment(&english.page), kHcrNoLineRule);
}

TEST(Deskew, LevelsALineOnASlope) {
  // Ten uprights, 60 units apart, whose tops follow the slope. With 0.2 and a top of 100 they
  // begin at y = 108 for x = 40 and at 216 for x = 580.
  const auto row = [](double slope, int top) {
    Ink ink;
    for (int i = 0; i < 10; ++i) {
      const int x = 40 + 60 * i, y = top + static_cast<int>(slope * x);
      ink.line(x, y, x, y + 40).up();
    }
    return ink;
  };
  struct Row {
    const char* what;
    Ink ink;
    bool isLevelled;
  };
  // The last row is steeper than the two that are levelled, so its place decides and not its
  // slope: its first stroke runs from y = 4078 to 4118.
  const Row rows[] = {
      {"down to the right", row(0.2, 100), true},
      {"up to the right", row(-0.2, 300), true},
      {"level", row(0, 100), false},
      {"hardly sloping", row(0.05, 100), false},
      {"a point", Ink().point(5, 5).up(), false},
      {"one that would leave the area", row(-0.3, 4090), false},
  };
  for (const Row& r : rows) {
    Page page(0, r.ink);
    std::vector<uint16_t> out(page.ink.words().size());
    HcrPrepLineInfo line = {};
    line.line = page.page.page;
    line.out.points = out.data();
    ASSERT_EQ(NormalizeRotate(&line), r.isLevelled) << r.what;
    if (!r.isLevelled) continue;
    // The scan writes the new boxes over those of the sloping line, so the checks below read
    // page.strokes as the levelled line. The point count is unchanged, since turning a line moves
    // points and removes none.
    HcrInkSet levelled = {out.data(), page.strokes.data(), line.line.pointCount, 0};
    HcrStrokeStats stats = {};
    hcrScanStrokeBoxes(&levelled, &stats, kPageStrokes, InkScan::kLine);
    // Before the call these two tops lie 108 apart in both levelled rows. The line measures 540
    // across and about 551 along the slope, a difference that the 25 allowed for its end leaves
    // room for.
    EXPECT_NEAR(page.strokes[0].y0, page.strokes[9].y0, 12) << r.what;
    EXPECT_EQ(page.strokes[0].x0, 40) << r.what << ", beginning where it was";
    EXPECT_NEAR(page.strokes[9].x0, 40 + 60 * 9, 25) << r.what << ", as long as it was";
  }
}

}  // namespace
