/*
 * Moves letters between words by moving their row numbers, while the letters themselves stay in
 * the pool. Splitting a letter takes a new row from the pool and divides the ink run and the
 * stroke range of the old one, so that box, ink and strokes go on matching. Merging and splitting
 * change the caller's word index, which lets a loop over the words go on without skipping or
 * repeating one.
 */
#include "handwriting/post/latin/words.h"

namespace {

constexpr int kSplitWords = 32;  // a longer text is left as it is

}  // namespace

bool hcrLatinMergeWords(HcrLatinText* text, int* word) {
  // The index must be at least 1, for the word goes into the one before it.
  HwrHmmWordEntry& to = text->sentence.words[*word - 1];
  const HwrHmmWordEntry& from = text->sentence.words[*word];
  if (to.rowCount + from.rowCount > kWordLetters) return false;
  std::copy_n(from.rows, from.rowCount, to.rows + to.rowCount);
  to.rowCount += from.rowCount;
  to.acousticScore += from.acousticScore;
  to.lmScore += from.lmScore;
  to.posterior += from.posterior;
  // Comes last, since from refers to the entry that is taken out here.
  text->removeWord(*word);
  --*word;
  return true;
}

bool hcrLatinSplitChar(HcrLatinText* text, int* word, uint16_t code, SplitAt at) {
  HwrHmmCharRow& old = at == SplitAt::kStart ? text->letter(*word, 0) : text->last(*word);
  HcrLetterStrokes& strokes = text->strokesOf(old);
  if (strokes.count < 2 || text->wordCount() >= kSplitWords || text->letterCount() >= kTextLetters) return false;
  const int row = hcrLatinAllocSlot(&text->pool);
  if (row < 0) return false;

  // The ink is cut where the later of the two strokes begins.
  const int moved = at == SplitAt::kStart ? 0 : strokes.count - 1;
  const HcrLatinStrokeBox& stroke = text->strokes(old)[moved];
  const uint32_t start = old.run[0], end = start + old.runLength[0];
  // The first stroke takes the entry right behind its points along: a start of 100 with 20 points
  // is cut at 121. The last stroke is cut at its own start.
  const uint32_t cut =
      at == SplitAt::kStart ? uint32_t{stroke.startIndex} + stroke.pointCount + 1 : uint32_t{stroke.startIndex};
  // Both parts must keep at least one point. The letter, its strokes and the words are still
  // untouched here.
  if (cut <= start || cut >= end) return false;
  HwrHmmCharRow& mark = text->pool.rows[row];
  mark = {};
  mark.code = code;
  mark.runCount = mark.flag = 1;
  SetBox(&mark, stroke);
  const auto take = [](HwrHmmCharRow* letter, uint32_t from, uint32_t to) {
    letter->run[0] = from;
    letter->runLength[0] = static_cast<uint16_t>(to - from);
  };
  HcrLetterStrokes& markStrokes = text->strokesOf(mark);
  // Reads the first stroke before it is advanced below, or the mark would get the second one.
  markStrokes = {static_cast<uint16_t>(strokes.first + moved), 1};
  --strokes.count;
  if (at == SplitAt::kStart) {
    take(&mark, start, cut);
    take(&old, cut, end);
    ++strokes.first;
  } else {
    take(&old, start, cut);
    take(&mark, cut, end);
  }
  // Has to follow the cut, since it measures the ink that is left.
  SetBox(&old, GetTraceRect(text->ink(old)));

  // In front, the new word takes the old index and pushes the old word back by one; behind, it
  // takes the next index. Either way the later of the two is at the old index + 1.
  const int place = at == SplitAt::kStart ? *word : *word + 1;
  text->openWord(place);
  text->sentence.words[place].rowCount = 1;
  text->sentence.words[place].rows[0] = static_cast<int16_t>(row);
  ++*word;
  return true;
}

bool MoveEndToNewWord(HcrLatinText* text, int word, int letters) {
  if (text->wordCount() >= kTextLetters) return false;
  text->openWord(word + 1);
  HwrHmmWordEntry &from = text->sentence.words[word], &to = text->sentence.words[word + 1];
  // Shortened first, so that the new count is also the place of the first letter to move: 2
  // letters out of 5 leave 3, and rows 3 and 4 are copied.
  from.rowCount -= letters;
  to.rowCount = letters;
  std::copy_n(from.rows + from.rowCount, letters, to.rows);
  return true;
}

void RemoveLetter(HcrLatinText* text, int word, int place) {
  HwrHmmWordEntry& entry = text->sentence.words[word];
  // Must come before the row is closed up, for afterwards this place names the next letter.
  text->letter(word, place).code = 0;
  std::copy(entry.rows + place + 1, entry.rows + entry.rowCount, entry.rows + place);
  if (--entry.rowCount == 0) text->removeWord(word);
}

void MoveFirstStroke(const HcrLatinText& text, HwrHmmCharRow* from, HwrHmmCharRow* to, int run) {
  const std::span<const HmmPoint> ink = text.ink(*from);
  // The stroke reaches up to and including its pen lift, so the ink must hold one.
  const auto moved = static_cast<uint16_t>(std::find_if(ink.begin(), ink.end(), IsPenUp) - ink.begin() + 1);
  WidenBox(to, GetTraceRect(ink.first(moved)));
  // The run grows by length alone, so the moved points must lie directly behind its end.
  to->runLength[run] = static_cast<uint16_t>(to->runLength[run] + moved);
  from->run[0] += moved;
  from->runLength[0] = static_cast<uint16_t>(from->runLength[0] - moved);
  SetBox(from, GetTraceRect(text.ink(*from)));
}

int hcrLatinSlotStrokeCount(const HcrLatinText& text, const HwrHmmCharRow& letter) {
  const std::span<const HmmPoint> ink = text.ink(letter);
  // A last stroke without a pen lift isn't counted.
  return static_cast<int>(std::count_if(ink.begin(), ink.end(), IsPenUp));
}
