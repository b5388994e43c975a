// The ways to cut a line that are worth following, while the line is walked from group to group.
//
// Each path ends with an open character. A group either extends it, or closes it, or does both in two paths. The paths
// lie in the beam store; what changes is the list of their places.
#pragma once

#include <cstdint>

#include "handwriting/segment/paths/structure_rules.h"
#include "handwriting/segment/records/runs.h"

constexpr int kLivePaths = 30;

struct Beam {
  const SegRuns& runs;
  const StructureRules* closingRules;  // correct a character's score when it is closed; null for none
  int coreHeight;

  uint8_t places[kBeamPaths];  // in the store: the live paths first, the free places behind
  int live;
  struct {
    int start;         // first group of the open character
    int extent;        // further groups in it
  } open[kBeamPaths];  // by place

  Beam(const SegRuns& runs, int coreHeight, const StructureRules* closingRules);

  HcrWordPath& path(int p) { return runs.line.beamStore[places[p]]; }
  // What a path's score is in this language.
  int32_t scoreOf(const HcrWordPath& path) const;
  // Walks the whole line. False when the caller stopped the recognition; without a way through, no path is live.
  bool search();

  void movePath(int from, int to);  // those it passes move up
  void dropPath(int p);

 private:
  enum class Step { kExtend, kClose, kDrop, kBranch, kGiveUp };
  Step judge(int p, int group, int32_t score) const;
  void read(int p, int group, int32_t score);
  int confidenceOf(const HcrPathSeg& seg, const HcrSegCandRecog& reading, int start, int group) const;
  void close(int p, int group, int32_t score);
  bool makeRoom(int* p, int* toVisit);
  bool visitGroup(int group);
  const HcrPathSeg& openCharacter(int p) const;

  int lineTop, lineBottom;
};
