// The syllables that the recogniser confuses have rules of their own: one that begins with a circle needs a first
// stroke that closes, one that ends in a stem needs a last stroke that goes down. Those whose strokes aren't there go
// back.
//
// What then stands in front decides which of the last rules run.
#include "handwriting/post/structural/korean_rules.h"

#include <algorithm>

#include "handwriting/characters/candidates.h"
#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/char_split.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

class KoreanRules : private CharMeasures {
 public:
  explicit KoreanRules(StruChar* character)
      : CharMeasures(*character),
        splitting_(character),
        count_(seg.candCount),
        dots_(hcrDotNum(unit.boxes, seg)),
        position_(hcrSymbolWritePosition(seg, extentTop, extentBottom)) {}

  void run() {
    if (isSpeck()) {
      seg.candCount = 0;
      codes[0] = 0;
      unit.input->paths[character.pathIndex].segCount = 0;
      return;
    }
    screen();
    sortHead();
  }

 private:
  bool isSpeck() const {
    return language == kLanguageKorean && (range == 0x400 || range == 0x200 || range == 0x20 || range == 0x21) &&
           strokes == 1 && first.height <= 2 && first.width <= 2;
  }

  void screen() {
    CandSieve sieve(&seg);
    for (int i = 0; i < seg.candCount; ++i) {
      const uint16_t code = codes[i];
      if (code == u'이' && isOneInNumber()) return SplitCharacter(splitting_, '0', '1');
      if (isMisdrawn(code)) {
        sieve.demote(code);
      } else {
        sieve.keep(code);
      }
    }
    sieve.finish();
  }

  // A circle and a bar before a digit are "0" and "1".
  bool isOneInNumber() const {
    return strokes == 2 && pathLength < kMaxPathSegs && range & kRangeDigits && next &&
           (IsDigit(next.code) || IsIn(u"Oo", next.code));
  }

  static bool isFlat(const Stroke& s) { return s.width > 3 * s.height; }
  static bool isUpright(const Stroke& s) { return s.height > 3 * s.width; }

  // The working ink, by a stroke's own count.
  const uint16_t* pointOf(const Stroke& s, int i) const { return unit.ink + 2 * (s.firstPoint + i); }
  // Does the run from one point to another go sideways, more than `down` to `across`?
  bool runsSideways(const Stroke& s, int from, int to, int across, int down) const {
    const uint16_t *a = pointOf(s, from), *b = pointOf(s, to);
    return across * std::abs(a[0] - b[0]) > down * std::abs(a[1] - b[1]);
  }
  bool endsFlat(int points) const {
    return last.points > 10 && runsSideways(last, last.points - 1 - points, last.points - 1, 2, 5);
  }

  // The circle of ㅇ and the like.
  bool closes() const { return first.spanX() < 0.2 * first.width && first.spanY() < 0.2 * first.height; }
  bool comesBack() const { return FarCrossPoint(unit, first.index) != 0; }
  bool isLoop() const { return closes() || comesBack(); }
  bool isStem() const {
    return isUpright(first) && first.start.fromTop < 0.25 * first.height && first.end.fromBottom < 0.25 * first.height;
  }
  // The second stroke sets out sideways from a stem.
  bool branchesOff() const {
    if (strokes < 2 || !isUpright(first) || second.height >= 3 * second.width) return false;
    const uint16_t *a = pointOf(second, 0), *b = pointOf(second, second.points / 4);
    return 5 * std::abs(a[0] - b[0]) >= 2 * std::abs(a[1] - b[1]);
  }

  int hcrHoriStrokeNum() const {
    int bars = 0;
    for (int i = 0; i < strokes; ++i) {
      const Stroke s(character, i);
      bars += 2 * s.width > 7 * s.height;
    }
    return bars;
  }

