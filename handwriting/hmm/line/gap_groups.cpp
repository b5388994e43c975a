/*
 * Cuts a line's ink into strokes and gathers those that lie over one another into groups, so that
 * a gap between words can later be sought between two groups. FindGapStrokes has to come first and
 * return true, for GroupGapStrokes reads the strokes it stored in the line. Grouping then works on
 * an array of flags, one per stroke, that tell whether a group may end behind it. Each group takes
 * the strokes up to and including the next flag left standing.
 */
#include <algorithm>

#include "handwriting/hmm/line/gap_features.h"

bool FindGapStrokes(const HmmPoint* points, int count, HcrGapLine* line) {
  line->strokeCount = 0;
  int first = 0;
  for (int i = 0; i < count && !IsInkEnd(points[i]); ++i) {
    // A stroke is stored when its pen-up is reached, so points without a pen-up behind them add
    // none.
    if (!IsPenUp(points[i])) continue;
    if (line->strokeCount == kMaxGapStrokes) return false;
    // Two pen-ups in a row enclose no points. Storing nothing here keeps pointCount above zero,
    // which the divisions here and in SpaceSegMakeGroup rely on.
    if (const int n = i - first; n > 0) {
      const HmmBox box = GetBoundary(points + first, n);
      int64_t sumX = 0, sumY = 0;
      for (int k = first; k < i; ++k) {
        sumX += points[k].x;
        sumY += points[k].y;
      }
      line->strokes[line->strokeCount++] = {
          box.left, box.right, box.top, box.bottom, static_cast<int>(sumX / n), static_cast<int>(sumY / n), first, n};
    }
    first = i + 1;
  }
  return line->strokeCount > 0;
}

namespace {

int Width(const HcrGapStroke& stroke) { return stroke.maxX - stroke.minX + 1; }

// Strict on both sides: a stroke that shares an edge with the range isn't within it.
bool LiesWithin(const HcrGapStroke& stroke, int minX, int maxX) { return stroke.minX > minX && stroke.maxX < maxX; }

// Finds the strokes behind which a word may end: those that no later stroke goes back over.
class Grouping {
 public:
  Grouping(const HcrGapStroke* strokes, int count, bool* ends) : strokes_(strokes), count_(count), ends_(ends) {}

  void run() {
    std::fill_n(ends_, count_, true);
    // window returns at least `start`, so this moves on each time.
    for (int start = 0; start < count_;) start = window(start) + 1;
  }

 private:
  static constexpr int kWindow = 8;

  // Leaves the flag of `last` alone: the strokes from first to last become one group, which may
  // still end behind last.
  void merge(int first, int last) { std::fill(ends_ + first, ends_ + last, false); }

  // Returns the last stroke that belongs together with the first one.
  int window(int start) {
    int anchor = start;
    int minX = strokes_[start].minX, maxX = strokes_[start].maxX;
    for (int j = start + 1; j < std::min(start + kWindow, count_); ++j) {
      const HcrGapStroke &next = strokes_[j], &a = strokes_[anchor];
      if (LiesWithin(next, a.minX, a.maxX) && a.minY < next.maxY && j - start < 5) {
        merge(start, j);
        anchor = j;
      } else if (!LiesWithin(a, next.minX, next.maxX) && LiesWithin(next, minX, maxX)) {
        // Ties the stroke only to the one before it. The anchor stays, so the next window may
        // begin before j, but the cleared flag lasts.
        ends_[j - 1] = false;
        continue;
      } else if (LiesWithin(a, next.minX, next.maxX) || LiesWithin(strokes_[start], next.minX, next.maxX) ||
                 overlaps(next, minX, maxX)) {
        merge(start, j);
        anchor = j;
      } else if (next.maxX < a.maxX && next.minX < a.minX) {
        // The pen went back to the left of the anchor. This may reach strokes before `start` and
        // so reopen a group that an earlier window had closed.
        int first = start, last = j;
        while (first > 0 && strokes_[first - 1].minX >= next.minX) --first;
        while (last + 1 < count_ && strokes_[last + 1].maxX <= a.maxX) ++last;
        merge(first, last);
        anchor = last;
      } else {
        continue;
      }
      for (int k = start; k <= j; ++k) {
        minX = std::min(minX, strokes_[k].minX);
        maxX = std::max(maxX, strokes_[k].maxX);
      }
    }
    return anchor;
  }

  // By at least half of one of them.
  static bool overlaps(const HcrGapStroke& stroke, int minX, int maxX) {
    // Strokes at 0..9 and 5..24 are 10 and 20 wide and span 25, so they share 5, half of the
    // first. Apart, the result is negative and neither test holds.
    const int group = maxX - minX + 1, width = Width(stroke);
    const int overlap = group + width - (std::max(maxX, stroke.maxX) - std::min(minX, stroke.minX) + 1);
    return 2 * overlap >= group || 2 * overlap >= width;
  }

  const HcrGapStroke* strokes_;
  int count_;
  bool* ends_;
};

HcrGapGroup SpaceSegMakeGroup(const HcrGapStroke* strokes, int first, int last) {
  HcrGapGroup group{strokes[first].minX, strokes[first].maxX, strokes[first].minY, strokes[first].maxY, 0, 0, first,
                    last - first + 1};
  int64_t sumX = 0, sumY = 0, points = 0;
  for (int i = first; i <= last; ++i) {
    const HcrGapStroke& stroke = strokes[i];
    group.minX = std::min(group.minX, stroke.minX);
    group.maxX = std::max(group.maxX, stroke.maxX);
    group.minY = std::min(group.minY, stroke.minY);
    group.maxY = std::max(group.maxY, stroke.maxY);
    // Weighted by points: means of 10 from one point and 20 from three give 70 / 4 = 17.
    sumX += int64_t{stroke.meanX} * stroke.pointCount;
    sumY += int64_t{stroke.meanY} * stroke.pointCount;
    points += stroke.pointCount;
  }
  group.meanX = static_cast<int>(sumX / points);
  group.meanY = static_cast<int>(sumY / points);
  return group;
}

}  // namespace

// Needs at least one stroke, since the last flag is set without a test.
void GroupGapStrokes(HcrGapLine* line) {
  bool ends[kMaxGapStrokes];
  Grouping(line->strokes, line->strokeCount, ends).run();
  ends[line->strokeCount - 1] = true;
  line->groupCount = 0;
  for (int i = 0, first = 0; i < line->strokeCount; ++i) {
    if (!ends[i]) continue;
    line->groups[line->groupCount++] = SpaceSegMakeGroup(line->strokes, first, i);
    first = i + 1;
  }
}
