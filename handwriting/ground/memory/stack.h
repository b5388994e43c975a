// Scratch memory of the recognisers: one area of the caller's block, taken and given back in reverse order.
//
// The stack record opens the engine state, which opens the block, so its offsets count from the block's start.
#pragma once

#include <cstdint>

struct HwrMemStack {
  uint32_t base;  // where the area begins
  uint32_t top;   // its first free byte
  uint32_t size;
  int32_t free;
};
static_assert(sizeof(HwrMemStack) == 16);

// Null when the stack is null or has fewer free bytes.
void* hwr_AllocMemStack(HwrMemStack* stack, uint32_t size);
// Gives back the block that ends at `end`; -1, and nothing changes, unless that is the stack's top.
// With size 0 it only tells whether the top is there.
int32_t hwr_FreeMemStack(HwrMemStack* stack, const void* end, uint32_t size);

// The free space, for routines that share it out themselves.
inline uint8_t* hwr_MemStackTop(HwrMemStack* stack) { return reinterpret_cast<uint8_t*>(stack) + stack->top; }

// A block of scratch memory that is given back on every way out.
class HwrScratch {
 public:
  HwrScratch(HwrMemStack* stack, uint32_t size)
      : stack_(stack), size_(size), data_(static_cast<uint8_t*>(hwr_AllocMemStack(stack, size))) {}
  ~HwrScratch() {
    if (data_) hwr_FreeMemStack(stack_, data_ + size_, size_);
  }
  HwrScratch(const HwrScratch&) = delete;
  HwrScratch& operator=(const HwrScratch&) = delete;

  explicit operator bool() const { return data_ != nullptr; }
  uint8_t* data() const { return data_; }
  template <typename Record>
  Record* as() const {
    return reinterpret_cast<Record*>(data_);
  }

 private:
  HwrMemStack* stack_;
  uint32_t size_;
  uint8_t* data_;
};
