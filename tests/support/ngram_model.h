// Builds the module of a language database that knows which words follow which.
#pragma once

#include <algorithm>
#include <cmath>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/alpha/database/language_model.h"
#include "engine/alpha/database/layout.h"
#include "tests/support/byte_writer.h"

// Values are bytes: 255 stands for certainty, and 32 steps are a factor of e.
struct Successor {
  uint32_t word;
  uint8_t value;
};
struct Context {
  std::vector<std::u16string> words;  // the newest first
  uint8_t backoff;
  std::vector<Successor> successors;  // by word
};

inline uint32_t HashOf(const std::vector<std::u16string>& words) {
  uint32_t hash = kLmHashStart;
  for (const std::u16string& word : words) {
    hash = LmContextHash(hash, reinterpret_cast<const uint16_t*>(word.data()), static_cast<uint32_t>(word.size()));
  }
  return hash;
}

// Classes of words that are about as frequent. The class before says nothing here: a word is as likely as by itself,
// the n-th one 1 / n of the first.
struct FrequencyClasses {
  static constexpr uint32_t kCount = 256;  // the most that a byte numbers
  static constexpr uint32_t kScale = 20;   // steps of a value to a factor of e

  std::vector<uint8_t> values;
  std::vector<uint8_t> ofWords;

  explicit FrequencyClasses(uint32_t words) {
    for (uint32_t i = 0; i < words; ++i) {
      const uint8_t value = static_cast<uint8_t>(std::max(0.0, 255.5 - kScale * std::log(i + 1.0)));
      if (values.empty() || values.back() != value) values.push_back(value);
      ofWords.push_back(static_cast<uint8_t>(values.size() - 1));
    }
  }
  // For each class before, what each class behind it is worth.
  std::vector<uint8_t> pairs() const {
    ByteWriter out;
    for (size_t i = 0; i < values.size(); ++i) out.add(values).zeros(kCount - values.size());
    return out.take();
  }
};

// Those of a context begin where 16 bits say, on the first page or one of those that the table names.
constexpr size_t kMostSuccessors = (1 + std::extent_v<decltype(LdbNgramTable::firstOfPage)>) << 16;

// A model of sequences; orders[o] holds the contexts of o + 1 words. Behind other words, or in contexts that it doesn't
// know, the database's `words` go by their classes.
inline std::vector<uint8_t> NgramModel(uint32_t at, uint32_t words, std::vector<std::vector<Context>> orders) {
  constexpr uint32_t kHead = 60, kBlock = 21 + 874, kLast = 31;
  ByteWriter out, arrays;
  out.u8(1).u8(0).zeros(8).u8(8).u8(8).u8(static_cast<uint32_t>(orders.size() + 1)).be16(3).zeros(3).u8(0).u8(0).u8(0);
  out.u8(3).u8(0).u8(0).zeros(32);
  const uint32_t arraysAt = at + kHead + kBlock * static_cast<uint32_t>(orders.size()) + kLast;
  const FrequencyClasses classes(words);
  arrays.add(classes.ofWords).add(classes.pairs());
  for (auto& contexts : orders) {
    const auto key = [](const Context& c) { return std::make_pair(HashOf(c.words) & 255, HashOf(c.words) >> 8); };
    std::sort(contexts.begin(), contexts.end(), [&](const Context& a, const Context& b) { return key(a) < key(b); });
    for (int i = 0; i < 2; ++i) out.u8(0).be16(255).be16(0).u8(0).be16(32).be16(0);
    uint32_t successors = 0;
    std::vector<uint32_t> starts;
    for (const Context& c : contexts) {
      starts.push_back(successors);
      successors += static_cast<uint32_t>(c.successors.size());
    }
    out.u8(1).be24(arraysAt + static_cast<uint32_t>(arrays.size())).be24(static_cast<uint32_t>(contexts.size()));
    out.be24(successors).u8(0);
    for (uint32_t bucket = 0; bucket < 256; ++bucket) {
      out.be24(static_cast<uint32_t>(
          std::count_if(contexts.begin(), contexts.end(), [&](const Context& c) { return key(c).first < bucket; })));
    }
    for (uint32_t page = 1; page <= 16; ++page) {
      const auto first = std::lower_bound(starts.begin(), starts.end(), page << 16);
      out.be24(first == starts.end() ? 0 : static_cast<uint32_t>(first - starts.begin()));
    }
    out.zeros(16 * 3);
    for (const Context& c : contexts) arrays.be24(key(c).second);
    for (const Context& c : contexts) arrays.u8(c.backoff);
    for (const uint32_t start : starts) arrays.be16(start);
    for (const Context& c : contexts)
      for (const Successor& s : c.successors) arrays.be16(s.word);
    for (const Context& c : contexts)
      for (const Successor& s : c.successors) arrays.u8(s.value);
  }
  out.zeros(4).u8(2).u8(0).be24(arraysAt).be24(arraysAt + words).be24(0).be16(FrequencyClasses::kCount).zeros(4);
  out.u8(0).be16(255).be16(0).u8(0).be16(FrequencyClasses::kScale).be16(0);
  return out.add(arrays.take()).take();
}
