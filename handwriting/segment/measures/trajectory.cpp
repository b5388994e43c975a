/*
 * Describes the pen's way around a run by sampled positions, and the turn between two directions.
 * Walk follows the ink from an anchor and writes four x values, then four y values;
 * hcrSegGet32GeoFeat does this on both sides of the jumps before and behind the run, and fills in
 * for a jump that doesn't exist.
 */
#include "handwriting/segment/measures/trajectory.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/ground/ink/direction_table.h"

namespace {

constexpr int kSamples = 3;

struct Walk {
  const InkSpan& line;
  const LineScale& scale;
  int middle;  // of the jump that the pen makes

  // With a core height of 40 and a shift of 5, a distance of 60 becomes 60 * 32 / 40 = 48. The
  // core height must not be 0.
  int16_t scaled(int64_t distance) const { return Feature(distance * (1 << scale.shift) / scale.coreHeight); }
  // Writes a point and the next samples in a direction; those beyond the end of the ink are missing.
  void go(int slot, int direction, int16_t* xs, int16_t* ys) const {
    const int step = std::max(2 * (scale.coreHeight / 8), 1);
    const uint16_t* anchor = line.at(slot);
    std::fill(xs, xs + kSamples + 1, int16_t{kMissingFeature});
    std::fill(ys, ys + kSamples + 1, int16_t{kMissingFeature});
    for (int sample = 0;; ++sample) {
      xs[sample] = scaled(anchor[0] - middle);
      ys[sample] = scaled(anchor[1] - scale.centreY);
      if (sample == kSamples) return;
      const uint16_t* point;
      do {
        slot += direction;
        if (slot < 0 || slot >= line.count) return;
        point = line.at(slot);
      } while (!IsPoint(point) || std::abs(point[0] - anchor[0]) + std::abs(point[1] - anchor[1]) <= step);
      anchor = point;
    }
  }
};

struct Direction {
  int cosine, sine;

  Direction(int x, int y) {
    const auto& table = c_ucChcrFeatCosXY;
    if (const int largest = std::max(std::abs(x), std::abs(y)); largest > kLongestStep) {
      // The divisor exceeds largest / (kLongestStep + 1), so both parts fit the table afterwards.
      const int divisor = largest / (kLongestStep + 1) + 1;
      x /= divisor;
      y /= divisor;
    }
    const int a = std::abs(x), b = std::abs(y);
    cosine = x < 0 ? -table[a][b] : table[a][b];
    sine = y < 0 ? -table[b][a] : table[b][a];
  }
};

}  // namespace

void hcrSegGet32GeoFeat(const InkSpan& line, int first, int last, const LineScale& scale, int16_t* f) {
  const bool hasBefore = first >= 2, hasAfter = last + 2 < line.count;
  // The pen jumps over the slot that ends a stroke.
  if (hasBefore) {
    const int middle = (line.at(first - 2)[0] + line.at(first)[0]) >> 1;
    Walk{line, scale, middle}.go(first - 2, -1, f, f + 4);
    Walk{line, scale, middle}.go(first, 1, f + 8, f + 12);
  }
  if (hasAfter) {
    const int middle = (line.at(last)[0] + line.at(last + 2)[0]) >> 1;
    Walk{line, scale, middle}.go(last, -1, f + 16, f + 20);
    Walk{line, scale, middle}.go(last + 2, 1, f + 24, f + 28);
  }
  int16_t unused[kSamples + 1];
  // Without a jump there is no middle to measure x from, so just the y values are kept.
  if (!hasBefore) Walk{line, scale, 0}.go(first, 1, unused, f + 12);
  if (!hasAfter) Walk{line, scale, 0}.go(last, -1, unused, f + 20);
  if (!hasBefore && !hasAfter) {
    std::fill(f, f + 12, int16_t{kMissingFeature});
    std::fill(f + 16, f + 20, int16_t{kMissingFeature});
    std::fill(f + 24, f + 32, int16_t{kMissingFeature});
  } else if (!hasBefore) {
    // The first run borrows the positions at its end for those before it, and the x values behind
    // it for those at its start. The last run does the reverse.
    std::copy_n(f + 16, 12, f);
  } else if (!hasAfter) {
    std::copy_n(f, 4, f + 16);
    std::copy_n(f + 8, 8, f + 24);
  }
}

int TurnBetween(int x1, int y1, int x2, int y2) {
  const Direction p(x1, y1), q(x2, y2);
  // This is the sine of p's angle minus q's, so swapping the two directions changes the sign.
  return (p.sine * q.cosine - p.cosine * q.sine) >> 7;
}
