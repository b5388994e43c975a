#include "engine/core/gestures/matcher.h"

#include <algorithm>
#include <cmath>

#include "engine/core/symbols/class.h"

namespace {

// Measured in key widths.
constexpr float kMiss = 0.35f;   // how far fingers usually end up from the middle of a key
constexpr float kReach = 1.6f;   // nobody misses by more
constexpr float kSway = 0.1f;    // how far they sway from the straight line
constexpr float kDetour = 1.0f;  // cost of a key's width that a piece is longer than straight
constexpr float kVisit = 1.0f;   // each key met by the way explains some of the path by chance
constexpr float kImpossible = 1e9f;
constexpr float kHighest = 300;
constexpr float kListPower = 3.6f;

struct Place {
  float x, y;
};

// Evenly spread over the path, with both of its ends.
uint32_t ChoosePlaces(const VkPathState& path, float keyWidth, Place* places, float* spacing) {
  const uint32_t last = path.count - 1;
  const uint32_t stride = (last - 1) / (kMaxPlaces - 1) + 1;
  uint32_t count = 0;
  for (uint32_t i = 0; i < last; i += stride) {
    places[count++] = {path.points[i].x / keyWidth, path.points[i].y / keyWidth};
  }
  places[count++] = {path.points[last].x / keyWidth, path.points[last].y / keyWidth};
  *spacing = static_cast<float>(stride * kPathStep) / keyWidth;
  return count;
}

// Keeps sums over the places on the way, so that their distance from any line is known at once.
void PricePieces(VkMatcher* matcher, const Place* places, float spacing) {
  for (uint32_t a = 0; a < matcher->placeCount; ++a) {
    float xx = 0, xy = 0, yy = 0;
    for (uint32_t b = a + 1; b < matcher->placeCount; ++b) {
      const float dx = places[b].x - places[a].x;
      const float dy = places[b].y - places[a].y;
      const float square = dx * dx + dy * dy;
      const float off = square > 1e-6f ? (xx * dy * dy - 2 * xy * dx * dy + yy * dx * dx) / square : xx + yy;
      const float longer = static_cast<float>(b - a) * spacing - std::sqrt(square);
      matcher->pieces[a][b] = std::max(off, 0.0f) * spacing / (kSway * kSway) + kDetour * std::max(longer, 0.0f);
      xx += dx * dx;
      xy += dx * dy;
      yy += dy * dy;
    }
  }
}

void PriceMisses(VkMatcher* matcher, const VkKeyMap& map, const Place* places) {
  for (uint32_t key = 0; key < map.keyCount; ++key) {
    const float x = map.centres[key].x / map.keyWidth;
    const float y = map.centres[key].y / map.keyWidth;
    for (uint32_t p = 0; p < matcher->placeCount; ++p) {
      const float dx = places[p].x - x;
      const float dy = places[p].y - y;
      const float square = dx * dx + dy * dy;
      matcher->misses[key][p] = square > kReach * kReach ? kImpossible : square / (2 * kMiss * kMiss);
    }
  }
}

}  // namespace

void PrepareMatcher(VkMatcher* matcher, const VkKeyMap& map, const VkPathState& path) {
  Place places[kMaxPlaces];
  float spacing = 0;
  matcher->placeCount = ChoosePlaces(path, map.keyWidth, places, &spacing);
  PricePieces(matcher, places, spacing);
  PriceMisses(matcher, map, places);
}

bool _VkWordQuery_Build(const VkKeyMap& map, const uint16_t* symbols, uint32_t length, bool lettersOnly,
                        VkWordQuery* query) {
  query->count = 0;
  if (length >= kMaxQueryKeys) return false;
  for (uint32_t i = 0; i < length; ++i) {
    if (lettersOnly && i > 0 && _RN5_IsFreeChar(symbols[i])) continue;
    const uint32_t key = _VkKeyboard_KeyOfChar(map, symbols[i]);
    if (key >= map.keyCount) return false;
    if (query->count > 0 && query->keys[query->count - 1] == key) continue;
    query->keys[query->count++] = static_cast<uint8_t>(key);
  }
  return true;
}

float _VkCSearchDB_MatchWord(const VkMatcher& matcher, const VkWordQuery& query) {
  if (query.count == 0) return 0;
  const uint32_t end = matcher.placeCount - 1;
  const uint8_t lastKey = query.keys[query.count - 1];
  // The cheapest way to have come to a place with the key meant there.
  float costs[kMaxPlaces];
  std::fill_n(costs, matcher.placeCount, kImpossible);
  costs[0] = matcher.misses[query.keys[0]][0];
  if (costs[0] >= kImpossible || matcher.misses[lastKey][end] >= kImpossible) return 0;
  uint32_t first = 0, behind = 1;  // all others are impossible
  for (uint32_t k = 1; k + 1 < query.count && first < behind; ++k) {
    const float* const misses = matcher.misses[query.keys[k]];
    float next[kMaxPlaces];
    uint32_t nextFirst = end, nextBehind = 0;
    for (uint32_t to = first + 1; to < end; ++to) {
      next[to] = kImpossible;
      if (misses[to] >= kImpossible) continue;
      float best = kImpossible;
      for (uint32_t from = first; from < std::min(behind, to); ++from) {
        best = std::min(best, costs[from] + matcher.pieces[from][to]);
      }
      if (best >= kImpossible) continue;
      next[to] = best + misses[to] + kVisit;
      nextFirst = std::min(nextFirst, to);
      nextBehind = to + 1;
    }
    if (nextFirst < nextBehind) std::copy(next + nextFirst, next + nextBehind, costs + nextFirst);
    first = nextFirst;
    behind = nextBehind;
  }
  float best = kImpossible;
  for (uint32_t from = first; from < behind; ++from) best = std::min(best, costs[from] + matcher.pieces[from][end]);
  if (best >= kImpossible) return 0;
  return std::exp(std::min(best + matcher.misses[lastKey][end] + kVisit, kHighest) / kListPower);
}
