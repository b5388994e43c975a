// From the ink of a page to its lines, and a line made level.
#include "handwriting/front/preparation/deskew.h"
#include "handwriting/front/preparation/line_split.h"
#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/ground/engine_state.h"
#include "tests/stages/stages.h"

namespace {

struct Page {
  Ink ink;
  std::vector<HcrStrokeInfo> strokes{kPageStrokes};
  HcrStrokeStats stats;
  HcrPrepPageInfo page = {};

  explicit Page(const StageCase& c) : ink(c.ink()) {
    hcrClearStrokeStats(&stats);
    page.page = {ink.data(), strokes.data(), static_cast<int16_t>(ink.pairs()), 0};
    page.stats = &stats;
    page.language = static_cast<uint16_t>(c.numbers("line")[0]);
    page.refSize = static_cast<uint16_t>(c.number("refsize"));
    page.recogKind = 3;
    hcrScanStrokeBoxes(&page.page, &stats, kPageStrokes, InkScan::kPage);
  }
};

void PrintEnds(const char* name, const uint16_t* ends, int count) {
  if (count == 0) return;
  printf("%s", name);
  for (int i = 0; i < count; ++i) printf(" %d", ends[i]);
  printf("\n");
}

void Lines(const StageCase& c) {
  Page p(c);
  const int status = hcrLineSegment(&p.page);
  printf("status %d\n", status);
  if (status) return;
  PrintEnds("lines", p.page.lineEnd, p.page.lineCount);
  PrintEnds("second", p.page.lineEndAlt, p.page.lineCountAlt);
}

void Deskew(const StageCase& c) {
  Page p(c);
  for (HcrStrokeInfo& s : p.strokes) s.lineFirstPoint = s.pageFirstPoint;
  std::vector<uint16_t> out(p.ink.words().size() + 2);
  HcrPrepLineInfo line = {};
  line.line = p.page.page;
  line.out.points = out.data();
  const bool turned = NormalizeRotate(&line);
  printf("turned %d\n", turned);
  if (!turned) return;
  printf("ink");
  for (int i = 0; i < p.ink.pairs(); ++i) {
    out[2 * i] == 0xFFFF ? printf(" ;") : printf(" %d,%d", out[2 * i], out[2 * i + 1]);
  }
  printf("\n");
}

const Stage lines("segment", "lines", Lines);
const Stage deskew("segment", "deskew", Deskew);

}  // namespace
