// The runs of a line after they were read and scored, found by their first and last group.
#pragma once

#include <algorithm>
#include <cstdint>

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"

struct SegRuns {
  const HcrSegLineInfo& line;
  const HcrPreSegRecord* groups;
  int count;
  int longest;
  int firstScore[kMaxGroups + 1];  // where the scores begin of the runs that start with a group

  explicit SegRuns(const HcrSegLineInfo& line)
      : line(line), longest(line.engine->olMode ? kOnLineRunGroups : kRunGroups) {
    const auto* table = AreaOf<HcrPreSegTable>(line.engine, kAreaPreSegments);
    groups = table->groups;
    count = table->groupCount;
    for (int i = 0, at = 0; i < count; ++i) {
      firstScore[i] = at;
      at += std::min(longest, count - i);
    }
  }
  int32_t& score(int first, int last) const { return line.candScores[firstScore[first] + last - first]; }
  const HcrSegCandRecog& reading(int first, int last) const { return line.candRecogs[first * longest + last - first]; }
  bool reachesLine() const { return count >= 1 && count <= longest; }
};
