// Joins the texts of a page's lines.
#include <algorithm>
#include <iterator>

#include "handwriting/ground/engine_state.h"
#include "handwriting/post/input/post_input.h"
#include "handwriting/post/lines/line_records.h"
#include "handwriting/post/lines/line_texts.h"
#include "handwriting/post/text_post.h"

namespace {

// The limit holds for the text with its spaces between lines; the 0xFFFF behind each text comes on
// top of it.
constexpr int kMaxPageUnits = 96;
constexpr int kMaxPageCharacters = 96;  // of which the caller can learn where they were written
// Compared with the sum over the lines, before it is divided by their number.
constexpr uint32_t kTooBad = 80000;
constexpr uint16_t kNoCharacter = 0xFEFF;
constexpr uint16_t kFixedScore = 1000;

// Where the characters of the page were written, gathered from the lines.
struct PageCharacters {
  HwrCharInfo all[kMaxPageCharacters];
  int count = 0;

  // What no longer fits is dropped, so count can't pass the end of the array.
  void add(const HwrCharInfo* characters, int number) {
    number = std::min(number, kMaxPageCharacters - count);
    std::copy_n(characters, number, all + count);
    count += number;
  }
};

class Page {
 public:
  Page(HwrEngineState* state, int lineCount)
      : state_(state), lineCount_(std::min(lineCount, kMaxLines)), out_(state->resultBuffer) {}

  // The first text must come first: it fills total_ and isRead_, on which the further ones rest.
  // Each text ends with 0xFFFF and the whole list with 0; if no line was read, that 0 is all there
  // is.
  void joinLines() {
    PageCharacters characters;
    const int length = writeFirst(&characters);
    state_->candScores[0] = static_cast<uint16_t>(total_ / static_cast<uint32_t>(lineCount_));
    state_->charInfoCount = static_cast<uint16_t>(characters.count);
    if (isRead_) {
      out_ += length;
      *out_++ = 0xFFFF;
      writeOthers();
    }
    *out_ = 0;
    // Until here the caller's array holds the characters line by line, each line at its own
    // offset. That is why they were gathered elsewhere before being written back without gaps.
    if (state_->charInfoOut) std::copy_n(characters.all, characters.count, state_->charInfoOut);
  }

 private:
  const HcrSegCandRecord& line(int i) const { return *LineRecordOf(state_, i); }

  // The last line gets no space, and in other languages the lines follow one another directly.
  bool hasSpaceBehind(int i) const {
    const uint16_t language = state_->language;
    return i + 1 < lineCount_ && (language == kLanguageKorean || IsCjkEuropean(language) || IsLineEuropean(language));
  }

  // Returns the new length and cuts the text where the page is full: at length 94, a text of five
  // units adds two.
  int append(const HcrSegCandRecord& record, int candidate, int length) {
    const uint16_t* text = record.cand[candidate];
    const int taken = std::min(LengthOf(text), kMaxPageUnits - length);
    std::copy_n(text, taken, out_ + length);
    return length + taken;
  }

  // The first text of every line, with all that the page knows of their characters.
  int writeFirst(PageCharacters* characters) {
    int length = 0;
    for (int i = 0; i < lineCount_; ++i) {
      const HcrSegCandRecord& record = line(i);
      if (record.candCount < 1) continue;
      isRead_ = true;
      // Added before the check for a full page, because writeOthers() subtracts this score again
      // for whichever line it changes, even one that had no room.
      total_ += record.candScore[0];
      if (length == kMaxPageUnits) continue;
      // Must run before the text is appended: length is still the place where this line begins.
      placeLatinWords(i, length);
      length = append(record, 0, length);
      if (state_->charInfoOut) characters->add(state_->charInfoOut + kMaxPathSegs * i, state_->pageCounters[i]);
      if (!hasSpaceBehind(i) || length == kMaxPageUnits || characters->count == kMaxPageCharacters) continue;
      out_[length++] = ' ';
      HwrCharInfo space = {};
      space.line = static_cast<uint16_t>(i);
      // The space takes an entry too, counted to the line before it.
      if (state_->charInfoOut) characters->add(&space, 1);
    }
    return length;
  }

  // Latin words know their place in the line; here they get the one on the page.
  void placeLatinWords(int lineIndex, int length) {
    // The counter lives in the state and goes on from line to line, so no word is shifted twice.
    // The regions must be sorted by line, since the walk stops at the first word of a later one. A
    // word at 3 in a line that begins at 12 gets 15.
    for (uint16_t& placed = state_->placedWordCount; placed < state_->wordRegionCount; ++placed) {
      HwrWordRegion& word = state_->wordRegions[placed];
      if (word.line > lineIndex) return;
      word.start = static_cast<uint16_t>(word.start + length);
    }
  }

