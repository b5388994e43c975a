#include "beautify/engine/segments/width_rhythm.h"

#include <algorithm>

#include "beautify/engine/geometry/beziers.h"
#include "beautify/engine/segments/segment.h"

using namespace cb;

namespace {

// A segment with this bit has a width profile of its own. Nothing in the engine sets it.
constexpr uint16_t kThread = 0x0001;

uint8_t Percent(double value) { return Saturate<uint8_t>(value); }
// 100 less a share of the style's degree.
uint8_t Less(double share) { return Percent(100.0 - Saturate<int>(share)); }

void SetWidths(CbSegment* s, uint8_t w0, uint8_t w1, uint8_t w2, uint8_t w3) {
  const uint8_t widths[4] = {w0, w1, w2, w3};
  std::copy_n(widths, 4, s->widthPct);
}

// Falls by `step` from `width` over the segment.
void SetFalling(CbSegment* s, double width, double step) {
  const double third = step / 3;
  SetWidths(s, Percent(width), Percent(width - third), Percent(width + third * -2), Percent(width - step));
}

void Thin(CbSegment* s) {
  for (uint8_t& width : s->widthPct) width = static_cast<uint8_t>(width < 41 ? 20 : (width + 1) / 2);
}

bool SameStroke(const CbSegment& a, const CbSegment& b) { return StrokeNumber(a) == StrokeNumber(b); }

bool IsSmoothSgmtJoint(const CbSegment& a, const CbSegment& b) {
  const auto tangent = [](CbPoint from, CbPoint to) {
    return Vector<double>{double(static_cast<int16_t>(to.x - from.x)), double(static_cast<int16_t>(to.y - from.y))};
  };
  const Vector<double> u = tangent(a.ctrl[2], a.ctrl[3]), v = tangent(b.ctrl[0], b.ctrl[1]);
  // A curve without a direction at its end joins smoothly: its cosine is not a number.
  return !((u.x * v.x + u.y * v.y) / (length(u) * length(v)) < -0.70710678);
}

// How many segments from the first one on continue each other smoothly.
int RunLength(const CbSegment* segments, int n) {
  int run = 1;
  while (run < n && SameStroke(segments[run - 1], segments[run]) &&
         IsSmoothSgmtJoint(segments[run - 1], segments[run])) {
    ++run;
    if (segments[run - 1].flags & kThread) break;
  }
  return run;
}

// Short ends are thinned, and long hooks between other segments.
bool IsThinned(const CbSegment& s, double mean, bool thinHooks) {
  if (s.location == kCbFirst || s.location == kCbLast) return s.chordLen < mean / 10;
  return thinHooks && s.location == kCbMiddle && (s.strokeType == kCbTi || s.strokeType == kCbGou) && s.chordLen > mean;
}

void SetRhythm(CbSegment* segments, int n, double mean, uint16_t degree, uint16_t style) {
  const double fall = 0.8 * degree, least = 100 - fall;
  for (int j = 0; j < n;) {
    CbSegment* s = &segments[j];
    if (s->flags & kThread) {
      SetWidths(s, Percent(0.5 * least), Percent(0.3 * least), Percent(0.1 * least), Percent(0.05 * least));
      ++j;
      continue;
    }
    const bool afterThread = j > 0 && segments[j - 1].flags & kThread;
    const int run = RunLength(s, n - j);
    if (run == 1) {
      if (s->strokeType == kCbHeng) {
        SetWidths(s, 90, Less(0.5 * degree), Less(0.5 * degree), Less(0.4 * degree));
      } else {
        SetFalling(s, 100, fall);
      }
      if (afterThread) s->widthPct[0] = Percent(least);
      if (IsThinned(*s, mean, true)) Thin(s);
      ++j;
      continue;
    }
    const double step = fall / run;
    const bool thinHooks = style < 17 || style > 20;
    for (int i = 0; i < run; ++i) {
      SetFalling(&s[i], 100 - i * step, step);
      if (i == 0 && afterThread) s->widthPct[0] = Percent(1.2 * least);
      if (IsThinned(s[i], mean, thinHooks)) Thin(&s[i]);
    }
    j += run;
  }
}

void SetOldStyle(CbSegment* s, uint16_t degree) {
  if (degree > 0 && s->strokeType == kCbHeng && s->location != kCbMiddle) {
    SetWidths(s, 90, Less(0.5 * degree), Less(0.5 * degree), Less(0.2 * degree));
  } else if (degree > 0 && s->strokeType == kCbShu && s->location == kCbWhole) {
    SetWidths(s, 85, 80, 80, 85);
  } else {
    SetWidths(s, 80, 80, 80, 80);
  }
}

}  // namespace

int TransformParamYY(CbSegment* segments, int n, double mean, uint16_t degree, uint16_t style) {
  constexpr uint16_t kOldStyle = 21;
  if (1 <= style && style < kOldStyle && degree > 0) {
    SetRhythm(segments, n, mean, degree, style);
    return 0;
  }
  for (int i = 0; i < n; ++i) {
    if (style == kOldStyle) {
      SetOldStyle(&segments[i], degree);
    } else {
      SetWidths(&segments[i], 100, 100, 100, 100);
    }
  }
  return 0;
}