  // How often a stroke turns back along an axis; turns close to the one before don't count.
  int hcrInflectionPntNum(const Stroke& s, Axis axis) const {
    if (s.points < 7) return 0;
    auto value = [&](int i) { return pointOf(s, i)[static_cast<int>(axis)]; };
    int turns = 0, previousTurn = 0;
    for (int i = 2; i < s.points - 3; ++i) {
      const int a = value(i - 2), b = value(i), c = value(i + 2);
      if (!((a > b && c > b) || (a < b && c < b))) continue;
      if (turns > 0 && 5 * (i - previousTurn) <= std::max(15, s.points)) continue;
      ++turns;
      previousTurn = i;
    }
    return turns;
  }

  bool isMisdrawn(uint16_t code) const {
    const Stroke &a = first, &b = second, &c = third;
    const int endDepth = last.end.y - top, endInset = right - last.end.x;
    switch (code) {
      case u'이':
        return (strokes > 1 && 2 * b.width > 7 * b.height && b.bottom > a.bottom) || isStem() ||
               (strokes == 3 && b.bottom > a.bottom && hcrHoriStrokeNum() != 0) ||
               (endDepth < 0.5 * height && endInset < 0.25 * width);
      case u'무':
      case u'두':
        return 5 * (last.end.x - left) > 4 * width;
      case u'려':
        return strokes > 1 && 5 * a.height < a.width && 20 * a.height < 3 * height;
      case u'자':
        return 10 * endDepth > 9 * height;
      case u'폭':
        return endsRightwards();
      case u'언':
        return strokes > 2 && a.spanX() > 0.5 * a.width && a.spanY() > 0.5 * a.height;
      case u'라':
        return strokes > 1 && isFlat(a) && hcrInflectionPntNum(b, Axis::kX) > 1;
      case u'던':
        return endDepth < 0.4 * height || last.bottom < bottom;
      case u'디':
        return (strokes > 2 && 3 * last.width >= last.height) || isLoop();
      case u'글':
      case u'늘':
      case u'클':
        return closes() || (a.points > 4 && comesBack());
      case u'는':
      case u'들':
      case u'니':
      case u'키':
      case u'끼':
      case u'세':
      case u'내':
      case u'대':
      case u'네':
      case u'케':
      case u'데':
      case u'늬':
      case u'듸':
        return isLoop();
      case u'게':
        return isLoop() || hcrHoriStrokeNum() > 1;
      case u'긔':
        return isLoop() || (strokes == 2 && hcrInflectionPntNum(a, Axis::kX) <= 1);
      case u'기':
        return isLoop() || endDepth < 0.5 * height ||
               (5 * a.height > 2 * a.width && a.end.fromLeft > 0.5 * a.width && hcrInflectionPntNum(a, Axis::kY) > 2);
      case u'시':
        return isLoop() || (strokes == 3 && 2 * c.height < 5 * c.width && c.start.fromTop > 0.2 * c.height) ||
               hasBarBeforeStem();
      case u'새':
        return hasBarBeforeStem();
      case u'히':
        return isLoop() || staysHigh();
      case u'해':
      case u'햐':
        return staysHigh();
      case u'도':
        return strokes > 2 && isFlat(a) && b.start.x - a.left > 0.6 * a.width &&
               !(strokes == 3 && isFlat(c) && c.start.fromLeft < 0.2 * c.width) && hcrInflectionPntNum(b, Axis::kX) > 1;
      case u'토':
        return strokes > 1 && isFlat(a) && b.width < 3 * b.height && b.start.x - a.left > 0.6 * a.width;
      case u'논':
        return strokes == 3 && isFlat(b) && a.end.fromRight <= 1 && startsOff(b);
      case u'르':
        return isFlat(last) && ((strokes > 1 && dots_ == 0 && CalCrossPoint(unit, last.index, beforeLast.index)) ||
                                (strokes > 2 && beforeLast.end.x - last.left < 0.25 * last.width));
      case u'누':
        return endsFlat(10);
      case u'우':
        return (strokes == 3 && c.left - b.left < 0.25 * b.width && endsFlat(8)) || isStem();
      case u'눈':
      case u'운':
        return strokes == 3 &&
               (b.width > 4 * b.height || (b.points > 3 && runsSideways(b, b.points - 3, b.points - 1, 1, 3)));
      case u'지':
        return strokes == 2 && isUpright(b) && b.points > 5 && pointOf(b, b.points - 5)[1] > b.end.y;
      case u'러':
        return strokes == 2 && isUpright(last) && last.start.fromTop < 0.2 * last.height;
      case u'명':
        return bottom == last.bottom && last.height < 0.7 * height && last.spanX() > 0.4 * last.width &&
               last.spanY() > 0.4 * last.height && FarCrossPoint(unit, last.index) == 0;
      case u'년':
        if (strokes < 2) return false;
        if (isUpright(a)) return b.start.y - a.start.y < a.height / 2;
        return (a.spanX() < a.width / 4 && a.spanY() < a.height / 4) || comesBack();
      case u'노':
        return (a.points > 5 && runsSideways(a, 0, 5, 2, 5)) ||
               (strokes == 3 && 2 * a.height <= 5 * a.width && isFlat(b));
      case u'하':
        return strokes > 2 && last.left - left < 0.3 * width && right - last.right < 0.3 * width;
      case u'아':
      case u'여':
      case u'오':
      case u'인':
        return isStem();
      case u'안':
        return isStem() || 5 * a.height < 2 * a.width || branchesOff();
      case u'연':
        return isStem() || branchesOff();
      case u'간':
        return branchesOff();
      case u'가':
        return strokes > 1 && isFlat(a) && b.start.x < a.start.x;
      case u'어':
      case u'에':
        return hcrHoriStrokeNum() > 1;
      case u'은':
        return strokes - dots_ == 3 && isFlat(b) && hcrInflectionPntNum(a, Axis::kX) > 1;
      case u'바':
      case u'사':
        return isFlat(a);
    }
    return false;
  }

