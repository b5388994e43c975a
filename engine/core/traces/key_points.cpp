// Which points of a path are letters: its ends and its turns for sure, the keys it only crosses perhaps.

#include <algorithm>

#include "base/numbers.h"
#include "engine/core/buffer/input_symbols.h"
#include "engine/core/traces/path_keys.h"
#include "engine/core/traces/path_list.h"

namespace {

constexpr uint32_t kNotMeasured = 0xFFFFFFFF;
constexpr uint32_t kMostSteps = 1000;
// The gap leaves numbers free for points put in later: behind the point of order 300 come 301 and
// 302, with the next still at 400.
constexpr uint32_t kOrderStep = 100;

bool IsKeyPoint(const RN5KDBTracePoint& point) { return point.score >= kKeyPointScore; }

void Drop(RN5KDBTracePoint* point) {
  point->score = 0;
  point->run = 0;
}

void Renumber(RN5KDBTraceList* list) {
  for (uint32_t i = 0; i < list->count; ++i) list->points[i].order = kOrderStep * (i + 1);
}

void ForgetStepLengths(RN5KDBTraceList* list) {
  for (uint32_t i = 0; i < list->count; ++i) list->points[i].stepLength = 0;
}

// The last point has no step and keeps 0. The lengths go stale as soon as points are added or
// removed, so those who use them measure first and clear them afterwards.
void MeasureSteps(RN5KDBTraceList* list) {
  ForgetStepLengths(list);
  for (uint32_t i = 0; i + 1 < list->count; ++i) {
    list->points[i].stepLength = core::Distance(list->points[i], list->points[i + 1]);
  }
}

// Appends a plain point that belongs behind another one.
RN5KDBTracePoint* AppendBehind(RN5KDBTraceList* list, uint32_t order, float x, float y, uint16_t keyId) {
  if (list->count == kMaxTracePoints) return nullptr;
  RN5KDBTracePoint& added = list->points[list->count++];
  added = {};
  added.x = x;
  added.y = y;
  added.keyId = keyId;
  added.order = order;
  return &added;
}

// ---- Keys that the path crosses ----

// A finger that slipped off a key taps its edge.
void PutOnKey(const RN5KDBRect& key, RN5KDBTracePoint* point) {
  point->x = std::clamp<float>(point->x, key.left, key.right);
  point->y = std::clamp<float>(point->y, key.top, key.bottom);
}

// Puts a point wherever the key changes between two points.
void InsertCrossedKeys(const RN5KDBInfo* kdb, const PathKeys& keys, RN5KDBTraceList* list, bool besideKeysOnly) {
  const float unit = _RN5KDB_KeyUnit(kdb, 1);
  const uint32_t count = list->count;
  for (uint32_t i = 0; i + 1 < count; ++i) {
    const RN5KDBTracePoint a = list->points[i];
    const RN5KDBTracePoint b = list->points[i + 1];
    if (a.keyId == b.keyId || a.keyId == kOutsideLayout || b.keyId == kOutsideLayout) continue;
    // With the flag set, only places where the path comes onto the keys or leaves them get a
    // point. Crossings between two keys wait for the second pass, so that turns are judged without
    // them.
    if (besideKeysOnly && a.keyId != kNoKey && b.keyId != kNoKey) continue;
    const float length = core::Distance(a, b);
    if (length < unit / 10) continue;
    // About twenty samples to a key unit: a step two units long gives 41 parts. Samples run from 1
    // to 40, as both ends have their keys already.
    const uint32_t steps = std::min(Saturate<uint32_t>(length * 20 / unit), kMostSteps - 1) + 1;
    uint16_t key = a.keyId;
    uint32_t order = a.order;
    for (uint32_t k = 1; k < steps; ++k) {
      const float share = static_cast<float>(k) / static_cast<float>(steps);
      const float x = a.x + share * (b.x - a.x);
      const float y = a.y + share * (b.y - a.y);
      const uint16_t under = keys.onWay(x, y);
      if (under == key) continue;
      // Only the first sample on a new key makes a point, just past its edge; RefineAll later
      // looks for a better place on that key.
      key = under;
      AppendBehind(list, ++order, x, y, key);
    }
  }
  if (list->count != count) _RN5KDB_SortTracePoints(list);
}

// Before and behind the keys, and on its way between them, the path needs no points.
void RemovePointsBesideKeys(RN5KDBTraceList* list) {
  RN5KDBTracePoint* const points = list->points;
  const uint32_t count = list->count;
  const auto isInside = [points](uint32_t i) { return points[i].keyId != kOutsideLayout && points[i].keyId != kNoKey; };
  uint32_t first = 0;
  while (first < count && !isInside(first)) ++first;
  uint32_t last = count;
  while (last > first && !isInside(last - 1)) --last;
  // Of five points with only the third and fourth on keys, first is 2 and last is 4, so points 1
  // and 4 go and point 0 stays. With none on a key all go, and SelectKeyPoints returns 0.
  for (uint32_t i = 0; i < count; ++i) points[i].removed = first == count || (i != 0 && i < first) || i >= last;
  for (uint32_t i = 1; i + 1 < count; ++i) {
    const uint16_t key = points[i].keyId;
    // Neighbours count even when flagged themselves, so a row of points with the same id off the
    // keys shrinks to its first and last.
    if (!IsOnKey(key) && points[i - 1].keyId == key && points[i + 1].keyId == key) points[i].removed = 1;
  }
  _RN5KDB_RemoveFlaggedTracePoints(list);
}

// ---- Turns ----

// Angles and steps as the finger made them, on the screen. Returns the length in layout units.
float MeasureTurns(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  const RN5KDBPage& page = *kdb->currentPage;
  const float scaleX = core::ScreenScale(kdb->screenWidth, page.layoutWidth);
  const float scaleY = core::ScreenScale(kdb->screenHeight, page.layoutHeight);
  const auto onScreen = [&](RN5KDBTracePoint point) {
    point.x *= scaleX;
    point.y *= scaleY;
    return point;
  };
  RN5KDBTracePoint* const points = list->points;
  const auto isOutside = [points](uint32_t i) { return points[i].keyId == kOutsideLayout; };
  float whole = 0;
  for (uint32_t i = 0; i < list->count; ++i) {
    points[i].turnAngle = points[i].stepLength = 0;
    if (i + 1 == list->count || isOutside(i) || isOutside(i + 1)) continue;
    const RN5KDBTracePoint at = onScreen(points[i]);
    const RN5KDBTracePoint after = onScreen(points[i + 1]);
    points[i].stepLength = core::Distance(at, after);
    whole += core::Distance(points[i], points[i + 1]);
    if (i > 0 && !isOutside(i - 1)) points[i].turnAngle = core::TurnAt(onScreen(points[i - 1]), at, after);
  }
  return whole;
}

// Of the points of one turn, the sharpest stays.
void KeepSharpestOfTurn(RN5KDBTraceList* list) {
  RN5KDBTracePoint* const points = list->points;
  for (uint32_t first = 0, end; first < list->count; first = end) {
    end = first + 1;
    while (end < list->count && points[end].run == points[first].run) ++end;
    if (points[first].run == 0 || end - first < 2) continue;
    RN5KDBTracePoint* const sharpest =
        std::max_element(points + first, points + end, [](const RN5KDBTracePoint& a, const RN5KDBTracePoint& b) {
          // Turns to either side differ in sign, so sizes are compared: of 20, -50 and 30 the
          // middle one stays.
          return std::fabs(a.turnAngle) < std::fabs(b.turnAngle);
        });
    for (RN5KDBTracePoint* point = points + first; point != points + end; ++point) {
      if (point != sharpest) point->score = 0;
    }
    if (!IsKeyPoint(*sharpest)) sharpest->score = kKeyPointScore;
  }
}

// Key points within half a key mean one letter.
void KeepOneOfNear(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  if (list->count <= 3) return;
  const float near = _RN5KDB_KeyUnit(kdb, 2);
  RN5KDBTracePoint* const points = list->points;
  MeasureSteps(list);
  for (uint32_t i = 0; i < list->count; ++i) {
    if (!IsKeyPoint(points[i])) continue;
    uint32_t kept = i;
    uint32_t met = 1;
    uint32_t end = i + 1;
    float way = points[i].stepLength;
    for (; end < list->count; ++end) {
      // Here way is the distance along the path from point i to point end. With a limit of 10 and
      // steps of 4, 4 and 9 the next two points are near, and the third, 17 away, is so only if it
      // shares the key of point i.
      if (way > near && points[end].keyId != points[i].keyId) break;
      way += points[end].stepLength;
      if (!IsKeyPoint(points[end])) continue;
      ++met;
      if (points[end].turnScore > points[kept].turnScore) kept = end;
    }
    if (met < 2) continue;
    // An end of the path beats a sharper turn near it, as it is a letter for sure. The last point
    // is asked first and wins when the stretch covers the whole path.
    if (end == list->count) {
      kept = end - 1;
    } else if (i == 0) {
      kept = 0;
    }
    for (uint32_t k = i; k < end; ++k) {
      if (k != kept && IsKeyPoint(points[k])) points[k].score = 0;
    }
  }
  ForgetStepLengths(list);
}

// What turns right beside an end belongs to it.
void ClearAroundEnds(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  if (list->count <= 2) return;
  const float near = _RN5KDB_KeyUnit(kdb, 1.25f);
  const int32_t last = static_cast<int32_t>(list->count) - 1;
  // Walks inward from each end in turn. The indexes are signed as one walk counts down, and the
  // loop's bounds keep both ends themselves untouched.
  for (const int32_t step : {1, -1}) {
    const int32_t end = step > 0 ? 0 : last;
    if (!IsKeyPoint(list->points[end])) continue;
    float way = 0;
    for (int32_t i = end + step; i > 0 && i < last; i += step) {
      way += core::Distance(list->points[i - step], list->points[i]);
      if (way > near) break;
      if (IsKeyPoint(list->points[i])) list->points[i].score = 0;
    }
  }
}

// Beside clear turns the slight ones don't count, and of slight ones in a row only the clearest does.
void DropSlightTurns(RN5KDBTraceList* list) {
  constexpr float kClear = 8.8f;
  constexpr float kSlight = 4.4f;
  if (list->count <= 3) return;
  RN5KDBTracePoint* const points = list->points;
  RN5KDBTracePoint* const end = points + list->count;
  RN5KDBTracePoint* const first = std::find_if(points, end, IsKeyPoint);
  if (first == end) return;
  RN5KDBTracePoint* last = end - 1;
  while (!IsKeyPoint(*last)) --last;
  const auto isEnd = [first, last](const RN5KDBTracePoint* point) { return point == first || point == last; };

  uint32_t clear = 0;
  for (RN5KDBTracePoint* point = first; point <= last; ++point) {
    // Both ends count as clear whatever their score, so a sum above 2 means at least one clear
    // turn between them.
    clear += IsKeyPoint(*point) && (isEnd(point) || point->turnScore >= kClear);
  }
  RN5KDBTracePoint* open = nullptr;
  for (RN5KDBTracePoint* point = first; point <= last; ++point) {
    if (!IsKeyPoint(*point)) continue;
    if (isEnd(point) || point->turnScore >= kSlight) {
      open = nullptr;
    } else if (clear > 2) {
      Drop(point);
    } else if (!open) {
      open = point;
    } else {
      Drop(point->turnScore >= open->turnScore ? open : point);
    }
  }
}

// ---- The points that stand for their keys ----

uint32_t CentreDistance(const RN5KDBInfo* kdb, const RN5KDBKey& key, float x, float y) {
  const auto beyond = [](float value, float low, float high) { return std::max({low - value, value - high, 0.0f}); };
  const RN5KDBSegment& centre = key.centreSegment;
  const float dx = beyond(std::floor(x + 0.5f), centre.x1, centre.x2);
  const float dy = beyond(std::floor(y + 0.5f), centre.y1, centre.y2);
  return Saturate<uint32_t>(std::sqrt(dx * dx + dy * dy) * 1000 / _RN5KDB_KeyUnit(kdb, 1) + 0.5f);
}

// Looks on the way to a neighbour for the place that lies nearest to the middle of the point's key.
bool _RN5KDB_RefineKeyPoint(const RN5KDBInfo* kdb, RN5KDBTraceList* list, uint32_t index, uint32_t neighbour) {
  const RN5KDBTracePoint to = list->points[neighbour];
  RN5KDBTracePoint& point = list->points[index];
  const RN5KDBKey* key = IsOnKey(point.keyId) ? FindKeyById(kdb, point.keyId) : nullptr;
  // Key points stay where the finger turned, and a point on no key has no middle to look for.
  if (IsKeyPoint(point) || !key || to.keyId == kOutsideLayout) return false;

  const bool gestures = kdb->buffer->capsGesture || kdb->buffer->shiftGesture;
  const auto measure = [&](float x, float y) {
    const bool above = gestures && std::floor(y + 0.5f) < kdb->currentPage->shiftMarginTop;
    return above ? kNotMeasured : CentreDistance(kdb, *key, x, y);
  };
  const uint32_t steps =
      std::min(Saturate<uint32_t>(10 * core::Distance(point, to) / _RN5KDB_KeyUnit(kdb, 1)), kMostSteps);
  uint32_t best = 0;
  uint32_t nearest = kNotMeasured;
  const auto place = [&](uint32_t k, float from, float towards) {
    return from + static_cast<float>(k) / static_cast<float>(steps) * (towards - from);
  };
  for (uint32_t k = 0; k < steps; ++k) {
    const uint32_t distance = measure(place(k, point.x, to.x), place(k, point.y, to.y));
    // Of equal places the first stays, so a point already on the centre, at distance 0, is not
    // moved.
    if (distance >= nearest) continue;
    nearest = distance;
    best = k;
  }
  if (best == 0) {
    point.centreDistance = nearest;
    return false;
  }
  RN5KDBTracePoint* added =
      AppendBehind(list, point.order + 1, place(best, point.x, to.x), place(best, point.y, to.y), point.keyId);
  // The old point stays in the list beside the new one; both carry their distance so that
  // _RN5KDB_ReduceKeyRun can choose between them.
  if (added) added->centreDistance = nearest;
  point.centreDistance = measure(point.x, point.y);
  return added != nullptr;
}

void RefineAll(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  // Points added meanwhile lie behind this count and are not refined again. Sorting waits until
  // the loop is over, since it would shift the indexes.
  const uint32_t count = list->count;
  for (uint32_t i = 0; i < count; ++i) {
    if (i > 0) _RN5KDB_RefineKeyPoint(kdb, list, i, i - 1);
    if (i + 1 < count) _RN5KDB_RefineKeyPoint(kdb, list, i, i + 1);
  }
  if (list->count != count) _RN5KDB_SortTracePoints(list);
}

// Keeps the key points on a key in a stretch or, when there are none, the one point that shows the key best.
void _RN5KDB_ReduceKeyRun(RN5KDBTraceList* list, uint32_t first, uint32_t length, uint16_t keyId) {
  if (length < 2) return;
  RN5KDBTracePoint* const points = list->points;
  const uint32_t end = first + length;
  const auto isOnIt = [points, keyId](uint32_t i) { return points[i].keyId == keyId; };
  bool hasKeyPoint = false;
  for (uint32_t i = first; i < end; ++i) hasKeyPoint |= isOnIt(i) && IsKeyPoint(points[i]);
  if (hasKeyPoint) {
    for (uint32_t i = first; i < end; ++i) points[i].removed |= isOnIt(i) && !IsKeyPoint(points[i]);
    return;
  }
  uint32_t kept = end;
  uint64_t values = 0;
  for (uint32_t i = first; i < end; ++i) {
    if (!isOnIt(i) || points[i].removed) continue;
    values += points[i].callerValue;
    if (kept == end || points[i].centreDistance < points[kept].centreDistance) kept = i;
  }
  // The start or end of the whole path outweighs a better centred point.
  if (first == 0 && isOnIt(0)) {
    kept = 0;
  } else if (end == list->count && isOnIt(end - 1)) {
    kept = end - 1;
  }
  if (kept == end) return;
  points[kept].callerValue = static_cast<uint32_t>(values / length);
  for (uint32_t i = first; i < end; ++i) points[i].removed |= i != kept && isOnIt(i);
}

void KeepOnePointOfKey(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  const float near = _RN5KDB_KeyUnit(kdb, 0.5f);
  RN5KDBTracePoint* const points = list->points;
  MeasureSteps(list);
  for (uint32_t i = 0; i + 1 < list->count; ++i) {
    if (points[i].removed) continue;
    uint32_t end = i + 1;
    // Takes in what lies within this way along the path, other keys included: for plain points on
    // A, S and A close together, the two on A become one and S stays.
    for (float way = points[i].stepLength; end < list->count && way <= near; ++end) way += points[end].stepLength;
    _RN5KDB_ReduceKeyRun(list, i, end - i, points[i].keyId);
  }
  ForgetStepLengths(list);
  // Has to happen before the second pass: once the flagged points are gone, points of one key can
  // become neighbours, and those are then reduced however far apart they lie.
  _RN5KDB_RemoveFlaggedTracePoints(list);

  for (uint32_t i = 0; i + 1 < list->count; ++i) {
    if (points[i].removed) continue;
    uint32_t end = i + 1;
    while (end < list->count && points[end].keyId == points[i].keyId) ++end;
    _RN5KDB_ReduceKeyRun(list, i, end - i, points[i].keyId);
  }
  _RN5KDB_RemoveFlaggedTracePoints(list);
}

// ---- Which points share a symbol ----

// In a long path the keys between two key points join one symbol; every sixteenth begins a new one.
void MarkCrossedKeys(RN5KDBTraceList* list) {
  constexpr uint32_t kFew = 7;
  constexpr uint32_t kMarks = 16;
  if (list->count <= kFew) return;
  RN5KDBTracePoint* const points = list->points;
  for (uint32_t i = 0; i < list->count;) {
    if (points[i].score == 0) {
      ++i;
      continue;
    }
    uint32_t end = i + 1;
    while (end < list->count && points[end].score == 0) ++end;
    // A merge of 0 begins a symbol, other values join it. Between key points 3 and 23, point 4
    // gets 0, points 5 to 19 get 1 to 15, and point 20 begins again with 0. A single point in
    // between is left alone.
    for (uint32_t k = i + 1; end - i > 2 && k < end; ++k) points[k].merge = static_cast<uint8_t>((k - i - 1) % kMarks);
    i = end;
  }
}

// A path with few turns gets some symbols more, evenly spread: it may spell a long word.
void SeparateSome(RN5KDBTraceList* list) {
  constexpr uint32_t kFewKeyPoints = 6;
  constexpr uint32_t kEvery = 5;
  RN5KDBTracePoint* const points = list->points;
  const auto count = [&](auto test) {
    return static_cast<uint32_t>(std::count_if(points, points + list->count, test));
  };
  uint32_t separate = count([](const RN5KDBTracePoint& point) { return point.merge == 0; });
  if (separate >= kMaxInputSymbols ||
      count([](const RN5KDBTracePoint& point) { return point.score != 0; }) >= kFewKeyPoints) {
    return;
  }
  for (uint32_t i = 0; i < list->count && separate < kMaxInputSymbols;) {
    uint32_t end = i;
    while (end < list->count && points[end].merge != 0) ++end;
    const uint32_t length = end - i;
    if (length > kEvery) {
      // Cuts joined points into parts of about five: 15 of them give 2 extra symbols, at places 5
      // and 10. The loop runs only while a symbol is free, so the difference is at least 1.
      const uint32_t extra = std::min((length + kEvery - 1) / kEvery - 1, kMaxInputSymbols - separate);
      for (uint32_t k = 1; k <= extra; ++k) points[i + k * (length / (extra + 1))].merge = 0;
      separate += extra;
    }
    i = end + 1;
  }
}

}  // namespace

