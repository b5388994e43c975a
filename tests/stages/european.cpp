// A line of European writing, from the page to the numbers that the decoder reads.
#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <sstream>
#include <vector>

#include "handwriting/front/preparation/page_cut.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/line/cut_list.h"
#include "handwriting/hmm/line/frame_features.h"
#include "handwriting/hmm/line/late_strokes.h"
#include "handwriting/hmm/line/one_line.h"
#include "handwriting/hmm/line/over_segment.h"
#include "handwriting/hmm/line/prepare.h"
#include "handwriting/hmm/line/scaling.h"
#include "handwriting/hmm/line/smoothing.h"
#include "handwriting/hmm/line/word_gaps.h"
#include "handwriting/hmm/records/line.h"
#include "tests/stages/stages.h"
#include "tests/support/european_line.h"

namespace {

// Four units of `line`: language, range, area, kind.
struct LineKey {
  uint16_t language, range, width, height, kind;
};
LineKey LineOf(const StageCase& c) {
  // The same text is read twice, in base 16 and as plain numbers, and the range is the second
  // entry of the base 16 reading: a range written 10 becomes 16.
  const std::vector<int> hex = StageNumbers(c.text("line"), 16);
  const std::vector<int> numbers = c.numbers("line");
  const auto unit = [](int value) { return static_cast<uint16_t>(value); };
  // The range alone is written in hexadecimal; the numbers behind it are counted from the end.
  const std::vector<int> tail(numbers.end() - 4, numbers.end());
  return {unit(numbers[0]), unit(hex[1]), unit(tail[0]), unit(tail[1]), unit(tail[2])};
}

void PrintInk(const char* key, const HmmPoint* points, int count) {
  printf("%s", key);
  // Stops at count or at the end mark, whichever comes first, so a count that includes the mark
  // prints the same. A pen-up shows as a semicolon.
  for (int i = 0; i < count && !IsInkEnd(points[i]); ++i) {
    IsPenUp(points[i]) ? printf(" ;") : printf(" %d,%d", points[i].x, points[i].y);
  }
  printf("\n");
}

// The page of a case, with its settings.
struct Page : EuropeanLine {
  // The base has to be built before key exists, so the line is parsed once for its language and
  // again for the settings.
  explicit Page(const StageCase& c) : EuropeanLine(c.ink(), LineOf(c).language) {
    const LineKey key = LineOf(c);
    state.rangeFlags = key.range;
    state.areaWidth = key.width;
    state.areaHeight = key.height;
    state.recogKind = key.kind;
    state.refSize = static_cast<uint16_t>(c.number("ref"));
  }
};

const Stage lines("european", "lines", [](const StageCase& c) {
  Page page(c);
  // One entry more than the largest number of lines leaves room for the closing kNoMoreLines,
  // which the loops below run to.
  uint16_t ends[kMaxPageLines + 1];
  if (hcrPreprocAllLines(&page.record, ends) != 0) return;
  const HcrStrokeStats& s = page.stats;
  printf("stats %d %d %d %d %d\n", s.maxH, s.maxW, s.avgGap, s.avgTallH, s.avgWideW);
  for (int i = 0; i < page.record.pageStrokeCount; ++i) {
    const HcrStrokeInfo& k = page.strokes[i];
    printf("stroke");
    for (uint16_t value : {k.x0, k.x1, k.y0, k.y1, k.cx, k.cy, k.meanX, k.meanY}) {
      // The boxes are held unsigned; the cast shows 0xFFFF as -1.
      printf(" %d", static_cast<int16_t>(value));
    }
    printf(" %d %d\n", k.pageFirstPoint, k.pointCount);
  }
  printf("ends");
  for (int i = 0; ends[i] != kNoMoreLines; ++i) printf(" %d", ends[i]);
  printf("\n");
  // An end is the index just past a line's last stroke, and it is also the start of the next line.
  // Ends of 3 and 5 give strokes 0 to 2, then 3 and 4.
  for (int i = 0, start = 0; ends[i] != kNoMoreLines; start = ends[i++]) {
    HmmPoint line[2 * kMaxInkPairs];
    const int pairs = CopyLineInk(page.ink.data(), page.strokes.data() + start, ends[i] - start, line);
    PrintInk("line", line, pairs);
  }
});

HcrLineRect RectOf(const StageCase& c, const Ink& ink) {
  const HmmBox box = GetBoundary(PointsOf(ink.words().data()), ink.pairs());
  const std::vector<int> zone = c.numbers("zone");
  const auto edge = [](int value) { return static_cast<int16_t>(value); };
  // The initialiser goes by position, so it depends on the order of the fields in HcrLineRect. The
  // bottom and right edges come from the ink's own box, while the upper line and base line come
  // from the case.
  return {edge(box.bottom), 0, edge(box.right), 0, edge(zone[0]), edge(zone[1])};
}

void PrintRect(const HcrLineRect& rect) {
  printf("rect %d %d %d %d\n", rect.bottom, rect.right, rect.upperLine, rect.baseLine);
}

void PrintKeys(const char* name, const HcrKeyPoint* keys, int count) {
  // Indexed by the number behind the kind, which must be 0, 1 or 2. Point 7 prints as 7a, 7 or 7z.
  constexpr const char* kMarks[] = {"a", "", "z"};
  printf("%s", name);
  for (int i = 0; i < count; ++i) printf(" %d%s", keys[i].point, kMarks[static_cast<int>(keys[i].kind)]);
  printf("\n");
}

const Stage curves("european", "curves", [](const StageCase& c) {
  Ink ink = c.ink().end();
  HcrLineRect rect = RectOf(c, ink);
  std::vector<HmmPoint> points(kMaxSmoothed + 3);
  int count = ink.pairs();
  std::copy_n(PointsOf(ink.data()), count, points.data());
  // The rectangle goes in by address and is printed afterwards, so the output shows it as the call
  // leaves it.
  ResizeHeightByBaseLine(points.data(), count, &rect, 100);
  PrintRect(rect);
  // This may change count, so the lists of turns and keys are made after it and take their sizes
  // from the new value.
  DelDupliPoints(points.data(), &count);
  std::vector<HcrKeyPoint> turns(count), keys(2 * count);
  const int turnCount = KeyPntDetection_YExtreme(points.data(), count, turns.data());
  PrintKeys("turns", turns.data(), turnCount);
  const int keyCount = InsertKeyPointByAngle(points.data(), count, turns.data(), turnCount, keys.data());
  PrintKeys("keys", keys.data(), keyCount);
  EuropeanBlock block;
  // Points, count and keys are all handed over for change. The keys are therefore printed a second
  // time, now as indices into the ink printed just above them. On failure none of the three is
  // printed.
  if (!BesierInterAndResampleSmooth(points.data(), &count, keys.data(), keyCount, block.stack())) {
    printf("status -1\n");
    return;
  }
  PrintInk("ink", points.data(), count);
  PrintKeys("moved", keys.data(), keyCount);
});

void PrintStroke(const HcrHmmStroke& stroke) {
  // These two bits are cleared before printing, so flags of 0x1401 print as 1 and a difference in
  // either bit does not show.
  constexpr int kUnasked = 0x0400 | 0x1000;
  printf("stroke %d %d %d %d %d\n", stroke.order, stroke.firstPoint, stroke.pointCount, stroke.sourceStroke,
         stroke.flags & ~kUnasked);
}

const Stage prepare("european", "prepare", [](const StageCase& c) {
  Page page(c);
  HcrHmmLineRec& line = page.record;
  // The call works on a copy with room for kLineRoom points, since it may change both the points
  // and their count.
  std::vector<HmmPoint> points(kLineRoom);
  int count = page.ink.pairs();
  std::copy_n(PointsOf(page.ink.data()), count, points.data());
  // The number of marks already in the list before this line. New marks follow them: with 2 before
  // and 3 added, the loop below prints entries 2, 3 and 4.
  line.setAsideBefore = static_cast<int16_t>(c.number("aside"));
  const int status = hcrPreprocHmm(&line, points.data(), &count);
  printf("status %d\n", status);
  // A line that is too dense still has its results printed; any other status but ready ends the
  // output here.
  if (status != kLineReady && status != kLineTooDense) return;
  PrintRect(line.geom->rect);
  printf("profile %d\ndot %d\n", line.geom->letterCrossings, line.geom->isSingleDot);
  for (int i = 0; i < line.geom->strokeCount; ++i) PrintStroke(line.geom->strokes[i]);
  for (int i = 0; i < line.setAsideAdded; ++i) {
    const HcrSetAsideMark& mark = line.setAside[line.setAsideBefore + i];
    printf("aside %d %d %d %d %d\n", mark.minX, mark.maxX, mark.minY, mark.maxY, mark.stroke);
  }
  PrintInk("ink", points.data(), count);
  uint32_t sum = 0;
  // Folds the dense points into one number in place of a long list. Unsigned arithmetic wraps on
  // overflow, and the factor 31 makes order count: a single point 2,3 gives 31 * 2 + 3 = 65, while
  // 3,2 gives 95.
  for (int i = 0; i < line.denseCount; ++i) sum = 31 * (31 * sum + page.dense[i].x) + page.dense[i].y;
  printf("dense %d %u\n", line.denseCount, sum);
});

// A prepared line with the flags of its strokes.
struct PreparedLine {
  // Members are initialised in the order of their declaration, so ink must stay declared before
  // rect, which is measured from it.
  explicit PreparedLine(const StageCase& c) : ink(c.ink().end()), rect(RectOf(c, ink)), strokes(kPreparedStrokes) {
    hcrGetStroStruInfo(points(), strokes.data(), &strokeCount);
    const std::vector<int> flags = c.numbers("flags");
    // The strokes are first found from the points, then their flags are replaced by those of the
    // case. Strokes beyond the given flags keep what the scan set. There must be no more flags
    // than kPreparedStrokes.
    for (size_t i = 0; i < flags.size(); ++i) strokes[i].flags = static_cast<uint16_t>(flags[i]);
  }
  HmmPoint* points() { return PointsOf(ink.data()); }

