#include "beautify/engine/points/cursive.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/points/writer.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

constexpr int kMaxHalfWidth = 8;
constexpr float kShortest = 10;    // strokes below this length are neither smoothed nor linked to the one before
constexpr double kGapCost = 0.4f;  // of the reach, for each unit of a pen-up
constexpr double kMarkCost = 5;    // of the reach, for the pen-up itself

// Lengths are measured in this unit.
int Unit() { return (CbeGetPixelDensity() + 5) / 10; }

// The weights of the points around the one being smoothed, which has number `kMaxHalfWidth`.
struct Kernel {
  double w[2 * kMaxHalfWidth + 1] = {};

  double& at(int k) { return w[kMaxHalfWidth + k]; }
  double at(int k) const { return w[kMaxHalfWidth + k]; }
};

Kernel CreateCSGaussKernel(int spread, int halfWidth) {
  const float sigma = static_cast<float>(spread) * 4 / 6 + 1;
  Kernel kernel;
  float sum = 0;
  for (int k = -halfWidth; k <= halfWidth; ++k) {
    const float exponent = -static_cast<float>(k * k) / (2 * sigma * sigma);
    const float weight = static_cast<float>(std::exp(static_cast<double>(exponent)));
    kernel.at(k) = weight;
    sum += weight;
  }
  for (double& weight : kernel.w) weight *= 1 / sum;
  return kernel;
}

// For a short stroke the outer weights go to its own point.
Kernel AdaptCSKernel(Kernel kernel, int halfWidth, float length) {
  const int limit = Saturate<uint16_t>(0.4f * length + 0.5f);
  for (int side : {-1, 1}) {
    for (int k = halfWidth; k > limit; --k) {
      kernel.at(0) += kernel.at(side * k);
      kernel.at(side * k) = 0;
    }
  }
  return kernel;
}

// Length of a stroke, in units.
float CalStrokeLen(const CbPoint* stroke, int count) {
  float size = 0;
  for (int i = 1; i < count; ++i) {
    const Vector<double> way = between(stroke[i - 1], stroke[i]);
    const float squared = static_cast<float>(way.x * way.x + way.y * way.y);
    size += static_cast<float>(std::sqrt(static_cast<double>(squared)));
  }
  return size / static_cast<float>(Unit());
}

// Way of the lifted pen at the mark of this index, in units; 0 without a point on either side.
double CalStrokeGapLen(const CbPoint* points, int n, int mark) {
  int before = mark - 1, after = mark + 1;
  while (before >= 0 && IsMark(points[before])) --before;
  while (after < n && IsMark(points[after])) ++after;
  if (before < 0 || after >= n) return 0;
  const Vector<double> way = between(points[before], points[after]);
  const float squared = static_cast<float>(way.x * way.x) + static_cast<float>(way.y * way.y);
  return static_cast<float>(std::sqrt(static_cast<double>(squared))) / static_cast<float>(Unit());
}

// The mean of a point and its neighbours.
CbPoint Smooth(const CbPoint* p, const Kernel& kernel, int halfWidth) {
  Vector<double> mean = {0, 0};
  for (int k = -halfWidth; k <= halfWidth; ++k) {
    mean = mean + Vector<double>{double(p[k].x), double(p[k].y)} * kernel.at(k);
  }
  return toPoint(mean.x, mean.y);
}

// The neighbours of a point near the end of a stroke. The window crosses pen-ups as long as the reach lasts; where it
// can't go, the point itself takes the place.
class Window {
 public:
  Window(const CbPoint* points, int n, int halfWidth, int reach)
      : points_(points), n_(n), halfWidth_(halfWidth), reach_(reach) {}

  // Point i with its neighbours on either side.
  const CbPoint* around(int i) {
    window_.fill(points_[i]);
    fill(i, -1);
    fill(i, 1);
    return &at(0);
  }

 private:
  CbPoint& at(int k) { return window_[kMaxHalfWidth + k]; }

