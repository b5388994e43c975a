// Describes a normalised character by direction: for each of eight directions and each of 7 by 7 places, how much of
// the writing runs that way there. Once for the strokes, once for the whole way of the pen, lifted or not.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <numbers>

#include "handwriting/characters/matcher.h"
#include "handwriting/ground/ink/fast_sqrt.h"

namespace {

constexpr int kHalf = kWTFeatureCount / 2;
constexpr int kCellSize = 5;

struct AngleTables {
  std::array<uint16_t, 45> steps;  // 256 times the tangent of 45 to 89 degrees
  std::array<uint16_t, 46> share;  // what a sample gives the direction that it is 0 to 45 degrees away from
};

const AngleTables kAngles = [] {
  const auto radians = [](int degrees) { return degrees * std::numbers::pi / 180; };
  AngleTables tables;
  for (int i = 0; i < 45; ++i) tables.steps[i] = static_cast<uint16_t>(std::lround(256 * std::tan(radians(45 + i))));
  for (int w = 0; w <= 45; ++w) {
    tables.share[w] = static_cast<uint16_t>(std::lround(200 * std::sin(radians(45 - w)) / std::sin(radians(45))));
  }
  return tables;
}();

struct Point {
  int32_t x, y;
};

// Degrees, counter-clockwise from a move to the right. A single point counts as a short move down and right.
int32_t DirectionOf(Point from, Point to) {
  const int32_t dx = to.x - from.x, dy = to.y - from.y;
  if (dx == 0 && dy == 0) return 315;
  if (dx == 0) return dy < 0 ? 90 : 270;
  if (dy == 0) return dx > 0 ? 0 : 180;

  const int32_t ax = std::abs(dx), ay = std::abs(dy);
  int32_t theta = 45;
  if (ax != ay) {
    const int32_t ratio = std::max(ax, ay) * 256 / std::min(ax, ay);
    int32_t low = 0, high = 44;
    while (high - low > 1) {
      const int32_t middle = (low + high) / 2;
      (kAngles.steps[middle] < ratio ? low : high) = middle;
    }
    theta = ax > ay ? 45 - low : 45 + low;
  }
  if (dx > 0) return dy > 0 ? 360 - theta : theta;
  return dy > 0 ? 180 + theta : 180 - theta;
}

// The segment's slope in 1/128, from the shorter axis to the longer one.
int32_t SlopeOf(Point from, Point to) {
  constexpr int32_t kStraight = 32750;
  const int32_t dx = to.x - from.x, dy = to.y - from.y;
  if (dx == 0 && dy == 0) return 128;
  if (dx == 0) return dy > 0 ? kStraight : -kStraight;
  if (dy == 0) return dx > 0 ? kStraight : -kStraight;
  return std::abs(dx) >= std::abs(dy) ? dx * 128 / dy : dy * 128 / dx;
}

// Adds a sample at every second point of the segment. Its end is left out, being the next one's start, unless asked
// for.
bool WTAddSegmentDirections(Point from, Point to, bool withEnd, WTPlane* planes) {
  const int32_t theta = DirectionOf(from, to), slope = SlopeOf(from, to);
  const int32_t plane = theta == 0 ? 0 : (theta - 1) / 45, away = theta - 45 * plane;
  const auto sample = [&](int32_t x, int32_t y) {
    if (x < 0 || x > kWTGridMax || y < 0 || y > kWTGridMax) return false;
    uint16_t& near = planes[plane][y / kCellSize][x / kCellSize];
    near = static_cast<uint16_t>(near + kAngles.share[away]);
    uint16_t& next = planes[(plane + 1) % kWTDirections][y / kCellSize][x / kCellSize];
    next = static_cast<uint16_t>(next + kAngles.share[45 - away]);
    return true;
  };

  const int32_t dx = to.x - from.x, dy = to.y - from.y;
  const bool alongX = std::abs(dx) >= std::abs(dy);
  const int32_t length = alongX ? dx : dy, step = length < 0 ? -2 : 2;
  for (int32_t offset = 0; std::abs(offset) < std::abs(length); offset += step) {
    const int32_t across = offset * 128 / slope;
    if (!(alongX ? sample(from.x + offset, from.y + across) : sample(from.x + across, from.y + offset))) return false;
  }
  return !withEnd || sample(to.x, to.y);
}

bool AddStrokes(const WTInkWork& work, WTPlane* planes) {
  const auto point = [&work](int32_t i) { return Point{work.x[i], work.y[i]}; };
  for (int32_t s = 0; s < work.strokeCount; ++s) {
    const int32_t first = work.strokeStarts[s], last = work.strokeStarts[s + 1] - 1;
    if (first == last && !WTAddSegmentDirections(point(first), point(first), true, planes)) return false;
    for (int32_t i = first; i < last; ++i) {
      if (!WTAddSegmentDirections(point(i), point(i + 1), i + 1 == last, planes)) return false;
    }
  }
  return true;
}

// Every other point is skipped where the pen moves little, so that a slow hand and a fast one look alike.
bool AddTrajectory(const WTInkWork& work, WTPlane* planes) {
  constexpr int32_t kLongMove = 7;
  const auto point = [&work](int32_t i) { return Point{work.x[i], work.y[i]}; };
  const auto isLong = [](Point a, Point b) { return std::abs(b.x - a.x) + std::abs(b.y - a.y) > kLongMove; };
  Point before = point(0), here = point(1);
  int32_t stroke = 0;
  for (int32_t i = 2; i < work.pointCount; ++i) {
    const Point next = point(i);
    while (stroke < work.strokeCount && work.strokeStarts[stroke] < i) ++stroke;
    const bool opensStroke = stroke < work.strokeCount && work.strokeStarts[stroke] == i;
    if (isLong(before, here) && isLong(here, next)) {
      if (!WTAddSegmentDirections(before, here, false, planes)) return false;
      if (!WTAddSegmentDirections(here, next, opensStroke, planes)) return false;
    } else if (!WTAddSegmentDirections(before, next, opensStroke, planes)) {
      return false;
    }
    before = here;
    here = next;
  }
  return true;
}

// A Gaussian of 7 by 7 cells, scaled to 65536 in the middle. It is the product of one row with itself.
using Kernel = std::array<std::array<uint32_t, 7>, 7>;
constexpr Kernel kBlur = [] {
  constexpr uint64_t kRow[7] = {254, 5558, 35366, 65536, 35366, 5558, 254};
  Kernel kernel{};
  for (int r = 0; r < 7; ++r) {
    for (int c = 0; c < 7; ++c) kernel[r][c] = static_cast<uint32_t>((kRow[r] * kRow[c] + 32768) >> 16);
  }
  return kernel;
}();
static_assert(kBlur[0][0] == 1 && kBlur[1][1] == 471 && kBlur[2][2] == 19085 && kBlur[3][3] == 65536);

// Blurs a plane and keeps every second cell; the features are the square roots.
void WTBlurPlane(const WTPlane& plane, uint8_t* features) {
  for (int r = 0; r < kWTBlurredSide; ++r) {
    uint32_t sum = 0;  // runs on along the row: each cell takes over what the one before it came to
    for (int c = 0; c < kWTBlurredSide; ++c) {
      for (int i = std::max(0, 2 * r - 3); i <= std::min(kWTPlaneSide - 1, 2 * r + 3); ++i) {
        for (int j = std::max(0, 2 * c - 3); j <= std::min(kWTPlaneSide - 1, 2 * c + 3); ++j) {
          sum += kBlur[i - 2 * r + 3][j - 2 * c + 3] * plane[i][j];
        }
      }
      sum = static_cast<uint16_t>(sum >> 14);
      *features++ = static_cast<uint8_t>(FastSqrt2(sum));
    }
  }
}

template <typename AddLines>
bool Describe(WTInkWork* work, AddLines addLines, uint8_t* features) {
  std::memset(work->planes, 0, sizeof(work->planes));
  if (!addLines(*work, work->planes)) return false;
  for (const WTPlane& plane : work->planes) {
    WTBlurPlane(plane, features);
    features += kWTBlurredSide * kWTBlurredSide;
  }
  return true;
}

}  // namespace

int32_t ExtractCharacterFeatures(WTInkWork* work) {
  if (!Describe(work, AddStrokes, work->features)) return -30;
  if (work->pointCount <= 2) {
    std::memcpy(work->features + kHalf, work->features, kHalf);
  } else if (!Describe(work, AddTrajectory, work->features + kHalf)) {
    return -60;
  }
  return kWTFeatureCount;
}
