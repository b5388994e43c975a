// Builds the n-gram model of a Chinese database. Smaller costs are likelier; a text of "." stands for the beginning of
// a sentence, one of "/" for its end.
//
//   CdbNgrams().pair(u"你好", u"世界", 3).triple(u".", u"你好", u"世界", 1)
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "tests/support/byte_writer.h"

// Collects words, costs and classes in ordered maps and lays them out as one image of up to four
// levels: the phrase tree, the classes of single characters, the pairs and the triples. Every call
// that names a word also puts it into `words_`, from which `bytes()` stores it. The phrase tree
// has to be built first, because it hands out the ids by which the pair and triple levels name
// their words. Offsets inside a level count from that level's start, those in the image's head
// from the image's start.
class CdbNgrams {
 public:
  using Word = std::u16string;

  CdbNgrams& pair(const Word& first, const Word& second, uint8_t cost) {
    words_.insert({first, second});
    pairs_[first][second] = cost;
    return *this;
  }
  CdbNgrams& triple(const Word& first, const Word& second, const Word& third, uint8_t cost) {
    words_.insert({first, second, third});
    triples_[{first, second}][third] = cost;
    return *this;
  }
  // What it costs to leave the level: after a word, or after two.
  CdbNgrams& backOff(const Word& word, uint8_t cost) {
    words_.insert(word);
    pairBackOffs_[word] = cost;
    return *this;
  }
  CdbNgrams& backOff(const Word& first, const Word& second, uint8_t cost) {
    words_.insert({first, second});
    tripleBackOffs_[{first, second}] = cost;
    return *this;
  }
  // The class of a word and what the word costs within it.
  CdbNgrams& wordClass(const Word& word, uint8_t number, uint8_t cost) {
    words_.insert(word);
    classes_[word] = {number, cost};
    return *this;
  }
  CdbNgrams& classPair(uint8_t first, uint8_t second, uint8_t cost) {
    classPairs_[{first, second}] = cost;
    return *this;
  }

  std::vector<uint8_t> bytes() const {
    ByteWriter out;
    out.u8(1).u8(0).u8(16).u8(8).u8(8).zeros(16);  // indexes of 16 bits, classes and costs of 8
    std::map<Word, uint32_t> ids;
    // The braces evaluate from left to right, so `phraseTree` has filled `ids` before the last two
    // levels look words up in it.
    const std::vector<uint8_t> sections[] = {phraseTree(&ids), classLevel(), pairLevel(ids), tripleLevel(ids)};
    // Back-offs without any pair or triple, or class pairs without any word's class, don't bring
    // in a level. The offset of an absent level stays 0.
    const bool present[] = {true, !classes_.empty(), !pairs_.empty(), !triples_.empty()};
    for (uint32_t i = 0; i < 4; ++i) {
      if (!present[i]) continue;
      // The four offsets stand at 5, 9, 13 and 17. The size is taken before the level is added, so
      // it is where the level begins.
      out.setBe32(5 + 4 * i, static_cast<uint32_t>(out.size())).add(sections[i]);
    }
    return out.take();
  }

 private:
  using Pair = std::pair<Word, Word>;
  struct ClassOf {
    uint8_t number = 0;
    uint8_t cost = 0;
  };

  // A word without a class gets number 0 and cost 0.
  ClassOf classOf(const Word& word) const {
    const auto found = classes_.find(word);
    return found == classes_.end() ? ClassOf{} : found->second;
  }

