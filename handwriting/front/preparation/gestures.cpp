// The stroke is resampled to even steps, every third point gives a direction, and the run of directions is compared
// with the five gestures. Fractions say how much of the stroke must keep to its course.
#include "handwriting/front/preparation/gestures.h"

#include <algorithm>
#include <cstdlib>
#include <initializer_list>

#include "handwriting/front/preparation/ink_strokes.h"
#include "handwriting/front/preparation/thinning.h"
#include "handwriting/ground/engine_state.h"

namespace {

constexpr uint16_t kSpace = 0x20, kBackspace = 0x08, kReturn = 0x0D, kTab = 0x09, kUpStroke = 0x02;
constexpr int kMaxPoints = 4095;
constexpr int kMaxSteps = 1365;

// Finds the one stroke of the ink; false when there are more, or none.
bool FindOnlyStroke(const HwrEngineState* state, InkStroke* stroke) {
  const uint16_t* ink = state->inkPoints;
  const int count = state->inkPointCount;
  int end = 0;
  while (end < count && ink[2 * end] != 0xFFFF) ++end;
  if (end + 1 >= count || ink[2 * end + 1] != 0) return false;
  if (ink[2 * end + 2] != 0xFFFF || ink[2 * end + 3] != 0xFFFF) return false;
  return FindInkStrokes(ink, end + 1, stroke, 1) == 1;
}

// Writes points 2 to 4 units apart; the number of them, or -1 when they are too many.
int Resample(const uint16_t* points, int count, uint16_t* out) {
  int taken = 0;
  int lastStep = 2;  // the way into the last taken point; the first one always stays
  for (int i = 0; i < count; ++i) {
    const uint16_t x = points[2 * i], y = points[2 * i + 1];
    int step = 2;
    if (taken > 0) {
      const int lastX = out[2 * taken - 2], lastY = out[2 * taken - 1];
      const int dx = x - lastX, dy = y - lastY;
      step = std::max(std::abs(dx), std::abs(dy));
      if (step == 0) continue;
      if (step == 1 && lastStep < 2) {
        step += lastStep;
        --taken;
      }
      const int inserted = step > 4 ? step / 4 : 0;
      if (taken + inserted >= kMaxPoints) return -1;
      for (int j = 1; j <= inserted; ++j, ++taken) {
        out[2 * taken] = static_cast<uint16_t>(lastX + dx * j / (inserted + 1));
        out[2 * taken + 1] = static_cast<uint16_t>(lastY + dy * j / (inserted + 1));
      }
    }
    out[2 * taken] = x;
    out[2 * taken + 1] = y;
    ++taken;
    lastStep = step;
  }
  return taken;
}

// The direction of a step, or -1 when it goes nowhere.
int Direction(int dx, int dy) {
  const int a = std::abs(dx), b = std::abs(dy);
  if (a == 0 && b == 0) return -1;
  const int vertical = dy > 0 ? 0 : 4, horizontal = dx > 0 ? 2 : 6;
  if (a == 0) return vertical;
  if (2 * b < a) return horizontal;
  if (2 * b == a || 3 * a <= 2 * b) return vertical;
  if (dx > 0) return dy > 0 ? 1 : 3;
  return dy > 0 ? 7 : 5;
}

int FindSteps(const uint16_t* points, int count, HcrGestureDir* steps) {
  int found = 0;
  for (int k = 0; k < (count + 1) / 3 - 1; ++k) {
    const uint16_t* from = points + 6 * k;
    const uint16_t* to = from + 6;
    const int code = Direction(to[0] - from[0], to[1] - from[1]);
    if (code < 0) continue;
    steps[found++] = {static_cast<int16_t>(code), static_cast<int16_t>(from[0]), static_cast<int16_t>(from[1])};
  }
  return found;
}

struct Shape {
  const HcrGestureDir* steps;
  int count;
  int width, height;
  bool wide;   // the stroke is long enough to be meant
  bool rises;  // it ends above its start

