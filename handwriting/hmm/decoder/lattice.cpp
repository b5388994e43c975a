/*
 * Keeps a graph of nodes and arcs that can grow, be sorted and be checked. The records lie in the
 * lattice's heap and only the arrays of pointers to them are replaced or reordered, so links
 * between nodes and arcs outlast both growing and sorting. After creating or resizing, each arc
 * has to go through LinkLatArc before SortLattice or CheckLatAlign, since both follow its two
 * ends.
 */
#include "handwriting/hmm/decoder/lattice.h"

#include <algorithm>
#include <cstring>
#include <tuple>

namespace {

constexpr size_t kHeapBlock = 8192;
constexpr uint16_t kNoLetter = 0xFFFF;

// Lengthens a list of records. They all come from one piece of memory.
template <typename Record>
bool Grow(MemHeap* heap, Record*** list, int32_t* count, int32_t wanted) {
  // A list never shrinks; a smaller number counts as success.
  if (wanted <= *count) return true;
  const size_t added = static_cast<size_t>(wanted - *count);
  Record** longer = static_cast<Record**>(GetMem(static_cast<size_t>(wanted) * sizeof(Record*)));
  Record* records = longer ? MemHeapRecords<Record>(heap, added) : nullptr;
  // The old list is untouched until both allocations have succeeded, so it stays usable after a
  // failure.
  if (!records) {
    FreeMem(longer);
    return false;
  }
  if (*count > 0) std::memcpy(longer, *list, static_cast<size_t>(*count) * sizeof(Record*));
  for (size_t i = 0; i < added; ++i) longer[*count + static_cast<int32_t>(i)] = records + i;
  FreeMem(*list);
  *list = longer;
  *count = wanted;
  return true;
}

// Floats in the order of their values, not-a-number included: a sort must never meet a contradiction.
int32_t SortKey(float value) {
  int32_t bits;
  std::memcpy(&bits, &value, sizeof bits);
  // Negative floats have bits that rise as the value falls, so they are mirrored: -0.0 becomes -1,
  // just below the 0 of +0.0, and -1.0 becomes -1065353217.
  return bits < 0 ? INT32_MIN - bits - 1 : bits;
}

// Nodes that no arc enters come first, and among the others those that no arc leaves come last;
// between them time decides, then word.
void SortLatticeNodes(HwrLattice* lattice) {
  const auto key = [](const HwrLatNode* n) {
    return std::make_tuple(n->incoming != nullptr, n->outgoing == nullptr, n->time, n->word, n->index);
  };
  std::sort(lattice->nodes, lattice->nodes + lattice->nodeCount,
            [&](const HwrLatNode* a, const HwrLatNode* b) { return key(a) < key(b); });
  // Only now, because the sort reads the old index to part nodes that are otherwise alike.
  for (int32_t i = 0; i < lattice->nodeCount; ++i) lattice->nodes[i]->index = i;
}

// The number is the last resort between equal arcs. Sorting doesn't renew it, so afterwards it
// need not match the arc's place in the list.
void SortLatticeArcs(HwrLattice* lattice) {
  const auto key = [](const HwrLatArc* a) {
    return std::make_tuple(a->end->time, a->start->time, a->end->word, SortKey(a->acousticScore + a->lmScore),
                           a->number);
  };
  std::sort(lattice->arcs, lattice->arcs + lattice->arcCount,
            [&](const HwrLatArc* a, const HwrLatArc* b) { return key(a) < key(b); });
}

}  // namespace

HwrLattice* CreateLattice(int32_t arcs, int32_t nodes) {
  HwrLattice* lattice = static_cast<HwrLattice*>(GetMem(sizeof(HwrLattice)));
  if (!lattice) return nullptr;
  *lattice = {};
  lattice->heap = CreateMemHeap(kHeapBlock);
  // If either number is 0 the lattice starts empty, whatever the other says; ResizeLattice can
  // fill it later.
  if (lattice->heap && (arcs == 0 || nodes == 0 || ResizeLattice(lattice, arcs, nodes) == 0)) return lattice;
  DestroyLattice(lattice);
  return nullptr;
}

// Returns 0, or -3 without a lattice, -1 when the arcs and -2 when the nodes found no memory.
// After -2 the arcs have already grown.
int32_t ResizeLattice(HwrLattice* lattice, int32_t arcs, int32_t nodes) {
  if (!lattice) return -3;
  const int32_t oldArcs = lattice->arcCount, oldNodes = lattice->nodeCount;
  if (!Grow(lattice->heap, &lattice->arcs, &lattice->arcCount, arcs)) return -1;
  for (int32_t i = oldArcs; i < lattice->arcCount; ++i) lattice->arcs[i]->number = i;
  if (!Grow(lattice->heap, &lattice->nodes, &lattice->nodeCount, nodes)) return -2;
  for (int32_t i = oldNodes; i < lattice->nodeCount; ++i) lattice->nodes[i]->word = lattice->nodes[i]->index = -1;
  return 0;
}

// Arcs, nodes and the letters added by CheckLatAlign all go with the heap. The lattice itself
// stays and can be resized again.
void ClearLattice(HwrLattice* lattice) {
  if (!lattice) return;
  FreeMem(lattice->arcs);
  FreeMem(lattice->nodes);
  lattice->arcs = nullptr;
  lattice->nodes = nullptr;
  lattice->arcCount = lattice->nodeCount = 0;
  ClearMemHeap(lattice->heap);
}

void DestroyLattice(HwrLattice* lattice) {
  if (!lattice) return;
  ClearLattice(lattice);
  DestroyMemHeap(lattice->heap);
  FreeMem(lattice);
}

// Puts the arc at the head of both lists, so the newest comes first. An arc has one link for each
// list, and linking it twice would tangle them.
void LinkLatArc(HwrLatArc* arc, HwrLatNode* start, HwrLatNode* end) {
  arc->start = start;
  arc->end = end;
  arc->nextOutgoing = start->outgoing;
  start->outgoing = arc;
  arc->nextIncoming = end->incoming;
  end->incoming = arc;
}

void SortLattice(HwrLattice* lattice) {
  SortLatticeNodes(lattice);
  SortLatticeArcs(lattice);
}

// The letters of an arc must fill the time between its nodes: 12, 9 and 14 frames need nodes 35
// apart. An arc without letters may only join nodes of the same time, and gets one placeholder
// letter.
bool CheckLatAlign(HwrLattice* lattice) {
  for (int32_t i = 0; i < lattice->arcCount; ++i) {
    HwrLatArc* arc = lattice->arcs[i];
    const int16_t duration = static_cast<int16_t>(arc->end->time - arc->start->time);
    if (arc->letterCount > 0) {
      int32_t frames = 0;
      for (int32_t k = 0; k < arc->letterCount; ++k) frames += arc->letters[k].frames;
      if (frames != duration) return false;
      continue;
    }
    if (duration != 0) return false;
    arc->letters = MemHeapRecords<HwrLatLetter>(lattice->heap);
    // Without memory the arc keeps no letters, and the check still goes on; so true doesn't
    // promise a letter on each arc.
    if (!arc->letters) continue;
    *arc->letters = {kNoLetter, kNoLetter, 0, 0, 0};
    arc->letterCount = 1;
  }
  return true;
}
