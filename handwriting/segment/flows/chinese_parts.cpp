/*
 * Decides whether a line that was cut into several characters is rather a single one. One way
 * looks the character up in component tables and checks whether the parts that were read are its
 * sides; the other goes by proportions, gaps and how sure the readings are. Both weigh the first
 * path against the last path in the list that holds one character, and swap the two if the whole
 * wins. If the list has no such path, the second way can build one from the reading of the whole
 * line.
 */
#include <algorithm>

#include "handwriting/characters/candidates.h"
#include "handwriting/segment/flows/chinese.h"
#include "handwriting/segment/flows/path_list.h"
#include "handwriting/segment/paths/component_tables.h"
#include "handwriting/segment/paths/components.h"
#include "handwriting/segment/records/runs.h"

namespace {

// The last path of one character; 0 when there is none behind the first path.
int FindLastWhole(const HcrSegLineInfo& line) {
  // The search runs from the back, and a result of 0 can stand for "none" because callers ask only
  // when the first path has several characters.
  int p = line.pathCount - 1;
  while (p > 0 && line.paths[p].segCount != 1) --p;
  return std::max(p, 0);
}

// Both ends are included, so 0 and 2 cover the first three candidates.
bool IsAmong(const HcrPathSeg& seg, int first, int last, uint16_t code) {
  return std::find(seg.candCode + first, seg.candCode + last + 1, code) != seg.candCode + last + 1;
}

// The first path as parts, another as the whole.
struct Decision {
  // These refer into the line's list of paths, so all questions must be answered before paths are
  // swapped. The first path needs at least two characters.
  const HcrWordPath &parts, &whole;
  const HcrPathSeg &seg, &first, &second, &last;
  int height;  // of the first two parts

  Decision(const HcrSegLineInfo& line, int k)
      : parts(line.paths[0]),
        whole(line.paths[k]),
        seg(whole.segs[0]),
        first(parts.segs[0]),
        second(parts.segs[1]),
        last(parts.segs[parts.segCount - 1]),
        height(std::max(first.height, second.height)) {}

  // How far the whole may fall behind the parts. With sums of 7000 and 12000, a margin of 5999 is
  // enough and 4999 is not. The sum is formed in 64 bits so that it can't overflow.
  bool isWithin(int margin) const { return int64_t{whole.gmmSum} + margin >= parts.gmmSum; }
  bool isLessSure(const HcrPathSeg& part) const { return part.recScore < seg.recScore; }
  // Boxes in adjoining columns give 1 here, and overlapping ones 0 or less.
  int firstGap() const { return second.left - first.right; }
  int lastGap() const { return last.left - parts.segs[parts.segCount - 2].right; }
  // A part that isn't in the table is narrow and less sure than the whole.
  bool isSidePart(const HcrPathSeg& part) const { return part.width < height && isLessSure(part); }

