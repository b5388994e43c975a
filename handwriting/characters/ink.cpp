// Loads 8-bit ink into point arrays and normalises it: stretched to a 65 by 65 grid, then warped so that every part of
// the grid holds about as much line. Crowded corners gain room, empty ones lose it.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "handwriting/characters/matcher.h"

namespace {

constexpr int kBins = kWTGridMax + 1;
using Histogram = uint16_t[kBins];

bool IsMark(const uint8_t* pair) { return pair[0] == 255; }
bool IsPenUp(const uint8_t* pair) { return pair[0] == 255 && pair[1] == 0; }
bool IsEnd(const uint8_t* pair) { return pair[0] == 255 && pair[1] == 255; }

struct Box {
  int32_t minX = 255, minY = 255, maxX = -1, maxY = -1;

  void add(int32_t x, int32_t y) {
    minX = std::min(minX, x);
    maxX = std::max(maxX, x);
    minY = std::min(minY, y);
    maxY = std::max(maxY, y);
  }
  bool empty() const { return maxX < minX || maxY < minY; }
};

// Keeps every step-th pair, one pen-up between strokes and the end; answers the number of pairs kept.
int32_t ThinOut(uint8_t* ink, int32_t pairCount) {
  const int32_t step = (pairCount + kWTMaxPoints - 1) / kWTMaxPoints;
  int32_t kept = 0;
  for (int32_t i = 0; i < pairCount; ++i) {
    const uint8_t pair[2] = {ink[2 * i], ink[2 * i + 1]};
    const bool divides = IsPenUp(pair) && kept > 0 && !IsPenUp(ink + 2 * (kept - 1));
    if (i % step != 0 && !divides && !IsEnd(pair)) continue;
    ink[2 * kept] = pair[0];
    ink[2 * kept + 1] = pair[1];
    ++kept;
    if (IsEnd(pair)) return kept;
  }
  // A later pass may read this ink with the old count: it must not run into what thinning left behind.
  if (kept < pairCount) ink[2 * kept] = ink[2 * kept + 1] = 255;
  return kept;
}

Box ReadPoints(const uint8_t* ink, int32_t pairCount, WTInkWork* work) {
  Box box;
  bool open = false;
  const auto close = [&] {
    if (open) work->strokeStarts[++work->strokeCount] = work->pointCount;
    open = false;
  };
  for (const uint8_t* pair = ink; pair < ink + 2 * pairCount; pair += 2) {
    if (IsMark(pair)) {
      close();
      if (IsEnd(pair) || work->strokeCount == kWTMaxStrokes) break;
      continue;
    }
    const int32_t n = work->pointCount;
    if (open && work->x[n - 1] == pair[0] && work->y[n - 1] == pair[1]) continue;
    open = true;
    box.add(pair[0], pair[1]);
    work->x[n] = pair[0];
    work->y[n] = pair[1];
    if (++work->pointCount == kWTMaxPoints) {
      close();
      break;
    }
  }
  return box;
}

// Turns the points about the centre of their box and keeps them inside it.
Box Turn(const Box& box, int32_t slant, WTInkWork* work) {
  const auto fixed = [](double value) { return static_cast<int32_t>(std::lround(65536 * value)); };
  const double angle = slant * std::numbers::pi / 180;
  const int32_t sine = fixed(std::sin(angle)), cosine = fixed(std::cos(angle));
  const int32_t w = box.maxX - box.minX, h = box.maxY - box.minY;
  Box turned;
  for (int32_t i = 0; i < work->pointCount; ++i) {
    const int32_t u = work->x[i] - box.minX, v = work->y[i] - box.minY;
    const int32_t x = (u * cosine - v * sine + (w * 65536 + h * sine - w * cosine) / 2 + 32768) >> 16;
    const int32_t y = (v * cosine + u * sine + (h * 65536 - w * sine - h * cosine) / 2 + 32768) >> 16;
    work->x[i] = static_cast<uint8_t>(std::clamp(x, 0, w));
    work->y[i] = static_cast<uint8_t>(std::clamp(y, 0, h));
    turned.add(work->x[i], work->y[i]);
  }
  return turned;
}

void AddToSpan(Histogram& histogram, int32_t from, int32_t to, int32_t mass) {
  for (int32_t i = std::min(from, to); i <= std::max(from, to); ++i) {
    histogram[i] = static_cast<uint16_t>(histogram[i] + mass);
  }
}

// Each segment adds the same mass to both histograms, 5 a bin along its longer axis.
void CountLines(const WTInkWork& work, Histogram& hx, Histogram& hy) {
  constexpr int32_t kMass = 5;
  std::fill(hx, hx + kBins, uint16_t{6});
  std::fill(hy, hy + kBins, uint16_t{6});
  for (int32_t s = 0; s < work.strokeCount; ++s) {
    for (int32_t i = work.strokeStarts[s] + 1; i < work.strokeStarts[s + 1]; ++i) {
      const int32_t px = work.x[i - 1], py = work.y[i - 1], qx = work.x[i], qy = work.y[i];
      if (px == qx && py == qy) continue;
      const int32_t lx = std::abs(qx - px) + 1, ly = std::abs(qy - py) + 1;
      const int32_t across = (std::max(lx, ly) * 64 / std::min(lx, ly) * kMass + 32) >> 6;
      AddToSpan(hx, px, qx, lx > ly ? kMass : across);
      AddToSpan(hy, py, qy, lx > ly ? across : kMass);
    }
  }
}

// Bins with much line spread wider. All sums wrap at 16 bits.
void WTSmoothHistogram(Histogram& histogram) {
  static constexpr uint16_t kNarrow[] = {2, 4, 4, 8, 10, 8, 4, 4, 2};
  static constexpr uint16_t kWide[] = {4, 4, 4, 4, 5, 5, 5, 4, 4, 4, 4};
  Histogram smooth{};
  for (int32_t i = 0; i < kBins; ++i) {
    const bool narrow = histogram[i] <= 240;
    const uint16_t* kernel = narrow ? kNarrow : kWide;
    const int32_t reach = narrow ? 4 : 5;
    for (int32_t j = std::max(0, i - reach); j <= std::min(kBins - 1, i + reach); ++j) {
      smooth[j] = static_cast<uint16_t>(smooth[j] + uint32_t{histogram[i]} * kernel[j - i + reach]);
    }
  }
  std::copy(smooth, smooth + kBins, histogram);
}

// Turns the line density into a map from old to new coordinates.
void Accumulate(Histogram& histogram) {
  uint32_t total = 0, sum = 0;
  for (uint16_t bin : histogram) total += bin;
  for (uint16_t& bin : histogram) {
    sum += bin;
    bin = static_cast<uint16_t>(sum * kWTGridMax / std::max<uint32_t>(total, 1));
  }
  histogram[0] = 0;
  histogram[kWTGridMax] = kWTGridMax;
}

}  // namespace

