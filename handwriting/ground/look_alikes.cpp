/*
 * Rewrites a candidate list in place: each code found in the look-alike table gives way to the
 * replacements that the range allows, the others stay, and twins are then moved next to each
 * other. Codes and scores move in step throughout.
 */
#include "handwriting/ground/look_alikes.h"

#include <algorithm>

#include "base/halving.h"
#include "handwriting/ground/engine_state.h"

namespace {

constexpr int32_t kListLength = 10;
constexpr uint16_t kNone = 0xFFFF;

// Characters that look the same: ten and "+", sun and say.
uint16_t TwinOf(uint16_t code) {
  switch (code) {
    case '+':
      return 0x5341;
    case 0x5341:
      return '+';
    case 0x65E5:
      return 0x66F0;
    case 0x66F0:
      return 0x65E5;
    default:
      return 0;
  }
}

void PutTwinsTogether(uint16_t* codes, uint16_t* scores, int32_t count) {
  for (int32_t i = 0; i < count; ++i) {
    const uint16_t twin = TwinOf(codes[i]);
    if (twin == 0) continue;
    // A twin at i + 1 is in place already. One further back moves up and those between shift by
    // one, keeping their order: ten, A, B, + becomes ten, +, A, B.
    for (int32_t j = i + 2; j < count; ++j) {
      if (codes[j] != twin) continue;
      std::rotate(codes + i + 1, codes + j, codes + j + 1);
      std::rotate(scores + i + 1, scores + j, scores + j + 1);
    }
  }
}

}  // namespace

void hcrInsertSimilarCandChar(const HwrEngineState* state, uint16_t* codes, uint16_t* scores) {
  const auto count = static_cast<int16_t>(state->lookAlikeCount);
  if (count <= 0 || state->lookAlikeTable == 0) return;
  const auto* table = state->dbImage.all<HwrLookAlike>(state->lookAlikeTable, static_cast<size_t>(count));
  if (table) SubstituteLookAlikes(table, count, state->rangeFlags, codes, scores);
}

void SubstituteLookAlikes(const HwrLookAlike* table, int32_t tableCount, uint16_t range, uint16_t* codes,
                          uint16_t* scores) {
  // One candidate may become several, so writing could overtake reading without this copy.
  uint16_t oldCodes[kListLength], oldScores[kListLength];
  int32_t oldCount = 0;
  for (; oldCount < kListLength && codes[oldCount] != kNone; ++oldCount) {
    oldCodes[oldCount] = codes[oldCount];
    oldScores[oldCount] = scores[oldCount];
  }
  int32_t count = 0;
  const auto put = [&](uint16_t code, uint16_t score) {
    // What no longer fits into 10 entries is dropped from the end.
    if (count == kListLength) return;
    codes[count] = code;
    scores[count++] = score;
  };
  for (int32_t i = 0; i < oldCount; ++i) {
    // Any of its records, when it has several.
    const auto hit = static_cast<int32_t>(
        FindByHalving(tableCount, [&](int64_t at) { return int32_t{oldCodes[i]} - table[at].code; }));
    if (hit < 0) {
      put(oldCodes[i], oldScores[i]);
      continue;
    }
    // The hit may be any record of the code; two steps each way reach all of them if there are up
    // to three. The candidate itself goes, even when the range allows none of its replacements.
    // Each replacement takes over its score.
    for (int32_t r = std::max(hit - 2, 0); r <= std::min(hit + 2, tableCount - 1); ++r) {
      if (table[r].code == oldCodes[i] && (table[r].rangeMask & range)) put(table[r].replacement, oldScores[i]);
    }
  }
  PutTwinsTogether(codes, scores, count);
  // A full list has no end mark, as there is no room for an eleventh entry.
  if (count < kListLength) codes[count] = scores[count] = kNone;
}
