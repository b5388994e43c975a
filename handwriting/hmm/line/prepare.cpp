/*
 * Turns raw line ink into ink of one scale, slant and step length, rewriting the same buffer at
 * each stage. hcrPreprocHmm finds the base line first, because the rectangle steers NormaliseLine,
 * where the ink is smoothed, set upright, scaled and then resampled. The stroke records refer to
 * points by index, so they are built after that, and ordering, classifying and setting marks aside
 * rely on them. WidenLine then gives thin ink some extent, and CopyDensely comes last, so that the
 * finer copy matches the finished points.
 */
#include "handwriting/hmm/line/prepare.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/line/base_line.h"
#include "handwriting/hmm/line/scaling.h"
#include "handwriting/hmm/line/smoothing.h"
#include "handwriting/hmm/line/stroke_order.h"
#include "handwriting/hmm/line/stroke_records.h"

namespace {

constexpr int kCore = 32;           // height of the small letters
constexpr int kMaxLineSize = 8191;  // twice the largest writing area; a line may still be turned within 16 bits

uint16_t Unit(int value) { return static_cast<uint16_t>(value); }
int16_t Edge(int value) { return static_cast<int16_t>(value); }

bool IsSingleStroke(const HmmPoint* points) {
  while (!IsPenUp(*points)) ++points;
  return IsInkEnd(*points) || IsInkEnd(points[1]);
}

// Whether the first stroke is no longer than one and a half times the line is wide.
bool IsNearlyStraight(const HmmPoint* points, const HcrLineRect& rect) {
  uint32_t sum = 0;
  for (; !IsPenUp(points[1]); ++points) {
    const int dx = points[1].x - points[0].x, dy = points[1].y - points[0].y;
    sum += FastSqrt2(static_cast<uint32_t>(dx * dx + dy * dy) * 256);
  }
  return 2 * ((sum + 8) / 16) <= 3u * static_cast<uint32_t>(rect.right - rect.left + 1);
}

// Multiplies everything by the same fraction.
void Scale(HmmPoint* points, int count, int numerator, int denominator, HcrLineRect* rect) {
  const auto scaled = [&](int value) { return value * numerator / denominator; };
  for (int i = 0; i < count; ++i) {
    if (!IsPenUp(points[i])) points[i] = {Unit(scaled(points[i].x)), Unit(scaled(points[i].y))};
  }
  // left and top are not scaled, so the ink must already stand at the origin.
  for (int16_t* value : {&rect->bottom, &rect->right, &rect->baseLine, &rect->upperLine}) *value = Edge(scaled(*value));
}

// How the strokes that go down lean: sums of their heights, and of these times their slopes.
struct Lean {
  double slopes = 0, heights = 0;
  double flatSlopes = 0, flatHeights = 0;  // of clearly leaning parts alone
  int runs = 0;

