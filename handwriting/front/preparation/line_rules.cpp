#include "handwriting/front/preparation/line_rules.h"

#include <algorithm>

#include "handwriting/front/preparation/preprocess.h"
#include "handwriting/ground/codes/languages.h"

namespace {

struct Box {
  int x0, x1, y0, y1;

  Box(int x0, int x1, int y0, int y1) : x0(x0), x1(x1), y0(y0), y1(y1) {}
  explicit Box(const HcrStrokeInfo& s) : Box(s.x0, s.x1, s.y0, s.y1) {}
  int width() const { return x1 + 1 - x0; }
  int height() const { return y1 + 1 - y0; }
  int middleY() const { return (y0 + y1) / 2; }
  Box with(const Box& other) const {
    return {std::min(x0, other.x0), std::max(x1, other.x1), std::min(y0, other.y0), std::max(y1, other.y1)};
  }
};

// Counts the words of a line, from the gaps between its strokes and from how far it has come.
struct WordCounter {
  int words = 0;
  int left = 0xFFFF, right = 0;  // of the strokes before `next`
  int next;

  explicit WordCounter(int firstStroke) : next(firstStroke) {}
  void enter(const HcrStrokeInfo& stroke) {
    left = std::min<int>(left, stroke.x0);
    right = std::max<int>(right, stroke.x1);
    ++next;
  }
};

enum class Verdict {
  kUnclear,
  kNewLine,
  kSameLine,
  kInsideLine,    // the same, and no gap lies before the stroke
  kTakesTheNext,  // so do the two strokes behind it
};

// A line as far as it has been followed, and the stroke that may start the next one.
struct Candidate {
  const HcrPrepPageInfo& page;
  const HcrStrokeStats& stats;
  const HcrStrokeInfo* strokes;
  int count;
  int refSize;
  int maxSize, typicalSize;  // of strokes, either way
  int i;
  const HcrStrokeInfo& stroke;
  Box line, both, rest;
  int gapBelow;  // from the line to the topmost of the remaining strokes
  int back;      // how far the stroke starts left of the line's right edge

  Candidate(const HcrPrepPageInfo& page, const Box& line, int i)
      : page(page),
        stats(*page.stats),
        strokes(page.page.strokes),
        count(page.page.strokeCount),
        refSize(page.refSize),
        maxSize(std::max(stats.maxH, stats.maxW)),
        typicalSize(std::max(stats.avgTallH, stats.avgWideW)),
        i(i),
        stroke(strokes[i]),
        line(line),
        both(line.with(Box(stroke))),
        rest(stroke) {
    for (int j = i + 1; j < count; ++j) rest = rest.with(Box(strokes[j]));
    gapBelow = rest.y0 - line.y1;
    back = line.x1 - stroke.x0;
  }

