// A finger leaves a point every few milliseconds. Here a straight stretch of them becomes its two ends, and hooks and
// detours too small to be meant go.

#include <algorithm>
#include <cmath>

#include "engine/core/traces/path_list.h"
#include "engine/core/traces/steady_path.h"

namespace {

using core::SteadyPath;
using Point = core::PathPoint;

double SquaredDistance(const Point& a, const Point& b) { return (a.x - b.x) * (a.x - b.x) + (a.y - b.y) * (a.y - b.y); }

// The keyboard on the screen.
struct Frame {
  double left, top, right, bottom;

  explicit Frame(const RN5KDBInfo* kdb) {
    const RN5KDBPage& page = *kdb->currentPage;
    left = kdb->offsetX;
    top = kdb->offsetY;
    right = left + (kdb->screenWidth ? kdb->screenWidth : page.layoutWidth) - 1;
    bottom = top + (kdb->screenHeight ? kdb->screenHeight : page.layoutHeight) - 1;
  }
  bool contains(const Point& p) const { return p.x >= left && p.x <= right && p.y >= top && p.y <= bottom; }
  Point nearest(const Point& p) const {
    return {std::min(std::max(p.x, left), right), std::min(std::max(p.y, top), bottom)};
  }
};

// The straight line that fits some points best.
class Line {
 public:
  void add(const Point& p) {
    count_ += 1;
    x_ += p.x;
    y_ += p.y;
    xy_ += p.x * p.y;
    xx_ += p.x * p.x;
  }
  // False for points right above one another: any line through them is as good.
  bool solve() {
    const double determinant = count_ * xx_ - x_ * x_;
    slope_ = determinant == 0 ? 0 : (count_ * xy_ - x_ * y_) / determinant;
    offset_ = determinant == 0 ? 0 : (xx_ * y_ - x_ * xy_) / determinant;
    return determinant != 0;
  }
  double distance(const Point& p) const {
    return std::fabs(slope_ * p.x + offset_ - p.y) / std::sqrt(1 + slope_ * slope_);
  }
  // The point moved onto the line, unless that is far.
  Point place(const Point& p) const {
    constexpr double kFarSquared = 0.59289998;
    if (slope_ == 0) return p;
    const double across = p.y + p.x / slope_;
    const double x = (across - offset_) / (slope_ + 1 / slope_);
    const Point foot = {x, across - x / slope_};
    return SquaredDistance(p, foot) < kFarSquared ? foot : p;
  }

 private:
  double count_ = 0, x_ = 0, y_ = 0, xy_ = 0, xx_ = 0;
  double slope_ = 0, offset_ = 0;
};

// Encloses points by some of them: what is near a line to all its corners is so to every point.
class Outline {
 public:
  // False when there are too many corners for any line to be near them all.
  bool add(const Point& p) {
    if (count_ == kMost) keepCorners();
    if (count_ == kMost) return false;
    points_[count_++] = p;
    return true;
  }
  bool isNear(const Line& line, double distance) const {
    return std::all_of(points_, points_ + count_, [&](const Point& p) { return line.distance(p) <= distance; });
  }

 private:
  static constexpr uint32_t kMost = 128;

