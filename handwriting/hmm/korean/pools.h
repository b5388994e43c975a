// The search takes its records from pools of fixed size, which are empty again after each character.
#pragma once

#include <bit>
#include <cstring>

#include "handwriting/hmm/korean/carver.h"
#include "handwriting/hmm/korean/records.h"

// One bit for each element, rounded up: 33 elements need 2 words.
inline uint32_t PoolWords(const KhwHmmPool& pool) { return (pool.capacity + 31) / 32; }

// An element is a row of `recordsEach` records, taken and freed as one. Lack of room isn't
// reported here; the caller has to ask the carver.
template <typename Record>
void InitPool(KhwHmmPool* pool, uint32_t capacity, uint32_t recordsEach, KhwCarver* carve) {
  pool->elementSize = recordsEach * sizeof(Record);
  pool->capacity = capacity;
  pool->elements = carve->ref(carve->take<uint8_t>(uint64_t{capacity} * pool->elementSize));
  pool->used = carve->ref(carve->take<uint32_t>(PoolWords(*pool)));
}

// The lowest free element, not cleared; null when all are taken.
template <typename Record>
Record* Take(KhwHmmSearch* search, KhwHmmPool* pool) {
  // No element below `lowestFree` is free, so the search can begin at its word.
  uint32_t* used = pool->used.in(search);
  for (uint32_t word = pool->lowestFree / 32; word < PoolWords(*pool); ++word) {
    if (used[word] == ~uint32_t{0}) continue;
    // The ones at the low end are taken elements: 0111 in word 1 gives 32 + 3 = 35.
    const uint32_t index = 32 * word + static_cast<uint32_t>(std::countr_one(used[word]));
    // The last word may have bits beyond the capacity, which stay 0 and belong to no element.
    if (index >= pool->capacity) break;
    used[word] |= uint32_t{1} << index % 32;
    pool->lowestFree = index + 1;
    return reinterpret_cast<Record*>(pool->elements.in(search) + index * pool->elementSize);
  }
  return nullptr;
}

// The element must come from this pool.
inline uint32_t IndexIn(const KhwHmmSearch* search, const KhwHmmPool& pool, const void* element) {
  return static_cast<uint32_t>(static_cast<const uint8_t*>(element) - pool.elements.in(search)) / pool.elementSize;
}

inline void FreeAItem_HWR(KhwHmmSearch* search, KhwHmmPool* pool, const void* element) {
  const uint32_t index = IndexIn(search, *pool, element);
  pool->used.in(search)[index / 32] &= ~(uint32_t{1} << index % 32);
  // Keeps the rule that Take relies on.
  pool->lowestFree = std::min(pool->lowestFree, index);
}

// Clears the marks only; the old contents stay in the elements.
inline void ResetMem_HWR(KhwHmmSearch* search, KhwHmmPool* pool) {
  if (pool->capacity == 0) return;
  std::memset(pool->used.in(search), 0, PoolWords(*pool) * sizeof(uint32_t));
  pool->lowestFree = 0;
}
