/*
 * Measures the space at a boundary between groups from the ink itself. A Boundary gathers up to
 * three groups on either side; if both sides are very low, the gap between their boxes is the
 * answer. Otherwise the height is cut into eight bands, Contours finds the innermost ink of both
 * sides in each, and the distances are averaged. The group behind the boundary must exist, and the
 * record after each gathered group is read to find where its ink ends.
 */
#include "handwriting/segment/measures/contour_gap.h"

#include <algorithm>

#include "handwriting/segment/measures/line_ink.h"

namespace {

constexpr int kBands = 8;
constexpr int kSideGroups = 3;

// A group next to the boundary, and those of the two behind it that are close enough to shape its outline.
struct Side {
  const HcrPreSegRecord* groups[kSideGroups];
  int count = 0;
  int left = 0x7FFF, right = -0x8000, top = 0x7FFF, bottom = -0x8000;

  void add(const HcrPreSegRecord& g) {
    groups[count++] = &g;
    left = std::min<int>(left, g.x0);
    right = std::max<int>(right, g.x1);
    top = std::min<int>(top, g.y0);
    bottom = std::max<int>(bottom, g.y1);
  }
  int height() const { return bottom - top; }
};

struct Boundary {
  Side left, right;
  int coreHeight;
  int leftWidth, rightWidth;  // of the two groups at the boundary

  Boundary(const HcrPreSegRecord* groups, int at, int groupCount, int coreHeight) : coreHeight(coreHeight) {
    left.add(groups[at]);
    for (int i = at - 1; i >= std::max(at - 2, 0); --i) {
      // The whole side has to stay narrower than the core height. With a core of 60 and the side's
      // right edge at 200, a group that starts at 150 is taken and one at 130 is not. A rejected
      // group doesn't end the search.
      if (left.right - groups[i].x0 < coreHeight) left.add(groups[i]);
    }
    right.add(groups[at + 1]);
    for (int i = at + 2; i < std::min(at + 4, groupCount); ++i) {
      if (groups[i].x1 - right.left < coreHeight) right.add(groups[i]);
    }
    leftWidth = groups[at].x1 - groups[at].x0;
    rightWidth = groups[at + 1].x1 - groups[at + 1].x0;
  }
  int top() const { return std::min(left.top, right.top); }
  int height() const { return std::max(left.bottom, right.bottom) - top(); }
  // Strokes as flat as these have no outline worth following.
  bool isFlat() const {
    return coreHeight < 16 || (left.height() < coreHeight >> 2 && right.height() < coreHeight >> 2);
  }
  int flatGap() const {
    const int gap = right.left - left.right;
    // Where isFlat holds with such a core, both sides are lower than a quarter of it. A common
    // height of half the core then means that one lies above the other. A gap of -12 between
    // widths of 80 and 40 becomes -12 + 5 + 10 = 3.
    const bool isStacked = coreHeight >= 16 && height() >= coreHeight >> 1;
    return isStacked ? gap + (rightWidth >> 3) + (leftWidth >> 3) : gap;
  }
};

// The ink nearest to the boundary in each band, from both sides.
struct Contours {
  int ends[kBands];  // the y behind each band
  int left[kBands], right[kBands];

  template <typename Take>
  void follow(const HcrSegLineInfo& line, const Side& side, int top, Take take) const {
    for (int i = 0; i < side.count; ++i) {
      const InkSpan ink = InkOfRun(line, side.groups[i], 0, 0);
      for (int k = 0; k < ink.count; ++k) {
        const uint16_t* point = ink.at(k);
        if (!IsPoint(point) || point[1] < top) continue;
        // A point whose y equals an end belongs to the next band, and from the last end on to
        // none.
        const auto band = std::upper_bound(ends, ends + kBands, point[1]) - ends;
        if (band < kBands) take(band, point[0]);
      }
    }
  }
  void trace(const HcrSegLineInfo& line, const Boundary& b) {
    std::fill(left, left + kBands, -1);
    std::fill(right, right + kBands, 9999);
    follow(line, b.left, b.top(), [&](auto band, int x) { left[band] = std::max(left[band], x); });
    follow(line, b.right, b.top(), [&](auto band, int x) { right[band] = std::min(right[band], x); });
  }
};

}  // namespace

int GetShapeDis(const HcrSegLineInfo& line, const HcrPreSegRecord* groups, int boundary, int groupCount,
                int coreHeight) {
  const Boundary b(groups, boundary, groupCount, coreHeight);
  if (b.isFlat()) return b.flatGap();
  Contours c;
  int end = b.top();
  for (int k = 0; k < kBands; ++k) {
    // The differences spread the rounding, so the last end meets the bottom exactly. A height of
    // 20 puts the first ends at 3, 5 and 8 below the top and the last at 20.
    end += (k + 2) * b.height() / kBands - (k + 1) * b.height() / kBands;
    c.ends[k] = end;
  }
  c.trace(line, b);
  const int farLeft = b.left.right - b.leftWidth / 2, farRight = b.right.left + b.rightWidth / 2;
  int sum = 0, weights = 0;
  for (int k = 0; k < kBands; ++k) {
    const bool hasLeft = c.left[k] >= 0 && c.left[k] >= farLeft, hasRight = c.right[k] < 9999 && c.right[k] <= farRight;
    // Bands with ink on both sides count double. One of these with a distance of 10 and one
    // without ink at 40 would give (20 + 40) / 3 = 20.
    const int weight = hasLeft && hasRight ? 2 : 1;
    sum += weight * ((hasRight ? c.right[k] : farRight) - (hasLeft ? c.left[k] : farLeft));
    weights += weight;
  }
  return sum / weights;
}

int GetQuarterShapeDis(const HcrSegLineInfo& line, const HcrPreSegRecord* groups, int boundary, int groupCount,
                       int coreHeight) {
  const Boundary b(groups, boundary, groupCount, coreHeight);
  if (b.isFlat()) return b.flatGap();
  Contours c;
  for (int k = 0; k < kBands; ++k) c.ends[k] = b.top() + (k + 1) * (b.height() >> 3);
  c.trace(line, b);
  const int farLeft = b.left.right - (b.leftWidth >> 2), farRight = b.right.left + (b.rightWidth >> 2);
  int sum = 0;
  // A band without ink holds -1 or 9999, which max and min replace by the far limits, so it needs
  // no test of its own.
  for (int k = 0; k < kBands; ++k) sum += std::min(c.right[k], farRight) - std::max(c.left[k], farLeft);
  return sum >> 3;
}
