// The ranked list of candidates.
//
// Items stay in the slot they got; a list of slots has their order. While the list is full it knows its lowest item, so
// that what ranks below it costs nothing.
#pragma once

#include "engine/chinese/state/record.h"

inline RN5CPSelItem& SelItem(RN5CPSelList* list, uint32_t slot) { return list->items.in(list)[slot]; }
inline const RN5CPSelItem& SelItem(const RN5CPSelList* list, uint32_t slot) { return list->items.in(list)[slot]; }
// By display position.
inline RN5CPSelItem& SelItemAt(RN5CPSelList* list, uint32_t position) {
  return SelItem(list, list->order.in(list)[position]);
}
inline const RN5CPSelItem& SelItemAt(const RN5CPSelList* list, uint32_t position) {
  return SelItem(list, list->order.in(list)[position]);
}

inline RN5CPSource SourceOf(const RN5CPSelItem& item) { return static_cast<RN5CPSource>(item.source & kCpSourceMask); }
inline uint32_t SlotOf(const RN5CPSelItem& item) { return item.source >> 4; }

// Empties a list and says how many of its slots may be used.
void RN5_CP_ClearSelList(RN5CPSelList* list, uint32_t capacity);

// Before anything else is done with a list.
template <uint32_t kSlots>
void RN5_CP_InitSelList(RN5CPSelListOf<kSlots>* list) {
  list->slots = kSlots;
  list->order = Ref<uint16_t>::to(list, list->orderRoom);
  list->items = Ref<RN5CPSelItem>::to(list, list->itemRoom);
  list->count = kSlots;
  RN5_CP_ClearSelList(list, kSlots);
}

inline bool IsFull(const RN5CPSelList& list) { return list.count >= list.capacity; }
// Whether the list is full of better items, whatever has this score. Saves making it; the attempt counts all the same.
inline bool RN5_CP_RefuseScore(RN5CPSelList* list, uint32_t score) {
  const bool refused =
      IsFull(*list) && (score < list->lowestScore || (score == list->lowestScore && list->stableCount == 0));
  list->addAttempts = static_cast<uint16_t>(list->addAttempts + refused);
  return refused;
}
// Adds an item unless its phrase is there with as high a score, or the list is full of better ones.
void RN5_CP_AddSelItem(RN5CPSelList* list, const RN5CPSelItem& item);
// Sorts the display positions [first, end) by score; equal ones keep their order.
void RN5_CP_SortSelList(RN5CPSelList* list, uint32_t first, uint32_t end);
inline void RN5_CP_SortSelList(RN5CPSelList* list) { RN5_CP_SortSelList(list, list->stableCount, list->count); }
// Items at display positions below `count` keep their place from now on.
void RN5_CP_SetStableCount(RN5CPSelList* list, uint32_t count);
