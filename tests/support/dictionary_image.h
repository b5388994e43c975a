// Builds word dictionaries:
//
//   DictionaryImage dict;
//   dict.word(u"학교", 120, 40).word(u"가다", 300).pair(u"학교", u"가다", 15);
//   dict.wide(200);  // 16-bit letters, as they are; narrow() gives the European format. An empty first word of a pair
//   is
//                    // the start of a line.
#pragma once

#include <cstdint>
#include <iterator>
#include <map>
#include <string>
#include <vector>

#include "tests/support/byte_writer.h"

// Gathers words and scored word pairs, then lays them out as one block of bytes: a head, the word
// tables and the pair table. Words are kept sorted by length and then by letters, and a word's
// place in that order is its index, so adding a word can shift the indices of others. Pairs
// therefore keep their words as strings, and the indices are looked up only when narrow() or
// wide() builds the bytes. Both share putTables() and pairTable() and change nothing in the
// object, so it can grow and be built again.
class DictionaryImage {
 public:
  // An 8-bit dictionary stores the first value only.
  DictionaryImage& word(const std::u16string& letters, int cost, int backOff = 0) {
    // A word given again replaces its values and keeps its index.
    words_[{letters.size(), letters}] = {cost, backOff};
    return *this;
  }
  DictionaryImage& pair(const std::u16string& first, const std::u16string& second, int score) {
    pairs_.push_back({first, second, score});
    return *this;
  }
  // Divides the pairs by both indices, each part of 2^shift.
  DictionaryImage& buckets(uint32_t shift) {
    shift_ = shift;
    return *this;
  }

  // From 1 on; behind the last word are those for the start of a line and for absent words.
  uint32_t indexOf(const std::u16string& letters) const {
    // The word must have been added. With 가다 and 학교 as the only words, 가다 is 1 and 학교 is 2, so 3
    // is the start of a line and 4 an absent word.
    return static_cast<uint32_t>(std::distance(words_.begin(), words_.find({letters.size(), letters})) + 1);
  }
  uint32_t lineStartIndex() const { return static_cast<uint32_t>(words_.size() + 1); }
  uint32_t absentIndex() const { return lineStartIndex() + 1; }

  std::vector<uint8_t> narrow(uint32_t selector = 0) const {
    ByteWriter w;
    putTables(w.le32(selector), 20, false);
    return w.align(4).add(pairTable()).take();
  }
  std::vector<uint8_t> wide(uint32_t selector = 0) const {
    ByteWriter w;
    putTables(w.le32(selector), 96, true);
    // Costs, and after them the back-off values, follow in index order: those of index n stand at
    // place n - 1.
    for (const auto& [key, values] : words_) w.le16(static_cast<uint32_t>(values.cost));
    w.align(4);
    for (const auto& [key, values] : words_) w.le16(static_cast<uint32_t>(values.backOff));
    // These places lie in the zeros that putTables() left in the 96-byte head, so they can be
    // filled in only afterwards.
    w.setLe32(40, static_cast<uint32_t>(words_.size())).setLe32(64, lineStartIndex()).setLe32(68, absentIndex());
    for (size_t i = 0; i < 4; ++i) w.setU8(20 + i, static_cast<uint8_t>("V003"[i]));
    return w.align(4).add(pairTable()).take();
  }

 private:
  struct Values {
    int cost, backOff;
  };
  struct Pair {
    std::u16string first, second;
    int score;
  };

