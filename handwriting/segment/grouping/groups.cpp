/*
 * Turns a line's strokes into a table of groups. The strokes are scanned and classified first,
 * then the rules of the language mark the pairs of neighbours, and each run of joined strokes
 * becomes one record with its box, point count and mean position. The marks start out as default
 * cuts, so a rule writes only where it decides something. Merging, where it applies, works on the
 * finished table, and the closing entry is written after it.
 */
#include "handwriting/segment/grouping/groups.h"

#include <algorithm>

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/grouping/cut_rules.h"
#include "handwriting/segment/grouping/merge.h"
#include "handwriting/segment/grouping/stroke_scan.h"

namespace {

constexpr int kMaxGroups = 191;  // the entry behind the last one says where the strokes end

using Window = int (*)(const HcrSegLineInfo&, uint16_t*, int);

// A window returns the last stroke of the group it settled, and the next window starts right
// behind it. The result must not be below start, or the loop would not move on.
void CutByWindows(const HcrSegLineInfo& line, uint16_t* marks, Window window) {
  for (int start = 0; start < line.primCount;) start = window(line, marks, start) + 1;
}

// False when the language has no rules.
bool hcrPreSegCutRules(const HcrSegLineInfo& line, uint16_t* marks, uint16_t language) {
  const bool isTraditional = IsChineseLanguage(language) && language != kLanguageSimplified;
  // In this mode only Chinese has rules; another language fails here even if it has window rules
  // below.
  if (line.engine->olMode) {
    if (!IsChineseLanguage(language)) return false;
    (isTraditional ? hcrPreSegCutsOLChnT : hcrPreSegCutsOLChn)(line, marks);
  } else if (language == kLanguageSimplified) {
    CutChinese(line, marks);
  } else if (isTraditional) {
    CutTraditionalChinese(line, marks);
  } else if (language == kLanguageJapanese) {
    CutByWindows(line, marks, hcrPreSegCutsJpn);
  } else if (language == kLanguageKorean) {
    CutByWindows(line, marks, hcrPreSegCutsKor);
  } else {
    return language == 3;  // each stroke stands alone
  }
  return true;
}

// Both ends belong to the group.
bool hcrPreSegAddSegment(const HcrSegLineInfo& line, int first, int last, HcrPreSegTable* table) {
  if (table->groupCount == kMaxGroups) return false;
  HcrPreSegRecord& group = table->groups[table->groupCount++];
  int left = 0x7FFF, right = 0, top = 0x7FFF, bottom = 0, points = 0;
  int64_t sumX = 0, sumY = 0;
  for (const HcrStrokeInfo* s = line.prims + first; s <= line.prims + last; ++s) {
    left = std::min<int>(left, s->ax0);
    right = std::max<int>(right, s->ax1);
    top = std::min<int>(top, s->ay0);
    bottom = std::max<int>(bottom, s->ay1);
    points += s->pointCount;
    // Each stroke weighs by its points: 10 points at 20 and 30 points at 40 give 1400 / 40 = 35.
    sumX += int64_t{s->pointCount} * s->meanX;
    sumY += int64_t{s->pointCount} * s->meanY;
  }
  group = {};
  group.x0 = static_cast<int16_t>(left);
  group.x1 = static_cast<int16_t>(right);
  group.y0 = static_cast<int16_t>(top);
  group.y1 = static_cast<int16_t>(bottom);
  group.strokeCount = static_cast<uint16_t>(last - first + 1);
  // The record counts both edges, so 10 to 19 is 10 high; the statistics below take the plain
  // difference, 9.
  group.height = static_cast<uint16_t>(bottom + 1 - top);
  group.width = static_cast<uint16_t>(right + 1 - left);
  group.pointCount = static_cast<uint16_t>(points);
  group.firstStroke = static_cast<uint16_t>(first);
  if (points) {
    group.meanX = static_cast<uint16_t>(sumX / points);
    group.meanY = static_cast<uint16_t>(sumY / points);
  }
  HcrStrokeStats& stats = *line.params;
  const auto width = static_cast<uint16_t>(right - left), height = static_cast<uint16_t>(bottom - top);
  stats.segWMax = std::max(stats.segWMax, width);
  stats.segHMax = std::max(stats.segHMax, height);
  stats.segWSum = static_cast<uint16_t>(stats.segWSum + width);
  stats.segHSum = static_cast<uint16_t>(stats.segHSum + height);
  return true;
}

bool hcrPreSegBuildSegments(const HcrSegLineInfo& line, const uint16_t* marks, HcrPreSegTable* table) {
  int first = 0;
  // The loop runs one past the last stroke to close the final group. With three strokes, a joined
  // mark and then a cut give the groups 0 to 1 and 2 to 2.
  for (int i = 1; i <= line.primCount; ++i) {
    if (i < line.primCount && marks[i - 1] == kJoined) continue;
    if (!hcrPreSegAddSegment(line, first, i - 1, table)) return false;
    first = i;
  }
  return true;
}

}  // namespace

int16_t hcrPreSegmentChnKorJap(HcrSegLineInfo* line, uint16_t language) {
  auto* table = AreaOf<HcrPreSegTable>(line->engine, kAreaPreSegments);
  // Emptied before the scan, so that an early return leaves no groups of an earlier line.
  table->groupCount = 0;
  if (int16_t status = ScanStrokes(line)) return status;
  ClassifyStrokes(line);

  uint16_t marks[kPageStrokes];
  std::fill(marks, marks + kPageStrokes, kCutByDefault);
  if (!hcrPreSegCutRules(*line, marks, language)) return kPreSegFailed;
  if (!hcrPreSegBuildSegments(*line, marks, table)) return kPreSegFailed;
  if (!line->engine->olMode && IsCjkLanguage(language) && language != kLanguageJapanese) MergeGroups(*line, table);
  // Merging may lower groupCount, so this entry can be placed only now.
  table->groups[table->groupCount].firstStroke = static_cast<uint16_t>(line->primCount);
  return 0;
}
