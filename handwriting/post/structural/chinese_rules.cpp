// The rules run in a fixed order, and each sees the list as the ones before it left it. Some end the search, some skip
// a few others; a stage returns what goes on.
#include "handwriting/post/structural/chinese_rules.h"

#include <algorithm>

#include "handwriting/characters/candidates.h"
#include "handwriting/ground/engine_state.h"
#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/letter_sets.h"
#include "handwriting/post/structural/stroke_count_sets.h"
#include "handwriting/post/structural/stroke_shapes.h"

namespace {

class ChineseRules {
 public:
  explicit ChineseRules(const StruChar& character)
      : char_(character),
        unit_(*character.unit),
        seg_(*character.seg),
        codes_(character.seg->candCode),
        count_(character.seg->candCount),
        strokes_(character.seg->primCount),
        width_(SegWidth(seg_)),
        height_(SegHeight(seg_)),
        refSize_(character.engine().refSize),
        position_(hcrSymbolWritePosition(seg_, unit_.extentTop, unit_.extentBottom)) {}

  void run() {
    if (count_ < 2) return;
    demoteSmall();
    demoteSimple();
    sortDashes();
    sortTwoBars();
    if (sortChinese() == Next::kStop) return;
    if (top() == u'o' && 2 * width_ < height_) promote(u"0");
    if (char_.hasCompany()) sortByPosition();
    if (topIsIn(u"i!?乙")) PromoteByDot(count_, char_);
    const Next next = sortLetters();
    if (next != Next::kColon) sortCircles();
    if (isTwoTaps()) {
      PutFirst(u':', std::min(count_ + 1, kMaxSegCands), codes_);
      return;
    }
    if (top() == u'|') promote(u"1");
  }

 private:
  enum class Next { kGoOn, kStop, kCircle, kColon };

  char16_t top() const { return static_cast<char16_t>(codes_[0]); }
  bool topIsIn(std::u16string_view set) const { return IsIn(set, codes_[0]); }
  void promote(std::u16string_view set) { hcrMakeArrange(count_, codes_, set, Move::kToFront); }
  void demote(std::u16string_view set) { hcrMakeArrange(count_, codes_, set, Move::kToBack); }

  // The ink counted from its end: 1 is the end pair, 2 the last stroke's mark, 3 the last point.
  const uint16_t* fromEnd(int i) const { return char_.ink + 2 * (char_.inkLength - i); }
  bool isTwoTaps() const { return char_.inkLength == 5 && strokes_ == 2; }

  void demoteSmall() {
    if (height_ >= 0.25 * unit_.extentHeight()) return;
    ArrangeCodes(count_, codes_, Move::kToBack, [](uint16_t code) { return code >= 0x4E01 && code <= 0x9FA5; });
  }

  void demoteSimple() {
    if (strokes_ < 3) return;
    demote(u"一");
    if (strokes_ == 3) return;
    demote(kTwoStrokes);
    if (strokes_ == 4) return;
    demote(kThreeStrokes);
    if (strokes_ == 5) return;
    demote(kFourStrokes);
    if (strokes_ > 7) demote(kFiveStrokes);
    if (strokes_ > 9) demote(kSixStrokes);
  }

  void sortDashes() {
    if (!topIsIn(u"-一_")) return;
    const double extent = unit_.extentHeight();
    if (width_ > refSize_ && width_ > 0.75 * extent) {
      promote(u"一");
    } else if (seg_.top - unit_.extentTop > 0.3 * extent && unit_.extentBottom - seg_.bottom > 0.3 * extent) {
      promote(u"一-");
    } else if (position_ == WritePosition::kLow && char_.hasCompany() && char_.engine().areaWidth > 2 * width_) {
      promote(u"_");
    }
  }

