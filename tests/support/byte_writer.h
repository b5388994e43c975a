// Builds images for tests, byte by byte or number by number. Every format's builder stands on it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <vector>

// Collects the bytes of an image in order, with numbers in either byte order, and lets earlier
// places be overwritten once their values are known. Appending a number first makes room and then
// uses the same routine as overwriting, so both share one byte layout. Calls return the writer and
// can be chained.
class ByteWriter {
 public:
  ByteWriter& u8(uint32_t value) { return put(value, 1, true); }
  ByteWriter& be16(uint32_t value) { return put(value, 2, true); }
  ByteWriter& be24(uint32_t value) { return put(value, 3, true); }
  ByteWriter& be32(uint32_t value) { return put(value, 4, true); }
  ByteWriter& le16(uint32_t value) { return put(value, 2, false); }
  ByteWriter& le24(uint32_t value) { return put(value, 3, false); }
  ByteWriter& le32(uint32_t value) { return put(value, 4, false); }
  ByteWriter& zeros(size_t count) { return fill(0, count); }
  ByteWriter& fill(uint8_t value, size_t count) {
    bytes_.insert(bytes_.end(), count, value);
    return *this;
  }
  ByteWriter& add(const std::vector<uint8_t>& more) {
    bytes_.insert(bytes_.end(), more.begin(), more.end());
    return *this;
  }
  // Adds the characters alone: neither a length nor a closing zero is written.
  ByteWriter& text(const std::string& ascii) {
    bytes_.insert(bytes_.end(), ascii.begin(), ascii.end());
    return *this;
  }
  ByteWriter& be16s(const std::u16string& units) {
    for (char16_t unit : units) be16(unit);
    return *this;
  }
  // Fills up with zeros to the next multiple.
  ByteWriter& align(size_t multiple) {
    while (bytes_.size() % multiple) u8(0);
    return *this;
  }

  // Numbers that are known only later: offsets, lengths, checksums.
  ByteWriter& setU8(size_t at, uint32_t value) { return set(at, value, 1, true); }
  // The place must have been written before, for example with zeros, as overwriting does not make
  // the image longer.
  ByteWriter& setBe16(size_t at, uint32_t value) { return set(at, value, 2, true); }
  ByteWriter& setBe32(size_t at, uint32_t value) { return set(at, value, 4, true); }
  ByteWriter& setLe16(size_t at, uint32_t value) { return set(at, value, 2, false); }
  ByteWriter& setLe32(size_t at, uint32_t value) { return set(at, value, 4, false); }

  size_t size() const { return bytes_.size(); }
  const std::vector<uint8_t>& bytes() const { return bytes_; }
  // Moves the bytes out, so it should be the last call on a writer.
  std::vector<uint8_t> take() { return std::move(bytes_); }

 private:
  ByteWriter& put(uint32_t value, size_t size, bool bigEndian) {
    bytes_.resize(bytes_.size() + size);
    return set(bytes_.size() - size, value, size, bigEndian);
  }
  ByteWriter& set(size_t at, uint32_t value, size_t size, bool bigEndian) {
    for (size_t i = 0; i < size; ++i) {
      // For 0x010203 in three bytes the shifts are 16, 8, 0 with the high byte first, giving 01 02
      // 03, and 0, 8, 16 otherwise, giving 03 02 01. Higher bits are dropped, and at() throws
      // beyond the end.
      bytes_.at(at + i) = static_cast<uint8_t>(value >> (8 * (bigEndian ? size - 1 - i : i)));
    }
    return *this;
  }

  std::vector<uint8_t> bytes_;
};
