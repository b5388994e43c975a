// The lines of a page are prepared one after the other and decoded as one stream. What the recogniser makes of it comes
// after the last line, for the whole page. A line that is nothing but a dot never gets there: such dots are put back
// into the text, or are the whole text. Nor does a scribble that can't be read, which leaves the other lines their
// text. Too much writing is read as far as there is room for it.
#include "handwriting/front/drivers/european_driver.h"

#include <algorithm>
#include <cstdlib>
#include <initializer_list>
#include <iterator>

#include "handwriting/front/preparation/dots.h"
#include "handwriting/front/preparation/late_marks.h"
#include "handwriting/front/preparation/page_cut.h"
#include "handwriting/front/preparation/stroke_box.h"
#include "handwriting/front/preparation/thinning.h"
#include "handwriting/front/setup/database.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/decoder/decoder.h"
#include "handwriting/hmm/line/one_line.h"
#include "handwriting/hmm/line/over_segment.h"
#include "handwriting/hmm/line/recogniser.h"
#include "handwriting/hmm/records/line.h"
#include "handwriting/hmm/records/result.h"
#include "handwriting/post/latin/text.h"
#include "handwriting/post/text_post.h"

namespace {

int CountStrokeEnds(const uint16_t* ink, int pairCount) {
  int ends = 0;
  for (int i = 0; i < pairCount; ++i) ends += ink[2 * i] == 0xFFFF && ink[2 * i + 1] != 0xFFFF;
  return ends;
}

// A text takes so many letters: what it has more goes, word by word.
void KeepWhatFits(HwrHmmSentence* sentence) {
  uint32_t words = 0;
  for (uint32_t letters = 0; words < std::min<uint32_t>(sentence->wordCount, kTextLetters - 1); ++words) {
    letters += sentence->words[words].rowCount;
    if (letters > kTextLetters) break;
  }
  sentence->wordCount = words;
}

class EuropeanPage {
 public:
  explicit EuropeanPage(HwrEngineState* state)
      : state_(state),
        ink_(&state->scratch, kMaxLinesInk * sizeof(HmmPoint)),
        dense_(&state->scratch, kLineRoom * sizeof(HmmPoint)),
        strokes_(&state->scratch, static_cast<uint32_t>(std::min<int>(
                                      kPageStrokes, CountStrokeEnds(state->inkPoints, state->inkPointCount))) *
                                      sizeof(HcrStrokeInfo)),
        pieces_(&state->scratch, kPreparedStrokes * sizeof(HcrHmmStroke)),
        bounds_(&state->scratch, kMaxBounds * sizeof(int16_t)) {}

  int16_t recognise() {
    if (!ink_ || !dense_ || !strokes_ || !pieces_ || !bounds_) return kLineFailed;
    bindRecord();
    uint16_t lineEnds[kMaxPageLines + 1];
    if (hcrPreprocAllLines(&line_, lineEnds) != 0) return kHwrOk;
    if (const int taps = wantsMarks() ? CountTaps(line_.pageInk, line_.pagePointCount, state_->refSize) : 0) {
      return answerDots(taps);  // brought to the size of letters they would be some
    }
    const int16_t status = readLines(lineEnds);
    const int dots = line_.setAsideBefore + line_.dotLineCount;
    return status == kHwrOk && line_.sentenceCount == 0 ? answerDots(dots) : status;
  }

 private:
  void bindRecord() {
    hcrClearStrokeStats(&stats_);
    line_.state = state_;
    line_.geom = &geom_;
    line_.pageInk = state_->inkPoints;
    line_.pagePointCount = state_->inkPointCount;
    line_.pageStrokes = strokes_.as<HcrStrokeInfo>();
    line_.stats = &stats_;
    line_.resultInk = line_.points = ink_.as<uint16_t>();
    line_.densePoints = dense_.as<uint16_t>();
    line_.denseCapacity = kLineRoom;
    line_.overSegRecs = pieces_.as<HcrHmmStroke>();
    line_.overSegEntries = bounds_.as<int16_t>();
  }

