// How well the way of a finger spells a word.
//
// The finger aims at key after key and moves on straight. So for a word the path is cut into as many pieces as it has
// ways from key to key: every cut should lie near its key, and every piece be straight and lead as the keys lie. Of all
// ways to cut, the cheapest is the word's cost. A thumb draws arcs, so pieces may also bow, the cheaper the more alike.
// Misses are taken as normally distributed, so a cost is a probability's logarithm; the list builder wants the
// cost that its power of -3.6 turns back into one.
//
// What a piece between two places costs is worked out once for a path, and so is how far each place lies from each key:
// a word is then matched by adding up.
#pragma once

#include <cstdint>

#include "engine/core/gestures/key_map.h"
#include "engine/core/gestures/path.h"

constexpr uint32_t kMaxPlaces = 128;  // where a path may be cut
constexpr uint32_t kMaxQueryKeys = 64;

// How far a piece leaves the straight line, above 0 to the left. The square is what that costs alone.
struct VkBow {
  float bowed;
  float swung;  // first there and then as far to the other side
};

struct VkMatcher {
  bool vowelsMayMiss;
  uint32_t placeCount;
  uint32_t stride;  // path points from place to place
  VkPoint places[kMaxPlaces];
  float pieces[kMaxPlaces][kMaxPlaces];  // cost of the way to a place from an earlier one
  VkBow bows[kMaxPlaces * (kMaxPlaces - 1) / 2];
  float misses[kMaxKeys][kMaxPlaces];  // cost of a key when it is meant at a place
  float singles[kMaxPlaces];           // of a single letter where a double one was drawn
};

// For a path of two points at least. `vowelsMayMiss`: the finger may have left out one of two neighbours.
void PrepareMatcher(VkMatcher* matcher, const VkKeyMap& map, const VkPathState& path, bool vowelsMayMiss);

// Everything that a search works with, kept between searches for the map's sake.
struct VkTraceSearch {
  VkKeyMap map;
  VkPathState path;
  VkMatcher matcher;
};

// The keys of a word. A letter written twice is one visit.
struct VkWordQuery {
  uint32_t count;
  uint8_t keys[kMaxQueryKeys];
  uint8_t repeats[kMaxQueryKeys];
  uint8_t characters[kMaxQueryKeys];  // where the key's first character stands in the word
};

// `lettersOnly` leaves out what the finger may pass over, like an apostrophe; the first character always counts. False
// when a character is on no key.
bool _VkWordQuery_Build(const VkKeyMap& map, const uint16_t* symbols, uint32_t length, bool lettersOnly,
                        VkWordQuery* query);
// 0 when the path can't spell the word. `cuts` gets the place where each key is meant; one that was left out has that
// of the key before it.
float _VkCSearchDB_MatchWord(const VkMatcher& matcher, const VkKeyMap& map, const VkWordQuery& query, uint8_t* cuts);