  bool hasBarBeforeStem() const {
    return strokes == 4 && 2 * third.width > 5 * third.height && isUpright(last) &&
           hcrInflectionPntNum(last, Axis::kY) <= 1;
  }
  bool staysHigh() const {
    return strokes <= 4 && std::max(last.end.y, last.start.y) - top < 0.5 * height && right - last.end.x < 0.3 * width;
  }
  // Sets out downwards, or to the left.
  bool startsOff(const Stroke& s) const {
    const uint16_t *a = pointOf(s, 0), *b = pointOf(s, s.points / 4);
    return s.start.fromLeft < 0.2 * s.width || 5 * std::abs(a[0] - b[0]) < 2 * std::abs(a[1] - b[1]) || a[2] < a[0];
  }
  // The last piece of the ink as it was written.
  bool endsRightwards() const {
    const int end = last.firstPoint + last.points - 1;
    if (last.points < 2 || end >= unit.input->strokePointCount) return false;
    const uint16_t* p = unit.input->strokePoints + 2 * end;
    return 2 * (p[0] - p[-2]) > 5 * std::abs(p[1] - p[-1]);
  }

  bool topIsIn(std::u16string_view set) const { return IsIn(set, codes[0]); }
  void promote(std::u16string_view set) { hcrMakeArrange(count_, codes, set, Move::kToFront); }
  void demote(std::u16string_view set) { hcrMakeArrange(count_, codes, set, Move::kToBack); }

