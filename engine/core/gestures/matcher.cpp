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

// The cheapest ways to have come to each place with one key of the word meant there. All others are impossible.
struct Row {
  float costs[kMaxPlaces];
  uint32_t first, behind;

  float costOf(const VkMatcher& matcher, uint32_t to) const {
    float best = kImpossible;
    for (uint32_t from = first; from < std::min(behind, to); ++from) {
      best = std::min(best, costs[from] + matcher.pieces[from][to]);
    }
    return best;
  }
  // From where that is.
  uint8_t bestFrom(const VkMatcher& matcher, uint32_t to) const {
    uint32_t best = first;
    for (uint32_t from = first; from < std::min(behind, to); ++from) {
      if (costs[from] + matcher.pieces[from][to] < costs[best] + matcher.pieces[best][to]) best = from;
    }
    return static_cast<uint8_t>(best);
  }
};

// Means the next key, at every place where that is possible. `from` may be null.
Row Advance(const VkMatcher& matcher, const VkWordQuery& query, uint32_t key, const Row& row, uint8_t* from) {
  const uint32_t end = matcher.placeCount - 1;
  Row next;
  next.first = end;
  next.behind = 0;
  for (uint32_t to = row.first + 1; to < end; ++to) {
    next.costs[to] = kImpossible;
    const float miss = MissAt(matcher, query, key, to);
    const float cost = miss < kImpossible ? row.costOf(matcher, to) : kImpossible;
    if (cost >= kImpossible) continue;
    if (from) from[to] = row.bestFrom(matcher, to);
    next.costs[to] = cost + miss + kVisit;
    next.first = std::min(next.first, to);
    next.behind = to + 1;
  }
  return next;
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
  const uint32_t last = query.count - 1;
  const float lastMiss = MissAt(matcher, query, last, end);
  Row row;
  row.costs[0] = MissAt(matcher, query, 0, 0);
  row.first = 0;
  row.behind = 1;
  if (row.costs[0] >= kImpossible || lastMiss >= kImpossible) return 0;
  uint8_t from[kMaxQueryKeys][kMaxPlaces];  // where the key before was meant
  for (uint32_t key = 1; key < last && row.first < row.behind; ++key) {
    row = Advance(matcher, query, key, row, cuts ? from[key] : nullptr);
  }
  const float cost = row.costOf(matcher, end);
  if (cost >= kImpossible) return 0;
  if (cuts) {
    cuts[last] = static_cast<uint8_t>(end);
    if (last > 0) cuts[last - 1] = row.bestFrom(matcher, end);
    for (uint32_t key = last; key > 1; --key) cuts[key - 2] = from[key - 1][cuts[key - 1]];
  }
  return std::exp(std::min(cost + lastMiss + kVisit, kHighest) / kListPower);
}
