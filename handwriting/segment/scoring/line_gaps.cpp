/*
 * Measures once per line what its runs are compared with: the core height, the centre and the gaps
 * between groups. Running edges from both sides come first, as the gaps are differences between
 * them; the floors and the largest gap follow from the gaps. All of it is taken from the boxes at
 * construction, so trimming groups later leaves the gaps as they were.
 */
#include "handwriting/segment/scoring/line_gaps.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/segment/measures/contour_gap.h"
#include "handwriting/segment/measures/line_measures.h"

namespace {

constexpr int kLongLine = 8;  // groups

int HalveBelow(int value, int limit) { return value < limit ? value / 2 : value; }

}  // namespace

LineGaps::LineGaps(const HcrSegLineInfo& line, const HcrPreSegTable& table)
    : line(line),
      groups(table.groups),
      count(table.groupCount),
      coreHeight(hcrSegGetCoreHeight(line.prims, line.primCount)),
      ratio(60.0 / coreHeight),
      centreX(hcrSegGetCenterX(line.prims, line.primCount)),
      centreY(hcrSegGetCenterY(line.prims, line.primCount)) {
  for (int b = 0; b < count; ++b) {
    rightBefore[b] = b ? std::max<int>(rightBefore[b - 1], groups[b].x1) : groups[b].x1;
  }
  // Higher than any 16-bit edge, so the last group sets the first minimum.
  leftFrom[count] = 0x7FFF;
  for (int b = count - 1; b >= 0; --b) leftFrom[b] = std::min<int>(leftFrom[b + 1], groups[b].x0);

  const bool olMode = line.engine->olMode;
  int largest = 0, second = 0;
  gapFloor = shapeFloor = 0;
  // When characters may overlap, the distances between direct neighbours count too. They are at
  // least as large as the gaps below, which take in all groups on both sides.
  for (int b = 0; olMode && b + 1 < count; ++b) {
    largest = std::max(largest, groups[b + 1].x0 - groups[b].x1);
    shapeFloor = std::min(shapeFloor, -GetQuarterShapeDis(line, groups, b, count, coreHeight));
  }
  for (int b = 0; b + 1 < count; ++b) {
    // Boxes 0 to 50, 20 to 40 and 60 to 90 leave 10 before the third, not 20, because the first
    // one reaches further.
    gaps[b] = leftFrom[b + 1] - rightBefore[b];
    shapes[b] = GetShapeDis(line, groups, b, count, coreHeight);
    if (gaps[b] >= largest) {
      second = largest;
      largest = gaps[b];
    } else {
      second = std::max(second, gaps[b]);
    }
    gapFloor = std::min(gapFloor, gaps[b]);
    shapeFloor = std::min(shapeFloor, shapes[b]);
  }
  // Beyond 8 groups one wide gap shouldn't set the measure alone: 40 and 20 give 30.
  largestGap = count > kLongLine ? (largest + second) / 2 : largest;
  // With a core height of 80 the limit is -20: -30 becomes -15, while -18 stays.
  gapFloor = HalveBelow(gapFloor, -(coreHeight >> 2));
  shapeFloor = HalveBelow(shapeFloor, -(coreHeight >> 3));
}

void TrimGroups(HcrPreSegTable* table) {
  constexpr int kSmall = 30;
  for (HcrPreSegRecord* g = table->groups; g < table->groups + table->groupCount; ++g) {
    const int width = g->x1 + 1 - g->x0, height = g->y1 + 1 - g->y0;
    // How far the ink's mean lies to the right of the middle of the box, and above it.
    const int right = g->meanX - ((g->x0 + g->x1) >> 1), up = ((g->y0 + g->y1) >> 1) - g->meanY;
    // A box from 0 to 79 with its mean at 55 is off by 16, more than an eighth of 80, so its left
    // edge moves in by 8.
    if (width > kSmall && right >= width >> 3) {
      g->x0 = static_cast<int16_t>(g->x0 + (right >> 1));
    } else if (width > kSmall && -right >= width >> 3) {
      g->x1 = static_cast<int16_t>(g->x1 - (-right >> 1));
    }
    // Of the height just the bottom edge is moved, when the ink lies mostly above the middle.
    if (height > kSmall && up >= height >> 3) g->y1 = static_cast<int16_t>(g->y1 - (up >> 1));
  }
}
