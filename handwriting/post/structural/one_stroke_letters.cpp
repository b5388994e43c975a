// One function a letter. Most rules ask which letter of a similar shape the stroke would rather be: an "o" that doesn't
// close is a "c", an "a" that ends at its top an "o". The only candidate of a character is hardly ever doubted.
#include "handwriting/post/structural/one_stroke_letters.h"

#include <algorithm>

#include "handwriting/post/structural/cand_edits.h"

namespace {

// Judges a single candidate and changes nothing in the list. Limits are written as integer
// products to avoid division: `2 * h_ < 5 * d` asks whether d is more than two fifths of the
// height. Distances from the ends are taken within the stroke's own box, and y grows downwards.
class OneStroke : private CharMeasures {
 public:
  OneStroke(const CharMeasures& c, int place, int turns)
      : CharMeasures(c),
        place_(place),
        code_(codes[place]),
        turns_(turns),
        choice_(seg.candCount > 1),
        w_(first.width),
        h_(first.height),
        start_(first.start),
        end_(first.end) {}

  bool isMisdrawn() const {
    // Asked even of an only candidate, as are the rules of isMisdrawnAnyway(); the rest need
    // another candidate to give way to.
    if (first.points <= 10 && isFragment()) return true;
    return isMisdrawnAnyway() || (choice_ && isMisdrawnAmongOthers());
  }

 private:
  bool isMisdrawnAnyway() const {
    switch (code_) {
      case '0':
        return 2 * h_ < 5 * first.spanY() && extent < 2 * h_ && reachesTopEarly();
      case 'I':
        return 3 * start_.fromTop > 2 * h_;
      case 'K':
      case 'k':
        return 5 * start_.fromTop > 3 * h_ && h_ > 2 * w_ && hasFewTurnsSideways(15);
      case 'L':
        // More than three times as high as wide, and it hardly runs on sideways after touching the
        // ground.
        return h_ > 3 * w_ && hasNoFoot();
      case 'U':
      case 'u':
        // A "u" has to come up again. This one turns less than twice and ends in the lowest three
        // tenths.
        return turns_ < 2 && 10 * end_.fromTop > 7 * h_ && h_ > 3 * w_;
      case 'X':
      case 'x':
      case 'y':
        // Without a turn up or down the stroke is a plain line, and these letters can't be drawn
        // that way in one stroke.
        return turns_ == 0;
      case 'e':
        return 2 * height > 5 * width && isUprightLoop();
      case 'i':
      case 'j':
        return true;  // where is the dot?
    }
    return false;
  }

  bool isMisdrawnAmongOthers() const {
    switch (code_) {
      case '0':
        return isOpenO();
      case '1':
        return 2 * h_ < 5 * start_.fromTop && h_ < 2 * end_.fromTop && 20 * end_.fromBottom > 3 * h_;
      case 'C':
      case 'c':
        return !isC();
      case 'O':
      case 'o':
        return isOpenO() || isFlatO();
      case 'S':
      case 's':
        return !isS();
      case 'U':
      case 'u':
        // Starting in the right third is wrong for either case; ends that nearly meet close the
        // letter, which is held against the small one alone.
        return 3 * start_.fromLeft > 2 * w_ || (code_ == 'u' && 4 * first.spanX() < w_ && 4 * first.spanY() < h_);
      case 'V':
      case 'v':
        // A "v" ends high. The second part is a narrow stroke that starts in the lowest fifth and
        // climbs more than four fifths of its height to the right, so it has no left arm.
        return h_ < 2 * end_.fromTop || (w_ < h_ && bandHeight < 2 * h_ && 5 * start_.fromBottom < h_ &&
                                         end_.fromTop != 0 && 4 * h_ < -5 * first.dy() && first.runsRight());
      case 'a':
        // The three ways to fail: it ends at its top after starting at the left, as an "o" does;
        // it curls up inside itself; or it is too tall, more than 35 for a band of 20, and doesn't
        // end at its right edge.
        return (4 * end_.fromTop < h_ && 3 * start_.fromLeft < std::min(w_, h_)) || curlsUp() ||
               (bandHeight > 0 && 7 * bandHeight < 4 * h_ && end_.fromRight > 0);
      case 'd':
        return 5 * h_ < 4 * extent && isLowD();
      case 'e':
        return isNoE();
      case 'g':
        // Lower than the small letters and ending at the right edge, it has no tail that hangs
        // down and turns left.
        return bandHeight > 0 && end_.fromRight < 3 && h_ < bandHeight;
      case 'h':
        return 2 * h_ > 5 * start_.fromTop && (3 * w_ > 5 * h_ || reachesTopLate(3, 100));
      case 'l':
        return isNoL();
      case 'n':
        return isNoN();
      case 'r':
        return isNoR();
      case 't':
        return isOpenT();
      case '_':
      case '-':
      case '.':
        // The limit is 15 hundredths of the writing area, but not less than 25: an area 100 high
        // allows 25, one of 200 allows 30.
        return 20 * h_ > std::max(3 * areaHeight, 500);
    }
    return false;
  }

