// Makes texts of what the European line recogniser read.
#include "base/numbers.h"
#include "handwriting/post/latin/dots.h"
#include "handwriting/post/latin/ink_places.h"
#include "handwriting/post/latin/letter_rules.h"
#include "handwriting/post/latin/texts.h"
#include "handwriting/post/text_post.h"

namespace {

constexpr int kLineGap = 128;

// Puts the lines side by side, at one height, so that a text is a single line.
void JoinLines(HcrHmmLineRec* line) {
  HmmPoint* points = PointsOf(line->resultInk);
  struct Line {
    int end;
    uint32_t maxX, meanY;
  } lines[kMostReadLines];
  uint32_t lowest = 0;
  int count = 0;
  for (int at = 0; count < line->lineCount && at < line->resultInkCount && !IsInkEnd(points[at]); ++count) {
    uint32_t maxX = 0, sum = 0, number = 0;
    for (int strokes = line->lineStrokeCounts[count]; strokes > 0 && at < line->resultInkCount; ++at) {
      if (IsInkEnd(points[at])) break;
      if (IsPenUp(points[at])) {
        --strokes;
        continue;
      }
      maxX = std::max<uint32_t>(maxX, points[at].x);
      sum += points[at].y;
      ++number;
    }
    lines[count] = {at, maxX, number ? sum / number : 0};
    lowest = std::max(lowest, lines[count].meanY);
  }
  if (count < 2) return;
  uint32_t right = 0;
  for (int k = 0, at = 0; k < count; ++k) {
    const uint32_t down = lowest - lines[k].meanY;
    for (; at < lines[k].end; ++at) {
      if (IsPenUp(points[at])) continue;
      points[at] = {static_cast<uint16_t>(points[at].x + right), static_cast<uint16_t>(points[at].y + down)};
    }
    for (int i = 0; i < line->setAsideBefore; ++i) {
      HcrSetAsideMark& mark = line->setAside[i];
      if (mark.line != k) continue;
      const auto move = [](int16_t* edge, uint32_t by) { *edge = static_cast<int16_t>(*edge + by); };
      move(&mark.minX, right);
      move(&mark.maxX, right);
      move(&mark.minY, down);
      move(&mark.maxY, down);
    }
    right += kLineGap + lines[k].maxX;
  }
}

void RemoveEmptyWords(HwrHmmSentence* sentence) {
  HwrHmmWordEntry* end = sentence->words + sentence->wordCount;
  end = std::remove_if(sentence->words, end, [](const HwrHmmWordEntry& word) { return word.rowCount == 0; });
  sentence->wordCount = static_cast<uint32_t>(end - sentence->words);
}

uint16_t ConfidenceOf(const HwrHmmSentence& sentence) {
  return sentence.posterior < -65.53f ? 0xFFFF : Saturate<uint16_t>(-1000.0f * sentence.posterior);
}

class EuropeanTexts {
 public:
  EuropeanTexts(HcrHmmLineRec* line, HcrLatinLineLayout* layout)
      : line_(*line), state_(line->state), result_(line->lineResult), layout_(layout) {}

  int16_t write() {
    for (int s = 0; s < line_.sentenceCount; ++s) {
      RemoveEmptyWords(&result_->sentences[s]);
      if (result_->sentences[s].wordCount >= kTextLetters) return kHwrTooLongText;
      ++hasWords_[result_->sentences[s].wordCount];
    }
    if (line_.lineCount > 1) JoinLines(&line_);
    for (int s = 0; s < line_.sentenceCount; ++s) {
      if (!correct(s)) return kHwrTooLongText;
    }
    orderSentences();
    writeTexts();
    if (texts_.count == 0) writeWhatFits();
    if (texts_.count == 0) writeFirstWord();
    return finish();
  }

 private:
  HcrLatinText textOf(int sentence) { return {*result_, result_->sentences[sentence], *layout_, line_}; }

  bool correct(int sentence) {
    HcrLatinText text = textOf(sentence);
    if (!DescribeText(&text)) return false;
    if (text.wordCount() == 0) return true;
    hcrLatinCharRuleDispatch(&text);
    missesBreak_[sentence] = MissesWordBreak(text);
    PutBackDots(&text);
    JoinDots(&text);
    return true;
  }

