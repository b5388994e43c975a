// The ranked list of candidates.
#include "engine/chinese/state/sel_list.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr uint32_t kMaxSlots = kCpMainListSlots;
constexpr uint32_t kNoSlot = 0xFFFF;
constexpr uint16_t kUnknownPlace = 0xFFFF;  // the lowest item is looked for among all

bool SamePhrase(const RN5CPSelItem& a, const RN5CPSelItem& b) {
  return a.chars[0] == b.chars[0] && a.length == b.length && std::equal(a.chars, a.chars + a.length, b.chars);
}

// The first of the lowest items that may be replaced. When there is none, no score is high enough.
void FindLowest(RN5CPSelList* list) {
  list->lowestScore = 0xFFFF;
  list->lowestSlot = kNoSlot;
  list->lowestPosition = kUnknownPlace;
  const uint16_t* order = list->order.in(list);
  for (uint32_t i = list->stableCount; i < list->count; ++i) {
    const uint16_t score = SelItem(list, order[i]).score;
    if (list->lowestSlot != kNoSlot && score >= list->lowestScore) continue;
    list->lowestScore = score;
    list->lowestSlot = order[i];
    list->lowestPosition = static_cast<uint16_t>(i);
  }
}

// The same after the lowest item was replaced by a better one. Many score alike: the next of them is the lowest now.
void FindNextLowest(RN5CPSelList* list) {
  const uint16_t* order = list->order.in(list);
  for (uint32_t i = list->lowestPosition; i < list->count; ++i) {
    if (SelItem(list, order[i]).score != list->lowestScore) continue;
    list->lowestSlot = order[i];
    list->lowestPosition = static_cast<uint16_t>(i);
    return;
  }
  FindLowest(list);
}

// The bit of `seen` for a phrase. Homophones often begin alike, so the end counts, too.
uint32_t SeenBit(const RN5CPSelItem& item) {
  return (item.chars[0] + item.chars[item.length - 1] * 31u + item.length) & 0xFFFF;
}

uint32_t FindPhrase(const RN5CPSelList* list, const RN5CPSelItem& item) {
  const uint32_t bit = SeenBit(item);
  if ((list->seen[bit / 8] >> (bit % 8) & 1) == 0) return kNoSlot;
  for (uint32_t slot = 0; slot < list->count; ++slot) {
    if (SamePhrase(SelItem(list, slot), item)) return slot;
  }
  return kNoSlot;
}

// The mark that an item takes all input belongs to the slot: it outlives the item.
void Store(RN5CPSelList* list, uint32_t slot, const RN5CPSelItem& item) {
  RN5CPSelItem& place = SelItem(list, slot);
  const uint8_t wholeInput = place.wholeInput | item.wholeInput;
  place = item;
  place.wholeInput = wholeInput;
  const uint32_t bit = SeenBit(item);
  list->seen[bit / 8] |= static_cast<uint8_t>(1u << (bit % 8));
}

}  // namespace

void RN5_CP_ClearSelList(RN5CPSelList* list, uint32_t capacity) {
  // The mark outlives an item that is overwritten, so nobody but this takes it back.
  for (uint32_t i = 0; i < list->count; ++i) SelItem(list, i).wholeInput = 0;
  list->capacity = static_cast<uint16_t>(std::min<uint32_t>(capacity, list->slots));
  list->count = 0;
  list->stableCount = 0;
  list->addAttempts = 0;
  list->lowestScore = 0;
  list->lowestSlot = 0;
  list->lowestPosition = kUnknownPlace;
  std::memset(list->seen, 0, sizeof(list->seen));
}

void RN5_CP_AddSelItem(RN5CPSelList* list, const RN5CPSelItem& item) {
  if (RN5_CP_RefuseScore(list, item.score)) return;
  ++list->addAttempts;
  if (item.length == 0) return;

  if (const uint32_t slot = FindPhrase(list, item); slot != kNoSlot) {
    RN5CPSelItem& known = SelItem(list, slot);
    const bool sentence = SourceOf(item) == kCpSentence;
    // A learned phrase was chosen a few times, but it is as frequent as the database says.
    const uint8_t rank = sentence ? known.rank : std::max(known.rank, item.rank);
    known.rank = rank;
    if (item.score <= known.score) return;
    if (sentence) {
      known.score = item.score;
    } else {
      Store(list, slot, item);
      known.rank = rank;
    }
    if (IsFull(*list) && slot == list->lowestSlot) FindNextLowest(list);
    return;
  }
  if (IsFull(*list)) {
    if (item.score <= list->lowestScore) return;
    Store(list, list->lowestSlot, item);
    FindNextLowest(list);
    return;
  }
  list->order.in(list)[list->count] = list->count;
  Store(list, list->count++, item);
  if (IsFull(*list)) FindLowest(list);
}

void RN5_CP_SortSelList(RN5CPSelList* list, uint32_t first, uint32_t end) {
  // Score and place in one number: no two are equal, so any sort keeps the order of equal scores.
  uint32_t keys[kMaxSlots];
  uint16_t slots[kMaxSlots];
  uint16_t* order = list->order.in(list);
  end = std::min<uint32_t>(end, list->count);
  if (first >= end) return;
  const uint32_t count = end - first;
  std::copy_n(order + first, count, slots);
  for (uint32_t i = 0; i < count; ++i) keys[i] = (0xFFFFu - SelItem(list, slots[i]).score) << 16 | i;
  std::sort(keys, keys + count);
  for (uint32_t i = 0; i < count; ++i) order[first + i] = slots[keys[i] & 0xFFFF];
  list->lowestPosition = kUnknownPlace;
}

void RN5_CP_SetStableCount(RN5CPSelList* list, uint32_t count) {
  list->stableCount = static_cast<uint16_t>(std::min<uint32_t>(count, list->count));
  if (IsFull(*list)) FindLowest(list);
}
