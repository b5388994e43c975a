// How the strokes of a line are grouped, and what they look like.
#include "handwriting/segment/grouping/groups.h"
#include "handwriting/segment/measures/stroke_shapes.h"
#include "tests/stages/segment_line.h"

namespace {

void Groups(const StageCase& c) {
  StageLine s(c);
  const int status = hcrPreSegmentChnKorJap(&s.line, s.language());
  printf("status %d\n", status);
  if (status) return;
  for (int i = 0; i < s.groups().groupCount; ++i) {
    const HcrPreSegRecord& g = s.groups().groups[i];
    printf("group %d %d %d %d %d %d %d %d %d %d %d\n", g.x0, g.x1, g.y0, g.y1, g.strokeCount, g.height, g.width,
           g.meanX, g.meanY, g.pointCount, g.firstStroke);
  }
  printf("kinds");
  for (int i = 0; i < s.line.primCount; ++i) printf(" %d", s.line.prims[i].kind);
  const HcrStrokeStats& t = *s.line.params;
  printf("\nstats %d %d %d %d %d %d %d %d %d %d %d %d\n", t.maxH, t.maxW, t.avgGap, t.avgTallH, t.avgWideW, t.meanTop,
         t.meanBottom, t.vGapAvg, t.dMeanX, t.dMeanY, t.segGap, t.ptsAvg);
}

void Shapes(const StageCase& c) {
  const std::vector<int> boxes = c.numbers("boxes");
  HcrSegLineInfo line = {};
  HcrStrokeInfo stroke = {};
  HcrStrokeStats stats = {};
  line.prims = &stroke;
  line.params = &stats;
  printf("shapes");
  for (size_t i = 0; i + 3 < boxes.size(); i += 4) {
    stroke.h = static_cast<uint16_t>(boxes[i]);
    stroke.w = static_cast<uint16_t>(boxes[i + 1]);
    stats.avgTallH = static_cast<uint16_t>(boxes[i + 2]);
    stats.avgWideW = static_cast<uint16_t>(boxes[i + 3]);
    printf(" %d", hcrIsDot(line, 0, kPreparedStrokesOfLine) + 2 * hcrIsVert(line, 0, kPreparedStrokesOfLine) +
                      4 * hcrIsHori(line, 0, kPreparedStrokesOfLine));
  }
  printf("\n");
}

const Stage groups("segment", "groups", Groups);
const Stage shapes("segment", "shapes", Shapes);

}  // namespace
