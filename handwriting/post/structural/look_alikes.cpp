// Each candidate is screened by all that is known of its shape and its neighbours; then the letters with accents are
// compared with the marks above the character.
//
// Some rules exchange the candidate for the character that it is taken for, and go on with that.
#include "handwriting/post/structural/look_alikes.h"

#include <algorithm>

#include "handwriting/post/structural/accents.h"
#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/char_split.h"
#include "handwriting/post/structural/letter_case.h"
#include "handwriting/post/structural/letter_sets.h"
#include "handwriting/post/structural/one_stroke_letters.h"
#include "handwriting/post/structural/several_stroke_letters.h"

namespace {

// Holds one character while its candidates are judged in turn. The inherited measures are taken
// once, from the ink as it stood at construction, while code_, place_ and the two lists change
// from candidate to candidate. splitting_ points to the same character and is kept apart because
// taking it apart needs a pointer that may write.
class LookAlikes : private CharMeasures {
 public:
  LookAlikes(StruChar* character, int topMarks)
      : CharMeasures(*character),
        splitting_(character),
        topMarks_(topMarks),
        turns_(hcrVertExtremeNum(*character, first.index)) {}

  void run() {
    // Copied before any rule runs, since judging can exchange or swap codes in the list, and
    // reorder() needs the old order to know where a rejected code stood.
    const HcrPathSeg before = seg;
    if (!screen()) {
      // Taken apart: nothing is left to order.
    } else if (keptCount_ == 0) {
      WriteMarkBesidePrevious(*this, turns_);
    } else if (rejectedCount_ > 0) {
      reorder(before);
    }
    SortByAccents(character, topMarks_);
    // This and the calls beside it run after every outcome, a split included. Scores come last,
    // when the order no longer changes.
    OrderLoneCase(*this, '0');
    FillScores(&seg);
  }

 private:
  enum class Verdict { kKeep, kReject, kSplit };

  // False when the character was taken apart.
  bool screen() {
    for (place_ = 0; place_ < seg.candCount; ++place_) {
      // Read afresh at each place, because judging an earlier candidate may have changed what
      // stands here.
      code_ = codes[place_];
      switch (judge()) {
        case Verdict::kKeep:
          // The code after judging, which may be another than the one read from the list.
          kept_[keptCount_++] = code_;
          break;
        case Verdict::kReject:
          rejected_[rejectedCount_++] = code_;
          break;
        case Verdict::kSplit:
          return false;
      }
    }
    return true;
  }

  // Each rejected code moves down, just behind the next kept one.
  void reorder(const HcrPathSeg& before) {
    // With no rejected code ahead of the last kept one, the order is right already. A kept code
    // that was exchanged isn't in the old list and counts as a negative place, so an exchange at
    // the end also leaves the list alone.
    if (FindInCand(rejected_[0], before) >= FindInCand(kept_[keptCount_ - 1], before)) return;
    int out = 0, next = 0;  // how far the new list goes, and how far the old one was read
    // Goes on counting beyond the room in the list but doesn't write there, which is why the
    // search below is limited to `written`.
    auto write = [&](uint16_t code) {
      if (out < kMaxSegCands) codes[out] = code;
      ++out;
    };
    // From A B C D with A and C rejected: B is written, then A, which stood before it; D follows,
    // then C. The result is B A D C. Rejected codes behind the last kept one aren't written and
    // stay in their slots.
    for (int i = 0; i < keptCount_ && out <= before.candCount; ++i) {
      const int written = std::min(out, kMaxSegCands);
      // A kept code may have been written already, among those that stood before another kept one.
      // It must not appear twice.
      if (std::find(codes, codes + written, kept_[i]) != codes + written) continue;
      write(kept_[i]);
      const int at = FindInCand(kept_[i], before);
      while (next < at) write(before.candCode[next++]);
      // A code that came in by exchange has no old place, so it carries nothing down and the
      // reading goes on from where it was.
      if (at >= 0) next = at + 1;
    }
  }

  bool is(std::u16string_view set) const { return IsIn(set, code_); }
  bool hasChoice() const { return seg.candCount > 1; }
  void promote(uint16_t code) { code_ = PutAt(code, place_, &seg); }
  void bring(uint16_t code) { code_ = SetAt(code, place_, &seg); }

