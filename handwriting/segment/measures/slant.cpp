// Steps that run roughly downwards or to the right are taken for parts of upright and flat strokes. Their mean angle,
// weighted by length, is the slant.
#include "handwriting/segment/measures/slant.h"

#include <algorithm>
#include <cmath>

#include "handwriting/ground/engine_state.h"
#include "handwriting/segment/measures/line_ink.h"

namespace {

constexpr double kDegrees = 57.29577951289617;
// Besides ignoring traces of ink, this limit keeps mean() from dividing by 0; ask isKnown() first.
constexpr double kLeastLength = 4.0;

struct Leaning {
  double length = 0, angles = 0;

  bool isKnown() const { return length >= kLeastLength; }
  double mean() const { return angles / length; }
};

struct Leanings {
  Leaning upright, flat;
  int steps = 0;

  // A step can count for both. (3, 4) has a length of 5 and leans 37 degrees from upright but 53
  // from flat, so it counts as upright alone; (1, 1) counts as both, with 45 and -45. The signs
  // are chosen so that turning the writing one way moves both means in the same direction. A step
  // without length counts for neither.
  void add(int dx, int dy) {
    const double length = std::sqrt(static_cast<double>(dx * dx + dy * dy));
    bool isUsed = false;
    if (dy > 0) {
      const double angle = dx == 0 ? 0 : std::acos(dy / length) * kDegrees;
      if (std::lround(angle) < 51) {
        upright.length += length;
        upright.angles += dx > 0 ? length * angle : -length * angle;
        isUsed = true;
      }
    }
    if (dx > 0) {
      const double angle = dy == 0 ? 0 : std::acos(dx / length) * kDegrees;
      if (std::lround(angle) <= 50) {
        flat.length += length;
        flat.angles += dy > 0 ? -length * angle : length * angle;
        isUsed = true;
      }
    }
    steps += isUsed;
  }
  int angle() const {
    const double sum = (upright.isKnown() ? upright.mean() : 0) + (flat.isKnown() ? flat.mean() : 0);
    return static_cast<int>(std::lround(upright.isKnown() && flat.isKnown() ? sum / 2 : sum));
  }
};

}  // namespace

// Adds up the steps of all the groups' strokes before it takes the angle. False leaves angle and
// weight at 0; when no step fits, the result is true, with both at 0 as well.
bool hcrSegEstimateSlant(const HcrSegLineInfo& line, Slant* slant) {
  *slant = {};
  const auto& table = *AreaOf<HcrPreSegTable>(line.engine, kAreaPreSegments);
  if (line.primCount < 1 || table.groupCount < 1) return false;
  Leanings leanings;
  int usedStrokes = 0, widths = 0, tallest = 0;
  for (const HcrPreSegRecord* g = table.groups; g < table.groups + table.groupCount; ++g) {
    if (g->strokeCount < 1 || g->strokeCount > kMaxSegStrokes || g->strokeCount > line.primCount) continue;
    const int before = usedStrokes;
    const int end = std::min<int>(g->firstStroke + g->strokeCount, line.primCount);
    for (int i = g->firstStroke; i < end; ++i) {
      const int stepsBefore = leanings.steps;
      const uint16_t* point = line.primPoints + 2 * line.prims[i].lineFirstPoint;
      for (int k = 1; k < line.prims[i].pointCount; ++k, point += 2)
        leanings.add(point[2] - point[0], point[3] - point[1]);
      usedStrokes += leanings.steps > stepsBefore;
    }
    // Groups that gave no usable step must not influence the size on which the weight rests.
    if (usedStrokes == before) continue;
    widths += g->width;
    tallest = std::max<int>(tallest, g->height);
  }
  slant->angle = leanings.angle();
  const int isLong = 3 * tallest <= widths;
  // Four tests are worth 25 each. Ten used strokes, 100 steps, a tallest group of 40 and widths of
  // 200 pass all but the second and give 75.
  slant->weight = 25 * ((usedStrokes >= 9) + (leanings.steps > 128) + (tallest > 32) + (tallest >= 17 && isLong));
  return true;
}
