#include "tests/stages/segment_line.h"

#include <algorithm>
#include <cstring>
#include <numeric>
#include <sstream>

#include "handwriting/segment/grouping/groups.h"

namespace {

struct Settings {
  uint16_t language, range, width, height, kind, olMode;

  explicit Settings(const StageCase& c) {
    std::istringstream words(c.text("line"));
    words >> language >> std::hex >> range >> std::dec >> width >> height >> kind >> olMode;
  }
};

}  // namespace

GmmSize StageLine::cutModelSize(const StageCase& c) {
  const Settings settings(c);
  return GmmSizeOf(settings.language, settings.olMode);
}

void StageLine::useGroups(const StageCase& c) {
  hcrPreSegmentChnKorJap(&line, language());
  const std::vector<int> numbers = c.numbers("groups");
  HcrPreSegTable& table = groups();
  table.groupCount = static_cast<uint16_t>(numbers.size() / 11);
  for (size_t i = 0; i < table.groupCount; ++i) {
    uint16_t fields[11];
    std::copy_n(numbers.begin() + static_cast<ptrdiff_t>(11 * i), 11, fields);
    std::memcpy(table.groups + i, fields, sizeof(fields));
  }
  table.groups[table.groupCount].firstStroke = static_cast<uint16_t>(line.primCount);
}

StageLine::StageLine(const StageCase& c, const std::vector<uint8_t>& model) {
  const auto [language, range, width, height, kind, olMode] = Settings(c);
  HwrImage image(language, olMode ? 44 : 40);
  const std::vector<uint8_t> zeros(GmmSizeOf(language, olMode).bytes());
  image.section(olMode ? 9 : 3, model.empty() ? zeros : model);
  engine_.load(image.bytes(), {}, olMode);
  HwrSetRange(range, engine_.block());
  HwrSetRect(width, height, static_cast<uint16_t>(c.number("refsize", 100)), engine_.block());
  HwrEngineState& s = state();
  s.stopFlag = static_cast<uint16_t>(c.number("stop"));

  const Ink ink = c.ink();
  uint16_t* points = AreaOf<uint16_t>(&s, kAreaLinePoints);
  std::copy(ink.words().begin(), ink.words().end(), points);
  HcrInkSet set = {points, AreaOf<HcrStrokeInfo>(&s, kAreaLineStrokes), static_cast<int16_t>(ink.pairs()), 0};
  hcrClearStrokeStats(&s.pageStats);
  hcrScanStrokeBoxes(&set, &s.pageStats, kLineStrokes, InkScan::kLine);
  std::iota(order_, order_ + kLineStrokes, 0);
  std::iota(rank_, rank_ + kLineStrokes, 0);

  line.order = order_;
  line.rank = rank_;
  line.gmmModel = &s.gmmModel;
  line.candScores = AreaOf<int32_t>(&s, kAreaCandScores);
  line.candRecogs = AreaOf<HcrSegCandRecog>(&s, kAreaCandRecogs);
  line.engine = &s;
  line.primPoints = line.strokePoints = points;
  line.params = &s.pageStats;
  line.strokes = line.prims = set.strokes;
  line.paths = AreaOf<HcrWordPath>(&s, kAreaPaths);
  line.beamStore = AreaOf<HcrWordPath>(&s, kAreaBeamStore);
  line.recogKind = kind;
  line.primPointCount = line.strokePointCount = static_cast<uint16_t>(ink.pairs());
  line.strokeCount = line.primCount = static_cast<int16_t>(set.strokeCount);
}
