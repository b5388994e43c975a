#include "handwriting/ground/memory/helpers.h"

#include <algorithm>

#include "handwriting/ground/memory/engine_state.h"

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

// A record of the code, any of them when it has several; -1 when it has none.
int32_t FindLookAlike(const HwrLookAlike* table, int32_t tableCount, uint16_t code) {
  int32_t low = 0, high = tableCount - 1;
  while (low <= high) {
    const int32_t middle = (low + high) / 2;
    if (table[middle].code == code) return middle;
    if (table[middle].code < code) {
      low = middle + 1;
    } else {
      high = middle - 1;
    }
  }
  return -1;
}

void PutTwinsTogether(uint16_t* codes, uint16_t* scores, int32_t count) {
  for (int32_t i = 0; i < count; ++i) {
    const uint16_t twin = TwinOf(codes[i]);
    if (twin == 0) continue;
    for (int32_t j = i + 2; j < count; ++j) {
      if (codes[j] != twin) continue;
      std::rotate(codes + i + 1, codes + j, codes + j + 1);
      std::rotate(scores + i + 1, scores + j, scores + j + 1);
    }
  }
}

}  // namespace

uint16_t* hwr_wcscpy(uint16_t* destination, const uint16_t* source) {
  while ((*destination++ = *source++) != 0) {
  }
  return destination;
}

void hwr_wcscat(uint16_t* destination, const uint16_t* source) {
  while (*destination != 0) ++destination;
  hwr_wcscpy(destination, source);
}

void hwr_wcsncpy(uint16_t* destination, const uint16_t* source, uint16_t n) {
  uint16_t i = 0;
  for (; i < n && source[i] != 0; ++i) destination[i] = source[i];
  for (; i < n; ++i) destination[i] = 0;
}

int32_t hcrOffSetPntData(uint16_t* ink, int32_t pairCount, uint16_t targetX, uint16_t targetY, uint16_t limitX,
                         uint16_t limitY) {
  uint16_t minX = 4096, minY = 4096;
  for (int32_t i = 0; i < pairCount; ++i) {
    if (ink[2 * i] == kNone) continue;
    minX = std::min(minX, ink[2 * i]);
    minY = std::min(minY, ink[2 * i + 1]);
  }
  if (minX == targetX && minY == targetY) return 0;
  for (int32_t i = 0; i < pairCount; ++i) {
    uint16_t* pair = ink + 2 * i;
    if (pair[0] == kNone) continue;
    pair[0] = static_cast<uint16_t>(pair[0] + targetX - minX);
    pair[1] = static_cast<uint16_t>(pair[1] + targetY - minY);
    if (pair[0] > limitX || pair[1] > limitY) return -1;
  }
  return 0;
}

void hcrInsertSimilarCandChar(const HwrEngineState* state, uint16_t* codes, uint16_t* scores) {
  const auto count = static_cast<int16_t>(state->lookAlikeCount);
  if (count <= 0 || state->lookAlikeTable == 0) return;
  const auto* table = state->dbImage.all<HwrLookAlike>(state->lookAlikeTable, static_cast<size_t>(count));
  if (table) SubstituteLookAlikes(table, count, state->rangeFlags, codes, scores);
}

void SubstituteLookAlikes(const HwrLookAlike* table, int32_t tableCount, uint16_t range, uint16_t* codes,
                          uint16_t* scores) {
  uint16_t oldCodes[kListLength], oldScores[kListLength];
  int32_t oldCount = 0;
  for (; oldCount < kListLength && codes[oldCount] != kNone; ++oldCount) {
    oldCodes[oldCount] = codes[oldCount];
    oldScores[oldCount] = scores[oldCount];
  }
  int32_t count = 0;
  const auto put = [&](uint16_t code, uint16_t score) {
    if (count == kListLength) return;
    codes[count] = code;
    scores[count++] = score;
  };
  for (int32_t i = 0; i < oldCount; ++i) {
    const int32_t hit = FindLookAlike(table, tableCount, oldCodes[i]);
    if (hit < 0) {
      put(oldCodes[i], oldScores[i]);
      continue;
    }
    for (int32_t r = std::max(hit - 2, 0); r <= std::min(hit + 2, tableCount - 1); ++r) {
      if (table[r].code == oldCodes[i] && (table[r].rangeMask & range)) put(table[r].replacement, oldScores[i]);
    }
  }
  PutTwinsTogether(codes, scores, count);
  if (count < kListLength) codes[count] = scores[count] = kNone;
}
