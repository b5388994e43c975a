/*
 * Turns a run of groups into numbers that compare it with its line: its size, the gaps inside it
 * against those at its ends, its place beside its neighbours, and how it was read. The gaps inside
 * are gathered step by step while the run grows, and measuring takes them as they stand. They must
 * therefore have been extended to the last group of the run beforehand. Lengths are set against
 * the core height, so that large and small writing compare.
 */
#include "handwriting/segment/scoring/features.h"

// A run of one group has no gap inside and keeps these lowest values.
InnerGaps::InnerGaps(const LineGaps& line)
    : sum(line.gapFloor), gap(line.gapFloor), shape(line.shapeFloor), overlap(-line.largestGap) {}

// Looks at the newest boundary alone, so it must be called once for each group added, in order.
void InnerGaps::extend(const LineGaps& line, int first, int last) {
  const int here = std::max(line.gaps[last - 1], line.gapFloor);
  // A sum of 10 stays 10 after a gap of -3 and becomes 15 after one of 5.
  sum = here < 1 ? std::max(sum, here) : sum + here;
  gap = std::max(gap, here);
  shape = std::max(shape, line.shapes[last - 1]);
  int right = line.groups[first].x1;
  for (int i = first + 1; i < last; ++i) right = std::max<int>(right, line.groups[i].x1);
  // Boxes that end at 120 before a group that starts at 110 overlap by 10. From two groups on, the
  // value is at least 0.
  overlap = std::max({overlap, right - line.groups[last].x0, 0});
}

void MeasureRun(const InnerGaps& inner, RawFeatures* f) {
  const Run& run = f->run;
  const LineGaps& line = run.line;
  const RunBox& box = run.box;
  // In 64 bits, because squares are multiplied by the unit before they are divided.
  const int64_t unit = f->unit, width = run.width, height = run.height, core = line.coreHeight;
  const bool isWhole = run.isWholeLine();
  f->setTrajectory();
  f->setScaled(32, width);
  f->setScaled(33, height);
  f->setScaled(34, run.nearer([&] { return run.middle - (run.previous.left + run.previous.right) / 2; },
                              [&] { return (run.next.left + run.next.right) / 2 - run.middle; }, run.width));
  f->setScaled(35, run.nearer([&] { return box.left - run.previous.right; }, [&] { return run.next.left - box.right; },
                              line.largestGap));
  f->setScaled(36, run.nearer([&] { return run.centroidX - line.groups[run.first - 1].meanX; },
                              [&] { return line.groups[run.last + 1].meanX - run.centroidX; }, run.width));
  // A run 60 wide and 80 high with a core height of 50 gives 10000 * 64 / 50 / 50 = 256.
  f->set(37, (width * width + height * height) * unit / core / core);
  f->set(38, height == -1 ? kMissingFeature : width * unit / (height + 1));
  f->set(39, width * height * unit / core / core);

  f->setScaled(40, inner.shape);
  f->setScaled(41, isWhole ? line.largestGap : run.boundaryShape());
  // A whole line has no boundary to compare with; half the core height takes its place, hence the
  // factor 2.
  f->set(42, isWhole ? inner.shape * 2 * unit / core : RatioToBoundary(inner.shape, run.boundaryShape(), f->unit));
  f->setScaled(43, inner.sum);
  f->setScaled(44, inner.gap);
  f->set(45, line.largestGap ? (inner.gap + 1) * unit / line.largestGap : kMissingFeature);
  // Between two neighbours the smaller gap counts: 12 before and 20 behind give 12. At an end of
  // the line there is just one to take.
  const int gap = run.hasPrevious && run.hasNext
                      ? std::min(line.leftFrom[run.last + 1] - box.right, box.left - line.rightBefore[run.first - 1])
                  : run.hasPrevious ? line.gaps[run.first - 1]
                  : run.hasNext     ? line.gaps[run.last]
                                    : 0;
  f->setScaled(46, isWhole ? line.largestGap : gap);
  f->set(47, isWhole || line.largestGap == 0 ? kMissingFeature : gap * unit / line.largestGap);
  f->set(48, isWhole ? inner.gap * 2 * unit / core : RatioToBoundary(inner.gap, gap, f->unit));

  f->setScaled(49, run.centroidY - line.centreY);
  for (int axis = 0; axis < 2; ++axis) {
    const auto jump = [&](int from, int to) { return run.point(to)[axis] - run.point(from)[axis]; };
    const int nearer = run.nearer([&] { return jump(run.slotBefore, run.firstSlot); },
                                  [&] { return jump(run.lastSlot, run.slotBehind); }, 0);
    f->set(50 + axis, isWhole ? kMissingFeature : f->scaled(nearer));
  }
  f->setRelations(52, false);
  f->setRelations(57, true);
  f->setRivals(62, kRunGroups);
  f->setReading(64, kRunGroups);
  f->setJumps(74);
  const int start = TurnAtStart(run), end = TurnAtEnd(run);
  // An end without a turn borrows that of the other; both stay missing when neither has one.
  f->set(78, start == kMissingFeature ? end : start);
  f->set(79, end == kMissingFeature ? start : end);
  f->setGrid(80);
}
