// Most rules reject a symbol that is not drawn like that. The last ones recognise a few shapes: three dots, a cross, a
// bar that is too small to be one.
#include "handwriting/post/structural/special_symbols.h"

#include <algorithm>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/common_symbols.h"
#include "handwriting/post/structural/letter_case.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

bool IsBetween(int low, int value, int high) { return low < value && value < high; }

// A horizontal bar drawn to the right, and an upright one drawn downwards through its middle.
bool IsCross(const Stroke& bar, const Stroke& stem) {
  const int barEnds = std::max(30, bar.width), stemEnds = std::max(30, stem.height);
  const int middle = 10 * (bar.top + bar.bottom - 2 * stem.top);
  return 5 * bar.height < bar.width && 5 * stem.width < stem.height && stem.height < 2 * bar.width &&
         bar.width < 2 * stem.height && 10 * bar.start.fromLeft < barEnds && 10 * bar.end.fromRight < barEnds &&
         10 * stem.start.fromTop < stemEnds && 10 * stem.end.fromBottom < stemEnds &&
         IsBetween(bar.left, stem.left, bar.right) && IsBetween(bar.left, stem.right, bar.right) &&
         IsBetween(stem.top, bar.top, stem.bottom) && IsBetween(stem.top, bar.bottom, stem.bottom) &&
         IsBetween(7 * stem.height, middle, 15 * stem.height);
}

class SpecialSymbols : private CharMeasures {
 public:
  explicit SpecialSymbols(const StruChar& character)
      : CharMeasures(character),
        smaller_(std::min(first.height, second.height)),
        larger_(std::max(first.height, second.height)),
        hasBackslash_(language != kLanguageKorean) {}

  void run() {
    if (isTiny(width, areaWidth) && isTiny(height, areaHeight) &&
        (first.spanX() > 0.5 * width || first.spanY() > 0.5 * height)) {
      hcrMakeArrange(seg.candCount, codes, u"',-.^`´、。", Move::kToFront);
    }
    ComSymPost(character);
    if (seg.candCount < 1) return;

    CandSieve sieve(&seg);
    Verdict verdict = Verdict::kKeep;
    for (place_ = 0; place_ < seg.candCount && verdict != Verdict::kEnd; ++place_) {
      code_ = codes[place_];
      verdict = judge(&sieve);
      if (verdict == Verdict::kKeep) sieve.keep(code_);
      if (verdict == Verdict::kDemote) sieve.demote(code_);
    }
    sieve.finish();
    for (place_ = 0; place_ < seg.candCount; ++place_) recogniseShapes();
  }

 private:
  enum class Verdict { kKeep, kDemote, kEnd };

  bool is(std::u16string_view set) const { return IsIn(set, code_); }
  void put(uint16_t code) { code_ = PutAt(code, place_, &seg); }
  void set(uint16_t code) { code_ = SetAt(code, place_, &seg); }
  bool isTiny(int length, int area) const { return length < 6 || (40 * length <= area && length < refSize / 4); }
  bool isBar() const { return is(u"/|") || (code_ == '\\' && hasBackslash_); }

  Verdict judge(CandSieve* sieve) {
    if (code_ == u'·') settleMiddleDot();
    if (isMisdrawnBracket() || isMisdrawnBar() || isMisdrawnSign() || isMisdrawnStop()) return Verdict::kDemote;
    if ((isBar() || is(u"<>()")) && strokes == 1 && 40 * first.height < std::max(600, areaHeight)) {
      const uint16_t mark = first.runsRight() ? '.' : ',';
      if (seg.candCount > 1) {
        if (sieve->demotedCount() + 1 < seg.candCount) return Verdict::kDemote;
        // Nothing else is left, so it is a mark that the recogniser didn't think of.
        const uint16_t tiny = code_;
        if (FindInCand(mark, seg) < 0) sieve->keep(PutAt(mark, place_, &seg));
        sieve->demote(tiny);
        return Verdict::kEnd;
      }
      put(mark);
    }
    if (strokes == 2 && isMisdrawnPair()) return Verdict::kDemote;
    recogniseWords();
    return isMisdrawnLater() ? Verdict::kDemote : Verdict::kKeep;
  }

