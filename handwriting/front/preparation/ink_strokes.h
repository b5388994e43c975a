// The strokes of raw ink, for the quick looks that come before recognition.
#pragma once

#include <algorithm>
#include <cstdint>

struct InkStroke {
  int left = INT16_MAX, right = INT16_MIN, top = INT16_MAX, bottom = INT16_MIN;
  int firstPoint = 0;
  int pointCount = 0;

  int width() const { return right + 1 - left; }
  int height() const { return bottom + 1 - top; }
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
    if (ink[2 * i] != 0xFFFF) {
      const int x = ink[2 * i], y = ink[2 * i + 1];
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
