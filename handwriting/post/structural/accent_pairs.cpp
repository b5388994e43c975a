/*
 * Finds accents drawn as two strokes and swaps an accented letter for the one with the accent that
 * was drawn. hcrHatShapeRules measures the first two and the last two strokes as an AccentPair
 * each, asks them for four shapes in turn, and for each shape found lets hcrPromoteAccentByHat
 * search the table by letter and language. HasTwoDots uses the same measures but changes nothing.
 */
#include "handwriting/post/structural/accent_pairs.h"

#include <algorithm>
#include <initializer_list>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/stroke_shapes.h"

namespace {

// Breve and caron share one shape; the table tells them apart by letter and language, "ă" for 47
// and "ě" for 26.
enum class Accent { kCircumflex, kBreveOrCaron, kDiaeresis, kDoubleAcute };

// The letters of a run, with whatever accent, are one base letter.
struct AccentRow {
  Accent accent;
  char16_t from, to;
  char16_t accented;
  std::initializer_list<uint8_t> languages;
};

constexpr AccentRow kRows[] = {
    {Accent::kCircumflex, u'À', u'Å', u'Â', {47, 58}},
    {Accent::kCircumflex, u'à', u'å', u'â', {47, 58}},
    {Accent::kCircumflex, u'È', u'Ë', u'Ê', {18, 42, 58}},
    {Accent::kCircumflex, u'è', u'ë', u'ê', {18, 42, 58}},
    {Accent::kCircumflex, u'Ì', u'Ï', u'Î', {42, 47, 58}},
    {Accent::kCircumflex, u'ì', u'ï', u'î', {42, 47, 58}},
    {Accent::kCircumflex, u'Ò', u'Ö', u'Ô', {18, 49, 58}},
    {Accent::kCircumflex, u'ò', u'ö', u'ô', {18, 49, 58}},
    {Accent::kCircumflex, u'Ù', u'Ü', u'Û', {18, 58}},
    {Accent::kCircumflex, u'ù', u'ü', u'û', {18, 58}},
    {Accent::kBreveOrCaron, u'À', u'Å', u'Ă', {47}},
    {Accent::kBreveOrCaron, u'à', u'å', u'ă', {47}},
    {Accent::kBreveOrCaron, u'È', u'Ë', u'Ě', {26}},
    {Accent::kBreveOrCaron, u'è', u'ë', u'ě', {26}},
    {Accent::kDiaeresis, u'À', u'Å', u'Ä', {29, 31, 42, 49, 53, 56}},
    {Accent::kDiaeresis, u'à', u'å', u'ä', {29, 31, 42, 49, 53, 56}},
    {Accent::kDiaeresis, u'È', u'Ê', u'Ë', {18, 19, 42}},
    {Accent::kDiaeresis, u'è', u'ê', u'ë', {18, 19, 42}},
    {Accent::kDiaeresis, u'Ì', u'Î', u'Ï', {23}},
    {Accent::kDiaeresis, u'ì', u'î', u'ï', {23}},
    {Accent::kDiaeresis, u'Ò', u'Õ', u'Ö', {20, 29, 31, 36, 37, 42, 53, 55, 56}},
    {Accent::kDiaeresis, u'ò', u'õ', u'ö', {20, 29, 31, 36, 37, 42, 53, 55, 56}},
    {Accent::kDiaeresis, u'Ù', u'Û', u'Ü', {20, 23, 29, 36, 42, 55, 56}},
    {Accent::kDiaeresis, u'ù', u'û', u'ü', {20, 23, 29, 36, 42, 55, 56}},
    {Accent::kDoubleAcute, u'Ò', u'Ö', u'Ő', {36}},
    {Accent::kDoubleAcute, u'ò', u'ö', u'ő', {36}},
    {Accent::kDoubleAcute, u'Ù', u'Ü', u'Ű', {36}},
    {Accent::kDoubleAcute, u'ù', u'ü', u'ű', {36}},
};

void hcrPromoteAccentByHat(Accent accent, HcrPathSeg* seg, int place, uint16_t* code, uint16_t language) {
  for (const AccentRow& row : kRows) {
    // The runs hold accented letters only, so a plain "a" is never changed here, while "é" with a
    // diaeresis becomes "ë" in language 18. Capitals and small letters have separate runs, which
    // keeps the case.
    if (row.accent != accent || *code < row.from || *code > row.to || *code == row.accented) continue;
    if (std::find(row.languages.begin(), row.languages.end(), language) == row.languages.end()) continue;
    ReArrangeCand(row.accented, place, seg, code);
  }
}

// Two strokes side by side at the top of a character.
class AccentPair {
 public:
  // Left and right follow the order of the strokes, not their position. One of them has to reach
  // the top of the character and neither may reach its bottom. touches_ reads isOnTop_, so
  // isOnTop_ must stay declared before it.
  AccentPair(const CharMeasures& c, int index)
      : left_(c.character, index),
        right_(c.character, index + 1),
        width_(c.width),
        height_(c.height),
        isOnTop_((left_.top == c.top || right_.top == c.top) && left_.bottom != c.bottom && right_.bottom != c.bottom),
        touches_(isOnTop_ && CalCrossPoint(c.unit, left_.index, right_.index)) {}

