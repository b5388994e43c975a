// First the mark's shape calls for the accented letter, where the language has it. Then a letter whose accent isn't the
// one written goes back, and so does one without an accent.
#include "handwriting/post/structural/accents.h"

#include <algorithm>

#include "handwriting/characters/candidates.h"
#include "handwriting/post/structural/accent_letters.h"
#include "handwriting/post/structural/accent_pairs.h"
#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

constexpr uint16_t kLanguageSpanish = 8;

// Does a stroke rise from one end to the other? A short one may, and a steep one.
bool Climbs(const Stroke& s, const StrokeEnd& from, const StrokeEnd& to) {
  return to.y <= from.y + 2 &&
         (5 * (to.x - from.x) >= s.width || 5 * (from.y - to.y) >= s.height || s.height >= 4 * s.width);
}
bool Sinks(const Stroke& s, const StrokeEnd& from, const StrokeEnd& to) {
  return from.y <= to.y + 2 &&
         (5 * (to.x - from.x) >= s.width || 5 * (to.y - from.y) >= s.height || s.height >= 4 * s.width);
}
// Upright strokes may be either.
bool IsAcute(const Stroke& s) {
  return Climbs(s, s.leftEnd(), s.rightEnd()) || (s.dx() == 0 && Climbs(s, s.end, s.start));
}
bool IsGrave(const Stroke& s) {
  return Sinks(s, s.leftEnd(), s.rightEnd()) || (s.dx() == 0 && Sinks(s, s.end, s.start));
}
bool IsTilde(const Stroke& s) { return 9 * s.width < 20 * s.spanX() && s.height <= 2 * s.width; }

class Accents : private CharMeasures {
 public:
  Accents(const StruChar& character, int marks) : CharMeasures(character), marks_(marks) {
    for (int i = 0; i < strokes && !mark_.isTopMark; ++i) {
      const Stroke s(character, i);
      if (s.isTopMark) mark_ = s;
    }
    if (mark_.isTopMark) markTurns_ = hcrVertExtremeNum(character, mark_.index);
    topStroke_ = last.top == top ? &last : first.top == top ? &first : nullptr;
  }

  void run() {
    CandSieve sieve(&seg);
    for (place_ = 0; place_ < seg.candCount; ++place_) {
      code_ = codes[place_];
      if (isPlain(sieve.demotedCount()) || (marks_ != 0 && hasOtherAccent())) {
        sieve.demote(code_);
      } else {
        sieve.keep(code_);
      }
    }
    sieve.finish();
  }

 private:
  bool is(std::u16string_view set) const { return IsIn(set, code_); }

  // A character without an accent, though one was written. Before that, the accent is put on it where it can be.
  bool isPlain(int demotedCount) {
    if (marks_ == 1) {
      addAccent();
      if (is(u"tl")) return !((language >= 62 && language <= 82) || (language >= 10 && language <= 17));
      return hcrInComSymCharSet(code_, strokes);
    }
    if (marks_ == 2 && HasTwoDots(*this)) {
      AddHat6(&seg, place_, codes + place_, language);
      code_ = codes[place_];
    }
    if (marks_ < 2 || language == 84 || mayHaveTwoMarks()) return false;
    const bool isOnly = seg.candCount < 2;
    if (!isOnly && demotedCount + 1 < seg.candCount) return true;
    // The last hope: a letter that nobody offered.
    const uint16_t plain = code_;
    hcrHatShapeRules(character, place_, code_);
    code_ = codes[place_];
    return !isOnly && code_ == plain;
  }

  bool mayHaveTwoMarks() const {
    return (IsHangul(code_) || IsHan(code_) || is(u"ËëÄäÏïÜüÿŸÖöÂâÊêÎîÛûÔőŐĂăČčĎĚěĞğŇňŘřŠšŤŰűŴŵŶŷŽžôij!:;?I")) &&
           !hcrInComSymCharSet(code_, strokes);
  }

