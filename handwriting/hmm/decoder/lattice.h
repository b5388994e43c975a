// The words that compete for a line of ink: a node for each word end, an arc for each way to reach one.
//
// The line's end writes it from the decoder's history; the search for the best sentences reads it.
#pragma once

#include <cstdint>

#include "handwriting/hmm/decoder/memory.h"

struct HwrLatArc;

struct HwrLatNode {
  int32_t word;  // the word end's node in the lexical tree; -1 for letters that make no word
  int16_t time;  // the frame at which the word ends
  int16_t segment;
  HwrLatArc* incoming;
  HwrLatArc* outgoing;
  int32_t index;
  float forward, backward;
  int32_t followed;  // how many ways from here to the line's end the search has lengthened
};

// A letter of an arc.
struct HwrLatLetter {
  uint16_t hmm;
  uint16_t code;
  int16_t frames;
  int16_t segments;
  float score;
};

struct HwrLatArc {
  HwrLatNode* start;
  HwrLatNode* end;
  HwrLatArc* nextOutgoing;  // of the start node
  HwrLatArc* nextIncoming;  // of the end node
  float acousticScore;      // both without the decoder's scales
  float lmScore;
  int32_t letterCount;
  HwrLatLetter* letters;
  int32_t number;  // in the order of making

  // What the search makes of it.
  float combined, consensus, posterior;
};

struct HwrLattice {
  int32_t arcCount;
  HwrLatArc** arcs;
  int32_t nodeCount;
  HwrLatNode** nodes;
  float acousticScale, lmScale, wordPenalty;
  MemHeap* heap;
};

HwrLattice* CreateLattice(int32_t arcs, int32_t nodes);
// 0; -3 without a lattice, -1 and -2 when there is no memory for the arcs or the nodes. Never shrinks.
int32_t ResizeLattice(HwrLattice* lattice, int32_t arcs, int32_t nodes);
void ClearLattice(HwrLattice* lattice);
void DestroyLattice(HwrLattice* lattice);

// Makes `arc` lead from `start` to `end`, before the arcs that do so already.
void LinkLatArc(HwrLatArc* arc, HwrLatNode* start, HwrLatNode* end);

// Afterwards the first node is the line's start and the last one its end.
void SortLattice(HwrLattice* lattice);
// Whether each arc's letters are as long as the arc. An arc without letters gets one that has no length.
bool CheckLatAlign(HwrLattice* lattice);
inline bool IsEmptyLattice(const HwrLattice* lattice) { return lattice->arcCount == 0 || lattice->nodeCount == 0; }
