// A candidate text of the European line recogniser, as the letter rules read and rewrite it.
//
// A text is a list of words, a word a list of letters, and each letter lies in a row of the recogniser's result with
// the run of line ink that it was read from. The layout keeps the strokes of each letter by its row: words and letters
// can move, come and go without it. A letter without a point has no strokes, and no rule measures it.
//
// "Up" and "above" are the smaller y, as everywhere in ink.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <string_view>

#include "handwriting/ground/engine_state.h"
#include "handwriting/hmm/records/ink_points.h"
#include "handwriting/hmm/records/line.h"
#include "handwriting/hmm/records/result.h"

constexpr int kTextLetters = 96;
constexpr int kWordLetters = 32;
constexpr uint32_t kNoInk = 0xFFFFFFFF;  // the run of a dot that was put in

struct HcrLatinBox {
  int16_t minX, maxX, minY, maxY;
};
constexpr HcrLatinBox kNoBox{0x7FFF, 0, 0x7FFF, 0};  // takes the size of the first box that widens it

struct HcrLatinStrokeBox {
  int16_t minX, maxX, minY, maxY;
  int16_t endX, endY;
  int16_t startX, startY;
  uint16_t startIndex;  // of its first point, in the line ink
  uint16_t pointCount;  // without the pair that ends it
};

// Room for the strokes of a text: two for each that a line may have.
constexpr uint32_t hcrPostGetMemSize(uint32_t strokes) { return 2 * strokes * sizeof(HcrLatinStrokeBox); }
constexpr int kTextStrokes = hcrPostGetMemSize(kLineStrokes) / sizeof(HcrLatinStrokeBox);

struct HcrLatinLineMetrics {
  int16_t maxY, minY, maxX, minX;  // of all letters
  int16_t xTop, base;              // between them lie the small letters

  int band() const { return base - xTop; }
  int mid() const { return (xTop + base) / 2; }
};

struct HcrMean {
  int sum = 0, count = 0;

  void add(int value) {
    sum += value;
    ++count;
  }
  explicit operator bool() const { return count > 0; }
  int value() const { return count ? sum / count : 0; }
};

struct HcrLetterStrokes {
  uint16_t first, count;
};

struct HcrLatinLineLayout {
  HcrLatinStrokeBox strokeBoxes[kTextStrokes];
  uint16_t strokeCount;
  HcrLatinLineMetrics lineMetrics;
  HcrLetterStrokes letterStrokes[kHmmRows];
};

template <typename Box>
int WidthOf(const Box& box) {
  return box.maxX - box.minX;
}
template <typename Box>
int HeightOf(const Box& box) {
  return box.maxY - box.minY;
}
template <typename Box>
int CentreX(const Box& box) {
  return (box.minX + box.maxX) / 2;
}
template <typename Box>
int CentreY(const Box& box) {
  return (box.minY + box.maxY) / 2;
}
template <typename Box>
HcrLatinBox BoxOf(const Box& box) {
  return {box.minX, box.maxX, box.minY, box.maxY};
}
template <typename To, typename From>
void SetBox(To* to, const From& box) {
  to->minX = box.minX;
  to->maxX = box.maxX;
  to->minY = box.minY;
  to->maxY = box.maxY;
}
template <typename To, typename From>
void WidenBox(To* to, const From& box) {
  to->minX = std::min(to->minX, box.minX);
  to->maxX = std::max(to->maxX, box.maxX);
  to->minY = std::min(to->minY, box.minY);
  to->maxY = std::max(to->maxY, box.maxY);
}

// The strokes of a word, from letter to letter.
struct HcrWordStrokes {
  const HcrLatinStrokeBox* at[kTextStrokes];
  int count = 0;

  const HcrLatinStrokeBox& operator[](int i) const { return *at[i]; }
  const HcrLatinStrokeBox& last() const { return *at[count - 1]; }
};

struct HcrLatinText {
  HwrHmmLineResult& pool;
  HwrHmmSentence& sentence;
  HcrLatinLineLayout& layout;
  const HcrHmmLineRec& line;

