// The one hash of the library: names of keyboards, check values of exports, states of words.
//
// h = h * 0x1003F + unit, modulo 2^32. Its low 16 bits depend on the low bits alone, so taken modulo
// 65536 it is also the checksum of the language databases.
#pragma once

#include <cstddef>
#include <cstdint>

constexpr uint32_t HashUnit(uint32_t hash, uint32_t unit) { return hash * 0x1003Fu + unit; }

// Works on bytes and on UTF-16 units alike.
template <typename Unit>
constexpr uint32_t Hash(const Unit* units, size_t count, uint32_t start = 0) {
  uint32_t hash = start;
  for (size_t i = 0; i < count; ++i) hash = HashUnit(hash, static_cast<uint32_t>(units[i]));
  return hash;
}
