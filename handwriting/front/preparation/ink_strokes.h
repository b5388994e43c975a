// The strokes of raw ink, for the quick looks that come before recognition.
#pragma once

#include <algorithm>
#include <cstdint>

struct InkStroke {
  int left = 0xFFFF, right = 0, top = 0xFFFF, bottom = 0;
  int firstPoint = 0;
  int pointCount = 0;

  int centreX() const { return (left + right) / 2; }
  int centreY() const { return (top + bottom) / 2; }
  void extend(const InkStroke& other) {
    left = std::min(left, other.left);
    right = std::max(right, other.right);
    top = std::min(top, other.top);
    bottom = std::max(bottom, other.bottom);
  }
};

// Finds up to `capacity` strokes; one without points is none. Returns their number.
inline int FindInkStrokes(const uint16_t* ink, int pairCount, InkStroke* strokes, int capacity) {
  int found = 0;
  InkStroke open;
  for (int i = 0; i < pairCount && found < capacity; ++i) {
    const int x = ink[2 * i], y = ink[2 * i + 1];
    if (x != 0xFFFF) {
      open.extend({x, x, y, y, 0, 0});
      ++open.pointCount;
      continue;
    }
    if (open.pointCount) strokes[found++] = open;
    open = {};
    open.firstPoint = i + 1;
  }
  return found;
}
