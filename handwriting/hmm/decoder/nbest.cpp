/*
 * Finds the best sentences in a lattice and writes them with their words placed on the ink.
 * WriteSentences sorts and checks the lattice; GetNBestRst weighs the arcs, scores the nodes from
 * the line's start and searches back from its end for complete paths. Then come posteriors,
 * rescoring, the change of node times to ink points and the shift of word bounds to pen lifts. The
 * steps share the nodes' fields: forward holds a best score first and a sum later, so the search
 * must be over before FindPosteriors runs.
 */
#include "handwriting/hmm/decoder/nbest.h"

#include <algorithm>

#include "handwriting/hmm/decoder/log_math.h"
#include "handwriting/hmm/decoder/results.h"
#include "handwriting/hmm/records/ink_points.h"

namespace {

constexpr size_t kHeapBlock = 8192;
constexpr int kMostPenUps = 512;

// How the arcs are weighed: as the decoder did, but with the language model at its own scale.
void CombineScores(HwrLattice* lattice, float* wordPenalty) {
  float acousticScale = lattice->acousticScale;
  *wordPenalty = lattice->wordPenalty;
  // Scales of 1 and 4 with a penalty of -8 become 0.25, 1 and -2. A language scale near 0 would
  // blow up the quotients, so there is no division then.
  if (lattice->lmScale > 0.001f) {
    acousticScale /= lattice->lmScale;
    *wordPenalty /= lattice->lmScale;
  }
  for (int32_t i = 0; i < lattice->arcCount; ++i) {
    HwrLatArc* arc = lattice->arcs[i];
    arc->combined = acousticScale * arc->acousticScore + arc->lmScore + *wordPenalty;
    arc->consensus = arc->posterior = kLogZero;
  }
}

// One pass is enough only if an arc's start stands before its end in the array, hence the sorting
// beforehand.
void FindBestForward(HwrLattice* lattice) {
  lattice->nodes[0]->forward = 0;
  for (int32_t i = 1; i < lattice->nodeCount; ++i) {
    HwrLatNode* node = lattice->nodes[i];
    node->forward = kLogZero;
    for (const HwrLatArc* arc = node->incoming; arc; arc = arc->nextIncoming) {
      node->forward = std::max(node->forward, arc->start->forward + arc->combined);
    }
  }
}

// Puts all ways to extend `parent` by an arc at its start into the list. False without memory.
bool Extend(MemHeap* heap, HwrNBestPath** list, HwrNBestPath* parent, HwrLatNode* node) {
  for (HwrLatArc* arc = node->incoming; arc; arc = arc->nextIncoming) {
    const float score = (parent ? parent->score : 0) + arc->combined;
    const float priority = score + arc->start->forward;
    // Drops arcs whose start can't be reached from the line's start, and NaN too, which would
    // upset the list's order.
    if (!(priority > kLogZero)) continue;
    HwrNBestPath* path = MemHeapRecords<HwrNBestPath>(heap);
    if (!path) return false;
    HwrNBestPath** place = list;
    while (*place && (*place)->priority > priority) place = &(*place)->next;
    *path = {*place, parent, parent ? parent->arcCount + 1 : 1, 0, priority, score, arc, 0};
    *place = path;
  }
  return true;
}

// The forward scores are exact, so the paths are completed from the best one on. But for rounding: where many paths are
// equally good, the search would go back and forth between them, if it didn't leave a node alone from which it has
// followed as many ways as are wanted.
int32_t FindPaths(MemHeap* heap, const HwrLattice* lattice, HwrNBestPath** paths) {
  HwrNBestPath* open = nullptr;
  if (!Extend(heap, &open, nullptr, lattice->nodes[lattice->nodeCount - 1])) return 0;
  int32_t count = 0;
  while (open && count < kNBestPaths) {
    HwrNBestPath* path = open;
    open = path->next;
    HwrLatNode* node = path->arc->start;
    // A node that no arc enters is the line's start, so the path is complete, and the order of
    // completion is its rank.
    if (!node->incoming) {
      path->rank = count;
      paths[count++] = path;
    } else if (node->followed++ < kNBestPaths && !Extend(heap, &open, path, node)) {
      return 0;
    }
  }
  return count;
}

// Sums over paths where FindBestForward takes the best one. Two arcs from start to end with -1 and
// -2 give a total of -0.687 and posteriors of -0.313 and -1.313. LogAddFast reads the table that
// InitMath fills, so that has to run beforehand.
void FindPosteriors(HwrLattice* lattice) {
  const int32_t count = lattice->nodeCount;
  HwrLatNode** nodes = lattice->nodes;
  for (int32_t i = 0; i < count; ++i) nodes[i]->forward = nodes[i]->backward = kLogZero;
  nodes[0]->forward = 0;
  for (int32_t i = 1; i < count; ++i) {
    for (const HwrLatArc* arc = nodes[i]->incoming; arc; arc = arc->nextIncoming) {
      nodes[i]->forward = LogAddFast(nodes[i]->forward, arc->start->forward + arc->combined);
    }
  }
  nodes[count - 1]->backward = 0;
  for (int32_t i = count - 2; i >= 0; --i) {
    for (const HwrLatArc* arc = nodes[i]->outgoing; arc; arc = arc->nextOutgoing) {
      nodes[i]->backward = LogAddFast(nodes[i]->backward, arc->end->backward + arc->combined);
    }
  }
  for (int32_t i = 0; i < lattice->arcCount; ++i) {
    HwrLatArc* arc = lattice->arcs[i];
    // Rounding could lift the sum above 0, which would be a probability above 1.
    arc->posterior = std::min(arc->start->forward + arc->combined + arc->end->backward - nodes[0]->backward, 0.0f);
  }
}

// How many of the points beside a word's bound may be given up for a pen lift: fewer than its last letter has.
int ReachOf(int letterFrames) { return letterFrames < 6 ? letterFrames - 2 : 3; }

constexpr int kAnyLength = 2048;

int ShortestLastLetter(const HwrLatArc* arc, HwrLatArc* HwrLatArc::*next) {
  int shortest = kAnyLength;
  for (; arc; arc = arc->*next) {
    if (arc->letterCount > 0) shortest = std::min<int>(shortest, arc->letters[arc->letterCount - 1].frames);
  }
  return shortest;
}

void LengthenLastLetters(HwrLatArc* arc, HwrLatArc* HwrLatArc::*next, int by) {
  for (; arc; arc = arc->*next) {
    if (arc->letterCount == 0) continue;
    HwrLatLetter& last = arc->letters[arc->letterCount - 1];
    last.frames = static_cast<int16_t>(last.frames + by);
  }
}

// Moves a word's bound to right behind a nearby lift, looking before the bound first. From 20,
// with a lift at 18, it moves to 19: the arcs in lose a frame and the arcs out gain one. Points
// outside the ink count as lifts, so a bound at either edge stays.
void SnapToPenUp(const uint16_t* ink, int32_t pointCount, HwrLatNode* node) {
  const int at = node->time;
  const auto isPenUp = [&](int point) { return point < 0 || point >= pointCount || IsPenUp(PointsOf(ink)[point]); };
  if (isPenUp(at - 1) || isPenUp(at)) return;
  const auto firstPenUp = [&](int from, int to) {
    while (from <= to && !isPenUp(from)) ++from;
    return from <= to ? from : -1;
  };
  const int before = ReachOf(ShortestLastLetter(node->incoming, &HwrLatArc::nextIncoming));
  const int after = ReachOf(ShortestLastLetter(node->outgoing, &HwrLatArc::nextOutgoing));
  int found = before > 0 ? firstPenUp(std::max(at - before, 0), at) : -1;
  if (found < 0 && after > 0) found = firstPenUp(at + 1, std::min(at + after, pointCount - 1));
  if (found < 0) return;
  const int delta = found + 1 - at;
  LengthenLastLetters(node->incoming, &HwrLatArc::nextIncoming, delta);
  LengthenLastLetters(node->outgoing, &HwrLatArc::nextOutgoing, -delta);
  node->time = static_cast<int16_t>(found + 1);
}

void WriteSentence(const uint16_t* ink, int32_t pointCount, const HwrLattice* lattice, const HwrNBestPath* path,
                   HwrHmmLineResult* lineResult, HwrHmmSentence* sentence) {
  SentenceWriter writer(ink, pointCount, lineResult, sentence);
  const HwrLatNode *start = lattice->nodes[0], *end = lattice->nodes[lattice->nodeCount - 1];
  // Parents lead towards the line's end, so following them gives the words in reading order. The
  // path's own arc leaves the line's start and is skipped.
  for (path = path->parent; path; path = path->parent) {
    const HwrLatArc* arc = path->arc;
    if (arc->start == start || arc->end == end) continue;
    writer.beginWord(arc->acousticScore * lattice->acousticScale,
                     arc->lmScore * lattice->lmScale + lattice->wordPenalty, arc->posterior);
    for (int32_t i = 0; i < arc->letterCount; ++i) {
      writer.addLetter(arc->letters[i].code, arc->letters[i].score, arc->letters[i].frames);
    }
  }
  writer.finish();
}

}  // namespace

