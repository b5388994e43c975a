// The order of the rows counts: each sees the candidate as the rows before it left it, and a character may have
// several. Heights are compared with those of the neighbours: a small kana is about half as tall, and stands low.
#include "handwriting/post/structural/japanese_confusions.h"

#include <algorithm>
#include <span>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/letter_sets.h"

namespace {

using C = JapaneseChar;

// kDemote and kSplit end the search and go back to the caller as the answer. The others edit the
// list in act() and let the rows below go on with the result. A kSplit that canSplit() turns down
// changes nothing, and the search goes on as well.
enum class Action {
  kDemote,    // the candidate isn't what was written
  kSwap,      // the other character comes to its place
  kInsert,    // the same, and the candidate takes over its score
  kPrefer,    // in the first place like kSwap, and the candidate's score worsens; further down only a score changes
  kSmallU,    // "ぅ", by two measures
  kSkipNext,  // the candidate stays and the next one is lost
  kRemove,    // the other character is no candidate any more
  kSplit,     // two digits
};
// Only presence counts, not place: kOffered holds also when the other character stands ahead of
// the candidate. Rows without another character carry 0 and kAny, so that no search for 0 decides
// them.
enum class Other { kAny, kOffered, kMissing };  // whether the other character must be among the candidates

// A row applies when the candidate is one of codes and strokes, offer and holds agree too. One
// code can so lead to different characters: 人 in two strokes between katakana becomes ト, in one
// stroke between hiragana ん, each if that character is missing from the list.
struct Row {
  std::u16string_view codes;
  char16_t other;
  Other offer;
  int strokes;  // 0: any number
  // A lambda converts to a plain function pointer only if it captures nothing, so a test has to
  // take what it measures from c.
  bool (*holds)(const C& c);
  Action action;
  // 3 and 2 turn a score of 200 into 300. A higher score is a worse one, so part is larger than
  // whole in the kPrefer rows.
  int part = 1, whole = 1;  // kPrefer: the score is multiplied by part / whole
};

bool Always(const C&) { return true; }
// One Latin neighbour is enough to refuse, even with hiragana on the other side, so an l that
// touches a Latin letter isn't turned into し.
bool IsNearKanaOnly(const C& c) {
  return c.isNearHiragana() && !IsLatinLetter(c.previous.code) && !IsLatinLetter(c.next.code);
}
// dx() has to be negative and over 35% of the height: at a height of 100, -36 passes (700 < 720)
// and -35 doesn't.
bool EndsAtLeftFoot(const C& c) { return c.bottom <= c.last.end.y && 7 * c.height < -20 * c.last.dx(); }
bool EndsInside(const C& c) {
  return c.first.end.fromBottom > 0.2 * c.first.height && c.first.end.fromLeft > 0.2 * c.first.height;
}
bool HasTinyStrokes(const C& c) { return std::max(c.first.size(), c.second.size()) < 0.2 * c.extent; }
// The second bar sets the measure: with 50 there, a first bar of 46 passes (4 < 5) and one of 45
// doesn't.
bool HasEvenBars(const C& c) { return std::abs(c.second.width - c.first.width) < 0.1 * c.second.width; }
// A hook with a dot under it is the shape of a question mark. With a first stroke 50 wide and 60
// high, the dot may be up to 9 wide and 5 high.
bool HasDotBelow(const C& c) {
  return c.second.width < 0.2 * c.first.width && c.second.height < 0.1 * c.first.height &&
         c.first.end.y < c.second.end.y;
}
bool HasDotAtRight(const C& c) {
  return 2 * c.second.width < c.first.width && c.second.start.x - c.first.start.x > 0.25 * c.width;
}
// A circle that doesn't close.
bool IsOpen(const C& c) {
  return (c.width < 2 * c.first.spanX() || c.height < 2 * c.first.spanY()) && 4 * c.first.start.fromTop < c.height &&
         4 * c.first.end.fromBottom < c.width;
}
// With no character before there is nothing to compare with, and ^ stays. After one with top 100
// and height 40, a foot below 120 is too low for it.
bool ReachesDown(const C& c) { return c.previous && 2 * (c.bottom - c.previous.top) > c.previous.height; }

using enum Action;
using enum Other;

// Small kana by the writing area, for a character that stands alone.
constexpr Row kAlone[] = {
    {u"つ", u'っ', kOffered, 0, [](const C& c) { return c.isTiny(4, 1); }, kSwap},
    {u"イ", u'ィ', kOffered, 0, [](const C& c) { return c.isTiny(3, 1); }, kSwap},
    {u"エ工ェ", u'ユ', kOffered, 2, Always, kDemote},
    {u"ユ", u'ュ', kOffered, 0, [](const C& c) { return c.isTiny(11, 2); }, kSwap},
    {u"工", u'ェ', kOffered, 3, [](const C& c) { return c.isTiny(8, 2); }, kSwap},
    {u"や", u'ゃ', kOffered, 0, [](const C& c) { return c.isTiny(3, 1); }, kSwap},
    {u"よ", u'ょ', kOffered, 0, [](const C& c) { return c.isTiny(6, 1); }, kSwap},
    {u"ヨ", u'ョ', kOffered, 0, [](const C& c) { return c.isTiny(7, 1); }, kSwap},
    {u"ア", u'ァ', kOffered, 0, [](const C& c) { return c.isTiny(7, 2); }, kSwap},
    {u"才", u'ォ', kOffered, 0, [](const C& c) { return c.isTiny(7, 2); }, kSwap},
    {u"あ", u'ぁ', kOffered, 0, [](const C& c) { return c.isTiny(14, 5); }, kSwap},
    {u"ヤ", u'ャ', kOffered, 0, [](const C& c) { return c.isTiny(38, 10); }, kSwap},
};

// The others, in a line as well.
constexpr Row kAnywhere[] = {
    {u"に", u'ん', kOffered, 2, Always, kSwap},
    {u"ぺ", 0, kAny, 1, Always, kDemote},
    {u"て", u'?', kOffered, 2, Always, kDemote},
    {u"し", 0, kAny, 2, Always, kDemote},
    {u"え", u'ぇ', kOffered, 0, [](const C& c) { return c.isTiny(17, 2) && c.isSmall(19, 10); }, kSwap},
    {u"う", u'ぅ', kOffered, 0, Always, kSmallU},
    {u"つ", u'っ', kOffered, 0, [](const C& c) { return c.isTiny(17, 1) && c.isSmall(30, 10); }, kSwap},
    {u"机", 0, kAny, 2, Always, kDemote},
    {u"お", u'ぉ', kOffered, 3, [](const C& c) { return c.isSmall(13, 10) && c.isLow(1, 2); }, kPrefer, 3, 2},
    {u"リ", u'り', kAny, 2, [](const C& c) { return c.isBetweenHiragana(); }, kSwap},
    {u"ー", u'-', kAny, 1, [](const C& c) { return c.afterDigit; }, kSwap},
    {u"や", u'ゃ', kOffered, 0, [](const C& c) { return c.isSmallBefore(21, 20) && c.isLowBefore(3, 10); }, kPrefer, 11,
     10},
    {u"(", u'し', kAny, 1, [](const C& c) { return c.bottom > c.last.end.y; }, kSwap},
    {u"え", u'ぇ', kOffered, 0, [](const C& c) { return c.isTiny(9, 2) && c.isSmall(12, 10) && c.isLow(3, 10); },
     kPrefer, 18, 10},
    {u"べ", u'ベ', kAny, 0, [](const C& c) { return c.isBetweenKatakana(); }, kSwap},
    {u"え", u'ぇ', kOffered, 0, [](const C& c) { return c.isSmall(23, 10) && c.isLow(1, 1); }, kPrefer, 11, 10},
    {u"り", u'リ', kAny, 0, [](const C& c) { return c.beforeKatakana && (c.isFirst() || c.afterKatakana); }, kSwap},
    {u"ゥ", u'ウ', kOffered, 3, [](const C& c) { return c.isTall(1, 1) && c.drop < 0; }, kPrefer, 11, 10},
    {u"あ", u'ぁ', kOffered, 0, [](const C& c) { return c.isSmall(15, 10) && c.isLow(1, 4); }, kPrefer, 11, 10},
    {u"べ", u'ベ', kMissing, 0, [](const C& c) { return c.isNearKatakana(); }, kInsert},
    {u"へ", u'ヘ', kMissing, 0, [](const C& c) { return c.isNearKatakana(); }, kInsert},
    {u"ぺ", u'ペ', kMissing, 0, [](const C& c) { return c.isNearKatakana(); }, kInsert},
    {u"コ", u'ユ', kOffered, 0, [](const C& c) { return c.isSmall(4, 1) && c.isLow(5, 2); }, kPrefer, 11, 10},
    {u"ぃ", u'い', kOffered, 2, [](const C& c) { return c.isTall(1, 2) && c.isLevel(20, 7); }, kPrefer, 11, 10},
    {u"っ", u'つ', kOffered, 1,
     [](const C& c) { return c.isTall(9, 20) && c.isTallBefore(10, 20) && c.isLevel(10, 3); }, kPrefer, 11, 10},
    {u"ぇ", u'え', kOffered, 2, [](const C& c) { return c.isTall(4, 5) && c.isLevel(10, 2); }, kPrefer, 11, 10},
    {u"え", u'ぇ', kOffered, 2,
     [](const C& c) { return c.isFirst() && c.isSmallBefore(15, 10) && c.isLowBefore(4, 10); }, kPrefer, 23, 20},
    {u"フ", u'っ', kOffered, 1, [](const C& c) { return c.isSmall(3, 1) && c.isLow(5, 2) && c.isBetweenHiragana(); },
     kSwap},
    {u"フ", u'つ', kMissing, 1, [](const C& c) { return c.isBetweenHiragana(); }, kInsert},
    {u"リ", u'り', kAny, 2, [](const C& c) { return c.isLast() && !c.afterKatakana; }, kSwap},
    {u"。", u'0', kMissing, 1, [](const C& c) { return c.isTall(3, 5) && c.isHigh(10, 3) && c.afterDigit; }, kInsert},
    {u"ぇ", u'え', kOffered, 2, [](const C& c) { return c.isTall(3, 5) && c.isHigh(10, 4); }, kPrefer, 11, 10},
    {u"|", u'し', kAny, 1, [](const C& c) { return c.isLast() && c.isAfterKana(); }, kSwap},
    {u"z", u'2', kOffered, 1, [](const C& c) { return c.isFirst() && c.isBeforeKana(); }, kInsert},
    {u"\"", u'い', kOffered, 2, Always, kSwap},
    {u"せ", u'さ', kOffered, 3, [](const C& c) { return 5 * c.last.height < c.last.width; }, kPrefer, 23, 20},
    {u"(", u'し', kMissing, 1,
     [](const C& c) { return c.isFirst() && c.last.height < 3 * c.last.width && c.beforeHiragana; }, kInsert},
    {u"夫", u'ま', kMissing, 3, Always, kInsert},
    {u"D", u'ロ', kOffered, 0, [](const C& c) { return c.isNearKatakana(); }, kPrefer, 11, 10},
    {u"l", u'し', kMissing, 1, IsNearKanaOnly, kInsert},
    {u"\"", u'い', kMissing, 2, [](const C& c) { return c.isTall(7, 20) && c.previous.height < 4 * c.drop; }, kInsert},
    {u"了", u'ろ', kMissing, 1, [](const C& c) { return c.isNearHiragana(); }, kInsert},
    {u"?", u'こ', kOffered, 2, [](const C& c) { return 6 * c.last.height < c.last.width; }, kPrefer, 11, 10},
    {u"ぁ", u'あ', kOffered, 3, [](const C& c) { return c.isTall(7, 10) && c.isHigh(4, 1); }, kPrefer, 23, 20},
    {u"エ", u'ェ', kOffered, 0, [](const C& c) { return c.isSmall(35, 10) && c.isLow(2, 1); }, kPrefer, 11, 10},
    {u"っ", u'つ', kOffered, 1, [](const C& c) { return c.isLast() && c.isTall(5, 20) && c.isLevel(10, 5); }, kPrefer,
     11, 10},
    {u"リ", u'り', kOffered, 2, [](const C& c) { return c.isFirst() && !c.beforeKatakana; }, kPrefer, 11, 10},
    {u"き", u'ま', kMissing, 3, [](const C& c) { return 3 * c.last.width < c.last.height; }, kInsert},
    {u"1しl", u'ノ', kOffered, 1, EndsAtLeftFoot, kPrefer, 13, 10},
    {u"リ", u'り', kMissing, 2, [](const C& c) { return c.afterHiragana && !c.beforeKatakana; }, kInsert},
    {u"ン", u'こ', kMissing, 2, [](const C& c) { return c.isFirst() && c.beforeHiragana; }, kInsert},
    {u"才", u'オ', kOffered, 3, [](const C& c) { return c.isLast() && c.isAfterKana(); }, kPrefer, 11, 10},
    {u"干", u'千', kMissing, 3, [](const C& c) { return !c.first.runsDown(); }, kInsert},
    {u"つ", u'っ', kOffered, 0, [](const C& c) { return c.isSmall(10, 1) && c.isLow(7, 1); }, kPrefer, 15, 10},
    {u"十", u'ナ', kMissing, 2, [](const C& c) { return !c.afterHiragana && c.beforeKatakana; }, kInsert},
    {u"し", u'レ', kMissing, 1, [](const C& c) { return c.afterHiragana || c.isBetweenKatakana(); }, kInsert},
    {u"v", u'し', kMissing, 1, [](const C& c) { return c.isLast() && c.isAfterKana(); }, kInsert},
    {u"リ", u'り', kMissing, 2, [](const C& c) { return !c.isNearKatakana(); }, kInsert},
    {u"人", u'ト', kMissing, 2, [](const C& c) { return c.isBetweenKatakana(); }, kInsert},
    {u"ゃ", u'や', kOffered, 3, [](const C& c) { return c.isTall(3, 4) && c.isHigh(10, 1); }, kPrefer, 22, 20},
    {u"つ)>", u'っ', kOffered, 1, [](const C& c) { return c.isSmall(7, 2) && c.isLow(11, 5) && c.isBetweenHiragana(); },
     kPrefer, 14, 10},
    {u"人", u'ん', kMissing, 1, [](const C& c) { return c.isBetweenHiragana(); }, kInsert},
    {u"=", u'さ', kOffered, 3, [](const C& c) { return 19 * c.last.height < 10 * c.last.width && c.startsCrossed(); },
     kPrefer, 23, 20},
    {u"よ", u'ょ', kOffered, 2,
     [](const C& c) { return c.isFirst() && c.isSmallBefore(16, 10) && c.isLowBefore(1, 2); }, kPrefer, 21, 20},
    {u"き", u'さ', kOffered, 3, [](const C& c) { return c.startsCrossed(); }, kPrefer, 22, 20},
    {u"り", u'リ', kAny, 2, [](const C& c) { return c.isLast() && c.afterKatakana; }, kSwap},
    {u"つ", u'っ', kOffered, 1, [](const C& c) { return c.isSmall(25, 10) && c.isLow(19, 10); }, kPrefer, 11, 10},
    {u"ぺ", u'ペ', kMissing, 2, [](const C& c) { return !c.isBetweenHiragana(); }, kInsert},
    {u"し", u'レ', kMissing, 1, [](const C& c) { return c.isFirst() && c.beforeKatakana; }, kInsert},
    {u"四", u'の', kMissing, 1, Always, kInsert},
    {u"ょ", u'よ', kOffered, 2, [](const C& c) { return c.isTall(9, 10) && c.isHigh(10, 1); }, kPrefer, 21, 20},
    {u"リ", u'ソ', kMissing, 2, Always, kInsert},
    {u"ぁ", u'あ', kOffered, 3, [](const C& c) { return c.isTall(6, 5) && c.isHigh(4, 1); }, kSkipNext},
    {u"つ", u'っ', kOffered, 1,
     [](const C& c) { return c.isFirst() && c.isSmallBefore(50, 10) && c.isLowBefore(30, 10); }, kPrefer, 11, 10},
    {u"人", u'ん', kOffered, 1, [](const C& c) { return c.isFirst() && c.beforeHiragana; }, kPrefer, 11, 10},
    {u"子", u'る', kOffered, 1, [](const C& c) { return c.isLast() && c.afterHiragana; }, kSwap},
    {u"り", u'リ', kOffered, 2, [](const C& c) { return c.beforeKatakana; }, kSwap},
    {u"二ンニl1", 0, kAny, 2, HasTinyStrokes, kDemote},
    {u"1", 0, kAny, 0, EndsInside, kDemote},
    {u"-", 0, kAny, 1, [](const C& c) { return c.position != WritePosition::kMiddle; }, kDemote},
    {u"ニ二", u'=', kOffered, 0, HasEvenBars, kDemote},
    {u"二", 0, kAny, 2, [](const C& c) { return c.height > 0.25 * c.extent; }, kDemote},
    {u"っつ7フ", 0, kAny, 2, HasDotBelow, kDemote},
    {u"心じvVa", 0, kAny, 2, HasDotAtRight, kDemote},
    {u"。", 0, kAny, 1, IsOpen, kDemote},
    {u"口に", 0, kAny, 2, [](const C& c) { return c.afterDigit || c.beforeDigit; }, kSplit},
    {u"[", 0, kAny, 0, [](const C& c) { return c.last.end.y - c.top < 0.7 * c.height; }, kDemote},
    {u"^", 0, kAny, 0, ReachesDown, kDemote},
    {u"h", u'ん', kAny, 0, [](const C& c) { return c.isNearHiragana(); }, kSwap},
    {u"く", 0, kAny, 1, [](const C& c) { return c.first.end.fromBottom > 0.2 * c.height; }, kDemote},
    {u"女", u'め', kOffered, 2, Always, kDemote},
    {u"F", u'2', kOffered, 3, [](const C& c) { return 2 * c.height > 3 * c.width; }, kRemove},
    {u"1", u'い', kOffered, 2, Always, kDemote},
    {u"ぉ", u'お', kOffered, 3, [](const C& c) { return c.isTall(1, 1) && c.drop > 0; }, kDemote},
};

// Carries one candidate through the tables. code_ follows each exchange while place_ stays, so the
// rows further down judge the character that now stands at that place.
class Judge {
 public:
  Judge(const C& c, int place, uint16_t code) : c_(c), place_(place), code_(code) {}

