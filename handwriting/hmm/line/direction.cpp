/*
 * Turns pen steps into whole degrees by looking up the ratio of their sides in a table of tangents
 * filled once at start-up, and uses this to walk a stretch step by step until a bend exceeds a
 * limit.
 */
#include "handwriting/hmm/line/direction.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>

namespace {

// 256 times the tangents of 45 to 89 degrees.
const std::array<int, 45> kTangents = [] {
  std::array<int, 45> tangents;
  for (int k = 0; k < 45; ++k) tangents[k] = static_cast<int>(std::lround(256 * std::tan((45 + k) * M_PI / 180)));
  return tangents;
}();

// Between 0 and 90, from the longer and the shorter side.
int SteepAngle(int longer, int shorter) {
  const int64_t ratio = int64_t{longer} * 256 / shorter;
  const auto at = std::lower_bound(kTangents.begin(), kTangents.end(), ratio);
  // Sides of 2 and 1 give a ratio of 512, first reached by 64 degrees, so the result is 63.
  return 45 + std::max(0, static_cast<int>(at - kTangents.begin()) - 1);
}

}  // namespace

int VectorAngleDeg(int dx, int dy) {
  const int a = std::abs(dx), b = std::abs(dy);
  int angle;
  if (a == b) {
    angle = 45;
  } else if (a == 0) {
    angle = 90;
  } else if (b == 0) {
    angle = 0;
  } else {
    angle = b > a ? SteepAngle(b, a) : 90 - SteepAngle(a, b);
  }
  if (dx < 0) return dy < 0 ? angle - 180 : 180 - angle;
  return dy < 0 ? -angle : angle;
}

CurveCheck CheckCurveSmooth1(const HmmPoint* points, int first, int last, int limit) {
  if (last - first < 2 || last < 2) return kNoTurn;
  int angle = AngleBetween(points[first], points[first + 1]);
  for (int i = first + 1; i < last; ++i) {
    const int next = AngleBetween(points[i], points[i + 1]);
    const int turn = std::abs(next - angle);
    // Directions of 170 and -170 differ by 340, but the pen turns by only 20.
    if (std::min(turn, 360 - turn) > limit) return kSharpTurn;
    angle = next;
  }
  return kSmooth;
}
