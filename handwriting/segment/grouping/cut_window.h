// A window of strokes that the cut rules look through, and how boxes lie to one another.
#pragma once

#include <algorithm>

#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/grouping/cut_rules.h"

// From here on "x" and "y" mean the strokes' adjusted boxes.
struct CutBox {
  int x0, x1, y0, y1;

  CutBox(int x0, int x1, int y0, int y1) : x0(x0), x1(x1), y0(y0), y1(y1) {}
  CutBox(const HcrStrokeInfo& s) : CutBox(s.ax0, s.ax1, s.ay0, s.ay1) {}
  int width() const { return x1 - x0; }
  int height() const { return y1 - y0; }
  void extend(const CutBox& other) {
    x0 = std::min(x0, other.x0);
    x1 = std::max(x1, other.x1);
    y0 = std::min(y0, other.y0);
    y1 = std::max(y1, other.y1);
  }
};

inline bool IsBetween(int value, int low, int high) { return low < value && value < high; }
inline bool IsInsideX(const CutBox& inner, const CutBox& outer) {
  return IsBetween(inner.x0, outer.x0, outer.x1) && IsBetween(inner.x1, outer.x0, outer.x1);
}
inline bool IsInsideY(const CutBox& inner, const CutBox& outer) {
  return IsBetween(inner.y0, outer.y0, outer.y1) && IsBetween(inner.y1, outer.y0, outer.y1);
}
inline bool CoversX(const CutBox& outer, const CutBox& inner) { return outer.x0 < inner.x0 && outer.x1 > inner.x1; }
// How far two boxes overlap in x; below 0 for a gap.
inline int OverlapX(const CutBox& a, const CutBox& b) {
  return a.width() + b.width() + std::min(a.x0, b.x0) - std::max(a.x1, b.x1);
}

struct CutWindow {
  static constexpr int kStrokes = 15;

  const HcrSegLineInfo& line;
  const HcrStrokeStats& stats;
  const HcrStrokeInfo* strokes;
  uint16_t* marks;
  int count;  // strokes of the line
  int start, end;
  int previous;         // the last stroke that was joined
  CutBox group;         // what surely belongs together
  CutBox seen;          // and with the strokes that were looked at since
  bool joined = false;  // the stroke that is being looked at

  CutWindow(const HcrSegLineInfo& line, uint16_t* marks, int start)
      : line(line),
        stats(*line.params),
        strokes(line.prims),
        marks(marks),
        count(line.primCount),
        start(start),
        end(std::min(start + kStrokes, count)),
        previous(start),
        group(strokes[start]),
        seen(group) {}

  void join(int j) {
    std::fill(marks + previous, marks + j, kJoined);
    previous = j;
    joined = true;
  }
  void cutBefore(int j) { marks[j - 1] = kCutByRule; }
  void cutAround(int j) { marks[j - 1] = marks[j] = kCutByRule; }
  void commit() { group = seen; }

  bool isNear(int a, int b, double gaps) const { return strokes[a].meanX - strokes[b].meanX < gaps * stats.avgGap; }
  bool startsWithinGroup(const CutBox& b) const { return group.x0 <= b.x0 && b.x0 <= group.x1; }
  bool standsApart(int j) const { return j == count - 1 || stats.avgGap < strokes[j + 1].ax0 - strokes[j].ax1; }
  // A small stroke at the foot of the group, with room behind it: a full stop.
  bool isFullStop(int j) const {
    return strokes[j].kind == 3 && group.y1 - strokes[j].ay0 < 0.2 * stats.avgTallH && standsApart(j);
  }
  bool isFarBelowLeft(const CutBox& b) const { return group.x0 - b.x1 > 1.5 * stats.maxW && b.y0 > group.y1; }
  // To the right of the group, or far above its foot without leaving the last stroke's column.
  bool isBeyondGroup(const CutBox& b) const {
    return b.x0 - group.x1 > 0.5 * stats.avgGap ||
           (group.y1 - b.y0 > 0.7 * stats.maxH && strokes[previous].ax1 <= b.x0 + 2);
  }
};
