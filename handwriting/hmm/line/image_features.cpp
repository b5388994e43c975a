// What the line looks like around a point: its column in a blurred picture, and the directions of the lines near it.
#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "handwriting/hmm/line/direction_codes.h"
#include "handwriting/hmm/line/frame_features.h"

namespace {

// The four direction values fill places 23 to 26, and the nine column values follow from 27.
constexpr int kDirectionsAt = 23, kColumnAt = 27;  // places in a frame

// A picture from scratch memory, or from the heap when the line is too long for it.
class Picture {
 public:
  // The size asked of the scratch memory is rounded up to a multiple of four, 10 bytes to 12. When
  // both sources fail, data_ is null and the picture tests false.
  Picture(int width, int height, HwrMemStack* scratch)
      : width_(width), height_(height), scratch_(scratch, (bytes() + 3) & ~size_t{3}) {
    data_ = scratch_ ? scratch_.data() : static_cast<uint8_t*>(std::malloc(bytes()));
    if (data_) std::memset(data_, 0, bytes());
  }
  ~Picture() {
    // Only the heap block is freed here; the other belongs to scratch_.
    if (!scratch_) std::free(data_);
  }
  Picture(const Picture&) = delete;
  Picture& operator=(const Picture&) = delete;

  explicit operator bool() const { return data_ != nullptr; }
  int width() const { return width_; }
  int height() const { return height_; }
  bool has(int x, int y) const { return x >= 0 && x < width_ && y >= 0 && y < height_; }
  // Stored column by column, so a step in y is one byte and a step in x is a whole height.
  uint8_t& at(int x, int y) { return data_[static_cast<size_t>(x) * height_ + y]; }
  // A column lies in one piece.
  const uint8_t* column(int x) const { return data_ + static_cast<size_t>(x) * height_; }

 private:
  size_t bytes() const { return static_cast<size_t>(width_) * height_; }

  // Must stay ahead of scratch_: members are initialised in the order of declaration, and bytes()
  // reads both of these to size it.
  int width_, height_;
  HwrScratch scratch_;
  uint8_t* data_;
};

// Calls `use` for each point that has a frame and isn't the only one of its stroke.
template <typename Use>
void ForFrames(const HmmFeatureInk& ink, Use use) {
  int frame = 0;
  for (int i = 0; i < ink.count; ++i) {
    if (IsPenUp(ink.points[i])) continue;
    // A lone point is passed over but still takes a number, so later points keep their own frames.
    // With strokes of one and two points, `use` sees frames 1 and 2.
    const bool alone = (i == 0 || IsPenUp(ink.points[i - 1])) && IsPenUp(ink.points[i + 1]);
    if (!alone) use(ink.points[i], frame);
    ++frame;
  }
}

// What is known of a column of the picture.
struct Column {
  // Pixel values added up plain, times the row, and times the row squared.
  int32_t sum, byRow, byRowSquared;  // of the pixels
  int16_t on, runs, top, bottom;
  bool hasPoint, hasDense;
  int16_t before, behind;  // neighbours whose edges are compared with each other
};

// Works in a fixed order: mark the columns that hold points, draw the blots, sum up each column,
// link the neighbours, then fill the frames. Each step reads what the ones before it left in
// columns_ or the picture.
class ColumnFeatures {
 public:
  ColumnFeatures(const HmmFeatureInk& ink, Picture* picture, Column* columns)
      : ink_(ink), picture_(*picture), columns_(columns) {}