  // The order matters: a split ends all work on the list, size is asked before case, and the
  // course of the strokes is asked of the letter that case and digits have settled on. A rejected
  // candidate isn't exchanged for a mark.
  Verdict judge() {
    if (canSplit()) {
      // With a second stroke 70 high and an extent of 100, the first is a dot when it is less than
      // 20 high and its size is below 15. dotFirst then also tells the split that the second
      // stroke is the left part.
      const bool dotFirst =
          second.left < first.left && 7 * first.height < 2 * second.height && 20 * first.size() < 3 * extent;
      const bool dotLast =
          second.left > first.left && 2 * first.height > 7 * second.height && 3 * extent > 20 * second.size();
      if (code_ == 'n' && (dotFirst || dotLast)) return split('r', '.', dotFirst);
      // A "B" whose second stroke begins or ends more than half its own width to the right of the
      // first is a "1" beside a "3".
      if (code_ == 'B' && place_ == 0 && range & kRangeDigits &&
          (second.end.x - first.end.x > 0.5 * second.width || second.start.x - first.start.x > 0.5 * second.width)) {
        return split('1', '3', false);
      }
    }
    if (isMisplaced()) return Verdict::kReject;
    OrderCase(*this, place_, topMarks_);
    // OrderCase may have swapped the capital and the small letter at this place.
    code_ = codes[place_];
    if (code_ == 'f') {
      if (isRatherT()) return Verdict::kReject;
      if (isAmongDigits()) promote('5');
    }
    // A "p" has to hang below the small letters. This one rises more than their height above them
    // and ends near the foot of the line: with a band of 20, less than 10 above it.
    if (code_ == 'p' && bandHeight >= 1 && hasChoice() && top == extentTop &&
        std::abs(extentTop - bandTop) > bandHeight && 2 * (extentBottom - bottom) < bandHeight) {
      return Verdict::kReject;
    }
    if (strokes == 1 && IsMisdrawnInOneStroke(*this, place_, turns_)) return Verdict::kReject;
    if (strokes > 1 && IsMisdrawnInSeveralStrokes(*this, place_, topMarks_)) return Verdict::kReject;
    exchangeForMark();
    return Verdict::kKeep;
  }

  // A path has room for one more, and a single character's result has none.
  bool canSplit() const {
    return strokes == 2 && character.path().segCount < kMaxPathSegs && unit.input->recogKind != 0;
  }
  Verdict split(uint16_t left, uint16_t right, bool secondFirst) {
    SplitCharacter(splitting_, left, right, secondFirst);
    return Verdict::kSplit;
  }

  // What size, neighbours and the first points say against a letter, and what it is taken for then.
  bool isMisplaced() {
    if (is(u"Mm") && (language == kLanguageKorean || language == 3) && strokes == 1 && turns_ <= 2 && hasChoice()) {
      return true;
    }
    if (code_ == 'm' && isInHawaii()) promote('w');
    // A flat first stroke over a narrow character, with the second stroke starting in the left
    // half, isn't the course of a "z".
    if (strokes > 1 && is(u"zZ") && 5 * first.height < 2 * first.width && 3 * width < 2 * height &&
        2 * (second.start.x - left) < width) {
      return true;
    }
    // An "S" begins by running left. One that begins at the far right is exempt from this test.
    if (strokes == 1 && is(u"Ss") && 5 * (first.start.x - left) < 4 * width && setsOutRightwards()) return true;
    // The bow of a "P" ends well above the foot of its stem; here both strokes end within 15
    // hundredths of the height of each other.
    if (strokes == 2 && code_ == 'P' && 3 * first.width < first.height && 4 * height < 5 * first.height &&
        20 * std::abs(first.bottom - second.bottom) < 3 * height) {
      return true;
    }
    if (strokes == 1 && code_ == 'T' && hasChoice() && first.height > 5 * first.width) return true;
    if (!is(u",-.'·_、。") && IsMarkAmongLetters(*this)) return true;
    // The rules above may reject even the only candidate; those below need another one to fall
    // back on.
    if (!hasChoice()) return false;
    if (is(u"OUCSVWXMlL") && ((previous && 2 * height < previous.height) || (next && 2 * height < next.height))) {
      if (language == kLanguageSimplified) TakeNextScore(place_, &seg);
      return true;
    }
    // With a band of 20, the line must be more than 30 high and the letter more than 32 before a
    // neighbour is asked.
    return is(u"oucsvwx") && bandHeight > 0 && 3 * bandHeight < 2 * extent && 8 * bandHeight < 5 * height &&
           character.hasCompany() && (towersOver(previous) || towersOver(next));
  }

  // "Hawaii", whose last letters look like "!" or ":".
  bool isInHawaii() const {
    // The bounds come first, as they make the neighbours and the codes two before and three behind
    // exist. In a path of six, the letter under work has place 2.
    return place > 1 && place < pathLength - 3 && previous.code == 'a' && codeAt(place - 2) == 'H' &&
           next.code == 'a' && IsIn(u"!:i", codeAt(place + 2)) && IsIn(u"!:i", codeAt(place + 3));
  }

  // In the ink as it was written.
  bool setsOutRightwards() const {
    const HcrPostInput& input = *unit.input;
    // Coordinates lie in pairs, x before y, so two points must exist before the x of the second is
    // read. Without them the "S" isn't doubted.
    if (first.points < 2 || first.firstPoint + 1 >= input.strokePointCount) return false;
    const uint16_t* points = input.strokePoints + 2 * first.firstPoint;
    return points[2] > points[0];
  }

