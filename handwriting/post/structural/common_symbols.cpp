// Two passes over the candidates. The first asks whether a mark may stand where it was written, and exchanges marks
// that differ only in place or direction. The second finds small strokes that the recogniser took for no mark at all.
#include "handwriting/post/structural/common_symbols.h"

#include <algorithm>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/letter_sets.h"
#include "handwriting/post/structural/stroke_shapes.h"

namespace {

constexpr uint16_t kRangeFlatBar = 0x200;

class CommonSymbols : private CharMeasures {
 public:
  explicit CommonSymbols(const StruChar& character)
      : CharMeasures(character),
        chinese_(IsChineseLanguage(language)),
        cjk_(chinese_ || language == kLanguageJapanese),
        alone_(unitStrokes == 1 && strokes == 1) {}

  void run() {
    if (seg.candCount < 1) return;
    if (language == kLanguageKorean && range & kRangeSymbols && strokes == 1) offerKoreanStop();
    pass(&CommonSymbols::screen);
    pass(&CommonSymbols::recover);
  }

 private:
  enum class Verdict { kKeep, kDemote, kGoOn };

  void pass(Verdict (CommonSymbols::*judge)()) {
    CandSieve sieve(&seg);
    for (place_ = 0; place_ < seg.candCount; ++place_) {
      code_ = codes[place_];
      if ((this->*judge)() == Verdict::kDemote) {
        sieve.demote(code_);
      } else {
        sieve.keep(code_);
      }
    }
    sieve.finish();
  }

  bool is(std::u16string_view set) const { return IsIn(set, code_); }
  void replaceBy(uint16_t code) { code_ = PutAt(code, place_, &seg); }
  bool offers(std::u16string_view set) const {
    return std::any_of(set.begin(), set.end(), [&](char16_t code) { return FindInCand(code, seg) >= 0; });
  }

  // How far above the foot of a neighbour the character ends, and how far below its head it begins.
  int above(const Neighbour& n) const { return n.bottom - bottom; }
  int below(const Neighbour& n) const { return top - n.top; }
  bool isLowerPart(const Neighbour& n) const { return 20 * height < 13 * n.height; }

  // Smaller than what it stands beside, and in its lower part: room for a full stop.
  bool sitsAmongNeighbours() const {
    return previous && next && isLowerPart(previous) && isLowerPart(next) && 5 * below(previous) > 3 * previous.height;
  }
  bool sitsAtEitherEnd() const {
    return (place == 0 && pathLength > 1 && isLowerPart(next)) || (isLast() && place > 0 && isLowerPart(previous));
  }
  // Ends well above its neighbour's foot, drawn sideways: a dash or an apostrophe.
  bool hangsAmongNeighbours() const {
    return previous && next && isLowerPart(previous) && isLowerPart(next) &&
           5 * above(previous) > 3 * previous.height && first.spanX() > 0.5 * width;
  }

  void offerKoreanStop() {
    if (first.size() < refSize / 8 && (sitsAmongNeighbours() || sitsAtEitherEnd())) {
      PutAt('.', 0, &seg);
    } else if (first.size() < refSize / 4 && (sitsAtEitherEnd() || sitsAmongNeighbours() || hangsAmongNeighbours())) {
      if (!IsIn(u",.'", codes[0])) PutAt('.', 0, &seg);
    }
  }

  // Stops and commas stand low.
  bool standsLow() const {
    auto inUpperHalf = [&](const Neighbour& n) { return 5 * height > 2 * n.height && n.height > 2 * below(n); };
    auto tooHigh = [&](const Neighbour& n) {
      return n && (10 * above(n) > 3 * n.height || 5 * below(n) < 2 * n.height);
    };
    return !(previous && next && inUpperHalf(previous) && inUpperHalf(next)) && !tooHigh(previous) && !tooHigh(next);
  }

  // Apostrophes stand high.
  bool standsHigh() const {
    auto tooLow = [&](const Neighbour& n) { return n && (5 * below(n) > 2 * n.height || 5 * above(n) < 2 * n.height); };
    return !tooLow(previous) && !tooLow(next);
  }

  bool isFlatBar() const {
    return 3 * height < width && 5 * (first.start.x - left) < width && 5 * (right - last.end.x) < width &&
           20 * height < 3 * areaHeight && 4 * (top - extentTop) > extent && 4 * (extentBottom - bottom) > extent &&
           3 * extent < 4 * width;
  }

