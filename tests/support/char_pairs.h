// Builds tables of character pairs, which tell how likely one follows another:
//
//   CharPairs(6000).pair(u'中', u'国', 300).bytes()     // all other pairs cost 6000
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "tests/support/byte_writer.h"

class CharPairs {
 public:
  explicit CharPairs(uint32_t defaultCost) : defaultCost_(defaultCost) {}

  CharPairs& pair(char16_t first, char16_t second, uint32_t cost) {
    pairs_[first][second] = cost;
    return *this;
  }

  std::vector<uint8_t> bytes() const {
    ByteWriter out, seconds;
    out.le16(0).le16(defaultCost_).le16(0).le16(static_cast<uint32_t>(pairs_.size())).zeros(8);
    for (const auto& [first, costs] : pairs_) {
      out.le16(first).le16(static_cast<uint32_t>(costs.size())).le32(static_cast<uint32_t>(seconds.size() / 4));
      for (const auto& [second, cost] : costs) seconds.le16(second).le16(cost);
    }
    return out.add(seconds.bytes()).take();
  }

 private:
  uint32_t defaultCost_;
  std::map<char16_t, std::map<char16_t, uint32_t>> pairs_;
};
