// The plain two-sided outline of a segment, from which every renderer starts.
//
// The centre curve is sampled at four places, each sample moves off along the curve's normal on either side, and a
// cubic goes through the four. Near an end that the segment shares with its neighbour there is no outline: the joint
// will bridge the gap.

#include <initializer_list>

#include "beautify/engine/geometry/linear.h"
#include "beautify/engine/records/memory.h"
#include "beautify/engine/renderers/services.h"

using namespace cb;

namespace {

struct Window {
  double t[4];
};

Window SampleWindow(int location, double pen, double length) {
  const double r = ratio(pen, length);
  double from = 0, to = 1;
  if (location == kCbMiddle || location == kCbLast) from = r >= 0.5 ? 0.15 : r;
  if (location == kCbMiddle || location == kCbFirst) to = 1 - r <= 0.5 ? 0.85 : 1 - r;
  return {{from, from + 0.25 * (to - from), from + 0.75 * (to - from), to}};
}

// A broad nib held at 40 degrees: strokes along it are hairlines. Straight downstrokes are drawn without it.
bool HasNib(const CbSegment& segment, int style) {
  if (style != 23 && style != 33) return false;
  return segment.strokeType != kCbLine || (segment.flags & (kCbDown | kCbUp)) != kCbDown;
}

Vector<double> AcrossNib(Vector<double> v) {
  constexpr Vector<double> kNib = {0.766, -0.6428};
  return kNib * (v.x * kNib.x + v.y * kNib.y);
}

// The cubic through four points at 0, 0.25, 0.75 and 1; the points themselves when the solver fails.
CbBezier FitThrough(const CbBezier& through) {
  constexpr double kWeights[16] = {
      1,        0,        0,        0,         //
      0.421875, 0.421875, 0.140625, 0.015625,  //
      0.015625, 0.140625, 0.421875, 0.421875,  //
      0,        0,        0,        1,
  };
  double places[2][4], fit[2][4];
  for (int i = 0; i < 4; ++i) {
    places[0][i] = through[i].x;
    places[1][i] = through[i].y;
  }
  if (JacobiForPoints<4>(kWeights, places, fit) != 0) return through;
  CbBezier out;
  for (int i = 0; i < 4; ++i) out[i] = toPoint(fit[0][i], fit[1][i]);
  return out;
}

}  // namespace

void cb::sidePoints(const CbBezier& centre, const double t[4], const double reach[4], Pen pen, CbBezier* upper,
                    CbBezier* lower) {
  CbBezier repaired = centre;
  repairControlPoints(&repaired);
  for (int i = 0; i < 4; ++i) {
    double x, y;
    GetXY(centre, t[i], &x, &y);
    const CbPoint sample = toPoint(x, y);
    const Vector<double> along = derivative(repaired, t[i]);
    const double speed = length(along);
    if (speed < kTiny) {
      (*upper)[i] = i ? (*upper)[i - 1] : sample;
      (*lower)[i] = i ? (*lower)[i - 1] : sample;
      continue;
    }
    Vector<double> normal = {along.y, -along.x};
    if (pen == Pen::kNib) normal = AcrossNib(normal);
    const Vector<double> offset = normal * reach[i] / speed;
    (*upper)[i] = move(sample, offset);
    (*lower)[i] = move(sample, -offset);
  }
}

int CalPrimaryContour(const CbSegment* segment, double pen, CbBezier* upper, CbBezier* lower) {
  void* block = GetGlobalRam();
  if (!block) return kCbNull;
  const Window window = SampleWindow(segment->location, pen, segment->chordLen);
  double reach[4];
  for (int i = 0; i < 4; ++i) reach[i] = segment->widthPct[i] / 100.0 * pen;
  CbBezier above, below;
  sidePoints(segment->ctrl, window.t, reach, HasNib(*segment, CbState(block)->currentStyle) ? Pen::kNib : Pen::kRound,
             &above, &below);
  *upper = FitThrough(above);
  *lower = FitThrough(below);
  return 0;
}