  // Numbers the words of two and more characters as they are stored, from 1 under each first character.
  std::vector<uint8_t> phraseTree(std::map<Word, uint32_t>* ids) const {
    std::map<char16_t, std::map<char16_t, std::map<size_t, std::vector<Word>>>> tree;
    for (const Word& word : words_) {
      // A single character stays out of the tree. Its id is the character above 16 zero bits:
      // u'你', 0x4F60, gives 0x4F600000. Words longer than six characters get no id, so `ids.at`
      // throws for a pair or triple that names one.
      if (word.size() == 1) {
        (*ids)[word] = uint32_t{word[0]} << 16;
      } else if (word.size() <= 6) {
        tree[word[0]][word[1]][word.size()].push_back(word);
      }
    }
    ByteWriter out;
    out.be16(static_cast<uint32_t>(tree.size()));
    for (const auto& [first, seconds] : tree) out.be16(first);
    const size_t offsets = out.size();
    // One offset more than there are first characters: the last one marks the end of the last
    // block.
    out.zeros(4 * (tree.size() + 1));
    size_t index = 0;
    for (const auto& [first, seconds] : tree) {
      out.setBe32(offsets + 4 * index++, static_cast<uint32_t>(out.size()));
      uint32_t number = 0;
      for (const auto& [second, lengths] : seconds) {
        uint32_t flags = lengths.count(2) != 0 ? 0x80 : 0;
        // Bit 7 stands for a word of two characters, bits 0 to 3 for lengths 3 to 6. Lengths 2 and
        // 4 together give 0x82.
        for (size_t n = 3; n <= 6; ++n) flags |= lengths.count(n) != 0 ? 1u << (n - 3) : 0;
        out.be16(second).u8(flags);
        const uint32_t firstId = uint32_t{first} << 16;
        // Numbers a word at the moment its values are written, so ids can't drift from the stored
        // order. Starting at 1 keeps them apart from the id of the first character alone.
        const auto writeValues = [&](const Word& word) {
          (*ids)[word] = firstId | ++number;
          out.u8(classOf(word).number).u8(classOf(word).cost);
        };
        // The two characters are the whole word, so there is at most one, and it needs neither a
        // count nor text.
        if (lengths.count(2) != 0) writeValues(lengths.at(2)[0]);
        // The counts of all longer lengths come before the first of their words.
        for (const auto& [n, words] : lengths) {
          if (n > 2) out.u8(static_cast<uint32_t>(words.size()));
        }
        for (const auto& [n, words] : lengths) {
          for (const Word& word : words) {
            if (n == 2) break;
            out.be16s(word.substr(2));
            writeValues(word);
          }
        }
      }
    }
    out.setBe32(offsets + 4 * index, static_cast<uint32_t>(out.size()));
    return out.take();
  }

  std::vector<uint8_t> classLevel() const {
    std::map<char16_t, ClassOf> chars;
    // Longer words carry their class in the phrase tree.
    for (const Word& word : words_) {
      if (word.size() == 1) chars[word[0]] = classOf(word);
    }
    ByteWriter out;
    out.u8(0).be16(static_cast<uint32_t>(chars.size())).zeros(16);
    const auto begin = [&](uint32_t field) { out.setBe32(field, static_cast<uint32_t>(out.size())); };
    begin(3);
    for (const auto& [c, value] : chars) out.be16(c);
    begin(7);
    for (const auto& [c, value] : chars) out.u8(value.number);
    begin(11);
    for (const auto& [c, value] : chars) out.u8(value.cost);
    begin(15);
    // A full table of 256 by 256: the first class is the upper byte of the index, so the pair 2, 3
    // stands at 0x203. Pairs that weren't given cost 255.
    for (uint32_t i = 0; i < 65536; ++i) {
      const auto found = classPairs_.find({static_cast<uint8_t>(i >> 8), static_cast<uint8_t>(i)});
      out.u8(found == classPairs_.end() ? 255 : found->second);
    }
    return out.take();
  }

  using Costs = std::map<uint32_t, uint8_t>;
  struct Successors {
    Costs costs;
    uint8_t backOff = 0;
  };

  // Sorts by id, which can differ from the order of the texts: "ABCD" sorts before "ABD", but the
  // shorter word is numbered first.
  static Costs byId(const std::map<Word, uint8_t>& words, const std::map<Word, uint32_t>& ids) {
    Costs costs;
    for (const auto& [word, cost] : words) costs[ids.at(word)] = cost;
    return costs;
  }

