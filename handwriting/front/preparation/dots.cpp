#include "handwriting/front/preparation/dots.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/front/preparation/ink_strokes.h"
#include "handwriting/ground/engine_state.h"

namespace {

constexpr uint16_t kNoCharacter = 0xFFFF;

bool IsSingleTap(const uint16_t* ink, int pairCount) { return pairCount == 3 && ink[0] != 0xFFFF && ink[2] == 0xFFFF; }

// A few points close together. The end pair may follow them at once, without a stroke's end.
bool hcrIsSmallDot(const uint16_t* ink, int pairCount, int refSize) {
  InkStroke dot[2];
  if (pairCount > 6 || FindInkStrokes(ink, pairCount, dot, 2) != 1) return false;
  const int width = dot[0].right - dot[0].left, height = dot[0].bottom - dot[0].top;
  return width < 6 && height < 6 && 2 * width < refSize && 2 * height < refSize;
}

// One above the other.
bool hcrIsTwoDots(const uint16_t* ink, int pairCount, int refSize) {
  InkStroke dots[3];
  if (pairCount > 72 || FindInkStrokes(ink, pairCount, dots, 3) != 2) return false;
  for (int i = 0; i < 2; ++i) {
    const InkStroke& dot = dots[i];
    if (dot.pointCount > 2 || dot.right - dot.left > 3 || dot.bottom - dot.top > 3) return false;
  }
  const int size = refSize % 32768;
  const int down = dots[1].centreY() - dots[0].centreY();
  return down > 0 && down < 2 * size && std::abs(dots[1].centreX() - dots[0].centreX()) < size / 2;
}

// In a row, from left to right.
bool hcrIsThreeDots(const uint16_t* ink, int pairCount, int refSize) {
  InkStroke dots[4];
  if (FindInkStrokes(ink, pairCount, dots, 4) != 3) return false;
  for (int i = 0; i < 3; ++i) {
    const InkStroke& dot = dots[i];
    if (dot.right + 1 - dot.left >= refSize / 4 || dot.bottom + 1 - dot.top >= refSize / 4) return false;
    if (i == 0) continue;
    const InkStroke& last = dots[i - 1];
    if (last.right >= dot.left || dot.centreX() - last.centreX() >= refSize) return false;
    if (std::abs(dot.centreY() - last.centreY()) >= refSize / 4) return false;
  }
  return true;
}

}  // namespace

uint16_t hcrPreprocCheckDot(uint16_t language, uint16_t range, const uint16_t* ink, int pairCount, uint16_t refSize) {
  const bool punctuation = range & kRangeSymbols;
  if (punctuation && IsSingleTap(ink, pairCount)) return '.';
  if (!punctuation && hcrIsSmallDot(ink, pairCount, refSize)) return kNoCharacter;
  if (hcrIsTwoDots(ink, pairCount, refSize)) return punctuation ? ':' : kNoCharacter;
  if (!IsCjkLanguage(language) || !hcrIsThreeDots(ink, pairCount, refSize)) return 0;
  return range & kRangeMoreSymbols ? 0x2026 : kNoCharacter;
}

int CountTaps(const uint16_t* ink, int pairCount, int refSize) {
  constexpr int kMostTaps = 24;  // a line of them
  InkStroke strokes[kMostTaps + 1];
  const int count = FindInkStrokes(ink, pairCount, strokes, kMostTaps + 1);
  if (count > kMostTaps) return 0;
  int size = 0;
  for (int i = 0; i < count; ++i) size = std::max({size, strokes[i].width(), strokes[i].height()});
  if (size > std::max(refSize / 10, 1)) return 0;
  for (int i = 1; i < count; ++i) {
    const int across = std::abs(strokes[i].centreX() - strokes[i - 1].centreX());
    const int down = std::abs(strokes[i].centreY() - strokes[i - 1].centreY());
    if (std::max(across, down) < 3 * size) return 0;
  }
  return count;
}