  int16_t readLines(const uint16_t* lineEnds) {
    bool ended = false;
    for (int i = 0, first = 0; lineEnds[i] != kNoMoreLines; first = lineEnds[i++]) {
      const bool last = lineEnds[i + 1] == kNoMoreLines;
      line_.lineStrokeCount = static_cast<int16_t>(lineEnds[i] - first);
      PutLateMarksBack(&line_, first, lineEnds[i]);
      const int16_t status = readLine(i, first, last, &ended);
      if (status == kLineLeftOut) break;
      if (status != kHwrOk) return status;
      if (IsStopped(*state_)) return kHwrStopped;
    }
    if (line_.lineCount == 0) return kHwrOk;
    if (!ended) {
      line_.pointCount = 0;
      if (int16_t status = decode(kHwrLineEnd)) return status;
    }
    return takeResult();
  }

  int16_t readLine(int index, int firstStroke, bool last, bool* ended) {
    if (line_.lineCount == kMostReadLines) return kLineLeftOut;
    if (line_.lineStrokeCount == 1 && isDot(line_.pageStrokes[firstStroke])) {
      addDotLine(index, firstStroke);
      return kHwrOk;
    }
    const int16_t prepared = hcrPreprocOneLine(&line_, firstStroke);
    if (prepared == kLineLeftOut) return prepared;
    if (prepared != kLineReady) return readInParts(index, firstStroke, prepared, last, ended);
    for (int i = 0; i < line_.setAsideAdded; ++i) {
      HcrSetAsideMark& mark = line_.setAside[line_.setAsideBefore + i];
      mark.line = static_cast<int16_t>(line_.lineCount);
      mark.stroke = static_cast<uint16_t>(mark.stroke + firstStroke);
    }
    line_.setAsideBefore = static_cast<int16_t>(line_.setAsideBefore + line_.setAsideAdded);
    if (line_.pointCount < 5) {
      if (line_.pointCount == 3 || geom_.isSingleDot) addDotLine(index, firstStroke);
      moveMarksBehindText();
      return kHwrOk;
    }
    placeInPage(firstStroke);
    const int flags = (line_.lineCount == 0 ? kHwrLineStart : last ? 0 : kHwrLineGoesOn) | (last ? kHwrLineEnd : 0);
    if (int16_t status = decode(flags)) {
      if (line_.frameCount != 0) return status;
      line_.setAsideBefore = static_cast<int16_t>(line_.setAsideBefore - line_.setAsideAdded);
      return status == kHmmFailed ? readInParts(index, firstStroke, status, last, ended) : passOver(status);
    }
    *ended = last;
    closeLine();
    return kHwrOk;
  }

  // Parts the strokes of a line at a wide gap, the nearer to its middle the better, and returns how many stand before
  // it; 0 without a gap. A mark that was written when the line was finished goes to the letters that it belongs to.
  int halve(int firstStroke) {
    HcrStrokeInfo* first = line_.pageStrokes + firstStroke;
    HcrStrokeInfo* end = first + line_.lineStrokeCount;
    StrokeBox line(*first);
    std::for_each(first, end, [&line](const HcrStrokeInfo& stroke) { line.add(stroke); });
    int reached = Signed(first->x1), cut = 0;
    int64_t best = 0;
    for (const HcrStrokeInfo* stroke = first; stroke < end; ++stroke) {
      const int next = Signed(stroke->x0);
      const int64_t value = int64_t{next - reached} * (1 + std::min(reached - line.x0, line.x1 - next));
      if (next > reached && value > best) {
        best = value;
        cut = next;
      }
      reached = std::max(reached, Signed(stroke->x1));
    }
    if (best == 0) return 0;
    const auto isBefore = [cut](const HcrStrokeInfo& stroke) { return Signed(stroke.cx) < cut; };
    return static_cast<int>(std::stable_partition(first, end, isBefore) - first);
  }

