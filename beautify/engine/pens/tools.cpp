/*
 * Turns the newest points of a stroke into ink, a little with each call, for five kinds of pen.
 * Tail reads back from the end of the list to the last mark, the tool picks a width, and then it
 * writes either the points themselves or marks along the way from the second newest point to the
 * newest. Speed and width pass from call to call through `penWords` in the state block. The tools
 * share these words, so the calls for a stroke must come in order, and a tool told to go on takes
 * over whatever the last one left.
 */
#include "beautify/engine/pens/tools.h"

#include <algorithm>
#include <cmath>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/geometry/line_walk.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/records/strokes.h"

using namespace cb;

namespace {

// The newest points of the stroke under way, four at most.
struct Tail {
  const CbPoint* end;
  int count = 0;

  // A list that ends with a mark has no stroke under way and gives a count of 0. `point` must not
  // be called then, as it would read beyond the end; the tools test the count first.
  Tail(const uint16_t* words, int n) : end(reinterpret_cast<const CbPoint*>(words) + std::max(n, 0)) {
    while (count < std::min(n, 4) && !IsMark(end[-1 - count])) ++count;
  }
  // Point 0 is the newest. The oldest stands for those that are missing.
  CbPoint point(int i) const { return end[-1 - std::min(i, count - 1)]; }
  // Also true for a single point, which stands in for its missing predecessor.
  bool rests() const { return point(0) == point(1); }
  int speed() const { return std::abs(point(0).x - point(1).x) + std::abs(point(0).y - point(1).y); }
};

struct Widths {
  int normal, least, most;
};

// At 50 percent and a density of 8 the normal width is 4, and speed can move it between 2 and 8.
Widths WidthsInPercent(int percent, const CbEngineState& state) {
  const double width = percent * 0.01 * state.pixelDensity;
  return {Saturate<uint16_t>(width), Saturate<uint16_t>(width * 0.5), Saturate<uint16_t>(width + width)};
}

// How much the speed must change for the width to follow.
struct Rhythm {
  int faster, slower;
};
// The limits themselves change nothing. After a speed of 10, the calm rhythm thins the line from
// 13 on, widens it from 6 down, and keeps its width between.
constexpr Rhythm kLively = {0, 0}, kCalm = {2, 3};

// What the next call goes on from.
struct Memory {
  uint16_t* words;  // speed and width

  int width() const { return words[1]; }
  void keep(int speed, int width) const {
    words[0] = Clamp<uint16_t>(speed);
    words[1] = Clamp<uint16_t>(width);
  }
  // Faster is thinner. The width moves by one at most, but the bounds come last, so a remembered
  // width outside them jumps to the nearer one.
  int nextWidth(int speed, const Widths& widths, Rhythm rhythm) const {
    const int step = speed > words[0] + rhythm.faster ? -1 : speed < words[0] - rhythm.slower ? 1 : 0;
    return std::clamp(width() + step, widths.least, widths.most);
  }
};

// The same ink gets the same texture.
void SeedByPoint(CbPoint p) { cb_srand(p.y * 8000u + p.x); }

constexpr double kPi = 3.1415927410125732;  // in single precision, as its parts below

double Random(double range) { return range * (cb_rand() / 32767.0); }

// A random step of at most `radius`, and at least `least`.
void Scatter(double radius, int least, int16_t* dx, int16_t* dy) {
  // The distance is drawn before the angle. Another order would give other textures for the same
  // seed.
  const double way = std::max(Random(radius), double(least)), angle = Random(2 * kPi);
  *dx = Saturate<int16_t>(way * std::cos(angle));
  *dy = Saturate<int16_t>(way * std::sin(angle));
}

CbPoint* AddGrains(CbPoint at, const int16_t grain[2 * kCbBatch], CbPoint* out) {
  // Bit 15 is set in a small negative sum as well as in one from 32768 to 65535, so both become 0:
  // 3 - 5 gives 0, and so does 32760 + 10.
  const auto inside = [](int sum) { return static_cast<uint16_t>(sum & 0x8000 ? 0 : sum); };
  for (int i = 0; i < kCbBatch; ++i) *out++ = {inside(at.x + grain[2 * i]), inside(at.y + grain[2 * i + 1])};
  return out;
}

// Writes two points for each bristle. The centres spread round `to` by at most the distance from
// `from`, so longer steps scatter the bristles more widely.
CbPoint* AddBristles(CbPoint from, CbPoint to, uint16_t width, CbPoint* out) {
  int16_t centres[2 * kCbBatch];
  double angles[kCbBatch];
  MakeBristleCentres(from.x, from.y, to.x, to.y, centres);
  MakeBristleAngles(from.x, from.y, to.x, to.y, angles);
  for (int i = 0; i < kCbBatch; ++i, out += 2) {
    MakeBristleStroke(width, centres[2 * i], centres[2 * i + 1], angles[i], &out[0].x, &out[0].y, &out[1].x, &out[1].y);
  }
  return out;
}

// Calls `add`, which returns the new end of the result, at every second pixel while the result has room.
template <typename Add>
uint32_t DrawEverySecond(const Tail& pen, int batchBytes, uint16_t* result, Add add) {
  const CbLineWalk line(pen.point(1), pen.point(0));
  CbPoint* const begin = reinterpret_cast<CbPoint*>(result);
  // The last place where a whole batch still fits, hence the `<=` below. The limit is the fixed
  // result size, not the caller's `bytes`, so `result` must be that large.
  const CbPoint* const full = begin + (kCbResultSize - static_cast<uint32_t>(batchBytes)) / sizeof(CbPoint);
  CbPoint* end = begin;
  for (int way = 0; way < line.length() && end <= full; way += 2) end = add(line.at(way), end);
  return static_cast<uint32_t>((end - begin) * static_cast<int>(sizeof(CbPoint)));
}

CbPoint* AddNib(CbPoint at, int width, CbPoint* out) {
  CbPoint t[6];
  MakePenTipShape(t, at, static_cast<uint16_t>(width));
  // Two runs of four points: t[0] to t[3], then t[3] back to t[0], which closes the outline. With
  // the mark that makes nine points, the 36 bytes that SimulatePenTip reckons with.
  for (CbPoint p : {t[0], t[1], t[2], t[3], t[3], t[4], t[5], t[0], kCbStrokeEnd}) *out++ = p;
  return out;
}

}  // namespace