  // A code that is missing has a negative place, so it never counts as offered below.
  bool offersBelow(uint16_t code) const { return FindInCand(code, seg) > place_; }
  int point(Axis axis, int i) const { return axis == Axis::kX ? pointX(i) : pointY(i); }
  // How far two points lie apart; no comparison with it holds when one is missing.
  bool isCloser(Axis a, int partA, Axis b, int partB, int from, int to) const {
    if (!hasPoint(from) || !hasPoint(to)) return false;
    return partA * std::abs(point(a, from) - point(a, to)) < partB * std::abs(point(b, from) - point(b, to));
  }
  // Reads the first points backwards: x that grows on the way back to the start was falling as the
  // pen moved.
  bool startsLeftwards(int points) const { return rises(Axis::kX, points - 1, 0, -1); }
  bool startsRightwards(int points) const { return rises(Axis::kX, 0, points - 1); }
  bool crossesItself() const { return CalCrossPoint(unit, seg.prims[0], seg.prims[0]); }
  int returns() const { return NearCrossPoint(unit, seg.prims[0]); }
  int turnsSideways() const { return hcrHoriExtremeNum(character.ink, character.inkLength); }
  // Ink of no more than shortInk points passes without its turns being counted.
  bool hasFewTurnsSideways(int shortInk) const { return character.inkLength <= shortInk || turnsSideways() <= 2; }

  // A few points in the upper or the lower half of the line are no letter.
  bool isFragment() const {
    const bool low = IsLatinLetter(code_) && 5 * h_ < extent, lowL = code_ == 'l' && 10 * h_ < 3 * extent;
    return (low || lowL) && (extent < 2 * (first.top - extentTop) || extent < 2 * (extentBottom - first.bottom));
  }

  bool reachesTopLate(int part, int least) const {
    // `least` keeps short ink from being doubted too soon. With 3 and 100, ink of 20 points must
    // reach its top after point 10, ink of 50 after point 15.
    return 10 * std::max(highestPoint(), 0) > std::max(part * character.inkLength, least);
  }
  // The top lies within the first fifth of the points, or the first ten when the ink is short.
  bool startsAtTop() const { return 5 * std::max(highestPoint(), 0) < std::max(character.inkLength, 50); }

  // An "L" has a foot to the right of where it first touches the ground.
  bool hasNoFoot() const {
    int x = pointX(0);
    for (int i = 0; i < character.inkLength; ++i) {
      // An x of 0xFFFF is no place on the stroke and must not be taken for the touching point.
      if (pointX(i) == 0xFFFF || pointY(i) != first.bottom) continue;
      x = pointX(i);
      break;
    }
    // An end 5 above the ground needs more than 10 of sideways run to count as a foot; one on the
    // ground needs more than 4.
    return std::abs(end_.x - x) <= 2 * std::max(end_.fromBottom, 2);
  }

  bool isUprightLoop() const {
    // The distance from the top of whichever end lies higher. Either both ends lie in the lower
    // half and the stroke returns to itself from the left edge, or one end is close to the top.
    const int upper = std::min(start_.fromTop, end_.fromTop);
    return (h_ < 2 * upper && 20 * start_.fromLeft <= std::min(3 * w_, 60) && returns() != 0) ||
           10 * upper <= std::min(h_, 50);
  }

  // Ends where it began, inside the letter.
  bool curlsUp() const {
    return 5 * first.spanY() < h_ && 5 * first.spanX() < w_ && w_ < 4 * end_.fromRight && h_ < 4 * end_.fromBottom;
  }

