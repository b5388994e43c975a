// What is measured of a line, of the boundaries between its groups and of runs of them.
#include "handwriting/segment/grouping/groups.h"
#include "handwriting/segment/measures/contour_gap.h"
#include "handwriting/segment/measures/ink_grid.h"
#include "handwriting/segment/measures/line_measures.h"
#include "handwriting/segment/measures/trajectory.h"
#include "handwriting/segment/records/path_edits.h"
#include "tests/stages/segment_line.h"

namespace {

template <typename Numbers>
void PrintNumbers(const char* name, const Numbers& numbers) {
  printf("%s", name);
  for (int number : numbers) printf(" %d", number);
  printf("\n");
}

// What the engine doesn't resample stays as it is here.
void PrintResampled(const InkSpan& ink, double ratio) {
  std::vector<uint16_t> out(2 * kInterpolatedSlots);
  const int count = hcrSegInterpolation(ink, ratio, out.data());
  const InkSpan result = count ? InkSpan{out.data(), count} : ink;
  uint16_t sum = 0;
  std::vector<int> starts{0};
  for (int i = 0; i < result.count; ++i) {
    sum = static_cast<uint16_t>(sum + (i + 1) * (result.at(i)[0] + 3 * result.at(i)[1]));
    if (!IsPoint(result.at(i)) && i + 1 < result.count) starts.push_back(i + 1);
  }
  printf("resampled %d %d %d\n", count == 0, result.count, sum);
  if (count) PrintNumbers("starts", starts);
}

void PrintRun(StageLine& s, int first, int last, int height, int centreY, double ratio) {
  const HcrPreSegRecord* groups = s.groups().groups;
  HcrPathSeg seg;
  ClearSegment(&seg);
  for (int i = first; i <= last; ++i) AddPreSegTempl(&seg, groups[i]);
  printf("run %d %d %d %d %d %d %d %d %d %d %d", first, last, seg.left, seg.right, seg.top, seg.bottom, seg.height,
         seg.width, seg.centroidX, seg.centroidY, seg.pointCount);
  for (int i = 0; i < seg.primCount; ++i) printf(" %d", seg.prims[i]);
  printf("\n");

  const InkSpan line{s.line.primPoints, s.line.primPointCount}, run = InkOfRun(s.line, groups, first, last);
  const int firstSlot = static_cast<int>(run.points - line.points) / 2;
  std::vector<int16_t> path(kTrajectoryFeatures);
  hcrSegGet32GeoFeat(line, firstSlot, firstSlot + run.count - 2, {centreY, height, s.language() == 3 ? 5 : 6},
                     path.data());
  PrintNumbers("path", path);
  std::vector<uint16_t> points(2 * kInterpolatedSlots), cells(9);
  const int count = hcrSegInterpolation(run, ratio, points.data());
  GetCurBitMap({points.data(), count}, ratio, {seg.left, seg.right, seg.top, seg.bottom}, cells.data());
  PrintNumbers("cells", cells);
  printf("area %d\n", hcrSegGetGridInkArea(s.line, groups[first], seg.width, seg.height));
}

void Features(const StageCase& c) {
  StageLine s(c);
  hcrPreSegmentChnKorJap(&s.line, s.language());
  const HcrPreSegRecord* groups = s.groups().groups;
  const int count = s.groups().groupCount, strokes = s.line.primCount;
  const int height = hcrSegGetCoreHeight(s.line.prims, strokes), centreY = hcrSegGetCenterY(s.line.prims, strokes);
  const double ratio = 60.0 / height;
  printf("core %d %d %d\n", height, hcrSegGetCenterX(s.line.prims, strokes), centreY);
  PrintResampled({s.line.primPoints, s.line.primPointCount}, ratio);
  std::vector<int> gaps, quarters;
  for (int b = 0; b + 1 < count; ++b) {
    gaps.push_back(GetShapeDis(s.line, groups, b, count, height));
    quarters.push_back(GetQuarterShapeDis(s.line, groups, b, count, height));
  }
  if (!gaps.empty()) PrintNumbers("gaps", gaps);
  if (!gaps.empty()) PrintNumbers("quarters", quarters);
  const std::vector<int> runs = c.numbers("runs");
  for (size_t i = 0; i + 1 < runs.size(); i += 2) {
    if (runs[i] < count) PrintRun(s, runs[i], std::min(runs[i + 1], count - 1), height, centreY, ratio);
  }
}

const Stage features("segment", "features", Features);

}  // namespace
