/*
 * Describes each gap between neighbouring groups of strokes in 24 limited 16-bit numbers, a ratio
 * and a flag. Constructing GapMeasures does the work that concerns the whole line: it finds the
 * height of the writing, draws in the group boxes, and derives the clear space at each gap and the
 * units to measure with. run then fills one entry of the line's gaps for each pair of groups. The
 * line needs at least one stroke and one group, and its groups and character count are changed in
 * place.
 */
#include "handwriting/hmm/line/gap_features.h"

#include <algorithm>

#include "base/numbers.h"

namespace {

int16_t Limited(int64_t value) { return static_cast<int16_t>(std::clamp<int64_t>(value, -32768, kGapLimit)); }
// In 256ths of a unit: a gap of 10 at a height of 40 gives 64. The unit must not be 0, which is
// why the units below are kept at 1 or more.
int64_t Per256(int64_t value, int unit) { return value * 256 / unit; }

// The height of the writing: not of a single high stroke, but of the stretches of a line.
int FindLineHeight(const HcrGapLine& line) {
  const HcrGapStroke* strokes = line.strokes;
  const int count = line.strokeCount;
  int left = strokes[0].minX, right = strokes[0].maxX, top = strokes[0].minY, bottom = strokes[0].maxY, widest = 1;
  for (int i = 0; i < count; ++i) {
    left = std::min(left, strokes[i].minX);
    right = std::max(right, strokes[i].maxX);
    top = std::min(top, strokes[i].minY);
    bottom = std::max(bottom, strokes[i].maxY);
    widest = std::max(widest, strokes[i].maxX - strokes[i].minX);
  }
  if (right - left < 3 * widest) return bottom - top + 1;

  constexpr int kStretches = 8;
  int heights[kStretches], found = 0;
  // A stroke belongs to the stretch its left edge lies in, and a stretch without strokes is passed
  // over. At most 8 are noted, from the left.
  for (int x = left; x <= right && found < kStretches; x += 2 * widest) {
    int high = 0xFFFF, low = -1;
    for (int i = 0; i < count; ++i) {
      if (strokes[i].minX < x || strokes[i].minX >= x + 2 * widest) continue;
      high = std::min(high, strokes[i].minY);
      low = std::max(low, strokes[i].maxY);
    }
    if (low >= 0) heights[found++] = low - high;
  }
  // Heights of 40, 36 and 10 give a threshold of 26, so the result is 1 + 76 / 2 = 39. If all are
  // 0, none passes and the result is 1.
  const int threshold = 2 * *std::max_element(heights, heights + found) / 3;
  int sum = 0, high = 0;
  for (int i = 0; i < found; ++i) {
    if (heights[i] <= threshold) continue;
    sum += heights[i];
    ++high;
  }
  return high ? 1 + sum / high : 1;
}

// A long stroke that sticks out on one side doesn't count in full.
void PullToCentre(int lineHeight, HcrGapGroup* group) {
  const int w = group->maxX - group->minX + 1, h = group->maxY - group->minY + 1;
  const int offX = group->meanX - (group->minX + group->maxX) / 2;
  const int offY = (group->minY + group->maxY) / 2 - group->meanY;
  if (2 * w > lineHeight) {
    if (offX >= w / 16) {
      // With edges at 0 and 40 and a mean of 30 the offset is 10, and the left edge moves to 5.
      group->minX += offX / 2;
    } else if (-offX >= w / 16) {
      group->maxX += offX / 2;
    }
  }
  // offY is above 0 when the mean lies above the middle, so only the lower edge is drawn in, never
  // the upper one.
  if (offY >= h / 16 && 2 * h > lineHeight) group->maxY -= offY / 2;
}

class GapMeasures {
 public:
  GapMeasures(const HmmPoint* points, const HcrLineRect& rect, int crossings, HcrGapLine* line)
      : points_(points), line_(*line), groups_(line->groups), last_(line->groupCount - 1) {
    height_ = FindLineHeight(line_);
    // Must come before the running edges below, which are taken from the drawn-in boxes.
    for (int i = 0; i <= last_; ++i) PullToCentre(height_, groups_ + i);
    reach_[0] = groups_[0].maxX;
    for (int i = 1; i <= last_; ++i) reach_[i] = std::max(reach_[i - 1], groups_[i].maxX);
    start_[last_] = groups_[last_].minX;
    for (int i = last_ - 1; i >= 0; --i) start_[i] = std::min(start_[i + 1], groups_[i].minX);

    int widest = 1, second = 1;
    for (int i = 0; i < last_; ++i) {
      if (gap(i) > widest) {
        second = widest;
        widest = gap(i);
      } else {
        second = std::max(second, gap(i));
      }
    }
    // Both start at 1, so this is at least 1. Gaps of 4, 12 and 30 give 21.
    wideGap_ = (widest + second) / 2;
    estimateCharacters(rect, crossings);
    // With a single gap, or a line hardly wider than it is high, half the height serves as the
    // unit instead of the widest gaps.
    const bool narrow = last_ == 1 || 4 * (reach_[last_] - start_[0]) < 5 * height_;
    gapUnit_ = std::max(1, narrow ? height_ / 2 : wideGap_);
  }

