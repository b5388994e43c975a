/*
 * Gathers detections of cuts into candidates and keeps, beside each cut, the cluster of detections
 * it stands for. AddCutCand asks judge about the candidates nearby and merges into the first that
 * accepts, or else inserts a new one. A merge may in turn split a cluster that has grown too wide,
 * too mixed or full. Cuts and clusters are paired by index alone, so the list has to start empty
 * and change only through this class while detections are added.
 */
#include "handwriting/hmm/line/cut_merger.h"

#include <algorithm>
#include <bit>
#include <cstdlib>

#include "handwriting/hmm/line/direction.h"

namespace {

constexpr int kReach = 2;  // points between two detections of one place

// The larger of the two differences, not their sum: 3 across and 7 down give 7.
int ManhattanLimit(HmmPoint a, HmmPoint b) { return std::max(std::abs(a.x - b.x), std::abs(a.y - b.y)); }

}  // namespace

bool CutMerger::isSmooth(int first, int last, int limit) const {
  return CheckCurveSmooth1(points_ + strokes_[stroke_].firstPoint, first, last, limit) != kSharpTurn;
}

// The first rule that fits decides, so their order matters. kPass leaves this candidate alone, and
// the caller tries the next one in reach.
CutMerger::Verdict CutMerger::judge(int index, int point, uint16_t type) const {
  const HmmCutCand& cut = (*list_)[index];
  const HmmPoint at = points_[strokes_[stroke_].firstPoint + point];
  const int apart = ManhattanLimit(at, cut.at);
  const auto mergeIf = [](bool condition, Verdict verdict) { return condition ? verdict : Verdict::kPass; };
  const bool earlier = cut.point < point;

  if ((type & kTopTurn && apart > 11) || (cut.types & kTopTurn && apart > 9)) return Verdict::kPass;
  if (type & (kBottomTurn | kReturn) && cut.types & (kBottomTurn | kReturn) && earlier) {
    return mergeIf(isSmooth(cut.point, point, 45), Verdict::kMergeAndMove);
  }
  if (type & (kLoopStart | kReturn) && cut.types & (kLoopStart | kReturn) && cut.point > point) {
    return Verdict::kMergeAndMove;
  }
  if (type & kLoopStart && cut.types & kBottomTurn) {
    if (!isSmooth(cut.point, point, 45)) return Verdict::kPass;
    const bool first = index == 0 || (*list_)[index - 1].stroke != stroke_;
    const bool near = first ? cut.point <= 6 : point <= (*list_)[index - 1].point + 6;
    // A candidate that already joins a return with a top turn or loop start takes a loop start two
    // points on only near the stroke's start or the previous candidate, or if the way from one
    // point before it has no sharp turn.
    const bool manyTurns = cut.types & kReturn && cut.types & (kTopTurn | kLoopStart) && point > cut.point + 1;
    return mergeIf(!manyTurns || near || isSmooth(cut.point - 1, point, 90), Verdict::kMergeAndMove);
  }
  if (type & kTopTurn && cut.types & (kBottomTurn | kReturn) && earlier) {
    return mergeIf(SquaredDistance(at, cut.at) < 65 && isSmooth(cut.point, point, 45), Verdict::kMerge);
  }
  if (type & kBottomTurn && cut.types & kTopTurn && earlier) {
    return mergeIf(isSmooth(cut.point, point, 45), Verdict::kMerge);
  }
  // A loop that ends exactly where it started doesn't ask for a move.
  const bool loopClosed = type & kLoopEnd && cut.types & kLoopStart;
  return apart == 0 && earlier && !loopClosed ? Verdict::kMergeAndMove : Verdict::kMerge;
}

void CutMerger::AddCutCand(int stroke, int point, uint16_t type) {
  // Set before anything else, as judge, merge and their helpers read the stroke from here.
  stroke_ = stroke;
  HmmCutList& list = *list_;
  int i = 0;
  for (; i < list.count && list[i].stroke <= stroke; ++i) {
    // The list is sorted, so the search can stop behind the reach: a detection at 10 looks at 8 to
    // 12.
    if (list[i].stroke < stroke || list[i].point < point - kReach) continue;
    if (list[i].point > point + kReach) break;
    const Verdict verdict = judge(i, point, type);
    if (verdict == Verdict::kPass) continue;
    if (verdict == Verdict::kMergeAndMove) moveTo(i, point);
    return merge(i, point, type);
  }
  int place = 0;
  while (place < list.count &&
         (list[place].stroke < stroke || (list[place].stroke == stroke && list[place].point <= point))) {
    ++place;
  }
  HmmCutCluster cluster{};
  cluster.count = 1;
  cluster.members[0] = {static_cast<int16_t>(point), type};
  insert(place, point, cluster, type);
}

void CutMerger::moveTo(int index, int point) {
  HmmCutCand& cut = (*list_)[index];
  cut = CutAt(points_, strokes_, stroke_, point, cut.types);
}