// Works in three rounds, each relying on the one before. First the points get their keys and the
// path is trimmed to the keys; then turns are measured, scored and thinned out until the key
// points are settled; last the crossed keys are put in, points of one key are reduced and the
// symbols are divided. Returns the length of the trimmed path in layout units, or 0 when no point
// is left.
float SelectKeyPoints(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  if (list->count == 0) return 0;
  const PathKeys keys(kdb, *list);
  for (uint32_t i = 0; i < list->count; ++i) {
    RN5KDBTracePoint& point = list->points[i];
    const bool isEnd = i == 0 || i + 1 == list->count;
    point.keyId = isEnd ? keys.atEnd(point.x, point.y) : keys.onWay(point.x, point.y);
    point.score = 1;
    // Where PathKeys picks another key than the one under the point, the point moves to the
    // nearest place on the chosen key.
    const bool slipped = point.keyId != _RN5KDB_KeyAtPoint(kdb, point.x, point.y);
    if (slipped && IsOnKey(point.keyId)) PutOnKey(FindKeyById(kdb, point.keyId)->rect, &point);
  }
  Renumber(list);
  InsertCrossedKeys(kdb, keys, list, true);
  RemovePointsBesideKeys(list);
  if (list->count == 0) return 0;
  // Waits for the trimming, so that the bonus goes to the ends that remain. A single point gets it
  // once.
  list->points[0].score += kKeyPointScore;
  if (list->count > 1) list->points[list->count - 1].score += kKeyPointScore;

  const float length = MeasureTurns(kdb, list);
  _RN5KDB_ScoreTurnPoints(kdb, list);
  KeepSharpestOfTurn(list);
  KeepOneOfNear(kdb, list);
  ClearAroundEnds(kdb, list);
  DropSlightTurns(list);

  Renumber(list);
  InsertCrossedKeys(kdb, keys, list, false);
  // Crossings took numbers like 201 and 202 side by side; a point refined from 201 would get 202
  // as well, so the gaps are opened again.
  Renumber(list);
  RefineAll(kdb, list);
  for (uint32_t i = 0; i < list->count; ++i) list->points[i].removed = !IsOnKey(list->points[i].keyId);
  _RN5KDB_RemoveFlaggedTracePoints(list);
  KeepOnePointOfKey(kdb, list);
  MarkCrossedKeys(list);
  SeparateSome(list);
  return length;
}
