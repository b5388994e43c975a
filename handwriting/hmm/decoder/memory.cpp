/*
 * Hands out memory from malloc'd blocks in two ways. A heap cuts pieces of differing sizes off its
 * blocks by moving a pointer forward, and none goes back until the whole chain is cleared. A pool
 * hands out records of one size: first those that MemPoolFree put on its free list, then untouched
 * ones from its newest block. Clearing either one invalidates what it handed out before.
 */
#include "handwriting/hmm/decoder/memory.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace {

constexpr size_t kSmallestBlock = 8192;
constexpr size_t kAlignment = 8;
// Data starts right behind a block's header, so the header's size must be a multiple of 8 for that
// start to be aligned.
static_assert(sizeof(MemHeapBlock) % kAlignment == 0 && sizeof(MemPoolBlock) % kAlignment == 0);

}  // namespace

void* GetMem(size_t size) { return size ? std::malloc(size) : nullptr; }

void FreeMem(void* memory) { std::free(memory); }

MemHeap* CreateMemHeap(size_t blockSize) {
  MemHeap* heap = static_cast<MemHeap*>(GetMem(sizeof(MemHeap)));
  if (heap) *heap = {0, std::max(blockSize, kSmallestBlock), nullptr};
  return heap;
}

void* MemHeapAlloc(MemHeap* heap, size_t size) {
  // The upper bound keeps the rounding below and the header's size from overflowing; 13 bytes are
  // rounded up to 16.
  if (!heap || size == 0 || size > SIZE_MAX / 2) return nullptr;
  size = (size + kAlignment - 1) / kAlignment * kAlignment;
  MemHeapBlock* block = heap->newest;
  while (block && block->free < size) block = block->older;
  if (!block) {
    const size_t room = std::max(size, heap->blockSize);
    block = static_cast<MemHeapBlock*>(GetMem(sizeof(MemHeapBlock) + room));
    if (!block) return nullptr;
    uint8_t* first = reinterpret_cast<uint8_t*>(block + 1);
    *block = {first, first, room, heap->newest};
    heap->newest = block;
  }
  uint8_t* memory = block->next;
  block->next += size;
  block->free -= size;
  heap->used += size;
  return memory;
}

void* MemHeapZeros(MemHeap* heap, size_t count, size_t size) {
  if (count > SIZE_MAX / 2 / size) return nullptr;
  void* memory = MemHeapAlloc(heap, count * size);
  if (memory) std::memset(memory, 0, count * size);
  return memory;
}

void ClearMemHeap(MemHeap* heap) {
  if (!heap) return;
  while (MemHeapBlock* block = heap->newest) {
    heap->newest = block->older;
    FreeMem(block);
  }
  heap->used = 0;
}

void DestroyMemHeap(MemHeap* heap) {
  ClearMemHeap(heap);
  FreeMem(heap);
}

MemPool* CreateMemPool(size_t recordSize, size_t recordsPerBlock) {
  const size_t fitting = recordSize < 4 ? 2048 : kSmallestBlock / recordSize;
  MemPool* pool = static_cast<MemPool*>(GetMem(sizeof(MemPool)));
  if (pool) {
    *pool = {std::max(recordSize, sizeof(MemPoolRecord)), std::max(fitting, recordsPerBlock), nullptr, 0, nullptr};
  }
  return pool;
}

void* MemPoolAlloc(MemPool* pool) {
  if (!pool) return nullptr;
  if (MemPoolRecord* record = pool->free) {
    pool->free = record->next;
    return record;
  }
  if (pool->unused == 0) {
    if (pool->recordsPerBlock > SIZE_MAX / 2 / pool->recordSize) return nullptr;
    const size_t size = pool->recordSize * pool->recordsPerBlock;
    MemPoolBlock* block = static_cast<MemPoolBlock*>(GetMem(sizeof(MemPoolBlock) + size));
    if (!block) return nullptr;
    *block = {reinterpret_cast<uint8_t*>(block + 1), pool->newest};
    pool->newest = block;
    pool->unused = pool->recordsPerBlock;
  }
  // Counts up through the block: with 341 records, 341 unused give record 0 and 340 give record 1.
  return pool->newest->first + pool->recordSize * (pool->recordsPerBlock - pool->unused--);
}

void MemPoolFree(MemPool* pool, void* record) {
  if (!pool) return;
  // The link overwrites the record's first bytes, so its owner may not read it from here on.
  MemPoolRecord* freed = static_cast<MemPoolRecord*>(record);
  freed->next = pool->free;
  pool->free = freed;
}

void ClearMemPool(MemPool* pool) {
  if (!pool || !pool->newest) return;
  while (MemPoolBlock* block = pool->newest->older) {
    pool->newest->older = block->older;
    FreeMem(block);
  }
  pool->unused = pool->recordsPerBlock;
  // The list may run through blocks just freed; the kept block starts again from its first record.
  pool->free = nullptr;
}

void DestroyMemPool(MemPool* pool) {
  if (!pool) return;
  ClearMemPool(pool);
  FreeMem(pool->newest);
  FreeMem(pool);
}
