// Writes what a line's history tells: the best path as word ends with their letters, and all paths as a lattice.
//
// A word end without letters lies within a written word, whose last word end has them all: both go past it.
#include <algorithm>

#include "handwriting/hmm/decoder/history.h"
#include "handwriting/hmm/decoder/stream.h"

namespace {

int32_t CountLetters(const HwrCharTrace* newest) {
  int32_t count = 0;
  for (const HwrCharTrace* letter = Letter(newest); letter; letter = Letter(letter->prev)) ++count;
  return count;
}

// A letter from the end of the one before it, or of the word before.
HwrResultUnit UnitOf(const HwrDecInst* inst, const HwrCharTrace* letter, const HwrWordLink* wordBefore) {
  const uint16_t code = GetHmmById(inst->config.hmmSet, letter->hmm)->code;
  HwrResultUnit unit{static_cast<uint16_t>(letter->hmm), code, 0, letter->endFrame, 0, letter->segment, letter->score};
  const auto beginAt = [&unit](const auto* before) {
    unit.startFrame = before->endFrame;
    unit.startSegment = before->segment;
    unit.score -= before->score;
  };
  if (const HwrCharTrace* before = Letter(letter->prev)) {
    beginAt(before);
  } else if (wordBefore) {
    beginAt(wordBefore);
  }
  return unit;
}

// Visits the word ends that lead to `last`, each once: first those on the best way to it, then those on its
// alternatives. The way back lies in the links, for a line may have more of them than a stack is deep.
template <typename Visitor>
void WalkWordLinks(HwrWordLink* last, Visitor* visitor) {
  HwrWordLink* at = nullptr;
  for (HwrWordLink* before = last; before || at;) {
    if (before && visitor->isNew(before)) {
      before->walkBack = at;
      before->walkAlt = before->alts;
      at = before;
      before = visitor->enter(at);
    } else if (HwrLinkAlt* alt = at->walkAlt) {
      at->walkAlt = alt->next;
      before = visitor->enterAlternative(at, alt);
    } else {
      visitor->leave(at);
      at = at->walkBack;
      before = nullptr;
    }
  }
}

// Numbers every word end behind those that lead to it, and counts the ways.
struct NumberLatticeNodes {
  const HwrDecInst* inst;
  int32_t nodes, arcs;

  static bool isNew(const HwrWordLink* link) { return link->nodeNumber == 0; }
  HwrWordLink* enter(HwrWordLink* link) {
    ++arcs;
    return WrittenWord(inst, link->prev);
  }
  HwrWordLink* enterAlternative(const HwrWordLink*, const HwrLinkAlt* alt) {
    ++arcs;
    return WrittenWord(inst, alt->link);
  }
  void leave(HwrWordLink* link) { link->nodeNumber = ++nodes; }
};

// Writes the node of every word end and an arc for every way to it.
struct EmitLatticeArcs {
  const HwrDecInst* inst;
  HwrLattice* lattice;
  int32_t base;  // the node before the line's start
  int32_t nextArc;

  static bool isNew(const HwrWordLink* link) { return !link->written; }
  HwrWordLink* enter(HwrWordLink* link) {
    HwrLatNode* node = lattice->nodes[link->nodeNumber];
    node->word = link->node;
    node->time = static_cast<int16_t>(link->endFrame);
    node->segment = static_cast<int16_t>(link->segment);
    node->index = link->nodeNumber;
    link->written = true;
    HwrWordLink* before = WrittenWord(inst, link->prev);
    addArc(link, before, link->score, link->lmPart, link->chars, nullptr);
    return before;
  }
  HwrWordLink* enterAlternative(const HwrWordLink* link, const HwrLinkAlt* alt) {
    HwrWordLink* before = WrittenWord(inst, alt->link);
    // Letters that make no word were closed behind a word's end, which is as far as its alternatives reach.
    const HwrCharTrace* common = link->node == kPseudoWord ? link->chars : nullptr;
    addArc(link, before, link->score + alt->score, alt->lmPart, alt->chars, common);
    return before;
  }
  static void leave(const HwrWordLink*) {}

