// A view on the bytes of an image, and the numbers that lie in it.
//
// Images come from files that anybody may have written. The view knows its size and never hands out
// what lies past the end: numbers read there are 0, parts are empty, records are null. So a damaged
// file gives a poorer answer, never a crash. The file numbers have no alignment: a struct of them is
// the format's table, laid over the bytes where they are.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <type_traits>

template <typename Value, size_t kSize, bool kBigEndian>
struct FileNumber {
  uint8_t raw[kSize];

  constexpr operator Value() const {
    uint32_t value = 0;
    for (size_t i = 0; i < kSize; ++i) {
      value |= uint32_t{raw[i]} << (8 * (kBigEndian ? kSize - 1 - i : i));
    }
    return static_cast<Value>(value);
  }
  constexpr FileNumber& operator=(Value value) {
    for (size_t i = 0; i < kSize; ++i) {
      raw[i] = static_cast<uint8_t>(uint32_t{value} >> (8 * (kBigEndian ? kSize - 1 - i : i)));
    }
    return *this;
  }
};

using Be16 = FileNumber<uint16_t, 2, true>;
using Be24 = FileNumber<uint32_t, 3, true>;
using Be32 = FileNumber<uint32_t, 4, true>;
using Le16 = FileNumber<uint16_t, 2, false>;
using Le24 = FileNumber<uint32_t, 3, false>;
using Le32 = FileNumber<uint32_t, 4, false>;
static_assert(sizeof(Be24) == 3 && alignof(Be32) == 1);

class Bytes {
 public:
  constexpr Bytes() = default;
  Bytes(const void* data, size_t size) : data_(static_cast<const uint8_t*>(data)), size_(data ? size : 0) {}

  constexpr const uint8_t* data() const { return data_; }
  constexpr size_t size() const { return size_; }
  constexpr bool empty() const { return size_ == 0; }
  constexpr explicit operator bool() const { return size_ != 0; }

  constexpr bool has(size_t at, size_t length) const { return at <= size_ && length <= size_ - at; }

  // The bytes from `at` on; empty when that is past the end.
  Bytes from(size_t at) const { return at <= size_ ? Bytes(data_ + at, size_ - at) : Bytes(); }
  // `length` bytes from `at` on; empty when they don't all lie inside.
  Bytes part(size_t at, size_t length) const { return has(at, length) ? Bytes(data_ + at, length) : Bytes(); }

  // A record laid over the bytes at `at`; null when it does not fit.
  template <typename Record>
  const Record* as(size_t at = 0) const {
    static_assert(std::is_trivially_copyable_v<Record> && alignof(Record) == 1, "lay file numbers over an image");
    return has(at, sizeof(Record)) ? reinterpret_cast<const Record*>(data_ + at) : nullptr;
  }
  // `count` records in a row; null when they don't all fit.
  template <typename Record>
  const Record* all(size_t at, size_t count) const {
    static_assert(std::is_trivially_copyable_v<Record> && alignof(Record) == 1, "lay file numbers over an image");
    return at <= size_ && count <= (size_ - at) / sizeof(Record) ? reinterpret_cast<const Record*>(data_ + at)
                                                                 : nullptr;
  }

  constexpr uint8_t u8(size_t at) const { return at < size_ ? data_[at] : 0; }
  uint16_t be16(size_t at) const { return number<Be16>(at); }
  uint32_t be24(size_t at) const { return number<Be24>(at); }
  uint32_t be32(size_t at) const { return number<Be32>(at); }
  uint16_t le16(size_t at) const { return number<Le16>(at); }
  uint32_t le24(size_t at) const { return number<Le24>(at); }
  uint32_t le32(size_t at) const { return number<Le32>(at); }

 private:
  // Each byte past the end counts as 0, so a number cut by the end keeps the bytes it has.
  template <typename Number>
  Number number(size_t at) const {
    Number value{};
    if (has(at, sizeof(Number))) {
      std::memcpy(value.raw, data_ + at, sizeof(Number));
    } else if (at < size_) {
      std::memcpy(value.raw, data_ + at, size_ - at);
    }
    return value;
  }

  const uint8_t* data_ = nullptr;
  size_t size_ = 0;
};
