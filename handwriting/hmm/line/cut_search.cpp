// Each rule looks at one point and its neighbours, or follows the pen through a stroke with a small state. What they
// find is gathered for the whole line first: the merging needs to know how long the strokes are.
#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/line/cut_list.h"
#include "handwriting/hmm/line/cut_merger.h"
#include "handwriting/hmm/line/direction.h"
#include "handwriting/hmm/line/prepare.h"

namespace {

// Loops are counted per stroke, touches for the whole line. What comes after an array is full is
// dropped without notice.
constexpr int kMaxLoops = 32, kMaxTouches = 128, kMaxStrokeTouches = 32;

constexpr bool In(int value, int low, int high) { return value >= low && value <= high; }

struct Loop {
  int start, end;
};

// Another stroke comes near this one.
struct Touch {
  int stroke, point;
  int otherStroke, otherPoint;
};

// An inner point of a stroke, and how the pen comes and goes.
struct Passage {
  int i, n;
  int dxi, dyi, dxo, dyo;
  int in, out;  // directions
  int next;     // of the step after that; 0 at the stroke's end
  int before;   // of the step before the one that comes in; 0 at its start

  // Needs 1 <= i <= n - 2, as both neighbours are read. The directions are worked out from the
  // differences, so those must stay declared before them.
  Passage(const HmmPoint* p, int i, int n)
      : i(i),
        n(n),
        dxi(p[i].x - p[i - 1].x),
        dyi(p[i].y - p[i - 1].y),
        dxo(p[i + 1].x - p[i].x),
        dyo(p[i + 1].y - p[i].y),
        in(VectorAngleDeg(dxi, dyi)),
        out(VectorAngleDeg(dxo, dyo)),
        next(i + 2 < n ? AngleBetween(p[i + 1], p[i + 2]) : 0),
        before(i >= 2 ? AngleBetween(p[i - 2], p[i - 1]) : 0) {}
};

// Goes over the line twice. The first pass judges the inner points of each stroke, notes running
// lengths and collects touches with earlier strokes; the second turns the touches into cuts.
// handOver then shifts or drops some finds and passes the rest to the merger in the order they
// were found.
class CutSearch {
 public:
  CutSearch(const HmmPoint* points, const HcrHmmStroke* strokes, int strokeCount)
      : points_(points), strokes_(strokes), strokeCount_(strokeCount) {}

  void run(HmmCutList* list) {
    int lineLength = 0, steps = 0;
    for (int s = 0; s < strokeCount_; ++s) {
      const uint16_t length = searchStroke(s);
      lineLength += length;
      steps += strokes_[s].pointCount - 1;
    }
    // The sum keeps its low 16 bits, as the stroke lengths do: 40000 and 30000 give 4464.
    const int lineScale = static_cast<uint16_t>(lineLength) / std::max(steps, 1);
    // Needs a pass of its own, since a later stroke can still add a touch to an earlier one.
    for (int s = 0; s < strokeCount_; ++s) addTouches(s);
    handOver({sums_, strokeScale_, std::max(lineScale, 1)}, list);
  }

 private:
  void detect(int stroke, int point, uint16_t type) {
    InsertCutCand(CutAt(points_, strokes_, stroke, point, type), &found_);
  }

  // Returns the stroke's length.
  uint16_t searchStroke(int s) {
    const int n = strokes_[s].pointCount;
    const HmmPoint* p = points_ + strokes_[s].firstPoint;
    uint16_t* sums = sums_ + strokes_[s].firstPoint;
    std::fill_n(sums, n, 0);
    strokeScale_[s] = 1;
    if (n < 3) return 0;
    uint16_t length = 0;
    bottom_ = top_ = false;
    return_ = Return::kNone;
    returnX_ = 0;
    loopCount_ = 0;
    LoopScan loops;
    for (int i = 1; i + 1 < n; ++i) {
      const Passage at(p, i, n);
      findStraightTurns(s, at);
      findCorner(s, p, at);
      // Lengths are sums of squared steps, so a step of 3 and 4 adds 25. The step into the last
      // point is never added.
      length = static_cast<uint16_t>(length + at.dxi * at.dxi + at.dyi * at.dyi);
      sums[i] = length;
      followTurns(s, at);
      followReturn(s, p, at);
      if (i >= 4) scanLoops(p, i, n, &loops);
      scanTouches(s, i);
    }
    strokeScale_[s] = static_cast<uint16_t>(std::max(1, length / (n - 1)));
    for (int k = 0; k < loopCount_; ++k) addLoop(s, loops_[k]);
    return length;
  }

