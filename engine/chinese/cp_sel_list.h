// The ranked list of candidates.
#pragma once

#include "engine/chinese/cp_record.h"

inline RN5CPSelItem& SelItem(RN5CPSelList* list, uint32_t slot) { return list->items.in(list)[slot]; }
inline const RN5CPSelItem& SelItem(const RN5CPSelList* list, uint32_t slot) { return list->items.in(list)[slot]; }
// By display position.
inline RN5CPSelItem& SelItemAt(RN5CPSelList* list, uint32_t position) {
  return SelItem(list, list->order.in(list)[position]);
}
inline const RN5CPSelItem& SelItemAt(const RN5CPSelList* list, uint32_t position) {
  return SelItem(list, list->order.in(list)[position]);
}

// Empties a list and says how many of its slots may be used.
void RN5_CP_ClearSelList(RN5CPSelList* list, uint32_t capacity);

// Before anything else is done with a list.
template <uint32_t kSlots>
void RN5_CP_InitSelList(RN5CPSelListOf<kSlots>* list) {
  list->slots = kSlots;
  list->order = Ref<uint16_t>::to(list, list->orderRoom);
  list->items = Ref<RN5CPSelItem>::to(list, list->itemRoom);
  RN5_CP_ClearSelList(list, kSlots);
}
