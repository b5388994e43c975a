// A turn is meant when the path bends more in one place than right before and behind it.
//
// The path passes by in samples a tenth of a key apart. Three windows lie over the last 43 of them; the one in the
// middle shows the bend, the outer ones how curved the way is there anyway.

#include <algorithm>
#include <cmath>

#include "engine/core/traces/path_list.h"

namespace {

constexpr uint32_t kOuter = 17, kMiddle = 9;
constexpr uint32_t kSamples = kOuter + kMiddle + kOuter;
constexpr uint32_t kCentre = kOuter + kMiddle / 2;  // samples since
constexpr float kTurn = 0.88f;
constexpr uint8_t kHighestRun = 255;

class Windows {
 public:
  void push(float angle, RN5KDBTracePoint* point, bool isEnd) {
    const Sample sample = {angle, point, isEnd};
    entry_ += angle - at(kOuter - 1).angle;
    middle_ += at(kOuter - 1).angle - at(kOuter + kMiddle - 1).angle;
    exit_ += at(kOuter + kMiddle - 1).angle - at(kSamples - 1).angle;
    newest_ = (newest_ + kSamples - 1) % kSamples;
    samples_[newest_] = sample;
    judge();
  }
  // Nothing changes any more once all samples are empty.
  void pushEmpty(uint32_t count) {
    for (count = std::min(count, kSamples); count > 0; --count) push(0, nullptr, false);
  }
  // Every point has passed the centre.
  void drain() { pushEmpty(kOuter + kMiddle); }
  void clear() {
    std::fill_n(samples_, kSamples, Sample{});
    entry_ = middle_ = exit_ = 0;
    before_ = 0;
  }

 private:
  struct Sample {
    float angle;
    RN5KDBTracePoint* point;  // null for one put in between
    bool isEnd;               // of the path
  };

  const Sample& at(uint32_t age) const { return samples_[(newest_ + age) % kSamples]; }

  void judge() {
    const double around = std::fabs(entry_ / kOuter) + std::fabs(exit_ / kOuter);
    const double bend = std::max(std::fabs(middle_ / kMiddle) - around / 4, 0.0);
    const float score = static_cast<float>(bend * bend);
    if (score >= kTurn && before_ < kTurn) run_ = run_ == kHighestRun ? uint8_t{1} : static_cast<uint8_t>(run_ + 1);
    before_ = score;
    const Sample& centre = at(kCentre);
    if (!centre.point) return;
    RN5KDBTracePoint& point = *centre.point;
    point.turnScore = score;
    point.run = 0;
    if (centre.isEnd) return;
    if (score >= kTurn) {
      point.score += kKeyPointScore;
      point.run = run_;
    } else {
      point.score = 0;
    }
  }

  Sample samples_[kSamples] = {};
  uint32_t newest_ = 0;
  double entry_ = 0, middle_ = 0, exit_ = 0;  // sums of angles
  float before_ = 0;
  uint8_t run_ = 1;
};

}  // namespace

void _RN5KDB_ScoreTurnPoints(const RN5KDBInfo* kdb, RN5KDBTraceList* list) {
  const float spacing = _RN5KDB_ScreenKeyUnit(kdb, 10);
  Windows windows;
  for (uint32_t i = 0; i < list->count; ++i) {
    RN5KDBTracePoint& point = list->points[i];
    if (point.keyId == kOutsideLayout) {
      windows.drain();
      windows.clear();
      point.score = 0;
      point.run = 0;
      continue;
    }
    windows.push(point.turnAngle, &point, i == 0 || i + 1 == list->count);
    uint32_t between = 0;
    for (float left = point.stepLength; left > 1.5f * spacing && between < kSamples; left -= spacing) ++between;
    windows.pushEmpty(between);
  }
  windows.drain();
}