  Verdict screen() {
    if (cjk_ && screenEastern() == Verdict::kDemote) return Verdict::kDemote;
    if (is(u",.") && !standsLow()) return Verdict::kDemote;
    // A mark in the wrong half of the line is its counterpart in the other. The second test may undo the first.
    if (code_ == '\'' && isTooLowForApostrophe()) replaceBy(first.runsLeft() && first.runsDown() ? ',' : '.');
    if (is(u",.") && isTooHighForStop()) replaceBy('\'');
    if (strokes == 1 && isMisplaced()) return Verdict::kDemote;
    if (isMisshapen()) return Verdict::kDemote;
    if (strokes == 1 && isMisplacedInLine()) return Verdict::kDemote;
    if (is(u"',-.") && 5 * height > areaHeight) return Verdict::kDemote;
    if (alone_) exchangeLoneMark();
    return Verdict::kKeep;
  }

  Verdict screenEastern() {
    if (is(u"、。") && !standsLow()) return Verdict::kDemote;
    if (pathLength == 1 && code_ == 'O' && FindInCand('o', seg) >= 0 && 4 * height < areaHeight &&
        FindInCand(u'。', seg) < 0) {
      InsertBehind(u'。', place_, &seg);
    }
    if (code_ == u'、' && strokes == 1) {
      if (first.spanX() < 0.4 * width && first.spanY() < 0.4 * height) return Verdict::kDemote;
      if (pathLength == 1 && refSize < height) replaceBy('\\');
    }
    if (is(u"o0O匕七") && previous && height < 0.35 * previous.height && below(previous) > 0.55 * previous.height) {
      replaceBy(u'。');
    }
    return Verdict::kGoOn;
  }

  bool isTooLowForApostrophe() const {
    if (pathLength == 1) return top < areaHeight / 3;
    return 4 * height < extent && 5 * (extentBottom - top) < 2 * extent;
  }
  bool isTooHighForStop() const {
    if (pathLength == 1) return bottom < areaHeight / 3;
    auto inUpperHalf = [&](const Neighbour& n) { return n && 2 * above(n) > n.height; };
    return 4 * height < extent && (inUpperHalf(previous) || inUpperHalf(next));
  }

  bool isMisplaced() const {
    const bool company = character.hasCompany();
    if (is(u"'`") && ((company && !standsHigh()) || (unitStrokes == 1 && 5 * first.bottom > 4 * areaHeight))) {
      return true;
    }
    if (is(u",.、。") && ((previous && company && 2 * above(previous) > previous.height) ||
                          (unitStrokes == 1 && first.runsLeft() && first.runsDown() && 5 * first.top < areaHeight))) {
      return true;
    }
    return code_ == ',' && (first.runsUp() || first.end.fromRight == 0);
  }

  bool isMisshapen() const {
    if (is(u",'") && character.maxStrokeLength > refSize) return true;
    if (code_ == '.' && character.maxStrokeLength > 25) return true;
    if (code_ == '-') {
      const int depth = first.top - extentTop;
      if (strokes > 1 || first.height > first.width || 5 * first.height > 2 * first.width ||
          5 * first.height > std::max(250, areaHeight) ||
          (unitStrokes > strokes && (4 * depth > 3 * extent || 4 * depth < extent))) {
        return true;
      }
    }
    return is(u",'.，．。") && strokes > 2;
  }

  // The same questions, asked of the line.
  bool isMisplacedInLine() const {
    const int depth = first.top - extentTop, room = extentBottom - first.bottom;
    const int count = seg.candCount;
    auto inUpperHalf = [&](const Neighbour& n) { return n && n.height < 2 * above(n); };
    if (is(u",.") && unitStrokes > 1 &&
        (extent < 2 * first.height || (3 * depth < extent && 3 * room < extent) || inUpperHalf(previous) ||
         inUpperHalf(next) || extentTop == top)) {
      return true;
    }
    if (is(u"',-.") && character.hasCompany() && 5 * room < 2 * extent && 5 * depth < 2 * extent &&
        10 * first.height > 3 * extent && count >= 2 && !(bandHeight > 0 && 2 * first.height <= bandHeight)) {
      return true;
    }
    if (count < 2 || unitStrokes < 2) return false;
    if (code_ == '\'') return 4 * (first.bottom - extentTop) > 3 * extent;
    return code_ == ',' && (4 * room > 3 * extent || (bandHeight > 0 && 2 * first.height < bandHeight &&
                                                      2 * (first.bottom - bandBottom) > bandHeight));
  }