  bool isCircumflex() const {
    return isClose() && (touches_ || (runsDownLeft(left_) && runsDownRight(right_)) ||
                         (runsUpRight(left_) && runsDownRight(right_)));
  }
  // The last two strokes of a letter are asked for another way to draw it.
  bool isLateCircumflex() const {
    return isClose() && (touches_ || (runsDownRight(left_) && runsDownLeft(right_)) ||
                         (runsUpRight(left_) && runsDownRight(right_)));
  }
  bool isBreveOrCaron() const { return isClose() && (touches_ || (runsDownRight(left_) && runsUpRight(right_))); }
  bool isDiaeresis() const {
    // In a character of 100 by 100, dots with heights of 4 and 8, widths of 6 and 12 and a gap of
    // 25 pass. The gap must exceed twice the wider dot, so a pair that passes is never close in
    // the sense of isClose.
    const auto [lower, higher] = std::minmax({left_.height, right_.height});
    const auto [narrower, wider] = std::minmax({left_.width, right_.width});
    return isOnTop_ && higher < 0.1 * height_ && lower < 0.05 * height_ && wider < 0.2 * width_ &&
           narrower < 0.1 * width_ && gap() > 2 * wider;
  }
  bool isDoubleAcute() const {
    auto isAcute = [&](const Stroke& s) {
      return runsDownLeft(s) && s.height > 0.1 * height_ && s.width > 0.1 * width_;
    };
    return isOnTop_ && isAcute(left_) && isAcute(right_);
  }

 private:
  static bool runsDownLeft(const Stroke& s) { return s.runsDown() && s.runsLeft(); }
  static bool runsDownRight(const Stroke& s) { return s.runsDown() && s.runsRight(); }
  static bool runsUpRight(const Stroke& s) { return s.runsUp() && s.runsRight(); }
  int gap() const { return right_.left - left_.right; }
  // The gap must be under one and a half times the wider stroke: for widths of 10 and 8, 14 is
  // close and 15 isn't. Strokes that overlap have a negative gap and pass.
  bool isClose() const { return isOnTop_ && 2 * gap() < 3 * std::max(left_.width, right_.width); }

  Stroke left_, right_;
  int width_, height_;
  bool isOnTop_, touches_;
};

}  // namespace

void hcrHatShapeRules(const StruChar& character, int place, uint16_t code) {
  const CharMeasures c(character);
  if (c.strokes < 2) return;
  // A character of two strokes gives the same pair twice. With fewer, the second index would be
  // negative, hence the return above.
  const AccentPair first(c, 0), last(c, c.strokes - 2);
  auto promote = [&](bool isDrawn, Accent accent) {
    if (isDrawn) hcrPromoteAccentByHat(accent, &c.seg, place, &code, c.language);
  };
  // The order matters, as each step starts from the letter that the one before left in `code`.
  // Strokes that touch can pass as circumflex and as breve: in language 47 "à" first becomes "â"
  // and then "ă". `code` is a copy, so callers must read the place again.
  promote(first.isCircumflex() || last.isLateCircumflex(), Accent::kCircumflex);
  promote(first.isBreveOrCaron() || last.isBreveOrCaron(), Accent::kBreveOrCaron);
  promote(first.isDiaeresis() || last.isDiaeresis(), Accent::kDiaeresis);
  promote(first.isDoubleAcute() || last.isDoubleAcute(), Accent::kDoubleAcute);
}

bool HasTwoDots(const CharMeasures& c) {
  // The count is tested first, since both pairs need two strokes to exist.
  return c.strokes >= 2 && (AccentPair(c, 0).isDiaeresis() || AccentPair(c, c.strokes - 2).isDiaeresis());
}
