/*
 * Removes cuts from a sorted list in place. DropUselessCuts clears repeats and the ends of
 * strokes; FilterCuts then runs a fixed row of tests, each seeing only what the ones before it
 * left. The tests weigh the boxes of the pieces between cuts, the bends of the stroke around a
 * cut, and the rectangle of the line. As several of them look at a cut's neighbours, changing
 * their order changes the result.
 */
#include "handwriting/hmm/line/cut_filter.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/line/direction.h"
#include "handwriting/hmm/line/late_tests.h"

namespace {

// A cut with one of these types survives the tests for overlapping pieces and for loops, whatever
// its place.
constexpr int kStrongTypes = kTopTurn | kLoopStart | kReturn;

class CutFilter {
 public:
  CutFilter(const HmmPoint* points, const HcrHmmStroke* strokes, const HcrLineRect& rect, HmmCutList* list)
      : points_(points), strokes_(strokes), rect_(rect), list_(*list) {}

  void run() {
    dropOverlapping();
    dropInLoops();
    dropBackwards([this](int i) { return isNearNext(i); });
    dropBackwards([this](int i) { return isAtStart(list_[i]); });
    dropBackwards([this](int i) { return isBeforeHook(list_[i]); });
    dropLow();
    dropBackwards([this](int i) { return isBeforeReturn(list_[i]); });
    dropStraightTails();
  }

 private:
  const HmmPoint* strokeOf(const HmmCutCand& cut) const { return points_ + strokes_[cut.stroke].firstPoint; }
  int lengthOf(const HmmCutCand& cut) const { return strokes_[cut.stroke].pointCount; }
  bool isSmooth(const HmmCutCand& cut, int first, int last, int limit) const {
    return CheckCurveSmooth1(strokeOf(cut), first, last, limit) != kSharpTurn;
  }

  // From the last to the first: what is dropped no longer counts as a neighbour.
  template <typename Unwanted>
  void dropBackwards(Unwanted unwanted) {
    for (int i = list_.count - 1; i >= 0; --i) {
      if (unwanted(i)) DeleteCutCand(i, &list_);
    }
  }

  // A low piece above or below which the stroke passes again: both belong to one letter. Only the first cuts of a line
  // are tested.
  void dropOverlapping() {
    // This counts places in the list as it stands, so cuts dropped from earlier strokes let later
    // ones move into the tested range.
    constexpr int kTested = 32;
    int maxBottom = 0;
    for (int first = 0; first < list_.count;) {
      const int stroke = list_[first].stroke;
      int end = first;
      while (end < list_.count && list_[end].stroke == stroke) ++end;
      HmmBox boxes[kMaxCuts + 1];
      const int cuts = end - first;
      // The cuts of a stroke make one more piece than there are cuts. Cuts at 10 and 25 in 40
      // points give 0 to 9, 10 to 24 and 25 to 39.
      for (int k = 0; k <= cuts; ++k) {
        const int from = k == 0 ? 0 : list_[first + k - 1].point;
        const int to = k == cuts ? strokes_[stroke].pointCount : list_[first + k].point;
        boxes[k] = GetBoundary(points_ + strokes_[stroke].firstPoint + from, to - from);
        maxBottom = std::max(maxBottom, boxes[k].bottom);
      }
      // Marked first and deleted afterwards, because the boxes and isPassed rely on the indices of
      // the unchanged list.
      bool marked[kTested] = {};
      for (int a = cuts - 1; a >= 0; --a) {
        const int index = first + a;
        if (index < kTested && !(list_[index].types & kStrongTypes))
          marked[index] = isPassed(boxes, cuts, a, index, maxBottom);
      }
      for (int i = std::min(kTested, end) - 1; i >= first; --i) {
        if (!marked[i]) continue;
        DeleteCutCand(i, &list_);
        --end;
      }
      first = end;
    }
  }