int32_t WTLoadInk(uint8_t* ink, int32_t pairCount, int32_t slant, WTInkWork* work) {
  if (!ink || !work || pairCount < 1 || std::abs(slant) > 50) return kWTMatchArgument;
  work->width = work->height = work->strokeCount = work->pointCount = 0;
  work->strokeStarts[0] = 0;
  if (slant == 0 && pairCount > kWTMaxPoints) pairCount = ThinOut(ink, pairCount);

  Box box = ReadPoints(ink, pairCount, work);
  if (box.empty() || work->strokeCount == 0) return kWTBadShape;
  if (work->strokeStarts[work->strokeCount] != work->pointCount) return kWTStrokesUnclosed;
  if (slant != 0) box = Turn(box, slant, work);
  for (int32_t i = 0; i < work->pointCount; ++i) {
    work->x[i] = static_cast<uint8_t>(work->x[i] - box.minX);
    work->y[i] = static_cast<uint8_t>(work->y[i] - box.minY);
  }
  work->width = static_cast<int16_t>(box.maxX - box.minX + 1);
  work->height = static_cast<int16_t>(box.maxY - box.minY + 1);
  return kWTMatched;
}

int32_t NormalizeOnlineCharacter(uint8_t* ink, int32_t pairCount, int32_t slant, WTInkWork* work) {
  if (WTLoadInk(ink, pairCount, slant, work) < 1) return kWTStrokesUnclosed;

  // Both axes are stretched to the grid, but a very thin character keeps its proportions.
  int32_t width = work->width, height = work->height;
  if (width > 4 * height) {
    height = width;
  } else if (height > 4 * width) {
    width = height;
  }
  const int32_t dx = width < 3 ? 1 : width - 1, dy = height < 3 ? 1 : height - 1;
  for (int32_t i = 0; i < work->pointCount; ++i) {
    work->x[i] = static_cast<uint8_t>(work->x[i] * kWTGridMax / dx);
    work->y[i] = static_cast<uint8_t>(work->y[i] * kWTGridMax / dy);
  }

  Histogram hx, hy;
  CountLines(*work, hx, hy);
  WTSmoothHistogram(hx);
  WTSmoothHistogram(hy);
  Accumulate(hx);
  Accumulate(hy);
  for (int32_t i = 0; i < work->pointCount; ++i) {
    work->x[i] = static_cast<uint8_t>(hx[work->x[i]]);
    work->y[i] = static_cast<uint8_t>(hy[work->y[i]]);
  }
  return kWTMatched;
}
