// The score of a path favours many clear cuts, so each script gives the reading of the whole line as one character a
// chance of its own.
#include "handwriting/segment/paths/path_order.h"

#include <algorithm>

#include "base/numbers.h"
#include "handwriting/segment/paths/beam.h"
#include "handwriting/segment/paths/confidence.h"
#include "handwriting/segment/paths/path_score.h"
#include "handwriting/segment/records/path_edits.h"

namespace {

constexpr int kLongLine = 9;  // groups

// What the scripts differ in.
struct Order {
  bool hasOneCharacterTest;
  bool knowsFewStrokes;  // it must have few strokes, or be narrow
  bool checksWideGap;
  enum { kNone, kSimplified, kTraditional, kJapanese } topTwo;
};

// olMode switches off the one-character test of the Chinese languages and of 84 and 85, but not
// their comparison of the top two; Korean and Japanese don't look at it.
Order OrderOf(const HwrEngineState& state) {
  switch (state.language) {
    case kLanguageSimplified:
      return {!state.olMode, true, !state.olMode, Order::kSimplified};
    case kLanguageKorean:
      return {true, false, false, Order::kNone};
    case kLanguageJapanese:
      return {true, false, false, Order::kJapanese};
    case kLanguageTraditional:
    case 84:
    case 85:
      return {!state.olMode, false, false, Order::kTraditional};
    default:
      return {false, false, false, Order::kNone};
  }
}

int CountStrokes(const HcrWordPath& path) {
  int strokes = 0;
  for (int i = 0; i < path.segCount; ++i) strokes += path.segs[i].primCount;
  return strokes;
}

// Reorders paths by exchanging their places while the records stay put in the store. A reference
// taken from beam.path(p) therefore follows the record, not the rank, once places have moved.
struct Ranking {
  Beam& beam;
  const HwrEngineState& state;
  Order order;

  explicit Ranking(Beam* beam) : beam(*beam), state(*beam->runs.line.engine), order(OrderOf(state)) {}
  bool isJapanese() const { return order.topTwo == Order::kJapanese; }

  // With a height of 10, a Japanese character may be up to 24 wide (48 < 50), others up to 19.
  // Where few strokes are asked for, one of more than 16 strokes must also be narrower than 1.6
  // times its height.
  bool isCharacter(const HcrPathSeg& seg) const {
    if (isJapanese()) return 2 * seg.width < 5 * seg.height && seg.recScore > 104;
    return seg.width < 2 * seg.height && seg.recScore > 110 && seg.gmmScore >= -2499 &&
           (!order.knowsFewStrokes || seg.primCount <= 16 || 5 * seg.width < 8 * seg.height);
  }

  // Only for a line that no path cuts well. True when the first path now holds one character.
  bool putOneCharacterFirst() {
    for (int p = 0; p < beam.live; ++p) {
      if (beam.path(p).gmmSum > 0) return false;
    }
    // The first path of one segment decides alone: if it fails, the line isn't joined afresh
    // either, as that would be the same character again.
    for (int p = 0; p < beam.live; ++p) {
      if (beam.path(p).segCount != 1) continue;
      if (!isCharacter(beam.path(p).segs[0])) return false;
      beam.movePath(p, 0);
      beam.path(0).gmmSum = 0;
      return true;
    }
    return joinWholeLine();
  }

  // Builds its path in the place behind the live ones, so each early return leaves the live paths
  // as they were. The caller must leave such a place free.
  bool joinWholeLine() {
    const SegRuns& runs = beam.runs;
    const HcrWordPath& first = beam.path(0);
    if (first.groupCount >= kLongLine || CountStrokes(first) > kMaxSegStrokes || !runs.reachesLine()) return false;
    HcrWordPath& joined = beam.path(beam.live);  // a free place
    JoinSegments(first, &joined);
    joined.gmmSum = 0;
    HcrPathSeg& seg = joined.segs[0];
    if (isJapanese() ? 2 * seg.width >= 5 * seg.height : seg.width >= 2 * seg.height) return false;
    const HcrSegCandRecog& reading = runs.reading(0, runs.count - 1);
    TakeReading(reading, &seg);
    seg.recScore = SpreadOf(reading);
    // An unread line gets 150 in Japanese and so passes the limit of 105; elsewhere it keeps -100
    // and fails.
    if (isJapanese() && seg.recScore == kUnread) seg.recScore = kSurest;
    if (isJapanese() ? seg.recScore < 105 : seg.recScore <= 120) return false;
    std::fill_n(seg.candCost, kMaxSegCands, 0u);
    // live doesn't grow. With 4 live paths, place 4 goes to the front, places 0 to 3 move to 1 to
    // 4, and what lands at 4 is no longer live.
    beam.movePath(beam.live, 0);  // the last path falls away
    return true;
  }

  // Swaps the best of the rest into each place.
  void sortFrom(int start) {
    // A short Japanese line is ranked by its mean cut score per group alone, without the readings.
    const bool goesByCuts = isJapanese() && beam.path(0).groupCount < kLongLine;
    const auto scoreOf = [&](int p) {
      const HcrWordPath& path = beam.path(p);
      if (!goesByCuts) return beam.scoreOf(path);
      const float cuts = static_cast<float>(path.gmmSum) / static_cast<float>(std::max<int>(path.groupCount, 1));
      return Saturate<int32_t>(CutTerm(cuts, state));
    };
    int32_t scores[kBeamPaths];
    // Scores are worked out once and then swapped together with the places, so scores[p] keeps
    // belonging to path p. Scores of 5, 9, 7 become 9, 5, 7 and then 9, 7, 5.
    for (int p = 0; p < beam.live; ++p) scores[p] = scoreOf(p);
    for (int p = start; p < beam.live; ++p) {
      const auto best = std::max_element(scores + p, scores + beam.live) - scores;
      std::swap(scores[p], scores[best]);
      std::swap(beam.places[p], beam.places[best]);
    }
  }

