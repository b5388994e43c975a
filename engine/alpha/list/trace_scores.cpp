/*
 * Judges words by the path of the finger, in two ways. ScoreTracedPaths compares the way from key
 * to key with the symbols of the trace and lowers the error score of exact words that fit, so it
 * has to run before error scores are turned into final ones. _RN5Vk_SearchTrace follows the stored
 * points again, gives each listed word a cost, and turns the costs into trace scores measured
 * against the cheapest word. Its key map, path and matcher lie in the work block and are filled in
 * that order, each from the ones before.
 */
#include "engine/alpha/list/trace_scores.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <numbers>

#include "engine/alpha/candidates/sel_list.h"
#include "engine/alpha/list/trace_capitals.h"
#include "engine/core/gestures/circles.h"
#include "engine/core/gestures/loops.h"
#include "engine/core/gestures/matcher.h"
#include "engine/core/symbols/class.h"

namespace {

constexpr uint32_t kForgiven = 3;  // errors
constexpr float kTurnsFactor = 10;

// A way over the keyboard: its length and the directions it takes, in eighths of a circle, each once until it turns.
struct Way {
  double length = 0;
  uint32_t count = 0;
  uint8_t directions[kAwMaxWord];

  void go(double dx, double dy) {
    const double step = std::hypot(dx, dy);
    // A step of no length has no direction; counted as one, a double letter would look like a
    // turn.
    if (step == 0) return;
    length += step;
    const double eighths = std::atan2(dy, dx) * 4 / std::numbers::pi;
    // The mask brings negative eighths into 0 to 7: straight towards smaller y is -2 and becomes
    // 6, and 4 and -4 both become 4.
    const uint8_t direction = static_cast<uint8_t>(static_cast<int32_t>(std::lround(eighths)) & 7);
    if (count > 0 && directions[count - 1] == direction) return;
    // Directions beyond the array are dropped, while the length still grows.
    if (count < kAwMaxWord) directions[count++] = direction;
  }

  bool turnsLike(const Way& other) const {
    const auto near = [](uint8_t a, uint8_t b) {
      // Counted around the circle: 0 and 7 are neighbours, as the difference comes out as 1 or 7.
      const uint32_t apart = (a - b) & 7;
      return apart <= 1 || apart == 7;
    };
    return count == other.count && std::equal(directions, directions + count, other.directions, near);
  }
};

Way WayOfWord(RN5WordSymbInfo* info, const RN5AWCandWord& word) {
  Way way;
  const RN5KDBKey* last = nullptr;
  for (uint32_t i = 0; i < word.wordLen; ++i) {
    const RN5KDBKey* key = _RN5KDBFindKeyForChar(info, word.symbols[i]);
    // A symbol without a key adds no step: the way goes on from the last key that was found.
    if (!key) continue;
    if (last) way.go(double{1} * key->centreX - last->centreX, double{1} * key->centreY - last->centreY);
    last = key;
  }
  return way;
}

// The symbols of a trace are the points where it turned or rested.
Way WayOfTrace(const RN5WordSymbInfo& info) {
  Way way;
  // The finger's real length, summed over all symbols including the first, takes the place of the
  // straight distances if there is one. The directions still come from the straight steps.
  double length = 0;
  for (uint32_t i = 0; i < info.count; ++i) {
    const RN5SymbRecord& symbol = info.symbols[i];
    length += symbol.traceLength;
    if (i == 0) continue;
    const RN5SymbRecord& before = info.symbols[i - 1];
    way.go(double{1} * symbol.tapX - before.tapX, double{1} * symbol.tapY - before.tapY);
  }
  if (length != 0) way.length = length;
  return way;
}

}  // namespace

void ScoreTracedPaths(const RN5AWListBuild& build) {
  constexpr double kShorter = -0.06;
  constexpr double kLonger = 0.09;
  const RN5WordSymbInfo& info = *build.info;
  const bool traced = std::all_of(info.symbols, info.symbols + info.count,
                                  [](const RN5SymbRecord& symbol) { return symbol.trace != 0; });
  // Without symbols all_of is true, but then the length is 0 and the function returns before it
  // divides by it.
  const Way trace = WayOfTrace(info);
  if (!traced || trace.length == 0) return;
  const RN5AWSelList& list = *build.cmn->selList;
  for (uint32_t i = 0; i < list.count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (!word.isExact) continue;
    const Way way = WayOfWord(build.info, word);
    // For a trace of length 1000, only words between 940 and 1090 go on, both limits excluded.
    const double difference = (way.length - trace.length) / trace.length;
    if (difference <= kShorter || difference >= kLonger) continue;
    // The right length takes off 3 errors and the right turns another 3. The result may go below
    // zero; ScoreFinally reads it as signed.
    word.errorScore -= kForgiven;
    if (!way.turnsLike(trace)) continue;
    word.errorScore -= kForgiven;
    word.traceScore *= kTurnsFactor;
  }
}

