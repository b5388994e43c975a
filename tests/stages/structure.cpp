// Candidates judged by the strokes of their characters: by all rules of a language, or by one family.
#include <algorithm>
#include <sstream>

#include "handwriting/front/memory/engine_state.h"
#include "handwriting/post/structural/accent_letters.h"
#include "handwriting/post/structural/accent_pairs.h"
#include "handwriting/post/structural/common_symbols.h"
#include "handwriting/post/structural/digits.h"
#include "handwriting/post/structural/look_alikes.h"
#include "handwriting/post/structural/russian_rules.h"
#include "handwriting/post/structural/special_symbols.h"
#include "handwriting/post/structural/stroke_shapes.h"
#include "handwriting/post/structural/structural_post.h"
#include "tests/stages/stages.h"
#include "tests/support/hwr_image.h"

namespace {

class JudgedLine {
 public:
  explicit JudgedLine(const StageCase& c) {
    engine_.load(HwrImage(0).bytes());
    HwrEngineState* s = static_cast<HwrEngineState*>(engine_.block());
    std::istringstream words(c.text("line"));
    words >> s->language >> std::hex >> s->rangeFlags >> std::dec >> s->areaWidth >> s->areaHeight >> s->recogKind;
    s->refSize = static_cast<uint16_t>(c.number("reference", 100));

    const Ink ink = c.ink();
    auto* points = AreaOf<uint16_t>(s, kAreaLinePoints);
    std::copy(ink.words().begin(), ink.words().end(), points);
    HcrInkSet set = {points, AreaOf<HcrStrokeInfo>(s, kAreaLineStrokes), static_cast<int16_t>(ink.pairs()), 0};
    HcrStrokeStats stats;
    hcrClearStrokeStats(&stats);
    hcrScanStrokeBoxes(&set, &stats, kLineStrokes, InkScan::kLine);
    input.engine = s;
    input.strokePoints = input.primPoints = points;
    input.strokes = input.prims = set.strokes;
    input.paths = AreaOf<HcrWordPath>(s, kAreaPaths);
    input.recogKind = s->recogKind;
    input.strokePointCount = input.primPointCount = static_cast<uint16_t>(ink.pairs());
    input.strokeCount = input.primCount = static_cast<int16_t>(set.strokeCount);

    for (const std::vector<StageCharacter>& path : c.paths()) {
      HcrWordPath& out = input.paths[input.pathCount++];
      out = {};
      for (const StageCharacter& character : path) {
        out.segs[out.segCount++] = segOf(character, c.number("cut"));
      }
      out.groupCount = out.segCount;
      if (c.find("uncounted")) out.segs[c.number("uncounted")].candCount = 0;
    }
  }

  // Calls one family for every character.
  template <typename Family>
  void judge(Family family, bool countsEnd) {
    StruUnit unit;
    unit.input = &input;
    unit.boxes = AreaOf<HcrStrokeBox>(input.engine, kAreaStrokeBoxes);
    unit.ink = input.primPoints;
    unit.inkLength = input.primPointCount + countsEnd;
    input.primPoints[2 * input.primPointCount] = input.primPoints[2 * input.primPointCount + 1] = 0xFFFF;
    FillStrokeBoxes(&unit, input.prims, input.primCount);
    auto* ink = AreaOf<uint16_t>(input.engine, kAreaCharInk);
    for (int p = 0; p < input.pathCount; ++p) {
      ParaCal(&unit, p);
      for (int i = 0; i < input.paths[p].segCount; ++i) {
        HcrPathSeg* seg = input.paths[p].segs + i;
        const int length = SeparateCharIdxData(unit, *seg, ink);
        StruChar character = {&unit, p, i, seg, ink, length, hcrGetMaxStrokeLen(*seg, unit.boxes)};
        family(&character);
        i += character.added;
      }
    }
  }

  void printPaths() const {
    for (const HcrWordPath* path = input.paths; path < input.paths + input.pathCount; ++path) {
      printf("path\n");
      for (const HcrPathSeg* seg = path->segs; seg < path->segs + path->segCount; ++seg) {
        printf("char ");
        for (int i = 0; i < seg->primCount; ++i) printf(i ? ",%d" : "%d", seg->prims[i]);
        for (int i = 0; i < seg->candCount; ++i) printf(" %04X:%d", seg->candCode[i], seg->candDist[i]);
        printf("\n");
      }
    }
  }
  void printSplit(int path, int index) const {
    printf("split %d %d", path, index);
    for (int i : {index, index + 1}) {
      const HcrPathSeg& seg = input.paths[path].segs[i];
      printf("  %d %d %d %d %d", seg.left, seg.top, seg.right, seg.bottom, seg.groupSpan);
    }
    printf("\n");
  }

  HcrPostInput input = {};

