// Turns the symbols that the keys of an input may stand for into masks over the codes of the word list.
#include <algorithm>

#include "engine/alpha/database/walk.h"
#include "engine/alpha/records/search_filter.h"

namespace {

void FillPosition(RN5AWLingCmnInfo* cmn, uint32_t i) {
  RN5AWLdbMasks& masks = cmn->ldb.masks;
  masks.anyForm[i] = masks.primaryForm[i] = {};
  for (const RN5AWAcceptedSymbols::Slot& slot : cmn->search.accepted[i].slots) {
    // An empty slot is passed over rather than taken as the end, so slots behind it still count.
    if (slot.symbol == 0) continue;
    const uint32_t code = _RN5AWLdbSymbolToCode(cmn, slot.symbol);
    masks.anyForm[i].add(code);
    if (slot.value & kAcceptedPrimary) masks.primaryForm[i].add(code);
  }
}

const RN5AWLdbCodes& Forms(const RN5AWLdbMasks& masks, uint32_t position, bool primary) {
  return primary ? masks.primaryForm[position] : masks.anyForm[position];
}

// Without kFirstFromFirstKey a word may also begin with a symbol of the second key, as when the
// first two were swapped. A filter of 0 leaves `filtersFirst` off, and the walk then ignores
// `first`.
void FillFirstSymbols(RN5AWLdbMasks& masks, uint32_t filter) {
  masks.filtersFirst = filter != 0;
  const bool primary = (filter & kFirstIsPrimary) != 0;
  masks.first = Forms(masks, 0, primary);
  if (!(filter & kFirstFromFirstKey) && masks.inputLength > 1) masks.first.add(Forms(masks, 1, primary));
}

// The codes that a word of length n - m + k may hold at position p without an edit of its own: those of the input
// positions that the edits before it can have moved there.
void FillShifted(RN5AWLdbMasks& masks, uint32_t filter, uint64_t locked) {
  // For n = 5 and m = 1, k = 0, 1, 2 stand for words of 4, 5 and 6 symbols, and position p takes
  // input positions p to p + 1, p - 1 to p + 1, and p - 1 to p. Needs n >= 3, which the caller
  // checks.
  const int32_t n = static_cast<int32_t>(masks.inputLength);
  const int32_t m = masks.maxEdits;
  const bool strict = masks.correction == 1;
  for (int32_t k = 0; k <= 2 * m; ++k) {
    const int32_t length = n - m + k;
    const bool dropsFirst = (m == 2 && k == 1) || (m == 3 && (k == 1 || k == 3));
    const bool dropsLast = (m == 2 && k == 3) || (m == 3 && (k == 3 || k == 5));
    const int32_t width = m + k % 2;
    for (int32_t p = 0; p < static_cast<int32_t>(kLdbMaxPositions); ++p) {
      RN5AWLdbCodes& mask = masks.shifted[k][p];
      mask = {};
      // Masks past the word's length stay empty: TestCorrected counts a miss there and allows for
      // it in its limit.
      if (p >= length) continue;
      const bool shortestStart = p == 0 && k == 0;
      const bool primary = strict || (shortestStart && (filter & kFirstIsPrimary) &&
                                      (filter & (kFirstFromFirstKey | kFirstFromTwoKeys)));
      for (int32_t o = 0; o <= width; ++o) {
        const int32_t q = p - (k + 1) / 2 + o;
        // A locked input position may only match the same position of the word: with bit 2 set,
        // input position 2 is no candidate for word positions 1 or 3.
        if (q < 0 || q >= n || ((locked >> q & 1) && q != p)) continue;
        if (shortestStart && (filter & kFirstFromFirstKey) && q > 0) continue;
        if (shortestStart && (filter & kFirstFromTwoKeys) && q > 1) continue;
        if (dropsFirst && o == 0 && p == length - 1) continue;
        if (dropsLast && o == width && q == n - 1) continue;
        mask.add(Forms(masks, static_cast<uint32_t>(q), primary));
      }
    }
  }
}

}  // namespace

void _RN5AWBuildPositionMasks(RN5AWLingInfo* ling) {
  RN5AWLingCmnInfo* cmn = ling->lingCmnInfo;
  const RN5AWSearchState& search = cmn->search;
  RN5AWLdbMasks& masks = cmn->ldb.masks;
  // Clamped first so that the subtraction on the next line cannot wrap around.
  const uint32_t start = std::min(search.startIndex, kMaxInputSymbols);
  masks.inputLength = std::min(search.symbolCount, kMaxInputSymbols - start);
  masks.checkedPositions = masks.inputLength;
  for (uint32_t i = 0; i < masks.inputLength; ++i) FillPosition(cmn, i);
  // Behind the input any code fits, which lets completions pass as plain matches.
  for (uint32_t i = masks.inputLength; i < kLdbInputPositions; ++i) masks.anyForm[i].addAll();

  masks.correction = search.correctionMode;
  // Limited before the cast, and low enough that the 2 * maxEdits + 1 lengths fit into bits 0 to 6
  // of the walk's tables.
  masks.maxEdits = static_cast<uint8_t>(std::min<uint32_t>(search.maxEdits, kLdbMaxEdits));
  masks.minLength = search.minWordLength;
  masks.filtersFirst = 0;
  masks.filtersSecond = 0;
  masks.stemAny = masks.anyForm[0];
  masks.stemAny.add(cmn->ldb.symbols.freeCodes);
  masks.stemPrimary = masks.primaryForm[0];
  masks.stemPrimary.add(cmn->ldb.symbols.freeCodes);
  masks.stemSwitch = masks.correction && (cmn->options.traceSearchFilter & 1);
  // _RN5AWLdbStartWalk uses the same condition to choose a corrected walk, the one that reads
  // `first` and `shifted`. The two have to change together, or a walk would test against masks of
  // an earlier input.
  if (!masks.correction || masks.inputLength < 3) return;
  const uint32_t filter = FirstSymbolFilter(cmn->options);
  FillFirstSymbols(masks, filter);
  FillShifted(masks, filter, search.lockedPositions);
}
