/*
 * Finds the base line and the upper line of a line of writing, and may move and turn the ink on
 * the way. FindBaseLine first estimates both lines from the downward runs of the pen, which is
 * also where the ink is shifted and levelled. That estimate sets the tolerance for counting the
 * bottoms of the pen's movement, and this count steers the last step, which places the lines anew
 * from how often each row is crossed. When a later step has to give up, the lines of the earlier
 * one stay. Heights grow downwards, so a top has a smaller y than a bottom.
 */
#include "handwriting/hmm/line/base_line.h"

#include <algorithm>
#include <cstdlib>

#include "base/numbers.h"
#include "handwriting/ground/ink/fast_sqrt.h"

namespace {

// Ink after this many runs is ignored.
constexpr int kMaxRuns = 128;
constexpr int kMaxExtrema = 400;
constexpr int kFewRuns = 5;

int16_t Edge(int value) { return static_cast<int16_t>(value); }

void MoveBy(HmmPoint* points, int count, int dx, int dy) {
  for (int i = 0; i < count; ++i) {
    // Pen-up marks must keep their values, or they might no longer be recognised as marks.
    if (IsPenUp(points[i])) continue;
    points[i] = {static_cast<uint16_t>(points[i].x + dx), static_cast<uint16_t>(points[i].y + dy)};
  }
}

// A stretch in which the pen never goes up.
struct DownRun {
  int top, bottom;
  int minX, maxX;
  // Where the run ends; FitFeet takes this point as its foot.
  int bottomX;
  int count;

  int height() const { return bottom - top; }
};

// Negative when the two overlap: 10 to 30 against 25 to 40 gives -5, which DropHighRuns counts as
// near.
int GapBetween(const DownRun& a, const DownRun& b) { return a.minX < b.minX ? b.minX - a.maxX : a.minX - b.maxX; }

int MeanHeight(const DownRun* runs, int count) {
  int tops = 0, bottoms = 0;
  for (int i = 0; i < count; ++i) {
    tops += runs[i].top;
    bottoms += runs[i].bottom;
  }
  // Needs at least one run. Both means are rounded down by themselves: bottoms of 20 and tops of
  // 11 over two runs give 10 - 5 = 5, not 4.
  return bottoms / count - tops / count;
}

// Strokes follow one another here as if the pen had never been lifted.
int CollectRuns(const HmmPoint* points, int count, int minHeight, DownRun* runs) {
  int found = 0;
  DownRun run{};
  bool open = false;
  const HmmPoint* last = nullptr;
  const auto close = [&] {
    run.bottom = last->y;
    run.bottomX = last->x;
    // Short or flat runs are dropped here; the count includes the point at which the run began.
    if (open && run.count >= 5 && run.height() > minHeight) runs[found++] = run;
    open = false;
  };
  for (int i = 0; i < count && found < kMaxRuns; ++i) {
    const HmmPoint& point = points[i];
    if (IsPenUp(point)) continue;
    if (last && point.y < last->y) {
      // A level move goes on with an open run but never opens one.
      close();
    } else if (last && (open || point.y > last->y)) {
      if (!open) run = {last->y, 0, last->x, last->x, 0, 1};
      open = true;
      run.minX = std::min<int>(run.minX, point.x);
      run.maxX = std::max<int>(run.maxX, point.x);
      ++run.count;
    }
    last = &point;
  }
  // The last run has no upward move behind it that would close it.
  if (open && found < kMaxRuns) close();
  return found;
}

// Drops the runs that end well above a neighbour: they belong to high marks. Returns how many stay.
int DropHighRuns(DownRun* runs, int count) {
  const int height = MeanHeight(runs, count);
  const auto endsAbove = [height](const DownRun& run, const DownRun& other) {
    // With a mean height of 40, a run that ends at 50 counts as high beside one that ends at 100,
    // as 90 is less than 100, provided that the gap between them is below 40.
    return run.bottom + height < other.bottom && GapBetween(run, other) < height;
  };
  int kept = 0;
  for (int i = 0; i < count; ++i) {
    // Compares with the last run that stayed, but below with the next one whether or not that will
    // stay. Packing in place is fine, as `kept` never passes i.
    if (kept && endsAbove(runs[i], runs[kept - 1])) continue;
    if (i + 1 < count && endsAbove(runs[i], runs[i + 1])) continue;
    runs[kept++] = runs[i];
  }
  return kept;
}

// The line through the feet of the runs. Ink is turned by its slope, without a change of length worth the name.
struct Slope {
  int64_t rise, run;
  int atOrigin;

