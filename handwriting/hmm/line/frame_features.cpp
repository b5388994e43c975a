/*
 * Turns a line of pen points into rows of numbers for the decoder. ObserveLine works in the
 * caller's buffer: the integer measures of each frame are filled in, their changes added and all
 * of them scaled, then the straight stretches are worked out in scratch memory. Last, the chosen
 * numbers of each frame are packed as floats at the front of the same buffer. Frames and points
 * are kept in step by skipping pen lifts, and the code relies on a pen lift after the last stroke.
 */
#include "handwriting/hmm/line/frame_features.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <string_view>

#include "handwriting/hmm/records/fixed_root.h"

HmmFeatureSettings FeatureSettingsFor(uint16_t language) {
  return {static_cast<uint16_t>(language >= 11 && language <= 16 ? 24 : 21), 33};
}

namespace {

// Sums and products wrap at 32 bits; the models were trained with what comes out.
int32_t Wrapped(int64_t value) { return static_cast<int32_t>(static_cast<uint32_t>(value)); }
int32_t Times(int32_t a, int32_t b) { return Wrapped(int64_t{a} * b); }
int32_t Shifted(int32_t value, int by) {
  return by >= 0 ? static_cast<int32_t>(static_cast<uint32_t>(value) << by) : value >> -by;
}

// How far a sum can be shifted up. Below 0 it must go down.
int RoomAbove(int32_t value) {
  int room = 30;
  for (; value != 0 && value != -1; value >>= 2) room -= 2;
  return room;
}

// Brings `count` values, `stride` apart, to a mean of 0 and a deviation of 10,000.
void HmmFeatNormalize(int32_t* values, int count, int stride) {
  if (count == 0) return;
  uint32_t sum = 0, squares = 0;
  for (int i = 0; i < count; ++i) {
    const auto value = static_cast<uint32_t>(values[i * stride]);
    sum += value;
    squares += value * value;
  }
  const auto total = static_cast<int32_t>(sum), energy = static_cast<int32_t>(squares);
  // Shifting up by room keeps fractions in whole numbers. The deviation, being a root, carries
  // only half of that shift, so the values and the mean are brought to half as well. 1 and 3 have
  // a mean of 2 and a deviation of about 1.41, and become about -7071 and 7071.
  const int room = RoomAbove(energy);
  const int32_t mean = Shifted(total, room) / count;
  int32_t deviation = 1;
  if (count > 1) {
    const int32_t variance = Wrapped(int64_t{Shifted(energy, room)} - Times(total, mean)) / (count - 1);
    const int varianceRoom = RoomAbove(variance);
    deviation = std::max(1, Shifted(HmmFeatSqrt(Shifted(variance, varianceRoom)), -(varianceRoom / 2)));
  }
  const int32_t middle = Shifted(mean, -(room / 2));
  for (int i = 0; i < count; ++i) {
    int32_t& value = values[i * stride];
    value = Times(Wrapped(int64_t{Shifted(value, room / 2)} - middle), 10000) / deviation;
  }
}

// The decoder's numbers among the frame's values and, from kFeatures on, those of its straight stretch.
constexpr std::array<uint8_t, kObservation> kObserved = [] {
  constexpr std::string_view g_acSelectFtrId = "11111111110111100111111011010111001110101000010010010001101111";
  constexpr int kOffered = 59;
  std::array<uint8_t, kObservation> observed{};
  int position = 0, count = 0;
  for (int i = 0; i < kFeatures + kSubStrokeFeatures; ++i) {
    // Values skipped here have no mark in the string, so position moves only for the 62 others. A
    // change to this list would shift the meaning of the marks behind it.
    if (i == 4 || i == 7 || i == 38 || i == 40 || i == 43 || (i >= kOffered && i < kFeatures)) continue;
    if (g_acSelectFtrId[position++] == '1') observed[count++] = static_cast<uint8_t>(i);
  }
  return observed;
}();

int CountFrames(const HmmPoint* points, int count) {
  return static_cast<int>(std::count_if(points, points + count, [](HmmPoint point) { return !IsPenUp(point); }));
}

void AddChanges(HmmFrame* frames, int frameCount) {
  for (int f = 0; f < frameCount; ++f) {
    const HmmFrame &before = frames[std::max(f - 1, 0)], &behind = frames[std::min(f + 1, frameCount - 1)];
    // The first and last frames have one neighbour and take the plain difference: 10, 16, 30
    // change by 6, 10 and 14. A single frame changes by 0.
    const int divisor = f > 0 && f + 1 < frameCount ? 2 : 1;
    for (int k = 0; k < kMeasures; ++k) frames[f][kMeasures + k] = (behind[k] - before[k]) / divisor;
  }
}

}  // namespace

