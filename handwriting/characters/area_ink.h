// The shape of one character in the writing area, as the candidate rules measure it.
#pragma once

#include <cstdint>

struct WTBox {
  int32_t minX = 10000, minY = 10000, maxX = 0, maxY = 0;  // as they stand for no points

  int32_t width() const { return maxX - minX; }
  int32_t height() const { return maxY - minY; }
};

struct WTPoint {
  int32_t x = 0, y = 0;
};

// A run of 8-bit ink. The closing marks are part of it: its last point is the third pair from the end.
struct WTPairs {
  const uint8_t* pairs = nullptr;
  int32_t count = 0;

  WTPoint at(int32_t i) const { return {pairs[2 * i], pairs[2 * i + 1]}; }
  bool isMark(int32_t i) const { return pairs[2 * i] == 255; }
  bool isEnd(int32_t i) const { return pairs[2 * i] == 255 && pairs[2 * i + 1] == 255; }
  int32_t last() const { return count - 3; }
};

WTBox GetInkAreaRect(const WTPairs& ink);
// Stroke k with two marks behind it; empty when there is none.
WTPairs GetStroke(const WTPairs& ink, int32_t k);
WTBox GetStrokeRect(const WTPairs& ink, int32_t k);
int32_t GetStrokeNum(const WTPairs& ink);
// The longest way from a stroke's first point to its last, along x or y, both ends counted.
int32_t GetMaxStrokeLen(const WTPairs& ink);
// Whether the ink is a single stroke no larger than `size`.
bool IsDotStroke(const WTPairs& ink, int32_t size);
// Whether the lines lie unevenly between the box's top and bottom quarters, as in 6 and 7 but not in 1.
bool IsNotEqualYWay(const WTPairs& ink, const WTBox& box);

enum class WTHeight { kHigh = 1, kLow = 2, kMiddle = 3 };
// Where in the writing area a character with this box sits.
WTHeight SymbolWritePosition(const WTBox& box);

// The ink of a character with what nearly every rule asks for.
struct WTAreaInk : WTPairs {
  WTBox box;
  int32_t width, height;
  int32_t strokes;
  int32_t longestStroke;
  WTPoint first, end;

  WTAreaInk(const uint8_t* ink, int32_t pairCount);
  bool isDot() const;
  // Two strokes of one point each.
  bool isTwoTaps() const { return strokes == 2 && count == 5; }
  // A single line that runs along x.
  bool isFlatLine() const;
};
