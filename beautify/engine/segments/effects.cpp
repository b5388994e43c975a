/*
 * Reshapes strokes that are stored as runs of Bezier segments: shortens, slants, straightens,
 * rounds and links them, and smooths gentle turns. The effects walk the array stroke by stroke,
 * with `location` telling where a run ends, so these marks must be right before an effect starts.
 * Linking inserts segments, which shifts those behind and raises the count, and then marks the
 * joined run anew. The smoothing passes build their result in pool memory and copy it back at the
 * end.
 */
#include "beautify/engine/segments/effects.h"

#include <algorithm>
#include <cmath>

#include "beautify/engine/contours/list.h"
#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/geometry/curve_parts.h"
#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/points/shorten_slant.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"
#include "beautify/engine/segments/classify.h"
#include "beautify/engine/segments/segment.h"

using namespace cb;

namespace {

enum Part : int { kFront = 1, kBack = 2 };

bool EndsStroke(const CbSegment& s) { return s.location == kCbLast || s.location == kCbWhole; }

// The share of a curve to cut off at an end of the stroke with these raw points.
float ShortenShare(const CbPoint* points, int count, uint16_t degree) {
  // Degree 4 with a factor of 1 gives 0.1. The cap of a third leaves at least the middle third
  // when both ends of one curve are cut.
  const float factor = CalQBShortenFactor(points, count, CbeGetPixelDensity());
  return std::min(static_cast<float>(degree) / 10 * 0.25f * factor, 0.33333334f);
}

void Keep(CbSegment* segment, float t, Part part) { SplitCubieBezierCurve(t, &segment->ctrl, part); }

void ShortenStroke(CbSegment* stroke, int m, uint16_t degree) {
  // The raw points of the pieces are read as one run from the first piece's pointer, so they must
  // lie one after another in memory.
  const float share = ShortenShare(stroke->points, GetStrokePointNum(stroke, m), degree);
  Keep(&stroke[0], share, kBack);
  Keep(&stroke[m - 1], 1 - share, kFront);
}

void ShortenFreeStroke(CbSegment* segment, uint16_t degree) {
  const float share = ShortenShare(segment->points, segment->pointCount, degree);
  Keep(segment, share, kBack);
  // The second cut is measured on what the first one left. With a share of 0.2, 0.8 is left, and
  // 0.2 / 0.8 = 0.25 of that goes, so 0.6 of the original remains.
  Keep(segment, 1 - share / (1 - share), kFront);
}

void SlantToRightOfStroke(CbSegment* stroke, int m, int slant) {
  constexpr float kNarrow = 0.98f, kToMean = 0.019999980926513672f, kRise = 0.15f;
  float mean = 0;
  for (int i = 0; i < m; ++i) {
    for (const CbPoint& p : stroke[i].ctrl.p) mean += p.x;
  }
  // One mean for the whole stroke moves equal joint points alike, so the pieces stay connected.
  mean /= static_cast<float>(4 * m);
  for (int i = 0; i < m; ++i) {
    for (CbPoint& p : stroke[i].ctrl.p) {
      const float x = kNarrow * p.x + kToMean * mean;
      // Since y grows downwards, slant 1 lifts what is right of the mean: with mean 100, a point
      // at x 200 goes to 198 and up by 0.15 * 98 = 14.7.
      p = toPoint(x, p.y + kRise * (slant == 1 ? mean - x : x - mean));
    }
  }
}

// What two neighbours become where the way turns by less than 15 degrees.
struct Blend {
  CbBezier before, between, after;
};

bool BlendGentleTurn(const CbBezier& a, const CbBezier& b, Blend* blend) {
  constexpr double kGentle = 0.2607521975040436;
  const double turn = CalculateRotateAngle(a[0], a[3], b[3]);
  // Written as a negation so that an angle that is not a number, from coinciding points, also
  // means no blend.
  if (!(-kGentle < turn && turn <= kGentle)) return false;
  // The angle is that of a sine: a way that turns right back has a small one, too.
  const Vector<double> before = between(a[0], a[3]), after = between(a[3], b[3]);
  if (before.x * after.x + before.y * after.y < 0) return false;
  CbBezier end, start;
  // The number is the share cut off, so `end` is the last fifth of a and `start` the first fifth
  // of b. The new curve takes two points from each and so meets both neighbours in their own
  // directions.
  ShortenBezierCurveAtBack(a, &blend->before, 0.2);
  ShortenBezierCurveAtFront(a, &end, 0.8);
  ShortenBezierCurveAtBack(b, &start, 0.8);
  ShortenBezierCurveAtFront(b, &blend->after, 0.2);
  blend->between = {{end[0], end[1], start[2], start[3]}};
  return true;
}

CbPoint ToPoint(Vector2f v) { return toPoint(v.x, v.y); }

// The direction from one point to another; to the right between equal points.
Vector2f Direction(CbPoint from, CbPoint to) {
  Vector2f way = Sub2us(to, from);
  NormalizeVector2f(&way);
  return way;
}

}  // namespace

