// Scales the ink of a character and spaces its points evenly: closely for the counts of ink around a point, and some
// units apart for the pen's way.
#include <algorithm>
#include <cstdlib>
#include <cstring>

#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/memory/helpers.h"
#include "handwriting/hmm/korean/api.h"
#include "handwriting/hmm/korean/records.h"
#include "handwriting/hmm/records/ink_points.h"

namespace {

constexpr int32_t kHeight = 64;
constexpr int32_t kMinHeight = 10;
constexpr int32_t kMaxCoordinate = 32766;  // greater ones would read as pen lifts sooner or later
constexpr int32_t kMaxStep = 8, kMinStep = 3;
constexpr int32_t kNoStep = 1024;

static_assert(kInkAreaBytes == kKhwMaxPoints * sizeof(HmmPoint));

// From one point to the next, cut into equal parts.
struct Segment {
  HmmPoint start;
  int32_t dx, dy;
  int32_t length;  // the longer of both

  Segment(HmmPoint from, HmmPoint to)
      : start(from), dx(to.x - from.x), dy(to.y - from.y), length(std::max(std::abs(dx), std::abs(dy))) {}
  HmmPoint at(int32_t part, int32_t parts) const {
    const auto limited = [](int32_t value) { return static_cast<uint16_t>(std::clamp(value, 0, kMaxCoordinate)); };
    return {limited(start.x + part * dx / parts), limited(start.y + part * dy / parts)};
  }
};

class PointList {
 public:
  PointList(HmmPoint* points, uint32_t capacity) : points_(points), capacity_(capacity) {}
  void add(HmmPoint point) {
    if (count_ < capacity_) points_[count_++] = point;
  }
  void replaceLast(HmmPoint point) { points_[count_ - 1] = point; }
  bool full() const { return count_ == capacity_; }
  uint16_t count() const { return static_cast<uint16_t>(count_); }

 private:
  HmmPoint* points_;
  uint32_t capacity_;
  uint32_t count_ = 0;
};

// Calls `lift` for pen lifts and for the first point behind one, `line` for the way to every other point.
template <typename Lift, typename Line>
void Walk(const HmmPoint* points, uint32_t count, const PointList& target, Lift lift, Line line) {
  for (uint32_t i = 0; i < count && !target.full(); ++i) {
    if (i == 0 || IsPenUp(points[i]) || IsPenUp(points[i - 1])) {
      lift(points[i]);
    } else if (const Segment segment(points[i - 1], points[i]); segment.length > 0) {
      line(segment, points[i]);
    }
  }
}

bool Scale(HmmPoint* points, uint32_t count) {
  int32_t top = kKhwMaxPoints, bottom = 0;
  for (uint32_t i = 0; i < count; ++i) {
    if (IsPenUp(points[i])) continue;
    top = std::min<int32_t>(top, points[i].y);
    bottom = std::max<int32_t>(bottom, points[i].y);
  }
  const int32_t height = bottom - top;
  if (height < kMinHeight) return false;
  for (uint32_t i = 0; i < count; ++i) {
    if (IsPenUp(points[i])) continue;
    points[i].x = static_cast<uint16_t>(std::min(points[i].x * kHeight / height, kMaxCoordinate));
    points[i].y = static_cast<uint16_t>(std::min(points[i].y * kHeight / height, kMaxCoordinate));
  }
  return true;
}

uint16_t FillIn(const HmmPoint* points, uint32_t count, HmmPoint* dense) {
  PointList list(dense, kKhwMaxPoints);
  Walk(
      points, count, list, [&](HmmPoint point) { list.add(point); },
      [&](const Segment& segment, HmmPoint point) {
        for (int32_t k = 1; k < segment.length; ++k) list.add(segment.at(k, segment.length));
        list.add(point);
      });
  return list.count();
}

// False when there are too many points.
bool Resample(const HmmPoint* points, uint32_t count, HmmPoint* resampled, uint16_t* resampledCount) {
  PointList list(resampled, kKhwMaxPoints);
  int32_t step = kNoStep;  // to the last point, with those that were left out
  Walk(
      points, count, list,
      [&](HmmPoint point) {
        list.add(point);
        step = kNoStep;
      },
      [&](const Segment& segment, HmmPoint point) {
        if (segment.length < kMinStep && step < kMinStep) {
          list.replaceLast(point);
          step += segment.length;
          return;
        }
        const int32_t parts = segment.length > kMaxStep ? segment.length / kMaxStep + 1 : 1;
        for (int32_t k = 1; k < parts; ++k) list.add(segment.at(k, parts));
        list.add(point);
        step = segment.length / parts;
      });
  if (list.full()) return false;
  *resampledCount = list.count();
  return true;
}

}  // namespace

int16_t KhwHmmPreproc(uint16_t* ink, uint16_t* pointCount, HwrEngineState* engine) {
  hcrOffSetPntData(ink, *pointCount, 0, 0, 4096, 4096);
  HmmPoint* points = PointsOf(ink);
  if (!Scale(points, *pointCount)) return kKhwInkTooSmall;
  auto* copy = AreaOf<HmmPoint>(engine, kAreaKhwPoints);
  AreaOf<KhwHmmState>(engine, kAreaHmmParams)->denseCount =
      FillIn(points, *pointCount, AreaOf<HmmPoint>(engine, kAreaKhwDense));
  const uint32_t count = std::min<uint32_t>(*pointCount, kKhwMaxPoints);
  std::memcpy(copy, points, count * sizeof(HmmPoint));
  return Resample(copy, count, points, pointCount) ? int16_t{0} : kKhwInkTooLong;
}