  bool isPassed(const HmmBox* boxes, int cuts, int a, int index, int maxBottom) const {
    const HmmBox& piece = boxes[a];
    const int core = CoreHeight(rect_);
    for (int b = cuts; b >= 0; --b) {
      const HmmBox& other = boxes[b];
      if (b == a || piece.empty() || other.empty()) continue;
      const int left = std::max(piece.left, other.left), right = std::min(piece.right, other.right);
      const int overlap = std::max(0, right - left);
      const int span = std::max(piece.right, other.right) - std::min(piece.left, other.left);
      const int narrower = std::min(piece.right - piece.left, other.right - other.left);
      const int height = other.bottom - other.top;
      // The pieces must share the whole width of the narrower one, or more than 0.8 of their joint
      // span. 10 to 50 and 14 to 52 share 36 of 42, which is enough, as 33.6 is the limit.
      if (right < left || (overlap != narrower && overlap <= 0.8 * span)) continue;
      if (piece.bottom - piece.top >= core || height >= core || height >= 0.5 * maxBottom) continue;
      // The other piece has to end near the base line, closer than half its own height: less than
      // 10 for a height of 20.
      if (2 * std::abs(other.bottom - rect_.baseLine) >= height) continue;
      // Against an earlier piece the cut itself must lie within the shared width, and the next cut
      // in the list, even one of another stroke, must not lie to the right of both.
      if (b < a) {
        const int x = list_[index].at.x;
        if (x < left || x > right) continue;
        if (index + 1 < list_.count && list_[index + 1].at.x > std::max(piece.right, other.right)) continue;
      }
      return true;
    }
    return false;
  }

  // The upper part of a loop that closes within eight units.
  void dropInLoops() {
    for (int s = 0, first = 0; first < list_.count; ++s) {
      int end = first;
      while (end < list_.count && list_[end].stroke == s) ++end;
      const HmmPoint* p = points_ + strokes_[s].firstPoint;
      const int n = strokes_[s].pointCount;
      for (int i = 0; i + 8 < n && end > first; ++i) {
        const int close = endOfLoop(p, i, n);
        if (close < 0) continue;
        const HmmBox box = GetBoundary(p + i, close - i);
        for (int k = end - 1; k >= first; --k) {
          const HmmCutCand& cut = list_[k];
          // Only cuts at least 7 points from both ends of the loop and above its middle are
          // dropped. For a loop from 10 to 40 these are points 17 to 33.
          if (cut.point < i + 7 || cut.point > close - 7 || cut.at.y >= (box.top + box.bottom) / 2) continue;
          if (cut.types & kStrongTypes) continue;
          DeleteCutCand(k, &list_);
          --end;
        }
      }
      first = end;
    }
  }

  // The first point that moves away again after the pen came back to point i; -1 when it doesn't.
  static int endOfLoop(const HmmPoint* p, int i, int n) {
    int distance = SquaredDistance(p[i], p[i + 7]);
    for (int j = i + 8; j < n; ++j) {
      const int next = SquaredDistance(p[i], p[j]);
      // The distance has just passed a minimum. One farther off than a squared 55 doesn't close
      // the loop, and the search goes on to the next.
      if (next > distance && distance <= 55) return j;
      distance = next;
    }
    return -1;
  }

  bool isNearNext(int i) const {
    const HmmCutCand& cut = list_[i];
    const bool same = i + 1 < list_.count && list_[i + 1].stroke == cut.stroke;
    // Behind the last cut of a stroke, the stroke's last point takes the part of the next cut.
    const int next = same ? list_[i + 1].point : lengthOf(cut) - 1;
    return next - cut.point <= 3 && isSmooth(cut, std::max(0, cut.point - 1), next, 90);
  }

  // Points 0 to 4 count as the start. Two kinds of cut stay there: a kBetweenTouches one from
  // point 2 on in a flagged stroke wider than 30, and a loop start at point 4 from which the
  // stroke runs on without a sharp turn.
  bool isAtStart(const HmmCutCand& cut) const {
    if (cut.point > 4) return false;
    const HcrHmmStroke& stroke = strokes_[cut.stroke];
    if (cut.types & kBetweenTouches && cut.point > 1 && Has(stroke, kOutOfOrder | kLate) && WidthOf(stroke) > 30) {
      return false;
    }
    const bool loopStarts = cut.types & kLoopStart && cut.point == 4 && stroke.pointCount > 5;
    return !(loopStarts && isSmooth(cut, 0, 5, 45));
  }