  // A line that is too long to be prepared at once, or too wide for the decoder. `unread`: its status as a whole.
  int16_t readInParts(int index, int firstStroke, int16_t unread, bool last, bool* ended) {
    const int part = halve(firstStroke);
    if (part == 0) return passOver(unread);
    const int rest = line_.lineStrokeCount - part, before = line_.lineCount;
    line_.lineStrokeCount = static_cast<int16_t>(part);
    if (int16_t status = readLine(index, firstStroke, false, ended)) return status;
    const int middle = line_.lineCount;
    line_.lineStrokeCount = static_cast<int16_t>(rest);
    const int16_t status = readLine(index, firstStroke + part, last, ended);
    if (middle > before && line_.lineCount > middle) line_.lineGoesOn[middle - 1] = true;
    return status;
  }

  bool wantsMarks() const { return state_->rangeFlags & (kRangeSymbols | kRangeMoreSymbols); }

  // A tap; where marks are wanted, also a stroke that is hardly more. Brought to the size of letters it would be one.
  // Beside others it must be small for them, too: tiny writing has tiny letters.
  bool isDot(const HcrStrokeInfo& stroke) const {
    if (stroke.pointCount == 1) return true;
    if (!wantsMarks()) return false;
    int most = state_->refSize / 10;
    if (line_.pageStrokeCount > 1) most = std::min(most, stats_.maxH / 4);
    return stroke.w <= most && stroke.h <= most;
  }

  // The decoder has nothing of the line yet, so the others can do without it.
  int16_t passOver(int16_t status) {
    unread_ = status;
    geom_.strokeCount = 0;
    return kHwrOk;
  }

  void addDotLine(int index, int stroke) {
    if (line_.dotLineCount == std::size(line_.dotLines)) return;
    line_.dotLines[line_.dotLineCount++] = {static_cast<int16_t>(stroke), static_cast<int16_t>(line_.resultInkCount),
                                            static_cast<int16_t>(index)};
  }

  // The marks of a line without letters stand between the lines, not above the letters of another one.
  void moveMarksBehindText() {
    for (int i = line_.setAsideBefore - line_.setAsideAdded; i < line_.setAsideBefore; ++i) {
      HcrSetAsideMark& mark = line_.setAside[i];
      if (line_.lineCount > 0) --mark.line;
      mark.minX = mark.maxX = textEnd_;
    }
  }

  // Its records count from the start of the page from now on, as the decoder and the letter rules read them.
  void placeInPage(int firstStroke) {
    for (int i = 0; i < line_.overSegRecCount; ++i) {
      HcrHmmStroke& piece = line_.overSegRecs[line_.overSegIndex + i];
      piece.firstPoint = static_cast<uint16_t>(piece.firstPoint + line_.resultInkCount);
      piece.sourceStroke = static_cast<uint16_t>(piece.sourceStroke + firstStroke);
    }
    for (int i = 0; i < line_.overSegEntryCount; ++i) {
      int16_t& entry = line_.overSegEntries[i];
      entry = static_cast<int16_t>(entry > 0 ? entry + frames_ : entry - frames_);
    }
  }

  // The next line begins in place of the pair that ended the ink.
  void closeLine() {
    textEnd_ = 0;
    for (int i = 0; i < geom_.strokeCount; ++i) {
      textEnd_ = std::max(textEnd_, static_cast<int16_t>(geom_.strokes[i].right + 1));
    }
    line_.overSegIndex = static_cast<int16_t>(line_.overSegIndex + line_.overSegRecCount);
    line_.lineStrokeCounts[line_.lineCount++] = static_cast<uint16_t>(line_.overSegRecCount);
    line_.resultInkCount = static_cast<uint16_t>(line_.resultInkCount + line_.pointCount - 1);
    line_.points = line_.resultInk + 2 * line_.resultInkCount;
    frames_ += line_.inkPointCount;
  }

  int16_t decode(int flags) {
    const int16_t status = HwrhmmRecog(&line_, flags);
    return status == kHmmStopped ? int16_t{kHwrStopped} : status;
  }

