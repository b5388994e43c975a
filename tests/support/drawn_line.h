// Characters written one after another, as a hand writes them: of uneven size, with uneven gaps.
#pragma once

#include <algorithm>
#include <vector>

#include "tests/support/drawn_character.h"

struct LineHand {
  double size = 90;  // of a character, in ink units
  double left = 30, top = 60;
  double leastGap = 0.05, mostGap = 0.33;  // in characters
  bool staysInPlace = false;               // each character is written over the one before
  double shake = 1;
};

struct DrawnLine {
  Ink ink;
  std::vector<int> ends;  // the stroke behind the last one of each character
};

// Adds a line to what is written already, without the pair that ends the ink.
inline void DrawLine(const std::vector<DrawnCharacter>& characters, const LineHand& hand, std::mt19937& random,
                     DrawnLine* line) {
  const auto between = [&](double low, double high) { return low + (high - low) * random() / 4294967295.; };
  constexpr double kDrawnSize = 614, kDrawnTop = 150, kStep = 5;
  double left = hand.left;
  int strokes = line->ends.empty() ? 0 : line->ends.back();
  for (const DrawnCharacter& character : characters) {
    Ink drawn = Draw(character, random, hand.shake);
    const double scale = hand.size * between(0.85, 1.15) / kDrawnSize;
    int start = 0xFFFF, end = 0;
    for (int i = 0; i < drawn.pairs(); ++i) {
      const int x = drawn.data()[2 * i];
      if (x == 0xFFFF) continue;
      start = std::min(start, x);
      end = std::max(end, x);
    }
    if (hand.staysInPlace) start = static_cast<int>(kDrawnTop);
    double lastX = -kStep, lastY = -kStep;
    for (int i = 0; i + 1 < drawn.pairs(); ++i) {
      const uint16_t* point = drawn.data() + 2 * i;
      if (point[0] == 0xFFFF) {
        line->ink.up();
        ++strokes;
        lastX = lastY = -kStep;
        continue;
      }
      const double x = std::max(left + (point[0] - start) * scale, 0.);
      const double y = std::max(hand.top + (point[1] - kDrawnTop) * scale, 0.);
      if (std::hypot(x - lastX, y - lastY) < kStep && point[2] != 0xFFFF) continue;  // a pen leaves fewer points
      line->ink.point(static_cast<int>(std::lround(x)), static_cast<int>(std::lround(y)));
      lastX = x;
      lastY = y;
    }
    line->ends.push_back(strokes);
    if (!hand.staysInPlace) left += (end - start) * scale + hand.size * between(hand.leastGap, hand.mostGap);
  }
}

inline DrawnLine DrawLine(const std::vector<DrawnCharacter>& characters, const LineHand& hand, std::mt19937& random) {
  DrawnLine line;
  DrawLine(characters, hand, random, &line);
  line.ink.end();
  return line;
}
