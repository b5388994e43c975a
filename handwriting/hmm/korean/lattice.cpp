#include "handwriting/hmm/korean/lattice.h"

#include <algorithm>

#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/korean/carver.h"
#include "handwriting/hmm/korean/pools.h"
#include "handwriting/hmm/korean/readings.h"

namespace {

// The end of the ink, as one more word end. Its alternatives lie in the lattice area.
bool EndOfInk(KhwHmmSearch* s, KhwCarver* area, KhwHmmPath* end, bool* complete) {
  const KhwHmmInst* instance = s->model.nodes.in(s)[1].instance.in(s);
  const KhwHmmToken* token = instance ? instance->exit.in(s) : nullptr;
  *complete = token && token->path;
  *end = {s->bestPath, {}, {}, s->bestScore, static_cast<uint16_t>(s->frame), 0};
  if (!*complete) return true;
  end->previous = token->path;
  end->score = token->score;
  Ref<KhwHmmAltPath>* link = &end->alternatives;
  for (int32_t i = 1; i < token->readingCount; ++i) {
    const KhwHmmRelToken& reading = token->readings.in(s)[i];
    auto* alternative = area->take<KhwHmmAltPath>();
    if (!alternative) return false;
    *alternative = {reading.path, {}, AddScores(token->score, reading.score)};
    *link = Ref<KhwHmmAltPath>::to(s, alternative);
    link = &alternative->next;
  }
  return true;
}

// Numbers the word ends that lead to the end of the ink, in their order, from 1, and counts the ways between them.
void NumberPaths(KhwHmmSearch* s, KhwHmmPath* end, uint32_t* nodeCount, uint32_t* arcCount) {
  KhwHmmPath* paths = reinterpret_cast<KhwHmmPath*>(s->paths.elements.in(s));
  const uint32_t count = s->paths.lowestFree;
  for (uint32_t i = 0; i < count; ++i) paths[i].latticeNode = 0;
  *arcCount = 0;
  end->latticeNode = 1;
  for (uint32_t i = count + 1; i-- > 0;) {
    const KhwHmmPath& path = i == count ? *end : paths[i];
    if (path.latticeNode == 0) continue;
    ++*arcCount;
    if (path.previous) path.previous.in(s)->latticeNode = 1;
    for (const KhwHmmAltPath* other = path.alternatives.in(s); other; other = other->next.in(s)) {
      ++*arcCount;
      if (other->path) other->path.in(s)->latticeNode = 1;
    }
  }
  *nodeCount = 1;
  for (uint32_t i = 0; i < count; ++i) {
    if (paths[i].latticeNode) paths[i].latticeNode = static_cast<uint16_t>((*nodeCount)++);
  }
  end->latticeNode = static_cast<uint16_t>((*nodeCount)++);
}

// Follows the ways back from the end, each to its start before the next. Equal rows later come in the order of the
// arcs, so that order matters.
void MakeArcs(KhwHmmSearch* s, const KhwHmmPath& end, KhwHmmLattice* lattice) {
  KhwHmmLatNode* nodes = lattice->nodes;
  uint32_t arcCount = 1;
  const KhwHmmPath* entered = &end;
  uint16_t at = 0;
  KhwHmmAltPath way;
  for (;;) {
    if (entered) {
      KhwHmmLatNode& node = nodes[entered->latticeNode];
      node.parent = at;
      node.frame = entered->frame;
      node.unit = entered->node ? entered->node.in(s)->word.in(s)->unit : 0;
      node.rest = entered->alternatives;
      at = entered->latticeNode;
      way = {entered->previous, {}, entered->score};
    } else {
      while (at && !nodes[at].rest) at = nodes[at].parent;
      if (!at) return;
      way = *nodes[at].rest.in(s);
      nodes[at].rest = way.next;
    }
    const KhwHmmPath* from = way.path.in(s);
    const uint16_t start = from ? from->latticeNode : 0;
    lattice->arcs[arcCount] = {nodes[start].firstArc, AddScores(way.score, from ? -from->score : 0), at};
    nodes[start].firstArc = arcCount++;
    entered = from && nodes[start].parent == 0 ? from : nullptr;
  }
}

// A row of letters in the making: its last arc, and the row before it.
struct Item {
  int32_t score;
  int32_t estimate;  // with the best way to the end
  uint32_t arc;
  uint32_t before;  // an item; 0: none
  uint32_t next;    // in the queue
};

class Rows {
 public:
  Rows(const KhwHmmLattice& lattice, KhwCarver* area) : lattice_(lattice), area_(area), items_(area->take<Item>()) {}