int SimulatePen(uint16_t* points, int n, int width, int goOn, void* block, uint16_t* result, uint32_t* bytes) {
  const Tail pen(points, n);
  const Memory memory = {CbState(block)->penWords};
  const Widths widths = WidthsInPercent(width, *CbState(block));
  CbPoint* out = reinterpret_cast<CbPoint*>(result);
  if (pen.count == 0) {
    *out = {2, 0};
    *bytes = 2;
    memory.keep(0, widths.normal);
    return 0;
  }
  // Two points give one speed but nothing earlier in this stroke to compare it with, so the normal
  // width stays until the third.
  const bool follows = goOn && pen.count > 2;
  const int now = follows ? memory.nextWidth(pen.speed(), widths, kLively) : widths.normal;
  *out++ = {20, static_cast<uint16_t>(now)};
  // Newest first, always four: a stroke of A and then B gives B, A, A, A.
  for (int i = 0; i < 4; ++i) *out++ = pen.point(i);
  *bytes = 20;
  if (pen.count > 1) memory.keep(pen.speed(), now);
  return 0;
}

int SimulateWritingBrush(uint16_t* points, int n, int width, int goOn, void* block, uint16_t* result, uint32_t* bytes) {
  const Tail pen(points, n);
  const Memory memory = {CbState(block)->penWords};
  const Widths widths = WidthsInPercent(width, *CbState(block));
  // On entry `bytes` tells the room for points. The leading point with the width comes on top of
  // it and is not in the length returned for a drawn way.
  const uint32_t room = *bytes / sizeof(CbPoint);
  CbPoint* out = reinterpret_cast<CbPoint*>(result);
  if (pen.count < 2) {
    *out++ = {0, static_cast<uint16_t>(widths.normal)};
    if (pen.count == 1) *out = pen.point(0);
    *bytes = sizeof(CbPoint);
    memory.keep(0, widths.normal);
    return 0;
  }
  *bytes = 0;
  // A pen at rest leaves the memory alone, so the speed from before the pause is what the next
  // movement is compared with.
  if (pen.rests()) return 0;
  int now = goOn ? memory.width() : widths.normal;
  if (goOn && pen.count > 2) now = memory.nextWidth(pen.speed(), widths, kCalm);
  *out++ = {0, static_cast<uint16_t>(now)};
  const CbLineWalk line(pen.point(1), pen.point(0));
  const int drawn = static_cast<int>(std::min<uint32_t>(static_cast<uint32_t>(line.length()), room));
  for (int way = 0; way < drawn; ++way) *out++ = line.at(way);
  *bytes = static_cast<uint32_t>(drawn) * sizeof(CbPoint);
  // When the room cuts the way short, speed and width stay as they were before this call.
  if (drawn == line.length()) memory.keep(pen.speed(), now);
  return 0;
}