  // A zero run, as when all feet share one x, counts as level. With a rise of 5 over 100, the
  // point (200, 50) turns to (202, 40).
  int64_t share(int value) const { return run ? rise * value / run : 0; }
  int64_t turnedX(HmmPoint p) const { return p.x + share(p.y); }
  int64_t turnedY(HmmPoint p) const { return p.y - share(p.x); }
};

Slope FitFeet(const DownRun* runs, int count) {
  int64_t sumX = 0, sumY = 0;
  for (int i = 0; i < count; ++i) {
    sumX += runs[i].bottomX;
    sumY += runs[i].bottom;
  }
  const int64_t meanX = sumX / count, meanY = sumY / count;
  Slope slope{0, 0, 0};
  for (int i = 0; i < count; ++i) {
    // Least squares: the products of both deviations over the squares of the horizontal ones.
    slope.rise += (runs[i].bottomX - meanX) * (runs[i].bottom - meanY);
    slope.run += (runs[i].bottomX - meanX) * (runs[i].bottomX - meanX);
  }
  // Both parts shrink by the same factor, so their quotient hardly changes while later products
  // stay small. A rise of 1000000 is divided by 15 and becomes 66666.
  if (std::abs(slope.rise) > 65535) {
    const int64_t factor = std::max<int64_t>(2, std::abs(slope.rise) >> 16);
    slope.rise /= factor;
    slope.run /= factor;
  }
  // The height of the line at x = 0. Turning brings every point of the line to about this height.
  slope.atOrigin = static_cast<int>(meanY - slope.share(static_cast<int>(meanX)));
  return slope;
}

// Straightens the line; false when that would make it higher.
bool TurnInk(HmmPoint* points, int count, const Slope& slope, int maxHeight, HcrLineRect* rect) {
  int64_t left = INT64_MAX, top = INT64_MAX, bottom = INT64_MIN;
  for (int i = 0; i < count; ++i) {
    if (IsPenUp(points[i])) continue;
    left = std::min(left, slope.turnedX(points[i]));
    top = std::min(top, slope.turnedY(points[i]));
    bottom = std::max(bottom, slope.turnedY(points[i]));
  }
  // So far the ink was only measured. On false it is unchanged, and the caller can fall back on
  // the bottom edge.
  if (bottom - top >= maxHeight) return false;
  for (int i = 0; i < count; ++i) {
    if (IsPenUp(points[i])) continue;
    // Subtracting the smallest values keeps the unsigned coordinates from falling below zero.
    points[i] = {static_cast<uint16_t>(slope.turnedX(points[i]) - left),
                 static_cast<uint16_t>(slope.turnedY(points[i]) - top)};
  }
  rect->baseLine = Edge(static_cast<int>(slope.atOrigin - top));
  return true;
}

// Sets both lines of the rectangle.
void LinesFromRuns(HmmPoint* points, int count, int height, DownRun* runs, HcrLineRect* rect) {
  // A run has to exceed a tenth of the ink's height, and 10 at the least: in ink 200 high, 20.
  int found = CollectRuns(points, count, std::max(10, (height + 1) / 10), runs);
  const auto standOnBottom = [&](int letterHeight) {
    rect->baseLine = Edge(height);
    rect->upperLine = Edge(height - letterHeight);
  };
  // MeanHeight divides by the number of runs, so each step that may drop the last of them is
  // followed by such a check.
  if (found == 0) return standOnBottom(height);
  const int mean = MeanHeight(runs, found);
  // A few runs are believed only when the ink is less than six times as high as their mean. At
  // height 200 and mean 30 the limit is 180, so the whole height is taken.
  if (found < kFewRuns) return standOnBottom(height < 6 * mean ? mean : height);
  const auto unusual = [mean](const DownRun& run) {
    // Keeps runs from 0.4 to 1.3 times the mean: for a mean of 50, heights from 20 to 65.
    return 10 * run.height() < 4 * mean || 10 * run.height() > 13 * mean;
  };
  found = static_cast<int>(std::remove_if(runs, runs + found, unusual) - runs);
  if (found == 0) return standOnBottom(mean);
  const int usual = MeanHeight(runs, found);
  found = DropHighRuns(runs, found);
  if (found == 0) return standOnBottom(usual);
  const int letterHeight = MeanHeight(runs, found);
  if (found <= kFewRuns) return standOnBottom(letterHeight);
  const Slope slope = FitFeet(runs, found);
  // TurnInk comes second in the test, so the ink isn't touched when the slope is steeper than 3.
  if (std::abs(slope.rise) > 3 * slope.run || !TurnInk(points, count, slope, height + letterHeight, rect)) {
    return standOnBottom(letterHeight);
  }
  rect->upperLine = Edge(rect->baseLine - letterHeight);
}

// Follows the pen from top to bottom and back. Only the number of bottoms is of use; small or flat moves don't count.
class ExtremaTrace {
 public:
  // `lists` needs room for twice kMaxExtrema points: the tops fill the first half, the bottoms the
  // second.
  ExtremaTrace(const HmmPoint* points, int count, int tolerance, HmmPoint* lists)
      : points_(points), count_(count), tolerance_(tolerance), tops_(lists), bottoms_(lists + kMaxExtrema) {}

