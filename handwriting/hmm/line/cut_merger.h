// Several rules often propose nearly the same place. They become one, unless the pen turns or goes far between them.
#pragma once

#include <cstdint>

#include "handwriting/hmm/line/cut_list.h"

// How far the pen has come at each point of the ink: squared lengths of the steps, summed from the stroke's start.
// Everything is kept to 16 bits.
struct StrokeLengths {
  const uint16_t* sums;         // a point of the line
  const uint16_t* strokeScale;  // mean of each stroke's steps
  int lineScale;
};

class CutMerger {
 public:
  CutMerger(const HmmPoint* points, const HcrHmmStroke* strokes, const StrokeLengths& lengths, HmmCutList* list)
      : points_(points), strokes_(strokes), lengths_(lengths), list_(list) {}

  void AddCutCand(int stroke, int point, uint16_t type);

 private:
  static constexpr int kMaxMembers = 5;

  // What became one candidate.
  struct HmmCutCluster {
    int count;
    struct {
      int16_t point;
      uint16_t type;
    } members[kMaxMembers];
  };
  enum class Verdict { kPass, kMerge, kMergeAndMove };

  Verdict judge(int index, int point, uint16_t type) const;
  bool isSmooth(int first, int last, int limit) const;
  uint16_t lengthAt(int point) const { return lengths_.sums[strokes_[stroke_].firstPoint + point]; }
  void moveTo(int index, int point);
  void merge(int index, int point, uint16_t type);
  bool spreadsTooFar(const HmmCutCluster& cluster) const;
  // The member whose length is nearest the mean of all.
  int ChooseIndex2(const HmmCutCluster& cluster, int first, int last) const;
  bool isTaken(int point, int except) const;
  void split(int index, uint16_t type);
  void insert(int index, int point, const HmmCutCluster& cluster, uint16_t types);
  void SortCutCands();

  const HmmPoint* points_;
  const HcrHmmStroke* strokes_;
  StrokeLengths lengths_;
  HmmCutList* list_;
  HmmCutCluster clusters_[kMaxCuts + 1];
  int stroke_ = 0;  // that of the detection being added
};
