#include "beautify/engine/joints/join.h"

#include <algorithm>

#include "beautify/engine/geometry/curve_fit.h"
#include "beautify/engine/geometry/curve_parts.h"
#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/memory.h"

using namespace cb;

namespace {

constexpr float kThird = 0.33333334f;

Vector2f Direction(CbPoint from, CbPoint to) { return normalized2f(Sub2us(to, from)); }

float Distance(CbPoint a, CbPoint b) { return static_cast<float>(distance(a, b)); }

CbPoint Along(CbPoint p, float length, float dx, float dy) { return toPoint(p.x + length * dx, p.y + length * dy); }

// A joint's way along one side: arms of half its length, along the tangents of the sides it connects.
struct SideEnd {
  CbPoint end, inner;

  Vector<double> outward() const { return between(inner, end); }
  Vector<double> tangent() const {
    const Vector<double> v = outward();
    return v / std::max(static_cast<float>(length(v)), 0.0001f);
  }
};

CbBezier BridgeEnds(SideEnd from, SideEnd to) {
  const double reach = 0.5 * distance(from.end, to.end);
  return {{from.end, move(from.end, from.tangent() * reach), move(to.end, to.tangent() * reach), to.end}};
}

// The fraction of a side that a cut at a sharp corner takes: a fixed length, less for a small piece on a dense screen.
double SharpCornerCut(const CbSegment& segment) {
  const int trim = (CbStrokeDensity(segment.points, segment.pointCount, CbeGetPixelDensity()) + 5) / 5;
  return std::min(trim / segment.chordLen, 1.0);
}

// How far beyond each end the tangents of two ends meet, in lengths of their arms. Negative: behind the end, so that it
// overlaps the other segment. Parallel tangents leave the values as they are.
void MeetingPoint(SideEnd a, SideEnd b, double at[2]) {
  const Vector<double> u = a.outward(), v = b.outward(), gap = between(a.end, b.end);
  const double M[4] = {u.x, -v.x, u.y, -v.y}, rhs[2] = {gap.x, gap.y};
  Cramer(M, rhs, at);
}

}  // namespace

int16_t CalJointContour_new(CbBezier* outlineA, CbBezier* outlineB, int countA, int countB, const CbSegment* segA,
                            const CbSegment* segB, CbBezier joint[2], double widthThird) {
  if (IsSharpCornerBetweenStrokeSegment(segA, segB)) {
    return CalJointContour(outlineA, outlineB, countA, countB, segA, segB, joint, widthThird);
  }
  CbBezier &upperA = outlineA[CbUpperSideIndex(*segA)], &lowerA = outlineA[countA - 1];
  CbBezier &upperB = outlineB[CbUpperSideIndex(*segB)], &lowerB = outlineB[countB - 1];

  float ratioA, ratioB;
  CbBezier reference = {};  // without pool memory the joints are plain
  CalJointRegionRatioFromStrokes(&ratioA, &ratioB, &reference, segA->ctrl, segB->ctrl);

  // The lower sides run backwards.
  SplitCubieBezierCurve(ratioA, &upperA, 1);
  SplitCubieBezierCurve(ratioB, &upperB, 2);
  SplitCubieBezierCurve(1 - ratioA, &lowerA, 2);
  SplitCubieBezierCurve(1 - ratioB, &lowerB, 1);

  const Vector2f d0 = Direction(upperA[2], upperA[3]), d1 = Direction(upperB[1], upperB[0]);
  DeformCubicBezier(&joint[0], reference, upperA[3], upperB[0], d0.x, d0.y, d1.x, d1.y);
  const Vector2f e0 = Direction(lowerA[1], lowerA[0]), e1 = Direction(lowerB[2], lowerB[3]);
  DeformCubicBezier(&joint[1], reference, lowerA[0], lowerB[3], e0.x, e0.y, e1.x, e1.y);
  reverseCubicBezier(&joint[1]);
  RemoveXShapeBezier(&joint[0]);
  RemoveXShapeBezier(&joint[1]);
  return 0;
}

int16_t CalJointContour(CbBezier* outlineA, CbBezier* outlineB, int countA, int countB, const CbSegment* segA,
                        const CbSegment* segB, CbBezier joint[2], double widthThird) {
  CbBezier &upperA = outlineA[CbUpperSideIndex(*segA)], &lowerA = outlineA[countA - 1];
  CbBezier &upperB = outlineB[CbUpperSideIndex(*segB)], &lowerB = outlineB[countB - 1];

  const double cutA = SharpCornerCut(*segA), cutB = SharpCornerCut(*segB);
  const Vector<double> a = between(segA->ctrl[0], segA->ctrl[3]), b = between(segB->ctrl[0], segB->ctrl[3]);
  const bool verySharp = (a.x * b.x + a.y * b.y) / length(a) / length(b) < -0.8660254;  // more than 150 degrees

  double beyond[2] = {0, 0};
  MeetingPoint({lowerA[0], lowerA[1]}, {lowerB[3], lowerB[2]}, beyond);
  if (verySharp || beyond[0] < 0) DivideBezier(cutA, &lowerA, 0);
  if (verySharp || beyond[1] < 0) DivideBezier(1 - cutB, &lowerB, 1);
  joint[1] = BridgeEnds({lowerB[3], lowerB[2]}, {lowerA[0], lowerA[1]});

  // Where the upper tangents are parallel, the lower side decides for both.
  MeetingPoint({upperA[3], upperA[2]}, {upperB[0], upperB[1]}, beyond);
  if (verySharp || beyond[0] < 0) DivideBezier(1 - cutA, &upperA, 1);
  if (verySharp || beyond[1] < 0) DivideBezier(cutB, &upperB, 0);
  joint[0] = distance(upperA[3], upperB[0]) < widthThird ? straight(upperA[3], upperB[0])
                                                         : BridgeEnds({upperA[3], upperA[2]}, {upperB[0], upperB[1]});
  return 0;
}

