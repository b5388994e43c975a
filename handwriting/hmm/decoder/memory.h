// The decoder's memory: heaps that are freed as a whole, and pools of records of one size.
//
// The decoder can't know beforehand how much a line needs, so it alone takes memory from the C heap. Running out of
// it is an answer like any other: null.
#pragma once

#include <cstddef>
#include <cstdint>
#include <type_traits>

void* GetMem(size_t size);  // null for 0 bytes, too
void FreeMem(void* memory);

struct MemHeapBlock {
  uint8_t* first;
  uint8_t* next;  // the next free byte
  size_t free;
  MemHeapBlock* older;
};

struct MemHeap {
  size_t used;
  size_t blockSize;
  MemHeapBlock* newest;
};

MemHeap* CreateMemHeap(size_t blockSize);
void* MemHeapAlloc(MemHeap* heap, size_t size);  // at addresses that suit every record
void ClearMemHeap(MemHeap* heap);
void DestroyMemHeap(MemHeap* heap);

// `count` records full of zeros; null when there is no memory for them.
void* MemHeapZeros(MemHeap* heap, size_t count, size_t size);
template <typename Record>
Record* MemHeapRecords(MemHeap* heap, size_t count = 1) {
  static_assert(std::is_trivially_copyable_v<Record>);
  return static_cast<Record*>(MemHeapZeros(heap, count, sizeof(Record)));
}

struct MemPoolBlock {
  uint8_t* first;
  MemPoolBlock* older;
};

struct MemPoolRecord {  // as long as it is free
  MemPoolRecord* next;
};

struct MemPool {
  size_t recordSize;  // a free record must hold the address of the next
  size_t recordsPerBlock;
  MemPoolBlock* newest;
  size_t unused;        // records at the end of the newest block that were never handed out
  MemPoolRecord* free;  // handed out and given back
};

MemPool* CreateMemPool(size_t recordSize, size_t recordsPerBlock);
void* MemPoolAlloc(MemPool* pool);
void MemPoolFree(MemPool* pool, void* record);
void ClearMemPool(MemPool* pool);  // keeps a block: taking one anew costs more than a line does with it
void DestroyMemPool(MemPool* pool);