  // The letters are `chars`, and behind them those of `common` that are newer than its last word boundary.
  void addArc(const HwrWordLink* link, const HwrWordLink* before, float score, float lmPart, const HwrCharTrace* chars,
              const HwrCharTrace* common) {
    const HwrDecConfig& config = inst->config;
    HwrLatArc* arc = lattice->arcs[nextArc++];
    LinkLatArc(arc, lattice->nodes[before ? before->nodeNumber : base], lattice->nodes[link->nodeNumber]);
    arc->acousticScore = (score - (before ? before->score : 0) - lmPart) / config.acousticScale;
    arc->lmScore = config.lmScale < 0.001f ? 0 : (lmPart - config.wordPenalty) / config.lmScale;

    int32_t added = 0;
    const HwrCharTrace* boundary = common;
    for (; boundary && !IsWordBoundary(boundary); boundary = boundary->prev) ++added;
    if (!boundary) added = 0;
    const int32_t count = CountLetters(chars) + added;
    arc->letters = count > 0 ? MemHeapRecords<HwrLatLetter>(lattice->heap, static_cast<size_t>(count)) : nullptr;
    if (!arc->letters) return;
    arc->letterCount = count;
    HwrLatLetter* at = arc->letters + count;
    for (; added > 0; --added, common = common->prev) *--at = letterOf(common, nullptr);
    for (const HwrCharTrace* t = Letter(chars); t; t = Letter(t->prev)) *--at = letterOf(t, before);
  }

  HwrLatLetter letterOf(const HwrCharTrace* trace, const HwrWordLink* wordBefore) const {
    const HwrResultUnit unit = UnitOf(inst, trace, wordBefore);
    return {unit.hmm, unit.code, static_cast<int16_t>(unit.endFrame - unit.startFrame),
            static_cast<int16_t>(unit.endSegment - unit.startSegment), unit.score};
  }
};

}  // namespace

void WriteWordEnds(const HwrDecInst* inst, HwrWordLink* last, HwrResultContainer* container) {
  const int32_t old = container->wordEndCount;
  const HwrWordLink* links[kMostWordEnds];
  int32_t count = 0;
  for (HwrWordLink* link = last; link && old + count < kMostWordEnds; link = WrittenWord(inst, link->prev)) {
    links[count++] = link;
  }
  float scoreBefore = 0;
  for (int32_t i = old; i < old + count; ++i) {
    const HwrWordLink* link = links[old + count - 1 - i];
    const HwrWordLink* before = WrittenWord(inst, link->prev);
    const HwrWordEnd none{}, *previous = i > 0 ? &container->wordEnds[i - 1] : &none;
    HwrResultUnit* units = container->units + container->unitCount;
    const int32_t letters = CountLetters(link->chars);
    const int32_t unitCount = std::min(letters, kMostUnits - container->unitCount);
    int32_t place = letters;
    for (const HwrCharTrace* letter = Letter(link->chars); letter; letter = Letter(letter->prev)) {
      if (--place < unitCount) units[place] = UnitOf(inst, letter, before);
    }
    container->unitCount += unitCount;
    container->wordEnds[i] = {link->score - scoreBefore, link->lmPart,  link->node, previous->endFrame, link->endFrame,
                              previous->endSegment,      link->segment, units,      unitCount};
    scoreBefore = link->score;
  }
  container->wordEndCount += count;
}

void WriteLattice(const HwrDecInst* inst, HwrWordLink* last, HwrLattice* lattice) {
  const int32_t base = std::max(lattice->nodeCount - 1, 0), firstArc = lattice->arcCount;
  NumberLatticeNodes numbering{inst, base, firstArc};
  WalkWordLinks(last, &numbering);
  if (ResizeLattice(lattice, numbering.arcs, numbering.nodes + 1) != 0) return;
  lattice->nodes[base]->index = base;
  EmitLatticeArcs writing{inst, lattice, base, firstArc};
  WalkWordLinks(last, &writing);
}
