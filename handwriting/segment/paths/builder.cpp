/*
 * Turns the scores and readings of a line's runs into its kept paths: a beam searches the line,
 * RankPaths sorts what is left, and the leading paths are copied out. Structure rules enter at one
 * of two moments: for simplified Chinese they change the run scores before the search, for other
 * Chinese the beam gets them and applies them during it.
 */
#include "handwriting/segment/paths/builder.h"

#include <algorithm>

#include "handwriting/segment/measures/line_measures.h"
#include "handwriting/segment/paths/beam.h"
#include "handwriting/segment/paths/path_order.h"
#include "handwriting/segment/records/path_edits.h"

namespace {

// Adds to the shared scores in place, so a second call would count each amount twice. An amount
// depends on no other run's score, so the order of the runs doesn't matter.
void CorrectScores(const SegRuns& runs, const StructureRules& rules) {
  for (int first = 0; first < runs.count; ++first) {
    for (int last = first; last < std::min(first + runs.longest, runs.count); ++last) {
      runs.score(first, last) += rules.amountFor(first, last);
    }
  }
}

}  // namespace

int16_t CreateMultiPath(HcrSegLineInfo* line) {
  const HwrEngineState& state = *line->engine;
  const SegRuns runs(*line);
  const int coreHeight = hcrSegGetCoreHeight(line->prims, line->primCount);
  const StructureRules rules(runs, coreHeight);
  const bool isChinese = IsChineseLanguage(state.language) && !state.olMode;
  const bool isSimplified = state.language == kLanguageSimplified;
  if (isChinese && isSimplified && runs.count >= 2) CorrectScores(runs, rules);
  Beam beam(runs, coreHeight, isChinese && !isSimplified ? &rules : nullptr);
  if (!beam.search()) return kHwrStopped;
  RankPaths(&beam);
  // Without a way through, live is 0: RankPaths has returned at once and the line gets a count of
  // 0.
  line->pathCount = static_cast<int16_t>(std::min(beam.live, kKeptPaths));
  for (int p = 0; p < line->pathCount; ++p) CopyWordPath(beam.path(p), line->paths + p);
  return kHwrOk;
}
