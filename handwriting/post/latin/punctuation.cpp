// Which mark a small stroke is: by its height in the line, its size, its neighbours and the way it was drawn.
#include <cstdlib>

#include "handwriting/post/latin/letter_rules.h"
#include "handwriting/post/latin/letter_sets.h"
#include "handwriting/post/latin/words.h"

namespace {

constexpr HcrCodeSet kDescenders = u"fgjpqyÿдзру";
constexpr int kNear = 128;  // of two words that one hand wrote side by side

bool HasDescender(const HwrHmmCharRow& letter) { return Contains(kDescenders, letter.code); }

// How far the pen went each way.
struct Travel {
  int right = 0, left = 0, down = 0, up = 0;

  explicit Travel(std::span<const HmmPoint> ink) {
    for (size_t i = 1; i < ink.size(); ++i) {
      if (IsPenUp(ink[i - 1]) || IsPenUp(ink[i])) continue;
      const int dx = ink[i].x - ink[i - 1].x, dy = ink[i].y - ink[i - 1].y;
      (dx > 0 ? right : left) += std::abs(dx);
      (dy > 0 ? down : up) += std::abs(dy);
    }
  }
};

class MarkRules {
 public:
  explicit MarkRules(HcrLatinText* text)
      : t(*text),
        xTop_(t.metrics().xTop),
        base_(t.metrics().base),
        mid_((xTop_ + base_) >> 1),
        height_(static_cast<uint16_t>(base_ - xTop_)) {}

  // The order matters: height tells comma from apostrophe, then size finds the points, and only
  // what is still a comma or a backquote is compared with its neighbours. The colons come later,
  // and one that is made a point there isn't parted any more.
  void apply() {
    t.forEachLetter([this](int, int, HwrHmmCharRow& mark) { readByHeight(mark); });
    readAddress();
    readLoneCommas();
    t.forEachLetter([this](int w, int i, HwrHmmCharRow& mark) { readBySize(w, i, mark); });
    readEnd();
    t.forEachLetter([this](int w, int i, HwrHmmCharRow& mark) {
      if (mark.code == '`' && i == t.length(w) - 1 && isLowBackquote(w, i)) {
        mark.code = ',';
      } else if (mark.code == ',' && (mark.maxX != 0 || mark.maxY != 0) && isHighComma(w, i)) {
        mark.code = '\'';
      }
    });
    for (int w = 1; w < t.wordCount(); ++w) {
      if (t.isLone(w, ':')) readOneStrokeColon(w);
    }
    for (int w = 0; w < t.wordCount(); ++w) {
      if (t.isLone(w, ':')) partSideDots(&w);
    }
    readQuotes();
  }

 private:
  bool isSmall(const HwrHmmCharRow& mark, int limit) const { return HeightOf(mark) < limit && WidthOf(mark) < limit; }

  // With the lines at 20 and 40, a comma from 18 to 26 becomes an apostrophe, and an apostrophe
  // from 34 to 44 a comma. One that is centred high but reaches down to the base line stays.
  void readByHeight(HwrHmmCharRow& mark) const {
    if (mark.code == ',' && CentreY(mark) < mid_ && mark.maxY < base_) {
      mark.code = '\'';
    } else if (mark.code == '\'' && CentreY(mark) > mid_ && mark.minY > xTop_) {
      mark.code = ',';
    }
  }

  void readAddress() {
    for (int w = 0; w + 1 < t.wordCount(); ++w) {
      if (IsEnglish(t.language()) && t.isLone(w, ',') && t.reads(w + 1, u"com")) t.letter(w, 0).code = '.';
    }
  }

  void readLoneCommas() {
    for (int w = 1; w < t.wordCount(); ++w) {
      HwrHmmCharRow& mark = t.letter(w, 0);
      if (!t.isLone(w, ',') || !t.hasInk(mark) || mark.minY <= xTop_) continue;
      const int height = HeightOf(mark) + 1;
      const bool endsText = w == t.wordCount() - 1 && t.wordCount() > 2;
      // With 20 between the lines, a comma less than 4 high becomes a point; at the end of a text
      // of three words or more, less than 10 is enough.
      if (height < 0.2 * height_ || (endsText && height < 0.5 * height_)) mark.code = '.';
    }
  }

