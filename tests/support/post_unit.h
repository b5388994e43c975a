// A recognised unit for the rules behind the recogniser: ink, and what the recogniser made of it.
//
//   PostUnit unit(0, 0x01);
//   unit.character(Ink().line(10, 10, 90, 10).up(), u"一-", {500, 600});
//   hcrPostprocForChar(&unit.input());
#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "handwriting/front/drivers/char_driver.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "tests/support/hwr_image.h"
#include "tests/support/ink_builder.h"

class PostUnit {
 public:
  explicit PostUnit(uint16_t language, uint16_t range = 0, uint16_t refSize = 100, uint16_t area = 1000,
                    const std::vector<uint8_t>& dictionary = {}) {
    status = engine_.load(HwrImage(language).bytes(), dictionary);
    HwrSetRange(range, engine_.block());
    HwrSetRect(area, area, refSize, engine_.block());
    HwrEngineState* state = &this->state();
    state->resultBuffer = result_;
    points_ = AreaOf<uint16_t>(state, kAreaLinePoints);
    strokes_ = AreaOf<HcrStrokeInfo>(state, kAreaLineStrokes);
    input_ = {};
    input_.engine = state;
    input_.strokePoints = input_.primPoints = points_;
    input_.strokes = input_.prims = strokes_;
    input_.paths = AreaOf<HcrWordPath>(state, kAreaPaths);
    path();
  }
  // Begins a new unit.
  void clear() {
    input_.strokePointCount = input_.primPointCount = 0;
    input_.strokeCount = input_.primCount = input_.pathCount = 0;
    path();
  }

  // Adds a character to the path. Its ink ends with a stroke's end, not with the ink's.
  PostUnit& character(const Ink& ink, const std::u16string& codes, std::vector<uint16_t> scores = {}) {
    const int firstStroke = input_.primCount;
    std::copy(ink.words().begin(), ink.words().end(), points_ + 2 * input_.primPointCount);
    input_.strokePointCount = input_.primPointCount = static_cast<uint16_t>(input_.primPointCount + ink.pairs());
    HcrInkSet set{points_, strokes_, static_cast<int16_t>(input_.primPointCount), 0};
    HcrStrokeStats stats = {};
    hcrScanStrokeBoxes(&set, &stats, kLineStrokes, InkScan::kLine);
    input_.strokeCount = input_.primCount = static_cast<int16_t>(set.strokeCount);
    return strokes(firstStroke, input_.primCount - firstStroke, codes, scores);
  }
  // Begins another way to cut the same line.
  PostUnit& path() {
    input_.paths[input_.pathCount++] = {};
    return *this;
  }
  // Adds a character of strokes that are there already.
  PostUnit& strokes(int first, int count, const std::u16string& codes, std::vector<uint16_t> scores = {}) {
    HcrWordPath& path = input_.paths[input_.pathCount - 1];
    HcrPathSeg& seg = path.segs[path.segCount++];
    seg = {};
    seg.groupSpan = 1;
    ++path.groupCount;
    seg.left = seg.top = 0x7FFF;
    for (int i = first; i < first + count; ++i) {
      seg.prims[seg.primCount++] = static_cast<uint16_t>(i);
      seg.left = std::min(seg.left, static_cast<int16_t>(strokes_[i].x0));
      seg.right = std::max(seg.right, static_cast<int16_t>(strokes_[i].x1));
      seg.top = std::min(seg.top, static_cast<int16_t>(strokes_[i].y0));
      seg.bottom = std::max(seg.bottom, static_cast<int16_t>(strokes_[i].y1));
    }
    seg.width = static_cast<int16_t>(seg.right - seg.left);
    seg.height = static_cast<int16_t>(seg.bottom - seg.top);
    std::fill_n(seg.candCode, kMaxSegCands, uint16_t{0xFFFF});
    std::fill_n(seg.candDist, kMaxSegCands, uint16_t{0xFFFF});
    std::copy(codes.begin(), codes.end(), seg.candCode);
    for (size_t i = 0; i < codes.size(); ++i) {
      seg.candDist[i] = i < scores.size() ? scores[i] : static_cast<uint16_t>(500 + i);
    }
    seg.candCount = static_cast<int16_t>(codes.size());
    return *this;
  }

  int16_t status;  // of the load
  HcrPostInput& input() { return input_; }
  HwrEngineState& state() { return *static_cast<HwrEngineState*>(engine_.block()); }
  HcrPathSeg& seg(int i = 0) { return input_.paths[0].segs[i]; }
  // The kept candidates of a character.
  std::u16string codes(int i = 0) { return {seg(i).candCode, seg(i).candCode + seg(i).candCount}; }
  std::vector<uint16_t> scores(int i = 0) { return {seg(i).candDist, seg(i).candDist + seg(i).candCount}; }
  // The candidates in the result buffer, which must be of one unit each.
  std::u16string result() const {
    std::u16string codes;
    for (const uint16_t* at = result_; *at; at += 2) codes += at[1] == 0xFFFF ? static_cast<char16_t>(*at) : u'?';
    return codes;
  }

 private:
  HwrEngine engine_{1965328};
  uint16_t* points_;
  HcrStrokeInfo* strokes_;
  HcrPostInput input_;
  uint16_t result_[64] = {};
};