  // Turns that run along a row or a column for a step.
  void findStraightTurns(int s, const Passage& at) {
    const int i = at.i;
    if (at.dxi > 0 && at.dyi == 0 && at.dxo > 0) {
      if (at.dyo == 0 && i == at.n - 2) detect(s, i, kBottomTurn);
      // y grows downwards, so this is a level step and then a rise. The cut goes to where the
      // level step began.
      if (at.dyo < 0) detect(s, i - 1, kBottomTurn);
      if (at.dyo > 0) detect(s, i - 1, kTopTurn);
    }
    if (at.dxi > 0 && at.dyi > 0 && at.dxo == 0 && at.dyo < 0 && at.dyi + at.dyo > 0) detect(s, i, kBottomTurn);
    if (at.dxi == 0 && at.dyi > 0 && at.dyo == 0 && at.dxo > 0) detect(s, i, kTopTurn);
  }

  static bool isCorner(const HmmPoint* p, const Passage& at) {
    const int in = at.in, out = at.out, i = at.i;
    if (out - in > 69 && In(in, -165, 0) && In(out, 0, 180)) return true;
    if (in == 0 && In(out, -149, -135)) return true;
    // Climbs that bend by at least 11 degrees, such as -50 then -20, and are smooth on both sides.
    // The range of i keeps i - 2 and i + 2 within the stroke.
    if (In(i, 2, at.n - 3) && in < 0 && out <= 0 && In(in + out, -80, -54) && std::abs(in - out) >= 11 &&
        CheckCurveSmooth1(p, i - 2, i, 45) != kSharpTurn && CheckCurveSmooth1(p, i, i + 2, 45) != kSharpTurn) {
      return true;
    }
    if (out <= 0 && In(in, -90, -80) && out >= -30) return true;
    return In(out, 65, 85) && In(in, 32, 60);
  }

  void findCorner(int s, const HmmPoint* p, const Passage& at) {
    const int in = at.in, out = at.out, i = at.i;
    if (isCorner(p, at)) {
      if (In(in, -45, 45) && In(out, 80, 100)) {
        if (i > 1) detect(s, i - 1, kCorner);
        return;
      }
      if (In(in, -56, -34) && In(out, 34, 56)) return detect(s, i - 1, kCorner);
      // Directions of -50 and -20 add up to -70 and put the corner here; -40 and 60 put it on the
      // next point, which exists because i is at most n - 2.
      const bool here =
          (In(in, 46, 90) && out == 0) || (In(in + out, -83, -37) && std::abs(in - out) >= 11 && out != 0);
      detect(s, here ? i : i + 1, kCorner);
    } else if (In(out, 65, 85) && in > 60) {
      return;
    }
    if (out != 0 || i >= at.n - 2) return;
    // A level step within a climb, such as -40, 0, -45.
    if (In(in, -90, 0) && i > 5 && i < at.n - 5 && at.next <= 0 && std::abs(in - at.next) <= 9) detect(s, i, kCorner);
    if (In(in, 81, 99) && In(at.next, -99, -81)) detect(s, i, kCorner);
  }

  // The pen went down and comes up again, or the other way round.
  void followTurns(int s, const Passage& at) {
    if (at.dyi > 1 && !bottom_) {
      bottom_ = true;
    } else if (at.dxi >= 0 && bottom_ && at.dyi < 0) {
      bottom_ = false;
      // The bounds keep i - 1 and i + 1 inner points. The flag is already cleared, so a turn too
      // near an end is lost, not put off.
      if (at.i >= 2 && at.i < at.n - 2) detect(s, at.i + bottomOffset(at), kBottomTurn);
    } else if (at.dxi < 0 && bottom_) {
      bottom_ = at.dyi >= 0;
    }
    if (at.dyi <= 0 && !top_) {
      top_ = true;
    } else if (at.dxi >= 0 && top_ && at.dyi > 0) {
      top_ = false;
      detect(s, at.i, kTopTurn);
    } else if (at.dxi < 0 && top_) {
      top_ = at.dyi <= 0;
    }
  }

  // Places the cut relative to the end of the first rising step: -1 is where the rise began, 1 is
  // one point further on.
  static int bottomOffset(const Passage& at) {
    const int in = at.in, out = at.out;
    if (3 * std::abs(at.dyo) <= -2 * at.dyi) return 0;
    if (at.i > 4 && out < -62 && (in - out > 67 || (at.before > 0 && std::abs(in + at.before) <= 4))) return -1;
    if ((In(in, -22, -1) && out < 0 && in - out > 43) || (in == -10 && out < -39) ||
        (out < -45 && in < -30 && at.i > 4 && at.before > 60)) {
      return 0;
    }
    return 1;
  }

