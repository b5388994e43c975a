// A screen that asks for the finger hundreds of times a second sends a point for every unit of the way, or several.
// Between such points the trembling of a unit or so outweighs the way: a straight line seems to turn all the time. So
// points that lie close together become one in their middle, which hardly trembles.
#include "handwriting/front/preparation/thinning.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "handwriting/front/preparation/ink_strokes.h"
#include "handwriting/ground/memory/results.h"

namespace {

// Closer points are too close in writing of usual size.
constexpr int kSpacing = 3;
// Slow screens leave points about so far apart. Ink that is still too long with these is no writing.
constexpr int kWidestSpacing = 5;

// Parts of the writing's height, and of its points. They were measured on simulated pages of English, Chinese and
// Korean, small and large, from steady and trembling hands on screens of 60 to 240 reports a second, as
// `bench/accuracy.sh ink` does. In brackets is the row of it that tells best what a change does.
constexpr int kCloseInSmall = 8;  // small writing needs closer points [English, 240 points a second, small]
// In large writing the trembling still looks like turns at this distance. [none:
// the table has usual sizes]
constexpr int kCloseInLarge = 16;
constexpr int kApart = 12;             // how far apart the points of dense ink stay [English, 120 points a second]
constexpr double kDense = 2.0 / 3;     // so few points are left of dense ink [Chinese, 240 points a second]
constexpr double kDenseInLarge = 0.4;  // and so few of large writing [Chinese, 60 points a second, the finger rests]
// Usual ink is read as well there with fewer points. [English, 60 points a second, the finger rests]
constexpr double kDenseInEuropean = 0.85;

bool IsMark(const uint16_t* ink, size_t i) { return ink[2 * i] == 0xFFFF; }

// The end of the points that lie closer to the first one than the spacing. One alone a little farther away is a tremor.
size_t EndOfRun(const uint16_t* ink, size_t pairCount, size_t first, int spacing) {
  const auto isPoint = [=](size_t i) { return i < pairCount && !IsMark(ink, i); };
  const auto isWithin = [=](int distance, size_t i) {
    const int64_t dx = ink[2 * i] - ink[2 * first];
    const int64_t dy = ink[2 * i + 1] - ink[2 * first + 1];
    return dx * dx + dy * dy < distance * distance;
  };
  const auto isTremor = [=](size_t i) {
    return isWithin(2 * spacing, i) && isPoint(i + 1) && isWithin(spacing, i + 1);
  };
  size_t i = first + 1;
  while (isPoint(i) && (isWithin(spacing, i) || isTremor(i))) ++i;
  return i;
}

// A steady finger sends the same place again and again.
int CountPlaces(const uint16_t* ink, size_t first, size_t end) {
  int places = 1;
  for (size_t i = first + 1; i < end; ++i) {
    places += ink[2 * i] != ink[2 * i - 2] || ink[2 * i + 1] != ink[2 * i - 1];
  }
  return places;
}

// Of every other value.
uint16_t Mean(const uint16_t* values, size_t count) {
  double sum = 0;
  for (size_t i = 0; i < count; ++i) sum += values[2 * i];
  return static_cast<uint16_t>(std::lround(sum / static_cast<double>(count)));
}

// Writes a point for each run of them to `to`, which may be the ink itself, or only counts where it is null. A stroke
// still begins and ends where it did: beside the middle of its neighbours, such a point would make a tiny hook, so it
// stands for them.
size_t JoinRuns(const uint16_t* ink, size_t pairCount, int spacing, uint16_t* to) {
  size_t written = 0;
  bool inStroke = false;
  for (size_t first = 0, end = 0; first < pairCount; first = end) {
    const bool isMark = IsMark(ink, first);
    end = isMark ? first + 1 : EndOfRun(ink, pairCount, first, spacing);
    if (to) {
      const bool isLast = end == pairCount || IsMark(ink, end);
      const size_t from = inStroke && isLast ? end - 1 : first;
      const size_t count = inStroke && !isLast ? end - first : 1;
      to[2 * written] = Mean(ink + 2 * from, count);
      to[2 * written + 1] = Mean(ink + 2 * from + 1, count);
    }
    inStroke = !isMark;
    ++written;
  }
  return written;
}

// Whether the finger only taps, however long it rests.
bool AreTaps(const uint16_t* ink, size_t pairCount) {
  for (size_t i = 0, first = 0; i < pairCount; ++i) {
    if (IsMark(ink, i)) {
      first = i + 1;
    } else if (std::abs(ink[2 * i] - ink[2 * first]) >= kSpacing ||
               std::abs(ink[2 * i + 1] - ink[2 * first + 1]) >= kSpacing) {
      return false;
    }
  }
  return true;
}

size_t KeepFirstPoints(uint16_t* ink, size_t pairCount) {
  size_t written = 0;
  for (size_t i = 0; i < pairCount; ++i) {
    if (i > 0 && !IsMark(ink, i) && !IsMark(ink, i - 1)) continue;
    ink[2 * written] = ink[2 * i];
    ink[2 * written + 1] = ink[2 * i + 1];
    ++written;
  }
  return written;
}

// The mean height of the strokes, in which long ones count more and flat ones don't count.
int HeightOfWriting(const uint16_t* ink, size_t pairCount) {
  constexpr int kWithoutHeight = 8 * kSpacing;
  double sum = 0, points = 0;
  for (size_t first = 0, end = 0; first < pairCount; first = end + 1) {
    InkStroke stroke;
    for (end = first; end < pairCount && !IsMark(ink, end); ++end) {
      const int x = ink[2 * end], y = ink[2 * end + 1];
      stroke.extend({x, x, y, y, 0, 0});
    }
    if (end == first || stroke.width() >= 8 * stroke.height()) continue;
    const auto count = static_cast<double>(end - first);
    sum += count * stroke.height();
    points += count;
  }
  return points > 0 ? static_cast<int>(sum / points) : kWithoutHeight;
}

// Ink is dense where joining the close points leaves a smaller part of them than `dense`.
size_t ThinInk(uint16_t* ink, size_t pairCount, int widest, double dense) {
  const int height = HeightOfWriting(ink, pairCount);
  const int close = std::clamp(height / kCloseInSmall, 2, kSpacing);
  const auto leaves = [=](int spacing) {
    return static_cast<double>(JoinRuns(ink, pairCount, spacing, nullptr)) / static_cast<double>(pairCount);
  };
  const bool isDense = leaves(close) < dense || leaves(std::max(close, height / kCloseInLarge)) < kDenseInLarge;
  return isDense ? JoinRuns(ink, pairCount, std::max(close, std::min(height / kApart, widest)), ink) : pairCount;
}

}  // namespace