int GetSgmtNumOfAStroke(const CbSegment* stroke, int n) {
  if (EndsStroke(*stroke)) return 1;
  int m = 1;
  while (m < n && stroke[m].location != kCbLast) ++m;
  // A run without a last segment ends with the array. First, middle, last gives m = 2 at the last
  // one and a result of 3.
  return std::min(m + 1, n);
}

int GetStrokePointNum(const CbSegment* stroke, int m) {
  // One point less for each joint: three pieces of 10, 8 and 6 points have 22.
  int points = 1 - m;
  for (int i = 0; i < (EndsStroke(*stroke) ? 1 : m); ++i) points += stroke[i].pointCount;
  return points;
}

float CalStrokeLengthFromStrokeSgmts(const CbSegment* stroke, int n) {
  float length = 0;
  const int m = GetSgmtNumOfAStroke(stroke, n);
  for (int i = 0; i < m; ++i) length += calBezierLength(stroke[i].ctrl);
  return length;
}

int QingBiFeatureOnBezierCurves(CbSegment* segments, int n, uint16_t degree) {
  if (degree == 0) return 0;
  degree = std::min<uint16_t>(degree, 10);
  for (int i = 0; i < n;) {
    const int m = GetSgmtNumOfAStroke(&segments[i], n - i);
    if (segments[i].location != kCbWhole) {
      ShortenStroke(&segments[i], m, degree);
    } else if (segments[i].pointCount > 3) {
      // A whole segment with three raw points or fewer keeps its length.
      ShortenFreeStroke(&segments[i], degree);
    }
    i += m;
  }
  return 0;
}

int SlantToRightFeatureOnBezierCurves(CbSegment* segments, int n, int slant) {
  if (slant != 1 && slant != 2) return 0;
  for (int i = 0; i < n;) {
    const int m = GetSgmtNumOfAStroke(&segments[i], n - i);
    SlantToRightOfStroke(&segments[i], m, slant);
    i += m;
  }
  return 0;
}

int CSFeatureOnBezierCurves(CbSegment* segments, int* n, int caoShu, int biMai, uint16_t lianMian, float step,
                            CbPoint* points, uint16_t* pointCount) {
  // The order matters: links take their directions from the inner points and ends that the first
  // two effects have already moved.
  for (int i = 0; i < *n; ++i) PerformCaoShuEffect(&segments[i], 0, caoShu);
  for (int i = 0; i < *n;) {
    const int m = GetSgmtNumOfAStroke(&segments[i], *n - i);
    PerformBiMaiEffect(&segments[i], m, biMai);
    i += m;
  }
  for (int i = 0; i < *n;) {
    int m = GetSgmtNumOfAStroke(&segments[i], *n - i);
    const int next = i + m;
    CbSegment* link;
    if (next < *n && PerformLianMianEffect(&link, segments, next - 1, next, n, lianMian) == 0) {
      InterpolatePointsOfSegment(link, step, points, pointCount);
      // The run now holds this stroke, the link and the next stroke: 2 + 1 + 3 = 6 segments.
      // Skipping all of it means that the second stroke is not linked onwards.
      m += 1 + GetSgmtNumOfAStroke(&segments[next + 1], *n - next - 1);
      SetStrokeSgmtLocationFlag(&segments[i], m);
    }
    i += m;
  }
  return 0;
}

