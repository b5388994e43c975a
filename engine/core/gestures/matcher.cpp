#include "engine/core/gestures/matcher.h"

#include <algorithm>
#include <cmath>

#include "engine/core/symbols/class.h"

namespace {

// Measured in keys.
constexpr float kMiss = 0.32f;   // how far fingers usually end up from the middle of a key
constexpr float kTail = 5;       // the higher, the rarer is a miss by much more
constexpr float kReach = 2;      // nobody misses by that
constexpr float kSway = 0.15f;   // how far they sway from the straight line
constexpr float kBow = 0.0008f;  // long ways are drawn in a bow
constexpr float kDetour = 3;     // cost of a key's width that a piece is longer than straight
constexpr float kSkip = 3;       // weight of a turn or a rest that no key explains
constexpr float kVisit = 1;      // each key met by the way explains some of the path by chance
constexpr float kImpossible = 1e9f;
constexpr float kHighest = 300;
constexpr float kListPower = 3.6f;

struct Place {
  float x, y;
  float skipCost;    // of the turns here that no key explains
  float circleCost;  // of a circle that no double letter explains
};

// Keys may be higher than wide, but nobody aims worse for that.
Place ToKeys(const VkKeyMap& map, VkPoint point) {
  return {point.x / map.keyWidth, point.y / std::min(map.keyWidth, map.keyHeight), 0, 0};
}

// Evenly spread over the path, with both of its ends.
uint32_t ChoosePlaces(const VkKeyMap& map, const VkPathState& path, uint32_t stride, Place* places) {
  const uint32_t last = path.count - 1;
  uint32_t count = 0;
  for (uint32_t i = 0; i < last; i += stride) {
    places[count++] = ToKeys(map, path.points[i].at);
  }
  places[count++] = ToKeys(map, path.points[last].at);
  for (uint32_t i = 0; i < path.eventCount; ++i) {
    const VkEvent& event = path.events[i];
    Place& place = places[std::min((event.index + stride / 2) / stride, count - 1)];
    place.skipCost = std::max(place.skipCost, event.skipCost);
    if (event.kind == kEventCircle) place.circleCost = event.skipCost;
  }
  return count;
}

// Keeps sums over the places on the way, so that their distance from any line is known at once.
void PricePieces(VkMatcher* matcher, const Place* places) {
  float steps[kMaxPlaces];  // from the place before
  for (uint32_t p = 1; p < matcher->placeCount; ++p) {
    steps[p] = std::hypot(places[p].x - places[p - 1].x, places[p].y - places[p - 1].y);
  }
  for (uint32_t a = 0; a < matcher->placeCount; ++a) {
    float way = 0, skipped = 0, xx = 0, xy = 0, yy = 0;
    for (uint32_t b = a + 1; b < matcher->placeCount; ++b) {
      const float dx = places[b].x - places[a].x;
      const float dy = places[b].y - places[a].y;
      const float square = dx * dx + dy * dy;
      const float straight = std::sqrt(square);
      const float off = square > 1e-6f ? (xx * dy * dy - 2 * xy * dx * dy + yy * dx * dx) / square : xx + yy;
      way += steps[b];
      matcher->pieces[a][b] = std::max(off, 0.0f) / (kSway * kSway + kBow * square * straight) +
                              kDetour * std::max(way - straight, 0.0f) + kSkip * skipped;
      skipped += places[b].skipCost;
      xx += steps[b] * dx * dx;
      xy += steps[b] * dx * dy;
      yy += steps[b] * dy * dy;
    }
  }
}

void PriceMisses(VkMatcher* matcher, const VkKeyMap& map, const Place* places) {
  for (uint32_t p = 0; p < matcher->placeCount; ++p) matcher->singles[p] = kSkip * places[p].circleCost;
  for (uint32_t key = 0; key < map.keyCount; ++key) {
    const Place centre = ToKeys(map, map.centres[key]);
    for (uint32_t p = 0; p < matcher->placeCount; ++p) {
      const float dx = places[p].x - centre.x;
      const float dy = places[p].y - centre.y;
      const float square = dx * dx + dy * dy;
      matcher->misses[key][p] =
          square > kReach * kReach ? kImpossible : kTail * std::log1p(square / (2 * kMiss * kMiss * kTail));
    }
  }
}

// Cost of a word's key at a place.
float MissAt(const VkMatcher& matcher, const VkWordQuery& query, uint32_t key, uint32_t place) {
  return matcher.misses[query.keys[key]][place] + (query.repeats[key] ? 0 : matcher.singles[place]);
}

uint8_t BestFrom(const VkMatcher& matcher, const float* costs, uint32_t first, uint32_t behind, uint32_t to) {
  uint32_t best = first;
  for (uint32_t from = first; from < behind; ++from) {
    if (costs[from] + matcher.pieces[from][to] < costs[best] + matcher.pieces[best][to]) best = from;
  }
  return static_cast<uint8_t>(best);
}

}  // namespace

void PrepareMatcher(VkMatcher* matcher, const VkKeyMap& map, const VkPathState& path) {
  Place places[kMaxPlaces];
  matcher->stride = (path.count - 2) / (kMaxPlaces - 1) + 1;
  matcher->placeCount = ChoosePlaces(map, path, matcher->stride, places);
  PricePieces(matcher, places);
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
    if (query->count > 0 && query->keys[query->count - 1] == key) {
      ++query->repeats[query->count - 1];
      continue;
    }
    query->repeats[query->count] = 0;
    query->characters[query->count] = static_cast<uint8_t>(i);
    query->keys[query->count++] = static_cast<uint8_t>(key);
  }
  return true;
}

float _VkCSearchDB_MatchWord(const VkMatcher& matcher, const VkWordQuery& query, uint8_t* cuts) {
  if (query.count == 0) return 0;
  const uint32_t end = matcher.placeCount - 1;
  const float lastMiss = MissAt(matcher, query, query.count - 1, end);
  // The cheapest way to have come to a place with the key meant there.
  float costs[kMaxPlaces];
  std::fill_n(costs, matcher.placeCount, kImpossible);
  costs[0] = MissAt(matcher, query, 0, 0);
  if (costs[0] >= kImpossible || lastMiss >= kImpossible) return 0;
  uint32_t first = 0, behind = 1;             // all others are impossible
  uint8_t before[kMaxQueryKeys][kMaxPlaces];  // for the cuts: where the key before was meant
  for (uint32_t k = 1; k + 1 < query.count && first < behind; ++k) {
    float next[kMaxPlaces];
    uint32_t nextFirst = end, nextBehind = 0;
    for (uint32_t to = first + 1; to < end; ++to) {
      next[to] = kImpossible;
      const float miss = MissAt(matcher, query, k, to);
      if (miss >= kImpossible) continue;
      float best = kImpossible;
      for (uint32_t from = first; from < std::min(behind, to); ++from) {
        best = std::min(best, costs[from] + matcher.pieces[from][to]);
      }
      if (best >= kImpossible) continue;
      if (cuts) before[k][to] = BestFrom(matcher, costs, first, std::min(behind, to), to);
      next[to] = best + miss + kVisit;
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
  if (cuts) {
    cuts[query.count - 1] = static_cast<uint8_t>(end);
    uint8_t at = BestFrom(matcher, costs, first, behind, end);
    for (uint32_t k = query.count - 1; k-- > 0; at = before[k][at]) {
      cuts[k] = at;
      if (k == 0) break;
    }
  }
  return std::exp(std::min(best + lastMiss + kVisit, kHighest) / kListPower);
}
