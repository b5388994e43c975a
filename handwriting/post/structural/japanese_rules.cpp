#include "handwriting/post/structural/japanese_rules.h"

#include <algorithm>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_split.h"
#include "handwriting/post/structural/japanese_confusions.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

// Characters by the strokes they take; whoever wrote more meant another one.
constexpr std::u16string_view kUpToTwo =
    u"一丁七乙九了二人〆〒いうくこさしすそちつてとぬのひへみむめよらりろるんアイウカクコスセソトナニヌノハヒフマムメヤ"
    u"ユラリル"
    u"レワヲン";
constexpr std::u16string_view kThree =
    u"万丈三上下与丸久亡々あおかぐけじせぞづでにねはびぴべぺまやゆれわエオキケサシタチツテブプミモロ";
constexpr std::u16string_view kFour =
    u"不中丹乏予互五井仁今介仏以えきござずたぢどなふほもをガグゴズゼゾドネバパビピホヨ";
constexpr std::u16string_view kFive = u"且世丘丙主仕他付仙代令ぎげぜばぱギゲザジダヂヅデ";

class JapaneseRules : private JapaneseChar {
 public:
  explicit JapaneseRules(StruChar* character) : JapaneseChar(*character), splitting_(character) {}

  void run() {
    seg.centroidX = static_cast<int16_t>((left + right) >> 1);
    seg.centroidY = static_cast<int16_t>((top + bottom) >> 1);
    if (seg.candCount < 1) return;
    if (hcrDotNum(unit.boxes, seg) == 0) demoteSimple();
    joinLookAlikes();
    if (isSpeckOnBaseline()) keepStops();
    screen();
    rewardCertain();
  }

 private:
  void demoteSimple() {
    auto demote = [&](std::u16string_view set) { hcrMakeArrange(seg.candCount, codes, set, Move::kToBack); };
    if (strokes > 2) demote(kUpToTwo);
    if (strokes > 3) demote(kThree);
    if (strokes > 4) demote(kFour);
    if (strokes > 5) demote(kFive);
  }

  // "h" and "ん" stand next to each other, with one score. The last candidate makes room.
  void joinLookAlikes() {
    const int h = FindInCand('h', seg), n = FindInCand(u'ん', seg);
    if (h < 0 || n < 0) return;
    const int earlier = std::min(h, n), later = std::max(h, n);
    const uint16_t code = codes[later];
    RemoveAt(later, &seg);
    ShiftDown(&seg, earlier + 1, seg.candCount);
    codes[earlier + 1] = code;
    seg.candDist[earlier + 1] = seg.candDist[earlier];
  }

  bool isSpeckOnBaseline() const {
    return strokes <= 2 && std::max(height, width) < 0.1 * extent && std::abs(bottom - extentBottom) < 0.1 * extent;
  }
  void keepStops() {
    for (int i = 0; i < seg.candCount && seg.candCount > 1;) {
      if (IsIn(u"、,.。", codes[i])) {
        ++i;
      } else {
        RemoveAt(i, &seg);
      }
    }
  }

  void screen() {
    uint16_t demoted[kMaxSegCands];
    int kept = 0, demotedCount = 0;
    for (place_ = 0; place_ < seg.candCount; ++place_) {
      code_ = codes[place_];
      const Confusion answer = JudgeConfusions(*this, place_, &code_);
      if (answer == Confusion::kSplit) return SplitCharacter(splitting_, '1', '2');
      if (answer == Confusion::kDemote || isMisplaced() || isMisdrawn()) {
        demoted[demotedCount++] = code_;
      } else {
        sortSmallKana();
        if (code_ != 0xFFFF) codes[kept++] = code_;  // "ぁ" at the end of the list went for the "あ" before it
      }
    }
    sortByScore(kept);
    for (int i = 0; i < demotedCount && kept < kMaxSegCands; ++i) codes[kept++] = demoted[i];
  }

