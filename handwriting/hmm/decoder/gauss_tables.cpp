/*
 * Finds the acoustic tables in the image, checks them once and scores states against them. Loading
 * leaves pointers into the image, which must therefore outlive the tables. For a frame the order
 * is FeatIdx, TakeDensities, TableScore: features become places in the table, the places become
 * rows of densities, and a state takes the best sum among its components. Scoring checks no index
 * itself and relies on what LoadGaussTables has verified.
 */
#include "handwriting/hmm/decoder/gauss_tables.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <limits>

#include "base/halving.h"
#include "base/numbers.h"

namespace {

constexpr int kFeatureStride = kGaussLevels * kGaussians;
constexpr int kEarlyFeatures = 16;  // a component that is behind after these is given up

// Takes an array from the image and steps behind it; null when the image ends before.
template <typename Number>
const Number* Take(Bytes image, size_t* at, size_t count) {
  // After a failure the place lies beyond the image, so the takes that follow fail too and the
  // caller can do with one check after the last.
  const Number* numbers = image.all<Number>(*at, count);
  *at += numbers ? count * sizeof(Number) : image.size() + 1;
  return numbers;
}

// Forty densities of 16 bits add up to at most about 1.3 million, so the signed sum can't
// overflow. It is returned unsigned so that adding a component's constant wraps instead of being
// undefined.
uint32_t SumOfDensities(const HwrFrameDensities& frame, const uint8_t* gaussians, int from, int to) {
  int32_t sum = 0;
#pragma GCC unroll 8
  for (int d = from; d < to; ++d) sum += frame[d][gaussians[d]];
  return static_cast<uint32_t>(sum);
}

}  // namespace

bool LoadGaussTables(Bytes image, int32_t stateCount, HwrGaussTables* tables) {
  const size_t count = image.le32(0), states = static_cast<size_t>(stateCount);
  size_t at = 4;
  HwrGaussTables read{};
  read.constants = Take<Le32>(image, &at, count);
  read.logDensities = Take<Le16>(image, &at, kFrameFeatures * kFeatureStride);
  read.levels = Take<Le32>(image, &at, kFrameFeatures * kGaussLevels);
  read.gaussians = image.part(at, kFrameFeatures * count).data();
  if (!read.gaussians) return false;
  at += kFrameFeatures * count;
  const size_t startBytes = image.le32(at);
  at += 4;
  read.firstComponents = image.all<Le16>(at, states);
  at += startBytes + 4;  // a number stands between that nobody reads
  read.componentCounts = image.part(at, states).data();
  // The array is stepped over by its stated length, which may exceed two bytes a state but must
  // not fall short of it.
  if (startBytes < 2 * states || !read.firstComponents || !read.componentCounts) return false;

  for (size_t state = 0; state < states; ++state) {
    const size_t components = read.componentCounts[state];
    // With 500 components, a state that begins at 498 and has 3 is refused. A state without
    // components may begin anywhere, for its start is never followed.
    if (components > 0 && read.firstComponents[state] + components > count) return false;
  }
  const uint8_t* end = read.gaussians + kFrameFeatures * count;
  // Each of these bytes later picks one of the 100 densities in a feature's row, without another
  // check.
  if (std::any_of(read.gaussians, end, [](uint8_t gaussian) { return gaussian >= kGaussians; })) return false;
  *tables = read;
  return true;
}

void FeatIdx(const HwrGaussTables* tables, const float* frames, int32_t* offsets, int32_t frameCount,
             int32_t levelStride) {
  for (int32_t i = 0; i < frameCount * kFrameFeatures; ++i) {
    const int d = i % kFrameFeatures;
    // The value is clamped to 32 bits but held in 64, so neither x + 1 nor the differences below
    // can overflow.
    const int64_t x = Saturate<int32_t>(frames[i] * 10000.0f);
    const Le32* levels = tables->levels + d * kGaussLevels;
    const auto level = [levels](uint32_t q) { return int64_t{static_cast<int32_t>(levels[q])}; };
    const uint32_t high = SortedPlace(1, kGaussLevels - 1, x + 1, level), low = high - 1;
    // A tie goes to the upper level: between 1000 and 1300, 1149 takes the lower and 1150 the
    // upper.
    const uint32_t nearest = level(high) - x > x - level(low) ? low : high;
    // With a stride of 100, level 5 of feature 2 is at 500 + 2 * 6400 = 13300.
    offsets[i] = static_cast<int32_t>(nearest) * levelStride + d * kFeatureStride;
  }
}

static_assert(std::endian::native == std::endian::little, "densities are copied as they lie in the file");
void TakeDensities(const HwrGaussTables* tables, const int32_t* offsets, HwrFrameDensities* frame) {
  for (int d = 0; d < kFrameFeatures; ++d) {
    std::memcpy((*frame)[d], tables->logDensities + offsets[d], sizeof(*frame)[d]);
  }
}

int32_t TableScore(const HwrGaussTables* tables, const HwrFrameDensities& frame, int32_t state) {
  int32_t best = std::numeric_limits<int32_t>::min();
  const uint32_t first = tables->firstComponents[state];
  for (uint32_t c = first; c < first + tables->componentCounts[state]; ++c) {
    const uint8_t* gaussians = tables->gaussians + kFrameFeatures * size_t{c};
    // Sums wrap: only a damaged table has constants that large.
    const uint32_t early = tables->constants[c] + SumOfDensities(frame, gaussians, 0, kEarlyFeatures);
    // This spares 24 lookups, and can't change the result as long as the remaining densities add
    // nothing above zero.
    if (static_cast<int32_t>(early) <= best) continue;
    const uint32_t total = early + SumOfDensities(frame, gaussians, kEarlyFeatures, kFrameFeatures);
    best = std::max(best, static_cast<int32_t>(total));
  }
  return best;
}