void PerformCaoShuEffect(CbSegment* segment, int, int degree) {
  FlattenCubicBezierCurve(&segment->ctrl, static_cast<float>(degree) * 0.16666667f);
}

void FlattenCubicBezierCurve(CbBezier* ctrl, float f) {
  // Both inner points go to their foot on the chord's line, by the share f: above a level chord, a
  // point 40 off ends 20 off for f = 0.5. With equal ends that line is horizontal.
  const Vector2f along = Direction((*ctrl)[0], (*ctrl)[3]);
  const auto flatten = [&](CbPoint* inner, CbPoint end) {
    const Vector2f p = ToFloat(*inner), from = ToFloat(end);
    *inner = ToPoint(p + (from + along * Dot2f(p - from, along) - p) * f);
  };
  flatten(&(*ctrl)[1], (*ctrl)[0]);
  flatten(&(*ctrl)[2], (*ctrl)[3]);
}

void PerformBiMaiEffect(CbSegment* stroke, int n, int degree) {
  PoolArray<CbPoint> joints(static_cast<size_t>(n));
  // Degree 8 gives f = 1. Without pool memory the stroke stays as it is.
  if (joints) FlattenStroke(stroke, n, static_cast<float>(degree) * 0.125f, joints.data());
}

void FlattenStroke(CbSegment* stroke, int n, float f, CbPoint* scratch) {
  // Where an end with this inner point beside it goes, on the way to the segment's other end.
  const auto pulled = [f](CbPoint end, CbPoint inner, CbPoint other) {
    const Vector2f along = Direction(end, other);
    // The end moves by the part of its inner leg that runs along the chord, times f: for a chord
    // to the right and an inner point at (30, 40) from the end, that is 30 for f = 1.
    return ToFloat(end) + along * f * Dot2f(Sub2us(inner, end), along);
  };
  for (int k = 1; k < n; ++k) {
    const CbBezier &a = stroke[k - 1].ctrl, &b = stroke[k].ctrl;
    const Vector2f middle = (ToFloat(a[3]) + ToFloat(b[0])) * 0.5f;
    // The mean of the old joint and both pulled ends. A corner at (100, 0) with pulled ends at
    // (70, 0) and (100, 30) goes to (90, 10).
    scratch[k] = ToPoint((middle + pulled(a[3], a[2], a[0]) + pulled(b[0], b[1], b[3])) * 0.33333334f);
  }
  // Written after the first loop is through, because each new joint is computed from the old
  // joints at the far ends of its two pieces.
  for (int k = 1; k < n; ++k) stroke[k - 1].ctrl[3] = stroke[k].ctrl[0] = scratch[k];
}

int PerformLianMianEffect(CbSegment** newSegment, CbSegment* segments, int a, int b, int* n, uint16_t degree) {
  CbSegment link = {};
  // Checking the room here ensures that the insertion below cannot refuse, and that a stroke
  // number is used up only for a link that is made.
  if (*n >= kCbSegmentRoom || CreateLianMianBezier(&link, segments[a], segments[b], degree) != 0) return 1;
  std::fill_n(link.widthPct, 4, uint8_t{100});
  link.chordLen = CalChordLength(link.ctrl.p, 4);
  link.segId = static_cast<uint16_t>(g_firstStrokeIdUnused++ & ~kCbCutKind);
  link.location = kCbMiddle;
  // Needs the finished control points, and comes before the insertion, which stores a copy of the
  // link.
  ClassifyStroke(&link);
  InsertStrokeSegmentFromListBefore(link, segments, b, n);
  *newSegment = &segments[b];
  return 0;
}

