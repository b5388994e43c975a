/*
 * Measures 8-bit ink for the candidate rules: boxes, strokes, lengths and the place in the writing
 * area. An x of 255 closes a stroke throughout. WTAreaInk takes the common measurements once, when
 * it is built, and keeps only a pointer to the pairs, so the ink must outlive it and stay
 * unchanged. The tests for dots and position also depend on the globals that WTSetGlobal fills.
 */
#include "handwriting/characters/area_ink.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/characters/state.h"

WTBox GetInkAreaRect(const WTPairs& ink) {
  WTBox box;
  for (int32_t i = 0; i < ink.count && !ink.isEnd(i); ++i) {
    if (ink.isMark(i)) continue;
    const WTPoint p = ink.at(i);
    box.minX = std::min(box.minX, p.x);
    box.minY = std::min(box.minY, p.y);
    box.maxX = std::max(box.maxX, p.x);
    box.maxY = std::max(box.maxY, p.y);
  }
  return box;
}

WTPairs GetStroke(const WTPairs& ink, int32_t k) {
  int32_t begin = 0;
  for (int32_t i = 0; i < ink.count && !ink.isEnd(i); ++i) {
    if (!ink.isMark(i)) continue;
    // The count takes in the mark and one pair more, so that last() lands on the stroke's final
    // point. Unless this is the last stroke, that extra pair is the next stroke's first point, so
    // GetStrokeRect takes 2 off again.
    if (k-- == 0) return {ink.pairs + 2 * begin, i - begin + 2};
    begin = i + 1;
  }
  return {};
}

WTBox GetStrokeRect(const WTPairs& ink, int32_t k) {
  WTPairs stroke = GetStroke(ink, k);
  stroke.count -= 2;
  return GetInkAreaRect(stroke);
}

int32_t GetStrokeNum(const WTPairs& ink) {
  int32_t strokes = 0;
  for (int32_t i = 0; i < ink.count; ++i) strokes += ink.isMark(i) && !ink.isEnd(i);
  return strokes;
}

int32_t GetMaxStrokeLen(const WTPairs& ink) {
  int32_t longest = 0, begin = 0;
  for (int32_t i = 0; i < ink.count && !ink.isEnd(i); ++i) {
    if (!ink.isMark(i)) continue;
    if (i > begin) {
      // Only the end points count, so a closed loop comes out short. From (10, 10) to (40, 20) the
      // length is max(31, 11) = 31.
      const WTPoint from = ink.at(begin), to = ink.at(i - 1);
      longest = std::max({longest, std::abs(to.x - from.x) + 1, std::abs(to.y - from.y) + 1});
    }
    begin = i + 1;
  }
  return longest;
}

bool IsDotStroke(const WTPairs& ink, int32_t size) {
  if (ink.last() < 0) return false;
  for (int32_t i = 0; i <= ink.last(); ++i) {
    if (ink.isMark(i)) return false;
  }
  const WTPoint from = ink.at(0), to = ink.at(ink.last());
  const WTBox box = GetInkAreaRect({ink.pairs, ink.last() + 1});
  return std::abs(to.x - from.x) <= size && std::abs(to.y - from.y) <= size && box.width() < size &&
         box.height() < size;
}

bool IsNotEqualYWay(const WTPairs& ink, const WTBox& box) {
  const int32_t quarter = box.height() / 4, topLine = box.minY + quarter, bottomLine = box.maxY - quarter;
  int32_t upper = 0, lower = 0, row = 0;
  const auto add = [&](int32_t weight) {
    if (row < topLine) {
      upper += weight;
    } else if (row > bottomLine) {
      lower += weight;
    }
  };
  for (int32_t i = 1; i < ink.count && !ink.isEnd(i); ++i) {
    if (ink.isMark(i) || ink.isMark(i - 1)) continue;
    const WTPoint from = ink.at(i - 1), to = ink.at(i);
    const int32_t ax = std::abs(to.x - from.x), ay = std::abs(to.y - from.y);
    // Flat moves weigh more per row, so that the sums follow the length of the line: ax = 9 and ay
    // = 4 give 10 * 256 / 5 >> 5 = 16, twice the 8 of a steep move.
    const int32_t weight = ay > ax || ax == 0 ? 8 : ((ax + 1) * 256 / (ay + 1)) >> 5;
    if (to.y > from.y) {
      for (row = from.y + 1; row <= to.y; ++row) add(weight);
    } else if (to.y < from.y) {
      for (row = to.y; row < from.y; ++row) add(weight);
    } else {
      add(weight);  // a level move counts at the row where the last slanted one stopped
    }
  }
  // At 8 per steep row, 11 more rows on one side make 88 and pass, while 10 make 80 and do not.
  return std::abs(upper - lower) > 87;
}

WTHeight SymbolWritePosition(const WTBox& box) {
  const int32_t top = g_WTWritingArea.top, bottom = g_WTWritingArea.bottom, height = bottom - top;
  const bool fullScreen = g_nFullScreenTag == 1;
  const int32_t upperLine = fullScreen ? top + 35 : top + height / 3;
  const int32_t lowerLine = fullScreen ? bottom - 35 : top + 2 * height / 3;
  const int32_t twoThirds = 2 * box.height() / 3;
  // y grows downwards. In an area from 0 to 176 without full screen the lines are 58 and 117: a
  // box from 10 to 70 gives 10 + 40 = 50 and is high, one from 100 to 160 gives 160 - 40 = 120 and
  // is low.
  if (box.minY + twoThirds < upperLine) return WTHeight::kHigh;
  return box.maxY - twoThirds <= lowerLine ? WTHeight::kMiddle : WTHeight::kLow;
}

// Pair 0 is read even when there are no points, so the ink must hold at least one pair.
WTAreaInk::WTAreaInk(const uint8_t* ink, int32_t pairCount)
    : WTPairs{ink, pairCount},
      box(GetInkAreaRect(*this)),
      width(box.width()),
      height(box.height()),
      strokes(GetStrokeNum(*this)),
      longestStroke(GetMaxStrokeLen(*this)),
      first(at(0)),
      end(at(std::max(last(), 0))) {}

bool WTAreaInk::isDot() const { return IsDotStroke(*this, g_WTDotSize); }

bool WTAreaInk::isFlatLine() const {
  return std::abs(first.x - end.x) > 3 * width / 4 && std::abs(first.y - end.y) < height / 4;
}
