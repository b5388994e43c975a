// The ink of one line, prepared for the segmentation as the text driver does it.
//
//   TextLine text(&state, line.ink);
//   hcrSegNonConnected(&text.line);
#pragma once

#include "handwriting/front/drivers/text_driver.h"
#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/pre_segment.h"
#include "handwriting/ground/records/seg_line.h"
#include "tests/support/ink_builder.h"

struct TextLine {
  HcrSegLineInfo line = {};
  uint16_t order[kLineStrokes], rank[kLineStrokes];

  // The engine must have a database. The ink ends with its end pair and must live on.
  TextLine(HwrEngineState* state, Ink& ink) {
    state->inkPoints = ink.data();
    state->inkPointCount = static_cast<uint16_t>(ink.pairs() - 1);
    state->recogKind = 2;
    HcrPrepPageInfo page;
    HcrPrepLineInfo prepared;
    hcrInitPrepPageInfo(&page, state);
    hcrPreprocPage(&page);
    hcrInitPrepLineInfo(&prepared, page, 0, PageSplit::kPrimary, state);
    hcrPrepUpdateSegParam(&prepared, page);
    hcrPreprocLine(&prepared);
    line = hcrInitSegLine(prepared, order, rank, state);
  }
  TextLine(const TextLine&) = delete;

  HcrPreSegTable& groups() { return *AreaOf<HcrPreSegTable>(line.engine, kAreaPreSegments); }
};