  // Beside a character, a dot at its head is an apostrophe, one at its foot a stop or comma.
  void settleMiddleDot() {
    if (!previous || strokes != 1 || 2 * first.height >= previous.height || 10 * first.height >= 3 * extent ||
        (bandHeight >= 1 && 2 * first.height >= bandHeight)) {
      return;
    }
    if (20 * (first.top - previous.top) < previous.height) {
      put('\'');
    } else if (20 * (previous.bottom - first.bottom) < previous.height) {
      put(3 * first.width < 4 * first.spanX() && 3 * first.height < 4 * first.spanY() ? ',' : '.');
    }
  }

  bool isMisdrawnBracket() const {
    if (isLow() && is(u"()[]{}<>〈〉")) return true;
    if (strokes == 2) {
      if (code_ == '<' && 3 * first.width < first.height && 3 * first.width < width && 3 * height < 4 * first.height &&
          std::abs(first.start.y - second.start.y) < 0.4 * height) {
        return true;
      }
      return is(u"〈〉<>") && ((first.top == top && second.top - first.bottom > smaller_) ||
                               (second.top == top && first.top - second.bottom > smaller_));
    }
    if (strokes != 1) return false;
    const StrokeEnd &start = first.start, &end = first.end;
    if (is(u")>]}") && (end.fromRight < 2 || start.fromRight < 2 || first.points < 3)) return true;
    if (is(u"(<[{") && (end.fromLeft < 2 || start.fromLeft < 2 || first.points < 3 || isStemInWord())) return true;
    if (is(u"()<>[]{}|*") && (first.points < 3 || !first.runsDown())) return true;
    if (is(u"()[]{}") && 4 * first.spanY() < first.height) return true;
    if (code_ == '>') return 2 * first.spanY() < first.height;
    return code_ == '(' && first.height < 2 * first.width;
  }
  bool isLow() const { return 10 * height < 3 * extent; }
  bool isStemInWord() const {
    return 5 * first.width < first.height && previous && next && IsLatinLetter(previous.code) &&
           IsLatinLetter(next.code);
  }

  bool isMisdrawnBar() const {
    const StrokeEnd &start = first.start, &end = first.end;
    const int depth = first.top - extentTop;
    if (strokes != 1) {
      if (code_ == '^') return strokes == 2 && !(first.isSlash() && second.runsRight() && second.runsDown());
      return isBar() || is(u"{}~_()");
    }
    switch (code_) {
      case '^':
        return end.fromTop < 2;
      case '~':
        return first.height >= first.width;
      case '|':
        return !(first.runsDown() && 3 * first.height <= 4 * first.dy() && 4 * end.fromBottom <= first.height &&
                 4 * start.fromTop <= first.height && 5 * first.width <= first.height);
      case '\\':
        return hasBackslash_ && (!(first.isBackslash() && runsCornerToCorner(4)) || end.fromLeft < 2 ||
                                 (unitStrokes >= 2 && 2 * (extentBottom - first.bottom) > extent));
      case '/':
        return !(first.isSlash() && runsCornerToCorner(5));
      case '_':
        return unitStrokes > 1 && 2 * depth < extent;
      case '-':
        return unitStrokes > 1 && 3 * extent < 4 * depth;
    }
    return false;
  }
  // Each end of a diagonal lies near its corner of the box: nearer than a `part` of its sides.
  bool runsCornerToCorner(int part) const {
    return endsAreNear([&](int y, int x) { return part * y < first.height && part * x < first.width; });
  }
  template <typename IsNear>
  bool endsAreNear(IsNear isNear) const {
    const StrokeEnd &upper = first.upperEnd(), &lower = first.lowerEnd();
    if (first.isSlash()) return isNear(upper.fromTop, upper.fromRight) && isNear(lower.fromBottom, lower.fromLeft);
    return isNear(upper.fromTop, upper.fromLeft) && isNear(lower.fromBottom, lower.fromRight);
  }