  Ink ink;
  HcrLineRect rect;
  std::vector<HcrHmmStroke> strokes;
  uint16_t strokeCount = 0;
};

const Stage cuts("european", "cuts", [](const StageCase& c) {
  PreparedLine line(c);
  HmmCutList list;
  FindCutCands(line.points(), line.strokes.data(), line.strokeCount, &list);
  for (int i = 0; i < list.count; ++i) {
    const HmmCutCand& cut = list[i];
    printf("cut %d %d %d %d %d\n", cut.stroke, cut.point, cut.at.x, cut.at.y, cut.types);
  }
});

const Stage late("european", "late", [](const StageCase& c) {
  PreparedLine line(c);
  const std::vector<int> written = c.numbers("written");
  for (int i = 0; i < line.strokeCount; ++i) {
    HcrHmmStroke& piece = line.strokes[i];
    // The case gives one number per stroke, used both as its order and as its source stroke.
    piece.order = piece.sourceStroke = static_cast<uint16_t>(written[i]);
    piece.sourceOffset = static_cast<uint16_t>(i);  // nobody reads it here, and it stays with the piece
  }
  EuropeanBlock block;
  ReorderDelayedStrokes(line.points(), line.ink.pairs(), line.strokes.data(), line.strokeCount, line.rect,
                        block.stack());
  printf("order");
  // The offsets were set to 0, 1, 2 and so on before the call, so they now tell where each piece
  // came from. If the third of three pieces moved to the front, this prints 2 0 1.
  for (int i = 0; i < line.strokeCount; ++i) printf(" %d", line.strokes[i].sourceOffset);
  printf("\n");
});

const Stage split("european", "split", [](const StageCase& c) {
  PreparedLine line(c);
  EuropeanBlock block;
  std::vector<HmmPoint> points(kMaxInkPairs);
  std::vector<HcrHmmStroke> strokes(kPreparedStrokes);
  std::vector<int16_t> bounds(kMaxBounds);
  // out borrows the three arrays above and starts with counts of zero. The results are read from
  // the arrays directly, up to the counts that the call leaves in out.
  HmmSegments out{points.data(), kMaxInkPairs, 0, strokes.data(), 0, bounds.data(), 0};
  if (!HmmOverSeg(line.points(), line.ink.pairs(), line.strokes.data(), line.strokeCount, line.rect, block.stack(),
                  &out)) {
    printf("status 2011\n");
    return;
  }
  printf("bounds");
  for (int i = 0; i < out.boundCount; ++i) printf(" %d", bounds[i]);
  printf("\n");
  for (int i = 0; i < out.strokeCount; ++i) {
    const HcrHmmStroke& stroke = strokes[i];
    printf("stroke %d %d %d %d\n", stroke.firstPoint, stroke.pointCount, stroke.sourceStroke, stroke.sourceOffset);
  }
  PrintInk("ink", points.data(), out.count);
});

std::vector<float> Floats(const std::string& text) {
  std::istringstream in(text);
  // Reading ends at the end of the text or at the first word that is not a number.
  return {std::istream_iterator<float>(in), {}};
}

// The section of a database: `mean`, `scale`, then the components of the two classes, one a line.
std::vector<uint8_t> GapModelOf(const StageCase& c) {
  // The section starts as zeros, so components that the case does not list stay zero.
  std::vector<uint8_t> model(kGapModelBytes);
  const auto put = [&model](size_t at, const float* values, size_t count) {
    std::memcpy(model.data() + at, values, count * sizeof(float));
  };
  // The list from Floats lives to the end of this statement, long enough for the copy. put checks
  // no lengths, so the text must hold kGapFeatures numbers.
  put(0, Floats(c.text("mean")).data(), kGapFeatures);
  put(96, Floats(c.text("scale")).data(), kGapFeatures);
  // Two blocks of 51204 bytes follow the 192 bytes of mean and scale. A block has a count, then
  // room for 256 components: one number each from 4, 24 each from 1028, 24 more each from 25604,
  // and a last one each from 50180. The sizes add up: 4 + 256 * 4 = 1028, and 1028 + 256 * 96 =
  // 25604.
  size_t at = 192;
  for (const char* name : {"within", "between"}) {
    uint32_t count = 0;
    // Reads within0, within1 and so on until a name is not found, so a gap in the numbering ends
    // the class.
    for (; const std::string* line = c.find(name + std::to_string(count)); ++count) {
      const std::vector<float> values = Floats(*line);
      put(at + 4 + 4 * count, &values[0], 1);
      put(at + 50180 + 4 * count, &values[1], 1);
      put(at + 1028 + 96 * count, &values[2], kGapFeatures);
      // A component's line needs 50 numbers: two single ones, then 24 from index 2 and 24 from
      // index 26.
      put(at + 25604 + 96 * count, &values[26], kGapFeatures);
    }
    // The count is known only after the loop, so it is written last although it stands first in
    // the block.
    std::memcpy(model.data() + at, &count, sizeof(count));
    at += 51204;
  }
  return model;
}

const Stage words("european", "words", [](const StageCase& c) {
  PreparedLine prepared(c);
  const uint16_t language = LineOf(c).language;
  const std::vector<uint8_t> image = GapModelOf(c);
  const Bytes model(image.data(), image.size());
  HcrGapLine gaps;
  int ends[kMaxGapStrokes];
  const int profile = c.number("profile");
  const int strokes = HWR_SpaceSegmentation(language, model, prepared.points(), prepared.ink.pairs(), prepared.rect,
                                            profile, &gaps, ends);
  if (strokes == 0) {
    printf("none\n");
    return;
  }
  printf("characters %d\n", gaps.characters);
  // The gaps lie between neighbouring groups, so there is one fewer than there are groups, and a
  // single group prints none.
  for (int k = 0; k + 1 < gaps.groupCount; ++k) {
    printf("gap");
    for (int value : gaps.gaps[k].features) printf(" %d", value);
    // The last number is the verdict: 1 when the score is above kWordGap, otherwise 0.
    printf(" %d\n", ScoreGap(language, model, gaps.gaps[k]) > kWordGap);
  }
  printf("ends");
  for (int i = 0; i < strokes; ++i) printf(" %d", ends[i]);
  printf("\n");

  std::vector<int16_t> bounds;
  for (int bound : c.numbers("bounds")) bounds.push_back(static_cast<int16_t>(bound));
  // The second half builds a record by hand for FindWords. Fields not set below are zero, and the
  // record points to geom and bounds, which must stay alive and unchanged in size until the call
  // is done.
  HcrHmmLineGeom geom = {};
  geom.rect = prepared.rect;
  geom.letterCrossings = profile;
  HcrHmmLineRec line = {};
  line.geom = &geom;
  line.overSegEntries = bounds.data();
  line.overSegEntryCount = static_cast<uint16_t>(bounds.size());
  FindWords(language, model, prepared.points(), prepared.ink.pairs(), &line);
  const auto print = [&line](const char* name, const int16_t* values) {
    printf("%s", name);
    for (int i = 0; i < line.wordCount; ++i) printf(" %d", values[i]);
    printf("\n");
  };
  print("frames", line.wordFrames);
  print("entries", line.wordEntries);
});

// The same strokes in steps of one unit.
std::vector<HmmPoint> DenseCopy(const HmmPoint* points, int count) {
  std::vector<HmmPoint> dense;
  for (int i = 0; i < count; ++i) {
    const HmmPoint to = points[i];
    // Points are put in only between two neighbours that are both written; nothing is drawn across
    // a pen-up.
    if (i > 0 && !IsPenUp(to) && !IsPenUp(points[i - 1])) {
      const HmmPoint from = points[i - 1];
      // The longer axis sets the number of steps, so neither coordinate moves by more than one at
      // a time. From 0,0 to 4,2 there are 4 steps, which add 1,0 then 2,1 then 3,1 before the end
      // point itself.
      const int dx = to.x - from.x, dy = to.y - from.y, steps = std::max(std::abs(dx), std::abs(dy));
      for (int j = 1; j < steps; ++j) {
        dense.push_back(
            {static_cast<uint16_t>(from.x + j * dx / steps), static_cast<uint16_t>(from.y + j * dy / steps)});
      }
      // A point equal to the one before it has no steps and is left out.
      if (steps == 0) continue;
    }
    dense.push_back(to);
  }
  return dense;
}

const Stage frames("european", "frames", [](const StageCase& c) {
  Ink ink = c.ink().end();
  const HmmPoint* points = PointsOf(ink.data());
  const std::vector<HmmPoint> dense = DenseCopy(points, ink.pairs());
  const HmmBox box = GetBoundary(points, ink.pairs());
  const HcrLineRect rect = {static_cast<int16_t>(box.bottom), 0, static_cast<int16_t>(box.right), 0, 0, 0};
  const HmmFeatureInk line = {points, ink.pairs(), dense.data(), static_cast<int>(dense.size())};
  const HmmFeatureSettings settings = FeatureSettingsFor(LineOf(c).language);
  EuropeanBlock block;
  std::vector<float> observed(kFeatures * kMaxFrames);
  const int frameCount = ObserveLine(line, rect, settings, block.stack(), observed.data());
  if (frameCount == 0) {
    printf("status 2000\n");
    return;
  }
  std::vector<int32_t> measured(kFeatures * frameCount);
  // One flat block of integers is seen as rows, so that values[f][k] is measure k of frame f.
  auto* values = reinterpret_cast<HmmFrame*>(measured.data());
  MeasureFrames(line, rect, settings, block.stack(), values);
  for (int f = 0; f < frameCount; ++f) {
    printf("measured");
    for (int k = 0; k < kMeasures; ++k) printf(" %d", values[f][k]);
    printf("\n");
  }
  for (int f = 0; f < frameCount; ++f) {
    printf("frame");
    // Rounded to whole ten-thousandths, so that the output is made of integers: 0.25 prints as
    // 2500.
    for (int k = 0; k < kObservation; ++k) printf(" %ld", std::lround(10000 * observed[kObservation * f + k]));
    printf("\n");
  }
});

}  // namespace