  // A text that misses a space gives way to the next that doesn't.
  void orderSentences() {
    for (int s = 0; s + 1 < line_.sentenceCount; ++s) {
      if (!missesBreak_[s]) continue;
      int other = s + 1;
      while (other < line_.sentenceCount && missesBreak_[other]) ++other;
      if (other == line_.sentenceCount) return;
      std::swap(result_->sentences[s], result_->sentences[other]);
      std::swap(missesBreak_[s], missesBreak_[other]);
    }
  }

  // A positive score says how many words the text must have: another candidate read them.
  bool isReadBetter(const HwrHmmSentence& sentence) const {
    const float score = sentence.posterior;
    return line_.sentenceCount > 1 && score > 0 && score < kTextLetters && hasWords_[static_cast<int>(score)] > 0;
  }

  bool wantsOnlyNumbers() const {
    constexpr uint16_t kNumbers = kRangeDigits, kNumbersAndGestures = kRangeDigits | 0x20;
    return state_->rangeFlags == kNumbers || state_->rangeFlags == kNumbersAndGestures;
  }

  // Of a caller who wants numbers, the list is cut when its letters are gone.
  void writeTexts() {
    const int limit = state_->recogKind == 3 ? kTextLetters : 24;
    const int most = wantsOnlyNumbers() ? int{kMaxCandidates} : state_->candCount;
    for (int s = 0; s < line_.sentenceCount && texts_.count < most; ++s) {
      HcrWrittenText& text = texts_.at[texts_.count];
      if (isReadBetter(result_->sentences[s]) || !WriteText(textOf(s), limit, &text)) continue;
      if ((state_->rangeFlags & kRangeLetters) == kRangeLetters) FixCase(state_->language, &text);
      text.source = s;
      state_->candScores[texts_.count++] = ConfidenceOf(result_->sentences[s]);
    }
  }

  // Every text of the page is too long: the first one loses words from its end.
  void writeWhatFits() {
    if (line_.sentenceCount == 0) return;
    HwrHmmSentence& first = result_->sentences[0];
    for (; texts_.count == 0 && first.wordCount > 1; writeTexts()) --first.wordCount;
  }

  // Better than nothing.
  void writeFirstWord() {
    HcrWrittenText& text = texts_.at[texts_.count++];
    text.length = 0;
    text.source = -1;
    const HcrLatinText first = textOf(0);
    if (line_.sentenceCount == 0 || first.wordCount() == 0) return;
    for (int i = 0; i < first.length(0); ++i) text.codes[text.length++] = first.letter(0, i).code;
    state_->candScores[0] = ConfidenceOf(first.sentence);
  }

  int16_t finish() {
    AddLookAlikes(&texts_);
    if (wantsOnlyNumbers()) KeepNumbers(&texts_);
    RemoveRepeated(&texts_);
    if (wantsOnlyNumbers()) texts_.count = std::min<int>(texts_.count, state_->candCount);
    texts_.write(state_->resultBuffer);
    if (texts_.count == 0) return kHwrOk;
    if (state_->charInfoOut && texts_.at[0].source >= 0) {
      if (const int16_t status = GetInputRangeForChar(line_, texts_.at[0])) return status;
    }
    state_->wordTablePresent = GetWrodRect(line_);
    return kHwrOk;
  }

  HcrHmmLineRec& line_;
  HwrEngineState* state_;
  HwrHmmLineResult* result_;
  HcrLatinLineLayout* layout_;
  uint16_t hasWords_[kTextLetters] = {};  // how many candidates came with this number of words
  bool missesBreak_[kHmmSentences] = {};
  HcrWrittenTexts texts_;
};

}  // namespace

int16_t hcrStructuralPostProc_LatinNew(HcrHmmLineRec* line) {
  HwrEngineState* state = line->state;
  state->charInfoCount = state->wordTablePresent = state->wordCount = 0;
  HwrScratch layout(&state->scratch, sizeof(HcrLatinLineLayout));
  if (!layout) return kHwrTooLongText;
  return EuropeanTexts(line, layout.as<HcrLatinLineLayout>()).write();
}