int32_t WriteSentences(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult, HwrLattice* lattice) {
  if (IsEmptyLattice(lattice)) return kLatticeEmpty;
  SortLattice(lattice);
  if (!CheckLatAlign(lattice)) return kLatticeUnfit;
  const int32_t count = GetNBestRst(ink, pointCount, lineResult, lattice);
  return count > 0 ? count : kLatticeUnfit;
}

int32_t GetNBestRst(const uint16_t* ink, int32_t pointCount, HwrHmmLineResult* lineResult, HwrLattice* lattice) {
  float wordPenalty;
  CombineScores(lattice, &wordPenalty);
  FindBestForward(lattice);
  MemHeap* heap = CreateMemHeap(kHeapBlock);
  HwrNBestPath* paths[kNBestPaths];
  int32_t count = FindPaths(heap, lattice, paths);
  if (count > 0) {
    FindPosteriors(lattice);
    RescoreNBest(count, paths, heap, wordPenalty);
    if (!MapLatticeTimesToInk(ink, pointCount, lattice)) count = 0;
  }
  if (count > 0) {
    for (int32_t i = 2; i <= lattice->nodeCount - 2; ++i) SnapToPenUp(ink, pointCount, lattice->nodes[i]);
  }
  for (int32_t i = 0; i < count; ++i) {
    WriteSentence(ink, pointCount, lattice, paths[i], lineResult, &lineResult->sentences[i]);
  }
  // The paths live in this heap, so it can go only after the sentences are written.
  DestroyMemHeap(heap);
  return count;
}

// Node times leave out the lifts, ink positions count them. For two points, a lift, three points
// and a lift, penUps holds 2 and 5: time 1 stays, 2 becomes 3 and 5 becomes 7. On false, some
// nodes may have been changed already, so the lattice's times are of no more use.
bool MapLatticeTimesToInk(const uint16_t* ink, int32_t pointCount, HwrLattice* lattice) {
  uint16_t penUps[kMostPenUps];  // how many points stand before each
  int count = 0, points = 0;
  for (int32_t at = 0; at < pointCount && !IsInkEnd(PointsOf(ink)[at]); ++at) {
    if (!IsPenUp(PointsOf(ink)[at])) {
      ++points;
    } else if (count == kMostPenUps) {
      return false;
    } else {
      penUps[count++] = static_cast<uint16_t>(points);
    }
  }
  if (count == 0) return false;
  for (int32_t i = 0; i < lattice->nodeCount; ++i) {
    HwrLatNode* node = lattice->nodes[i];
    // The lifts before a point lie between the points before it and itself.
    int32_t time = node->time;
    time += static_cast<int32_t>(std::upper_bound(penUps, penUps + count, time) - penUps);
    if (time > pointCount) return false;
    node->time = static_cast<int16_t>(time);
  }
  return true;
}
