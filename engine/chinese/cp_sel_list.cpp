// The ranked list of candidates.
#include "engine/chinese/cp_sel_list.h"

#include <algorithm>
#include <cstring>

void RN5_CP_ClearSelList(RN5CPSelList* list, uint32_t capacity) {
  list->capacity = static_cast<uint16_t>(std::min<uint32_t>(capacity, list->slots));
  list->count = 0;
  list->stableCount = 0;
  list->addAttempts = 0;
  list->lowestScore = 0;
  list->lowestSlot = 0;
  std::memset(list->seen, 0, sizeof(list->seen));
  // The mark outlives an item that is overwritten, so nobody but this takes it back.
  for (uint32_t i = 0; i < list->slots; ++i) SelItem(list, i).wholeInput = 0;
}