  // -1 when tops and bottoms don't go together.
  int countBottoms() {
    addTop(points_[0]);
    int before = points_[1].y, beforeThat = points_[0].y;  // across the ends of strokes
    for (int i = 2; i < count_ - 2; ++i) {
      if (IsPenUp(points_[i])) {
        // The stroke ended on a top without a bottom, which says nothing about letters and is
        // taken back. Otherwise its last pair is tested.
        if (bottomCount_ < topCount_) {
          --topCount_;
        } else {
          checkPair();
        }
        addTop(points_[i + 1]);
        continue;
      }
      const bool strokeEnds = IsPenUp(points_[i + 1]);
      if (strokeEnds) endStroke(points_[i]);
      // Steps over the pen-up mark, so that a stroke's last point is compared with the start of
      // the next stroke.
      const int ahead = strokeEnds ? i + 2 : i + 1;
      if (ahead + 1 < count_) {
        // Two heights before the point and two after it; a point that lies strictly between their
        // extremes is neither top nor bottom.
        const int window[4] = {beforeThat, before, points_[ahead].y, points_[ahead + 1].y};
        examine(points_[i], *std::min_element(window, window + 4), *std::max_element(window, window + 4));
      }
      beforeThat = before;
      before = points_[i].y;
    }
    // A surplus of up to two tops is tolerated. Beyond that FindBaseLine keeps the lines it has.
    if (topCount_ > bottomCount_ + 2) return -1;
    checkPair();
    return bottomCount_;
  }

 private:
  void addTop(HmmPoint point) {
    // When a list is full the point is dropped, but the direction still changes.
    if (topCount_ < kMaxExtrema) tops_[topCount_++] = point;
    lastIsTop_ = true;
  }
  void addBottom(HmmPoint point) {
    if (bottomCount_ < kMaxExtrema) bottoms_[bottomCount_++] = point;
    lastIsTop_ = false;
  }
  void endStroke(HmmPoint point) {
    // A stroke that ends on its way down has no turn there, so its last point is entered as the
    // bottom.
    if (lastIsTop_ && topCount_ && tops_[topCount_ - 1].y < point.y) addBottom(point);
  }
  void checkPair() {
    if (bottomCount_ == 0 || topCount_ < bottomCount_) return;
    const HmmPoint top = tops_[bottomCount_ - 1], bottom = bottoms_[bottomCount_ - 1];
    const int64_t dx = std::abs(top.x - bottom.x), dy = std::abs(top.y - bottom.y);
    // Drops a pair that is flat or small: 10 high and 17 wide goes, because 16 is less than 17.
    if (1.6 * dy < dx || FastSqrt2(Clamp<uint32_t>(dx * dx + dy * dy)) < tolerance_) {
      --topCount_;
      --bottomCount_;
    }
  }
  void examine(HmmPoint point, int lowest, int highest) {
    // `lowest` is the smallest y of the neighbours, so this point is at least as high on the page
    // as all of them.
    if (point.y <= lowest) {
      // While the pen still climbs, the last top moves along with it; a new top is added only
      // after a bottom, and above that one.
      if (lastIsTop_ && topCount_ && point.y < tops_[topCount_ - 1].y) {
        tops_[topCount_ - 1] = point;
      } else if (topCount_ == 0 || (!lastIsTop_ && bottomCount_ && point.y < bottoms_[bottomCount_ - 1].y)) {
        checkPair();
        addTop(point);
      }
    } else if (point.y >= highest) {
      // The same for bottoms: a deeper point replaces the last one, and a new one needs a top
      // above it.
      if (!lastIsTop_ && bottomCount_ && point.y > bottoms_[bottomCount_ - 1].y) {
        bottoms_[bottomCount_ - 1] = point;
      } else if (lastIsTop_ && topCount_ && point.y > tops_[topCount_ - 1].y) {
        addBottom(point);
      }
    }
  }

