/*
 * Simplifies points in every path before they are turned into texts. One step shortens the
 * candidate lists of points, the other replaces three neighbouring points by one ellipsis that
 * takes over their strokes, box and centre. Both change the paths in place.
 */
#include "handwriting/post/lines/point_rows.h"

#include <algorithm>
#include <initializer_list>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"

namespace {

bool IsPoint(const HcrPathSeg& seg) { return seg.candCount > 0 && seg.candCode[0] == '.'; }

// The middle of all points, by the ink of each. Only where the numbers can be right.
void JoinCentres(const HcrPathSeg* points, HcrPathSeg* joined) {
  int ink = 0, x = 0, y = 0;
  for (const HcrPathSeg* seg = points; seg < points + 3; ++seg) {
    // On leaving here the joined character keeps the centre and point count of the first point,
    // from which it was copied.
    if (seg->centroidX < 0 || seg->centroidX > 4096 || seg->centroidY < 0 || seg->centroidY > 4096) return;
    if (seg->pointCount < 0 || seg->pointCount > 99) return;
    ink += seg->pointCount;
    x += seg->centroidX * seg->pointCount;
    y += seg->centroidY * seg->pointCount;
  }
  joined->pointCount = static_cast<int16_t>(ink);
  if (ink == 0) return;
  // With counts 2, 1, 1 at x 10, 20, 30 this is 70 / 4 = 17.
  joined->centroidX = static_cast<int16_t>(x / ink);
  joined->centroidY = static_cast<int16_t>(y / ink);
}

HcrPathSeg EllipsisOf(const HcrPathSeg* points, int strokeLimit) {
  HcrPathSeg joined = points[0];
  std::fill_n(joined.candCode, kMaxSegCands, uint16_t{0xFFFF});
  joined.candCode[0] = u'…';
  joined.candCount = 1;
  for (const HcrPathSeg* seg : {points + 1, points + 2}) {
    for (int i = 0; i < seg->primCount; ++i) {
      // The first stroke of each point may go past strokeLimit as long as the array has room;
      // further strokes must keep to both limits.
      if (joined.primCount >= (i == 0 ? kMaxSegStrokes : std::min(strokeLimit, kMaxSegStrokes))) break;
      joined.prims[joined.primCount++] = seg->prims[i];
    }
    joined.left = std::min(joined.left, seg->left);
    joined.right = std::max(joined.right, seg->right);
    joined.top = std::min(joined.top, seg->top);
    joined.bottom = std::max(joined.bottom, seg->bottom);
  }
  joined.width = static_cast<int16_t>(joined.right - joined.left + 1);
  joined.height = static_cast<int16_t>(joined.bottom - joined.top + 1);
  JoinCentres(points, &joined);
  return joined;
}

}  // namespace

void TrustPoints(HcrPostInput* input) {
  for (HcrWordPath* path = input->paths; path < input->paths + input->pathCount; ++path) {
    for (HcrPathSeg* seg = path->segs; seg < path->segs + path->segCount; ++seg) {
      if (seg->candCode[0] != '.' && seg->candCode[0] != u'·') continue;
      // Rounding up keeps the best candidate: 5 become 3, and 1 stays 1.
      const int kept = (seg->candCount + 1) / 2;
      // The dropped codes are wiped as well, since InsertCutCandidates offers codes it finds
      // behind the count.
      std::fill(seg->candCode + kept, seg->candCode + seg->candCount, uint16_t{0xFFFF});
      seg->candCount = static_cast<int16_t>(kept);
    }
  }
}

void JoinPoints(HcrPostInput* input) {
  for (HcrWordPath* path = input->paths; path < input->paths + input->pathCount; ++path) {
    for (int i = 0; i + 2 < path->segCount; ++i) {
      HcrPathSeg* segs = path->segs + i;
      if (!std::all_of(segs, segs + 3, IsPoint)) continue;
      segs[0] = EllipsisOf(segs, input->engine->segPathLimit);
      // The rest moves up by two places. The ellipsis is no point itself, so the scan goes on
      // behind it, and six points give two of them.
      std::copy(segs + 3, path->segs + path->segCount, segs + 1);
      path->segCount = static_cast<int16_t>(path->segCount - 2);
    }
  }
}
