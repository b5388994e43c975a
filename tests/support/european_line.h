// A block with scratch memory, and the record of a European page that is prepared in it: what the text driver sets up.
#pragma once

#include <cstdint>
#include <vector>

#include "handwriting/front/preparation/page_cut.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/line/one_line.h"
#include "handwriting/hmm/line/over_segment.h"
#include "handwriting/hmm/records/line.h"
#include "tests/support/ink_builder.h"

// Sets up the memory and the line record that the preparation of European ink works on, then runs
// it. The block holds the engine state at its start and the scratch memory right behind it, in
// 8-byte units so that the state is aligned. EuropeanLine owns such a block and all buffers, and
// its constructor points the record at them. Settings in the state can still be changed until
// prepare() is called.
class EuropeanBlock {
 public:
  EuropeanBlock() : memory_((kHwrStateBytes + kScratch) / 8 + 1) {
    *stack() = {kHwrStateBytes, kHwrStateBytes, kScratch, kScratch};
  }
  HwrEngineState* state() { return reinterpret_cast<HwrEngineState*>(memory_.data()); }
  HwrMemStack* stack() { return &state()->scratch; }

 private:
  static constexpr int kScratch = 1900544;
  std::vector<uint64_t> memory_;
};

struct EuropeanLine {
  // The ink has no end pair yet.
  explicit EuropeanLine(Ink written, uint16_t language = 10) : ink(std::move(written.end())) {
    state.language = language;
    state.areaWidth = state.areaHeight = 1000;
    state.recogKind = 3;
    state.refSize = 100;
    hcrClearStrokeStats(&stats);
    record.state = &state;
    record.geom = &geom;
    record.stats = &stats;
    record.pageInk = ink.data();
    record.pagePointCount = static_cast<uint16_t>(ink.pairs());
    record.pageStrokes = strokes.data();
    // Both names lead to the same buffer, so writing through one changes the other.
    record.points = record.resultInk = &points[0].x;
    record.densePoints = &dense[0].x;
    record.denseCapacity = kLineRoom;
    record.overSegRecs = pieces.data();
    record.overSegEntries = bounds.data();
  }

  // The record points into this object's own members, so a copy would still work on the buffers of
  // the first.
  EuropeanLine(const EuropeanLine&) = delete;
  EuropeanLine& operator=(const EuropeanLine&) = delete;

  // All strokes as one line.
  int16_t prepare() {
    uint16_t ends[kMaxPageLines + 1];
    if (hcrPreprocAllLines(&record, ends) != 0) return kLineFailed;
    // The constructor leaves both counts at 0, so this has to follow the call for the whole page.
    record.lineStrokeCount = record.pageStrokeCount;
    return hcrPreprocOneLine(&record, 0);
  }

  Ink ink;
  EuropeanBlock block;
  // Bound to the block, which therefore has to be declared before it.
  HwrEngineState& state = *block.state();
  HcrStrokeStats stats;
  HcrHmmLineGeom geom = {};
  HcrHmmLineRec record = {};
  // Must not be resized after construction: the record keeps plain pointers to these.
  std::vector<HcrStrokeInfo> strokes = std::vector<HcrStrokeInfo>(kPageStrokes);
  std::vector<HmmPoint> points = std::vector<HmmPoint>(kMaxLinesInk), dense = std::vector<HmmPoint>(kLineRoom);
  std::vector<HcrHmmStroke> pieces = std::vector<HcrHmmStroke>(kPreparedStrokes);
  std::vector<int16_t> bounds = std::vector<int16_t>(kMaxBounds);
};