  uint16_t code() const { return code_; }

  // One pass from top to bottom, with no return to the rows above. A one-stroke フ between
  // hiragana, with つ missing, becomes つ; from then on the rows for つ further down apply, and they
  // can make it っ if that is offered.
  Confusion ask(std::span<const Row> rows) {
    for (const Row& row : rows) {
      if (!IsIn(row.codes, code_) || (row.strokes != 0 && row.strokes != c_.strokes)) continue;
      if (!isOffered(row) || !row.holds(c_)) continue;
      if (row.action == Action::kDemote) return Confusion::kDemote;
      if (row.action == Action::kSplit && canSplit()) return Confusion::kSplit;
      act(row);
    }
    return Confusion::kGoesOn;
  }

 private:
  bool isOffered(const Row& row) const {
    // For kMissing the right side is false, so the row passes just when the search finds nothing.
    return row.offer == Other::kAny || (FindInCand(row.other, c_.seg) >= 0) == (row.offer == Other::kOffered);
  }
  bool canSplit() const {
    return c_.pathLength < kMaxPathSegs && c_.range & kRangeDigits && c_.unit.input->recogKind != 0;
  }
  void swap(uint16_t code) { code_ = PutAt(code, place_, &c_.seg); }
  // Multiplies as int before dividing and stops at 0xFFFF: 60000 by 3 / 2 gives 90000, which a
  // uint16_t would wrap round to 24464, turning a worse score into a better one.
  static uint16_t scaled(int score, int part, int whole) {
    return static_cast<uint16_t>(std::min(score * part / whole, 0xFFFF));
  }