bool MeasureFrames(const HmmFeatureInk& ink, const HcrLineRect& rect, HmmFeatureSettings settings, HwrMemStack* scratch,
                   HmmFrame* frames) {
  if (!HmmExtractFeatColumn(ink, rect, scratch, frames) || !HmmExtractFeatDEF7(ink, rect, scratch, frames)) {
    return false;
  }
  HmmExtractFeat_online(ink, settings, frames);
  return true;
}

void StandardiseFrames(const HmmPoint* points, int count, HmmFrame* frames, int frameCount) {
  constexpr int kOfStroke = 3;  // the first values say how the pen moves, which depends on the stroke
  // Comes first, as the changes are taken from the raw measures and then scaled like the other
  // values.
  AddChanges(frames, frameCount);
  HmmFrame* stroke = frames;
  for (int i = 0, n = 0; i < count; ++i) {
    if (!IsPenUp(points[i])) {
      ++n;
      continue;
    }
    // A stroke is scaled when its pen lift is reached; without a lift at its end it would be
    // missed. Two lifts in a row give n = 0, which changes nothing.
    for (int k = 0; k < kOfStroke; ++k) HmmFeatNormalize(*stroke + k, n, kFeatures);
    stroke += n;
    n = 0;
  }
  for (int k = kOfStroke; k < kFeatures; ++k) HmmFeatNormalize(*frames + k, frameCount, kFeatures);
}

int ObserveLine(const HmmFeatureInk& ink, const HcrLineRect& rect, HmmFeatureSettings settings, HwrMemStack* scratch,
                float* out) {
  const int frameCount = CountFrames(ink.points, ink.count);
  HwrScratch straight(scratch, static_cast<uint32_t>(frameCount) * kSubStrokeFeatures * sizeof(float));
  // The upper limit also protects the fixed array in HmmSubStrokeFeat.
  if (frameCount == 0 || frameCount > kMaxFrames || !straight) return 0;
  auto* frames = reinterpret_cast<HmmFrame*>(out);
  std::memset(frames, 0, static_cast<size_t>(frameCount) * sizeof(HmmFrame));
  if (!MeasureFrames(ink, rect, settings, scratch, frames)) return 0;
  StandardiseFrames(ink.points, ink.count, frames, frameCount);
  HmmSubStrokeFeat(ink.points, ink.count, straight.as<float>(), frameCount);
  for (int f = 0; f < frameCount; ++f) {
    const float* subStroke = straight.as<float>() + f * kSubStrokeFeatures;
    // Collected aside first, because the packed rows lie over the frames: row 0 overwrites the
    // start of frame 0, from which it is still being read.
    float observed[kObservation];
    for (int i = 0; i < kObservation; ++i) {
      const int value = kObserved[i];
      observed[i] = value < kFeatures ? static_cast<float>(frames[f][value]) / 10000 : subStroke[value - kFeatures];
    }
    std::memcpy(out + f * kObservation, observed, sizeof(observed));  // never beyond the frame just read
  }
  return frameCount;
}

namespace {

// A run of points that a straight line from its first one fits.
struct SubStroke {
  int count = 1;
  float length = 0, deviation = 0, angle = 0;
};

class SubStrokeWalk {
 public:
  SubStrokeWalk(const HmmPoint* start) : start_(start) {}

  // Takes the next point if the line still fits.
  bool take(const HmmPoint* point) {
    const int a = point->x - start_->x, b = point->y - start_->y;
    const auto fa = static_cast<float>(a), fb = static_cast<float>(b);
    // Built as a copy, so that a refused point leaves the stretch as it was and can begin the next
    // one.
    SubStroke next = current;
    next.count = current.count + 1;
    next.angle = HwrHmmAtan2(fb, fa);
    if (current.count == 1) {
      next.length = static_cast<float>(a * a + b * b);
    } else if (a == 0 || std::abs(b) > 4000 * std::abs(a)) {
      if (!deviates(point, 0, 12, &next.deviation)) return false;
      next.length = static_cast<float>(std::abs(b));
    } else {
      const float slope = fb / fa;
      // deviates sums distances measured straight up or down. Divided by the root of slope squared
      // plus 1 they become distances from the line, so the limit of 12 is raised by that unit and
      // the sum brought back with it.
      const int unit = FastSqrt2(static_cast<uint32_t>((slope * slope + 1) * 256)) >> 4;
      if (!deviates(point, slope, static_cast<float>(12 * unit), &next.deviation)) return false;
      next.deviation /= static_cast<float>(unit);
      next.length = static_cast<float>(FastSqrt2(256 * static_cast<uint32_t>(a * a + b * b)) >> 4);
    }
    current = next;
    return true;
  }

  SubStroke current;

