// A line of a case on its way through the segmentation, with a block of its own around it.
#pragma once

#include <memory>

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"
#include "tests/stages/stages.h"
#include "tests/support/hwr_image.h"

class StageLine {
 public:
  // `model` is the cut model of the database.
  explicit StageLine(const StageCase& c, const std::vector<uint8_t>& model = {});

  static GmmSize cutModelSize(const StageCase& c);
  // Groups the strokes, then takes the groups of the case in place of those.
  void useGroups(const StageCase& c);

  HcrSegLineInfo line = {};
  HwrEngineState& state() { return *static_cast<HwrEngineState*>(engine_.block()); }
  HcrPreSegTable& groups() { return *AreaOf<HcrPreSegTable>(&state(), kAreaPreSegments); }
  uint16_t language() { return state().language; }

 private:
  HwrEngine engine_{1965328};
  uint16_t order_[kLineStrokes + 1], rank_[kLineStrokes + 1];
};