  // One stroke and nothing else: the writing area and its direction tell the mark.
  void exchangeLoneMark() {
    const bool low = 10 * top > 7 * areaHeight;
    if (is(u",.") && 10 * bottom < 3 * areaHeight && first.runsLeft() && first.runsDown()) replaceBy('\'');
    if (code_ == '.' && first.runsLeft()) replaceBy(',');
    if (code_ == '\'' && low && first.runsLeft()) replaceBy(',');
    if (code_ == ',' && !first.runsLeft()) replaceBy('.');
    if (code_ == '\'' && low && !first.runsLeft()) replaceBy('.');
  }

  Verdict recover() {
    Verdict verdict = Verdict::kGoOn;
    if (chinese_) {
      const bool flat = isFlatBar();
      if (is(u",'.-_") && range & kRangeFlatBar && flat) replaceBy(u'一');
      if (previous && next && (previous.height > 4 * height || next.height > 4 * height) && !flat) {
        verdict = recoverAmongCharacters();
      }
    } else if (!cjk_ && extent > 4 * height && standsApart()) {
      verdict = recoverSmall();
    }
    if (verdict != Verdict::kGoOn) return verdict;
    return code_ == '-' && strokes == 1 && !isDash() ? Verdict::kDemote : Verdict::kKeep;
  }

  bool isDash() const {
    auto level = [&](const Neighbour& n) {
      return !n || (4 * -below(n) <= 3 * n.height && 4 * above(n) <= 3 * n.height);
    };
    return 2 * first.height <= first.width && level(previous) && level(next);
  }

  // Much smaller than a neighbour, so it must be a mark.
  Verdict recoverAmongCharacters() {
    if (code_ == u'一') return Verdict::kKeep;
    if (offers(u"'’.,‚、。")) {
      if (is(u"’‚。-")) return Verdict::kGoOn;
      return is(u",.'、o") ? Verdict::kKeep : Verdict::kDemote;
    }
    const bool narrow = 4 * width < extent;
    const bool low = narrow && 10 * (extentBottom - top) < 3 * extent && pathLength > 1 &&
                     5 * (previous.bottom - top) < 2 * previous.height;
    if (10 * (extentBottom - bottom) > 7 * extent && narrow) {
      replaceBy('\'');
    } else if (low && first.runsLeft()) {
      replaceBy(u'‚');
    } else if (low && 20 * first.spanX() < 7 * width && 20 * first.spanY() < 7 * height) {
      replaceBy(u'。');
    }
    return Verdict::kGoOn;
  }

  // Small beside its neighbours, and not inside one.
  bool standsApart() const {
    const bool clearLeft = previous.right - left < width / 2, clearRight = right - next.left < width / 2;
    if (place == 0) return pathLength > 1 && clearRight && isLowerPart(next);
    if (isLast()) return clearLeft && isLowerPart(previous);
    return clearLeft && clearRight && (sitsAmongNeighbours() || hangsAmongNeighbours());
  }

  Verdict recoverSmall() {
    if (offers(u"',-.")) {
      if (is(u"',-.")) return Verdict::kGoOn;
      if (place_ + 1 < kMaxSegCands && seg.candDist[place_ + 1] != 0xFFFF) TakeNextScore(place_, &seg);
      return Verdict::kDemote;
    }
    const int depth = top - extentTop, room = extentBottom - bottom;
    const bool narrow = 4 * width < extent;
    if (10 * room > 7 * extent && narrow) {
      if (isStraight()) replaceBy('\'');
    } else if (4 * height < width && 5 * depth > 2 * extent && 5 * room > 2 * extent) {
      replaceBy('-');
    } else if (narrow && 4 * (extentBottom - top) < extent &&
               (place == 0 || 5 * (previous.bottom - top) < 2 * previous.height)) {
      if (first.runsLeft()) {
        replaceBy(',');
      } else if (isStraight()) {
        replaceBy('.');
      }
    }
    return Verdict::kGoOn;
  }

  bool isStraight() const { return TempInflectionPointCal(character.ink, character.inkLength, Axis::kY) == 0; }

  bool chinese_, cjk_, alone_;
  int place_ = 0;  // of the candidate under work
  uint16_t code_ = 0;
};

}  // namespace

void ComSymPost(const StruChar& character) { CommonSymbols(character).run(); }
