// The slope is that of the straight line through the centres of gravity of a few upright slices of the ink. Turning by
// it is done as two shears, which keeps the lengths of flat strokes.
#include "handwriting/front/preparation/deskew.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/ground/memory/helpers.h"

namespace {

constexpr int kMaxSlices = 16;
constexpr int kMaxCoordinate = 4096;
constexpr uint16_t kPenUp = 0xFFFF;

struct LineBox {
  int left = 0xFFFF, right = 0, top = 0xFFFF, bottom = 0;

  int width() const { return right + 1 - left; }
  int height() const { return bottom + 1 - top; }
};

struct Slope {
  int64_t rise = 0, run = 0;
};

LineBox BoxOf(const HcrInkSet& ink) {
  LineBox box;
  for (int i = 0; i < ink.strokeCount; ++i) {
    box.left = std::min<int>(box.left, ink.strokes[i].x0);
    box.right = std::max<int>(box.right, ink.strokes[i].x1);
    box.top = std::min<int>(box.top, ink.strokes[i].y0);
    box.bottom = std::max<int>(box.bottom, ink.strokes[i].y1);
  }
  return box;
}

// Thick for its length: then its slices say little of a slope.
bool IsThick(const HcrInkSet& ink, const LineBox& box, int sliceCount) {
  struct {
    int top = 0xFFFF, bottom = -1;
  } slices[kMaxSlices];
  for (int i = 0; i < ink.strokeCount; ++i) {
    const HcrStrokeInfo& stroke = ink.strokes[i];
    if (stroke.pointCount < 2) continue;
    const uint16_t* point = ink.points + 2 * stroke.lineFirstPoint;
    for (int k = 0; k < stroke.pointCount; ++k, point += 2) {
      auto& slice = slices[std::min((point[0] - box.left + 1) * sliceCount / box.width(), sliceCount - 1)];
      slice.top = std::min<int>(slice.top, point[1]);
      slice.bottom = std::max<int>(slice.bottom, point[1]);
    }
  }
  int sum = 0, filled = 0;
  for (int i = 0; i < sliceCount; ++i) {
    if (slices[i].bottom < 0) continue;
    sum += slices[i].bottom - slices[i].top + 1;
    ++filled;
  }
  return 2 * box.width() < 3 * (filled ? sum / filled : 1);
}

// Into how many slices to cut the line; fewer than 2 when it should stay as it is.
int CountSlices(const HcrInkSet& ink, const LineBox& box) {
  const int n = ink.strokeCount, width = box.width(), height = box.height();
  if (n >= 144) return kMaxSlices;
  int slices;
  if (n < 9) {
    if (width < 3 * height) return 0;
    slices = std::min(width / height, n);
  } else {
    slices = n >= 48 ? n / ((n / 16 + 8) / 2) : n / ((n / 3 + 2) / 2);
    const int aspect = std::max(width, height) / std::min(width, height);
    if (slices < aspect) slices = aspect;
    if (slices == aspect && aspect > kMaxSlices) return kMaxSlices;
  }
  if (slices >= 1 && slices <= 5 && IsThick(ink, box, slices)) return 0;
  return std::min(slices, kMaxSlices);
}

struct Slice {
  int64_t sumX = 0, sumY = 0, weight = 0;
};

// A step of the pen counts for the slice that it starts in, as far as that reaches.
void AddStep(const uint16_t* from, bool isLastOfStroke, const LineBox& box, int sliceCount, Slice* slices) {
  const int64_t x = from[0], y = from[1], nextX = from[2], nextY = from[3];
  const int64_t width = box.width();
  const int64_t here = sliceCount * (x - box.left) / width, there = sliceCount * (nextX - box.left) / width;
  int64_t endY = nextY;
  if (here != there) {
    const int64_t border = box.left + width * std::max(here, there) / sliceCount;
    endY += (nextY - y) * (border - nextX) / (nextX - x);
  }
  int64_t weight = std::max(std::abs(nextX - x), std::abs(endY - y)) + 1;
  Slice& slice = slices[here];
  slice.sumX += weight * (x + nextX) / 2;
  slice.sumY += weight * (y + endY) / 2;
  if (!isLastOfStroke) {  // the next step begins with the same point
    slice.sumX -= nextX;
    slice.sumY -= endY;
    --weight;
  }
  slice.weight += weight;
}

struct Centroid {
  uint16_t x, y;
};

int hcrSliceCentroids(const HcrInkSet& ink, const LineBox& box, int sliceCount, Centroid* centroids) {
  Slice slices[kMaxSlices];
  for (int i = 0; i < ink.strokeCount; ++i) {
    const HcrStrokeInfo& stroke = ink.strokes[i];
    const uint16_t* point = ink.points + 2 * stroke.lineFirstPoint;
    for (int k = 0; k + 1 < stroke.pointCount; ++k, point += 2) {
      AddStep(point, k + 2 == stroke.pointCount, box, sliceCount, slices);
    }
  }
  int found = 0;
  for (const Slice& slice : slices) {
    if (slice.weight <= 1) continue;
    centroids[found++] = {static_cast<uint16_t>(slice.sumX / slice.weight),
                          static_cast<uint16_t>(slice.sumY / slice.weight)};
  }
  return found;
}

// The slope of the best line through the centres; a run of 0 when it is too small to matter.
Slope FitSlope(const Centroid* centroids, int count) {
  if (count < 2) return {};
  int64_t meanX = 0, meanY = 0;
  for (int i = 0; i < count; ++i) {
    meanX += centroids[i].x;
    meanY += centroids[i].y;
  }
  meanX /= count;
  meanY /= count;
  Slope slope;
  for (int i = 0; i < count; ++i) {
    slope.rise += (centroids[i].x - meanX) * (centroids[i].y - meanY);
    slope.run += (centroids[i].x - meanX) * (centroids[i].x - meanX);
  }
  if (const int64_t size = std::abs(slope.rise); size > 65535) {
    const int64_t divisor = std::max<int64_t>(size / 65536, 2);
    slope.rise /= divisor;
    slope.run /= divisor;
  }
  const bool matters = 13 * static_cast<float>(std::abs(slope.rise)) > static_cast<float>(slope.run);
  return matters ? slope : Slope{};
}

// Shears the points both ways; false when one leaves the area or the line would grow in height.
bool Level(const HcrInkSet& ink, const LineBox& box, const Slope& slope, uint16_t* out) {
  int64_t offsetX = 0, offsetY = 0;
  if (slope.rise <= 0) {
    offsetX = std::max<int64_t>(-(slope.rise * box.bottom / slope.run + box.left), 0);
  } else {
    offsetY = std::max<int64_t>(slope.rise * box.right / slope.run - box.top, 0);
  }
  int64_t top = INT64_MAX, bottom = INT64_MIN;
  for (int i = 0; i < ink.pointCount; ++i) {
    const uint16_t* point = ink.points + 2 * i;
    if (point[0] == kPenUp) {
      out[2 * i] = kPenUp;
      out[2 * i + 1] = point[1];
      continue;
    }
    const int64_t x = point[0] + point[1] * slope.rise / slope.run + offsetX;
    const int64_t y = point[1] - point[0] * slope.rise / slope.run + offsetY;
    if (x < 0 || x > kMaxCoordinate || y < 0 || y > kMaxCoordinate) return false;
    out[2 * i] = static_cast<uint16_t>(x);
    out[2 * i + 1] = static_cast<uint16_t>(y);
    top = std::min(top, y);
    bottom = std::max(bottom, y);
  }
  return bottom - top <= box.bottom - box.top;
}

}  // namespace

bool NormalizeRotate(HcrPrepLineInfo* line) {
  const HcrInkSet& ink = line->line;
  if (ink.strokeCount == 0) return false;
  const LineBox box = BoxOf(ink);
  const int sliceCount = CountSlices(ink, box);
  if (sliceCount < 2) return false;
  Centroid centroids[kMaxSlices];
  const int centroidCount = hcrSliceCentroids(ink, box, sliceCount, centroids);
  const Slope slope = FitSlope(centroids, centroidCount);
  if (slope.run == 0 || !Level(ink, box, slope, line->out.points)) return false;
  // It stays where its first stroke began.
  return hcrOffSetPntData(line->out.points, ink.pointCount, ink.strokes[0].x0, ink.strokes[0].y0, kMaxCoordinate,
                          kMaxCoordinate) == 0;
}
