#include "engine/alpha/sel_list.h"

#include <algorithm>

namespace {

constexpr uint32_t kSplitMainSlots = 128;

void LayOut(RN5AWSelListStorage& storage, RN5AWSelList& list, uint32_t first, uint32_t capacity) {
  list.capacity = capacity;
  list.records = storage.records + first;
  list.order = storage.order + first;
  list.identityNodes = storage.identityNodes + first;
  list.rankNodes = storage.rankNodes + first;
}

}  // namespace

void _RN5AWBlankWord(RN5AWCandWord* word) {
  *word = {};
  word->isExact = 12;
  word->rankLangSource = 204;
}

void _RN5AWSelLstSetup(RN5AWLingInfo* ling, uint32_t requested, uint8_t split) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelListStorage& storage = cmn->selListStorage;
  storage.nil = {nullptr, &storage.nil, &storage.nil, 0};
  const uint32_t limit = split ? kSplitMainSlots : kAwListSlots;
  const uint32_t capacity = requested == 0 ? limit : std::min(limit, requested);
  LayOut(storage, cmn->lists[0], 0, capacity);
  LayOut(storage, cmn->lists[1], capacity, split ? kAwListSlots - capacity : 0);
  cmn->selList = &cmn->lists[0];
}

void _RN5AWSelLstClear(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  RN5AWSelList& list = *cmn->selList;
  std::fill_n(list.records, list.capacity, RN5AWCandWord{});
  std::fill_n(list.identityNodes, list.capacity, RN5AWTreeNode{});
  std::fill_n(list.rankNodes, list.capacity, RN5AWTreeNode{});
  for (uint32_t i = 0; i < list.capacity; ++i) list.order[i] = i;
  list.flags = 0;
  list.keepShortWords = 0;
  list.hasKind13 = 0;
  list.accepted = 0;
  list.count = 0;
  list.evictionCandidate = nullptr;
  _RN5AWBlankWord(&list.prefix);
  list.identityRoot = list.rankRoot = &cmn->selListStorage.nil;
  cmn->build.defaultIndex = kAwNoIndex;
}
