#include "handwriting/post/structural/stroke_shapes.h"

#include <algorithm>
#include <cstdlib>

int16_t hcrGetMaxStrokeLen(const HcrPathSeg& seg, const HcrStrokeBox* boxes) {
  int longest = 0;
  for (int i = 0; i < seg.primCount; ++i) {
    const HcrStrokeBox& box = boxes[seg.prims[i]];
    longest = std::max({longest, box.width(), box.height()});
  }
  return static_cast<int16_t>(longest);
}

int hcrDotNum(const HcrStrokeBox* boxes, const HcrPathSeg& seg) {
  const int limit = std::max(2 * std::max(SegWidth(seg), SegHeight(seg)), 75);
  int dots = 0;
  for (int i = 0; i < seg.primCount; ++i) {
    const HcrStrokeBox& box = boxes[seg.prims[i]];
    dots += 25 * std::max(box.width(), box.height()) <= limit && box.pointCount < 4;
  }
  return dots;
}

bool hcrIsDotStroke(const uint16_t* points, int count, int size) {
  const uint16_t *first = points, *last = points + 2 * (count - 3);
  if (std::abs(last[0] - first[0]) > size || std::abs(last[1] - first[1]) > size) return false;
  int left = 0xFFFF, right = 0, top = 0xFFFF, bottom = 0;
  for (const uint16_t* p = first; p <= last; p += 2) {
    if (p[0] == 0xFFFF) continue;
    left = std::min<int>(left, p[0]);
    right = std::max<int>(right, p[0]);
    top = std::min<int>(top, p[1]);
    bottom = std::max<int>(bottom, p[1]);
  }
  return right - left < size && bottom - top < size;
}

WritePosition hcrSymbolWritePosition(const HcrPathSeg& seg, int bandTop, int bandBottom) {
  const int height = bandBottom - bandTop;
  const int middle = bandTop + height / 2;
  if (seg.bottom < middle && seg.top < bandTop + height / 5) return WritePosition::kHigh;
  if (seg.bottom > bandTop + 2 * height / 3 && seg.top > middle) return WritePosition::kLow;
  return WritePosition::kMiddle;
}

namespace {

// Lower than both neighbours, or higher.
bool IsExtreme(int before, int value, int after) {
  return (value < before && value < after) || (value > before && value > after);
}

}  // namespace

int TempInflectionPointCal(const uint16_t* points, int count, Axis axis) {
  if (count <= 6) return 0;
  const int spacing = std::max(3 * count, 60);
  auto value = [&](int i) { return points[2 * i + static_cast<int>(axis)]; };
  int turns = 0, previous = 0;
  for (int i = 2; i < count - 3; ++i) {
    if (!IsExtreme(value(i - 2), value(i), value(i + 2))) continue;
    if (turns > 0 && 20 * (i - previous) <= spacing) continue;
    ++turns;
    previous = i;
  }
  return turns;
}

int hcrVertExtremeNum(const StruChar& character, int strokeIndex) {
  int turns = 0, previous = 0;
  if (character.seg->primCount == 1) {
    const int count = character.inkLength;
    if (count < 21) return 0;
    auto y = [&](int i) { return character.ink[2 * i + 1]; };
    for (int i = 4; i < count - 12; ++i) {
      if (!IsExtreme(y(i), y(i + 5), y(i + 10))) continue;
      if (turns > 0 && i - previous <= std::max(0.2 * count, 5.0)) continue;
      ++turns;
      previous = i;
    }
    return turns;
  }
  const HcrStrokeBox& box = character.unit->boxes[strokeIndex];
  const int count = box.pointCount;
  if (character.seg->primCount < 2 || count <= 5) return 0;
  auto y = [&](int i) { return character.unit->ink[2 * i + 1]; };
  for (int i = box.firstPoint; i < box.firstPoint + count - 5; ++i) {
    const int a = y(i), v = y(i + 3), b = y(i + 5);
    if ((a < v && v < b) || (b < v && v < a)) continue;
    if (previous != 0 && 5 * (i - previous) <= std::max(count, 25)) continue;
    ++turns;
    previous = i;
  }
  return turns;
}

