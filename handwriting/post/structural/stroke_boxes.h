// What the structural rules look at: the strokes of a unit, and the place and ink of each character in it.
//
// The rules reorder a character's candidates where the shape of the strokes speaks against the recogniser. A unit is a
// character or a text line; all coordinates are its ink's, y growing downwards.
#pragma once

#include <cstdint>

#include "handwriting/post/input/post_input.h"

// A stroke in short, one for each of the unit.
struct HcrStrokeBox {
  uint16_t left, right, top, bottom;
  uint16_t lastX, lastY, firstX, firstY;
  uint16_t firstPoint;  // in the working ink
  uint16_t pointCount;
  uint16_t mark;  // kTopMark or what the stroke record says

  int width() const { return right - left; }
  int height() const { return bottom - top; }
};
static_assert(sizeof(HcrStrokeBox) == 22);

constexpr uint16_t kTopMark = 26;  // lies apart above the rest of its character

// Bytes of the boxes of `strokes` strokes.
constexpr uint32_t hcrPostGetMemSizeOfStruPost(uint32_t strokes) { return (22 * strokes + 3) & ~3u; }

inline int SegWidth(const HcrPathSeg& seg) { return seg.right - seg.left; }
inline int SegHeight(const HcrPathSeg& seg) { return seg.bottom - seg.top; }

constexpr int kTapInkLength = 3;  // of a single point: with its end mark and an end pair

// One unit, for one run of the rules.
struct StruUnit {
  HcrPostInput* input;
  HcrStrokeBox* boxes;  // at most kLineStrokes
  int boxCount;
  const uint16_t* ink;  // the working ink
  int inkLength;        // in pairs, its end pair included
  // From the top of the highest stroke to the bottom of the lowest.
  int extentTop = 4096, extentBottom = 0;
  // Where the small letters of the line lie, and their mean height; or the box of a capital, with height -1 for A to Z
  // and -2 for others.
  int bandTop = 4096, bandBottom = 0, bandHeight = 0;

  int extentHeight() const { return extentBottom - extentTop; }
};

// One character of the unit. A rule may take it apart: then a new one follows it, which is settled.
struct StruChar {
  StruUnit* unit;
  int pathIndex;
  int segIndex;
  HcrPathSeg* seg;
  const uint16_t* ink;  // its strokes, each with its end mark, and an end pair
  int inkLength;        // counts them all
  int maxStrokeLength;
  int added = 0;  // characters that follow it since

  const HcrStrokeBox& stroke(int i) const { return unit->boxes[seg->prims[i]]; }
  const HwrEngineState& engine() const { return *unit->input->engine; }
  const HcrWordPath& path() const { return unit->input->paths[pathIndex]; }
  // The unit holds more than this character.
  bool hasCompany() const { return inkLength < unit->inkLength; }
};

// Copies what the rules need of the stroke records into the unit's boxes.
void FillStrokeBoxes(StruUnit* unit, const HcrStrokeInfo* strokes, int count);

// Before the rules run over a path: boxes of its characters, line extent, case band.
void ParaCal(StruUnit* unit, int pathIndex);

// Gathers the ink of one character into `out` and returns its length.
int SeparateCharIdxData(const StruUnit& unit, const HcrPathSeg& seg, uint16_t* out);
