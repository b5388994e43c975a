// A run of groups and its neighbours: what both kinds of feature lists are made of.
#pragma once

#include <algorithm>
#include <cstdint>

#include "handwriting/segment/measures/ink_grid.h"
#include "handwriting/segment/scoring/line_gaps.h"

constexpr int kMostRawFeatures = 90;

struct Run {
  const LineGaps& line;
  int first, last;  // groups
  RunBox box;
  int width, height;
  int middle, centroidX, centroidY;

  // What lies before and behind it: a group, joined with the next one when that is close.
  bool hasPrevious, hasNext;
  RunBox previous, next;
  // Slots of the ink: the last point before the run and its first, its last and the first behind it.
  int slotBefore, firstSlot, lastSlot, slotBehind;

  Run(const LineGaps& line, int first, int last);

  int extent() const { return last - first; }
  bool isWholeLine() const { return !hasPrevious && !hasNext; }
  bool isTooWide() const { return extent() >= 1 && width >= 2 * line.coreHeight && width >= 1.5 * height; }
  InkSpan lineInk() const { return {line.line.primPoints, line.line.primPointCount}; }
  const uint16_t* point(int slot) const { return line.line.primPoints + 2 * slot; }

  // The smaller of what both sides say, or what the only one says. Neither function is asked about a side that the run
  // lacks.
  template <typename Before, typename Behind>
  int nearer(Before before, Behind behind, int neither) const {
    if (hasPrevious && hasNext) return std::min<int>(before(), behind());
    return hasPrevious ? before() : hasNext ? behind() : neither;
  }
  int boundaryShape() const {
    return nearer([&] { return line.shapes[first - 1]; }, [&] { return line.shapes[last]; }, 0);
  }
};

// The raw features of a run. Lengths count in parts of the core height.
struct RawFeatures {
  const Run& run;
  int unit;  // parts of the core height
  int16_t values[kMostRawFeatures];

  RawFeatures(const Run& run, int unit) : run(run), unit(unit) {}
  void set(int slot, int64_t value) { values[slot] = Feature(value); }
  int64_t scaled(int64_t length) const { return length * unit / run.line.coreHeight; }
  void setScaled(int slot, int64_t length) { set(slot, scaled(length)); }

  // Features that both lists have, in places of their own.
  void setTrajectory();                          // 32 from slot 0
  void setRelations(int slot, bool preferNext);  // 5: the box against that of a neighbour
  void setRivals(int slot, int longestRun);      // 2: the clearest other run that shares a group
  void setReading(int slot, int longestRun);     // 10: this run's own, and its header
  void setJumps(int slot);                       // 4: of the pen into the run and out of it
  void setGrid(int slot);                        // 9
};

// The turn that the pen makes at the run's start, or at its end; kMissingFeature where there is none.
int TurnAtStart(const Run& run);
int TurnAtEnd(const Run& run);

// The largest of some value inside a run against that at its boundary.
int64_t RatioToBoundary(int64_t inside, int64_t boundary, int unit);
