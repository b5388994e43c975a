// A reference from one record of a memory block to another: its offset from the block's start.
//
// Blocks are sized by their engine and allocated by the caller. With offsets of 32 bits in place of
// pointers a block has the same size and layout on every phone. Offset 0 is the block's head, which
// nothing refers to, so 0 means "none".
#pragma once

#include <cstdint>

template <typename Record>
struct Ref {
  uint32_t offset = 0;

  explicit operator bool() const { return offset != 0; }

  Record* in(void* block) const {
    return offset ? reinterpret_cast<Record*>(static_cast<uint8_t*>(block) + offset) : nullptr;
  }
  const Record* in(const void* block) const {
    return offset ? reinterpret_cast<const Record*>(static_cast<const uint8_t*>(block) + offset) : nullptr;
  }

  static Ref to(const void* block, const Record* record) {
    return record ? Ref{static_cast<uint32_t>(reinterpret_cast<const uint8_t*>(record) -
                                              static_cast<const uint8_t*>(block))}
                  : Ref{};
  }
};
