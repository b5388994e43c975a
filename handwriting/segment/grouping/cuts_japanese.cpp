// Japanese: few strokes are joined at once, and a join is taken back when the strokes before it look like small kana
// strokes that a new character starts over.
#include "handwriting/segment/grouping/cut_window.h"

namespace {

bool IsSmallKind(uint16_t kind) { return kind == 1 || kind == 3 || kind == 22; }
// Also at the left edge.
bool LiesWithinX(const CutBox& inner, const CutBox& outer) {
  return outer.x0 <= inner.x0 && inner.x0 <= outer.x1 && IsBetween(inner.x1, outer.x0, outer.x1);
}

struct Look {
  const CutWindow& w;
  const HcrStrokeStats& t;
  const HcrStrokeInfo* strokes;
  int j;
  CutBox b, p, s;
  const CutBox& g;
  int drop;  // below the group

  Look(const CutWindow& w, int j)
      : w(w),
        t(w.stats),
        strokes(w.strokes),
        j(j),
        b(strokes[j]),
        p(strokes[w.previous]),
        s(strokes[w.start]),
        g(w.group),
        drop(b.y0 - g.y1) {}

  uint16_t kind(int i) const { return strokes[i].kind; }
  int gapBefore(int i) const { return strokes[i].ax0 - strokes[i - 1].ax1; }
  bool isUnderGroup(double part) const { return w.startsWithinGroup(b) && g.x1 - b.x0 >= part * g.width(); }
  bool overlapsGroup() const { return OverlapX(g, b) > 0.6 * g.width(); }
};

bool IsOfCharacter(const Look& l) {
  const CutBox &b = l.b, &p = l.p, &g = l.g;
  const double gap = l.t.avgGap;
  const bool isNear = l.w.isNear(l.j, l.w.previous, 0.8);
  if (b.x0 <= p.x0 && b.x1 > p.x1 && b.y0 - p.y1 < 2 * gap) return true;
  if (IsInsideX(b, p) && p.y0 < b.y1 && isNear && (l.kind(l.j) != 3 || b.y0 - p.y1 > 0.8 * gap)) return true;
  if (l.isUnderGroup(0.6) && g.y0 < b.y0) return true;
  if (IsInsideX(b, g) && isNear) return true;
  if (IsInsideX(l.s, b) && b.y0 - l.s.y1 < 2 * gap) return true;
  return l.overlapsGroup() && l.drop > 0 && l.drop < 2 * gap;
}

// The second stroke of the window belongs to the next character, not to the first stroke.
bool LeavesFirstStroke(const Look& l) {
  const int start = l.w.start;
  if (l.j != start + 1) return false;
  const double gap = l.t.avgGap;
  const bool liesWithin = LiesWithinX(l.s, l.b);
  if (l.j >= 3 && liesWithin && (l.kind(start) == 22 || l.kind(start) == 3) && l.gapBefore(start) >= -1 &&
      (l.kind(start - 1) == 3 || (l.kind(start - 1) == 22 && l.drop > 0.5 * gap))) {
    return true;
  }
  const HcrStrokeInfo& stroke = l.strokes[l.j];
  return (liesWithin || l.isUnderGroup(0.6)) && start >= 1 && l.w.marks[start - 1] == kCutByRule &&
         IsSmallKind(l.kind(start)) && l.b.y0 - l.s.y1 > 0.6 * gap &&
         l.b.x1 - std::min(stroke.firstX, stroke.lastX) >= 0.8 * stroke.aw &&
         (l.j + 1 == l.w.count || l.gapBefore(l.j + 1) > 0.8 * gap);
}

// The stroke starts below two small ones that stand side by side.
bool LeavesTwoSmallStrokes(const Look& l) {
  const int j = l.j;
  if (j < 3 || l.w.marks[j - 2] == kJoined || !IsSmallKind(l.kind(j - 1))) return false;
  const double gap = l.t.avgGap;
  const uint16_t second = l.kind(j - 2);
  if (l.isUnderGroup(0.6) && l.b.y0 >= l.g.y1 && (second == 1 || second == 3) && l.gapBefore(j - 1) > -2) return true;
  return l.overlapsGroup() && l.drop > 1.2 * gap && IsSmallKind(second) && l.gapBefore(j - 1) > 0.1 * gap;
}

// The third stroke of the window shows that the first one belongs to what is before it.
bool PartsFirstStroke(const Look& l) {
  const int start = l.w.start;
  if (l.j < 3 || l.j != start + 2 || !IsSmallKind(l.kind(start)) || l.gapBefore(start) <= -2 ||
      l.w.marks[start - 1] == kJoined) {
    return false;
  }
  const double gap = l.t.avgGap;
  const uint16_t before = l.kind(start - 1);
  if (LiesWithinX(l.s, l.b) && l.drop > 0.5 * gap && (before == 1 || before == 3)) return true;
  return l.isUnderGroup(0.5) && l.drop > gap && IsSmallKind(before);
}

// A large stroke that falls to the left begins over two dots.
bool LeavesTwoDots(const Look& l) {
  const int j = l.j;
  if (j < 3) return false;
  const bool isWithin = LiesWithinX(l.strokes[j - 1], l.b) || (l.isUnderGroup(0.6) && l.g.y0 < l.b.y0);
  const auto isDotLike = [](uint16_t kind) { return kind == 3 || kind == 22; };
  return isWithin && l.kind(j) == 23 && isDotLike(l.kind(j - 1)) && isDotLike(l.kind(j - 2)) &&
         l.strokes[j].aw >= 2.8 * l.strokes[j - 1].aw && 3 * l.strokes[j - 1].h <= l.strokes[j].h;
}

// The next stroke spans the last joined one, and these aren't small strokes side by side.
bool IsSpannedNext(const Look& l) {
  const int j = l.j, previous = l.w.previous;
  if (j + 1 >= l.w.count || !CoversX(l.strokes[j + 1], l.p) || j - previous != 1 || previous < 1) return false;
  return !IsSmallKind(l.kind(previous)) || !(IsSmallKind(l.kind(j)) || IsSmallKind(l.kind(previous - 1)));
}

}  // namespace

int hcrPreSegCutsJpn(const HcrSegLineInfo& line, uint16_t* marks, int start) {
  CutWindow w(line, marks, start);
  for (int j = start + 1; j < w.end; ++j) {
    w.joined = false;
    if (IsOfCharacter(Look(w, j))) w.join(j);
    const Look look(w, j);
    if (IsInsideX(look.b, look.p) && look.p.y0 < look.b.y1 && w.isFullStop(j)) {
      w.cutAround(j);
      return j - 1;
    }
    if (w.joined && (LeavesFirstStroke(look) || LeavesTwoSmallStrokes(look))) {
      w.cutBefore(j);
      return j - 1;
    }
    if (w.joined && PartsFirstStroke(look)) {
      w.cutBefore(start + 1);
      return start;
    }
    if (w.joined && LeavesTwoDots(look)) {
      w.cutBefore(j);
      return j - 1;
    }
    if (w.isFarBelowLeft(look.b) && !w.joined) {
      w.cutBefore(j);
      return w.previous;
    }
    w.seen.extend(look.b);
    if (w.isBeyondGroup(look.b) && !w.joined) {
      if (!IsSpannedNext(look)) {
        w.cutBefore(j);
        return w.previous;
      }
      w.join(j);
    }
    if (w.joined) w.commit();
  }
  return w.previous;
}