  // Each further candidate of the page has another text in one of its lines.
  void writeOthers() {
    // Each round takes the cheapest exchange of one line's text that is still unused; two
    // exchanges are never combined. With scores {100, 300} and {200, 250} the total is 300.
    // Changing the second line gives 350, changing the first 500, so the candidates get 175 and
    // 250.
    bool isTaken[kMaxLines][kLineCands] = {};
    for (int k = 1; k < state_->candCount; ++k) {
      uint32_t best = kTooBad;
      int bestLine = -1, bestText = 0;
      for (int i = 0; i < lineCount_; ++i) {
        for (int text = 1; text < line(i).candCount; ++text) {
          const uint32_t score = total_ - line(i).candScore[0] + line(i).candScore[text];
          // Lower is better, and among equals the earlier line and text win.
          if (isTaken[i][text] || score >= best) continue;
          best = score;
          bestLine = i;
          bestText = text;
        }
      }
      if (bestLine < 0) return;
      isTaken[bestLine][bestText] = true;
      state_->candScores[k] = static_cast<uint16_t>(best / static_cast<uint32_t>(lineCount_));
      writeWith(bestLine, bestText);
    }
  }

  // Builds the text anew with one line exchanged, then moves out_ behind it for the next one.
  void writeWith(int changedLine, int text) {
    int length = 0;
    for (int i = 0; i < lineCount_; ++i) {
      if (line(i).candCount < 1) continue;
      length = append(line(i), i == changedLine ? text : 0, length);
      if (hasSpaceBehind(i) && length < kMaxPageUnits) out_[length++] = ' ';
    }
    out_ += length;
    *out_++ = 0xFFFF;
  }

  HwrEngineState* state_;
  int lineCount_;
  uint16_t* out_;
  uint32_t total_ = 0;
  bool isRead_ = false;
};

void WriteLine(const HcrSegCandRecord& record, HwrEngineState* state) {
  uint16_t* out = state->resultBuffer;
  for (int i = 0; i < std::min<int>(record.candCount, state->candCount); ++i) {
    out = std::copy_n(record.cand[i], LengthOf(record.cand[i]), out);
    *out++ = 0xFFFF;
    state->candScores[i] = record.candScore[i];
  }
  *out = 0;
  state->charInfoCount = state->pageCounters[0];
}

}  // namespace

void hcrPostGetLastCharOfLastLine(HwrEngineState* state) {
  state->lineContextChar = state->contextChar;
  if (state->lineIndex == 0) return;
  const HcrSegCandRecord& before = *LineRecordOf(state, state->lineIndex - 1);
  const uint16_t* text = before.cand[0];
  const uint16_t* end = before.candCount > 0 ? std::find(text, std::end(before.cand[0]), 0xFFFF) : text;
  // After an empty line the context is kNoCharacter, not the character of some line farther back.
  state->lineContextChar = end > text && end[-1] ? end[-1] : kNoCharacter;
}

void hcrPostprocSpecifiedResult(const HcrPostInput& input, uint16_t character) {
  HwrEngineState* state = input.engine;
  HcrSegCandRecord* record = LineRecordOf(state, input.lineIndex);
  ClearLineRecord(record);
  record->candPath = 0;
  if (character == 0xFFFF) {
    record->cand[0][0] = 0;
    return;
  }
  record->cand[0][0] = character;
  record->cand[0][1] = 0xFFFF;
  record->candScore[0] = kFixedScore;
  record->candCount = 1;
  if (!state->charInfoOut || state->charInfoCount >= kMaxPageCharacters) return;
  HwrCharInfo* info = state->charInfoOut + kMaxPathSegs * input.lineIndex;
  // All ink of the line becomes a single run that belongs to this one character.
  info->inkRun[0] = input.strokePoints;
  info->runLength[0] = input.strokePointCount;
  info->runCount = 1;
  info->line = input.lineIndex;
  state->pageCounters[input.lineIndex] = 1;
}

int16_t hcrPostprocForLines(HwrEngineState* state, int16_t lineCount) {
  if (!state->resultBuffer) return kHwrOk;
  if (lineCount < 1) {
    state->resultBuffer[0] = 0;
    state->charInfoCount = 0;
  } else if (lineCount == 1) {
    WriteLine(*LineRecordOf(state, 0), state);
  } else {
    // Page divides by the number of lines, so it must not be made for none.
    Page(state, lineCount).joinLines();
  }
  return kHwrOk;
}
