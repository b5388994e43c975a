// Characters written over one another: each pair of neighbours is judged by how the pen moves from one stroke's middle
// to the next one's, seen from the middle of the whole ink.
#include <algorithm>
#include <cstdlib>

#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/grouping/cut_rules.h"

namespace {

struct InkBox {
  int x0 = 255, x1 = 0, y0 = 255, y1 = 0;  // the screen's size, once

  int width() const { return x1 - x0; }
  int height() const { return y1 - y0; }
};

InkBox hcrPreSegUnionBox(const HcrStrokeInfo* strokes, int count) {
  InkBox box;
  for (const HcrStrokeInfo* s = strokes; s < strokes + count; ++s) {
    box.x0 = std::min<int>(box.x0, static_cast<int16_t>(s->x0));
    box.x1 = std::max<int>(box.x1, static_cast<int16_t>(s->x1));
    box.y0 = std::min<int>(box.y0, static_cast<int16_t>(s->y0));
    box.y1 = std::max<int>(box.y1, static_cast<int16_t>(s->y1));
  }
  return box;
}

struct Pair {
  const HcrStrokeInfo &a, &b;
  const HcrStrokeStats& stats;
  const InkBox& ink;
  int fromA, fromB;  // how far right of the ink's middle each lies
  int step;

  Pair(const HcrStrokeInfo* strokes, const HcrStrokeStats& stats, const InkBox& ink)
      : a(strokes[0]),
        b(strokes[1]),
        stats(stats),
        ink(ink),
        fromA(static_cast<int16_t>(a.cx - (ink.x0 + ink.x1) / 2)),
        fromB(static_cast<int16_t>(b.cx - (ink.x0 + ink.x1) / 2)),
        step(fromB - fromA) {}
  bool isLevel() const { return a.cy - b.cy < 0.25 * stats.avgTallH; }
};

bool MovesOn(const Pair& p) {
  if (p.step > p.stats.avgWideW) return true;
  if (p.step < 1 || p.step >= 0.5 * p.ink.width() || !p.isLevel()) return false;
  const bool covers = p.b.x0 <= p.a.x0 && p.b.x1 > p.a.x1;
  const bool liesWithin = p.a.x0 < p.b.x0 && p.b.x1 < p.a.x1;
  return covers || liesWithin || (p.b.kind != 0 && p.b.kind != 1 && p.b.kind != 14);
}

bool AreBothLeft(const Pair& p) { return p.fromA < 0 && p.fromB < 0 && p.step < 0.5 * p.ink.width(); }

// Small strokes close to one another, or in the same half of the ink.
bool AreSmallAndClose(const Pair& p) {
  const HcrStrokeInfo &a = p.a, &b = p.b;
  const int width = p.ink.width(), height = p.ink.height();
  const int wider = std::max(a.w, b.w), taller = std::max(a.h, b.h);
  if (wider < width >> 2 && taller < height >> 2 && std::abs(a.cy - b.cy) < height >> 3) return true;
  if (wider >= 0.5 * width || taller >= 0.5 * height) return false;
  const double middleX = (p.ink.x0 + p.ink.x1) / 2.0, middleY = (p.ink.y0 + p.ink.y1) / 2.0;
  return p.isLevel() || std::max(a.x1, b.x1) < middleX || std::max(a.y1, b.y1) < middleY ||
         std::min(a.y0, b.y0) > middleY;
}

// The pen comes back to where a character begins.
bool ComesBack(const Pair& p) {
  if (-p.step <= -0.5 * p.stats.avgWideW) return false;
  const int middleX = (p.ink.x0 + p.ink.x1) / 2, middleY = (p.ink.y0 + p.ink.y1) / 2;
  return p.a.x1 - p.b.x0 > p.stats.avgWideW || (p.b.firstX < middleX && p.b.firstY <= middleY) ||
         (p.b.lastX < middleX && p.b.lastY >= middleY);
}

void CutPairs(const HcrSegLineInfo& line, uint16_t* marks, bool (*areClose)(const Pair&)) {
  const int count = std::min(line.strokeCount, line.primCount);
  const InkBox ink = hcrPreSegUnionBox(line.prims, count);
  for (int i = 0; i + 1 < count; ++i) {
    const Pair pair(line.prims + i, *line.params, ink);
    if (MovesOn(pair) || areClose(pair)) marks[i] = kJoined;
    if (ComesBack(pair)) marks[i] = kCutByRule;
  }
}

}  // namespace

void hcrPreSegCutsOLChn(const HcrSegLineInfo& line, uint16_t* marks) { CutPairs(line, marks, AreBothLeft); }
void hcrPreSegCutsOLChnT(const HcrSegLineInfo& line, uint16_t* marks) { CutPairs(line, marks, AreSmallAndClose); }