  bool isLast() const { return i + 1 == count; }
  const HcrStrokeInfo& after(int steps) const { return strokes[i + steps]; }
  // Whether some remaining stroke starts above the line's middle, above its bottom, or none does.
  enum Below { kAllBelow, kSomeWithin, kSomeAbove };
  Below below() const {
    if (rest.y0 <= line.middleY()) return kSomeAbove;
    return rest.y0 <= line.y1 ? kSomeWithin : kAllBelow;
  }
  bool isFarBack() const { return back > 3 * typicalSize && back > maxSize; }
  bool isTallStrokeOfLine() const {
    return stroke.h > 2 * stroke.w && stroke.y0 < line.y1 && (isLast() || stroke.x0 > stats.avgWideW + after(1).x1);
  }
  bool isSmall(const HcrStrokeInfo& s) const { return s.w < 1.8 * stats.avgWideW && s.h < 1.8 * stats.avgTallH; }
};

bool IsFlat(const HcrStrokeInfo& s) { return s.w > s.h; }
bool FollowsBelow(const HcrStrokeInfo& upper, const HcrStrokeInfo& lower) {
  const int gap = lower.y0 - upper.y1;
  return gap > 0 && gap < lower.w;
}

// Flat strokes one under the other are a character, such as 二 or 三, not lines.
bool IsStackedCharacter(const HcrPrepPageInfo& page) {
  const HcrStrokeInfo* s = page.page.strokes;
  if (page.page.strokeCount == 3) {
    return IsFlat(s[0]) && IsFlat(s[1]) && IsFlat(s[2]) && FollowsBelow(s[0], s[1]) && FollowsBelow(s[1], s[2]);
  }
  return page.page.strokeCount == 2 && IsFlat(s[0]) && s[1].w > 2 * s[1].h && FollowsBelow(s[0], s[1]);
}

// Accounts the gap before the last stroke of the line.
void CountWords(const Candidate& c, WordCounter* counter) {
  const int last = c.i - 1;
  while (counter->next < last) counter->enter(c.strokes[counter->next]);
  const HcrStrokeInfo& stroke = c.strokes[last];
  const int cell = std::max({2 * c.stats.avgWideW, int{c.stats.maxH}, 1});
  if (counter->right >= counter->left) {
    const int gap = stroke.x0 - counter->right;
    if (gap > 0) {
      if (gap > c.stats.avgGap * 9 / 10 || gap > c.stats.maxW) ++counter->words;
    } else {
      counter->words = std::max(counter->words, (stroke.x0 - counter->left) / cell);
    }
  }
  if (counter->next == last) counter->enter(stroke);
}

enum class Script { kChineseJapanese, kKorean };

Verdict CompareHeights(const Candidate& c, Script script) {
  const HcrStrokeStats& t = c.stats;
  const HcrStrokeInfo& s = c.stroke;
  const int drop = s.y0 - c.line.y1;
  const bool isTaller = drop > 1.1 * t.avgGap && c.both.y1 - c.line.y0 > 3 * t.avgTallH;
  if (script == Script::kKorean) {
    const bool grows = c.both.y1 - c.both.y0 >= 1.6 * (c.line.y1 - c.line.y0);
    return isTaller && !c.isLast() && grows ? Verdict::kNewLine : Verdict::kUnclear;
  }
  if (6 * t.avgTallH < s.y1 - c.both.y0 && s.x0 < (c.line.x0 + c.line.x1) / 2 && drop > 0) {
    const bool isShortEnd = c.i + 4 == c.count && s.w < t.avgTallH && s.h < t.avgTallH;
    return isShortEnd ? Verdict::kSameLine : Verdict::kNewLine;
  }
  if (!isTaller) return Verdict::kUnclear;
  const int height = c.both.height(), lineHeight = c.line.height(), lineWidth = c.line.width();
  if (height <= 1.5 * lineHeight && height < 2.5 * c.both.width()) return Verdict::kSameLine;
  const bool isWideLine = lineWidth > 1.5 * t.maxW && lineWidth > 3 * lineHeight / 2;
  return !c.isLast() && height >= 1.6 * lineHeight && isWideLine ? Verdict::kNewLine : Verdict::kUnclear;
}

// Whether the strokes go on as "tall, two more, then back to the left and down": all three end the line.
bool TakesTheNextTwo(const Candidate& c, Script script) {
  const HcrStrokeInfo& s = c.stroke;
  if (2 * s.w >= s.h || c.i + 3 >= c.count) return false;
  const int bottom = c.line.y1;
  if (c.after(3).y0 <= bottom || s.y0 >= bottom || c.after(1).y0 >= bottom) return false;
  if (c.line.x1 - c.after(3).x0 <= 4 * c.stats.avgWideW || s.x1 >= c.line.x1) return false;
  const HcrStrokeInfo& third = c.after(2);
  const double halfGap = script == Script::kKorean ? c.stats.avgGap / 2.0 : c.stats.avgGap / 2;
  return third.y0 < bottom || (third.w > 2 * third.h && third.y0 - bottom < halfGap);
}

// What Chinese, Japanese and Korean have in common, once every remaining stroke starts below the line's middle.
Verdict CloseLine(const Candidate& c, Script script) {
  const HcrStrokeStats& t = c.stats;
  const HcrStrokeInfo& s = c.stroke;
  const Box& line = c.line;
  const int drop = s.y0 - line.y1;

  const bool returnsAfterTwo = c.i + 3 < c.count && c.after(2).x1 - c.after(3).x0 > 3.5 * t.avgWideW;
  if ((returnsAfterTwo || c.i + 2 == c.count) && c.isSmall(s) && c.isSmall(c.after(1)) && drop < t.avgGap &&
      c.after(1).y0 - line.y1 < t.avgGap) {
    return Verdict::kSameLine;
  }
  if (c.isLast() && s.h < 1.2 * t.avgTallH && s.w < 2 * t.avgWideW && s.y0 < line.y1 && s.x0 < line.x1) {
    return Verdict::kSameLine;
  }
  if (script == Script::kKorean) {
    if (line.x0 - s.x0 > 3 * t.avgWideW && s.y0 > line.y1) return Verdict::kNewLine;
    if (c.back > 3.5 * t.avgWideW) return Verdict::kNewLine;
  } else if (c.back > 2 * c.typicalSize && 2 * c.back > 3 * c.maxSize) {
    return Verdict::kNewLine;
  }
  if (s.meanY <= line.y1) return Verdict::kInsideLine;
  if (s.h < t.avgTallH) {
    const bool isApart =
        c.isLast() ? line.y1 + s.h <= s.y0 : s.x0 <= t.avgWideW + c.after(1).x1 && s.y0 <= c.after(1).y1;
    if (!isApart) return Verdict::kSameLine;
  }
  if (TakesTheNextTwo(c, script)) return Verdict::kTakesTheNext;
  if (c.isSmall(s) && s.y0 < line.y1 && c.back < 2 * t.avgWideW &&
      (c.isLast() || s.x0 - c.after(1).x0 > 2 * t.avgWideW)) {
    return Verdict::kSameLine;
  }
  if (const Verdict verdict = CompareHeights(c, script); verdict != Verdict::kUnclear) return verdict;
  if (s.y0 >= line.y1 && c.strokes[c.i - 1].x0 - s.x1 > 1.2 * t.avgGap && line.x1 - s.x1 > 4 * t.avgGap &&
      !c.isLast()) {
    const HcrStrokeInfo& next = c.after(1);
    if (s.y1 - next.y0 < t.avgGap && next.x0 - s.x0 < t.avgWideW && next.y1 - line.y0 > 3 * t.avgTallH) {
      return Verdict::kNewLine;
    }
  }
  const bool isFarBelowLeft = line.x1 - s.x1 > 3 * t.avgWideW && s.y1 - line.y0 > 3 * t.avgTallH && s.y0 >= line.y1;
  return isFarBelowLeft ? Verdict::kNewLine : Verdict::kInsideLine;
}

// Every remaining stroke starts below the line: how far, and are both parts large enough to be lines?
Verdict JudgeGapBelow(const Candidate& c) {
  const HcrStrokeStats& t = c.stats;
  const int gap = c.gapBelow, ref = c.refSize;
  const int lineWidth = c.line.width(), lineHeight = c.line.height();
  const int restWidth = c.rest.width(), restHeight = c.rest.height();
  if (gap > 2 * ref || gap > c.maxSize) return Verdict::kNewLine;
  if (gap > 3 * ref / 2 || gap > 3 * c.maxSize / 4) {
    if (lineWidth > t.maxW && lineHeight > c.typicalSize) return Verdict::kNewLine;
  } else if (3 * lineWidth < restWidth && std::min({lineHeight, restHeight, lineWidth}) > ref) {
    return Verdict::kNewLine;
  }
  if (restHeight < gap && lineHeight < gap) {
    const Box all = c.line.with(c.rest);
    if (all.height() > 2 * all.width()) return Verdict::kNewLine;
  }
  const int width = c.both.width();
  if (width <= t.maxW) return Verdict::kSameLine;
  if (width < 3 * t.maxW / 2 && gap < lineHeight && gap < ref) return Verdict::kSameLine;
  if (width < 2 * t.maxW && gap < ref / 2 && gap < lineHeight / 2) return Verdict::kSameLine;
  if (gap < ref && lineWidth < 3 * t.avgWideW && restWidth < 3 * t.avgWideW) return Verdict::kSameLine;
  const bool isBelow = c.rest.y0 > c.line.y0 + 5 && c.rest.y0 > c.line.y1 - 0.1 * ref;
  const bool areLines = lineHeight > t.avgTallH && std::min(restWidth, lineWidth) > 3 * t.avgTallH;
  return isBelow && areLines ? Verdict::kNewLine : Verdict::kUnclear;
}

// Two characters of about one size, one above the other.
bool AreAlike(const Box& a, const Box& b) {
  const int aw = a.width(), ah = a.height(), bw = b.width(), bh = b.height();
  return aw < 2 * ah && bw < 2 * bh && bw > aw / 2 && bw < 3 * aw / 2 && bh > ah / 2 && bh < 3 * ah / 2 &&
         b.y0 - a.y1 < std::max(ah, bh) / 2;
}

bool ReachesBackUp(const Candidate& c) {
  return std::any_of(c.strokes + c.i, c.strokes + c.count,
                     [&](const HcrStrokeInfo& s) { return 3 * s.y0 < c.line.y0 + 2 * c.line.y1 && s.x1 > c.line.x1; });
}

Verdict JudgeCJ(const Candidate& c, int words) {
  const HcrStrokeStats& t = c.stats;
  const HcrStrokeInfo& s = c.stroke;
  const Box& line = c.line;
  if (c.count == 2 && c.i == 1) {
    const int firstHeight = c.strokes[0].h;
    const bool isAsLarge = firstHeight <= 3 * s.h || firstHeight <= s.y0 - line.y1;
    if (!isAsLarge || c.refSize > 2 * s.h || c.refSize > 2 * s.w) return Verdict::kSameLine;
  }
  if (c.page.language == kLanguageJapanese && c.back > 4 * (c.typicalSize + 1) && c.back > 2 * (c.maxSize + 1)) {
    return Verdict::kNewLine;
  }
  const Candidate::Below below = c.below();
  if (words > 3 && c.isFarBack()) return Verdict::kNewLine;
  if (below == Candidate::kSomeAbove) return Verdict::kSameLine;
  if (below == Candidate::kSomeWithin && words < 1) return Verdict::kSameLine;
  if (below == Candidate::kAllBelow) {
    if (const Verdict verdict = JudgeGapBelow(c); verdict != Verdict::kUnclear) return verdict;
  }
  const int lineWidth = line.width(), restWidth = c.rest.width();
  if (c.gapBelow < c.maxSize && lineWidth < 2 * t.maxW && restWidth > 3 * c.rest.height() && restWidth <= t.maxW) {
    return Verdict::kSameLine;
  }
  if (ReachesBackUp(c)) return Verdict::kSameLine;
  if (s.y0 > line.y1) {
    const int drop = s.y0 - line.y1, reach = s.x1 - line.x0;
    if (line.height() < t.avgTallH && c.i < 5 && drop < t.avgTallH) return Verdict::kSameLine;
    if (drop > t.maxH && 2 * reach < s.y1 - line.y0 && c.refSize < 3 * reach &&
        (c.isLast() || c.after(1).y0 - line.y1 > t.avgTallH)) {
      return Verdict::kNewLine;
    }
  }
  if (words > 0 && line.x1 - s.x1 > 1.2 * t.avgWideW && c.rest.y0 > line.y1 &&
      !(words == 1 && AreAlike(line, c.rest)) && (lineWidth >= 3 * c.maxSize / 2 || c.gapBelow > 2.5 * t.avgWideW)) {
    return Verdict::kNewLine;
  }
  return c.isTallStrokeOfLine() ? Verdict::kSameLine : CloseLine(c, Script::kChineseJapanese);
}

Verdict JudgeKorean(const Candidate& c) {
  const HcrStrokeStats& t = c.stats;
  const Box& line = c.line;
  if (c.below() == Candidate::kSomeAbove) return Verdict::kSameLine;
  if (c.stroke.x1 < line.x1 && t.maxW > 0 && line.x1 - c.stroke.x1 > 2 * t.maxW) return Verdict::kNewLine;
  const int lineWidth = line.width(), lineHeight = line.height(), restWidth = c.rest.width();
  if (lineHeight <= c.refSize / 2) return Verdict::kSameLine;
  // No syllable is much larger than its longest stroke. Only its foot may be, such as the low ㅅ of 것 or the ㅆ of 있:
  // then all of it is at most twice as high as the vowel's bar.
  const bool areWords = 2 * std::min(lineWidth, restWidth) > 3 * c.maxSize && c.rest.height() > t.avgTallH &&
                        c.rest.y1 - line.y0 > 2 * t.maxH;
  if (c.below() == Candidate::kAllBelow && areWords) return Verdict::kNewLine;
  if (lineWidth <= 2 * lineHeight) return Verdict::kSameLine;
  if (c.below() == Candidate::kAllBelow &&
      (c.gapBelow > 3 * c.refSize / 2 || lineWidth > 4 * t.avgWideW || restWidth > 4 * t.avgWideW ||
       (3 * lineWidth < restWidth && lineHeight > c.refSize))) {
    return Verdict::kNewLine;
  }
  return c.isTallStrokeOfLine() ? Verdict::kSameLine : CloseLine(c, Script::kKorean);
}

Verdict JudgeOther(const Candidate& c, int words, int firstStroke) {
  const HcrStrokeStats& t = c.stats;
  const HcrStrokeInfo& s = c.stroke;
  const HcrStrokeInfo& first = c.strokes[0];
  const Box& line = c.line;
  const Candidate::Below below = c.below();
  if (below == Candidate::kSomeAbove || (words < 1 && below == Candidate::kSomeWithin)) return Verdict::kSameLine;
  const int height = line.y1 - line.y0;
  if (c.i == firstStroke + 1 && 3 * height < t.avgTallH && 3 * height < line.x1 - line.x0) return Verdict::kSameLine;
  if (c.count == 2 && c.i == 1) {
    const bool isLetter = c.refSize <= 2 * s.h && c.refSize <= 2 * s.w;
    const bool isAsLarge = first.h <= 2 * s.h || first.w <= 2 * s.w;
    const bool isNoPairOfBars = s.w <= 3 * s.h || first.w <= 3 * first.h;
    if (!isLetter || !isAsLarge || !isNoPairOfBars) return Verdict::kSameLine;
  }
  const bool isBelowLeft = line.x0 - s.x0 > 3 * t.avgWideW && s.y0 > line.y1;
  const bool isLowAndTall = s.y0 > (line.y1 + line.middleY()) / 2 && s.h > t.avgTallH;
  const bool isBack = s.x0 < line.x1 &&
                      (c.back > 3 * t.avgWideW || c.back > 2 * t.avgTallH || (c.back > 2 * t.avgWideW && isLowAndTall));
  const bool isFarBelow = height < 2 * (s.y0 - line.y1) && height > t.avgTallH / 2;
  return isBelowLeft || isBack || isFarBelow ? Verdict::kNewLine : Verdict::kSameLine;
}

// The dots of 然, the last bar of 生 or the ㄹ of 를 lie close below the line; then the pen goes back or stops.
bool IsFootOfLine(const Candidate& c) {
  const int size = std::max(c.maxSize, c.line.height());
  const int left = c.line.x1 - 3 * size / 2, bottom = c.line.y1;
  if (c.line.height() > 3 * c.maxSize / 2 || 4 * (c.stroke.y0 - bottom) > size) return false;
  const HcrStrokeInfo* const end = c.strokes + c.count;
  const HcrStrokeInfo* const next = std::find_if_not(
      &c.stroke, end, [=](const HcrStrokeInfo& s) { return s.x0 >= left && 5 * (s.y1 - bottom) <= 3 * size; });
  return next != &c.stroke && (next == end || next->cx < left);
}

// Follows a line, asking `judge` about each stroke.
template <typename Judge>
int FollowLine(const HcrPrepPageInfo& page, int firstStroke, Judge judge) {
  const HcrStrokeInfo* strokes = page.page.strokes;
  const int count = page.page.strokeCount;
  Box line(strokes[firstStroke]);
  WordCounter counter(firstStroke);
  for (int i = firstStroke + 1; i < count;) {
    const Candidate candidate(page, line, i);
    CountWords(candidate, &counter);
    const Verdict verdict = judge(candidate, counter.words);
    if (verdict == Verdict::kNewLine && !IsFootOfLine(candidate)) return i;
    if (verdict == Verdict::kInsideLine) counter.enter(strokes[i]);
    line = candidate.both;
    i += verdict == Verdict::kTakesTheNext ? 3 : 1;
  }
  return count;
}

}  // namespace

int hcrFindLineEndCJ(const HcrPrepPageInfo& page, int firstStroke) {
  if (IsStackedCharacter(page)) return page.page.strokeCount;
  return FollowLine(page, firstStroke, JudgeCJ);
}

int FindLineEndKorean(const HcrPrepPageInfo& page, int firstStroke) {
  const HcrStrokeInfo* s = page.page.strokes;
  if (page.page.strokeCount == 2) {
    const bool areBars = s[0].w > 3 * s[0].h && s[1].w > 3 * s[1].h;
    if (areBars || s[1].h < page.refSize / 2 || s[1].w < page.refSize / 2) return 2;
  }
  return FollowLine(page, firstStroke, [](const Candidate& c, int) { return JudgeKorean(c); });
}

int hcrFindLineEndOther(const HcrPrepPageInfo& page, int firstStroke) {
  if (IsStackedCharacter(page)) return page.page.strokeCount;
  return FollowLine(page, firstStroke,
                    [=](const Candidate& c, int words) { return JudgeOther(c, words, firstStroke); });
}
