/*
 * Extends the cheapest character sequence by one step: a candidate costs the least sum of a
 * predecessor's cost and the cost of the pair. The sums stay in `candCost`, so a path has to be
 * worked through from front to back.
 */
#include "handwriting/segment/recognition/pair_search.h"

#include <algorithm>

#include "base/numbers.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"
#include "handwriting/segment/recognition/pair_cost.h"

namespace {

constexpr uint32_t kNotReached = 0xFFFFFFFF;
constexpr int16_t kNoCap = 10000;

float PlausibleFactor(const HwrEngineState& state) {
  if (state.language == kLanguageSimplified) return state.olMode ? 1.1f : 1.25f;
  if (state.language == kLanguageKorean) return 1.1f;
  return IsChineseLanguage(state.language) ? 1.15f : 1.5f;
}

// Only candidates that are nearly as good as the best one take part.
int CountPlausible(const HcrPathSeg& seg, float factor) {
  // With a best distance of 100 and a factor of 1.25, 124 takes part and 125 doesn't. A best
  // distance of 0 lets nothing pass, as the comparison is strict.
  const auto bound = Saturate<uint16_t>(static_cast<float>(seg.candDist[0]) * factor);
  return static_cast<int>(
      std::count_if(seg.candDist, seg.candDist + seg.candCount, [=](uint16_t dist) { return dist < bound; }));
}

}  // namespace

void hcrSegBigramSearch_PartCand(const HcrSegLineInfo& line, HcrWordPath* path, int index) {
  HcrPathSeg& seg = path->segs[index];
  if (index < 1 || index < path->segCount - 1) {
    std::fill_n(seg.candCost, kMaxSegCands, 0u);
    return;
  }
  HwrEngineState& state = *line.engine;
  const HcrPathSeg& before = path->segs[index - 1];
  const float factor = PlausibleFactor(state);
  const int count = CountPlausible(seg, factor), countBefore = CountPlausible(before, factor);
  const auto groupCount = static_cast<int16_t>(AreaOf<HcrPreSegTable>(&state, kAreaPreSegments)->groupCount);
  // In a line of up to 9 groups their number limits the pair costs of simplified Chinese; 10000
  // lies outside that range and limits nothing.
  const int16_t cap = state.olMode ? kNoCap : groupCount;
  // Candidates that take no part keep this value.
  std::fill_n(seg.candCost, kMaxSegCands, kNotReached);
  for (int i = 0; i < count; ++i) {
    for (int j = 0; j < countBefore; ++j) {
      // A candidate that wasn't reached itself costs one less than nothing here: behind it the sum starts anew.
      const uint32_t soFar = index == 1 ? 0 : before.candCost[j];
      seg.candCost[i] = std::min(seg.candCost[i], soFar + PairCost(state, before.candCode[j], seg.candCode[i], cap));
    }
  }
}
