/*
 * Copies, joins and reorders the paths of the search. Joining goes through two helpers, one for
 * stroke numbers and one for box, centre and point count, whether the ink comes from a character
 * or from a group. New ink makes the old reading invalid, so joining also empties the candidates,
 * and a reading has to be put in afterwards.
 */
#include "handwriting/segment/records/path_edits.h"

#include <algorithm>

#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/candidates.h"

namespace {

void CopySegments(const HcrWordPath& from, int count, HcrWordPath* to) {
  to->segCount = from.segCount;
  to->groupCount = from.groupCount;
  to->gmmSum = from.gmmSum;
  std::copy_n(from.segs, count, to->segs);
  // The other fields of these segments keep what they held, so the stroke count alone marks them
  // as empty.
  for (int i = count; i < kMaxPathSegs; ++i) to->segs[i].primCount = 0;
}

// Points that are joined to a character, whatever they come from.
struct Ink {
  int left, right, top, bottom;
  int centroidX, centroidY, pointCount;
};

void AddInk(HcrPathSeg* seg, const Ink& ink) {
  seg->left = static_cast<int16_t>(std::min<int>(seg->left, ink.left));
  seg->right = static_cast<int16_t>(std::max<int>(seg->right, ink.right));
  seg->top = static_cast<int16_t>(std::min<int>(seg->top, ink.top));
  seg->bottom = static_cast<int16_t>(std::max<int>(seg->bottom, ink.bottom));
  seg->height = static_cast<int16_t>(seg->bottom - seg->top);
  seg->width = static_cast<int16_t>(seg->right - seg->left);
  const int points = seg->pointCount + ink.pointCount;
  // The centre is weighted by points: 10 points at 100 and 30 at 200 give 175. An empty character
  // takes the centre of the new ink, which also avoids dividing by 0 when neither has points.
  const auto mean = [&](int64_t own, int64_t its) {
    if (seg->pointCount == 0) return static_cast<int16_t>(its);
    return static_cast<int16_t>((seg->pointCount * own + ink.pointCount * its) / points);
  };
  seg->centroidX = mean(seg->centroidX, ink.centroidX);
  seg->centroidY = mean(seg->centroidY, ink.centroidY);
  // Has to follow both means, which still need the old count as their weight.
  seg->pointCount = static_cast<int16_t>(points);
  ClearCandidates(seg);
}

void AddStroke(HcrPathSeg* seg, int stroke) {
  if (seg->primCount < kMaxSegStrokes) seg->prims[seg->primCount++] = static_cast<uint16_t>(stroke);
}

}  // namespace

void ClearSegment(HcrPathSeg* seg) {
  *seg = {};
  // High enough for the first ink to win the minimum; right and bottom start at 0 for the maximum.
  seg->left = seg->top = 9999;
  seg->groupSpan = 1;
  ClearCandidates(seg);
}

void ClearCandidates(HcrPathSeg* seg) {
  seg->candCount = 0;
  std::fill_n(seg->candCode, kMaxSegCands, uint16_t{0xFFFF});
  std::fill_n(seg->candDist, kMaxSegCands, uint16_t{0xFFFF});
}

void CopyWordPath(const HcrWordPath& from, HcrWordPath* to) {
  CopySegments(from, std::clamp<int>(from.segCount, 0, kMaxPathSegs), to);
}

void CopyWordPathForBeamSearch(const HcrWordPath& from, HcrWordPath* to) {
  // One segment more than `segCount` says, as the open one isn't counted yet. The clamp keeps a
  // full path inside the array.
  CopySegments(from, std::clamp<int>(from.segCount + 1, 0, kMaxPathSegs), to);
}

void AddTempl(HcrPathSeg* seg, const HcrPathSeg& other) {
  for (int i = 0; i < other.primCount; ++i) AddStroke(seg, other.prims[i]);
  AddInk(seg, {other.left, other.right, other.top, other.bottom, other.centroidX, other.centroidY, other.pointCount});
}

void AddPreSegTempl(HcrPathSeg* seg, const HcrPreSegRecord& group) {
  for (int i = 0; i < group.strokeCount; ++i) AddStroke(seg, group.firstStroke + i);
  AddInk(seg, {group.x0, group.x1, group.y0, group.y1, group.meanX, group.meanY, group.pointCount});
}

void JoinSegments(const HcrWordPath& from, HcrWordPath* to) {
  // Collected in a local copy, so `from` and `to` may be the same path.
  HcrPathSeg seg = from.segs[0];
  for (int i = 1; i < from.segCount; ++i) {
    AddTempl(&seg, from.segs[i]);
    // AddTempl leaves the span alone, so it is summed here.
    seg.groupSpan = static_cast<int16_t>(seg.groupSpan + from.segs[i].groupSpan);
  }
  ClearCandidates(&seg);
  to->segCount = 1;
  to->groupCount = from.groupCount;
  to->gmmSum = from.gmmSum;
  to->segs[0] = seg;
}

void TakeReading(const HcrSegCandRecog& reading, HcrPathSeg* seg) {
  ClearCandidates(seg);
  seg->candCount = static_cast<int16_t>(CountCandidates(reading.codes));
  std::copy_n(reading.codes, seg->candCount, seg->candCode);
  std::copy_n(reading.dists, seg->candCount, seg->candDist);
}

// With paths A B C D, moving 3 to 1 gives A D B C, and moving 1 to 3 gives A C D B. Equal places
// change nothing.
void MovePath(HcrWordPath* paths, int from, int to) {
  if (from > to) {
    std::rotate(paths + to, paths + from, paths + from + 1);
  } else {
    std::rotate(paths + from, paths + from + 1, paths + to + 1);
  }
}
