// Where the letters lie for the gesture search: the keys of the page in trace units, and the key of every symbol.
#pragma once

#include <cstdint>

#include "engine/core/buffer/input_symbols.h"
#include "engine/core/gestures/geometry.h"

constexpr uint32_t kMaxMapSymbols = 300;
constexpr int32_t kKeyAreaWidth = 240;  // trace units

// The way from the middle of one key to that of another.
struct VkKeyPair {
  uint8_t halfDistance;  // trace units
  int8_t x, y;           // its direction, as of a VkVector
};

struct VkKeyMap {
  // What it was made of. While that stays the same, so does the map.
  uint8_t made;
  uint32_t languages[2];
  uint32_t locale;
  uint32_t keyboard;
  uint16_t page;
  uint32_t keysHash;

  uint8_t valid;
  uint32_t keyCount;
  VkPoint centres[kMaxKeys];
  uint8_t vowels[kMaxKeys];             // whether a key shows one first
  VkKeyPair pairs[kMaxKeys][kMaxKeys];  // from, to
  float left, top;                      // of the key area, layout units
  float scale;
  float keyWidth, keyHeight;  // of a usual one, trace units

  uint32_t symbolCount;
  uint16_t symbols[kMaxMapSymbols];  // ascending
  uint8_t keyOf[kMaxMapSymbols];
};

// Makes the map for the current page when something changed. False when the page has no map: too many symbols, or a
// letter that two keys have with equal right.
bool SetUpKeyMap(VkKeyMap* map, const RN5WordSymbInfo* info, uint32_t primaryLanguage, uint32_t secondaryLanguage);

constexpr uint32_t kNoMapKey = 0xFF;
// The index among the map's keys.
uint32_t _VkKeyboard_KeyOfChar(const VkKeyMap& map, uint16_t symbol);

// A layout position in trace units. Far outside it stays at the edge of the numbers.
VkPoint ToTraceUnits(const VkKeyMap& map, float x, float y);