  void sortTwoBars() {
    if (!topIsIn(u"=二") || strokes_ != 2) return;
    auto run = [](const HcrStrokeBox& bar) { return bar.lastX - bar.firstX; };
    const int upper = run(char_.stroke(0)), lower = run(char_.stroke(1));
    if (lower > upper + 14) {
      promote(u"二");
    } else if (lower <= upper) {
      promote(u"=");
    }
  }

  // Characters against the letters and signs of the same shape. Most characters end the search here.
  Next sortChinese() {
    if (top() == u'了') {
      if (2 * width_ >= height_) return Next::kStop;
      promote(u")}");
    }
    if (!IsHan(top()) || top() == u'乙') return Next::kGoOn;
    if (top() == u'工' && 2 * height_ > 3 * width_) promote(u"I");
    if (top() == u'丁' && 4 * height_ > 7 * width_) {
      promote(u"J");
      return Next::kStop;
    }
    if (topIsIn(u"士七") && 2 * height_ > 3 * width_ && strokes_ < 3) promote(u"t");
    if (topIsIn(u"曰日")) {
      if (width_ < static_cast<int>(1.2 * (height_ + 1))) {
        promote(u"日");
      } else {
        promote(u"曰");
        char_.seg->candDist[0] = static_cast<uint16_t>(0.8 * char_.seg->candDist[0]);
      }
    }
    return height_ < 2 * width_ || topIsIn(u"丫了井") ? Next::kStop : Next::kGoOn;
  }

  void sortByPosition() {
    switch (position_) {
      case WritePosition::kHigh:
        demote(u"_、。…");
        return;
      case WritePosition::kLow:
        demote(u"`‘“”\"'^~…");
        return;
      case WritePosition::kMiddle:
        if (top() == u'_') promote(u"-");
        if (topIsIn(u"'`")) promote(u",、");
    }
  }

  Next sortLetters() {
    const bool wideN = top() == u'N' && 3 * height_ < 2 * width_;
    if (wideN) promote(u"~");
    if (wideN || top() != u'N') {
      if (top() == u'6') {
        if (!isOpenSix()) return Next::kCircle;
        promote(u"cCl(");
      }
      if (topIsIn(u"zZ") && strokes_ == 2) demoteZ();
    }
    if (topIsIn(u"vVl") && seg_.bottom == fromEnd(3)[1]) promote(u"/\\1|");
    if (top() == u'/') {
      if (5 * width_ >= 2 * height_) return Next::kColon;
      promote(u"1|");
    }
    return Next::kCircle;
  }

  // A "6" whose end stays right of its foot has no loop.
  bool isOpenSix() const {
    int lowestX = seg_.left, lowestY = 0;
    for (int i = 0; i < char_.inkLength; ++i) {
      const uint16_t* point = char_.ink + 2 * i;
      if (point[0] == 0xFFFF || point[1] <= lowestY) continue;
      lowestX = point[0];
      lowestY = point[1];
    }
    return seg_.left + (seg_.right - lowestX) / 3 < fromEnd(3)[0];
  }

  // The bar of a "z" crosses it; a second stroke wholly above or below is no bar.
  void demoteZ() {
    const HcrStrokeBox& first = char_.stroke(0);
    if (char_.stroke(1).pointCount < 2) return;
    const int barY = fromEnd(4)[1];
    if (first.bottom < barY || first.top >= barY) hcrMakeArrange(std::min(count_, 2), codes_, u"Zz", Move::kToBack);
  }

  void sortCircles() {
    if (!topIsIn(u"O0o")) return;
    const bool low = position_ == WritePosition::kLow && height_ < refSize_;
    const bool smallAndAlone = 2 * height_ < refSize_ && char_.path().segCount == 1;
    if (low || smallAndAlone) promote(u"。");
  }

  const StruChar& char_;
  const StruUnit& unit_;
  const HcrPathSeg& seg_;
  uint16_t* codes_;
  int count_, strokes_, width_, height_, refSize_;
  WritePosition position_;
};

}  // namespace

void hcrChnStruRules(const StruChar& character) { ChineseRules(character).run(); }