  void fill(int i, int side) {
    double budget = reach_, gap = 0;
    int j = i + side, behindMark = i;
    for (int k = 1; k <= halfWidth_ && 0 <= j && j < n_;) {
      if (IsStrokeEnd(points_[j])) {
        budget -= kMarkCost;
        // The point right behind a mark is passed over. Where that was a whole tap, a short way on from it must not
        // make up for the long way to it.
        const double way = CalStrokeGapLen(points_, n_, j);
        gap = j == behindMark ? std::max(gap, way) : way;
        behindMark = j += 2 * side;
        continue;
      }
      budget -= kGapCost * gap;
      if (!(budget >= 0)) return;
      at(side * k) = points_[j];
      j += side;
      ++k;
    }
  }

  const CbPoint* points_;
  int n_, halfWidth_, reach_;
  std::array<CbPoint, 2 * kMaxHalfWidth + 1> window_;
};

// `count` points between from[1] and from[2], on a curve that bends by the two outer points.
void CalLianMianPoints(const CbPoint from[4], int count, CbPointWriter* out) {
  const CbPoint middle = midpoint(from[1], from[2]);
  const Vector<double> p = {double(from[1].x), double(from[1].y)}, q = {double(from[2].x), double(from[2].y)};
  const Vector<double> c1 = p + between(midpoint(from[0], from[1]), middle) * 0.6;
  const Vector<double> c2 = q + between(midpoint(from[2], from[3]), middle);
  const Vector<double> curve[4] = {p, c1, c2, q};
  const double step = 1.0 / (count + 1);
  out->addCurve(curve, step, step, count);
}

// Writes the smoothed strokes. Where one is linked to the next, the way between them needs the first two points after
// the pen-up, so these wait.
class Script {
 public:
  explicit Script(CbPoint* out) : out_(out) {}

  void add(CbPoint p) {
    if (waiting_ == 2) {
      last_[2] = p;
      waiting_ = 1;
    } else if (waiting_ == 1) {
      last_[3] = p;
      waiting_ = 0;
      link();
    } else {
      out_.add(p);
      last_[0] = empty_ ? p : last_[1];
      last_[1] = p;
      empty_ = false;
    }
  }
  void endStroke() {
    out_.add(kCbStrokeEnd);
    empty_ = true;
  }
  void linkNext() { waiting_ = 2; }
  bool canLink() const { return !empty_; }  // there must be something to start from

  const CbPointWriter& list() const { return out_; }

 private:
  void link() {
    const double gap = distance(last_[1], last_[2]);
    CalLianMianPoints(last_, Saturate<uint16_t>(gap / Unit() + 0.5), &out_);
    out_.add(last_[2]);
    out_.add(last_[3]);
    last_[0] = last_[2];
    last_[1] = last_[3];
  }

  CbPointWriter out_;
  CbPoint last_[4] = {};  // the last two points written and the first two after a link
  int waiting_ = 0;
  bool empty_ = true;  // the stroke has no point yet
};

}  // namespace

int TransformParamCS(const CbPoint* points, int n, uint16_t spread, uint16_t halfWidth, uint16_t reach, CbPoint* out,
                     uint16_t* outCount) {
  const int half = std::min<int>(halfWidth, kMaxHalfWidth), budget = std::min<int>(reach, 20);
  const Kernel base = CreateCSGaussKernel(std::min<int>(spread, 6), half);
  Window window(points, n, half, budget);
  Script script(out);

  for (int start = 0, end; start <= n && !script.list().full(); start = end + 1) {
    end = static_cast<int>(std::find_if(points + start, points + n, IsStrokeEnd) - points);
    // With the smallest densities lengths are infinite, or no numbers where no way was made.
    const float size = CalStrokeLen(points + start, end - start);
    const bool smooth = size >= kShortest;
    if (start > 0 && smooth && script.canLink() && budget - kGapCost * CalStrokeGapLen(points, n, start - 1) > 10) {
      script.linkNext();
    } else if (start > 0) {
      script.endStroke();
    }
    const Kernel kernel = AdaptCSKernel(base, half, size);
    for (int i = start; i < end; ++i) {
      const bool inside = i - half >= start && i + half < end;  // its neighbours lie around it in the list
      script.add(smooth ? Smooth(inside ? points + i : window.around(i), kernel, half) : points[i]);
    }
  }
  if (script.list().full()) return kCbPointsFull;
  out[script.list().count()] = kCbListEnd;
  *outCount = static_cast<uint16_t>(script.list().count());
  return 0;
}
