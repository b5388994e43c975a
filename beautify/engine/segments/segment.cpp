#include "beautify/engine/segments/segment.h"

#include <algorithm>
#include <iterator>

#include "beautify/engine/geometry/least_squares.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"
#include "beautify/engine/segments/classify.h"

using namespace cb;

uint32_t g_firstStrokeIdUnused;

namespace {

// Points on either side of a corner that its turn is measured over. They all belong to the stroke.
constexpr int kArm = 4;
// Of corners this close, only the sharpest cuts.
constexpr int kRivals = 2;

// How `FitAndSplitSegment` ends.
enum Fit : int { kFitted = 0, kNoMemory = -1, kNoRoom = -2 };

double Dot(Vector<double> a, Vector<double> b) { return a.x * b.x + a.y * b.y; }

// The places where segments end: a stroke's first point, its corners, its last point.
class Joints {
 public:
  // A stroke of one point has two entries, every other point of a list at most one, marks none.
  explicit Joints(int pointCount) : at_(pointCount + 1), turn_(pointCount + 1) {}
  explicit operator bool() const { return at_ && turn_; }

  void add(int point, double turn) {
    at_[count_] = point;
    turn_[count_++] = turn;
  }
  int count() const { return count_; }
  int at(int i) const { return at_[i]; }
  double turn(int i) const { return turn_[i]; }
  bool isCorner(int i) const { return turn_[i] >= kLeastCosine; }
  bool isFirst(int i) const { return turn_[i] == kFirst || turn_[i] == kFirstOfRing; }

  // Whether a sharper corner lies beside corner i. One that had to give way itself still counts.
  bool hasSharperNeighbour(int i) const {
    const auto rival = [&](int j) {
      return j >= 0 && j < count_ && isCorner(j) && std::abs(at_[j] - at_[i]) <= kRivals && turn_[j] < turn_[i];
    };
    for (int d = 1; d <= kRivals; ++d) {
      if (rival(i - d) || rival(i + d)) return true;
    }
    return false;
  }

  static constexpr double kFirst = -2, kLast = -3, kFirstOfRing = -4;

 private:
  static constexpr double kLeastCosine = -1.5;  // a cosine may come out a little below -1

