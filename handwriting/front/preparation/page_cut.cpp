#include "handwriting/front/preparation/page_cut.h"

#include <algorithm>
#include <cstdlib>

#include "handwriting/front/preparation/late_marks.h"
#include "handwriting/front/preparation/stroke_box.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/ground/ink/open_stroke.h"
#include "handwriting/hmm/records/line.h"

namespace {

void DescribeStrokes(HcrHmmLineRec* page) {
  HcrStrokeStats* stats = page->stats;
  int rightEdge = INT16_MIN;
  int found = 0;
  HcrOpenStroke open;
  int firstPoint = 0;
  for (int i = 0; i < page->pagePointCount && found < kPageStrokes; ++i) {
    const uint16_t* pair = page->pageInk + 2 * i;
    if (pair[0] == 0xFFFF && pair[1] == 0xFFFF) break;
    if (pair[0] != 0xFFFF) {
      open.add(Signed(pair[0]), Signed(pair[1]));
      continue;
    }
    if (open.count) {
      HcrStrokeInfo* stroke = page->pageStrokes + found;
      const uint16_t* first = page->pageInk + 2 * firstPoint;
      *stroke = {};
      open.close(pair - 2, stroke);
      stroke->pageFirstPoint = static_cast<uint16_t>(firstPoint);
      stroke->firstX = first[0];
      stroke->firstY = first[1];
      hcrAddStrokeSizes(stats, stroke->w, stroke->h, found, Signed(stroke->x0) - rightEdge);
      rightEdge = std::max(rightEdge, Signed(stroke->x1));
      ++found;
    }
    open = {};
    firstPoint = i + 1;
  }
  page->pageStrokeCount = static_cast<int16_t>(found);
  hcrAverageStrokeSizes(stats);
}

// The classifier: how far a gap's measures lie from those of gaps inside a line.
struct Measure {
  double mean, deviation, weight;
};
constexpr int kMeasures = 15;
constexpr Measure kMeasureRows[kMeasures] = {
    {3.142947, 24.041898, -3.663487681188521},    // where the stroke before ends, from the page's left edge
    {1.0306, 1.218415, -0.08559755234328813},     // and from its right edge, against where the next one begins
    {0.162798, 1.616268, 0.3637750525899535},     // from middle to middle
    {0.073848, 0.400467, -0.4326577006950924},    //
    {-0.229342, 1.627269, 1.403822941331841},     // from right to left edge
    {0.067879, 0.478786, 0.07142295837858825},    // from bottom to bottom
    {0.079792, 0.415838, 0.14611402114196567},    // from top to top
    {-0.100034, 0.461149, -0.1230137230774094},   // the next stroke against the writing before the gap
    {0.669549, 0.482518, 0.01897523576725802},    //
    {-0.519585, 0.413645, 0.008744730555667804},  //
    {0.249998, 0.434541, -0.03343232744508535},   //
    {0.073877, 0.478721, -0.03568893921920213},   // the writing behind the gap against that before it
    {0.84346, 0.502144, -0.006349751698031646},   //
    {-0.683741, 0.437924, -0.01245049874861502},  //
    {0.085842, 0.447322, 0},                      //
};

// The writing near a gap: a stroke and those beyond it that begin or end within reach of it.
StrokeBox hcrEurPrevWindow(const HcrStrokeInfo* strokes, int reach, int k) {
  StrokeBox box(strokes[k - 1]);
  const int edge = box.x0;
  for (int i = k - 2; i >= 0 && std::abs(Signed(strokes[i].x1) - edge) < reach; --i) box.add(strokes[i]);
  return box;
}
StrokeBox hcrEurNextWindow(const HcrStrokeInfo* strokes, int count, int reach, int k) {
  StrokeBox box(strokes[k]);
  const int edge = box.x1;
  for (int i = k + 1; i < count && std::abs(Signed(strokes[i].x0) - edge) < reach; ++i) box.add(strokes[i]);
  return box;
}

class LineCut {
 public:
  explicit LineCut(const HcrHmmLineRec& page)
      : page_(page),
        strokes_(page.pageStrokes),
        count_(page.pageStrokeCount),
        maxH_(page.stats->maxH),
        tallH_(page.stats->avgTallH),
        refSize_(page.state->refSize),
        all_(boxOf(0, count_)) {}

  int run(uint16_t* lineEnds) const {
    int lines = 0, start = 0;
    for (int k = 1; k < count_; ++k) {
      if (belongsToLetters(start, k)) continue;
      if (!standsApart(start, k) && (looksLikeOneLine(k) || staysNear(start, k))) continue;
      lineEnds[lines++] = static_cast<uint16_t>(k);
      start = k;
      if (lines == kMaxPageLines - 1) break;
    }
    lineEnds[lines++] = static_cast<uint16_t>(count_);
    return lines;
  }

 private:
  StrokeBox boxOf(int first, int end) const {
    StrokeBox box(strokes_[first]);
    for (int i = first + 1; i < end; ++i) box.add(strokes_[i]);
    return box;
  }

  // All that follows is below the line, and both are writing: the next line may begin anywhere then.
  bool standsApart(int start, int k) const {
    const StrokeBox line = boxOf(start, k), rest = boxOf(k, count_);
    return rest.y0 > line.y1 && isWriting(line) && isWriting(rest);
  }

