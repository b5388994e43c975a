// The order of the candidate rules after a model of Chinese characters.
#include <algorithm>
#include <iterator>

#include "handwriting/characters/rules.h"

namespace {

struct CodeRange {
  uint16_t first, last;
};
// Codes of an embedder's own; the rules know nothing of their shapes.
constexpr CodeRange kPrivateCodes[] = {{0xA140, 0xA7A0}, {0xAAA1, 0xAFFE}, {0xF100, 0xF1FF}, {0xF8A1, 0xFEFE}};

// What the field that is written in is for: pinyin, a calculation or neither. A range that has both asks for all
// characters there are; their rules would leave it without any Chinese ones.
constexpr uint32_t PurposeOf(uint32_t range) {
  constexpr uint32_t kPurposes = kWTPinyin | kWTCalculator;
  return (range & kPurposes) == kPurposes ? 0 : range & kPurposes;
}

void Convert(WTCodeList& list, const WTRecogState& memory) {
  const Bytes table(memory.conversionTable.get(), memory.conversionSize);
  if (table.empty()) return;
  if (memory.conversionMode == 1) {
    Traditional2Simplified(list, table);
  } else if (memory.conversionMode == 2) {
    Simplified2Traditional(list, table);
  }
}

}  // namespace

void WTChinesePostProcessBST(WTCodeList& list, const uint16_t* scores, const WTAreaInk& ink, WTPreference preferred,
                             const WTRecogState& memory) {
  const uint16_t top = list.top();
  if (std::any_of(std::begin(kPrivateCodes), std::end(kPrivateCodes),
                  [top](CodeRange r) { return top >= r.first && top <= r.last; })) {
    return;
  }
  const uint32_t range = memory.rangeMask, purpose = PurposeOf(range);
  const bool chinese = range & kWTChinese, mixed = IsMixedRange(range, kWTChinese);
  const int32_t close = SelectCandidate(scores, 1.2f, list.count);
  const int32_t fairlyClose = SelectCandidate(scores, 1.35f, list.count);

  if (chinese) ReorderResByPreferenceList(list, close, preferred);
  if (mixed) {
    ChineseMixCharProc(list, close, ink);
  } else if ((range & kWTLetters) && purpose != kWTPinyin) {
    AbcCharProc(list, close, ink);
  } else if ((range & kWTDigits) && purpose != kWTCalculator) {
    NumberCharProc(list, close, ink);
  } else if (range & kWTSymbols) {
    SymbolCharProc(list, fairlyClose, ink);
  }
  if (chinese) {
    Convert(list, memory);
    if (!mixed) AcrossCharProc(list, ink);
  }
  if (purpose == kWTPinyin) {
    ChineseMixCharProc(list, close, ink);
    PinyinFilteringResult(list);
  }
  if (purpose == kWTCalculator) CalFilteringResult(list, ink);
  if (range == kWTLettersAndGestures) DistinguishEngCharwithBack(list, fairlyClose, ink);
  PublicPostProc(list, ink);
}

void ReorderResByPreferenceList(WTCodeList& list, int32_t n, WTPreference preferred) {
  if (!preferred.codes || preferred.count < 1) return;
  const auto isPreferred = [&](uint16_t code) {
    return std::find(preferred.codes, preferred.codes + preferred.count, code) != preferred.codes + preferred.count;
  };
  if (isPreferred(list.top())) return;
  char16_t here[WTCodeList::kPlaces + 1] = {};
  std::copy_if(list.codes, list.codes + list.count, here, isPreferred);
  Promote(list, n, here);
}
