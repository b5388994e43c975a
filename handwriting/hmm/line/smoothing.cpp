// Between two key points, short runs stay straight lines; longer ones become a curve, or several where one would stray
// too far. Where two curves meet, both are bent into one direction, unless the pen turned round there: so the end of
// the piece before is written a second time.
#include "handwriting/hmm/line/smoothing.h"

#include <algorithm>
#include <cmath>

#include "base/numbers.h"
#include "handwriting/hmm/line/bezier.h"

namespace {

// Distances in units of the scaled line.
constexpr int kSpacing = 5;     // of the points that come out
constexpr int kFitSpacing = 2;  // of those that a curve is fitted to
constexpr int kLongestStraight = 10;
constexpr int kSplitLength = 40;  // from here on only the end of a piece is bent
constexpr float kJoint = 0.3f;    // that part of it

// The curve written last, with the number of its points in the output, so that its end can be
// taken back and bent once the next curve is known.
struct HcrBezierPiece {
  HcrBezier curve;
  int length;
  int emitted;
};

struct Fit {
  HcrBezier curve;
  int length;
};

struct Vector {
  float x, y;
  float length() const { return std::sqrt(x * x + y * y); }
};

// The two points must differ, as their distance is the divisor; hcrJoinBezier tests this first.
Vector Unit(HmmPoint from, HmmPoint to) {
  const auto length = static_cast<float>(Distance(from, to));
  return {static_cast<float>(to.x - from.x) / length, static_cast<float>(to.y - from.y) / length};
}

// The point that lies `length` from `from` in the direction of `way`.
HmmPoint Beyond(HmmPoint from, Vector way, float length) {
  // Only the direction of `way` matters, not its length, but it must not be zero.
  const float factor = length / way.length();
  const auto moved = [factor](int start, float step) {
    const float value = static_cast<float>(start) + step * factor;
    // A negative value becomes 0 before the conversion to an unsigned number; others are rounded
    // to the nearest unit.
    return value < 0 ? uint16_t{0} : Saturate<uint16_t>(value + 0.5f);
  };
  return {moved(from.x, way.x), moved(from.y, way.y)};
}

// Reads the untouched copy `in` and writes `out` from its beginning. Each run between two keys
// leaves out its last point, because the next run, the end of the stroke or the end of the ink
// writes it. The scratch arrays are shared by all runs, so their contents last only until the next
// resampling or measuring.
class Smoother {
 public:
  Smoother(const HmmPoint* in, HmmPoint* out, HmmPoint* resampled, float* params)
      : in_(in), out_(out), resampled_(resampled), params_(params) {}

  bool run(HcrKeyPoint* keys, int keyCount) {
    bool joins = false;  // a curve ends where the next run begins
    int from = keys[0].point;
    keys[0].point = 0;
    for (int k = 0; k + 1 < keyCount; ++k) {
      // Read before the key is overwritten below: until then a key holds an index into the input,
      // afterwards one into the output. `from` carries the old index into the next round.
      const int to = keys[k + 1].point;
      // Two keys of different strokes enclose no ink: only the last point of the stroke and its
      // pen lift are written.
      if (keys[k].stroke != keys[k + 1].stroke) {
        if (!add(in_[from]) || !add(kStrokeEnd)) return false;
        joins = false;
      } else if (!emitRun(from, to - from + 1, &joins, &keys[k])) {
        return false;
      }
      keys[k + 1].point = static_cast<uint16_t>(emitted_);
      from = to;
    }
    // These three go in without a test of room; they are the three pairs that the caller's buffer
    // has beyond kMaxSmoothed.
    out_[emitted_++] = in_[from];
    out_[emitted_++] = kStrokeEnd;
    out_[emitted_++] = kInkEnd;
    return true;
  }
  int emitted() const { return emitted_; }

 private:
  bool add(HmmPoint point) {
    if (emitted_ >= kMaxSmoothed) return false;
    out_[emitted_++] = point;
    return true;
  }

  bool emitRun(int from, int count, bool* joins, HcrKeyPoint* key) {
    const HmmPoint* run = in_ + from;
    int length = hcrChordParams(run, count, params_);
    // A straight run also clears `joins`, so that the curve after it isn't bent towards it.
    if (length <= kLongestStraight) {
      const int n = hcrResamplePolyline(run, count, kSpacing, resampled_);
      for (int i = 0; i + 1 < n; ++i) {
        if (!add(resampled_[i])) return false;
      }
      *joins = false;
      return n >= 0;
    }
    while (count > 1) {
      Fit fit;
      if (!fitRun(run, count, &fit)) return false;
      const int cut = findCut(run, count, fit);
      int used = count;
      // A cut is made only if at least four points lie behind it; otherwise the curve over the
      // whole run stays. With 40 points and a cut at 20, the curve is fitted again to the first
      // 20.
      if (count - cut >= 4) {
        used = cut;
        if (!fitRun(run, used, &fit)) return false;
      }
      if (!(*joins ? hcrJoinBezier(fit, key) : emitPiece(fit.curve, fit.length))) return false;
      *joins = true;
      // The next piece begins with the last point of this one. Of 40 points with 20 used, 21
      // remain.
      run += used - 1;
      count -= used - 1;
    }
    return true;
  }

  // Leaves the run's chord parameters behind, too.
  bool fitRun(const HmmPoint* run, int count, Fit* fit) {
    const int n = hcrResamplePolyline(run, count, kFitSpacing, resampled_);
    if (n < 0) return false;
    fit->curve = hcrFitCubicBezier(resampled_, n);
    // Measured on the run itself, not on the resampled points, as findCut needs one parameter for
    // each point of the run.
    fit->length = hcrChordParams(run, count, params_);
    return true;
  }

