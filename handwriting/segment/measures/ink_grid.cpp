/*
 * Resamples ink and counts where it lies. hcrSegInterpolation scales the points and fills the way
 * between them, and GetCurBitMap sorts the result into nine cells; both must be given the same
 * ratio, as the box arrives unscaled. hcrSegGetGridInkArea works apart from them, on the line's
 * own points.
 */
#include "handwriting/segment/measures/ink_grid.h"

#include <algorithm>
#include <cstdlib>

#include "base/numbers.h"

namespace {

constexpr int kMostSlots = kInterpolatedSlots - 1;

int Scale(int value, double ratio) { return Saturate<int>(value * ratio + 0.5); }
// The largest value marks the end of a stroke.
uint16_t ScaleCoordinate(uint16_t value, double ratio) {
  // The cap keeps a scaled point from being read as the end of a stroke.
  return static_cast<uint16_t>(std::min(Scale(value, ratio), 0xFFFE));
}

struct Writer {
  uint16_t* out;
  int count = 0;

  bool put(int x, int y) {
    if (count >= kMostSlots) return false;
    out[2 * count] = static_cast<uint16_t>(x);
    out[2 * count + 1] = static_cast<uint16_t>(y);
    ++count;
    return true;
  }
  // The points behind (x, y), up to and including the next one.
  bool go(int x, int y, int nextX, int nextY) {
    const int dx = nextX - x, dy = nextY - y;
    // The longer axis sets the number of steps: from (0, 0) to (4, 2) the points are (1, 0), (2,
    // 1), (3, 1) and (4, 2). A repeated point takes no step and is not written again.
    const int steps = std::max(std::abs(dx), std::abs(dy));
    // Besides giving up early, this keeps the products below within an int.
    if (steps > kMostSlots) return false;
    for (int i = 1; i <= steps; ++i) {
      if (!put(x + i * dx / steps, y + i * dy / steps)) return false;
    }
    return true;
  }
};

// A grid of 1, 2 or 4 cells each way. Its steps grow, so the last cells reach beyond the run.
struct GridSide {
  int cells;
  int ends[5];

  // A size of 20 from 0 gives four cells that end at 5, 10, 20 and 35; a size of 10 gives two that
  // end at 5 and 10.
  GridSide(int start, int size) : cells(size < 8 ? 1 : size < 16 ? 2 : 4) {
    ends[0] = start;
    ends[1] = start + size / cells;
    for (int i = 1; i < cells; ++i) ends[i + 1] = ends[i] + i * size / cells;
  }
};

}  // namespace

int hcrSegInterpolation(const InkSpan& ink, double ratio, uint16_t* out) {
  Writer writer{out};
  bool isDown = false;
  int lastX = 0, lastY = 0;
  for (int i = 0; i < ink.count; ++i) {
    const uint16_t* point = ink.at(i);
    if (!IsPoint(point)) {
      if (!writer.put(point[0], point[1])) return 0;
      isDown = false;
      continue;
    }
    const int x = ScaleCoordinate(point[0], ratio), y = ScaleCoordinate(point[1], ratio);
    // The first point of a stroke is written alone, so no ink is made up between strokes. On
    // failure, out is left partly filled.
    if (!(isDown ? writer.go(lastX, lastY, x, y) : writer.put(x, y))) return 0;
    isDown = true;
    lastX = x;
    lastY = y;
  }
  return writer.count;
}

void GetCurBitMap(const InkSpan& interpolated, double ratio, const RunBox& box, uint16_t* cells) {
  const int centreX = Scale((box.left + box.right) >> 1, ratio), centreY = Scale((box.top + box.bottom) >> 1, ratio);
  // At least 6, so that a sixth of the side is never 0 and the middle row and column keep some
  // extent.
  const int width = std::max(Scale(box.right - box.left, ratio), 6);
  const int height = std::max(Scale(box.bottom - box.top, ratio), 6);
  std::fill(cells, cells + 9, uint16_t{0});
  for (int i = 0; i < interpolated.count; ++i) {
    const uint16_t* point = interpolated.at(i);
    if (!IsPoint(point)) continue;
    const int dx = point[0] - centreX, dy = point[1] - centreY;
    if (std::abs(dx) > width / 2 || std::abs(dy) > height / 2) continue;
    const int column = dx < -(width / 6) ? 0 : dx <= width / 6 ? 1 : 2;
    // On the left, the lower borders belong to the row below.
    const int border = column == 0 ? 1 : 0;
    if (dy > height / 2 - border) continue;
    // With a height of 60, a dy of 10 falls in the middle row, but in the left column in the
    // bottom one.
    const int row = dy < -(height / 6) ? 0 : dy <= height / 6 - border ? 1 : 2;
    ++cells[3 * row + column];
  }
}

int32_t hcrSegGetGridInkArea(const HcrSegLineInfo& line, const HcrPreSegRecord& group, int width, int height) {
  const GridSide rows(group.y0, height), columns(group.x0, width);
  const uint16_t* points = line.primPoints + 2 * FirstSlot(line, group);
  const int count = (group.pointCount + 1) / 2;
  int64_t area = 0;
  for (int r = 0; r < rows.cells; ++r) {
    for (int c = 0; c < columns.cells; ++c) {
      RunBox ink{10000, 0, 10000, 0};
      for (int i = 0; i < count; ++i) {
        const int x = points[2 * i], y = points[2 * i + 1];
        // Both borders are included, so a point on a shared one counts in both cells.
        if (x < columns.ends[c] || x > columns.ends[c + 1] || y < rows.ends[r] || y > rows.ends[r + 1]) continue;
        ink = {std::min(ink.left, x), std::max(ink.right, x), std::min(ink.top, y), std::max(ink.bottom, y)};
      }
      // A cell without points, or with all of them in one row or column, adds nothing.
      if (ink.right > ink.left && ink.bottom > ink.top) {
        area += int64_t{ink.right - ink.left} * (ink.bottom - ink.top);
      }
    }
  }
  return Clamp<int32_t>(area);
}