  PoolArray<int32_t> at_;
  PoolArray<double> turn_;
  int count_ = 0;
};

// Adds point i of a stroke when the way turns there by more than 30 degrees.
void AddCorner(const CbPoint* points, int i, Joints* joints) {
  constexpr double kTurned = 0.866;
  const Vector<double> out = between(points[i], points[i + 1]), in = between(points[i - 1], points[i]);
  if (out.x * in.y - in.x * out.y == 0 && Dot(out, in) > 0) return;
  const Vector<double> ahead = between(points[i], points[i + kArm]), behind = between(points[i - kArm], points[i]);
  const double cosine = Dot(ahead, behind) / std::sqrt(Dot(ahead, ahead) * Dot(behind, behind));
  // Without a length on either side there is no cosine, and no corner.
  if (cosine < kTurned) joints->add(i, cosine);
}

double PenPixels(double penWidth) { return 0.02 * penWidth * CbeGetPixelDensity(); }

// Whether a stroke ends about where it began, around a hole that the pen doesn't fill.
bool IsRing(const CbPoint* stroke, int count, double penWidth) {
  CbPoint min, max;
  CbeCalBoundingBox(stroke, count, &min.x, &min.y, &max.x, &max.y);
  const int side = std::min(max.x - min.x, max.y - min.y);
  return side > PenPixels(penWidth) && side > 3 * distance(stroke[0], stroke[count - 1]);
}

// Whether a piece turns by some 45 degrees or more on its way.
bool IsBent(const CbPoint* p, int n) {
  // So does a finger at rest, which draws a dot. The pen doesn't count: a curve may be shorter than a pen is wide.
  if (IsTap(p, n, 0)) return false;
  const CbPoint middle = p[n / 2], last = p[n - 1];
  return distance(p[0], middle) + distance(middle, last) > 1.02 * distance(p[0], last);
}

void FindJoints(const CbPoint* points, int count, double penWidth, Joints* joints) {
  // The list's last point is the last stroke's mark.
  const int end = std::max(count - 1, std::min(count, 1));
  for (CbStroke s = NextStroke(points, end, 0); s; s = NextStroke(points, end, s.next)) {
    const CbPoint* stroke = points + s.first;
    const int last = s.first + s.count - 1;
    // A finger at rest turns, but draws no corners and no ring.
    const bool isTap = IsTap(stroke, s.count, penWidth);
    joints->add(s.first, !isTap && IsRing(stroke, s.count, penWidth) ? Joints::kFirstOfRing : Joints::kFirst);
    const int lastCorner = isTap ? 0 : last - kArm;
    for (int i = s.first + kArm; i <= lastCorner; ++i) AddCorner(points, i, joints);
    joints->add(last, Joints::kLast);
  }
}

// The location that goes by the segment before: corrected once the stroke's last segment is known.
uint8_t LocationOf(const CbSegment* segments, int k) {
  return k == 0 || segments[k - 1].location == kCbLast || segments[k - 1].location == kCbWhole ? kCbFirst : kCbMiddle;
}

// Makes a dot of a segment that is too short for a shape: fewer than four points, or not much longer than the pen is
// wide.
bool CheckDotSegment(CbSegment* segment, double dotSizeSquared) {
  constexpr double kDotLength = 17;
  const CbPoint* p = segment->points;
  const int n = segment->pointCount;
  if (n < 4) {
    const CbPoint last = p[n - 1];
    segment->ctrl = n == 3 ? CbBezier{{p[0], p[1], p[1], last}} : straight(p[0], last);
    segment->chordLen = distance(p[0], last);
  } else {
    const CbBezier shape = {{p[0], p[n / 4], p[3 * n / 4], p[n - 1]}};
    double size = 0;
    for (int i = 0; i < 3; ++i) {
      const Vector<double> leg = between(shape[i], shape[i + 1]);
      size += Dot(leg, leg);
    }
    if (size > 0 && kDotLength * dotSizeSquared <= size) return false;
    segment->ctrl = shape;
    segment->chordLen = std::sqrt(size);
  }
  segment->strokeType = kCbDian;
  return true;
}

// Fits the segment's curve to its raw points. `t` receives the share of the way at which each point lies. `legs` has
// its distance from the point before, or is null.
void FitSegmentBezier(CbSegment* segment, const double* legs, double* t) {
  const CbPoint* p = segment->points;
  const int n = segment->pointCount;
  double length = 0;
  t[0] = 0;
  for (int i = 1; i < n; ++i) {
    length += legs ? legs[i] : distance(p[i - 1], p[i]);
    t[i] = length;
  }
  for (int i = 1; i < n; ++i) t[i] /= length;
  segment->chordLen = length;
  segment->ctrl = fitInnerPoints(p, n, t, length, [](double t) {
    const double s = 1 - t;
    return CubicWeights<double>{1 - 3 * t + 3 * t * t - t * t * t, 3 * t * s * s, 3 * t * t * s, t * t * t};
  });
}

// What bends over more points than this is cut, and a piece that has more is no dot however wide the pen is: dots are
// straight.
constexpr int kShortest = 20;

// How many points of a piece its curve follows before the error has grown too large; 0 when it follows them all.
int FollowedPoints(const CbSegment& piece, const double* t) {
  const double limit = 8.0 * CbStrokeDensity(piece.points, piece.pointCount, CbeGetPixelDensity());
  double error = 0;
  for (int j = 1; j < piece.pointCount; ++j) {
    double x, y;
    GetXY(piece.ctrl, t[j], &x, &y);
    const double off = length({piece.points[j].x - x, piece.points[j].y - y});
    error += off * (t[j] - t[j - 1]) * (t[j] * piece.chordLen);
    if (error > limit && j > kShortest) return j;
  }
  return 0;
}

// Fits segment *k and classifies it, cuts it where one curve can't follow, and leaves *k behind the last piece.
Fit FitAndSplitSegment(CbSegment* segments, int* k, double dotSize) {
  constexpr int kShortestTail = 10;
  const double dotSizeSquared = dotSize * dotSize;
  CbSegment* piece = &segments[*k];
  if (CheckDotSegment(piece, dotSizeSquared)) {
    piece->location = LocationOf(segments, *k);
    ++*k;
    return kFitted;
  }
  // The parameters of the piece fitted last. A dot is not fitted, so behind one they are those of the piece before.
  PoolArray<double> t(piece->pointCount);
  if (!t) return kNoMemory;
  // What lies behind a cut is fitted anew each time. Its way is measured once, as long as there is room.
  PoolArray<double> legs(piece->pointCount);
  const CbPoint* points = piece->points;
  for (int i = 1; legs && i < piece->pointCount; ++i) legs[i] = distance(points[i - 1], points[i]);
  const auto fit = [&](CbSegment* s) { FitSegmentBezier(s, legs ? &legs[s->points - points] : nullptr, t.data()); };
  fit(piece);
  ClassifyStroke(piece);
  // Latin styles know a dot by its ends, which lie in one point. So do those of a ring.
  if (piece->strokeType == kCbDian) piece->strokeType = kCbArcC;
  piece->location = LocationOf(segments, *k);

  while (const int cut = FollowedPoints(*piece, t.data())) {
    const int tail = piece->pointCount + 1 - cut;
    if (tail < kShortestTail) break;
    if (*k + 1 >= kCbSegmentRoom) return kNoRoom;
    // The first part keeps its type; what follows continues it.
    piece->pointCount = static_cast<uint16_t>(cut);
    fit(piece);
    CbSegment* next = piece + 1;
    next->points = piece->points + cut - 1;
    next->pointCount = static_cast<uint16_t>(tail);
    next->segId = static_cast<uint16_t>(StrokeNumber(*piece) | kCbContinuation);
    next->flags = 0;
    ++*k;
    if (tail <= kShortest && CheckDotSegment(next, dotSizeSquared)) {
      next->location = LocationOf(segments, *k);
    } else {
      fit(next);
      ClassifyStroke(next);
      next->location = kCbMiddle;
    }
    piece = next;
  }
  ++*k;
  return kFitted;
}

// The denser the screen, the more pixels a pen is wide. Of a hook, a joint and a shaped end would leave nothing, so one
// is a dot up to twice the length.
double DotSizeOnScreen(double dotSize, bool isHook) {
  return CbeGetPixelDensity() < kCbDenseScreen ? dotSize : CbDotPixels(isHook ? 1 : 0.5) * dotSize;
}

Fit BuildSegments(const CbPoint* points, const Joints& joints, CbSegment* segments, int* k, double dotSize) {
  uint16_t stroke = 0;
  int first = 0;
  bool isRing = false;
  for (int i = 0; i < joints.count(); ++i) {
    const int point = joints.at(i);
    if (joints.isFirst(i)) {
      ++stroke;
      first = point;
      isRing = joints.turn(i) == Joints::kFirstOfRing;
      continue;
    }
    const bool corner = joints.isCorner(i);
    if (corner && joints.hasSharperNeighbour(i)) continue;
    if (*k >= kCbSegmentRoom) return kNoRoom;
    CbSegment* segment = &segments[*k];
    segment->points = points + first;
    segment->pointCount = static_cast<uint16_t>(point - first + 1);
    segment->segId = static_cast<uint16_t>((stroke & ~kCbCutKind) | (corner ? kCbCutAtCorner : kCbCutAtEnd));
    segment->flags = 0;
    const bool isHook = !corner && LocationOf(segments, *k) == kCbMiddle;
    // Dots are straight: the halves of a ring are none, the sides of a box are.
    const bool isCurve = isRing && IsBent(segment->points, segment->pointCount);
    const double size = isCurve ? 0 : DotSizeOnScreen(dotSize, isHook);
    if (const Fit fit = FitAndSplitSegment(segments, k, size)) return fit;
    first = point;
    if (!corner) {
      // The end of a ring may go up to the left, but is no hook. What continues it takes its type.
      if (isRing && segment->strokeType == kCbGou) segment->strokeType = kCbHu;
      uint8_t* location = &segments[*k - 1].location;
      *location = *location == kCbFirst ? kCbWhole : kCbLast;
    }
  }
  return kFitted;
}

}  // namespace

