/*
 * Scores a run by its distances to two Gaussian mixtures. The features are normalised with the
 * model's offsets and scales, the nearest mixture of each class is found, and the difference of
 * the two distances, a hundredfold and limited, is the score. All model numbers are read straight
 * from the database image.
 */
#include "handwriting/segment/scoring/gmm.h"

#include <algorithm>
#include <cstring>

#include "handwriting/ground/engine_state.h"
#include "handwriting/segment/measures/trajectory.h"

namespace {

constexpr float kFarAway = 1e10f;

// Numbers of the image, which need not be aligned.
struct Floats {
  const uint8_t* data;

  Floats(const HwrEngineState& state, uint32_t offset) : data(state.dbImage.data() + offset) {}
  float operator[](uint32_t i) const {
    float value;
    std::memcpy(&value, data + 4 * size_t{i}, 4);
    return value;
  }
};

struct Mixtures {
  Floats weights, means, invVars, consts;
};

// The distance to the nearest mixture. Most are given up after a few features.
float DistanceTo(const Mixtures& m, const GmmSize& size, const float* features) {
  // Also the result when no mixture comes nearer.
  float best = kFarAway;
  for (uint32_t k = 0; k < size.mixtures; ++k) {
    // The part that doesn't depend on the features; a larger weight brings the mixture nearer.
    float sum = m.consts[k] - m.weights[k];
    // Means and inverse variances lie mixture after mixture: with 42 features, mixture 2 starts at
    // 84.
    const uint32_t row = k * size.features;
    // With inverse variances of 0 or more the sum can't shrink again, so a mixture that has
    // reached the best one is out.
    for (uint32_t d = 0; d < size.features && sum < best; ++d) {
      const float offset = features[d] - m.means[row + d];
      sum += offset * offset * m.invVars[row + d];
    }
    if (sum < best) best = sum;
  }
  return best;
}

}  // namespace

int32_t ScoreFeatures(const HwrEngineState& state, const int16_t* features) {
  const HcrGmmModel& model = state.gmmModel;
  if (model.offset == 0) return 0;
  const GmmSize size = GmmSizeOf(state.language, state.olMode);
  const Floats offsets(state, model.offset), scales(state, model.scale);
  float normalised[kMostFeatures];
  for (uint32_t d = 0; d < size.features; ++d) {
    const bool isMissing = features[d] == kMissingFeature;
    // A missing feature becomes 0, just like one that equals its offset. Otherwise 30 with an
    // offset of 20 and a scale of 0.5 becomes 5.
    normalised[d] = isMissing ? 0 : (static_cast<float>(features[d]) - offsets[d]) * scales[d];
  }
  const Mixtures classA = {{state, model.weightA}, {state, model.meanA}, {state, model.invVarA}, {state, model.constA}};
  const Mixtures classB = {{state, model.weightB}, {state, model.meanB}, {state, model.invVarB}, {state, model.constB}};
  constexpr float kLimit = 1e15f;  // two such distances still have a difference
  const auto hundredfold = [&](const Mixtures& m) {
    return static_cast<int64_t>(std::clamp(100 * DistanceTo(m, size, normalised), -kLimit, kLimit));
  };
  // Limited while still in 64 bits; a difference of 7000000 becomes 5000000 and fits the result.
  return static_cast<int32_t>(
      std::clamp<int64_t>(hundredfold(classA) - hundredfold(classB), -kMaxRunScore, kMaxRunScore));
}
