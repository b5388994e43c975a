// A character as the rules see it: its strokes with their ends, its neighbours, its place in the line.
//
// Rules are comparisons of such lengths. Whatever isn't there (a third stroke, a neighbour) reads as 0.
#pragma once

#include <cstdint>
#include <cstdlib>

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/structural/stroke_boxes.h"
#include "handwriting/post/structural/stroke_shapes.h"

// Where a stroke begins or ends, also as seen from the sides of its box.
struct StrokeEnd {
  int x, y;
  int fromLeft, fromRight, fromTop, fromBottom;
};

struct Stroke {
  Stroke() = default;
  Stroke(const StruChar& character, int place);

  int left = 0, right = 0, top = 0, bottom = 0, width = 0, height = 0;
  int index = 0;  // among the strokes of the unit
  int points = 0;
  int firstPoint = 0;  // in the working ink
  bool isTopMark = false;
  StrokeEnd start = {}, end = {};

  int size() const { return width > height ? width : height; }
  // From its start to its end.
  int dx() const { return end.x - start.x; }
  int dy() const { return end.y - start.y; }
  int spanX() const { return std::abs(dx()); }
  int spanY() const { return std::abs(dy()); }
  bool runsRight() const { return dx() > 0; }
  bool runsLeft() const { return dx() < 0; }
  bool runsDown() const { return dy() > 0; }
  bool runsUp() const { return dy() < 0; }
  // Between the lower left and the upper right, or between the upper left and the lower right.
  bool isSlash() const { return (runsLeft() && runsDown()) || (runsRight() && runsUp()); }
  bool isBackslash() const { return (runsRight() && runsDown()) || (runsLeft() && runsUp()); }
  bool isAbove(const Stroke& other) const { return bottom < other.top; }
  const StrokeEnd& upperEnd() const { return runsDown() ? start : end; }
  const StrokeEnd& lowerEnd() const { return runsDown() ? end : start; }
  const StrokeEnd& leftEnd() const { return runsLeft() ? end : start; }
  const StrokeEnd& rightEnd() const { return runsLeft() ? start : end; }
};

struct Neighbour {
  Neighbour() = default;
  explicit Neighbour(const HcrPathSeg& seg);
  explicit operator bool() const { return exists; }

  bool exists = false;
  int left = 0, right = 0, top = 0, bottom = 0, height = 0;
  int strokes = 0;
  uint16_t code = 0;  // its best candidate
};

struct CharMeasures {
  explicit CharMeasures(const StruChar& character);

  const StruChar& character;
  const StruUnit& unit;
  const HwrEngineState& engine;
  HcrPathSeg& seg;
  uint16_t* codes;

  int left, right, top, bottom, width, height;
  int strokes;
  Stroke first, second, third, beforeLast, last;

  int place, pathLength;  // which character of how many
  Neighbour previous, next;
  // The line, and the small letters in it (see StruUnit).
  int extentTop, extentBottom, extent;
  int bandTop, bandBottom, bandHeight;
  int unitStrokes;

  int areaWidth, areaHeight, refSize;
  uint16_t language, range;

  // Neither the gathered ink of another character nor anything else is in the unit.
  bool isWholeUnit() const { return character.inkLength == unit.inkLength; }
  bool isLast() const { return place == pathLength - 1; }
  // The first candidate of another character of the path; 0 where there is none.
  uint16_t codeAt(int index) const;

  // Whether the first two strokes stand one above the other and pass a test of the upper and the lower one.
  template <typename Test>
  bool isStacked(Test test) const {
    return (first.isAbove(second) && test(first, second)) || (second.isAbove(first) && test(second, first));
  }

  // The character's points, over all strokes; each stroke's end mark takes a place, too.
  bool hasPoint(int i) const { return i >= 0 && i < character.inkLength - 2; }
  int pointX(int i) const { return character.ink[2 * i]; }
  int pointY(int i) const { return character.ink[2 * i + 1]; }
  // The first point on the upper edge of the box; -1 when there is none.
  int highestPoint() const;
  // The pen gets there in the first half of the ink.
  bool reachesTopEarly() const { return 2 * highestPoint() <= character.inkLength; }
  // The points from one to another go strictly up along an axis. They don't when one is missing.
  bool rises(Axis axis, int from, int to, int step = 1) const;
};