  // Sets the offset and the count of the keys, then writes the keys and one index more than there
  // are keys. Values of sizes 2 and 3 give 0, 2, 5: what belongs to a key runs from its index up
  // to the next one.
  template <typename Key, typename Value, typename Size>
  static void writeKeysAndRanges(ByteWriter& out, uint32_t field, const std::map<Key, Value>& list, Size size) {
    out.setBe32(field, static_cast<uint32_t>(out.size())).setBe32(field + 4, static_cast<uint32_t>(list.size()));
    for (const auto& [key, value] : list) out.be32(key);
    uint32_t index = 0;
    for (const auto& [key, value] : list) {
      out.be16(index);
      index += static_cast<uint32_t>(size(value));
    }
    out.be16(index);
  }

  // All ids come first, then all costs in the same order, so one index finds both. The lists must
  // come in the order in which the caller counted its ranges.
  static void writeSuccessors(ByteWriter& out, uint32_t field, const std::vector<Successors>& lists) {
    const size_t at = out.size();
    uint32_t count = 0;
    for (const Successors& list : lists) {
      for (const auto& [id, cost] : list.costs) out.be32(id), ++count;
    }
    for (const Successors& list : lists) {
      for (const auto& [id, cost] : list.costs) out.u8(cost);
    }
    out.setBe32(field, static_cast<uint32_t>(at)).setBe32(field + 4, count);
  }

  std::vector<uint8_t> pairLevel(const std::map<Word, uint32_t>& ids) const {
    std::map<uint32_t, Successors> list;
    for (const auto& [first, seconds] : pairs_) list[ids.at(first)].costs = byId(seconds, ids);
    // A word with only a back-off gets an empty range of successors, and one with only pairs a
    // back-off of 0.
    for (const auto& [word, cost] : pairBackOffs_) list[ids.at(word)].backOff = cost;
    ByteWriter out;
    out.zeros(17);
    writeKeysAndRanges(out, 1, list, [](const Successors& s) { return s.costs.size(); });
    std::vector<Successors> all;
    for (const auto& [id, successors] : list) out.u8(successors.backOff), all.push_back(successors);
    writeSuccessors(out, 9, all);
    return out.take();
  }

  std::vector<uint8_t> tripleLevel(const std::map<Word, uint32_t>& ids) const {
    std::map<uint32_t, std::map<uint32_t, Successors>> list;
    for (const auto& [key, thirds] : triples_) list[ids.at(key.first)][ids.at(key.second)].costs = byId(thirds, ids);
    for (const auto& [key, cost] : tripleBackOffs_) list[ids.at(key.first)][ids.at(key.second)].backOff = cost;
    ByteWriter out;
    // After one byte come three offsets, each with a count: first words at 1, second words at 9,
    // third words at 17.
    out.zeros(25);
    writeKeysAndRanges(out, 1, list, [](const std::map<uint32_t, Successors>& s) { return s.size(); });
    // The second words of all first ones are one list.
    std::vector<Successors> all;
    const size_t seconds = out.size();
    for (const auto& [first, inner] : list) {
      for (const auto& [second, successors] : inner) out.be32(second), all.push_back(successors);
    }
    out.setBe32(9, static_cast<uint32_t>(seconds)).setBe32(13, static_cast<uint32_t>(all.size()));
    // The index runs on across the first words, because the third words are one list too.
    uint32_t index = 0;
    for (const Successors& successors : all) {
      out.be16(index);
      index += static_cast<uint32_t>(successors.costs.size());
    }
    out.be16(index);
    for (const Successors& successors : all) out.u8(successors.backOff);
    writeSuccessors(out, 17, all);
    return out.take();
  }

  std::set<Word> words_;
  std::map<Word, std::map<Word, uint8_t>> pairs_;
  std::map<Pair, std::map<Word, uint8_t>> triples_;
  std::map<Word, uint8_t> pairBackOffs_;
  std::map<Pair, uint8_t> tripleBackOffs_;
  std::map<Word, ClassOf> classes_;
  std::map<std::pair<uint8_t, uint8_t>, uint8_t> classPairs_;
};