  int16_t takeResult() {
    HwrScratch memory(&state_->scratch, sizeof(HwrHmmLineResult));
    if (!memory) return kLineFailed;
    HwrHmmLineResult* result = line_.lineResult = memory.as<HwrHmmLineResult>();
    for (HwrHmmCharRow& row : result->rows) row.code = 0;
    result->rowCount = 0;
    result->rowCapacity = kHmmRows;
    result->sentenceCapacity = kHmmSentences;
    PointsOf(line_.resultInk)[line_.resultInkCount++] = kInkEnd;
    const int16_t found = GetHmmHypRst(&line_);
    if (IsStopped(*state_)) return kHwrStopped;
    if (found != kHmmOk) return kHwrOk;  // no word: there may be dots
    std::for_each_n(result->sentences, line_.sentenceCount, [](HwrHmmSentence& text) { KeepWhatFits(&text); });
    return hcrStructuralPostProc_LatinNew(&line_);
  }

  // One above the other, and near.
  bool isColon(int dots) const {
    if (dots != 2 || line_.pageStrokeCount != 2) return false;
    const auto apart = [](uint16_t a, uint16_t b) { return std::abs(static_cast<int16_t>(a - b)); };
    const HcrStrokeInfo *a = line_.pageStrokes, *b = a + 1;
    const int across = apart(a->cx, b->cx), down = apart(a->cy, b->cy);
    return across < std::min(down, state_->refSize / 2) && down < 2 * state_->refSize;
  }

  // A page of nothing but dots, or of nothing that can be read.
  int16_t answerDots(int dots) {
    state_->charInfoCount = 0;
    if (dots == 0) return unread_;
    uint16_t* out = state_->resultBuffer;
    const uint16_t mark = dots == 3 ? 0x2026 : isColon(dots) ? ':' : '.';
    const bool oneCharacter = dots == 1 || mark != '.';
    out = std::fill_n(out, oneCharacter ? 1 : dots, mark);
    *out++ = 0xFFFF;
    *out = 0;
    if (!state_->charInfoOut) return kHwrOk;
    const auto describe = [this](const uint16_t* ink, uint16_t length) {
      HwrCharInfo& info = state_->charInfoOut[state_->charInfoCount++];
      info = {};
      info.inkRun[0] = ink;
      info.runLength[0] = length;
      info.runCount = 1;
    };
    if (oneCharacter) {
      describe(line_.pageInk, line_.pagePointCount);
      return kHwrOk;
    }
    for (int i = 0; i < std::min<int>(dots, line_.pageStrokeCount); ++i) {
      const HcrStrokeInfo& stroke = line_.pageStrokes[i];
      describe(line_.pageInk + 2 * stroke.pageFirstPoint, stroke.pointCount);
    }
    return kHwrOk;
  }

  HwrEngineState* state_;
  HwrScratch ink_, dense_, strokes_, pieces_, bounds_;
  HcrStrokeStats stats_;
  HcrHmmLineGeom geom_ = {};
  HcrHmmLineRec line_ = {};
  int frames_ = 0;       // of the lines before
  int16_t textEnd_ = 0;  // right of the last line that has letters
  int16_t unread_ = 0;   // why the last line without a text has none
};

// Nothing at all was read, but marks are wanted: the host shows the likely ones.
void OfferMarks(HwrEngineState* state) {
  if (!(state->rangeFlags & (kRangeSymbols | kRangeMoreSymbols)) || state->language < 10 || state->language > 16)
    return;
  uint16_t* out = state->resultBuffer;
  for (uint16_t mark : {'.', ',', '\''}) {
    if (mark == '\'' && state->language == 16) break;
    *out++ = mark;
    *out++ = 0xFFFF;
  }
  *out = 0;
}

}  // namespace

int16_t hcrRecogTextEur(HwrEngineState* state) {
  if (!HwrhmmIsBoundFor(state)) hcrLoadDbEur(state->dbImage, state);  // another block may have bound its own since
  state->inkPointCount = static_cast<uint16_t>(ThinEuropeanInk(state->inkPoints, state->inkPointCount));
  const int16_t status = EuropeanPage(state).recognise();
  if (status != kHwrOk) state->resultBuffer[0] = 0;
  if (state->resultBuffer[0] == 0) OfferMarks(state);
  return status;
}