  // Drops a path that joins what the first one parts by a wide gap.
  void checkWideGap() {
    const HcrWordPath& first = beam.path(0);
    if (beam.live < 2 || first.segCount >= 4) return;
    int width = 0, height = 0, gap = 0, behind = 0;
    for (int i = 0; i < first.segCount; ++i) {
      const HcrPathSeg& seg = first.segs[i];
      width = std::max<int>(width, seg.width);
      height = std::max<int>(height, seg.height);
      if (i > 0 && seg.left - first.segs[i - 1].right > gap) {
        gap = seg.left - first.segs[i - 1].right;
        // The first stroke behind the widest gap stands for the gap from here on.
        behind = seg.prims[0];
      }
    }
    // The gap must be at least half the height: at a height of 40, a gap of 19 ends the check and
    // 20 goes on. A path of one segment has a gap of 0 and ends here too.
    if (height > 2 * gap) return;
    // A segment's strokes are taken as consecutive numbers. With behind at 5, strokes 3 to 7 span
    // the gap, while a segment that starts at 5 doesn't.
    const auto spansGap = [&](const HcrPathSeg& seg) {
      return seg.primCount > 1 && 2 * seg.width > 3 * std::max(width, height) && seg.prims[0] < behind &&
             behind < seg.prims[0] + seg.primCount;
    };
    for (int p = 1; p < std::min<int>(beam.live, kMaxCandidates); ++p) {
      const HcrWordPath& path = beam.path(p);
      if (path.segCount == 1 || std::none_of(path.segs, path.segs + path.segCount, spansGap)) continue;
      // At most one path is dropped, and one that reads the whole line as a single character is
      // spared.
      beam.dropPath(p);
      return;
    }
  }

  // Whether the second path, one character, should stand before the first.
  bool shouldSwapTopTwo() const {
    const HcrWordPath &a = beam.path(0), &b = beam.path(1);
    if (order.topTwo == Order::kNone || a.segCount < 1 || b.segCount != 1) return false;
    const HcrPathSeg &one = b.segs[0], &first = a.segs[0];
    const int whole = one.gmmScore, part = first.gmmScore;
    if (order.topTwo == Order::kSimplified) {
      // The whole gets a handicap in its favour, on either side of zero: -600 counts as -900 and
      // 900 as 300, and the first part must score below that.
      if (a.segCount == 2 && (whole < 0 ? whole - 300 : whole / 3) > part) return true;
      if (one.width < 1.2 * one.height && (whole < 0 ? whole - 500 : whole / 5) > part) return true;
    } else if (a.segCount == 2 && part < whole / 10) {
      return true;
    }
    if (a.segCount != 2 || a.groupCount > (isJapanese() ? 4 : 3)) return false;
    return isClearer(one, first) || scoreOfTopTwo(b, one) > scoreOfTopTwo(a, one);
  }
  bool isClearer(const HcrPathSeg& one, const HcrPathSeg& first) const {
    const auto isUnread = [](const HcrPathSeg& seg) { return seg.candCode[0] == 0xFFFF || seg.candDist[0] == 0; };
    if (isUnread(one) || isUnread(first)) return false;
    // Compares how far the second candidate lies behind the best, multiplied crosswise to avoid
    // dividing. Distances of 100 and 150 for the whole against 100 and 120 give 15000 and 12000:
    // enough in Japanese (75000 > 48000), not elsewhere (15000 < 24000).
    const int64_t ofOne = int64_t{one.candDist[1]} * first.candDist[0];
    const int64_t ofFirst = int64_t{first.candDist[1]} * one.candDist[0];
    return isJapanese() ? 5 * ofOne > 4 * ofFirst : ofOne > 2 * ofFirst;
  }
  // Both paths divide by the strokes of the whole character, so their readings are on one scale.
  // That count and the path's groupCount must not be zero.
  int scoreOfTopTwo(const HcrWordPath& path, const HcrPathSeg& one) const {
    float reading = 0;
    for (int i = 0; i < path.segCount; ++i) {
      reading += static_cast<float>(path.segs[i].recScore * path.segs[i].primCount);
    }
    const float cuts = static_cast<float>(path.gmmSum) / static_cast<float>(path.groupCount);
    return Saturate<int>(CutTerm(cuts, state) + 2 * ReadingTerm(reading / static_cast<float>(one.primCount), state));
  }
};

}  // namespace

// The one-character test comes before sorting because it settles whether place 0 is fixed. The
// later steps compare against the final first path, and live is asked again since the gap check
// may drop one.
void RankPaths(Beam* beam) {
  if (beam->live < 2) return;
  Ranking ranking(beam);
  const bool isFirstSet = ranking.order.hasOneCharacterTest && ranking.putOneCharacterFirst();
  ranking.sortFrom(isFirstSet ? 1 : 0);
  if (ranking.order.checksWideGap) ranking.checkWideGap();
  if (beam->live >= 2 && ranking.shouldSwapTopTwo()) std::swap(beam->places[0], beam->places[1]);
}
