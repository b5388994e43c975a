#include "handwriting/hmm/korean/features.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>

#include "base/bytes.h"
#include "handwriting/front/ink/direction_table.h"
#include "handwriting/hmm/korean/records.h"

namespace {

// The places of the features in a frame.
enum Feature {
  kStepX,
  kStepY,
  kBehindRight,  // how far left of the stroke's rightmost point so far
  kHeight,
  kDirectionCos,
  kDirectionSin,
  kDirection,
  kTurnCos,
  kTurnSin,
  kTurn,
  kInkAround,            // 3 by 3 cells
  kInkByDirection = 19,  // right and down, left and down, left and up, right and up
};

constexpr int32_t kHalfTurn = 65536;
constexpr int32_t kNear = 3, kFar = 10;  // edges of the cells around a point

struct Vector {
  int32_t x, y;
  Vector operator-(Vector other) const { return {x - other.x, y - other.y}; }
};

Vector PointAt(const KhwInk& ink, uint32_t i) { return {ink.points[2 * i], ink.points[2 * i + 1]}; }
bool IsLift(Vector point) { return point.x == 0xFFFF; }

struct Direction {
  int32_t cosine, sine;  // times 127
  int32_t angle;         // from 0 to two half turns
};

Direction DirectionOf(Vector v) {
  const int32_t x = std::min(std::abs(v.x), kLongestStep), y = std::min(std::abs(v.y), kLongestStep);
  const int32_t cosine = c_ucChcrFeatCosXY[x][y], sine = c_ucChcrFeatCosXY[y][x], angle = kStepAngles[x][y];
  return {v.x < 0 ? -cosine : cosine, v.y < 0 ? -sine : sine,
          v.x < 0 ? (v.y < 0 ? kHalfTurn + angle : kHalfTurn - angle) : (v.y < 0 ? 2 * kHalfTurn - angle : angle)};
}

void SetFeatures(int16_t* frame, int32_t first, int32_t a, int32_t b, int32_t c) {
  frame[first] = static_cast<int16_t>(a);
  frame[first + 1] = static_cast<int16_t>(b);
  frame[first + 2] = static_cast<int16_t>(c);
}

// Points too near the ends for a feature take it from the nearest that has it.
void SpreadToEnds(int16_t* frames, int32_t count, int32_t feature, int32_t from) {
  for (int32_t i = 0; i < from; ++i) {
    std::copy_n(frames + from * kKhwDimensions + feature, 3, frames + i * kKhwDimensions + feature);
    std::copy_n(frames + (count - 1 - from) * kKhwDimensions + feature, 3,
                frames + (count - 1 - i) * kKhwDimensions + feature);
  }
}

// The pen's way along one stroke.
void DescribeStroke(const KhwInk& stroke, int16_t* frames) {
  const auto n = static_cast<int32_t>(stroke.count);
  if (n < 2) return;
  const auto at = [&](int32_t i) { return PointAt(stroke, static_cast<uint32_t>(i)); };
  int32_t right = 0;
  for (int32_t i = 0; i < n; ++i) {
    int16_t* frame = frames + i * kKhwDimensions;
    const Vector point = at(i), step = i < n - 1 ? at(i + 1) - point : point - at(i - 1);
    right = std::max(right, point.x);
    frame[kStepX] = static_cast<int16_t>(step.x);
    frame[kStepY] = static_cast<int16_t>(step.y);
    frame[kBehindRight] = static_cast<int16_t>(point.x - right);
    frame[kHeight] = static_cast<int16_t>(point.y);
    frame[kTurnCos] = 127;
  }
  if (n < 3) return;
  for (int32_t i = 1; i < n - 1; ++i) {
    const Direction way = DirectionOf(at(i + 1) - at(i - 1));
    const int32_t offAxis = std::min(way.angle, 2 * kHalfTurn - way.angle);
    SetFeatures(frames + i * kKhwDimensions, kDirectionCos, way.cosine, way.sine, offAxis * 8 / kHalfTurn);
  }
  SpreadToEnds(frames, n, kDirectionCos, 1);
  if (n < 5) return;
  for (int32_t i = 2; i < n - 2; ++i) {
    const Direction u = DirectionOf(at(i) - at(i + 2)), v = DirectionOf(at(i) - at(i - 2));
    const int32_t turn = (v.angle - u.angle) & (2 * kHalfTurn - 1);
    SetFeatures(frames + i * kKhwDimensions, kTurnCos, (u.sine * v.sine + u.cosine * v.cosine) >> 7,
                (v.cosine * u.sine - u.cosine * v.sine) >> 7, turn * 8 / kHalfTurn);
  }
  SpreadToEnds(frames, n, kTurnCos, 2);
}

// The cell of ink that lies so far off, or -1.
int32_t CellOf(Vector off) {
  if (std::abs(off.x) > kFar || off.y < -kFar) return -1;
  const int32_t column = off.x < -kNear ? 0 : off.x <= kNear ? 1 : 2;
  const int32_t below = off.y + (column == 0 ? 1 : 0);  // the left column's lower edges are one higher
  if (below > kFar) return -1;
  return column + 3 * (off.y < -kNear ? 0 : below <= kNear ? 1 : 2);
}

void DescribeSurroundings(Vector point, const KhwInk& dense, int16_t* frame) {
  int16_t *cells = frame + kInkAround, *directions = frame + kInkByDirection;
  for (uint32_t i = 0; i < dense.count; ++i) {
    const Vector ink = PointAt(dense, i), off = ink - point;
    if (IsLift(ink) || std::abs(off.x) > kFar || std::abs(off.y) > kFar) continue;
    if (const int32_t cell = CellOf(off); cell >= 0) ++cells[cell];
    if (i + 1 == dense.count || IsLift(PointAt(dense, i + 1))) continue;
    const Vector step = PointAt(dense, i + 1) - ink;
    if (step.x == 0 && step.y == 0) continue;
    const bool steep = std::abs(step.y) > 3 * std::abs(step.x);
    const int32_t quarter = step.y < 0 ? (step.x < 0 ? 2 : 3) : (step.x < 0 ? 1 : 0);
    ++directions[quarter];
    // A steep one counts for a neighbour, too.
    constexpr int32_t kNeighbour[] = {2, 0, 3, 2};
    if (steep) ++directions[kNeighbour[quarter]];
  }
}

// ---- Standardising ----

// How many steps of two bits a number is long.
int32_t BitPairs(uint32_t value) { return (std::bit_width(value) + 1) / 2; }

int64_t Shift(int64_t value, int32_t left) { return left >= 0 ? value * (int64_t{1} << left) : value >> -left; }

// The square root of a variance in fixed point, at least 1. Scaled to 30 bits, its mantissa is the sum of a polynomial,
// and each bit that the scaling takes makes a factor of 1 / sqrt(2).
int32_t Deviation(uint32_t variance) {
  if (variance == 0) return 1;
  constexpr int32_t kHalf = 0x4000, kRootOfHalf = 0x5A82;  // Q15
  const int32_t scale = 30 - 2 * BitPairs(variance);
  auto scaled = static_cast<uint32_t>(Shift(variance, scale));
  int32_t shifts = 0;
  for (; !(scaled >> 30); scaled <<= 1) ++shifts;
  const auto t = static_cast<int32_t>(scaled >> 16);
  int32_t root = 3401, power = t;  // half the root
  for (int32_t coefficient : {23837, -22035, 18134, -8790, 1837}) {
    root += (coefficient * power + kHalf) >> 15;
    power = (power * t + kHalf) >> 15;
  }
  int32_t factor = kRootOfHalf;
  for (int32_t i = shifts; i < 14; ++i) factor = (factor * kRootOfHalf + kHalf) >> 15;
  root = static_cast<int32_t>((int64_t{((1 << 23) / factor) >> 1} * root + 0x1000) >> 13);
  return std::max(static_cast<int32_t>(Shift(root, -scale / 2)), 1);
}

// Sets a feature of all frames against its mean and spread. Sums wrap at 32 bits.
void Standardise(int16_t* values, int32_t count) {
  int32_t sum = 0;
  uint32_t squares = 0;
  for (int32_t i = 0; i < count; ++i) {
    const int32_t x = values[i * kKhwDimensions];
    sum += x;
    squares += static_cast<uint32_t>(x * x);
  }
  const int32_t squareShift = 30 - 2 * BitPairs(squares), shift = squareShift / 2;
  const int64_t mean = Shift(sum, squareShift) / count;
  const int64_t variance = count > 1 ? (Shift(squares, squareShift) - sum * mean) / (count - 1) : 0;
  const int64_t centre = Shift(mean, -shift);
  const int32_t deviation = Deviation(static_cast<uint32_t>(variance));
  for (int32_t i = 0; i < count; ++i) {
    int16_t& x = values[i * kKhwDimensions];
    x = static_cast<int16_t>(std::clamp<int64_t>((Shift(x, shift) - centre) * 10000 / deviation, -32767, 32767));
  }
}

// The nearest of ascending centres, the higher one of two equally near.
int32_t NearestLevel(const Le32* centres, int32_t value) {
  const auto centre = [&](int32_t i) { return static_cast<int64_t>(static_cast<int32_t>(uint32_t{centres[i]})); };
  int32_t low = 0, high = kKhwLevels - 1;
  while (high - low > 1) {
    const int32_t middle = (low + high) / 2;
    (value < centre(middle) ? high : low) = middle;
  }
  return std::abs(centre(high) - value) <= std::abs(value - centre(low)) ? high : low;
}

}  // namespace