  // `w` holds the selector.
  void putTables(ByteWriter& w, size_t headSize, bool wide) const {
    const auto letter = [&](ByteWriter& out, uint32_t value) { wide ? out.le16(value) : out.u8(value); };
    // Without words the longest is below the shortest, so the loop over the lengths doesn't run
    // and the tables stay empty.
    const size_t shortest = words_.empty() ? 1 : words_.begin()->first.first;
    const size_t longest = words_.empty() ? 0 : words_.rbegin()->first.first;
    ByteWriter lengths, firsts, counts, starts, rows;
    uint32_t groups = 0;
    for (size_t length = shortest; length <= longest; ++length) {
      const uint32_t firstGroup = groups;
      char16_t first = 0;
      uint32_t count = 0;
      const auto close = [&] {
        if (count) counts.le16(count);
        count = 0;
      };
      for (const auto& [key, values] : words_) {
        if (key.first != length) continue;
        // Words of one length with the same first letter form a group, which stores that letter
        // once; the rows hold the rest of each word. Words of a single letter share one group and
        // keep their letter in the row. 가다 and 학교 give two groups, with the rows 다 and 교.
        if (count == 0 || (length > 1 && key.second[0] != first)) {
          close();
          first = key.second[0];
          letter(firsts, first);
          // Counted in letters when wide, and in bytes when narrow, where a cost byte ends each
          // word.
          starts.le32(static_cast<uint32_t>(rows.size() / (wide ? 2 : 1)));
          ++groups;
        }
        ++count;
        for (char16_t c : length > 1 ? key.second.substr(1) : key.second) letter(rows, c);
        if (!wide) rows.u8(static_cast<uint32_t>(values.cost));
      }
      close();
      // A length without words still gets an entry, with 0 groups, so that of any length is found
      // at length - shortest.
      lengths.le16(firstGroup).le16(groups - firstGroup);
    }
    w.le32(static_cast<uint32_t>(shortest)).le32(static_cast<uint32_t>(longest)).le32(groups);
    w.le32(static_cast<uint32_t>(rows.size() / (wide ? 2 : 1))).zeros(headSize - 20);
    for (ByteWriter* table : {&lengths, &firsts, &counts, &starts, &rows}) w.add(table->bytes()).align(4);
  }

  std::vector<uint8_t> pairTable() const {
    if (pairs_.empty()) return {};
    // bucket, first and second index within it
    std::map<uint32_t, std::map<uint32_t, std::map<uint32_t, int>>> buckets;
    // absentIndex() is the highest index, so a row must reach its bucket. With 4 as the highest
    // and a shift of 1, a row has (4 >> 1) + 1 = 3 buckets and the table 9.
    const uint32_t rowBuckets = shift_ ? (absentIndex() >> shift_) + 1 : 1, count = rowBuckets * rowBuckets;
    const uint32_t mask = shift_ ? (1u << shift_) - 1 : ~0u;
    int largest = 0;
    for (const Pair& p : pairs_) {
      const uint32_t first = p.first.empty() ? lineStartIndex() : indexOf(p.first), second = indexOf(p.second);
      // With those numbers, words 2 and 1 go to bucket 1 * 3 + 0 = 3, and are 0 and 1 within it.
      const uint32_t bucket = shift_ ? (first >> shift_) * rowBuckets + (second >> shift_) : 0;
      buckets[bucket][first & mask][second & mask] = p.score;
      largest = std::max(largest, p.score);
    }
    ByteWriter scoreStarts, historyStarts, histories, scores;
    // One turn more than there are buckets: the last writes only the closing starts, so bucket b
    // ends where b + 1 begins. An empty bucket has the same start as the next.
    for (uint32_t b = 0; b <= count; ++b) {
      const uint32_t base = static_cast<uint32_t>(scores.size() / 4);
      scoreStarts.le32(base);
      historyStarts.le32(static_cast<uint32_t>(histories.size() / 8));
      if (b == count) break;
      for (const auto& [first, seconds] : buckets[b]) {
        histories.le16(first).le16(static_cast<uint32_t>(seconds.size()));
        // Counted from the first score of this bucket, not of the whole table.
        histories.le32(static_cast<uint32_t>(scores.size() / 4) - base);
        for (const auto& [second, score] : seconds) scores.le16(second).le16(static_cast<uint32_t>(score));
      }
    }
    ByteWriter w;
    w.le32(0).le32(0).text("005").u8(0).le32(absentIndex()).le32(static_cast<uint32_t>(scores.size() / 4));
    w.le32(static_cast<uint32_t>(largest)).zeros(16).le32(shift_).le32(rowBuckets).le32(count).le32(0);
    w.le32(static_cast<uint32_t>(histories.size() / 8)).zeros(12);
    for (ByteWriter* table : {&scoreStarts, &historyStarts, &histories, &scores}) w.add(table->bytes());
    // The size stands first but is known only now.
    return w.setLe32(0, static_cast<uint32_t>(w.size())).take();
  }

  std::map<std::pair<size_t, std::u16string>, Values> words_;
  std::vector<Pair> pairs_;
  uint32_t shift_ = 0;
};