  bool isOpenO() const {
    const int drop = first.dy();
    // For a stroke 50 high, the end must lie more than 20 below the top, and below the start by
    // more than 20 if that touches the top, by more than 10 otherwise.
    const bool deep = 2 * h_ < 5 * end_.fromTop && (start_.fromTop < 3 ? 2 * h_ < 5 * drop : h_ < 5 * drop);
    const bool atRight = end_.fromRight <= 3 || start_.fromRight <= 3;
    const bool fromLeft = start_.fromLeft < 3;
    const bool low =
        (first.runsRight() && 3 * h_ < 10 * start_.fromBottom) || (first.runsLeft() && 10 * start_.fromBottom < 3 * h_);
    const bool apart = low && first.spanY() + first.spanX() > 10 && w_ < 4 * first.spanX() && startsRightwards(5) &&
                       (!fromLeft || 2 * w_ < 5 * first.dx());
    if (!(deep && atRight) && !apart) return false;
    const bool crosses = crossesItself();
    // The crossing decides last. A deep end at the right edge is open unless the stroke crosses
    // itself; ends that lie apart speak against the letter when a stroke from the left edge
    // crosses, or one from further in doesn't.
    return (deep && atRight && !crosses) || (apart && crosses == fromLeft);
  }

  // A bow, or a bar with a hook.
  bool isFlatO() const {
    if (first.runsRight()) {
      if (9 * w_ < 10 * first.dx() && (h_ < 2 * end_.fromTop || (2 * end_.fromTop < h_ && returns() == 0))) return true;
      if (h_ < 2 * first.spanY() && 5 * end_.fromRight < w_) return true;
    }
    // A narrow loop with both ends near the top is doubted only when it fills the whole unit or
    // stands in a path that begins with a digit.
    return h_ > 2 * w_ && h_ > 4 * first.spanY() && 10 * start_.fromTop < 3 * h_ && 10 * end_.fromTop < 3 * h_ &&
           (isWholeUnit() || (IsDigit(codeAt(0)) && pathLength >= 2));
  }

  bool isC() const {
    if (std::min(first.spanY(), first.spanX()) < std::min(w_, h_) / 2 && FarCrossPoint(unit, seg.prims[0]) != 0) {
      return false;  // it closes
    }
    const bool opensRight = w_ <= 4 * end_.fromLeft || w_ <= 4 * start_.fromLeft;
    // Needs a known band and other strokes in the unit. For a large letter a start slightly in
    // from the left is no longer enough of a head.
    const bool isLarge = 2 * h_ > 3 * bandHeight && unitStrokes >= 2 && bandHeight >= 1;
    const bool hasHead = 10 * h_ <= 7 * extent || (start_.fromTop >= 3 && 5 * start_.fromBottom >= h_) ||
                         (!isLarge && start_.fromLeft > 2 && h_ <= 4 * start_.fromBottom);
    if (!opensRight || !hasHead) return false;
    // A short hook to the right at the head is forgiven if the tenth point is back at the start or
    // left of it.
    if (startsRightwards(5) && !(hasPoint(10) && pointX(10) <= pointX(0)) && start_.fromTop >= 2 &&
        2 * w_ > 5 * start_.fromLeft) {
      return false;
    }
    // Falls from the upper left to the lower right in a narrow box, so there is no bow.
    if (start_.fromTop < 3 && 3 * w_ < 2 * h_ && std::max(2 * w_, 50) > 5 * start_.fromLeft &&
        10 * first.dy() > 7 * h_ && first.runsRight()) {
      return false;
    }
    return !isA();
  }

  // A "c" that goes on: closed, or with a tail downwards.
  bool isA() const {
    const int n = character.inkLength;
    // At least 16 points keep the tail test inside the ink: with 16 it looks at points 5 to 13. y
    // that rises there means a tail going down.
    return offersBelow('a') && n >= 16 && turnsSideways() >= 2 &&
           (crossesItself() || rises(Axis::kY, n - 11, n - 3, 2));
  }

  bool isS() const {
    const int n = character.inkLength;
    // Both ends in the top quarter make a cup, not an "S".
    if (h_ / 4 > std::max(end_.fromTop, start_.fromTop)) return false;
    // Where the ends lie less than three quarters of the height apart, a mirrored course is looked
    // for: start at the left and end at the right when drawn downwards, the reverse when drawn
    // upwards.
    if (3 * h_ > 4 * first.spanY()) {
      if (first.runsDown() && 4 * start_.fromRight > w_ && 2 * end_.fromLeft > w_ && startsRightwards(3)) return false;
      if (first.runsUp() && 4 * end_.fromRight > w_ && 2 * start_.fromLeft > w_) return false;
    }
    return !(offersBelow('a') && turns_ > 1 && 10 * first.spanX() < 9 * w_ && first.runsDown() && start_.fromLeft > 1 &&
             (7 * w_ < 10 * end_.fromLeft || rises(Axis::kX, n - 7, n - 3)));
  }

