// Most characters of two strokes that no letter has are a letter with a dot or an accent, or two letters. Where one
// stroke lies above the other, the rules speak of the upper and the lower one; which was written first doesn't matter.
#include "handwriting/post/structural/several_stroke_letters.h"

#include <algorithm>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

// An acute accent runs between the lower left and the upper right corner of its box.
bool IsAcuteLike(const Stroke& s) {
  const StrokeEnd &upper = s.upperEnd(), &lower = s.lowerEnd();
  // Capped, so that the fifth allowed below is at most 5: a stroke 60 wide must still come within
  // 5 of the corner, not 12.
  const int w = std::min(s.width, 25), h = std::min(s.height, 25);
  return s.isSlash() && (5 * lower.fromBottom <= h || 5 * lower.fromLeft <= w) &&
         (5 * upper.fromRight <= w || 5 * upper.fromTop <= h);
}
bool IsTightAccent(const Stroke& s) {
  const StrokeEnd &upper = s.upperEnd(), &lower = s.lowerEnd();
  // Stricter than IsAcuteLike: both ends must be near their corners in both directions, and the
  // limit doesn't shrink or grow with the stroke.
  return s.isSlash() && std::max({upper.fromRight, upper.fromTop, lower.fromLeft, lower.fromBottom}) <= 5;
}

// Judges one candidate of a character with two or more strokes, without touching the list.
// isStacked() hands the rules the upper and the lower stroke; rules that use `first` and `second`
// directly depend on the order of writing, or treat both orders themselves.
class SeveralStrokes : private CharMeasures {
 public:
  SeveralStrokes(const CharMeasures& c, int place, int topMarks)
      : CharMeasures(c), place_(place), code_(codes[place]), topMarks_(topMarks), choice_(seg.candCount > 1) {}

  bool isMisdrawn() const {
    // Marks of one stroke can't have several, so they go even when nothing else is left.
    if (is(u",-.'_")) return true;
    // Some rules hold for an only candidate as well; the others need a choice, so that the list
    // isn't emptied on weak grounds.
    if (strokes == 2) return isMisdrawnAnyway() || (choice_ && (isStackedWrongly() || isMisdrawnAmongOthers()));
    if (strokes == 3 && code_ == 'i' && choice_ && topMarks_ != 0 && isWideI()) return true;
    if (strokes == 4 && is(u"ií")) return hasNoStem();
    // Reached with three strokes or more. A "T" is rejected even as the only candidate, an "l"
    // only when there is a choice, and a "1" only with exactly three strokes.
    return code_ == 'T' || (choice_ && (code_ == 'l' || (code_ == '1' && strokes == 3)));
  }

 private:
  bool is(std::u16string_view set) const { return IsIn(set, code_); }
  bool comesBack(const Stroke& s) const { return NearCrossPoint(unit, s.index) != 0; }

  bool isMisdrawnAnyway() const {
    const Stroke &a = first, &b = second;
    switch (code_) {
      case '1':
        // Under a "1" the lower stroke may only be a bar, at least twice as wide as high.
        return isStacked([](const Stroke&, const Stroke& lower) { return 2 * lower.height > lower.width; });
      case 'n':
        // Two strokes of some height that end at nearly the same x meet at the foot, where an "n"
        // stands open.
        return height < 4 * std::min(a.height, b.height) && 4 * std::abs(a.end.x - b.end.x) < width;
    }
    return false;
  }

  // Letters of which no part looks like that when it lies above or below the rest.
  bool isStackedWrongly() const {
    // A short stroke over a thin stem, more than five times as high as wide, looks like an "i".
    if (is(u"VlPpfoO") && isStacked([](const Stroke& upper, const Stroke& lower) {
          return lower.height > 2 * upper.height && lower.height > 5 * lower.width;
        })) {
      return true;
    }
    // The lower stroke is more than twice as large both ways, so the upper one is a mark above a
    // complete letter and not a part of it.
    if (is(u"cdCLZzoOsGSeUaEl") && isStacked([](const Stroke& upper, const Stroke& lower) {
          return lower.height > 2 * upper.height && lower.width > 2 * upper.width && lower.height > 2 * upper.width;
        })) {
      return true;
    }
    return is(u"vlfrtoeuLdcTazNsF") && isStacked([](const Stroke& upper, const Stroke& lower) {
             const int w = upper.width, h = upper.height;
             // All four conditions must hold, and a long flat bar fails them, which keeps letters
             // with a bar on top. A bar 40 wide and 5 high over a stroke 30 wide fails the third:
             // it is neither at most half as wide as the lower one nor at most 15 wide.
             return w <= 3 * lower.width && (w <= std::max(2 * h, 20) || !upper.runsUp()) &&
                    (2 * w <= lower.width || w <= std::max(3 * h, 9)) &&
                    (w < 2 * h || h <= lower.top - upper.bottom || 5 * lower.width <= 4 * w ||
                     5 * w <= 4 * lower.width);
           });
  }

