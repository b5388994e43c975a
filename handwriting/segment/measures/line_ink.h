// The ink of a line and of its groups, as the measures walk it.
//
// A stroke's points are followed by one slot that ends it, a group's strokes by those of the next: the ink of a run of
// groups lies in one piece.
#pragma once

#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"

struct InkSpan {
  const uint16_t* points;
  int count;  // slots: points and ends of strokes

  const uint16_t* at(int slot) const { return points + 2 * slot; }
};

inline bool IsPoint(const uint16_t* slot) { return slot[0] != 0xFFFF; }

// Where the ink of a group begins; for the one behind the last, where the line's ink ends.
inline int FirstSlot(const HcrSegLineInfo& line, const HcrPreSegRecord& group) {
  return group.firstStroke < line.primCount ? line.prims[group.firstStroke].lineFirstPoint : line.primPointCount;
}
inline InkSpan InkOfRun(const HcrSegLineInfo& line, const HcrPreSegRecord* groups, int first, int last) {
  const int start = FirstSlot(line, groups[first]);
  return {line.primPoints + 2 * start, FirstSlot(line, groups[last + 1]) - start};
}
