#include "engine/core/gestures/matcher.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/symbols/class.h"

namespace {

// ---- Tuned on thousands of drawn words. Lengths are in keys ----
//
// `bench/accuracy.sh drawn` shows what a change does. In brackets is the row that tells it best.

// How fingers miss their keys.
constexpr float kMiss = 0.32f;    // usually, from the middle [one of two vowels forgotten]
constexpr float kTail = 5;        // the higher, the rarer is a miss by much more [one of two vowels forgotten]
constexpr float kPassing = 0.7f;  // the share of a miss that counts where nothing happened [it's]
constexpr float kClear = 0.06f;   // what the weight of an event adds to it [see and add]
// Weight of where the finger lifts; where it passed over the last letter has 1. [on beyond the last letter]
constexpr float kLifted = 5;
// A slow finger never misses by more, nor a quick one. [none: it takes one that lifts far beyond the last letter]
constexpr float kLeastReach = 1.5f, kMostReach = 2.375f;

// How hands leave the straight way from key to key.
constexpr float kTurned = 3;        // cost of a way at 60 degrees to that between two far keys [is]
constexpr float kSway = 0.15f;      // how far they sway from the straight line [is]
constexpr float kUneven = 0.0001f;  // the more the longer the way is [it's]
constexpr float kOdd = 3;           // the higher, the rarer are ways that hands seldom make [is]
constexpr float kDetour = 3;        // cost of a key's width that a piece is longer than straight [is]

// Thumbs bow their ways, and some hands swing to one side and then to the other.
constexpr float kDirect = 1.4f;    // a way that is longer by this is no bow [a swinging hand]
constexpr float kHand = 0.05f;     // how high hands bow all their ways, of the width [is]
constexpr float kBowing = 3;       // cost of a hand that does; less, and flat corners do [it's, is]
constexpr float kSwing = 0.6f;     // the share of a swing that isn't by chance [a swinging hand]
constexpr float kSwinging = 1.5f;  // cost of a hand that swings on all its ways [a swinging hand]
constexpr float kOddSwing = 1;     // as kOdd: who swings does so on many ways [is]

// What a word and a way have without the other.
constexpr float kSkip = 3;     // weight of a turn or a rest that no key explains [see and add]
constexpr float kVisit = 1;    // each key met by the way explains some of the path by chance [it's]
constexpr float kLeftOut = 3;  // cost of a vowel that the finger forgot beside another [one of two vowels forgotten]

// ---- Not tuned ----

constexpr float kImpossible = 1e9f;
constexpr float kHighest = 300;  // so that the result is finite
constexpr float kListPower = 3.6f;

// The cost of something that is normally distributed but for a few odd ones. The higher `tail` is, the rarer are they.
float WithTail(float cost, float tail) { return tail * std::log1p(cost / tail); }

struct Place {
  float x, y;
  float skipCost;    // of the turns here that no key explains
  float circleCost;  // of a circle that no double letter explains
  float weight;      // the greatest of an event here
};

// Keys may be higher than wide, but nobody aims worse for that.
Place ToKeys(const VkKeyMap& map, VkPoint point) {
  return {point.x / map.keyWidth, point.y / std::min(map.keyWidth, map.keyHeight), 0, 0, 0};
}

// Evenly spread over the path, with both of its ends.
void ChoosePlaces(VkMatcher* matcher, const VkKeyMap& map, const VkPathState& path, Place* places) {
  const uint32_t last = path.count - 1;
  matcher->stride = (path.count - 2) / (kMaxPlaces - 1) + 1;
  matcher->placeCount = 0;
  for (uint32_t i = 0; i < last; i += matcher->stride) {
    matcher->places[matcher->placeCount++] = path.points[i].at;
  }
  matcher->places[matcher->placeCount++] = path.points[last].at;
  for (uint32_t p = 0; p < matcher->placeCount; ++p) places[p] = ToKeys(map, matcher->places[p]);
  for (uint32_t i = 0; i < path.eventCount; ++i) {
    const VkEvent& event = path.events[i];
    Place& place = places[std::min((event.index + matcher->stride / 2) / matcher->stride, matcher->placeCount - 1)];
    place.skipCost = std::max(place.skipCost, event.skipCost);
    place.weight = std::max(place.weight, event.weight);
    if (event.kind == kEventCircle) place.circleCost = event.skipCost;
  }
}

// What the finger did between two places. Sums over the places on the way, seen from the first one, tell how far they
// are from any line or bow.
struct Way {
  float length = 0;
  float xSum = 0, ySum = 0, xx = 0, xy = 0, yy = 0, xxx = 0, xxy = 0, xyy = 0, yyy = 0;