  explicit Lean(const HmmPoint* points, int count) {
    bool down = false;
    for (int i = 0; i + 1 < count; ++i) {
      if (IsPenUp(points[i]) || IsPenUp(points[i + 1])) {
        down = false;
        continue;
      }
      const int dx = points[i + 1].x - points[i].x, dy = points[i + 1].y - points[i].y;
      if (dy < 0) {
        down = false;
        continue;
      }
      if (dy > 0 && !down) ++runs;
      down = true;
      // An upright step has no finite slope; it carries the run on but stays out of the sums.
      if (dx == 0) continue;
      const double slope = static_cast<double>(dy) / dx;
      slopes += dy * slope;
      heights += dy;
      if (std::fabs(slope) > 1.19175) {
        flatSlopes += dy * slope;
        flatHeights += dy;
      }
    }
  }
  // The slope to stand upright again; 0 when the writing leans too little or not in one way.
  double correction() const {
    // A verdict needs at least eight runs down, and the parts steeper than 1.19175 must hold 5 to
    // 30 per cent of the summed height.
    if (runs <= 7 || flatHeights < 0.00001 || heights < 0.00001) return 0;
    if (flatHeights < 0.05 * heights || flatHeights > 0.3 * heights) return 0;
    const double slope = flatSlopes / flatHeights;
    // Parts that lean both ways cancel out: 10 units of height at slope 2 and 10 at -1.5 give (20
    // - 15) / 20 = 0.25, which is below 0.839 and means no correction.
    return slope * (slopes / heights) < 0 || std::fabs(slope) < 0.839 ? 0 : slope;
  }
};

void CorrectSlant(HmmPoint* points, int count, HcrLineRect* rect) {
  const bool wide = rect->right >= 5 * (rect->baseLine - rect->upperLine + 1);
  if (wide && !(IsSingleStroke(points) && IsNearlyStraight(points, *rect))) {
    const double slope = Lean(points, count).correction();
    const int bottom = GetBoundary(points, count).bottom;
    if (slope != 0 && rect->baseLine <= bottom) {
      for (int i = 0; i < count; ++i) {
        if (IsPenUp(points[i])) continue;
        // With a slope of 2, a point 40 above the base line moves 20 to the right, and one below
        // the line moves left. The 2048 leaves room for moves to the left, since coordinates have
        // no sign; the loop below takes the surplus off again.
        points[i].x = Unit(points[i].x + 2048 + static_cast<int>((rect->baseLine - points[i].y) / slope));
      }
      const int left = GetBoundary(points, count).left;
      for (int i = 0; i < count; ++i) {
        if (!IsPenUp(points[i])) points[i].x = Unit(points[i].x - left);
      }
    }
  }
  hcrMoveToOrigin(points, count, rect);
}

// Makes the small letters 32 units high. Returns their height before, 0 for a flat stroke, which has none.
int NormaliseCore(HmmPoint* points, int count, HcrLineRect* rect) {
  const int width = rect->right, height = rect->bottom;
  // A lone level stroke is scaled by its width instead: one with right at 319 and bottom at 40
  // ends at 319 * 32 / 320 = 31, so it covers 32 units.
  if (height > 0 && width > kCore && width >= 5 * height && IsSingleStroke(points) && IsNearlyStraight(points, *rect)) {
    Scale(points, count, kCore, width + 1, rect);
    return 0;
  }
  if (height <= 4) return kCore;
  int core = rect->baseLine + 1 - rect->upperLine;
  // The height is at least 5 here, so height / 4 is at least 1 and a core of 0 or less is replaced
  // before anything is divided by it. A core of 32 leaves the size alone: a core of 10 in a height
  // of 100 is below 25, so that ink is not enlarged.
  if (core < kCore && (core < height / 4 || kCore * height / core > 160)) core = kCore;
  if (kCore * width / core > INT16_MAX) core = kCore;  // a flat line, which must stay as it is
  Scale(points, count, kCore, core, rect);
  return core;
}

// Merges short steps and fills long ones, so that points lie some six units apart. A key point never takes the place of
// the one before it. False when the line becomes too long.
class StepResampler {
 public:
  StepResampler(HmmPoint* out, HcrLineRect* rect) : out_(out), rect_(rect) {}

  bool run(const HmmPoint* in, int count, const HcrKeyPoint* keys, int keyCount) {
    // The keys must come in rising order, as this pointer only moves forward.
    const HcrKeyPoint* key = keys;
    for (int i = 0; i < count; ++i) {
      while (key < keys + keyCount && key->point < i) ++key;
      const bool isKey = key < keys + keyCount && key->point == i;
      if (IsPenUp(in[i])) {
        // A stroke that came down to one point, be it a tap or a row of equal points, gets a
        // second one beside it.
        if (written_ - strokeStart_ == 1) addSecond();
        out_[written_++] = in[i];
        strokeStart_ = written_;
      } else if (written_ == strokeStart_) {
        out_[written_++] = in[i];
        step_ = kFirstStep;
      } else {
        follow(in[i], isKey);
      }
      // Checked after writing: at most one pair goes beyond kMaxLinePoints, which the larger
      // kLineRoom has to take.
      if (written_ >= kMaxLinePoints) return false;
    }
    return true;
  }
  int written() const { return written_; }

 private:
  // kFirstStep is far above kShort, so a stroke's first point can't be replaced by its second.
  static constexpr int kFirstStep = 4096, kShort = 5, kLong = 8;

