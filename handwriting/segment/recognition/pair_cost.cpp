#include "handwriting/segment/recognition/pair_cost.h"

#include "base/numbers.h"
#include "handwriting/front/memory/engine_state.h"

uint32_t PairCost(const HwrEngineState& state, uint16_t, uint16_t, int16_t) {
  return Saturate<uint32_t>(state.segParams.pathLmMean);
}
