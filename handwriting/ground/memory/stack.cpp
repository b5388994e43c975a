/*
 * Takes blocks from the top of one area and gives them back, moving `top` and `free` by the same
 * amount in opposite directions.
 */
#include "handwriting/ground/memory/stack.h"

void* hwr_AllocMemStack(HwrMemStack* stack, uint32_t size) {
  // Compared in 64 bits, so that a size above INT32_MAX can't turn negative and pass.
  if (!stack || int64_t{stack->free} < int64_t{size}) return nullptr;
  uint8_t* block = hwr_MemStackTop(stack);
  stack->top += size;
  stack->free -= static_cast<int32_t>(size);
  return block;
}

int32_t hwr_FreeMemStack(HwrMemStack* stack, const void* end, uint32_t size) {
  if (!stack || !end || hwr_MemStackTop(stack) != end) return -1;
  stack->top -= size;
  stack->free += static_cast<int32_t>(size);
  return 0;
}