bool IsTap(const CbPoint* stroke, int count, double penWidth) {
  constexpr double kSlip = 8;  // less in ink, but the slant has come in between
  CbPoint min, max;
  CbeCalBoundingBox(stroke, count, &min.x, &min.y, &max.x, &max.y);
  // The denser the screen, the more pixels a finger slips. Beside a thin pen's strokes they would be a stroke, too.
  const double slip = std::min(CbDotPixels(kSlip), std::max(kSlip, PenPixels(penWidth)));
  return max.x - min.x <= slip && max.y - min.y <= slip;
}

uint16_t DivideStroke(const CbPoint* points, int count, CbSegment* segments, int* segmentCount, double dotSize) {
  Joints joints(count);
  if (!joints) return kCbPointsFull;
  FindJoints(points, count, 3 * dotSize, &joints);
  *segmentCount = 0;
  switch (BuildSegments(points, joints, segments, segmentCount, dotSize)) {
    case kFitted:
      return kCbOk;
    case kNoMemory:
      return 1;
    case kNoRoom:
      return kCbSegmentsFull;
  }
  return kCbOk;
}

int CreateStrokeSegmentsFromFittedBeziers(const CbPoint* curves, const CbStrokeBreaks* breaks, int strokes,
                                          const CbPoint* points, int n, CbSegment* segments, int* segmentCount) {
  *segmentCount = 0;
  CbStroke stroke = NextStroke(points, n, 0);
  for (int s = 0; s < strokes && stroke; ++s, ++curves, stroke = NextStroke(points, n, stroke.next)) {
    const int pieces = std::min<int>(breaks[s].count, std::size(breaks[s].points)) - 1;
    for (int i = 0; i < pieces; ++i, curves += 4) {
      const int first = breaks[s].points[i], last = breaks[s].points[i + 1];
      if (first > last || last >= stroke.count) continue;
      if (*segmentCount >= kCbSegmentRoom) return kCbSegmentsFull;
      CbSegment* segment = &segments[(*segmentCount)++];
      *segment = {};
      segment->ctrl = {{curves[0], curves[1], curves[2], curves[3]}};
      segment->points = points + stroke.first + first;
      segment->pointCount = static_cast<uint16_t>(last + 1 - first);
      segment->chordLen = CalChordLength(segment->points, segment->pointCount);
      segment->segId =
          static_cast<uint16_t>((g_firstStrokeIdUnused++ & ~kCbCutKind) | (i ? kCbContinuation : kCbCutAtEnd));
      segment->location = static_cast<uint8_t>(i ? kCbMiddle : kCbFirst);
      if (i == pieces - 1) segment->location = static_cast<uint8_t>(i ? kCbLast : kCbWhole);
      ClassifyStroke(segment);
    }
  }
  return 0;
}