 private:
  // Sums how far the points between lie above or below the line; false when that passes the limit.
  bool deviates(const HmmPoint* end, float slope, float limit, float* sum) const {
    *sum = 0;
    // The line turns with each new end point, so the points between are measured anew each time.
    for (const HmmPoint* p = start_ + 1; p < end; ++p) {
      const auto dx = static_cast<float>(p->x - start_->x), dy = static_cast<float>(p->y - start_->y);
      *sum += std::abs(dy - slope * dx);
      if (*sum > limit) return false;
    }
    return true;
  }

  const HmmPoint* start_;
};

const std::array<float, 901> g_fHwrHmmAranList = [] {
  std::array<float, 901> tangents;
  for (int k = 0; k <= 900; ++k) tangents[k] = static_cast<float>(std::tan(k * 0.1 * M_PI / 180));
  return tangents;
}();

}  // namespace

float HwrHmmAtan2(float y, float x) {
  constexpr float kNothing = 0.000001f;
  // Straight up or down gives 90 in whole degrees, not 900.
  if (std::abs(x) < kNothing) return std::abs(y) < kNothing ? 0.0f : y > 0 ? 90.0f : -90.0f;
  if (std::abs(y) < kNothing) return x > 0 ? 0.0f : 180.0f;
  const float slope = y / x;
  // Both ends of the table are left out of the search, so tenths runs from 0 to 899.
  const auto above = std::upper_bound(g_fHwrHmmAranList.begin() + 1, g_fHwrHmmAranList.end() - 1, std::abs(slope));
  const int tenths = static_cast<int>(above - g_fHwrHmmAranList.begin()) - 1;
  int angle = slope < 0 ? -tenths : tenths;
  // 1805 is 180 degrees in tenths and 5 for rounding. For y 2 and x -1 the table gives 634, and
  // (1805 - 634) / 10 is 117.
  if (angle < 0 && y > 0) angle = (1805 - tenths) / 10;
  if (angle > 0 && y < 0) angle = (angle - 1805) / 10;
  return static_cast<float>(angle);
}

void HmmSubStrokeFeat(const HmmPoint* points, int count, float* out, int frameCount) {
  constexpr int kOwn = 4;  // the other half are changes from one stretch to the next
  std::fill_n(out, frameCount * kSubStrokeFeatures, 0.0f);
  float* frame = out;
  for (int i = 0; i < count;) {
    if (IsPenUp(points[i])) {
      ++i;
      continue;
    }
    SubStrokeWalk walk(points + i);
    // i isn't compared with count here: the pen lift behind each stroke stops the walk. A refused
    // point isn't passed over but starts the next stretch.
    for (++i; !IsPenUp(points[i]) && walk.take(points + i);) ++i;
    const SubStroke& s = walk.current;
    for (int k = 0; k < s.count; ++k, frame += kSubStrokeFeatures) {
      const float own[kOwn] = {static_cast<float>(s.count), s.length, s.deviation, s.angle};
      std::copy_n(own, kOwn, frame);
    }
  }

  // The first number of a frame is the size of its stretch, which tells where the next one starts.
  // The loop below writes only to the second half of a frame and leaves it intact.
  const auto lengthAt = [out](int f) { return static_cast<int>(out[f * kSubStrokeFeatures] + 0.5f); };
  const int first = lengthAt(0);
  // With fewer than three frames, or a single stretch, the changes stay 0.
  if (frameCount >= 3 && first < frameCount) {
    int before = 0;
    for (int f = 0; f < frameCount;) {
      const int length = lengthAt(f), behind = f + length;
      const bool isFirst = f == 0, isLast = behind >= frameCount;
      const float* from = out + (isFirst ? f : before) * kSubStrokeFeatures;
      const float* to = out + (isLast ? f : behind) * kSubStrokeFeatures;
      // Inside the line it is half the difference between both neighbours, at its ends the whole
      // difference to the one there is.
      const float factor = isFirst || isLast ? 1.0f : 0.5f;
      for (int k = 0; k < kOwn; ++k) {
        const float change = (to[k] - from[k]) * factor;
        for (int g = f; g < behind; ++g) out[g * kSubStrokeFeatures + kOwn + k] = change;
      }
      before = f;
      f = behind;
    }
  }

  int32_t values[kMaxFrames];
  for (int k = 0; k < kSubStrokeFeatures; ++k) {
    for (int f = 0; f < frameCount; ++f) values[f] = static_cast<int32_t>(out[f * kSubStrokeFeatures + k]);
    HmmFeatNormalize(values, frameCount, 1);
    for (int f = 0; f < frameCount; ++f) {
      out[f * kSubStrokeFeatures + k] = static_cast<float>(static_cast<double>(values[f]) / 10000.0);
    }
  }
}
