// Chinese characters: a stroke is joined when it lies under, in or across what is there, or when one of the next three
// strokes will close the shape.
#include <cstdlib>

#include "handwriting/segment/grouping/cut_window.h"

namespace {

// Changes one rule of BelongsToGroup; the further tests for traditional characters are in
// CutWindowTraditional.
enum class Style { kSimplified, kTraditional };

// One stroke as seen from the window at this moment. The boxes are copies and `last` stays bound
// to the old stroke, so a new Look is needed after a join; only `g` follows the window.
struct Look {
  const CutWindow& w;
  const HcrStrokeStats& t;
  int j;
  const HcrStrokeInfo& stroke;
  CutBox b;  // its box
  const HcrStrokeInfo& last;
  CutBox p;  // of the stroke that was joined last
  CutBox s;  // of the window's first stroke
  const CutBox& g;

  Look(const CutWindow& w, int j)
      : w(w),
        t(w.stats),
        j(j),
        stroke(w.strokes[j]),
        b(stroke),
        last(w.strokes[w.previous]),
        p(last),
        s(w.strokes[w.start]),
        g(w.group) {}

  template <typename Test>
  bool anyNext(Test test) const {
    // Limited by the line and not by the window, so the last strokes of a window can look beyond
    // its end.
    for (int k = j + 1; k <= j + 3 && k < w.count; ++k) {
      if (test(CutBox(w.strokes[k]), w.strokes[k])) return true;
    }
    return false;
  }
  // The distance has a sign: a stroke whose mean lies left of the last one's is always near
  // enough.
  bool isNearLast(double gaps) const { return w.isNear(j, w.previous, gaps); }
  int dropFrom(int bottom) const { return b.y0 - bottom; }
};

// A slanting stroke that runs across its whole box.
bool RunsAcross(const HcrStrokeInfo& s) {
  return std::abs(s.lastX - s.firstX) > 0.8 * s.aw && std::abs(s.lastY - s.firstY) > 0.8 * s.h;
}
// Neither value may be more than `factor` times the other: with 4, the pair 10 and 40 passes, but
// 10 and 41 doesn't.
bool AreWithin(int factor, int a, int b) { return a <= factor * b && b <= factor * a; }

bool BelongsToLastStroke(const Look& l) {
  const CutBox &b = l.b, &p = l.p;
  if (b.x0 <= p.x0 && b.x1 > p.x1 && b.x1 >= p.x0 && p.x1 > b.x0) return true;
  if (IsInsideX(b, p) && p.y0 < b.y1 && l.isNearLast(0.8) &&
      (l.stroke.kind != 3 || l.dropFrom(p.y1) > 0.8 * l.t.avgGap)) {
    return true;
  }
  // Starts near the foot of the group and under the right half of the last stroke, while the whole
  // stays narrow enough for one character.
  if (IsBetween(b.y0, p.y0, b.y1) && l.g.y1 - b.y0 < 0.4 * l.stroke.h && p.x1 - b.x0 > 0.5 * l.last.aw &&
      l.g.y1 - b.y0 < 0.4 * l.t.avgGap && l.g.x1 - b.x0 < 1.2 * l.t.maxW) {
    return true;
  }
  // An upright stroke through one that falls to the left.
  const bool fellLeft = l.last.lastX < l.last.firstX && l.last.firstY < l.last.lastY && RunsAcross(l.last) &&
                        AreWithin(4, l.last.aw, l.last.h);
  return fellLeft && IsBetween(b.x0, p.x0, p.x1) && IsBetween(b.y0, p.y0, p.y1) && l.stroke.kind == 1;
}

bool BelongsToGroup(const Look& l, Style style) {
  const CutBox &b = l.b, &g = l.g;
  // For a group from 0 to 100, a stroke from 30 to 60 overlaps by 30, and one from 120 to 150 by
  // -20.
  const double overlap = OverlapX(g, b);
  if (l.w.startsWithinGroup(b) && g.x1 - b.x0 >= 0.6 * g.width() && g.y0 < b.y0) return true;
  if (IsInsideX(b, g) && l.isNearLast(0.8)) return true;
  if (overlap > 0.6 * g.width() && b.y0 > g.y1) return true;
  // Traditional characters allow this only directly behind the last joined stroke, with no
  // undecided stroke between.
  const bool followsJoined = style == Style::kSimplified || l.j == l.w.previous + 1;
  if (followsJoined && overlap > 0.6 * b.width() && (b.y0 > g.y1 || l.isNearLast(0.6))) return true;
  // Wholly to the left of the group and above it, but still within the reach of one wide
  // character.
  return b.x1 < g.x0 && b.y1 < g.y0 && g.x1 - b.x0 < 1.8 * l.t.maxW;
}

bool BelongsToFirstStroke(const Look& l) {
  const CutBox &b = l.b, &s = l.s, &g = l.g;
  const HcrStrokeInfo& first = l.w.strokes[l.w.start];
  const HcrStrokeInfo& before = l.w.strokes[l.j - 1];
  if (IsInsideX(s, b)) return true;
  if (b.x1 - s.x0 < 0.8 * l.t.avgGap && g.y1 - b.y0 < 0.4 * l.t.avgGap && g.x1 - b.x0 < 1.2 * l.t.maxW) return true;
  if (first.kind == 0 && IsBetween(b.x0, g.x0, g.x1)) {  // hangs from a bar
    // The start must lie below the upper third of the group: for a group from 30 to 90, below 50.
    if (IsInsideY(b, g) && s.x1 - b.x0 > 0.4 * s.width() && b.y0 > 2 * g.y0 / 3 + g.y1 / 3) return true;
    if (IsBetween(b.y0, g.y0, g.y1) && s.x1 - b.x0 > 0.3 * s.width() && RunsAcross(l.stroke) &&
        AreWithin(3, l.stroke.aw, l.stroke.h)) {
      return true;
    }
  }
  if (IsBetween(b.x1, s.x0, s.x1) && IsInsideY(b, s)) return true;
  if (!IsInsideX(b, s)) return false;
  // The stroke before must also hang below the first one, so that both stand under the same roof.
  if (l.stroke.kind == 1 && b.y0 > s.y1 && before.ay0 > s.y1 && s.x0 <= before.ax0 && before.ax0 <= s.x1 &&
      IsBetween(before.ax1, s.x0, s.x1)) {
    return true;
  }
  // The second stroke of a window is left out here; for it the first stroke is also the last one,
  // which has rules of its own.
  return l.stroke.meanX - first.meanX < 0.2 * l.t.dMeanX && l.j - l.w.start > 1;
}

// The stroke itself says little, but what follows shows that the character goes on.
bool IsClosedLater(const Look& l) {
  const CutBox &b = l.b, &g = l.g, &s = l.s;
  const HcrStrokeInfo* strokes = l.w.strokes;
  const int j = l.j, count = l.w.count;
  // A later stroke below the group, starting far enough to the left, closes the shape around this
  // one.
  if (IsInsideX(b, g) &&
      l.anyNext([&](const CutBox& k, auto&) { return g.y1 < k.y0 && g.x1 - k.x0 > 0.4 * g.width(); })) {
    return true;
  }
  const int reach = g.x1 - b.x0;
  // The group must reach over at least a quarter of the stroke: with a width of 40, by 10. The
  // limits on height and width keep the next character out.
  if (reach >= l.stroke.aw >> 2 && b.y1 - g.y0 < 1.2 * l.t.maxH && reach < 1.8 * l.t.maxW &&
      l.anyNext([&](const CutBox& k, const HcrStrokeInfo& next) {
        return g.y1 < k.y0 && k.y1 - g.y0 < 1.5 * l.t.maxH && g.x1 - k.x0 < 1.2 * l.t.maxW &&
               g.x1 - k.x0 >= next.aw >> 2;
      })) {
    return true;
  }
  if (l.w.startsWithinGroup(b) && l.stroke.kind == 1 && g.y1 - b.y0 < 0.35 * g.height()) {
    // Starts at the second stroke from here; the one between may be anything.
    for (int k = j + 2; k <= j + 3 && k < count; ++k) {
      if (g.y1 < strokes[k].ay0 && IsInsideX(b, strokes[k])) return true;
    }
  }
  if (j + 2 < count) {
    const CutBox next(strokes[j + 1]), third(strokes[j + 2]);
    // The next stroke ends the character at its foot, and the third starts high up again behind a
    // gap, as a new character does.
    if (g.y1 - next.y0 < 0.2 * g.height() && OverlapX(g, next) > 0.6 * next.width() &&
        next.y1 - third.y0 > 0.8 * l.t.avgTallH && l.t.avgGap < third.x0 - next.x1) {
      return true;
    }
  }
  if (l.anyNext([&](const CutBox& k, auto&) { return s.y1 < k.y0 && IsInsideX(s, k); })) return true;

  // An upright stroke inside the group, left of where the pen just was.
  if (l.stroke.kind != 1 || !IsInsideX(b, g) || !IsInsideY(b, g) || l.stroke.h >> 2 >= b.y0 - g.y0) return false;
  const auto liesLeftOf = [&](int i) { return strokes[i].meanX - l.stroke.meanX > 0.1 * l.t.avgGap; };
  // One of up to three strokes before must lie clearly to the right, which shows that the pen went
  // back for this one.
  if (!liesLeftOf(j - 1) && !(j > 2 && liesLeftOf(j - 2)) && !(j > 3 && liesLeftOf(j - 3))) return false;
  return l.anyNext([&](const CutBox& k, auto&) { return OverlapX(g, k) > 0.8 * k.width(); });
}

bool IsOfCharacter(const Look& l, Style style) {
  return BelongsToLastStroke(l) || BelongsToGroup(l, style) || BelongsToFirstStroke(l) || IsClosedLater(l);
}

// Never true for a stroke that was just joined: it is then the last stroke itself, and IsInsideX
// is strict.
bool IsFullStop(const Look& l) { return IsInsideX(l.b, l.p) && l.p.y0 < l.b.y1 && l.w.isFullStop(l.j); }

bool IsFarLeft(const Look& l) {
  // The first distance counts even for a joined stroke, the second only for one that no rule has
  // joined.
  return l.w.strokes[l.j - 1].ax0 - l.b.x1 > 4 * l.t.maxW || (l.w.isFarBelowLeft(l.b) && !l.w.joined);
}

// Where a stroke begins and ends inside its box, as parts of the box.
struct Course {
  // Distances within the stroke's adjusted box, so that the shape tests can compare them with
  // parts of its width and height.
  double width, height;
  int firstX, firstY, lastX, lastY;  // from the left and the top
  int fromRight, toRight, toBottom;  // of the first point, and of the last

