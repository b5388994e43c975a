#include "engine/alpha/candidates/sel_list.h"

#include <algorithm>

#include "engine/alpha/candidates/insert.h"
#include "engine/alpha/records/word_kinds.h"

namespace {

constexpr uint32_t kSplitMainSlots = 128;

void LayOut(RN5AWSelListStorage& storage, RN5AWSelList& list, uint32_t first, uint32_t capacity) {
  list.capacity = capacity;
  list.records = storage.records + first;
  list.order = storage.order + first;
  list.identityNodes = storage.identityNodes + first;
  list.rankNodes = storage.rankNodes + first;
}

bool IsPosition(uint32_t index) { return index < kAwListSlots - 1; }  // and not one of the marks for "none"

// Where an entry is after another one moved.
uint32_t Follow(uint32_t index, uint32_t to, uint32_t from) {
  if (!IsPosition(index)) return index;
  if (index == from) return to;
  if (from < index && index <= to) return index - 1;
  return to <= index && index < from ? index + 1 : index;
}

void RemoveLastOfLittleWorth(RN5AWLingCmnInfo* cmn) {
  const RN5AWSelList& list = *cmn->selList;
  for (uint32_t i = list.count; i > 1; --i) {
    if (!IsProtected(*SelLstWordAt(list, i - 1))) return _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
  for (uint32_t i = list.count; i > 0; --i) {
    if (SelLstWordAt(list, i - 1)->kindCode == kKindOfferedStem) return _RN5AWSelLstRemoveEntry(cmn, i - 1);
  }
  _RN5AWSelLstRemoveEntry(cmn, list.count - 1);
}

}  // namespace

void _RN5AWWordInitFrom(const RN5SymbWord* from, RN5AWCandWord* word) {
  _RN5AWBlankWord(word);
  word->wordLen = std::min<uint16_t>(from->length, kAwMaxWord);
  word->complLen = from->completionLength;
  std::copy_n(from->symbols, word->wordLen, word->symbols);
}

void _RN5AWBlankWord(RN5AWCandWord* word) {
  *word = {};
  word->isExact = 12;
}

RN5AWCandWord NewWord(const RN5AWLingCmnInfo* cmn, uint8_t kind, float frequency) {
  RN5AWCandWord word;
  _RN5AWBlankWord(&word);
  word.kindCode = kind;
  word.frequency = frequency;
  word.matchProb = 1;
  word.langSource = cmn->secondaryLanguage ? 3 : 1;
  return word;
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
  list.accepted = 0;
  list.changes = 0;
  list.count = 0;
  list.evictionCandidate = nullptr;
  _RN5AWBlankWord(&list.prefix);
  list.identityRoot = list.rankRoot = &cmn->selListStorage.nil;
  cmn->build.defaultIndex = kAwNoIndex;
}

void _RN5AWSelLstMoveEntry(RN5AWLingCmnInfo* cmn, uint32_t to, uint32_t from) {
  uint32_t* order = cmn->selList->order;
  if (to < from) std::rotate(order + to, order + from, order + from + 1);
  if (from < to) std::rotate(order + from, order + from + 1, order + to + 1);
  cmn->build.exactIndex = Follow(cmn->build.exactIndex, to, from);
}

void _RN5AWSelLstRemoveEntry(RN5AWLingCmnInfo* cmn, uint32_t position) {
  RN5AWSelList& list = *cmn->selList;
  if (position >= list.count) return;
  RN5AWCandWord& word = *SelLstWordAt(list, position);
  word.wordLen = word.complLen = word.substLen = 0;
  word.symbols[0] = 0;
  word.kindCode = 0;
  std::rotate(list.order + position, list.order + position + 1, list.order + list.count);
  --list.count;
  for (uint32_t* index : {&cmn->build.defaultIndex, &cmn->build.exactIndex}) {
    if (IsPosition(*index) && *index > position) --*index;
  }
}

void _RN5AWSelLstInsertAt(RN5AWLingCmnInfo* cmn, uint32_t position, const RN5AWCandWord& word) {
  RN5AWSelList& list = *cmn->selList;
  RN5AWCandWord entry = word;
  HashWord(&entry);
  for (uint32_t i = 0; i < list.count; ++i) {
    if (SelLstWordAt(list, i)->wordHash == entry.wordHash) return;
  }
  if (list.count == list.capacity) RemoveLastOfLittleWorth(cmn);
  std::iter_swap(list.order + list.count, std::min_element(list.order + list.count, list.order + list.capacity));
  *SelLstWordAt(list, list.count) = entry;
  const uint32_t last = list.count++;
  position = std::min(position, last);
  _RN5AWSelLstMoveEntry(cmn, position, last);
  uint32_t& chosen = cmn->build.defaultIndex;
  if (IsPosition(chosen) && chosen >= position && chosen < last) ++chosen;
}

void _RN5AWSelLstInsertAtChecked(RN5AWLingInfo* ling, uint32_t position, const RN5AWCandWord& word) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  if (position > cmn->selList->count || !cmn->options.insertedCorrections) return;
  _RN5AWSelLstInsertAt(cmn, position, word);
}

void __RN5K_AddHangulCorrection(RN5AWLingInfo* ling, const uint16_t* text, uint32_t length) {
  RN5AWCandWord word = NewWord(ling->lingCmnInfo, kKindExact, 1);
  word.wordLen = static_cast<uint16_t>(std::min(length, kAwMaxWord));
  std::copy_n(text, word.wordLen, word.symbols);
  word.isExact = 1;
  word.sourceTag = kAwFromInput;
  _RN5AWSelLstInsertAtChecked(ling, 1, word);
}