int IsSharpCornerBetweenStrokeSegment(const CbSegment* segA, const CbSegment* segB) {
  return Dot2f(Direction(segA->ctrl[3], segA->ctrl[0]), Direction(segB->ctrl[0], segB->ctrl[3])) > 0.5f;
}

void CalJointRegionRatio(float* ratioA, float* ratioB, const CbBezier& centreA, const CbBezier& centreB) {
  constexpr float kReach = 40;  // on either side of the joint; half of a segment that is shorter than twice that
  const float lengthA = calBezierLength(centreA), lengthB = calBezierLength(centreB);
  *ratioA = lengthA > 2 * kReach ? 1 - kReach / lengthA : 0.5f;
  *ratioB = lengthB > 2 * kReach ? kReach / lengthB : 0.5f;
}

int CalJointRegionRatioFromStrokes(float* ratioA, float* ratioB, CbBezier* reference, const CbBezier& centreA,
                                   const CbBezier& centreB) {
  CalJointRegionRatio(ratioA, ratioB, centreA, centreB);
  CbBezier tail, head;
  SplitCubieBezierCurve2(&tail, *ratioA, centreA, 2);
  SplitCubieBezierCurve2(&head, *ratioB, centreB, 1);
  // A sample about every 4 units.
  const int steps[2] = {std::max(static_cast<int>(calBezierLength(tail)) / 4, 1),
                        std::max(static_cast<int>(calBezierLength(head)) / 4, 1)};
  const int n = steps[0] + steps[1] + 1;
  PoolArray<CbPoint> samples(static_cast<size_t>(n));
  if (!samples) return 1;
  CbPoint* next = samples.data();
  for (int part = 0; part < 2; ++part) {
    const CbFloatBezier curve = ToFloat(part == 0 ? tail : head);
    for (int i = 0; i < steps[part]; ++i) {
      const Vector2f p = PointOnBezier(curve, static_cast<float>(i) / static_cast<float>(steps[part]));
      *next++ = toPoint(p.x, p.y);
    }
  }
  *next = head[3];
  return FitBesierCurve(samples.data(), n, reference);
}

void DeformCubicBezier(CbBezier* out, const CbBezier& reference, CbPoint start, CbPoint end, float d0x, float d0y,
                       float d1x, float d1y) {
  CbBezier& p = *out;
  p = straight(start, end);
  const Vector2f chord = Sub2us(reference[3], reference[0]), to = Sub2us(end, start);
  const float chordLength = Distance(reference[0], reference[3]);
  // A reference without a chord gives no shape: the arms become a third of the joint.
  if (chordLength > 0) {
    const float inverse = 1 / chordLength, k = inverse * inverse;
    for (int i = 1; i <= 2; ++i) {
      const Vector2f v = Sub2us(reference[i], reference[0]);
      const float along = Dot2f(v, chord) * k, across = (chord.x * v.y - chord.y * v.x) * k;
      p[i] = toPoint(along * to.x - across * to.y + start.x, along * to.y + across * to.x + start.y);
    }
  }

  // Where the pen went back on its way, the reference is a hairpin with hardly a chord. Scaled to the joint its arms
  // would shoot out, so they stay within its own length.
  const float referenceLength = calBezierLength(reference);
  const bool hairpin = chordLength > 0 && chordLength < referenceLength / 3;
  const auto arm = [&](int inner, int corner) {
    const float length = p[inner] == p[corner] ? calBezierLength(p) * kThird : Distance(p[inner], p[corner]);
    return hairpin ? std::min(length, referenceLength) : length;
  };
  p[1] = Along(start, arm(1, 0), d0x, d0y);
  p[2] = Along(end, arm(2, 3), d1x, d1y);
}

void RemoveXShapeBezier(CbBezier* bezier) {
  CbBezier& p = *bezier;
  const CbLine startArm = {p[0], p[1]}, endArm = {p[2], p[3]};
  float s, u;
  if (IsLineOverlapping(startArm, endArm) || CalIntersetionPointOfLine(&s, &u, startArm, endArm)) return;
  const Vector2f arm = Sub2us(p[1], p[0]);
  p[1] = p[2] = Along(p[0], s, arm.x, arm.y);
}
