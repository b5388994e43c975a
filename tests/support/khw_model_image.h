// The model of the recogniser of Korean strokes, from plain tables. A test spoils a field and sees the model refused; a
// trainer fills them all.
#pragma once

#include <cstdint>
#include <cstring>
#include <map>
#include <string>
#include <vector>

#include "tests/support/byte_writer.h"

struct KhwModelImage {
  static constexpr int kDimensions = 23, kLevels = 64;
  using Codewords = std::vector<uint8_t>;  // one for each dimension

  struct Hmm {
    std::string name;
    std::vector<int> componentCounts;       // of each state that sees ink
    std::vector<std::vector<float>> moves;  // from each state to each, the silent first and last one included
  };
  struct Word {
    uint32_t unit;
    std::string name;
    std::vector<std::string> phones;
  };
  struct Node {
    uint32_t flags;  // 2 an HMM, 4 a word
    uint32_t id;
    uint32_t hmm = 0;
    std::string word;
    std::vector<uint32_t> links;
  };

  std::vector<int16_t> outputs = std::vector<int16_t>(kDimensions * kLevels * kLevels);  // dimension, level, codeword
  std::vector<Codewords> components;
  std::vector<int32_t> weights;
  std::vector<Hmm> hmms;
  std::vector<Word> words;
  std::vector<uint32_t> entryLinks;
  std::vector<Node> nodes;  // between the entry and the exit
  std::vector<int32_t> centres;
  std::map<std::vector<uint16_t>, uint16_t> syllables;  // by their units

  static constexpr float kNoMove = -1e10f;
  static constexpr uint32_t kExit = 0xFFFF;  // any id that no node has

  KhwModelImage() {
    for (int d = 0; d < kDimensions; ++d) {
      for (int level = 0; level < kLevels; ++level) centres.push_back((level - kLevels / 2) * 1000);
    }
  }

  // States in a row, each of which keeps the pen for at least a point.
  static std::vector<std::vector<float>> row(int states) {
    const auto n = static_cast<size_t>(states + 2);
    std::vector<std::vector<float>> moves(n, std::vector<float>(n, kNoMove));
    moves[0][1] = 0;
    for (size_t s = 1; s + 1 < n; ++s) {
      moves[s][s] = 0;
      moves[s][s + 1] = -1;
    }
    return moves;
  }
  void addHmm(const std::string& name, int states, int componentsEach) {
    hmms.push_back({name, std::vector<int>(static_cast<size_t>(states), componentsEach), row(states)});
  }

  // The least that is a model: one letter that fits everything.
  KhwModelImage& withOneLetter() {
    components = {Codewords(kDimensions)};
    weights = {0};
    addHmm("a", 1, 1);
    words = {{1, "a", {"a"}}};
    entryLinks = {1};
    nodes = {{2, 1, 1, "", {2}}, {4, 2, 0, "a", {kExit}}};
    syllables = {{{1}, u'\uAC00'}};
    return *this;
  }

  std::vector<uint8_t> bytes() const {
    ByteWriter w;
    w.le32(static_cast<uint32_t>(components.size()));
    for (int16_t value : outputs) w.le16(static_cast<uint16_t>(value));
    for (const Codewords& codewords : components) w.add(codewords);
    w.align(4).le32(static_cast<uint32_t>(weights.size()));
    for (int32_t weight : weights) w.le32(static_cast<uint32_t>(weight));
    w.le32(static_cast<uint32_t>(hmms.size()));
    for (size_t i = 0; i < hmms.size(); ++i) w.le32(0);
    w.le32(static_cast<uint32_t>(hmms.size()));
    for (const Hmm& hmm : hmms) put(w, hmm);

    w.le32(static_cast<uint32_t>(words.size()));
    for (const Word& word : words) {
      name(w.le32(word.unit), word.name, 16).le32(static_cast<uint32_t>(word.phones.size()));
      for (const std::string& phone : word.phones) name(w, phone, 4);
    }

    w.le32(static_cast<uint32_t>(nodes.size() + 2)).zeros(12).zeros(24);
    for (const Node& node : nodes) {
      w.le32(node.flags).le32(node.id).le32(0);
      if (node.flags & 2) {
        w.le32(node.hmm);
      } else if (node.flags & 4) {
        name(w, node.word, 8);
      }
    }
    links(w, entryLinks);
    links(w, {});
    for (const Node& node : nodes) links(w, node.links);

    for (int32_t centre : centres) w.le32(static_cast<uint32_t>(centre));
    putSyllables(w);
    return w.take();
  }

 private:
  static ByteWriter& name(ByteWriter& w, const std::string& text, size_t size) {
    return w.text(text.substr(0, size)).zeros(size - std::min(size, text.size()));
  }
  static void links(ByteWriter& w, const std::vector<uint32_t>& targets) {
    w.le32(static_cast<uint32_t>(targets.size()));
    for (uint32_t id : targets) w.le32(id);
  }
  static void put(ByteWriter& w, const Hmm& hmm) {
    name(w, hmm.name, 4).le32(static_cast<uint32_t>(hmm.componentCounts.size() + 2));
    for (int count : hmm.componentCounts) w.le32(static_cast<uint32_t>(count));
    w.le32(static_cast<uint32_t>(hmm.moves.size()));
    for (const auto& from : hmm.moves) {
      for (float weight : from) {
        uint32_t bits;
        std::memcpy(&bits, &weight, 4);
        w.le32(bits);
      }
    }
  }
  // By length, then by first unit.
  void putSyllables(ByteWriter& w) const {
    size_t shortest = 16, longest = 1;
    for (const auto& [units, code] : syllables) {
      shortest = std::min(shortest, units.size());
      longest = std::max(longest, units.size());
    }
    ByteWriter lengths, firsts, counts, starts, rows;
    uint32_t groups = 0;
    for (size_t length = shortest; length <= longest; ++length) {
      const uint32_t firstGroup = groups;
      std::map<uint16_t, std::vector<const std::pair<const std::vector<uint16_t>, uint16_t>*>> byFirst;
      for (const auto& syllable : syllables) {
        if (syllable.first.size() == length) byFirst[syllable.first[0]].push_back(&syllable);
      }
      for (const auto& [first, group] : byFirst) {
        firsts.le16(first);
        counts.le16(static_cast<uint32_t>(group.size()));
        starts.le32(static_cast<uint32_t>(rows.size() / 2));
        for (const auto* syllable : group) {
          for (size_t i = 1; i < length; ++i) rows.le16(syllable->first[i]);
          rows.le16(syllable->second);
        }
        ++groups;
      }
      lengths.le16(firstGroup).le16(groups - firstGroup);
    }
    w.le32(0).le32(static_cast<uint32_t>(shortest)).le32(static_cast<uint32_t>(longest)).le32(groups).le32(0);
    for (const ByteWriter* table : {&lengths, &firsts, &counts, &starts, &rows}) w.add(table->bytes());
  }
};
