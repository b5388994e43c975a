// Short names for the ink of rules about strokes: each is a whole stroke.
#pragma once

#include <initializer_list>

#include "tests/support/ink_builder.h"

inline Ink Line(int x0, int y0, int x1, int y1, double step = 10) { return Ink().line(x0, y0, x1, y1, step).up(); }
inline Ink Tap(int x, int y) { return Ink().point(x, y).up(); }
// A stroke with corners.
inline Ink Bent(std::initializer_list<std::pair<int, int>> corners, double step = 10) {
  Ink ink;
  for (auto at = corners.begin(); at + 1 < corners.end(); ++at) {
    ink.line(at->first, at->second, at[1].first, at[1].second, step);
  }
  return ink.up();
}
inline Ink Circle(int x, int y, int radius) { return Ink().arc(x, y, radius, -90, -450).up(); }
inline Ink Join(std::initializer_list<Ink> parts) {
  Ink all;
  for (const Ink& part : parts) all.add(part);
  return all;
}