  // The first point where the curve has strayed too far; `count` when it never does.
  int findCut(const HmmPoint* run, int count, const Fit& fit) const {
    int strayed = 0;
    for (int j = 1; j < count; ++j) {
      const auto way = static_cast<uint32_t>(params_[j] * static_cast<float>(fit.length));
      const int off = Distance(run[j], hcrBezierPoint(fit.curve, params_[j]));
      // Adds up the distance from the curve, weighted by the step and by the way covered so far,
      // so that straying late in the run counts more. On a run of length 100 with steps of 0.1 and
      // every point 2 units off, the sum at j = 6 is about 42, which is over 30: the cut is there.
      strayed = static_cast<int>((params_[j] - params_[j - 1]) * static_cast<float>(off) * static_cast<float>(way) +
                                 static_cast<float>(strayed));
      if (j > 5 && strayed > 5 * j) return j;
    }
    return count;
  }

  // Points along the curve, without its end.
  bool hcrSampleBezier(const HcrBezier& curve, int length) {
    // A length of 23 gives four points, at t = 0, 0.25, 0.5 and 0.75. Below 5 nothing is written.
    const int pieces = length / kSpacing;
    const float step = 1.0f / static_cast<float>(std::max(pieces, 1));
    float t = 0;
    for (int i = 0; i < pieces; ++i, t += step) {
      if (!add(hcrBezierPoint(curve, t))) return false;
    }
    return true;
  }

  bool emitPiece(const HcrBezier& curve, int length) {
    const int before = emitted_;
    if (!hcrSampleBezier(curve, length)) return false;
    previous_ = {curve, length, emitted_ - before};
    return true;
  }

  bool hcrJoinBezier(Fit next, HcrKeyPoint* key) {
    HmmPoint* p = previous_.curve.p;
    HmmPoint* q = next.curve.p;
    // Without a handle on either side there is no direction to share. The test for a cusp also
    // keeps `way` from becoming zero, as it would for opposite directions.
    if (p[2] == p[3] || q[0] == q[1] || isCusp(p[2], p[3], q[1])) return emitPiece(next.curve, next.length);
    const Vector in = Unit(p[2], p[3]), out = Unit(q[0], q[1]);
    const Vector way{in.x + out.x, in.y + out.y};

    // Must come before the next curve is written, because it takes back points from the end of the
    // output.
    if (!bendPrevious({-way.x, -way.y}, key)) return false;
    const auto bent = [&](HcrBezier curve) {
      curve.p[1] = Beyond(curve.p[0], way, static_cast<float>(Distance(curve.p[0], curve.p[1])));
      return curve;
    };
    // A long curve is bent only in its first part. The second part is then what previous_
    // describes, so a later join touches that part alone.
    if (next.length < kSplitLength) return emitPiece(bent(next.curve), next.length);
    const BezierParts parts = hcrSplitBezier(next.curve, kJoint);
    const HcrBezier first = bent(parts.first);
    return hcrSampleBezier(first, Distance(first.p[0], first.p[3])) &&
           emitPiece(parts.second, Distance(parts.second.p[0], parts.second.p[3]));
  }

  // Sharper than 120 degrees.
  static bool isCusp(HmmPoint before, HmmPoint at, HmmPoint behind) {
    const int ax = before.x - at.x, ay = before.y - at.y, bx = behind.x - at.x, by = behind.y - at.y;
    const double dot = double(ax) * bx + double(ay) * by;
    // Compares squares to avoid roots: the angle between the two arms is under 60 degrees when its
    // cosine is over one half.
    return dot > 0 && 4 * dot * dot > (double(ax) * ax + double(ay) * ay) * (double(bx) * bx + double(by) * by);
  }

  bool bendPrevious(Vector back, HcrKeyPoint* key) {
    HcrBezier end = previous_.curve;
    int length = previous_.length, rewritten = previous_.emitted;
    if (length >= kSplitLength) {
      end = hcrSplitBezier(end, 1 - kJoint).second;
      length = Distance(end.p[0], end.p[3]);
      // Of 20 points written for a long curve, the last 6 are taken back and written anew from the
      // bent end.
      rewritten = static_cast<int>(kJoint * static_cast<float>(rewritten));
    }
    end.p[2] = Beyond(end.p[3], back, static_cast<float>(Distance(end.p[2], end.p[3])));
    const int start = emitted_ - rewritten;
    emitted_ = start;
    if (!hcrSampleBezier(end, length)) return false;
    // The new end may have more or fewer points than the old one. A key that pointed behind the
    // rewritten part has to follow; one at or before its start stays valid.
    if (key->point > start) key->point = static_cast<uint16_t>(emitted_);
    return true;
  }

  const HmmPoint* in_;
  HmmPoint* out_;
  HmmPoint* resampled_;
  float* params_;
  int emitted_ = 0;
  HcrBezierPiece previous_ = {};
};

}  // namespace

bool BesierInterAndResampleSmooth(HmmPoint* points, int* count, HcrKeyPoint* keys, int keyCount, HwrMemStack* scratch) {
  // Too few points to smooth: the line and its keys stay as they are, and this counts as success.
  if (*count < 4) return true;
  const auto pairs = static_cast<uint32_t>(*count);
  HwrScratch written(scratch, pairs * sizeof(HmmPoint));
  HwrScratch params(scratch, pairs * sizeof(float));
  HwrScratch resampled(scratch, kMaxResampled * sizeof(HmmPoint));
  if (!written || !params || !resampled) return false;
  // The output goes into `points` and may overtake the input, hence the copy.
  std::copy_n(points, pairs, written.as<HmmPoint>());
  Smoother smoother(written.as<HmmPoint>(), points, resampled.as<HmmPoint>(), params.as<float>());
  if (!smoother.run(keys, keyCount)) return false;
  *count = smoother.emitted();
  return true;
}