  void sortHead() {
    if (strokes == 1 && topIsIn(u"nA,1") && isSpace()) return;
    if (topIsIn(u"_-")) {
      promote(u"-_");
      if (position_ == WritePosition::kLow && strokes < unitStrokes && 2 * width < areaWidth) promote(u"_");
    }
    if (codes[0] == '2' && strokes == 2) promote(u"그");
    if (topIsIn(u"니나다")) sortFours();
    if (codes[0] == u'그' && strokes == 1 && count_ > 0 && (codes[1] == '2' || (count_ != 1 && codes[2] == '2'))) {
      promote(u"2");
    }
    if (IsHangul(codes[0]) && height < 2 * width) return;
    sortSyllables();
    if (codes[0] == 'o' && 2 * height > 3 * width) promote(u"0");
    demote(width < height ? u"-_…~\b" : u"()|{}!:][I1l");
    if (sortSymbols()) sortStrokeShapes();
    if (character.inkLength == 5 && strokes == 2) {
      PutFirst(':', count_, codes);
    } else if (codes[0] == '|') {
      promote(u"1");
    }
  }

  // A long level stroke.
  bool isSpace() {
    const uint16_t *start = character.ink, *end = character.ink + 2 * (character.inkLength - 3);
    const bool isLevel = std::abs(start[0] - end[0]) > 3 * width / 4 && std::abs(start[1] - end[1]) < height / 4;
    if (isLevel) promote(u" ");
    if (codes[0] != ',' || std::abs(end[0] - right) > 2) return isLevel;
    promote(u" ");
    return true;
  }

  // An upright stroke through another one makes a "4".
  void sortFours() {
    if (strokes == 1 && codes[1] == '4') promote(u"4");
    if (strokes != 2) return;
    auto crosses = [](const Stroke& stem, const Stroke& other) {
      const int x = (stem.start.x + stem.end.x) / 2;
      return stem.spanX() <= 2 && std::min(other.start.x, other.end.x) + 3 < x &&
             x < std::max(other.start.x, other.end.x) - 3;
    };
    if (crosses(first, second) || crosses(second, first)) promote(u"4");
  }

  void sortSyllables() {
    const Stroke &a = first, &b = second, &c = third;
    if (strokes == 2 && topIsIn(u"u4nq") && (a.right <= b.left || b.right <= a.left)) promote(u"니");
    auto standsInside = [](const Stroke& bar, const Stroke& stem) {
      return stem.right - 2 <= bar.left && bar.bottom < stem.bottom && stem.top < bar.top;
    };
    if (strokes == 3 && topIsIn(u"u4AqY") && (standsInside(c, b) || standsInside(b, c))) promote(u"나");
    if (strokes == 2 && topIsIn(u"nMm") && 4 * last.width < last.height) promote(u"기");
  }

  // By the place in the line, and by the dot of an "i". False when only the last rules are left.
  bool sortSymbols() {
    bool isLowZero = false;
    if (unitStrokes > strokes) {
      if (position_ == WritePosition::kHigh) {
        demote(u".,_…");
      } else if (position_ == WritePosition::kLow && !topIsIn(u"oO0")) {
        demote(u"`\"'^~…");
      } else if (position_ == WritePosition::kLow && codes[0] == '0') {
        isLowZero = true;
      } else {
        if (codes[0] == '_') promote(u"-");
        if (topIsIn(u"'`")) promote(u",、");
      }
    }
    if (isLowZero) return true;
    if (topIsIn(u"i!?")) PromoteByDot(count_, character);
    if (codes[0] != 'N') return true;
    if (2 * width <= 3 * height) return false;
    promote(u"~");
    return true;
  }

  void sortStrokeShapes() {
    if (topIsIn(u"zZ") && strokes == 2 && second.points > 1) {
      const int y = pointY(character.inkLength - 4);
      if (first.bottom < y || first.top >= y) promote(u"=그");
    }
    if (topIsIn(u"vVl") && bottom == pointY(character.inkLength - 3)) promote(u"/\\1|");
    if (codes[0] == '/' && 5 * width < 2 * height) promote(u"1|");
  }

  StruChar* splitting_;
  int count_;  // of the candidates on entry
  int dots_;
  WritePosition position_;
};

}  // namespace

void hcrKorStruRules(StruChar* character) { KoreanRules(character).run(); }