  // The weaker the evidence, the stricter the rest. Both sides as best candidates allow the widest
  // margin and a gap up to half the second part; both among the first three allow a quarter. A
  // single known side needs boxes that don't stand apart and a whole narrower than it is high.
  bool areTwoSides(const char16_t* row) const {
    const int gap = firstGap();
    const bool hasLeft = first.candCode[0] == row[1], hasRight = second.candCode[0] == row[2];
    if (hasLeft && hasRight && 2 * gap < second.width && isWithin(7999)) return true;
    if (!isWithin(4999)) return false;
    if (IsAmong(first, 0, 2, row[1]) && IsAmong(second, 0, 2, row[2]) && 4 * gap < second.width) return true;
    return (hasLeft || hasRight) && seg.width < height && gap <= 0;
  }
  // One side is known, and the other one belongs to it.
  bool hasSide(const HcrPathSeg& side, const HcrPathSeg& other, uint16_t part) const {
    if (!isSidePart(other)) return false;
    if (side.candCode[0] == part && 3 * firstGap() < side.width && isWithin(5999)) return true;
    // The side is only a second or third candidate here, so gap and margin are tighter and the
    // whole must not be too wide.
    return IsAmong(side, 1, 2, part) && 4 * firstGap() < side.width && 2 * seg.width < 3 * height && isWithin(4999);
  }
  // A character may be found in more than one table. If its row in one doesn't fit the parts, the
  // next table is still tried.
  bool isWholeOfTwo() const {
    const uint16_t c = seg.candCode[0];
    if (const char16_t* row = FindComponents(g_LRCh, 3, c); row && areTwoSides(row)) return true;
    if (const char16_t* row = FindComponents(g_LCh, 2, c); row && hasSide(first, second, row[1])) return true;
    const char16_t* row = FindComponents(g_RCh, 2, c);
    return row && hasSide(second, first, row[1]);
  }
  // With three or more parts only the outer ones are compared with the table, each by the gap next
  // to it. One matching end is enough, but without a row for both sides the part beside it, or the
  // first one, must be less sure than the whole.
  bool isWholeOfMany() const {
    if (seg.width > height) return false;
    const uint16_t c = seg.candCode[0];
    const auto startsWith = [&](uint16_t part) { return first.candCode[0] == part && 8 * firstGap() < height; };
    const auto endsWith = [&](uint16_t part) { return last.candCode[0] == part && 8 * lastGap() < height; };
    const char16_t* row = FindComponents(g_LRCh, 3, c);
    if (row && (startsWith(row[1]) || endsWith(row[2])) && isWithin(4999)) return true;
    if (!isWithin(5999)) return false;
    row = FindComponents(g_LCh, 2, c);
    if (row && startsWith(row[1]) && isLessSure(second)) return true;
    row = FindComponents(g_RCh, 2, c);
    return row && endsWith(row[1]) && isLessSure(first);
  }
};

// Between the strokes of two neighbours, not their boxes.
int StrokeGap(const HcrSegLineInfo& line, const HcrPathSeg& a, const HcrPathSeg& b) {
  // The start values lie outside the range of the strokes, so the first stroke of each side
  // replaces them.
  int right = 0, left = 0x7FFF;
  for (int i = 0; i < a.primCount; ++i) right = std::max<int>(right, line.prims[a.prims[i]].x1);
  for (int i = 0; i < b.primCount; ++i) left = std::min<int>(left, line.prims[b.prims[i]].x0);
  return left - right;
}

// What the characters of the first path have in common.
struct Parts {
  const HcrSegLineInfo& line;
  const HcrWordPath& path;
  int count;
  int chinese = 0, meanReading = 0;  // of the Chinese ones
  // The gaps start far below zero because overlaps are negative and the largest of them must still
  // be found.
  int height = 0, gap = -10000, strokeGap = -10000;