  void follow(HmmPoint point, bool isKey) {
    const HmmPoint last = out_[written_ - 1];
    const int dx = point.x - last.x, dy = point.y - last.y;
    const int step = std::max(std::abs(dx), std::abs(dy));
    if (step == 0) return;
    // Merging needs both this step and the one before to be short. With points 3 apart on a level
    // line, the third replaces the second and the step grows to 6; the fourth is then added anew,
    // so points end up 6 apart.
    if (step <= kShort && step_ <= kShort && !isKey) {
      out_[written_ - 1] = point;
      step_ += step;
      return;
    }
    // A step of 20 gets 20 >> 3 = 2 points between, and step_ becomes 20 / 3 = 6.
    const int between = step > kLong ? step >> 3 : 0;
    for (int j = 1; j <= between && written_ < kMaxLinePoints; ++j) {
      out_[written_++] = {Unit(last.x + j * dx / (between + 1)), Unit(last.y + j * dy / (between + 1))};
    }
    out_[written_++] = point;
    step_ = step / (between + 1);
  }
  void addSecond() {
    const HmmPoint first = out_[written_ - 1];
    const HmmPoint second{Unit(first.x + 1), Unit(first.y + 1)};
    out_[written_++] = second;
    rect_->right = std::max(rect_->right, Edge(second.x));
    rect_->bottom = std::max(rect_->bottom, Edge(second.y));
  }

  HmmPoint* out_;
  HcrLineRect* rect_;
  int written_ = 0, strokeStart_ = 0;
  int step_ = kFirstStep;
};

void ResampleSteps(HmmPoint* points, int* count, const HcrKeyPoint* keys, int keyCount, HcrLineRect* rect,
                   HwrMemStack* scratch) {
  HwrScratch written(scratch, static_cast<uint32_t>(*count) * sizeof(HmmPoint));
  if (!written) return;
  // Filling long steps can make the output overtake the input, so the resampler reads from a copy.
  // The same copy restores the ink if the line grows too long.
  std::copy_n(points, *count, written.as<HmmPoint>());
  StepResampler resampler(points, rect);
  if (resampler.run(written.as<HmmPoint>(), *count, keys, keyCount)) {
    *count = resampler.written();
  } else {
    std::copy_n(written.as<HmmPoint>(), *count, points);
  }
}

// Smooth curves, upright letters of one height, even steps. `unit` becomes the letters' height before.
int16_t NormaliseLine(HmmPoint* points, int* count, HcrLineRect* rect, int* unit, HwrMemStack* scratch) {
  ResizeHeightByBaseLine(points, *count, rect, 100);
  if (!DelDupliPoints(points, count)) return kLineWithoutInk;
  const uint32_t keyBytes = (static_cast<uint32_t>(*count) * sizeof(HcrKeyPoint) + 3) & ~3u;
  HwrScratch keys(scratch, 2 * keyBytes);
  HwrScratch turns(scratch, keyBytes);
  if (!keys || !turns) return kLineFailed;
  const int turnCount = KeyPntDetection_YExtreme(points, *count, turns.as<HcrKeyPoint>());
  const int keyCount =
      InsertKeyPointByAngle(points, *count, turns.as<HcrKeyPoint>(), turnCount, keys.as<HcrKeyPoint>());
  if (!BesierInterAndResampleSmooth(points, count, keys.as<HcrKeyPoint>(), keyCount, scratch)) return kLineFailed;
  if (*count > kMaxLinePoints) return kLineFailed;
  // CorrectSlant and NormaliseCore take rect->right for the width, which holds only with the ink
  // at the origin.
  hcrMoveToOrigin(points, *count, rect);
  CorrectSlant(points, *count, rect);
  *unit = NormaliseCore(points, *count, rect);
  ResampleSteps(points, count, keys.as<HcrKeyPoint>(), keyCount, rect, scratch);
  hcrMoveToOrigin(points, *count, rect);
  return kLineReady;
}

// The decoder's measures need some width and height. False when the ink is a single point.
bool WidenLine(HmmPoint* points, int count, HcrLineRect* rect) {
  const auto each = [points, count](auto change) {
    for (int i = 0; i < count; ++i) {
      if (!IsPenUp(points[i])) change(&points[i]);
    }
  };
  if (rect->right < 2 && rect->bottom > 1) {
    // A bottom of 40 gives steps of 20: x grows by 0 at the top, by 1 from y = 20 and by 2 at y =
    // 40. As the bottom is at least 2, steps can't be 0.
    const int steps = rect->bottom / 2;
    each([steps](HmmPoint* p) { p->x = Unit(p->x + p->y / steps); });
    hcrMoveToOrigin(points, count, rect);
  } else if (rect->bottom < 2 && rect->right > 1) {
    const int steps = rect->right / 2;
    each([steps](HmmPoint* p) { p->y = Unit(p->y + p->x / steps); });
  }
  if (rect->right >= 2 && rect->bottom >= 2) return true;
  if (rect->right == 0 && rect->bottom == 0) return false;
  each([](HmmPoint* p) { *p = {Unit(2 * p->x), Unit(2 * p->y)}; });
  hcrMoveToOrigin(points, count, rect);
  HmmPoint *rightmost = points, *lowest = points;
  each([&](HmmPoint* p) {
    if (p->x > rightmost->x) rightmost = p;
    if (p->y > lowest->y) lowest = p;
  });
  // Ink 0 wide and 1 high is 0 by 2 after doubling; moving one point right by 2 makes it 2 by 2.
  if (rect->right < 2) rightmost->x = Unit(rightmost->x + 2);
  if (rect->bottom < 2) lowest->y = Unit(lowest->y + 2);
  hcrMoveToOrigin(points, count, rect);
  return true;
}

// The same way with a point for every unit. Without room for it, the points themselves.
int16_t CopyDensely(const HmmPoint* points, int count, HcrHmmLineRec* line) {
  HmmPoint* dense = PointsOf(line->densePoints);
  const int capacity = line->denseCapacity;
  int n = 0;
  const auto add = [&](HmmPoint point) {
    // n counts on past the end without writing, so an overfull line can be told by n afterwards.
    if (n < capacity) dense[n] = point;
    ++n;
  };
  for (int i = 0; i < count && n < capacity; ++i) {
    if (i == 0 || IsPenUp(points[i]) || IsPenUp(points[i - 1])) {
      add(points[i]);
      continue;
    }
    const HmmPoint from = points[i - 1];
    const int dx = points[i].x - from.x, dy = points[i].y - from.y;
    const int steps = std::max(std::abs(dx), std::abs(dy));
    // From (0, 0) to (3, 1) this adds (1, 0), (2, 0) and (3, 1); a repeated point adds nothing.
    for (int j = 1; j <= steps; ++j) add({Unit(from.x + j * dx / steps), Unit(from.y + j * dy / steps)});
  }
  const bool fits = n < capacity;
  if (!fits) {
    n = std::min(count, capacity);
    std::copy_n(points, n, dense);
  }
  line->denseCount = Unit(n);
  return fits ? kLineReady : kLineTooDense;
}

}  // namespace

