// Capital or small: many letters have one shape in both cases, and only their height tells.
//
// Other letters give the measure: tall ones such as t and b, and a, e and n, which keep to the small letters' height.
#include <cstdlib>

#include "handwriting/post/latin/letter_rules.h"
#include "handwriting/post/latin/letter_sets.h"

namespace {

// Settles the case of letters by moving their codes 0x20 up or down; boxes and ink stay as they
// are. Y grows downwards, so a smaller top is a higher one. CaseRules first treats a text of one
// letter and the letters that open a sentence, which need no measure of the line. Then measureLine
// stores the mean heights that the passes by height, by tail letters and by neighbours share; if
// it fails, the rest is skipped. Each pass sees the codes that earlier ones have changed, so their
// order matters.
constexpr HcrCodeSet kSameInBoth = u"COSUVXZcosuvxzÍÓÚÜíóúü";
constexpr HcrCodeSet kTall = u"ABDEFGHIJKLMNQRTYbdfhkltÀÄÈÉËбй";
constexpr HcrCodeSet kFlatTop = u"aegnqr";
constexpr HcrCodeSet kSmall = u"aen";
constexpr HcrCodeSet kLong = u"ABDEFGHJKLPQRTYbdfghjklpqtyÀÄÈÉË";
constexpr HcrCodeSet kSmallLookAlikes = u"cosuvwx";
constexpr HcrCodeSet kCyrillicLookAlikes = u"гжзиклмнопстхчшъыьэюя";
// These have a capital of the same shape.
constexpr HcrCodeSet kRaised = u"cosuvwxгжилмнопстхчшъыьэю";

// Only these Latin capitals are lowered. Z, accented and Cyrillic ones pass through unchanged,
// even where a caller has found them low.
void hcrLatinToLowerLookalike(HwrHmmCharRow* letter) {
  if (Contains(u"COSUVWX", letter->code)) letter->code = static_cast<uint16_t>(letter->code + 0x20);
}
void hcrLatinToUpperLookalike(HwrHmmCharRow* letter) {
  if (Contains(kRaised, letter->code)) letter->code = static_cast<uint16_t>(letter->code - 0x20);
}

int Size(const HwrHmmCharRow& letter) { return std::abs(HeightOf(letter)); }

// What the second and the third letter of a word say of the first.
struct Followers {
  HcrMean tallTop, flatTop, smallHeight, longHeight;

  // One letter can serve several means: g gives a flat top and a long height, a gives a flat top
  // and a small height, while i gives only a tall top.
  void add(const HwrHmmCharRow& letter) {
    if (Contains(kTall, letter.code)) {
      tallTop.add(letter.minY);
    } else if (Contains(kFlatTop, letter.code)) {
      flatTop.add(letter.minY);
    }
    if (Contains(kSmall, letter.code)) smallHeight.add(HeightOf(letter));
    if (Contains(kLong, letter.code)) longHeight.add(HeightOf(letter));
  }
  // The two kinds are too near one another to tell anything.
  bool areLevel(double least) const { return tallTop && flatTop && flatTop.value() - tallTop.value() < least; }
};

class CaseRules {
 public:
  explicit CaseRules(HcrLatinText* text) : t(*text) {}

  void apply() {
    if (t.wordCount() == 0) return;
    readLoneLetter();
    for (int w = 0; w < t.wordCount(); ++w) {
      if (w == 0 || Contains(kClosingMarks, t.last(w - 1).code)) readFirstLetter(w);
    }
    if (!measureLine()) return;
    for (int w = 0; w < t.wordCount(); ++w) readWord(w);
    for (int w = 0; w < t.wordCount(); ++w) readByNeighbours(w);
    for (int w = 0; w < t.wordCount(); ++w) readFirstOfLookAlikes(w);
  }

 private:
  void readLoneLetter() {
    HwrHmmCharRow& letter = t.letter(0, 0);
    // The test of the width also keeps the division below from a zero. A letter 100 wide and 40
    // high has a ratio of 0.4 and becomes small; a higher one stays as it was read.
    if (t.wordCount() != 1 || t.length(0) != 1 || !Contains(kSameInBoth, letter.code) || WidthOf(letter) <= 0) return;
    if (static_cast<float>(HeightOf(letter)) / static_cast<float>(WidthOf(letter)) <= 0.45f) {
      hcrLatinToLowerLookalike(&letter);
    }
  }

