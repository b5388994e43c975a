/*
 * Searches for the best ways to divide a line's groups into characters, keeping several paths
 * alive at once. For each group, visitGroup lets every path take it into its open character with
 * read, asks judge what to do, and then closes the character, extends it, does both on two copies,
 * or drops the path. The order of the paths lives in places, while their contents and open runs
 * stay put in storage, so reordering copies nothing.
 */
#include "handwriting/segment/paths/beam.h"

#include <algorithm>

#include "handwriting/segment/paths/confidence.h"
#include "handwriting/segment/paths/path_score.h"
#include "handwriting/segment/recognition/pair_search.h"
#include "handwriting/segment/records/path_edits.h"

namespace {

constexpr uint16_t kBar = u'一';  // also what is read in a part of many characters

// A run scored below `unlikely` is only closed where it must be, one below `impossible` nowhere.
struct Thresholds {
  int32_t unlikely, impossible;
};
Thresholds ThresholdsOf(const HwrEngineState& state) {
  return state.olMode ? Thresholds{-20000, -30000} : Thresholds{-10000, -20000};
}

}  // namespace

Beam::Beam(const SegRuns& runs, int coreHeight, const StructureRules* closingRules)
    : runs(runs), closingRules(closingRules), coreHeight(coreHeight), live(1), lineTop(10000), lineBottom(0) {
  for (int i = 0; i < runs.count; ++i) {
    lineTop = std::min<int>(lineTop, runs.groups[i].y0);
    lineBottom = std::max<int>(lineBottom, runs.groups[i].y1);
  }
  for (int p = 0; p < kBeamPaths; ++p) places[p] = static_cast<uint8_t>(p);
  open[0] = {0, 0};
  HcrWordPath& first = path(0);
  first.segCount = first.groupCount = 0;
  first.gmmSum = 0;
  for (HcrPathSeg& seg : first.segs) ClearSegment(&seg);
}

int32_t Beam::scoreOf(const HcrWordPath& path) const {
  const HwrEngineState& state = *runs.line.engine;
  return IsCjkLanguage(state.language) ? GetWordPathScore(path, state) : GetWordPathScore_Eur(path, state);
}

// Moves one path and shifts those between by one. From places 0 1 2 3, moving 1 to 3 gives 0 2 3
// 1.
void Beam::movePath(int from, int to) {
  if (from > to) {
    std::rotate(places + to, places + from, places + from + 1);
  } else {
    std::rotate(places + from, places + from + 1, places + to + 1);
  }
}

// The dropped path lands just behind the live ones, where the next branch takes over its storage.
void Beam::dropPath(int p) { movePath(p, --live); }

const HcrPathSeg& Beam::openCharacter(int p) const {
  const HcrWordPath& path = runs.line.beamStore[places[p]];
  return path.segs[path.segCount];
}

// A character that overlaps its neighbours, or is much smaller than the line, is less sure than it reads.
int Beam::confidenceOf(const HcrPathSeg& seg, const HcrSegCandRecog& reading, int start, int group) const {
  const int spread = SpreadOf(reading);
  const HwrEngineState& state = *runs.line.engine;
  if (spread == kUnread || state.language == kLanguageKorean || !IsCjkLanguage(state.language)) return spread;
  const int third = coreHeight / 3, half = coreHeight >> 1;
  // These pull the value towards 100, which itself stays unchanged: 40 becomes 70 or 80.
  const int halved = (spread >> 1) + 50, thirded = spread / 3 + 67;
  const bool isCharacterSized = seg.primCount > 2 && (seg.width >= third || seg.height >= third);
  const bool isBar = reading.codes[0] == kBar;
  // A bar is more credible as a single wide stroke that keeps a third of the core height away from
  // the line's top and bottom.
  const bool isBarOfLine =
      isBar && seg.width > third && seg.bottom < lineBottom - third && seg.top > lineTop + third && seg.primCount == 1;
  if (IsChineseLanguage(state.language) && state.language != kLanguageSimplified) {
    return isCharacterSized ? spread : halved;
  }
  if (state.olMode) {
    if (isBar) return isBarOfLine ? halved : spread / 4 + 75;
    if (!isCharacterSized) return thirded;
    return seg.width >= half || seg.height >= half ? spread : halved;
  }
  const bool overlaps = (start > 0 && runs.groups[start - 1].x1 > seg.left) ||
                        (group + 1 < runs.count && runs.groups[group + 1].x0 < seg.right);
  if (!overlaps) return spread;
  if (isBar) return isBarOfLine ? halved : thirded;
  if (seg.width < third && seg.height < third) return thirded;
  const bool isSmall = (seg.width < half && seg.height < half) || seg.width < third || seg.height < third;
  return isSmall ? halved : spread;
}

void Beam::read(int p, int group, int32_t score) {
  HcrWordPath& to = path(p);
  HcrPathSeg& seg = to.segs[to.segCount];
  const int start = open[places[p]].start;
  AddPreSegTempl(&seg, runs.groups[group]);
  // Set first, because an unlikely run returns before its reading is fetched. At the last group it
  // is read regardless, since nothing can be added to it any more.
  seg.recScore = kUnread;
  if (score < ThresholdsOf(*runs.line.engine).unlikely && group + 1 < runs.count) return;
  const HcrSegCandRecog& reading = runs.reading(start, group);
  TakeReading(reading, &seg);
  seg.recScore = confidenceOf(seg, reading, start, group);
}