  void readBySize(int w, int i, HwrHmmCharRow& mark) const {
    if (mark.code == '.') {
      const bool endsText = w == t.wordCount() - 1 && i == t.length(w) - 1;
      const Travel way(t.ink(mark));
      if (mark.maxY > base_ && !endsText && way.right == 0 && way.left > 0 && way.down > 0 && way.up == 0) {
        mark.code = ',';
      }
    } else if (mark.code == ',' && mark.minY > mid_) {
      const Travel way(t.ink(mark));
      // With 20 between the lines, a tap is smaller than 5 each way and has a first run of at most
      // three; a flat mark may measure up to 9.
      const bool isTap = mark.runLength[0] <= 3 && isSmall(mark, height_ / 4);
      const bool isFlat = way.down == 0 || (way.down < way.up && way.left < way.right);
      if (isTap || (isFlat && isSmall(mark, height_ / 2))) mark.code = '.';
    } else if (mark.code == '-' && t.letterCount() > 10 && t.strokeCount(mark) == 1) {
      readDash(mark);
    }
  }

  void readDash(HwrHmmCharRow& mark) const {
    const int lineBottom = t.metrics().maxY, limit = static_cast<int>(0.7 * height_);
    // The smallest marks are sorted out first: a tiny one is a point wherever it stands, while one
    // a little larger must lie below the middle.
    if (mark.runLength[0] <= 2 || (isSmall(mark, height_ / 4) && mark.minY > mid_) || isSmall(mark, 3)) {
      mark.code = '.';
    } else if (mark.maxY < xTop_ && WidthOf(mark) < limit) {
      const HcrLatinStrokeBox& stroke = t.strokes(mark)[0];
      if (stroke.startY < stroke.endY && WidthOf(mark) < HeightOf(mark)) mark.code = '\'';
    } else if (mark.minY > base_) {
      if (WidthOf(mark) < limit) {
        mark.code = '.';
      } else if (mark.minY > (lineBottom + base_) / 2) {
        mark.code = '_';
      }
    }
  }

  void readEnd() {
    if (t.wordCount() == 0) return;
    HwrHmmCharRow& mark = t.last(t.wordCount() - 1);
    // One small stroke at the very end is read as a full stop: with 20 between the lines, less
    // than 6 high and less than 10 wide.
    if (Contains(u"',-:", mark.code) && t.strokeCount(mark) == 1 && HeightOf(mark) < std::abs(base_ - xTop_) / 3 &&
        WidthOf(mark) < height_ / 2) {
      mark.code = '.';
    }
  }

  bool isLowBackquote(int w, int i) const {
    const HwrHmmCharRow& mark = t.letter(w, i);
    const auto isBelow = [&mark](const HwrHmmCharRow& letter) { return mark.minY > CentreY(letter); };
    if (i > 0 && isBelow(t.letter(w, i - 1))) return true;
    // A y from 20 to 60 has its centre at 40, so a mark that starts at 35 isn't below it. The a
    // before it, from 20 to 40, shows that the mark is low.
    if (i > 1 && HasDescender(t.letter(w, i - 1)) && isBelow(t.letter(w, i - 2))) return true;
    if (i > 0 || w == 0) return false;
    const HwrHmmCharRow& previous = t.last(w - 1);
    if (mark.minX - previous.maxX >= kNear) return false;
    const int n = t.length(w - 1);
    return isBelow(previous) || (HasDescender(previous) && n >= 2 && isBelow(t.letter(w - 1, n - 2)));
  }

  bool isHighComma(int w, int i) const {
    const HwrHmmCharRow& mark = t.letter(w, i);
    const auto isAbove = [&mark](const HwrHmmCharRow& letter) {
      return !HasDescender(letter) && mark.maxY < CentreY(letter);
    };
    const int n = t.length(w);
    if (n > 1 && i == 0) return isAbove(t.letter(w, 1));
    if (n > 1 && i == n - 1) return isAbove(t.letter(w, i - 1));
    if (n > 1) {
      const HwrHmmCharRow &before = t.letter(w, i - 1), &behind = t.letter(w, i + 1);
      if (isAbove(before) && isAbove(behind)) return true;
      // Between two codes that are no punctuation, it is enough to start no lower than the centre
      // of one neighbour: a comma from 25 to 35 beside an n from 20 to 40 becomes an apostrophe.
      return !Contains(kPunctuation, before.code) && !Contains(kPunctuation, behind.code) &&
             (mark.minY <= CentreY(before) || mark.minY <= CentreY(behind));
    }
    if (w > 0) return mark.minX - t.last(w - 1).maxX < kNear && isAbove(t.last(w - 1));
    return t.wordCount() > 1 && t.letter(1, 0).minX - mark.maxX < kNear && isAbove(t.letter(1, 0));
  }

