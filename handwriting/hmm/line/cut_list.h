// Places of a line where one letter may end and the next begin.
#pragma once

#include <cstdint>

#include "handwriting/hmm/line/stroke_records.h"

// Why a place was proposed. A place may have several reasons.
enum HmmCutType : uint16_t {
  kBottomTurn = 1,
  kTopTurn = 2,
  kLoopStart = 4,
  kLoopEnd = 8,
  kReturn = 16,        // the pen goes on to the right after a way back
  kTouched = 32,       // by another stroke, where this one isn't smooth
  kLoopExtreme = 128,  // only while places are searched
  kBetweenTouches = 512,
  kCorner = 1024,
};

struct HmmCutCand {
  int16_t stroke, point;  // index among the strokes, and in its stroke
  uint16_t types;
  HmmPoint at;
};

constexpr int kMaxCuts = 192;

// Sorted by stroke, then by point.
struct HmmCutList {
  HmmCutCand cuts[kMaxCuts];
  int count = 0;

  HmmCutCand& operator[](int index) { return cuts[index]; }
  const HmmCutCand& operator[](int index) const { return cuts[index]; }
  bool full() const { return count == kMaxCuts; }
};

// Behind entries of the same place. Nothing happens when the list is full.
void InsertCutCand(const HmmCutCand& cut, HmmCutList* list);
void DeleteCutCand(int index, HmmCutList* list);

template <typename Unwanted>
void DeleteCutsIf(HmmCutList* list, Unwanted unwanted) {
  HmmCutCand* end = std::remove_if(list->cuts, list->cuts + list->count, unwanted);
  list->count = static_cast<int>(end - list->cuts);
}

inline HmmCutCand CutAt(const HmmPoint* points, const HcrHmmStroke* strokes, int stroke, int point, uint16_t types) {
  return {static_cast<int16_t>(stroke), static_cast<int16_t>(point), types, points[strokes[stroke].firstPoint + point]};
}

// Finds the places of a whole line: turns, corners, loops, and where other strokes touch.
void FindCutCands(const HmmPoint* points, const HcrHmmStroke* strokes, int strokeCount, HmmCutList* list);