  // Queues the ways on from a node; false when the memory is full.
  bool extend(uint32_t before, uint16_t node) {
    for (uint32_t a = lattice_.nodes[node].firstArc; a; a = lattice_.arcs[a].next) {
      const KhwHmmLatArc& arc = lattice_.arcs[a];
      const int32_t score = AddScores(before ? items_[before].score : 0, arc.score);
      const int32_t estimate = AddScores(score, lattice_.nodes[arc.end].bestToEnd);
      if (estimate < kKhwDeadScore) continue;
      Item* item = area_->take<Item>();
      if (!item) return false;
      // The head of the list is the item without a row.
      uint32_t place = 0;
      while (items_[place].next && items_[items_[place].next].estimate > estimate) place = items_[place].next;
      *item = {score, estimate, a, before, items_[place].next};
      items_[place].next = static_cast<uint32_t>(item - items_);
    }
    return true;
  }
  // The best row so far, taken from the queue; 0 when there is none.
  uint32_t next() {
    const uint32_t best = items_[0].next;
    items_[0].next = items_[best].next;
    return best;
  }
  uint16_t endOf(uint32_t item) const { return item ? lattice_.arcs[items_[item].arc].end : uint16_t{0}; }

  // The letters of a row. False when they are too many for a syllable.
  bool spell(uint32_t item, KhwHmmNBestEntry* entry) const {
    uint16_t* const end = entry->units + kKhwMaxUnits;
    uint16_t* first = end;
    for (; item; item = items_[item].before) {
      const KhwHmmLatNode &node = lattice_.nodes[endOf(item)], &start = lattice_.nodes[endOf(items_[item].before)];
      if (node.unit == 0 || node.frame == start.frame) continue;
      if (first == entry->units) return false;
      *--first = static_cast<uint16_t>(node.unit);
    }
    entry->count = static_cast<int32_t>(end - first);
    std::copy(first, end, entry->units);
    return true;
  }

 private:
  const KhwHmmLattice& lattice_;
  KhwCarver* area_;
  Item* items_;
};

}  // namespace

bool KhwHmmTrace2Lat(KhwHmmSearch* s, KhwCarver* area, KhwHmmLattice* lattice) {
  KhwHmmPath end;
  uint32_t arcCount;
  if (!s->first || s->frame == 0 || !EndOfInk(s, area, &end, &lattice->complete)) return false;
  NumberPaths(s, &end, &lattice->nodeCount, &arcCount);
  lattice->nodes = area->take<KhwHmmLatNode>(lattice->nodeCount);
  lattice->arcs = area->take<KhwHmmLatArc>(arcCount + 1);
  if (area->full()) return false;
  MakeArcs(s, end, lattice);
  return true;
}

int16_t KhwHmmLat2NBest(const KhwHmmLattice& lattice, KhwCarver* area, int32_t wanted, KhwHmmNBestEntry* entries,
                        int32_t* count) {
  const uint32_t last = lattice.nodeCount - 1;
  for (uint32_t i = last; i-- > 0;) {
    KhwHmmLatNode& node = lattice.nodes[i];
    node.bestToEnd = kKhwNoScore;
    for (uint32_t a = node.firstArc; a; a = lattice.arcs[a].next) {
      const KhwHmmLatArc& arc = lattice.arcs[a];
      node.bestToEnd = std::max(node.bestToEnd, AddScores(arc.score, lattice.nodes[arc.end].bestToEnd));
    }
  }
  *count = 0;
  if (lattice.nodes[0].bestToEnd < kKhwDeadScore) return kKhwBadLattice;

  Rows rows(lattice, area);
  if (area->full() || !rows.extend(0, 0)) return kKhwNoLatticeRoom;
  while (wanted > 0) {
    const uint32_t best = rows.next();
    if (best == 0) break;
    if (rows.endOf(best) != last) {
      if (!rows.extend(best, rows.endOf(best))) return kKhwNoLatticeRoom;
      continue;
    }
    --wanted;
    if (rows.spell(best, &entries[*count])) ++*count;
  }
  return kKhwOk;
}
