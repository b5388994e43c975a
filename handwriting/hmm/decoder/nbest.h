// The ten best sentences of a lattice.
#pragma once

#include <cstdint>

#include "handwriting/hmm/decoder/lattice.h"
#include "handwriting/hmm/records/result.h"

constexpr int kNBestPaths = 10;

// A way from an arc to the line's end. A complete one begins at the line's start.
struct HwrNBestPath {
  HwrNBestPath* next;    // in the list of ways that aren't complete, best first
  HwrNBestPath* parent;  // the same way without the first arc
  int32_t arcCount;
  int32_t rank;    // in the order of completion
  float priority;  // of the best sentence that ends so
  float score;
  HwrLatArc* arc;

  float rescored;
};

constexpr int32_t kLatticeEmpty = -1;
constexpr int32_t kLatticeUnfit = -60;

// Sorts a lattice and writes its sentences; returns how many, or one of the numbers above.
int32_t WriteSentences(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult, HwrLattice* lattice);

// The same for a lattice that is sorted and in order. 0: none was found, or the ink doesn't fit.
int32_t GetNBestRst(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult, HwrLattice* lattice);

// Orders the complete paths anew by what most of them agree on (nbest_rescore.cpp). Without memory the order stays.
void RescoreNBest(int32_t count, HwrNBestPath** paths, MemHeap* heap, float penalty);

// Turns the frames at which words end into points of the ink. False when they don't fit each other.
bool MapLatticeTimesToInk(const uint16_t* ink, int32_t pointCount, HwrLattice* lattice);
