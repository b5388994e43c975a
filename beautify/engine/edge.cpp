// Outlines of ink that was moved inside for its drawing return to where it was written.
#include <algorithm>

#include "beautify/engine/cb_api.h"
#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/status.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

constexpr int kMaxCuts = 6;

// Whether a curve has one part inside the area and another one outside that can be seen.
bool Crosses(const CbBezier& curve, InkShift edge) {
  constexpr int kSeen = 2;
  const auto [left, right] = std::minmax({curve[0].x, curve[1].x, curve[2].x, curve[3].x});
  const auto [top, bottom] = std::minmax({curve[0].y, curve[1].y, curve[2].y, curve[3].y});
  return right > edge.x && bottom > edge.y && (left < edge.x - kSeen || top < edge.y - kSeen);
}

// Halves a curve until each piece lies on one side of the edge; those outside then fall onto it.
CbPoint* AddMoved(const CbBezier& curve, InkShift inset, int cuts, CbPoint* to) {
  if (cuts > 0 && Crosses(curve, inset)) {
    const Cut halves = cutCurve(curve, 0.5);
    return AddMoved(halves.back, inset, cuts - 1, AddMoved(halves.front, inset, cuts - 1, to));
  }
  for (const CbPoint p : curve.p) *to++ = toPoint(p.x - inset.x, p.y - inset.y);
  return to;
}

}  // namespace

void CbMoveBack(InkShift inset, uint16_t* list, uint32_t* bytes) {
  if (!inset) return;
  CbPoint* to = reinterpret_cast<CbPoint*>(list);
  CbPoint* const end = to + kCbResultSize / sizeof(CbPoint);
  // Read from the end of the buffer, the list has all the room before it to grow.
  const CbPoint* from = std::copy_backward(to, to + *bytes / sizeof(CbPoint), end);
  while (from < end) {
    if (IsMark(*from) || end - from < 4) {
      *to++ = *from++;
      continue;
    }
    const CbBezier curve = {{from[0], from[1], from[2], from[3]}};
    from += 4;
    to = AddMoved(curve, inset, from - to >= 4 << kMaxCuts ? kMaxCuts : 0, to);
  }
  *bytes = static_cast<uint32_t>((to - reinterpret_cast<CbPoint*>(list)) * sizeof(CbPoint));
}