  bool isMisdrawnSign() const {
    const StrokeEnd &start = first.start, &end = first.end;
    if (code_ == u'￥') return first.width < 2 * start.fromLeft;
    if (code_ == u'·') return character.maxStrokeLength > 25;
    if (strokes == 1) {
      if (code_ == '%') return !first.runsDown();
      return code_ == '&' && !(first.width <= 4 * start.fromLeft && first.width <= 4 * end.fromLeft &&
                               2 * first.height <= 5 * (std::max(start.y, end.y) - top));
    }
    if (strokes != 2) return false;
    if (code_ == '@') return first.isAbove(second) || second.isAbove(first);
    return code_ == '=' && (2 * first.spanX() < first.width || 2 * second.spanX() < second.width ||
                            2 * std::min(first.width, second.width) < std::abs(first.start.y - second.start.y) ||
                            2 * std::max(first.width, second.width) < refSize);
  }

  // Marks of two parts, one above the other.
  bool isMisdrawnStop() {
    if (!is(u":;!?¡¿《》")) return false;
    const bool isQuestion = code_ == '?' && next && height > 5 * next.height && 5 * (next.top - top) > 4 * height &&
                            next.strokes == 1;  // its dot is the next character
    if (strokes == 1 && !isQuestion) {
      if (language == kLanguageSimplified) TakeNextScore(place_, &seg);
      return true;
    }
    if (is(u"!?¡¿") && ((previous && 3 * height < previous.height) || (next && 3 * height < next.height))) return true;
    if (strokes != 2 || is(u"《》")) return false;
    if (!first.isAbove(second) && !second.isAbove(first)) return true;
    if (is(u"!¡")) return 2 * first.height <= 3 * second.height && 2 * second.height <= 3 * first.height;
    if (is(u":;") && smaller_ > 0 &&
        isStacked([](const Stroke& upper, const Stroke& lower) { return 5 * lower.height < upper.height; })) {
      return true;
    }
    if (code_ == ';') {
      return isStacked([](const Stroke&, const Stroke& comma) {
        return comma.runsRight() && 5 * comma.end.fromRight < comma.width;
      });
    }
    if (code_ != ':') return false;
    return std::abs(first.start.y - second.start.y) < std::min(first.width, second.width) ||
           isStacked([](const Stroke&, const Stroke& dot) {
             return dot.runsLeft() && dot.runsDown() && dot.width < dot.height && 5 * dot.end.fromLeft < dot.width;
           });
  }

  bool isMisdrawnPair() const {
    const bool choice = seg.candCount > 1;
    if (code_ == '!') {
      return isStacked([&](const Stroke& upper, const Stroke& lower) {
        return (choice && upper.height < lower.height) ||
               (2 * upper.height < lower.height && 5 * lower.width < lower.height);
      });
    }
    if (code_ == u'¡') {
      return choice && isStacked([](const Stroke& upper, const Stroke& lower) { return lower.height < upper.height; });
    }
    return is(u":;") && isDotAboveBar();
  }

  // An "i" rather than two dots.
  bool isDotAboveBar() const {
    return isStacked([&](const Stroke& dot, const Stroke& bar) {
      const int gap = bar.top - dot.bottom;
      if (std::max(first.points, second.points) > 10 && dot.height > 5 && 8 * dot.height <= bar.height &&
          ((areaHeight < 10 * larger_ && gap < 2 * larger_) || 3 * areaHeight < 50 * larger_)) {
        return true;
      }
      const bool isBar = bar.width == 0 || (5 * bar.width < bar.height && bar.height > 4 * dot.height);
      return seg.candCount > 1 && isBar && gap < 2 * larger_;
    });
  }