  // One line may be much smaller than the other. What is as small and narrow may be a mark.
  bool isWriting(const StrokeBox& box) const {
    return 2 * box.height() > maxH_ || (5 * box.height() > maxH_ && box.width() > 2 * box.height());
  }

  // The classifier learned from lines that begin at the left.
  bool looksLikeOneLine(int k) const {
    const HcrStrokeInfo& before = strokes_[k - 1];
    const HcrStrokeInfo& next = strokes_[k];
    const StrokeBox p(before), q(next);
    const StrokeBox w = hcrEurPrevWindow(strokes_, maxH_, k), v = hcrEurNextWindow(strokes_, count_, maxH_, k);
    const double size = maxH_;
    const auto share = [size](int part, int whole) { return part / (whole ? whole : size); };
    const double values[kMeasures] = {share(p.x1 - all_.x0, q.x0 - all_.x0),
                                      share(p.x1 - all_.x1, q.x0 - all_.x1),
                                      (Signed(next.cx) - Signed(before.cx)) / size,
                                      (Signed(next.cy) - Signed(before.cy)) / size,
                                      (q.x0 - p.x1) / size,
                                      (q.y1 - p.y1) / size,
                                      (q.y0 - p.y0) / size,
                                      (q.y1 - w.y1) / size,
                                      (q.y1 - w.y0) / size,
                                      (q.y0 - w.y1) / size,
                                      (q.y0 - w.y0) / size,
                                      (v.y1 - w.y1) / size,
                                      (v.y1 - w.y0) / size,
                                      (v.y0 - w.y1) / size,
                                      (v.y0 - w.y0) / size};
    double decision = 1.0;
    for (int i = 0; i < kMeasures; ++i) {
      const Measure& row = kMeasureRows[i];
      decision += row.weight * ((values[i] - row.mean) / row.deviation);
    }
    return decision > 0;
  }

  // Stroke k is a mark or a part of what the line that began with stroke `start` has already.
  bool belongsToLetters(int start, int k) const {
    if (IsLateMark(page_, start, k)) return true;
    const HcrStrokeInfo& before = strokes_[k - 1];
    const HcrStrokeInfo& next = strokes_[k];
    const StrokeBox p(before), q(next), line = boxOf(start, k), rest = boxOf(k, count_);
    if (rest.y0 <= (line.y0 + line.y1) / 2) {  // something still reaches up into the line
      if (2 * std::abs(Signed(next.meanX) - Signed(before.meanX)) < maxH_) return true;
      const bool writtenBack = q.x0 < p.x1;
      const auto isNear = [&] {
        return k == count_ - 1 || maxH_ < 2 * (p.x1 - q.x0) || maxH_ < 2 * (Signed(strokes_[k + 1].x0) - q.x1);
      };
      if (writtenBack && (q.y1 < p.y1 || (q.y1 < line.y1 && isNear()))) return true;
    }
    const bool isTiny = line.width() < tallH_ / 2 && line.height() < tallH_ / 2;
    if (isTiny && k == start + 1 && std::abs(q.y0 - line.y1) < maxH_ && std::abs(q.x0 - line.x0) < maxH_) return true;
    return count_ == 2 && !areTwoLines(before, next);
  }

  // Rules of thumb for what may be writing of the same line.
  bool staysNear(int start, int k) const {
    const HcrStrokeInfo& next = strokes_[k];
    const StrokeBox line = boxOf(start, k), rest = boxOf(k, count_);
    const int below = Signed(next.y0) - line.y1;
    if (k == count_ - 1 && next.h < 4 * maxH_ && next.w < 4 * maxH_ &&
        std::abs(line.x1 - Signed(next.firstX)) < maxH_ &&
        std::abs(Signed(strokes_[k - 1].y1) - Signed(next.y0)) < maxH_) {
      return true;
    }
    const int flatness = 3 * (line.y1 - line.y0);
    if (tallH_ > flatness && line.x1 - line.x0 > flatness) return true;
    if (k == start + 1 && tallH_ > line.height() / 2 && tallH_ > line.width() / 2 && tallH_ > below &&
        rest.x1 > line.x1 + tallH_ / 2) {
      return true;
    }
    return line.y0 >= rest.y0;
  }

  // Two strokes are two lines only when both could be writing.
  bool areTwoLines(const HcrStrokeInfo& first, const HcrStrokeInfo& second) const {
    return refSize_ <= 2 * second.h && refSize_ <= 2 * second.w &&
           (first.h <= 2 * second.h || first.w <= 2 * second.w) && (second.w <= 3 * second.h || first.w <= 3 * first.h);
  }

  const HcrHmmLineRec& page_;
  const HcrStrokeInfo* strokes_;
  int count_;
  int maxH_, tallH_, refSize_;
  StrokeBox all_;
};

}  // namespace

int16_t hcrPreprocAllLines(HcrHmmLineRec* page, uint16_t* lineEnds) {
  DescribeStrokes(page);
  if (page->pageStrokeCount == 0) return 1;
  const HwrEngineState& state = *page->state;
  const bool severalLines = state.recogKind == 3 && state.language >= 10 && state.language <= 16;
  int lines = 1;
  lineEnds[0] = static_cast<uint16_t>(page->pageStrokeCount);
  if (severalLines) lines = LineCut(*page).run(lineEnds);
  lineEnds[lines] = kNoMoreLines;
  return 0;
}
