// Marks that were drawn in one go with the letter before them, and dots that were read as a dash.
#include "handwriting/post/latin/letter_sets.h"
#include "handwriting/post/latin/marks.h"
#include "handwriting/post/latin/words.h"

namespace {

// Corrects which strokes belong to a punctuation mark and which to its neighbour, and turns dashes
// made of dots into points. PartMarksFromLetters goes over the words three times: it gives the
// first stroke of a two-stroke mark back to the letter before, cuts a lone mark down to its right
// stroke, and lastly merges a one-stroke mark into its letter. ReadDotsOfDash takes dashes of
// three strokes first and lone ones of two strokes after them. A row's ink run and its stroke
// range are stored apart, so both have to change together.
bool EndsWithPenUp(const HcrLatinText& t, const HwrHmmCharRow& letter) {
  const std::span<const HmmPoint> ink = t.ink(letter);
  return !ink.empty() && IsPenUp(ink.back());
}

// The next run must begin at the very point behind this one: 12 points from 40 on join a run at
// 52, not one at 53.
bool AreJoined(const HwrHmmCharRow& letter, const HwrHmmCharRow& next) {
  return letter.run[0] + letter.runLength[0] == next.run[0];
}

void SetInk(HwrHmmCharRow* letter, uint32_t start, uint32_t end) {
  letter->run[0] = start;
  letter->runLength[0] = static_cast<uint16_t>(end - start);
}

void GiveBackFirstStroke(HcrLatinText* t, HwrHmmCharRow* letter, HwrHmmCharRow* mark) {
  MoveFirstStroke(*t, mark, letter, 0);
  // With strokes 5 and 6 in the letter and 7 and 8 in the mark, the letter ends up with 5 to 7 and
  // the mark with 8.
  HcrLetterStrokes& strokes = t->strokesOf(*mark);
  ++strokes.first;
  --strokes.count;
  ++t->strokesOf(*letter).count;
}

// The left part of a mark is so far from the right one that only the right one can be it.
void KeepRightStroke(HcrLatinText* t, HwrHmmCharRow* mark) {
  const int band = t->metrics().band(), mid = t->metrics().mid();
  const std::span<const HcrLatinStrokeBox> strokes = t->strokes(*mark);
  const int rightPlace = strokes[1].minX < strokes[0].minX ? 0 : 1;
  const HcrLatinStrokeBox &left = strokes[1 - rightPlace], &right = strokes[rightPlace];
  // Y grows downwards. With a band of 40, the right stroke must start more than 40 to the right of
  // the left one and more than 20 below it, with the middle line between them; otherwise the mark
  // stays whole.
  if (right.minX - left.maxX <= band || right.minY - left.maxY <= band / 2 || left.maxY >= mid || mid >= right.minY) {
    return;
  }
  const bool isComma = mark->code == ';' || (mark->code != ':' && right.pointCount >= 4);
  mark->code = isComma ? ',' : '.';
  SetInk(mark, right.startIndex, right.startIndex + right.pointCount);
  SetBox(mark, right);
  HcrLetterStrokes& of = t->strokesOf(*mark);
  of = {static_cast<uint16_t>(of.first + rightPlace), 1};
}

bool AreDots(std::span<const HcrLatinStrokeBox> strokes, int size, int gap) {
  for (size_t i = 0; i < strokes.size(); ++i) {
    const HcrLatinStrokeBox& dot = strokes[i];
    if (WidthOf(dot) > size || HeightOf(dot) > size) return false;
    if (i == 0) continue;
    const HcrLatinStrokeBox& before = strokes[i - 1];
    // The order of writing doesn't matter: dots at 10 to 14 and 30 to 33 are 16 apart either way,
    // and overlapping ones give a negative gap.
    if (std::max(dot.minX, before.minX) - std::min(dot.maxX, before.maxX) < gap) return false;
  }
  return true;
}

// The dash becomes the first of three points, which leave a longer word. Returns whether there was room.
bool ReadThreeDots(HcrLatinText* t, int* word) {
  const int place = t->length(*word) - 1;
  HwrHmmCharRow& dash = t->last(*word);
  // A full word or text keeps its dash and still returns true, so that the caller goes on; false
  // comes only from a failed slot allocation.
  if (place + 3 > kWordLetters || t->letterCount() + 2 > kTextLetters) return true;
  const int band = t->metrics().band();
  const std::span<const HcrLatinStrokeBox> strokes = t->strokes(dash);
  if (!AreDots(strokes, band, band / 4)) return true;
  int rows[2];
  for (int& row : rows) {
    row = hcrLatinAllocSlot(&t->pool);
    if (row < 0) {
      if (&row != rows) t->pool.rows[rows[0]].code = 0;
      return false;
    }
    t->pool.rows[row] = {};
    t->pool.rows[row].code = '.';
  }
  dash.code = '.';
  // A copy, like the end of the ink below, because the first round of the loop overwrites the
  // dash's own run and range.
  const HcrLetterStrokes all = t->strokesOf(dash);
  const uint32_t end = dash.run[0] + dash.runLength[0];
  HwrHmmCharRow* dots[3] = {&dash, &t->pool.rows[rows[0]], &t->pool.rows[rows[1]]};
  for (int i = 0; i < 3; ++i) {
    dots[i]->runCount = dots[i]->flag = 1;
    SetInk(dots[i], strokes[i].startIndex, i < 2 ? strokes[i + 1].startIndex : end);
    SetBox(dots[i], strokes[i]);
    t->strokesOf(*dots[i]) = {static_cast<uint16_t>(all.first + i), 1};
  }
  HwrHmmWordEntry& entry = t->sentence.words[*word];
  for (int row : rows) entry.rows[entry.rowCount++] = static_cast<int16_t>(row);
  // In "abc-" the points move out to a word of their own, and the index follows them so that the
  // caller's loop continues behind it.
  if (entry.rowCount > 3 && MoveEndToNewWord(t, *word, 3)) ++*word;
  return true;
}

// Two of three points, where the third was read as such.
void ReadTwoDots(HcrLatinText* t, int* word) {
  const int last = t->wordCount() - 1;
  // The caller has made sure of two words, so the neighbour looked at here exists.
  const bool besidePoint =
      (*word == 0 && t->letter(1, 0).code == '.') || (*word == last && t->last(last - 1).code == '.');
  HwrHmmCharRow& dash = t->letter(*word, 0);
  const int band = t->metrics().band();
  if (besidePoint && AreDots(t->strokes(dash), band, band / 2) && hcrLatinSplitChar(t, word, '.', SplitAt::kEnd)) {
    dash.code = '.';
  }
}

}  // namespace