  explicit Parts(const HcrSegLineInfo& line) : line(line), path(line.paths[0]), count(path.segCount) {
    for (int i = 0; i < count; ++i) {
      const HcrPathSeg& seg = path.segs[i];
      height = std::max<int>(height, seg.height);
      if (IsHan(seg.candCode[0])) {
        meanReading += seg.recScore;
        ++chinese;
      }
      if (i == 0) continue;
      gap = std::max(gap, seg.left - path.segs[i - 1].right);
      strokeGap = std::max(strokeGap, StrokeGap(line, path.segs[i - 1], seg));
    }
    // Stays 0 without a Chinese character, which also avoids dividing by none.
    if (chinese) meanReading /= chinese;
  }
  bool startsChinese() const { return IsHan(path.segs[0].candCode[0]); }
  bool endsChinese() const { return IsHan(path.segs[count - 1].candCode[0]); }
};

// Whether the line is rather one character than these parts.
bool IsRatherWhole(const Parts& parts, int k) {
  const HcrWordPath& whole = parts.line.paths[k];
  const HcrPathSeg& seg = whole.segs[0];
  const int width = seg.width, gap = parts.gap;
  // Up to three flat strokes have parts too low to compare with. Parts of height 10 in a whole of
  // 50 are measured by the 50.
  const bool isNarrowLine = parts.line.primCount <= 3 && 4 * parts.height < seg.height;
  const int height = isNarrowLine ? seg.height : parts.height;
  // Positive if the whole has the better sum.
  const int64_t margin = int64_t{whole.gmmSum} - parts.path.gmmSum;
  const bool isBetterCut = margin > 0, isAsSure = parts.meanReading <= seg.recScore;
  const bool isNearlyAsSure = parts.meanReading <= seg.recScore + 20;

  if (3 * width < height && margin >= -9999) return true;
  // A Chinese character with a single stroke behind it: that stroke probably belongs to it if it
  // stands close and the whole was read more surely.
  if (k == 1 && parts.count == 2 && 10 * width < 11 * height && parts.chinese == 1 &&
      parts.path.segs[1].primCount == 1 && parts.startsChinese() && parts.path.segs[0].recScore < seg.recScore &&
      height > 6 * gap && margin >= -5999 && 8 * parts.strokeGap < height) {
    return true;
  }
  // Two parts are settled by the rules above; the rest is for lines cut into more.
  if (parts.count <= 2 || parts.chinese < 1) return false;
  if (parts.chinese > 1) {
    // With several Chinese characters the line must be nearly square. The wider it is, the more of
    // the other signs must agree.
    if (5 * width < 6 * height && (isAsSure || (gap < 1 && isNearlyAsSure) || (isBetterCut && 10 * gap < height))) {
      return true;
    }
    if (!isBetterCut) return false;
    return (5 * width < 7 * height && isNearlyAsSure && 10 * gap < height) ||
           (5 * width < 8 * height && gap < 1 && isAsSure);
  }
  if (width < height && isBetterCut && isNearlyAsSure && 8 * parts.strokeGap < height &&
      ((parts.startsChinese() && 4 * gap < height) || (parts.endsChinese() && 6 * gap < height))) {
    return true;
  }
  if (5 * width < 7 * height && gap <= 0) return true;
  // A line this wide passes only if two boxes overlap by a sixth of the height, or if both the
  // reading and the sum favour the whole.
  return 5 * width < 8 * height && (6 * gap <= -height || (isAsSure && isBetterCut));
}

// No path holds one character: makes one, where the whole line was read clearly.
void InsertWhole(HcrSegLineInfo* line, const Parts& parts) {
  const SegRuns runs(*line);
  const int width = parts.path.segs[parts.count - 1].right - parts.path.segs[0].left;
  if (parts.chinese < 1 || parts.count <= 2 || 5 * width >= 6 * parts.height || 10 * parts.gap > parts.height ||
      !runs.reachesLine()) {
    return;
  }
  const int32_t score = runs.score(0, runs.count - 1);
  const HcrSegCandRecog& reading = runs.reading(0, runs.count - 1);
  // Clearly read means that the sixth candidate is more than a fifth farther away than the first:
  // distances of 500 and 610 give 122 and pass, 500 and 600 give 120 and don't. The test for 0
  // must stand before the division.
  if (int64_t{runs.count} * score + 4999 < parts.path.gmmSum || reading.codes[0] == 0xFFFF || reading.dists[0] == 0 ||
      reading.dists[5] * 100 / reading.dists[0] <= 120) {
    return;
  }
  HcrWordPath* joined = InsertPath(line);
  // The new path is now the first, and the parts have moved to place 1. From here on parts.path no
  // longer means the old first path.
  JoinSegments(line->paths[1], joined);
  joined->gmmSum = score;
  TakeReading(reading, joined->segs);
}

}  // namespace

void DecideByComponents(HcrSegLineInfo* line) {
  const int k = FindLastWhole(*line);
  if (k == 0 || line->paths[0].segCount < 2) return;
  const Decision decision(*line, k);
  const int width = decision.seg.width;
  // Too wide for one character. A whole from far down the list has to be narrower still.
  if (width >= 2 * decision.height || (k > 3 && 2 * width > 3 * decision.height)) return;
  const bool isWhole = decision.parts.segCount == 2 ? decision.isWholeOfTwo() : decision.isWholeOfMany();
  // The parts stay in the list, in the place of the whole.
  if (isWhole) std::swap(line->paths[0], line->paths[k]);
}

void DecideByWidth(HcrSegLineInfo* line) {
  const HcrWordPath& path = line->paths[0];
  // These limits also keep the groups within what the runs can hold, which InsertWhole() relies
  // on.
  if (path.segCount < 2 || path.segCount > 6 || line->primCount > 24 || path.groupCount > kRunGroups) return;
  const Parts parts(*line);
  const int k = FindLastWhole(*line);
  if (k == 0) {
    InsertWhole(line, parts);
  } else if (IsRatherWhole(parts, k)) {
    std::swap(line->paths[0], line->paths[k]);
  }
}