  bool run(HmmFrame* frames) {
    // describe adds to these counters, and draw and the loop below only ever set the flags, so all
    // have to start from zero.
    std::memset(columns_, 0, sizeof(Column) * static_cast<size_t>(picture_.width()));
    for (int i = 0; i < ink_.count; ++i) {
      const HmmPoint point = ink_.points[i];
      if (!IsPenUp(point) && picture_.has(point.x, point.y)) columns_[point.x].hasPoint = true;
    }
    // Fails before a frame is written, so the caller's frames stay as they were.
    if (!draw()) return false;
    for (int x = 0; x < picture_.width(); ++x) describe(x);
    linkNeighbours();
    const int width = picture_.width(), height = picture_.height();
    ForFrames(ink_, [&](HmmPoint point, int frame) {
      const Column& column = columns_[point.x];
      const Column &before = columns_[column.before], &behind = columns_[column.behind];
      int32_t* out = frames[frame] + kColumnAt;
      out[0] = static_cast<int32_t>(10u * static_cast<uint32_t>(column.sum)) / width;
      out[1] = column.byRow / height;
      out[2] = column.byRowSquared / height / height;
      out[3] = column.runs;
      // The share of inked pixels between the edges, in percent. An empty column has top at height
      // - 1 and bottom at 0, so the divisor is 2 - height. With three rows or more that isn't
      // zero, and the result is 0.
      out[4] = 100 * column.on / (column.bottom + 1 - column.top);
      out[5] = column.top;
      out[6] = column.bottom;
      // Compares the blurred ink at the upper edges of the two neighbours; the next line does so
      // at the lower edges.
      out[7] = smooth(column.behind, behind.top) - smooth(column.before, before.top);
      out[8] = smooth(column.behind, behind.bottom) - smooth(column.before, before.bottom);
    });
    return true;
  }

 private:
  void raise(int x, int y, uint8_t value) {
    // Takes the larger value, so overlapping blots never dim each other and their order doesn't
    // matter.
    if (picture_.has(x, y)) picture_.at(x, y) = std::max(picture_.at(x, y), value);
  }

  // Each point leaves a blot that fades within two pixels.
  bool draw() {
    for (int i = 0; i < ink_.denseCount; ++i) {
      const HmmPoint point = ink_.dense[i];
      if (IsPenUp(point)) continue;
      const bool first = i == 0 || IsPenUp(ink_.dense[i - 1]);
      // A stroke of one point leaves no blot, and a point that repeats the one before would only
      // draw the same blot again.
      if (first ? IsPenUp(ink_.dense[i + 1]) : point == ink_.dense[i - 1]) continue;
      const int x = point.x, y = point.y;
      // Only the centre has to be inside; raise clips the rest of the blot at the border.
      if (!picture_.has(x, y)) return false;
      columns_[x].hasDense = true;
      // Written directly, as no blot holds a higher value.
      picture_.at(x, y) = 0x80;
      for (int d : {-1, 1}) {
        raise(x + d, y, 0x60);
        raise(x, y + d, 0x60);
        raise(x + d, y - 1, 0x40);
        raise(x + d, y + 1, 0x40);
        raise(x + 2 * d, y, 0x20);
        raise(x, y + 2 * d, 0x20);
      }
    }
    return true;
  }

  // Pixels 0, 32, 128, 0, 96 from the top give on 3, runs 2, top 1, bottom 4, sum 256 and byRow
  // 672.
  void describe(int x) {
    Column& column = columns_[x];
    const uint8_t* pixels = picture_.column(x);
    const int height = picture_.height();
    column.top = static_cast<int16_t>(height - 1);
    for (int y = 0; y < height; ++y) {
      const int32_t pixel = pixels[y];
      if (!pixel) continue;
      if (column.on++ == 0) column.top = static_cast<int16_t>(y);
      column.bottom = static_cast<int16_t>(y);
      // A run is counted at its first pixel, the one with nothing directly above it.
      if (y == 0 || !pixels[y - 1]) ++column.runs;
      column.sum += pixel;
      column.byRow += pixel * y;
      // With at most 257 rows and pixels up to 128, the sum stays near 720 million and fits in 32
      // bits. HmmExtractFeatColumn sets that limit on the rows.
      column.byRowSquared += pixel * y * y;
    }
  }

