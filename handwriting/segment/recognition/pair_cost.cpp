/*
 * Takes the cost of a character pair from the bigram model; without a model or its image, a fixed
 * mean from the parameters stands in.
 */
#include "handwriting/segment/recognition/pair_cost.h"

#include "base/numbers.h"
#include "handwriting/ground/char_pairs.h"
#include "handwriting/ground/engine_state.h"

uint32_t PairCost(const HwrEngineState& state, uint16_t previous, uint16_t code, int16_t cap) {
  const HcrCharLmState* model = CharLmOf(&state);
  if (!model || !model->image) return Saturate<uint32_t>(state.segParams.pathLmMean);
  return hcrGetBigramProbS(*model, previous, code, state.language, cap);
}
