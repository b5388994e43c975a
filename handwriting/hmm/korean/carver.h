// Hands out the area of a model piece by piece.
#pragma once

#include <algorithm>
#include <cstdint>
#include <memory>

#include "base/ref.h"

class KhwCarver {
 public:
  // References count from the start of the area, so the first piece has none.
  KhwCarver(void* area, uint32_t size) : area_(static_cast<uint8_t*>(area)), size_(size) {}

  // `count` cleared records in a row. Null when they don't fit, and then nothing fits any more.
  template <typename Record>
  Record* take(uint64_t count = 1) {
    static_assert(alignof(Record) <= 4);
    if (count > (size_ - used_) / sizeof(Record)) {
      size_ = used_;
      full_ = true;
      return nullptr;
    }
    auto* records = reinterpret_cast<Record*>(area_ + used_);
    const auto bytes = static_cast<uint32_t>(count * sizeof(Record));
    std::uninitialized_value_construct_n(records, count);
    used_ = std::min(size_, (used_ + bytes + 3) & ~3u);
    return records;
  }
  // What is left, to be used and forgotten.
  template <typename Record>
  Record* scratch(uint64_t count) {
    const uint32_t used = used_;
    Record* records = take<Record>(count);
    used_ = used;
    return records;
  }
  template <typename Record>
  Ref<Record> ref(const Record* record) const {
    return Ref<Record>::to(area_, record);
  }

  bool full() const { return full_; }

 private:
  uint8_t* area_;
  uint32_t size_;
  uint32_t used_ = 0;
  bool full_ = false;
};
