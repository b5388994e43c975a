// Letters that stand for digits, told by the numbers around them.
#include "handwriting/ground/codes/letter_checks.h"
#include "handwriting/post/latin/letter_rules.h"
#include "handwriting/post/latin/letter_sets.h"

namespace {

constexpr HcrCodeSet kLookAlikes = u"IOSZosz|";
constexpr HcrCodeSet kSeparators = u",-./";

// True for a word without letters.
template <typename Test>
bool All(const HcrLatinText& t, int word, Test test) {
  for (int i = 0; i < t.length(word); ++i) {
    if (!test(t.letter(word, i).code)) return false;
  }
  return true;
}

bool IsNumber(const HcrLatinText& t, int word) { return All(t, word, IsDigit); }

// Made of digits, of what parts them, and of letters that may be digits.
bool hcrLatinWordIsNumeric(const HcrLatinText& t, int word) {
  return All(t, word,
             [](uint16_t code) { return IsDigit(code) || Contains(kSeparators, code) || Contains(kLookAlikes, code); });
}

const HwrHmmCharRow* FirstDigit(const HcrLatinText& t, int word) {
  for (int i = 0; i < t.length(word); ++i) {
    if (IsDigit(t.letter(word, i).code)) return &t.letter(word, i);
  }
  return nullptr;
}

// The foot of a small L that is no 1.
bool HasFoot(const HcrLatinText& t, const HwrHmmCharRow& letter) {
  // The foot is the ink in the lowest third. For a letter with its top at 0 and `height` 60,
  // points below 40 count and must span at least 10 columns, since 60 <= 6 * 10. Without a point
  // there, `left` stays above `right` and the answer is no.
  const int height = HeightOf(letter) + 1, from = letter.minY + 2 * height / 3;
  int left = 0x7FFF, right = -0x8000;
  for (HmmPoint point : t.ink(letter)) {
    const int x = static_cast<int16_t>(point.x), y = static_cast<int16_t>(point.y);
    if (IsPenUp(point) || y <= from) continue;
    left = std::min(left, x);
    right = std::max(right, x);
  }
  return left <= right && height <= 6 * (right - left + 1);
}

void ReadLoneLetter(const HcrLatinText& t, HwrHmmCharRow* letter) {
  const int strokes = t.strokeCount(*letter);
  const uint16_t code = letter->code;
  // A 5 is often written with a separate top bar, hence the second stroke. A 1 must be a single
  // stroke, and an l must also lack a foot.
  if ((code == 's' || code == 'S') && strokes > 1) letter->code = '5';
  if (strokes == 1 && (code == 'I' || (code == 'l' && !HasFoot(t, *letter)))) letter->code = '1';
}

// The digit that gives the height of a number which goes on in this word.
const HwrHmmCharRow* NumberBefore(const HcrLatinText& t, int word) {
  // `word` must be at least 1. One word of separators is stepped over: for "12", "-", "3O" the
  // height comes from the 1.
  if (const HwrHmmCharRow* digit = FirstDigit(t, word - 1)) return digit;
  const bool onlyParts = All(t, word - 1, [](uint16_t code) { return Contains(kSeparators, code); });
  return word >= 2 && onlyParts ? FirstDigit(t, word - 2) : nullptr;
}

void ReadNumber(const HcrLatinText& t, int word, int height) {
  for (int i = 0; i < t.length(word); ++i) {
    HwrHmmCharRow& letter = t.letter(word, i);
    // With a height of 40, a letter 19 high stays as it was read.
    if (HeightOf(letter) < height / 2) continue;
    const uint16_t code = letter.code;
    const int strokes = t.strokeCount(letter);
    if ((code == 's' || code == 'S') && strokes > 1) letter.code = '5';
    if (code == 'o' || code == 'O') letter.code = '0';
    if (code == 'I' && strokes == 1) letter.code = '1';
  }
}

void ReadPercentage(const HcrLatinText& t, int word) {
  constexpr HcrCodeSet kLetters = u"OSZosz|";
  constexpr std::u16string_view kDigits = u"0520521";
  for (int i = 0; i < t.length(word); ++i) {
    HwrHmmCharRow& letter = t.letter(word, i);
    // Neither height nor strokes count here, and Z, z and | change too: "SO" before a lone %
    // becomes "50".
    const int place = hcrLatinBinSearch(kLetters, letter.code);
    if (place >= 0) letter.code = kDigits[place];
  }
}

}  // namespace

void hcrLatinDigitContextRule(HcrLatinText* text) {
  const HcrLatinText& t = *text;
  const int count = t.wordCount();
  // The order of the passes matters. This one needs a neighbour made of digits alone and goes left
  // to right, so a letter it turns into a digit can vouch for the next. The second can then take
  // its height from such a digit.
  for (int w = 0; w < count; ++w) {
    if (t.length(w) != 1 || !((w > 0 && IsNumber(t, w - 1)) || (w + 1 < count && IsNumber(t, w + 1)))) continue;
    ReadLoneLetter(t, &t.letter(w, 0));
  }
  for (int w = 1; w < count; ++w) {
    // Words of look-alikes alone, such as "so", stay out, as they may be real words.
    const bool onlyLetters = All(t, w, [](uint16_t code) { return Contains(kLookAlikes, code); });
    if (onlyLetters || !hcrLatinWordIsNumeric(t, w)) continue;
    if (const HwrHmmCharRow* digit = NumberBefore(t, w)) ReadNumber(t, w, HeightOf(*digit));
  }
  for (int w = 0; w + 1 < count; ++w) {
    if (t.isLone(w + 1, '%') && hcrLatinWordIsNumeric(t, w)) ReadPercentage(t, w);
  }
}
