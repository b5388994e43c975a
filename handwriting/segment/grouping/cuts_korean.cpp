// Korean: the Chinese rules, reduced to strokes that lie in or under what is there.
#include "handwriting/segment/grouping/cut_window.h"

namespace {

bool IsOfCharacter(const CutWindow& w, int j) {
  const HcrStrokeInfo &stroke = w.strokes[j], &previous = w.strokes[w.previous];
  const CutBox b(stroke), p(previous), first(w.strokes[w.start]);
  const CutBox& g = w.group;
  const bool isNear = w.isNear(j, w.previous, 0.8);
  // From the fifth stroke after the window's start on, lying within the previous stroke's width no
  // longer joins by this test.
  if (stroke.kind != 3 && IsInsideX(b, p) && p.y0 < b.y1 && j - w.start < 5 && isNear) return true;
  // A previous stroke more than four times as high as it is wide rules this test out: at a width
  // of 10, a height of 40 passes and 41 fails.
  if (IsBetween(b.x0, g.x0, g.x1) && g.x1 - b.x0 > 0.6 * g.width() && b.y0 > g.y0 && 4 * previous.aw >= previous.h) {
    return true;
  }
  return (IsInsideX(b, g) && isNear) || IsInsideX(first, b) || (OverlapX(g, b) > 0.6 * g.width() && b.y0 > g.y1);
}

}  // namespace

int hcrPreSegCutsKor(const HcrSegLineInfo& line, uint16_t* marks, int start) {
  CutWindow w(line, marks, start);
  for (int j = start + 1; j < w.end; ++j) {
    const CutBox b(w.strokes[j]);
    w.joined = false;
    if (CoversX(b, w.strokes[w.previous])) {
      w.join(j);
    } else if (w.isFullStop(j)) {
      w.cutAround(j);
      return j - 1;
    } else if (IsOfCharacter(w, j)) {
      w.join(j);
    }
    // A stroke just joined is tested here too and may still be cut off, which is why commit waits
    // until no cut has been made.
    if (w.isFarBelowLeft(b) || (w.isBeyondGroup(b) && w.strokes[j].kind != 1)) {
      w.cutBefore(j);
      return w.previous;
    }
    w.seen.extend(b);
    if (w.joined) w.commit();
  }
  return w.previous;
}