  void addAccent() {
    const bool isBarOfLetter =
        mark_.index == 0 && 3 * second.height < second.width && 3 * (second.bottom - top) < height;
    if (!IsLatinLetter(code_) ||
        (is(u"IE") && !isBarOfLetter && !(mark_.index == strokes - 1 && 3 * first.height < first.width))) {
      return;
    }
    uint16_t* code = codes + place_;
    if (IsAcute(mark_)) {
      AddHat1(&seg, place_, code, language);
    } else if (IsGrave(mark_)) {
      AddHat2(&seg, place_, code, language);
    } else if (isCircumflex(mark_, markTurns_, std::min(mark_.width / 4, 10))) {
      AddHat3(&seg, place_, code, language);
    } else if (IsTilde(mark_)) {
      AddHat4(&seg, place_, code, language);
    }
    code_ = *code;
  }

  // Both ends hang down, or it begins high, turns more than once and ends at the right.
  bool isCircumflex(const Stroke& s, int turns, double nearEnd) const {
    const bool isRoof = s.dx() != 0 && 3 * s.height < 5 * std::max(s.start.fromTop, s.end.fromTop) &&
                        (s.leftEnd().fromLeft < nearEnd || s.rightEnd().fromRight < nearEnd);
    return (isRoof && 20 * s.width > 3 * width) ||
           (5 * s.start.fromTop < 3 * s.height && turns > 1 && 4 * s.end.fromRight <= s.width);
  }

  bool hasOtherAccent() const {
    if (is(u"éÉ") ? language != kLanguageSpanish : is(u"ÓóÁáÚúÍí")) {
      return topStroke_ && (!(IsAcute(*topStroke_) || isSteepFirst()) || (code_ == u'é' && isOpenE(topStroke_)));
    }
    if (is(u"èÈÒòÀàÙùÌì")) return topStroke_ && !(IsGrave(*topStroke_) || isSteepFirst());
    if (is(u"õÕÃãÑñ")) return topStroke_ && !IsTilde(*topStroke_);
    if (is(u"âÂÊêÎîÔôÛû")) return !hasCircumflex();
    return is(u"äÄËëÏïÖöÜüŸÿ") && !hasDiaeresis();
  }
  bool isSteepFirst() const { return topStroke_ == &first && 4 * first.width <= first.height; }

  // The stroke below the accent begins at its top without closing.
  bool isOpenE(const Stroke* accent) const {
    const Stroke& letter = accent == &first ? second : first;
    return strokes == 2 && letter.start.fromTop < 3 && !CalCrossPoint(unit, letter.index, letter.index);
  }

  bool hasCircumflex() const {
    if (marks_ == 1 && (last.isTopMark || first.isTopMark)) {
      const Stroke& accent = last.isTopMark ? last : first;
      return isCircumflex(accent, hcrVertExtremeNum(character, accent.index), std::min(0.25 * accent.width, 10.0)) &&
             !(code_ == u'ê' && isOpenE(&accent));
    }
    if (marks_ != 2 || strokes < 3) return true;
    if (last.isTopMark && beforeLast.isTopMark) return isRoof(beforeLast, last);
    return !(first.isTopMark && second.isTopMark) || isRoof(first, second);
  }
  bool isRoof(const Stroke& a, const Stroke& b) const {
    return 2 * (b.left - a.right) < 3 * std::max(a.width, b.width) &&
           ((a.dy() != 0 && b.runsDown()) || CalCrossPoint(unit, a.index, b.index));
  }

  bool hasDiaeresis() const {
    auto isWide = [&](const Stroke& s) { return s.top == top && 5 * s.width > 2 * s.height && 5 * s.width > width; };
    if (strokes < 3) return strokes == 2 && (isWide(first) || isWide(last));
    if (marks_ != 1) return true;
    return (last.isTopMark && 5 * last.width > width && 2 * last.width > 3 * last.height) ||
           (first.isTopMark && 5 * first.width > width && first.width > 2 * first.height);
  }

  int marks_;
  Stroke mark_;  // the first one; without one all is 0
  int markTurns_ = 0;
  const Stroke* topStroke_;  // the last stroke or the first, if it reaches the top
  int place_ = 0;            // of the candidate under work
  uint16_t code_ = 0;
};

}  // namespace

void SortByAccents(const StruChar& character, int topMarks) {
  if (topMarks != 0) Accents(character, topMarks).run();
}
