// Finds the dictionary words that differ least from a word that isn't there. No Java method leads here.
#pragma once

#include <cstdint>

struct HcrDictStruct;

// What the matcher has in the handwriting block.
constexpr uint32_t kDtwRamSize = 1144;

// Up to five words, the closest first, each closed by 0xFFFF. They go into `buffer`, of `capacity` units, from `fill`
// on, which moves behind them; `starts` and `distances` tell where each begins and how far off it is. A tolerance in
// length of 0 goes by the word's own. Returns the number of words.
int32_t hcrDictDTW(const HcrDictStruct& dict, const uint16_t* word, int32_t length, int32_t tolerance, uint16_t* starts,
                   uint16_t* distances, uint16_t* buffer, uint16_t* fill, uint16_t capacity);