  bool isMisdrawnAmongOthers() const {
    const Stroke &a = first, &b = second;
    switch (code_) {
      case 'I':
        return isStacked([](const Stroke& upper, const Stroke& lower) {
          // The gap is larger than the upper stroke, which isn't flat either: a dot, not a serif.
          return lower.top - upper.bottom > upper.height && 3 * upper.height > upper.width;
        });
      case 'J':
        return isStacked([](const Stroke& upper, const Stroke& lower) { return !isBarOfJ(upper, lower); });
      case 'U':
      case 'u':
        // The first stroke starts in the right half, or its ends come so near each other that the
        // letter closes.
        return a.start.fromLeft > width / 2 || (5 * a.spanY() < a.height && 4 * a.spanX() < 3 * a.width);
      case 'Z':
      case 'z':
        return a.top != b.top && (a.top < b.top ? isFlatOver(a, b) : isFlatOver(b, a));
      case 'a':
        // The second stroke begins level with the first but reaches more than a quarter of the
        // height below it, which gives a tail that an "a" doesn't have.
        return 3 * a.height < 2 * b.height && b.end.fromRight > 0 && height < 4 * (b.bottom - a.bottom) &&
               4 * std::abs(b.top - a.top) < height;
      case 'e':
        return isNoE();
      case 'g':
        return isTwoLetters();
      case 'h':
        // The bow is higher than the stem, or the pen came to the top late although an "h" begins
        // there.
        return b.height > a.height || 10 * std::max(highestPoint(), 0) > std::max(3 * character.inkLength, 100);
      case 'i':
        return isNoI() || crossesWithoutDot();
      case u'í':
        return crossesWithoutDot() || isStacked([](const Stroke& upper, const Stroke&) { return !IsAcuteLike(upper); });
      case 'j':
        return isNoJ();
      case 'l':
        // Two strokes are one too many for an "l" as soon as there is another candidate.
        return true;
      case 'n':
        // A tall stem with a lower second stroke is an "h". For a stem 50 high, the second must be
        // under 40 high and begin more than 20 below the stem's top.
        return 5 * b.height < 4 * a.height && 3 * extent < 5 * a.height &&
               5 * std::max(highestPoint(), 0) < std::max(character.inkLength, 50) &&
               2 * a.height < 5 * (b.top - a.top);
      case 'r':
        return (a.bottom > b.bottom && isStemWithBar(a, b)) || (b.bottom > a.bottom && isStemWithBar(b, a));
      case 't':
        return isNoT();
    }
    return false;
  }

  static bool isBarOfJ(const Stroke& upper, const Stroke& lower) {
    if (upper.runsRight() && upper.height < upper.width && upper.runsUp()) return true;
    // A bar close to the stem may be half as high as wide; one further off than its own height
    // must be four times as wide as high.
    return (lower.top - upper.bottom <= upper.height || 4 * upper.height <= upper.width) &&
           2 * upper.height <= upper.width;
  }

  // The upper stroke is level and hardly reaches down to the lower one.
  static bool isFlatOver(const Stroke& upper, const Stroke& lower) {
    return 5 * upper.spanY() < 2 * upper.height &&
           (upper.isAbove(lower) || 10 * (upper.bottom - lower.top) < 3 * upper.height);
  }

  bool isNoE() const {
    const Stroke &a = first, &b = second;
    // The stroke that reaches lower is taken for the stem and the other for a bar. A bar that juts
    // out to the left by more than a quarter of its width belongs to a letter such as "t".
    if (b.bottom < a.bottom) {
      return a.top < b.top && 2 * b.height < a.height && b.height < b.width &&
             ((b.left < a.left && b.width < 4 * (a.left - b.left)) || (2 * a.width < b.width && a.top - b.bottom < 5));
    }
    return b.bottom > a.bottom && ((a.left < b.left && 2 * a.height < b.height && a.height < a.width && b.top < a.top &&
                                    a.width < 4 * (b.left - a.left)) ||
                                   (2 * b.width < a.width && b.top - a.bottom < 5));
  }

  // Side by side and of one height.
  bool isTwoLetters() const {
    const Stroke &a = first, &b = second;
    // The second must be more than half as high as the first and less than five quarters of it:
    // between 25 and 62 for 50. Both start in the upper half, and neither returns to itself.
    return 4 * b.height < 5 * a.height && a.height < 2 * b.height && 2 * (a.start.y - top) < height &&
           2 * (b.start.y - top) < height && 5 * std::abs(a.bottom - b.bottom) < 2 * std::max(a.height, b.height) &&
           b.end.fromRight < 3 && !comesBack(a) && !comesBack(b);
  }

