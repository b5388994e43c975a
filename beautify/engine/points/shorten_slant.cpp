#include "beautify/engine/points/shorten_slant.h"

#include <algorithm>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

CbPoint Towards(CbPoint from, CbPoint to, double way, double leg) {
  const Vector<double> v = between(from, to);
  return toPoint(from.x + way * v.x / leg, from.y + way * v.y / leg);
}

// Cuts `share` of the length off at each end. Returns how many points it wrote.
int ShortenQBStroke(const CbPoint* p, int count, double share, CbPoint* out) {
  const auto leg = [=](int i) { return distance(p[i], p[i + 1]); };
  double size = 0;
  for (int i = 0; i + 1 < count; ++i) size += leg(i);
  if (count < 4 || size == 0) {
    std::copy_n(p, count, out);
    return count;
  }
  const double cut = size * (share * CalQBShortenFactor(p, count, CbeGetPixelDensity()));

  int first = 0;  // the new start lies on the leg after this point
  double atStart = cut;
  for (; first < count - 2 && leg(first) < atStart; ++first) atStart -= leg(first);
  int last = count - 1;  // the new end lies on the leg before this point
  double atEnd = cut;
  for (; last > 0 && leg(last - 1) < atEnd; --last) atEnd -= leg(last - 1);
  if (last <= first) return 0;

  const double startLeg = leg(first), endLeg = leg(last - 1);
  CbPoint* next = out;
  *next++ = Towards(p[first + 1], p[first], startLeg - atStart, startLeg);
  next = std::copy(p + first + 1, p + last, next);
  *next++ = Towards(p[last - 1], p[last], endLeg - atEnd, endLeg);
  return static_cast<int>(next - out);
}

// Shears a stroke about its mean x, and narrows it a little.
void SlantSTRStroke(const CbPoint* p, int count, int slant, CbPoint* out) {
  constexpr double kNarrow = 0.98, kRise = 0.15;
  if (slant != 1 && slant != 2) {
    std::copy_n(p, count, out);
    return;
  }
  double mean = 0;
  for (int i = 0; i < count; ++i) mean += p[i].x;
  mean /= count;
  for (int i = 0; i < count; ++i) {
    const double lift = slant == 1 ? mean - p[i].x : p[i].x - mean;
    out[i] = toPoint(kNarrow * p[i].x + (1 - kNarrow) * mean, p[i].y + kRise * lift);
  }
}

}  // namespace

// Along an axis many points lie in a narrow band about the middle.
float CalQBShortenFactor(const CbPoint* points, int count, int density) {
  float sumX = 0, sumY = 0;
  for (int i = 0; i < count; ++i) {
    sumX += points[i].x;
    sumY += points[i].y;
  }
  const CbPoint mean = {toCoord(sumX / count), toCoord(sumY / count)};
  const int band = 2 * ((density + 5) / 10);
  const auto inBand = [=](uint16_t value, uint16_t middle) {
    return value > std::max(0, middle - band) && value < static_cast<uint16_t>(middle + band);
  };
  int inX = 0, inY = 0;
  for (int i = 0; i < count; ++i) {
    inX += inBand(points[i].x, mean.x);
    inY += inBand(points[i].y, mean.y);
  }
  constexpr float kAlongAxis = 0.2f;
  if (static_cast<float>(inY) / count > kAlongAxis || static_cast<float>(inX) / count > kAlongAxis) return 1;
  if (inX + inY > 16) return 0.25f;
  return inX + inY > 8 ? 0.5f : 1;
}

int TransformParamQB(const CbPoint* points, int n, uint16_t degree, CbPoint* out, uint16_t* outCount) {
  constexpr int kMaxDegree = 10;
  if (degree == 0) {
    std::copy_n(points, std::max(n, 0), out);
    *outCount = static_cast<uint16_t>(n);
    return 0;
  }
  const double share = static_cast<double>(std::min<int>(degree, kMaxDegree)) / kMaxDegree * 0.25;
  CbPoint* next = out;
  for (CbStroke s = NextStroke(points, n, 0); s; s = NextStroke(points, n, s.next)) {
    next += ShortenQBStroke(points + s.first, s.count, share, next);
    *next++ = kCbStrokeEnd;
  }
  *outCount = static_cast<uint16_t>(next - out);
  return 0;
}

int TransformParamSTR(const CbPoint* points, int n, int slant, CbPoint* out, uint16_t* outCount) {
  CbPoint* next = out;
  for (CbStroke s = NextStroke(points, n, 0); s; s = NextStroke(points, n, s.next)) {
    SlantSTRStroke(points + s.first, s.count, slant, next);
    next += s.count;
    *next++ = kCbStrokeEnd;
  }
  *outCount = static_cast<uint16_t>(next - out);
  return 0;
}
