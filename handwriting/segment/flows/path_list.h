// The ranked paths of a line, as the rules behind the search change them.
#pragma once

#include <algorithm>

#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/records/path_edits.h"

// The first such path; -1 for none.
template <typename Test>
int FindPath(const HcrSegLineInfo& line, Test test) {
  const auto found = std::find_if(line.paths, line.paths + line.pathCount, test) - line.paths;
  return found == line.pathCount ? -1 : static_cast<int>(found);
}
inline int FindOneCharacterPath(const HcrSegLineInfo& line) {
  return FindPath(line, [](const HcrWordPath& path) { return path.segCount == 1; });
}

inline int32_t BetterSum(int32_t sum) { return sum <= 20000 ? sum + 100 : sum; }

// A place behind the last path, with a slightly better sum than that one's; null when the list is full.
inline HcrWordPath* AppendPath(HcrSegLineInfo* line) {
  if (line->pathCount < 1 || line->pathCount >= kKeptPaths) return nullptr;
  HcrWordPath* path = line->paths + line->pathCount++;
  path->gmmSum = BetterSum(path[-1].gmmSum);
  return path;
}
// A place before the first path; of ten, the last one falls away.
inline HcrWordPath* InsertPath(HcrSegLineInfo* line) {
  if (line->pathCount < kKeptPaths) ++line->pathCount;
  MovePath(line->paths, line->pathCount - 1, 0);
  return line->paths;
}

inline int TallestOf(const HcrWordPath& path) {
  int height = 0;
  for (int i = 0; i < path.segCount; ++i) height = std::max<int>(height, path.segs[i].height);
  return height;
}
