/*
 * Scores a whole path as a weighted sum of up to three terms: the mean cut score, the mean reading
 * weighted by strokes, and the cost of the characters following one another. Each is first shifted
 * and scaled by its own mean and scale from segParams, so that they can be added. The sum is kept
 * in floating point and saturated to an integer at the end.
 */
#include "handwriting/segment/paths/path_score.h"

#include <algorithm>

#include "base/numbers.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/records/seg_path.h"

namespace {

constexpr uint32_t kWorstCost = 4294967040;  // the largest that single precision tells from "not reached"

float Normalise(float value, float mean, float scale) { return (value - mean) * 2000 / scale; }

// Larger characters count for more.
float MeanReading(const HcrWordPath& path) {
  int strokes = 0;
  for (int i = 0; i < path.segCount; ++i) strokes += path.segs[i].primCount;
  float sum = 0;
  // Segments of 2 strokes at 120 and 6 strokes at 140 give 30 + 105 = 135. A path without strokes
  // skips the division and gives 0.
  for (int i = 0; i < path.segCount && strokes; ++i) {
    const float weighted = static_cast<float>(path.segs[i].recScore) * static_cast<float>(path.segs[i].primCount);
    sum += weighted / static_cast<float>(strokes);
  }
  return sum;
}

// Without candidates the worst cost stands.
uint32_t CheapestEnd(const HcrPathSeg& last) {
  uint32_t cheapest = kWorstCost;
  for (int i = 0; i < last.candCount; ++i) cheapest = std::min(cheapest, last.candCost[i]);
  return cheapest;
}

float Mean(int32_t sum, int count) { return static_cast<float>(sum) / static_cast<float>(count); }

}  // namespace

float CutTerm(float score, const HwrEngineState& state) {
  return Normalise(score, state.segParams.pathGmmMean, state.segParams.pathGmmScale);
}

float ReadingTerm(float score, const HwrEngineState& state) {
  return Normalise(score, state.segParams.pathRecMean, state.segParams.pathRecScale);
}

int32_t GetWordPathScore(const HcrWordPath& path, const HwrEngineState& state) {
  if (path.segCount <= 0) return path.gmmSum;
  const HwrSegParams& p = state.segParams;
  const float cuts = CutTerm(path.groupCount > 0 ? Mean(path.gmmSum, path.groupCount) : 0, state);
  float score = ReadingTerm(MeanReading(path), state) * p.pathRecWeight + cuts;
  // A path of n characters has n - 1 transitions, so a single one has no such term. The cost is
  // subtracted because a low one is good.
  if (path.segCount > 1) {
    const float cost =
        static_cast<float>(CheapestEnd(path.segs[path.segCount - 1])) / static_cast<float>(path.segCount - 1);
    score -= Normalise(cost, p.pathLmMean, p.pathLmScale) * p.pathLmWeight;
  }
  return Saturate<int32_t>(score);
}

int32_t GetWordPathScore_Eur(const HcrWordPath& path, const HwrEngineState& state) {
  if (path.segCount <= 0) return path.gmmSum;
  // Here the cuts are averaged over the characters, not over the groups.
  const float cuts = CutTerm(path.groupCount > 0 ? Mean(path.gmmSum, path.segCount) : 0, state);
  return Saturate<int32_t>(ReadingTerm(MeanReading(path), state) * state.segParams.pathRecWeight + cuts);
}
