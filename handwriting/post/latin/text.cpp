/*
 * Turns the rows and the line ink of a recognised text into strokes, letter boxes and the two
 * lines of the small letters, and edits its list of words. DescribeText has to run before strokes
 * or lines are asked for: it empties the stroke table, cuts the runs of each letter at the pen
 * lifts, and then measures the lines from the boxes this gave. A letter's strokes are found by its
 * row, so words can be moved in the list without describing the text again. If it returns false,
 * the layout is incomplete.
 */
#include "handwriting/post/latin/text.h"

#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/post/latin/letter_sets.h"

namespace {

template <typename Box>
void AddPoint(Box* box, HmmPoint point) {
  const auto x = static_cast<int16_t>(point.x), y = static_cast<int16_t>(point.y);
  WidenBox(box, HcrLatinBox{x, x, y, y});
}

// The upper and the lower edge of the small letters, from letters that keep to them.
void MeasureLines(HcrLatinText* text) {
  // Only the tops of the first set and the bottoms of the second are used, so a p may have its
  // tail and a b its stem.
  constexpr HcrCodeSet kOnUpperLine = u"aegmnpqry";
  constexpr HcrCodeSet kOnBaseLine = u"abcdehiklmnorstuvwxz";
  HcrLatinLineMetrics& lines = text->layout.lineMetrics;
  lines = {0, 0x7FFF, 0, 0x7FFF, 0, 0};
  HcrMean top, bottom, anyTop, anyBottom;
  text->forEachLetter([&](int, int, const HwrHmmCharRow& letter) {
    WidenBox(&lines, letter);
    anyTop.add(letter.minY);
    anyBottom.add(letter.maxY);
    if (Contains(kOnUpperLine, letter.code)) top.add(letter.minY);
    if (Contains(kOnBaseLine, letter.code) || IsDigit(letter.code) || hcrLatinIsUpper(text->language(), letter.code)) {
      bottom.add(letter.maxY);
    }
  });
  if (!anyTop) {
    lines = {};
    return;
  }
  // If no such letter is there, the mean of all letters is taken. For T from 0 to 40, a from 20 to
  // 40 and p from 22 to 60, the upper line is at 21 and the base at 40.
  lines.xTop = static_cast<int16_t>((top ? top : anyTop).value());
  lines.base = static_cast<int16_t>((bottom ? bottom : anyBottom).value());
}

bool AddStroke(HcrLatinText* text, int first, int end) {
  HcrLatinLineLayout& layout = text->layout;
  // Two pen lifts in a row leave no points between them. That must succeed even when the table is
  // full, so it is asked first.
  if (first == end) return true;
  if (layout.strokeCount == kTextStrokes) return false;
  const HmmPoint start = text->point(first), last = text->point(end - 1);
  HcrLatinBox box = kNoBox;
  for (int i = first; i < end; ++i) AddPoint(&box, text->point(i));
  const auto place = [](uint16_t value) { return static_cast<int16_t>(value); };
  layout.strokeBoxes[layout.strokeCount++] = {box.minX,
                                              box.maxX,
                                              box.minY,
                                              box.maxY,
                                              place(last.x),
                                              place(last.y),
                                              place(start.x),
                                              place(start.y),
                                              static_cast<uint16_t>(first),
                                              static_cast<uint16_t>(end - first)};
  return true;
}

bool AddLetter(HcrLatinText* text, HwrHmmCharRow* letter) {
  HcrLatinLineLayout& layout = text->layout;
  HcrLetterStrokes& strokes = text->strokesOf(*letter);
  strokes = {layout.strokeCount, 0};
  SetBox(letter, kNoBox);
  for (int run = 0; run < std::min<int>(letter->runCount, 8); ++run) {
    // Added in 64 bits, since the run of a dot that was put in is the highest 32-bit number and
    // would wrap. Both ends are held to the ink, so such a dot gets no points and no strokes.
    const int end = static_cast<int>(
        std::min<int64_t>(int64_t{letter->run[run]} + letter->runLength[run], text->line.resultInkCount));
    for (int i = static_cast<int>(std::min<int64_t>(letter->run[run], end)); i < end; ++i) {
      const int first = i;
      while (i < end && !IsPenUp(text->point(i))) AddPoint(letter, text->point(i++));
      if (!AddStroke(text, first, i)) return false;
    }
  }
  strokes.count = static_cast<uint16_t>(layout.strokeCount - strokes.first);
  return true;
}

}  // namespace

