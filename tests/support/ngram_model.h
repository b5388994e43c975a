// Builds the module of a language database that knows which words follow which.
#pragma once

#include <algorithm>
#include <string>
#include <utility>
#include <vector>

#include "engine/alpha/database/language_model.h"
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

// A model of sequences; orders[o] holds the contexts of o + 1 words.
inline std::vector<uint8_t> NgramModel(uint32_t at, std::vector<std::vector<Context>> orders) {
  constexpr uint32_t kHead = 60, kBlock = 21 + 874, kLast = 31;
  ByteWriter out, arrays;
  out.u8(1).u8(0).zeros(8).u8(8).u8(8).u8(static_cast<uint32_t>(orders.size() + 1)).be16(3).zeros(3).u8(0).u8(0).u8(0);
  out.u8(3).u8(0).u8(0).zeros(32);
  const uint32_t arraysAt = at + kHead + kBlock * static_cast<uint32_t>(orders.size()) + kLast;
  for (auto& contexts : orders) {
    const auto key = [](const Context& c) { return std::make_pair(HashOf(c.words) & 255, HashOf(c.words) >> 8); };
    std::sort(contexts.begin(), contexts.end(), [&](const Context& a, const Context& b) { return key(a) < key(b); });
    for (int i = 0; i < 2; ++i) out.u8(0).be16(255).be16(0).u8(0).be16(32).be16(0);
    uint32_t successors = 0;
    for (const Context& c : contexts) successors += static_cast<uint32_t>(c.successors.size());
    out.u8(1).be24(arraysAt + static_cast<uint32_t>(arrays.size())).be24(static_cast<uint32_t>(contexts.size()));
    out.be24(successors).u8(0);
    for (uint32_t bucket = 0; bucket < 256; ++bucket) {
      out.be24(static_cast<uint32_t>(
          std::count_if(contexts.begin(), contexts.end(), [&](const Context& c) { return key(c).first < bucket; })));
    }
    out.zeros(2 * 16 * 3);
    for (const Context& c : contexts) arrays.be24(key(c).second);
    for (const Context& c : contexts) arrays.u8(c.backoff);
    uint32_t start = 0;
    for (const Context& c : contexts) {
      arrays.be16(start);
      start += static_cast<uint32_t>(c.successors.size());
    }
    for (const Context& c : contexts)
      for (const Successor& s : c.successors) arrays.be16(s.word);
    for (const Context& c : contexts)
      for (const Successor& s : c.successors) arrays.u8(s.value);
  }
  return out.zeros(4).u8(2).zeros(kLast - 5).add(arrays.take()).take();
}
