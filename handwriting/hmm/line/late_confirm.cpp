// A mark is late when the pen had already gone on: past the letter below it, and by the height of a letter.
#include <algorithm>

#include "handwriting/hmm/line/direction.h"
#include "handwriting/hmm/line/late_strokes.h"
#include "handwriting/hmm/line/late_tests.h"

namespace {

class LateCheck {
 public:
  LateCheck(const HmmPoint* points, const HcrHmmStroke* pieces, int pieceCount, const HcrLineRect& rect)
      : points_(points), pieces_(pieces), pieceCount_(pieceCount), rect_(rect) {}

  // How many pieces from s on are one movement above the middle of the small letters.
  int SuccessiveStrokeForResure(int s) const {
    int end = s + 1;
    if (!LiesAboveMiddle(pieces_[s], rect_)) return 1;
    while (end < pieceCount_ && Continues(points_, pieces_[end - 1], pieces_[end]) &&
           LiesAboveMiddle(pieces_[end], rect_)) {
      ++end;
    }
    return end - s;
  }

  bool isLate(int s, int size) {
    HcrHmmStroke mark = pieces_[s];
    for (int i = 1; i < size; ++i) ExtendBox(pieces_[s + i], &mark);
    int reach = 0;
    if (s > 0) {
      reach = mark.right;
      int crossed = 0, order = -1;  // the other pieces of a crossed stroke count, too
      for (int i = 0; i < s; ++i) {
        const bool crosses = TwoStrokeCross(points_, pieces_[i], mark);
        if (!crosses && pieces_[i].order != order) continue;
        ++crossed;
        if (!crosses) continue;
        order = pieces_[i].order;
        reach = std::max<int>(mark.right, pieces_[i].right);
      }
      if (crossed > 2) return true;
      const int beyond = static_cast<int>(
          std::find_if(pieces_, pieces_ + s, [=](const HcrHmmStroke& p) { return p.right > reach; }) - pieces_);
      if (beyond < s) {
        const int hat = TwoHatPointDetec(s, beyond);
        if (hat == 1) return false;
        if (hat > 1) reach = hat;
      }
      if (wentOn(s, mark, &reach) || leftLetterBelow(s, mark, reach)) return true;
    }
    return reach - mark.right >= CoreHeight(rect_);
  }

 private:
  // A large and a small mark over one written stroke, which neither of them crosses: the right edge of the second; 1
  // when the stroke ends with it, 0 without such a pair.
  int TwoHatPointDetec(int s, int under) const {
    if (s + 1 >= pieceCount_) return 0;
    const HcrHmmStroke &a = pieces_[s], &b = pieces_[s + 1];
    const int middle = CoreMiddle(rect_);
    if (a.bottom > middle || b.bottom > middle) return 0;
    int first = under, last = under;
    while (first > 0 && pieces_[first - 1].order == pieces_[under].order) --first;
    while (last + 1 < pieceCount_ && pieces_[last + 1].order == pieces_[under].order) ++last;
    int bottom = 0;
    for (int i = first; i <= last; ++i) {
      bottom = std::max<int>(bottom, pieces_[i].bottom);
      if (TwoStrokeCross(points_, a, pieces_[i]) || TwoStrokeCross(points_, b, pieces_[i])) return 0;
    }
    if (pieces_[first].left > std::min(a.left, b.left) || pieces_[last].right < std::max(a.right, b.right) ||
        bottom < std::max(a.bottom, b.bottom)) {
      return 0;
    }
    if (AreAlikeInArea(a, b, 20) || std::abs(CentreX(a) - CentreX(b)) > CoreHeight(rect_)) return 0;
    return pieces_[last].right - b.right < 12 ? 1 : b.right;
  }

  // Looks at the earlier pieces that reach farther and farther. A bow, a loop or a stroke in three pieces is a letter.
  bool wentOn(int s, const HcrHmmStroke& mark, int* reach) const {
    int met = 0, order = -1;
    for (int i = 0; i < s; ++i) {
      const HcrHmmStroke& piece = pieces_[i];
      if (piece.right <= *reach) continue;
      met = piece.order == order ? met + 1 : 1;
      order = piece.order;
      if (met == 3 || CurveDec(points_, pieces_, rect_, i, mark) || LoopDetection(points_, piece)) return true;
      *reach = piece.right;
    }
    return false;
  }

  // Whether letters were written between the one below the mark and the mark.
  bool leftLetterBelow(int s, const HcrHmmStroke& mark, int reach) const {
    const HcrHmmStroke* end = pieces_ + s;
    const HcrHmmStroke* below = std::find_if(pieces_, end, [&](const HcrHmmStroke& piece) {
      return piece.top > mark.bottom && piece.left <= mark.left + 9 && piece.right + 11 >= mark.right;
    });
    if (below == end) return false;
    return std::any_of(below + 1, end, [&](const HcrHmmStroke& piece) {
      const bool follows = piece.left > mark.right && std::abs(reach - below->right) < 3 * WidthOf(piece);
      if (!follows && piece.left <= below->right + 10) return false;
      return piece.top < CoreMiddle(rect_) &&
             (piece.order != below->order ||
              CheckCurveSmooth1(points_ + piece.firstPoint, 0, piece.pointCount - 1, 90) == kSharpTurn);
    });
  }

  const HmmPoint* points_;
  const HcrHmmStroke* pieces_;
  int pieceCount_;
  const HcrLineRect& rect_;
};

}  // namespace

void ResureDelayStroke(const HmmPoint* points, HcrHmmStroke* pieces, int pieceCount, const HcrLineRect& rect) {
  LateCheck check(points, pieces, pieceCount, rect);
  for (int s = 0; s < pieceCount;) {
    if (!Has(pieces[s], kLate)) {
      ++s;
      continue;
    }
    const int size = check.SuccessiveStrokeForResure(s);
    const bool late = check.isLate(s, size);
    for (int end = s + size; s < end; ++s) {
      if (!late) pieces[s].flags &= ~kLate;
    }
  }
}