void PartMarksFromLetters(HcrLatinText* text) {
  HcrLatinText& t = *text;
  for (int w = 0; w < t.wordCount(); ++w) {
    for (int i = 1; i < t.length(w); ++i) {
      HwrHmmCharRow &letter = t.letter(w, i - 1), &mark = t.letter(w, i);
      if (!Contains(i + 1 == t.length(w) ? HcrCodeSet(u"',.:;") : HcrCodeSet(u"',."), mark.code)) continue;
      if (t.continuesInk(mark) && AreJoined(letter, mark) && t.strokeCount(mark) == 2 && EndsWithPenUp(t, mark)) {
        GiveBackFirstStroke(text, &letter, &mark);
      }
    }
  }
  for (int w = 0; w < t.wordCount(); ++w) {
    HwrHmmCharRow& mark = t.letter(w, 0);
    if (t.length(w) == 1 && Contains(u"',.:;", mark.code) && t.strokeCount(mark) == 2 && t.followsPenUp(mark) &&
        EndsWithPenUp(t, mark)) {
      KeepRightStroke(text, &mark);
    }
  }
  for (int w = 0; w < t.wordCount(); ++w) {
    const int n = t.length(w);
    if (n < 2) continue;
    HwrHmmCharRow &letter = t.letter(w, n - 2), &mark = t.last(w);
    if (!Contains(kPunctuation, mark.code) || !t.continuesInk(mark) || !AreJoined(letter, mark) ||
        t.strokeCount(mark) != 1) {
      continue;
    }
    // One run can hold both only because AreJoined found no gap between them.
    letter.runLength[0] = static_cast<uint16_t>(letter.runLength[0] + mark.runLength[0]);
    WidenBox(&letter, mark);
    ++t.strokesOf(letter).count;
    // The mark is the last row, so a smaller count drops it; the letter before it remains.
    --t.sentence.words[w].rowCount;
  }
}

void ReadDotsOfDash(HcrLatinText* text) {
  HcrLatinText& t = *text;
  for (int w = 0; w < t.wordCount(); ++w) {
    const auto isDash = [&t, w](int i) { return t.letter(w, i).code == '-' && t.strokeCount(t.letter(w, i)) == 3; };
    int first = 0;
    while (first < t.length(w) && !isDash(first)) ++first;
    if (first == t.length(w) - 1 && !ReadThreeDots(text, &w)) break;
  }
  for (int w = 0; w < t.wordCount(); ++w) {
    if (t.wordCount() >= 2 && t.isLone(w, '-') && t.strokeCount(t.letter(w, 0)) == 2) ReadTwoDots(text, &w);
  }
}
