// Builds handwriting databases and dictionaries: a table of offsets, then the sections.
//
//   HwrImage(0).section(1, model).bytes()
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/bytes.h"
#include "handwriting/front/hwr_api.h"
#include "tests/support/byte_writer.h"

class HwrImage {
 public:
  explicit HwrImage(uint16_t language, uint32_t tableSize = 40) : tableSize_(tableSize) {
    sections_[0] = ByteWriter().le16(language).bytes();
  }
  HwrImage& section(int index, std::vector<uint8_t> bytes) {
    sections_[index] = std::move(bytes);
    return *this;
  }

  // Every section begins at a multiple of 4; what fills up the one before it belongs to that one.
  std::vector<uint8_t> bytes() const {
    ByteWriter out;
    out.zeros(tableSize_);
    for (uint32_t i = 0; 4 * i < tableSize_; ++i) {
      out.setLe32(4 * i, i == 0 ? tableSize_ : static_cast<uint32_t>(out.size()));
      if (auto found = sections_.find(static_cast<int>(i)); found != sections_.end()) {
        out.add(found->second);
        if (exact_ != static_cast<int>(i)) out.align(4);
      }
    }
    return out.take();
  }
  // Leaves a section as long as it is.
  HwrImage& exact(int index) {
    exact_ = index;
    return *this;
  }

 private:
  uint32_t tableSize_;
  int exact_ = -1;
  std::map<int, std::vector<uint8_t>> sections_;
};

// A block with a database bound to it. Both keep their images alive.
class HwrEngine {
 public:
  explicit HwrEngine(uint32_t size) : block_((size + 7) / 8, 0xA5A5A5A5A5A5A5A5) {}

  int16_t load(std::vector<uint8_t> database, std::vector<uint8_t> dictionary = {}, uint16_t olMode = 0) {
    database_ = std::move(database);
    dictionary_ = std::move(dictionary);
    const Bytes dictionaryBytes = dictionary_.empty() ? Bytes() : Bytes(dictionary_.data(), dictionary_.size());
    return HwrLoadDB({database_.data(), database_.size()}, dictionaryBytes, block(), olMode);
  }
  void* block() { return block_.data(); }

 private:
  std::vector<uint64_t> block_;  // starts full of rubbish, as memory does
  std::vector<uint8_t> database_, dictionary_;
};