  void run() {
    for (int k = 0; k < last_; ++k) measure(k, line_.gaps + k);
  }

 private:
  // Between all that lies left of it and all that lies right.
  int gap(int k) const { return start_[k + 1] - reach_[k]; }
  bool isWide(const HcrGapGroup& group) const { return 2 * (group.maxX - group.minX + 1) > 3 * height_; }
  bool isTall(const HcrGapGroup& group) const { return group.maxY - group.minY + 1 >= height_ / 4; }

  void estimateCharacters(const HcrLineRect& rect, int crossings) {
    const int core = rect.baseLine - rect.upperLine;
    const int width = std::max(1, rect.bottom > 3 * core ? rect.bottom / 3 : static_cast<int>(0.8 * core));
    int written = rect.right - rect.left;
    for (int i = 0; i < last_; ++i) {
      if (gap(i) >= width / 3) written -= gap(i);
    }
    const int byWidth = std::max(1, (written + width / 2) / width);
    // The weights add up to 2, so this is about twice the count: 5 by width and 6 crossings give
    // 11, and so 5 characters.
    const int both = static_cast<int>(0.8 * byWidth + 1.2 * std::max(1, crossings));
    line_.characters = std::max(1, both / 2);
    // both / 4 is about half the count and rounds the division.
    letterWidth_ = std::max(1, (written + both / 4) / line_.characters);
  }

  // 1 for a gap that stands out, 0 and less for one like its neighbours.
  float GetGapRatioFtr(int k) const {
    if (last_ == 1) return 1.0f;
    if (gap(k) <= 0) return 0.0f;
    const auto limit = static_cast<float>(10 * letterWidth_), letter = static_cast<float>(letterWidth_);
    float sum = 0, weights = 0;
    for (int j = 0; j < last_; ++j) {
      if (j == k) {
        // The gap itself counts in full, so the weights never add up to 0 and the ratio never
        // passes 1.
        sum += 1;
        weights += 1;
        continue;
      }
      // The width of the writing between the two gaps. From ten letters on, the other gap no
      // longer counts.
      const auto way = static_cast<float>(j < k ? reach_[k] - start_[j + 1] : reach_[j] - start_[k + 1]);
      if (way <= 0 || way >= limit) continue;
      const float proximity = way < letter ? 1.0f : letter / way;
      // With a letter of 10 and 30 between the gaps, this is (0.33 + 0.7) / 2, about 0.52.
      const float weight = (proximity + (limit - way) / limit) / 2;
      sum += static_cast<float>(gap(k) - std::max(gap(j), 0)) / static_cast<float>(gap(k)) * weight;
      weights += weight;
    }
    return sum / weights;
  }

  struct SliceDistance {
    int mean, smallest, largest;
  };

  // How far apart two groups are, row by row: letters may reach over one another.
  SliceDistance SpaceSegSliceDist(const HcrGapGroup& left, const HcrGapGroup& right) const {
    const int apart = right.minX - left.maxX, half = apart > 0 ? apart / 2 : 0;
    const int top = std::min(left.minY, right.minY), span = std::max(left.maxY, right.maxY) - top;
    const bool small = height_ < 16;
    if (small || (!isTall(left) && !isTall(right))) {
      // The rows aren't compared here. The distance of the boxes stands in for them, and half of
      // it is added for low marks whose common span reaches half the height.
      const int distance = small || 2 * span < height_ ? apart : apart + half;
      return {distance, distance, distance};
    }
    if (!isTall(left) || !isTall(right)) return {apart + half, apart + half, apart + half};

    constexpr int kBands = 8;
    const int leftLimit = left.maxX - (left.maxX - left.minX + 1) / 4;
    const int rightLimit = right.minX + (right.maxX - right.minX + 1) / 4;
    SliceDistance distance{0, 0, 0};
    for (int b = 0; b < kBands; ++b) {
      const int from = top + b * span / kBands, to = top + (b + 1) * span / kBands;
      int x0 = -1, x1 = 0x10000;
      forPoints(left, from, to, [&x0](int x) { x0 = std::max(x0, x); });
      forPoints(right, from, to, [&x1](int x) { x1 = std::min(x1, x); });
      // A row that is empty, or whose ink ends too far inside the box, takes the box edge moved
      // back by half the distance. If this happens on both sides, boxes 10 apart count as 20.
      if (x0 < leftLimit) x0 = left.maxX - half;
      if (x1 > rightLimit) x1 = right.minX + half;
      const int here = x1 - x0;
      distance.mean += here;
      distance.smallest = b ? std::min(distance.smallest, here) : here;
      distance.largest = b ? std::max(distance.largest, here) : here;
    }
    distance.mean >>= 3;  // rounds down below 0, too
    return distance;
  }

  template <typename Use>
  void forPoints(const HcrGapGroup& group, int from, int to, Use use) const {
    for (int s = group.firstStroke; s < group.firstStroke + group.strokeCount; ++s) {
      const HcrGapStroke& stroke = line_.strokes[s];
      for (int i = stroke.firstPoint; i < stroke.firstPoint + stroke.pointCount; ++i) {
        if (points_[i].y >= from && points_[i].y < to) use(points_[i].x);
      }
    }
  }