// The tests are ordered by force: the path's last free character first, then limits that end a
// run, and the free choice at the end.
Beam::Step Beam::judge(int p, int group, int32_t score) const {
  const HwrEngineState& state = *runs.line.engine;
  const Thresholds limits = ThresholdsOf(state);
  const int mostStrokes = IsCjkLanguage(state.language) ? kMaxSegStrokes : kMaxSegStrokes / 2;
  const HcrPathSeg& seg = openCharacter(p);
  const bool isLast = group + 1 == runs.count;
  const bool isLongest = open[places[p]].extent == runs.longest - 1;
  const int strokesWithNext = seg.primCount + (isLast ? 0 : runs.groups[group + 1].strokeCount);
  const auto unless = [&](bool isBad) { return isBad ? Step::kDrop : Step::kClose; };

  if (runs.line.beamStore[places[p]].segCount == kMaxPathSegs - 1) {  // the last character takes all the rest
    const bool goesOn = !isLongest && (isLast ? score > limits.impossible : strokesWithNext <= mostStrokes);
    if (!goesOn) return live == 1 ? Step::kGiveUp : Step::kDrop;
    return isLast ? Step::kClose : Step::kExtend;
  }
  if (seg.primCount >= state.segPathLimit - 1) return Step::kClose;
  if (isLongest) return unless(score < limits.unlikely);
  // With a core height of 40, a run 90 wide and 50 high is wide, as 90 reaches both 80 and 75.
  const bool isWide = seg.width >= 2 * coreHeight && seg.width >= 3 * (seg.bottom - seg.top) / 2;
  if (strokesWithNext >= mostStrokes || isWide) return unless(score <= limits.impossible);
  if (isLast) return unless(score <= limits.impossible);
  // An unlikely run may still become a character with the next group, so it goes on without a
  // closed copy.
  return score < limits.unlikely ? Step::kExtend : Step::kBranch;
}

void Beam::close(int p, int group, int32_t score) {
  HcrWordPath& to = path(p);
  auto& run = open[places[p]];
  const int index = to.segCount, span = run.extent + 1;
  HcrPathSeg& seg = to.segs[index];
  seg.gmmScore = score;
  seg.groupSpan = static_cast<int16_t>(span);
  // Weighting by the number of groups keeps paths comparable that divide the same groups
  // differently.
  to.gmmSum += score * span;
  to.groupCount = static_cast<int16_t>(to.groupCount + span);
  const bool isFull = index == kMaxPathSegs - 1 || seg.primCount >= runs.line.engine->segPathLimit - 1;
  if (closingRules && !isFull && seg.candCount > 0) {
    if (const int amount = closingRules->amountFor(run.start, group)) {
      // An amount of 400 gives a divisor of 7: one group gains 428, and three gain 9000 / 7 = 1285
      // rather than 1284. Amounts must not exceed 3000, or the divisor would be 0.
      const int divisor = 3000 / amount;  // so a longer run doesn't gain exactly its multiple
      seg.gmmScore += 3000 / divisor;
      to.gmmSum += span * 3000 / divisor;
    }
  }
  ++to.segCount;
  // The next character has to start empty, as read adds groups to it. A full path has no further
  // one to clear.
  if (to.segCount < kMaxPathSegs) ClearSegment(&to.segs[to.segCount]);
  if (IsCjkLanguage(runs.line.engine->language)) hcrSegBigramSearch_PartCand(runs.line, &to, index);
  // Comes last, since the span and the rules above still need the old run.
  run = {group + 1, 0};
}

// Drops the worst path of a full beam; false when that is the one that wanted to branch. The places of the paths that
// are still to be visited follow.
bool Beam::makeRoom(int* p, int* toVisit) {
  int worst = 0;
  int32_t worstScore = scoreOf(path(path(0).segCount ? 0 : 1));
  for (int i = 1; i < live; ++i) {
    if (path(i).segCount == 0) continue;
    const int32_t score = scoreOf(path(i));
    if (score >= worstScore) continue;
    worst = i;
    worstScore = score;
  }
  dropPath(worst);
  // Dropping a path moves the later ones down by one, so both indices follow. With p at 5, 8 to
  // visit and path 2 dropped, they become 4 and 7. If p itself was dropped, it already points to
  // the next path.
  if (worst < *toVisit) --*toVisit;
  if (worst == *p) return false;
  if (worst < *p) --*p;
  return true;
}

// False when no path is left.
bool Beam::visitGroup(int group) {
  // Branches are appended behind this limit, so they are not visited again for the group they have
  // just closed with.
  int toVisit = live;
  for (int p = 0; p < toVisit;) {
    // The reference stays right even if makeRoom shifts p, because open is indexed by storage
    // place and not by rank.
    auto& run = open[places[p]];
    const int32_t score = runs.score(run.start, group);
    read(p, group, score);
    Step step = judge(p, group, score);
    if (step == Step::kGiveUp) return false;
    // The last remaining path is closed rather than dropped, so that the search can go on.
    if (step == Step::kDrop && live == 1) step = Step::kClose;
    if (step == Step::kDrop) {
      dropPath(p);
      --toVisit;
      continue;
    }
    if (step == Step::kBranch) {
      if (live == kLivePaths && !makeRoom(&p, &toVisit)) continue;
      const int branch = live++;
      // The copy must be made before the original is extended: it closes the run as it stands,
      // while the original keeps it open.
      CopyWordPathForBeamSearch(path(p), &path(branch));
      open[places[branch]] = run;
      close(branch, group, score);
      step = Step::kExtend;
    }
    if (step == Step::kExtend) {
      ++run.extent;
    } else {
      close(p, group, score);
    }
    ++p;
  }
  return true;
}

// False means that the engine was stopped. A search that had to give up returns true with no live
// path, so callers have to look at live too.
bool Beam::search() {
  for (int group = 0; group < runs.count; ++group) {
    if (!visitGroup(group)) {
      live = 0;
      return true;
    }
    if (IsStopped(*runs.line.engine)) return false;
  }
  return true;
}