 private:
  HcrPathSeg segOf(const StageCharacter& character, int cut) const {
    HcrPathSeg seg = {};
    std::fill_n(seg.candCode, kMaxSegCands, uint16_t{0xFFFF});
    std::fill_n(seg.candDist, kMaxSegCands, uint16_t{0xFFFF});
    std::fill_n(seg.candCost, kMaxSegCands, 0xFFFFFFFFu);
    seg.groupSpan = 1;
    int left = 0xFFFF, right = 0, top = 0xFFFF, bottom = 0;
    for (int stroke : character.strokes) {
      const HcrStrokeInfo& info = input.prims[stroke];
      seg.prims[seg.primCount++] = static_cast<uint16_t>(stroke);
      seg.pointCount = static_cast<int16_t>(seg.pointCount + info.pointCount);
      left = std::min<int>(left, info.x0);
      right = std::max<int>(right, info.x1);
      top = std::min<int>(top, info.y0);
      bottom = std::max<int>(bottom, info.y1);
    }
    seg.left = static_cast<int16_t>(left);
    seg.right = static_cast<int16_t>(right);
    seg.top = static_cast<int16_t>(top);
    seg.bottom = static_cast<int16_t>(bottom);
    seg.width = static_cast<int16_t>(right - left);
    seg.height = static_cast<int16_t>(bottom - top);
    const int count = static_cast<int>(character.candidates.size()), counted = std::max(count - cut, count ? 1 : 0);
    for (int i = 0; i < count; ++i) {
      seg.candCode[i] = character.candidates[i].first;
      if (i < counted) seg.candDist[i] = character.candidates[i].second;
    }
    seg.candCount = static_cast<int16_t>(counted);
    return seg;
  }

  HwrEngine engine_{1965328};
};

void RunFamily(const std::string& name, JudgedLine* line) {
  const bool countsEnd = IsCjkLanguage(line->input.engine->language);
  if (name == "ComSymPost") line->judge([](StruChar* c) { ComSymPost(*c); }, countsEnd);
  if (name == "SpecSymPost") line->judge([](StruChar* c) { SpecSymPost(*c); }, countsEnd);
  if (name == "NumPost") line->judge([](StruChar* c) { NumPost(*c); }, countsEnd);
  if (name == "hcrRusCharRules") line->judge([](StruChar* c) { hcrRusCharRules(*c); }, countsEnd);
  if (name == "hcrHatShapeRules") {
    line->judge(
        [](StruChar* c) {
          for (int i = 0; i < c->seg->candCount; ++i) hcrHatShapeRules(*c, i, c->seg->candCode[i]);
        },
        countsEnd);
  }
}

void RunLanguage(HcrPostInput* input) {
  const uint16_t language = input->engine->language;
  if (IsChineseLanguage(language)) return hcrStructuralPostProcChn(input);
  if (language == kLanguageKorean) return hcrStructuralPostProcKor(input);
  if (language == kLanguageJapanese) return hcrStructuralPostProcJpn(input);
  hcrStructuralPostProc(input);
}

void Structure(const StageCase& c) {
  JudgedLine line(c);
  const HcrPostInput& input = line.input;
  const std::vector<HcrWordPath> before(input.paths, input.paths + input.pathCount);
  if (const std::string* family = c.find("rules")) {
    RunFamily(*family, &line);
  } else {
    RunLanguage(&line.input);
  }
  for (int p = 0; p < input.pathCount; ++p) {
    const HcrWordPath &was = before[p], &is = input.paths[p];
    for (int i = 0, old = 0; i + 1 < is.segCount && old < was.segCount; ++i, ++old) {
      if (is.segs[i].primCount == was.segs[old].primCount) continue;
      line.printSplit(p, i++);
    }
  }
  line.printPaths();
}

void Confusion(const StageCase& c) {
  JudgedLine line(c);
  const uint16_t language = line.input.engine->language;
  line.judge(
      [&](StruChar* character) {
        CharComSymPost(character);
        const int path = character->pathIndex, i = character->segIndex;
        if (character->added) line.printSplit(path, i);
        if (character->seg->candCount == 0) printf("first %d %d %X\n", path, i, character->seg->candCode[0]);
      },
      language <= 2 || language == 84);
  line.printPaths();
}

void Hats(const StageCase& c) {
  JudgedLine line(c);
  const auto hat = c.number("hat");
  auto* add = hat == 1 ? AddHat1 : hat == 2 ? AddHat2 : hat == 3 ? AddHat3 : hat == 4 ? AddHat4 : AddHat6;
  HcrWordPath& path = line.input.paths[0];
  for (HcrPathSeg* seg = path.segs; seg < path.segs + path.segCount; ++seg) {
    for (int i = 0; i < seg->candCount; ++i) add(seg, i, seg->candCode + i, line.input.engine->language);
  }
  line.printPaths();
}

const Stage structure("structure", "structure", Structure);
const Stage confusion("structure", "confusion", Confusion);
const Stage hats("structure", "hats", Hats);

}  // namespace
