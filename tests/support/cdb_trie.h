// Builds the phrase tries of Chinese databases: every spelling that a phrase or a character has, with its frequency.
//
// A node is followed by its first child; its link says how far the next sibling is. The end of a spelling that nothing
// else shares becomes one string node.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <vector>

#include "tests/support/byte_writer.h"

struct CdbTrieEntry {
  std::vector<uint8_t> codes;  // as the trie stores them
  uint32_t frequency;          // 0 to 4095
  // The code that starts the last syllable, and how many codes its initial has: typed so far, the phrase is already
  // meant.
  uint32_t lastStart;
  uint32_t initialCodes;

  bool marked(uint32_t at) const { return at >= lastStart && at < lastStart + initialCodes; }
};

class CdbTrie {
 public:
  CdbTrie(std::vector<CdbTrieEntry> entries, uint8_t encoding) : entries_(std::move(entries)), encoding_(encoding) {
    std::sort(entries_.begin(), entries_.end(), [](const CdbTrieEntry& a, const CdbTrieEntry& b) {
      return a.codes != b.codes ? a.codes < b.codes : a.frequency > b.frequency;
    });
    entries_.erase(std::unique(entries_.begin(), entries_.end(),
                               [](const CdbTrieEntry& a, const CdbTrieEntry& b) { return a.codes == b.codes; }),
                   entries_.end());
  }

  std::vector<uint8_t> bytes() {
    nodes_.zeros(4);
    write(0, entries_.size(), 0);
    size_t longest = 0;
    for (const CdbTrieEntry& entry : entries_) longest = std::max(longest, entry.codes.size());
    ByteWriter out;
    out.be16(4).u8(encoding_).u8(static_cast<uint32_t>(longest)).be32(0);
    out.be32(static_cast<uint32_t>(nodes_.size())).be32(static_cast<uint32_t>(strings_.size())).be32(0);
    out.add(nodes_.bytes()).add(strings_);
    out.be32(static_cast<uint32_t>(skips_.size()));
    for (uint32_t skip : skips_) out.be32(skip);
    out.be32(static_cast<uint32_t>(stringOffsets_.size()));
    for (uint32_t offset : stringOffsets_) out.be32(offset);
    return out.take();
  }

 private:
  static constexpr uint32_t kMaxString = 17;
  static constexpr size_t kMaxIndex = 0x3FFF;

  // The spellings [from, to) agree in their first `depth` codes.
  void write(size_t from, size_t to, uint32_t depth) {
    if (from < to && entries_[from].codes.size() == depth) ++from;  // the phrase that ends at the parent
    while (from < to) {
      const uint8_t code = entries_[from].codes[depth];
      size_t next = from;
      while (next < to && entries_[next].codes[depth] == code) ++next;
      const bool last = next == to;
      if (!writeString(from, next, depth, last)) writeSymbol(from, next, depth, last);
      from = next;
    }
  }

  bool writeString(size_t from, size_t to, uint32_t depth, bool last) {
    const CdbTrieEntry& entry = entries_[from];
    const uint32_t length = static_cast<uint32_t>(entry.codes.size()) - depth;
    if (to - from != 1 || length < 2 || length > kMaxString) return false;
    for (uint32_t i = depth; i < entry.codes.size(); ++i) {
      if (entry.marked(i)) return false;
    }
    const uint32_t index = stringIndex({entry.codes.begin() + depth, entry.codes.end()});
    nodes_.u8(0x80 | (last ? 0 : 0x40) | index >> 8).u8(index & 255);
    nodes_.u8((length - 2) << 4 | entry.frequency >> 8).u8(entry.frequency & 255);
    return true;
  }

  void writeSymbol(size_t from, size_t to, uint32_t depth, bool last) {
    const bool whole = entries_[from].codes.size() == depth + 1;
    const bool leaf = whole && to - from == 1;
    bool end = whole;
    uint32_t best = 0;
    for (size_t i = from; i < to; ++i) {
      end |= entries_[i].marked(depth);
      best = std::max(best, entries_[i].frequency);
    }
    const size_t at = nodes_.size();
    nodes_.u8(entries_[from].codes[depth]).u8(0).u8(0);
    if (whole) {
      nodes_.u8(0).be16(entries_[from].frequency);
    } else {
      nodes_.u8(best >> 4);
    }
    if (!leaf) write(from, to, depth + 1);
    const uint32_t link = last ? (leaf ? 0 : 3) : leaf ? 2 : skipIndex(static_cast<uint32_t>(nodes_.size() - at));
    nodes_.setU8(at + 1, (whole ? 0x80 : 0) | link >> 7).setU8(at + 2, (link & 127) << 1 | (end ? 1 : 0));
  }

  uint32_t skipIndex(uint32_t distance) {
    const auto [found, fresh] = skipIndexes_.try_emplace(distance, static_cast<uint32_t>(skips_.size()));
    if (fresh) skips_.push_back(distance);
    return checked(found->second);
  }

  uint32_t stringIndex(const std::vector<uint8_t>& codes) {
    const auto [found, fresh] = stringIndexes_.try_emplace(codes, static_cast<uint32_t>(stringOffsets_.size()));
    if (fresh) {
      stringOffsets_.push_back(static_cast<uint32_t>(strings_.size()));
      strings_.insert(strings_.end(), codes.begin(), codes.end());
    }
    return checked(found->second);
  }

  static uint32_t checked(uint32_t index) {
    if (index > kMaxIndex) std::abort();  // more than the format can name
    return index;
  }

  std::vector<CdbTrieEntry> entries_;
  uint8_t encoding_;
  ByteWriter nodes_;
  std::vector<uint32_t> skips_{0, 4, 6, 0};  // the first four serve leaves and last siblings
  std::map<uint32_t, uint32_t> skipIndexes_;
  std::vector<uint8_t> strings_;
  std::vector<uint32_t> stringOffsets_;
  std::map<std::vector<uint8_t>, uint32_t> stringIndexes_;
};