  // Within a stretch of ink, the nearest columns with a point; elsewhere the next columns.
  void linkNeighbours() {
    const int last = picture_.width() - 1;
    for (int x = 0; x <= last; ++x) {
      // Clamped so that the two always differ: column 0 gets 0 and 1, the last one gets the column
      // before it and itself.
      columns_[x].before = static_cast<int16_t>(std::clamp(x - 1, 0, last - 1));
      columns_[x].behind = static_cast<int16_t>(std::clamp(x + 1, 1, last));
    }
    int previous = -1, beforeThat = -1;  // columns with a point in this stretch
    const auto link = [this](int x, int before, int behind) {
      columns_[x].before = static_cast<int16_t>(before);
      columns_[x].behind = static_cast<int16_t>(behind);
    };
    // A column is linked once the next one with a point is known. In a stretch from 10 to 20 with
    // points at 10, 14 and 20, column 10 gets 10 and 14, column 14 gets 10 and 20, column 20 gets
    // 14 and 20. The pass beyond the last column closes a stretch that runs to the border. A
    // stretch with a single such column keeps the links set above.
    for (int x = 0; x <= last + 1; ++x) {
      if (x > last || !columns_[x].hasDense) {
        if (beforeThat >= 0) link(previous, beforeThat, previous);
        previous = beforeThat = -1;
      } else if (columns_[x].hasPoint) {
        if (previous >= 0) link(previous, beforeThat >= 0 ? beforeThat : previous, x);
        beforeThat = previous;
        previous = x;
      }
    }
  }

  // The mean of a pixel and its neighbours.
  int smooth(int x, int y) const {
    const int left = std::max(x - 1, 0), right = std::min(x + 1, picture_.width() - 1);
    const int top = std::max(y - 1, 0), bottom = std::min(y + 1, picture_.height() - 1);
    int sum = 0;
    for (int c = left; c <= right; ++c) {
      for (int r = top; r <= bottom; ++r) sum += picture_.at(c, r);
    }
    // Fewer pixels count at a border, four in a corner. Adding half the count rounds to the
    // nearest.
    const int count = (right - left + 1) * (bottom - top + 1);
    return (sum + count / 2) / count;
  }

  const HmmFeatureInk& ink_;
  Picture& picture_;
  Column* columns_;
};

// A picture of single pixels, and the directions of the lines through each, which many frames count.
class DirectionFeatures {
 public:
  DirectionFeatures(const HmmFeatureInk& ink, Picture* picture, Picture* patterns)
      : ink_(ink), picture_(*picture), patterns_(*patterns) {}

  void run(HmmFrame* frames) {
    for (int i = 0; i + 1 < ink_.count; ++i) {
      if (!IsPenUp(ink_.points[i]) && !IsPenUp(ink_.points[i + 1])) drawLine(ink_.points[i], ink_.points[i + 1]);
    }
    const int width = picture_.width(), height = picture_.height();
    // Starts only when all lines are drawn, since a pattern depends on the pixels around it. The
    // patterns go to a picture of their own, because the frames below still look for ink in the
    // first.
    for (int x = 0; x < width; ++x) {
      for (int y = 0; y < height; ++y) {
        if (picture_.at(x, y)) patterns_.at(x, y) = patternAt(x, y);
      }
    }
    ForFrames(ink_, [&](HmmPoint point, int frame) {
      // Up to eight columns around the point: 16 to 23 for x = 20. Near the left border the window
      // starts at 0 and keeps its width; at the right border it gets narrower.
      const int left = point.x < 5 ? 0 : point.x - 4, right = std::min(left + 7, width - 1);
      int top = height, bottom = -1;
      for (int x = left; x <= right; ++x) {
        const uint8_t* column = picture_.column(x);
        // Looks only above the best top so far, as the loop below looks only under the best
        // bottom.
        for (int y = 0; y < top; ++y) {
          if (column[y]) top = y;
        }
        for (int y = height - 1; y > bottom; --y) {
          if (column[y]) bottom = y;
        }
      }
      // No ink, or ink in a single row: the frame's four values stay as the caller left them.
      if (top >= bottom) return;
      const int w = std::max(1, (right + 1 - left) / 2), h = std::max(1, (bottom + 1 - top) / 2);
      // Counts the box and a larger one around it, so ink in the inner box weighs twice. Columns
      // 16 to 23 and rows 10 to 19 give w = 4 and h = 5, hence columns 12 to 27 and rows 5 to 24,
      // cut at the borders.
      const uint64_t sums =
          count(left, right, top, bottom) + count(std::max(0, left - w), std::min(width - 1, right + w),
                                                  std::max(0, top - h), std::min(height - 1, bottom + h));
      // The sum holds four counts of 16 bits side by side, which count adds in one go. A count
      // beyond 65535 would carry into its neighbour.
      for (int k = 0; k < 4; ++k) frames[frame][kDirectionsAt + k] = static_cast<uint16_t>(sums >> (16 * k));
    });
  }