namespace {

constexpr float kBestScore = 1e9f;
constexpr float kLeastScore = std::numeric_limits<float>::min();
constexpr float kPower = 3.6f;

// One trace and nothing else, with all of its points.
bool IsSearchable(const RN5WordSymbInfo* info) {
  // After an overflow the stored points are no longer the whole trace, so it isn't searched.
  if (info->count == 0 || info->trace.overflow) return false;
  const uint8_t trace = info->symbols[0].trace;
  return trace != 0 && std::all_of(info->symbols, info->symbols + info->count,
                                   [trace](const RN5SymbRecord& symbol) { return symbol.trace == trace; });
}

// Follows the finger again. False for a path that is no gesture.
bool ReadPath(const RN5WordSymbInfo* info, const VkKeyMap& map, VkPathState* path) {
  const RN5TraceStore& store = info->trace;
  // The line is converted with the same map as the points, so that both can be compared.
  const int16_t exitLine = ToTraceUnits(map, 0, info->pageCopy.page.shiftMarginTop).y;
  uint32_t points = 0;
  for (uint32_t i = 0; i < std::min<uint32_t>(store.count, kMaxStoredTracePoints); ++i) {
    const RN5StoredTracePoint& stored = store.points[i];
    if (stored.trace != info->symbols[0].trace) continue;
    const VkPoint point = ToTraceUnits(map, stored.x, stored.y);
    // The first point of this trace starts the path and later ones extend it. Points of other
    // traces are skipped above and don't count.
    points++ == 0 ? StartPath(path, point, stored.callerValue, exitLine) : ExtendPath(path, point, stored.callerValue);
  }
  // A single point is no path; nothing is folded then.
  if (points < 2) return false;
  EndPath(path);
  FoldCircles(path);
  FoldExcursions(path, map.keyWidth, map.keyHeight);
  FindLoops(path, map.keyWidth);
  MergeEnd(path);
  return path->count >= 2 && !path->overflow;
}

// 0 for a word that the path doesn't spell. What the finger may pass over is tried both ways.
float _VkTrace_ScoreWord(const RN5AWLingInfo* ling, const VkTraceSearch& search, RN5AWCandWord* word) {
  const RN5WordSymbInfo* info = ling->lingCmnInfo->wordSymbInfo;
  const bool capitals = info->shiftGesture || info->capsGesture;
  const uint32_t length = std::min<uint32_t>(word->wordLen, kAwMaxWord);
  // The first symbol doesn't count: only marks further inside, as in "don't", give a second
  // spelling to try.
  const bool mayPassOver = length > 1 && std::any_of(word->symbols + 1, word->symbols + length, _RN5_IsFreeChar);
  VkWordQuery query, best;
  uint8_t cuts[kMaxQueryKeys], bestCuts[kMaxQueryKeys];
  float cost = 0;
  for (const bool lettersOnly : {false, true}) {
    if ((lettersOnly && !mayPassOver) || !_VkWordQuery_Build(search.map, word->symbols, length, lettersOnly, &query)) {
      continue;
    }
    // A cost of 0 means no match, not a perfect one. Otherwise the cheaper spelling wins, and at a
    // tie the full one, which is tried first.
    const float matched = _VkCSearchDB_MatchWord(search.matcher, search.map, query, cuts);
    if (matched == 0 || (cost != 0 && matched >= cost)) continue;
    cost = matched;
    if (!capitals) continue;
    // The next round writes over `query` and `cuts`, so the winner's are kept, but only when
    // capitals will need them.
    best = query;
    std::copy_n(cuts, query.count, bestCuts);
  }
  if (cost == 0 || !capitals) return cost;
  // The penalty is a share of the cost: 2 with a penalty of 0.25 becomes 2.5. The call may also
  // change letters of the word to capitals.
  return cost * (1 + _VkSearch_TraceCapitals(ling, search, best, bestCuts, word));
}

}  // namespace

bool _RN5Vk_SearchTrace(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5WordSymbInfo* info = cmn->wordSymbInfo;
  VkTraceSearch* search = cmn->workBlock->traceSearch;
  // The map must be set up before ReadPath uses it. On false no trace score has been touched, so
  // the caller can keep its other scores.
  if (!IsSearchable(info) || !SetUpKeyMap(&search->map, info, cmn->primaryLanguage, cmn->secondaryLanguage) ||
      !ReadPath(info, search->map, &search->path)) {
    return false;
  }
  const bool vowelsMayMiss = !cmn->options.tracesForChinese;  // there it would be another syllable
  PrepareMatcher(&search->matcher, search->map, search->path, vowelsMayMiss);

  const RN5AWSelList& list = *cmn->selList;
  // The lowest cost above 0. If it stays 0, no word matched, and the loop below doesn't divide by
  // it.
  float best = 0;
  for (uint32_t i = 0; i < list.count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(list, i);
    word.traceScore = _VkTrace_ScoreWord(ling, *search, &word);
    if (word.traceScore != 0 && (best == 0 || word.traceScore < best)) best = word.traceScore;
  }
  for (uint32_t i = 0; i < list.count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(list, i);
    const float cost = word.traceScore;
    // The cheapest word gets 1e9, one that costs twice as much about 8.2e7, as 2 to the power of
    // 3.6 is about 12.1. A word without a match ends at the smallest normal float instead of 0.
    const float score = cost == 0 ? 0 : kBestScore / std::pow(cost / best, kPower);
    word.traceScore = std::clamp(score, kLeastScore, kBestScore);
  }
  return true;
}