  void act(const Row& row) {
    uint16_t* scores = c_.seg.candDist;
    const int at = FindInCand(row.other, c_.seg);
    switch (row.action) {
      case Action::kSwap:
        swap(row.other);
        break;
      case Action::kInsert:
        swap(row.other);
        // The last place has no slot behind it, so the score is copied only if place_ + 1 is still
        // inside the array.
        if (place_ + 1 < kMaxSegCands) scores[place_ + 1] = scores[place_];
        break;
      case Action::kPrefer:
        // In front, the new score is worked out from scores[0] before the exchange: for お at 200
        // with 3 / 2, scores[1] is set to 300 and ぉ goes first. From place 2 on the score comes
        // from scores[1], not from the candidate's own, and code_ stays. At place 1 nothing
        // changes.
        if (place_ == 0) {
          scores[1] = scaled(scores[0], row.part, row.whole);
          swap(row.other);
        } else if (place_ > 1) {
          scores[place_] = scaled(scores[1], row.part, row.whole);
        }
        break;
      case Action::kSmallU:
        if (at >= place_) preferSmallU();
        break;
      case Action::kSkipNext:
        // code_ still holds the candidate when its slot is taken out. A single candidate is left
        // alone, as the list would end up empty.
        if (c_.seg.candCount > 1) RemoveAt(place_, &c_.seg);
        break;
      case Action::kRemove:
        // One ahead of place_ stays: taking it out would move the later codes up, and place_ would
        // point past the candidate.
        if (at > place_) RemoveAt(at, &c_.seg);
        break;
      case Action::kDemote:
      case Action::kSplit:
        break;
    }
  }

