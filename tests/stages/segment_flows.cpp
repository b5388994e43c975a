// The looks at a whole line before and after the search for its paths.
#include "handwriting/front/drivers/stroke_kinds.h"
#include "handwriting/segment/flows/small_marks.h"
#include "handwriting/segment/measures/slant.h"
#include "tests/stages/segment_line.h"

namespace {

void SlantOfLine(const StageCase& c) {
  StageLine s(c);
  s.useGroups(c);
  Slant slant;
  const bool isKnown = hcrSegEstimateSlant(s.line, &slant);
  printf("slant %d %d %d\n", isKnown ? 100 : 0, slant.angle, slant.weight);
}

void Marks(const StageCase& c) {
  StageLine s(c);
  hcrClassifyStrokesSorted(s.line);
  const std::vector<int> kinds = c.numbers("kinds");
  for (size_t i = 0; i < kinds.size(); ++i) s.line.prims[i].kind = static_cast<uint16_t>(kinds[i]);
  FindSmallMarks(s.line);
  printf("marks");
  for (int i = 0; i < s.line.primCount; ++i) printf(" %d,%d", s.line.prims[i].kind, s.line.prims[i].flag);
  printf("\n");
}

const Stage slant("segment", "slant", SlantOfLine);
const Stage marks("segment", "marks", Marks);

}  // namespace
