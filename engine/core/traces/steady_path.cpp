#include "engine/core/traces/steady_path.h"

#include <algorithm>
#include <cmath>

namespace {

using core::PathPoint;

constexpr uint32_t kMostNeighbours = 64;  // on each side

// The curve is a polynomial of the fourth degree, the one that fits a point and its neighbours best; near ones count
// more. In the middle its value is a sum of theirs with fixed weights.
struct Weights {
  double of[kMostNeighbours + 1][kMostNeighbours + 1];  // for so many neighbours on each side; the distance

  constexpr Weights() : of{} {
    of[0][0] = of[1][0] = 1;  // through so few points there are many such curves
    for (uint32_t reach = 2; reach <= kMostNeighbours; ++reach) set(of[reach], reach);
  }

 private:
  static constexpr void set(double* weights, uint32_t reach) {
    const auto square = [reach](uint32_t k) {
      return static_cast<double>(k * k) / static_cast<double>((reach + 1) * (reach + 1));
    };
    double sums[5] = {};  // of the even powers of the distance
    for (uint32_t k = 0; k <= reach; ++k) {
      const double far = square(k);
      weights[k] = (1 - far) * (1 - far) * (1 - far);
      double power = k == 0 ? weights[k] : 2 * weights[k];
      for (double& sum : sums) {
        sum += power;
        power *= far;
      }
    }
    const double a = sums[2] * sums[4] - sums[3] * sums[3];
    const double b = sums[2] * sums[3] - sums[1] * sums[4];
    const double c = sums[1] * sums[3] - sums[2] * sums[2];
    const double whole = sums[0] * a + sums[1] * b + sums[2] * c;
    for (uint32_t k = 0; k <= reach; ++k) weights[k] *= (a + b * square(k) + c * square(k) * square(k)) / whole;
  }
};
constexpr Weights kWeights;

double Distance(const PathPoint& a, const PathPoint& b) {
  return std::sqrt((a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y));
}

}  // namespace

core::SteadyPath::SteadyPath(const uint32_t* points, const uint32_t* values, uint32_t count, double key, uint32_t most)
    : values_(values), given_(count), count_(std::min(count, most)) {
  constexpr double kTrembles = 2.4, kNoise = 0.12;  // of keys around a point
  constexpr double kSteady = 0.975;                 // a way that gets hardly shorter had no trembles
  for (uint32_t i = 0; i < count_; ++i) {
    const uint32_t* const point = points + 2 * size_t{sourceOf(i)};
    points_[i] = {static_cast<double>(static_cast<int32_t>(point[0])),
                  static_cast<double>(static_cast<int32_t>(point[1]))};
  }
  if (!smooth(kTrembles * key, kSteady)) smooth(kNoise * key, 1);
}

// Evenly spread, with both ends.
uint32_t core::SteadyPath::sourceOf(uint32_t i) const {
  return count_ == given_ ? i : static_cast<uint32_t>(uint64_t{i} * (given_ - 1) / (count_ - 1));
}

// `reach`: how far along the way neighbours may lie. A way that keeps this share of its length stays as it was.
bool core::SteadyPath::smooth(double reach, double share) {
  double way[kMostPoints];  // from the start to each point
  double whole = 0;
  for (uint32_t i = 0; i < count_; ++i) way[i] = whole += i > 0 ? Distance(points_[i - 1], points_[i]) : 0;

  PathPoint smooth[kMostPoints];
  double left = 0;
  for (uint32_t i = 0; i < count_; ++i) {
    const uint32_t most = std::min({i, count_ - 1 - i, kMostNeighbours});
    uint32_t near = 0;
    while (near < most && way[i] - way[i - near - 1] <= reach && way[i + near + 1] - way[i] <= reach) ++near;
    const double* const weights = kWeights.of[near];
    smooth[i] = {weights[0] * points_[i].x, weights[0] * points_[i].y};
    for (uint32_t k = 1; k <= near; ++k) {
      smooth[i].x += weights[k] * (points_[i - k].x + points_[i + k].x);
      smooth[i].y += weights[k] * (points_[i - k].y + points_[i + k].y);
    }
    if (i > 0) left += Distance(smooth[i - 1], smooth[i]);
  }
  if (left >= share * whole) return false;
  std::copy_n(smooth, count_, points_);
  return true;
}