  // The two measures are tried one after the other, and both can apply. In an area 1000 high,
  // after a character 100 high, an う 76 high with a drop of 41 meets both, so scores[1] is
  // multiplied by 2 and then by 5 / 2.
  void preferSmallU() {
    const int h = c_.height, before = c_.previous.height;
    uint16_t* scores = c_.seg.candDist;
    if (17 * h < 2 * c_.areaHeight && 13 * h < 10 * before) {
      scores[1] = scaled(scores[1], 2, 1);
      swap(u'ぅ');
    }
    // Laxer towards the character before (80 after 100 passes here but not above), stricter
    // towards the area, and the top has to lie lower than that character's by over 40% of its
    // height.
    if (20 * h < 2 * c_.areaHeight && 11 * h < 10 * before && 4 * before < 10 * c_.drop) {
      scores[1] = scaled(scores[1], 5, 2);
      swap(u'ぅ');
    }
  }

  const C& c_;
  int place_;
  uint16_t code_;
};

// From ぁ to ん; the marks that follow them, such as ゝ, don't count.
bool IsHiragana(const Neighbour& n) { return n.code >= 0x3041 && n.code <= 0x3093; }
// Runs on to ー, so the long-vowel mark counts as katakana, and so does the middle dot ・ just
// before it.
bool IsKatakana(const Neighbour& n) { return n.code >= 0x30A1 && n.code <= 0x30FC; }

}  // namespace