int HcrLatinText::letterCount() const {
  int count = 0;
  for (int w = 0; w < wordCount(); ++w) count += length(w);
  return count;
}

bool HcrLatinText::reads(int word, std::u16string_view text) const {
  if (length(word) != static_cast<int>(text.size())) return false;
  for (int i = 0; i < length(word); ++i) {
    if (letter(word, i).code != text[i]) return false;
  }
  return true;
}

// The result points into the layout's table, so it holds only until the text is described again.
HcrWordStrokes HcrLatinText::strokes(int word) const {
  HcrWordStrokes found;
  for (int i = 0; i < length(word); ++i) {
    for (const HcrLatinStrokeBox& stroke : strokes(letter(word, i))) {
      if (found.count < kTextStrokes) found.at[found.count++] = &stroke;
    }
  }
  return found;
}

std::span<const HmmPoint> HcrLatinText::ink(const HwrHmmCharRow& letter) const {
  if (letter.run[0] >= line.resultInkCount) return {};
  const uint32_t most = line.resultInkCount - letter.run[0];
  return {PointsOf(line.resultInk) + letter.run[0], std::min<uint32_t>(letter.runLength[0], most)};
}

void HcrLatinText::openWord(int at) {
  HwrHmmWordEntry* words = sentence.words;
  // Copied from the back, since the entries overlap their new places. The list must have room for
  // one more.
  std::copy_backward(words + at, words + wordCount(), words + wordCount() + 1);
  words[at] = {};
  ++sentence.wordCount;
}

void HcrLatinText::removeWord(int at) {
  HwrHmmWordEntry* words = sentence.words;
  std::copy(words + at + 1, words + wordCount(), words + at);
  --sentence.wordCount;
}

int hcrLatinAllocSlot(HwrHmmLineResult* pool) {
  for (int i = pool->rowCount; i < pool->rowCapacity; ++i) {
    // A code of 0 marks a free row. A caller must set the code before asking again, or it may get
    // the same row twice.
    if (pool->rows[i].code != 0) continue;
    pool->rowCount = 0;  // the next search sees all rows
    return i;
  }
  pool->rowCount = pool->rowCapacity;
  return -1;
}

HcrLatinBox GetTraceRect(std::span<const HmmPoint> points) {
  HcrLatinBox box = kNoBox;
  for (HmmPoint point : points) {
    if (!IsPenUp(point)) AddPoint(&box, point);
  }
  return box;
}

HcrLatinBox hcrLatinStrokeBoxUnion(std::span<const HcrLatinStrokeBox> strokes, int skip) {
  HcrLatinBox box = BoxOf(strokes[0]);
  // Of four strokes with a skip of 1, the first three are joined. There must be at least one
  // stroke.
  for (int i = 1; i < static_cast<int>(strokes.size()) - skip; ++i) WidenBox(&box, strokes[i]);
  return box;
}

HcrLatinBox hcrLatinWordBox(const HcrLatinText& text, int word) {
  HcrLatinBox box = BoxOf(text.letter(word, 0));
  for (int i = 1; i < text.length(word); ++i) {
    const HwrHmmCharRow& letter = text.letter(word, i);
    if (letter.maxY != 0) WidenBox(&box, letter);  // else a dot without ink
  }
  return box;
}

bool DescribeText(HcrLatinText* text) {
  text->layout.strokeCount = 0;
  if (text->letterCount() > kTextLetters) return false;
  for (int w = 0; w < text->wordCount(); ++w) {
    for (int i = 0; i < text->length(w); ++i) {
      if (!AddLetter(text, &text->letter(w, i))) return false;
    }
  }
  // Comes last, because it averages the letter boxes and passes over letters without strokes, and
  // both are known only now.
  MeasureLines(text);
  return true;
}
