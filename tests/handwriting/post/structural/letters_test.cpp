// Letters by their strokes, their accents and their neighbours.
#include <gtest/gtest.h>

#include "handwriting/post/structural/accent_pairs.h"
#include "handwriting/post/structural/general_rules.h"
#include "handwriting/post/structural/look_alikes.h"
#include "handwriting/post/structural/russian_rules.h"
#include "tests/support/judged_character.h"
#include "tests/support/stroke_lines.h"

namespace {

// A table case for one written character. The loop puts ink and candidates into a PostUnit, sets
// the language, has Judge run a rule and compares the whole candidate list, so a row also shows
// what must stay. A list may grow: u"o" becomes u"óo".
struct Row {
  const char* what;
  uint16_t language;
  Ink ink;
  std::u16string before, after;
  // The defaults let a row leave its scores out, and an empty `scores` tells the loop to compare
  // the codes alone.
  std::vector<uint16_t> scores = {}, scoresAfter = {};
};

const Ink kO = Circle(500, 400, 100);
const Ink kBar = Line(500, 300, 500, 600);
// A letter with a mark above it.
Ink Marked(const Ink& mark) { return Join({Circle(500, 500, 100), mark}); }

// The slant of the mark picks the accent. From (480, 350) to (520, 310) the stroke rises to the
// right and é comes first; from (480, 310) to (520, 350) it falls and è does. The same rising mark
// over u"o" adds ó for language 36.
TEST(LookAlikes, OfOneCharacter) {
  const Row rows[] = {
      {"an l in two strokes", 0, Join({kBar, Line(450, 450, 550, 450)}), u"ltx", u"tlx"},
      {"an i without its dot", 0, kBar, u"il", u"li"},
      {"an o that doesn't close", 0, Ink().arc(500, 400, 100, -45, -300).up(), u"oc", u"co"},
      {"the only candidate stays", 0, kBar, u"i", u"i"},
      {"a comma that runs right", 0, Line(500, 500, 510, 510), u",x", u".x"},
      {"a score that tells nothing", 0, kO, u"大小人", u"大小人", {10, 1000, 1000}, {10, 11, 12}},
      {"behind a candidate that was cut", 0, kO, u"大小人", u"大小人", {10, 0xFFFF, 1000}, {10, 0xFFFF, 0xFFFF}},
      {"a plain letter under an accent", 0, Marked(Line(480, 350, 520, 310)), u"eé", u"ée"},
      {"and the accent of its language", 36, Marked(Line(480, 350, 520, 310)), u"o", u"óo"},
      {"two dots", 29, Join({kO, Line(460, 250, 462, 250, 1), Line(540, 250, 542, 250, 1)}), u"o", u"öo"},
      {"the wrong accent", 0, Marked(Line(480, 310, 520, 350)), u"éè", u"èé"},
  };
  for (const Row& row : rows) {
    PostUnit unit(0, 0x03);
    unit.state().language = row.language;
    unit.character(row.ink, row.before, row.scores);
    Judge(&unit, 0, CharComSymPost);
    EXPECT_EQ(unit.codes(), row.after) << row.what;
    if (row.scores.empty()) continue;
    // Scores of 10, 1000, 1000 are expected to close up to 10, 11, 12. With 0xFFFF in second place
    // the third becomes 0xFFFF as well.
    EXPECT_EQ(unit.scores(), row.scoresAfter) << row.what;
  }
}

// A dot too far from its letter belongs to the next character, in a line.
TEST(LookAlikes, TwoCharactersTakenForOne) {
  const Ink dot = Line(580, 595, 582, 598, 1);
  const Ink oneAndThree = Join({kBar, Bent({{580, 300}, {640, 350}, {600, 450}, {640, 600}})});
  struct Split {
    const char* what;
    uint16_t kind;
    Ink ink;
    std::u16string before, first, second;
    // Strokes are numbered through the whole line. The character before takes stroke 0, so a bar
    // written first is stroke 1, and a bar written after its dot is stroke 2.
    int firstStroke;
  };
  const Split rows[] = {
      {"r and a full stop", 2, Join({kBar, dot}), u"nx", u"r", u".", 1},
      {"the dot written first", 2, Join({dot, kBar}), u"n", u"r", u".", 2},
      {"13", 2, oneAndThree, u"B8", u"1", u"3", 1},
      {"a single character stays whole", 0, oneAndThree, u"B8", u"B8", u"大", 1},
  };
  for (const Split& row : rows) {
    PostUnit unit(0, 0x07);
    unit.input().recogKind = row.kind;
    // The neighbour behind shows whether the line moved up correctly: 大 stays at index 2 while the
    // character is whole and goes to index 3 after a split.
    unit.character(Line(100, 300, 300, 600), u"小").character(row.ink, row.before).character(kO, u"大");
    // A split has to share this span between its halves, so the sum checked below stays 2.
    unit.seg(1).groupSpan = 2;
    int added = 0;
    // `added` is copied inside the callback, after the rule has set it, because the StruChar is at
    // hand only there.
    Judge(&unit, 1, [&](StruChar* c) {
      CharComSymPost(c);
      added = c->added;
    });
    const bool split = row.kind != 0;
    EXPECT_EQ(unit.codes(1), row.first) << row.what;
    EXPECT_EQ(unit.codes(2), row.second) << row.what;
    EXPECT_EQ(unit.codes(2 + split), u"大");
    EXPECT_EQ(unit.input().paths[0].segCount, 3 + split);
    EXPECT_EQ(added, split);
    if (!split) continue;
    EXPECT_EQ(unit.seg(1).prims[0], row.firstStroke) << row.what;
    EXPECT_EQ(unit.seg(1).groupSpan + unit.seg(2).groupSpan, 2);
  }
}

// In the roof both strokes start near the middle at 300 and fall outwards to 350, which gives ê.
// In the caron they lie low in the middle and high outside, which gives ě. The new letter goes in
// front and è stays behind it.
TEST(Accents, OfTwoStrokes) {
  const Ink letter = Circle(500, 600, 150);
  const Row rows[] = {
      {"a roof", 18, Join({Line(490, 300, 440, 350), Line(510, 300, 560, 350), letter}), u"è", u"êè"},
      {"a caron", 26, Join({Line(440, 300, 490, 350), Line(510, 350, 560, 300), letter}), u"è", u"ěè"},
      {"a language without it", 26, Join({Line(490, 300, 440, 350), Line(510, 300, 560, 350), letter}), u"è", u"è"},
      {"dots, written last", 36, Join({letter, Line(400, 300, 402, 301, 1), Line(600, 300, 602, 301, 1)}), u"ó", u"öó"},
      {"one stroke has no accent", 18, letter, u"è", u"è"},
  };
  for (const Row& row : rows) {
    PostUnit unit(0);
    unit.state().language = row.language;
    unit.character(row.ink, row.before);
    Judge(&unit, 0, [&](StruChar* c) { hcrHatShapeRules(*c, 0, row.before[0]); });
    EXPECT_EQ(unit.codes(), row.after) << row.what;
  }
}

TEST(RussianRules, ByStrokesAndAccents) {
  const Ink twoDots = Join({Circle(500, 600, 150), Line(400, 300, 402, 301, 1), Line(600, 300, 602, 301, 1)});
  const Row rows[] = {
      {"an о that closes", 9, Circle(500, 500, 150), u"Оо", u"Оо"},
      {"one that doesn't", 9, Ink().arc(500, 400, 100, -45, -300).up(), u"ос", u"со"},
      {"two dots", 9, twoDots, u"её", u"ёе"},
      {"a comma that runs right", 9, Line(500, 500, 510, 510), u",х", u".х"},
      {"scores", 9, kO, u"абв", u"абв", {120, 1000, 1000}, {120, 121, 122}},
  };
  for (const Row& row : rows) {
    PostUnit unit(0);
    unit.state().language = row.language;
    unit.character(row.ink, row.before, row.scores);
    Judge(&unit, 0, [](StruChar* c) { hcrRusCharRules(*c); });
    EXPECT_EQ(unit.codes(), row.after) << row.what;
    if (row.scores.empty()) continue;
    EXPECT_EQ(unit.scores(), row.scoresAfter) << row.what;
  }
}

// In a line whose small letters are 300 tall, from 400 to 700.
TEST(GeneralRules, ByPlaceInTheLine) {
  // The circle from 420 to 700 nearly fills the small-letter band, so o leads and h goes last. The
  // tail down to 1000 reaches 300 below the foot of the line, which speaks for q. The speck from
  // 690 to 700 brings up the full stop, but only if the list offers one.
  const Row rows[] = {
      {"a small letter", 3, Circle(900, 560, 140), u"ho4", u"o4h"},
      {"one with a descender", 3, Join({Circle(900, 550, 130), Line(1030, 450, 1000, 1000)}), u"aqu", u"qau"},
      {"a speck", 3, Line(900, 690, 905, 700, 1), u"x.,", u".,"},
      {"a speck that is no mark", 3, Line(900, 690, 905, 700, 1), u"xy", u"xy"},
  };
  for (const Row& row : rows) {
    PostUnit unit(0, 0, 1000);
    unit.state().language = row.language;
    unit.character(Line(100, 200, 200, 700), u"l").character(Circle(400, 550, 150), u"x");
    unit.character(Circle(700, 550, 150), u"x").character(row.ink, row.before);
    Judge(&unit, 3, CommonPostProcbyChar);
    EXPECT_EQ(unit.codes(3), row.after) << row.what;
  }
}

}  // namespace