  uint16_t language() const { return line.state->language; }
  const HcrLatinLineMetrics& metrics() const { return layout.lineMetrics; }

  int wordCount() const { return static_cast<int>(sentence.wordCount); }
  int letterCount() const;
  int length(int word) const { return static_cast<int>(sentence.words[word].rowCount); }
  HwrHmmCharRow& letter(int word, int i) const { return pool.rows[sentence.words[word].rows[i]]; }
  HwrHmmCharRow& last(int word) const { return letter(word, length(word) - 1); }
  // A word of this one letter.
  bool isLone(int word, uint16_t code) const { return length(word) == 1 && letter(word, 0).code == code; }
  bool reads(int word, std::u16string_view text) const;

  HcrLetterStrokes& strokesOf(const HwrHmmCharRow& letter) const { return layout.letterStrokes[&letter - pool.rows]; }
  std::span<const HcrLatinStrokeBox> strokes(const HwrHmmCharRow& letter) const {
    const HcrLetterStrokes of = strokesOf(letter);
    return {layout.strokeBoxes + of.first, of.count};
  }
  int strokeCount(const HwrHmmCharRow& letter) const { return strokesOf(letter).count; }
  bool hasInk(const HwrHmmCharRow& letter) const { return strokeCount(letter) > 0; }
  HcrWordStrokes strokes(int word) const;

  // Calls the visitor with the word, the place and the row of each letter that has ink. It may take later ones away.
  template <typename Visitor>
  void forEachLetter(Visitor visit) const {
    for (int w = 0; w < wordCount(); ++w) {
      for (int i = 0; i < length(w); ++i) {
        if (hasInk(letter(w, i))) visit(w, i, letter(w, i));
      }
    }
  }

  // A point of the line ink. The pen is up before the first and behind the last.
  HmmPoint point(int at) const {
    return at >= 0 && at < line.resultInkCount ? PointsOf(line.resultInk)[at] : kStrokeEnd;
  }
  // The first run of a letter, with its pen lifts.
  std::span<const HmmPoint> ink(const HwrHmmCharRow& letter) const;
  std::span<const HmmPoint> points(const HcrLatinStrokeBox& stroke) const {
    return {PointsOf(line.resultInk) + stroke.startIndex, stroke.pointCount};
  }
  // Whether the pen was lifted before the letter, or drew on from the one before. Neither holds where the text begins.
  bool followsPenUp(const HwrHmmCharRow& letter) const { return isInside(letter) && IsPenUp(pointBefore(letter)); }
  bool continuesInk(const HwrHmmCharRow& letter) const { return isInside(letter) && !IsPenUp(pointBefore(letter)); }
  // The pen was lifted right before and right behind the stroke.
  bool standsAlone(const HcrLatinStrokeBox& stroke) const {
    return IsPenUp(point(stroke.startIndex - 1)) && IsPenUp(point(stroke.startIndex + stroke.pointCount));
  }

  void openWord(int at);  // empty
  void removeWord(int at);

 private:
  HmmPoint pointBefore(const HwrHmmCharRow& letter) const { return point(static_cast<int>(letter.run[0]) - 1); }
  bool isInside(const HwrHmmCharRow& letter) const {
    return hasInk(letter) && letter.run[0] > this->letter(0, 0).run[0];
  }
};

// A free row, which stays free until it has a code; -1 when the result is full, from then on always.
int hcrLatinAllocSlot(HwrHmmLineResult* pool);

// The box around points without their pen lifts.
HcrLatinBox GetTraceRect(std::span<const HmmPoint> points);
// The box around the strokes without the last `skip` ones, but with the first.
HcrLatinBox hcrLatinStrokeBoxUnion(std::span<const HcrLatinStrokeBox> strokes, int skip);
// The box of a word that has letters.
HcrLatinBox hcrLatinWordBox(const HcrLatinText& text, int word);

// Describes the strokes, the boxes and the lines of a text. False: it has more letters or strokes than there is room.
bool DescribeText(HcrLatinText* text);