int SimulatePenTip(uint16_t* points, int n, int width, int goOn, void* block, uint16_t* result, uint32_t* bytes) {
  constexpr int kThinnest = 3;
  constexpr uint32_t kNibBytes = 36;
  const Tail pen(points, n);
  const Memory memory = {CbState(block)->penWords};
  const int normal = Clamp<uint16_t>(width);
  // Here the width is taken as it is, neither in percent nor scaled by the density.
  const Widths widths = {normal, normal / 2, std::min(2 * normal, 0xFFFF)};
  const uint32_t room = *bytes;
  CbPoint* out = reinterpret_cast<CbPoint*>(result);
  uint32_t used = 0;
  // Keeps space for the end mark, which is written in every case. A room of 100 bytes takes two
  // nibs, as a third would need 112; the result is then 76 bytes long.
  const auto hasRoom = [&] { return room >= used + kNibBytes + sizeof(CbPoint); };
  const auto stamp = [&](CbPoint at, int size) {
    out = AddNib(at, size, out);
    used += kNibBytes;
  };
  if (pen.count < 2) {
    if (pen.count == 1 && hasRoom()) stamp(pen.point(0), normal);
    memory.keep(0, normal);
  } else if (!pen.rests()) {
    int now = goOn ? memory.width() : normal;
    // The lower bound is half the normal width, which for a normal width of 4 would be 2; a nib
    // that follows the speed stops at 3.
    if (goOn && pen.count > 2) now = std::max(memory.nextWidth(pen.speed(), widths, kCalm), kThinnest);
    const CbLineWalk line(pen.point(1), pen.point(0));
    for (int way = 0; way < line.length() && hasRoom(); ++way) stamp(line.at(way), now);
    memory.keep(pen.speed(), now);
  }
  *out = kCbListEnd;
  *bytes = used + sizeof(CbPoint);
  return 0;
}

int SimulateCrayon(uint16_t* points, int n, int width, int goOn, void* block, uint16_t* result, uint32_t* bytes) {
  constexpr int kBatchBytes = kCbBatch * sizeof(CbPoint);
  const Tail pen(points, n);
  const Memory memory = {CbState(block)->penWords};
  const Widths widths = WidthsInPercent(width, *CbState(block));
  int16_t grain[2 * kCbBatch];
  *bytes = 0;
  if (pen.count == 0) {
    memory.keep(0, widths.normal);
  } else if (pen.count == 1) {
    MakeCrayonGrain(grain, static_cast<uint16_t>(widths.normal));
    AddGrains(pen.point(0), grain, reinterpret_cast<CbPoint*>(result));
    *bytes = kBatchBytes;
  } else if (!pen.rests()) {
    const int now = goOn ? memory.nextWidth(pen.speed(), widths, kLively) : widths.normal;
    SeedByPoint(pen.point(0));
    // Made once and stamped along the whole way, so the grains repeat at each step. The seed must
    // be set before this.
    MakeCrayonGrain(grain, static_cast<uint16_t>(now));
    *bytes =
        DrawEverySecond(pen, kBatchBytes, result, [&](CbPoint at, CbPoint* out) { return AddGrains(at, grain, out); });
    memory.keep(pen.speed(), now);
  }
  return 0;
}

int SimulateZenBrush(uint16_t* points, int n, int width, int goOn, void* block, uint16_t* result, uint32_t* bytes) {
  constexpr int kBatchBytes = 2 * kCbBatch * sizeof(CbPoint);
  const Tail pen(points, n);
  const Memory memory = {CbState(block)->penWords};
  const Widths widths = WidthsInPercent(width, *CbState(block));
  *bytes = 0;
  if (pen.count == 0) {
    memory.keep(0, widths.normal);
    return 0;
  }
  // The bristles keep this width at any speed. The width that follows the speed is only
  // remembered, at the end.
  const uint16_t bristle = Clamp<uint16_t>(width);
  if (pen.rests()) {
    // Without a way there is no scatter and the angle is 0, so all the bristles lie on each other,
    // level through the point.
    AddBristles(pen.point(0), pen.point(0), bristle, reinterpret_cast<CbPoint*>(result));
    *bytes = kBatchBytes;
  } else {
    SeedByPoint(pen.point(0));
    CbPoint last = pen.point(1);
    *bytes = DrawEverySecond(pen, kBatchBytes, result, [&](CbPoint at, CbPoint* out) {
      out = AddBristles(last, at, bristle, out);
      // Each batch takes its direction and spread from the step since the previous one, not from
      // the whole way.
      last = at;
      return out;
    });
  }
  if (pen.count > 1) {
    memory.keep(pen.speed(), goOn ? memory.nextWidth(pen.speed(), widths, kLively) : widths.normal);
  }
  return 0;
}

