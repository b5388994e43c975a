// Where one word ends and the next begins, from the gaps between letters.
#include <cstdlib>

#include "handwriting/post/latin/letter_rules.h"
#include "handwriting/post/latin/letter_sets.h"
#include "handwriting/post/latin/words.h"

namespace {

constexpr int kSeam = 128;  // the gap between lines that were put side by side
constexpr int kOneWord = 1024;
constexpr int kUndecided = -1;
constexpr int kGaps = 1024;
// Smoothing covers gaps from 0 to 239; wider ones keep their plain counts.
constexpr int kSmoothed = 240;

int GapBefore(const HwrHmmCharRow& letter, const HwrHmmCharRow& previous) { return letter.minX - previous.maxX; }

// How often each gap occurs, and the mean height of the letters.
struct Gaps {
  uint16_t count[kGaps] = {};
  int least = kGaps, most = -1;
  int meanHeight = 0;

  explicit Gaps(const HcrLatinText& text) {
    uint16_t heights = 0;
    int letters = 0;
    const HwrHmmCharRow* previous = nullptr;
    text.forEachLetter([&](int, int, const HwrHmmCharRow& letter) {
      heights = static_cast<uint16_t>(heights + HeightOf(letter));
      ++letters;
      // Letters that overlap count as a gap of 0. The previous letter isn't reset at a new word,
      // so gaps between words are counted along with those inside them.
      if (previous) add(std::max(0, GapBefore(letter, *previous)));
      previous = &letter;
    });
    if (letters > 0) meanHeight = heights / letters;
  }

  // Spreads each gap over its neighbours, the less the farther away.
  void smooth(int reach) {
    // The sums read from a copy, or cells that are already smoothed would spill into the next
    // ones.
    uint16_t old[kSmoothed];
    std::copy_n(count, kSmoothed, old);
    for (int i = 0; i < kSmoothed; ++i) {
      // With a reach of 3 the weights are 3 for the gap itself, 2 one cell away and 1 two cells
      // away: a single gap of 10 becomes 1, 2, 3, 2, 1 over the cells 8 to 12.
      int sum = reach * old[i];
      for (int d = 1; d < reach; ++d) {
        if (i >= d) sum += (reach - d) * old[i - d];
        if (i + d < kSmoothed) sum += (reach - d) * old[i + d];
      }
      count[i] = static_cast<uint16_t>(sum);
    }
  }

 private:
  void add(int gap) {
    if (gap >= kGaps) return;
    ++count[gap];
    least = std::min(least, gap);
    most = std::max(most, gap);
  }
};

// One of the two kinds of gaps. Its sums go on growing from pass to pass, which calms the centre.
struct GapCluster {
  int centre;
  int64_t positions = 0, distances = 0, weight = 0;