  void swap(uint16_t code) { code_ = PutAt(code, place_, &seg); }
  bool is(std::u16string_view set) const { return IsIn(set, code_); }

  // A small stroke low in the line is a full stop, if anything.
  bool isMisplaced() {
    if (is(u".。") || !previous || strokes != 1 || 3 * height >= previous.height || 5 * height >= extent ||
        previous.height >= 2 * drop) {
      return false;
    }
    if (4 * width >= extent || 10 * (extentBottom - top) >= 3 * extent ||
        (width <= 5 * first.spanX() && height <= 5 * first.spanY()) ||
        5 * (previous.bottom - top) >= 2 * previous.height) {
      return true;
    }
    swap(u'。');
    return false;
  }

  bool isMisdrawn() {
    if (is(u"どじ") && strokes <= 2) return true;
    if (is(u",.") && isLast()) {
      if (strokes == 1 && 3 * first.width < 5 * first.spanX() && 3 * first.height < 5 * first.spanY()) {
        swap(u'、');
      } else if (first.width > 5 * first.spanX() || first.height > 5 * first.spanY()) {
        swap(u'。');
      }
    }
    return (code_ == 'i' && strokes >= 4) || (is(u"へべぺり") && isBetweenKatakana());
  }

  // Small kana are one code below the full ones.
  void sortSmallKana() {
    if (!previous) return;
    if (is(u"イアウエオヤユヨワいあうえおやゆよわ") && 2 * height < previous.height &&
        20 * drop > 3 * previous.height) {
      swap(code_ - 1);
    }
    if (is(u"ィァゥェォャュョヮぃぁぅぇぉゃゅょゎ") && 4 * previous.height < 5 * height &&
        10 * drop < previous.height) {
      swap(code_ + 1);
    }
  }

  void sortByScore(int count) {
    for (int p = 1; p < count; ++p) {
      for (int q = p; q < count; ++q) {
        if (seg.candDist[q] >= seg.candDist[p - 1]) continue;
        std::swap(codes[q], codes[p - 1]);
        std::swap(seg.candDist[q], seg.candDist[p - 1]);
      }
    }
  }

  // What looks like nothing else gets a better score.
  void rewardCertain() {
    const int reward = rewardOf(codes[0]);
    seg.candDist[0] = static_cast<uint16_t>(std::max(seg.candDist[0] - reward, 0));
  }
  int rewardOf(uint16_t code) const {
    const Stroke &a = first, &b = second;
    const double quarter = 0.25 * extent;
    auto turns = [&](Axis axis) { return TempInflectionPointCal(character.ink, character.inkLength, axis); };
    switch (code) {
      case '?':
        return strokes > 1 && a.isAbove(b) && b.size() < quarter && b.width < 0.25 * a.width &&
                       b.height < 0.25 * a.height
                   ? 350
                   : 0;
      case u'。':
        return strokes == 1 && position == WritePosition::kLow && a.size() < quarter ? 350 : 0;
      case '!':
        return strokes > 1 && a.isAbove(b) && a.width < quarter && 10 * b.height < a.height && b.size() < quarter &&
                       b.right - a.left < quarter
                   ? 350
                   : 0;
      case 'z':
      case 'Z':
        return strokes == 1 && height - extent < quarter && FindInCand('z', seg) >= 0 && FindInCand('2', seg) >= 0 &&
                       a.dx() - a.width < 0.2 * a.width && a.dy() - a.width < 0.2 * a.height && turns(Axis::kX) == 2
                   ? 450
                   : 0;
      case '~':
        return strokes == 1 && position == WritePosition::kMiddle && height < quarter && turns(Axis::kY) == 2 ? 450 : 0;
    }
    return 0;
  }

  StruChar* splitting_;
  int place_ = 0;  // of the candidate under work
  uint16_t code_ = 0;
};

}  // namespace

void hcrJpnStruRules(StruChar* character) { JapaneseRules(character).run(); }
