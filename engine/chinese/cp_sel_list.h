// The ranked list of candidates.
//
// Items stay in the slot they got; a list of slots has their order. While the list is full it knows its lowest item, so
// that what ranks below it costs nothing.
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

// Adds an item unless its phrase is there with as high a score, or the list is full of better ones.
void RN5_CP_AddSelItem(RN5CPSelList* list, const RN5CPSelItem& item);
// Sorts the display positions [first, end) by score; equal ones keep their order.
void RN5_CP_SortSelList(RN5CPSelList* list, uint32_t first, uint32_t end);
inline void RN5_CP_SortSelList(RN5CPSelList* list) { RN5_CP_SortSelList(list, list->stableCount, list->count); }
// Items at display positions below `count` keep their place from now on.
void RN5_CP_SetStableCount(RN5CPSelList* list, uint32_t count);

// ---- Scores ----

// A phrase's frequency as the priority of its database has it.
int32_t RN5_CP_AdjustFreq(int32_t frequency, uint32_t priority);
// `length` characters were found where `reference` were looked for, or after `weight` known ones; 0 for neither.
uint16_t RN5_CP_ScorePhrase(int32_t frequency, uint32_t exponent, bool fromDictionary, uint32_t weight, uint32_t length,
                            uint32_t reference, uint32_t priority);

// A word that was found by its letters: how far it goes beyond them decides.
struct RN5CPWordMatch {
  uint8_t length;     // of the word
  uint8_t typed;      // letters
  uint8_t segment;    // letters of the first segment
  uint8_t input;      // all letters of the input
  uint8_t corrected;  // keys that were read as a neighbour
  bool completes;     // the word may go on beyond what was typed
};
// `severalLetters`: the keys stand for several letters each.
uint16_t RN5_CP_ScoreWord(uint32_t frequency, int32_t bonus, uint32_t priority, const RN5CPWordMatch& match,
                          bool severalLetters);