  const HmmPoint* points_;
  int count_;
  int tolerance_;
  HmmPoint* tops_;
  HmmPoint* bottoms_;
  int topCount_ = 0, bottomCount_ = 0;
  bool lastIsTop_ = true;
};

// How often the pen crosses each row.
void CountCrossings(const HmmPoint* points, int count, uint16_t* rows) {
  ++rows[points[0].y];
  for (int i = 0; i + 1 < count; ++i) {
    if (IsPenUp(points[i])) continue;
    const int y = points[i].y;
    if (IsPenUp(points[i + 1])) {
      ++rows[y];
      continue;
    }
    const int end = points[i + 1].y, step = end < y ? -1 : 1;
    // Leaves out the end row, which the next move or the pen-up counts. From 3 to 6 the rows 3, 4
    // and 5 go up by one; a level move adds nothing. `rows` must cover every y of the ink.
    for (int row = y; row != end; row += step) ++rows[row];
  }
}

void LinesFromCrossings(const uint16_t* rows, int rowCount, int bottoms, int max, HcrLineRect* rect) {
  int total = 0;
  for (int i = 0; i < rowCount; ++i) total += rows[i];
  const double mean = static_cast<double>(total) / rowCount;
  // Too little writing to look for zones: the base line goes to the last row and the upper line to
  // a third, so 90 rows give 89 and 30.
  if (bottoms <= 2 || (max <= 7 && mean < 3.55)) {
    rect->baseLine = Edge(rowCount - 1);
    rect->upperLine = Edge(rowCount / 3);
    return;
  }
  // A zone of many crossings counts when it holds the most crossed row. The small letters are the first of them, and
  // what lies between it and the next ones.
  int start = -1, end = rowCount - 1, ended = 0;
  for (int row = 0; row < rowCount && ended < 3;) {
    if (rows[row] < mean) {
      ++row;
      continue;
    }
    const int zone = row;
    bool counts = false;
    for (; row < rowCount && rows[row] >= mean; ++row) counts |= rows[row] == max;
    if (!counts) continue;
    if (start < 0) start = zone;
    // A zone that reaches the last row leaves `end` as it was: the last row for a first zone, the
    // end of the zone before for a later one.
    if (row < rowCount) {
      end = row;
      ++ended;
    }
  }
  // From 40 to 80 the upper line comes to 80 - 56 = 24, and with more than 12 bottoms to 80 - 48 =
  // 32.
  const double factor = bottoms > 12 ? 1.2 : 1.4;
  rect->upperLine = Edge(std::max(0, static_cast<int>(end - factor * (end - start))));
  rect->baseLine = Edge(end);
}

}  // namespace

void FindBaseLine(HmmPoint* points, int count, HcrLineRect* rect, int* crossings, HwrMemStack* scratch) {
  // These two values stay when the box is empty. *crossings is written only near the end, so on an
  // early return it keeps what the caller put there.
  rect->baseLine = 0;
  rect->upperLine = 4096;
  HmmBox box = GetBoundary(points, count);
  if (box.empty()) return;
  if (HwrScratch runs(scratch, kMaxRuns * sizeof(DownRun)); runs) {
    MoveBy(points, count, -box.left, -box.top);
    LinesFromRuns(points, count, box.bottom - box.top, runs.as<DownRun>(), rect);
    // Measured again, because turning may have changed both width and height.
    box = GetBoundary(points, count);
    *rect = {Edge(box.bottom), 0, Edge(box.right), 0, rect->upperLine, rect->baseLine};
  }

  int bottoms;
  {
    HwrScratch lists(scratch, 2 * kMaxExtrema * sizeof(HmmPoint));
    if (!lists) return;
    // A quarter of the letter height, but no more than a sixth of the ink's: lines at 100 and 40
    // give 15, which a bottom of 60 cuts to 10.
    int tolerance = (rect->baseLine - rect->upperLine) / 4;
    if (6 * tolerance > box.bottom) tolerance = box.bottom / 6;
    bottoms = ExtremaTrace(points, count, std::max(2, tolerance), lists.as<HmmPoint>()).countBottoms();
    if (bottoms < 0) return;
  }
  const int rowCount = box.bottom + 1;
  // Rounded up to a multiple of four bytes: five rows take 12.
  HwrScratch rows(scratch, (rowCount * sizeof(uint16_t) + 3) & ~size_t{3});
  if (!rows) return;
  uint16_t* counters = rows.as<uint16_t>();
  std::fill_n(counters, rowCount, 0);
  CountCrossings(points, count, counters);
  // A highest count of 7 is reported as 3 crossings.
  const int max = *std::max_element(counters, counters + rowCount);
  *crossings = static_cast<int>(max / 2.3);
  LinesFromCrossings(counters, rowCount, bottoms, max, rect);
}
