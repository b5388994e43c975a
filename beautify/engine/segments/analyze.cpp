#include "beautify/engine/segments/analyze.h"

#include <algorithm>
#include <cstdlib>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/segments/segment.h"

using namespace cb;

namespace {

// Whether a segment touches another is looked up among so many on either side.
constexpr int kNeighbours = 5;

uint16_t Rounded(double value) { return toCoord(value + 0.5); }

// How far the inner points a and c beside a joint move, both alike, for the line between them to pass through the
// joint. The normal's components count without their signs, so this is exact for lines that run up and to the right
// only; the outlines are defined by it.
Vector<double> CalcJunctionOffset(CbPoint a, CbPoint c, CbPoint joint) {
  const Vector<double> line = between(a, c), way = between(a, joint);
  const double size = length(line);
  if (size < 0.0001) return {0, 0};
  const double off = (line.x * way.y - line.y * way.x) / size;
  const double limit = 2.0 * CbeGetPixelDensity();
  return {std::clamp(std::fabs(line.y) / size * off, -limit, limit),
          std::clamp(std::fabs(line.x) / size * off, -limit, limit)};
}

// The raw points of a segment, summed up. Every segment is compared with all that follow it.
struct Summary {
  CbBox box;
  Vector<double> centroid;
};

Summary SummaryOf(const CbSegment& segment) {
  Summary s = {};
  CbeCalBoundingBox(segment.points, segment.pointCount, &s.box.minX, &s.box.minY, &s.box.maxX, &s.box.maxY);
  for (int i = 0; i < segment.pointCount; ++i) {
    s.centroid = s.centroid + Vector<double>{double(segment.points[i].x), double(segment.points[i].y)};
  }
  s.centroid = s.centroid / segment.pointCount;
  return s;
}

bool IsPointNearSegment(CbPoint p, const CbSegment& segment, const CbBox& box) {
  const int radius = 4 * ((CbeGetPixelDensity() + 5) / 10);
  // Most segments are far away as a whole.
  if (box.minX - p.x >= radius || p.x - box.maxX >= radius) return false;
  if (box.minY - p.y >= radius || p.y - box.maxY >= radius) return false;
  return std::any_of(segment.points, segment.points + segment.pointCount,
                     [=](CbPoint q) { return std::abs(p.x - q.x) < radius && std::abs(p.y - q.y) < radius; });
}

bool TouchesNeighbour(CbPoint p, const CbSegment* segments, const Summary* summaries, int n, int i) {
  for (int j = std::max(0, i - kNeighbours); j <= std::min(n - 1, i + kNeighbours); ++j) {
    if (j != i && IsPointNearSegment(p, segments[j], summaries[j].box)) return true;
  }
  return false;
}

double CalcCentroidDistance(const Summary& a, const Summary& b) { return length(a.centroid - b.centroid); }

// Whether segment j lies well inside the box of the segments around it, which is to say that on each side one of them
// reaches farther. Segment j itself never does, and few of the others: the distance comes last.
bool IsSegmentEnclosed(const Summary* segments, int n, int j, double mean) {
  const int margin = static_cast<int>(mean / 10);
  const CbBox& box = segments[j].box;
  int open = 0b1111;  // sides without such a segment yet
  for (int k = std::max(0, j - kNeighbours); k < n; ++k) {
    const CbBox& other = segments[k].box;
    const int beyond = (box.minX > other.minX + margin) | (box.minY > other.minY + margin) << 1 |
                       (box.maxX + margin < other.maxX) << 2 | (box.maxY + margin < other.maxY) << 3;
    if (!(open & beyond) || !(CalcCentroidDistance(segments[k], segments[j]) <= mean)) continue;
    open &= ~beyond;
    if (!open) return true;
  }
  return false;
}

// Leaves out segments shorter than a tenth of the mean so far.
double MeanLength(const CbSegment* segments, int n) {
  double mean = 0;
  int count = 0;
  for (int i = 0; i < n; ++i) {
    if (!(segments[i].chordLen >= 0.1 * mean)) continue;
    mean = (segments[i].chordLen + count * mean) / (count + 1);
    ++count;
  }
  return mean;
}

void SetFlag(CbSegment* segment, uint16_t flag, bool on) {
  segment->flags = static_cast<uint16_t>(on ? segment->flags | flag : segment->flags & ~flag);
}

}  // namespace

int16_t SmoothSegment(CbSegment* segments, int n) {
  for (int i = 1; i < n; ++i) {
    if (!IsContinuation(segments[i])) continue;
    CbPoint* a = &segments[i - 1].ctrl[2];
    CbPoint* c = &segments[i].ctrl[1];
    const Vector<double> offset = CalcJunctionOffset(*a, *c, segments[i].ctrl[0]);
    *a = {Rounded(a->x + offset.x), Rounded(a->y + offset.y)};
    *c = {Rounded(c->x + offset.x), Rounded(c->y + offset.y)};
  }
  return 0;
}

int16_t AnalyzeSegment(CbSegment* segments, int n, double* mean) {
  PoolArray<Summary> summaries(std::max(n, 0));
  if (!summaries) return kCbPointsFull;
  for (int i = 0; i < n; ++i) summaries[i] = SummaryOf(segments[i]);
  for (int i = 0; i < n; ++i) {
    const CbBezier& ctrl = segments[i].ctrl;
    SetFlag(&segments[i], kCbStartContact, TouchesNeighbour(ctrl[0], segments, summaries.data(), n, i));
    SetFlag(&segments[i], kCbEndContact, TouchesNeighbour(ctrl[3], segments, summaries.data(), n, i));
  }
  *mean = MeanLength(segments, n);
  for (int i = 0; i < n; ++i) {
    SetFlag(&segments[i], kCbMain,
            segments[i].chordLen >= 0.6 * *mean && !IsSegmentEnclosed(summaries.data(), n, i, *mean));
  }
  return 0;
}

int16_t AdjustSegmentType(CbSegment* segments, int n) {
  if (n < 1) return 1;
  for (int i = 1; i < n; ++i) {
    const CbSegment& before = segments[i - 1];
    if (!IsContinuation(segments[i]) || StrokeNumber(segments[i]) != StrokeNumber(before)) continue;
    segments[i].strokeType = before.strokeType;
    SetFlag(&segments[i], kCbMain, before.flags & kCbMain);
  }
  return 0;
}
