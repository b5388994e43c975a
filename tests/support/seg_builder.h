// A stroke segment as the engine hands it to a renderer:
//
//   Seg(kCbHeng, kCbWhole).ctrl({100, 100}, {200, 100}, {300, 100}, {400, 100}).length(300).flags(kCbMain)
//
// Width percentages are 100 and the raw points the ends of the centre curve, unless said otherwise. An engine must be
// bound, for the density: see cb_engine.h.
#pragma once

#include <vector>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/renderers/dispatch.h"
#include "tests/support/cb_engine.h"

class Seg {
 public:
  explicit Seg(int strokeType = kCbHeng, int location = kCbWhole) {
    segment_.strokeType = static_cast<uint8_t>(strokeType);
    segment_.location = static_cast<uint8_t>(location);
    widths(100, 100, 100, 100);
  }
  Seg& ctrl(CbPoint p0, CbPoint p1, CbPoint p2, CbPoint p3) {
    segment_.ctrl = {{p0, p1, p2, p3}};
    return raw({p0, p3}).length(cb::distance(p0, p1) + cb::distance(p1, p2) + cb::distance(p2, p3));
  }
  Seg& length(double value) {
    segment_.chordLen = value;
    return *this;
  }
  Seg& flags(int bits) {
    segment_.flags = static_cast<uint16_t>(bits);
    return *this;
  }
  Seg& widths(int w0, int w1, int w2, int w3) {
    const int values[] = {w0, w1, w2, w3};
    for (int i = 0; i < 4; ++i) segment_.widthPct[i] = static_cast<uint8_t>(values[i]);
    return *this;
  }
  Seg& raw(std::vector<CbPoint> points) {
    points_ = std::move(points);
    segment_.pointCount = static_cast<uint16_t>(points_.size());
    return *this;
  }

  // Stays valid until the next change of the builder.
  CbSegment* get() {
    segment_.points = points_.data();
    return &segment_;
  }
  uint16_t flagsNow() const { return segment_.flags; }

  // What a renderer leaves in a zeroed record, and the flags it writes.
  CbRendererOutput draw(CbRenderer renderer, int penWidth, int* returned = nullptr) {
    CbRendererOutput out = {};
    const int value = renderer(get(), penWidth, &out);
    if (returned) *returned = value;
    return out;
  }
  // The outline in emission order.
  std::vector<CbBezier> outline(CbRenderer renderer, int penWidth) {
    CbBezier beziers[kCbMaxOutline];
    uint16_t count = 0;
    EXPECT_EQ(DrawOutline(renderer, get(), penWidth, beziers, &count), 0);
    return {beziers, beziers + count};
  }

 private:
  CbSegment segment_ = {};
  std::vector<CbPoint> points_;
};
