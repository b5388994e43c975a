// How the pen moves through a point and turns there, and what was written around it.
#include <algorithm>
#include <cstdlib>

#include "handwriting/hmm/line/frame_features.h"
#include "handwriting/hmm/line/prepare.h"
#include "handwriting/hmm/records/pen_motion.h"

namespace {

// The nine cells of the surroundings start at the first place, the four counters of direction at
// the second.
constexpr int kContextAt = kPenMotionValues, kWaysAt = 19;  // places in a frame

PenVector Divided(PenVector v) {
  const int longer = std::max(std::abs(v.x), std::abs(v.y));
  // One divisor for both sides roughly keeps the direction. It is chosen so that the longer side
  // comes out no greater than kLongestStep; division cuts towards zero.
  const int divisor = longer > kLongestStep ? longer / (kLongestStep + 1) + 1 : 1;
  return {v.x / divisor, v.y / divisor};
}

// One direction of the window around a point: three zones, which overlap in the middle.
class Zones {
 public:
  Zones(int size, const uint8_t* weights) : half_(size / 2), sixth_(size / 6), odd_(size / 3 % 2), weights_(weights) {}

  // Weights of a point that lies d beyond the frame's.
  struct Weights {
    int low = 0, middle = 0, high = 0;
  };
  bool reaches(int d) const { return d >= -half_ - 1 && d <= half_ + odd_; }
  // Call it only for a d within the window, as d becomes an index into the weights. In a window of
  // 21, a point 3 beyond the frame's counts 2 in the middle zone and 1 in the high one; at 0 it
  // counts 3 in the middle alone.
  Weights at(int d) const {
    Weights found;
    if (d > sixth_ - odd_) {
      found.high = weights_[d - sixth_];
    } else if (d <= -sixth_) {
      found.low = weights_[d + half_ + 1];
    }
    if (d >= -sixth_ - 1 && d <= sixth_ + odd_) found.middle = weights_[d + sixth_ + 1];
    return found;
  }

 private:
  int half_, sixth_, odd_;
  const uint8_t* weights_;
};

constexpr uint8_t kRowWeights[] = {1, 2, 3, 3, 3, 3, 3, 3, 3, 3, 3, 2, 1};
constexpr uint8_t kWideWeights[] = {1, 2, 3, 3, 3, 3, 3, 3, 2, 1};
constexpr uint8_t kNarrowWeights[] = {1, 2, 3, 3, 3, 3, 3, 2, 1, 0};

// Sorts the dense points by x once, so that each frame looks only at the columns near it instead
// of the whole line.
class Surroundings {
 public:
  Surroundings(const HmmFeatureInk& ink, HmmFeatureSettings settings)
      : ink_(ink),
        halfWidth_(settings.contextWidth / 2),
        halfHeight_(settings.contextHeight / 2),
        odd_(settings.contextWidth / 3 % 2),
        columns_(settings.contextWidth, settings.contextWidth == 21 ? kNarrowWeights : kWideWeights),
        rows_(settings.contextHeight, kRowWeights) {
    for (int i = 0; i < std::min(ink.denseCount, kLineRoom); ++i) {
      // Keeps indices rather than points, because countWay needs the point written next, not the
      // next one to the right.
      if (!IsPenUp(ink.dense[i])) byColumn_[count_++] = static_cast<uint16_t>(i);
    }
    std::sort(byColumn_, byColumn_ + count_, [&ink](int a, int b) { return ink.dense[a].x < ink.dense[b].x; });
  }

  void describe(HmmPoint at, int32_t* frame) const {
    uint8_t cells[3][3] = {};  // counters wrap
    uint8_t ways[4] = {};
    // The first point that isn't left of the window; the search relies on the sorting.
    const uint16_t *end = byColumn_ + count_, *near = std::partition_point(byColumn_, end, [&](int i) {
      return ink_.dense[i].x - at.x < -halfWidth_ - 1;
    });
    for (; near != end; ++near) {
      const int i = *near;
      const HmmPoint point = ink_.dense[i];
      const int dx = point.x - at.x, dy = point.y - at.y;
      // All further points lie at least as far right, so the loop can end here.
      if (!columns_.reaches(dx)) break;
      if (dy < -halfHeight_ - 1 || dy > halfHeight_ + 1) continue;
      const Zones::Weights x = columns_.at(dx), y = rows_.at(dy);
      const int across[3] = {x.low, x.middle, x.high}, down[3] = {y.low, y.middle, y.high};
      for (int r = 0; r < 3; ++r) {
        // A point adds up to 9 to a cell. Thus 29 such points make 261, which is kept as 5.
        for (int c = 0; c < 3; ++c) cells[r][c] = static_cast<uint8_t>(cells[r][c] + down[r] * across[c]);
      }
      const bool inside = dx >= -halfWidth_ && dx < halfWidth_ + odd_ && dy >= -halfHeight_ && dy <= halfHeight_;
      // Reads one place further on, so the dense ink needs a pen lift after its last point. A lift
      // adds no direction.
      const HmmPoint next = ink_.dense[i + 1];
      if (inside && !IsPenUp(next)) countWay(next.x - point.x, next.y - point.y, ways);
    }
    for (int i = 0; i < 9; ++i) frame[kContextAt + i] = cells[i / 3][i % 3];
    for (int i = 0; i < 4; ++i) frame[kWaysAt + i] = ways[i];
  }

 private:
  // Each quarter of the circle has its counter; steep and flat steps count for the next one, too.
  static void countWay(int a, int b, uint8_t* ways) {
    if (a == 0 && b == 0) return;
    // A step of (1, 2) adds 2 to its own quarter only; (1, 5) is steep, as 3 < 5, and adds 1 to
    // the next quarter, too.
    if (a >= 0 && b >= 0) {
      ways[0] += 2;
      if (3 * a < b) {
        ++ways[1];
      } else if (a > 3 * b) {
        ++ways[3];
      }
    } else if (a >= 0) {
      ways[3] += 2;
      if (3 * a < -b) {
        ++ways[2];
      } else if (a > -3 * b) {
        ++ways[0];
      }
    } else if (b >= 0) {
      ways[1] += 2;
      if (-3 * a < b) {
        ++ways[0];
      } else if (3 * b < -a) {
        ++ways[2];
      }
    } else {
      ways[2] += 2;
      if (-3 * a < -b) {
        ++ways[3];
      } else if (-3 * b < -a) {
        ++ways[1];
      }
    }
  }

  const HmmFeatureInk& ink_;
  int halfWidth_, halfHeight_, odd_;
  Zones columns_, rows_;
  uint16_t byColumn_[kLineRoom];  // the dense points from left to right
  int count_ = 0;
};

}  // namespace

// Writes one frame for each point and none for pen lifts, so the frames of all strokes follow each
// other without gaps.
void HmmExtractFeat_online(const HmmFeatureInk& ink, HmmFeatureSettings settings, HmmFrame* frames) {
  const Surroundings surroundings(ink, settings);
  for (int i = 0; i < ink.count;) {
    int end = i;
    while (!IsPenUp(ink.points[end])) ++end;
    // Takes a stroke as a whole, since motion depends on neighbouring points. The search for its
    // end has no other limit than the pen lift, which every stroke must therefore have.
    DescribePenMotion(ink.points + i, end - i, frames, Divided);
    for (; i < end; ++i, ++frames) surroundings.describe(ink.points[i], *frames);
    ++i;  // the pen lift
  }
}
