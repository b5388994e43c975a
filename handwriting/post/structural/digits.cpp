/*
 * Goes through the candidates of one written character in list order, sets aside those that its
 * neighbours or its drawing rule out, and offers digits and similar letters beside the rest.
 * place_ and code_ hold the candidate under work, and the tests read them, so both have to be set
 * before isWrong() is asked. CandSieve gathers the verdicts, and finish() has to follow the last
 * of them.
 */
#include "handwriting/post/structural/digits.h"

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/letter_case.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

class Digits : private CharMeasures {
 public:
  explicit Digits(const StruChar& character) : CharMeasures(character) {}

  void run() {
    CandSieve sieve(&seg);
    // The count is read anew on each pass because offer() may lengthen the list; a code put in
    // behind this place then gets its own turn.
    for (place_ = 0; place_ < seg.candCount; ++place_) {
      code_ = codes[place_];
      if (isWrong()) {
        sieve.demote(code_);
      } else {
        offerLookAlike();
        sieve.keep(code_);
      }
    }
    sieve.finish();
  }

 private:
  bool is(std::u16string_view set) const { return IsIn(set, code_); }
  bool isBehind(uint16_t code) const { return FindInCand(code, seg) > place_; }

  bool isWrong() const {
    // An O between digits, as in 1O5, is given up only if 0 stands further down the list to take
    // over.
    if (is(u"Oo") && previous && next && IsDigit(previous.code) && (IsDigit(next.code) || IsIn(u"oO", next.code)) &&
        isBehind('0')) {
      return true;
    }
    if (!IsDigit(code_)) return false;
    if (isTooSmall()) return true;
    if (code_ == '0' && strokes > 1) return true;
    return strokes == 1 && isMisdrawn();
  }

  // Smaller than a digit can be beside its neighbours, and not level with their heads.
  bool isTooSmall() const {
    if (10 * height >= 3 * extent) return false;
    // With height 10 and extent 40, a neighbour 30 high counts (60 > 50), and a top 20 below its
    // top is enough (100 > 90).
    auto speaksAgainst = [&](const Neighbour& n) {
      return n && 2 * n.height > 5 * height &&
             (5 * (top - n.top) > 3 * n.height ||
              (5 * (n.bottom - bottom) > 3 * n.height && first.spanX() > 0.5 * height));
    };
    return speaksAgainst(previous) || speaksAgainst(next);
  }

  bool isMisdrawn() const {
    const StrokeEnd &start = first.start, &end = first.end;
    const int w = first.width, h = first.height, spanX = first.spanX(), spanY = first.spanY();
    if (code_ != '1' && previous && 3 * first.size() <= refSize && top - previous.top > 0.5 * previous.height) {
      return true;
    }
    // The limits are shares of the stroke's box: in a height of 100, a 4 has to end at 70 or
    // lower. There is no case for 2, which passes.
    switch (code_) {
      case '0':
        return (6 * w > 5 * h && range != kRangeDigits && unitStrokes == strokes) ||
               (10 * w > 9 * h && previous && next && 5 * h > 3 * extent &&
                !(IsDigit(previous.code) && IsDigit(next.code))) ||
               (5 * spanY > 2 * h && 2 * h > extent && reachesTopEarly());
      case '1':
        return 5 * end.fromTop < 3 * h || !first.runsDown() || 2 * end.fromTop < h || h < 2 * start.fromTop ||
               (10 * start.fromTop <= h && 2 * h < 5 * end.fromBottom);
      case '3':
        return 10 * start.fromBottom < 3 * h;
      case '4':
        return 10 * end.fromTop < 7 * h;
      case '5':
        return 2 * spanX < w && 2 * end.fromTop < h && w < 5 * end.fromLeft;
      case '6':
        return !first.runsDown() || 20 * first.dy() < 3 * h || 10 * first.dy() > 9 * h;
      case '7':
        return (5 * (start.y - top) > 2 * height && w < 5 * start.fromLeft) || 10 * end.fromTop < 7 * h;
      case '8':
        return h < 2 * spanY ||
               (isBehind('s') && 5 * (end.x - left) < 2 * w && (4 * spanX > 3 * w || 4 * spanY > 3 * h));
      case '9':
        return 5 * end.fromTop < 3 * h;
    }
    return false;
  }

  void offerLookAlike() {
    constexpr struct {
      char16_t digit, small, capital;
    } kLookAlikes[] = {{'0', 'o', 'O'}, {'1', 'l', 'L'}, {'2', 'z', 'Z'}};
    for (const auto& row : kLookAlikes) {
      if (code_ == row.small || code_ == row.capital) return offer(row.digit);
      if (code_ != row.digit) continue;
      if (language == kLanguageRussian) {
        if (code_ == '0') offer(u'о');
      } else if (range & kRangeSmallLetters) {
        offer(row.small);
      }
      return;
    }
  }
  // The search keeps out duplicates, and it also stops 0 and o from calling each other in without
  // end.
  void offer(uint16_t code) {
    if (FindInCand(code, seg) < 0) InsertBehind(code, place_, &seg);
  }

  int place_ = 0;  // of the candidate under work
  uint16_t code_ = 0;
};

}  // namespace

void NumPost(const StruChar& character) { Digits(character).run(); }