  void readFirstLetter(int w) {
    HwrHmmCharRow& first = t.letter(w, 0);
    if (!t.hasInk(first)) return;
    // An English text that ends with a closing mark is taken as a sentence, so its first letter is
    // raised whatever its height.
    if (w == 0 && IsEnglish(t.language()) && Contains(kClosingMarks, t.last(t.wordCount() - 1).code)) {
      hcrLatinToUpperLookalike(&first);
      return;
    }
    Followers next;
    for (int i = 1; i < std::min(t.length(w), 3); ++i) {
      if (t.hasInk(t.letter(w, i))) next.add(t.letter(w, i));
    }
    // Some of these means may be empty; each branch below tests a mean before it uses its value.
    const int top = first.minY, flat = next.flatTop.value(), tall = next.tallTop.value();
    const int smallHeight = next.smallHeight.value(), longHeight = next.longHeight.value();
    // Raises a letter above the first limit and lowers one below the second.
    const auto settle = [&](double upper, double lower, bool mayRaise) {
      if (top < upper && mayRaise) {
        hcrLatinToUpperLookalike(&first);
      } else if (top > lower) {
        hcrLatinToLowerLookalike(&first);
      } else {
        return false;
      }
      return true;
    };
    if (next.flatTop) {
      if (next.smallHeight) {
        if (next.areLevel(0.5 * smallHeight)) return;
        // With flat tops at 100 and a small height of 40, a top above 76 raises the letter and one
        // below 84 lowers it. Between them the long height gets its say. A tall letter among the
        // followers forbids raising here.
        if (settle(flat - 0.6 * smallHeight, flat - 0.4 * smallHeight, !next.tallTop)) return;
      }
      if (next.longHeight && !next.areLevel(0.2 * longHeight)) {
        settle(flat - 0.3 * longHeight, flat - 0.15 * longHeight, !next.tallTop);
      }
    } else if (next.tallTop) {
      if (next.longHeight) {
        // Here the limits lie below the tall top: with that at 50 and a long height of 60, a top
        // above 56 raises and one below 80 lowers.
        settle(tall + 0.1 * longHeight, tall + 0.5 * longHeight, true);
      } else if (next.smallHeight) {
        settle(tall + 0.2 * smallHeight, tall + 0.6 * smallHeight, true);
      }
    }
  }

  // False: the letters are all of one height.
  bool measureLine() {
    uint16_t sum = 0;
    int count = 0;
    HcrMean longer, small;
    t.forEachLetter([&](int, int, const HwrHmmCharRow& letter) {
      sum = static_cast<uint16_t>(sum + Size(letter));
      ++count;
      // None of the letters that the look-alike functions change is in either set, so the earlier
      // passes don't shift these two means.
      if (Contains(kLong, letter.code)) {
        longer.add(Size(letter));
      } else if (Contains(kSmall, letter.code)) {
        small.add(Size(letter));
      }
    });
    if (count == 0) return false;
    anyHeight_ = sum / count;
    hasLong_ = longer.count > 0;
    hasSmall_ = small.count > 0;
    longHeight_ = longer.value();
    smallHeight_ = small.value();
    // Fails only if both kinds were found and the long ones aren't taller. With one kind or none
    // it passes, and the flags tell the later passes which means they may use.
    return !(hasLong_ && hasSmall_ && longHeight_ <= smallHeight_);
  }

  bool isUpper(const HwrHmmCharRow& letter) const { return hcrLatinIsUpper(t.language(), letter.code); }
  bool isLower(const HwrHmmCharRow& letter) const { return hcrLatinIsLower(t.language(), letter.code); }

  void readWord(int w) {
    int capitals = 0;
    // Counted before the loop below changes anything, so a letter raised there doesn't help to
    // raise those behind it.
    for (int i = 0; i < t.length(w); ++i) capitals += isUpper(t.letter(w, i));
    for (int i = 0; i < t.length(w); ++i) {
      if (!t.hasInk(t.letter(w, i))) continue;
      const bool decided = readByHeight(w, i, capitals);
      if ((decided || i == 0) && i + 1 < t.length(w)) readTailLetter(w, i);
    }
  }

