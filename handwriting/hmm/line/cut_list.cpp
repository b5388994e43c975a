/*
 * Keeps the array of cuts dense and in order by moving the tail one place up for an insertion and
 * one down for a deletion, whose index must lie below the count.
 */
#include "handwriting/hmm/line/cut_list.h"

#include <algorithm>

void InsertCutCand(const HmmCutCand& cut, HmmCutList* list) {
  if (list->full()) return;
  HmmCutCand* end = list->cuts + list->count;
  HmmCutCand* at = std::upper_bound(list->cuts, end, cut, [](const HmmCutCand& a, const HmmCutCand& b) {
    return a.stroke != b.stroke ? a.stroke < b.stroke : a.point < b.point;
  });
  std::move_backward(at, end, end + 1);
  *at = cut;
  ++list->count;
}

void DeleteCutCand(int index, HmmCutList* list) {
  std::move(list->cuts + index + 1, list->cuts + list->count, list->cuts + index);
  --list->count;
}