  void add(int gap, int count) {
    positions += int64_t{gap} * count;
    // The distance is taken from the centre as it stands now, so the spread also holds distances
    // from centres of earlier passes.
    distances += int64_t{std::abs(gap - centre)} * count;
    weight += count;
  }
  void settle() {
    if (weight > 0) centre = static_cast<int>(positions / weight);
  }
  int64_t spread() const { return weight > 0 ? distances / weight : 0; }
};

// Parts the gaps between letters from those between words.
int hcrLatinWordGapThreshold(const HcrLatinText& text, bool fewLetters) {
  Gaps gaps(text);
  // No gap was counted, as with a single letter.
  if (gaps.most < 0) return kUndecided;
  const double height = gaps.meanHeight;
  // A mean height of 40 gives 5.5, so a reach of 5. Below a height of 5 the reach is 1 and the
  // counts stay as they are.
  const int reach = static_cast<int>(0.1 * height + 1.5);
  if (reach > 1) gaps.smooth(reach);

  // The centres start at the outer gaps and walk outwards to the first empty cell or the edge of
  // the table. The place of the large one then bounds the loop below, so the cells that smoothing
  // filled there are covered too.
  GapCluster small{gaps.least}, large{gaps.most};
  while (large.centre < kGaps && gaps.count[large.centre]) ++large.centre;
  while (small.centre > 0 && gaps.count[small.centre]) --small.centre;
  const int end = large.centre;
  enum Kind : uint8_t { kNone, kSmall, kLarge };
  Kind kinds[kGaps];
  std::fill_n(kinds, kGaps, kSmall);
  // A gap of 0 starts without a kind, so giving it one counts as a change in the first pass.
  kinds[0] = kNone;
  constexpr int kMostPasses = 1000;
  bool changed = true;
  for (int pass = 0; changed && pass < kMostPasses; ++pass) {
    changed = false;
    for (int gap = 0; gap < end; ++gap) {
      if (gaps.count[gap] == 0) continue;
      // A gap just as far from both centres goes to the large kind.
      const Kind kind = std::abs(gap - small.centre) < std::abs(gap - large.centre) ? kSmall : kLarge;
      changed |= kinds[gap] != kind;
      kinds[gap] = kind;
      (kind == kSmall ? small : large).add(gap, gaps.count[gap]);
    }
    small.settle();
    large.settle();
  }
  // When the gaps of either kind lie on average more than half a letter height from their centre,
  // the two kinds don't part clearly enough to decide.
  if (static_cast<double>(std::max(small.spread(), large.spread())) > 0.5 * height) return kUndecided;
  const int s = small.centre, g = large.centre;
  // With centres 10 and 16 the large gaps are less than 1.8 times the small ones, so the text is
  // one word. It is one as well if the large gaps are small against the letters: below 20 for a
  // height of 50, or below 25 when there are few letters.
  const bool one = fewLetters ? g < 2 * s || 0.5 * height > g : g < 1.8 * s || g < 0.4 * height;
  // The border lies two thirds of the way to the large centre: 6 and 30 give 6 + 2 * 24 / 3 = 22.
  return one ? kOneWord : s + 2 * (g - s) / 3;
}

// Whether the only word is two marks of one sign: one on top of the other, or one much smaller.
bool IsOneSign(const HcrLatinText& text) {
  if (text.length(0) != 2) return false;
  const HwrHmmCharRow &first = text.letter(0, 0), &second = text.letter(0, 1);
  // If ink is lacking, the boxes say nothing: it is one sign when just one of the two has ink.
  if (!text.hasInk(first) || !text.hasInk(second)) return text.hasInk(first) != text.hasInk(second);
  const bool secondIsUpper = CentreY(second) < CentreY(first);
  const HwrHmmCharRow &upper = secondIsUpper ? second : first, &lower = secondIsUpper ? first : second;
  // The upper mark stands over the lower one. They are one sign if the upper ends no deeper than a
  // tenth of the lower one's height below its top.
  if (CentreX(upper) > lower.minX && CentreX(upper) < lower.maxX) {
    return upper.maxY <= lower.minY + 0.1 * HeightOf(lower);
  }
  const int a = HeightOf(upper), b = HeightOf(lower);
  // Side by side, the heights decide: 50 and 4 differ by 46, more than 45, and make one sign; 50
  // and 6 don't.
  return std::abs(a - b) > 0.9 * std::max(a, b);
}

bool hcrLatinWordHasStrokeGap(const HcrLatinText& text, int word) {
  const HcrWordStrokes strokes = text.strokes(word);
  for (int i = 0; i + 1 < strokes.count; ++i) {
    // Compares neighbours in stroke order, so a stroke that goes back to the left gives a negative
    // gap and doesn't count.
    if (strokes[i + 1].minX - strokes[i].maxX > 0.3 * text.metrics().base) return true;
  }
  return false;
}

bool Overlap(const HcrLatinBox& a, const HcrLatinBox& b) { return a.maxY > b.minY && a.minY < b.maxY; }

bool AreClose(const HcrLatinText& text, int word, const HcrLatinBox& previous, const HcrLatinBox& box) {
  const uint16_t before = text.last(word - 1).code;
  if (Contains(kClosingMarks, before)) return false;
  const HwrHmmCharRow& first = text.letter(word, 0);
  // The mean width of a letter over both words, with the gap between them included.
  const int width = (box.maxX - previous.minX) / (text.length(word - 1) + text.length(word));
  const bool overlap = Overlap(box, previous);
  const bool hangs = first.code == 'y' || first.code == 'g' || first.code == 'f' || first.code == 'j';
  // The gap must be under a fifth of that width: at 40 a gap of 7 passes and one of 8 doesn't. The
  // four letters above skip this test and are left to the next one, which measures from where
  // their ink begins.
  bool close = overlap && !hangs && width > 5 * (box.minX - previous.maxX);
  if (!close) {
    const std::span<const HmmPoint> ink = text.ink(first);
    // Here the first ink point counts instead of the box, and a third of the width is allowed.
    // Behind an @ neither the gap nor the height matters.
    close = before == '@' || (overlap && !ink.empty() && width > 3 * (static_cast<int16_t>(ink[0].x) - previous.maxX));
  }
  return close && !hcrLatinWordHasStrokeGap(text, word) && !hcrLatinWordHasStrokeGap(text, word - 1);
}

void JoinApostrophes(HcrLatinText* text) {
  for (int k = 0; k < text->wordCount() - 1; ++k) {
    if (text->last(k).code != '\'') continue;
    // A lone apostrophe goes to the word before it. One that ends a longer word, or that is the
    // first word, draws the next word to it.
    int word = text->length(k) == 1 && k > 0 ? k : k + 1;
    if (hcrLatinMergeWords(text, &word)) k = word;
  }
}

}  // namespace

