// One way to cut a line into characters: the record that segmentation, recognition and post-processing share.
//
// A single character travels the same road as a path of one segment.
#pragma once

#include <cstdint>

constexpr int kMaxPathSegs = 24;    // characters of a path
constexpr int kMaxSegStrokes = 32;  // strokes of a character that the rules look at
constexpr int kMaxSegCands = 15;    // candidates of a character; the recogniser gives at most 10

// One character of a path.
struct HcrPathSeg {
  int32_t recScore;  // how sure the recogniser is: 100 to 150, -100 without a candidate
  int32_t gmmScore;
  int16_t left, right, top, bottom;  // box in ink units, y growing downwards
  uint32_t candCost[kMaxSegCands];   // cost of each candidate along the path; all bits set: not continued
  uint16_t prims[kMaxSegStrokes];    // its strokes, as indices into the line's
  uint16_t candCode[kMaxSegCands];   // best first, closed by 0xFFFF
  uint16_t candDist[kMaxSegCands];   // the smaller the better
  int16_t candCount;
  int16_t primCount;
  int16_t height, width;
  int16_t centroidX, centroidY;
  int16_t pointCount;
  int16_t groupSpan;  // groups of the pre-segmentation that it joins
};

struct HcrWordPath {
  int16_t segCount;
  int16_t groupCount;
  int32_t gmmSum;
  HcrPathSeg segs[kMaxPathSegs];
};

constexpr uint32_t kWordPathBytes = 5288;  // what the memory block keeps for one
static_assert(sizeof(HcrWordPath) <= kWordPathBytes);

constexpr int kKeptPaths = 10;              // ranked paths of a line
constexpr int kLinePaths = kKeptPaths + 1;  // with a spare one
constexpr int kBeamPaths = 32;              // paths that the search keeps at a time
