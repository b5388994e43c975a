// What the runs of a line are measured against: its size, and the gaps between its groups.
#pragma once

#include "handwriting/ground/records/candidates.h"
#include "handwriting/segment/measures/trajectory.h"

struct HcrPreSegTable;
struct HcrSegLineInfo;

struct LineGaps {
  const HcrSegLineInfo& line;
  const HcrPreSegRecord* groups;
  int count;
  int coreHeight;
  double ratio;  // makes the core height 60 units
  int centreX, centreY;

  // Between group b and the next one. A gap lies between everything before it and everything behind it.
  int gaps[kMaxGroups];
  int shapes[kMaxGroups];
  int rightBefore[kMaxGroups + 1];  // of groups 0 to b
  int leftFrom[kMaxGroups + 1];     // of groups b to the last
  int largestGap;                   // in a longer line the mean of the two largest
  int gapFloor, shapeFloor;         // below 0 by half of what the groups overlap at most

  LineGaps(const HcrSegLineInfo& line, const HcrPreSegTable& table);

  int left() const { return leftFrom[0]; }
  int right() const { return rightBefore[count - 1]; }
  bool isNarrowGap(int b) const { return gaps[b] < largestGap >> 2; }
};

// Takes off the box of each group what stands out far from its ink.
void TrimGroups(HcrPreSegTable* table);
