/*
 * Copies, joins and pads strings of 16-bit units, and shifts ink in its own buffer.
 */
#include "handwriting/ground/memory/helpers.h"

#include <algorithm>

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
  constexpr uint16_t kPenUp = 0xFFFF;
  // The search starts at 4096, so ink that lies wholly beyond it is measured from 4096, not from
  // its own smallest x or y.
  uint16_t minX = 4096, minY = 4096;
  for (int32_t i = 0; i < pairCount; ++i) {
    if (ink[2 * i] == kPenUp) continue;
    minX = std::min(minX, ink[2 * i]);
    minY = std::min(minY, ink[2 * i + 1]);
  }
  // Ink that is in place already returns here, before its points are held against the limits.
  if (minX == targetX && minY == targetY) return 0;
  for (int32_t i = 0; i < pairCount; ++i) {
    uint16_t* pair = ink + 2 * i;
    if (pair[0] == kPenUp) continue;
    // With a smallest x of 40 and a target of 10, an x of 100 becomes 70.
    pair[0] = static_cast<uint16_t>(pair[0] + targetX - minX);
    pair[1] = static_cast<uint16_t>(pair[1] + targetY - minY);
    if (pair[0] > limitX || pair[1] > limitY) return -1;
  }
  return 0;
}