  explicit Course(const HcrStrokeInfo& s)
      : width(s.ax1 - s.ax0),
        height(s.ay1 - s.ay0),
        firstX(s.firstX - s.ax0),
        firstY(s.firstY - s.ay0),
        lastX(s.lastX - s.ax0),
        lastY(s.lastY - s.ay0),
        fromRight(s.ax1 - s.firstX),
        toRight(s.ax1 - s.lastX),
        toBottom(s.ay1 - s.lastY) {}
  // From the upper right to the lower left.
  bool falls(double top, double bottom, double right, double left) const {
    // For falls(0.2, 0.3, 0.2, 0.3) and a box 50 wide and 100 high, the stroke begins in the top
    // 20 and the right 10, and ends in the bottom 30 and the left 15.
    return firstY < top * height && toBottom < bottom * height && fromRight < right * width && lastX < left * width;
  }
};

// A mark at the lower right of the group: it stands alone.
bool IsMarkAtFoot(const Look& l) {
  const Course c(l.stroke);
  const CutBox &b = l.b, &g = l.g;
  // In a group 100 high, the stroke must start more than 75 below the top and end less than 20
  // above the foot.
  if (b.y0 - g.y0 <= 0.75 * g.height() || l.stroke.firstX - g.x0 <= 0.5 * g.width() ||
      g.y1 - b.y1 >= 0.2 * g.height() || c.height >= 0.5 * g.height() || c.width >= 0.6 * g.width()) {
    return false;
  }
  const bool fallsRight = c.firstY < 0.35 * c.height && c.toBottom < 0.35 * c.height && c.lastX >= 0.35 * c.width &&
                          c.fromRight < 0.35 * c.width;
  // Ends about where it began, like a small circle.
  const bool comesBack = std::abs(c.lastX - c.firstX) < 0.3 * c.width && std::abs(c.firstY - c.lastY) < 0.3 * c.height;
  return fallsRight || comesBack;
}

// True if this stroke opens a new character together with the next one; the window is then cut
// before it.
bool FallsBeforeNext(const Look& l) {
  if (l.j + 1 >= l.w.end) return false;
  const CutBox next(l.w.strokes[l.j + 1]);
  if (!IsBetween(next.x0, l.b.x0, l.b.x1)) return false;
  const Course c(l.stroke);
  if (!c.falls(0.2, 0.3, 0.2, 0.3)) return false;
  const int edge = std::max<int>(l.w.strokes[l.j - 1].ax1, l.g.x1);
  // The stroke is attached if what stands before it covers two fifths of the way to the next
  // stroke: from 100 to 120, up to 108. It is also attached if everything up to the next stroke is
  // at most three wide strokes across.
  const bool isAttached = (l.b.x0 <= edge && 5 * (edge - l.b.x0) >= 2 * (next.x0 - l.b.x0)) ||
                          std::max(l.b.x1, next.x1) - l.g.x0 <= 3 * l.t.avgWideW;
  return !isAttached || (6 * next.width() < next.height() && c.height < next.height());
}

// Needs `seen` to include the stroke already. A width of more than 2.5 wide strokes is too much if
// this stroke starts near the top and runs beside the last one for over 0.6 of the height.
bool IsTooWide(const Look& l) {
  const CutBox& seen = l.w.seen;
  return 2 * seen.width() > 5 * l.t.avgWideW && 3 * seen.height() < 5 * (l.p.y1 - l.b.y0) &&
         20 * (l.b.y0 - seen.y0) < 3 * seen.height();
}

// A long bar clear of both neighbours, or a small stroke right of the group's foot.
bool StandsAlone(const Look& l) {
  const Course c(l.stroke);
  const CutBox &b = l.b, &g = l.g;
  // Drawn from left to right and more than six times as wide as high. The next stroke must still
  // be in the window, since its distance is part of the test.
  if (c.firstX < 0.15 * c.width && c.toRight < 0.15 * c.width && c.width > 6 * c.height && l.j + 1 < l.w.end &&
      l.w.strokes[l.j + 1].ax0 > b.x1 && b.x0 > l.w.strokes[l.j - 1].ax1) {
    return true;
  }
  const bool isSmall =
      c.height < l.t.avgTallH && c.width < 0.5 * l.t.avgWideW && c.height < 0.5 * l.t.maxH && c.width < 0.25 * l.t.maxW;
  return isSmall && c.firstY < 0.15 * c.height && b.y0 - g.y0 > 0.65 * g.height() && g.y1 - b.y1 < 0.2 * g.height() &&
         g.x1 < l.stroke.firstX;
}

bool FallsToTheRight(const Look& l) {
  const Course c(l.stroke);
  // Sticks out of the group with more than 0.8 of its width, so it is taken as the start of the
  // next character.
  return l.j + 1 < l.w.end && c.falls(0.1, 0.1, 0.1, 0.1) && l.b.y0 - l.g.y0 > 0.3 * l.g.height() &&
         c.height > 0.2 * l.g.height() && l.b.x1 - l.g.x1 > 0.8 * c.width;
}

// The next stroke spans the last joined one and reaches below its top, so this one belongs between them.
bool IsSpannedNext(const CutWindow& w, int j) {
  if (j + 1 >= w.count) return false;
  const CutBox next(w.strokes[j + 1]), p(w.strokes[w.previous]);
  return CoversX(next, p) && next.y1 > p.y0;
}

// The rest of the closing steps; false when the window ends before the stroke.
bool GoOn(CutWindow* w, int j) {
  // A stroke that is neither joined nor beyond the group stays undecided: it counts in `seen`
  // only. A later join also joins all strokes skipped since the last one, and commit then takes
  // their boxes into the group.
  if (w->isBeyondGroup(w->strokes[j]) && !w->joined) {
    if (!IsSpannedNext(*w, j)) {
      w->cutBefore(j);
      return false;
    }
    w->marks[j - 1] = kJoined;
    w->previous = j;
    w->joined = true;
  }
  if (w->joined) w->commit();
  return true;
}

// Both return the start of the next window.
int CutWindowSimplified(const HcrSegLineInfo& line, uint16_t* marks, int start) {
  CutWindow w(line, marks, start);
  // Strokes still undecided at the end of the window are looked at again, because the next window
  // starts behind the last joined stroke.
  for (int j = start + 1; j < w.end; ++j) {
    w.joined = false;
    if (IsOfCharacter(Look(w, j), Style::kSimplified)) w.join(j);
    // Built anew, since join has moved `previous` to this stroke.
    const Look look(w, j);
    if (IsFullStop(look)) {
      w.cutAround(j);
      // The stop becomes the first stroke of the next window.
      return j;
    }
    if (IsFarLeft(look)) {
      w.cutBefore(j);
      break;
    }
    // Must come before GoOn, whose commit copies `seen` into the group.
    w.seen.extend(look.b);
    if (!GoOn(&w, j)) break;
  }
  // `previous` is never less than `start`, so each window moves the line on by at least one
  // stroke.
  return w.previous + 1;
}

int CutWindowTraditional(const HcrSegLineInfo& line, uint16_t* marks, int start) {
  CutWindow w(line, marks, start);
  for (int j = start + 1; j < w.end; ++j) {
    w.joined = false;
    // Asked before the rules for joining, most of which would accept a mark this close to the
    // group.
    bool standsAlone = IsMarkAtFoot(Look(w, j));
    if (!standsAlone) {
      if (IsOfCharacter(Look(w, j), Style::kTraditional)) w.join(j);
      const Look look(w, j);
      standsAlone = IsFullStop(look);
      if (!standsAlone) {
        const bool falls = FallsBeforeNext(look);
        w.seen.extend(look.b);
        // Comes after the join on purpose of order: the cut overwrites the kJoined that join has
        // just put before this stroke.
        if (falls || IsTooWide(look)) {
          w.cutBefore(j);
          break;
        }
        // Can also undo a join, as cutAround overwrites the mark before the stroke.
        standsAlone = StandsAlone(look);
        if (!standsAlone && (FallsToTheRight(look) || IsFarLeft(look))) {
          w.cutBefore(j);
          break;
        }
      }
    }
    if (standsAlone) {
      w.cutAround(j);
      return j + 2;
    }
    if (!GoOn(&w, j)) break;
  }
  return w.previous + 1;
}

}  // namespace

// `marks` needs an entry for every stroke, also the last: a full stop at the end of the line sets
// the one behind itself. Entries that no rule touches keep the value they came with.
void CutChinese(const HcrSegLineInfo& line, uint16_t* marks) {
  for (int start = 0; start < line.primCount;) start = CutWindowSimplified(line, marks, start);
}

void CutTraditionalChinese(const HcrSegLineInfo& line, uint16_t* marks) {
  for (int start = 0; start < line.primCount;) start = CutWindowTraditional(line, marks, start);
}