void MakePenTipShape(CbPoint out[6], CbPoint point, uint16_t width) {
  constexpr double kWidth = 57;
  constexpr CbPoint kShape[6] = {{20, 10}, {57, 24}, {72, 29}, {60, 50}, {41, 49}, {34, 41}};
  // Sizes are relative to a width of 57, and corner 0 lands on `point`. At width 114 everything
  // doubles, so corner 1 lies 114 - 40 = 74 to the right and 48 - 20 = 28 further in y.
  const auto scaled = [=](int value) { return static_cast<int>(value * (width / kWidth)); };
  for (int i = 0; i < 6; ++i) {
    out[i] = toPoint(point.x + scaled(kShape[i].x) - scaled(kShape[0].x),
                     point.y + scaled(kShape[i].y) - scaled(kShape[0].y));
  }
}

void MakeCrayonGrain(int16_t out[2 * kCbBatch], uint16_t radius) {
  // Distances below a quarter of the radius are raised to it, which keeps the middle open: with
  // radius 20 no grain is placed nearer than 5, before rounding to whole units.
  for (int i = 0; i < kCbBatch; ++i) Scatter(radius, radius / 4, &out[2 * i], &out[2 * i + 1]);
}

void MakeBristleCentres(int x0, int y0, int x1, int y1, int16_t out[2 * kCbBatch]) {
  const double way = length({double(x1) - x0, double(y1) - y0});
  for (int i = 0; i < kCbBatch; ++i) {
    int16_t dx = 0, dy = 0;
    if (way >= kTiny) Scatter(way, 0, &dx, &dy);
    out[2 * i] = Clamp<int16_t>(x1 + dx);
    out[2 * i + 1] = Clamp<int16_t>(y1 + dy);
  }
}

// Half of the bristles lie along the way, the others stray from it to either side in turn.
void MakeBristleAngles(int x0, int y0, int x1, int y1, double out[kCbBatch]) {
  const int dx = x1 - x0, dy = y1 - y0;
  if (dx == 0 && dy == 0) {
    std::fill_n(out, kCbBatch, 0.0);
    return;
  }
  // Only the slope matters, not which way it points, because MakeBristleStroke extends to both
  // sides of the centre. So the sign for an upright way is free.
  double along = dx == 0 ? (dy > 0 ? -kPi / 2 : kPi / 2) : std::atan(double(dy) / dx);
  double side = 1;
  for (int i = 0; i < kCbBatch; ++i) {
    constexpr struct {
      int below;
      double stray;
    } kStrays[] = {{2047, kPi / 2}, {4095, kPi / 4}, {8191, kPi / 8}, {16383, kPi / 16}};
    out[i] = along;
    const int draw = cb_rand();
    // The limits ascend and the first match wins: a draw of 3000 is past 2047 but below 4095 and
    // strays by a quarter of pi. From 16383 on, the bristle stays along the way and `side` doesn't
    // flip.
    for (const auto& s : kStrays) {
      if (draw >= s.below) continue;
      out[i] += side * s.stray;
      side = -side;
      break;
    }
  }
}

void MakeBristleStroke(uint16_t width, int16_t cx, int16_t cy, double angle, uint16_t* x1, uint16_t* y1, uint16_t* x2,
                       uint16_t* y2) {
  // A bristle is a quarter of the width long. Width 16 at angle 0 gives 2 to either side; with the
  // centre at x = 1 the ends would be 3 and -1, and the second becomes 1.
  const double half = 0.125 * width, dx = half * std::cos(angle), dy = half * std::sin(angle);
  // An end off the edge goes to the middle.
  const auto end = [](int16_t centre, double by) { return toCoord(centre + by > 0 ? centre + by : centre); };
  *x1 = end(cx, dx);
  *y1 = end(cy, dy);
  *x2 = end(cx, -dx);
  *y2 = end(cy, -dy);
}