  // The stroke goes right, and near its end left again, back to where it began.
  bool isBeforeHook(const HmmCutCand& cut) const {
    if (!(cut.types & kReturn)) return false;
    const HmmPoint* p = strokeOf(cut);
    const int last = lengthOf(cut) - 1;
    const auto isNearStart = [p](int i) { return SquaredDistance(p[0], p[i]) <= 64; };
    bool right = false;
    for (int k = cut.point + 1; k < last; ++k) {
      const int dx = p[k + 1].x - p[k - 1].x;
      if (dx > 1) right = true;
      // The first way back after a move to the right decides. It must begin in the last 30
      // percent, behind point 70 when the last is 100, and it or the stroke's end must be within 8
      // units of the start.
      if (right && dx < -1) return last - k < 0.3 * last && (isNearStart(k) || isNearStart(last));
    }
    return false;
  }

  // Below the line, unless most of the line seems to be there.
  void dropLow() {
    const auto between = std::count_if(list_.cuts, list_.cuts + list_.count, [this](const HmmCutCand& cut) {
      return cut.at.y > rect_.upperLine && cut.at.y < rect_.baseLine;
    });
    if (2 * between <= list_.count) return;
    const int lowest = rect_.baseLine + CoreHeight(rect_);
    DeleteCutsIf(&list_, [lowest](const HmmCutCand& cut) { return cut.at.y > lowest; });
  }

  // The stroke ends with a last move to the right on the same height.
  bool isBeforeReturn(const HmmCutCand& cut) const {
    const HmmPoint* p = strokeOf(cut);
    const int last = lengthOf(cut) - 1, k = last - 2;
    // The two bounds leave a single place, three points before the last: 17 when the last point is
    // 20.
    if (!(cut.types & kReturn) || cut.point + 3 < last || k <= cut.point || k < 2) return false;
    return p[k].x - p[k - 2].x > 1 && std::abs(p[k].y - cut.at.y) <= 16 &&
           isSmooth(cut, std::max(0, cut.point - 1), last, 45);
  }

  // Nothing but a straight line follows the last cut of a stroke, or leads to the first one of the next.
  void dropStraightTails() {
    // Marks are set for the whole list before anything is deleted, so that neighbours stay as they
    // were. A cut alone on its stroke may be tested on both sides.
    bool straight[kMaxCuts] = {};
    for (int i = 0; i + 1 < list_.count; ++i) {
      const HmmCutCand &before = list_[i], &behind = list_[i + 1];
      if (before.stroke == behind.stroke) continue;
      straight[i] |= isStraight(before, before.point, lengthOf(before) - 1);
      straight[i + 1] |= isStraight(behind, 0, behind.point);
    }
    for (int i = list_.count - 1; i >= 0; --i) {
      if (straight[i]) DeleteCutCand(i, &list_);
    }
  }

  bool isStraight(const HmmCutCand& cut, int first, int last) const {
    const HmmPoint* p = strokeOf(cut);
    // Must not be 0, as it divides below. This holds when no cut lies on the first or last point
    // of its stroke, as DropUselessCuts leaves the list.
    const int n = last - first;
    if (cut.types & (kTopTurn | kLoopStart | kTouched) || CheckCurveSmooth1(p, first, last, 90) != kSmooth) {
      return false;
    }
    int deviation = 0;
    for (int i = 0; i <= n; ++i) {
      // The points are compared with equal steps along the chord, so uneven spacing counts as
      // deviation too. The mean square may be 1 at most: a sum of 10 for 10 points.
      const int x = p[first].x + i * (p[last].x - p[first].x) / n, y = p[first].y + i * (p[last].y - p[first].y) / n;
      const int dx = p[first + i].x - x, dy = p[first + i].y - y;
      deviation += dx * dx + dy * dy;
    }
    return deviation <= n + 1;
  }

  const HmmPoint* points_;
  const HcrHmmStroke* strokes_;
  const HcrLineRect& rect_;
  HmmCutList& list_;
};

}  // namespace

void DropUselessCuts(const HcrHmmStroke* strokes, HmmCutList* list) {
  // Repeats stand side by side in the sorted list, so remembering one place is enough: stroke 2,
  // point 5 is 131077. The first of them stays, with its own types only.
  int last = -1;
  DeleteCutsIf(list, [&](const HmmCutCand& cut) {
    const int place = cut.stroke * 65536 + cut.point;
    const bool repeated = place == last;
    last = place;
    return repeated || cut.point == 0 || cut.point >= strokes[cut.stroke].pointCount - 1;
  });
}

void FilterCuts(const HmmPoint* points, const HcrHmmStroke* strokes, const HcrLineRect& rect, HmmCutList* list) {
  CutFilter(points, strokes, rect, list).run();
}