  bool isLowD() const {
    const bool flat = 7 * h_ <= start_.fromTop ||
                      (hasPoint(10) && std::abs(pointY(0) - pointY(10)) <= 5 * std::abs(pointX(0) - pointX(10)));
    return flat && (4 * start_.fromTop < h_ || isCloser(Axis::kX, 5, Axis::kY, 2, 2, 10)) &&
           5 * start_.fromTop < 3 * h_ && w_ < 5 * start_.fromLeft;
  }

  bool isNoE() const {
    const bool tall = 3 * extent < 5 * h_;
    // Beside other characters, a narrow loop that is tall for the line is doubted: with a band of
    // 20 it must be more than 30 high. An unknown band doesn't protect it.
    if (w_ < h_ && tall && character.hasCompany() && (bandHeight < 1 || 3 * bandHeight < 2 * h_) &&
        (start_.fromTop < 3 || 5 * start_.fromBottom < h_ || startsLeftwards(5))) {
      return true;
    }
    if (2 * w_ < h_ && isWholeUnit()) return true;
    if (first.runsDown() && w_ < 4 * std::min(end_.fromLeft, start_.fromLeft) && startsLeftwards(7)) return true;
    if (offersBelow('a') && h_ < 2 * first.spanY() && first.runsRight() && 5 * end_.fromRight < w_ &&
        startsLeftwards(5) && hasPoint(15) && pointX(15) < pointX(0)) {
      return true;
    }
    // The top may rise above the small letters by no more than half their height, 10 for a band of
    // 20.
    return curlsUp() || ((tall || 2 * bandHeight < h_) && w_ < h_ && bandHeight > 0 && first.top < bandTop &&
                         bandHeight < 2 * (bandTop - first.top));
  }

  bool isNoL() const {
    if (5 * h_ < 4 * extent && startsRightwards(3) && isCloser(Axis::kY, 1, Axis::kX, 1, 0, 10)) return true;
    // A stroke lower than the small letters can still be an "l" if it rises more than half their
    // height above them.
    return bandHeight < 0 || (h_ < bandHeight && (bandTop <= first.top || 2 * (bandTop - first.top) < bandHeight));
  }

  bool isNoN() const {
    const int n = character.inkLength;
    // A short way up to an early top and then a long narrow way down has no room for the arch of
    // an "n".
    if (h_ < 4 * start_.fromTop && 5 * w_ < 2 * h_ && startsAtTop()) return true;
    // With at most one turn, ending in the top quarter and not running left, it opens upwards
    // instead of downwards.
    if (turns_ <= 1 && hasPoint(n - 4) && pointX(n - 3) >= pointX(n - 4) && h_ > 4 * end_.fromTop) return true;
    return 5 * first.spanX() < 2 * w_ && 4 * first.spanY() < h_;
  }

  bool isNoR() const {
    const int n = character.inkLength;
    // An "r" that ends in its upper half is accepted at once; the doubts below are for strokes
    // that end lower.
    if (h_ >= 2 * end_.fromTop) return false;
    // Read backwards from near the end: y that grows on the way back means that the stroke
    // finishes upwards.
    if (turns_ > 1 && start_.fromLeft > 1 && rises(Axis::kY, n - 3, n - 6, -1)) return true;
    return n > 15 && turnsSideways() > 1 && (start_.fromLeft >= 3 || crossesItself());
  }

  // A "t" crosses its stem, or swings out to the left.
  bool isOpenT() const {
    if (start_.fromBottom <= 0 || start_.fromTop < 2 || !hasFewTurnsSideways(15) || returns() > 1) return false;
    int leftmost = first.right;
    // The way up to the top doesn't count, only what follows it. An x of 0xFFFF can't win as the
    // smallest, so it needs no test here.
    for (int i = std::max(highestPoint(), 0); i < character.inkLength; ++i) leftmost = std::min(leftmost, pointX(i));
    return 4 * (leftmost - first.left) < w_;
  }

  int place_;
  uint16_t code_;
  int turns_;
  bool choice_;
  int w_, h_;  // of the stroke
  StrokeEnd start_, end_;
};

}  // namespace

bool IsMisdrawnInOneStroke(const CharMeasures& c, int place, int turns) {
  // The code and the number of candidates are read when the object is made, so it is made anew for
  // each question, after any exchange at this place.
  return OneStroke(c, place, turns).isMisdrawn();
}