// CharMeasures has to be built first, because the flags and distances are read from the neighbours
// and the extent it holds. y grows downwards, so a positive drop means a top lower than the
// neighbour's: 130 after 100 gives 30.
JapaneseChar::JapaneseChar(const StruChar& character)
    : CharMeasures(character),
      afterHiragana(IsHiragana(previous)),
      afterKatakana(IsKatakana(previous)),
      afterDigit(IsDigit(previous.code)),
      beforeHiragana(IsHiragana(next)),
      beforeKatakana(IsKatakana(next)),
      beforeDigit(IsDigit(next.code)),
      drop(top - previous.top),
      dropToNext(top - next.top),
      position(hcrSymbolWritePosition(seg, extentTop, extentBottom)) {}

// Returns what is to become of the candidate at place and leaves in *code the character it has
// turned into, also when the answer is kDemote or kSplit. The list itself may have changed and may
// be shorter, so a count read before the call no longer holds.
Confusion JudgeConfusions(const JapaneseChar& c, int place, uint16_t* code) {
  Judge judge(c, place, *code);
  // Only a path of one segment asks kAlone, and a demotion there is final: a lone エ in two strokes
  // with ユ offered never gets to kAnywhere. After an exchange kAnywhere starts with the new
  // character.
  Confusion answer = c.pathLength == 1 ? judge.ask(kAlone) : Confusion::kGoesOn;
  if (answer == Confusion::kGoesOn) answer = judge.ask(kAnywhere);
  *code = judge.code();
  return answer;
}