int CreateLianMianBezier(CbSegment* newSegment, const CbSegment& a, const CbSegment& b, uint16_t degree) {
  // For whole degrees this means 10 and up: 9.4 is not enough, 10.4 is.
  if (!(static_cast<float>(degree) + 0.4f > 10)) return 1;
  SmoothConnectTwoBeziers(&newSegment->ctrl, a, b);
  return 0;
}

void SmoothConnectTwoBeziers(CbBezier* out, const CbSegment& a, const CbSegment& b) {
  const CbPoint end = a.ctrl[3], start = b.ctrl[0];
  const float third = static_cast<float>(distance(end, start)) * 0.33333334f;
  // `enter` points backwards out of b, so its inner point lies before the start. From (100, 100)
  // going right to (190, 100) going down, the handles are 30 long and the inner points (130, 100)
  // and (190, 70).
  const Vector2f leave = Direction(a.ctrl[2], end), enter = Direction(b.ctrl[1], start);
  *out = {{end, ToPoint(ToFloat(end) + leave * third), ToPoint(ToFloat(start) + enter * third), start}};
}

void InterpolatePointsOfSegment(CbSegment* segment, float step, CbPoint* points, uint16_t* pointCount) {
  const int first = *pointCount;
  // Both ends and the mark must fit; without a sound step they are all.
  const int room = kCbMaxPoints - first - 2;
  segment->points = nullptr;
  segment->pointCount = 0;
  if (room < 1) return;
  // A chord of 50 at step 8 gives 7.25, so 7 steps and 8 points.
  const int steps = step > 0 ? Saturate<int>(static_cast<float>(segment->chordLen) / step + 1) : 1;
  const int k = std::clamp(steps, 1, room);

  const CbFloatBezier curve = ToFloat(segment->ctrl);
  const float share = 1 / static_cast<float>(k);
  CbPoint* next = points + first;
  *next++ = segment->ctrl[0];
  // The ends are copied instead of computed, so they equal the neighbours' ends exactly.
  for (int i = 1; i < k; ++i) *next++ = ToPoint(PointOnBezier(curve, static_cast<float>(i) * share));
  *next++ = segment->ctrl[3];
  *next = kCbStrokeEnd;
  // The segment refers into the caller's list, which must stay in place as long as the segment is
  // used. Its count leaves out the mark, the list's count includes it.
  segment->points = points + first;
  segment->pointCount = static_cast<uint16_t>(k + 1);
  *pointCount = static_cast<uint16_t>(first + k + 2);
}

void InsertStrokeSegmentFromListBefore(CbSegment segment, CbSegment* list, int index, int* n) {
  if (index < 0 || index > *n || *n >= kCbSegmentRoom) return;
  // Copying from the back keeps the overlapping ranges intact. An index equal to the count
  // appends.
  std::copy_backward(list + index, list + *n, list + *n + 1);
  list[index] = segment;
  ++*n;
}

void ReMoveStrokeSegmentFromListByIdx(CbSegment* list, int index, int* n) {
  if (index < 0 || index >= *n) return;
  std::copy(list + index + 1, list + *n, list + index);
  --*n;
}

void SetStrokeSgmtLocationFlag(CbSegment* segments, int n) {
  for (int i = 0; i < n; ++i) {
    // Joints count only if the points are exactly equal; a gap of one pixel starts a new stroke. A
    // to B, B to C, then a separate D become first, last and whole.
    const bool continues = i > 0 && segments[i - 1].ctrl[3] == segments[i].ctrl[0];
    const bool goesOn = i < n - 1 && segments[i].ctrl[3] == segments[i + 1].ctrl[0];
    if (continues) {
      segments[i].location = goesOn ? kCbMiddle : kCbLast;
    } else {
      segments[i].location = goesOn ? kCbFirst : kCbWhole;
    }
  }
}

void RemoveRedundantSegment(CbSegment* segments, int* n) {
  if (*n < 2 || !(segments[*n - 1].chordLen < 0.15f * segments[*n - 2].chordLen)) return;
  --*n;
  segments[*n - 1].location = *n == 1 ? kCbWhole : kCbLast;
}

