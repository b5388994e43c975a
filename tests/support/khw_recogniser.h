// The recogniser of Korean strokes with nothing around it: a handwriting block, a model, and ink on its way through.
#pragma once

#include <vector>

#include "handwriting/front/setup/layout.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/korean/features.h"
#include "handwriting/hmm/korean/records.h"
#include "tests/support/ink_builder.h"

class KhwRecogniser {
 public:
  KhwRecogniser() : block_(hcrGetGlobalMemSizeCJK(kLanguageKorean) / 8 + 1) {
    hcrLayoutCJK(engine()->memMap, kLanguageKorean);
  }

  // The model lies in a piece of memory of its own, so that a step over its end is noticed.
  int bind(std::vector<uint8_t> model) {
    model_ = std::move(model);
    return KhwHmmApiInit(Bytes(model_.data(), model_.size()), state(), area(kAreaKhwModel), area(kAreaKhwFeatures),
                         area(kAreaKhwLattice), engine()->memMap[kAreaKhwModelSize],
                         engine()->memMap[kAreaKhwLatticeSize]);
  }

  // Leaves the prepared ink in `ink` and returns the status.
  int prepare(const Ink& written) {
    points = written.words();
    count = static_cast<uint16_t>(written.pairs());
    points.resize(2 * kKhwMaxPoints);
    return KhwHmmPreproc(points.data(), &count, engine());
  }
  std::vector<uint16_t> points;
  uint16_t count = 0;

  KhwInk ink() const { return {PointsOf(points.data()), count}; }
  KhwInk dense() { return {AreaOf<HmmPoint>(engine(), kAreaKhwDense), state()->denseCount}; }
  HwrEngineState* engine() { return reinterpret_cast<HwrEngineState*>(block_.data()); }
  KhwHmmState* state() { return AreaOf<KhwHmmState>(engine(), kAreaHmmParams); }
  const KhwHmmModel& model() { return state()->search.in(state())->model; }

 private:
  void* area(HwrArea area) { return AreaOf<uint8_t>(engine(), area); }

  std::vector<uint64_t> block_;
  std::vector<uint8_t> model_;
};
