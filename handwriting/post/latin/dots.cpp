/*
 * Gives the text back the dots that were kept apart from its ink, and reads neighbouring dots as a
 * colon or an ellipsis. PutBackDots places the dot lines by their position in the ink, then the
 * set-aside marks by their position across the words. Each dot becomes a row from the pool, linked
 * into a word of its own or into the word it lies inside. JoinDots works on the words as they then
 * stand and removes one for each colon it makes. When rows or words run out, the step at hand
 * stops and its remaining dots are left out.
 */
#include "handwriting/post/latin/dots.h"

#include "handwriting/post/latin/letter_sets.h"
#include "handwriting/post/latin/words.h"

namespace {

constexpr int kMostWords = static_cast<int>(std::size(HwrHmmSentence{}.words));

// A new point without ink, known by its stroke; -1 without a free row.
int NewDot(HcrLatinText* t, int stroke) {
  const int row = t->wordCount() < kMostWords ? hcrLatinAllocSlot(&t->pool) : -1;
  if (row < 0) return -1;
  HwrHmmCharRow& dot = t->pool.rows[row];
  dot = {};
  dot.code = '.';
  // With kNoInk in run[0], `runCount` is no count but the number of the stroke, so check run[0]
  // before walking the runs of a row.
  dot.runCount = static_cast<uint16_t>(stroke);
  dot.run[0] = kNoInk;
  t->strokesOf(dot) = {};
  return row;
}

void InsertWord(HcrLatinText* t, int place, int row) {
  t->openWord(place);
  t->sentence.words[place].rowCount = 1;
  t->sentence.words[place].rows[0] = static_cast<int16_t>(row);
}

// Lines that are nothing but a dot, by their place among the lines.
void PutBackDotLines(HcrLatinText* t) {
  const int end = t->line.resultInkCount;
  const auto startOf = [&](int w) { return w < t->wordCount() ? static_cast<int>(t->letter(w, 0).run[0]) : end; };
  int search = 0;
  for (int i = 0; i < t->line.dotLineCount; ++i) {
    const HcrDotLine& dot = t->line.dotLines[i];
    const int at = dot.point;
    int place = search;
    while (place < t->wordCount() && !(at < startOf(place) || at <= startOf(place + 1))) ++place;
    // The dot goes before the word whose start is nearer, on a tie before the later one: between
    // starts at 50 and 90, 60 goes before the first, 70 and 80 before the second. After the last
    // word, the end of the ink serves as a start.
    if (place < t->wordCount() && std::abs(at - startOf(place)) >= std::abs(at - startOf(place + 1))) ++place;
    const int row = NewDot(t, dot.stroke);
    if (row < 0) return;
    t->pool.rows[row].runLength[0] = 1;
    InsertWord(t, place, row);
    // The search goes on behind the new dot, whose run[0] is no place in the ink. The lines must
    // therefore come in the order of their points.
    search = place + 1;
  }
}

class MarkPlaces {
 public:
  explicit MarkPlaces(HcrLatinText* text) : t(*text) {}

  // False: there is no room for more.
  bool putBack(const HcrSetAsideMark& mark) {
    // `word_` is kept from mark to mark, so they must come from left to right. For a word from 100
    // to 200, a mark at 120 to 125 goes inside, 95 to 105 before it and 190 to 210 behind it. One
    // at 220 is tried on the next word or, if there is none, put at the end.
    for (; word_ < t.wordCount(); ++word_) {
      const HcrLatinBox box = hcrLatinWordBox(t, word_);
      if (mark.minX > box.minX && mark.maxX < box.maxX) return insertInside(mark);
      if (mark.maxX <= box.minX || (mark.minX <= box.minX && mark.maxX < box.maxX)) return insertWord(mark, word_);
      if (mark.minX < box.maxX) return insertWord(mark, word_ + 1);
      if (word_ == t.wordCount() - 1) {
        const int end = ++word_;
        return insertWord(mark, end);
      }
    }
    return true;
  }

 private:
  static bool hasOwnDot(const HwrHmmCharRow& letter) { return letter.code == '!' || letter.code == '?'; }

  int newDot(const HcrSetAsideMark& mark) {
    const int row = NewDot(&t, mark.stroke);
    if (row >= 0) SetBox(&t.pool.rows[row], mark);
    return row;
  }

  bool insertWord(const HcrSetAsideMark& mark, int place) {
    // The mark is taken for the dot of the ! or ? beside it and dropped. True lets the next mark
    // have its turn.
    if (place > 0 && (hasOwnDot(t.last(place - 1)) || (place < t.wordCount() && hasOwnDot(t.letter(place, 0))))) {
      return true;
    }
    const int row = newDot(mark);
    if (row >= 0) InsertWord(&t, place, row);
    return row >= 0;
  }

