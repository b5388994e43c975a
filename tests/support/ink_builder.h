// Ink as the host sends it: pairs of (x, y), (0xFFFF, 0) after a stroke, (0xFFFF, 0xFFFF) at the end.
//
//   Ink().line(100, 100, 400, 100).up().line(250, 50, 250, 400).up().end()
#pragma once

#include <cmath>
#include <cstdint>
#include <vector>

#include "base/sent_ink.h"

class Ink {
 public:
  Ink& point(int x, int y) {
    words_.push_back(static_cast<uint16_t>(x));
    words_.push_back(static_cast<uint16_t>(y));
    return *this;
  }
  // Points every `step` from one end to the other, both included. The first is left out where the pen already is.
  Ink& line(int x0, int y0, int x1, int y1, double step = 10) {
    const double length = std::hypot(x1 - x0, y1 - y0);
    const int n = std::max(1, static_cast<int>(std::lround(length / step)));
    for (int i = 0; i <= n; ++i)
      moveTo(x0 + std::lround((x1 - x0) * double(i) / n), y0 + std::lround((y1 - y0) * double(i) / n));
    return *this;
  }
  // Angles in degrees, clockwise on the screen from the right.
  Ink& arc(int cx, int cy, int radius, double from, double to, double step = 10) {
    constexpr double kDegree = 3.14159265358979 / 180;
    const int n = std::max(1, static_cast<int>(std::lround(std::fabs(to - from) * kDegree * radius / step)));
    for (int i = 0; i <= n; ++i) {
      const double angle = (from + (to - from) * i / n) * kDegree;
      moveTo(std::lround(cx + radius * std::cos(angle)), std::lround(cy + radius * std::sin(angle)));
    }
    return *this;
  }
  // Other ink, behind this.
  Ink& add(const Ink& more) {
    words_.insert(words_.end(), more.words_.begin(), more.words_.end());
    return *this;
  }
  // The same elsewhere, also left of the area and above it.
  Ink moved(int dx, int dy) const {
    Ink ink;
    for (size_t i = 0; i < words_.size(); i += 2) {
      const bool isMark = words_[i] == 0xFFFF;
      ink.point(words_[i] + (isMark ? 0 : dx), words_[i + 1] + (isMark ? 0 : dy));
    }
    return ink;
  }
  // As the engines get it from Java.
  Ink taken(int margin = 0, InkShift* shift = nullptr) const {
    const std::vector<int16_t> coordinates(words_.begin(), words_.end());
    const std::vector<int32_t> sent(coordinates.begin(), coordinates.end());
    Ink ink = *this;
    const InkShift moved = TakeInk(sent.data(), sent.size() / 2, margin, ink.data());
    if (shift) *shift = moved;
    return ink;
  }
  Ink& up() { return point(0xFFFF, 0); }
  Ink& end() { return point(0xFFFF, 0xFFFF); }

  int pairs() const { return static_cast<int>(words_.size() / 2); }
  uint16_t* data() { return words_.data(); }
  const std::vector<uint16_t>& words() const { return words_; }

 private:
  void moveTo(long x, long y) {
    const size_t n = words_.size();
    if (n >= 2 && words_[n - 2] == x && words_[n - 1] == y) return;
    point(static_cast<int>(x), static_cast<int>(y));
  }

  std::vector<uint16_t> words_;
};
