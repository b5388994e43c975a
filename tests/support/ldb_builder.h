// Builds alphabetic language databases: `Ldb().word("the").word("to").bytes()`, the most frequent word first.
//
// By default every run takes an escape entry, which a reader can follow by hand. `byteCodes()` gives frequent runs
// bytes of their own, as databases of real size do, and `skips(n)` lets a reader jump over n words at a time.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <numeric>
#include <string>
#include <utility>
#include <vector>

#include "base/hash.h"
#include "tests/support/byte_writer.h"

class Ldb {
 public:
  using Bytes = std::vector<uint8_t>;

  Ldb& word(const std::u16string& text) {
    words_.push_back(text);
    return *this;
  }
  Ldb& word(const std::string& ascii) { return word(std::u16string(ascii.begin(), ascii.end())); }
  Ldb& words(std::initializer_list<const char*> list) {
    for (const char* text : list) word(std::string(text));
    return *this;
  }
  Ldb& language(uint8_t number, uint8_t variant = 1) {
    language_ = {number, variant};
    return *this;
  }
  Ldb& byteCodes() {
    byteCodes_ = true;
    return *this;
  }
  Ldb& skips(uint32_t words) {
    skip_ = words;
    return *this;
  }
  // The positions in the order in which a search should look at them.
  Ldb& searchOrder(std::vector<uint8_t> order) {
    order_ = std::move(order);
    return *this;
  }
  // What follows the type and length of a module. The content may hold offsets in the image, so it is told where the
  // module begins.
  Ldb& module(uint8_t type, std::function<Bytes(uint32_t at)> content) {
    modules_.push_back({type, std::move(content)});
    return *this;
  }
  Ldb& module(uint8_t type, Bytes content) {
    return module(type, [content](uint32_t) { return content; });
  }

  // Makes stems of the words before this call. Endings are spelled backwards. A stem takes the endings that share a tag
  // with it, and tag 0 makes it a word by itself. Tags ascend, a byte each: the step from the one before in the upper
  // half, in the lower half a class that tells how common the word is. From 8 on a second byte counts eights.
  using Tags = std::vector<Bytes>;
  Ldb& endings(const std::vector<std::u16string>& list, const Tags& ofStems, const Tags& ofEndings) {
    for (const std::u16string& ending : list) extraSymbols_ += ending;
    module(7, [list, stems = *this](uint32_t at) {
      return ByteWriter().u8(1).zeros(5).add(stems.wordList(list, at + 10)).take();
    });
    ByteWriter classes;
    classes.u8(1).zeros(9).u8(4).u8(8).zeros(2).be16(8);
    for (const Tags* words : {&ofStems, &ofEndings}) {
      ByteWriter ends, tags;
      for (const Bytes& word : *words) ends.be24(static_cast<uint32_t>(tags.add(word).size()));
      classes.be24(static_cast<uint32_t>(words->size())).add(ends.take());
      classes.be24(static_cast<uint32_t>(tags.size())).add(tags.take());
    }
    return module(8, classes.take());
  }

  Bytes bytes() const {
    ByteWriter out;
    out.zeros(32).u8(3).u8(2).u8(0).u8(static_cast<uint32_t>(modules_.size() * 4)).zeros(15).be16(1);
    out.u8(1).u8(2).u8(3).u8(4).u8(language_.first).u8(language_.second).zeros(2).be16(0x754E).zeros(2);
    writeWordList(out, words_, true);
    for (const auto& [type, content] : modules_) {
      const Bytes inside = content(static_cast<uint32_t>(out.size()));
      out.u8(type).be24(static_cast<uint32_t>(inside.size() + 4)).add(inside);
    }
    return sealed(out.take());
  }

  // Puts the checksum right after somebody changed the bytes.
  static Bytes sealed(Bytes image) {
    const uint32_t sum = Hash(image.data() + 65, image.size() - 65, Hash(image.data(), 63));
    image[63] = static_cast<uint8_t>(sum >> 8);
    image[64] = static_cast<uint8_t>(sum);
    return image;
  }

  // A further word list that shares the symbol table of this database, for a module that begins at `at`.
  Bytes wordList(const std::vector<std::u16string>& words, uint32_t at) const {
    ByteWriter out;
    out.zeros(at);  // offsets count from the start of the image
    writeWordList(out, words, false);
    const Bytes all = out.take();
    return Bytes(all.begin() + at, all.end());
  }

 private:
  struct Run {
    uint8_t code;
    uint32_t length;
    bool operator<(const Run& other) const { return std::tie(code, length) < std::tie(other.code, other.length); }
  };
  enum : uint8_t { kTerminator = 0, kEnd = 1, kSkip = 2, kLongRun = 3, kEscape = 255 };

  std::u16string symbols() const {
    std::u16string all;
    for (const std::u16string& word : words_) all += word;
    all += extraSymbols_;
    std::sort(all.begin(), all.end());
    all.erase(std::unique(all.begin(), all.end()), all.end());
    return std::u16string{0, 0x16FD, 0x16FE, 0x16FF} + all;
  }