  // The pen went left, and is back where it turned.
  void followReturn(int s, const HmmPoint* p, const Passage& at) {
    if (at.dxi < -1 && return_ != Return::kLeft) {
      returnX_ = p[at.i - 1].x;
      return_ = Return::kLeft;
    } else if (at.dxi > 1 && return_ == Return::kLeft) {
      return_ = Return::kRight;
    } else if (at.dxi > 1 && return_ == Return::kRight && p[at.i].x >= returnX_) {
      return_ = Return::kNone;
      detect(s, at.i + returnOffset(at), kReturn);
    }
  }

  static int returnOffset(const Passage& at) {
    const int in = at.in, out = at.out, next = at.next;
    const bool inner = at.i < at.n - 2;
    if (inner && In(out, -9, 9) && in >= 1 && next < 0 && std::abs(next + in) <= 9) return 1;
    if (at.dxo * at.dxo + at.dyo * at.dyo <= 4) return 1;
    if (In(out, -10, -1) && In(in, 1, 10)) return 1;
    if (in >= 0) return 0;
    if (inner && next < 0 && out < next && out < -55) return 1;
    return in - out > 41 && in < -60 && In(out, -119, -1) ? -1 : 0;
  }

  struct LoopScan {
    int start = -1;
    // Starting at -4, a first match at point 0 or 1 is only 4 or 5 ahead and sets no start yet.
    // One from point 2 on is at least 6 ahead and sets it at once.
    int last = -4;  // close point found before
    bool wereClose = false;
  };

  // Looks for earlier points near point i. While there are some, the pen is closing a loop.
  void scanLoops(const HmmPoint* p, int i, int n, LoopScan* scan) {
    bool close = false;
    for (int j = 0; j <= i - 4; ++j) {
      if (SquaredDistance(p[i], p[j]) >= 56) continue;
      const int ahead = j - scan->last;
      // A jump of more than 5 opens a new group of near points, and going back by up to 4 takes
      // the start back too: after 7, point 13 or point 5 becomes the start, but point 9 doesn't.
      if (ahead > 5 || In(ahead, -4, 0)) scan->start = j;
      scan->last = j;
      close = true;
    }
    // A loop ends when the nearness stops, or at the last inner point if it still lasts there.
    const bool ended = close ? i == n - 2 : scan->wereClose;
    if (scan->start >= 0 && ended) {
      if (loopCount_ < kMaxLoops) loops_[loopCount_++] = {scan->start, i - 1};
      *scan = {};
      return;
    }
    scan->wereClose |= close;
  }

  void addLoop(int s, Loop loop) {
    const int n = strokes_[s].pointCount, scale = strokeScale_[s];
    const HmmPoint* p = points_ + strokes_[s].firstPoint;
    const uint16_t* sums = sums_ + strokes_[s].firstPoint;
    int a = loop.start, b = loop.end;
    const auto advance = [n](int* point) { *point = std::min(*point + 1, n - 1); };
    const int length = sums[b] - sums[a];
    if (b - a > 15 || 2 * (b - a) > n || length > 14 * scale) advance(&a);
    if (b - a <= 5 || sums[b] - sums[a] < 4 * scale) advance(&b);
    if (a >= 1 && b - a < 16) {
      const auto isSteep = [p](int from) { return In(std::abs(AngleBetween(p[from], p[from + 1])), 80, 100); };
      if (std::abs(AngleBetween(p[a - 1], p[a])) <= 10 && isSteep(a)) {
        // The start was at most n - 6 and has moved on at most once, so a + 3 is still a point of
        // the stroke.
        --a;
      } else if (a < n - 2 && std::abs(AngleBetween(p[a + 1], p[a + 3])) <= 20 && isSteep(a)) {
        ++a;
      }
    }
    // Makes up for the step back above: a start behind a level step stays where it was, others end
    // up one or two points on.
    advance(&a);
    detect(s, a, kLoopStart);
    detect(s, b, kLoopEnd);
    detect(s, a, kLoopExtreme);
  }