uint32_t KhwHmmExtractFixedFeature(const KhwInk& ink, const KhwInk& dense, const KhwHmmModel& model, int16_t* frames) {
  uint32_t count = 0;
  for (uint32_t i = 0; i < ink.count;) {
    uint32_t end = i;
    while (end < ink.count && !IsLift(PointAt(ink, end))) ++end;
    int16_t* first = frames + count * kKhwDimensions;
    std::memset(first, 0, (end - i) * kKhwDimensions * sizeof(int16_t));
    DescribeStroke({ink.points + 2 * i, end - i}, first);
    for (uint32_t p = i; p < end; ++p) {
      DescribeSurroundings(PointAt(ink, p), dense, frames + count++ * kKhwDimensions);
    }
    i = end + 1;
  }
  const Le32* centres = reinterpret_cast<const Le32*>(model.bytes + model.centres);
  for (int32_t d = 0; d < kKhwDimensions && count > 0; ++d, centres += kKhwLevels) {
    Standardise(frames + d, static_cast<int32_t>(count));
    for (uint32_t f = 0; f < count; ++f) {
      int16_t& value = frames[f * kKhwDimensions + static_cast<uint32_t>(d)];
      value = static_cast<int16_t>(NearestLevel(centres, value) * kKhwLevels);
    }
  }
  return count;
}