int hcrHoriExtremeNum(const uint16_t* points, int count) {
  if (count <= 16) return 0;
  int turns = 0, previous = 0;
  for (int i = 6; i < count - 10; ++i) {
    if (!IsExtreme(points[2 * i], points[2 * i + 10], points[2 * i + 20])) continue;
    if (turns > 0 && 5 * (i - previous) <= std::max(count, 50)) continue;
    ++turns;
    previous = i;
  }
  return turns;
}

namespace {

constexpr int64_t kTouching = 41;  // squared distance below which two points touch

// The squared distance of two points in a common row or column, give or take 3; -1 for others.
int64_t NearDistance(const uint16_t* p, const uint16_t* q) {
  const int64_t dx = p[0] - q[0], dy = p[1] - q[1];
  return std::abs(dx) <= 3 || std::abs(dy) <= 3 ? dx * dx + dy * dy : -1;
}

// Walks all ordered pairs of points of a stroke. Only a pair nearer than all before it counts, so the approach to a
// crossing counts, not the way out. `isApart` takes how many points lie between; a touching pair goes to `found`,
// which ends the walk by true.
template <typename IsApart, typename Found>
void FindReturns(const uint16_t* points, int count, IsApart isApart, Found found) {
  int64_t best = 1000;
  for (int i = 0; i < count; ++i) {
    for (int j = 0; j < count; ++j) {
      const int gap = std::abs(i - j);
      if (!isApart(gap)) continue;
      const int64_t distance = NearDistance(points + 2 * i, points + 2 * j);
      if (distance < 0 || distance >= best) continue;
      best = distance;
      if (distance < kTouching && found(gap)) return;
    }
  }
}

const uint16_t* PointsOf(const StruUnit& unit, const HcrStrokeBox& box) { return unit.ink + 2 * box.firstPoint; }

bool Overlap(const HcrStrokeBox& a, const HcrStrokeBox& b) {
  return a.left <= b.right && b.left <= a.right && a.top <= b.bottom && b.top <= a.bottom;
}

}  // namespace

bool CalCrossPoint(const StruUnit& unit, int strokeA, int strokeB) {
  const HcrStrokeBox &a = unit.boxes[strokeA], &b = unit.boxes[strokeB];
  if (strokeA == strokeB) {
    const int count = a.pointCount;
    bool crosses = false;
    FindReturns(
        PointsOf(unit, a), count, [&](int gap) { return 4 * gap > count; },
        [&](int gap) { return crosses = 10 * gap > std::max(3 * count, 20); });
    return crosses;
  }
  if (!Overlap(a, b)) return false;
  for (int i = 0; i < a.pointCount; ++i) {
    for (int j = 0; j < b.pointCount; ++j) {
      const int64_t distance = NearDistance(PointsOf(unit, a) + 2 * i, PointsOf(unit, b) + 2 * j);
      if (distance >= 0 && distance < kTouching) return true;
    }
  }
  return false;
}

namespace {

int CountReturns(const StruUnit& unit, int stroke, int share) {
  const HcrStrokeBox& box = unit.boxes[stroke];
  int returns = 0;
  FindReturns(
      PointsOf(unit, box), box.pointCount, [&](int gap) { return 5 * gap > share; },
      [&](int) {
        ++returns;
        return false;
      });
  return returns;
}

}  // namespace

int FarCrossPoint(const StruUnit& unit, int stroke) {
  return CountReturns(unit, stroke, 4 * unit.boxes[stroke].pointCount);
}

int NearCrossPoint(const StruUnit& unit, int stroke) {
  return CountReturns(unit, stroke, std::max<int>(unit.boxes[stroke].pointCount, 25));
}
