/*
 * Connects the Korean recogniser, whose state and work areas lie in the engine's memory, to the
 * model in the database.
 */
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/memory/sections.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/korean/records.h"

int16_t hcrResetHmm(Bytes database, HwrEngineState* state) {
  const Bytes model = HwrSection(database, 6);
  if (state->language != kLanguageKorean) return model ? kHwrKoreanModel : kHwrOk;
  auto* recogniser = AreaOf<KhwHmmState>(state, kAreaHmmParams);
  // Comes before the test for a model, so that a database without one doesn't leave an earlier one
  // bound.
  KhwHmmRelease(recogniser);
  if (!model) return kHwrOk;
  const int16_t status = KhwHmmApiInit(
      model, recogniser, AreaOf<uint8_t>(state, kAreaKhwModel), AreaOf<uint8_t>(state, kAreaKhwFeatures),
      AreaOf<uint8_t>(state, kAreaKhwLattice), state->memMap[kAreaKhwModelSize], state->memMap[kAreaKhwLatticeSize]);
  return status == kKhwOk ? int16_t{kHwrOk} : status;
}
