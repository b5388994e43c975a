// A line of a case behind the segmentation, with a block of its own around it.
#pragma once

#include <algorithm>
#include <sstream>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/structural/stroke_boxes.h"
#include "handwriting/post/structural/stroke_shapes.h"
#include "tests/stages/stages.h"
#include "tests/support/hwr_image.h"

// The constructor puts the case into the engine's block, judge lets a family change the characters
// there, and the print methods show the outcome. input holds pointers into that block, so it is of
// use only while this object lives.
class JudgedLine {
 public:
  explicit JudgedLine(const StageCase& c) {
    engine_.load(HwrImage(0).bytes());
    HwrEngineState* s = static_cast<HwrEngineState*>(engine_.block());
    std::istringstream words(c.text("line"));
    // std::hex stays in force until it is changed, so std::dec must follow the range or the area
    // and kind would be read in base 16 too.
    words >> s->language >> std::hex >> s->rangeFlags >> std::dec >> s->areaWidth >> s->areaHeight >> s->recogKind;
    s->refSize = static_cast<uint16_t>(c.number("reference", 100));

    const Ink ink = c.ink();
    auto* points = AreaOf<uint16_t>(s, kAreaLinePoints);
    std::copy(ink.words().begin(), ink.words().end(), points);
    HcrInkSet set = {points, AreaOf<HcrStrokeInfo>(s, kAreaLineStrokes), static_cast<int16_t>(ink.pairs()), 0};
    HcrStrokeStats stats;
    hcrClearStrokeStats(&stats);
    // The set goes in with a stroke count of zero; the count used for input below is the one this
    // scan leaves.
    hcrScanStrokeBoxes(&set, &stats, kLineStrokes, InkScan::kLine);
    input.engine = s;
    // Strokes and primitives share the same arrays here, so a change through one name shows
    // through the other.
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
      // Takes the candidates of one character out of the count in each path, while its codes and
      // distances stay stored. The index must exist in the paths.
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
    // countsEnd adds one pair to the length, for families that expect the end mark to be counted.
    unit.inkLength = input.primPointCount + countsEnd;
    // The mark takes two units right behind the ink: after 50 pairs it goes to units 100 and 101.
    // It is written whether or not it is counted.
    input.primPoints[2 * input.primPointCount] = input.primPoints[2 * input.primPointCount + 1] = 0xFFFF;
    FillStrokeBoxes(&unit, input.prims, input.primCount);
    auto* ink = AreaOf<uint16_t>(input.engine, kAreaCharInk);
    for (int p = 0; p < input.pathCount; ++p) {
      ParaCal(&unit, p);
      // segCount is read again on each pass, so characters that a family inserts are taken into
      // account.
      for (int i = 0; i < input.paths[p].segCount; ++i) {
        HcrPathSeg* seg = input.paths[p].segs + i;
        // The ink area is used again for the next character, so a family must not keep the
        // pointer.
        const int length = SeparateCharIdxData(unit, *seg, ink);
        StruChar character = {&unit, p, i, seg, ink, length, hcrGetMaxStrokeLen(*seg, unit.boxes)};
        family(&character);
        // Steps over characters that the family has just added: one added at index 2 makes 4 the
        // next index.
        i += character.added;
      }
    }
  }

  void printPaths() const {
    for (const HcrWordPath* path = input.paths; path < input.paths + input.pathCount; ++path) {
      printf("path\n");
      for (const HcrPathSeg* seg = path->segs; seg < path->segs + path->segCount; ++seg) printCharacter(*seg);
    }
  }
  static void printCharacter(const HcrPathSeg& seg) {
    printf("char ");
    for (int i = 0; i < seg.primCount; ++i) printf(i ? ",%d" : "%d", seg.prims[i]);
    for (int i = 0; i < seg.candCount; ++i) printf(" %04X:%d", seg.candCode[i], seg.candDist[i]);
    printf("\n");
  }
  void printSplit(int path, int index) const {
    printf("split %d %d", path, index);
    // Prints two neighbours, so index + 1 must still be a character of the path.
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
    // Slots without a candidate keep all bits set in code, distance and cost.
    std::fill_n(seg.candCode, kMaxSegCands, uint16_t{0xFFFF});
    std::fill_n(seg.candDist, kMaxSegCands, uint16_t{0xFFFF});
    std::fill_n(seg.candCost, kMaxSegCands, 0xFFFFFFFFu);
    seg.groupSpan = 1;
    // The edges start the wrong way round, so that the first stroke replaces them.
    int left = 0xFFFF, right = 0, top = 0xFFFF, bottom = 0, sumX = 0, sumY = 0;
    for (int stroke : character.strokes) {
      const HcrStrokeInfo& info = input.prims[stroke];
      // Means are weighted by points: 10 points around 20 and 30 points around 40 give 1400 / 40 =
      // 35.
      sumX += info.meanX * info.pointCount;
      sumY += info.meanY * info.pointCount;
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
    // Without points the division is skipped and the centre stays at zero.
    if (seg.pointCount > 0) {
      seg.centroidX = static_cast<int16_t>(sumX / seg.pointCount);
      seg.centroidY = static_cast<int16_t>(sumY / seg.pointCount);
    }
    // cut takes candidates off the end of the count but leaves at least one if there were any: 5
    // with a cut of 2 count as 3, with a cut of 9 as 1.
    const int count = static_cast<int>(character.candidates.size()), counted = std::max(count - cut, count ? 1 : 0);
    for (int i = 0; i < count; ++i) {
      seg.candCode[i] = character.candidates[i].first;
      // A candidate beyond the count keeps its code, but its distance stays at 0xFFFF.
      if (i < counted) seg.candDist[i] = character.candidates[i].second;
    }
    seg.candCount = static_cast<int16_t>(counted);
    return seg;
  }

  HwrEngine engine_{1965328};
};
