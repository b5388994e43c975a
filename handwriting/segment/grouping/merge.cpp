/*
 * Walks over the groups in order and lets each take over those behind it that seem to belong to
 * it, judged by their boxes and the line's statistics. The records stay as they are while the
 * search runs; only then are they folded into the first one, and a stroke count of zero marks the
 * emptied ones. Afterwards these are removed, the boxes are centred on their ink, and the
 * statistics are computed anew. That must come last, since the search measures with the old
 * values.
 */
#include "handwriting/segment/grouping/merge.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"

namespace {

// Counted from the group itself, so at most nine groups behind it are looked at.
constexpr int kLookAhead = 10;
constexpr int kMaxJoinedStrokes = 32;

struct Box {
  int x0, x1, y0, y1;

  explicit Box(const HcrPreSegRecord& g) : x0(g.x0), x1(g.x1), y0(g.y0), y1(g.y1) {}
  void extend(const HcrPreSegRecord& g) {
    x0 = std::min<int>(x0, g.x0);
    x1 = std::max<int>(x1, g.x1);
    y0 = std::min<int>(y0, g.y0);
    y1 = std::max<int>(y1, g.y1);
  }
};

void SetSize(HcrPreSegRecord* g) {
  g->width = static_cast<uint16_t>(g->x1 + 1 - g->x0);
  g->height = static_cast<uint16_t>(g->y1 + 1 - g->y0);
}

// A group that is passed over may still be taken: when a later one joins, those in between go with
// it.
enum class Answer { kJoins, kPassedOver, kEndsSearch };

// Whether group k belongs to those from `first` to `last`, whose box is `taken`.
Answer Judge(const HcrSegLineInfo& line, const HcrPreSegRecord* k, const HcrPreSegRecord& last, const Box& taken,
             const Box& seen) {
  const HcrStrokeStats& t = *line.params;
  const double tall = 1.8 * t.maxH;
  // The ratio is a whole-number division, so it ends the search only from four times as wide as
  // high: 79 by 20 gives 3 and passes, 80 by 20 gives 4.
  if ((k->y1 - last.y0 > tall && last.x1 - k->x0 > 2.5 * t.maxW) || k->x0 - taken.x1 > t.avgWideW / 2 ||
      (seen.x1 - seen.x0 + 1) / (seen.y1 - seen.y0 + 1) > 3 || seen.x1 - seen.x0 > 2.5 * t.avgWideW) {
    return Answer::kEndsSearch;
  }
  if (k->x0 < taken.x0 && k->x1 > taken.x1 && k->y0 < taken.y0 && k->y1 > taken.y1) {
    // A dot at its foot or head was the end of the character before.
    const HcrPreSegRecord& before = k[-1];
    const int height = k->y1 - k->y0;
    const bool followsDot = before.strokeCount == 1 && line.prims[before.firstStroke].kind == 3;
    const bool isApart = k->y1 - before.y0 < 0.3 * height || before.y0 - k->y0 > 0.6 * height;
    return followsDot && isApart ? Answer::kEndsSearch : Answer::kJoins;
  }
  const auto isWithinLast = [&](int y) { return last.y0 < y && y < last.y1; };
  // How far the mean of k lies to the left of the last joined group's mean. Both joins below need
  // such a step back, so ink that moves on to the right is passed over.
  const int back = last.meanX - k->meanX;
  if (isWithinLast(k->y0) && isWithinLast(k->y1) && back > 0.1 * t.dMeanX) return Answer::kJoins;
  // With avgWideW at 40, the step back must be 1 to 9.
  const bool isStrokeBelow = back > 0 && back < t.avgWideW >> 2 && k->strokeCount == 1 && taken.y1 < k->y0;
  return isStrokeBelow && k->y1 - taken.y0 < tall && taken.x1 - k->x0 < 2 * t.maxW ? Answer::kJoins
                                                                                   : Answer::kPassedOver;
}

void TakeOver(HcrPreSegRecord* group, HcrPreSegRecord* other) {
  const int points = group->pointCount + other->pointCount;
  if (points > 0) {
    // The means must be taken before the counts change, as they weigh by the old ones. firstStroke
    // is left alone, since the strokes taken over follow the group's own.
    const auto mean = [=](int64_t own, int64_t its) {
      return static_cast<uint16_t>((other->pointCount * its + group->pointCount * own) / points);
    };
    group->meanX = mean(group->meanX, other->meanX);
    group->meanY = mean(group->meanY, other->meanY);
  }
  group->pointCount = static_cast<uint16_t>(points);
  group->strokeCount = static_cast<uint16_t>(group->strokeCount + other->strokeCount);
  group->x0 = std::min(group->x0, other->x0);
  group->x1 = std::max(group->x1, other->x1);
  group->y0 = std::min(group->y0, other->y0);
  group->y1 = std::max(group->y1, other->y1);
  other->strokeCount = 0;
}

// Returns the last group that group `first` took over, or itself.
int hcrPreSegMergeForward(const HcrSegLineInfo& line, HcrPreSegTable* table, int first) {
  HcrPreSegRecord* groups = table->groups;
  HcrPreSegRecord& group = groups[first];
  const int end = std::min<int>(first + kLookAhead, table->groupCount);
  const auto fits = [&](int k) { return group.strokeCount + groups[k].strokeCount <= kMaxJoinedStrokes; };
  int last = first;
  // taken holds what is joined so far, seen also the groups passed over since.
  Box taken(group), seen(group);
  for (int k = first + 1; k < end && fits(k); ++k) {
    seen.extend(groups[k]);
    const Answer answer = Judge(line, groups + k, groups[last], taken, seen);
    if (answer == Answer::kEndsSearch) break;
    if (answer == Answer::kPassedOver) continue;
    taken = seen;
    last = k;
  }
  for (int k = first + 1; k <= last; ++k) TakeOver(&group, groups + k);
  SetSize(&group);
  return last;
}

// Pulls in the edge farther from the mean until the mean is the middle, so the box never grows.
// With edges 10 and 50, a mean of 20 moves the high edge to 30, and a mean of 40 moves the low
// edge to 30.
void CentreOnInk(HcrPreSegRecord* g) {
  const auto centre = [](int mean, int16_t* low, int16_t* high) {
    if (2 * mean < *low + *high) {
      *high = static_cast<int16_t>(2 * mean - *low);
    } else {
      *low = static_cast<int16_t>(2 * mean - *high);
    }
  };
  centre(g->meanX, &g->x0, &g->x1);
  centre(g->meanY, &g->y0, &g->y1);
  SetSize(g);
}

void RefillStatistics(const HcrPreSegTable& table, HcrStrokeStats* t) {
  int heights = 0, widths = 0, points = 0;
  int gaps = 0, stepsX = 0, stepsY = 0, pairs = 0;
  // Taken from the old average, which is overwritten further down.
  const double least = 0.3 * t->avgWideW;
  t->maxH = t->maxW = 0;
  for (int i = 0; i < table.groupCount; ++i) {
    const HcrPreSegRecord& g = table.groups[i];
    t->maxH = std::max(t->maxH, g.height);
    t->maxW = std::max(t->maxW, g.width);
    if (g.height > 0.3 * t->maxH && g.width > 0.3 * t->maxW) {
      heights += g.height;
      widths += g.width;
    }
    points += g.pointCount;
    if (i == 0) continue;
    const HcrPreSegRecord& before = table.groups[i - 1];
    if (before.width < least || g.width < least) continue;
    gaps += std::max(0, g.x0 - before.x1);
    stepsX += std::abs(g.meanX - before.meanX);
    stepsY += std::abs(g.meanY - before.meanY);
    ++pairs;
  }
  if (const int count = table.groupCount) {
    t->avgTallH = static_cast<uint16_t>(heights / count);
    t->avgWideW = static_cast<uint16_t>(widths / count);
    t->ptsAvg = static_cast<uint16_t>(0.8 * points / count);
  }
  // Without a pair of wide enough neighbours the old gaps and steps stay.
  if (pairs) {
    t->segGap = t->avgGap = static_cast<uint16_t>(gaps / pairs);
    t->dMeanX = static_cast<uint16_t>(0.7 * stepsX / pairs);
    t->dMeanY = static_cast<uint16_t>(stepsY / pairs);
  }
  // Neither average may stay below half of the other: a width of 20 beside a height of 50 becomes
  // 50.
  if (2 * t->avgWideW < t->avgTallH) t->avgWideW = t->avgTallH;
  if (2 * t->avgTallH < t->avgWideW) t->avgTallH = t->avgWideW;
}

void hcrPreSegCompact(HcrPreSegTable* table) {
  const auto end = std::remove_if(table->groups, table->groups + table->groupCount,
                                  [](const HcrPreSegRecord& g) { return g.strokeCount == 0; });
  table->groupCount = static_cast<uint16_t>(end - table->groups);
  std::for_each(table->groups, end, [](HcrPreSegRecord& g) { CentreOnInk(&g); });
}

}  // namespace

void MergeGroups(const HcrSegLineInfo& line, HcrPreSegTable* table) {
  for (int k = 0; k < table->groupCount;) k = hcrPreSegMergeForward(line, table, k) + 1;
  hcrPreSegCompact(table);
  RefillStatistics(*table, line.params);
}