  // The runs of one position, cut where a skip ends.
  std::vector<Run> runs(const std::vector<std::u16string>& words, const std::u16string& table, size_t position) const {
    std::vector<Run> all;
    for (size_t i = 0; i < words.size(); ++i) {
      const bool inside = position < words[i].size();
      const uint8_t code = inside ? static_cast<uint8_t>(table.find(words[i][position], 4)) : uint8_t{kTerminator};
      const bool cut = skip_ != 0 && i % skip_ == 0;
      if (!all.empty() && !cut && all.back().code == code && all.back().length < 0xFFFF) {
        ++all.back().length;
      } else {
        all.push_back({code, 1});
      }
    }
    return all;
  }

  static void writeRun(ByteWriter& out, const Run& run, const std::map<Run, uint8_t>& codes) {
    if (const auto known = codes.find(run); known != codes.end()) {
      out.u8(known->second);
      return;
    }
    for (uint32_t first = run.length / 2; first > 0 && run.length < 256; --first) {
      const auto a = codes.find({run.code, first});
      const auto b = codes.find({run.code, run.length - first});
      if (a == codes.end() || b == codes.end()) continue;
      out.u8(a->second).u8(b->second);
      return;
    }
    out.u8(kEscape).u8(run.code).u8(run.length & 255);
    if (run.length > 255) out.u8(kEscape).u8(kLongRun).u8(run.length >> 8);
  }

  void writeStream(ByteWriter& out, const std::vector<Run>& runs, size_t wordCount,
                   const std::map<Run, uint8_t>& codes) const {
    size_t word = 0;
    size_t skipAt = 0;
    for (const Run& run : runs) {
      if (skip_ != 0 && word % skip_ == 0) {
        if (word > 0) out.setBe16(skipAt + 4, static_cast<uint32_t>(out.size() - skipAt));
        skipAt = out.size();
        out.u8(kEscape).u8(kSkip).be16(static_cast<uint32_t>(std::min<size_t>(skip_, wordCount - word))).be16(0);
      }
      writeRun(out, run, codes);
      word += run.length;
    }
    if (skip_ != 0) out.setBe16(skipAt + 4, static_cast<uint32_t>(out.size() - skipAt));
    out.u8(kEscape).u8(kEnd);
  }

  // The 255 runs that save most.
  static std::map<Run, uint8_t> chooseCodes(const std::vector<std::vector<Run>>& columns) {
    std::map<Run, uint32_t> uses;
    for (const auto& column : columns) {
      for (const Run& run : column) {
        if (run.length < 256) ++uses[run];
      }
    }
    std::vector<std::pair<uint32_t, Run>> ranked;
    for (const auto& [run, count] : uses) ranked.push_back({count, run});
    std::sort(ranked.begin(), ranked.end(), [](const auto& a, const auto& b) { return b < a; });
    std::map<Run, uint8_t> codes;
    for (size_t i = 0; i < std::min<size_t>(ranked.size(), 255); ++i) {
      codes[ranked[i].second] = static_cast<uint8_t>(i);
    }
    return codes;
  }

  void writeWordList(ByteWriter& out, const std::vector<std::u16string>& words, bool withSymbols) const {
    const std::u16string table = symbols();
    size_t positions = 1;
    for (const std::u16string& word : words) positions = std::max(positions, word.size());
    std::vector<std::vector<Run>> columns;
    for (size_t p = 0; p < positions; ++p) columns.push_back(runs(words, table, p));

    std::vector<uint8_t> order(positions);
    std::iota(order.begin(), order.end(), uint8_t{0});
    if (!order_.empty() && withSymbols) order = order_;
    out.u8(static_cast<uint32_t>(positions)).add(order).zeros(3 * positions);
    out.be16(withSymbols ? static_cast<uint32_t>(table.size()) : 0);
    if (withSymbols) out.be16s(table);

    std::map<Run, uint8_t> codes;
    if (byteCodes_) codes = chooseCodes(columns);
    const size_t tables = out.size();
    out.zeros(2 * 255);
    for (const auto& [run, code] : codes) out.setU8(tables + code, run.code).setU8(tables + 255 + code, run.length);

    const size_t offsets = out.size();
    out.zeros(3 * (positions + 1));
    for (size_t p = 0; p <= positions; ++p) {
      const uint32_t start = static_cast<uint32_t>(out.size());
      out.setU8(offsets + 3 * p, start >> 16).setBe16(offsets + 3 * p + 1, start);
      if (p < positions) writeStream(out, columns[p], words.size(), codes);
    }
  }

  std::vector<std::u16string> words_;
  std::u16string extraSymbols_;  // of the endings
  std::pair<uint8_t, uint8_t> language_{9, 1};
  std::vector<uint8_t> order_;
  std::vector<std::pair<uint8_t, std::function<Bytes(uint32_t)>>> modules_;
  bool byteCodes_ = false;
  uint32_t skip_ = 0;
};
