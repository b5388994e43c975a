/*
 * Adds paths that the search left out and puts some characters first that it tends to cut apart.
 * Completing makes sure that a short line has a path that reads it as one character and, where the
 * strokes stand clear of one another, one with a character for each stroke. Usually these go to
 * the end of the list, and only special shapes bring them to the front. The second task looks at
 * lines of three or six strokes whose geometry and common reading fit one of two characters made
 * of upright strokes. Here the path of one character is moved to the front, or made if need be.
 */
#include <algorithm>
#include <cstdlib>

#include "handwriting/segment/flows/chinese.h"
#include "handwriting/segment/flows/path_list.h"
#include "handwriting/segment/records/runs.h"

namespace {

constexpr uint16_t kHeart = u'心', kRiver = u'川', kProvince = u'州', kEllipsis = u'…';

// Adds the steps across and down, not the straight distance: (0,0), (3,4), (3,10) gives 7 + 6 =
// 13.
int InkLength(const HcrSegLineInfo& line, const HcrStrokeInfo& stroke) {
  const uint16_t* point = line.primPoints + 2 * stroke.lineFirstPoint;
  int length = 0;
  for (int i = 1; i < stroke.pointCount; ++i, point += 2) {
    length += std::abs(point[2] - point[0]) + std::abs(point[3] - point[1]);
  }
  return length;
}

// Strokes that stand alone must be short and close to the next one.
bool IsCompact(const HcrSegLineInfo& line) {
  const HcrStrokeInfo* strokes = line.prims;
  int largest = 0;
  for (int i = 0; i < line.primCount; ++i)
    largest = std::max({largest, strokes[i].y1 + 1 - strokes[i].y0, strokes[i].x1 + 1 - strokes[i].x0});
  for (int i = 0; i < line.primCount; ++i) {
    int gap = 0x7FFF;
    for (int j = 0; j < line.primCount; ++j) {
      // Negative where the two overlap in x, so a stroke above or below another never counts as
      // alone.
      if (j != i) gap = std::min(gap, std::max(strokes[i].x0 - strokes[j].x1, strokes[j].x0 - strokes[i].x1));
    }
    // The length of the ink, not the box, is tested: a stroke that winds within a small box is no
    // mere dot.
    if (gap > 0 && (gap > largest || InkLength(line, strokes[i]) > 3 * largest / 2)) return false;
  }
  return true;
}

void CompleteOneCharacterPath(HcrSegLineInfo* line) {
  if (line->primCount < 2 || line->primCount > 4 || line->pathCount >= kKeptPaths || line->paths[0].segCount < 2)
    return;
  const int one = FindOneCharacterPath(*line);
  // The first path has several characters here, so a find is always farther down. It is moved only
  // for this one character and otherwise stays where it is.
  if (one >= 0) {
    const HcrPathSeg& seg = line->paths[one].segs[0];
    if (seg.candCode[0] == kHeart && IsCompact(*line)) MovePath(line->paths, one, 0);
    return;
  }
  HcrWordPath* path = AppendPath(line);
  // The sum set by AppendPath() is put back after joining, so the new path keeps it.
  const int32_t sum = path->gmmSum;
  JoinSegments(line->paths[0], path);
  path->gmmSum = sum;
}

void AppendPathOfStrokes(HcrSegLineInfo* line) {
  HcrWordPath* path = AppendPath(line);
  path->segCount = path->groupCount = line->primCount;
  for (int j = 0; j < line->primCount; ++j) {
    const HcrStrokeInfo& stroke = line->prims[j];
    HcrPathSeg& seg = path->segs[j];
    ClearSegment(&seg);
    seg.left = static_cast<int16_t>(stroke.x0);
    seg.right = static_cast<int16_t>(stroke.x1);
    seg.top = static_cast<int16_t>(stroke.y0);
    seg.bottom = static_cast<int16_t>(stroke.y1);
    seg.height = static_cast<int16_t>(stroke.h);
    seg.width = static_cast<int16_t>(stroke.w);
    seg.centroidX = static_cast<int16_t>(stroke.meanX);
    seg.centroidY = static_cast<int16_t>(stroke.meanY);
    seg.pointCount = static_cast<int16_t>(stroke.pointCount);
    seg.prims[seg.primCount++] = static_cast<uint16_t>(j);
  }
}

// Every stroke may be a character, if none reaches over the next.
void CompletePathOfStrokes(HcrSegLineInfo* line) {
  const HcrWordPath& first = line->paths[0];
  const HcrStrokeInfo* strokes = line->prims;
  const int count = line->primCount;
  // As many groups as strokes means that no group holds several, so each stroke can be cut off
  // alone.
  if (line->pathCount >= kKeptPaths || count <= first.segCount || count != first.groupCount || count > kMaxPathSegs) {
    return;
  }
  for (int j = 0; j + 1 < count; ++j) {
    // Needs the strokes in order from left to right; even touching columns rule the path out.
    if (strokes[j].x1 >= strokes[j + 1].x0) return;
  }
  const int found = FindPath(*line, [=](const HcrWordPath& path) { return path.segCount == count; });
  if (found < 0) {
    AppendPathOfStrokes(line);
    return;
  }
  const int height = TallestOf(first);
  int characters = first.segCount;
  for (const HcrPathSeg* seg = first.segs; seg < first.segs + first.segCount; ++seg) {
    if (seg->primCount != 2 || (seg->candCode[0] != 'B' && seg->candCode[0] != '"')) continue;
    // Such a reading may really be two tall strokes and then counts as two characters. If one of
    // two characters is a B of this kind and the other has one stroke, this gives 3, equal to the
    // number of strokes, and the path of strokes goes first.
    characters += 7 * strokes[seg->prims[0]].h > 4 * height && 7 * strokes[seg->prims[1]].h > 4 * height;
  }
  if (characters == count) MovePath(line->paths, found, 0);
}

bool IsNarrow(const HcrPathSeg& seg) { return seg.width < 2 * seg.height; }

// Three upright strokes side by side, the first bent to the left. The recogniser may take them for three dots.
void PutRiverFirst(HcrSegLineInfo* line, const HcrSegCandRecog& reading) {
  const HcrStrokeInfo* s = line->prims;
  const auto isTall = [&](const HcrStrokeInfo& stroke) { return stroke.h > line->engine->refSize; };
  // Real dots are small, so all three strokes must be taller than the reference size before this
  // reading is doubted.
  const bool looksLikeDots = reading.codes[0] == kEllipsis &&
                             (reading.codes[1] == kRiver || reading.codes[2] == kRiver) &&
                             std::all_of(s, s + 3, isTall);
  if ((reading.codes[0] != kRiver && !looksLikeDots) || line->pathCount >= kKeptPaths || line->paths[0].segCount < 2 ||
      (s[0].kind != 1 && s[0].kind != 23) || s[1].kind != 1 || s[2].kind != 1) {
    return;
  }
  const int one = FindOneCharacterPath(*line);
  // The first stroke must end to the left of its start by more than a sixteenth of its height:
  // over 10 for a height of 160.
  if (one < 0 || (s[0].firstX - s[0].lastX) * 16 <= s[0].h || s[0].x1 > s[1].x0 || s[1].x1 > s[2].x0 ||
      !IsNarrow(line->paths[one].segs[0])) {
    return;
  }
  MovePath(line->paths, one, 0);
  uint16_t* codes = line->paths[0].segs[0].candCode;
  if (codes[0] != kEllipsis) return;
  // The path has its own candidates, which may still begin with the dots. The right character is
  // exchanged with them if it is second or third.
  uint16_t* river = std::find(codes + 1, codes + 3, kRiver);
  if (river != codes + 3) std::swap(codes[0], *river);
}

// The same with a dot before each stroke.
void PutProvinceFirst(HcrSegLineInfo* line) {
  const HcrStrokeInfo* s = line->prims;
  const auto isUpright = [&](int i) { return s[i].kind == 1 || (i == 1 && s[i].kind == 23); };
  for (int dot = 0; dot < 6; dot += 2) {
    // Strokes come in pairs, dot first, then its upright. The dot must lie within the height of
    // its stroke, strictly at both ends.
    if (!isUpright(dot + 1) || s[dot].y0 <= s[dot + 1].y0 || s[dot].y1 >= s[dot + 1].y1) return;
    // Each pair must stand left of the next, compared dot with dot and upright with upright.
    if (dot < 4 && (s[dot].x1 >= s[dot + 2].x0 || s[dot + 1].x1 >= s[dot + 3].x0)) return;
  }
  const int one = FindPath(
      *line, [](const HcrWordPath& path) { return path.segCount == 1 && path.segs[0].candCode[0] == kProvince; });
  if (one >= 0) {
    // If the path exists but is too wide, nothing is changed and no second one is made.
    if (IsNarrow(line->paths[one].segs[0])) MovePath(line->paths, one, 0);
    return;
  }
  HcrWordPath* joined = InsertPath(line);
  // InsertPath() has put the new path first, so the one to be joined is now at place 1.
  JoinSegments(line->paths[1], joined);
  joined->gmmSum = BetterSum(joined->gmmSum);
}

}  // namespace