  // From left to right along one side, and back along the other, it turns to the same side at every corner.
  void keepCorners() {
    std::sort(points_, points_ + count_,
              [](const Point& a, const Point& b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
    const auto turns = [](const Point& a, const Point& b, const Point& c) {
      return (b.x - a.x) * (c.y - a.y) > (b.y - a.y) * (c.x - a.x);
    };
    Point corners[2 * kMost];
    uint32_t count = 0;
    for (uint32_t side = 0; side < 2; ++side) {
      const uint32_t first = count;
      for (uint32_t i = 0; i < count_; ++i) {
        while (count >= first + 2 && !turns(corners[count - 2], corners[count - 1], points_[i])) --count;
        corners[count++] = points_[i];
      }
      --count;  // the other side begins with it
      std::reverse(points_, points_ + count_);
    }
    std::copy_n(corners, count, points_);
    count_ = count;
  }

  Point points_[kMost];
  uint32_t count_ = 0;
};

struct Run {
  uint32_t end;
  Line line;
};

// How far the path goes on straight from a point. Points that lie off the line are passed over as long as the line
// misses the run's start, too.
Run FindRun(const SteadyPath& path, uint32_t first, const Point& anchor, bool anchorCounts, const Frame& frame) {
  constexpr double kOff = 0.7;
  Run run = {first, {}};
  Line line;
  Outline passed;
  if (anchorCounts) line.add(anchor);
  const bool startsInside = frame.contains(path.at(first));
  double before = 0;
  for (uint32_t j = first; j < path.count(); ++j) {
    const Point point = path.at(j);
    const double distance = SquaredDistance(anchor, point);
    if (distance < before) break;
    before = distance;
    if (j > first && SquaredDistance(path.at(j - 1), point) > distance) break;
    if (startsInside && !frame.contains(point)) break;
    line.add(point);
    if (!passed.add(point)) break;
    if (j > first && line.solve()) {
      if (line.distance(anchor) > kOff) continue;
      if (!passed.isNear(line, kOff)) break;
    }
    run = {j, line};
    if (!startsInside && frame.contains(point)) break;
  }
  run.line.solve();
  return run;
}

Point PlaceInside(const Line& line, const Point& point, const Frame& frame) {
  const Point placed = line.place(point);
  return frame.contains(point) ? frame.nearest(placed) : placed;
}

void Append(RN5KDBTraceList* list, const Point& point, uint32_t value) {
  RN5KDBTracePoint& added = list->points[list->count++];
  added = {};
  added.x = static_cast<float>(point.x);
  added.y = static_cast<float>(point.y);
  added.callerValue = value;
}

// False when the list is full before the path ends.
bool TakeStraightRuns(const SteadyPath& path, const Frame& frame, RN5KDBTraceList* list) {
  list->count = 0;
  for (uint32_t i = 0; i < path.count(); ++i) {
    if (list->count == kMaxTracePoints) return false;
    if ((path.count() < 3 && i == 0) || i + 1 == path.count()) {
      Append(list, path.at(i), path.value(i));
      continue;
    }
    RN5KDBTracePoint* last = list->count ? &list->points[list->count - 1] : nullptr;
    const Point start = last ? Point{last->x, last->y} : path.at(0);
    const Run run = FindRun(path, i, start, last && i > 0, frame);
    const Point placed = PlaceInside(run.line, start, frame);
    if (i == 0 && run.end != 0) {
      Append(list, placed, path.value(0));
    } else if (list->count > 1) {
      last->x = static_cast<float>((last->x + placed.x) / 2);
      last->y = static_cast<float>((last->y + placed.y) / 2);
    }
    Append(list, PlaceInside(run.line, path.at(run.end), frame), path.value(run.end));
    i = run.end;
  }
  return true;
}

void Remove(RN5KDBTraceList* list, uint32_t first, uint32_t count) {
  std::move(list->points + first + count, list->points + list->count, list->points + first);
  list->count -= count;
}

// A finger that comes down or lifts makes a short hook.
void RemoveHooks(RN5KDBTraceList* list, float small) {
  const RN5KDBTracePoint* points = list->points;
  const auto isHook = [small](float end, float next) { return end < small && next > 2 * end; };
  while (list->count >= 3 && isHook(core::Distance(points[0], points[1]), core::Distance(points[1], points[2]))) {
    Remove(list, 1, 1);
  }
  for (uint32_t n = list->count; n > 2; n = list->count) {
    const float end = core::Distance(points[n - 2], points[n - 1]);
    if (!isHook(end, core::Distance(points[n - 3], points[n - 2]))) return;
    Remove(list, n - 2, 1);
  }
}

// Behind point `s` the path turns back and forth within a small stretch: one point in its middle does, unless the path
// would then turn more than before. `joined` is the way that this point stands for already: without it a circle of many
// points would go bit by bit.
bool RemoveDetour(RN5KDBTraceList* list, uint32_t s, float small, float* joined) {
  constexpr float kMostGained = 20;  // degrees
  RN5KDBTracePoint* points = list->points;
  const uint32_t n = list->count;
  uint32_t steps = 0;
  float sum = *joined;
  for (;; ++steps) {
    if (s + 2 + steps >= n) return false;
    const float step = core::Distance(points[s + 1 + steps], points[s + 2 + steps]);
    if (sum + step > small) break;
    sum += step;
  }
  if (steps == 0) return false;
  const RN5KDBTracePoint& start = points[s];
  RN5KDBTracePoint& first = points[s + 1];
  const RN5KDBTracePoint& last = points[s + 1 + steps];
  const RN5KDBTracePoint& end = points[s + 2 + steps];
  if (core::Distance(start, end) < 2 * small) return false;

  RN5KDBTracePoint middle = first;
  middle.x = (first.x + last.x) / 2;
  middle.y = (first.y + last.y) / 2;
  float gained = 0;
  const auto compare = [&gained](float before, float after) {
    gained += std::max(std::fabs(after) - std::fabs(before), 0.0f);
  };
  compare(core::TurnBetween(start, first, last, end), core::TurnAt(start, middle, end));
  if (s > 0) compare(core::TurnAt(points[s - 1], start, first), core::TurnAt(points[s - 1], start, middle));
  if (s + 3 + steps < n) {
    const RN5KDBTracePoint& behind = points[s + 3 + steps];
    compare(core::TurnAt(last, end, behind), core::TurnAt(middle, end, behind));
  }
  if (gained > kMostGained) return false;
  first = middle;
  *joined = sum;
  Remove(list, s + 2, steps);
  return true;
}

void ToLayout(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  const RN5KDBPage& page = *kdb->currentPage;
  const auto convert = [](float value, uint16_t offset, uint16_t layout, uint16_t screen) {
    const float inside = value - offset;
    return screen ? inside * layout / screen : inside;
  };
  for (uint32_t i = 0; i < list->count; ++i) {
    RN5KDBTracePoint& point = list->points[i];
    point.x = convert(point.x, kdb->offsetX, page.layoutWidth, kdb->screenWidth);
    point.y = convert(point.y, kdb->offsetY, page.layoutHeight, kdb->screenHeight);
  }
}

}  // namespace

void _RN5KDB_FilterTracePoints(const RN5KDBInfo* kdb, RN5KDBTraceList* list, const uint32_t* points,
                               const uint32_t* values, uint32_t count) {
  const float small = _RN5KDB_ScreenKeyUnit(kdb, 5);
  const double key = core::MeanScreenKey(kdb);
  const Frame frame(kdb);
  if (!TakeStraightRuns(SteadyPath(points, values, count, key), frame, list)) {
    // A long way that never goes straight: with fewer points its end has room, too.
    TakeStraightRuns(SteadyPath(points, values, count, key, kMaxTracePoints), frame, list);
  }
  RemoveHooks(list, small);
  for (uint32_t s = 0; s + 3 < list->count; ++s) {
    float joined = 0;
    while (s + 3 < list->count && RemoveDetour(list, s, small, &joined)) {
    }
  }
  ToLayout(kdb, list);
}
