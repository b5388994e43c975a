// From the word ends that a search left behind to the best rows of letters.
//
// The word ends on the ways of the last token form a lattice: its nodes are word ends in the order in which they were
// found, its arcs say what the ink between two of them scores. Each node knows the best score from there to the end, so
// the search for rows meets the best one first.
#pragma once

#include <cstdint>

#include "handwriting/hmm/korean/records.h"

class KhwCarver;

struct KhwHmmLatArc {
  uint32_t next;  // of the same node, 0: none
  int32_t score;
  uint16_t end;
};

struct KhwHmmLatNode {
  uint32_t firstArc;
  uint32_t unit;
  int32_t bestToEnd;
  uint16_t frame;
  uint16_t parent;  // from which the building came here, and what it has yet to follow
  Ref<KhwHmmAltPath> rest;
};

struct KhwHmmLattice {
  KhwHmmLatNode* nodes;  // the start of the ink, the word ends, the end of the ink
  KhwHmmLatArc* arcs;    // from the second on
  uint32_t nodeCount;
  bool complete;  // a way leads through the whole network
};

struct KhwHmmNBestEntry {
  uint16_t units[kKhwMaxUnits];
  int32_t count;
};

// False when there is nothing to build it of, or too little room.
bool KhwHmmTrace2Lat(KhwHmmSearch* search, KhwCarver* area, KhwHmmLattice* lattice);

// Up to `wanted` rows of units, the best first. A KhwHmmStatus.
int16_t KhwHmmLat2NBest(const KhwHmmLattice& lattice, KhwCarver* area, int32_t wanted, KhwHmmNBestEntry* entries,
                        int32_t* count);
