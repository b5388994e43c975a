/*
 * Runs the recogniser over the runs of a line and keeps the candidates, two measures of how clear
 * they are, and the first bytes of the recogniser's work area. The tables share one numbering of
 * slots, by first group and then by length. They are emptied before reading starts, so a run that
 * is skipped or would pass the end of the line counts as unread.
 */
#include "handwriting/segment/scoring/readings.h"

#include <algorithm>

#include "base/numbers.h"
#include "handwriting/characters/state.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/look_alikes.h"
#include "handwriting/segment/measures/line_ink.h"
#include "handwriting/segment/recognition/recogniser.h"
#include "handwriting/segment/scoring/line_gaps.h"

static_assert(sizeof(RunReadings) <= 12288 && sizeof(RunHeaders) <= 49152);
static_assert(kMostRuns * sizeof(HcrSegCandRecog) <= 122880);

namespace {

constexpr int kSpreadCandidate = 5;

// The measures are taken before look-alikes change the list.
void GetStructualFeature(const HcrSegLineInfo& line, const InkSpan& ink, HcrSegCandRecog* reading, uint16_t* spread,
                         uint16_t* best) {
  uint16_t points[2 * kMaxInkPairs + 2];
  // Reading destroys the ink, and other runs still need these strokes, so a copy is handed over.
  std::copy_n(ink.points, 2 * ink.count, points);
  // The closing pair is counted too, hence the `+ 1` in the call.
  points[2 * ink.count] = points[2 * ink.count + 1] = 0xFFFF;
  ReadCharacter(line.engine, points, ink.count + 1, reading->codes, reading->dists);
  const int count = CountCandidates(reading->codes);
  const uint32_t first = reading->dists[0];
  *spread = 0;
  *best = kNothingRead;
  // A best distance of 0 can't be divided by and is treated as nothing read. Otherwise distances
  // of 400 for the first and 600 for the fifth give a spread of 150 and a best of 25; a shorter
  // list uses its last candidate instead of the fifth.
  if (count > 0 && first != 0) {
    *spread = Clamp<uint16_t>(reading->dists[std::min(count, kSpreadCandidate) - 1] * 100 / first);
    *best = static_cast<uint16_t>(first >> 4);
  }
  hcrInsertSimilarCandChar(line.engine, reading->codes, reading->dists);
}

}  // namespace

RunReadings* ReadingsOf(HwrEngineState* state) { return AreaOf<RunReadings>(state, kAreaRunReadings); }
RunHeaders* HeadersOf(HwrEngineState* state) { return AreaOf<RunHeaders>(state, kAreaRunHeaders); }

void ReadWholeLine(const HcrSegLineInfo& line) {
  uint16_t spread, best;
  // The result goes to the first slot of the table; the two measures are dropped.
  GetStructualFeature(line, {line.primPoints, line.primPointCount}, line.candRecogs, &spread, &best);
}

bool ReadRuns(const LineGaps& gaps, int longestRun) {
  const HcrSegLineInfo& line = gaps.line;
  RunReadings* readings = ReadingsOf(line.engine);
  RunHeaders* headers = HeadersOf(line.engine);
  // Points into the recogniser's live work area, so what is copied from it below changes with the
  // readings.
  const uint8_t* header = WorkArea(AreaOf<WTRecogState>(line.engine, kAreaRecogniser));
  const int slots = longestRun * gaps.count;
  std::fill_n(readings->spread, slots, uint16_t{0});
  std::fill_n(readings->best, slots, kNothingRead);
  for (int i = 0; i < slots; ++i) ClearReading(line.candRecogs + i);

  for (int first = 0; first < gaps.count; ++first) {
    const HcrPreSegRecord& start = gaps.groups[first];
    int left = start.x0, right = start.x1;
    for (int k = 0; k < longestRun && first + k < gaps.count; ++k) {
      left = std::min<int>(left, gaps.groups[first + k].x0);
      right = std::max<int>(right, gaps.groups[first + k].x1);
      // With runs of up to 6 groups, the run of groups 2 to 4 has slot 2 * 6 + 2 = 14.
      const int width = right - left, slot = first * longestRun + k;
      // A single group is read whatever its width. With a core height of 40 and a first group 60
      // high the limits are 80 and 90, so a longer run 85 wide is still read and one 90 wide
      // isn't.
      if (k == 0 || width < 2 * gaps.coreHeight || width < 1.5 * (start.y1 - start.y0)) {
        GetStructualFeature(line, InkOfRun(line, gaps.groups, first, first + k), line.candRecogs + slot,
                            readings->spread + slot, readings->best + slot);
      }
      std::copy_n(header, 8, headers->bytes[slot]);  // of the run before, when this one wasn't read
    }
    // Asked once per first group, after all its runs; on a stop the slots of later groups are
    // still empty.
    if (IsStopped(*line.engine)) return false;
  }
  return true;
}