  // Inside a word, two dots are an "i". The end of "Hawaii" is read as almost anything with a dot.
  void recogniseWords() {
    const bool letters = range & kRangeSmallLetters;
    if (code_ == ':' && letters && previous && next && IsLatinLetter(previous.code) && IsLatinLetter(next.code) &&
        strokes == 2) {
      PutAt('i', place_ + 1, &seg);
    }
    if (is(u"!:") && letters && next && place >= 4 && IsIn(u"!:", next.code) && previous.code == 'a' &&
        IsIn(u"Ww", codeAt(place - 2))) {
      put('i');
    }
    if (place > 4 && previous.code == 'i' && codeAt(place - 2) == 'a' && IsIn(u"Ww", codeAt(place - 3))) put('i');
  }

  bool isMisdrawnLater() {
    if (code_ == u'…') {
      const auto [low, high] = std::minmax({first.height, second.height, third.height});
      return strokes <= 2 || (strokes == 3 && low >= 2 && high > 7 * low);
    }
    if (strokes != 1) return false;
    if (code_ == ')') {
      return bandHeight >= 1 && 5 * (first.top - top) < bandHeight &&
             10 * first.height < std::max(3 * extent, 6 * bandHeight);
    }
    if (code_ == kBackspace) return !(2 * first.height < first.width && first.runsLeft() && refSize < 4 * first.width);
    if (code_ == ',' && isLongComma()) set('/');
    return false;
  }
  bool isLongComma() const {
    return (3 * refSize < std::max(height, width) || areaHeight < 2 * height) && first.isSlash() &&
           endsAreNear([&](int y, int x) {
             return 10 * y <= std::min(first.height, 20) && 10 * x <= std::min(first.width, 20);
           });
  }

  void recogniseShapes() {
    code_ = codes[place_];
    if (isBar() && strokes == 1 && std::max(height, width) < 2 * refSize &&
        range & (kRangeSymbols | kRangeMoreSymbols)) {
      recogniseSmallBar();
    }
    if (strokes == 3) {
      if (code_ == u'川' && character.hasCompany() && isLow()) set(u'…');
      if (height < width && isDot(first) && isDot(second) && isDot(third)) set(u'…');
    }
    if (strokes != 2 || unitStrokes != 2) return;
    if ((IsCross(first, second) || IsCross(second, first)) && code_ != 't') put('+');
    if (code_ == 'i' && first.isAbove(second) && isPairOfDots()) put(':');
  }

  void recogniseSmallBar() {
    if (20 * first.height >= areaHeight && 2 * first.size() > refSize) return;
    const bool alone = unitStrokes == 1, company = unitStrokes >= 2;
    const int depth = first.top - extentTop, foot = first.bottom - extentTop;
    if ((alone && areaHeight < 2 * first.top) || (company && extent < 2 * depth)) {
      if (first.isSlash()) {
        set(',');
      } else if (5 * width < 2 * refSize && 5 * height < 2 * refSize) {
        set('.');
      }
    }
    if (isBar() && ((alone && 4 * first.bottom < areaHeight) || (company && 2 * foot < extent))) set('\'');
  }

  bool isDot(const Stroke& s) const { return 20 * s.size() <= std::min(areaHeight, 100) && 4 * s.points <= refSize; }

  bool isPairOfDots() const {
    const bool alike = 2 * larger_ < second.top - first.bottom && first.height < 3 * second.height &&
                       second.height < 3 * first.height &&
                       (second.width != 0 ? second.height < 4 * second.width : second.height < first.height);
    return alike || (4 * std::max(first.points, second.points) < refSize && larger_ < refSize);
  }

  int place_ = 0;  // of the candidate under work
  uint16_t code_ = 0;
  int smaller_, larger_;  // heights of the first two strokes
  bool hasBackslash_;     // in Korean that key is the won sign
};

}  // namespace

void SpecSymPost(const StruChar& character) { SpecialSymbols(character).run(); }