  bool insertInside(const HcrSetAsideMark& mark) {
    HwrHmmWordEntry& entry = t.sentence.words[word_];
    const int n = t.length(word_);
    if (n >= kWordLetters) return true;
    const auto isLeft = [&](int i) { return CentreX(t.letter(word_, i)) < mark.minX; };
    const auto isRight = [&](int i) { return CentreX(t.letter(word_, i)) > mark.minX; };
    int place = 1;
    while (place < n && !(isLeft(place - 1) && isRight(place))) ++place;
    if (place >= n) place = n > 1 && isLeft(n - 1) ? n : 0;
    if ((place > 0 && hasOwnDot(t.letter(word_, place - 1))) || (place < n && hasOwnDot(t.letter(word_, place)))) {
      return true;
    }
    const int row = newDot(mark);
    if (row < 0) return false;
    std::copy_backward(entry.rows + place, entry.rows + n, entry.rows + n + 1);
    entry.rows[place] = static_cast<int16_t>(row);
    ++entry.rowCount;
    return true;
  }

  HcrLatinText& t;
  int word_ = 0;  // where the search for the next mark begins
};

bool IsDot(const HcrLatinText& t, int w) { return t.isLone(w, '.') || t.isLone(w, ','); }

void ReadLoneDots(const HcrLatinText& t) {
  HwrHmmCharRow& letter = t.letter(0, 0);
  if (t.length(0) != 1 || !Contains(u"',._", letter.code)) return;
  HcrWordStrokes dots = t.strokes(0);
  if (dots.count == 2 && dots[0].maxY < dots[1].minY) letter.code = ':';
  if (dots.count != 3) return;
  std::stable_sort(dots.at, dots.at + 3, [](auto* a, auto* b) { return a->minX < b->minX; });
  if (dots[0].maxX < dots[1].minX && dots[1].maxX < dots[2].minX) letter.code = u'…';
}

bool AreColon(const HcrLatinText& t, const HwrHmmCharRow& first, const HwrHmmCharRow& second) {
  // With a band of 29, each dot must be under 20 in size and the gap across under 20 too. Dots
  // that overlap across have a negative gap and pass.
  const int mid = t.metrics().mid(), height = t.metrics().band() + 1;
  const bool firstIsUpper = first.minY < second.minY;
  const HwrHmmCharRow &upper = firstIsUpper ? first : second, &lower = firstIsUpper ? second : first;
  const auto isSmall = [height](const HwrHmmCharRow& dot) {
    return 3 * std::max(HeightOf(dot), WidthOf(dot)) < 2 * height;
  };
  const int gap = upper.minX < lower.minX ? lower.minX - upper.maxX : upper.minX - lower.maxX;
  return upper.maxY < lower.minY && upper.maxY < mid && mid < lower.minY && isSmall(upper) && isSmall(lower) &&
         3 * gap < 2 * height;
}

void JoinToColon(HcrLatinText* t, int word) {
  HwrHmmCharRow &colon = t->letter(word, 0), &other = t->letter(word + 1, 0);
  colon.code = ':';
  // A dot without ink has its stroke number in `runCount`, which adding a run would destroy.
  if (colon.run[0] != kNoInk && other.run[0] != kNoInk) {
    colon.run[1] = other.run[0];
    colon.runLength[1] = other.runLength[0];
    colon.runCount = 2;
  }
  RemoveLetter(t, word + 1, 0);
}

}  // namespace

void PutBackDots(HcrLatinText* text) {
  PutBackDotLines(text);
  MarkPlaces places(text);
  for (int i = 0; i < text->line.setAsideBefore; ++i) {
    if (!places.putBack(text->line.setAside[i])) break;
  }
}

void JoinDots(HcrLatinText* text) {
  if (text->wordCount() == 1) ReadLoneDots(*text);
  if (text->wordCount() < 3) return;
  for (int w = 0, run = 0; w < text->wordCount(); ++w) {
    run = IsDot(*text, w) ? run + 1 : 0;
    // Two dots become a colon only before a word of several letters. A third dot has length 1 and
    // so prevents it.
    if (run != 2 || w + 1 >= text->wordCount() || text->length(w + 1) == 1) continue;
    if (!AreColon(*text, text->letter(w - 1, 0), text->letter(w, 0))) continue;
    JoinToColon(text, w - 1);
    // The word behind the colon has moved to w, so the loop must come to w again.
    --w;
    run = 0;
  }
}
