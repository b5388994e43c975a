#include "handwriting/hmm/korean/features.h"

#include <algorithm>
#include <bit>
#include <cstdlib>
#include <cstring>

#include "base/bytes.h"
#include "base/halving.h"
#include "handwriting/hmm/records/fixed_root.h"
#include "handwriting/hmm/records/pen_motion.h"

namespace {

// The places of the features behind those of the pen's motion.
constexpr int32_t kInkAround = kPenMotionValues;     // 3 by 3 cells
constexpr int32_t kInkByDirection = kInkAround + 9;  // right and down, left and down, left and up, right and up
constexpr int32_t kNear = 3, kFar = 10;              // edges of the cells around a point

PenVector Between(HmmPoint from, HmmPoint to) { return {to.x - from.x, to.y - from.y}; }

PenVector CutOff(PenVector v) {
  const auto limited = [](int32_t value) { return std::clamp(value, -kLongestStep, kLongestStep); };
  return {limited(v.x), limited(v.y)};
}

// The cell of ink that lies so far off, or -1.
int32_t CellOf(PenVector off) {
  if (std::abs(off.x) > kFar || off.y < -kFar) return -1;
  const int32_t column = off.x < -kNear ? 0 : off.x <= kNear ? 1 : 2;
  const int32_t below = off.y + (column == 0 ? 1 : 0);  // the left column's lower edges are one higher
  if (below > kFar) return -1;
  return column + 3 * (off.y < -kNear ? 0 : below <= kNear ? 1 : 2);
}

void DescribeSurroundings(HmmPoint point, const KhwInk& dense, KhwFrame& frame) {
  int16_t *cells = frame + kInkAround, *directions = frame + kInkByDirection;
  for (int32_t i = 0; i < dense.count; ++i) {
    const HmmPoint ink = dense.points[i];
    const PenVector off = Between(point, ink);
    if (IsPenUp(ink) || std::abs(off.x) > kFar || std::abs(off.y) > kFar) continue;
    if (const int32_t cell = CellOf(off); cell >= 0) ++cells[cell];
    if (i + 1 == dense.count || IsPenUp(dense.points[i + 1])) continue;
    const PenVector step = Between(ink, dense.points[i + 1]);
    if (step.x == 0 && step.y == 0) continue;
    const int32_t quarter = step.y < 0 ? (step.x < 0 ? 2 : 3) : (step.x < 0 ? 1 : 0);
    ++directions[quarter];
    // A steep one counts for a neighbour, too.
    constexpr int32_t kNeighbour[] = {2, 0, 3, 2};
    if (std::abs(step.y) > 3 * std::abs(step.x)) ++directions[kNeighbour[quarter]];
  }
}

// ---- Standardising ----

// How many steps of two bits a number is long.
int32_t BitPairs(uint32_t value) { return (std::bit_width(value) + 1) / 2; }

int64_t Shift(int64_t value, int32_t left) { return left >= 0 ? value * (int64_t{1} << left) : value >> -left; }

// The square root of a variance, at least 1.
int32_t Deviation(uint32_t variance) {
  if (variance == 0) return 1;
  const int32_t scale = 30 - 2 * BitPairs(variance);
  const int32_t root = HmmFeatSqrt(static_cast<int32_t>(Shift(variance, scale)));
  return std::max(static_cast<int32_t>(Shift(root, -scale / 2)), 1);
}

// Sets a feature of all frames against its mean and spread. Sums wrap at 32 bits.
void Standardise(KhwFrame* frames, int32_t count, int32_t feature) {
  int32_t sum = 0;
  uint32_t squares = 0;
  for (int32_t i = 0; i < count; ++i) {
    const int32_t x = frames[i][feature];
    sum += x;
    squares += static_cast<uint32_t>(x * x);
  }
  const int32_t squareShift = 30 - 2 * BitPairs(squares), shift = squareShift / 2;
  const int64_t mean = Shift(sum, squareShift) / count;
  const int64_t variance = count > 1 ? (Shift(squares, squareShift) - sum * mean) / (count - 1) : 0;
  const int64_t centre = Shift(mean, -shift);
  const int32_t deviation = Deviation(static_cast<uint32_t>(variance));
  for (int32_t i = 0; i < count; ++i) {
    int16_t& x = frames[i][feature];
    x = static_cast<int16_t>(std::clamp<int64_t>((Shift(x, shift) - centre) * 10000 / deviation, -32767, 32767));
  }
}

// The nearest of ascending centres, the higher one of two equally near.
int32_t NearestLevel(const Le32* centres, int32_t value) {
  const auto centre = [&](uint32_t i) { return int64_t{static_cast<int32_t>(uint32_t{centres[i]})}; };
  const uint32_t high = SortedPlace(1, kKhwLevels - 1, int64_t{value} + 1, centre), low = high - 1;
  return static_cast<int32_t>(std::abs(centre(high) - value) <= std::abs(value - centre(low)) ? high : low);
}

}  // namespace

int32_t KhwHmmExtractFixedFeature(const KhwInk& ink, const KhwInk& dense, const KhwHmmModel& model, KhwFrame* frames) {
  int32_t count = 0;
  for (int32_t start = 0, end; start < ink.count; start = end + 1) {
    end = start;
    while (end < ink.count && !IsPenUp(ink.points[end])) ++end;
    KhwFrame* stroke = frames + count;
    std::memset(stroke, 0, static_cast<size_t>(end - start) * sizeof(KhwFrame));
    DescribePenMotion(ink.points + start, end - start, stroke, CutOff);
    for (int32_t i = start; i < end; ++i) DescribeSurroundings(ink.points[i], dense, frames[count++]);
  }
  const Le32* centres = reinterpret_cast<const Le32*>(model.bytes + model.centres);
  for (int32_t d = 0; d < kKhwDimensions && count > 0; ++d, centres += kKhwLevels) {
    Standardise(frames, count, d);
    for (int32_t f = 0; f < count; ++f) {
      frames[f][d] = static_cast<int16_t>(NearestLevel(centres, frames[f][d]) * kKhwLevels);
    }
  }
  return count;
}
