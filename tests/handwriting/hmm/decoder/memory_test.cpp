// Heaps and pools of the decoder.
#include "handwriting/hmm/decoder/memory.h"

#include <gtest/gtest.h>

#include <cstring>

namespace {

TEST(DecoderMemory, AHeapFillsItsBlocksBeforeItTakesMore) {
  MemHeap* heap = CreateMemHeap(100);
  EXPECT_EQ(MemHeapAlloc(heap, 0), nullptr);
  const uint8_t* first = static_cast<uint8_t*>(MemHeapAlloc(heap, 5));
  void* large = MemHeapAlloc(heap, 20000);  // a block of its own, full at once
  ASSERT_NE(large, nullptr);
  std::memset(large, 1, 20000);
  // Five bytes round up to eight, and the older block is used again: 8 + 20000 + 8 make 20016.
  EXPECT_EQ(MemHeapAlloc(heap, 8), first + 8);
  EXPECT_EQ(heap->used, 20016u);
  ClearMemHeap(heap);
  EXPECT_EQ(heap->used, 0u);
  // Rounding this size up would overflow to a small one, so it has to be refused.
  EXPECT_EQ(MemHeapAlloc(heap, SIZE_MAX), nullptr);
  DestroyMemHeap(heap);
}

TEST(DecoderMemory, PoolsHandOutEachRecordOnce) {
  struct {
    // Two bytes grow to the size of a pointer; 10 and 100 records grow to 2048 and 204 a block,
    // while 10000 stays as asked.
    size_t size, count, recordSize, perBlock;
  } const cases[] = {{2, 10, sizeof(void*), 2048}, {40, 10000, 40, 10000}, {40, 100, 40, 204}};
  for (const auto& c : cases) {
    MemPool* pool = CreateMemPool(c.size, c.count);
    EXPECT_EQ(pool->recordSize, c.recordSize);
    EXPECT_EQ(pool->recordsPerBlock, c.perBlock);
    uint8_t* last = nullptr;
    // One round more than a block holds: its record comes from a second block, so its address
    // isn't compared.
    for (size_t i = 0; i <= c.perBlock; ++i) {
      uint8_t* record = static_cast<uint8_t*>(MemPoolAlloc(pool));
      std::memset(record, 0xFF, c.recordSize);
      if (i > 0 && i < c.perBlock) {
        EXPECT_EQ(record, last + c.recordSize);
      }
      last = record;
    }
    MemPoolFree(pool, last);
    EXPECT_EQ(MemPoolAlloc(pool), last);
    // Clearing keeps one block and starts again at its first record.
    ClearMemPool(pool);
    ASSERT_NE(pool->newest, nullptr);
    EXPECT_EQ(pool->newest->older, nullptr);
    EXPECT_EQ(MemPoolAlloc(pool), pool->newest->first);
    DestroyMemPool(pool);
  }
}

}  // namespace