  void scanTouches(int s, int i) {
    const HmmPoint at = points_[strokes_[s].firstPoint + i];
    constexpr int kReach = 4;  // whose square is below the limit
    for (int other = 0; other < s; ++other) {
      const HcrHmmStroke& stroke = strokes_[other];
      if (at.x + kReach < stroke.left || at.x > stroke.right + kReach || at.y + kReach < stroke.top ||
          at.y > stroke.bottom + kReach) {
        continue;
      }
      for (int k = 1; k + 1 < stroke.pointCount && touchCount_ < kMaxTouches; ++k) {
        if (SquaredDistance(at, points_[stroke.firstPoint + k]) >= 21) continue;
        // One contact shows at several neighbouring points. After point 10 on 20, the pair 12 on
        // 26 is known, but 14 on 24 is new.
        const bool known = std::any_of(touches_, touches_ + touchCount_, [&](const Touch& touch) {
          return touch.stroke == s && touch.otherStroke == other &&
                 (std::abs(touch.otherPoint - k) <= 3 || std::abs(touch.point - i) <= 3);
        });
        if (!known) touches_[touchCount_++] = {s, i, other, k};
      }
    }
  }

  void addTouches(int s) {
    const HcrHmmStroke& stroke = strokes_[s];
    const HmmPoint* p = points_ + stroke.firstPoint;
    const int n = stroke.pointCount, w = WidthOf(stroke), h = HeightOf(stroke);
    int own[kMaxStrokeTouches], count = 0;
    for (int i = 0; i < touchCount_ && count < kMaxStrokeTouches; ++i) {
      const Touch& touch = touches_[i];
      if (touch.stroke == s) own[count++] = touch.point;
      if (touch.otherStroke == s) own[count++] = touch.otherPoint;
    }
    if (count == 0) return;
    const bool plain = !Has(stroke, kNarrow | kSmallMark);
    // Long, flat and smooth, such as 40 wide and 8 high with 12 points. The first and last steps
    // aren't tested, so a hook there doesn't matter.
    const bool bar =
        h < 12 && plain && w >= 4 * h && w > n && n >= 5 && CheckCurveSmooth1(p, 1, n - 2, 45) != kSharpTurn;
    if (Has(stroke, kWideMark) || bar) {
      int last = own[0];
      for (int i = 1; i < count; ++i) {
        // The touches aren't sorted by point, so this also passes over those further back. Touches
        // at 5, 7 and 15 give one cut, at 10.
        if (own[i] <= last + 3) continue;
        detect(s, (own[i] + last) / 2, kBetweenTouches);
        last = own[i];
      }
    } else if (plain) {
      const int t = own[0];
      const int end = t >= n - 4 ? n - 1 : t + 4;
      // Only the first touch noted counts, and only if the pen bends by more than 30 degrees close
      // to it.
      if (CheckCurveSmooth1(p, std::max(0, t - 3), end, 30) == kSharpTurn) detect(s, t, kTouched);
    }
  }

  // Where the next letter may begin behind a loop that ends here: at its end only where the pen turns upwards.
  bool turnsAtLoopEnd(int s, int point) const {
    const HmmPoint* p = points_ + strokes_[s].firstPoint + point;
    const int dxi = p[0].x - p[-1].x, dyi = p[0].y - p[-1].y, dxo = p[1].x - p[0].x, dyo = p[1].y - p[0].y;
    return (dxi < 0 && dyi < 0 && dxo > 0 && dyo > 0) || (dxi >= 1 && dyi == 0 && dxo >= 1 && dyo < 0);
  }

  void handOver(const StrokeLengths& lengths, HmmCutList* list) {
    CutMerger merger(points_, strokes_, lengths, list);
    for (int i = 0; i < found_.count; ++i) {
      const HmmCutCand& cut = found_[i];
      int point = cut.point;
      if (cut.types == kLoopExtreme) continue;
      // The test also moves the cut one point back for the call below.
      if (cut.types == kTouched && --point < 0) continue;
      if (cut.types == kLoopEnd) {
        if (point + 1 >= strokes_[cut.stroke].pointCount) continue;
        if (!turnsAtLoopEnd(cut.stroke, point)) ++point;
      }
      merger.AddCutCand(cut.stroke, point, cut.types);
    }
  }

  const HmmPoint* points_;
  const HcrHmmStroke* strokes_;
  int strokeCount_;
  HmmCutList found_;  // in this list a place may stand several times
  uint16_t sums_[kMaxLinePoints + 96];
  uint16_t strokeScale_[kPreparedStrokes];

  enum class Return { kNone, kLeft, kRight };
  bool bottom_, top_;
  Return return_;
  int returnX_;
  Loop loops_[kMaxLoops];
  int loopCount_;
  Touch touches_[kMaxTouches];
  // Not reset between strokes, unlike loopCount_: addTouches looks through the touches of the
  // whole line.
  int touchCount_ = 0;
};

}  // namespace

void FindCutCands(const HmmPoint* points, const HcrHmmStroke* strokes, int strokeCount, HmmCutList* list) {
  list->count = 0;
  CutSearch(points, strokes, strokeCount).run(list);
}
