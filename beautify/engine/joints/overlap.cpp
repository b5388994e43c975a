/*
 * Cuts away the stretch that two consecutive curves share. The control points of both are
 * projected on the line from the first curve's start to the second's end; when one falls behind
 * that start, the crossing of the chords decides instead. Either way the result is two ratios: the
 * first curve keeps what lies before `end`, the second what lies after `begin`, and both are
 * changed in place.
 */
#include "beautify/engine/joints/overlap.h"

#include <algorithm>

#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/strokes.h"

namespace {

CbLine Chord(const CbBezier& b) { return {b[0], b[3]}; }

// The share of the control polygon that lies before the place where the projections between points i and i + 1 reach
// `value`.
float PolygonShare(const CbBezier& curve, const float* projections, int i, float value) {
  float legs[3];
  calBezierLineLength(legs, curve);
  float before = 0;
  for (int leg = 0; leg < i; ++leg) before += legs[leg];
  // The two projections must differ. RetrieveOverlappingRegion picks a leg with one end strictly
  // beyond the value, so they do. Projections 0.2 and 0.6 with value 0.5 give 0.75 of the leg.
  const float part = (value - projections[i]) / (projections[i + 1] - projections[i]);
  return (before + part * legs[i]) / calBezierLength(curve);
}

}  // namespace

void ProjectPointToLine(float x0, float y0, float x1, float y1, float inverseLength, CbPoint p, float* out) {
  *out = ((p.x - x0) * (x1 - x0) + (p.y - y0) * (y1 - y0)) * inverseLength * inverseLength;
}

// A crossing at s = 0.9, w = 0.2 gives end 0.7 and begin 0.3. With s = 0.2, w = 0.6 the difference
// is negative, so the cuts fall halfway between the crossing and the far ends: 0.1 and 0.8.
int CalLineOverlappingRegion(float* end, float* begin, const CbLine& first, const CbLine& second) {
  float s, w;
  if (CalIntersetionPointOfLine(&s, &w, first, second)) return 1;
  *end = s - w < 0 ? s / 2 : s - w;
  *begin = 1 - s + w > 1 ? w + (1 - w) / 2 : 1 - s + w;
  return 0;
}

int RemoveOverlappingPartOfBeziers_StraightenBezier(CbBezier* first, CbBezier* second) {
  float end, begin;
  if (IsBezierOverlapping(*first, *second)) return 1;
  if (CalLineOverlappingRegion(&end, &begin, Chord(*first), Chord(*second))) return 1;
  SplitCubieBezierCurve(end, first, 1);
  SplitCubieBezierCurve(begin, second, 2);
  return 0;
}

int RemoveOverlappingPartOfBeziers(CbBezier* first, CbBezier* second) {
  const CbPoint from = (*first)[0], to = (*second)[3];
  // The floor of 1 avoids a division by zero when both ends coincide.
  const float inverseLength = 1 / std::max(static_cast<float>(cb::distance(from, to)), 1.0f);
  float projections[8];
  for (int i = 0; i < 8; ++i) {
    const CbPoint p = i < 4 ? (*first)[i] : (*second)[i - 4];
    ProjectPointToLine(from.x, from.y, to.x, to.y, inverseLength, p, &projections[i]);
    // Nothing has been cut yet, so the other method gets both curves whole.
    if (projections[i] < 0) return RemoveOverlappingPartOfBeziers_StraightenBezier(first, second);
  }
  float end, begin;
  RetrieveOverlappingRegion(projections, &end, &begin, *first, *second);
  SplitCubieBezierCurve(end, first, 1);
  SplitCubieBezierCurve(begin, second, 2);
  return 0;
}

// Each curve is cut where the other one starts or ends, which leaves a gap. With p = 0, 0.3, 0.5,
// 0.7 and q = 0.6, 0.8, 0.9, 1, the first is cut halfway along its last leg, the second halfway
// along its first.
void RetrieveOverlappingRegion(const float projections[8], float* end, float* begin, const CbBezier& first,
                               const CbBezier& second) {
  const float *p = projections, *q = projections + 4;
  int past = 0;
  while (past < 4 && p[past] <= q[0]) ++past;
  *end = past == 4 ? 1 : past == 0 ? 0 : PolygonShare(first, p, past - 1, q[0]);
  int before = 3;
  while (before >= 0 && q[before] >= p[3]) --before;
  *begin = before < 0 ? 0 : before == 3 ? 1 : PolygonShare(second, q, before, p[3]);
}

int IsBezierOverlapping(const CbBezier& first, const CbBezier& second) {
  return IsLineOverlapping(Chord(first), Chord(second));
}

void JointTwoBeziers(CbBezier* out, const CbBezier& first, const CbBezier& second) {
  *out = cb::straight(first[3], second[0]);
}

int CalIntersetionPointOfBezier(float* s, float* w, const CbBezier& first, const CbBezier& second) {
  // Without a crossing the answer is the first curve's end and the second's start.
  if (CalIntersetionPointOfLine(s, w, Chord(first), Chord(second))) {
    *s = 1;
    *w = 0;
  }
  return 0;
}

// `out` needs room for the copied points and one mark more for each stroke.
int TruncateStroke(const CbPoint* points, int n, int, CbPoint* out, uint16_t* count) {
  *count = 0;
  for (CbStroke s = NextStroke(points, n, 0); s; s = NextStroke(points, n, s.next)) {
    out = std::copy_n(points + s.first, s.count, out);
    *out++ = kCbStrokeEnd;
    *count = static_cast<uint16_t>(*count + s.count);
  }
  return 0;
}
