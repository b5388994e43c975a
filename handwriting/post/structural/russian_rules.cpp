/*
 * Screens the candidates of a Russian character and demotes those that speak against its size, its
 * strokes or the marks above it. hcrRusCharRules counts the strokes above the character, and
 * RussianRules walks the list with that count. A candidate is asked for its size, then its course,
 * then its accents, and one that passes may still be exchanged for a mark. The sieve hears each
 * verdict and finishes after the last one; then an emptied list gets a mark by its place, and lone
 * letters and scores are settled.
 */
#include "handwriting/post/structural/russian_rules.h"

#include <algorithm>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/letter_case.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

class RussianRules : private CharMeasures {
 public:
  RussianRules(const StruChar& character, int topMarks)
      : CharMeasures(character), topMarks_(topMarks), turns_(hcrVertExtremeNum(character, first.index)) {}

  void run() {
    CandSieve sieve(&seg);
    bool isEmpty = true;
    for (place_ = 0; place_ < seg.candCount; ++place_) {
      code_ = codes[place_];
      // isMisplaced() must come first: it may swap capital and small letter and renew code_, which
      // the other two and the sieve then use.
      if (isMisplaced() || isMisdrawn() || isOtherAccent()) {
        sieve.demote(code_);
        continue;
      }
      // Before keep(), so that the sieve is told the exchanged code.
      exchangeMark();
      sieve.keep(code_);
      isEmpty = false;
    }
    sieve.finish(false);
    if (isEmpty) WriteMarkBesidePrevious(*this, turns_);
    OrderLoneCase(*this, 0);
    FillScores(&seg);
  }

 private:
  bool is(std::u16string_view set) const { return IsIn(set, code_); }
  void replaceBy(uint16_t code) { code_ = SetAt(code, place_, &seg); }

  bool isMisplaced() {
    if (!is(u",-.'·") && IsMarkAmongLetters(*this)) return true;
    const bool choice = seg.candCount > 1;
    if (choice && is(u"ИЙЛОМУСХФЪЦЬЫЯЭ") && 2 * height < extent) return true;
    // With a band of 20 in a line of 60, a small letter more than 42 high is too tall, provided it
    // has company.
    if (choice && is(u"ийломхсыъэья") && bandHeight > 0 && 3 * bandHeight < 2 * extent && 2 * bandHeight < height &&
        7 * extent < 10 * height && character.hasCompany()) {
      return true;
    }
    OrderCase(*this, place_, topMarks_);
    code_ = codes[place_];
    return false;
  }

  bool isMisdrawn() const {
    const Stroke &a = first, &b = second;
    const bool choice = seg.candCount > 1;
    switch (code_) {
      case u'О':
      case u'о':
        return strokes == 1 && choice && isOpenO();
      case u'С':
      case u'с':
        // Either both ends lie in the left quarter, so that it opens to the wrong side, or they
        // come near each other and the stroke closes.
        return strokes == 1 && choice &&
               ((a.width > 4 * a.end.fromLeft && a.width > 4 * a.start.fromLeft) ||
                (std::min(a.height, a.width) > 2 * std::min(a.spanX(), a.spanY()) &&
                 FarCrossPoint(unit, a.index) != 0));
      case u'г':
        return strokes > 2 || (strokes == 1 && a.width > 2 * a.height);
      case u'л':
        // The sum of left and right is twice the middle, so this rejects a first stroke whose
        // middle lies right of the second's.
        return strokes > 2 || (strokes == 2 && a.left + a.right > b.left + b.right);
      case u'н':
        // One or three strokes pass unexamined.
        if (strokes != 2) return strokes > 3;
        // Beside a thin stem, the second stroke must not begin in the stem's lowest quarter or
        // below it.
        if (a.height >= 3 * a.width) return 4 * (a.bottom - b.start.y) < a.height;
        return 4 * a.end.fromTop < a.height && a.width < 4 * (a.right - b.start.x);
      case u'п':
        if (strokes == 1) return a.height < 2 * a.start.fromTop || a.width < 2 * a.end.fromRight;
        return strokes > 2 || 2 * a.spanY() < a.height || 2 * b.spanX() < b.width;
      case u'р':
        // The bow must end clear of the foot; with two strokes, the stem comes first, runs down,
        // is the higher one and reaches below where the bow begins and ends.
        if (strokes == 1) return 5 * a.end.fromTop > 4 * a.height || a.end.fromBottom <= 2;
        return strokes == 2 && (std::abs(b.end.y - bottom) <= 2 || b.end.y > bottom || a.height <= b.height ||
                                a.end.y <= b.start.y || !a.runsDown());
      case u'у':
        return strokes > 2 || (strokes == 2 && (4 * b.height < 5 * a.height || 2 * b.start.fromTop > b.height));
      case u'ы':
        return strokes > 3 || (strokes == 2 && (a.start.x > b.end.x || 4 * a.start.fromTop > a.height));
      case '~':
        return strokes > 1 || a.width < a.height;
    }
    return false;
  }

  bool isOpenO() const {
    // Five times the drop, to spare the products. For a height of 50 it must exceed 20, or 10 if
    // the start lies clearly below the top.
    const int drop = 5 * first.dy();
    return 5 * first.end.fromTop > 2 * first.height &&
           (drop > 2 * first.height || (first.start.fromTop > 2 && drop > first.height)) &&
           (first.start.fromRight <= 3 || first.end.fromRight <= 3) && !CalCrossPoint(unit, first.index, first.index);
  }

  bool isOtherAccent() const {
    // The bar of some letters lies apart above the rest.
    if (topMarks_ != 0 && code_ >= 0x0410 && code_ <= 0x044F && !is(u"БДГЙЕПЛбТдгтй")) return true;
    // Two marks leave only Ё and ё among the letters; with no mark, an accented letter passes only
    // if it was written in one stroke.
    if (topMarks_ >= 2) return !is(u"Ёё-./\\|,_'·") && code_ != kReturn;
    return topMarks_ == 0 && strokes >= 2 && is(u"ёЁйЙ");
  }

  void exchangeMark() {
    if (strokes != 1) return;
    if (code_ == '-' && range & (kRangeSmallLetters | kRangeToSmall) &&
        (first.index == 0 ? unitStrokes > 1 : first.width < first.height && seg.candCount == 1)) {
      replaceBy('r');
    }
    if (IsTallPoint(*this, code_)) replaceBy('l');
    if (is(u"/\\|") && previous && turns_ == 0 && range & (kRangeSymbols | kRangeMoreSymbols) &&
        IsMarkBesidePrevious(*this)) {
      replaceBy('\'');
    }
    if (code_ == ',' && first.runsRight()) replaceBy('.');
    if (IsBackspace(*this, code_)) replaceBy(kBackspace);
  }

  int topMarks_;
  int turns_;      // of the first stroke, up and down
  int place_ = 0;  // of the candidate under work
  uint16_t code_ = 0;
};

}  // namespace

void hcrRusCharRules(const StruChar& character) {
  int16_t positions[kMaxSegStrokes];
  const int topMarks = hcrTopMarkStrokes(character.unit->boxes, *character.seg, positions);
  RussianRules(character, topMarks).run();
}