  bool isNoI() const {
    if (isStacked([&](const Stroke& dot, const Stroke& stem) {
          // Two shapes are caught: a stem that turns left and up again at its end, without coming
          // back to itself, and a long thin stroke over one less than half as high, as in "!".
          return (4 * stem.end.fromLeft < stem.width && 5 * stem.end.fromBottom > std::max(25, stem.height) &&
                  4 * stem.width > stem.height && !comesBack(stem)) ||
                 (2 * stem.height < dot.height && dot.height > 5 * dot.width);
        })) {
      return true;
    }
    // The accented letter has to stand further down the list, so that it can move up when this one
    // is rejected.
    return FindInCand(u'í', seg) > place_ && isStacked([](const Stroke& accent, const Stroke&) {
             return accent.size() > 5 && 3 * accent.width > 2 * accent.height && IsTightAccent(accent);
           });
  }

  // The strokes overlap in height, begin at the same place and the longer one ends further left.
  bool crossesWithoutDot() const {
    const Stroke &a = first, &b = second;
    return ((a.bottom < b.bottom && b.right < a.right) || (b.bottom < a.bottom && a.right < b.right)) &&
           5 * std::abs(a.left - b.left) < width && b.top < a.bottom && a.top < b.bottom;
  }

  // A "j" ends to the left.
  bool isNoJ() const {
    return isStacked([&](const Stroke& dot, const Stroke& stem) {
      // The stem ends at its right edge without a loop, or what lies above is a bar: more than
      // three times as wide as high, and longer than half the stem's height.
      return (stem.dy() != 0 && stem.lowerEnd().fromRight < 3 && !comesBack(stem)) ||
             (std::max(stem.height, 6 * dot.height) < 2 * dot.width && 4 * dot.left + dot.width < 4 * stem.right);
    });
  }

  // A bar that begins left of the stem, in its lower half, belongs to another letter.
  bool isStemWithBar(const Stroke& stem, const Stroke& bar) const {
    return 3 * bar.width > 4 * bar.height && 2 * (bar.top - top) > stem.height &&
           5 * (stem.left - bar.left) > bar.width &&
           5 * std::min(stem.start.fromBottom, stem.end.fromBottom) > stem.height;
  }

  bool isNoT() const {
    // What crosses a "t" is flat; an upper stroke more than half as high as wide is no bar.
    if (isStacked([](const Stroke& upper, const Stroke&) { return 2 * upper.height > upper.width; })) return true;
    // With "f" missing or already passed, there is nothing better to give way to.
    if (FindInCand('f', seg) < place_) return false;
    const Stroke &a = first, &b = second;
    // The start must lie a little below the top, which shows that the stroke first rose into a
    // bow: more than 3 for a first stroke 50 high.
    return (b.bottom < a.bottom && isStemOfF(a) && 50 * a.start.fromTop > 3 * a.height) ||
           (a.bottom < b.bottom && isStemOfF(b) && 20 * b.start.fromTop > b.height);
  }
  // Tall, drawn downwards, with a bow at its head.
  bool isStemOfF(const Stroke& s) const {
    return 5 * s.height > 4 * extent && 15 * s.width > s.height && 2 * s.start.fromBottom > s.height &&
           s.end.fromRight > 2 && s.runsDown() && (s.end.fromLeft < 2 || 5 * s.start.fromTop > s.height);
  }

  // The two dots above a stem lie too far apart.
  bool isWideI() const {
    auto isStem = [](const Stroke& stem, const Stroke& a, const Stroke& b) {
      // The highest of the three is the stem, and the left edges of the other two are compared.
      // Each stroke is tried in that part, as the order of writing is open.
      return stem.height > std::max(a.height, b.height) && std::abs(a.left - b.left) > 11;
    };
    return isStem(first, second, third) || isStem(second, first, third) || isStem(third, first, second);
  }

  // Without its dot, an "i" of four strokes has a stem and bars.
  bool hasNoStem() const {
    bool hasDot = false;
    int bars = 0;
    for (int i = 0; i < strokes; ++i) {
      const Stroke s(character, i);
      // One stroke that touches the top is set aside as the dot; a second one at the same height
      // is counted with the rest.
      if (!hasDot && s.top == top) {
        hasDot = true;
      } else {
        bars += (2 * s.height <= s.width) + (2 * s.width <= s.height);
      }
    }
    // Long strokes count whether they stand or lie. With fewer than two among the remaining three,
    // the "i" is rejected.
    return bars < 2;
  }

  int place_;
  uint16_t code_;
  int topMarks_;
  bool choice_;
};

}  // namespace

bool IsMisdrawnInSeveralStrokes(const CharMeasures& c, int place, int topMarks) {
  return SeveralStrokes(c, place, topMarks).isMisdrawn();
}