void CutMerger::insert(int index, int point, const HmmCutCluster& cluster, uint16_t types) {
  if (list_->full()) return;
  std::move_backward(list_->cuts + index, list_->cuts + list_->count, list_->cuts + list_->count + 1);
  // The clusters move along with the cuts, or the pairs would come apart.
  std::move_backward(clusters_ + index, clusters_ + list_->count, clusters_ + list_->count + 1);
  (*list_)[index] = CutAt(points_, strokes_, stroke_, point, types);
  clusters_[index] = cluster;
  ++list_->count;
}

void CutMerger::merge(int index, int point, uint16_t type) {
  HmmCutCand& cut = (*list_)[index];
  HmmCutCluster& cluster = clusters_[index];
  const auto end = cluster.members + cluster.count;
  // Point 0 never counts as known, so it joins the cluster again each time it is detected.
  const bool known = point != 0 && std::any_of(cluster.members, end, [=](auto& m) { return m.point == point; });
  if (known) {
    cut.types |= type;
    return;
  }
  cluster.members[cluster.count++] = {static_cast<int16_t>(point), type};
  // This replaces the place that kMergeAndMove has just set; that one lasts only when the point
  // was known.
  moveTo(index, cluster.members[ChooseIndex2(cluster, 0, cluster.count)].point);
  if (spreadsTooFar(cluster) || std::popcount(cut.types) >= 5 || cluster.count == kMaxMembers) {
    split(index, type);
  } else {
    cut.types |= type;
    SortCutCands();
  }
}

// Needs at least one member in the range. Lengths of 100, 130 and 190 have the mean 140 and give
// the second; of two equally near, the earlier stays.
int CutMerger::ChooseIndex2(const HmmCutCluster& cluster, int first, int last) const {
  uint16_t sum = 0;
  for (int i = first; i < last; ++i) sum = static_cast<uint16_t>(sum + lengthAt(cluster.members[i].point));
  const int mean = sum / (last - first);
  int best = first;
  const auto off = [&](int i) { return std::abs(lengthAt(cluster.members[i].point) - mean); };
  for (int i = first + 1; i < last; ++i) {
    if (off(i) < off(best)) best = i;
  }
  return best;
}

bool CutMerger::spreadsTooFar(const HmmCutCluster& cluster) const {
  const auto [low, high] = std::minmax_element(cluster.members, cluster.members + cluster.count,
                                               [](auto& a, auto& b) { return a.point < b.point; });
  const int points = high->point - low->point;
  if (points == 0) return false;
  // The mean step between the outermost members, in 128ths of the usual step. Lengths 40 apart
  // over 2 points, with both scales at 30, give 5120 / 60 = 85, which is too far; 36 apart gives
  // 76, which isn't.
  const int way = std::abs(lengthAt(high->point) - lengthAt(low->point)) * 128;
  return way / (lengths_.lineScale * points) > 80 && way / (lengths_.strokeScale[stroke_] * points) > 79;
}

bool CutMerger::isTaken(int point, int except) const {
  for (int i = 0; i < list_->count; ++i) {
    if (i != except && (*list_)[i].stroke == stroke_ && (*list_)[i].point == point) return true;
  }
  return false;
}

// The first half stays, the second becomes a candidate of its own; but not where there is one already.
void CutMerger::split(int index, uint16_t type) {
  // A copy, because moving and inserting below overwrite the cluster.
  const HmmCutCluster whole = clusters_[index];
  // Members stand in the order in which they came, so five become the first two and the last
  // three.
  const int half = whole.count / 2;
  const auto part = [&](int first, int last) {
    HmmCutCluster cluster{};
    cluster.count = last - first;
    std::copy(whole.members + first, whole.members + last, cluster.members);
    return cluster;
  };
  uint16_t firstTypes = 0, allTypes = 0;
  for (int i = 0; i < whole.count; ++i) {
    if (i < half) firstTypes |= whole.members[i].type;
    allTypes |= whole.members[i].type;
  }
  const int firstStart = whole.members[whole.count / 4].point, secondStart = whole.members[3 * whole.count / 4].point;
  const bool firstStands = !isTaken(firstStart, index);
  if (firstStands) {
    moveTo(index, whole.members[ChooseIndex2(whole, 0, half)].point);
    (*list_)[index].types = firstTypes | type;
    clusters_[index] = part(0, half);
  }
  // If the first half stands, its new place counts as taken too. If not, its old entry is skipped,
  // as it is deleted below.
  if (!isTaken(secondStart, firstStands ? -1 : index)) {
    insert(list_->count, whole.members[ChooseIndex2(whole, half, whole.count)].point, part(half, whole.count),
           allTypes);
  }
  if (!firstStands) {
    DeleteCutCand(index, list_);
    // DeleteCutCand closes the gap among the cuts only. The count is already one lower here, hence
    // the added 1.
    std::move(clusters_ + index + 1, clusters_ + list_->count + 1, clusters_ + index);
  }
  SortCutCands();
}

// By exchange, as the order of equals matters to what is added later.
void CutMerger::SortCutCands() {
  const auto key = [this](int i) { return (*list_)[i].stroke * 65536 + (*list_)[i].point; };
  for (int i = 0; i < list_->count; ++i) {
    for (int j = i + 1; j < list_->count; ++j) {
      if (key(i) <= key(j)) continue;
      std::swap((*list_)[i], (*list_)[j]);
      std::swap(clusters_[i], clusters_[j]);
    }
  }
}
