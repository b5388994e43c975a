// Appends to a point list, and stops when the list is full.
#pragma once

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/records/memory.h"

class CbPointWriter {
 public:
  // `out` has room for `kCbMaxPoints`.
  explicit CbPointWriter(CbPoint* out) : out_(out) {}

  void add(CbPoint p) {
    if (count_ < kCbMaxPoints) {
      out_[count_++] = p;
    } else {
      full_ = true;
    }
  }
  // `n` points of the cubic through these control points, `step` apart in its parameter from `t` on.
  void addCurve(const cb::Vector<double> p[4], double t, double step, int n) {
    for (int i = 0; i < n && !full_; ++i, t += step) {
      const double s = 1 - t;
      const auto at = p[0] * (s * s * s) + p[1] * (3 * t * s * s) + p[2] * (3 * t * t * s) + p[3] * (t * t * t);
      add(cb::toPoint(at.x, at.y));
    }
  }
  int count() const { return count_; }
  bool full() const { return full_; }  // something had no room

 private:
  CbPoint* out_;
  int count_ = 0;
  bool full_ = false;
};
