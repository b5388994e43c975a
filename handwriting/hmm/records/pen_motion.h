// How the pen moves through the points of a stroke: with these values begins the frame of a point, in Korean characters
// and in European lines.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <type_traits>

#include "handwriting/ground/ink/direction_table.h"
#include "handwriting/hmm/records/ink_points.h"

enum PenMotion {
  kStepX,  // to the next point
  kStepY,
  kBehindRight,  // how far left of the stroke's rightmost point so far
  kHeight,
  kDirectionCos,  // of the way through the point, times 127
  kDirectionSin,
  kDirection,  // how far from the x axis, in eighths of half a turn
  kTurnCos,    // between the ways on and back
  kTurnSin,
  kTurn,
  kPenMotionValues,
};

struct PenVector {
  int x, y;
};

struct PenDirection {
  static constexpr int kHalfTurn = 65536;
  int cosine, sine;
  int angle;  // from 0 to two half turns

  // Of a vector no longer than the tables.
  explicit PenDirection(PenVector v) {
    const int x = std::abs(v.x), y = std::abs(v.y), fromAxis = kStepAngles[x][y];
    cosine = v.x < 0 ? -c_ucChcrFeatCosXY[x][y] : c_ucChcrFeatCosXY[x][y];
    sine = v.y < 0 ? -c_ucChcrFeatCosXY[y][x] : c_ucChcrFeatCosXY[y][x];
    angle = v.x < 0 ? kHalfTurn + (v.y < 0 ? fromAxis : -fromAxis) : v.y < 0 ? 2 * kHalfTurn - fromAxis : fromAxis;
  }
};

// Fills the cleared frames of a stroke's points. `shorten` makes vectors fit the tables of directions. Points too near
// an end for a value take it from the nearest point that has it.
template <typename Frame, typename Shorten>
void DescribePenMotion(const HmmPoint* p, int n, Frame* frames, Shorten shorten) {
  if (n < 2) return;
  using Value = std::remove_reference_t<decltype(frames[0][0])>;
  const auto put = [frames](int i, int value, int number) { frames[i][value] = static_cast<Value>(number); };
  const auto way = [&](int from, int to) {
    return PenDirection(shorten(PenVector{p[to].x - p[from].x, p[to].y - p[from].y}));
  };
  int right = 0;
  for (int i = 0; i < n; ++i) {
    const int from = std::min(i, n - 2);
    right = std::max<int>(right, p[i].x);
    put(i, kStepX, p[from + 1].x - p[from].x);
    put(i, kStepY, p[from + 1].y - p[from].y);
    put(i, kBehindRight, p[i].x - right);
    put(i, kHeight, p[i].y);
    put(i, kTurnCos, 127);
  }
  for (int i = 0; i < n && n >= 3; ++i) {
    const int at = std::clamp(i, 1, n - 2);
    const PenDirection through = way(at - 1, at + 1);
    put(i, kDirectionCos, through.cosine);
    put(i, kDirectionSin, through.sine);
    put(i, kDirection, std::min(through.angle, 2 * PenDirection::kHalfTurn - through.angle) >> 13);
  }
  for (int i = 0; i < n && n >= 5; ++i) {
    const int at = std::clamp(i, 2, n - 3);
    const PenDirection on = way(at + 2, at), back = way(at - 2, at);
    put(i, kTurnCos, (on.cosine * back.cosine + on.sine * back.sine) >> 7);
    put(i, kTurnSin, (on.sine * back.cosine - on.cosine * back.sine) >> 7);
    put(i, kTurn, ((back.angle - on.angle) & (2 * PenDirection::kHalfTurn - 1)) >> 13);
  }
}
