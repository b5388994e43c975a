/*
 * Turns a page's stroke sequence into a list of line ends, each the index just past a line's last
 * stroke and so the first stroke of the next line. hcrLineSegment picks a rule by language,
 * applies it repeatedly, and then checks the stroke limit, with a two-line alternative as
 * fallback. HalveLine and JoinHalves later edit either list in place, so they need the ends and
 * counts that hcrLineSegment leaves in the page.
 */
#include "handwriting/front/preparation/line_split.h"

#include <algorithm>

#include "handwriting/front/preparation/line_rules.h"
#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/ground/engine_state.h"

namespace {

constexpr int kRuledLines = 3;        // what follows them is the fourth
constexpr uint16_t kNoMore = 0xFFFF;  // stands behind the end of the last line

using LineRule = int (*)(const HcrPrepPageInfo&, int);

LineRule RuleOf(uint16_t language) {
  if (IsChineseLanguage(language) || language == kLanguageJapanese) return hcrFindLineEndCJ;
  if (language == kLanguageKorean) return FindLineEndKorean;
  return IsCjkEuropean(language) ? hcrFindLineEndOther : nullptr;
}

// With 20 strokes and rule results 5, 9 and 14, the ends become 5, 9, 14, 20 and then the marker,
// so lineEnd needs five places. A page without strokes gets only the marker.
void SplitByRule(HcrPrepPageInfo* page, LineRule rule) {
  const int strokeCount = page->page.strokeCount;
  int start = 0;
  page->lineCount = 0;
  while (page->lineCount < kRuledLines && start < strokeCount) {
    start = rule(*page, start);
    page->lineEnd[page->lineCount++] = static_cast<uint16_t>(start);
  }
  if (start < strokeCount) page->lineEnd[page->lineCount++] = static_cast<uint16_t>(strokeCount);
  page->lineEnd[page->lineCount] = kNoMore;
}

struct Rows {
  int top, bottom;

  int height() const { return bottom + 1 - top; }
  void extend(const HcrStrokeInfo& stroke) {
    top = std::min<int>(top, stroke.y0);
    bottom = std::max<int>(bottom, stroke.y1);
  }
};

// Looks for a stroke from which on everything lies below what was written before. Returns it, or 0.
int FindSecondLine(const HcrPrepPageInfo& page) {
  const HcrStrokeInfo* strokes = page.page.strokes;
  const int strokeCount = page.page.strokeCount;
  const int tall = std::max(page.stats->avgTallH, page.stats->avgWideW);
  Rows upper{strokes[0].y0, strokes[0].y1};
  for (int k = 2; k < strokeCount;) {
    upper.extend(strokes[k - 1]);
    // Lets the next line overlap slightly: with rows 0 to 99 and refSize 80, reach is 25, so a
    // stroke starting at row 75 is a candidate and one at 74 is not.
    const int reach = std::min(upper.height() / 4, page.refSize / 2);
    int first = k;
    while (first < strokeCount && strokes[first].y0 + reach <= upper.bottom) ++first;
    if (first == strokeCount) {
      ++k;
      continue;
    }
    // The skipped strokes still overlap the upper line, so they must count towards it before the
    // two boxes are compared.
    for (int i = k; i < first; ++i) upper.extend(strokes[i]);
    Rows lower{strokes[first].y0, strokes[first].y1};
    for (int i = first; i < strokeCount; ++i) lower.extend(strokes[i]);
    if (upper.bottom - lower.top <= 0.2 * tall && lower.height() >= tall && upper.height() >= tall) return first;
    k = first + 1;
  }
  return 0;
}

bool EveryLineFits(const uint16_t* ends, int lineCount) {
  for (int i = 0; i < lineCount; ++i) {
    if (ends[i] - (i ? ends[i - 1] : 0) > kLineStrokes) return false;
  }
  return true;
}

}  // namespace

int16_t hcrLineSegment(HcrPrepPageInfo* page) {
  page->lineCount = 0;
  page->lineCountAlt = 0;
  const LineRule rule = RuleOf(page->language);
  if (!rule) return kHcrNoLineRule;
  SplitByRule(page, rule);

  const int strokeCount = page->page.strokeCount;
  if (page->lineCount == 1 && page->recogKind >= 3 && strokeCount >= 3) {
    if (const int second = FindSecondLine(*page)) {
      page->lineEndAlt[0] = static_cast<uint16_t>(second);
      page->lineEndAlt[1] = static_cast<uint16_t>(strokeCount);
      page->lineEndAlt[2] = kNoMore;
      page->lineCountAlt = 2;
    }
  }
  // The alternative is checked first because it may have to replace the main split below.
  if (!EveryLineFits(page->lineEndAlt, page->lineCountAlt)) page->lineCountAlt = 0;
  if (!EveryLineFits(page->lineEnd, page->lineCount)) {
    if (page->lineCountAlt == 0) return kHcrLineTooLong;
    // Three entries: two ends and the marker.
    std::copy_n(page->lineEndAlt, 3, page->lineEnd);
    page->lineCount = static_cast<int16_t>(page->lineCountAlt);
    page->lineCountAlt = 0;
  }
  page->alternativeCount = page->lineCountAlt ? 2 : 1;
  return 0;
}

bool HalveLine(HcrPrepPageInfo* page, PageSplit split, int line) {
  const int lineCount = page->linesOf(split);
  // Characters that are written over one another have no gaps.
  if (lineCount > kRuledLines || page->olMode) return false;
  uint16_t* ends = page->endsOf(split);
  const int first = line ? ends[line - 1] : 0, third = (ends[line] - first) / 3;
  int right = 0, widest = 0, middle = 0;
  // Only the middle third may hold the cut, but the walk starts at the line's beginning so that
  // right covers all earlier strokes. For strokes 10 to 21, cuts at 14 to 17 are considered.
  for (int k = first; k < ends[line] - third; ++k) {
    const HcrStrokeInfo& stroke = page->page.strokes[k];
    if (k >= first + third && stroke.x0 - right > widest) {
      widest = stroke.x0 - right;
      middle = k;
    }
    right = std::max<int>(right, stroke.x1);
  }
  if (widest == 0) return false;
  std::copy_backward(ends + line, ends + lineCount, ends + lineCount + 1);
  ends[line] = static_cast<uint16_t>(middle);
  page->setLines(split, lineCount + 1);
  return true;
}

void JoinHalves(HcrPrepPageInfo* page, PageSplit split, int line) {
  const int lineCount = page->linesOf(split);
  uint16_t* ends = page->endsOf(split);
  std::copy(ends + line + 1, ends + lineCount, ends + line);
  page->setLines(split, lineCount - 1);
}