double CalculateRotateAngle(CbPoint p0, CbPoint p1, CbPoint p2) {
  const Vector<double> a = between(p0, p1), b = between(p1, p2);
  double u[3] = {a.x, a.y, 0}, v[3] = {b.x, b.y, 0};
  NormalizeVector(u);
  NormalizeVector(v);
  // Positive is a turn from right to down. The range ends at a quarter turn either way, so a turn
  // of 170 degrees reads as 10.
  return std::asin((u[0] * v[1] - u[1] * v[0]) / (u[0] * u[0] + u[1] * u[1]));
}

int CalcDistToStrokeEnd(const CbPoint* point) {
  int words = 0;
  // There is no limit on the search, so a mark must follow the point.
  for (; !IsMark(*point); ++point) words += 2;
  return words;
}

int ConnectStrokeSegments(CbSegment* segments, int* n) {
  PoolArray<CbSegment> out(kCbSegmentRoom);
  if (!out) return kCbPointsFull;
  int count = 0;
  for (int i = 0; i < *n; ++i) {
    CbSegment segment = segments[i];
    // Segments with a location outside this range are dropped from the result.
    if (segment.location < kCbFirst || segment.location > kCbWhole) continue;
    const bool continues = segment.location == kCbMiddle || segment.location == kCbLast;
    Blend blend;
    // The neighbour is taken from the output, where an earlier blend may have cut its front
    // already, so a middle piece can lose a fifth at either end in turn.
    const bool blends = continues && count > 0 && BlendGentleTurn(out[count - 1].ctrl, segment.ctrl, &blend);
    if (count + (blends ? 2 : 1) > kCbSegmentRoom) return kCbSegmentsFull;
    if (blends) {
      out[count - 1].ctrl = blend.before;
      // The new piece is of the kind of the one it leads to.
      CbSegment between = segment;
      between.ctrl = blend.between;
      between.chordLen = CalChordLength(blend.between.p, 4);
      between.location = kCbMiddle;
      out[count++] = between;
      segment.ctrl = blend.after;
    }
    out[count++] = segment;
  }
  std::copy_n(out.data(), count, segments);
  *n = count;
  return 0;
}

int ConnectStrokeContours(uint16_t* list, uint32_t* bytes) {
  constexpr uint32_t kRoom = 0x20004;
  PoolArray<uint16_t> out(kRoom / 2);
  if (!out) return kCbNull;
  const CbPoint* p = reinterpret_cast<const CbPoint*>(list);
  const CbPoint* end = p + *bytes / sizeof(CbPoint);
  uint32_t written = 0;
  CbBezier pending;
  bool isPending = false;
  // The latest curve is held back, because the next one may still shorten its end.
  const auto flush = [&] {
    if (isPending) AddBezier(out.data(), &written, pending);
    isPending = false;
  };
  while (p < end) {
    // An item adds two curves at most and leaves one pending; a mark follows.
    if (written + 3 * kCbBezierBytes + kCbMarkBytes > kRoom) return kCbNull;
    if (IsStrokeEnd(*p)) {
      // Writing the held curve before the mark keeps curves of different strokes from being
      // blended.
      flush();
      Add0xFFFF0000(out.data(), &written);
      ++p;
      continue;
    }
    if (IsMark(*p) || end - p < 4) break;
    CbBezier next = {{p[0], p[1], p[2], p[3]}};
    p += 4;
    Blend blend;
    if (isPending && BlendGentleTurn(pending, next, &blend)) {
      // Two curves become three. The shortened one and the new one are written here, the third is
      // held, and the flush below then finds nothing to do.
      pending = blend.before;
      flush();
      AddBezier(out.data(), &written, blend.between);
      next = blend.after;
    }
    flush();
    pending = next;
    isPending = true;
  }
  flush();
  if (p < end && IsMark(*p)) Add0xFFFFFFFF(out.data(), &written);
  // Blends make the list longer than it was, so the caller's buffer needs room for the growth, up
  // to kRoom bytes.
  std::copy_n(out.data(), written / 2, list);
  *bytes = written;
  return 0;
}