void hcrLatinPreGroupWords(HcrLatinText* text) {
  // Both are taken before the merges below, which change the number of words.
  const bool fewLetters = text->letterCount() < 10;
  const bool hadTwoWords = text->wordCount() == 2;
  for (int k = 1; k < text->wordCount(); ++k) {
    // A merge lowers k, so the loop goes on with the word that moved up into the freed place. A
    // refused merge leaves k alone and the next word follows.
    if (text->continuesInk(text->letter(k, 0))) hcrLatinMergeWords(text, &k);
  }
  if (text->wordCount() == 1 && !hadTwoWords && IsOneSign(*text)) text->sentence.posterior = 1;
  for (int k = 1; k < text->wordCount(); ++k) {
    // Lines put side by side are kept apart, so the gaps aren't judged at all.
    if (GapBefore(text->letter(k, 0), text->last(k - 1)) == kSeam) return;
  }
  // A real threshold and an undecided result both leave the words as they are; the value of the
  // threshold isn't used here.
  if (text->wordCount() < 2 || hcrLatinWordGapThreshold(*text, fewLetters) != kOneWord) return;
  for (int k = 1; k < text->wordCount(); ++k) hcrLatinMergeWords(text, &k);
}

void hcrLatinJoinCloseWords(HcrLatinText* text) {
  if (text->wordCount() < 2) return;
  HcrLatinBox previous = hcrLatinWordBox(*text, 0);
  for (int k = 1; k < text->wordCount(); ++k) {
    const HcrLatinBox box = hcrLatinWordBox(*text, k);
    if (AreClose(*text, k, previous, box) && hcrLatinMergeWords(text, &k)) {
      // After the merge k names the longer word, whose box is the union of both. The next word is
      // measured against that.
      WidenBox(&previous, box);
    } else {
      previous = box;
    }
  }
  JoinApostrophes(text);
}

bool MissesWordBreak(const HcrLatinText& text) {
  // One and a half times the band: 39 gives 3 * 40 / 2 = 60.
  const int limit = 3 * (text.metrics().band() + 1) / 2;
  for (int w = 0; w < text.wordCount(); ++w) {
    const HcrWordStrokes strokes = text.strokes(w);
    if (strokes.count < 2 || text.length(w) == 1) continue;
    int gaps[kTextStrokes], sum = 0, widest = 0;
    const int count = strokes.count - 1;
    // Gaps are measured from the rightmost edge so far. Strokes over 0 to 20, 5 to 10 and 24 to 30
    // give the gaps 0 and 4, not 14, so a short late stroke opens no false gap.
    for (int i = 0, right = strokes[0].maxX; i < count; ++i) {
      gaps[i] = std::max(0, strokes[i + 1].minX - right);
      right = std::max<int>(right, strokes[i + 1].maxX);
      sum += gaps[i];
      if (gaps[i] > gaps[widest]) widest = i;
    }
    // The widest gap must also be at least twice the mean. Gaps of 60 and 0 have the mean 30 and
    // pass, while a single gap is its own mean and fails, so two strokes aren't enough. The other
    // gaps may be a quarter as wide: 15 beside 60.
    const int gap = gaps[widest];
    const auto isNarrow = [gap](int other) { return 4 * other <= gap; };
    // The one right before the widest may be wider: it can belong to a mark.
    if (gap >= limit && 2 * (sum / count) <= gap && std::all_of(gaps, gaps + std::max(0, widest - 1), isNarrow) &&
        std::all_of(gaps + widest + 1, gaps + count, isNarrow)) {
      return true;
    }
  }
  return false;
}