  // Whether a small letter is as tall as a capital; not when the next one says that the word stands higher.
  bool isTall(const HwrHmmCharRow& letter, const HwrHmmCharRow* next) const {
    if (!hasSmall_) return true;
    // With a small height of 40 the letter must be over 90 high. A following a, e or n whose top
    // is less than 20 below the letter's top still speaks against it.
    if (Size(letter) <= 2.25 * smallHeight_) return false;
    return !(next && Contains(kSmall, next->code) && next->minY - smallHeight_ / 2 < letter.minY);
  }

  // Returns whether the height allowed a judgement, not whether the code changed; readWord goes on
  // to the tail rule after it.
  bool readByHeight(int w, int i, int capitals) {
    HwrHmmCharRow& letter = t.letter(w, i);
    const HwrHmmCharRow* previous = i > 0 ? &t.letter(w, i - 1) : nullptr;
    const HwrHmmCharRow* next = i + 1 < t.length(w) ? &t.letter(w, i + 1) : nullptr;
    const int height = Size(letter);
    if (!hasLong_) {
      if (i > 0 || !hasSmall_) return false;
      if (height < 1.7 * smallHeight_) {
        hcrLatinToLowerLookalike(&letter);
      } else if (isTall(letter, next)) {
        hcrLatinToUpperLookalike(&letter);
      }
      return true;
    }
    if (isLower(letter)) {
      if (height < 1.5 * longHeight_) return false;
      // Inside a word a small letter is raised only if at least half of the letters are capitals:
      // two of five are too few, three are enough. A small letter before it that reaches higher
      // also prevents it.
      if (previous && (2 * capitals < t.length(w) || (isLower(*previous) && previous->minY < letter.minY))) {
        return false;
      }
      if (isTall(letter, next)) hcrLatinToUpperLookalike(&letter);
      return true;
    }
    if (!isUpper(letter)) return false;
    // With a long height of 100 and a small one of 40, a capital is low when under 60. A
    // flat-topped letter before it that reaches higher makes it low at any height.
    const bool isLow = height < 0.6 * longHeight_ || (hasSmall_ && height <= 1.25 * smallHeight_) ||
                       (previous && Contains(kFlatTop, previous->code) && previous->minY < letter.minY);
    if (!isLow || (next && isCapitalBefore(letter, *next))) return false;
    hcrLatinToLowerLookalike(&letter);
    return true;
  }

  static bool isCapitalBefore(const HwrHmmCharRow& letter, const HwrHmmCharRow& next) {
    const int height = Size(letter), top = letter.minY;
    if (Contains(kSmallLookAlikes, next.code)) return top < next.minY - height / 2 && height > 2.5 * Size(next);
    // A capital 70 high stays one if its top is less than 10 below that of the tall letter behind
    // it and their heights differ by less than 10.
    return Contains(kTall, next.code) && top < next.minY + height / 7 && std::abs(height - Size(next)) < height / 7;
  }

  // p and z, whose capitals reach up.
  void readTailLetter(int w, int i) {
    HwrHmmCharRow& letter = t.letter(w, i);
    if (letter.code != 'z' && !(letter.code == 'p' && t.strokeCount(letter) < 3)) return;
    const HwrHmmCharRow& next = t.letter(w, i + 1);
    // With means of 40 and 100 the reach is 50: before a flat-topped letter, p or z must start
    // more than 50 above it to become a capital.
    const double reach = std::max<double>(smallHeight_, 0.5 * longHeight_);
    bool isCapital = false;
    if (Contains(kFlatTop, next.code)) {
      const bool isBehindHigher = i > 0 && isLower(t.letter(w, i - 1)) && t.letter(w, i - 1).minY < letter.minY;
      isCapital = !isBehindHigher && letter.minY < next.minY - reach;
    } else if (Contains(kTall, next.code)) {
      isCapital = letter.minY < next.minY + 0.1 * anyHeight_;
    }
    if (isCapital) letter.code = static_cast<uint16_t>(letter.code - 0x20);
  }

  static bool isCyrillicCapital(uint16_t code) { return code >= u'А' && code <= u'Я'; }
  static bool isLowLetter(const HwrHmmCharRow& letter) {
    const uint16_t code = letter.code;
    // Only the top counts, so g, p and q are low letters too, although they hang below the line.
    return ((code >= 'a' && code <= 'z') || (code >= u'а' && code <= u'я')) && !Contains(kTall, code);
  }

