#include "beautify/engine/contours/edge.h"

#include <algorithm>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/status.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

constexpr int kOrigin = 0x800;  // farther than the widest brush reaches
constexpr int kMaxCuts = 6;

int Signed(uint16_t coord) { return static_cast<int16_t>(coord); }

// Whether a curve has one part inside the area and another one outside that can be seen.
bool Crosses(const CbBezier& curve, CbInset edge) {
  constexpr int kSeen = 2;
  const auto [left, right] = std::minmax({curve[0].x, curve[1].x, curve[2].x, curve[3].x});
  const auto [top, bottom] = std::minmax({curve[0].y, curve[1].y, curve[2].y, curve[3].y});
  return right > edge.x && bottom > edge.y && (left < edge.x - kSeen || top < edge.y - kSeen);
}

// Halves a curve until each piece lies on one side of the edge; those outside then fall onto it.
CbPoint* AddMoved(const CbBezier& curve, CbInset inset, int cuts, CbPoint* to) {
  if (cuts > 0 && Crosses(curve, inset)) {
    const Cut halves = cutCurve(curve, 0.5);
    return AddMoved(halves.back, inset, cuts - 1, AddMoved(halves.front, inset, cuts - 1, to));
  }
  for (const CbPoint p : curve.p) *to++ = toPoint(p.x - inset.x, p.y - inset.y);
  return to;
}

}  // namespace

CbInset MoveInkInside(CbPoint* ink, int n) {
  // One unit left of the area a point looks like a mark. Marks are the ends of strokes and what ends the list.
  while (n > 0 && ink[n - 1] == kCbListEnd) --n;
  int left = 0, top = 0;
  for (int i = 0; i < n; ++i) {
    if (IsStrokeEnd(ink[i])) continue;
    left = std::min(left, Signed(ink[i].x));
    top = std::min(top, Signed(ink[i].y));
  }
  if (left == 0 && top == 0) return {};
  const CbInset inset = {kOrigin - left, kOrigin - top};
  for (int i = 0; i < n; ++i) {
    if (!IsStrokeEnd(ink[i])) ink[i] = toPoint(Signed(ink[i].x) + inset.x, Signed(ink[i].y) + inset.y);
  }
  return inset;
}

void MoveContoursBack(CbInset inset, uint16_t* list, uint32_t* bytes) {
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
