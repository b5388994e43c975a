#include "handwriting/segment/scoring/run.h"

#include "handwriting/segment/scoring/readings.h"

namespace {

RunBox BoxOf(const HcrPreSegRecord& g) { return {g.x0, g.x1, g.y0, g.y1}; }
RunBox Join(const RunBox& a, const HcrPreSegRecord& g) {
  return {std::min<int>(a.left, g.x0), std::max<int>(a.right, g.x1), std::min<int>(a.top, g.y0),
          std::max<int>(a.bottom, g.y1)};
}

// Where the pen turns between two points of the ink, seen from the point two further out on either side.
int TurnAt(const Run& run, int before, int behind) {
  if (before < 2 || behind + 2 >= run.line.line.primPointCount) return kMissingFeature;
  const uint16_t *p = run.point(behind), *q = run.point(before);
  if (!IsPoint(p + 2) || !IsPoint(p + 4) || !IsPoint(q - 2) || !IsPoint(q - 4)) return kMissingFeature;
  return TurnBetween(p[0] - p[4], p[1] - p[5], q[0] - q[-4], q[1] - q[-3]);
}

}  // namespace

Run::Run(const LineGaps& line, int first, int last)
    : line(line),
      first(first),
      last(last),
      box(BoxOf(line.groups[first])),
      hasPrevious(first > 0),
      hasNext(last + 1 < line.count) {
  const HcrPreSegRecord* groups = line.groups;
  int64_t sumX = 0, sumY = 0, points = 0;
  for (int i = first; i <= last; ++i) {
    box = Join(box, groups[i]);
    sumX += int64_t{groups[i].pointCount} * groups[i].meanX;
    sumY += int64_t{groups[i].pointCount} * groups[i].meanY;
    points += groups[i].pointCount;
  }
  width = box.right - box.left;
  height = box.bottom - box.top;
  middle = (box.left + box.right) / 2;
  centroidX = points ? static_cast<int>(sumX / points) : 0;
  centroidY = points ? static_cast<int>(sumY / points) : 0;

  if (hasPrevious) {
    previous = BoxOf(groups[first - 1]);
    if (first >= 2 && previous.right - groups[first - 2].x0 < line.coreHeight && line.isNarrowGap(first - 2)) {
      previous = Join(previous, groups[first - 2]);
    }
  }
  if (hasNext) {
    next = BoxOf(groups[last + 1]);
    if (last + 2 < line.count && groups[last + 2].x1 - next.left < line.coreHeight && line.isNarrowGap(last + 1)) {
      next = Join(next, groups[last + 2]);
    }
  }
  firstSlot = FirstSlot(line.line, groups[first]);
  slotBefore = hasPrevious ? firstSlot - 2 : firstSlot;
  const int end = FirstSlot(line.line, groups[last + 1]);
  lastSlot = end - 2;
  slotBehind = hasNext ? end : lastSlot;
}

void RawFeatures::setTrajectory() {
  const int shift = unit == 64 ? 6 : 5;
  hcrSegGet32GeoFeat(run.lineInk(), run.firstSlot, run.lastSlot, {run.line.centreY, run.line.coreHeight, shift},
                     values);
}

void RawFeatures::setRelations(int slot, bool preferNext) {
  if (run.isWholeLine()) {
    std::fill_n(values + slot, 5, int16_t{kMissingFeature});
    return;
  }
  const bool isNext = preferNext ? run.hasNext : !run.hasPrevious;
  const RunBox &box = run.box, &other = isNext ? run.next : run.previous;
  setScaled(slot, box.top - other.top);
  setScaled(slot + 1, box.bottom - other.bottom);
  setScaled(slot + 2, box.bottom - other.top);
  setScaled(slot + 3, other.bottom - box.top);
  setScaled(slot + 4, isNext ? other.right - box.left : box.right - other.left);
}

void RawFeatures::setRivals(int slot, int longestRun) {
  const RunReadings& readings = *ReadingsOf(run.line.line.engine);
  int spread = 0, best = kNothingRead;
  for (int s = std::max(0, run.first - longestRun + 1); s <= run.last; ++s) {
    const int end = std::min({run.last + longestRun - 2, run.line.count - 1, s + longestRun - 1});
    for (int e = std::max(run.first, s); e <= end; ++e) {
      const int at = s * longestRun + e - s;
      if (readings.spread[at] <= spread || (s == run.first && e == run.last)) continue;
      spread = readings.spread[at];
      best = readings.best[at];
    }
  }
  set(slot, spread);
  set(slot + 1, best);
}

void RawFeatures::setReading(int slot, int longestRun) {
  HwrEngineState* state = run.line.line.engine;
  const int at = run.first * longestRun + run.extent();
  set(slot, ReadingsOf(state)->spread[at]);
  set(slot + 1, ReadingsOf(state)->best[at]);
  std::copy_n(HeadersOf(state)->bytes[at], 8, values + slot + 2);
}

void RawFeatures::setJumps(int slot) {
  const auto setJump = [&](int at, bool exists, int from, int to) {
    const uint16_t *before = run.point(from), *behind = run.point(to);
    const bool isKnown = exists && IsPoint(before) && IsPoint(behind);
    set(at, isKnown ? scaled(behind[0] - before[0]) : kMissingFeature);
    set(at + 1, isKnown ? scaled(run.line.centreY - before[1]) : kMissingFeature);
  };
  setJump(slot, run.hasPrevious, run.slotBefore, run.firstSlot);
  setJump(slot + 2, run.hasNext, run.lastSlot, run.slotBehind);
}

void RawFeatures::setGrid(int slot) {
  uint16_t points[2 * kInterpolatedSlots], cells[9];
  const InkSpan ink = {run.point(run.firstSlot), run.lastSlot + 1 - run.firstSlot};
  const int count = hcrSegInterpolation(ink, run.line.ratio, points);
  GetCurBitMap({points, count}, run.line.ratio, run.box, cells);
  for (int i = 0; i < 9; ++i) set(slot + i, cells[i]);
}

int TurnAtStart(const Run& run) {
  return run.hasPrevious ? TurnAt(run, run.slotBefore, run.firstSlot) : kMissingFeature;
}
int TurnAtEnd(const Run& run) { return run.hasNext ? TurnAt(run, run.lastSlot, run.slotBehind) : kMissingFeature; }

int64_t RatioToBoundary(int64_t inside, int64_t boundary, int unit) {
  if (boundary == 0) return inside * unit;
  if (boundary > 0) return inside * unit / boundary;
  return inside < 0 ? boundary * unit / inside : -inside * unit / boundary;
}