void CompletePaths(HcrSegLineInfo* line) {
  const HcrWordPath& first = line->paths[0];
  if (line->pathCount == 1 && first.segCount == 2 &&
      first.segs[0].primCount + first.segs[1].primCount < line->engine->segPathLimit) {
    // Comes before the next step, which then finds this path and doesn't add another. Its sum is
    // half of the first one's, 1500 for 3000.
    HcrWordPath& joined = line->paths[line->pathCount++];
    JoinSegments(first, &joined);
    joined.gmmSum = first.gmmSum / 2;
    joined.segs[0].recScore = first.segs[0].recScore / 2 + first.segs[1].recScore / 2;
  }
  CompleteOneCharacterPath(line);
  CompletePathOfStrokes(line);
}

void PutSpecialCharactersFirst(HcrSegLineInfo* line) {
  const SegRuns runs(*line);
  // The reading below is that of all groups together, which exists only if the runs reach over the
  // whole line.
  if (runs.count < 2 || !runs.reachesLine()) return;
  const HcrSegCandRecog& reading = runs.reading(0, runs.count - 1);
  if (line->primCount == 3 && runs.count == 3) PutRiverFirst(line, reading);
  if (line->primCount == 6 && reading.codes[0] == kProvince && line->pathCount > 1 && line->paths[0].segCount > 1) {
    PutProvinceFirst(line);
  }
}
