// A line whose runs of groups have the scores and readings that a test gives them: for what follows the recogniser.
//
//   CutLine line(0, {{40, 100}, {120, 180}});                    // two groups of one stroke, from left to right
//   line.run(0, 0, 500, u"木").run(1, 1, 400, u"目").run(0, 1, 3000, u"相");
//   CreateMultiPath(&line.line());
#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "handwriting/segment/grouping/groups.h"
#include "handwriting/segment/records/runs.h"
#include "tests/support/hwr_image.h"
#include "tests/support/text_line.h"

class CutLine {
 public:
  // Each group is a box of one stroke between these places, 80 units high.
  CutLine(uint16_t language, const std::vector<std::pair<int, int>>& groups) {
    engine_.load(HwrImage(language).bytes());
    HwrSetRange(0xFFFF, engine_.block());
    HwrSetRect(2000, 500, 60, engine_.block());
    for (const auto& [left, right] : groups) {
      ink_.line(left, 100, right, 100).line(right, 100, right, 180).line(right, 180, left, 180).up();
    }
    text_ = std::make_unique<TextLine>(static_cast<HwrEngineState*>(engine_.block()), ink_.end());
    hcrPreSegmentChnKorJap(&line(), language);
    HcrPreSegTable& table = text_->groups();
    table.groupCount = static_cast<uint16_t>(groups.size());
    for (size_t i = 0; i < groups.size(); ++i) {
      const HcrStrokeInfo& s = line().prims[i];
      table.groups[i] = {static_cast<int16_t>(s.x0),
                         static_cast<int16_t>(s.x1),
                         static_cast<int16_t>(s.y0),
                         static_cast<int16_t>(s.y1),
                         1,
                         s.h,
                         s.w,
                         s.meanX,
                         s.meanY,
                         s.pointCount,
                         static_cast<uint16_t>(i)};
    }
    table.groups[groups.size()].firstStroke = static_cast<uint16_t>(groups.size());
    const SegRuns runs(line());
    for (int first = 0; first < runs.count; ++first) {
      for (int last = first; last < std::min(first + runs.longest, runs.count); ++last) run(first, last, -9000, u"");
    }
  }

  // Candidates are 100 apart, from 500 on.
  CutLine& run(int first, int last, int32_t score, const std::u16string& read) {
    const SegRuns runs(line());
    runs.score(first, last) = score;
    HcrSegCandRecog& reading = line().candRecogs[first * runs.longest + last - first];
    ClearReading(&reading);
    for (size_t i = 0; i < read.size(); ++i) {
      reading.codes[i] = read[i];
      reading.dists[i] = static_cast<uint16_t>(500 + 100 * i);
    }
    return *this;
  }

  HcrSegLineInfo& line() { return text_->line; }
  HwrEngineState& state() { return *line().engine; }
  // The first candidates along a path; ? for a character without any.
  std::u16string textOf(int path) {
    std::u16string text;
    const HcrWordPath& p = line().paths[path];
    for (int i = 0; i < p.segCount; ++i) {
      text += p.segs[i].candCount ? static_cast<char16_t>(p.segs[i].candCode[0]) : u'?';
    }
    return text;
  }

 private:
  HwrEngine engine_{1965328};
  Ink ink_;
  std::unique_ptr<TextLine> text_;
};