  bool towersOver(const Neighbour& n) const {
    // y grows downwards. A neighbour 20 high is towered over when its top lies more than 13 below
    // this one's.
    return n && 13 * n.height < 20 * (n.top - top) && !IsIn(u".-,'·", n.code);
  }

  // The head of an "f" turns back; that of a "t" doesn't.
  bool isRatherT() const {
    // A "t" that is missing or stands earlier in the list gives no reason to reject the "f". The
    // stem is the stroke that reaches lower, whichever was written first.
    if (strokes != 2 || first.bottom == second.bottom || FindInCand('t', seg) < place_) return false;
    const bool firstIsStem = second.bottom < first.bottom;
    const Stroke &stem = firstIsStem ? first : second, &bar = firstIsStem ? second : first;
    if (hasChoice() && 3 * stem.height < 4 * stem.start.fromTop && stem.height < 2 * stem.end.fromTop &&
        stem.runsRight()) {
      return true;
    }
    const int headX = pointX(std::max(highestPoint(), 0));
    return 50 * std::min(stem.start.fromTop, stem.end.fromTop) <= 3 * stem.height && stem.width < bar.width &&
           std::abs(first.upperEnd().x - headX) <= 5 &&
           (stem.end.fromRight < 3 || stem.start.fromLeft < 3 || stem.runsRight());
  }
  bool isAmongDigits() const {
    const int five = FindInCand('5', seg);
    return previous && next && five >= 0 && five <= 4 && IsDigit(previous.code) && IsDigit(next.code);
  }

  // Strokes that are shorter than the letter they were taken for, or longer than the mark.
  void exchangeForMark() {
    const bool symbols = range & (kRangeSymbols | kRangeMoreSymbols);
    if (code_ == 'e' && hasChoice() && strokes >= 3 && topMarks_ != 0 && range & (kRangeEditing | kRangeToCapital) &&
        (3 * first.height < first.width || 3 * last.height < last.width)) {
      bring('E');
    }
    // The exchanges below follow one another, and each sees the code left by the one before: a
    // point that became an "l" may still end as an apostrophe.
    if (strokes != 1) return;
    if (IsTallPoint(*this, code_)) bring('l');
    if ((is(u"l/|1") || (code_ == '\\' && language != kLanguageKorean)) && previous && turns_ == 0 && symbols &&
        IsMarkBesidePrevious(*this)) {
      bring('\'');
    }
    if (code_ == ',' && first.runsRight()) bring('.');
    if (is(u"lIYxv1") && symbols) exchangeSmallLetter();
    if (IsBackspace(*this, code_)) bring(kBackspace);
  }

  void exchangeSmallLetter() {
    const bool isSmall = 40 * first.height < areaHeight || 2 * first.size() <= refSize;
    if (!isSmall) return;
    auto bringLowMark = [&] {
      // A slanted stroke makes a comma whatever its size; another must be at most two fifths of
      // the reference size for a point, 20 for a reference of 50.
      if (first.isSlash()) {
        bring(',');
      } else if (2 * refSize >= 5 * std::max(width, height)) {
        bring('.');
      }
    };
    auto endsAbove = [&](const Neighbour& n) { return n && 5 * (n.bottom - bottom) > 3 * n.height; };
    bool isHigh = false;
    // A stroke alone in its unit has no line to be compared with, so the writing area decides: top
    // in the lowest third, or bottom in the upper half.
    if (unitStrokes == 1) {
      if (3 * first.top > 2 * areaHeight) bringLowMark();
      isHigh = 2 * first.bottom < areaHeight;
    } else if (unitStrokes >= 2) {
      if (4 * (first.top - extentTop) > 3 * extent) bringLowMark();
      // Asked after the low mark, so when both hold the high mark is what remains.
      isHigh = endsAbove(previous) || endsAbove(next);
    }
    if (isHigh) bring(pathLength == 1 && top > areaHeight / 3 ? ',' : '\'');
  }

  StruChar* splitting_;
  int topMarks_;
  int turns_;      // of the first stroke, up and down
  int place_ = 0;  // of the candidate under work
  uint16_t code_ = 0;
  uint16_t kept_[kMaxSegCands], rejected_[kMaxSegCands];
  int keptCount_ = 0, rejectedCount_ = 0;
};

}  // namespace

void CharComSymPost(StruChar* character) {
  int16_t positions[kMaxSegStrokes];
  // The rules need how many strokes lie above the character, not which ones, so the positions are
  // dropped.
  const int topMarks = hcrTopMarkStrokes(character->unit->boxes, *character->seg, positions);
  LookAlikes(character, topMarks).run();
}