size_t JoinRests(uint16_t* ink, size_t pairCount) {
  // However slow it is, a steady finger passes fewer places so close together, unless it turns back there.
  constexpr int kRest = 6;
  size_t written = 0;
  for (size_t first = 0, end = 0; first < pairCount; first = end) {
    end = IsMark(ink, first) ? first + 1 : EndOfRun(ink, pairCount, first, kSpacing);
    if (CountPlaces(ink, first, end) < kRest) end = first + 1;
    const size_t middle = (first + end) / 2;
    ink[2 * written] = ink[2 * middle];
    ink[2 * written + 1] = ink[2 * middle + 1];
    ++written;
  }
  return written;
}

size_t ThinTaps(uint16_t* ink, size_t pairCount) {
  return AreTaps(ink, pairCount) ? KeepFirstPoints(ink, pairCount) : pairCount;
}

size_t ThinDenseInk(uint16_t* ink, size_t pairCount, int widest) {
  // Full stops and colons are told by their single points.
  if (AreTaps(ink, pairCount)) return KeepFirstPoints(ink, pairCount);
  return ThinInk(ink, pairCount, widest, kDense);
}

size_t JoinClosePoints(uint16_t* ink, size_t pairCount, int spacing) { return JoinRuns(ink, pairCount, spacing, ink); }

size_t ThinEuropeanInk(uint16_t* ink, size_t pairCount) {
  constexpr int kTiny = 2 * kCloseInSmall;  // such writing needs every point that it still has
  if (HeightOfWriting(ink, pairCount) < kTiny) return pairCount;
  return ThinInk(ink, pairCount, kWidestInWords, kDenseInEuropean);
}

size_t ThinLongInk(uint16_t* ink, size_t pairCount) {
  for (int spacing = kSpacing; pairCount > kMaxInkPairs && spacing <= kWidestSpacing; ++spacing) {
    pairCount = JoinRuns(ink, pairCount, spacing, ink);
  }
  return pairCount;
}
