#include "engine/alpha/list/trace_scores.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/alpha/candidates/sel_list.h"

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
    if (step == 0) return;
    length += step;
    const double eighths = std::atan2(dy, dx) * 4 / std::numbers::pi;
    const uint8_t direction = static_cast<uint8_t>(static_cast<int32_t>(std::lround(eighths)) & 7);
    if (count > 0 && directions[count - 1] == direction) return;
    if (count < kAwMaxWord) directions[count++] = direction;
  }

  bool turnsLike(const Way& other) const {
    const auto near = [](uint8_t a, uint8_t b) {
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
    if (!key) continue;
    if (last) way.go(double{1} * key->centreX - last->centreX, double{1} * key->centreY - last->centreY);
    last = key;
  }
  return way;
}

// The symbols of a trace are the points where it turned or rested.
Way WayOfTrace(const RN5WordSymbInfo& info) {
  Way way;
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
  const Way trace = WayOfTrace(info);
  if (!traced || trace.length == 0) return;
  const RN5AWSelList& list = *build.cmn->selList;
  for (uint32_t i = 0; i < list.count; ++i) {
    RN5AWCandWord& word = *SelLstWordAt(list, i);
    if (!word.isExact) continue;
    const Way way = WayOfWord(build.info, word);
    const double difference = (way.length - trace.length) / trace.length;
    if (difference <= kShorter || difference >= kLonger) continue;
    word.errorScore -= kForgiven;
    if (!way.turnsLike(trace)) continue;
    word.errorScore -= kForgiven;
    word.traceScore *= kTurnsFactor;
  }
}

// No keyboard gives traces yet.
void _RN5Vk_SearchTrace(RN5AWLingInfo*) {}