  // The upper dot of a real colon is another stroke, which may have gone to the letter before.
  void readOneStrokeColon(int w) {
    HwrHmmCharRow &mark = t.letter(w, 0), &previous = t.last(w - 1);
    const int lifts = hcrLatinSlotStrokeCount(t, mark), strokes = t.strokeCount(mark);
    if (lifts == 1 && strokes == 1) {
      if (!previousHasDot(w)) mark.code = '.';
    } else if (lifts == 2 && strokes == 2 && t.continuesInk(mark)) {
      // The first stroke goes back to the last run of the letter before. At most eight runs of a
      // letter are read, so the index is held between 0 and 7.
      MoveFirstStroke(t, &mark, &previous, std::clamp<int>(previous.runCount, 1, 8) - 1);
      mark.code = '.';
    }
  }

  bool previousHasDot(int w) const {
    const HwrHmmCharRow& previous = t.last(w - 1);
    int lifts = 0;
    for (int i = 0; i < t.length(w - 1); ++i) lifts += hcrLatinSlotStrokeCount(t, t.letter(w - 1, i));
    if (lifts < 2 || t.strokeCount(previous) < 2 || !t.followsPenUp(t.letter(w, 0))) return false;
    return IsPenUp(t.point(t.strokes(previous).back().startIndex - 1));
  }

  // Two dots side by side are no colon.
  void partSideDots(int* w) {
    HwrHmmCharRow& mark = t.letter(*w, 0);
    if (hcrLatinSlotStrokeCount(t, mark) < 2 || t.strokeCount(mark) < 2 || !t.followsPenUp(mark)) return;
    const HcrLatinStrokeBox &first = t.strokes(mark)[0], &second = t.strokes(mark)[1];
    if (!IsPenUp(t.point(first.startIndex + first.pointCount))) return;
    if (*w > 0) {
      const HwrHmmCharRow& previous = t.last(*w - 1);
      if (5 * mark.minY < previous.minY + previous.maxY && previous.code != '.' && previous.code != ',') return;
    }
    const int dx = second.startX - first.startX, dy = second.startY - first.startY, height = HeightOf(first);
    // Dots 4 high, the second starting 12 to the right and 2 lower, pass: 12 is more than 5 and at
    // least 8, and 2 is at most 8. The split comes last because it edits the text; if it fails,
    // the colon stays.
    if (dx > std::max(2 * dy, 5) && dx >= std::max(2 * height, 5) && dy <= std::max(2 * height, 3) &&
        hcrLatinSplitChar(&t, w, '.', SplitAt::kStart)) {
      mark.code = '.';
    }
  }

  void readQuotes() {
    HwrHmmCharRow* open = nullptr;
    t.forEachLetter([&](int, int, HwrHmmCharRow& mark) {
      // A low quote opens, and the next one closes it at whatever height. A high one with none
      // open stays as it is, and so does a low one that is never closed.
      if (mark.code == '"') {
        if (open) {
          open->code = u'«';
          mark.code = u'»';
          open = nullptr;
        } else if (mark.minY > mid_) {
          open = &mark;
        }
      } else if (mark.code == '\'' && isBracket(mark)) {
        mark.code = ')';
      }
    });
    if (t.wordCount() == 1 && t.isLone(0, '"') && t.layout.strokeCount == 1) t.letter(0, 0).code = ',';
  }

  bool isBracket(const HwrHmmCharRow& mark) const {
    if (mark.minY >= xTop_ || mark.maxY <= base_ || HeightOf(mark) <= 2 * WidthOf(mark) || t.strokeCount(mark) != 1) {
      return false;
    }
    int upper = 0, lower = 0;
    // Counts points and not lengths: 20 above the middle and 20 below make a bracket, 30 and 20
    // don't.
    for (HmmPoint point : t.ink(mark)) ++(static_cast<int16_t>(point.y) <= mid_ ? upper : lower);
    return upper < 1.1 * lower;
  }

  // Members are initialised in the order of their declaration. The middle and the height are
  // computed from the two lines, so the lines must stay in front of them.
  HcrLatinText& t;
  int xTop_, base_, mid_, height_;
};

}  // namespace

void hcrLatinPunctuationRule(HcrLatinText* text) { MarkRules(text).apply(); }
