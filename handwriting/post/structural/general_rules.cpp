/*
 * Reorders and thins out the candidates of one written character by its ink, its size and its
 * place in the line. CommonPostProcbyChar() runs its steps on the same HcrPathSeg, so the order
 * counts: stroke number first, then symbols and digits, then either the Russian rules or size and
 * look-alikes, and dots last. SizeRules puts the character into one size class at most and moves
 * or removes the codes that don't fit it.
 */
#include "handwriting/post/structural/general_rules.h"

#include <algorithm>

#include "handwriting/post/structural/cand_edits.h"
#include "handwriting/post/structural/char_measures.h"
#include "handwriting/post/structural/common_symbols.h"
#include "handwriting/post/structural/digits.h"
#include "handwriting/post/structural/letter_case.h"
#include "handwriting/post/structural/letter_sets.h"
#include "handwriting/post/structural/look_alikes.h"
#include "handwriting/post/structural/russian_rules.h"
#include "handwriting/post/structural/special_symbols.h"

namespace {

// The first rule that applies ends the search.
class SizeRules : private CharMeasures {
 public:
  explicit SizeRules(const StruChar& character) : CharMeasures(character) {}

  void run() {
    if (isMark()) return keepMarks();
    if (!character.hasCompany()) return;
    if (hasTopMark()) {
      demote([](uint16_t code) {
        return (IsLatinLetter(code) || IsDigit(code) || IsIn(u",.-'", code)) && !IsIn(u"ijEFIJTZrGgqpPQKRyY", code);
      });
    } else if (bandHeight > 0) {
      sortByBand();
    }
  }

 private:
  template <typename Test>
  void demote(Test test) {
    ArrangeCodes(seg.candCount, codes, Move::kToBack, test);
  }

  // One plain stroke, small beside the character before it.
  bool isMark() const {
    // With an extent of 200 the height has to stay below 10, or below 60 if the stroke is level
    // with head or foot; IsSmallInBand() has to agree either way.
    if (!previous || strokes != 1 || hcrVertExtremeNum(character, first.index) != 0) return false;
    const bool level = IsAtHead(*this) || IsAtFoot(*this);
    return (level || 10 * height < std::min(extent, 100)) && 10 * height < 3 * extent && IsSmallInBand(*this);
  }
  void keepMarks() {
    auto isNoMark = [&](uint16_t code) { return !IsIn(u".,-'·_", code) && !(code == u'一' && width >= refSize); };
    uint16_t* end = codes + seg.candCount;
    // If the list holds no mark at all, the removal would leave no candidates, so it stays as it
    // is.
    if (std::all_of(codes, end, isNoMark)) return;
    seg.candCount = static_cast<int16_t>(std::remove_if(codes, end, isNoMark) - codes);
  }

  bool hasTopMark() const {
    int16_t positions[kMaxSegStrokes];
    return strokes >= 2 && hcrTopMarkStrokes(unit.boxes, seg, positions) != 0;
  }

  void sortByBand() {
    // y grows downwards, so depth is the gap above the character, and below is how far it hangs
    // under the band.
    const int band = bandHeight, depth = top - extentTop, below = bottom - bandBottom;
    if (20 * height < 23 * band && 3 * band < 5 * (bottom - extentTop) &&
        (extent <= 2 * band || 2 * depth > bandTop - extentTop)) {
      // With a band of 40, a height of 45 still counts as a letter without ascender (900 < 920),
      // while 46 doesn't.
      demote([&](uint16_t code) {
        return !hcrIsXHeightLetter(code) && !IsDigit(code) && code != 't' && !(code == 'l' && height > 1.5 * width);
      });
    } else if (4 * height > 7 * band && bandTop < top && below > 0 && band < 4 * below &&
               4 * (extentBottom - bottom) < band) {
      demote([](uint16_t code) { return !IsIn(u"ygpqf", code); });
    } else if (3 * band < height && 10 * height > 9 * extent && strokes == 2 && below > 0 &&
               (isStemOfF(second, first) || isStemOfF(first, second))) {
      // A position above 0 leaves out both a missing f and one that is first already; a leading p
      // keeps its place.
      if (codes[0] != 'p' && FindInCand('f', seg) > 0) PutFirst('f', seg.candCount, codes);
    } else if (2 * height < band && strokes == 1 && isNearBand()) {
      demote([](uint16_t code) { return !IsIn(u",.-'", code); });
    } else if (2 * band < height && 4 * below <= band && 20 * depth < 7 * band && 2 * band < 5 * (bandTop - top)) {
      // With a band of 40, such a letter is over 80 high, hangs at most 10 under the band and
      // rises more than 16 above it.
      demote([](uint16_t code) { return hcrIsXHeightLetter(code) || IsIn(u".-,'gyq", code); });
    }
  }

  // Reaches beyond its bar at both ends, with a bow at its head.
  bool isStemOfF(const Stroke& stem, const Stroke& bar) const {
    return bar.bottom < stem.bottom && stem.top < bar.top &&
           2 * (std::min(stem.start.y, stem.end.y) - top) < stem.height && stem.end.fromRight > 1;
  }

  bool isNearBand() const {
    const int y = first.start.y;
    // For an extent from 0 to 100, a start above the band has to lie above 40.
    return (y > bandTop && extent != 0) || (y < bandTop && 5 * y < 3 * extentTop + 2 * extentBottom);
  }
};

int CountTinyStrokes(const StruChar& character) {
  const HcrPathSeg& seg = *character.seg;
  if (seg.pointCount == kTapInkLength) return 1;
  int count = 0;
  for (int i = 0; i < seg.primCount; ++i) {
    const HcrStrokeBox& stroke = character.stroke(i);
    // A stroke of 3 by 3 counts if its top lies in the upper half of the character, or anywhere if
    // maxStrokeLength is 25 or less.
    count += std::max(stroke.width(), stroke.height()) < 4 &&
             (2 * stroke.top < seg.top + seg.bottom || character.maxStrokeLength <= 25);
  }
  return count;
}

}  // namespace

void RunSymbolRules(const StruChar& character) {
  const uint16_t range = character.engine().rangeFlags;
  // The larger symbol set replaces the common one, so just one of the two runs even if both flags
  // are set.
  if (range & kRangeMoreSymbols) {
    SpecSymPost(character);
  } else if (range & kRangeSymbols) {
    ComSymPost(character);
  }
  if (range & kRangeDigits) NumPost(character);
}

void CommonPostProcbyChar(StruChar* character) {
  HcrPathSeg* seg = character->seg;
  const HwrEngineState& engine = character->engine();
  const int tiny = CountTinyStrokes(*character);
  if (tiny > 0) hcrPromoteByStrokeNum(seg->candCount, seg, tiny, character->inkLength);
  RunSymbolRules(*character);
  if (engine.language == kLanguageRussian) {
    hcrRusCharRules(*character);
  } else {
    SizeRules(*character).run();
    CharComSymPost(character);
  }
  DotDelInCandBySize(*character->unit->input, seg);
}
