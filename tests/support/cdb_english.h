// The English words of a Chinese database, by first letter and length.
#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "tests/support/byte_writer.h"

// Gathers words by first letter and length and writes them as one table. bytes() puts the letters
// first, then the frequencies of one-letter words, the block sizes and the blocks, with these
// parts in the same order of letters. Capital and small first letters are kept apart.
class CdbEnglish {
 public:
  CdbEnglish& word(const std::string& text, uint8_t frequency) {
    std::map<size_t, Words>& lengths = letters_[text[0]];
    lengths[text.size()].push_back({text, frequency});
    return *this;
  }
  bool empty() const { return letters_.empty(); }

  std::vector<uint8_t> bytes() const {
    ByteWriter out;
    ByteWriter alone;
    ByteWriter sizes;
    ByteWriter blocks;
    out.be16(0).be16(0).u8(1).u8(static_cast<uint32_t>(letters_.size()));
    for (const auto& [letter, lengths] : letters_) {
      const std::vector<uint8_t> block = blockOf(lengths);
      out.u8(static_cast<uint8_t>(letter));
      // 0 if the letter isn't a word by itself.
      alone.u8(lengths.count(1) != 0 ? lengths.at(1)[0].frequency : 0);
      sizes.be32(static_cast<uint32_t>(block.size()));
      blocks.add(block);
    }
    return out.add(alone.bytes()).add(sizes.bytes()).add(blocks.bytes()).take();
  }

 private:
  struct Word {
    std::string text;
    uint8_t frequency;
  };
  using Words = std::vector<Word>;

  static std::string lower(std::string text) {
    // Sets the bit by which small letters differ from capitals: 'A', 0x41, becomes 0x61.
    for (char& c : text) c = static_cast<char>(c | 0x20);
    return text;
  }

  static std::vector<uint8_t> blockOf(const std::map<size_t, Words>& lengths) {
    uint64_t bits = 0;
    // Bit n - 1 stands for length n, so lengths 1 and 3 give 5; 64 is the longest that fits.
    for (const auto& [length, words] : lengths) bits |= uint64_t{1} << (length - 1);
    ByteWriter out;
    out.be32(static_cast<uint32_t>(bits >> 32)).be32(static_cast<uint32_t>(bits));
    for (const auto& [length, words] : lengths) {
      // Its frequency is already among those written before the blocks.
      if (length == 1) continue;
      Words sorted = words;
      std::sort(sorted.begin(), sorted.end(),
                [](const Word& a, const Word& b) { return lower(a.text) < lower(b.text); });
      out.be16(static_cast<uint32_t>(sorted.size()));
      // The first letter is left out because the block belongs to it: "cat" is stored as its
      // frequency and "at".
      for (const Word& word : sorted) out.u8(word.frequency).text(word.text.substr(1));
    }
    return out.take();
  }

  std::map<char, std::map<size_t, Words>> letters_;
};
