/*
 * Judges the cuts between the characters of a line's first path and looks for a path that reads
 * the same ink with fewer characters. Each pair of neighbours is measured by its gap, its widths,
 * the score of both as one character and the cost of their sequence. From this a cut is firm or
 * open, and a path may replace the first one only if it differs at open cuts alone. After that, a
 * line about as wide as one character may still give way to a path of one character. The second
 * step works on whatever path the first one has put in front.
 */
#include <algorithm>

#include "handwriting/characters/candidates.h"
#include "handwriting/segment/flows/chinese.h"
#include "handwriting/segment/flows/path_list.h"
#include "handwriting/segment/recognition/pair_cost.h"
#include "handwriting/segment/records/runs.h"

namespace {

enum class Cut : uint8_t { kJoined, kFirm, kOpen };

struct Cuts {
  // Indexed by the last group of a character: spans of 2, 1 and 3 set entries 1, 2 and 5 to kFirm,
  // and the rest stay kJoined.
  Cut behind[kMaxGroups] = {};  // each group

  explicit Cuts(const HcrWordPath& path) {
    int group = -1;
    for (int i = 0; i < path.segCount; ++i) {
      group += path.segs[i].groupSpan;
      if (group >= 0 && group < kMaxGroups) behind[group] = Cut::kFirm;
    }
  }
};

// Two neighbouring characters of the first path.
struct Pair {
  const HcrPathSeg &a, &b;
  // Counts the empty columns: right 10 and left 14 give 3. It is negative where the boxes overlap.
  int gap;
  int32_t joinedScore;  // of both as one character

  Pair(const SegRuns& runs, const HcrPathSeg* segs, int firstGroup)
      : a(segs[0]), b(segs[1]), gap(b.left - 1 - a.right) {
    const int span = a.groupSpan + b.groupSpan;
    // A run that is too long, or reaches behind the last group, has no score to look up.
    const bool exists = span <= runs.longest && firstGroup + span <= runs.count;
    joinedScore = exists ? runs.score(firstGroup, firstGroup + span - 1) : kTooWide;
  }
};

struct Means {
  int width, gap;  // of the characters, and of the gaps that are any