  // The first letter of a word by up to three letters behind it, or by the word beside it.
  void readByNeighbours(int w) {
    HwrHmmCharRow& letter = t.letter(w, 0);
    const bool isSmall = Contains(u"wкмс", letter.code);
    if (!t.hasInk(letter) || (!isSmall && !Contains(u"WКМС", letter.code))) return;
    const int n = t.length(w), top = letter.minY, band = t.metrics().band();
    // With a band of 50 and a height of 90 the step is 30 for a small letter, and 15 for a
    // capital.
    int step = std::max(2 * band / 5, HeightOf(letter) / 3);
    if (!isSmall) step /= 2;
    const auto isFarBelow = [&](const HwrHmmCharRow& other) { return other.minY - top > step; };
    const auto change = [&] { letter.code = static_cast<uint16_t>(isSmall ? letter.code - 0x20 : letter.code + 0x20); };
    const auto changeByHeight = [&] {
      if (isSmall ? HeightOf(letter) > 1.5 * band : HeightOf(letter) < 1.5 * band) change();
    };
    if (n >= 2 && isLowLetter(t.letter(w, 1))) {
      const HwrHmmCharRow& second = t.letter(w, 1);
      // The second letter can end the matter at once: a small letter stays if that one starts
      // about as high, a capital if it starts far below.
      if (isSmall ? second.minY - top <= step / 2 : isFarBelow(second)) return;
    }
    int count = 0, left = 3;
    const auto examine = [&](const HwrHmmCharRow& other) {
      --left;
      // Counts votes against the present case: low letters far below a small letter, or low
      // letters not far below a capital.
      count += isLowLetter(other) && isFarBelow(other) == isSmall;
    };
    for (int i = 1; i < n && left > 0; ++i) {
      if (!isSmall && isCyrillicCapital(t.letter(w, i).code)) {
        count = 0;
        break;
      }
      examine(t.letter(w, i));
      // In a text of just two letters this single vote is enough, without the test of the height.
      if (i == 1 && n == 2 && t.wordCount() == 1 && count == 1) return change();
    }
    if (count >= 2) return changeByHeight();
    if (left == 0) return;
    // Fewer than three letters were examined, so a word less than 128 away fills up the number,
    // the one before being preferred. For a capital the votes start again from zero there.
    if (w > 0 && letter.minX - t.last(w - 1).maxX < 128) {
      if (!isSmall) count = 0;
      for (int i = t.length(w - 1) - 1; i >= 0 && left > 0; --i) examine(t.letter(w - 1, i));
    } else if (w + 1 < t.wordCount() && t.letter(w + 1, 0).minX - t.last(w).maxX <= 127) {
      for (int i = 0; i < t.length(w + 1) && left > 0; ++i) examine(t.letter(w + 1, i));
    }
    if (count >= 2) changeByHeight();
  }

  void readFirstOfLookAlikes(int w) {
    if (t.length(w) <= 2) return;
    HwrHmmCharRow& first = t.letter(w, 0);
    const HwrHmmCharRow &second = t.letter(w, 1), &third = t.letter(w, 2);
    const auto isLookAlike = [](uint16_t code) {
      return Contains(kSmallLookAlikes, code) || Contains(kCyrillicLookAlikes, code);
    };
    if (!isLookAlike(first.code) || !(isLookAlike(second.code) || Contains(kSmall, second.code)) ||
        !(isLookAlike(third.code) || Contains(kSmall, third.code))) {
      return;
    }
    const int h0 = HeightOf(first), h1 = HeightOf(second), h2 = HeightOf(third);
    const bool areLevel = std::abs(h1 - h2) <= h1 / 6 && std::abs(second.maxY - third.maxY) <= h1 / 5 &&
                          std::abs(second.minY - third.minY) <= h2 / 5;
    // With both followers 60 high, the first letter must be over 100 high and start at least 54
    // above each of them.
    if (areLevel && h0 > 5 * h1 / 3 && h0 > 5 * h2 / 3 && second.minY - first.minY >= 0.9 * h1 &&
        third.minY - first.minY >= 0.9 * h2) {
      hcrLatinToUpperLookalike(&first);
    }
  }

  HcrLatinText& t;
  int anyHeight_ = 0, longHeight_ = 0, smallHeight_ = 0;
  bool hasLong_ = false, hasSmall_ = false;
};

}  // namespace

void hcrLatinCaseRule(HcrLatinText* text) { CaseRules(text).apply(); }