int16_t hcrPreprocHmm(HcrHmmLineRec* line, HmmPoint* points, int* count) {
  HwrMemStack* scratch = &line->state->scratch;
  HcrHmmLineGeom* geom = line->geom;
  geom->letterCrossings = 0;
  geom->isSingleDot = 0;
  const HmmBox box = GetBoundary(points, *count);
  if (box.right > kMaxLineSize || box.bottom > kMaxLineSize) return kLineFailed;
  FindBaseLine(points, *count, &geom->rect, &geom->letterCrossings, scratch);
  int unit = kCore;
  if (int16_t status = NormaliseLine(points, count, &geom->rect, &unit, scratch)) return status;
  if (!hcrGetStroStruInfo(points, geom->strokes, &geom->strokeCount)) return kLineFailed;

  if (geom->strokeCount > 1) OrderStrokes(points, geom);
  ClassifyStrokes(geom);
  line->setAsideAdded = 0;
  const bool rulesKnowMarks = line->state->rangeFlags & (kRangeSymbols | kRangeMoreSymbols);
  if (rulesKnowMarks && *count > 5 && geom->strokeCount > 1) SetMarksAside(line, points, count, unit);
  if (!WidenLine(points, *count, &geom->rect)) return kLineFailed;
  // A tap comes out as four pairs: its point, the one added by the resampler, the stroke's end and
  // the ink's end.
  geom->isSingleDot = geom->strokeCount == 1 && *count < 5;
  return CopyDensely(points, *count, line);
}
