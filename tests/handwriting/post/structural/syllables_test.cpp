// Korean syllables and Japanese characters by their strokes and their neighbours.
#include <gtest/gtest.h>

#include "handwriting/post/structural/structural_post.h"
#include "tests/support/post_unit.h"
#include "tests/support/stroke_lines.h"

namespace {

constexpr uint16_t kDigits = 0x04;

struct Row {
  const char* what;
  Ink ink;
  std::u16string before, after;
};

// The circle or the hook stands left of the stem at 600. With the stem the circle forms 이 and the
// hook forms 니, so rows can swap the left part and keep the right one.
const Ink kCircle = Circle(400, 500, 100);
const Ink kStem = Line(600, 300, 600, 700);
const Ink kHook = Bent({{300, 400}, {300, 600}, {500, 600}});

TEST(KoreanRules, OneCharacter) {
  // A closed circle contradicts the ㄴ of 니, which falls one place behind 나, while the open hook
  // leaves the order alone. The level line becomes a space only when the list offers one. Two taps
  // bring in a colon that wasn't listed, and x falls out: u"ix" becomes u":i".
  const Row rows[] = {
      {"a circle is no ㄴ", Join({kCircle, kStem}), u"니나기", u"나니기"},
      {"an open letter is none", Join({kHook, kStem}), u"니나", u"니나"},
      {"a stem is no ㅇ", Join({Line(300, 300, 300, 700), kStem}), u"아가", u"가아"},
      {"a four through a stem", Join({Line(300, 500, 600, 500), Line(450, 300, 450, 900)}), u"니4", u"4니"},
      {"a level line is a space", Bent({{100, 500}, {500, 480}, {900, 500}}), u"n ", u" n"},
      {"unless it isn't offered", Bent({{100, 500}, {500, 480}, {900, 500}}), u"nx", u"nx"},
      {"a narrow o", Bent({{500, 300}, {450, 500}, {500, 700}, {550, 500}, {500, 300}}), u"o0", u"0o"},
      {"two taps", Join({Tap(500, 300), Tap(500, 500)}), u"ix", u":i"},
  };
  for (const Row& row : rows) {
    PostUnit unit(1);
    unit.character(row.ink, row.before);
    hcrStructuralPostProcKor(&unit.input());
    EXPECT_EQ(unit.codes(), row.after) << row.what;
  }
}

// Where only Korean or editing is read, a speck is a slip of the pen.
TEST(KoreanRules, ASpeckIsNothing) {
  // 0x24 is 0x20 with the digit bit added. A speck might then be meant, so the character stays; in
  // the other two ranges it is removed and the path is left empty.
  for (uint16_t range : {0x20, 0x200, 0x24}) {
    PostUnit unit(1, range);
    unit.character(Line(500, 500, 502, 502, 1), u"가나");
    hcrStructuralPostProcKor(&unit.input());
    EXPECT_EQ(unit.input().paths[0].segCount, range == 0x24 ? 1 : 0);
  }
}

TEST(KoreanRules, ACircleAndAStemBetweenDigits) {
  struct Number {
    std::u16string next;
    uint16_t range;
    std::u16string codes;
  };
  // The split into 0 and 1 needs both a digit range and a digit behind. A capital O passes for a
  // digit there, but 가 doesn't, and without the range even a 7 leaves 이 whole.
  for (const Number& row :
       {Number{u"7", kDigits, u"0"}, {u"O", kDigits, u"0"}, {u"가", kDigits, u"이"}, {u"7", 0, u"이"}}) {
    PostUnit unit(1, row.range);
    unit.input().recogKind = 2;
    unit.character(Join({kCircle, kStem}), u"이").character(Line(800, 300, 900, 700), row.next);
    hcrStructuralPostProcKor(&unit.input());
    EXPECT_EQ(unit.codes(0), row.codes);
    // After a split the new 1 stands at index 1 and the old neighbour has moved on to index 2.
    // Without one the neighbour is still at index 1.
    EXPECT_EQ(unit.codes(1), row.codes == u"0" ? u"1" : row.next);
  }
}

TEST(JapaneseRules, OneCharacter) {
  const Ink three = Join({Line(100, 100, 300, 100), Line(100, 200, 300, 200), Line(100, 300, 300, 300)});
  const Row rows[] = {
      {"three strokes are more than one takes", three, u"一大人", u"大一人"},
      {"a small kana is low", Join({Line(300, 100, 300, 390), Line(200, 200, 400, 200), Line(250, 100, 260, 150)}),
       u"や大ゃ", u"ゃ大や"},
      {"h and ん stand together", Bent({{300, 100}, {300, 500}, {350, 400}, {400, 500}}), u"大h木水ん", u"大hん木"},
  };
  for (const Row& row : rows) {
    PostUnit unit(83);
    unit.character(row.ink, row.before);
    hcrStructuralPostProcJpn(&unit.input());
    EXPECT_EQ(unit.codes(), row.after) << row.what;
  }
}

TEST(JapaneseRules, ByTheNeighbours) {
  const Ink tall = Join({Line(100, 100, 300, 100), Line(200, 100, 200, 400)});
  // The left stroke ends at 250 and the right one at 400, a shape that り and リ share. The first
  // two rows use the same ink, so the neighbours have to decide.
  const Ink two = Join({Line(450, 100, 450, 250), Line(550, 100, 550, 400)});
  const Ink small = Bent({{450, 300}, {550, 300}, {540, 380}});
  struct Line3 {
    const char* what;
    std::u16string previous;
    Ink ink;
    std::u16string before, next, first;
  };
  const Line3 rows[] = {
      {"between hiragana", u"あ", two, u"リ川", u"い", u"り"},
      {"between katakana", u"ア", two, u"りソ", u"カ", u"リ"},
      {"a small letter", u"あ", small, u"や川", u"い", u"ゃ"},
      {"a full one", u"あ", Join({Line(450, 100, 550, 100), Line(500, 100, 500, 400)}), u"ィ川", u"木", u"イ"},
  };
  for (const Line3& row : rows) {
    PostUnit unit(83);
    unit.character(tall, row.previous).character(row.ink, row.before);
    unit.character(Join({Line(700, 100, 900, 100), Line(800, 100, 800, 400)}), row.next);
    hcrStructuralPostProcJpn(&unit.input());
    // Only the leading candidate matters here, and it may be one that the list didn't offer, such
    // as り for u"リ川".
    EXPECT_EQ(unit.codes(1).substr(0, 1), row.first) << row.what;
  }
}

// What has no code would end the text there.
TEST(JapaneseRules, ASmallKanaAtTheEndGivesWayToTheFullOne) {
  PostUnit unit(83);
  unit.character(Join({Line(100, 100, 300, 100), Line(200, 100, 200, 400)}), u"木");
  // The character is 450 tall beside a 木 of 300, too large for a small kana. The full あ moves to
  // the front and ぁ leaves the list.
  unit.character(Join({Line(400, 150, 600, 150), Line(500, 100, 500, 550), Line(450, 300, 560, 500)}), u"^あぁ");
  hcrStructuralPostProcJpn(&unit.input());
  EXPECT_EQ(unit.codes(1), u"あ^");
}

// Two strokes beside a digit that were taken for a box.
TEST(JapaneseRules, TwelveIsNoMouth) {
  PostUnit unit(83, kDigits);
  unit.input().recogKind = 2;
  // An upright stroke and then one bent like a 2, which together can pass for the box of 口.
  unit.character(Join({Line(100, 100, 100, 400), Bent({{150, 100}, {250, 200}, {150, 400}, {250, 400}})}), u"口日");
  unit.character(Line(400, 100, 420, 400), u"5");
  hcrStructuralPostProcJpn(&unit.input());
  // The split moves the 5 from index 1 to index 2. The first two lists are joined whole, so they
  // must hold nothing but 1 and 2, while the third is cut to its first candidate.
  EXPECT_EQ(unit.codes(0) + unit.codes(1) + unit.codes(2).substr(0, 1), u"125");
}

}  // namespace