  // The path needs at least one character, as the width is divided by their number. Overlaps and
  // touching boxes don't lower the mean gap.
  explicit Means(const HcrWordPath& path) : width(0), gap(0) {
    int gaps = 0;
    for (int i = 0; i < path.segCount; ++i) {
      width += path.segs[i].width;
      const int here = i > 0 ? path.segs[i].left - 1 - path.segs[i - 1].right : 0;
      if (here <= 0) continue;
      gap += here;
      ++gaps;
    }
    width /= path.segCount;
    if (gaps) gap /= gaps;
  }
};

// Firm are wide gaps, and two characters that are each wide enough and together wider than two.
// With a mean width of 40, a gap of 30 is enough (45 > 40), unless the joined score speaks for one
// character.
bool IsFirm(const Pair& p, const Means& mean) {
  const int a = p.a.width, b = p.b.width, strokes = p.a.primCount + p.b.primCount;
  const bool looksJoined = p.joinedScore >= 900;
  if (1.5 * p.gap > mean.width && !looksJoined) return true;
  const int both = p.b.right + 1 - p.a.left;
  if (2 * a > mean.width && 2 * b > mean.width && !looksJoined &&
      both > 2 * mean.width + std::min(mean.gap / 2.0, 0.3 * mean.width)) {
    return true;
  }
  // With few strokes the widths say little, so the finer limits below are only for pairs rich in
  // strokes.
  if (p.a.primCount <= 3 || p.b.primCount <= 3 || strokes <= 10) return false;
  return (p.gap > std::min(mean.width / 8, mean.gap / 2) && !looksJoined) ||
         (mean.width < 1.3 * a && mean.width < 1.3 * b);
}

// How close two characters must be to be in doubt; a pair that often occurs needs less.
double DoubtfulGap(const Means& mean, bool isRare) {
  // In a loosely written line the limits are wider. With mean width 40 and mean gap 12, a rare
  // pair is in doubt below 12, a frequent one below 10.
  if (4 * mean.gap > mean.width) return isRare ? std::min(mean.width / 2, mean.gap) : mean.width / 4;
  return isRare ? std::min(mean.width / 6, mean.gap) : mean.width / 8;
}

// A low cost means a frequent pair. The narrower the gap and the better the joined score, the
// sooner a cut is open; above 3500 the score alone decides.
bool IsOpen(const Pair& p, const Means& mean, uint32_t cost) {
  const int a = p.a.width, b = p.b.width, width = mean.width, gap = p.gap;
  const int32_t score = p.joinedScore;
  if (2 * mean.gap > width && ((8 * gap < width && score >= -499) || (gap < 0 && score >= -1499))) return true;
  const bool isRare = cost > 1999;
  if (3 * a > width && 3 * b > width && score >= -499) {
    const double most = 8 * mean.gap < width ? (isRare ? mean.gap : mean.gap / 2.0) : DoubtfulGap(mean, isRare);
    if (gap < most) return true;
  }
  if (cost > 2000) {
    // Shapes that are seldom whole characters: a thin one on the left, a single stroke on the
    // right, or two small ones. A rare pair of this kind is open with a weaker joined score if the
    // gap is small.
    const bool isLeftPart = 3 * a < width && 2 * b > width && p.a.primCount <= 2;
    const bool isRightPart = 2 * a > width && 2 * b < width && p.b.primCount == 1;
    const bool areParts = p.a.primCount < 3 && p.b.primCount < 3 && 2 * a < width && 2 * b < width;
    if ((isLeftPart || isRightPart || areParts) && score > 1800) return true;
    if (isLeftPart && 3 * gap < width && score >= -999) return true;
    if (isRightPart && 2 * gap < width && score >= -999) return true;
    if (areParts && 6 * gap < width && score >= -999) return true;
  }
  return score > 3500;
}

bool IsLoneMark(const HcrPathSeg& seg) {
  constexpr const char16_t* kMarks = u",'-.、";
  return (IsListed(seg.candCode[0], kMarks) || IsListed(seg.candCode[1], kMarks)) && seg.gmmScore > 1000 &&
         seg.primCount == 1;
}

Cuts JudgeCuts(const SegRuns& runs, const HcrWordPath& path) {
  Cuts cuts(path);
  const Means mean(path);
  int group = 0;
  for (int i = 0; i + 1 < path.segCount; ++i) {
    const Pair pair(runs, path.segs + i, group);
    group += pair.a.groupSpan;
    // A mark at the end of the line keeps its firm cut and so isn't drawn into the character
    // before it.
    if (i + 2 == path.segCount && IsLoneMark(pair.b)) continue;
    const uint32_t cost = PairCost(*runs.line.engine, pair.a.candCode[0], pair.b.candCode[0], 0);
    // group has already moved on to the second character, so group - 1 is the last group of the
    // first. Firm goes before open.
    if (!IsFirm(pair, mean) && IsOpen(pair, mean, cost)) cuts.behind[group - 1] = Cut::kOpen;
  }
  return cuts;
}

bool Agree(const Cuts& judged, const Cuts& other, int groupCount) {
  // The end of the last group is left out, since it is no cut between characters. A joined place
  // must stay joined too: a path may drop open cuts but not add new ones.
  for (int i = 0; i + 1 < groupCount; ++i) {
    if (judged.behind[i] != Cut::kOpen && judged.behind[i] != other.behind[i]) return false;
  }
  return true;
}

// Puts the path with the fewest characters first that respects the firm cuts.
void hcrSegReselectByCuts(HcrSegLineInfo* line, const SegRuns& runs) {
  const Cuts judged = JudgeCuts(runs, line->paths[0]);
  int best = 0;
  for (int p = 1; p <= std::min(line->pathCount - 1, 5); ++p) {
    const HcrWordPath& path = line->paths[p];
    // Only a smaller number replaces the best, so among equals the earlier path stays.
    if (path.segCount < line->paths[best].segCount && Agree(judged, Cuts(path), runs.count)) best = p;
  }
  MovePath(line->paths, best, 0);
}

bool IsOneCharacterWide(const HcrWordPath& path) {
  int top = 0x7FFF, bottom = -1;
  for (int i = 0; i < path.segCount; ++i) {
    top = std::min<int>(top, path.segs[i].top);
    bottom = std::max<int>(bottom, path.segs[i].bottom);
  }
  // Takes the width from the first and the last character, which relies on their order from left
  // to right.
  const int height = bottom + 1 - top, width = path.segs[path.segCount - 1].right + 1 - path.segs[0].left;
  return height >= 1 && width <= 1.5 * height;
}

void hcrSegPromoteSinglePath(HcrSegLineInfo* line, const SegRuns& runs) {
  const HcrWordPath& path = line->paths[0];
  if (path.segCount < 2 || !IsOneCharacterWide(path)) return;
  const Means mean(path);
  int group = 0;
  for (int i = 0; i + 1 < path.segCount; ++i) {
    const Pair pair(runs, path.segs + i, group);
    group += pair.a.groupSpan;
    if (pair.gap > mean.width / 4) return;
    // Two characters that were each read well, stand apart and score badly as one are kept.
    if (pair.a.gmmScore > 1000 && pair.b.gmmScore > 1000 && pair.gap > mean.width / 8 && pair.joinedScore < -4000)
      return;
  }
  const int one = FindOneCharacterPath(*line);
  // Farther down the list, the path of one character is too weak to be put first.
  if (one >= 1 && one <= 2) MovePath(line->paths, one, 0);
}

}  // namespace

void ReconsiderCuts(HcrSegLineInfo* line) {
  const HcrWordPath& path = line->paths[0];
  if (path.segCount < 2 || path.segCount > 6 || path.groupCount >= 48) return;
  const HcrPathSeg& last = path.segs[path.segCount - 1];
  uint32_t cheapest = 28671;
  // For three characters the limit is 4000. A last character without candidates has no cost to go
  // by and gets the second look.
  for (int i = 0; i < last.candCount; ++i) cheapest = std::min(cheapest, last.candCost[i]);
  // Characters that follow one another well need no second look.
  if (last.candCount > 0 && cheapest <= 2000u * static_cast<uint32_t>(path.segCount - 1)) return;
  const SegRuns runs(*line);
  hcrSegReselectByCuts(line, runs);
  hcrSegPromoteSinglePath(line, runs);
}