  void pass(float step, float x, float y) {
    const float sx = step * x, sy = step * y;
    xSum += sx;
    ySum += sy;
    xx += sx * x;
    xy += sx * y;
    yy += sy * y;
    xxx += sx * x * x;
    xxy += sx * x * y;
    xyy += sx * y * y;
    yyy += sy * y * y;
  }
  // The squares of their distances from a line in the direction (x, y), which has a length of 1.
  float fromLine(float x, float y) const { return xx * y * y - 2 * xy * x * y + yy * x * x; }
  // The distances themselves, each times the way along the line.
  float alongLine(float x, float y) const { return (xx - yy) * x * y + xy * (y * y - x * x); }
  // Each times the height there of a bow that is 1 high. A bow is a parabola: at the share t of its line it has
  // 4t(1 - t) of its height. So this takes them times the way along the line, and times its square.
  float alongBow(float x, float y, float straight) const {
    const float twice =
        xxx * x * x * y + xxy * x * (2 * y * y - x * x) + xyy * y * (y * y - 2 * x * x) - yyy * x * y * y;
    return 4 * (alongLine(x, y) - twice / straight) / straight;
  }
  // Each times 1 - 2t, which is above 0 in the first half and below in the second. Of a sine that is 1 high and swings
  // once, that is the line's length over pi.
  float alongSwing(float x, float y, float straight) const {
    return xSum * y - ySum * x - 2 * alongLine(x, y) / straight;
  }
};

uint32_t BowIndex(uint32_t from, uint32_t to) { return to * (to - 1) / 2 + from; }

// The square of how far hands sway on a way of this length.
float SwayOn(float straight) { return kSway * kSway + kUneven * straight * straight * straight; }

// Of a piece that ends (dx, dy) from where it began, but for its bow.
float PricePiece(const Way& way, float dx, float dy, VkBow* bow) {
  constexpr float kPi = std::numbers::pi_v<float>;
  *bow = {};
  const float straight = std::sqrt(dx * dx + dy * dy);
  const float sway = SwayOn(straight);
  float detour = way.length - straight;
  if (straight < 1e-3f) return WithTail((way.xx + way.yy) / sway, kOdd) + kDetour * detour;
  const float x = dx / straight, y = dy / straight;
  float off = way.fromLine(x, y);
  if (way.length < kDirect * straight) {
    const float length = (way.length + straight) / 2;
    const float squares = length * 8 / 15;  // of the heights of a bow that is 1 high
    const float height = way.alongBow(x, y, straight) / squares;
    const float swing = kSwing * kPi * way.alongSwing(x, y, straight) / length;
    *bow = {height * std::sqrt(squares / sway), swing * std::sqrt(length / 2 / sway)};
    off -= height * height * squares + swing * swing * length / 2;
    detour -= (height * height * 8 / 3 + swing * swing * kPi * kPi) / straight;
  }
  return WithTail(std::max(off, 0.0f) / sway, kOdd) + kDetour * std::max(detour, 0.0f);
}

void PricePieces(VkMatcher* matcher, const Place* places) {
  float steps[kMaxPlaces];  // from the place before
  for (uint32_t p = 1; p < matcher->placeCount; ++p) {
    steps[p] = std::hypot(places[p].x - places[p - 1].x, places[p].y - places[p - 1].y);
  }
  for (auto& pieces : matcher->pieces) std::fill_n(pieces, kMaxPlaces, kImpossible);
  for (uint32_t a = 0; a < matcher->placeCount; ++a) {
    Way way;
    float skipped = 0;
    for (uint32_t b = a + 1; b < matcher->placeCount; ++b) {
      const float dx = places[b].x - places[a].x;
      const float dy = places[b].y - places[a].y;
      way.length += steps[b];
      matcher->pieces[b][a] = PricePiece(way, dx, dy, &matcher->bows[BowIndex(a, b)]) + kSkip * skipped;
      way.pass(steps[b], dx, dy);
      skipped += places[b].skipCost;
    }
  }
}

// A finger that lifts beyond the last letter has passed over it, so that counts for a part. All are squares of
// distances.
float MissedAtEnd(float missed, float passed) {
  const float corrected = (std::sqrt(passed) + kLifted * std::sqrt(missed)) / (1 + kLifted);
  return corrected * corrected;
}

void PriceMisses(VkMatcher* matcher, const VkKeyMap& map, uint32_t speed, const Place* places) {
  const float reach = kLeastReach + (kMostReach - kLeastReach) * static_cast<float>(speed) / kHighestSpeed;
  const uint32_t last = matcher->placeCount - 1;
  uint32_t behind = last;  // the last turn
  while (behind > 1 && places[behind - 1].weight == 0) --behind;
  for (uint32_t p = 0; p <= last; ++p) matcher->singles[p] = kSkip * places[p].circleCost;
  for (uint32_t key = 0; key < map.keyCount; ++key) {
    const Place centre = ToKeys(map, map.centres[key]);
    float squares[kMaxPlaces];
    for (uint32_t p = 0; p <= last; ++p) {
      const float dx = places[p].x - centre.x;
      const float dy = places[p].y - centre.y;
      squares[p] = dx * dx + dy * dy;
    }
    squares[last] = MissedAtEnd(squares[last], *std::min_element(squares + behind, squares + last + 1));
    for (uint32_t p = 0; p <= last; ++p) {
      const float counted = squares[p] * (kPassing + kClear * places[p].weight);
      matcher->misses[key][p] =
          squares[p] > reach * reach ? kImpossible : WithTail(counted / (2 * kMiss * kMiss), kTail);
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

  void clear() {
    std::fill_n(costs, kMaxPlaces, kImpossible);
    first = kMaxPlaces;
    behind = 0;
  }
  void set(uint32_t place, float cost) {
    costs[place] = cost;
    first = std::min(first, place);
    behind = place + 1;
  }
  // Or the key was left out, and the one before it is the last one meant.
  void orLeftOut(const Row& before) {
    for (uint32_t place = before.first; place < before.behind; ++place) {
      costs[place] = std::min(costs[place], before.costs[place] + kLeftOut);
    }
    first = std::min(first, before.first);
    behind = std::max(behind, before.behind);
  }
  bool isLeftOut(const Row& before, uint32_t place) const { return costs[place] == before.costs[place] + kLeftOut; }
  // Several places at a time: this is where a search spends its time.
  float costOf(const VkMatcher& matcher, uint32_t to) const {
    constexpr uint32_t kLanes = 8;
    static_assert(kMaxPlaces % kLanes == 0);
    float best[kLanes];
    std::fill_n(best, kLanes, kImpossible);
    const float* const pieces = matcher.pieces[to];
    for (uint32_t from = first / kLanes * kLanes; from < std::min(behind, to); from += kLanes) {
      for (uint32_t lane = 0; lane < kLanes; ++lane) {
        const float cost = costs[from + lane] + pieces[from + lane];
        best[lane] = cost < best[lane] ? cost : best[lane];
      }
    }
    return *std::min_element(best, best + kLanes);
  }
  // From where that is.
  uint8_t bestFrom(const VkMatcher& matcher, uint32_t to) const {
    uint32_t best = first;
    for (uint32_t from = first; from < std::min(behind, to); ++from) {
      if (costs[from] + matcher.pieces[to][from] < costs[best] + matcher.pieces[to][best]) best = from;
    }
    return static_cast<uint8_t>(best);
  }
};

// Means the next key, at every place where that is possible.
void Advance(const VkMatcher& matcher, const VkWordQuery& query, uint32_t key, const Row& row, Row* next) {
  next->clear();
  for (uint32_t to = row.first + 1; to + 1 < matcher.placeCount; ++to) {
    const float miss = MissAt(matcher, query, key, to);
    const float cost = miss < kImpossible ? row.costOf(matcher, to) : kImpossible;
    if (cost < kImpossible) next->set(to, cost + miss + kVisit);
  }
}

// Who writes in a hurry may forget one of two vowels.
bool _VkSearch_VowelSkip(const VkMatcher& matcher, const VkKeyMap& map, const VkWordQuery& query, uint32_t key) {
  if (!matcher.vowelsMayMiss || key == 0 || key + 1 >= query.count) return false;
  if (query.repeats[key] || !map.vowels[query.keys[key]]) return false;
  return map.vowels[query.keys[key - 1]] || map.vowels[query.keys[key + 1]];
}

// From key to key the finger moves as they lie, the more exactly the farther they are apart.
float _VkSearch_DirectionFactor(const VkMatcher& matcher, const VkKeyMap& map, const VkWordQuery& query,
                                const uint8_t* cuts) {
  constexpr float kNear = 0.125f;
  constexpr float kUnit = 115;
  const float nearest = map.keyHeight + 4;
  const float farthest = std::max(6 * map.keyWidth, nearest + 1);
  float cost = 0;
  uint32_t before = 0;
  for (uint32_t key = 1; key < query.count; ++key) {
    if (cuts[key] == cuts[before]) continue;  // left out
    const VkKeyPair& pair = map.pairs[query.keys[before]][query.keys[key]];
    const VkVector way = _RN5Vk_SegmentDirection(matcher.places[cuts[before]], matcher.places[cuts[key]]);
    before = key;
    const float turned = static_cast<float>(_VkVector_Distance(way, {pair.x, pair.y, 0})) / kUnit;
    const float apart = static_cast<float>(2 * pair.halfDistance);
    const float far = std::clamp((apart - nearest) / (farthest - nearest), 0.0f, 1.0f);
    cost += kTurned * (kNear + (1 - kNear) * far) * turned * turned;
  }
  return cost;
}

// How alike the bows of a word's ways are.
struct Bows {
  float all = 0, shared = 0, even = 1 / (kHand * kHand);

  // `alike`: of a hand that bows every way as high as it is wide.
  void add(float bow, float alike) {
    all += bow * bow;
    shared += bow * alike;
    even += alike * alike;
  }
  // What a hand's habit doesn't explain counts, though less and less: who bows some ways may bow others.
  float cost(float habit, float tail) const {
    return WithTail(std::min(all, all - shared * shared / even + habit), tail);
  }
};

// A thumb turns around its root, so it bows all ways alike, the higher the wider they are: upwards to both sides. A
// hand that swings does so to the same side first, seen from the finger.
float CostOfBows(const VkMatcher& matcher, const VkKeyMap& map, const VkWordQuery& query, const uint8_t* cuts) {
  const float flatness = map.keyWidth / std::min(map.keyWidth, map.keyHeight);  // a rise counts more by this
  Bows bowed, swung;
  for (uint32_t key = 1; key < query.count; ++key) {
    if (cuts[key] == cuts[key - 1]) continue;  // left out
    const Place from = ToKeys(map, matcher.places[cuts[key - 1]]);
    const Place to = ToKeys(map, matcher.places[cuts[key]]);
    const float dx = to.x - from.x, dy = to.y - from.y;
    const float straight = std::sqrt(dx * dx + dy * dy);
    const float alike = flatness * dx * std::sqrt(straight * 8 / 15 / SwayOn(straight));
    const VkBow& bow = matcher.bows[BowIndex(cuts[key - 1], cuts[key])];
    bowed.add(bow.bowed, alike);
    swung.add(bow.swung, std::abs(alike));
  }
  return bowed.cost(kBowing, kOdd) + swung.cost(kSwinging, kOddSwing);
}

}  // namespace

void PrepareMatcher(VkMatcher* matcher, const VkKeyMap& map, const VkPathState& path, bool vowelsMayMiss) {
  matcher->vowelsMayMiss = vowelsMayMiss;
  Place places[kMaxPlaces];
  ChoosePlaces(matcher, map, path, places);
  PricePieces(matcher, places);
  PriceMisses(matcher, map, path.speed, places);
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

float _VkCSearchDB_MatchWord(const VkMatcher& matcher, const VkKeyMap& map, const VkWordQuery& query, uint8_t* cuts) {
  if (query.count == 0) return 0;
  const uint32_t last = query.count - 1;
  const uint32_t end = matcher.placeCount - 1;
  const float firstMiss = MissAt(matcher, query, 0, 0);
  const float lastMiss = MissAt(matcher, query, last, end);
  if (firstMiss >= kImpossible || lastMiss >= kImpossible) return 0;
  Row rows[kMaxQueryKeys];
  rows[0].clear();
  rows[0].set(0, firstMiss);
  for (uint32_t key = 1; key < last; ++key) {
    Advance(matcher, query, key, rows[key - 1], &rows[key]);
    if (_VkSearch_VowelSkip(matcher, map, query, key)) rows[key].orLeftOut(rows[key - 1]);
    if (rows[key].behind == 0) return 0;
  }
  float cost = rows[last > 0 ? last - 1 : 0].costOf(matcher, end);
  if (cost >= kImpossible) return 0;
  cuts[last] = static_cast<uint8_t>(end);
  for (uint32_t key = last; key > 0; --key) {
    const bool leftOut = _VkSearch_VowelSkip(matcher, map, query, key) && rows[key].isLeftOut(rows[key - 1], cuts[key]);
    cuts[key - 1] = leftOut ? cuts[key] : rows[key - 1].bestFrom(matcher, cuts[key]);
  }
  cost +=
      lastMiss + kVisit + _VkSearch_DirectionFactor(matcher, map, query, cuts) + CostOfBows(matcher, map, query, cuts);
  return std::exp(std::min(cost, kHighest) / kListPower);
}
