/*
 * Gives a Korean line of three to five strokes a path in which each group is a character of its
 * own. AddPathOfGroups checks that the groups stand apart and then looks for such a path among
 * those found. If there is none, AppendPathOfGroups adds it at the end; if there is one, it moves
 * to the front when CountWronglyJoined explains the whole difference to the first path.
 */
#include "handwriting/segment/flows/korean.h"

#include <algorithm>

#include "handwriting/segment/flows/path_list.h"
#include "handwriting/segment/records/path_edits.h"
#include "handwriting/segment/records/runs.h"

namespace {

bool AreApart(const SegRuns& runs) {
  for (int j = 1; j < runs.count; ++j) {
    const HcrPreSegRecord &left = runs.groups[j - 1], &right = runs.groups[j];
    const HcrStrokeInfo* strokes = runs.line.prims;
    const bool isStroke = left.strokeCount == 1 && right.strokeCount == 1;
    // Groups of one stroke each are measured by the strokes' own boxes. The left group has just
    // one stroke, so the next stroke is the right group's. Touching boxes don't count as apart.
    const int end = isStroke ? strokes[left.firstStroke].x1 : left.x1;
    const int start = isStroke ? strokes[left.firstStroke + 1].x0 : right.x0;
    if (end >= start) return false;
  }
  return true;
}

void AppendPathOfGroups(const SegRuns& runs, HcrSegLineInfo* line) {
  HcrWordPath* path = AppendPath(line);
  // The list is full, and the line stays as it is.
  if (!path) return;
  path->segCount = path->groupCount = static_cast<int16_t>(runs.count);
  for (int j = 0; j < runs.count; ++j) {
    ClearSegment(&path->segs[j]);
    AddPreSegTempl(&path->segs[j], runs.groups[j]);
    path->segs[j].primCount = std::min<int16_t>(path->segs[j].primCount, 2);
    path->segs[j].height = static_cast<int16_t>(runs.groups[j].height);
    path->segs[j].width = static_cast<int16_t>(runs.groups[j].width);
  }
}

// Characters of the first path that join an upright stroke with another one far from it.
int CountWronglyJoined(const SegRuns& runs, const HcrWordPath& path) {
  const int height = TallestOf(path);
  int joined = 0, group = 0;
  // The group index moves on by each character's span, also after a continue.
  for (const HcrPathSeg* seg = path.segs; seg < path.segs + path.segCount; group += seg->groupSpan, ++seg) {
    if (seg->groupSpan != 2 || seg->primCount != 2 || (seg->candCode[0] != 'B' && seg->candCode[0] != '"')) continue;
    const HcrPreSegRecord &left = runs.groups[group], &right = runs.groups[group + 1];
    // With a tallest character of 70, both groups must be taller than 40 and the gap at least 24.
    const HcrStrokeInfo& stroke = runs.line.prims[left.firstStroke];
    joined += 7 * left.height > 4 * height && 7 * right.height > 4 * height && stroke.h > 2 * stroke.w &&
              3 * (right.x0 - left.x1) > height;
  }
  return joined;
}

}  // namespace

void AddPathOfGroups(HcrSegLineInfo* line) {
  const SegRuns runs(*line);
  const int strokeCount = line->primCount;
  const HcrWordPath& first = line->paths[0];
  // The first path must join groups somewhere, and nearly every stroke must be a group: 4 strokes
  // need at least 3 groups.
  if (line->pathCount < 1 || strokeCount < 3 || strokeCount > 5 || first.groupCount <= first.segCount ||
      first.groupCount < strokeCount - 1 || !AreApart(runs)) {
    return;
  }
  const int groups = first.groupCount;
  const int found = FindPath(*line, [=](const HcrWordPath& path) { return path.segCount == groups; });
  if (found < 0) {
    // Gets a slightly better sum than the last path's, but stays behind it.
    AppendPathOfGroups(runs, line);
  } else if (first.segCount + CountWronglyJoined(runs, first) == groups) {
    MovePath(line->paths, found, 0);
  }
}