  // The end of the run of steps from `at` on whose codes are in the set.
  int runEnd(int at, std::initializer_list<int> codes) const {
    while (at < count && std::find(codes.begin(), codes.end(), steps[at].code) != codes.end()) ++at;
    return at;
  }
  int countCode(int from, int to, int code) const {
    int found = 0;
    for (int i = from; i < to; ++i) found += steps[i].code == code;
    return found;
  }
  // Steps of the code behind which the stroke goes right, and up (-1) or down (1).
  int countTurning(int from, int to, int code, int vertical) const {
    int found = 0;
    for (int i = from; i < to && i + 1 < count; ++i) {
      const HcrGestureDir &step = steps[i], &next = steps[i + 1];
      found += step.code == code && next.x > step.x && (next.y - step.y) * vertical > 0;
    }
    return found;
  }
};

// Down, then left.
bool IsReturn(const Shape& s) {
  const int down = s.runEnd(0, {0, 1, 7});
  int straight = s.countCode(0, down, 0);
  if (down <= 3 || down >= 0.6 * s.count || straight <= 1) return false;
  const int end = s.runEnd(down, {6, 7, 5});
  straight += s.countCode(down, end, 6);
  return end >= s.count - 3 && straight > 0.7 * s.count;
}

// Up to the right and down to the right, like a roof.
bool IsCaret(const Shape& s) {
  const int up = s.runEnd(0, {3, 4, 2});
  if (up <= 0.3 * s.count || up >= 0.7 * s.count) return false;
  const int end = s.runEnd(up, {1, 2, 0});
  const int straight =
      s.countCode(0, up, 3) + s.countTurning(0, up, 4, -1) + s.countCode(up, end, 1) + s.countTurning(up, end, 0, 1);
  return end >= s.count - 3 && straight > 0.6 * s.count && s.wide;
}

// Up, then right.
bool IsTab(const Shape& s) {
  const int up = s.runEnd(0, {3, 4});
  const int straight = s.countCode(0, up, 4);
  if (up <= 0.3 * s.count || up >= 0.6 * s.count || straight <= 1) return false;
  const int end = s.runEnd(up, {1, 2, 3});
  return end == s.count && straight + s.countCode(up, end, 2) > 0.5 * s.count;
}

// A short one has no steps: only its ends tell it from a dot that slipped down.
bool IsUpStroke(const Shape& s) { return s.rises && s.runEnd(0, {3, 4, 5}) == s.count && 3 * s.width < s.height; }

// A level line to the right, bent once at most.
bool IsLine(const Shape& s) {
  if (s.count <= 5 || s.runEnd(0, {1, 2, 3}) != s.count || 3 * s.height >= s.width) return false;
  int changes = 0;
  for (int i = 1; i < s.count; ++i) changes += s.steps[i].code != s.steps[i - 1].code;
  return changes <= 1;
}

// The key that the stroke means, or 0. The tests run on and replace one another.
uint16_t FindGesture(const Shape& s, bool chinese) {
  const bool backspace = s.wide && hcrIsBackspaceStroke(s.steps, s.count);
  if (s.count >= 1 && s.count <= 9 && s.wide) return backspace ? kBackspace : 0;
  uint16_t key = IsReturn(s) ? kReturn : 0;
  if (IsCaret(s)) key = kSpace;
  if (backspace) key = kBackspace;
  if (IsTab(s)) key = kTab;
  if (IsUpStroke(s)) key = kUpStroke;
  if (IsLine(s)) key = chinese ? 0 : kSpace;  // in Chinese a level line is a character
  return key;
}

}  // namespace

bool GesturesApply(const HwrEngineState& state) {
  const bool chinese = state.language == kLanguageSimplified || state.language == kLanguageTraditional;
  return chinese ? state.rangeFlags & 0x0080 : state.language <= 17 && state.rangeFlags & 0x0020;
}

bool hcrIsBackspaceStroke(const HcrGestureDir* steps, int count) {
  // A long stroke may start and end with a hook.
  const bool isShort = count >= 1 && count <= 9;
  const int start = isShort ? 0 : 2;
  int left = 0;
  int at = start;
  for (; at < count && steps[at].code >= 5 && steps[at].code <= 7; ++at) left += steps[at].code == 6;
  return at >= count - (isShort ? 1 : 2) && left > 0.7 * count;
}

int16_t hcrRecogGesture(HwrEngineState* state) {
  uint16_t* result = state->resultBuffer;
  result[0] = 0;
  InkStroke stroke;
  if (!GesturesApply(*state) || !FindOnlyStroke(state, &stroke)) return kHwrOk;

  // On a copy: what is no gesture is read with all of its points. The finger trembles, rests where it lands or stops,
  // and may leave a hook there: only the way as a whole counts. Level lines keep more of their points: wider gaps would
  // be filled in, so that a short line, which means nothing, would pass for a long one.
  uint16_t apart[2 * kMaxInkPairs];
  const auto pairCount = static_cast<size_t>(stroke.pointCount) + 1;  // with the end of the stroke
  std::copy_n(state->inkPoints, 2 * pairCount, apart);
  const int spacing = std::max({2, stroke.width() / 20, stroke.height() / 12});
  const size_t apartCount = JoinClosePoints(apart, pairCount, spacing) - 1;
  uint16_t* points = AreaOf<uint16_t>(state, kAreaInkWork);
  const int pointCount = Resample(apart, static_cast<int>(apartCount), points);
  if (pointCount < 0) return kHwrOk;
  HcrGestureDir steps[kMaxSteps];
  const int stepCount = FindSteps(points, pointCount, steps);

  const int span = stroke.right - stroke.left;
  const auto y = [state](int point) { return state->inkPoints[2 * point + 1]; };
  const Shape shape{steps,
                    stepCount,
                    span + 1,
                    stroke.bottom - stroke.top + 1,
                    span > std::max(state->refSize / 5, 7),
                    y(stroke.pointCount - 1) < y(0)};
  if (const uint16_t key = FindGesture(shape, IsChineseLanguage(state->language))) {
    result[0] = key;
    result[1] = 0xFFFF;
    result[2] = 0;
  }
  return kHwrOk;
}
