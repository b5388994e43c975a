// Rules for ranges that mix kinds of characters. One shape can then be a character, a letter, a digit, a punctuation
// mark or an editing gesture: a level line is 一, "-", "_" or a space, an upright one "1", "l", "|" or "I".
//
// Both cascades run over the same list, and each rule looks at the top that the ones before it left.
#include <algorithm>
#include <cstdlib>
#include <string_view>

#include "handwriting/characters/rules.h"

namespace {

// The lists of a cascade grow from shared pieces.
#define SMALL_ONE_STROKE u"abcdefghklmnopqrstuvwxyz"
#define CAPITAL_ONE_STROKE u"ABCDGIJKLMNOPQRSTUVWXYZ"
#define DIGITS_ONE_STROKE u"123467890"
#define SYMBOLS_ONE_STROKE u",\u3002\u3001'(\u3008\u00B7\u3009)-./>_<@&~`\\|^{}\u02CA][\r\x1E \b"
#define MORE_ONE_STROKE u"+*\u00B1\u00D7$"
#define LETTERS_TWO_STROKES u"BDGKMNPQRTXYZfijkptxdVJzabghnuyq"
#define LETTERS_THREE_STROKES u"AEFGHIKkYNBR"
#define SYMBOLS_TWO_STROKES u"?!\":;\u300A\u300B=$][+\u00D7\uFFE1&@^{}"
#define SYMBOLS_THREE_STROKES u"\u2026*\u00F7\u00B1\u20AC%$@"
#define SYMBOLS_FOUR_STROKES u"\uFFE5#*%"

#define ONE_STROKE SMALL_ONE_STROKE CAPITAL_ONE_STROKE DIGITS_ONE_STROKE SYMBOLS_ONE_STROKE MORE_ONE_STROKE
#define TWO_STROKES \
  LETTERS_TWO_STROKES LETTERS_THREE_STROKES u"457" SYMBOLS_TWO_STROKES SYMBOLS_THREE_STROKES SYMBOLS_FOUR_STROKES
#define THREE_STROKES LETTERS_THREE_STROKES SYMBOLS_THREE_STROKES SYMBOLS_FOUR_STROKES
// Not written with four strokes or more, one "H" apart.
#define FEW_STROKES                                                        \
  SMALL_ONE_STROKE CAPITAL_ONE_STROKE DIGITS_ONE_STROKE SYMBOLS_ONE_STROKE \
      LETTERS_TWO_STROKES u"457" SYMBOLS_TWO_STROKES

constexpr std::u16string_view kChineseByStrokes[] = {ONE_STROKE u"\u4E59", TWO_STROKES u"\u535C", THREE_STROKES,
                                                     SYMBOLS_FOUR_STROKES};
constexpr std::u16string_view kKoreanByStrokes[] = {ONE_STROKE, TWO_STROKES u"\uB2C8\uAE30 ", THREE_STROKES u"\uB098",
                                                    SYMBOLS_FOUR_STROKES u"\uB2E4"};
constexpr std::u16string_view kNotFourStrokes = FEW_STROKES u"H";
constexpr std::u16string_view kNotManyStrokes =
    FEW_STROKES LETTERS_TWO_STROKES LETTERS_THREE_STROKES SYMBOLS_TWO_STROKES SYMBOLS_THREE_STROKES u"H";
static_assert(kChineseByStrokes[0].size() == 93 && kChineseByStrokes[1].size() == 79);
static_assert(kKoreanByStrokes[0].size() == 92 && kKoreanByStrokes[1].size() == 81 && kKoreanByStrokes[2].size() == 25);
static_assert(kNotFourStrokes.size() == 142 && kNotManyStrokes.size() == 213);

constexpr const char16_t* kRings = u"O0o";

int32_t AreaWidth() { return g_WTWritingArea.right - g_WTWritingArea.left; }
// Rules that look past the close candidates look at five at least.
int32_t AtLeastFive(int32_t close) { return std::max(close, 5); }

// Small characters are marks or rings, large ones are not.
void SettleBySize(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  const int32_t n = list.count, longest = ink.longestStroke;
  if (longest < g_WTShortStrokeLen) {
    Promote(list, n, u"Ooead80\u3002\u3001\":'\u2026\u00B7.`&");
  } else {
    Demote(list, close, kRings);
  }
  if (longest > g_WTLongStrokeLen) {
    Demote(list, n, u"80\u3002\u3001\":'\u2026\u00B7.`");
  } else {
    Demote(list, close, u"()/\\|{}!$][\x1E\u00D7\uFFE1\u20AC\u00F7\u00B1");
  }
  if (2 * longest <= 3 * g_WTShortStrokeLen) Demote(list, n, u"ABDEFHIJKLMPRSTUVWXYZbhjmnuz\x1E ");
}

void SettleByProportion(WTCodeList& list, const WTAreaInk& ink) {
  SettleDots(list, ink);
  Demote(list, list.count, ink.width >= ink.height ? u"()|{}!:][I1l" : u"-_\u2026~\b");
}

struct PlacedMarks {
  const char16_t* low;   // marks that sit on the line
  const char16_t* high;  // marks that hang above it
};
constexpr PlacedMarks kChineseMarks = {u"_\u3001\u3002\u2026", u"`\u2018\u201C\u201D\"'^~\u2026"};
constexpr PlacedMarks kKoreanMarks = {u".,_\u2026", u"`\"'^~\u2026"};

void SettleByPlace(WTCodeList& list, int32_t close, WTHeight place, const PlacedMarks& marks) {
  if (place == WTHeight::kHigh) {
    Demote(list, AtLeastFive(close), marks.low);
  } else if (place == WTHeight::kLow) {
    Demote(list, AtLeastFive(close), marks.high);
  } else {
    if (list.top() == '_') Promote(list, close, u"-");
    if (list.topIn(u"'`")) Promote(list, close, u",\u3001");
  }
}

// The dot of "i" is on top, that of "!" and "?" at the bottom.
void SettleByDot(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  for (int32_t k = 0; k < ink.strokes; ++k) {
    if (!IsDotStroke(GetStroke(ink, k), g_WTDotSize)) continue;
    const WTBox dot = GetStrokeRect(ink, k);
    if (dot.minY == ink.box.minY) Promote(list, AtLeastFive(close), u"i");
    if (dot.maxY == ink.box.maxY) Promote(list, AtLeastFive(close), u"!?");
    return;
  }
}

// The x of the first point that lies lowest.
int32_t LowestPointX(const WTAreaInk& ink, int32_t ifAtTop) {
  int32_t x = ifAtTop, y = 0;
  for (int32_t i = 0; i <= ink.last(); ++i) {
    const WTPoint p = ink.at(i);
    if (ink.isMark(i) || p.y <= y) continue;
    x = p.x;
    y = p.y;
  }
  return x;
}

// Whether the last stroke but one point ends below all of the first stroke, or above all of it.
bool EndsClearOfFirstStroke(const WTAreaInk& ink) {
  if (ink.count < 4 || ink.at(ink.count - 4).x == 255) return false;  // a tap has one point
  const int32_t y = ink.at(ink.count - 4).y;
  const WTBox first = GetStrokeRect(ink, 0);
  return y > first.maxY || y <= first.minY;
}

// Lines and letters that resemble them.
void SettleLines(WTCodeList& list, int32_t close, const WTAreaInk& ink, const char16_t* twoLevelLines) {
  const int32_t n = list.count, five = AtLeastFive(close), w = ink.width, h = ink.height;
  if (list.topIn(u"l1|")) {
    const bool straight = ink.end.x - LowestPointX(ink, ink.first.x) < g_WTDeltaValue;
    Promote(list, five, straight ? u"1|" : u"l");
  }
  if (list.top() == 'N' && 3 * h < 2 * w) Promote(list, five, u"~");
  if (list.top() == '6') {
    const int32_t left = ink.box.minX, room = ink.box.maxX - LowestPointX(ink, left);
    if (ink.end.x > left + room / 3) Promote(list, close, u"cCl(");
  }
  if (list.topIn(u"zZ") && ink.strokes == 2 && EndsClearOfFirstStroke(ink)) Promote(list, n, twoLevelLines);
  if (list.topIn(u"vVl") && ink.end.y == ink.box.maxY) Promote(list, n, u"/\\1|");
  if (list.top() == '/' && 5 * w < 2 * h) Promote(list, n, u"1|");
}

void SettleTwoTapsAndDirection(WTCodeList& list, const WTAreaInk& ink) {
  if (ink.isTwoTaps()) MoveTo(list, 0, ':');
  AcrossCharProc(list, ink);
  if (list.top() == '|') Promote(list, list.count, u"1");
}

// ---- Chinese

// A small ring on the line is the ideographic full stop; on a full screen it only comes next after the other rings.
void SettleChineseRings(WTCodeList& list, WTHeight place) {
  constexpr uint16_t kStop = 0x3002;
  if (!list.topIn(kRings)) return;
  if (place == WTHeight::kLow) {
    MoveTo(list, 0, kStop);
  } else if (g_nFullScreenTag == 1) {
    int32_t stop = list.count, ring = 0;
    for (int32_t i = 0; i < list.count; ++i) {
      if (list.codes[i] == kStop) stop = i;
      if (IsListed(list.codes[i], kRings)) ring = i;
    }
    if (stop - 1 > ring) MoveTo(list, ring + 1, kStop);
  }
}

// Level lines: one is a dash, an underscore or 一, two are "=" or 二.
void SettleLevelLines(WTCodeList& list, int32_t close, const WTAreaInk& ink, WTHeight place) {
  const int32_t five = AtLeastFive(close);
  if (list.topIn(u"-\u4E00_")) {
    Promote(list, five, ink.width > AreaWidth() / 4 + g_WTDeltaValue ? u"\u4E00" : u"-_");
    if (place == WTHeight::kLow && 2 * ink.width < AreaWidth()) Promote(list, five, u"_");
  }
  if (list.topIn(u"=\u4E8C") && ink.strokes == 2) {
    const auto run = [&ink](int32_t k) {
      const WTPairs stroke = GetStroke(ink, k);
      return stroke.last() < 0 ? 0 : stroke.at(stroke.last()).x - stroke.at(0).x;
    };
    const int32_t upper = run(0), lower = run(1);
    if (lower >= upper + 5 * g_WTDeltaValue) {
      Promote(list, five, u"\u4E8C");
    } else if (lower <= upper) {
      Promote(list, five, u"=");
    }
  }
}

// Narrow Chinese characters may be letters. Answers whether the rules for letters and marks apply at all.
bool SettleNarrowHan(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  const int32_t five = AtLeastFive(close), w = ink.width, h = ink.height;
  if (!IsHan(list.top()) || list.top() == 0x4E59) return true;
  if (list.top() == 0x5DE5 && 2 * h > 3 * w) Promote(list, five, u"I");
  if (list.top() == 0x4E01 && 4 * h > 7 * w) {
    Promote(list, five, u"J");
    return false;
  }
  if (list.topIn(u"\u58EB\u4E03") && 2 * h > 3 * w && ink.strokes < 3) Promote(list, five, u"t");
  return 2 * w <= h && !list.topIn(u"\u4E2B\u4E86\u4E95");
}

// ---- Korean

// 니, 나 and 다 against "4", 그 against "2". Answers whether the rules for letters and marks apply at all.
bool SettleHangul(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  const int32_t five = AtLeastFive(close), delta = g_WTDeltaValue;
  if (!IsHangul(list.top())) return true;
  if (list.topIn(u"\uB2C8\uB098\uB2E4")) {
    if (ink.strokes == 1 && list.codes[1] == '4') Promote(list, five, u"4");
    if (ink.strokes == 2) {
      const WTPairs one = GetStroke(ink, 0), two = GetStroke(ink, 1);
      if (one.last() >= 0 && two.last() >= 0) {
        // An upright stroke that runs through the inside of the other.
        const auto crosses = [delta](int32_t from, int32_t to, int32_t a, int32_t b) {
          const int32_t middle = (from + to) / 2;
          return std::abs(to - from) < delta && middle > std::min(a, b) + delta && middle < std::max(a, b) - delta;
        };
        const int32_t a = one.at(0).x, b = one.at(one.last()).x, c = two.at(0).x, d = two.at(two.last()).x;
        if (crosses(a, b, c, d)) Promote(list, five, u"4");
        if (crosses(c, d, a, b)) Promote(list, five, u"4");
      }
    }
  }
  if (list.top() == 0xADF8 && ink.strokes == 1 && list.codes[1] == '2') Promote(list, five, u"2");
  return ink.height >= 2 * ink.width;
}

// Letters whose strokes stand apart as those of a syllable do.
void SettleSyllablesByStrokes(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  const int32_t five = AtLeastFive(close), delta = g_WTDeltaValue;
  if (list.topIn(u"u4nq") && ink.strokes == 2) {
    const WTBox a = GetStrokeRect(ink, 0), b = GetStrokeRect(ink, 1);
    if (a.maxX - delta / 2 < b.minX || b.maxX - delta / 2 < a.minX) Promote(list, five, u"\uB2C8");
  }
  if (list.topIn(u"u4AqY") && ink.strokes == 3) {
    const WTBox a = GetStrokeRect(ink, 1), b = GetStrokeRect(ink, 2);
    const auto branchesOff = [delta](const WTBox& branch, const WTBox& stem) {
      return branch.minX > stem.maxX - delta && branch.minY > stem.minY && branch.maxY < stem.maxY;
    };
    if (branchesOff(a, b) || branchesOff(b, a)) Promote(list, five, u"\uB098");
  }
  if (list.topIn(u"nMm") && ink.strokes == 2) {
    const WTBox last = GetStrokeRect(ink, 1);
    if (4 * last.width() < last.height()) Promote(list, five, u"\uAE30");
  }
}

void SettleDigitsAndLetters(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  const int32_t five = AtLeastFive(close);
  if (list.top() == 'o' && 3 * ink.height > 4 * ink.width) Promote(list, five, u"0");
  if (list.top() == '1' && IsNotEqualYWay(ink, ink.box)) Promote(list, five, u"76");
  SettleCaseByHeight(list, 10, ink);
  SettleBySize(list, close, ink);
}

void PromoteByStrokes(WTCodeList& list, int32_t n, const WTAreaInk& ink, const std::u16string_view (&lists)[4]) {
  if (ink.strokes >= 1 && ink.strokes <= 4) Promote(list, n, lists[ink.strokes - 1].data());
}

}  // namespace

void ChineseMixCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  if (list.count <= 1) return;
  const int32_t five = AtLeastFive(close);
  const WTHeight place = SymbolWritePosition(ink.box);
  if (ink.strokes > 1) Demote(list, list.count, u"\u4E00");
  SettleLevelLines(list, close, ink, place);
  if (!SettleNarrowHan(list, close, ink)) return;

  SettleDigitsAndLetters(list, close, ink);
  PromoteByStrokes(list, IsHan(list.top()) ? close : five, ink, kChineseByStrokes);
  SettleByProportion(list, ink);
  SettleByPlace(list, close, place, kChineseMarks);
  ConfuseAbcProc(list, list.count, ink);
  if (list.topIn(u"i!?\u4E59")) SettleByDot(list, close, ink);
  SettleLines(list, close, ink, u"=");
  SettleChineseRings(list, place);
  SettleTwoTapsAndDirection(list, ink);
}

void KoreanMixCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  if (list.count < 2) return;
  const int32_t five = AtLeastFive(close);
  const WTHeight place = SymbolWritePosition(ink.box);
  if (ink.strokes == 1 && list.topIn(u"nA,1")) {
    const bool space = ink.isFlatLine();
    if (space) Promote(list, five, u" ");
    const bool endsAtRight = list.top() == ',' && ink.box.maxX - ink.end.x <= 2;
    if (endsAtRight) Promote(list, five, u" ");
    if (space || endsAtRight) return;
  }
  if (list.topIn(u"_-")) {
    Promote(list, five, u"-_");
    if (place == WTHeight::kLow && 2 * ink.width < AreaWidth()) Promote(list, five, u"_");
  }
  if (list.top() == '2' && ink.strokes == 2) Promote(list, five, u"\uADF8");
  if (!SettleHangul(list, close, ink)) return;
  SettleSyllablesByStrokes(list, close, ink);

  SettleDigitsAndLetters(list, close, ink);
  const int32_t k = IsHangul(list.top()) ? close : five;
  PromoteByStrokes(list, k, ink, kKoreanByStrokes);
  if (ink.strokes >= 4) Demote(list, k, (ink.strokes == 4 ? kNotFourStrokes : kNotManyStrokes).data());
  SettleByProportion(list, ink);
  SettleByPlace(list, close, place, kKoreanMarks);
  ConfuseAbcProc(list, list.count, ink);
  if (list.topIn(u"i!?")) SettleByDot(list, close, ink);
  SettleLines(list, close, ink, u"=\uADF8");
  if (list.topIn(kRings) && place == WTHeight::kLow) MoveTo(list, 0, 0x3002);
  SettleTwoTapsAndDirection(list, ink);
}
