// The order of the candidate rules after a model of Korean syllables, and the rule that tells the final consonants
// ㅇ and ㄴ apart: a ring comes back to where it began, a corner does not.
#include <cstdlib>

#include "handwriting/characters/rules.h"

namespace {

// Syllables that are written alike but for their last stroke.
constexpr const char16_t* kFinalRing =
    u"\uAC15\uAC31\uAC31\uAC85\uACA1\uACBD\uAD11\uAD2D\uAD2D\uAD49\uAE0D\uAE45\uB059\uB0AD\uB0C9\uB11D\uB139\uB139"
    u"\uB155\uB1FD\uB2A5\uB2A5\uB2DD\uB2DD\uB2F9\uB4B9\uB529\uB545\uB5B5\uB801\uB871\uB8C5\uB989\uB9C1\uBA85\uBC0D"
    u"\uBC99\uBCB5\uBCD1\uBD09\uBFE1\uC0C1\uC0DD\uC131\uC131\uC169\uC1A1\uC1BD\uC2B9\uC329\uC3ED\uC559\uC591\uC601"
    u"\uC639\uC655\uC671\uC6A9\uC751\uC789\uC815\uC831\uC8F5\uC9D5\uCA29\uCC3D\uCCAD\uCD01\uCD39\uCDFD\uCE35\uD081"
    u"\uD0B9\uD0D5\uD0F1\uD209\uD305\uD321\uD3AD\uD3C9\uD3C9\uD551\uD56D\uD589\uD669\uD6F5\uD72D\uD72D";
// The first entries of the two tables, U+AC15 and U+AC04, are one syllable with either final; they
// lie 17 code points apart, as these finals do in Unicode.
constexpr const char16_t* kFinalCorner =
    u"\uAC04\uAC20\uAC20\uAC74\uAC90\uACAC\uAD00\uAD1C\uAD1C\uAD38\uADFC\uAE34\uB048\uB09C\uB0B8\uB10C\uB128\uB128"
    u"\uB144\uB1EC\uB208\uB294\uB2CC\uB2CC\uB2E8\uB4A8\uB518\uB534\uB5A4\uB7F0\uB860\uB8B4\uB978\uB9B0\uBA74\uBBFC"
    u"\uBC88\uBCA4\uBCC0\uBCF8\uBFD0\uC0B0\uC0CC\uC120\uC120\uC158\uC190\uC1AC\uC2A8\uC318\uC3DC\uC548\uC580\uC5F0"
    u"\uC628\uC644\uC660\uC698\uC740\uC778\uC804\uC820\uC8E4\uC9C4\uC9E0\uCC2C\uCC9C\uCCF0\uCD28\uCDEC\uCE24\uD070"
    u"\uD0A8\uD0C4\uD0E0\uD1F8\uD2F4\uD310\uD39C\uD3B8\uD3B8\uD540\uD55C\uD578\uD658\uD6E4\uD71C\uD71C";

}  // namespace

void WTKoreanPostProcessBST(WTCodeList& list, const uint16_t* scores, const WTAreaInk& ink, WTPreference preferred,
                            const WTRecogState& memory) {
  // These codes lie in Unicode's private use area; with one on top the list stays as it is.
  if (list.top() >= 0xF100 && list.top() <= 0xF1FF) return;
  // A gesture stays first.
  if (ink.strokes == 1 && list.topIn(u"\r \b") && !ink.isDot()) return;

  const uint32_t range = memory.rangeMask;
  // Runs before the shape rules, so they judge whatever candidate it leaves on top.
  if (range & kWTKorean) ReorderResByPreferenceList(list, SelectCandidate(scores, 1.15f, list.count), preferred);
  const int32_t close = SelectCandidate(scores, 1.2f, list.count);
  // The first test that holds decides. Mixed Korean ranges come first, or one that includes
  // letters would get the letter rule alone.
  if (IsMixedRange(range, kWTKorean)) {
    KoreanMixCharProc(list, close, ink);
    KoreanCharProc(list, close, ink);
  } else if (range & kWTLetters) {
    AbcCharProc(list, close, ink);
  } else if (range & kWTDigits) {
    NumberCharProc(list, close, ink);
  } else if (range & kWTSymbols) {
    SymbolCharProc(list, SelectCandidate(scores, 1.35f, list.count), ink);
  } else if (range & kWTKorean) {
    KoreanCharProc(list, close, ink);
    AcrossCharProc(list, ink);
  }
}

void KoreanCharProc(WTCodeList& list, int32_t close, const WTAreaInk& ink) {
  if (ink.strokes < 2) return;
  const WTPairs stroke = GetStroke(ink, ink.strokes - 1);
  if (stroke.last() < 0) return;
  const int32_t width = GetStrokeRect(ink, ink.strokes - 1).width();
  // Only the sideways distance between the ends counts; a difference in height is ignored.
  const int32_t gap = std::abs(stroke.at(0).x - stroke.at(stroke.last()).x);
  if (list.topIn(kFinalRing)) {
    // A ring is doubted once its ends are more than two thirds of the width apart: at width 30 a
    // gap of 21 demotes (60 < 63), 20 does not.
    if (2 * width < 3 * gap) Demote(list, close, kFinalRing);
  } else if (list.topIn(kFinalCorner)) {
    // A corner is doubted when the gap is under a third of the width: at width 30, 9 demotes (27 <
    // 30). From 10 to 20 neither rule acts.
    if (3 * gap < width) Demote(list, close, kFinalCorner);
  }
}
