/*
 * Measures runs for writing in which characters may lie over one another. Besides size, reading
 * and neighbours, it looks at how far boxes overlap, where the run lies in the line and how
 * densely its box is inked. As with the other set of features, the inner gaps must already cover
 * the whole run. What can't be measured is marked as missing rather than set to 0, because 0 is a
 * possible value.
 */
#include "handwriting/segment/scoring/features.h"

namespace {

constexpr int kUnit = 64;

// How much the groups of a run stand side by side rather than one above the other.
int64_t VerticalOverlap(const Run& run) {
  if (run.extent() == 0) return kMissingFeature;
  int64_t sum = 0;
  for (int i = run.first; i < run.last; ++i) {
    const HcrPreSegRecord &a = run.line.groups[i], &b = run.line.groups[i + 1];
    // Neighbours spanning 10 to 50 and 30 to 80 share 20. Those with no rows in common still count
    // 1, so a pair can't lower the sum.
    sum += std::max(std::min(a.y1, b.y1) - std::max(a.y0, b.y0), 1);
  }
  const int64_t area = int64_t{run.height} * run.width + 1;
  // The shape distance at the first boundary inside the run weights the sum; a negative one makes
  // the result 0.
  return area ? sum * std::max(0, run.line.shapes[run.first]) * kUnit / area : kMissingFeature;
}

int64_t ShapeRatio(const Run& run, const InnerGaps& inner, int halfCore) {
  if (run.isWholeLine()) return int64_t{inner.shape} * kUnit / halfCore;
  const int shape = run.boundaryShape();
  // A run that starts the line has nothing to compare with.
  if (!run.hasPrevious && shape >= 0) return shape ? 6 / shape : 6;
  return RatioToBoundary(inner.shape, shape, kUnit);
}

int64_t OverlapRatio(const Run& run, const InnerGaps& inner, int halfCore) {
  if (run.isWholeLine()) return int64_t{inner.overlap} * kUnit / halfCore;
  const int overlap =
      run.nearer([&] { return run.previous.right - run.box.left; }, [&] { return run.box.right - run.next.left; }, 0);
  return RatioToBoundary(inner.overlap, overlap, kUnit);
}

int LargestOverlap(const LineGaps& line) {
  // A line whose neighbours don't overlap gives 0, for which feature 86 is marked as missing.
  int largest = 0;
  for (int b = 0; b + 1 < line.count; ++b) largest = std::max(largest, line.groups[b].x1 - line.groups[b + 1].x0);
  return largest;
}

}  // namespace

void MeasureRunOnLine(const InnerGaps& inner, RawFeatures* f) {
  const Run& run = f->run;
  const LineGaps& line = run.line;
  const RunBox& box = run.box;
  const int64_t width = run.width, height = run.height, core = line.coreHeight;
  const bool isWhole = run.isWholeLine();
  // A core height of 1 would halve to 0, and the ratios of a whole line divide by this.
  const int halfCore = std::max(line.coreHeight / 2, 1);
  f->setTrajectory();
  f->setScaled(32, width);
  f->setScaled(33, height);
  f->set(34, (width * width + height * height) * kUnit / core / core);
  f->set(35, height == -1 ? kMissingFeature : width * kUnit / (height + 1));
  f->set(36, width * height * kUnit / core / core);
  f->setScaled(37, run.centroidY - line.centreY);
  f->set(38, run.hasNext ? f->scaled(run.point(run.slotBehind)[1] - run.point(run.lastSlot)[1]) : kMissingFeature);
  f->set(39, run.hasPrevious ? f->scaled(run.point(run.firstSlot)[1] - run.point(run.slotBefore)[1]) : kMissingFeature);
  f->setRelations(40, false);
  f->setRelations(45, true);
  f->setRivals(50, kOnLineRunGroups);
  f->setReading(52, kOnLineRunGroups);
  f->setJumps(62);
  const int start = TurnAtStart(run), end = TurnAtEnd(run);
  f->set(66, start == kMissingFeature ? end : start);
  f->set(67, end);
  f->setGrid(68);

  // Positions along the line are four times as fine as the other lengths, 256 to the core height
  // instead of 64.
  f->set(77, (run.centroidX - line.centreX) * 256 / core);
  f->set(78, (run.middle - line.centreX) * 256 / core);
  // How far the line goes on from the start of the next group; with nothing behind the run, the
  // width of the whole line.
  f->setScaled(79, line.right() - (run.hasNext ? run.next.left : line.left()));
  // Between two neighbours the difference is negative by the room they leave: a right edge of 100
  // and a next left edge of 180 give -80. With one neighbour it is the overlap with that one, and
  // without any the width of the line.
  const int from = run.hasNext ? run.next.left : run.hasPrevious ? box.left : line.left();
  const int to = run.hasPrevious ? run.previous.right : run.hasNext ? box.right : line.right();
  f->setScaled(80, to - from);
  const int64_t area = hcrSegGetGridInkArea(line.line, line.groups[run.first], run.width, run.height);
  f->set(81, f->scaled(area) * 4 / core);
  f->setScaled(82, inner.shape);
  f->setScaled(83, isWhole ? line.largestGap : run.boundaryShape());
  f->set(84, ShapeRatio(run, inner, halfCore));
  f->set(85, VerticalOverlap(run));
  const int largestOverlap = LargestOverlap(line);
  // An inner overlap of 9 where the line has 20 at most gives 10 * 64 / 20 = 32.
  f->set(86, largestOverlap ? (inner.overlap + 1) * int64_t{kUnit} / largestOverlap : kMissingFeature);
  f->set(87, OverlapRatio(run, inner, halfCore));
  f->setScaled(88, box.bottom - line.centreY);
  // The added 1 lets a box of width or height 0 through without dividing by 0.
  f->set(89, width < 0 || height < 0 ? kMissingFeature : area * kUnit / (width + 1) * 4 / (height + 1));
}