 private:
  void set(int x, int y) {
    if (picture_.has(x, y)) picture_.at(x, y) = 1;
  }

  // Steps pixel by pixel along the longer side, so the line has no holes. From (0, 0) to (4, 2)
  // the rows are 0, 0, 1, 1, 2. Two equal points take the second branch with h = 0 and set one
  // pixel.
  void drawLine(HmmPoint from, HmmPoint to) {
    const int dx = to.x - from.x, dy = to.y - from.y, w = std::abs(dx), h = std::abs(dy);
    if (w > h) {
      for (int t = 0; t <= w; ++t) set(from.x + (dx < 0 ? -t : t), from.y + t * dy / w);
    } else {
      for (int t = 0; t <= h; ++t) set(from.x + (h ? dx * t / h : 0), from.y + (dy < 0 ? -t : t));
    }
  }

  uint64_t count(int left, int right, int top, int bottom) const {
    uint64_t sums = 0;
    for (int x = left; x <= right; ++x) {
      const uint8_t* column = patterns_.column(x);
      for (int y = top; y <= bottom; ++y) {
        if (column[y]) sums += g_ucDirCode4[column[y]];
      }
    }
    return sums;
  }

  uint8_t patternAt(int x, int y) const {
    constexpr struct {
      int8_t x, y;
    } kNeighbours[] = {{-1, 0}, {-1, 1}, {0, 1}, {1, 1}, {1, 0}, {1, 1}, {0, -1}, {-1, -1}};
    int pattern = 0;
    for (int i = 0; i < 8; ++i) {
      const int nx = x + kNeighbours[i].x, ny = y + kNeighbours[i].y;
      if (picture_.has(nx, ny) && picture_.at(nx, ny)) pattern |= 1 << i;
    }
    return static_cast<uint8_t>(pattern);
  }

  const HmmFeatureInk& ink_;
  Picture &picture_, &patterns_;
};

}  // namespace

bool HmmExtractFeatColumn(const HmmFeatureInk& ink, const HcrLineRect& rect, HwrMemStack* scratch, HmmFrame* frames) {
  // Three rows at least keep the divisor for an empty column from being zero, and 257 at most keep
  // the squared sums in range.
  if (rect.right < 2 || rect.right > 4096 || rect.bottom < 2 || rect.bottom > 256) return false;
  Picture picture(rect.right + 1, rect.bottom + 1, scratch);
  // Unlike a picture, the columns have no heap to fall back on; without scratch memory the
  // function returns false.
  HwrScratch columns(scratch, static_cast<uint32_t>(picture.width()) * sizeof(Column));
  return picture && columns && ColumnFeatures(ink, &picture, columns.as<Column>()).run(frames);
}

bool HmmExtractFeatDEF7(const HmmFeatureInk& ink, const HcrLineRect& rect, HwrMemStack* scratch, HmmFrame* frames) {
  Picture picture(rect.right + 1, rect.bottom + 1, scratch), patterns(rect.right + 1, rect.bottom + 1, scratch);
  if (!picture || !patterns) return false;
  DirectionFeatures(ink, &picture, &patterns).run(frames);
  return true;
}