  // The wider gap next to this one, in its own units.
  int64_t neighbourGap(int k) const {
    if (gap(k) <= 0) return kGapLimit;
    // A line's end counts as a gap as wide as what its last group lacks to a wide one.
    const auto missing = [this](const HcrGapGroup& end) { return (2 * end.minX + 3 * height_ - 2 * end.maxX) / 2; };
    const int before = k > 0 ? gap(k - 1) : missing(groups_[0]);
    const int behind = k + 1 < last_ ? gap(k + 1) : missing(groups_[last_]);
    int neighbour = std::max(before, behind);
    // If one of the two groups is wide, only the gap on the far side of the other counts; if both
    // are, none does.
    if (isWide(groups_[k])) {
      neighbour = isWide(groups_[k + 1]) ? 0 : behind;
    } else if (isWide(groups_[k + 1])) {
      neighbour = before;
    }
    return Per256(std::max(neighbour, 0), gap(k));
  }

  // The narrower of the two stretches up to the next gap as wide as this one.
  int narrowerRun(int k) const {
    int i = k - 1, j = k + 1;
    while (i >= 0 && gap(i) < gap(k)) --i;
    while (j < last_ && gap(j) < gap(k)) ++j;
    // i may have stopped at -1 and j at last_, so both indices are still valid.
    return std::min(reach_[k] - start_[i + 1], reach_[j] - start_[k + 1]);
  }

  void measure(int k, HcrGap* out) const {
    const HcrGapGroup &left = groups_[k], &right = groups_[k + 1];
    // Relies on the strokes of the groups being stored one group after another, so that this is
    // the last stroke of the left group.
    const HcrGapStroke& before = line_.strokes[right.firstStroke - 1];
    const HmmPoint from = points_[before.firstPoint + before.pointCount - 1];
    const HmmPoint to = points_[line_.strokes[right.firstStroke].firstPoint];
    const int dx = to.x - from.x, dy = to.y - from.y;
    const SliceDistance distance = SpaceSegSliceDist(left, right);
    const int apart = right.minX - left.maxX, means = right.meanX - left.meanX;
    const float ratio = out->ratio = GetGapRatioFtr(k);
    int16_t* f = out->features;
    const auto weighted = [ratio](int64_t value) {
      // Saturate comes before the limit, because converting a float that is too large for the
      // integer type is undefined.
      return Limited(Saturate<int64_t>(static_cast<float>(value) * (ratio * 50)));
    };
    f[0] = Limited(Per256(apart, height_));
    f[1] = Limited(Per256(means, height_));
    f[2] = Limited(Per256(distance.mean, gapUnit_));
    f[3] = Limited(Per256(gap(k), height_));
    f[4] = Limited(neighbourGap(k));
    f[5] = Limited(Per256(narrowerRun(k), height_));
    f[6] = Limited(Per256(gap(k), gapUnit_));
    f[7] = Limited(Per256(dx, height_));
    // A pen that moves back counts as not moving sideways, which leaves only its way up or down.
    const int64_t forward = std::max(dx, 0);
    f[8] = Limited(Per256(forward * forward + int64_t{dy} * dy, height_));
    f[9] = Limited(Saturate<int64_t>(ratio * 100));
    f[10] = weighted(f[0]);
    f[11] = weighted(f[1]);
    f[12] = weighted(distance.mean);
    f[13] = weighted(gap(k));
    f[14] = weighted(dx);
    // Writes four values from g on, so the two calls below fill 15 to 18 and 19 to 22. Only large
    // values are capped before the division; negative ones pass.
    const auto inThreeUnits = [&](int value, int16_t* g) {
      const int64_t limited = std::min<int64_t>(int64_t{value} * 256, kGapLimit);
      g[0] = Limited(limited / height_);
      g[1] = Limited(limited / wideGap_);
      g[2] = Limited(limited / letterWidth_);
      g[3] = Limited(Saturate<int64_t>(static_cast<float>(value) * 1000 * ratio / static_cast<float>(letterWidth_)));
    };
    inThreeUnits(distance.smallest, f + 15);
    inThreeUnits(distance.largest, f + 19);
    f[23] = Limited(Per256(means, letterWidth_));
    // Judged by the two boxes, not by the clear space: less than a tenth of the height apart, and
    // less than 0.3 of it on average over the rows.
    out->looksNarrow = f[0] < 0.1 * 256 && distance.mean < 0.3 * height_;
  }

  const HmmPoint* points_;
  HcrGapLine& line_;
  HcrGapGroup* groups_;
  int last_;  // group
  int height_;
  int reach_[kMaxGapStrokes], start_[kMaxGapStrokes];  // of all groups up to this one, and from this one on
  int wideGap_;
  int gapUnit_;
  int letterWidth_;
};

}  // namespace

void ExtractGmmFeature(const HmmPoint* points, const HcrLineRect& rect, int crossings, HcrGapLine* line) {
  GapMeasures(points, rect, crossings, line).run();
}
